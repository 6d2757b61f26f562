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
