-- The figures that every sales report shows, one row for each counted bill; reports sum them by store, day,
-- hour, staff ... A refund of a later day counts negative. Reports leave out cancelled bills by clr_cd: the strict
-- ones take null only, the loose ones all but '04'.
create view sale_figure as
select store_idx, count_ymd, sal_ymd, sal_seq, clr_cd, sal_dt, upd_dt, pos_no, tbl_no, ord_empno, cal_empno, sign,
       sign as cnt,
       sign * (sal_amt + svc + svc_charge) as amt,
       sign * net as amtsum,
       sign * (net - coalesce(vat, 0)) as pureamt,
       sign * vat as vat,
       sign * cash as cash,
       sign * card as card,
       sign * (coalesce(gcard, 0) + coalesce(sikgwon, 0)) as gcard,
       sign * gcard as gcard_only,
       sign * cre_amt as cre_amt,
       sign * (coalesce(menu_dc, 0) + coalesce(code_dc, 0)) as dc,
       sign * point_dc as point_dc,
       sign * coalesce(balance_dc, 0) as balance_dc,
       sign * coalesce(prom_dc, 0) as prom_dc,
       sign * gc_rep as gc_rep,
       sign * svc as svc,
       sign * svc_charge as svc_charge,
       sign * tot_inwon as inwon
from (select *, coalesce(sal_amt, 0) - coalesce(menu_dc, 0) - coalesce(code_dc, 0) - coalesce(point_dc, 0)
                - coalesce(balance_dc, 0) - coalesce(prom_dc, 0) as net
      from counted_bill) b;

-- Cash payments with a cash receipt (income deduction), by the day on which they count.
create view cash_receipt as
select store_idx, sal_ymd as count_ymd, pay_amt as soduk
from os_pay
where pay_kind = '01' and card_no is not null and card_apv_date is not null and cancel_yn = 'N'
union all
select store_idx, refund_ymd, -pay_amt
from os_pay
where refund_ymd > '' and pay_kind = '01' and card_no is not null and card_apv_date is not null;
