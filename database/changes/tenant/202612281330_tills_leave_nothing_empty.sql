-- Tills have written '' for what is empty, and so kept goods out of the sums.
do $$
declare
    written record;
    emptied bigint;
    has_changed boolean := false;
begin
    for written in
        select relname as name, string_agg(quote_ident(attname), ', ') as texts,
               string_agg(format('nullif(%I, '''')', attname), ', ') as emptied
        from pg_class c join pg_attribute a on attrelid = c.oid
        where relnamespace = current_schema()::regnamespace and relkind = 'r' and relname ~ '^os_|^di_calllist$'
          and attnum > 0 and not attisdropped and atttypid = 'text'::regtype and attgenerated = ''
        group by relname
    loop
        execute format('update %I set (%s) = row(%s) where '''' in (%2$s)', written.name, written.texts, written.emptied);
        get diagnostics emptied = row_count;
        has_changed := has_changed or emptied > 0;
    end loop;
    if has_changed then
        insert into goods_day_due select store_idx, min(sal_ymd) from os_master where sal_ymd > '' group by store_idx;
    end if;
end $$;
