-- Who there is: franchises, brands, stores, partners, logins with their rights, and the options.

update directory.ecm_nameserver_ext set is_demo = 'Y' where server_idx = current_schema();
insert into directory.ecm_franchise
    (franchise_idx, franchise_cd, franchise_nm, franchise_telno, franchise_telno2, franchise_ceoname,
     franchise_biz_no, franchise_biz_type, franchise_biz_kind, franchise_email1, franchise_homepage,
     franchise_zipcode, franchise_addr, franchise_use, brand_nameserver)
select franchise_idx, 'DEMO' || no, franchise_nm, pg_temp.phone('02', no), pg_temp.phone('02', no + 10), pg_temp.person(no),
       pg_temp.business(no), '도소매, 서비스', '식자재, 프랜차이즈', 'office' || no || '@example.com', 'http://www.example.com',
       '06000', '서울특별시 강남구 누리로 ' || no, 'Y', current_schema()
from franchise;

insert into edm_franchise_erp_option (franchise_idx, option_cd, option_01, use_yn)
select franchise_idx, 'FRANCHISE_GROUP_MASTER', role, 'Y' from franchise where role is not null;
insert into ecm_franchise_group
    (master_franchise_idx, franchise_idx, franchise_nm, dblink, dbuser_id, is_use, franchise_biz_no,
     franchise_ceoname, franchise_addr, sub_no)
select master.franchise_idx, ef.franchise_idx, ef.franchise_nm, null, current_schema(), 'Y', ef.franchise_biz_no,
       ef.franchise_ceoname, ef.franchise_addr, (member.no - 2)::text
from franchise member join directory.ecm_franchise ef using (franchise_idx), franchise master
where member.role = 'S' and master.role = 'M';

-- Logins. The fixed salt keeps the rows the same; nobody should keep these accounts on a real server.
create temp table secret as select crypt('DEMO', '$2a$04$NuribomDemoChainSalt1O') as hash;

create temp table login (no integer, franchise integer, kind text, code text, owner text, name text, part text, scope text,
                         used text);
insert into login values
    (1, 1, '1', 'HEAD', null, '김하늘', '경영지원팀', '1', 'Y'), (2, 1, '1', 'HEADBRAND', null, '이도윤', '브랜드팀', '2', 'Y'),
    (3, 1, '1', 'HEADSTORE', null, '박서연', '영업2팀', '3', 'Y'), (4, 1, '1', 'HEADMENU', null, '최민준', '총무팀', '0', 'Y'),
    (5, 1, '1', 'SUPER1', null, '정유진', '영업1팀', '0', 'Y'), (6, 1, '1', 'SUPER2', null, '강태호', '영업2팀', '0', 'Y'),
    (7, 1, '1', 'HEADOFF', null, '조은우', '퇴사', '0', 'N'), (8, 1, '3', 'CENTER1', '001', '용인물류센터', '물류', '0', 'Y'),
    (9, 1, '3', 'CENTER2', '002', '김포물류센터', '물류', '0', 'Y'),
    (10, 1, '4', 'CONSIGN1', '001', '새벽들농원', '위탁', '0', 'Y'),
    (11, 1, '4', 'CONSIGN2', '002', '달콤공방', '위탁', '0', 'Y'), (12, 2, '1', 'GROUP', null, '윤서현', '통합관리팀', '0', 'Y'),
    (13, 3, '1', 'MEMBER1', null, '장지호', '운영팀', '0', 'Y'), (14, 4, '1', 'MEMBER2', null, '임예빈', '운영팀', '0', 'Y'),
    (15, 2, '3', 'CENTER101', '101', '대전통합센터', '물류', '0', 'Y');
insert into login
select 100 + shop.no, brand.franchise, '2', 'STORE' || shop.no, store_idx, pg_temp.person(shop.no + 1000), '점장',
       '0', 'Y'
from shop join brand on brand.no = shop.brand;
alter table login add us_idx text generated always as ('I240102' || lpad((20000 + no)::text, 5, '0')) stored;

insert into directory.erp_user
    (us_idx, franchise_idx, us_store_idx, us_code, us_name, us_pass, us_cls0, us_fran_or_store, us_part,
     us_ctrl_store_type, us_telno, us_cellphone, us_use_yn, us_create_date)
