do $$
declare
    name text;
begin
    for name in select tablename from pg_tables where schemaname = 'message' and tablename ~ '^mms_(msg|log_.{6})$' loop
        execute format('alter table message.%I add if not exists file_path1 text, add if not exists file_path2 text,
                                               add if not exists file_path3 text', name);
    end loop;
end $$;
