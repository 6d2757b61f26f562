-- What the tills deposited. Every bill has a story; its lines, sums and payments follow from it.

create temp table menu as
select goods_code.*, count(*) over (partition by brand) as choices,
       row_number() over (partition by brand order by place) as rank
from goods_code where kind <> '02';
analyze menu;

-- The days on which a store was open, with the number of its bills and of those that other stores had before it.
create temp table trading as
select *, sum(bills) over (partition by ago order by shop) - bills as before
from (select no as shop, brand, store_idx, ago, today - ago as day, to_char(today - ago, 'YYYYMMDD') as ymd,
             greatest(1, round(bills * size * (array[100, 110, 95, 90, 105, 125, 130])[1 + ago % 7]
                               / 10000.0))::integer as bills
      from chain, shop, generate_series(0, days) ago
      where ago < opened and ago >= coalesce(closed, 0) and not (no = 2 and ago % 7 = 3)) open;

-- Stories go round among the bills of a day, so that no day lacks one. Most bills are simply paid by card.
create function pg_temp.story(turn bigint) returns text
    language sql immutable parallel safe
    return (array['cash', 'cash', 'cancelled', 'refunded at once', 'refunded later', 'credit', 'certificate',
                  'certificate and card', 'meal ticket', 'electronic certificate', 'points', 'deposit', 'promotion',
                  'coupon', 'service', 'app delivery', 'own delivery', 'take-out', 'cash and card', 'cash receipt',
                  'business receipt', 'receipt without number', 'mobile', 'instalments', 'backup terminal',
                  'line taken back', 'menu discount', 'service charge', 'partner', 'line dropped', 'cash', 'card'])
                     [1 + least(turn % 80, 31)];

-- The hours of a day: q is the part of the bills already opened. The last guests stay until after midnight.
create function pg_temp.minute(q numeric) returns numeric
    language sql immutable parallel safe
    return case when q < 0.05 then 600 + q / 0.05 * 90 when q < 0.45 then 690 + (q - 0.05) / 0.4 * 150
                when q < 0.55 then 840 + (q - 0.45) / 0.1 * 210 when q < 0.95 then 1050 + (q - 0.55) / 0.4 * 240
                else 1320 + (q - 0.95) / 0.05 * 300 end;

create temp table bill as
select key, shop, brand, store_idx, ago, day, ymd, seq, story, lines, guests,
       (day + minutes * interval '1 minute')::text as sal_dt,
       (day + (minutes + 15 + guests * 7) * interval '1 minute')::text as upd_dt,
       case when story in ('own delivery', 'app delivery') then (1001 + seq % 5)::text
            when story = 'take-out' then '099' else lpad((1 + pg_temp.pick(key, 14, 20))::text, 3, '0') end as tbl_no,
       case when seq % 4 = 0 then '002' else '001' end as pos_no, '000' || 2 + seq % 3 as ord_empno,
       '000' || 1 + seq % 2 as cal_empno,
       case when story in ('credit', 'points', 'deposit') or seq % 8 = 3
                then '1' || lpad((1 + pg_temp.pick(key, 15, 10))::text, 5, '0') end as cust_cd,
       case story when 'refunded at once' then ago
            when 'refunded later' then case when ago >= 3 then ago - 3 end end as refund_ago
from trading
cross join lateral generate_series(1, bills) seq
cross join lateral (select (shop * 1000 + ago) * 10000::bigint + seq as key,
                           pg_temp.story(before + seq + ago * 13) as story,
                           round(pg_temp.minute((seq - 0.5) / bills)) as minutes) b
cross join lateral (select 1 + pg_temp.pick(key, 12, 4) as guests, 1 + pg_temp.pick(key, 13, 4) as lines) n;

create temp table line as
select key, line, menu.prod_cd, l1, l2, l3, menu.name, menu.kind, qty, price, amt,
       case when line = 1 and story = 'menu discount' then round(amt * 0.1, -1) else 0 end as menu_dc,
       case when line = 1 and story in ('coupon', 'partner') then least(2000, round(amt * 0.5, -1)) else 0 end as code_dc,
       case when line = 1 and story = 'points' then least(1000, round(amt * 0.3, -1)) end as point_dc,
       case when line = 1 and story = 'deposit' then least(5000, round(amt * 0.5, -1)) end as balance_dc,
       case when line = 1 and story = 'promotion' then round(amt * 0.15, -1) end as prom_dc, 0::numeric as vat, tax,
       ord_gb, clr_cd