select us_idx, franchise_idx, owner, code, login.name, hash, (array['MSTR', 'STDU', 'CNTR', 'CONS'])[kind::integer],
       kind, part, scope, pg_temp.phone('02', login.no), pg_temp.phone('010', login.no), used,
       today - 300 + login.no % 200
from login join franchise on franchise.no = login.franchise, secret, chain;
insert into directory.erp_user_info (us_idx, erp_caption, erp_caption_use)
select us_idx, '누리봄 브랜드팀', 'Y' from login where code = 'HEADBRAND';

insert into directory.ecm_brand
    (brand_idx, franchise_idx, brand_cd, brand_nm, brand_use, homepage, mng_employee_idx, create_date)
select brand_idx, franchise_idx, brand_cd, brand_nm, 'Y', 'http://www.example.com/' || lower(brand_cd),
       (select us_idx from login where login.franchise = brand.franchise and kind = '1' order by no limit 1),
       today - 2000
from brand join franchise on franchise.no = brand.franchise, chain;
insert into ecm_brand_link (franchise_idx, mst_brand_idx, link_brand_idx, note)
select franchise_idx, brand_idx, 'L' || brand_cd, '회계 연동코드'
from brand join franchise on franchise.no = brand.franchise where franchise.no = 1;

-- The maker's employees, who look after the stores.
insert into directory.ecm_employee (employee_idx, employee_nm, employee_telno, employee_cpno)
select pg_temp.idx('E', date '2024-01-02', no), pg_temp.person(no + 2000), pg_temp.phone('02', no + 2000),
       pg_temp.phone('010', no + 2000)
from generate_series(1, 3) no;

insert into directory.ecm_store_info
    (store_idx, store_cd, store_nm, brand_idx, ceo_nm, biz_no, corp_no, biz_type, biz_kind, tel_no, cp_no, tel_no2, tel_no3,
     email_addr, zip_no, addr, addr_detail, store_use, shop_open_date, shop_close_date, super_employee_idx, reg_gubun,
     reg_employee, delete_yn, mng_employee_idx)
select store_idx, 'S' || lpad(shop.no::text, 4, '0'), store_nm, brand_idx, pg_temp.person(shop.no + 1000),
       pg_temp.business(100 + shop.no), null, '음식점업', '한식', pg_temp.phone(area, shop.no), pg_temp.phone('010', shop.no),
       null, pg_temp.phone(area, shop.no + 500), 'store' || shop.no || '@example.com', lpad((6000 + shop.no)::text, 5, '0'),
       address, '1층', case when closed is null then 'Y' else 'N' end, (today - opened)::text,
       coalesce((today - closed)::text, '--'), us_idx, 'F', us_idx, 'N',
       pg_temp.idx('E', date '2024-01-02', 1 + shop.no % 3)
from shop join brand on brand.no = shop.brand
cross join lateral (select us_idx from login where login.franchise = brand.franchise and kind = '1'
                    order by code = 'SUPER' || 1 + shop.no % 2 desc, no limit 1) supervisor, chain;
insert into directory.edm_store_erp
    (erp_idx, erp_store_idx, erp_use, erp_master_control, erp_zone_idx, erp_sanggun_idx, erp_controlcenter_idx,
     erp_baesongcourse_idx, baesongcar_cd, erp_order_enable_yn, operate_gubun, chulgodanga_type, bonsa_cd,
     yeosinhando, yeosin_enabled, pyungsoo, imdaeryo, seats, note, erp_pimaster_lock)
select store_idx, store_idx, 'Y', case when no = 4 then 'P' else 'E' end,
       lpad(region, 3, '0'), lpad(trade, 3, '0'), centre, course, car,
       case when closed is null then 'Y' else 'N' end, case when no % 4 = 1 then '직영' else '가맹' end,
       case when no % 4 = 1 then '1' else '2' end, 'N' || lpad(no::text, 4, '0'), 20000000,
       case when no % 3 = 0 then 'Y' else 'N' end, (25 + no % 40)::text, (3000000 + no % 10 * 250000)::text,
       (40 + no % 30)::text, null, case when no = 6 then '1' else '0' end
from shop;
insert into erp_store_ext (store_idx, balju_form_type_store, bfts_default)
select store_idx, 'GRID_TYPE', 'N' from shop where no = 3;

