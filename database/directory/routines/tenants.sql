-- Whose rows are those of this session's login. The rules in public/rights.sql ask here, and so does every
-- routine that writes with the owner's rights.
--
-- What a rule calls costs less than any comparison. Otherwise the server compares a column first, and the work that
-- the rule then does or doesn't do tells what a hidden row holds.

-- Tenants on another server all come as the link of their database. Whoever runs the installation has them all.
create view own_franchise as
select f.franchise_idx
from ecm_franchise f join ecm_nameserver n on n.server_idx = f.brand_nameserver
where session_user = case when n.server_ip is null then n.server_id else n.server_sid || '_link' end
   or pg_has_role(session_user, 'darevodu_owner', 'member');

create function is_own_franchise(franchise text) returns boolean language sql stable cost 0.01
return exists (select from own_franchise where franchise_idx = franchise);

create function is_own_user(login text) returns boolean language sql stable cost 0.01
return exists (select from erp_user join own_franchise using (franchise_idx) where us_idx = login);

create function is_own_brand(brand text) returns boolean language sql stable cost 0.01
return exists (select from ecm_brand join own_franchise using (franchise_idx) where brand_idx = brand);

create function franchise_of_store(store text) returns text language sql stable cost 0.01
return (select franchise_idx from ecm_store_info join ecm_brand using (brand_idx) where store_idx = store);

create function is_own_store(store text) returns boolean language sql stable cost 0.01
return is_own_franchise(franchise_of_store(store));

-- For columns that hold the key of a franchise or of a store.
create function is_own_party(party text) returns boolean language sql stable cost 0.01
return is_own_franchise(party) or is_own_store(party);

-- For long lists: a rule makes the object `keys` once for all rows. `in` would cost too much.
create function is_among(key text, keys jsonb) returns boolean language plpgsql immutable parallel safe cost 0.01 as $$
begin
    return keys ? key;
end $$;

create function own_franchises() returns jsonb language sql stable
return (select jsonb_object_agg(franchise_idx, null) from own_franchise);

create function own_users() returns jsonb language sql stable
return (select jsonb_object_agg(us_idx, null) from erp_user join own_franchise using (franchise_idx));

-- Also the members of a group that an own franchise leads. On another server they share their master's link.
create function own_and_member_franchises() returns setof text language plpgsql stable parallel safe
security definer set search_path from current as $$
declare
    groups constant text := format('%I.ecm_franchise_group', session_user);
    own constant text[] := array(select franchise_idx from own_franchise);
begin
    return query select unnest(own);
    if to_regclass(groups) is not null then
        return query execute format('select franchise_idx from %s
                                     where is_use = ''Y'' and master_franchise_idx = any ($1)', groups) using own;
    end if;
end $$;

create function is_own_or_member(franchise text) returns boolean language sql stable cost 0.01
return exists (select from own_and_member_franchises() reached where reached = franchise);

-- Every statement that reads stores asks this once. Were it not parallel safe, no sales report would run in parallel.
create function own_and_member_brands() returns jsonb language plpgsql stable parallel safe
set search_path from current as $$
begin
    return (select jsonb_object_agg(brand_idx, null) from ecm_brand
            where franchise_idx = any (array(select own_and_member_franchises())));
end $$;

create function is_own_claim(claim text) returns boolean language sql stable cost 0.01
return exists (select from esv_claim_manager
               where claim_idx = claim and (is_own_party(fsv_code_idx) or is_own_party(fsv_to_code_idx)));
