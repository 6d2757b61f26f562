-- What leaves a store by the recipes of head office: the materials of goods sold or produced.

-- The goods that a store may produce on a day, and those that it has.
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

-- What is booked is never computed again. Only a change of the quantity sold or produced is booked, on its own day:
-- more by the recipe and prices in use, less off what was booked for it, newest first.

-- What stays of a booking, which stands behind `earlier` ones, when they shall come to `total`.
create function still_booked(qty numeric, earlier numeric, total numeric) returns numeric language sql immutable
return sign(qty) * greatest(0, least(abs(qty), sign(qty) * total - abs(earlier)));

-- Bookings are read and changed by one at a time. It comes before the stock's lock.
create function lock_issues() returns void language sql set search_path from current
as $$ select pg_advisory_xact_lock(hashtext('issues'), hashtext(current_schema())) $$;

create type material_issue as (store_idx text, base_day date, jaje_code text, qty numeric, amount numeric);

-- Adds to what stores issued.
create procedure issue_materials(issues material_issue[]) language plpgsql set search_path from current as $$
declare
    changes constant stock_change[] := array(
        select ('store', store_idx, jaje_code, base_day, -qty, -amount)::stock_change from unnest(issues));
begin
    if cardinality(issues) = 0 then return; end if;
    perform lock_stock();
    insert into erp_store_goods_day_sum as t (store_idx, jaje_code, base_day, chulgo_qty, chulgo_sum)
    select store_idx, jaje_code, base_day, sum(qty), sum(amount) from unnest(issues) group by store_idx, jaje_code, base_day
    on conflict (store_idx, jaje_code, base_day) do update
    set chulgo_qty = t.chulgo_qty + excluded.chulgo_qty, chulgo_sum = t.chulgo_sum + excluded.chulgo_sum;
    call keep_counts(changes, are_sales => true);
end $$;

create type goods_sold as (store_idx text, base_day date, prod_cd text, issued numeric, taken_back numeric);

-- The sales of goods that were produced on their day, or of which another quantity is booked. Unlike a subquery,
-- `return query` reads in parallel.
create function sales_to_book(stores text[], first_day date, last_day date) returns setof goods_sold
language plpgsql stable set search_path from current set plan_cache_mode = force_custom_plan as $$
declare
    first_ymd constant text := to_char(first_day, 'YYYYMMDD');
    last_ymd constant text := to_char(last_day, 'YYYYMMDD');
begin
    return query
    select store_idx, base_day, prod_cd, sum(issued), sum(taken_back)
    from (select store_idx, first_day + n, prod_cd, issued, taken_back, 0, false
          from (select store_idx, count_ymd, prod_cd, sum(greatest(qty, 0)) as issued, -sum(least(qty, 0)) as taken_back
                from sale_line where count_ymd between first_ymd and last_ymd and store_idx = any (stores) and is_valid
                group by store_idx, count_ymd, prod_cd) s
          join generate_series(0, last_day - first_day) n on to_char(first_day + n, 'YYYYMMDD') = count_ymd
          union all
          select store_idx, base_day, prod_cd, 0, 0, qty, false from erp_jaje_recipe_issue
          union all
          select store_idx, base_day, prod_cd, 0, 0, 0, true from erp_jaje_recipe_product
    ) u (store_idx, base_day, prod_cd, issued, taken_back, booked, is_produced)
    where store_idx = any (stores) and base_day between first_day and last_day and prod_cd is not null
    group by store_idx, base_day, prod_cd
    having sum(issued - taken_back) <> sum(booked) or bool_or(is_produced);
end $$;

-- The `materials` of a booking for each of these goods, by their codes. Prices only what they are made of.
create function priced_recipes(store text, goods text[]) returns jsonb language plpgsql stable set search_path from current as $$
declare
    brand constant text := (select brand_idx from directory.ecm_store_info where store_idx = store);
    prices constant jsonb := (
        select jsonb_object_agg(jaje_code, unit_price) from store_material_prices(store)
        where jaje_code = any (array(select jaje_code from recipe_use where brand_idx = brand and prod_cd = any (goods))));
begin
    return (select jsonb_object_agg(prod_cd, materials)
            from (select prod_cd, jsonb_object_agg(jaje_code, array[used_qty, round(used_qty * price, 6)]) as materials
                  from recipe_use, coalesce((prices ->> jaje_code)::numeric, 0) price
                  where brand_idx = brand and prod_cd = any (goods) group by prod_cd) r);
end $$;

