-- What the master of a franchise group reads of its members: their rows, each with the keys of master and member.
-- A view with its owner's rights would show the stores of all tenants to its reader's conditions.

create view ecm_brand_group as
select b.*, g.master_franchise_idx, g.is_use
from ecm_franchise_group g join directory.ecm_brand b using (franchise_idx);

create view ecm_store_info_group with (security_invoker) as
select s.*, g.master_franchise_idx, g.franchise_idx
from ecm_franchise_group g
join directory.ecm_brand b using (franchise_idx)
join directory.ecm_store_info s using (brand_idx)
where g.is_use = 'Y';

create view edm_store_erp_group with (security_invoker) as
select e.*, s.master_franchise_idx, s.franchise_idx
from ecm_store_info_group s join directory.edm_store_erp e on e.erp_store_idx = s.store_idx;

create view erp_user_group as
select g.master_franchise_idx, u.us_idx, u.franchise_idx, u.us_store_idx, u.us_code, u.us_name, u.us_cls0,
       u.us_fran_or_store, u.us_part, u.us_ctrl_store_type, u.us_telno, u.us_cellphone, u.us_use_yn,
       u.us_create_date, u.us_update_date
from ecm_franchise_group g join directory.erp_user u using (franchise_idx)
where g.is_use = 'Y';

-- Whom a user may become without a password: master and member user of a link, while the group has that member.
create view linked_user as
select way.us_idx, way.other_idx
from erp_user_auto_login l
join ecm_franchise_group g using (master_franchise_idx, franchise_idx)
join directory.erp_user master on (master.us_idx, master.franchise_idx) = (l.master_user_idx, g.master_franchise_idx)
join directory.erp_user member on (member.us_idx, member.franchise_idx) = (l.franchise_user_idx, g.franchise_idx),
lateral (values (master.us_idx, member.us_idx), (member.us_idx, master.us_idx)) as way (us_idx, other_idx)
where g.is_use = 'Y';

-- The remaining tables lie in the schemas of the members (dbuser_id). A schema stays in these views only as long as one
-- of its franchises is a member: by its errors a condition tells what it looks at, also in rows that a view leaves out.
create procedure refresh_group_views() language plpgsql set search_path from current as $$
declare
    twin record;
    branches text;
begin
    for twin in values ('edm_vbank', 'franchise'), ('erp_vbank', 'franchise'), ('erp_storejaje_group', 'franchise'),
                       ('erp_storejaje_jaje', 'franchise'), ('edm_store_erp_extend', 'store'),
                       ('ecm_ipgeum_record', 'store'), ('erp_storejaje_store', 'store'), ('erp_store_balju', 'store'),
                       ('erp_store_banpum', 'store'), ('erp_store_disuse', 'store'), ('erp_store_balju_list', 'voucher'),
                       ('erp_store_banpum_list', 'voucher'), ('erp_store_disuse_list', 'voucher') loop
        select string_agg(format(
                   case twin.column2
                       when 'franchise' then
                           'select t.*, g.master_franchise_idx from %1$I.%2$I t
                            join ecm_franchise_group g using (franchise_idx)'
                       when 'store' then
                           'select t.*, g.master_franchise_idx, g.franchise_idx from %1$I.%2$I t
                            join directory.ecm_store_info s using (store_idx)
                            join directory.ecm_brand b using (brand_idx)
                            join ecm_franchise_group g on g.franchise_idx = b.franchise_idx'
                       else
                           'select t.*, g.master_franchise_idx, g.franchise_idx from %1$I.%2$I t
                            join %1$I.%4$I h using (balju_idx)
                            join directory.ecm_store_info s using (store_idx)
                            join directory.ecm_brand b using (brand_idx)
                            join ecm_franchise_group g on g.franchise_idx = b.franchise_idx'
                   end || ' where g.is_use = ''Y'' and coalesce(g.dbuser_id, %3$L) = %1$L',
                   member.schema, twin.column1, current_schema(), replace(twin.column1, '_list', '')), ' union all ')
        into branches
        from (select current_schema()
              union select dbuser_id from ecm_franchise_group where is_use = 'Y' and dbuser_id is not null) member (schema);
        execute format('create or replace view %I as %s', twin.column1 || '_group', branches);
    end loop;

    -- Vouchers and the lists whose codes they or their stores name, wherever they lie. `home` is the schema: a voucher's key
    -- tells it apart only within its own. The lists (ecm_) have a member's rows from its home alone: it may have left older ones
    -- elsewhere.
    for twin in values ('erp_store_balju'), ('erp_store_balju_list'), ('erp_store_banpum'), ('erp_store_banpum_list'),
                       ('erp_store_disuse'), ('erp_store_disuse_list'), ('ecm_bankbook')
                union all select name from group_table loop
        select string_agg(format('select %1$L as home, t.* from %1$I.%2$I t', schema, twin.column1)
                          || case when twin.column1 ^@ 'ecm' then coalesce(' where franchise_idx ' || at_home, '') else '' end,
                          ' union all ')
        into branches
        from (select current_schema(), '<> all (' || quote_literal(array_agg(franchise_idx)) || ')'
              from ecm_franchise_group where is_use = 'Y' and dbuser_id <> current_schema()
              union all
              select dbuser_id, '= any (' || quote_literal(array_agg(franchise_idx)) || ')'
              from ecm_franchise_group where is_use = 'Y' and dbuser_id <> current_schema() group by 1) home (schema, at_home);
        execute format('create or replace view %I as %s', twin.column1 || '_all', branches);
    end loop;
end $$;

call refresh_group_views();

create function renew_group_views() returns trigger language plpgsql set search_path from current as $$
begin
    call refresh_group_views();
    return null;
end $$;
create trigger renew_views after insert or delete or update of franchise_idx, is_use, dbuser_id on ecm_franchise_group
for each statement execute function renew_group_views();

-- The maker enters the members. A tenant that could do so itself would read and move the vouchers of any other.
do $$
begin
    execute format('revoke insert, update, delete on ecm_franchise_group from %I', current_schema());
end $$;