insert into erp_store_supervisor
    (ss_idx, store_idx, user_idx, select_yn, is_supervisor, virtualbank_sms, reg_date, update_date, update_user_idx)
select pg_temp.idx('I', date '2024-01-02', 30000 + row_number() over (order by store_idx, us_idx)), store_idx,
       us_idx, 1, (us_idx = super_employee_idx)::integer, 0, today - 200, today - 200, us_idx
from directory.ecm_store_info
join login on us_idx = super_employee_idx or (code = 'SUPER1' and store_idx = 'I24010200001'), chain;

-- What limited users see, and the menu items that one of them may not open.
insert into erp_user_brand_mng (ubm_idx, brand_idx, us_idx, manager_check)
select pg_temp.idx('I', date '2024-01-02', 100 * login.no + brand.no), brand_idx, us_idx,
       (login.code = 'HEADBRAND' and brand.no = 2)::integer
from login join brand using (franchise) where kind = '1';
insert into erp_user_store_mng (usm_idx, store_idx, us_idx, manager_check)
select pg_temp.idx('I', date '2024-01-02', 1000 * login.no + shop.no), store_idx, us_idx,
       (login.code = 'HEADSTORE' and shop.no in (2, 3, 6))::integer
from login join brand using (franchise) join shop on shop.brand = brand.no where kind = '1';
insert into esc_admin (esc_store_idx, esc_user_idx, esc_menu, esc_fran_or_store, esc_master_or_sub, esc_use_yn)
select franchise_idx, us_idx, menu, '1', 'S', 'N'
from login
join franchise on franchise.no = login.franchise, unnest(array['MENU_fmStoreManageEmployee', 'MENU_fmBrandManage',
                                                               'MENU_fmNotice']) menu
where login.code = 'HEADMENU';
insert into erp_user_auto_login
    (mst_sub_idx, master_franchise_idx, master_user_idx, franchise_idx, franchise_user_idx)
select pg_temp.idx('I', date '2024-01-02', member.no), m.franchise_idx, master.us_idx, f.franchise_idx,
       member.us_idx
from login master join franchise m on m.no = master.franchise, login member
join franchise f on f.no = member.franchise
where master.code = 'GROUP' and member.code like 'MEMBER%';

-- Regions and trade areas, delivery courses and cars, centres, suppliers, consignors.
insert into ecm_zone (franchise_idx, zone_type, zone_code, zone_name, zone_use_yn, upd_dt)
select franchise_idx, kind, lpad(code, 3, '0'), zone.name, 'Y', to_char(today - 300, 'YYYY-MM-DD') || ' 09:00:00'
from franchise, chain,
     (values ('1', '1', '서울'), ('1', '2', '경기'), ('1', '3', '인천'), ('2', '1', '오피스가'), ('2', '2', '대학가'),
             ('2', '3', '주택가'), ('2', '4', '역세권')) zone (kind, code, name);

-- A course is open for orders from the afternoon two days before the delivery; 003 only one hour a week.
insert into ecm_baesongcourse
    (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_name, baesongcourse_time, upd_dt)
select franchise_idx, code, day, course.name, window_, to_char(today - 300, 'YYYY-MM-DD') || ' 09:00:00'
from (select 1 franchise, '001' code, lpad(day::text, 2, '0') as day, '매일배송' as name,
             lpad((1 + (day + 4) % 7)::text, 2, '0') || '15' || lpad((1 + (day + 5) % 7)::text, 2, '0')
             || '15' as window_
      from generate_series(1, 7) day
      union all
      select franchise, code, day, name, window_
      from (values (1, '002', '월수금배송'), (2, '101', '통합 월수금'), (3, '101', '통합 월수금'), (4, '101', '통합 월수금')) c (franchise, code, name),
           (values ('02', '05150115'), ('04', '01150315'), ('06', '03150515')) d (day, window_)
      union all
      values (1, '003', '03', '화요 특별배송', '01090110')) course
join franchise on franchise.no = course.franchise, chain;
insert into ecm_baesongcar
    (franchise_idx, baesongcar_code, baesongcar_name, baesongcar_gisa, baesongcar_gisa_tel, baesongcar_use_yn,
     upd_dt)
