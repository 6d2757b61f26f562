-- Tenants on other servers reach rows here, but no functions: they call a function by inserting its name.

create view remote_routine as
select n.nspname::text as place, p.proname::text as name, pg_get_function_arguments(p.oid) as parameters,
       pg_get_function_result(p.oid) as result,
       (select string_agg('$' || i, ', ' order by i) from generate_series(1, p.pronargs) i) as arguments
from pg_proc p join pg_namespace n on n.oid = p.pronamespace
where n.nspname in ('directory', 'message') and p.prokind = 'f' and not p.proretset
  and p.prorettype <> 'trigger'::regtype;

create view remote_call as
select null::text as place, null::text as name, null::text[] as arguments, null::text as result;

-- A link's session always stands in UTC.
create function answer_remote_call() returns trigger language plpgsql set timezone from current as $$
begin
    if new.place not in ('directory', 'message') then
        raise 'no function % can be called', new.name;
    end if;
    execute format('select %I.%I(%s)::text', new.place, new.name,
                   (select string_agg(quote_nullable(a), ', ' order by i)
                    from unnest(new.arguments) with ordinality as argument (a, i)))
    into new.result;
    return new;
end $$;

create trigger answer instead of insert on remote_call for each row execute function answer_remote_call();