from bill
cross join lateral (select case story when 'service' then 1 when 'line dropped' then 1 when 'line taken back' then 2
                                      else 0 end as more) m
cross join lateral generate_series(1, lines + more) line
cross join lateral (select key * 16 + least(line, lines + 1) as dish) d
cross join lateral (select pg_temp.pick(dish, 16, 1000) as lot) l
join menu on menu.brand = bill.brand and rank = 1 + lot * lot * choices / 1000000
cross join lateral (select case when line = lines + 2 then -1 when line > lines then 1
                                else 1 + pg_temp.pick(dish, 17, 5) / 4 end::numeric as qty,
                           case when line > lines and story = 'service'
                                    then case when seq % 3 = 0 then 'Z' else 'S' end
                                when story in ('take-out', 'app delivery', 'own delivery') then 'T' end as ord_gb,
                           case when line > lines and story = 'line dropped' then '04' end as clr_cd) q
cross join lateral (select case when ord_gb in ('S', 'Z') then 0 else qty * price end as amt) a;
update line
set vat = round((amt - menu_dc - code_dc - coalesce(point_dc, 0) - coalesce(balance_dc, 0) - coalesce(prom_dc, 0)) / 11)
where tax = '2';
analyze bill;
analyze line;

-- Lines and components. Days are written one after the other, as tills do.
insert into os_order
    (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, prod_l2_cd, prod_l3_cd, kic_send_nm, qty,
     unit_price, amt, vat, menu_dc, code_dc, point_dc, prom_dc, balance_dc, ord_gb, clr_cd, svc_cd, pos_no,
     code_dccd, pay_sw, ord_time, join_pre_tbl_no, cust_cd, upd_dt, upd_empno)
select store_idx, ymd, seq, line, prod_cd, l1, l2, l3, name, qty, price, amt, vat, menu_dc, code_dc, point_dc,
       prom_dc, balance_dc, ord_gb, clr_cd, case when ord_gb in ('S', 'Z') then '0' || 1 + seq % 6 end, pos_no,
       case when code_dc > 0 then case story when 'coupon' then '70000' || 1 + seq % 2 else '900013' end end, '1',
       substr(sal_dt, 12, 8), tbl_no, cust_cd, case when qty < 0 then upd_dt else sal_dt end, ord_empno
from line join bill using (key) order by ymd;
insert into os_order_setitem
    (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_i_cd, prod_nm, kic_send_nm, qty, unit_price, amt, vat,
     pos_no, pay_sw)
select store_idx, ymd, seq, line, line.prod_cd, component.prod_cd, '- ' || component.name, component.name, qty, 0,
       0, 0, pos_no, '1'
from line join bill using (key)
join component on component.brand = bill.brand and set_cd = line.prod_cd and place = 1 + seq % 2
where line.kind = '01';

-- A bill is the sum of its valid lines; what is left after the discounts is paid.
create temp table total as
select *,
       sal_amt - menu_dc - code_dc - point_dc - coalesce(balance_dc, 0) - coalesce(prom_dc, 0) + svc_charge as due
from (select key, sum(amt) as sal_amt, sum(case when ord_gb in ('S', 'Z') then qty * price else 0 end) as svc,
             case when story = 'service charge' then round(sum(amt) * 0.05, -1) else 0 end as svc_charge,
             sum(menu_dc) as menu_dc, sum(code_dc) as code_dc, coalesce(sum(point_dc), 0) as point_dc,
             sum(balance_dc) as balance_dc, sum(prom_dc) as prom_dc, sum(vat) as vat
      from line join bill using (key) where clr_cd is null group by key, story) sums;
create temp table payment as
select key, cash, card, gcard, sikgwon, credit,
       case when story = 'certificate' then ceil(due / 10000) * 10000 - due else 0 end as gc_rep
