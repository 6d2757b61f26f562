-- The stock of head-office materials follows the vouchers. What moves it stands in one view; triggers take a voucher
-- or line out of the day sums as it was, and put it in as it is. So a voucher and its lines must not be written by one
-- and the same statement. The month sums follow the day sums by themselves: write those only.

-- Quantities in weight units, amounts without tax. The owner is a franchise (for its centres) or a store.
create view stock_movement as
select 'erp_store_balju' as source, h.balju_idx as voucher, l.balju_list_idx as line, m.*, l.jaje_code,
       l.jaje_qty as qty, l.money_sum as amount
from erp_store_balju h
join erp_store_balju_list l using (balju_idx)
join directory.ecm_store_info s using (store_idx)
join directory.ecm_brand b using (brand_idx)
cross join lateral (values ('centre', b.franchise_idx, h.chulgo_date, 'chulgo'),
                           ('store', h.store_idx, coalesce(h.ipgo_date::date, h.chulgo_date), 'ipgo'))
    as m (place, owner, day, kind)
where h.jeonpyo_state = 'C' or h.jeonpyo_state = 'B' and m.place = 'centre'
union all
select 'erp_store_banpum', h.balju_idx, l.balju_list_idx, m.place, m.owner, h.chulgo_date, m.kind, l.jaje_code,
       l.jaje_qty, l.money_sum
from erp_store_banpum h
join erp_store_banpum_list l using (balju_idx)
join directory.ecm_store_info s using (store_idx)
join directory.ecm_brand b using (brand_idx)
cross join lateral (values ('centre', b.franchise_idx, 'bipgo'), ('store', h.store_idx, 'bchulgo')) as m (place, owner, kind)
where h.jeonpyo_state = 'A'
union all
select 'erp_store_disuse', h.balju_idx, l.balju_list_idx, 'store', h.store_idx, h.chulgo_date, 'disuse', l.jaje_code,
       l.jaje_qty, l.money_sum
from erp_store_disuse h
join erp_store_disuse_list l using (balju_idx)
where h.jeonpyo_state = 'A'
union all
-- What arrived of an order, what went back to a supplier, what a centre disposed of.
select 'erp_purchase_order', h.purchase_order_idx, l.purchase_order_list_idx, 'centre', h.franchise_idx,
       case l.form_types when '2' then coalesce(l.late_date, h.ipgo_date) else h.balju_date end,
       case l.form_types when '2' then 'ipgo' when '4' then 'bchulgo' else 'disuse' end, l.jaje_code,
       l.jaje_qty, l.money_sum
from erp_purchase_order h
join erp_purchase_order_list l using (purchase_order_idx)
where (h.form_types, h.jeonpyo_state, l.form_types) in (('1', 'B', '2'), ('4', 'A', '4'), ('5', 'A', '5'))
union all
-- Transfers have no weight quantity of their own.
select 'erp_store_transfer', h.transfer_idx, l.transfer_list_idx, 'store', m.owner, h.trans_date, m.kind, l.jaje_code,
       l.unit_qty * case l.unit_gubun when 'W' then 1 else box_weight(j.release_weight) end, l.money_sum
from erp_store_transfer h
join erp_store_transfer_list l using (transfer_idx)
join directory.ecm_store_info s using (store_idx)
join directory.ecm_brand b using (brand_idx)
left join ecm_jaje_master j on j.franchise_idx = b.franchise_idx and j.jaje_code = l.jaje_code
cross join lateral (values (h.store_idx, 'trans_out'), (h.to_store_idx, 'trans_in')) as m (owner, kind)
where h.jeonpyo_state = 'A'
union all
select 'erp_pos_etc_sale', h.jeonpyo_idx, l.jeonpyo_list_idx, 'store', h.store_idx, h.sale_date, 'pos_etc_sale', l.jaje_code,
       l.sal_tot_qty, l.sal_amt
from erp_pos_etc_sale h
join erp_pos_etc_sale_recipe l using (jeonpyo_idx)
where h.jeonpyo_state = 'A';

-- An order that is received again, say after a line was corrected, came on the day on which it did at first, unless it
-- was given a later ship day since.
create function keep_receipt_day() returns trigger language plpgsql as $$
begin
    new.ipgo_date := case new.jeonpyo_state when 'C' then old.ipgo_date end;
    return new;
end $$;

create trigger receipt_day before update on erp_store_balju for each row
when (old.ipgo_date is not null and old.jeonpyo_state <> 'C'
      and (new.jeonpyo_state = 'C' or new.chulgo_date > greatest(old.chulgo_date, old.ipgo_date::date)))
execute function keep_receipt_day();

-- The day that tills and stores call today: it runs from 06:00 to 06:00.
create function business_day() returns date language sql stable
return (localtimestamp - interval '6 hours')::date;

