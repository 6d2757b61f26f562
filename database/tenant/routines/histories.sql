-- What the database writes down by itself when rows change.

-- Who moved a voucher from which state to which: the last user that it names, unless the transaction has set
-- `voucher.mover` to another one, or to 'nobody'.
create function log_voucher_state() returns trigger language plpgsql set search_path from current as $$
declare
    kind constant text := case tg_table_name when 'erp_store_balju' then 'BALJU'
                                             when 'erp_store_banpum' then 'BANPUM' else 'DISUSE' end;
    mover constant text := coalesce(nullif(current_setting('voucher.mover', true), ''),
                                    new.upd_id, new.reg_id, old.upd_id, old.reg_id);
begin
    insert into elg_erp_store_balju_state (balju_type, work_state, balju_idx, store_idx, chulgo_date,
                                           from_state, to_state, user_id)
    values (kind, case tg_op when 'INSERT' then 'I' when 'UPDATE' then 'U' else 'D' end,
            coalesce(new.balju_idx, old.balju_idx), coalesce(new.store_idx, old.store_idx),
            coalesce(new.chulgo_date, old.chulgo_date), old.jeonpyo_state, new.jeonpyo_state, nullif(mover, 'nobody'));
    return null;
end $$;

create trigger state_log after insert or delete on erp_store_balju for each row execute function log_voucher_state();
create trigger state_log after insert or delete on erp_store_banpum for each row execute function log_voucher_state();
create trigger state_log after insert or delete on erp_store_disuse for each row execute function log_voucher_state();
create trigger state_change_log after update on erp_store_balju for each row
when (new.jeonpyo_state is distinct from old.jeonpyo_state) execute function log_voucher_state();
create trigger state_change_log after update on erp_store_banpum for each row
when (new.jeonpyo_state is distinct from old.jeonpyo_state) execute function log_voucher_state();
create trigger state_change_log after update on erp_store_disuse for each row
when (new.jeonpyo_state is distinct from old.jeonpyo_state) execute function log_voucher_state();

-- Prices of materials.
create function log_material_prices() returns trigger language plpgsql set search_path from current as $$
begin
    insert into elg_ecm_jaje_master_history
        (franchise_idx, jaje_code, tax_sw, box_qty, release_weight, buy_price1, release_price1, release_price2,
         release_price3, release_price4, release_price5, release_price6, release_price7, release_price8)
    values (new.franchise_idx, new.jaje_code, new.tax_sw, new.box_qty, new.release_weight, new.buy_price1,
            new.release_price1, new.release_price2, new.release_price3, new.release_price4, new.release_price5,
            new.release_price6, new.release_price7, new.release_price8);
    return null;
end $$;

create trigger first_prices_log after insert on ecm_jaje_master for each row execute function log_material_prices();
create trigger prices_log after update on ecm_jaje_master for each row
when ((new.tax_sw, new.box_qty, new.release_weight, new.buy_price1, new.release_price1, new.release_price2,
       new.release_price3, new.release_price4, new.release_price5, new.release_price6, new.release_price7,
       new.release_price8)
      is distinct from
      (old.tax_sw, old.box_qty, old.release_weight, old.buy_price1, old.release_price1, old.release_price2,
       old.release_price3, old.release_price4, old.release_price5, old.release_price6, old.release_price7,
       old.release_price8))
execute function log_material_prices();

-- Prices that a group master sets for its members.
create function log_member_prices() returns trigger language plpgsql set search_path from current as $$
begin
    insert into elg_ecm_jaje_master_group
        (master_franchise_idx, franchise_idx, jaje_code, work_state, user_idx, use_yn,
         s_release_price1, s_release_price2, s_release_price3, s_release_price4,
         s_release_price5, s_release_price6, s_release_price7, s_release_price8)
    values (new.master_franchise_idx, new.franchise_idx, new.jaje_code,
            case when new.use_yn = 'N' then '취소' when tg_op = 'INSERT' then '등록' else '수정' end,
            new.user_idx, new.use_yn,
            new.s_release_price1, new.s_release_price2, new.s_release_price3, new.s_release_price4,
            new.s_release_price5, new.s_release_price6, new.s_release_price7, new.s_release_price8);
    return null;
