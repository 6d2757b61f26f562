-- Passwords are kept as hashes of the upper-cased text. Nobody who logs in can read them: ask here.

create function password_hash(password text) returns text language sql volatile
return crypt(upper(password), gen_salt('bf', 8));

-- Accounts that were taken over hold the password itself, until their first login.
create function is_hash(stored text) returns boolean language sql immutable
return stored ~ '^\$2[abxy]\$\d\d\$.{53}$';

-- Windows store none with blanks around it, but `darevodu-admin` does.
create function has_password(login text, password text) returns boolean language sql stable
set search_path from current as $$
select exists (select from erp_user, (select password union select btrim(password)) as t (typed)
               where us_idx = login and typed <> ''
                 and case when is_hash(us_pass) then us_pass = crypt(upper(typed), us_pass)
                          else upper(us_pass) = upper(typed) end)
$$;

-- False for the users of other tenants.
create function is_password(login text, password text) returns boolean language sql stable
security definer set search_path from current
return is_own_user(login) and has_password(login, password);

-- Who a user is and where the franchise's data lies; with a refusal, without the password for it.
create view admission as
select u.us_idx, u.us_code, u.us_name, u.us_fran_or_store, u.franchise_idx, u.us_store_idx,
       case when coalesce(i.erp_caption_use, 'N') <> 'N' then i.erp_caption
            when u.us_fran_or_store = '2' then s.store_nm
            else f.franchise_nm end as title,
       refusal, o.option_nm4 as service, n.server_ip, n.server_port, n.server_sid, n.server_id,
       case when refusal is null then n.server_pwd end as server_pwd
from erp_user u
left join ecm_store_info s on s.store_idx = u.us_store_idx
left join erp_user_info i on i.us_idx = u.us_idx
join ecm_franchise f on f.franchise_idx = u.franchise_idx
join ecm_nameserver n on n.server_idx = f.brand_nameserver
join ecm_nameserver_ext e on e.server_idx = n.server_idx
join system_option_list o on o.option_type = 'POS_DIVISION' and o.option_cd = n.server_franchise_or_stand,
lateral (select coalesce(u.us_fran_or_store, '') not in ('1', '3', '4')) as kind (is_store),
lateral (select case when is_store and s.store_use is distinct from 'Y' then 'store closed'
                     when is_store and s.delete_yn is distinct from 'N' then 'store deleted'
                     when is_store and o.option_nm1 is distinct from 'SERVICE' then 'other service'
                     when u.us_use_yn is distinct from 'Y' then 'not approved'
                     when o.option_nm1 is distinct from 'SERVICE' then 'other service'
                     when n.server_use_yn = 'N' then 'server stopped'
                     when n.server_state = '2' then 'maintenance'
                     when f.franchise_use = 'N' then 'franchise stopped'
                end) as reason (refusal);

-- Both answer with an empty row when they know nobody.

create function log_in(id text, password text) returns admission language plpgsql volatile
security definer set search_path from current as $$
declare
    login constant text := (select us_idx from erp_user where upper(us_code) = upper(id));
begin
    if not has_password(login, password) then
        return null;
    end if;
    update erp_user set us_pass = password_hash(us_pass) where us_idx = login and not is_hash(us_pass);
    return (select a from admission a where us_idx = login limit 1);
end $$;

-- Without a password: the account switch of a franchise group.
create function admit_within_group(login text) returns admission language sql stable
security definer set search_path from current as $$
select * from admission where us_idx = login and is_own_or_member(franchise_idx)
$$;
