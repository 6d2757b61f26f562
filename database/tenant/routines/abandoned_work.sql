-- A program says which work keys it uses by a lock, which ends with its session however that ends.
create function use_work_key(key text, is_used boolean) returns void language plpgsql as $$
begin
    if is_used then
        perform pg_advisory_lock_shared(hashtext('work key'), hashtext(key));
    else
        perform pg_advisory_unlock_shared(hashtext('work key'), hashtext(key));
    end if;
end $$;

-- Deletes what killed programs have left. A work table is one whose comment begins "Work table:"; its key is the first
-- column with which an index begins (a restored dump has the indexes in another order). The key tells the day on which it
-- was drawn: 'I26010500001', or without the year and by the clock of a PC 'user_0105101010…'. Whatever was drawn or in
-- use within a month is spared: its program may only have lost the connection, and opens it anew at the next click.
create procedure job_abandoned_work() language plpgsql set search_path from current as $$
declare
    work record;
begin
    insert into work_key_use
    select objid, current_date from pg_locks where locktype = 'advisory' and classid = hashtext('work key')::oid
    except select key_hash, last_day from work_key_use  -- each is written once a day, not every minute
    on conflict (key_hash) do update set last_day = excluded.last_day;
    delete from work_key_use where last_day < current_date - 31;
    for work in
        select distinct on (t.oid) t.relname, a.attname
        from pg_class t
        join pg_index i on i.indrelid = t.oid
        join pg_attribute a on a.attrelid = t.oid and a.attnum = i.indkey[0] and a.atttypid = 'text'::regtype
        where t.relnamespace = quote_ident(current_schema())::regnamespace
          and obj_description(t.oid, 'pg_class') like 'Work table:%'
        order by t.oid, a.attnum
    loop
        execute format($delete$
            delete from %I
            where (substring(%2$I from '^[A-Z](\d{6})\d+$') < to_char(current_date - 31, 'YYMMDD')
                   or substring(%2$I from '^[^_]+_(\d{4})\d{6}(?:_|$)')
                      not in (select to_char(current_date + days, 'MMDD') from generate_series(-31, 1) days))
              and hashtext(%2$I)::oid not in (select key_hash from work_key_use)
            $delete$, work.relname, work.attname);
    end loop;
end $$;