from total join bill using (key)
cross join lateral (select case when story = 'credit' then due else 0 end as credit,
                           case when story = 'meal ticket' then due else 0 end as sikgwon,
                           case when story in ('certificate', 'electronic certificate') then due
                                when story = 'certificate and card' then least(due, 10000) else 0 end as gcard,
                           case when story in ('cash', 'cash receipt', 'business receipt',
                                                    'receipt without number')
                                    then due when story = 'cash and card' then round(due / 2, -3) else 0 end as cash) p
cross join lateral (select due - credit - sikgwon - gcard - cash as card) rest;
analyze total;
analyze payment;

insert into os_master
    (store_idx, sal_ymd, sal_seq, sal_dt, tbl_no, tot_inwon, sal_amt, svc, svc_charge, menu_dc, code_dc, point_dc,
     balance_dc, prom_dc, vat, cash, card, gcard, sikgwon, cre_amt, gc_rep, clr_cd, ord_empno, cal_empno, pos_no,
     cust_cd, cal_time, upd_dt)
select store_idx, ymd, seq, sal_dt, tbl_no, guests, sal_amt, svc, svc_charge, menu_dc, code_dc, point_dc,
       balance_dc, prom_dc, vat, cash, card, gcard, sikgwon, credit, gc_rep,
       case when story = 'cancelled' then '04' end, ord_empno, cal_empno, pos_no, cust_cd, substr(upd_dt, 12, 8),
       upd_dt
from bill join total using (key) join payment using (key) order by ymd;

-- Payments, at most two for a bill. A refunded bill keeps them with the day of the refund, which adds rows of its own.
create temp table paid as
select bill.*, kind, amount, number,
       case number when 1 then vat - round(vat * (due - amount) / due) else round(vat * amount / due) end as part,
       concat(ymd, pos_no, lpad(seq::text, 5, '0'), '-0', number) as bill_no
from bill join total using (key) join payment using (key)
cross join lateral (values ('01', cash, 1), ('02', card, 1 + (cash > 0)::integer), ('03', credit, 1),
                           ('04', gcard + sikgwon, 1 + (cash > 0 or card > 0)::integer)) p (kind, amount, number)
where amount > 0;
insert into os_pay
    (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, pay_amt, vat, card_no, card_month, card_apv_no, card_apv_date,
     card_type, cancel_yn, allpay_yn, bigo, tbl_no, pos_no, upd_dt, upd_empno)
select store_idx, ymd, seq, bill_no, kind, amount, part, number_,
       case when kind = '02' then case when story = 'instalments' then '3' else '0' end
            when story = 'cash receipt' then '0' when number_ is not null then '1' end,
       case when number_ is not null then lpad(pg_temp.pick(key, 20, 100000000)::text, 8, '0') end,
       case when number_ is not null then ymd end,
       case when kind = '02' and story <> 'backup terminal'
                then (array['신한카드', '삼성카드', '국민카드', '현대카드', '비씨카드', '롯데카드', '하나카드', '농협카드'])
                         [1 + pg_temp.pick(key, 21, 8)] end,
       case when story = 'cancelled' then 'Y' else 'N' end, case when refund_ago is not null then 'B' end,
       case when refund_ago is not null then to_char(day + ago - refund_ago, 'YYYYMMDD')
            when story = 'app delivery' and seq % 2 = 0 then 'ORDER_PICK' end, tbl_no, pos_no, upd_dt, cal_empno
from paid
cross join lateral (select case when kind = '02'
                                    then '9' || lpad(pg_temp.pick(key, 22, 100000)::text, 5, '0') || '**********'
                                when kind = '01' and story = 'cash receipt'
                                    then '0100000' || lpad(pg_temp.pick(key, 22, 10000)::text, 4, '0')
                                when kind = '01' and story = 'business receipt' then pg_temp.business(100 + shop)
                                when kind = '01' and story = 'receipt without number' then '0100001234' end as number_) card
order by ymd;
insert into os_pay
    (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, pay_amt, vat, cancel_yn, allpay_yn, tbl_no, pos_no, upd_dt,
     upd_empno)
select store_idx, to_char(refunded, 'YYYYMMDD'), 5000 + seq * 2 + (refund_ago = ago)::integer, bill_no, kind,
       amount, part, 'Z', 'Z', tbl_no, pos_no, (refunded + time '21:40')::text, '0001'
