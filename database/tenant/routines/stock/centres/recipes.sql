-- What leaves a store by the recipes of head office: goods sold, produced, or gone without a bill.

-- The goods of a store that an other shipment can name.
create function shippable_goods(store text) returns setof pi_master language sql stable
begin atomic
    select g.* from pi_master g join directory.ecm_store_info s using (store_idx)
    where g.store_idx = store and g.virtual = 'N' and g.use_yn = 'Y'
      and exists (select from recipe_use r where r.brand_idx = s.brand_idx and r.prod_cd = g.prod_cd);
end;

-- Those that it may produce on a day, and those that it has.
create function producible_goods(store text, day date) returns table (prod_cd text) language sql stable
begin atomic
    select r.prod_cd from directory.ecm_store_info s
    join recipe_use r using (brand_idx)
    join erp_store_pi_recipe_mng u on u.store_idx = s.store_idx and u.prod_cd = r.prod_cd and u.use_yn = 1
    where s.store_idx = store
    union
    select p.prod_cd from erp_jaje_recipe_product_plan p where p.store_idx = store and p.base_day = day;
end;

create view produced_material as
select p.store_idx, p.base_day, p.prod_cd, g.jaje_code,
       g.used_qty * p.product_qty as product_qty, g.used_money * p.product_qty as product_sum,
       g.used_qty * p.discard_qty as discard_qty, g.used_money * p.discard_qty as discard_sum
from erp_jaje_recipe_product p
join directory.ecm_store_info s using (store_idx)
join erp_jaje_recipe_group g on (g.group_idx, g.store_idx, g.prod_cd) = (p.recipe_group_idx, s.brand_idx, p.prod_cd);

-- Issues are set by one at a time: else the slower would write what it had read before the other.
create function lock_issues() returns void language sql set search_path from current
as $$ select pg_advisory_xact_lock(hashtext('issues'), hashtext(current_schema())) $$;

-- Sets what stores issued on a day: the materials of what they produced, and of the other goods that they sold.
-- It may be repeated, and holds up vouchers only once it has something to write.
create procedure post_recipe_issues(stores text[], day date) language plpgsql set search_path from current
set plan_cache_mode = force_custom_plan as $$
declare
    ymd constant text := to_char(day, 'YYYYMMDD');
begin
    perform lock_issues();
    with sold as materialized (
        select store_idx, prod_cd, coalesce(sum(qty) filter (where qty > 0), 0) as issued,
               coalesce(-sum(qty) filter (where qty < 0), 0) as taken_back
        from sale_line where count_ymd = ymd and store_idx = any (stores) and is_valid
        group by store_idx, prod_cd
    ), beside_production as ( -- on the newest row of each goods
        update erp_jaje_recipe_product p set chulgo_qty = n.issued, bipgo_qty = n.taken_back
        from (select r.ejrp_idx, coalesce(s.issued, 0) as issued, coalesce(s.taken_back, 0) as taken_back
              from (select *, row_number() over (partition by store_idx, prod_cd order by ejrp_idx desc) as age
                    from erp_jaje_recipe_product where store_idx = any (stores) and base_day = day) r
              left join sold s on (s.store_idx, s.prod_cd, 1) = (r.store_idx, r.prod_cd, r.age)) n
        where p.ejrp_idx = n.ejrp_idx and (p.chulgo_qty, p.bipgo_qty) is distinct from (n.issued, n.taken_back)
    ), by_sales as (
        select s.store_idx, r.jaje_code, sum((s.issued - s.taken_back) * r.used_qty) as qty
        from sold s
        join directory.ecm_store_info i using (store_idx)
        join recipe_use r using (brand_idx, prod_cd)
        where not exists (select from erp_jaje_recipe_product_plan p
                          where (p.store_idx, p.base_day, p.prod_cd) = (s.store_idx, day, s.prod_cd) and p.product_qty > 0)
        group by s.store_idx, r.jaje_code
    ), prices as materialized (
        select s.store_idx, p.* from (select distinct store_idx from by_sales) s
        cross join store_material_prices(s.store_idx) p
    ), issued as (
        select store_idx, jaje_code, coalesce(sum(qty), 0) as qty, coalesce(round(sum(amount), 6), 0) as amount
        from (select store_idx, jaje_code, qty, qty * unit_price from by_sales left join prices using (store_idx, jaje_code)
              union all
              select store_idx, jaje_code, product_qty, product_sum from produced_material
              where store_idx = any (stores) and base_day = day) u (store_idx, jaje_code, qty, amount)
        group by store_idx, jaje_code
    ), changed as materialized (
        select store_idx, jaje_code, coalesce(i.qty, 0) as qty, coalesce(i.amount, 0) as amount, lock_stock()::text
        from issued i
        full join (select * from erp_store_goods_day_sum where store_idx = any (stores) and base_day = day) d
            using (store_idx, jaje_code)
        where (coalesce(i.qty, 0), coalesce(i.amount, 0)) <> (coalesce(d.chulgo_qty, 0), coalesce(d.chulgo_sum, 0))
    )
    insert into erp_store_goods_day_sum (store_idx, jaje_code, base_day, chulgo_qty, chulgo_sum)
    select store_idx, jaje_code, day, qty, amount from changed
    on conflict (store_idx, jaje_code, base_day) do update
    set chulgo_qty = excluded.chulgo_qty, chulgo_sum = excluded.chulgo_sum;
