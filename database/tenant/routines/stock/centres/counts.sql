-- Counts. Each books the rows into which a count was entered, against the stock as it is at that moment.

-- The turn that post_stock waits for too. Call it in a statement of its own before reading the stock.
create function lock_stock() returns void language sql set search_path from current
as $$ select pg_advisory_xact_lock(hashtext('stock'), hashtext(current_schema())) $$;

create procedure erp_center_mat_mng_silsa(arg_group_idx text) language plpgsql set search_path from current as $$
declare
    sheet record;
begin
    perform lock_stock();
    for sheet in select distinct franchise_idx, user_set_date as day from erp_center_mat_temp where group_idx = arg_group_idx loop
        insert into erp_center_mat_day_sum as t (franchise_idx, center_code, mat_in_cd, base_day, recalc_qty, recalc_sum)
        select c.franchise_idx, c.center_code, jaje_code, sheet.day, gap, gap * coalesce(c.buy_price, 0)
        from erp_center_mat_temp c
        left join stock_on('centre', sheet.franchise_idx, sheet.day, sheet.day) s using (jaje_code)
        cross join lateral (select c.silsa_qty - coalesce(s.late_qty, 0)) g (gap)
        where c.group_idx = arg_group_idx and (c.franchise_idx, c.user_set_date) = (sheet.franchise_idx, sheet.day)
          and c.mat_data_change = 'Y' and gap <> 0
        on conflict (franchise_idx, center_code, mat_in_cd, base_day) do update
        set recalc_qty = t.recalc_qty + excluded.recalc_qty, recalc_sum = t.recalc_sum + excluded.recalc_sum;
    end loop;
end $$;

create procedure erp_store_jaje_mng_silsa(arg_group_idx text) language plpgsql set search_path from current as $$
declare
    sheet record;
begin
    perform lock_stock();
    for sheet in select distinct store_idx, user_set_date as day from erp_store_jaje_temp where group_idx = arg_group_idx loop
        insert into erp_store_goods_day_sum as t (store_idx, jaje_code, base_day, recalc_qty, recalc_sum)
        select c.store_idx, jaje_code, sheet.day, gap, round(gap * coalesce(p.unit_price, 0), 6)
        from erp_store_jaje_temp c
        left join stock_on('store', sheet.store_idx, sheet.day, sheet.day) s using (jaje_code)
        left join store_material_prices(sheet.store_idx) p using (jaje_code)
        cross join lateral (select c.silsa_qty - coalesce(s.late_qty, 0)) g (gap)
        where c.group_idx = arg_group_idx and (c.store_idx, c.user_set_date) = (sheet.store_idx, sheet.day)
          and c.mat_data_change = 'Y' and gap <> 0
        on conflict (store_idx, jaje_code, base_day) do update
        set recalc_qty = t.recalc_qty + excluded.recalc_qty, recalc_sum = t.recalc_sum + excluded.recalc_sum;
    end loop;
    insert into erp_store_jaje_count (store_idx, jaje_code, base_day)
    select store_idx, jaje_code, user_set_date from erp_store_jaje_temp
    where group_idx = arg_group_idx and mat_data_change = 'Y' and silsa_qty is not null
    on conflict do nothing;
end $$;