from paid
cross join lateral (select day + ago - refund_ago as refunded) r
where refund_ago is not null;

-- Reasons of cancellations, refunds and gifts.
insert into os_cancel_msg (store_idx, sal_ymd, sal_seq, cancel_type, bill_no, cancel_msg)
select store_idx, ymd, seq, '3', bill_no,
       case story when 'cancelled' then '결제수단을 잘못 눌렀습니다.' else '음식이 식어서 나왔다고 하십니다.' end
from paid where (story = 'cancelled' or refund_ago is not null) and seq % 3 > 0;
insert into os_cancel_msg (store_idx, sal_ymd, sal_seq, cancel_type, bill_no, cancel_msg)
select store_idx, ymd, seq, '5', line::text, '오래 기다리신 손님'
from line join bill using (key) where ord_gb in ('S', 'Z') and seq % 2 = 0;
insert into os_order_cancel_msg (store_idx, sal_ymd, sal_seq, tbl_sal_seq, clr_nm)
select store_idx, ymd, seq, 0, case when story = 'cancelled' then '결제수단 변경' else '고객 불만' end
from bill where story = 'cancelled' or refund_ago is not null
union all
select store_idx, ymd, seq, line, '주문 실수'
from line join bill using (key) where qty < 0;

-- Certificates, partners and mobile payments.
insert into os_giftpay
    (store_idx, sal_ymd, sal_seq, gift_cd, gift_nm, gift_num, qty, gift_amt, totamt, etcnum, cancel_yn)
select store_idx, ymd, seq, case seq % 2 when 0 then '01' else '02' end,
       case seq % 2 when 0 then '누리봄 상품권' else '온들 상품권' end, 1, ceil(amount / 10000), 10000, amount,
       substr(bill_no, 18), case when refund_ago is null then 'N' else 'Y' end
from paid where kind = '04' and story in ('certificate', 'certificate and card');
insert into os_associates
    (store_idx, sal_ymd, sal_seq, type, use_point, cancel_yn, type_seqno, dc_type, dc_amt, apv_type, prod_nm,
     code_no, tel_no, user_name, upd_dt)
select store_idx, ymd, seq, case story when 'partner' then '14' else '91' end, due, 'N', 1, '0', code_dc, '01',
       case story when 'partner' then '모바일 금액권' end, '77' || lpad(pg_temp.pick(key, 23, 1000000)::text, 10, '0'),
       pg_temp.phone('010', key), pg_temp.person(key), upd_dt
from bill join total using (key) where story in ('partner', 'electronic certificate');
insert into os_mobile_pay (store_idx, sal_ymd, sal_seq, type_seqno, pay_type, service_type, approval_amt, cancel_yn)
select store_idx, ymd, seq, 1, '62', '간편누리페이', amount, 'N' from paid where story = 'mobile';

-- Deliveries: ordered through an app, or by telephone and brought by the store's own driver.
insert into os_smart_header (store_idx, sal_ymd, sal_seq, servicecode, servicename)
select store_idx, ymd, seq, '01', '배달앱' from bill where story = 'app delivery';
insert into os_deliveryapp (store_idx, sal_ymd, sal_seq, channel_nm)
select store_idx, ymd, seq, (array['배달의민족', '요기요', '쿠팡이츠'])[1 + seq % 3]
from bill where story = 'app delivery' and seq % 2 = 0;
insert into spider_order_code_info (group_name, code_name, code_kor_name) values
    ('ORDER_APP_KIND', 'W', '웹주문'), ('ORDER_APP_KIND', 'A', '앱주문');
insert into spider_order (store_idx, order_no, order_app_kind)
select store_idx, 'SP' || key, case when seq % 4 = 1 then 'W' else 'A' end
from bill where story = 'app delivery' and seq % 2 = 1;
insert into spider_order_state (store_idx, sal_ymd, sal_seq, order_no)
select store_idx, ymd, seq, 'SP' || key from bill where story = 'app delivery' and seq % 2 = 1;
insert into di_calllist (store_idx, ymd, seq, dpt_empno, status, use_yn)
select store_idx, ymd, seq, case when story = 'own delivery' then '0005' end, '3', 'Y'
from bill where story in ('own delivery', 'app delivery');

