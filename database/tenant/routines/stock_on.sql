-- The sums of all three kinds of stock under the same names, as the views stock_day and stock_month.
do $$
declare
    span record;
begin
    for span in values ('day', 'base_day', 'sale_sum'), ('month', 'base_year_month', '0') loop
        execute format($view$
            create view stock_%1$s as
            select 'store' as place, store_idx as owner, jaje_code, %2$s as day, ipgo_qty, ipgo_sum, chulgo_qty, chulgo_sum,
                   bipgo_qty, bipgo_sum, bchulgo_qty, bchulgo_sum, disuse_qty, disuse_sum, pos_etc_sale_qty, pos_etc_sale_sum,
                   trans_in_qty, trans_in_sum, trans_out_qty, trans_out_sum, recalc_qty, recalc_sum
            from erp_store_goods_%1$s_sum
            union all
            select 'centre', franchise_idx, jaje_code, %2$s, ipgo_qty, ipgo_sum, chulgo_qty, chulgo_sum,
                   bipgo_qty, bipgo_sum, bchulgo_qty, bchulgo_sum, disuse_qty, disuse_sum, 0, 0, 0, 0, 0, 0, 0, 0
            from erp_store_balju_%1$s_sum
            union all
            select 'centre', franchise_idx, mat_in_cd, %2$s, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, recalc_qty, recalc_sum
            from erp_center_mat_%1$s_sum
            union all
            select 'own', store_idx, mat_in_cd, %2$s, ipgo_qty, 0, sale_qty, %3$s, 0, 0, return_qty, 0, 0, 0, 0, 0,
                   trans_in_qty, 0, trans_out_qty, 0, recalc_qty, 0
            from erp_material_%1$s_sum
            $view$, span.column1, span.column2, span.column3);
    end loop;
end $$;

-- Stock before a period (last_), its movements, and stock after it (late_), for each material that ever moved; in
-- weight units, amounts without tax.
--   'centre'  head-office materials in the centres of a franchise
--   'store'   head-office materials in a store
--   'own'     a store's own materials: jaje_code is mat_in_cd, sales are chulgo, returns to suppliers bchulgo. Only
--             sales have an amount, the stock has none.
create function stock_on(place text, owner text, first_day date, last_day date)
returns table (jaje_code text, last_qty numeric, last_sum numeric, ipgo_qty numeric, ipgo_sum numeric,
               chulgo_qty numeric, chulgo_sum numeric, bipgo_qty numeric, bipgo_sum numeric,
               bchulgo_qty numeric, bchulgo_sum numeric, disuse_qty numeric, disuse_sum numeric,
               pos_etc_sale_qty numeric, pos_etc_sale_sum numeric, trans_in_qty numeric, trans_in_sum numeric,
               trans_out_qty numeric, trans_out_sum numeric, recalc_qty numeric, recalc_sum numeric,
               late_qty numeric, late_sum numeric)
language sql stable parallel safe
begin atomic
    select jaje_code, sum(net_qty * (1 - within)), sum(net_sum * (1 - within)),
           sum(ipgo_qty * within), sum(ipgo_sum * within), sum(chulgo_qty * within), sum(chulgo_sum * within),
           sum(bipgo_qty * within), sum(bipgo_sum * within), sum(bchulgo_qty * within), sum(bchulgo_sum * within),
           sum(disuse_qty * within), sum(disuse_sum * within), sum(pos_etc_sale_qty * within), sum(pos_etc_sale_sum * within),
           sum(trans_in_qty * within), sum(trans_in_sum * within), sum(trans_out_qty * within), sum(trans_out_sum * within),
           sum(recalc_qty * within), sum(recalc_sum * within), sum(net_qty), sum(net_sum)
    from (select * from stock_month where day <= first_day - extract(day from first_day)::integer
          union all
          select * from stock_day where day > first_day - extract(day from first_day)::integer and day <= last_day) s
    cross join lateral (
        select (day >= first_day)::integer,
               ipgo_qty + bipgo_qty - chulgo_qty - bchulgo_qty - disuse_qty - pos_etc_sale_qty
                   + trans_in_qty - trans_out_qty + recalc_qty,
               case when s.place <> 'own' then ipgo_sum + bipgo_sum - chulgo_sum - bchulgo_sum - disuse_sum - pos_etc_sale_sum
                                               + trans_in_sum - trans_out_sum + recalc_sum end) n (within, net_qty, net_sum)
    where s.place = stock_on.place and s.owner = stock_on.owner and first_day <= last_day
    group by jaje_code;
end;
