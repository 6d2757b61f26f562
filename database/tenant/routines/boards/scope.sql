-- The stores of the franchise whose posts, requests and answers a login must not meet. What no store wrote stays
-- in sight this way: `(writer in (select hidden_stores(:user))) is not true`. Centres meet all stores.
create function hidden_stores(login text) returns setof text language sql stable
begin atomic
    select s.store_idx
    from directory.erp_user u
    join directory.ecm_brand b on b.franchise_idx = u.franchise_idx
    join directory.ecm_store_info s on s.brand_idx = b.brand_idx
    where u.us_idx = login and u.us_fran_or_store in ('1', '2')
      and s.store_idx not in (select store_idx from store_scope(login));
end;

-- Nothing keeps a member's ID single, so it is looked for in one franchise. A member belongs to a brand or a store.
create function member_name(franchise text, id text) returns text language sql stable
return (select min(m.cust_nm)
        from ms_master m
        left join directory.ecm_store_info s on s.store_idx = m.store_idx
        join directory.ecm_brand b on b.brand_idx = coalesce(s.brand_idx, m.store_idx)
        where m.cust_id = id and b.franchise_idx = franchise);

-- For a period that can be left out.
create function in_period(moment timestamp, first_day date, last_day date) returns boolean language sql immutable
return moment >= first_day and moment < last_day + 1 or first_day is null;
