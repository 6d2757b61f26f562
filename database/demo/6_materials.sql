-- What head office supplies: materials in three levels of classes, where they may go, and what a dish takes of them.

create temp table material (
    no integer generated always as identity, large text, middle text, small text, name text, standard text, unit text, weight numeric,
    weight_unit text, buy integer, price integer, tax text, supplier text, centre text, sub text, brands integer[] default '{1,2}');
insert into material
    (large, middle, small, name, standard, unit, weight, weight_unit, buy, price, tax, supplier, centre, sub)
values
    ('육류', '돈육', '냉장육', '돼지 앞다리살', '1kg*10', '박스', 10, 'kg', 62000, 74000, '1', '002', '001', '002'),
    ('육류', '돈육', '냉장육', '돼지 목살', '1kg*10', '박스', 10, 'kg', 98000, 115000, '1', '002', '001', '002'),
    ('육류', '우육', '냉동육', '차돌박이', '2kg*5', '박스', 10, 'kg', 145000, 169000, '1', '002', '001', '003'),
    ('육류', '우육', '냉장육우', '육회용 홍두깨', '1kg', '팩', 1, 'kg', 31000, 36000, '1', '002', '001', '002'),
    ('육류', '가공육', '양념육', '떡갈비 패티', '150g*40', '박스', 40, '개', 52000, 63000, '0', '002', '001', '003'),
    ('수산물', '생선', '반건조', '보리굴비', '10미', '박스', 10, '마리', 88000, 105000, '1', '003', '001', '003'),
    ('수산물', '생선', '선어', '손질 고등어', '20미', '박스', 20, '마리', 34000, 41000, '1', '003', '001', '003'),
    ('수산물', '연체류', '냉동', '손질 낙지', '1kg*8', '박스', 8, 'kg', 96000, 112000, '1', '003', '001', '003'),
    ('채소', '엽채', '엽채', '쌈채소 모둠', '2kg', '박스', 2, 'kg', 13000, 16500, '1', '001', '001', '002'),
    ('채소', '근채', '근채', '무', '18kg', '박스', 18, 'kg', 12500, 15500, '1', '001', '001', '002'),
    ('채소', '양념채소', '마늘류', '깐마늘', '1kg*5', '박스', 5, 'kg', 32000, 38500, '1', '001', '001', '002'),
    ('채소', '버섯', '버섯', '새송이버섯', '2kg', '박스', 2, 'kg', 9000, 11500, '1', '001', '001', '002'),
    ('김치·장류', '김치', '묵은지', '묵은지', '10kg', '박스', 10, 'kg', 27000, 34000, '1', '004', '001', '002'),
    ('김치·장류', '장류', '된장', '누리된장', '14kg', '통', 14, 'kg', 38000, 46000, '0', '004', '001', '001'),
    ('김치·장류', '장류', '고추장', '비빔고추장', '14kg', '통', 14, 'kg', 41000, 49500, '0', '004', '001', '001'),
    ('김치·장류', '소스', '소스', '냉면육수', '400g*30', '박스', 30, '봉', 21000, 26400, '2', '004', '001', '003'),
    ('김치·장류', '소스', '소스', '떡볶이소스', '2kg*6', '박스', 12, 'kg', 39000, 48000, '0', '004', '002', '001'),
    ('면·떡·쌀', '쌀', '쌀', '신동진쌀', '20kg', '포', 20, 'kg', 52000, 58000, '1', '001', '001', '001'),
    ('면·떡·쌀', '면', '냉면사리', '함흥냉면사리', '2kg*6', '박스', 12, 'kg', 26000, 32000, '0', '004', '001', '003'),
    ('면·떡·쌀', '면', '라면사리', '라면사리', '40개', '박스', 40, '개', 14000, 17600, '2', '004', '002', '001'),
    ('면·떡·쌀', '떡', '떡', '쌀떡볶이떡', '1kg*10', '박스', 10, 'kg', 23000, 28000, '0', '004', '002', '002'),
    ('면·떡·쌀', '떡', '순대', '찰순대', '1kg*10', '박스', 10, 'kg', 31000, 38000, '0', '004', '002', '003'),
    ('음료', '탄산', '캔', '사이다 캔', '355ml*24', '박스', 24, '캔', 13200, 16500, '2', '005', '002', '001'),
    ('음료', '탄산', '캔', '콜라 캔', '355ml*24', '박스', 24, '캔', 13500, 16800, '2', '005', '002', '001'),
    ('음료', '전통', '원액', '매실원액', '1.8L*6', '박스', 6, '병', 42000, 51000, '0', '005', '002', '001'),
    ('소모품', '포장재', '용기', '찌개 포장용기', '200개', '박스', 200, '개', 36000, 44000, '0', '006', '002', '001'),
    ('소모품', '포장재', '봉투', '손잡이 봉투', '500매', '박스', 500, '매', 28000, 34000, '0', '006', '002', '001'),
    ('소모품', '위생용품', '냅킨', '로고 냅킨', '10000매', '박스', 10000, '매', 33000, 40000, '0', '006', '002', '001'),
    ('소모품', '위생용품', '장갑', '위생장갑', '100매*20', '박스', 20, '통', 16000, 20000, '0', '006', '002', '001'),
    ('로열티', '로열티', '로열티', '월 로열티', '1개월', '식', 1, '식', 0, 300000, '0', null, '001', '001');
