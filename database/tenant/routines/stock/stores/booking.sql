-- The stock of a store's own materials. Every movement is added to the day sums while the store is locked; month sums
-- and the current stock follow these by themselves.

create function follow_material_stock() returns trigger language plpgsql set search_path from current as $$
begin
    insert into erp_material as k (store_idx, mat_cd, mat_quamtity)
    select (day).store_idx, (day).mat_in_cd,
           sum(sign * ((day).ipgo_qty - (day).sale_qty - (day).return_qty + (day).recalc_qty
                       + (day).trans_in_qty - (day).trans_out_qty))
    from (select 1, new where tg_op <> 'DELETE' union all select -1, old where tg_op <> 'INSERT') changed (sign, day)
    group by 1, 2
    on conflict (store_idx, mat_cd) do update set mat_quamtity = coalesce(k.mat_quamtity, 0) + excluded.mat_quamtity;
    return null;
end $$;

create trigger current_stock after insert or update or delete on erp_material_day_sum
for each row execute function follow_material_stock();

-- With a `work` word the movement also goes into the history; `book_stock` is what that shows as the stock before.
create procedure move_store_material(store text, material text, day date, received numeric default 0,
                                     returned numeric default 0, corrected numeric default 0, sold numeric default 0,
                                     sold_for numeric default 0, moved_in numeric default 0, moved_out numeric default 0,
                                     work text default null, note text default null, book_stock numeric default null)
language plpgsql set search_path from current as $$
declare
    change constant numeric := received - returned + corrected - sold + moved_in - moved_out;
    stock numeric;
begin
    perform lock_owner(store);
    stock := (select mat_quamtity from erp_material where store_idx = store and mat_cd = material);
    insert into erp_material_day_sum as s
        (store_idx, mat_in_cd, base_day, ipgo_qty, return_qty, recalc_qty, sale_qty, sale_sum, trans_in_qty, trans_out_qty)
    values (store, material, day, received, returned, corrected, sold, sold_for, moved_in, moved_out)
    on conflict (store_idx, mat_in_cd, base_day) do update
    set ipgo_qty = s.ipgo_qty + received, return_qty = s.return_qty + returned, recalc_qty = s.recalc_qty + corrected,
        sale_qty = s.sale_qty + sold, sale_sum = s.sale_sum + sold_for,
        trans_in_qty = s.trans_in_qty + moved_in, trans_out_qty = s.trans_out_qty + moved_out;
    call keep_counts(array[('own', store, material, day, change, 0)::stock_change], are_sales => (sold, sold_for) <> (0, 0));
    if work is not null then
        insert into erp_material_management
            (store_idx, mana_cd, mana_mat_cd, mana_division, mana_now_quamtity, mana_due_quamtity, mana_rev_quamtity, mana_bigo)
        select store, coalesce(max(mana_cd), 0) + 1, material, work, coalesce(book_stock, stock, 0),
               coalesce(book_stock + change, (select mat_quamtity from erp_material where store_idx = store and mat_cd = material)),
               change, note
        from erp_material_management where store_idx = store;
    end if;
end $$;

-- Books the saved lines of a receipt or return on its saved day, or takes them back ('…삭제'). `workcd` is the key of
-- the voucher, or the work key of its editor. The result is the number of materials.
create procedure erp_material_save_roof(storeidx text, workcd text, workdivision text, out result integer)
language plpgsql set search_path from current as $$
declare
    voucher constant text := coalesce((select min(or_statement_cd) from erp_order_work_client
                                       where or_work_cd = workcd and store_idx = storeidx), workcd);
    sign constant integer := case when workdivision like '%삭제' then -1 else 1 end;
    line record;
begin
    if workdivision !~ '^(자재|반품)(입고|수정|삭제)$' then raise 'unknown kind of work: %', workdivision; end if;
    result := 0;
    for line in
        select st_c_mat_cd as material, st_m_date::date as day, coalesce(sum(st_c_quamtity), 0) as received, 0 as returned
        from erp_stockin_master join erp_stockin_client using (store_idx, st_statement_cd)
        where workdivision like '자재%' and store_idx = storeidx and st_statement_cd = voucher group by 1, 2
        union all
        select re_c_mat_cd, re_m_date::date, 0, coalesce(sum(re_c_quamtity), 0)
        from erp_return_in_master join erp_return_in_client using (store_idx, re_statement_cd)
        where workdivision like '반품%' and store_idx = storeidx and re_statement_cd = voucher group by 1, 2
        order by 1
    loop
        call move_store_material(storeidx, line.material, line.day, received => sign * line.received,
                                 returned => sign * line.returned, work => workdivision, note => voucher);
        result := result + 1;
    end loop;
end $$;

-- Goods that come late count on the day on which their line is settled; the history remembers that day.
create function settle_missing_line() returns trigger language plpgsql set search_path from current as $$
declare
    line constant text := concat(old.yet_statement_cd, '-', old.yet_c_cd);
    booked record;
