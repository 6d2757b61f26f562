-- What the tills sell: goods with three levels of classes, first as the set of a brand, then as the sets of its stores.

create temp table goods (
    no integer generated always as identity, brand integer, large text, middle text, small text, name text, price integer,
    tax text default '2', kind text default '00', english text);
insert into goods (brand, large, middle, small, name, price, english) values
    (1, '식사', '찌개', '장찌개', '우렁된장찌개', 9000, 'Soybean Paste Stew'), (1, '식사', '찌개', '장찌개', '청국장', 9500, null),
    (1, '식사', '찌개', '김치찌개', '묵은지김치찌개', 9500, 'Kimchi Stew'), (1, '식사', '찌개', '김치찌개', '차돌김치찌개', 11000, null),
    (1, '식사', '정식', '한상', '보리굴비정식', 23000, 'Dried Yellow Croaker Set'),
    (1, '식사', '정식', '한상', '제육쌈밥정식', 13000, 'Spicy Pork Ssambap'),
    (1, '식사', '정식', '비빔밥', '돌솥비빔밥', 10000, 'Stone Pot Bibimbap'), (1, '식사', '정식', '비빔밥', '육회비빔밥', 14000, null),
    (1, '식사', '면류', '냉면', '물냉면', 9500, 'Cold Noodles'), (1, '식사', '면류', '냉면', '비빔냉면', 9500, null),
    (1, '일품요리', '구이', '생선구이', '고등어구이', 14000, 'Grilled Mackerel'), (1, '일품요리', '구이', '고기구이', '떡갈비', 17000, null),
    (1, '일품요리', '볶음', '볶음', '낙지볶음', 21000, 'Stir-fried Octopus'),
    (1, '일품요리', '전', '전', '해물파전', 18000, 'Seafood Pancake'), (1, '일품요리', '전', '전', '김치전', 13000, null),
    (1, '주류·음료', '주류', '탁주', '누리막걸리', 5000, null), (1, '주류·음료', '주류', '소주', '소주', 5000, 'Soju'),
    (1, '주류·음료', '주류', '맥주', '병맥주', 5500, 'Beer'), (1, '주류·음료', '음료', '탄산', '사이다', 2500, null),
    (1, '주류·음료', '음료', '전통음료', '매실차', 4000, 'Plum Tea'), (1, '주류·음료', '추가', '공기밥', '공기밥', 1000, 'Steamed Rice'),
    (2, '분식', '떡볶이', '국물떡볶이', '국물떡볶이', 5000, 'Tteokbokki'),
    (2, '분식', '떡볶이', '국물떡볶이', '치즈떡볶이', 6500, 'Cheese Tteokbokki'),
    (2, '분식', '떡볶이', '즉석떡볶이', '즉석떡볶이 2인', 16000, null), (2, '분식', '김밥', '기본김밥', '달보드레김밥', 3800, 'Gimbap'),
    (2, '분식', '김밥', '특선김밥', '참치김밥', 4800, 'Tuna Gimbap'), (2, '분식', '김밥', '특선김밥', '돈까스김밥', 5300, null),
    (2, '분식', '튀김·순대', '튀김', '모둠튀김', 6000, null), (2, '분식', '튀김·순대', '순대', '찰순대', 4500, 'Sundae'),
    (2, '식사', '덮밥', '덮밥', '제육덮밥', 8000, null), (2, '식사', '라면', '라면', '라면', 4500, 'Ramyeon'),
    (2, '식사', '라면', '라면', '떡만두라면', 5500, null), (2, '식사', '돈까스', '돈까스', '수제돈까스', 9000, 'Pork Cutlet'),
    (2, '음료', '음료', '탄산', '콜라', 2000, 'Cola'), (2, '음료', '음료', '탄산', '사이다', 2000, null),
    (2, '음료', '음료', '주스', '쿨피치에이드', 3500, null), (3, '국수', '온면', '온면', '멸치국수', 6500, 'Anchovy Noodles'),
    (3, '국수', '온면', '칼국수', '바지락칼국수', 8500, null), (3, '국수', '냉면', '비빔면', '비빔국수', 7000, null),
    (3, '국수', '냉면', '콩국수', '콩국수', 9000, null), (3, '곁들임', '만두', '만두', '왕만두', 6000, 'Dumplings'),
    (3, '곁들임', '전', '전', '부추전', 8000, null), (3, '음료', '음료', '음료', '식혜', 2500, null),
    (4, '찜닭', '간장찜닭', '순살', '순살찜닭 중', 25000, 'Braised Chicken'), (4, '찜닭', '간장찜닭', '뼈', '안동식찜닭 중', 23000, null),
    (4, '찜닭', '매운찜닭', '순살', '매운찜닭 중', 26000, null), (4, '곁들임', '사리', '사리', '당면사리', 2000, null),
    (4, '곁들임', '밥', '볶음밥', '누룽지볶음밥', 3000, null), (4, '음료', '음료', '탄산', '콜라', 2000, null),
    (4, '음료', '주류', '소주', '소주', 5000, null);