-- Guests, scores of the staff and order types.
insert into os_etc_inwon (store_idx, sal_ymd, sal_seq, n11, n12, n21, n22, n31, n32, n41, n42, n51, n52, n61, n62)
select store_idx, ymd, seq, 0, 0, (band = 0)::integer * women, (band = 0)::integer * men,
       (band = 1)::integer * women, (band = 1)::integer * men, (band = 2)::integer * women,
       (band = 2)::integer * men, (band = 3)::integer * women, (band = 3)::integer * men, 0, 0
from bill
cross join lateral (select pg_temp.pick(key, 24, 4) as band, guests / 2 as women, guests - guests / 2 as men) g
where seq % 2 = 0;
insert into os_staff_score (store_idx, sal_ymd, sal_seq, staff_code, staff_name, staff_score)
select bill.store_idx, ymd, seq, ord_empno, emp_nm, (3 + pg_temp.pick(key, 25, 3))::text
from bill join ei_employee e on e.store_idx = bill.store_idx and emp_no = ord_empno where seq % 6 = 1;
insert into os_order_type_info (store_idx, type_nm)
select store_idx, type from shop, unnest(array['매장', '포장', '배달']) type;
insert into os_order_type_data (store_idx, sal_ymd, sal_seq, type_idx, type_nm)
select store_idx, ymd, seq, idx, (array['매장', '포장', '배달'])[idx::integer]
from bill
cross join lateral (select case when story = 'take-out' then '2'
                                when story in ('own delivery', 'app delivery') then '3' else '1' end as idx) t;

-- Orders that are still open at the end of today.
insert into os_order_h (store_idx, sal_ymd, sal_seq, pay_sw, amt, tbl_no, in_won)
select store_idx, to_char(today, 'YYYYMMDD'), 9000 + n, '0', price * n, '0' || lpad(n::text, 2, '0'), 2
from shop join menu on menu.brand = shop.brand and rank = 1, generate_series(1, 2) n, chain where closed is null;
insert into os_order
    (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, prod_l2_cd, prod_l3_cd, kic_send_nm, qty,
     unit_price, amt, vat, menu_dc, code_dc, pos_no, pay_sw, ord_time, join_pre_tbl_no, upd_dt, upd_empno)
select store_idx, to_char(today, 'YYYYMMDD'), 9000 + n, 1, prod_cd, l1, l2, l3, name, n, price, price * n,
       round(price * n / 11.0), 0, 0, '001', '0', '21:10:00', '0' || lpad(n::text, 2, '0'), today || ' 21:10:00',
       '0002'
from shop join menu on menu.brand = shop.brand and rank = 1, generate_series(1, 2) n, chain where closed is null;

-- Credit sales are collected a week later; members pay deposits in and use them up.
insert into cs_master (store_idx, cust_cd, sal_ymd, bill_no, cre_amt, use_yn, upd_dt)
select store_idx, cust_cd, ymd, bill_no, amount, 'Y', upd_dt from paid where kind = '03';
insert into cs_received
    (store_idx, sal_ymd, rcv_amt, cancel_yn, cust_cd, bill_no, pay_kind, cut_amt, card_type, card_month, card_no,
     card_apv_no, pos_no, upd_dt, upd_empno)
select store_idx, to_char(day + 7, 'YYYYMMDD'), amount - amount % 1000, case when seq % 9 = 0 then 'Y' else 'N' end,
       cust_cd, bill_no, way, amount % 1000, case way when '02' then '신한카드' end, case way when '02' then '0' end,
       case way when '02' then '94100**********' end, case way when '02' then lpad(seq::text, 8, '0') end, pos_no,
       (day + 7) || ' 15:20:00', '0001'
from paid
cross join lateral (select case when seq % 2 = 0 then '02' else '01' end as way) w
where kind = '03' and ago >= 7;
insert into cs_master_sum (store_idx, cust_cd, mdate, tot_nrcv_amt)
select store_idx, cust_cd, to_char(today, 'YYYYMMDD'),
       sum(cre_amt) - coalesce((select sum(rcv_amt + cut_amt)
                                from cs_received r
                                where r.store_idx = c.store_idx and r.cust_cd = c.cust_cd and cancel_yn = 'N'), 0)