begin
    if tg_op = 'UPDATE' then
        select * into new.yet_new_c_money, new.yet_new_c_tax, new.yet_new_c_sum
        from store_material_amounts(new.store_idx, new.yet_c_mat_cd, new.yet_new_c_quamtity * new.yet_c_cost);
        if new.yet_new_c_quamtity <> 0 then
            call move_store_material(new.store_idx, new.yet_c_mat_cd, current_date, received => new.yet_new_c_quamtity,
                                     work => '미입고등록', note => line);
        end if;
        return new;
    end if;
    for booked in
        select max(mana_date) filter (where mana_division = '미입고등록')::date as day, sum(mana_rev_quamtity) as quantity
        from erp_material_management where (store_idx, mana_mat_cd, mana_bigo) = (old.store_idx, old.yet_c_mat_cd, line)
        having sum(mana_rev_quamtity) <> 0
    loop
        call move_store_material(old.store_idx, old.yet_c_mat_cd, booked.day, received => -booked.quantity,
                                 work => '자재삭제', note => line);
    end loop;
    return old;
end $$;

create trigger arrived before update on erp_yet_stockin_client for each row
when (new.yet_state = '입고완료' and old.yet_state <> '입고완료') execute function settle_missing_line();
create trigger taken_back before delete on erp_yet_stockin_client for each row
when (old.yet_state = '입고완료') execute function settle_missing_line();

-- The counts entered on a sheet, each beside the stock that the books have for its day now.
create function store_counts(sheet text)
returns table (store_idx text, mat_in_cd text, day date, counted numeric, shown numeric, stock numeric) language sql stable
begin atomic
    with s as materialized ( -- else summed anew for each material
        select s.* from (select store_idx, user_set_date from erp_material_temp where group_idx = sheet limit 1) h,
                        stock_on('own', h.store_idx, h.user_set_date, h.user_set_date) s)
    select t.store_idx, t.mat_in_cd, t.user_set_date, t.mat_buffer, t.mat_quamtity, coalesce(s.late_qty, 0)
    from erp_material_temp t
    left join s on s.jaje_code = t.mat_in_cd
    where t.group_idx = sheet and t.mat_data_change = 'Y';
end;

create procedure erp_material_management_silsa(arg_group_idx text) language plpgsql set search_path from current as $$
declare
    line record;
begin
    perform lock_owner(store_idx) from erp_material_temp where group_idx = arg_group_idx limit 1;
    for line in select * from store_counts(arg_group_idx) where counted <> stock order by mat_in_cd loop
        call move_store_material(line.store_idx, line.mat_in_cd, line.day, corrected => line.counted - line.stock,
                                 work => '실사재고', book_stock => line.stock);
    end loop;
    insert into erp_stock_count select 'own', store_idx, mat_in_cd, day from store_counts(arg_group_idx)
    on conflict do nothing;
    update erp_material_temp set mat_data_change = 'N', mat_quamtity = mat_buffer
    where group_idx = arg_group_idx and mat_data_change = 'Y';
end $$;

-- Sales have amounts of their own; the rest counts at the purchase price.
create procedure insert_erpmatcollectpaytemp(arg_group_idx text, arg_store_idx text, arg_start_date text, arg_end_date text)
language sql set search_path from current as $$
insert into erp_material_collectpay_temp
    (group_idx, store_idx, mat_in_cd, mat_in_purchase_money, late_qty, ipgo_qty, ipgo_sum, sale_qty, sale_sum,
     return_qty, return_sum, recalc_qty, recalc_sum, last_qty, last_sum)
select $1, $2, mat_in_cd, price, opening, received, received * price, coalesce(s.chulgo_qty, 0), coalesce(s.chulgo_sum, 0),
       returned, returned * price, corrected, corrected * price, closing, closing * price
from erp_material_input m
left join stock_ledger('own', $2, $3::date, $4::date) s on s.jaje_code = m.mat_in_cd
-- Transfers have no column of their own: they travel with the corrections.
cross join lateral (select coalesce(m.mat_in_purchase_money, 0), coalesce(s.last_qty, 0), coalesce(s.ipgo_qty, 0),
                           coalesce(s.bchulgo_qty, 0), coalesce(s.recalc_qty + s.trans_in_qty - s.trans_out_qty, 0),
                           coalesce(s.late_qty, 0))
    f (price, opening, received, returned, corrected, closing)
where m.store_idx = $2
$$;

-- What the tills sold of the goods that materials stand for, beside what is booked. Goods without a material are
-- summed under none.
create function store_material_sales(store text, first_day date, last_day date)
returns table (mat_in_cd text, day date, sold numeric, sold_for numeric, booked numeric, booked_for numeric, corrected numeric)
language sql stable
begin atomic
    select mat_in_cd, day, coalesce(sum(sold), 0), coalesce(sum(sold_for), 0), sum(booked), sum(booked_for), sum(corrected)
    from (select m.mat_in_cd, written_day(l.count_ymd) as day, l.qty as sold, l.amount as sold_for, 0 as booked, 0 as booked_for,
                 0 as corrected
          from (select count_ymd, prod_cd, sum(qty) as qty, sum(amtsum) as amount from sale_line
                where store_idx = store and count_ymd between to_char(first_day, 'YYYYMMDD') and to_char(last_day, 'YYYYMMDD')
                  and is_valid
                group by 1, 2) l
          join pi_master g on (g.store_idx, g.prod_cd) = (store, l.prod_cd)
          left join erp_material_input m on (m.store_idx, m.prodcd) = (store, l.prod_cd)
          union all
          select mat_in_cd, base_day, 0, 0, sale_qty, sale_sum, recalc_qty from erp_material_day_sum
          where store_idx = store and base_day between first_day and last_day) both_sides
    where day is not null
    group by mat_in_cd, day;
