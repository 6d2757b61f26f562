-- The bills that count on a day: each on its own day, and once more with sign -1 on the day of a later refund.
-- Keep `distinct`, `offset` and functions that aren't parallel safe out of these views: they bar parallel plans.

-- An amount as it counts. Cheaper than a product, which every sale would pay for the few refunds.
create function signed(sign integer, amount numeric) returns numeric language sql immutable parallel safe
return case when sign > 0 then amount else -amount end;

create view sold_bill as
select store_idx, sal_ymd, sal_seq, sal_dt, upd_dt, cal_time, tbl_no, pos_no, ord_empno, cal_empno, cust_cd, clr_cd,
       tot_inwon, sal_amt, svc, svc_charge, menu_dc, code_dc, point_dc, balance_dc, prom_dc, vat, cash, card,
       gcard, sikgwon, cre_amt, gc_rep, sal_ymd as count_ymd, 1 as sign
from os_master;

-- A bill is found by the first of its refunded payments, so it is taken off once. The store comes from the payment:
-- asking for one store then reads only its refunds.
create view refunded_bill as
select store_idx, sal_ymd, sal_seq, sal_dt, m.upd_dt, cal_time, m.tbl_no, m.pos_no, ord_empno, cal_empno, cust_cd, clr_cd,
       tot_inwon, sal_amt, svc, svc_charge, menu_dc, code_dc, point_dc, balance_dc, prom_dc, m.vat, cash, card,
       gcard, sikgwon, cre_amt, gc_rep, r.refund_ymd as count_ymd, -1 as sign
from os_pay r join os_master m using (store_idx, sal_ymd, sal_seq)
-- Compared instead of "is not null": the planner then estimates a period rightly.
where r.refund_ymd > ''
  and not exists (select from os_pay e
                  where (e.store_idx, e.sal_ymd, e.sal_seq) = (r.store_idx, r.sal_ymd, r.sal_seq)
                    and e.refund_ymd > '' and (e.refund_ymd, e.ctid) < (r.refund_ymd, r.ctid));

-- Amounts are as stored: figures are sums of signed(sign, amount). Which cancelled bills (clr_cd) to leave out is up
-- to the reader. Sum per store before joining stores: that reads a period in one go.
create view counted_bill as
select * from sold_bill union all select * from refunded_bill;