-- Tax-free goods to take home, and goods made of others: '01' a set with choices, '02' a choice.
insert into goods (brand, large, middle, small, name, price, tax, kind, english) values
    (1, '포장상품', '농산물', '농산물', '햅쌀 4kg', 16000, '3', '00', null),
    (1, '포장상품', '농산물', '농산물', '제철나물 한봉', 5000, '3', '00', null),
    (1, '포장상품', '반찬', '반찬', '포기김치 1kg', 12000, '2', '00', 'Kimchi 1kg'),
    (1, '식사', '정식', '한상', '누리봄 점심세트', 15000, '2', '01', 'Lunch Set'),
    (2, '분식', '떡볶이', '세트', '떡튀순세트', 13000, '2', '01', 'Snack Set'),
    (4, '찜닭', '간장찜닭', '세트', '찜닭 한마리세트', 32000, '2', '01', null),
    (1, '식사', '정식', '한상', '오늘의 반찬 선택', 0, '2', '02', null);

-- Codes count from 1 within a brand, in the order of the list above.
create temp table goods_code as
select goods.*, lpad(row_number() over (partition by brand order by no)::text, 6, '0') as prod_cd,
       row_number() over (partition by brand order by no)::integer as place,
       lpad(dense_rank() over (partition by brand order by first_large)::text, 4, '0') as l1,
       lpad(dense_rank() over (partition by brand order by first_middle)::text, 4, '0') as l2,
       lpad(dense_rank() over (partition by brand order by first_small)::text, 4, '0') as l3
from (select *, min(no) over (partition by brand, large) as first_large,
             min(no) over (partition by brand, large, middle) as first_middle,
             min(no) over (partition by brand, large, middle, small) as first_small
      from goods) goods;

-- The sets of goods: one for each brand and one for each store.
create temp table assortment as
select brand_idx as owner, no as brand, 0 as shop from brand union all select store_idx, brand, no from shop;
analyze goods_code;

insert into pi_1 (store_idx, prod_l1_cd, prod_l1_nm, seq, send_yn)
select distinct owner, l1, large, l1::integer, 'Y' from assortment join goods_code using (brand);
insert into pi_2 (store_idx, prod_l1_cd, prod_l2_cd, prod_l2_nm, seq, send_yn)
select distinct owner, l1, l2, middle, l2::integer, 'Y' from assortment join goods_code using (brand);
insert into pi_3 (store_idx, prod_l2_cd, prod_l3_cd, prod_l3_nm, seq, send_yn)
select distinct owner, l2, l3, small, l3::integer, 'Y' from assortment join goods_code using (brand);

-- The last digit of an EAN-13 number.
create function pg_temp.barcode(number bigint) returns text
    language sql immutable parallel safe
    return (select concat(code, (10 - sum(substr(code, i, 1)::integer * case when i % 2 = 0 then 3 else 1 end) % 10) % 10)
            from (select '880' || lpad(number::text, 9, '0') as code) text, generate_series(1, 12) i group by code);

