-- Payments on the day on which they count, signed like counted_bill. `state` tells them apart:
--   'paid'       taken that day, also when it was refunded later
--   'refunded'   the same payment once more, negative, on the day of its refund; with 'paid' it makes `is_valid`
--   'cancelled'  taken back on the spot
--   'returned'   the till's own record of a refund, with its time and receipt; never add it to 'refunded'
create view payment_line as
select store_idx, count_ymd, sal_ymd, sal_seq, sign, cancel_yn, allpay_yn, refund_ymd, cancel_yn = 'N' as is_valid,
       case when sign < 0 then 'refunded' when cancel_yn = 'N' then 'paid' when cancel_yn = 'Y' then 'cancelled'
            when cancel_yn = 'Z' then 'returned' end as state,
       bill_no, substr(bill_no, 1, 16) as receipt, tbl_no, pos_no, upd_dt, upd_empno, bigo, pay_kind,
       card_type, coalesce(card_type, '백업단말기') as card_company,
       card_no, card_month, card_apv_no, card_apv_date,
       coalesce(btrim(card_month, '0 '), '') <> '' as is_instalment,
       pay_kind = '01' and card_no is not null and card_apv_date is not null as is_cash_receipt,
       signed(sign, pay_amt) as amt, signed(sign, vat) as vat
from (select *, sal_ymd as count_ymd, 1 as sign from os_pay
      union all
      select *, refund_ymd, -1 from os_pay where refund_ymd > '') p;

-- The number under which a bill was paid; nothing without a valid payment.
create function paid_receipt(store_idx text, sal_ymd text, sal_seq integer) returns text language sql stable parallel safe
return (select max(substr(p.bill_no, 1, 16)) from os_pay p
        where (p.store_idx, p.sal_ymd, p.sal_seq) = ($1, $2, $3) and p.cancel_yn = 'N');
