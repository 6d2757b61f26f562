-- What the members of a franchise group may not enter themselves they get from their master, under its codes.

-- The tables, each with its key within a franchise. Members may drop single suppliers of a material and days of a
-- course, so these come anew only with the `whole` that they are part of. What `is_renewed` follows the master
-- again when a member returns; the rest may be the member's own.
create view group_table (step, name, key, whole, is_renewed) as
values (1, 'ecm_zone',            '{zone_type,zone_code}'::text[],          null,                false),
       (2, 'ecm_baesongcar',      '{baesongcar_code}',                      null,                true),
       (3, 'ecm_baesongcourse',   '{baesongcourse_code,baesongcourse_day}', 'ecm_baesongcourse', false),
       (4, 'ecm_controlcenter',   '{center_code}',                          null,                false),
       (5, 'ecm_purchasecompany', '{purchase_code}',                        null,                true),
       (6, 'ecm_jaje_pi_1',       '{jaje_l1_cd,brand_idx}',                 null,                true),
       (7, 'ecm_jaje_pi_2',       '{jaje_l2_cd}',                           null,                true),
       (8, 'ecm_jaje_pi_3',       '{jaje_l3_cd}',                           null,                true),
       (9, 'ecm_jaje_purchase',   '{jaje_code,purchase_code}',              'ecm_jaje_master',   false),
       (10, 'ecm_jaje_master',    '{jaje_code}',                            null,                true);

-- With the owner's rights, a tenant could name its own members by updating this view.
create view active_member with (security_invoker) as
select master_franchise_idx as master, franchise_idx as member, coalesce(dbuser_id, current_schema()) as home
from ecm_franchise_group
where is_use = 'Y' and franchise_idx <> master_franchise_idx;

create function is_code_above(code text, last integer) returns boolean language sql immutable parallel safe
return substring(code from '^\d{1,9}$')::integer > last;

-- Members get no logins, and no codes that are not the group's: those name something else there.
create function is_groups(field text, value text) returns boolean language sql immutable parallel safe
return case
    when field in ('center_id', 'center_pw', 'purchase_id', 'purchase_pw') then false
    when field in ('jaje_code', 'jaje_l1_cd', 'jaje_l2_cd', 'jaje_l3_cd') then is_code_above(value, 20000)
    when field in ('center_code', 'purchase_code', 'baesongcar_code', 'baesongcourse_code', 'course_code')
        then is_code_above(value, 100)
    else value is not null
end;

-- A row of the master as the member has it, also without brands of others. Null when something of its key is missing.
create function row_for_member(list group_table, masters jsonb, member text) returns jsonb language sql stable
begin atomic
    select jsonb_object_agg(field, case when is_given then value end) || jsonb_build_object('franchise_idx', member)
    from jsonb_each(masters) f (field, value),
         lateral (select is_groups(field, masters ->> field)
                     and (field <> 'brand_idx'
                          or masters ->> field in (select brand_idx from directory.ecm_brand where franchise_idx = member))
         ) g (is_given)
    having bool_and(is_given is true or field <> all ((list).key));
end;

-- The condition that the row `t` has the franchise and the key of the row $1.
create function same_key(key text[]) returns text language sql immutable
return (select string_agg(format('t.%1$I = $1 ->> %1$L', field), ' and ') from unnest(key || '{franchise_idx}') field);

create procedure add_member_row(list group_table, home text, given jsonb) language plpgsql set search_path from current as $$
declare
    name_there text;
begin
    if list.name = 'ecm_baesongcourse' then -- a further day of a course that the member may have renamed
        execute format('select min(baesongcourse_name) from %I.ecm_baesongcourse t where %s', home, same_key(list.key[:1]))
        into name_there using given;
        given := given || jsonb_strip_nulls(jsonb_build_object('baesongcourse_name', name_there));
    end if;
    execute format('insert into %1$I.%2$I select * from jsonb_populate_record(null::%1$I.%2$I, $1)
                    where not exists (select from %1$I.%2$I t where %3$s) on conflict do nothing',
                   home, list.name, same_key(list.key))
    using given;
end $$;

