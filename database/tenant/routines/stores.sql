-- The franchises whose tenant this is. Its rows may name others, of which a job, with the owner's rights, must not tell.
create view home_franchise as
select f.franchise_idx, f.franchise_nm
from directory.ecm_franchise f join directory.ecm_nameserver n on n.server_idx = f.brand_nameserver
where n.server_id = current_schema();

create view home_store as
select s.store_idx, s.brand_idx
from directory.ecm_store_info s join directory.ecm_brand using (brand_idx) join home_franchise using (franchise_idx);

-- The choice of an option of the whole franchise; what was never chosen is the first of its choices.
create function franchise_option(franchise text, option text) returns text language sql stable parallel safe
begin atomic
    select nullif(data_01, '') from erp_config_setup
    where store_idx = franchise and fran_or_store_or_brand = '1' and option_name = option limit 1;
end;

-- Open or not. A condition that may get this asks for `any ((select stores)::text[])`, or calls it for every row.
create function stores_of_brand(brand text) returns text[] language sql stable parallel safe
return array(select store_idx from directory.ecm_store_info where brand_idx = brand);

-- The stores that a login may see, narrowed by what the user chose. Head office sees its franchise, or only
-- the user's brands or stores where the franchise says so; a store sees itself; a logistics centre sees the
-- stores that it delivers to, or all when materials come from several centres or its chain is that of the
-- switch IsAllCentersClient.
-- Give `store` whenever there is only one: statements joined with the result then read that store alone.
--
-- With `always_limited` the user's brands or stores count whatever the franchise says. Of vouchers a centre sees
-- those that name it, whoever delivers to the store today. The master of a franchise group sees the stores of its
-- members, or of one `member`, in place of its own.
create function store_scope(login text, brand text default null, store text default null,
                            store_name text default null, supervisor text default null, open text default null,
                            for_vouchers boolean default false, always_limited boolean default false,
                            of_members boolean default false, member text default null)
returns setof directory.ecm_store_info language sql stable parallel safe
begin atomic
    select s.*
    from directory.erp_user u
    join directory.ecm_brand b
        on case when of_members
                then b.franchise_idx in (select g.franchise_idx from ecm_franchise_group g
                                         where g.master_franchise_idx = u.franchise_idx and g.is_use = 'Y'
                                           and (g.franchise_idx = member or member is null))
                     and (u.us_fran_or_store <> '3' or is_groups('center_code', u.us_store_idx))
                else b.franchise_idx = u.franchise_idx
           end
    join directory.ecm_store_info s on s.brand_idx = b.brand_idx
    where u.us_idx = login
      and (s.brand_idx = brand or brand is null)
      and (s.store_idx = store or store is null)
      and (strpos(upper(s.store_nm), upper(trim(store_name))) > 0 or store_name is null)
      and (s.store_use = open or open is null)
      and (supervisor is null
           or s.store_idx in (select v.store_idx from erp_store_supervisor v
                              where v.user_idx = supervisor and (v.select_yn = 1 or v.is_supervisor = 1)))
      and case
              when u.us_fran_or_store = '2' then s.store_idx = u.us_store_idx
              when u.us_fran_or_store = '3' and not for_vouchers and u.franchise_idx <> 'F18101700001'
                   and coalesce(franchise_option(u.franchise_idx, 'BALJU_CENTER'), 'ALL_CENTER') = 'ALL_CENTER'
                  then s.store_idx in (select e.erp_store_idx from directory.edm_store_erp e
                                       where e.erp_controlcenter_idx = u.us_store_idx)
              when u.us_ctrl_store_type in ('2', '3')
                   and (always_limited
                        or franchise_option(u.franchise_idx, 'STORE_BRAND_SELECT_TYPE_FRANCHISE') = 'SELECT')
                  then case u.us_ctrl_store_type
                           when '2' then s.brand_idx in (select m.brand_idx from erp_user_brand_mng m
                                                         where m.us_idx = login and m.manager_check = 1)
                           else s.store_idx in (select m.store_idx from erp_user_store_mng m
                                                where m.us_idx = login and m.manager_check = 1)
                       end
              else true
          end;
end;

-- The bank, number and holder of the account into which a store pays; none where its franchise or brand doesn't use them.
create function store_virtual_account(store text) returns text language sql stable
return (
    select concat_ws(' ', o.option_nm, v.vb_virtual_account, v.vb_account_holder)
    from directory.ecm_store_info s
    join directory.ecm_brand b on b.brand_idx = s.brand_idx
    join erp_vbank v on v.store_idx = s.store_idx and v.vb_use_yn = 'Y' and v.vb_virtual_account <> ''
    left join local_option_list o on o.option_type = 'VIRTUALACCOUNT' and o.option_cd = v.vb_bank_code
    where s.store_idx = store
      and exists (select from edm_vbank e
                  where e.franchise_idx = b.franchise_idx and e.vbank_use_yn = 'Y'
                    and (e.franchise_or_brand, e.brand_idx) in (('F', b.franchise_idx), ('B', b.brand_idx)))
    order by v.regdate desc limit 1);
