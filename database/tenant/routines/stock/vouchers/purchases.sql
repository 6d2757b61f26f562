-- What head office orders from its suppliers, receives, sends back and disposes of. Whoever writes lines holds
-- their voucher first.

-- `ipgo_date` is the line's own: what had been missing came later. `release_weight` is that of the boxes that were ordered,
-- whatever they weigh by now. `weight_price` belongs to `jaje_qty`, as `release_price` does to `unit_qty`.
create view purchase_voucher_line as
select l.*, h.franchise_idx, h.form_types as voucher_type, h.jeonpyo_state, h.note, h.balju_date, h.ipgo_pre_date,
       case when h.ipgo_date is not null then coalesce(l.late_date, h.ipgo_date) end as ipgo_date, h.purchase_code,
       p.purchase_name, h.center_code, c.center_name, m.jaje_name, m.standard_type,
       m.barcode_no, m.jaje_l1_cd, m.jaje_l2_cd, m.release_unit, m.weight_unit,
       weight_of_line(o.unit_gubun, o.unit_qty, o.jaje_qty, m.release_weight) as release_weight,
       price_in_unit(l.release_price, l.unit_gubun, 'W',
                     weight_of_line(l.unit_gubun, l.unit_qty, l.jaje_qty, m.release_weight)) as weight_price,
       case l.unit_gubun when 'R' then m.release_unit else m.weight_unit end as unit_gubun_text
from erp_purchase_order h
join erp_purchase_order_list l using (purchase_order_idx)
left join erp_purchase_order_list o on o.purchase_order_list_idx = l.ori_purchase_order_list_idx
join ecm_jaje_master m on m.franchise_idx = h.franchise_idx and m.jaje_code = l.jaje_code
join ecm_purchasecompany p on p.franchise_idx = h.franchise_idx and p.purchase_code = h.purchase_code
left join ecm_controlcenter c on c.franchise_idx = h.franchise_idx and c.center_code = h.center_code;

-- The sums of a voucher's own lines, and of those received.
create procedure sum_purchase(voucher text) language sql set search_path from current as $$
update erp_purchase_order h
set (money_sum, tax_sum, total_sum) =
        (select coalesce(sum(l.money_sum), 0), coalesce(sum(l.tax_sum), 0), coalesce(sum(l.total_sum), 0)
         from erp_purchase_order_list l where l.purchase_order_idx = voucher and l.form_types = h.form_types),
    (money_sumi, tax_sumi, total_sumi) =
        (select coalesce(sum(l.money_sum), 0), coalesce(sum(l.tax_sum), 0), coalesce(sum(l.total_sum), 0)
         from erp_purchase_order_list l where l.purchase_order_idx = voucher and l.form_types = '2')
where h.purchase_order_idx = voucher
$$;

-- What a change of state brings along. None of the lines made here moves stock at that moment. Goods that were taken
-- back move on the same day again.
create function follow_purchase_state() returns trigger language plpgsql set search_path from current as $$
declare
    step constant text := old.jeonpyo_state || new.jeonpyo_state;
