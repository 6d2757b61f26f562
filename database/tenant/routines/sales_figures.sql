-- The figures that every sales report shows, one row for each counted bill; reports sum them by store, day,
-- hour, staff ... A refund of a later day counts negative. Reports leave out cancelled bills by clr_cd: the strict
-- ones take null only, the loose ones all but '04'.
create view sale_figure as
select store_idx, count_ymd, sal_ymd, sal_seq, clr_cd, sal_dt, upd_dt, pos_no, tbl_no, ord_empno, cal_empno, sign,
       sign as cnt,
       signed(sign, sal_amt + svc + svc_charge) as amt,
       signed(sign, net) as amtsum,
       signed(sign, net - coalesce(vat, 0)) as pureamt,
       signed(sign, vat) as vat,
       signed(sign, cash) as cash,
       signed(sign, card) as card,
       signed(sign, coalesce(gcard, 0) + coalesce(sikgwon, 0)) as gcard,
       signed(sign, gcard) as gcard_only,
       signed(sign, cre_amt) as cre_amt,
       signed(sign, coalesce(menu_dc, 0) + coalesce(code_dc, 0)) as dc,
       signed(sign, point_dc) as point_dc,
       signed(sign, coalesce(balance_dc, 0)) as balance_dc,
       signed(sign, coalesce(prom_dc, 0)) as prom_dc,
       signed(sign, gc_rep) as gc_rep,
       signed(sign, svc) as svc,
       signed(sign, svc_charge) as svc_charge,
       sign * tot_inwon as inwon
from (select *, coalesce(sal_amt, 0) - coalesce(menu_dc, 0) - coalesce(code_dc, 0) - coalesce(point_dc, 0)
                - coalesce(balance_dc, 0) - coalesce(prom_dc, 0) as net
      from counted_bill) b;
