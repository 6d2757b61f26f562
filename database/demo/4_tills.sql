-- What belongs to the tills of a store: terminals, tables, staff, discount codes, accounts, members.

insert into ss_master (store_idx, pos_no, pos_nm, aff_nm)
select store_idx, pos, case pos when '001' then '카운터' else '홀' end, store_nm
from shop, unnest(array['001', '002']) pos;
insert into cm_store
    (store_idx, store_cd, store_nm, ceo_nm, biz_no, tel_no, cp_no, zip_no, addr, email_addr, home_page, send_yn)
select store_idx, store_idx, concat(brand_nm, ' ', store_nm), ceo_nm, biz_no, tel_no, cp_no, zip_no, addr,
       email_addr, 'http://www.example.com', 'Y'
from directory.ecm_store_info join directory.ecm_brand using (brand_idx);

-- Tables 1 to 20 in the hall, 99 to take away, from 1001 deliveries. Numbers never repeat on another floor.
insert into fi_master (store_idx, floor, use_yn, send_yn)
select owner, floor, case when floor <= 2 then 'Y' else 'N' end, 'Y' from assortment, generate_series(1, 10) floor;
insert into fi_design (store_idx, floor, floor_nm, st_x, st_y, width, height, clipart_cd, use_yn, send_yn)
select owner, floor, floor || '층', floor * 66 - 60, 640, 60, 59, 1 + floor % 3, case when floor <= 2 then 'Y' else 'N' end, 'Y'
from assortment, generate_series(1, 10) floor;
create temp table seat as
select no, case when no <= 12 or no = 99 then 1 when no <= 40 then 2 else 3 end as floor,
       lpad(no::text, greatest(3, length(no::text)), '0') as tbl_no,
       case when no <= 40 then '테이블 ' || no when no = 99 then '포장' when no > 1000 then '배달 ' || no - 1000 end as tbl_nm,
       no <= 20 or no = 99 or no > 1000 as used
from (select generate_series(1, 40) as no union all select 99 union all select generate_series(1001, 1005)) seat;
insert into ti_master (store_idx, floor, tbl_no, tbl_nm, tbl_gb, virtual, use_yn, send_yn)
select owner, floor, tbl_no, tbl_nm, '1', 'N', case when used then 'Y' else 'N' end, 'Y' from assortment, seat;
insert into ti_design
    (store_idx, floor, tbl_no, design_style_cd, color_style_cd, width, height, st_x, st_y, color1, color2, color3,
     color4, color5, color6, use_yn, send_yn)
select owner, floor, tbl_no, case when no % 5 = 0 then '02' else '01' end, lpad((1 + no % 4)::text, 2, '0'), 131, 98,
       6 + (no - 1) % 6 * 137, 18 + (no - 1) % 24 / 6 * 110 + case no when 99 then 220 else 0 end, 0, 0, 0, 0, 0, 0, case when used then 'Y' else 'N' end, 'Y'
from assortment, seat;

create temp table duty (no integer, emp_no text, duty text, grade text, wage integer);
insert into duty values
    (1, '0001', '점장', '01', 0), (2, '0002', '매니저', '02', 0), (3, '0003', '홀', '04', 12000),
    (4, '0004', '홀', '04', 11000), (5, '0005', '배달', '05', 13000), (6, '0006', '주방', '05', 12500);
insert into ei_employee
    (store_idx, emp_no, seq_no, emp_nm, emp_cardno, cp_no1, cp_no2, cp_no3, st_ymd, to_ymd, dept_nm, duty_nm,
     emp_type, au_grade, eia_grd, eia_amt, emp_payamt, id, pwd, use_yn, send_yn, upd_dt)
select store_idx, emp_no, shop.no * 10 + duty.no, pg_temp.person(shop.no * 10 + duty.no + 10000),
       'E' || shop.no * 10 + duty.no, '010', '0' || lpad((shop.no % 1000)::text, 3, '0'),
       lpad((duty.no * 1111)::text, 4, '0'), today - 300 + duty.no * 20, null,
       case duty when '주방' then '주방' else '홀' end, duty, case when wage = 0 then '01' else '04' end, grade,
       '0' || 1 + duty.no % 6, wage, case when wage = 0 then 3000000 else 0 end, 'pos' || duty.no, '0000',
       case when duty.no = 4 and shop.no % 5 = 0 then 'N' else 'Y' end, 'Y', today - 100
from shop, duty, chain;
insert into ei_hour (store_idx, grd_cd, grd_nm, grd_amt, use_yn, send_yn)
select store_idx, '0' || grade, grade || '등급', 10500 + grade * 500, 'Y', 'Y' from shop, generate_series(1, 6) grade;

insert into cm_cancel (store_idx, clr_gb, clr_cd, clr_nm, use_yn, send_yn)
select owner, kind, code, name, 'Y', 'Y'
from assortment,
     (values ('01', 10, '고객 변심'), ('01', 11, '주문 실수'), ('01', 12, '재료 소진'), ('03', 10, '결제수단 변경'),
             ('03', 11, '금액 오류'), ('03', 12, '고객 불만')) c (kind, code, name);

-- Discounts: partners, coupons and member grades. A partner's place is its type in the sales.
insert into dc_groupcode (store_idx, dcgrp_cd, dcgrp_nm, sep_cd, user_sw, use_yn, send_yn)
select owner, code, name, kind, (kind = 'USER')::integer, 'Y', 'Y'
from assortment,
     (values ('0001', '제휴', 'ASSO'), ('0002', '쿠폰', 'COUP'), ('0003', '회원등급', 'USER')) g (code, name, kind);