insert into cm_vendor
    (vendor_cd, vendor_nm, io_gb, ceo_nm, tel_no, fax_no, cp_no, biz_div_nm, biz_kind_nm, biz_no, email_addr,
     zip_no, addr, pay_ymd, trs_bank_nm, acct_owner, acct_no, biz_gb, store_idx, reg_dt, upd_dt)
select lpad((brand.no * 10 + v.no)::text, 6, '0'), concat(brand_nm, ' ', v.name), '1',
       pg_temp.person(6000 + brand.no * 10 + v.no), pg_temp.phone('02', 6000 + v.no),
       pg_temp.phone('02', 6100 + v.no), pg_temp.phone('010', 6000 + v.no), '도소매', '식품',
       '999-88-0' || lpad((6000 + brand.no * 10 + v.no)::text, 4, '0'), 'vendor' || v.no || '@example.com', '06100',
       '서울특별시 송파구 새벽로 ' || v.no, 25, '누리은행', pg_temp.person(6000 + v.no), '000-11-00' || v.no, '2', brand_idx,
       today - 500, today - 500
from brand, (values (1, '주류도매'), (2, '음료유통'), (3, '농산')) v (no, name), chain;

insert into pi_master
    (store_idx, prod_cd, prod_nm, mgr_cd, sal_tot_amt, sal_amt, sal_vat, prod_l1_cd, prod_l2_cd, prod_l3_cd,
     prod_gb, bcd_no, spec, seq, prod_en_nm, tax_sw, vat_rate, pur_tot_amt, pur_amt, pur_vat, add_amt, mk_price_sw,
     dep_amt, point_add_sw, svc_gb, svc_amt, pur_cd, unit_spec, unit_wt, unit_sf_inv_qty, unit_in_qty, unit_min_qty,
     inv_yn, org_cd, calory, material_yn, multiprint_use, guestgubun_yn, d_time, base_time, past_time, past_money,
     maxlimit, minlimit, usecircle, bg_color_cd, menu_color_cd, amt_color_cd, aowner, use_yn, upd_dt, reg_dt,
     send_yn)
select owner, prod_cd, name, 'M' || prod_cd, price, price - vat, vat, l1, l2, l3, kind,
       case when large in ('주류·음료', '음료', '포장상품') then pg_temp.barcode(99990000 + no) end,
       case when large = '포장상품' then '봉' end, place, english, tax, 0, cost,
       cost - round(cost / 11, 2), round(cost / 11, 2), 0, 'N', 0, 'Y', '0', 0,
       case when large in ('주류·음료', '음료') then lpad((brand * 10 + 2)::text, 6, '0') end, '01', '01', '01', '01',
       '01', 'N', '국내산', 300 + place * 17 % 500, 'Y', 'N', 'N', '00:00:00', 0, 0, 0, 0, 0, 0,
       lpad((place % 11)::text, 2, '0'), '0', '0', 'Y', case when place = 10 then 'N' else 'Y' end, today - 200,
       today - 400 + place, 'Y'
from assortment join goods_code using (brand)
cross join lateral (select case tax when '2' then round(price / 11.0) else 0 end as vat,
                           round(price * 0.35, -1) as cost) money, chain;

-- A store adds goods of its own; their codes begin with 9.
insert into pi_master
    (store_idx, prod_cd, prod_nm, sal_tot_amt, sal_amt, sal_vat, prod_l1_cd, prod_l2_cd, prod_l3_cd, seq, vat_rate,
     pur_tot_amt, pur_amt, pur_vat, point_add_sw, svc_gb, svc_amt, unit_spec, inv_yn, bg_color_cd, aowner, upd_dt,
     reg_dt, send_yn)
select owner, '900001', '점주특선 ' || (array['갈치조림', '순두부', '잔치국수'])[1 + shop % 3], 11000, 10000, 1000, '0001', '0001',
       '0001', 99, 0, 4400, 4000, 400, 'Y', '0', 0, '01', 'N', '03', 'N', today - 100, today - 100, 'Y'
from assortment, chain where shop > 0;

