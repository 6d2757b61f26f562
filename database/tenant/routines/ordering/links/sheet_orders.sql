-- Orders that come as workbooks.

-- Makes a submitted order of the lines with one `voucher` number and returns the keys of the orders, with commas between
-- them. Lines of one material become one, with the day, price and tax kind of the first.
create function write_sheet_orders(lines jsonb, user_idx text, note text) returns text
language plpgsql set search_path from current as $$
declare
    head record;
    order_key text;
    orders text;
begin
    for head in
        select voucher, min(store_idx) as store, count(distinct store_idx) as stores, jsonb_agg(item) as items
        from jsonb_array_elements(lines) item, jsonb_to_record(item) l (voucher numeric, store_idx text)
        group by voucher order by voucher
    loop
        if head.stores > 1 then raise '전표번호 %에 매장이 둘 이상 있습니다.', head.voucher; end if;
        order_key := sql_get_seq('I', 'ERPSTOREBALJU', 5);
        with line as (
            select jaje_code, min(line) as line, sum(qty) as qty, sum(money) as money, sum(tax) as tax,
                   (array_agg(price order by line))[1] as price, (array_agg(tax_sw order by line))[1] as tax_sw,
                   (array_agg(ordered order by line))[1] as ordered, (array_agg(shipped order by line))[1] as shipped
            from jsonb_to_recordset(head.items) l (line integer, jaje_code text, ordered date, shipped date, qty numeric,
                                                   price numeric, tax_sw text, money numeric, tax numeric)
            group by jaje_code),
        written as (
            insert into erp_store_balju_list
                (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw,
                 buy_price1, buy_price2, money_sum, tax_sum, total_sum)
            select sql_get_seq('I', 'ERPSTOREBALJULIST', 5), order_key, l.jaje_code, 'R', l.qty,
                   l.qty * box_weight(m.release_weight), l.price, l.tax_sw, m.buy_price1, m.buy_price2, l.money, l.tax,
                   l.money + l.tax
            from line l
            left join ecm_jaje_master m on m.franchise_idx = (select directory.franchise_of_store(head.store)) and m.jaje_code = l.jaje_code
            order by l.line)
        insert into erp_store_balju
            (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date, chulgo_date, note, center_code,
             baesong_idx, money_sum, tax_sum, total_sum, reg_id, reg_date, upd_id, upd_date)
        select order_key, order_key, head.store, 'Y', 'A', l.ordered + time '00:00:01', l.shipped, write_sheet_orders.note,
               shipping_center(head.store),
               (select min(erp_baesongcourse_idx) from directory.edm_store_erp where erp_store_idx = head.store),
               l.money, l.tax, l.money + l.tax, user_idx, sysdate(), user_idx, sysdate()
        from (select max(ordered), max(shipped), sum(money), sum(tax) from line) l (ordered, shipped, money, tax);
        orders := concat_ws(',', orders, order_key);
    end loop;
    return orders;
end $$;

-- Whether a sheet has already brought this material to an order of the store for that day. `kind` is the note of such orders.
create function came_by_sheet(store text, shipped date, material text, kind text) returns boolean language sql stable
return exists (select from erp_store_balju o join erp_store_balju_list l using (balju_idx)
               where o.store_idx = store and o.chulgo_date = shipped and l.jaje_code = material and strpos(o.note, kind) > 0);

-- A cell without which the sheet can't be saved.
create function needed_number(cell text, line integer, is_quantity boolean default false) returns numeric
language plpgsql set search_path from current as $$
declare
    number constant numeric := case when is_quantity then sheet_quantity(cell) else sheet_number(cell) end;
begin
    if number is null then raise '%행의 숫자를 확인해주십시오: %', line, coalesce(cell, ''); end if;
    return number;
end $$;

create function needed_day(cell text, line integer) returns date language plpgsql as $$
begin
    if cell is null or cell !~ '^\d{4}-\d\d-\d\d$' then raise '%행의 날짜를 확인해주십시오: %', line, coalesce(cell, ''); end if;
    return cell::date;
end $$;

-- The lines of a welfare-card sheet with what their stores pay.
create view welfare_order_price as
select t.ctid as place, t.work_group_idx, m.tax_sw, p.price, s.*
from test_balju_temp t
join directory.ecm_store_info i on i.store_idx = t.store_idx
join directory.ecm_brand b on b.brand_idx = i.brand_idx
join ecm_jaje_master m on m.franchise_idx = b.franchise_idx and m.jaje_code = t.jaje_code_in
cross join lateral (select min(nullif(trim(chulgodanga_type), '')) from directory.edm_store_erp
                    where erp_store_idx = t.store_idx) e (price_column)
cross join lateral (select release_price_of(m, e.price_column)) p (price)
cross join lateral split_tax(p.price * t.qty_in, m.tax_sw = '0', m.tax_sw = '2') s (money, tax, total);

-- Finds the open store with the line's business number; among several the name decides. A line stays 'N' without
-- such a store, a material of the franchise, a price or a quantity.
create procedure match_welfare_orders(work text, user_idx text) language sql set search_path from current as $$
with shop as materialized (select * from store_scope(user_idx, open => 'Y', for_vouchers => true, always_limited => true))
update test_balju_temp t
set job_state = 'N',
    (store_idx, store_nm) = (select min(store_idx), min(store_nm)
                             from (select *, rank() over (order by store_nm is distinct from t.pos_nm_in) from shop
                                   where replace(biz_no, '-', '') = replace(t.biz_no_in, '-', '')) s
                             where rank = 1 having count(*) = 1)
where work_group_idx = work;
update test_balju_temp t set (job_state, money_sum, tax_sum, total_sum) = ('Y', p.money, p.tax, p.total)
from welfare_order_price p
where p.work_group_idx = work and t.work_group_idx = work and p.place = t.ctid and p.price > 0
  and sheet_quantity(t.qty_in::text) > 0
$$;

create procedure sp_test_balju_temp(arg_work_group_idx text, arg_user_idx text, inout orders text default null) language sql
set search_path from current as $$
select write_sheet_orders(jsonb_agg(l), arg_user_idx, '복지카드')
from (select row_number() over (order by t.store_nm) as voucher, 1 as line, t.store_idx, t.jaje_code_in as jaje_code,
             t.balju_date_in as ordered, t.chulgo_date_in as shipped, t.qty_in as qty, p.price, p.tax_sw, p.money, p.tax
      from test_balju_temp t join welfare_order_price p on p.work_group_idx = t.work_group_idx and p.place = t.ctid
      where t.work_group_idx = arg_work_group_idx and t.job_state = 'Y') l
$$;
