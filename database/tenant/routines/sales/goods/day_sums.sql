-- Sums of the goods sold on each day, for reports that would read all lines of a year. The jobs fill them; days that are
-- due, since they are young or have changed, are read from the lines. An upgrade keeps the sums: whoever changes what
-- sum_goods counts makes all days due, as the change that brought these tables does.

create function sum_goods(stores text[], first_day text, last_day text) returns setof goods_day_sum
language sql stable parallel safe
begin atomic
    select store_idx, count_ymd, prod_cd, coalesce(sum(qty), 0), sum(amtsum)
    from sale_line
    where store_idx = any(stores) and count_ymd between first_day and last_day
      and line_counts('loose components', is_component, bill_clr_cd, line_clr_cd, component_clr_cd)
    group by 1, 2, 3, by_hashing();
end;

-- The sums of a period; those that are kept come once for each month. `return query` reads in parallel.
create function goods_of_months(stores text[], first_day text, last_day text) returns setof goods_day_sum
language plpgsql stable set search_path from current set plan_cache_mode = force_custom_plan as $$
declare
    due record;
begin
    -- Mostly the same day for all stores. One that has changed an old day costs no more than its own lines.
    for due in
        select day, array_agg(store_idx) as stores
        from (select store_idx, min(d.first_day) as day from goods_day_due d where store_idx = any(stores)
              group by store_idx) s group by day
    loop
        return query
        select store_idx, max(count_ymd), prod_cd, sum(qty), sum(amtsum)
        from goods_day_sum
        where store_idx = any(due.stores) and count_ymd between first_day and last_day and count_ymd < due.day
        group by store_idx, substr(count_ymd, 1, 6), prod_cd, by_hashing();
        return query select * from sum_goods(due.stores, greatest(first_day, due.day), last_day);
    end loop;
end $$;

-- With a day all later ones are due, since its bills may have been refunded on any of them. So a store that sells is
-- always due from some day on, and young days need no note of their own. A change of a day that may be summed already is
-- noted even so: the jobs may be taking an earlier note just now.
create function note_due_days() returns trigger language plpgsql set search_path from current as $$
declare
    days goods_day_due[];
begin
    if tg_table_name = 'os_pay' then
        days := array(select distinct (store_idx, refund_ymd)::goods_day_due from changed where refund_ymd > '');
    else
        -- A till with a wrong clock may have refunded a bill before the day of its sale.
        days := array(select distinct (store_idx, least(sal_ymd, refund))::goods_day_due
                      from (select distinct store_idx, sal_ymd, sal_seq from changed where sal_ymd > '') b
                      cross join lateral (select min(refund_ymd) from os_pay p
                                          where (p.store_idx, p.sal_ymd, p.sal_seq) = (b.store_idx, b.sal_ymd, b.sal_seq)
                                            and refund_ymd > '') r (refund));
    end if;
    insert into goods_day_due
    select * from unnest(days) c
    where first_day < to_char(current_date - 1, 'YYYYMMDD')
       or not exists (select from goods_day_due d where d.store_idx = c.store_idx and d.first_day <= c.first_day);
    return null;
end $$;

do $$
declare
    change record;
begin
    for change in
        select * from unnest(array['os_master', 'os_order', 'os_order_setitem', 'os_pay']) tills,
                      (values ('insert', 'new'), ('update', 'old'), ('update', 'new'), ('delete', 'old')) c (event, rows)
    loop
        execute format('create trigger due_days_%2$s_%3$s after %2$s on %1$s referencing %3$s table as changed
                        for each statement execute function note_due_days()', change.tills, change.event, change.rows);
    end loop;
end $$;

-- Leaves out the last days, for which a deposit may be under way.
create procedure job_sums_of_goods() language plpgsql set search_path from current
set plan_cache_mode = force_custom_plan as $$
declare
    last_day constant text := to_char(current_date - 3, 'YYYYMMDD');
    due record;
begin
    -- The notes go first: what changes while the lines are read leaves a new one.
    for due in
        with taken as (delete from goods_day_due where first_day <= last_day returning *)
        select first_day, array_agg(store_idx) as stores
        from (select store_idx, min(first_day) as first_day from taken group by store_idx) s group by first_day
    loop
        delete from goods_day_sum where store_idx = any(due.stores) and count_ymd >= due.first_day;
        insert into goods_day_sum select * from sum_goods(due.stores, due.first_day, last_day);
        insert into goods_day_due select unnest(due.stores), to_char(current_date - 2, 'YYYYMMDD');
    end loop;
end $$;
