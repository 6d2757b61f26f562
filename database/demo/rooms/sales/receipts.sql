-- 강남점 has something for every list of what happens at the till besides selling.

create temp table till_story as
select store_idx, seq, story, today - ago as day, to_char(today - ago, 'YYYYMMDD') as ymd,
       concat(to_char(today - ago, 'YYYYMMDD'), '001', lpad(seq::text, 5, '0'), '-01') as bill_no,
       (today - ago + ordered)::text as ordered, (today - ago + ordered + interval '12 minutes 30 seconds')::text as settled,
       to_char(today - refund_ago, 'YYYYMMDD') as refund_ymd, prod_cd, l1, l2, l3, name, price, round(price / 11.0) as vat
from chain, shop
join lateral (select * from menu where menu.brand = shop.brand and kind <> '01' and tax = '2' order by rank limit 1) dish on true,
     (values (7151, 'cash receipt', 0, time '12:10', null::integer), (7152, 'midnight', 3, '23:55', null),
             (7153, 'certificate', 6, '13:20', 3)) s (seq, story, ago, ordered, refund_ago)
where shop.no = 1;

-- One dish each; at two of the tables a second one was ordered and taken back.
insert into os_order
    (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, prod_l2_cd, prod_l3_cd, kic_send_nm, qty, unit_price, amt,
     vat, menu_dc, code_dc, pos_no, pay_sw, ord_time, join_pre_tbl_no, upd_dt, upd_empno)
select store_idx, ymd, seq, line, prod_cd, l1, l2, l3, name, qty, price, qty * price, qty * vat, 0, 0, '001', '1',
       substr(ordered, 12, 8), '007', case when qty < 0 then settled else ordered end, '0002'
from till_story, (values (1, 1), (2, 1), (3, -1)) l (line, qty)
where line = 1 or story <> 'certificate';
insert into os_order_cancel_msg (store_idx, sal_ymd, sal_seq, tbl_sal_seq, clr_nm)
select store_idx, ymd, seq, case story when 'certificate' then 0 else 3 end, '고객 변심' from till_story;
insert into os_master
    (store_idx, sal_ymd, sal_seq, sal_dt, tbl_no, tot_inwon, sal_amt, svc, svc_charge, menu_dc, code_dc, point_dc, vat, cash,
     card, gcard, sikgwon, cre_amt, gc_rep, ord_empno, cal_empno, pos_no, cal_time, upd_dt)
select store_idx, ymd, seq, ordered, '007', 1, price, 0, 0, 0, 0, 0, vat, (story <> 'certificate')::integer * price, 0,
       (story = 'certificate')::integer * price, 0, 0, 0, '0002', '0001', '001', substr(settled, 12, 8), settled
from till_story;
insert into os_pay
    (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, pay_amt, vat, card_no, card_month, card_apv_no, card_apv_date, cancel_yn,
     allpay_yn, bigo, tbl_no, pos_no, upd_dt, upd_empno)
select store_idx, ymd, seq, bill_no, case story when 'certificate' then '04' else '01' end, price, vat, r.*, 'N',
       case when refund_ymd is not null then 'B' end, refund_ymd, '007', '001', settled, '0001'
from till_story left join lateral (select '01000007151', '0', '71510001', ymd) r (card_no, months, approval, approved) on story = 'cash receipt';
insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, pay_amt, vat, cancel_yn, allpay_yn, tbl_no, pos_no, upd_dt, upd_empno)
select store_idx, refund_ymd, 7154, bill_no, '04', price, vat, 'Z', 'Z', '007', '001', refund_ymd::date || ' 15:05:00', '0001'
from till_story where refund_ymd is not null;
insert into os_giftpay (store_idx, sal_ymd, sal_seq, gift_cd, gift_nm, gift_num, qty, gift_amt, totamt, etcnum, cancel_yn)
select store_idx, ymd, seq, '01', '누리봄 상품권', 1, 1, price, price, '01', 'Y' from till_story where story = 'certificate';

