-- The bills that count on a day: each on its own day, and once more with sign -1 on the day of a later refund.
-- Figures are sums of sign * amount; which cancelled bills (clr_cd) to leave out is up to the reader. Sum per
-- store before joining stores: that reads a period in one go.
create view counted_bill as
select store_idx, sal_ymd, sal_seq, sal_dt, upd_dt, cal_time, tbl_no, pos_no, ord_empno, cal_empno, cust_cd, clr_cd,
       tot_inwon, sal_amt, svc, svc_charge, menu_dc, code_dc, point_dc, balance_dc, prom_dc, vat, cash, card,
       gcard, sikgwon, cre_amt, gc_rep, sal_ymd as count_ymd, 1 as sign
from os_master
union all
-- The store comes from the payment, so that asking for one store reads only its refunds; "offset 0" has each bill
-- looked up by its key, where the planner would rather read all bills.
select r.store_idx, m.sal_ymd, m.sal_seq, sal_dt, upd_dt, cal_time, tbl_no, pos_no, ord_empno, cal_empno, cust_cd, clr_cd,
       tot_inwon, sal_amt, svc, svc_charge, menu_dc, code_dc, point_dc, balance_dc, prom_dc, vat, cash, card,
       gcard, sikgwon, cre_amt, gc_rep, r.refund_ymd, -1
-- Compared instead of "is not null": the planner then estimates a period rightly.
from (select distinct store_idx, sal_ymd, sal_seq, refund_ymd from os_pay where refund_ymd > '') r
cross join lateral (select * from os_master b
                    where b.store_idx = r.store_idx and b.sal_ymd = r.sal_ymd and b.sal_seq = r.sal_seq offset 0) m;