insert into pi_master_alt_lang (store_idx, prod_cd, alt_lang_type, alt_string, encode, use_yn, send_yn)
select owner, prod_cd, '001', replace(english, ' ', '+'), 'Y', 'Y', 'Y'
from assortment join goods_code using (brand) where english is not null and shop = 0;

-- A set offers a main dish and a drink; both are goods of the same brand.
create temp table choice (brand integer, set_name text, no integer, title text, part text);
insert into choice values
    (1, '누리봄 점심세트', 1, '찌개 선택', '우렁된장찌개'), (1, '누리봄 점심세트', 1, '찌개 선택', '묵은지김치찌개'),
    (1, '누리봄 점심세트', 2, '음료 선택', '사이다'), (1, '누리봄 점심세트', 2, '음료 선택', '매실차'), (2, '떡튀순세트', 1, '떡볶이 선택', '국물떡볶이'),
    (2, '떡튀순세트', 1, '떡볶이 선택', '치즈떡볶이'), (2, '떡튀순세트', 2, '음료 선택', '콜라'), (2, '떡튀순세트', 2, '음료 선택', '사이다'),
    (4, '찜닭 한마리세트', 1, '맛 선택', '안동식찜닭 중'), (4, '찜닭 한마리세트', 1, '맛 선택', '매운찜닭 중'), (4, '찜닭 한마리세트', 2, '음료 선택', '콜라'),
    (4, '찜닭 한마리세트', 2, '음료 선택', '소주');
create temp table component as
select choice.brand, choice.no, title, s.prod_cd as set_cd, p.prod_cd, p.name,
       row_number() over (partition by choice.brand, choice.no order by p.no)::integer as place
from choice join goods_code s on s.brand = choice.brand and s.name = set_name
join goods_code p on p.brand = choice.brand and p.name = part;
insert into pi_setgroup (store_idx, setgrp_prod_no, prod_g_cd, prod_g_nm, qty, seq, use_yn, send_yn)
select distinct owner, no, set_cd, title, 1, no, 'Y', 'Y' from assortment join component using (brand);
insert into pi_setitem (store_idx, setitem_prod_no, prod_i_cd, qty, seq, seq_prt, use_yn, send_yn)
select owner, no, prod_cd, 1, place, place, 'Y', 'Y' from assortment join component using (brand);

-- Head office sums up the goods of its brands in classes of its own.
insert into pi_1_erp_group (store_idx, prod_l1_cd, prod_l1_nm, seq, use_yn, send_yn)
select brand_idx, code, name, code::integer, 'Y', 'Y'
from brand, (values ('0001', '주력'), ('0002', '곁들임')) c (code, name);
insert into pi_2_erp_group (store_idx, prod_l1_cd, prod_l2_cd, prod_l2_nm, seq, use_yn, send_yn)
select brand_idx, l1, l2, name, 1, 'Y', 'Y'
from brand, (values ('0001', '0001', '식사류'), ('0002', '0002', '주류와 음료')) c (l1, l2, name);
insert into pi_3_erp_group (store_idx, prod_l2_cd, prod_l3_cd, prod_l3_nm, seq, use_yn, send_yn)
select brand_idx, code, code, name, 1, 'Y', 'Y'
from brand, (values ('0001', '전체 식사'), ('0002', '전체 음료')) c (code, name);
insert into pi_master_erp_group (store_idx, prod_cd, prod_l1_cd, prod_l2_cd, prod_l3_cd, prod_nm)
select brand_idx, prod_cd, class, class, class, name
from goods_code join brand on brand.no = brand
cross join lateral (select case when large in ('음료', '주류·음료', '곁들임') then '0002' else '0001' end as class) c
where place % 9 > 0;

insert into pi_master_consignor (franchise_idx, brand_idx, prod_cd, cons_code)
select franchise_idx, brand_idx, prod_cd, case when large = '포장상품' then '001' else '002' end
from goods_code join brand on brand.no = brand join franchise on franchise.no = brand.franchise
where franchise.no = 1 and (large = '포장상품' or goods_code.name in ('매실차', '쿨피치에이드'));
