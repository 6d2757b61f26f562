-- Whose rows the login of this session may change. The rules in public/rights.sql ask here, and so does every
-- routine that writes with the owner's rights.

-- Tenants on another server all come as the link of their database. Whoever runs the installation has them all.
create view own_franchise as
select f.franchise_idx
from ecm_franchise f join ecm_nameserver n on n.server_idx = f.brand_nameserver
where session_user = case when n.server_ip is null then n.server_id else n.server_sid || '_link' end
   or pg_has_role(session_user, 'darevodu_owner', 'member');

create function is_own_franchise(franchise text) returns boolean language sql stable
return exists (select from own_franchise where franchise_idx = franchise);

create function is_own_user(login text) returns boolean language sql stable
return exists (select from erp_user join own_franchise using (franchise_idx) where us_idx = login);

create function franchise_of_store(store text) returns text language sql stable
return (select franchise_idx from ecm_store_info join ecm_brand using (brand_idx) where store_idx = store);

create function is_own_store(store text) returns boolean language sql stable
return is_own_franchise(franchise_of_store(store));

-- For columns that hold the key of a franchise or of a store.
create function is_own_party(party text) returns boolean language sql stable
return is_own_franchise(party) or is_own_store(party);

-- Also the members of a group that an own franchise leads. On another server they share their master's link.
create function is_own_or_member(franchise text) returns boolean language plpgsql stable
security definer set search_path from current as $$
declare
    groups constant regclass := to_regclass(format('%I.ecm_franchise_group', session_user));
    is_so boolean := is_own_franchise(franchise);
begin
    if not is_so and groups is not null then
        execute format('select exists (select from %s where franchise_idx = $1 and is_use = ''Y''
                                       and is_own_franchise(master_franchise_idx))', groups)
        into is_so using franchise;
    end if;
    return is_so;
end $$;

create function is_own_claim(claim text) returns boolean language sql stable
return exists (select from esv_claim_manager
               where claim_idx = claim and (is_own_party(fsv_code_idx) or is_own_party(fsv_to_code_idx)));