update material set brands = '{1}' where large in ('육류', '수산물', '채소') or name in ('냉면육수', '함흥냉면사리');
update material set brands = '{2}' where name in ('떡볶이소스', '라면사리', '쌀떡볶이떡', '찰순대');

-- A franchise has codes from 10001; what a group's master lists from 20001 is the same material for its members.
create temp table article as
select franchise.no as franchise, franchise_idx, material.*,
       (base + row_number() over (partition by franchise.no, base order by material.no))::text as jaje_code,
       (base + dense_rank() over (partition by franchise.no, base order by large collate "C"))::text as l1,
       (base + dense_rank() over (partition by franchise.no, base order by large collate "C", middle collate "C"))::text as l2,
       (base
        + dense_rank() over (partition by franchise.no, base order by large collate "C", middle collate "C", small collate "C"))::text as l3
from franchise
cross join lateral (select case when role is null then 10000 else 20000 end as base) b
join material on role is null or material.no in (1, 9, 10, 11, 13, 14, 18, 26);
update article
set centre = '101', supplier = case when supplier = '001' then '102' else '101' end, brands = null
where franchise > 1;
alter table article add seq integer;
update article
set seq = rank
from (select franchise as f, no as n, row_number() over (partition by franchise order by no) as rank from article) r
where f = franchise and n = no;

insert into ecm_jaje_pi_1 (franchise_idx, jaje_l1_cd, brand_idx, jaje_l1_nm, seq, use_yn, reg_dt, upd_dt)
select distinct franchise_idx, l1, brand_idx, large, l1::integer % 10000, 'Y', (today - 700) || ' 09:00:00',
       (today - 700) || ' 09:00:00'
from article
join brand on brand.franchise = article.franchise or (article.franchise = 2 and brand.franchise > 2), chain
where brands is null or brand.no = any (brands);
insert into ecm_jaje_pi_2 (franchise_idx, jaje_l2_cd, jaje_l1_cd, jaje_l2_nm, reg_dt, upd_dt)
select distinct franchise_idx, l2, l1, middle, (today - 700) || ' 09:00:00', (today - 700) || ' 09:00:00'
from article, chain;
insert into ecm_jaje_pi_3 (franchise_idx, jaje_l3_cd, jaje_l2_cd, jaje_l3_nm, reg_dt, upd_dt)
select distinct franchise_idx, l3, l2, small, (today - 700) || ' 09:00:00', (today - 700) || ' 09:00:00'
from article, chain;

insert into ecm_jaje_master
    (franchise_idx, jaje_code, jaje_l1_cd, jaje_l2_cd, jaje_l3_cd, jaje_name, center_code, standard_type, tax_sw,
     purchase_unit, box_qty, release_unit, release_weight, weight_unit, buy_price1, buy_price2, store_price,
     branch_price, release_price1, release_price2, release_price3, release_price4, release_price5, release_price6,
     release_price7, release_price8, jaje_acronym, jaje_origin, jaje_area, jaje_expiryday1, jaje_expiryday2,
     base_price, base_stock, proper_stock, direct_delivery_yn, profit_type, profit_price, barcode_no, store_move_yn,
     sample_type, new_code, store_account_yn, distribute_account_yn, unit_gubun, jaje_use_yn, reg_dt, upd_dt)