from cs_master c, chain group by store_idx, cust_cd, today;
insert into cs_balance
    (store_idx, cust_cd, sal_ymd, balance_seq, balance_type, balance_amt, bigo, cancel_yn, sal_seq, upd_dt)
select store_idx, cust_cd, ymd, key::text, '1', balance_dc, '사용', 'N', seq, upd_dt
from bill join total using (key) where balance_dc > 0;
insert into cs_balance
    (store_idx, cust_cd, sal_ymd, balance_seq, balance_type, balance_amt, bigo, cancel_yn, upd_dt)
select store_idx, cust_cd, to_char(today - days, 'YYYYMMDD'), '0' || right(store_idx, 5) || cust_cd, '0',
       ceil(sum(balance_amt) / 50000) * 50000, '적립', 'N', (today - days) || ' 10:30:00'
from cs_balance, chain group by store_idx, cust_cd, today, days;
insert into cs_balance_sum (store_idx, cust_cd, balance_sum)
select store_idx, cust_cd, sum(case balance_type when '0' then balance_amt else -balance_amt end)
from cs_balance group by store_idx, cust_cd;
insert into ms_point_detail
    (store_idx, sal_ymd, sal_seq, cash_point, cashno_point, card_point, wesang_point, random_point, grade_point,
     cust_cd)
select store_idx, ymd, seq, floor((cash + gcard + sikgwon) / 100), 0, floor(card / 100), floor(credit / 100), 0, 0,
       cust_cd
from bill join payment using (key) where cust_cd is not null;

-- Reservations with a deposit, meal tickets, and the cash drawer.
insert into rm_master (store_idx, sal_ymd, newsal_ymd, tot_amt)
select store_idx, ymd, case when ago >= 4 then to_char(day + 4, 'YYYYMMDD') end, 30000
from trading where (shop + ago) % 5 = 0;
insert into rm_master_amt (store_idx, sal_ymd, newsal_ymd, amt, cancel_yn, pos_no, upd_empno)
select store_idx, sal_ymd, newsal_ymd, tot_amt, 'N', '001', '0002' from rm_master;
insert into os_ticket_sale_mst
    (store_idx, sal_ymd, ticket_sale_idx, posno, pay_kind, card_type, sale_type, cancel_yn, total_sum, vat, upd_dt)
select store_idx, ymd, substr(ymd, 3) || lpad(shop::text, 6, '0'), '001',
       case when ago % 2 = 0 then '01' else '02' end, case when ago % 2 = 1 then '국민카드' end,
       case when ago % 9 = 0 then 2 else 1 end, case when ago % 11 = 0 then 'Y' else 'N' end, 80000, 7273,
       day || ' 12:40:00'
from trading where (shop + ago) % 4 = 0;
insert into os_ticket_sale_sub
    (store_idx, sal_ymd, ticket_sale_idx, dc_ticket_cd, dc_ticket_nm, dc_money, qty, money_sum, sale_type)
select store_idx, sal_ymd, ticket_sale_idx, '0001', '점심식권', 8000, 10, 80000, sale_type from os_ticket_sale_mst;
insert into ac_info (store_idx, reg_dt, acct_gb, acct_cd, det_cd, amt, bigo)
select store_idx, ymd, gb, cd, det, typical + 1000 * ((shop + ago) % 7), case when typical < 20000 then '영수증 첨부' end
from trading, account where det = '001' or (shop + ago + det::integer) % 3 = 0;

-- Every day is opened and, except today, closed. A closing is a row of amounts and a row of counts.
create temp table closing as
select store_idx, ymd, day, ago, sum(sal_amt + svc + svc_charge) as tot, sum(cash) as cash, sum(card) as card,
       sum(credit) as cre, sum(gcard + sikgwon) as gcard, sum(menu_dc + code_dc) as dc, sum(point_dc) as point_dc,
       sum(coalesce(balance_dc, 0)) as balance_dc, sum(coalesce(prom_dc, 0)) as prom_dc, sum(svc) as svc,
       sum(svc_charge) as svc_charge, sum(due - svc_charge) as tot_sum, sum(vat) as vat, sum(gc_rep) as gc_rep,
       count(*) as bills, count(nullif(cash, 0)) as cash_count, count(nullif(card, 0)) as card_count,
       count(nullif(credit, 0)) as cre_count, count(nullif(gcard + sikgwon, 0)) as gcard_count, max(upd_dt) as last