-- Writes these `fields` of `given` into the member's rows with its `key`. False when there are none.
create function change_member_rows(list group_table, home text, given jsonb, key text[], fields text[]) returns boolean
language plpgsql set search_path from current as $$
declare
    changed integer;
begin
    execute format('update %1$I.%2$I t set (%3$s) = (select %3$s from jsonb_populate_record(null::%1$I.%2$I, $1)) where %4$s',
                   home, list.name, (select string_agg(quote_ident(field), ', ') from unnest(fields) field), same_key(key))
    using given;
    get diagnostics changed = row_count;
    return changed > 0;
end $$;

-- A franchise may have numbered its suppliers beyond 100 before it joined. Such a one has a login, and neither the
-- name nor the business number that the master has under that code.
create function is_members_own(list group_table, home text, masters jsonb) returns boolean
language plpgsql set search_path from current as $$
declare
    is_own boolean := false;
begin
    if list.name = 'ecm_purchasecompany' then
        execute format($q$select exists (
            select from %I.ecm_purchasecompany t
            where %s and purchase_id is not null
              and (purchase_name = $1 ->> 'purchase_name' or purchase_biz_no = $1 ->> 'purchase_biz_no') is not true)$q$,
            home, same_key(list.key))
        into is_own using masters;
    end if;
    return is_own;
end $$;

-- Unless the master has its row again: one statement may have deleted and entered it.
create procedure drop_member_row(list group_table, home text, was jsonb, masters jsonb)
language plpgsql set search_path from current as $$
declare
    is_back boolean;
begin
    execute format('select exists (select from %I.%I t where %s)', current_schema(), list.name, same_key(list.key))
    into is_back using masters;
    if not is_back then
        execute format('delete from %I.%I t where %s', home, list.name, same_key(list.key)) using was;
    end if;
end $$;

-- Gives a member the rows that it lacks.
create procedure complete_member(m active_member) language plpgsql set search_path from current as $$
declare
    list group_table;
    given jsonb;
begin
    for list in select * from group_table order by step loop
        for given in execute format(
            'select row_for_member($3, to_jsonb(r), $2) from %I.%I r
             where franchise_idx = $1 and %s and not exists (select from %I.%I t where t.franchise_idx = $2 and %s)',
            current_schema(), list.name,
            (select string_agg(format('is_groups(%1$L, r.%1$I)', field), ' and ') from unnest(list.key) field),
            m.home, coalesce(list.whole, list.name),
            (select string_agg(format('t.%1$I = r.%1$I', field), ' and ')
             from unnest(case when list.whole is null then list.key else list.key[:1] end) field))
            using m.master, m.member, list
        loop
            continue when given is null;
            call add_member_row(list, m.home, given);
        end loop;
    end loop;
end $$;

-- Brings what the member can't have edited to where the master has it now.
create procedure renew_member(m active_member) language plpgsql set search_path from current as $$
declare
    list group_table;
    given jsonb;