-- What is added to a stock on a day; place and owner are those of stock_on.
create type stock_change as (place text, owner text, jaje_code text, day date, qty numeric, amount numeric);

-- Books corrections, at most one for each material and day.
create procedure correct_stock(corrections stock_change[]) language plpgsql set search_path from current as $$
begin
    insert into erp_store_goods_day_sum as t (store_idx, jaje_code, base_day, recalc_qty, recalc_sum)
    select owner, jaje_code, day, qty, amount from unnest(corrections) where place = 'store'
    on conflict (store_idx, jaje_code, base_day) do update
    set recalc_qty = t.recalc_qty + excluded.recalc_qty, recalc_sum = t.recalc_sum + excluded.recalc_sum;
    insert into erp_center_mat_day_sum as t (franchise_idx, center_code, mat_in_cd, base_day, recalc_qty, recalc_sum)
    select owner, center_code, c.jaje_code, day, qty, amount
    from unnest(corrections) c left join ecm_jaje_master m on (m.franchise_idx, m.jaje_code) = (c.owner, c.jaje_code)
    where place = 'centre'
    on conflict (franchise_idx, center_code, mat_in_cd, base_day) do update
    set recalc_qty = t.recalc_qty + excluded.recalc_qty, recalc_sum = t.recalc_sum + excluded.recalc_sum;
    insert into erp_material_day_sum as t (store_idx, mat_in_cd, base_day, recalc_qty)
    select owner, jaje_code, day, qty from unnest(corrections) where place = 'own'
    on conflict (store_idx, mat_in_cd, base_day) do update set recalc_qty = t.recalc_qty + excluded.recalc_qty;
end $$;

-- A count says what lay there on its day. So the next count's correction takes back what is booked for an earlier day:
-- that was already gone, or there. Changes of the count's own day stay, as a delivery may come after the count; sales
-- do so while their business day goes on. Call it in a statement of its own, after the changes and under their lock.
create procedure keep_counts(changes stock_change[], are_sales boolean default false)
language plpgsql set search_path from current as $$
declare
    corrections constant stock_change[] := array(
        select (place, owner, jaje_code, counted, -sum(qty), -sum(amount))::stock_change
        from unnest(changes) c
        cross join lateral (
            select min(base_day) from erp_stock_count n
            where (n.place, n.owner, n.jaje_code) = (c.place, c.owner, c.jaje_code) and n.base_day >= c.day
              and case when are_sales then c.day < business_day() else n.base_day > c.day end) n (counted)
        where counted is not null group by place, owner, jaje_code, counted);
begin
    if cardinality(corrections) > 0 then call correct_stock(corrections); end if;
end $$;

-- Adds (sign 1) or takes back (sign -1) what vouchers move, or some of their lines. One at a time: vouchers share
-- materials, and would wait for each other crosswise.
create function post_stock(source text, vouchers text[], lines text[], sign integer) returns void
language plpgsql set search_path from current as $$
declare
    changes stock_change[];