end $$;

create trigger prices_log after insert or update of use_yn, user_idx, upd_date on ecm_jaje_master_group
for each row execute function log_member_prices();

create function note_sent_prices() returns trigger language plpgsql set search_path from current as $$
begin
    update ecm_jaje_master_group set apply_date = new.apply_date
    where master_franchise_idx = new.master_franchise_idx and franchise_idx = new.franchise_idx
      and jaje_code = new.jaje_code;
    return null;
end $$;

create trigger prices_sent after insert on ecm_jaje_master_group_apply for each row execute function note_sent_prices();

-- POS goods. That a terminal fetched a row, or that it moved in the list, changes nothing about the goods.
create function log_goods() returns trigger language plpgsql set search_path from current as $$
begin
    if tg_op = 'UPDATE' then
        old.send_yn := new.send_yn;
        old.seq := new.seq;
        old.upd_dt := new.upd_dt;
        if new is not distinct from old then return null; end if;
    end if;
    insert into pi_master_history select localtimestamp(0), new.*;
    return null;
end $$;

-- A blank key is no goods, and leaves its code to the next when it is deleted.
create trigger history after insert or update on pi_master for each row when (new.virtual is distinct from 'Y')
execute function log_goods();

-- Day sums of a store's own materials. Only sales have an amount of their own; the rest counts at the purchase price.
create function log_material_day_sum() returns trigger language plpgsql set search_path from current as $$
declare
    price numeric := (select mat_in_purchase_money from erp_material_input
                      where store_idx = new.store_idx and mat_in_cd = new.mat_in_cd);
begin
    insert into erp_material_day_sum_history
        (gubun, store_idx, mat_in_cd, base_day, old_ipgo_qty, ipgo_qty, old_return_qty, return_qty,
         old_sale_qty, sale_qty, sale_sum, old_recalc_qty, recalc_qty, ipgo_sum, return_sum, recalc_sum)
    values (tg_op, coalesce(new.store_idx, old.store_idx), coalesce(new.mat_in_cd, old.mat_in_cd),
            coalesce(new.base_day, old.base_day), old.ipgo_qty, new.ipgo_qty, old.return_qty, new.return_qty,
            old.sale_qty, new.sale_qty, new.sale_sum, old.recalc_qty, new.recalc_qty,
            new.ipgo_qty * price, new.return_qty * price, new.recalc_qty * price);
    return null;
end $$;

create trigger history after insert or update or delete on erp_material_day_sum
for each row execute function log_material_day_sum();

-- Lines and materials go with their voucher.
create function delete_other_shipment() returns trigger language plpgsql set search_path from current as $$
begin
    delete from erp_pos_etc_sale_list where jeonpyo_idx = old.jeonpyo_idx;
    delete from erp_pos_etc_sale_recipe where jeonpyo_idx = old.jeonpyo_idx;
    return null;
end $$;

create trigger lines after delete on erp_pos_etc_sale for each row execute function delete_other_shipment();

-- Hours worked follow the break; what exceeds eight hours is overtime.
create function follow_break() returns trigger language plpgsql set search_path from current as $$
declare
    worked interval := (second_of_day(new.day_e) - second_of_day(new.day_s)) * interval '1 second';
begin
    if worked is null then return new; end if;
    if worked < '0' then worked := worked + '24:00'; end if;
    worked := greatest(worked - coalesce(second_of_day(new.break_time), 0) * interval '1 second', '0');
    new.time_tot := to_char(worked, 'HH24:MI');
    new.time_yg := to_char(greatest(worked - '08:00'::interval, '0'), 'HH24:MI');
    return new;
end $$;

create trigger hours before update on erp_secom for each row
when (new.break_time is distinct from old.break_time) execute function follow_break();