end;

-- Safe to repeat: it books what is still missing.
create procedure post_store_material_sales(store text, first_day date, last_day date)
language plpgsql set search_path from current as $$
declare
    gap record;
begin
    perform lock_owner(store);
    for gap in select * from store_material_sales(store, first_day, last_day)
               where mat_in_cd is not null and (sold, sold_for) <> (booked, booked_for) loop
        call move_store_material(store, gap.mat_in_cd, gap.day, sold => gap.sold - gap.booked,
                                 sold_for => gap.sold_for - gap.booked_for);
    end loop;
end $$;

-- Bills that arrive later than the next day are left to the window that corrects gaps.
create procedure job_store_material_sales() language plpgsql set search_path from current as $$
declare
    store text;
begin
    for store in select distinct store_idx from erp_material_input join home_store using (store_idx)
                 where prodcd is not null order by 1 loop
        if exists (select from store_material_sales(store, business_day() - 1, current_date)
                   where mat_in_cd is not null and (sold, sold_for) <> (booked, booked_for)) then
            call post_store_material_sales(store, business_day() - 1, current_date);
        end if;
    end loop;
end $$;

-- 1 when the gap was booked, 0 when the store has no such material.
create function wtz_jego(arg_store_idx text, arg_mat_in_cd text, arg_date text, arg_gap_qty integer, arg_gap_sum integer)
returns integer language plpgsql set search_path from current as $$
begin
    if not exists (select from erp_material_input where store_idx = arg_store_idx and mat_in_cd = arg_mat_in_cd) then
        return 0;
    end if;
    call move_store_material(arg_store_idx, arg_mat_in_cd, arg_date::date, sold => arg_gap_qty, sold_for => arg_gap_sum);
    return 1;
end $$;

-- Sales transfers count while they are completed. Both stores know a material by its goods code; where several carry
-- that, the first is meant.
create view goods_material as
select distinct on (store_idx, prodcd) * from erp_material_input where prodcd is not null order by store_idx, prodcd, mat_in_cd;

create function sales_transfer_materials(store text)
returns table (jaje_code text, mat_in_cd text, jaje_name text, jaje_l1_nm text, unit_name text, standard_type text)
language sql stable
begin atomic
    select m.prodcd, m.mat_in_cd, m.mat_in_name, m.lname, u.pimaster_unit_gb_name, m.mat_in_standard
    from goods_material g
    join store_material m using (store_idx, mat_in_cd)
    left join directory.system_option_list u on u.pimaster_unit_gb_cd = m.mat_in_weight_unit
    where g.store_idx = store;
end;

create procedure post_sales_transfer(voucher erp_store_transfer_s, goods text, quantity numeric)
language plpgsql set search_path from current as $$
declare
    side record;
begin
    if voucher.jeonpyo_state is distinct from 'A' or coalesce(quantity, 0) = 0 then return; end if;
    for side in select store_idx, mat_in_cd, (store_idx = voucher.to_store_idx)::integer as receives from goods_material
                where store_idx in (voucher.store_idx, voucher.to_store_idx) and prodcd = goods order by store_idx loop
        call move_store_material(side.store_idx, side.mat_in_cd, voucher.trans_date, moved_in => quantity * side.receives,
                                 moved_out => quantity * (1 - side.receives));
    end loop;
end $$;

create function follow_sales_transfer() returns trigger language plpgsql set search_path from current as $$
declare
    line record;
begin
    for line in select * from erp_store_transfer_s_list where transfer_idx = coalesce(new.transfer_idx, old.transfer_idx) loop
        call post_sales_transfer(old, line.jaje_code, -line.unit_qty);
        call post_sales_transfer(new, line.jaje_code, line.unit_qty);
    end loop;
    return null;
end $$;

create function follow_sales_transfer_line() returns trigger language plpgsql set search_path from current as $$
declare
    voucher erp_store_transfer_s;
begin
    select * into voucher from erp_store_transfer_s where transfer_idx = coalesce(new.transfer_idx, old.transfer_idx);
    call post_sales_transfer(voucher, old.jaje_code, -old.unit_qty);
    call post_sales_transfer(voucher, new.jaje_code, new.unit_qty);
    return null;
end $$;

create trigger stock after insert or delete or update of jeonpyo_state, trans_date, store_idx, to_store_idx
on erp_store_transfer_s for each row execute function follow_sales_transfer();
create trigger stock after insert or update or delete on erp_store_transfer_s_list
for each row execute function follow_sales_transfer_line();