select franchise_idx, lpad(code::text, 3, '0'), case when code > 100 then '통합 ' else '' end || code % 100 || '호차',
       pg_temp.person(code + 2000), pg_temp.phone('010', code + 2000), case when code = 5 then 'N' else 'Y' end,
       to_char(today - 300, 'YYYY-MM-DD') || ' 09:00:00'
from franchise, chain, unnest(case when no = 1 then array[1, 2, 3, 4, 5] else array[101, 102] end) code;

create temp table centre (franchise integer, code text, name text);
insert into centre values
    (1, '001', '용인물류센터'), (1, '002', '김포물류센터'), (2, '101', '대전통합센터'), (3, '101', '대전통합센터'), (4, '101', '대전통합센터');
insert into ecm_controlcenter
    (franchise_idx, center_code, center_name, center_id, center_pw, center_ceo_nm, center_biz_no,
     center_corporate_type, center_business_type, center_business_condition, center_empnm, center_emp_telno,
     center_business_telno, center_business_fax, center_zip_no, center_addr, center_addrdetail, center_use_yn,
     reg_dt, upd_dt)
select franchise_idx, centre.code, centre.name, login.code, hash, pg_temp.person(centre.code::integer + 3000),
       pg_temp.business(900 + centre.code::integer), '2', '운수업', '창고, 보관',
       pg_temp.person(centre.code::integer + 3100), pg_temp.phone('010', centre.code::integer + 3000),
       pg_temp.phone('031', centre.code::integer + 3000), pg_temp.phone('031', centre.code::integer + 3100),
       '17000', '경기도 용인시 처인구 나래로 ' || centre.code::integer, '물류동', 'Y', (today - 900)::text || ' 09:00:00',
       (today - 900)::text || ' 09:00:00'
from centre join franchise on franchise.no = centre.franchise
left join login on login.kind = '3' and login.owner = centre.code
and login.franchise = centre.franchise, secret, chain;
insert into ecm_sub_controlcenter (franchise_idx, center_code, sub_center_code, sub_center_name, sub_center_use_yn)
select franchise_idx, centre.code,
       to_char(row_number() over (partition by franchise_idx order by centre.code, sub.place), 'FM000'), sub.name, 'Y'
from centre
join franchise on franchise.no = centre.franchise, (values (1, '상온'), (2, '냉장'), (3, '냉동')) sub (place, name);

create temp table supplier (franchise integer, code text, name text, tax text);
insert into supplier values
    (1, '001', '들마루농산', '2'), (1, '002', '한아름축산', '2'), (1, '003', '푸른물수산', '2'), (1, '004', '맛누리식품', '1'),
    (1, '005', '새참음료', '1'), (1, '006', '온새미포장', '1'), (2, '101', '통합식자재', '1'), (2, '102', '통합농산', '2'),
    (3, '101', '통합식자재', '1'), (3, '102', '통합농산', '2'), (4, '101', '통합식자재', '1'), (4, '102', '통합농산', '2');
insert into ecm_purchasecompany
    (franchise_idx, purchase_code, purchase_name, purchase_id, purchase_pw, purchase_ceo_nm, purchase_biz_no,
     purchase_corporate_type, purchase_business_type, purchase_business_condition, purchase_empnm,
     purchase_emp_telno, purchase_business_telno, purchase_business_fax, purchase_email, purchase_zip_no,
     purchase_addr, purchase_bank, purchase_bankno, purchase_order_day, purchase_direct_order,
     purchase_normal_order, purchase_tax_type, purchase_distribution_caltype, purchase_store_caltype,
     purchase_use_yn, reg_dt, upd_dt)
select franchise_idx, supplier.code, supplier.name, 'BUY' || franchise.no || supplier.code, hash,
       pg_temp.person(key), pg_temp.business(key), '2', '도소매', '식자재', pg_temp.person(key + 1),
       pg_temp.phone('010', key), pg_temp.phone('031', key), pg_temp.phone('031', key + 1),
       'supply' || key || '@example.com', '17000', '경기도 이천시 부발읍 한들로 ' || supplier.code::integer, '누리은행',
       '000-00-' || lpad(key::text, 6, '0'), '0111110', 'Y', 'Y', tax, 'Y', 'Y', 'Y',
       (today - 800)::text || ' 09:00:00', (today - 800)::text || ' 09:00:00'
