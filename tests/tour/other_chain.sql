-- Makes of the demo chain one that differs wherever it may, but holds the same: every list has as many rows as before,
-- and the same sums.

-- Tills, services and partners write '' for what is empty,
do $$
declare
    written record;
begin
    for written in
        select c.oid::regclass as name, string_agg(format('%1$I = coalesce(%1$I, '''')', attname), ', ') as texts
        from pg_class c join pg_attribute a on attrelid = c.oid
        where relnamespace = 'tenant'::regnamespace and relkind = 'r'
          and obj_description(c.oid) ~ 'written by (the|its).* (terminals|tills|service|partner)$'
          and attnum > 0 and not attisdropped and atttypid = 'text'::regtype and attgenerated = ''
        group by c.oid
    loop
        execute format('update %s set %s', written.name, written.texts);
    end loop;
end $$;
-- and some times without their minutes.
update os_master set upd_dt = left(upd_dt, 14) where sal_seq % 7 = 1;
update os_pay set upd_dt = left(upd_dt, 14) where sal_seq % 7 = 1;
update os_order set upd_dt = left(upd_dt, 14) where sal_seq % 7 = 1;

-- 강남점 has no centre, course or car, and had none when it ordered.
update directory.edm_store_erp set erp_controlcenter_idx = null, erp_baesongcourse_idx = null, baesongcar_cd = null
where erp_store_idx = 'I24010200001';
update erp_store_balju set center_code = null, baesong_idx = null where store_idx = 'I24010200001';
update erp_store_banpum set center_code = null where store_idx = 'I24010200001';
update erp_store_disuse set center_code = null where store_idx = 'I24010200001';

-- Some materials have a large class alone, no centre and no supplier.
update ecm_jaje_master set jaje_l2_cd = null, jaje_l3_cd = null, center_code = null where jaje_code ~ '[14]$';
delete from ecm_jaje_purchase where jaje_code ~ '[14]$';

-- Every option that hides no amounts has another value.
with other (name, value) as (
    values ('SUBALJU_GOODS_SORT', 'CODE_SORT'), ('PURCHASE_FORM_TYPE_FRANCHISE', 'EXCEL_TYPE'), ('BALJU_QTY_TYPE_COMMON', '2'),
           ('BALJU_MISU_CONFIRM_TYPE_FRANCHISE', 'TYPE_B'), ('CENTER_PURCHASE_SHOW_MONEY', 'N'), ('BALJU_NOTICE_CHECK', 'ALL'),
           ('BALJU_TAX_INCLUDE', 'TAX_NOT_INCLUDE'), ('PRINT_BANK_INFO', 'VBANK'), ('BALJU_JAJE_BAESONG', 'PART_BAESONG'),
           ('STORE_BRAND_SELECT_TYPE_FRANCHISE', 'UNSELECT'), ('FRANCHISE_NEW_BALJU_POPUP', 'Y'),
           ('BALJU_FORM_TYPE_FRANCHISE', 'POS_TYPE'), ('BALJU_FORM_TYPE_STORE', 'GRID_TYPE'), ('BALJU_CENTER', 'PART_CENTER'),
           ('BALJU_GONGGUPJA', 'CENTER'), ('BILL_LIST_TYPE', 'FULL_PAGE'), ('BALJU_HOLIDAY_USE', null),
           ('VIRTUAL_DEFAULT_CENTER', null)
), demo as (delete from erp_config_setup using other where option_name = name)
insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, data_01, use_yn)
select 'other' || row_number() over (), franchise_idx, '1', name, value, 'Y' from directory.ecm_franchise, other;

-- The tour's own login is listed too.
delete from directory.edm_login where login_date = (select max(login_date) from directory.edm_login);

-- Another franchise has the same rows under the same codes, but for the longest lists. Nobody here sees it.
do $$
declare
    list record;
begin
    set local session_replication_role = replica;
    for list in
        select c.oid::regclass as name, string_agg(quote_ident(attname), ', ') as fields
        from pg_class c join pg_attribute on attrelid = c.oid and attnum > 0 and not attisdropped and attgenerated = ''
        where relkind = 'r' and pg_relation_size(c.oid) between 1 and 90000
          and (relnamespace = 'tenant'::regnamespace
               or c.oid = any ('{directory.ecm_franchise,directory.ecm_brand,directory.ecm_store_info,directory.edm_store_erp}'::regclass[]))
        group by c.oid
    loop
        execute format( -- all keys get an X, but for those of users
            $q$insert into %1$s (%2$s)
               select %2$s
               from (select twin.*
                     from (select regexp_replace(to_jsonb(r)::text, '"((?!I2401022)[A-Z]\d{11,})"', '"X\1"', 'g') as text from %1$s r) r,
                          jsonb_populate_record(null::%1$s, text::jsonb) twin
                     where strpos(text, '"X') > 0) twins
               on conflict do nothing$q$, list.name, list.fields);
    end loop;
end $$;
