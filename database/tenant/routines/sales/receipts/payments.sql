-- The issuer behind the many names that terminals write; nothing for others.
create function card_issuer(card_type text) returns text language sql immutable parallel safe
return case when left(card_type, 2) in ('BC', '비씨') then '비씨카드'
            when card_type like '%lotte%' or card_type like '%LOTTE%' or left(card_type, 2) = '롯데' then '롯데카드'
            when card_type like '%Hyundai%' or left(card_type, 2) = '현대' then '현대카드'
            when left(card_type, 2) in ('NH', '농협') then '농협카드'
            when card_type like '%samsung%' or left(card_type, 2) = '삼성' then '삼성카드'
            when left(card_type, 2) in ('외환', '하나') then '하나카드'
            when left(card_type, 2) = '신한' then '신한카드'
            when left(card_type, 2) in ('국민', 'KB') then '국민카드' end;

-- Debts that customers paid off, in the columns of payment_line. A collection has no day of refund: that is told by the
-- payment with its number.
create view collection_line as
select store_idx, count_ymd, sal_ymd, sign, cancel_yn, bill_no, upd_dt, pay_kind, card_type, card_no, card_month, card_apv_no,
       case when sign < 0 then 'refunded' when cancel_yn = 'N' then 'paid' when cancel_yn = 'Y' then 'cancelled'
            when cancel_yn = 'Z' then 'returned' end as state,
       coalesce(btrim(card_month, '0 '), '') <> '' as is_instalment, signed(sign, rcv_amt) as amt
from (select store_idx, sal_ymd as count_ymd, sal_ymd, 1 as sign, cancel_yn, bill_no, upd_dt, pay_kind, card_type, card_no,
             card_month, card_apv_no, rcv_amt
      from cs_received
      union all
      select store_idx, p.bigo, sal_ymd, -1, cancel_yn, bill_no, r.upd_dt, pay_kind, p.card_type, r.card_no,
             r.card_month, r.card_apv_no, r.rcv_amt
      from os_pay p left join cs_received r using (store_idx, sal_ymd, bill_no, pay_kind, cancel_yn)
      where cancel_yn = 'N') c;

-- Certificates taken, signed like payment_line; each carries the amounts of its whole bill. A refund marks the certificate
-- as cancelled, yet it was taken on its day.
create view certificate_line as
select p.store_idx, p.count_ymd, p.sal_ymd, p.sal_seq, p.sign, p.bill_no, p.upd_empno, m.upd_dt, m.svc_charge, m.vat as bill_vat,
       g.gift_cd, g.gift_nm, g.gift_amt, signed(sign, g.qty) as qty, signed(sign, g.totamt) as totamt,
       signed(sign, m.gc_rep) as gc_rep, signed(sign, m.cash) as cash, signed(sign, m.card) as card,
       n.bill_amt, signed(sign, n.bill_amt) as sal_amt
from payment_line p
join os_master m using (store_idx, sal_ymd, sal_seq)
join os_giftpay g using (store_idx, sal_ymd, sal_seq)
cross join lateral (select m.sal_amt - coalesce(m.menu_dc, 0) - coalesce(m.code_dc, 0) - coalesce(m.point_dc, 0)
                           - coalesce(m.balance_dc, 0)) n (bill_amt)
where p.pay_kind = '04' and p.is_valid and g.etcnum = substr(p.bill_no, 18) and m.clr_cd is distinct from '04'
  and (g.cancel_yn = 'N' and sign > 0 or g.cancel_yn = 'Y' and p.refund_ymd is not null);

-- The members who can owe a store something: its own, or those that its brand shares, whose codes begin with neither 0
-- nor 1. Such a code is found once in the brand; other brands use it for other people.
create function credit_customers(store text, integrated boolean) returns table (cust_cd text, cust_nm text)
language sql stable
begin atomic
    select m.cust_cd, m.cust_nm from ms_master m where not integrated and m.store_idx = store
    union all
    (select distinct on (m.cust_cd) m.cust_cd, m.cust_nm
     from directory.ecm_store_info s
     cross join lateral (select s.brand_idx
                         union all select o.store_idx from directory.ecm_store_info o where o.brand_idx = s.brand_idx) h (home)
     join ms_master m on m.store_idx = h.home
     where integrated and s.store_idx = store and left(m.cust_cd, 1) not in ('0', '1')
       and m.cust_cd in (select b.cust_cd from cs_master_sum b where b.store_idx = store)
     order by m.cust_cd, m.store_idx <> s.brand_idx, m.store_idx <> store, m.store_idx);
end;
