-- The monthly count of a store. Its tables have a row for each year and columns for each month; here a month is
-- 'YYYYMM', and runs from the 26th to the 25th.

create view count_month as
select store_idx, base_year || mm as month, to_jsonb(c) ->> ('close_yn_' || mm) as close_yn
from erp_store_sale_silsa_close c, generate_series(1, 12) n, to_char(n, 'FM00') mm;

create function counted_in(store text, month text)
returns table (jaje_code text, unit text, qty numeric, money numeric) language sql stable
begin atomic
    select c.jaje_code, coalesce(j ->> ('unit_' || right(month, 2)), 'R'), (j ->> ('qty_' || right(month, 2)))::numeric,
           (j ->> ('money_' || right(month, 2)))::numeric
    from erp_store_sale_silsa c, to_jsonb(c) j
    where c.store_idx = store and c.base_year = left(month, 4);
end;

create function takes_counts(store text, month text) returns boolean language sql stable
return month <= to_char(current_date, 'YYYYMM')
       and exists (select from count_month m where m.store_idx = store and m.month = takes_counts.month and m.close_yn = 'N');

-- Gives a store this year's row, in which the months gone by are closed. One that begins in January gets the last
-- year too.
create procedure begin_count_year(store text, login text) language sql set search_path from current as $$
insert into erp_store_sale_silsa_close
select r.*
from (select to_char(current_date, 'YYYY')
      union all
      select to_char(current_date - 31, 'YYYY')
      where extract(month from current_date) = 1 and not exists (select from erp_store_sale_silsa_close where store_idx = store)
) y (year)
cross join lateral jsonb_populate_record(null::erp_store_sale_silsa_close, (
    select jsonb_build_object('store_idx', store, 'base_year', year)
           || jsonb_object_agg('close_yn_' || mm, case when is_over then 'Y' else 'N' end)
           || jsonb_object_agg('reg_date_' || mm, case when is_over then sysdate() end)
           || jsonb_object_agg('reg_user_' || mm, case when is_over then login end)
    from generate_series(1, 12) n, to_char(n, 'FM00') mm,
         lateral (select year || mm < to_char(current_date, 'YYYYMM')) o (is_over))) r
on conflict do nothing
$$;

-- False when the month takes no counts.
create function enter_monthly_count(store text, month text, material text, unit text, qty numeric, price numeric)
returns boolean language plpgsql set search_path from current as $$
begin
    perform lock_owner(store);
    if not takes_counts(store, month) then return false; end if;
    execute format('insert into erp_store_sale_silsa (store_idx, base_year, jaje_code, %1$I, %2$I, %3$I)
                    values ($1, $2, $3, $4, $5, $6)
                    on conflict (store_idx, base_year, jaje_code) do update set %1$I = $4, %2$I = $5, %3$I = $6',
                   'unit_' || right(month, 2), 'qty_' || right(month, 2), 'money_' || right(month, 2))
    using store, left(month, 4), material, unit, round(qty, 2), round(qty * price, 2);
    return true;
end $$;

-- Closes ('Y') or reopens ('N') a month; false when it was not in the other state.
create function set_count_month(store text, month text, state text, login text)
returns boolean language plpgsql set search_path from current as $$
declare
    changed integer;
begin
    execute format('update erp_store_sale_silsa_close set %1$I = $3, %2$I = sysdate(), %3$I = $4
                    where store_idx = $1 and base_year = $2 and %1$I <> $3',
                   'close_yn_' || right(month, 2), 'reg_date_' || right(month, 2), 'reg_user_' || right(month, 2))
    using store, left(month, 4), state, login;
    get diagnostics changed = row_count;
    return changed > 0;
end $$;