begin
    if step = 'YA' then new.balju_date := coalesce(new.balju_date, new.moved_date, current_date); end if;
    if step = 'AY' then
        new.moved_date := case when new.form_types <> '1' then old.balju_date end;
        new.balju_date := null;
    end if;
    if new.form_types <> '1' then return new; end if;

    if step in ('YA', 'AY') then
        select new.money_sum, new.tax_sum, new.total_sum into new.money_sumi, new.tax_sumi, new.total_sumi;
    end if;
    if step = 'YA' then
        insert into erp_purchase_order_list
            (purchase_order_list_idx, purchase_order_idx, form_types, jaje_code, unit_gubun, unit_qty, jaje_qty,
             release_price, tax_sw, buy_price1, buy_price2, money_sum, tax_sum, total_sum, ori_purchase_order_list_idx)
        select sql_get_seq('I', 'ERPSTOREBALJULIST', 5), purchase_order_idx, '2', jaje_code, unit_gubun, unit_qty, jaje_qty,
               release_price, tax_sw, buy_price1, buy_price2, money_sum, tax_sum, total_sum, purchase_order_list_idx
        from erp_purchase_order_list where purchase_order_idx = new.purchase_order_idx and form_types = '1';
    elsif step = 'AY' then
        select 0, 0, 0 into new.money_summ, new.tax_summ, new.total_summ;
        delete from erp_purchase_order_list where purchase_order_idx = new.purchase_order_idx and form_types = '2';
    elsif step = 'AB' then
        new.ipgo_date := coalesce(new.ipgo_date, new.ipgo_pre_date, current_date);
        insert into erp_purchase_order_list
            (purchase_order_list_idx, purchase_order_idx, form_types, jaje_code, unit_gubun, unit_qty, jaje_qty,
             release_price, tax_sw, buy_price1, buy_price2, money_sum, tax_sum, total_sum, ori_purchase_order_list_idx,
             form_types_3_rtn_flag)
        select sql_get_seq('I', 'ERPSTOREBALJULIST', 5), r.purchase_order_idx, '3', r.jaje_code, r.unit_gubun, qty, base,
               r.release_price, r.tax_sw, r.buy_price1, r.buy_price2, s.*, o.purchase_order_list_idx, 'Y'
        from erp_purchase_order_list r
        join erp_purchase_order_list o on o.purchase_order_list_idx = r.ori_purchase_order_list_idx and o.jaje_code = r.jaje_code
        left join ecm_jaje_master m on m.franchise_idx = new.franchise_idx and m.jaje_code = r.jaje_code,
        lateral (select o.jaje_qty - sum(jaje_qty) from erp_purchase_order_list
                 where purchase_order_idx = r.purchase_order_idx and form_types = '2'
                   and ori_purchase_order_list_idx = o.purchase_order_list_idx) missing (base),
        lateral weight_of_line(r.unit_gubun, r.unit_qty, r.jaje_qty, m.release_weight) received_weight,
        lateral quantity_in_unit(base, r.unit_gubun,
                                 weight_of_line(o.unit_gubun, o.unit_qty, o.jaje_qty, received_weight)) qty,
        lateral voucher_line_money(qty, r.release_price, r.tax_sw) s
        where r.purchase_order_idx = new.purchase_order_idx and r.form_types = '2' and r.late_date is null and base > 0;
    elsif step = 'BA' then
        new.ipgo_pre_date := coalesce(old.ipgo_date, new.ipgo_pre_date);
        new.moved_date := new.ipgo_pre_date;
        new.ipgo_date := null;
        delete from erp_purchase_order_list where purchase_order_idx = new.purchase_order_idx and form_types = '3';
    end if;
    return new;
end $$;

create trigger state before update on erp_purchase_order for each row
when (old.jeonpyo_state <> new.jeonpyo_state) execute function follow_purchase_state();

-- Takes in what was missing, at most all of it, with a line for today. 1: done, 2: no such shortfall waits, 3: no quantity.
create function jaje_miipgo(arg_purchase_order_list_idx text, arg_jaje_qty numeric) returns integer
language plpgsql set search_path from current as $$
declare
    shortfall erp_purchase_order_list;
    late erp_purchase_order_list;
    weight numeric;
    arrived numeric;
begin
    perform from erp_purchase_order h join erp_purchase_order_list l using (purchase_order_idx)
    where l.purchase_order_list_idx = arg_purchase_order_list_idx for update of h;
    select * into shortfall from erp_purchase_order_list
    where purchase_order_list_idx = arg_purchase_order_list_idx and form_types_3_rtn_flag = 'Y' for update;
    if not found then return 2; end if;
    if (arg_jaje_qty > 0) is not true then return 3; end if;
    arrived := least(arg_jaje_qty, shortfall.jaje_qty);
    weight := weight_of_line(shortfall.unit_gubun, shortfall.unit_qty, shortfall.jaje_qty, null);

    late := shortfall;
    late.purchase_order_list_idx := sql_get_seq('I', 'ERPSTOREBALJULIST', 5);
    late.form_types := '2';
    late.form_types_3_rtn_flag := null;
    late.late_date := current_date;
    insert into erp_purchase_order_list select late.*;
    update erp_purchase_order_list l
    set (jaje_qty, unit_qty, money_sum, tax_sum, total_sum) = (
        select base, qty, s.*
        from (select case l.form_types when '2' then arrived else l.jaje_qty - arrived end) b (base),
             quantity_in_unit(base, l.unit_gubun, weight) qty, voucher_line_money(qty, l.release_price, l.tax_sw) s)
    where purchase_order_list_idx in (arg_purchase_order_list_idx, late.purchase_order_list_idx);
    delete from erp_purchase_order_list where purchase_order_list_idx = arg_purchase_order_list_idx and jaje_qty <= 0;
    call sum_purchase(shortfall.purchase_order_idx);
    return 1;