select franchise_idx, jaje_code, l1, l2, l3, name, centre, standard, tax, unit, 1, unit, weight, weight_unit, buy,
       buy, price, price, price, round(price * 1.03, -2), price, price, price, price, price, price,
       case franchise when 1 then to_char(sub::integer + 3 * (centre::integer - 1), 'FM000') end, -- three to a centre
       case when no % 3 = 0 then '수입산' else '국내산' end, '경기',
       case when weight_unit = 'kg' then '71' else '122' end, '01', price, 0, 20 + no, '1', '0', 0,
       pg_temp.barcode(88880000 + franchise * 100 + no), '0', 'N', 'M' || jaje_code,
       case large when '로열티' then '0' else '1' end, '0',
       case when name = '육회용 홍두깨' then 'W' else 'R' end, case when name = '위생장갑' then '1' else '0' end,
       (today - 600 + no) || ' 09:00:00', (today - 60) || ' 09:00:00'
from article, chain;
update ecm_jaje_master set image = decode('
    /9j/4AAQSkZJRgABAQAAAQABAAD/2wBDABALDA4MChAODQ4SERATGCgaGBYWGDEjJR0oOjM9PDkzODdASFxOQERXRTc4UG1RV19iZ2hnPk1xeXBk
    eFxlZ2P/2wBDARESEhgVGC8aGi9jQjhCY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2P/wAARCABIAGAD
    ASIAAhEBAxEB/8QAGwABAAICAwAAAAAAAAAAAAAAAAUGAgQBAwf/xAAvEAACAgECAwYFBAMAAAAAAAAAAQIDBAURBkFREiEiMWFxMnKBsdETFELB
    kaHh/8QAFwEBAQEBAAAAAAAAAAAAAAAAAAMCAf/EABsRAQEBAQEBAQEAAAAAAAAAAAABEQIxAxIh/9oADAMBAAIRAxEAPwC7AAk2AAADQy9Z07Dk
    435dakns4x8TX0RoWcXaZB+H9az5Yfloa7lTwICvi/TJvxRvh6ygv6bN3G17TMqXZry4KXSe8PuNMqSBwchwAAAAACM4gqzLtKshgyas3XaSezlH
    mkyTKrxJrEp2TwseW0I91kk/ifT2OW5GuZtU9pp7NbMG60n5pP3MXVB/xRP9LY1Abaqgv4mSio+SSH6MW/hGnNq02Tym/wBKTTpjJ7tLb/S9CeKX
    oGrywro0XS3xpvbvfwPr7dS5lObsR6mVyADrIAANfPv/AGuDfett4QbW/XkeeNuTbbbb722XrX4SnouSo+ain9E039iiE+/Vvn4AAwoAAAXvQcl5
    Ok0yk95RXYf07vtsUQuXCkJR0lt+U7W17bJf0a49T+niaABVEAAGFtcbqp1TW8ZxcWvRnnmZjTw8qyixeKD236rkz0Yi9a0iGpVKUWoZEF4ZPn6M
    z1Nb46xRwd2Vi34lrryK5Ql68/bqdJJcAM6abL7FXTCU5vyUVuBxXXO2yNdcXKcnskubPQsDFWHhVY67+xHZvq+b/wAkZoWiLB2yMjaWQ13LzUP+
    k2V5mId9b/IAA0wAAAAAOu6iq+HYurjZHpJbkZdw3p1nwwnX8k/zuAMldls8Y1cM6dB+JW2fNP8AGxJ4+LRiw7OPVCtc+yvP3AEkhba7gAHAAAf/
    2Q==', 'base64')
where jaje_name = '누리된장';
insert into ecm_jaje_purchase (franchise_idx, jaje_code, purchase_code, reg_dt, upd_dt, purchase_use_yn)
select franchise_idx, jaje_code, supplier, (today - 600) || ' 09:00:00', (today - 600) || ' 09:00:00', 'Y'
from article, chain where supplier is not null;

-- Where a material does not go: a centre, a store, a course. Trace numbers, calendars and texts of their own.
insert into ecm_jaje_center (franchise_idx, center_code, jaje_code, reg_dt, upd_dt, center_use_yn)
select franchise_idx, '002', jaje_code, (today - 300) || ' 09:00:00', (today - 300) || ' 09:00:00', 'N'
from article, chain where franchise = 1 and name in ('보리굴비', '손질 낙지');
insert into ecm_jaje_store (franchise_idx, store_idx, jaje_code, chulgo_type, reg_dt, upd_dt)
select franchise_idx, store_idx, jaje_code, 'Y', (today - 200) || ' 09:00:00', (today - 200) || ' 09:00:00'
from article, shop, chain where franchise = 1 and name = '차돌박이' and shop.no in (3, 4);
insert into ecm_jaje_baesongcourse (franchise_idx, baesongcourse_code, jaje_code, baesongcourse_type, reg_date)
select franchise_idx, '002', jaje_code, 'Y', today - 100
from article, chain where franchise = 1 and name = '쌈채소 모둠';
insert into ecm_jaje_master_ext (franchise_idx, jaje_code, mng_code_use)
select franchise_idx, jaje_code, 'Y' from article where large = '육류' and franchise = 1;
insert into ecm_jaje_master_sub
    (ejms_idx, franchise_idx, jaje_code, sub_jaje_code, bigo, use_yn, reg_user, upd_user, reg_date, upd_date)
select pg_temp.idx('I', date '2024-01-02', 43001), a.franchise_idx, a.jaje_code, b.jaje_code, '대체 가능', 'Y', us_idx,
       us_idx, today - 90, today - 90
from article a, article b, login, chain
where a.franchise = 1 and b.franchise = 1 and a.name = '사이다 캔' and b.name = '콜라 캔' and login.code = 'HEAD';
insert into edm_balju_jaje
    (franchise_idx, jaje_code, store_delivery_week_day, store_po_week_day, from_time_start, from_time_end,
     store_po_week_day2, to_time_start, to_time_end, iud_type, reg_date, reg_user)
select franchise_idx, jaje_code, delivery, first, '09:00:00', '23:59:59', second, '00:00:00', '12:00:00', 'INSERT',
       today - 90, us_idx
from article, login, chain, (values ('화', '일', '월'), ('금', '수', '목')) w (delivery, first, second)
where article.franchise = 1 and article.name = '보리굴비' and login.code = 'HEAD';
insert into edm_jaje_label
    (franchise_idx, jaje_code, expiration_date, materials, sales_type, sales_text, banpum, keep_condition,
     pack_type, fail_tel, counseling_tel, jaje_note)
select franchise_idx, code, 7, '원재료는 포장지에 표시', '1', franchise_nm || ', 경기도 용인시 처인구 나래로 1', '구입한 매장에서 교환합니다.',
       '냉장 0~10℃', '폴리에틸렌', '1399', '02-000-0000', '개봉한 뒤에는 바로 드십시오.'
from franchise, unnest(array['SAMPLE', '10005']) code where no = 1;
insert into erp_jaje_master_bill_info (franchise_idx, option_type, print_bill_code, print_bill_text)
select franchise_idx, 1, code, text
from franchise, (values ('001', '냉장 식품은 받는 즉시 냉장 보관하십시오.'), ('002', '원산지는 포장지를 확인하십시오.')) t (code, text)
where no = 1;
insert into edm_jaje_master_etc (franchise_idx, jaje_code, print_bill_use, print_bill_code)
select franchise_idx, jaje_code, 1, '001' from article where franchise = 1 and sub = '002';
insert into ecm_jaje_master_group
    (master_franchise_idx, franchise_idx, jaje_code, s_release_price1, s_release_price2, user_idx, use_yn, reg_date,
     upd_date)
select master.franchise_idx, member.franchise_idx, jaje_code, price * 1.02, price * 1.05, us_idx, 'Y', today - 30,
       today - 30
from article join franchise member on member.no = article.franchise, franchise master, login, chain
where member.role = 'S' and master.role = 'M' and login.code = 'GROUP' and article.no < 12;

-- Groups of materials for some stores.
insert into erp_storejaje_group (franchise_idx, sj_group_code, sj_group_name, sj_group_note, sj_group_use_yn)
select franchise_idx, code, name, note, 'Y'
from franchise, (values ('001', '대형 매장', '전 품목'), ('002', '소형 매장', null)) g (code, name, note) where no = 1;
insert into erp_storejaje_store (store_idx, sj_group_code)
select store_idx, case when size > 100 then '001' else '002' end from shop where no <= 8;
insert into erp_storejaje_jaje (franchise_idx, jaje_code, sj_group_code)
select franchise_idx, jaje_code, code
from article, unnest(array['001', '002']) code where franchise = 1 and (code = '001' or no % 4 > 0);

-- Recipes: quantities in the weight unit of the material.
create temp table recipe as
select brand, prod_cd, jaje_code, qty, buy / weight as cost
from (values (1, '우렁된장찌개', '누리된장', 0.08), (1, '우렁된장찌개', '무', 0.1), (1, '묵은지김치찌개', '묵은지', 0.25),
             (1, '묵은지김치찌개', '돼지 앞다리살', 0.12), (1, '차돌김치찌개', '묵은지', 0.2), (1, '차돌김치찌개', '차돌박이', 0.1),
             (1, '보리굴비정식', '보리굴비', 1), (1, '제육쌈밥정식', '돼지 앞다리살', 0.2), (1, '제육쌈밥정식', '쌈채소 모둠', 0.12),
             (1, '고등어구이', '손질 고등어', 1), (1, '떡갈비', '떡갈비 패티', 2), (1, '물냉면', '함흥냉면사리', 0.2), (1, '물냉면', '냉면육수', 1),
             (1, '낙지볶음', '손질 낙지', 0.35), (1, '공기밥', '신동진쌀', 0.1), (1, '사이다', '사이다 캔', 1),
             (2, '국물떡볶이', '쌀떡볶이떡', 0.25), (2, '국물떡볶이', '떡볶이소스', 0.08), (2, '치즈떡볶이', '쌀떡볶이떡', 0.25),
             (2, '찰순대', '찰순대', 0.3), (2, '라면', '라면사리', 1), (2, '달보드레김밥', '신동진쌀', 0.12), (2, '콜라', '콜라 캔', 1),
             (2, '사이다', '사이다 캔', 1)) r (brand, dish, part, qty) join goods_code using (brand)
join article on article.franchise = 1 and article.name = part
where goods_code.name = dish;
insert into erp_jaje_recipe (recipe_idx, store_idx, prod_cd, jaje_code, yield_rate, used_qty, use_yn)
select pg_temp.idx('I', date '2024-01-02', 50000 + row_number() over (order by brand, prod_cd, jaje_code)),
       brand_idx, prod_cd, jaje_code, 100, qty, 'Y'
from recipe join brand on brand.no = brand;
insert into erp_store_pi_recipe_mng (store_idx, prod_cd, use_yn, reg_user, upd_user, upd_date)
select distinct store_idx, prod_cd, 1, us_idx, us_idx, today - 50
from recipe join shop using (brand), login, chain where login.code = 'HEAD';

-- What lay in the centres and stores when the chain was counted, a day before the first delivery. Later vouchers move it.
insert into erp_center_mat_day_sum (franchise_idx, center_code, mat_in_cd, base_day, recalc_qty, recalc_sum)
select franchise_idx, centre, jaje_code, today - 33, weight * 80, buy * 80
from article, chain where large <> '로열티';
insert into erp_store_goods_day_sum (store_idx, jaje_code, base_day, recalc_qty, recalc_sum)
select store_idx, jaje_code, today - 33, weight * 8, buy * 8
from shop join brand on brand.no = shop.brand join article using (franchise), chain
where large <> '로열티' and (brands is null or brand.no = any (brands));
insert into erp_stock_count
select place, owner, jaje_code, day from stock_day where recalc_qty <> 0;
