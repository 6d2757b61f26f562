-- Gives a new row the next code of its column: one more than the highest so far, within a range of codes.
-- Arguments: the column, the first and the last code ('' for columns that just count), and the columns within
-- which the code is unique. Rows that come at the same moment wait for each other.
create function give_code() returns trigger language plpgsql as $$
declare
    code_column constant text := tg_argv[0];
    first_code constant text := tg_argv[1];
    last_code constant text := tg_argv[2];
    scope text := 'true';
    code text;
begin
    for i in 3 .. tg_nargs - 1 loop
        scope := format('%s and t.%2$I = ($1).%2$I', scope, tg_argv[i]);
    end loop;
    perform pg_advisory_xact_lock(hashtext(code_column), tg_relid::integer);
    if last_code = '' then
        execute format('select max(t.%I) + 1 from %s t where %s', code_column, tg_relid::regclass, scope)
        into code using new;
    else
        execute format('select max(t.%1$I) from %2$s t where %3$s and t.%1$I between $2 and $3
                        and length(t.%1$I) = length($2) and t.%1$I !~ ''\D''',
                       code_column, tg_relid::regclass, scope)
        into code using new, first_code, last_code;
        if code = last_code then
            raise 'no code is left after % in %.%', last_code, tg_table_name, code_column;
        end if;
        code := lpad((code::integer + 1)::text, length(first_code), '0');
    end if;
    return jsonb_populate_record(new, jsonb_build_object(code_column, coalesce(code, first_code)));
end $$;

-- Until the transaction ends, nobody else saves rows of this franchise, brand or store. Call it in a statement
-- of its own before the checks: a statement doesn't see what was committed while it waited.
create function lock_owner(owner text) returns void language sql
return pg_advisory_xact_lock(hashtext('owner'), hashtext(coalesce(owner, '')));
