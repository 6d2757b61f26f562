-- What head office gives to its stores: pictures, ads and schedules; and some marks. Only the rows: no file server
-- holds the pictures.

insert into erp_brand_img_mng
    (img_idx, brand_idx, img_note, img_filename, img_regdate, img_types, img_fullname, base_folder, img_use_yn)
select idx, brand_idx, brand_nm || ' ' || note, upper(file), today - 40, kind, concat_ws('-', idx, brand_idx, file), 'CF', used
from brand, chain,
     (values (1, 1, '로그인 화면', 'login.jpg', 'Y'), (2, 3, '계절 메뉴', 'season.jpg', 'Y'), (3, 3, '개점 행사', 'opening.mp4', 'N'),
             (4, 4, '키오스크 로고', 'logo.jpg', 'Y')) i (n, kind, note, file, used),
     pg_temp.idx('I', date '2024-01-12', 100 * brand.no + n) idx
where brand.franchise = 1;
insert into ss_image_logo
    (store_idx, img_idx, img_note, img_filename, img_types, img_fullname, base_folder, img_use_yn, download_yn, send_yn)
select store_idx, img_idx, img_note, img_filename, img_types, img_fullname, base_folder, img_use_yn, taken, taken
from erp_brand_img_mng join brand using (brand_idx) join shop on shop.brand = brand.no,
     lateral (select case when shop.no = 3 then 'N' else 'Y' end) t (taken)
where img_filename in ('LOGIN.JPG', 'SEASON.JPG') and shop.no in (1, 2, 3, 6)
union all
select store_idx, idx, '점심 특선 안내', 'LUNCH.JPG', 3, concat_ws('-', idx, store_idx, 'lunch.jpg'), 'CF', 'Y', 'Y', 'Y'
from shop, pg_temp.idx('I', date '2024-01-12', 901) idx where no = 1;

insert into erp_adv_board (store_idx, adv_idx, seq, start_date, end_date, add_filename, add_fullfilename, reg_dt, upd_dt, use_yn)
select store_idx, idx, 1, to_char(today + first, 'YYYYMMDD'), to_char(today + last, 'YYYYMMDD'), file,
       'Adv\' || concat_ws('_', store_idx, idx, file), today + first - 1, today + first - 1, used
from shop, chain, (values (1, '개점기념.jpg', -60, -46, 'N'), (2, '이달의메뉴.jpg', -3, 11, 'Y')) a (n, file, first, last, used),
     pg_temp.idx('I', date '2024-01-12', 1000 + 10 * no + n) idx
where no in (1, 6);

-- A waiting one for goods stands among the rows of the boards.
insert into erp_schedule
    (schedule_idx, schedule_title, schedule_note, schedule_type, franchise_idx, notify_date, schedule_state,
     brand_idx, create_date, create_user, modify_date, modify_user)
select pg_temp.idx('I', date '2024-01-12', 2000 + s.kind), title, note, s.kind, franchise_idx, today + 4 + s.kind + time '06:00',
       'READY', brand_idx, today - 2, us_idx, today - 2, us_idx
from franchise, brand, login, chain,
     (values (2, '쿠폰 개편', '강남 두 매장에 먼저 적용합니다.'), (3, '점심세트 구성 변경', null)) s (kind, title, note)
where franchise.no = 1 and brand.no = 1 and login.code = 'HEAD';
insert into erp_schedule_type1_store (schedule_type1_sidx, schedule_idx, store_idx)
select pg_temp.idx('I', date '2024-01-12', 2100 + 10 * kind + no), pg_temp.idx('I', date '2024-01-12', 2000 + kind), store_idx
from shop, generate_series(2, 3) kind where no <= 2;
insert into erp_schedule_type2_dccode (schedule_type2_didx, schedule_idx, dcgrp_cd, dc_cd)
select pg_temp.idx('I', date '2024-01-12', 2200 + row_number() over (order by dc_cd)), pg_temp.idx('I', date '2024-01-12', 2002),
       dcgrp_cd, dc_cd
from dc_code join brand on brand_idx = store_idx where no = 1 and dcgrp_cd = '0002';
insert into erp_schedule_type3_sltitem (schedule_type3_gidx, schedule_idx, prod_cd)
select pg_temp.idx('I', date '2024-01-12', 2300 + row_number() over (order by prod_cd)), pg_temp.idx('I', date '2024-01-12', 2003),
       prod_cd
from pi_master join brand on brand_idx = store_idx where no = 1 and prod_gb in ('01', '09');

insert into directory.elg_edm_login
    (login_idx, employee_idx, login_date, logout_date, login_type, app_version, computer_name, ip_address)
select pg_temp.idx('L', today - back, 90000 + no), us_idx, today - back + time '09:05', today - back + time '18:10', '3',
       '0.9.0', 'OFFICE' || no, '192.0.2.' || no % 250
from login, chain, generate_series(40, 42) back where code in ('HEAD', 'CENTER1', 'STORE1');

insert into erp_loan_store (store_idx, store_loan_use_yn, reg_date, reg_user)
select store_idx, 'Y', today - 30, us_idx from shop, login, chain where shop.no = 4 and code = 'HEAD';

-- A virtual account for the store that has none from elsewhere.
insert into edm_vbank (franchise_idx, franchise_or_brand, brand_idx, vbank_use_yn)
select franchise_idx, 'B', brand_idx, 'N' from brand join franchise on franchise.no = brand.franchise where brand.no = 4
on conflict do nothing;
insert into erp_vbank
    (vbank_idx, franchise_idx, store_idx, store_nm, vb_bank_code, vb_bank_name, vb_account_holder, vb_virtual_account, vb_etc1,
     vb_issue, vb_use_yn, regdate)
select pg_temp.idx('I', date '2024-01-12', 3001), franchise_idx, store_idx, store_nm, '04', '국민은행', store_nm, '00000000120001',
       brand_idx, to_char(today - 90, 'YYYYMMDD'), 'Y', today - 90
from shop join brand on brand.no = shop.brand join franchise on franchise.no = brand.franchise, chain
where shop.no = 12 and not exists (select from erp_vbank v where v.store_idx = shop.store_idx);
