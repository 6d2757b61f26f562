-- What the reports about goods tell apart: all of it happened in 강남점 today.

-- 수원시청점 keeps a drink in a second class of the same name.
insert into pi_1 (store_idx, prod_l1_cd, prod_l1_nm, seq, send_yn)
select store_idx, '0014', '주류·음료', 14, 'Y' from shop where no = 4;
insert into pi_master
    (store_idx, prod_cd, prod_nm, sal_tot_amt, sal_amt, sal_vat, pur_tot_amt, prod_l1_cd, seq, vat_rate, send_yn, reg_dt, upd_dt)
select store_idx, '000914', '수제 식혜', 3300, 3000, 300, 1100, '0014', 98, 0, 'Y', today - 30, today - 30
from shop, chain where no = 4;

create temp table goods_story as
select store_idx, seq, ago, line, prod_cd, prod_l1_cd, prod_l2_cd, prod_l3_cd, coalesce(old_name, name) as name, qty,
       coalesce(price, sal_tot_amt) as price, amt, case tax_sw when '2' then round(amt / 11.0) else 0 end as vat,
       ord_gb, grams, to_char(today - ago, 'YYYYMMDD') as ymd, (today - ago) || ' 1' || seq % 10 || ':20:00' as sold_at
from (values -- shop, bill, days ago, line, goods, its name then, quantity, other price, kind of order, grams
    (1, 71401, 3, 1, '떡갈비', null, 2, null, null, null), -- paid in cash and by card, refunded today
    (1, 71401, 3, 2, '병맥주', null, 2, null, null, null),
    (1, 71402, 0, 1, '포기김치 1kg', null, 2, null, 'T', null),
    (1, 71402, 0, 2, '제철나물 한봉', null, 1, 6400, 'T', 640),
    (1, 71403, 0, 1, '누리봄 점심세트', null, 2, null, null, null),
    (1, 71403, 0, 2, '매실차', null, 1, null, null, null),
    (1, 71404, 0, 1, '돌솥비빔밥', '전주 돌솥비빔밥', 3, null, null, null),
    (1, 71404, 0, 2, '해물파전', null, 1, 20000, null, null),
    (1, 71404, 0, 3, '공기밥', null, 3, null, null, null),
    (1, 71404, 0, 4, '공기밥', null, -1, -1000, null, null),
    (1, 71405, 0, 1, '점주특선 순두부', null, 2, null, null, null),
    (2, 71405, 0, 1, '점주특선 잔치국수', null, 3, null, null, null),
    (4, 71406, 0, 1, '수제 식혜', null, 2, null, null, null)
) s (shop, seq, ago, line, name, old_name, qty, price, ord_gb, grams)
join shop on shop.no = s.shop
join (select store_idx, prod_cd, prod_nm, prod_l1_cd, prod_l2_cd, prod_l3_cd, sal_tot_amt, tax_sw from pi_master) m
    using (store_idx)
cross join chain
cross join lateral (select qty * abs(coalesce(price, sal_tot_amt)) as amt) a
where prod_nm = name;

insert into os_order
    (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, prod_l2_cd, prod_l3_cd, kic_send_nm, qty, unit_price,
     amt, vat, menu_dc, code_dc, point_dc, ord_gb, scale_g, pos_no, pay_sw, ord_time, upd_dt, upd_empno)
select store_idx, ymd, seq, line, prod_cd, prod_l1_cd, prod_l2_cd, prod_l3_cd, name, qty, price,
       amt, vat, 0, 0, 0, ord_gb, grams, '001', '1', right(sold_at, 8), sold_at, '0002'
from goods_story;

-- The till has written what the parts of this set are worth.
insert into os_order_setitem
    (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_i_cd, prod_nm, kic_send_nm, qty, unit_price, amt, vat, pos_no, pay_sw)
select store_idx, ymd, seq, line, s.prod_cd, m.prod_cd, '- ' || m.prod_nm, s.name, qty, p.price, qty * p.price,
       qty * p.price / 11, '001', '1'
from goods_story s
join (select store_idx, prod_cd, prod_nm from pi_master) m using (store_idx)
join (values ('묵은지김치찌개', 1100), ('매실차', 550)) p (name, price) on p.name = m.prod_nm
where s.name = '누리봄 점심세트';

create temp table goods_story_bill as
select store_idx, ymd, seq, ago, sold_at, sum(amt) as amt, sum(vat) as vat, case ago when 0 then 0 else 11000 end as cash,
       case when bool_or(ord_gb = 'T') then '099' else '003' end as tbl_no
from goods_story group by store_idx, ymd, seq, ago, sold_at;
insert into os_master
    (store_idx, sal_ymd, sal_seq, sal_dt, upd_dt, cal_time, tbl_no, tot_inwon, sal_amt, svc, svc_charge, menu_dc, code_dc,
     point_dc, vat, cash, card, gcard, sikgwon, cre_amt, gc_rep, ord_empno, cal_empno, pos_no)
select store_idx, ymd, seq, sold_at, sold_at, right(sold_at, 8), tbl_no, 2, amt, 0, 0, 0, 0,
       0, vat, cash, amt - cash, 0, 0, 0, 0, '0002', '0001', '001'
from goods_story_bill;

-- A refund marks the payments of its bill, and leaves rows of its own on its day.
insert into os_pay
    (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, pay_amt, vat, card_no, card_month, card_apv_no, card_apv_date,
     card_type, cancel_yn, allpay_yn, bigo, tbl_no, pos_no, upd_dt, upd_empno)
select store_idx, case when is_refund then now_ymd else ymd end, case when is_refund then seq + 50 else seq end,
       concat(ymd, '001', seq, '-0', p.no), kind, p.amount, p.vat,
       case when is_card then '94100**********' end, case when is_card then '0' end,
       case when is_card then '000' || seq end, case when is_card then ymd end, case when is_card then '신한카드' end,
       case when is_refund then 'Z' else 'N' end, case when is_refund then 'Z' when ago > 0 then 'B' end,
       case when ago > 0 and not is_refund then now_ymd end, tbl_no, '001',
       case when is_refund then today || ' 15:10:00' else sold_at end, '0001'
from goods_story_bill b
cross join lateral (values (1, '02', amt - cash, b.vat - cash / 11), (2, '01', cash, cash / 11)) p (no, kind, amount, vat)
join (values (false), (true)) r (is_refund) on ago > 0 or not is_refund
cross join chain
cross join lateral (select to_char(today, 'YYYYMMDD'), kind = '02' and not is_refund) n (now_ymd, is_card)
where p.amount > 0;