from bill join total using (key) join payment using (key) where story <> 'cancelled'
group by store_idx, ymd, day, ago;
insert into oc_register (store_idx, sal_ymd, pos_no, reg_seq, oc_gb, sum_gb, open_dt, cancel_yn, res, curr_money)
select store_idx, ymd, '001', 1, '1', '2', day || ' 09:40:00', 'N', 200000, 200000 from closing;
insert into oc_register
    (store_idx, sal_ymd, pos_no, reg_seq, oc_gb, sum_gb, open_dt, close_dt, cancel_yn, tot, cash, card, cre,
     cre_rcv, cre_rcv_card, dep, dep_card, use_dep, rtn_gcard, dc, point_dc, balance_dc, prom_dc, svc, svc_charge,
     tot_sum, vat, pure_sum, res, rcv, snd, gc_rep, curr_money, sal_clr, ord_clr, card_clr, card_mnu, cashbill_apv,
     cashbill_clr, gc_sal, gc_rtn)
select store_idx, ymd, '001', 2, case ago when 0 then '3' else '2' end, '2', day || ' 09:40:00', last, 'N', tot,
       cash, card, cre, rcv, 0, dep, 0, 0, gcard, dc, point_dc, balance_dc, prom_dc, svc, svc_charge, tot_sum, vat,
       tot_sum - vat, 200000, 0, 0, gc_rep, 200000 + cash + rcv + dep - gc_rep, clr, 0, 0, 0, 0, 0, 0, 0
from closing
cross join lateral (select coalesce(sum(rcv_amt), 0) as rcv
                    from cs_received r
                    where r.store_idx = closing.store_idx and sal_ymd = ymd and cancel_yn = 'N' and pay_kind = '01') r
cross join lateral (select coalesce(sum(amt), 0) as dep
                    from rm_master_amt d where d.store_idx = closing.store_idx and sal_ymd = ymd) d
cross join lateral (select coalesce(sum(pay_amt), 0) as clr
                    from os_pay p where p.store_idx = closing.store_idx and sal_ymd = ymd and cancel_yn = 'Y') c
union all
select store_idx, ymd, '001', 2, case ago when 0 then '3' else '2' end, '1', day || ' 09:40:00', last, 'N', bills,
       cash_count, card_count, cre_count, 0, 0, 0, 0, 0, gcard_count, 0, 0, 0, 0, 0, 0, bills, bills, bills, 1, 0,
       0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0
from closing;

-- Working hours of the staff.
insert into ei_working_sum
    (store_idx, wkymd, empno, emp_nm, id, workstarttime, workendtime, outcnt, outtime, intime, tottime, totsum,
     eia_amt)
select e.store_idx, ymd, emp_no, emp_nm, id, day || ' 10:00:00', day || ' 18:30:00', 1, 30, 510, 480, eia_amt * 8,
       eia_amt
from trading join ei_employee e using (store_idx)
where (ago + right(emp_no, 1)::integer) % 6 > 0 and use_yn = 'Y' and ago > 0;
insert into ei_working (store_idx, emp_no, wk_date, wk_ymd, wk_datetime, wk_cd, sum_flag)
select e.store_idx, emp_no, day, ymd, day || ' 10:00:00', '01', 'N'
from trading join ei_employee e using (store_idx) where ago = 0 and emp_no < '0004';
insert into erp_daily_maintenance_fee
    (store_idx, reg_dt, maintenance_idx, maintenance_gb, maintenance_type, amt, bigo, upd_dt, upd_emp_no)
select store_idx, ymd, maintenance_idx, '2', maintenance_type, 8000 + 1000 * (shop + maintenance_idx::integer),
       null, day, 'I24010220101'
from trading join erp_maintenance_fee_info using (store_idx) where ago between 1 and 10;

analyze os_master, os_pay, os_order, os_order_setitem, pi_master;
