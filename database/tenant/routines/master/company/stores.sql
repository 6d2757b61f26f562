-- Regions ('1') or trade areas ('2'), each with the number of the franchise's stores that lie in it.
create function counted_zones(franchise text, kind text)
returns table (zone_type text, zone_code text, zone_name text, cnt bigint) language sql stable
begin atomic
    select z.zone_type, z.zone_code, z.zone_name, count(store.code)
    from ecm_zone z
    left join (select case kind when '1' then e.erp_zone_idx else e.erp_sanggun_idx end as code
               from directory.ecm_brand b
               join directory.ecm_store_info s using (brand_idx)
               join directory.edm_store_erp e on e.erp_store_idx = s.store_idx
               where b.franchise_idx = franchise) store on store.code = z.zone_code
    where z.franchise_idx = franchise and z.zone_type = kind
    group by z.zone_type, z.zone_code, z.zone_name;
end;

-- One end of an order window: '0215' is "월요일 오후 3시".
create function week_hour_text(day_and_hour text) returns text language sql immutable
begin atomic
    select concat(substr('일월화수목금토', day, 1), '요일', case when hour < 12 then ' 오전 ' else ' 오후 ' end,
                  (hour + 11) % 12 + 1, '시', case when hour % 12 = 0 then ' ' end)
    from (values (left(day_and_hour, 2)::integer, right(day_and_hour, 2)::integer)) v (day, hour);
end;

-- The account into which a store pays, or none. That of a member's store lies in the member's schema, where the
-- master's login may not write: so this runs with the rights of the owner.
create procedure set_store_account(store text, bankbook text) language plpgsql
security definer set search_path from current as $$
declare
    home constant text := coalesce((select min(g.dbuser_id)
                                    from ecm_store_info_group s
                                    join ecm_franchise_group g using (master_franchise_idx, franchise_idx)
                                    where s.store_idx = store), current_schema());
begin
    execute format('delete from %I.edm_store_erp_extend where store_idx = $1', home) using store;
    if bankbook is not null then
        execute format('insert into %I.edm_store_erp_extend (store_idx, bankbook_code) values ($1, $2)', home)
        using store, bankbook;
    end if;
end $$;
