-- Forgotten IDs and passwords, and the password of the installation's administrator.

create function digits_of(number text) returns text language sql immutable
return nullif(regexp_replace(number, '[^0-9]', '', 'g'), '');

-- Users of a store are known by the store's business number, all others by that of their franchise.
-- The pause before every answer slows guessing; a count of attempts could be rolled back by the caller.
create function users_with_numbers(business text, resident text) returns text[] language sql volatile
begin atomic
    select pg_sleep(1);
    select array(select u.us_idx
                 from erp_user u
                 left join ecm_store_info s on s.store_idx = u.us_store_idx
                 left join ecm_franchise f on f.franchise_idx = u.franchise_idx and u.us_fran_or_store in ('1', '3', '4')
                 where digits_of(u.us_jumin_no) = digits_of(resident)
                   and digits_of(business) in (digits_of(s.biz_no), digits_of(f.franchise_biz_no)));
end;

-- "ID,ID", or nothing.
create function find_logins(business text, resident text) returns text language sql volatile
security definer set search_path from current
return (select string_agg(us_code, ',' order by us_code) from erp_user
        where us_idx = any((select users_with_numbers(business, resident))::text[]));

-- The program knows this form (IsTemporaryPassword). No two of its letters look alike.
create function temporary_password() returns text language sql volatile
return (select 'TMP-' || string_agg(substr('23456789ABCDEFGHJKLMNPQRSTUVWXYZ', 1 + get_byte(lot, i) % 32, 1), '')
        from gen_random_bytes(8) lot, generate_series(0, 7) i);

-- "ID : password,ID : password", or nothing.
create function reset_passwords(business text, resident text) returns text language sql volatile
security definer set search_path from current as $$
with drawn as materialized (
    select us_idx, temporary_password() as password from unnest(users_with_numbers(business, resident)) us_idx),
changed as (
    update erp_user u set us_pass = password_hash(d.password), us_update_date = localtimestamp(0)
    from drawn d where u.us_idx = d.us_idx
    returning u.us_code, d.password)
select string_agg(us_code || ' : ' || password, ',' order by us_code) from changed
$$;

-- False for every password while the installation has none.
create function is_admin_password(password text) returns boolean language sql stable
security definer set search_path from current
return exists (select from system_option_list
               where case when option_type = 'ADMIN_PASSWORD' and is_hash(option_nm)
                          then option_nm = crypt(upper(password), option_nm) end);
