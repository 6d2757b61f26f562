-- Kinds of opinions and of store messages. Posts outlive their kind, so the code of a deleted one is not given
-- again: a sequence for each table remembers the highest.
create sequence if not exists deleted_opinion_type minvalue 0 start 0;
create sequence if not exists deleted_as_type minvalue 0 start 0;
create sequence if not exists deleted_as_detail_type minvalue 0 start 0;

-- Its argument is the column of the code.
create function give_unused_code() returns trigger language plpgsql
security definer set search_path from current as $$
declare
    code_column constant text := tg_argv[0];
    deleted constant regclass := 'deleted_' || code_column;
    highest bigint;
begin
    perform pg_advisory_xact_lock(hashtext(code_column), tg_relid::integer);
    execute format('select max(substring(%I from ''^[0-9]{1,9}$'')::bigint) from %s', code_column, tg_relid::regclass)
    into highest;
    highest := greatest(highest, pg_sequence_last_value(deleted), 0);
    if tg_op = 'DELETE' then
        perform setval(deleted, highest);
        return old;
    end if;
    return jsonb_populate_record(new, jsonb_build_object(code_column, to_char(highest + 1, 'FM9999999000')));
end $$;

-- Else a login could hang it on a view of its own, whose code would then run with the owner's rights.
revoke execute on function give_unused_code from public;

create trigger code before insert on erp_opinion_type for each row when (new.opinion_type is null)
execute function give_unused_code('opinion_type');
create trigger used_code before delete on erp_opinion_type for each row
execute function give_unused_code('opinion_type');
create trigger code before insert on erp_afterservice_type for each row when (new.as_type is null)
execute function give_unused_code('as_type');
create trigger used_code before delete on erp_afterservice_type for each row
execute function give_unused_code('as_type');
create trigger code before insert on erp_afterservice_detail_type for each row when (new.as_detail_type is null)
execute function give_unused_code('as_detail_type');
create trigger used_code before delete on erp_afterservice_detail_type for each row
execute function give_unused_code('as_detail_type');
