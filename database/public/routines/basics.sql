-- What every schema builds on.

-- The time of the running statement, in whole seconds.
create function sysdate() returns timestamp language sql stable
return date_trunc('second', statement_timestamp()::timestamp);

-- The same for the columns that keep a time as text.
create function sysdate_text() returns text language sql stable
return to_char(sysdate(), 'YYYY-MM-DD HH24:MI:SS');

-- Draws a key from the current schema: prefix, day as yymmdd and a number of `width` digits. Each name has a
-- sequence whose value holds day and number, so a key never comes twice, whatever the clock does. On a day that
-- needs more numbers than the width has, the keys run on under the next day. None is from before `since`.
create function next_key(prefix text, seq_name text, width integer, since timestamp default current_date)
returns text language plpgsql volatile as $$
declare
    today constant bigint := extract(epoch from since - timestamp '2000-01-01') / 86400 * 10 ^ width;
    counter constant regclass := format('%I.%I', current_schema(), format('key_%s_%s', seq_name, width))::regclass;
    value bigint;
begin
    value := nextval(counter);
    if value < today then
        -- The first key of the day: whoever comes first moves the sequence on.
        perform pg_advisory_lock(hashtext('next_key'), counter::oid::integer);
        begin
            if pg_sequence_last_value(counter) < today then
                perform setval(counter, today);
            end if;
            value := nextval(counter);
        exception when query_canceled or others then
            perform pg_advisory_unlock(hashtext('next_key'), counter::oid::integer);
            raise;
        end;
        perform pg_advisory_unlock(hashtext('next_key'), counter::oid::integer);
    end if;
    return concat(prefix, key_digits(value, width));
end $$;

-- Makes the sequences of these names in the current schema. Those that are there go on counting.
create procedure count_keys(width integer, names text[]) language plpgsql as $$
declare
    name text;
begin
    foreach name in array names loop
        execute format('create sequence if not exists %I', format('key_%s_%s', name, width));
    end loop;
end $$;

-- The day and number that the value of such a sequence holds.
create function key_digits(value bigint, width integer) returns text language sql stable
return concat(to_char(date '2000-01-01' + (value / (10 ^ width)::bigint)::integer, 'YYMMDD'),
              lpad((value % (10 ^ width)::bigint)::text, width, '0'));

-- Splits an amount by its tax kind; without one it is free of tax. Unrounded: totals stay exact.
create function split_tax(amount numeric, on_top boolean, included boolean,
                          out money numeric, out tax numeric, out total numeric) language sql immutable
begin atomic
    select m, case when on_top then m / 10 when included then amount - m else 0 end,
           case when on_top then m + m / 10 else amount end
    from (select case when included and on_top is not true then amount / 1.1 else amount end) as x (m);
end;

create function with_tax(amount numeric, on_top boolean) returns numeric language sql immutable parallel safe
return amount * case when on_top then 1.1 else 1 end;

-- A search by a part of a name, in any case; "%" and "_" stand for any letters. Nothing typed finds everything.
create function has_text(name text, typed text) returns boolean language sql immutable parallel safe
return typed is null or upper(name) like '%' || upper(typed) || '%' escape '';

-- The same where every character stands for itself.
create function has_plain_text(name text, typed text) returns boolean language sql immutable parallel safe
return typed is null or strpos(upper(name), upper(typed)) > 0;

-- What a box for one thing asks for: the one that was picked, or those of the names that a typed one means.
create function is_meant(code text, name text, picked text, names text[]) returns boolean language sql immutable parallel safe
return (code = picked or picked is null) and (name = any(names) or names is null);