begin
    for list in select * from group_table where is_renewed loop
        for given in execute format(
            'select row_for_member($3, to_jsonb(jsonb_populate_record(r, ''{"image": null}'')), $2) from %I.%I r where franchise_idx = $1',
            current_schema(), list.name) using m.master, m.member, list loop
            continue when given is null;
            if is_members_own(list, m.home, given) then
                raise warning 'supplier % of % hides that of its group: give it another code', given ->> 'purchase_code', m.member;
                continue;
            end if;
            perform change_member_rows(list, m.home, given, list.key,
                                       array(select field from jsonb_object_keys(given) field
                                             where field !~ '_(price\d|id|pw)$|^image$'));
        end loop;
    end loop;
    execute format('update %I.ecm_jaje_master t set image = r.image from ecm_jaje_master r
                    where (r.franchise_idx, t.franchise_idx) = ($1, $2) and t.jaje_code = r.jaje_code
                      and is_groups(''jaje_code'', r.jaje_code) and t.image is distinct from r.image', m.home)
    using m.master, m.member;
    execute format('delete from %I.ecm_jaje_pi_1
                    where franchise_idx = $2 and is_code_above(jaje_l1_cd, 20000)
                      and (jaje_l1_cd, brand_idx) not in (select jaje_l1_cd, brand_idx from ecm_jaje_pi_1 where franchise_idx = $1)',
                   m.home)
    using m.master, m.member;
end $$;

-- Only what the master has changed is written, so that what a member has edited stays. Release prices come with a
-- new material; later ones are sent by apply_member_prices.
create procedure pass_change(list group_table, m active_member, was jsonb, given jsonb)
language plpgsql set search_path from current as $$
declare
    fields constant text[] := array(select key from jsonb_each(given)
                                    where value is distinct from was -> key and not key ^@ 'release_price');
begin
    if fields <@ '{upd_dt}' or is_members_own(list, m.home, was) then return; end if;
    if 'baesongcourse_name' = any (fields) then -- also on the days that the member has added
        perform change_member_rows(list, m.home, given, list.key[:1], '{baesongcourse_name}');
    end if;
    if not change_member_rows(list, m.home, given, list.key, fields) then
        call complete_member(m);
    end if;
end $$;

-- No login may write in another tenant's schema, so this runs with the rights of the owner. The login decides on
-- values only: members and their schemas are the maker's, and the key is always one of the member.
create function pass_to_members() returns trigger language plpgsql security definer set search_path from current as $$
declare
    list group_table;
    m active_member;
    was jsonb;
    given jsonb;
begin
    if tg_table_name = 'ecm_jaje_master' and tg_op = 'UPDATE' then
        if (old.jaje_code, old.image) is not distinct from (new.jaje_code, new.image) then
            old.image := null; -- pictures are large: only a new one is written out
            new.image := null;
        end if;
    end if;
    for m in select * from active_member where master = coalesce(new.franchise_idx, old.franchise_idx) order by member loop
        select * into strict list from group_table where name = tg_table_name;
        was := row_for_member(list, to_jsonb(old), m.member);
        given := row_for_member(list, to_jsonb(new), m.member);
        perform lock_owner(m.member);
        if tg_op = 'DELETE' then
            call drop_member_row(list, m.home, was, to_jsonb(old));
        elsif given is not null and was is null then
            call add_member_row(list, m.home, given);
        elsif given is not null then
            call pass_change(list, m, was, given);
        end if;
    end loop;
    return null;
end $$;
revoke execute on function pass_to_members from public;

-- Rows with a code of their own are stopped, never deleted: vouchers of the members name them. Nothing is to be done
-- when only columns change that stay with the master.
do $$
declare
    list group_table;
begin
    for list in select * from group_table loop
        execute format('create trigger to_members after insert or update of %s %s on %I for each row execute function pass_to_members()',
                       (select string_agg(quote_ident(attname), ', ') from pg_attribute
                        where attrelid = list.name::regclass and attnum > 0 and not attisdropped
                          and attname !~ '^release_price\d$|^upd_dt$'),
                       case when list.whole is not null or 'brand_idx' = any (list.key) then 'or delete' end, list.name);
    end loop;
end $$;

create function admit_member() returns trigger language plpgsql set search_path from current as $$
declare
    m active_member;
begin
    for m in select * from active_member where (master, member) = (new.master_franchise_idx, new.franchise_idx) loop
        perform lock_owner(m.master);
        perform lock_owner(m.member);
        call renew_member(m);
        call complete_member(m);
    end loop;
    return null;
end $$;
create trigger admitted after insert or update of is_use, dbuser_id on ecm_franchise_group
for each row execute function admit_member();

-- For members of older databases, and for what the master saved while one was joining.
create procedure job_group_rows() language plpgsql set search_path from current as $$
declare
    m active_member;
begin
    for m in select * from active_member order by member loop
        begin
            perform lock_owner(m.member); -- the master's saves wait, and then pass on what they have changed
            update ecm_franchise_group set is_behind = false
            where (master_franchise_idx, franchise_idx) = (m.master, m.member) and is_behind;
            if found then
                call renew_member(m);
            end if;
            call complete_member(m);
        exception when lock_not_available then
            set local lock_timeout = '100ms'; -- a save of the master may hold all members
            raise warning 'the rows for % wait: %', m.member, sqlerrm;
        end;
    end loop;
end $$;