end $$;

-- The entry dialog: what was picked with a quantity becomes work lines ...
create procedure insert_erppurorderlisttemp(arg_group_temp_idx text, arg_balju_idx text, arg_form_types integer)
language sql set search_path from current as $$
insert into erp_purchase_order_list_temp
    (group_temp_idx, purchase_order_list_idx, purchase_order_idx, form_types, jaje_code, unit_gubun, unit_qty, jaje_qty,
     release_price, tax_sw, buy_price1, buy_price2, db_state, change_yn, deleting_yn)
select group_temp_idx, sql_get_seq('I', 'ERPSTOREBALJULIST', 5), arg_balju_idx, arg_form_types, jaje_code, unit_gubun,
       unit_qty, jaje_qty, release_price, tax_sw, buy_price1, buy_price2, 'INSERT', 'Y', 'N'
from erp_jaje_master_temp where group_temp_idx = arg_group_temp_idx and unit_qty <> 0
$$;

-- ... and these the lines of their voucher.
create procedure insert_erppurchaseorderlist(arg_group_temp_idx text) language plpgsql set search_path from current as $$
declare
    voucher constant text := (select min(purchase_order_idx) from erp_purchase_order_list_temp
                              where group_temp_idx = arg_group_temp_idx);
begin
    if exists (select from erp_purchase_order_list_temp w
               left join erp_purchase_order_list l using (purchase_order_list_idx, jaje_code)
               where w.group_temp_idx = arg_group_temp_idx and w.db_state = 'UPDATE' and w.change_yn = 'Y'
                 and w.deleting_yn = 'N' and l.purchase_order_idx is null) then
        raise exception 'a changed line of % is gone', voucher;
    end if;

    delete from erp_purchase_order_list l using erp_purchase_order_list_temp w
    where w.group_temp_idx = arg_group_temp_idx and w.deleting_yn = 'Y'
      and l.purchase_order_list_idx = w.purchase_order_list_idx;

    update erp_purchase_order_list l
    set unit_gubun = w.unit_gubun, unit_qty = w.unit_qty, jaje_qty = w.jaje_qty, release_price = w.release_price,
        money_sum = s.money, tax_sum = s.tax, total_sum = s.total
    from erp_purchase_order_list_temp w, voucher_line_money(w.unit_qty, w.release_price, w.tax_sw) s
    where w.group_temp_idx = arg_group_temp_idx and w.change_yn = 'Y'
      and l.purchase_order_list_idx = w.purchase_order_list_idx;

    insert into erp_purchase_order_list
        (purchase_order_list_idx, purchase_order_idx, form_types, jaje_code, unit_gubun, unit_qty, jaje_qty,
         release_price, tax_sw, buy_price1, buy_price2, money_sum, tax_sum, total_sum)
    select w.purchase_order_list_idx, voucher, w.form_types, w.jaje_code, w.unit_gubun, w.unit_qty, w.jaje_qty,
           w.release_price, w.tax_sw, w.buy_price1, w.buy_price2, s.*
    from erp_purchase_order_list_temp w, voucher_line_money(w.unit_qty, w.release_price, w.tax_sw) s
    where w.group_temp_idx = arg_group_temp_idx and w.db_state = 'INSERT' and w.deleting_yn = 'N';

    call sum_purchase(voucher);
end $$;