-- What must be added to the bookings, or taken off them, for these sales. Goods produced on a day count by their
-- production instead; what was booked for them waits until that is 0. Those without a recipe are booked with no
-- materials, so that a new recipe leaves the past alone.
create function booking_changes(sales goods_sold[]) returns setof erp_jaje_recipe_issue language sql stable
begin atomic
    with due as (
        select store_idx, base_day, prod_cd, is_produced, case when is_produced then 0 else s.issued - s.taken_back end as total
        from unnest(sales) s left join erp_jaje_recipe_product_plan p using (store_idx, base_day, prod_cd),
             coalesce(p.product_qty > 0, false) is_produced
    ), booked as (
        select i.*, case when is_produced then known else 0 end as now_waiting,
               still_booked(known, sum(known) over (partition by store_idx, base_day, prod_cd order by seq) - known, total) as kept
        from due join erp_jaje_recipe_issue i using (store_idx, base_day, prod_cd), lateral (select qty + waiting) k (known)
    ), more as (
        select store_idx, base_day, prod_cd, total - coalesce(sum(kept), 0) as qty, coalesce(max(seq), 0) as last_seq,
               (array_agg(materials order by seq desc))[1] as last_materials
        from due left join booked using (store_idx, base_day, prod_cd)
        group by store_idx, base_day, prod_cd, total having total <> coalesce(sum(kept), 0)
    ), in_use as materialized (
        select store_idx, priced_recipes(store_idx, array_agg(distinct prod_cd)) as recipes from more group by store_idx
    )
    select store_idx, base_day, prod_cd, seq, sum(qty), materials, sum(now_waiting)
    from (select store_idx, base_day, prod_cd, seq, kept - qty as qty, materials, now_waiting from booked
          where (kept, now_waiting) <> (qty, waiting)
          union all
          select store_idx, base_day, prod_cd, last_seq + (materials is distinct from last_materials)::integer, qty, materials, 0
          from more join in_use using (store_idx), coalesce(recipes -> prod_cd, '{}') materials) c
    group by store_idx, base_day, prod_cd, seq, materials;
end;

-- Holds up vouchers only for its last statement, and only when there is something to write.
create procedure book_sales(sales goods_sold[]) language plpgsql set search_path from current
set plan_cache_mode = force_custom_plan as $$
declare
    changes erp_jaje_recipe_issue[];
    issues material_issue[];
begin
    if cardinality(sales) = 0 then return; end if;
    perform lock_issues();
    -- A production shows the sales beside it, on its newest row.
    update erp_jaje_recipe_product p set chulgo_qty = n.issued, bipgo_qty = n.taken_back
    from (select ejrp_idx, issued * is_newest as issued, taken_back * is_newest as taken_back
          from (select *, (ejrp_idx = max(ejrp_idx) over (partition by store_idx, base_day, prod_cd))::integer as is_newest
                from unnest(sales) join erp_jaje_recipe_product using (store_idx, base_day, prod_cd)) r) n
    where p.ejrp_idx = n.ejrp_idx and (p.chulgo_qty, p.bipgo_qty) is distinct from (n.issued, n.taken_back);

    changes := array(select c from booking_changes(sales) c);
    merge into erp_jaje_recipe_issue i using unnest(changes) c
    on (i.store_idx, i.base_day, i.prod_cd, i.seq) = (c.store_idx, c.base_day, c.prod_cd, c.seq)
    when matched and i.qty + c.qty = 0 and c.waiting = 0 then delete
    when matched then update set qty = i.qty + c.qty, waiting = c.waiting
    when not matched then insert values (c.store_idx, c.base_day, c.prod_cd, c.seq, c.qty, c.materials, 0);

    issues := array(select (store_idx, base_day, m.key, sum(qty * m.value[0]::numeric), sum(qty * m.value[1]::numeric))::material_issue
                    from unnest(changes), jsonb_each(materials) m group by store_idx, base_day, m.key);
    call issue_materials(issues);
end $$;

-- Books what has changed in the sales of a day, or of the days up to `last_day`.
create procedure post_recipe_issues(stores text[], day date, last_day date default null) language plpgsql
set search_path from current as $$
declare
    sales constant goods_sold[] := array(select s from sales_to_book(stores, day, coalesce(last_day, day)) s);
begin
    call book_sales(sales);
end $$;

-- Looks eight days back, for tills that were cut off.
create procedure job_recipe_issues() language plpgsql set search_path from current as $$
declare
    stores constant text[] := array(select store_idx from home_store where brand_idx in (select store_idx from erp_jaje_recipe));
begin
    call post_recipe_issues(stores, current_date - 8, current_date);
end $$;

-- The newest dated recipe of a goods; a new one when the recipe in use has other materials, quantities or prices.
create function current_recipe_group(brand text, goods text) returns text language plpgsql set search_path from current as $$
declare
    newest text := (select max(group_idx) from erp_jaje_recipe_group where store_idx = brand and prod_cd = goods);
    in_use constant jsonb := (
        select jsonb_object_agg(jaje_code, array[used_qty, round(used_qty * net_unit_price(release_price1, release_weight, tax_sw), 6)])
        from recipe_use r
        join directory.ecm_brand b using (brand_idx)
        left join ecm_jaje_master m using (franchise_idx, jaje_code)
        where r.brand_idx = brand and r.prod_cd = goods);
