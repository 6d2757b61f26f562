-- The schemas directory and message of another server: the same names, so the same statements.
do $$
declare
    place text;
    routine record;
begin
    foreach place in array array['directory', 'message'] loop
        execute format('create schema if not exists %I', place);
        execute format('grant usage on schema %I to darevodu_program', place);
        execute format('alter default privileges in schema %I
                        grant select, insert, update, delete on tables to darevodu_program', place);
        execute format('import foreign schema %1$I from server directory into %1$I options (import_default ''true'')',
                       place);
    end loop;
    for routine in select * from directory.remote_routine loop
        if routine.result is null then -- dropped since this transaction began
            raise 'the directory has been upgraded meanwhile: try again';
        end if;
        execute format('create function %I.%I(%s) returns %s language sql volatile as %L',
                       routine.place, routine.name, routine.parameters, routine.result,
                       format('insert into directory.remote_call (place, name, arguments)
                               values (%L, %L, array[%s]::text[]) returning result::%s',
                              routine.place, routine.name, routine.arguments, routine.result));
    end loop;
end $$;

-- Any tenant may say `drop owned by darevodu_program`, and the rights on logs to come would go. It fails at a table of
-- which that has single columns.
revoke all on directory.admission from darevodu_program;
grant select (us_idx) on directory.admission to darevodu_program;

-- The message service begins new log tables every month.
create procedure message.job_import_logs() language plpgsql as $$
begin
    execute format('import foreign schema message except (%s) from server directory into message',
                   (select string_agg(quote_ident(relname), ', ') from pg_class
                    where relnamespace = 'message'::regnamespace and relkind = 'f'));
end $$;

-- The link serves whoever is connected, as if it were one of the tenants. So only these may connect.
do $$
declare
    tenant text;
begin
    execute format('revoke connect on database %I from public', current_database());
    for tenant in select nspname from pg_namespace join public.schema_change on schema_name = nspname where change = 'created' loop
        execute format('grant connect on database %I to %I', current_database(), tenant);
    end loop;
end $$;