-- Partners.
insert into dc_code
    (store_idx, dcgrp_cd, dc_cd, dc_nm, dc_seq, use_sw, use_p1, use_p2, use_p3, add_p1, add_p2, add_p3, add_p4, add_p5, add_p6,
     use_yn, send_yn, upd_dt)
select store_idx, '0001', code, name, seq, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 'Y', 'Y', today - 200
from chain, shop, (values ('900016', '페이코', 17), ('900026', '모바일결제', 27)) d (code, name, seq)
where shop.no = 1
on conflict do nothing;
insert into os_associates
    (store_idx, sal_ymd, sal_seq, type, type_seqno, cancel_yn, dc_type, dc_amt, dc_amt_etc1, use_point, apv_type, prod_nm, code_no,
     tel_no, user_name, upd_dt)
select store_idx, ymd, seq, type, 10 + line, cancel_yn, dc_type, amount, earned, used, '01', product, '77715100000' || line,
       pg_temp.phone('010', key), pg_temp.person(key), upd_dt
from bill
join (values (1, 'coupon', '14', 'N', '0', 2000, null, null, '모바일 금액권'), (2, 'points', '17', 'N', '1', null, null, 1000, null),
             (3, 'cash', '1', 'N', '0', null, 450, null, null), (4, 'coupon', '2', 'N', '0', 2000, null, null, '음료 교환권'),
             (5, 'take-out', '3', 'N', '0', null, 300, null, null), (6, 'take-out', '3', 'Y', '0', null, 120, null, null),
             (7, 'points', '5', 'N', '0', null, null, 500, null), (8, 'points', '61', 'N', '0', null, null, 1000, null))
     l (line, story, type, cancel_yn, dc_type, amount, earned, used, product) using (story)
where shop = 1 and ago = 0;
insert into os_mobile_pay (store_idx, sal_ymd, sal_seq, type_seqno, pay_type, service_type, approval_amt, cancel_yn)
select store_idx, ymd, seq, 1, '27', '간편누리페이', amount, 'N' from paid where shop = 1 and ago = 0 and story = 'take-out';

-- Two members of the brand owe something; one of them paid a part by card today.
insert into cs_master (store_idx, cust_cd, sal_ymd, bill_no, cre_amt, use_yn, upd_dt)
select store_idx, cust_cd, to_char(today - ago, 'YYYYMMDD'), to_char(today - ago, 'YYYYMMDD') || '0010' || seq || '-01', amount, 'Y',
       today - ago || ' 13:05:00'
from chain, shop, (values ('200001', 9, 7155, 48000), ('200001', 0, 7156, 27000), ('200002', 4, 7157, 36000)) d (cust_cd, ago, seq, amount)
where shop.no = 1;
insert into cs_received
    (store_idx, sal_ymd, rcv_amt, cancel_yn, cust_cd, bill_no, pay_kind, cut_amt, card_type, card_month, card_no, card_apv_no, pos_no,
     upd_dt, upd_empno)
select store_idx, ymd, 20000, 'N', '200001', ymd || '00107158-01', '02', 0, '국민카드', '0', '94571**********', '71580001', '001',
       day || ' 13:10:00', '0001'
from till_story where story = 'cash receipt';
insert into cs_master_sum (store_idx, cust_cd, mdate, tot_nrcv_amt)
select store_idx, cust_cd, ymd, owed
from till_story, (values ('200001', 55000), ('200002', 36000)) d (cust_cd, owed) where story = 'cash receipt';

insert into os_ticket_sale_mst
    (store_idx, sal_ymd, ticket_sale_idx, posno, pay_kind, card_type, sale_type, cancel_yn, total_sum, vat, upd_dt)
select store_idx, ymd, substr(ymd, 3) || '715901', '001', '02', '신한카드', 1, 'N', 45000, 4091, day || ' 11:45:00'
from till_story where story = 'cash receipt';
insert into os_ticket_sale_sub (store_idx, sal_ymd, ticket_sale_idx, dc_ticket_cd, dc_ticket_nm, dc_money, qty, money_sum, sale_type)
select store_idx, ymd, substr(ymd, 3) || '715901', '0002', '저녁식권', 9000, 5, 45000, 1 from till_story where story = 'cash receipt';

drop table till_story;