begin
    with moved as materialized (
        select m.*, pg_advisory_xact_lock(hashtext('stock'), hashtext(current_schema()))::text
        from stock_movement m
        where m.source = $1 and m.voucher = any ($2) and (m.line = any ($3) or $3 is null)
    ), sums as (
        select place, owner, jaje_code, day,
               $4 * coalesce(sum(qty) filter (where kind = 'ipgo'), 0) as ipgo_qty,
               $4 * coalesce(sum(amount) filter (where kind = 'ipgo'), 0) as ipgo_sum,
               $4 * coalesce(sum(qty) filter (where kind = 'chulgo'), 0) as chulgo_qty,
               $4 * coalesce(sum(amount) filter (where kind = 'chulgo'), 0) as chulgo_sum,
               $4 * coalesce(sum(qty) filter (where kind = 'bipgo'), 0) as bipgo_qty,
               $4 * coalesce(sum(amount) filter (where kind = 'bipgo'), 0) as bipgo_sum,
               $4 * coalesce(sum(qty) filter (where kind = 'bchulgo'), 0) as bchulgo_qty,
               $4 * coalesce(sum(amount) filter (where kind = 'bchulgo'), 0) as bchulgo_sum,
               $4 * coalesce(sum(qty) filter (where kind = 'disuse'), 0) as disuse_qty,
               $4 * coalesce(sum(amount) filter (where kind = 'disuse'), 0) as disuse_sum,
               $4 * coalesce(sum(qty) filter (where kind = 'pos_etc_sale'), 0) as pos_etc_sale_qty,
               $4 * coalesce(sum(amount) filter (where kind = 'pos_etc_sale'), 0) as pos_etc_sale_sum,
               $4 * coalesce(sum(qty) filter (where kind = 'trans_in'), 0) as trans_in_qty,
               $4 * coalesce(sum(amount) filter (where kind = 'trans_in'), 0) as trans_in_sum,
               $4 * coalesce(sum(qty) filter (where kind = 'trans_out'), 0) as trans_out_qty,
               $4 * coalesce(sum(amount) filter (where kind = 'trans_out'), 0) as trans_out_sum,
               $4 * coalesce(sum(case when kind in ('ipgo', 'bipgo', 'trans_in') then qty else -qty end), 0) as qty,
               $4 * coalesce(sum(case when kind in ('ipgo', 'bipgo', 'trans_in') then amount else -amount end), 0) as amount
        from moved where day is not null
        group by place, owner, jaje_code, day
    ), centres as (
        insert into erp_store_balju_day_sum as t
            (franchise_idx, jaje_code, base_day, ipgo_qty, ipgo_sum, chulgo_qty, chulgo_sum, bipgo_qty, bipgo_sum,
             bchulgo_qty, bchulgo_sum, disuse_qty, disuse_sum)
        select owner, jaje_code, day, ipgo_qty, ipgo_sum, chulgo_qty, chulgo_sum, bipgo_qty, bipgo_sum, bchulgo_qty,
               bchulgo_sum, disuse_qty, disuse_sum
        from sums where place = 'centre'
        on conflict (franchise_idx, jaje_code, base_day) do update
        set ipgo_qty = t.ipgo_qty + excluded.ipgo_qty, ipgo_sum = t.ipgo_sum + excluded.ipgo_sum,
            chulgo_qty = t.chulgo_qty + excluded.chulgo_qty, chulgo_sum = t.chulgo_sum + excluded.chulgo_sum,
            bipgo_qty = t.bipgo_qty + excluded.bipgo_qty, bipgo_sum = t.bipgo_sum + excluded.bipgo_sum,
            bchulgo_qty = t.bchulgo_qty + excluded.bchulgo_qty, bchulgo_sum = t.bchulgo_sum + excluded.bchulgo_sum,
            disuse_qty = t.disuse_qty + excluded.disuse_qty, disuse_sum = t.disuse_sum + excluded.disuse_sum
    ), stores as (
        insert into erp_store_goods_day_sum as t
            (store_idx, jaje_code, base_day, ipgo_qty, ipgo_sum, bchulgo_qty, bchulgo_sum, disuse_qty, disuse_sum,
             pos_etc_sale_qty, pos_etc_sale_sum, trans_in_qty, trans_in_sum, trans_out_qty, trans_out_sum)
        select owner, jaje_code, day, ipgo_qty, ipgo_sum, bchulgo_qty, bchulgo_sum, disuse_qty, disuse_sum,
               pos_etc_sale_qty, pos_etc_sale_sum, trans_in_qty, trans_in_sum, trans_out_qty, trans_out_sum
        from sums where place = 'store'
        on conflict (store_idx, jaje_code, base_day) do update
        set ipgo_qty = t.ipgo_qty + excluded.ipgo_qty, ipgo_sum = t.ipgo_sum + excluded.ipgo_sum,
            bchulgo_qty = t.bchulgo_qty + excluded.bchulgo_qty, bchulgo_sum = t.bchulgo_sum + excluded.bchulgo_sum,
            disuse_qty = t.disuse_qty + excluded.disuse_qty, disuse_sum = t.disuse_sum + excluded.disuse_sum,
            pos_etc_sale_qty = t.pos_etc_sale_qty + excluded.pos_etc_sale_qty,
            pos_etc_sale_sum = t.pos_etc_sale_sum + excluded.pos_etc_sale_sum,
            trans_in_qty = t.trans_in_qty + excluded.trans_in_qty, trans_in_sum = t.trans_in_sum + excluded.trans_in_sum,
            trans_out_qty = t.trans_out_qty + excluded.trans_out_qty,
            trans_out_sum = t.trans_out_sum + excluded.trans_out_sum
    )
    select array_agg((place, owner, jaje_code, day, qty, amount)::stock_change) into changes from sums;
    if changes is not null then call keep_counts(changes); end if;
end $$;

-- Arguments of both: the voucher's table and key column, and for lines their key column.
-- For a single row, planning would take longer than posting: one plan serves all.
create function move_stock() returns trigger language plpgsql set search_path from current
set plan_cache_mode = force_generic_plan as $$
declare
    is_before constant boolean := tg_when = 'BEFORE';
    moved constant jsonb := to_jsonb(case when is_before then old else new end);
begin
    perform post_stock(tg_argv[0], array[moved ->> tg_argv[1]], case when tg_nargs = 3 then array[moved ->> tg_argv[2]] end,
                       case when is_before then -1 else 1 end);
    return case when tg_op = 'DELETE' then old else new end;
end $$;