insert into dc_code
    (store_idx, dcgrp_cd, dc_cd, dc_nm, dc_seq, bigo, use_sw, use_p1, use_p2, use_p3, add_p1, add_p2, add_p3,
     add_p4, add_p5, add_p6, use_yn, send_yn, upd_dt)
select owner, grp, code, name, seq, case code when '900070' then 'BRAND' end, kind, 0,
       case kind when 2 then 5 else 0 end, case kind when 3 then 3000 else 0 end, rate, rate, 0, rate, 0, 0, 'Y',
       'Y', today - 200
from assortment, chain,
     (values ('0001', '900013', '모바일상품권', 14, 0, 0), ('0001', '900014', '선물톡', 15, 0, 0),
             ('0001', '900033', '온들포인트', 34, 0, 0), ('0001', '900061', '간편누리페이', 62, 0, 0),
             ('0001', '900070', '스탬프', 71, 0, 0), ('0002', '700001', '2천원 할인쿠폰', 1, 0, 0),
             ('0002', '700002', '개점기념 쿠폰', 2, 0, 0), ('0003', '700011', '일반', 1, 3, 1.0),
             ('0003', '700012', '단골', 2, 3, 2.0), ('0003', '700013', 'VIP', 3, 2, 3.0)) d (grp, code, name, seq, kind, rate);
insert into dc_master
    (store_idx, dcmst_cd, dcgrp_cd, dc_cd, st_ymd, end_ymd, st_time, end_time, dc_gb, dc_amt, num_chk, tot_use_num,
     rep_gb, rep_rate, day_num, notetext, onetime_yn, inverse_yn, prodl1cd, use_yn, send_yn, upd_dt)
select owner, code, '0002', code, today - 60, today + 60, today - 60 + time '00:00', today + 60 + time '23:59', '1',
       2000, 'N', 1, '1', 0, 1, '한 장에 한 번', 'Y', 'N', '0001', 'Y', 'Y', (today - 60)::text
from assortment, chain, unnest(array['700001', '700002']) code;
insert into gi_master (store_idx, gift_cd, gift_nm)
select store_idx, code, name from shop, (values ('01', '누리봄 상품권'), ('02', '온들 상품권')) g (code, name);
insert into dc_ticket (store_idx, dc_ticket_cd, dc_ticket_nm)
select store_idx, code, name from shop, (values ('0001', '점심식권'), ('0002', '저녁식권')) t (code, name);

-- Cash in and out of the drawer. Item 001 of the first category is the float.
insert into ac_master (store_idx, acct_gb, acct_cd, acct_nm, use_yn, send_yn)
select owner, gb, cd, name, 'Y', 'Y'
from assortment,
     (values ('1', '001', '시재'), ('1', '002', '기타입금'), ('2', '001', '본사공급'), ('2', '002', '점포자재구입'),
             ('2', '003', '운영비')) a (gb, cd, name);
create temp table account (gb text, cd text, det text, name text, typical integer);
insert into account values
    ('1', '001', '001', '준비금', 200000), ('1', '002', '002', '잡수입', 15000), ('2', '001', '002', '소스류', 40000),
    ('2', '001', '003', '육류', 90000), ('2', '002', '004', '채소', 35000), ('2', '002', '005', '소모품', 12000),
    ('2', '003', '006', '교통비', 9000);
insert into ac_detail (store_idx, acct_gb, acct_cd, det_cd, det_nm, use_yn, send_yn)
select owner, gb, cd, det, name, 'Y', 'Y' from assortment, account;

insert into erp_maintenance_fee_info (store_idx, maintenance_idx, maintenance_nm, maintenance_type)
select store_idx, idx, name, kind
from shop,
     (values ('000', '카드수수료', '1'), ('001', '전기요금', '2'), ('002', '가스요금', '2'), ('003', '수도요금', '2'),
             ('004', '청소용역', '2')) m (idx, name, kind);

-- Members of a store begin with 1, those of the brand with 2.
insert into ms_master
    (store_idx, cust_cd, cust_nm, cp_no, cust_id, sms_yn, able_point, pur_amt, tot_vis_cnt, cust_grade)
select store_idx, '1' || lpad(m::text, 5, '0'), pg_temp.person(no * 100 + m + 50000),
       pg_temp.phone('010', no * 100 + m + 50000), 'm' || no || 'u' || m, case when m % 4 = 0 then '1' else '2' end,
       m * 700, m * 83000, m * 5, '70001' || 1 + m % 3
from shop, generate_series(1, 10) m;
insert into ms_master
    (store_idx, cust_cd, cust_nm, cp_no, cust_id, sms_yn, able_point, pur_amt, tot_vis_cnt, cust_grade)
select brand_idx, '2' || lpad(m::text, 5, '0'), pg_temp.person(no * 100 + m + 40000),
       pg_temp.phone('010', no * 100 + m + 40000), 'b' || no || 'u' || m, '2', m * 1500, m * 120000, m * 8,
       '70001' || 1 + m % 3
from brand, generate_series(1, 20) m;
insert into ms_card (store_idx, card_no, cust_cd)
select store_idx, '9' || right(store_idx, 5) || cust_cd, cust_cd from ms_master;
