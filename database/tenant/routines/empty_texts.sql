-- Tills may write '' for what is empty. Here only null is: '' would be a cancel code, or the approval of a cash receipt.
create function empty_is_null() returns trigger language plpgsql set search_path from current as $$
begin
    return jsonb_populate_record(new, (select jsonb_object_agg(key, null) from jsonb_each_text(to_jsonb(new))
                                       where value = ''));
end $$;

do $$
declare
    written record;
begin
    for written in select relname as name, string_agg(format('new.%I', attname), ', ') as texts
                   from pg_class c join pg_attribute a on attrelid = c.oid
                   where relnamespace = current_schema()::regnamespace and relkind = 'r' and relname ~ '^os_|^di_calllist$'
                     and attnum > 0 and not attisdropped and atttypid = 'text'::regtype and attgenerated = ''
                   group by relname
    loop
        execute format('create trigger empty_is_null before insert or update on %I for each row when ('''' in (%s))
                        execute function empty_is_null()', written.name, written.texts);
    end loop;
end $$;
