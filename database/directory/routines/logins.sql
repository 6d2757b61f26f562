-- Passwords are kept as hashes of the upper-cased text. Nobody who logs in can read them: ask here.

create function is_password(login text, password text) returns boolean language sql stable
security definer set search_path from current as $$
select exists (select from erp_user where us_idx = login and us_pass = crypt(upper(password), us_pass))
$$;

create function password_hash(password text) returns text language sql volatile
return crypt(upper(password), gen_salt('bf', 8));

-- Logins of tenants' databases are for the directory's login alone.
do $$
declare
    secret record;
begin
    for secret in values ('erp_user', 'us_pass'), ('ecm_nameserver', 'server_pwd') loop
        execute format('revoke select on %I from darevodu_program', secret.column1);
        execute (select format('grant select (%s) on %I to darevodu_program',
                               string_agg(quote_ident(attname), ', '), secret.column1)
                 from pg_attribute
                 where attrelid = secret.column1::regclass and attnum > 0 and not attisdropped
                   and attname <> secret.column2);
    end loop;
end $$;
grant select on ecm_nameserver to directory;