-- Only a plan that knows the keys finds them by hash; any other compares every new line with every other.
create function move_new_stock() returns trigger language plpgsql set search_path from current
set plan_cache_mode = force_custom_plan as $$
begin
    perform post_stock(tg_argv[0], array(select distinct to_jsonb(a) ->> tg_argv[1] from added a),
                       case when tg_nargs = 3 then array(select to_jsonb(a) ->> tg_argv[2] from added a) end, 1);
    return null;
end $$;

-- Orders are many, and move nothing before they are shipped: it takes long to find that out by the view. Volatile, to
-- see what the statement has changed so far.
create function is_shipped(voucher text) returns boolean language sql volatile
begin atomic
    select exists (select from erp_store_balju where balju_idx = voucher and jeonpyo_state in ('B', 'C'));
end;

do $$
declare
    moving record;
    condition text;
begin
    for moving in values ('erp_store_balju', 'erp_store_balju, balju_idx'),
                         ('erp_store_balju_list', 'erp_store_balju, balju_idx, balju_list_idx'),
                         ('erp_store_banpum', 'erp_store_banpum, balju_idx'),
                         ('erp_store_banpum_list', 'erp_store_banpum, balju_idx, balju_list_idx'),
                         ('erp_store_disuse', 'erp_store_disuse, balju_idx'),
                         ('erp_store_disuse_list', 'erp_store_disuse, balju_idx, balju_list_idx'),
                         ('erp_purchase_order', 'erp_purchase_order, purchase_order_idx'),
                         ('erp_purchase_order_list', 'erp_purchase_order, purchase_order_idx, purchase_order_list_idx'),
                         ('erp_store_transfer', 'erp_store_transfer, transfer_idx'),
                         ('erp_store_transfer_list', 'erp_store_transfer, transfer_idx, transfer_list_idx'),
                         ('erp_pos_etc_sale', 'erp_pos_etc_sale, jeonpyo_idx'),
                         ('erp_pos_etc_sale_recipe', 'erp_pos_etc_sale, jeonpyo_idx, jeonpyo_list_idx') loop
        condition := case when moving.column1 ^@ 'erp_store_balju' then 'when (is_shipped(%s.balju_idx))' else '' end;
        execute format('create trigger stock_out before update or delete on %s for each row %s execute function move_stock(%s)',
                       moving.column1, format(condition, 'old'), moving.column2);
        execute format('create trigger stock_in after update on %s for each row %s execute function move_stock(%s)',
                       moving.column1, format(condition, 'new'), moving.column2);
        execute format('create trigger stock_new after insert on %s referencing new table as added
                        for each statement execute function move_new_stock(%s)', moving.column1, moving.column2);
    end loop;
end $$;

-- Month sums are kept under the last day of the month.
create function add_to_months() returns trigger language plpgsql set search_path from current as $$
declare
    months constant text := replace(tg_table_name, '_day_', '_month_');
    keys text;
    sums text;
    additions text;
begin
    if tg_op = 'DELETE' then perform from removed limit 1; else perform from added limit 1; end if;
    if not found then return null; end if;
    select string_agg(quote_ident(attname), ', ' order by attnum) filter (where atttypid = 'text'::regtype),
           string_agg(quote_ident(attname), ', ' order by attnum) filter (where atttypid = 'numeric'::regtype),
           string_agg(format('%1$I = t.%1$I + excluded.%1$I', attname), ', ') filter (where atttypid = 'numeric'::regtype)
    into keys, sums, additions
    from pg_attribute where attrelid = months::regclass and attnum > 0 and not attisdropped;
    execute format(
        'insert into %1$I as t (%2$s, base_year_month, %3$s)
         select %2$s, (date_trunc(''month'', base_day) + interval ''1 month - 1 day'')::date as month, %4$s
         from (%5$s) changed group by %2$s, month
         on conflict (%2$s, base_year_month) do update set %6$s',
        months, keys, sums, regexp_replace(sums, '\w+', 'sum(sign * \&)', 'g'),
        concat_ws(' union all ', case when tg_op <> 'DELETE' then 'select 1 as sign, * from added' end,
                                 case when tg_op <> 'INSERT' then 'select -1 as sign, * from removed' end), additions);
    return null;
end $$;

do $$
declare
    days text;
begin
    foreach days in array array['erp_store_balju_day_sum', 'erp_center_mat_day_sum', 'erp_store_goods_day_sum',
                                'erp_material_day_sum'] loop
        execute format('create trigger months_new after insert on %s referencing new table as added
                        for each statement execute function add_to_months()', days);
        execute format('create trigger months_changed after update on %s referencing old table as removed new table as added
                        for each statement execute function add_to_months()', days);
        execute format('create trigger months_gone after delete on %s referencing old table as removed
                        for each statement execute function add_to_months()', days);
    end loop;
end $$;