end $$;

-- Today and yesterday follow the tills. The week before is booked only where nothing is yet, for tills that were
-- cut off: a new recipe or price must not rewrite it.
create procedure job_recipe_issues() language plpgsql set search_path from current as $$
declare
    due record;
begin
    for due in
        select current_date - ago as day, array_agg(s.store_idx) as stores
        from generate_series(0, 8) ago
        join directory.ecm_store_info s on s.brand_idx in (select brand_idx from recipe_use)
        where ago < 2 or not exists (select from erp_store_goods_day_sum d
                                     where d.store_idx = s.store_idx and d.base_day = current_date - ago and d.chulgo_qty <> 0)
        group by ago order by ago desc
    loop
        call post_recipe_issues(due.stores, due.day);
    end loop;
end $$;

-- The newest dated recipe of a goods; a new one when the recipe in use has other materials or quantities.
create function current_recipe_group(brand text, goods text) returns text language plpgsql set search_path from current as $$
declare
    newest text := (select max(group_idx) from erp_jaje_recipe_group where store_idx = brand and prod_cd = goods);
begin
    if (select jsonb_object_agg(jaje_code, used_qty) from recipe_use where brand_idx = brand and prod_cd = goods)
       <> (select coalesce(jsonb_object_agg(jaje_code, used_qty), '{}') from erp_jaje_recipe_group
           where group_idx = newest and store_idx = brand and prod_cd = goods) then
        newest := sql_get_seq('I', 'ERPJAJERECIPE', 5);
        insert into erp_jaje_recipe_group (group_idx, store_idx, prod_cd, jaje_code, used_qty, used_money)
        select newest, brand, goods, r.jaje_code, r.used_qty,
               round(r.used_qty * net_unit_price(m.release_price1, m.release_weight, m.tax_sw), 6)
        from recipe_use r
        join directory.ecm_brand b using (brand_idx)
        left join ecm_jaje_master m using (franchise_idx, jaje_code)
        where r.brand_idx = brand and r.prod_cd = goods;
    end if;
    return newest;
end $$;

-- Registers the changed work rows, and returns their number. What differs from the production so far goes under
-- the newest recipe.
create function fn_recipe_product_reg(arg_group_idx text, arg_base_day text, arg_store_idx text, arg_user text)
returns integer language plpgsql set search_path from current as $$
declare
    day constant date := arg_base_day::date;
    brand constant text := (select brand_idx from directory.ecm_store_info where store_idx = arg_store_idx);
    entered record;
    recipe text;
    produced numeric;
    discarded numeric;
    registered integer := 0;
begin
    if brand is null then return -1; end if;
    perform lock_issues();
    for entered in select * from erp_jaje_recipe_product_temp where group_idx = arg_group_idx and is_change = 'Y' loop
        insert into erp_jaje_recipe_product_plan (store_idx, base_day, prod_cd, product_qty, discard_qty)
        values (arg_store_idx, day, entered.prod_cd, entered.product_qty, entered.discard_qty)
        on conflict (store_idx, base_day, prod_cd) do update
        set product_qty = excluded.product_qty, discard_qty = excluded.discard_qty;

        recipe := current_recipe_group(brand, entered.prod_cd);
        select entered.product_qty - coalesce(sum(product_qty), 0), entered.discard_qty - coalesce(sum(discard_qty), 0)
        into produced, discarded
        from erp_jaje_recipe_product where (store_idx, base_day, prod_cd) = (arg_store_idx, day, entered.prod_cd);
        update erp_jaje_recipe_product set product_qty = product_qty + produced, discard_qty = discard_qty + discarded
        where (store_idx, base_day, prod_cd) = (arg_store_idx, day, entered.prod_cd)
          and recipe_group_idx is not distinct from recipe;
        if not found then
            insert into erp_jaje_recipe_product
                (ejrp_idx, store_idx, base_day, prod_cd, recipe_group_idx, product_qty, discard_qty, chulgo_qty, bipgo_qty)
            values (sql_get_seq('I', 'ERPJAJERECIPE', 5), arg_store_idx, day, entered.prod_cd, recipe, produced, discarded, 0, 0);
        end if;
        registered := registered + 1;
    end loop;
    call post_recipe_issues(array[arg_store_idx], day);
    return registered;