begin
    if in_use <> (select coalesce(jsonb_object_agg(jaje_code, array[used_qty, used_money]), '{}') from erp_jaje_recipe_group
                  where group_idx = newest and store_idx = brand and prod_cd = goods) then
        newest := sql_get_seq('I', 'ERPJAJERECIPE', 5);
        insert into erp_jaje_recipe_group (group_idx, store_idx, prod_cd, jaje_code, used_qty, used_money)
        select newest, brand, goods, key, value[0]::numeric, value[1]::numeric from jsonb_each(in_use);
    end if;
    return newest;
end $$;

-- Brings the production rows of a goods to these quantities.
create procedure set_production(store text, day date, goods text, recipe text, produced numeric, discarded numeric)
language plpgsql set search_path from current as $$
begin
    update erp_jaje_recipe_product p
    set product_qty = still_booked(product_qty, produced_before, produced),
        discard_qty = still_booked(discard_qty, discarded_before, discarded)
    from (select ejrp_idx, sum(product_qty) over oldest_first - product_qty as produced_before,
                 sum(discard_qty) over oldest_first - discard_qty as discarded_before
          from erp_jaje_recipe_product where (store_idx, base_day, prod_cd) = (store, day, goods)
          window oldest_first as (order by recipe_group_idx nulls first, ejrp_idx)) b
    where p.ejrp_idx = b.ejrp_idx;

    merge into erp_jaje_recipe_product p
    using (select produced - coalesce(sum(product_qty), 0), discarded - coalesce(sum(discard_qty), 0)
           from erp_jaje_recipe_product where (store_idx, base_day, prod_cd) = (store, day, goods)) more (product_qty, discard_qty)
    on (p.store_idx, p.base_day, p.prod_cd) = (store, day, goods) and p.recipe_group_idx is not distinct from recipe
    when matched then update set product_qty = p.product_qty + more.product_qty, discard_qty = p.discard_qty + more.discard_qty
    when not matched and (more.product_qty, more.discard_qty) <> (0, 0) then
        insert (ejrp_idx, store_idx, base_day, prod_cd, recipe_group_idx, product_qty, discard_qty, chulgo_qty, bipgo_qty)
        values (sql_get_seq('I', 'ERPJAJERECIPE', 5), store, day, goods, recipe, more.product_qty, more.discard_qty, 0, 0);
end $$;

-- Registers what was changed in the work rows, and returns the number of goods. The sales of others are left alone.
create function fn_recipe_product_reg(arg_group_idx text, arg_base_day text, arg_store_idx text, arg_user text)
returns integer language plpgsql set search_path from current as $$
declare
    day constant date := arg_base_day::date;
    brand constant text := (select brand_idx from directory.ecm_store_info where store_idx = arg_store_idx);
    entered record;
    goods text[] := '{}';
    sales goods_sold[];
    issues material_issue[];
begin
    if brand is null then return -1; end if;
    perform lock_issues();
    issues := array(select (store_idx, day, jaje_code, -product_qty, -product_sum)::material_issue
                    from produced_material where (store_idx, base_day) = (arg_store_idx, day));
    for entered in select * from erp_jaje_recipe_product_temp where group_idx = arg_group_idx and is_change = 'Y' loop
        insert into erp_jaje_recipe_product_plan as p (store_idx, base_day, prod_cd, product_qty, discard_qty)
        values (arg_store_idx, day, entered.prod_cd, entered.product_qty, entered.discard_qty)
        on conflict (store_idx, base_day, prod_cd) do update
        set product_qty = coalesce(nullif(entered.product_qty, entered.ori_product_qty), p.product_qty),
            discard_qty = coalesce(nullif(entered.discard_qty, entered.ori_discard_qty), p.discard_qty)
        returning p.product_qty, p.discard_qty into entered.product_qty, entered.discard_qty;
        call set_production(arg_store_idx, day, entered.prod_cd, current_recipe_group(brand, entered.prod_cd),
                            entered.product_qty, entered.discard_qty);
        goods := goods || entered.prod_cd;
    end loop;
    issues := issues || array(select (store_idx, day, jaje_code, product_qty, product_sum)::material_issue
                              from produced_material where (store_idx, base_day) = (arg_store_idx, day));
    sales := array(select s from sales_to_book(array[arg_store_idx], day, day) s where s.prod_cd = any (goods));
    call book_sales(sales);
    call issue_materials(issues);
    return cardinality(goods);
end $$;
