-- Counts. Each books the rows into which a count was entered, against the stock as it is at that moment.

-- The turn that post_stock waits for too. Call it in a statement of its own before reading the stock.
create function lock_stock() returns void language sql set search_path from current
as $$ select pg_advisory_xact_lock(hashtext('stock'), hashtext(current_schema())) $$;

-- A count that finds no difference is one too.
create procedure book_counts(gaps stock_change[]) language plpgsql set search_path from current as $$
begin
    insert into erp_stock_count select place, owner, jaje_code, day from unnest(gaps) on conflict do nothing;
    gaps := array(select g from unnest(gaps) g where qty <> 0);
    call correct_stock(gaps);
    call keep_counts(gaps);
end $$;

create procedure erp_center_mat_mng_silsa(arg_group_idx text) language plpgsql set search_path from current as $$
declare
    sheet record;
    gaps stock_change[];
begin
    perform lock_stock();
    for sheet in select distinct franchise_idx, user_set_date as day from erp_center_mat_temp where group_idx = arg_group_idx loop
        gaps := array(
            select ('centre', sheet.franchise_idx, jaje_code, sheet.day, gap, gap * coalesce(c.buy_price, 0))::stock_change
            from erp_center_mat_temp c
            left join stock_on('centre', sheet.franchise_idx, sheet.day, sheet.day) s using (jaje_code)
            cross join lateral (select c.silsa_qty - coalesce(s.late_qty, 0)) g (gap)
            where c.group_idx = arg_group_idx and (c.franchise_idx, c.user_set_date) = (sheet.franchise_idx, sheet.day)
              and c.mat_data_change = 'Y' and gap is not null);
        call book_counts(gaps);
    end loop;
end $$;

create procedure erp_store_jaje_mng_silsa(arg_group_idx text) language plpgsql set search_path from current as $$
declare
    sheet record;
    gaps stock_change[];
begin
    perform lock_stock();
    for sheet in select distinct store_idx, user_set_date as day from erp_store_jaje_temp where group_idx = arg_group_idx loop
        gaps := array(
            select ('store', sheet.store_idx, jaje_code, sheet.day, gap,
                    round(gap * coalesce(p.unit_price, 0), 6))::stock_change
            from erp_store_jaje_temp c
            left join stock_on('store', sheet.store_idx, sheet.day, sheet.day) s using (jaje_code)
            left join store_material_prices(sheet.store_idx) p using (jaje_code)
            cross join lateral (select c.silsa_qty - coalesce(s.late_qty, 0)) g (gap)
            where c.group_idx = arg_group_idx and (c.store_idx, c.user_set_date) = (sheet.store_idx, sheet.day)
              and c.mat_data_change = 'Y' and gap is not null);
        call book_counts(gaps);
    end loop;
end $$;