end $$;

-- Stores an other shipment from its work lines. The result is 1, or 0 for a voucher that is no longer registered.
create function fn_erp_pos_etc_sale(arg_reg_mode text, arg_reg_type text, arg_store_idx text, inout arg_jeonpyo_idx text,
                                    arg_group_idx text, arg_user text, arg_sale_type text, arg_sale_date text,
                                    arg_sale_note text, out result integer)
language plpgsql set search_path from current as $$
begin
    if arg_reg_mode = 'INSERT' then
        arg_jeonpyo_idx := sql_get_seq('E', 'ERPPOSETCSALEWORK', 5);
        insert into erp_pos_etc_sale (jeonpyo_idx, store_idx, jeonpyo_state, reg_date)
        values (arg_jeonpyo_idx, arg_store_idx, 'Y', sysdate());
    end if;
    update erp_pos_etc_sale
    set reg_type = arg_reg_type, sale_type = arg_sale_type, sale_date = arg_sale_date::date, note_text = arg_sale_note,
        upd_date = sysdate(), upd_user = arg_user,
        (money_sum, tax_sum, total_sum) = (
            select coalesce(sum(sal_amt), 0), coalesce(sum(sal_vat), 0), coalesce(sum(sal_tot_amt), 0)
            from erp_pos_etc_sale_list_temp where group_idx = arg_group_idx)
    where jeonpyo_idx = arg_jeonpyo_idx and store_idx = arg_store_idx and jeonpyo_state = 'Y';
    result := found::integer;
    if result = 0 then return; end if;

    delete from erp_pos_etc_sale_recipe where jeonpyo_idx = arg_jeonpyo_idx;
    delete from erp_pos_etc_sale_list where jeonpyo_idx = arg_jeonpyo_idx;
    insert into erp_pos_etc_sale_list (jeonpyo_list_idx, jeonpyo_idx, prod_cd, qty, sal_danga, sal_amt, sal_vat, sal_tot_amt,
                                       tax_sw, pur_amt, pur_vat, pur_tot_amt)
    select coalesce(jeonpyo_list_idx, sql_get_seq('I', 'ERPPOSETCSALEWORK', 5)), arg_jeonpyo_idx, prod_cd, qty, sal_danga,
           sal_amt, sal_vat, sal_tot_amt, tax_sw, pur_amt, pur_vat, pur_tot_amt
    from erp_pos_etc_sale_list_temp where group_idx = arg_group_idx;

    -- sal_danga is the material in one dish; the purchase prices are for one dish too.
    insert into erp_pos_etc_sale_recipe (jeonpyo_list_idx, jaje_code, jeonpyo_idx, prod_cd, sal_tot_qty, recipe_qty, sal_danga,
                                         sal_amt, sal_vat, sal_tot_amt, tax_sw, pur_amt, pur_vat, pur_tot_amt)
    select l.jeonpyo_list_idx, r.jaje_code, l.jeonpyo_idx, l.prod_cd, l.qty * r.used_qty, r.used_qty, dish,
           sale.money, sale.tax, sale.total, m.tax_sw, cost.money, cost.tax, cost.total
    from erp_pos_etc_sale_list l
    join directory.ecm_store_info s on s.store_idx = arg_store_idx
    join directory.ecm_brand b using (brand_idx)
    join recipe_use r using (brand_idx, prod_cd)
    left join ecm_jaje_master m using (franchise_idx, jaje_code)
    left join store_material_prices(arg_store_idx) p using (jaje_code)
    cross join lateral (select round(r.used_qty * coalesce(p.unit_price, 0), 6)) d (dish)
    cross join lateral split_tax(dish * l.qty, m.tax_sw in ('0', '2'), false) sale
    cross join lateral split_tax(round(r.used_qty * net_unit_price(m.buy_price1, m.release_weight, m.tax_sw), 6),
                                 m.tax_sw in ('0', '2'), false) cost
    where l.jeonpyo_idx = arg_jeonpyo_idx;
end $$;

create function delete_etc_sale_lines() returns trigger language plpgsql set search_path from current as $$
begin
    delete from erp_pos_etc_sale_recipe where jeonpyo_idx = old.jeonpyo_idx;
    delete from erp_pos_etc_sale_list where jeonpyo_idx = old.jeonpyo_idx;
    return null;
end $$;

create trigger its_lines after delete on erp_pos_etc_sale for each row execute function delete_etc_sale_lines();