from supplier join franchise on franchise.no = supplier.franchise
cross join lateral (select 4000 + franchise.no * 200 + supplier.code::integer as key) k, secret, chain;

insert into ecm_consignor
    (franchise_idx, cons_code, cons_name, cons_id, cons_pw, cons_ceo_nm, cons_biz_no, cons_corporate_type,
     cons_business_type, cons_business_condition, cons_empnm, cons_emp_telno, cons_business_telno, cons_zip_no,
     cons_addr, pur_cd, cons_commission, cons_use_yn, reg_dt, upd_dt)
select franchise_idx, owner, login.name, code, hash, pg_temp.person(login.no + 5000),
       pg_temp.business(login.no + 5000), '1', '제조업', '식품제조', pg_temp.person(login.no + 5100),
       pg_temp.phone('010', login.no + 5000), pg_temp.phone('031', login.no + 5000), '12500',
       '경기도 양평군 새벽길 ' || login.no, 'C' || owner, '15', 'Y', (today - 400)::text || ' 09:00:00',
       (today - 400)::text || ' 09:00:00'
from login join franchise on franchise.no = login.franchise, secret, chain where kind = '4';

insert into ecm_bankbook
    (franchise_idx, bankbook_code, bank_name, bank_account, bank_fran_or_store, bank_store_idx, bank_note,
     bank_use_yn, reg_date)
select franchise_idx, code, bank, '000-' || no || '-' || lpad(code, 6, '0'), kind, owner, note, 'Y', today - 700
from franchise, chain,
     (values ('001', '누리은행', '1', null, '물품대금'), ('002', '온들은행', '1', null, '로열티'),
             ('003', '누리은행', '3', '001', '센터 입금')) b (code, bank, kind, owner, note);
insert into edm_store_erp_extend (store_idx, bankbook_code) select store_idx, '001' from shop where no % 2 = 0;

-- Options; those that are missing take their default when they are first read.
insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, data_01, use_yn)
select pg_temp.idx('I', date '2024-01-02', 40000 + 100 * no + row_number() over (partition by no order by option)),
       franchise_idx, '1', option, value, used
from franchise,
     (values ('STORE_BRAND_SELECT_TYPE_FRANCHISE', 'SELECT', null),
             ('BALJU_FORM_TYPE_FRANCHISE', 'GRID_TYPE', null), ('BALJU_FORM_TYPE_STORE', 'POS_TYPE', null),
             ('BALJU_SHOWMONEY_FRANCHISE', 'MONEY_SHOW', null), ('BALJU_SHOWMONEY_STORE', 'MONEY_SHOW', null),
             ('BALJU_CENTER', 'ALL_CENTER', null), ('BALJU_GONGGUPJA', 'FRANCHISE', null),
             ('BILL_LIST_TYPE', 'HALF_PAGE', null), ('BALJU_QTY_TYPE_COMMON', '0', null),
             ('BALJU_NOTICE_CHECK', 'URGENCY', null), ('BALJU_LIMIT_MIN_SUM_MONEY', '50000', 'N'),
             ('IPGO_EMAIL', 'orders@example.com', 'N')) o (option, value, used)
where role is null or option not in ('STORE_BRAND_SELECT_TYPE_FRANCHISE', 'BALJU_NOTICE_CHECK');
insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, data_01, use_yn)
select pg_temp.idx('I', date '2024-01-02', 41000 + no), franchise_idx, '1', 'VIRTUAL_DEFAULT_CENTER', '001', 'Y'
from franchise where no = 1;

insert into erp_store_group (esg_idx, franchise_idx, group_name, group_type, group_note, create_user, register_date)
select pg_temp.idx('I', date '2024-01-02', 42000 + g.no), franchise_idx, g.name, type, note, us_idx, today - 60
from (values (1, '전체 매장', 'A', null), (2, '누리봄밥상 매장', 'B', '브랜드 공지용'), (3, '서울 매장', 'S', '서울 직영과 가맹')) g (no, name, type, note),
     franchise join login on login.franchise = franchise.no and login.code = 'HEAD', chain;
insert into erp_store_group_list (esg_idx, brand_or_store_idx)
select pg_temp.idx('I', date '2024-01-02', 42002), brand_idx
from brand where no = 1
union all
select pg_temp.idx('I', date '2024-01-02', 42003), store_idx
from shop where no in (1, 2, 6, 7);
