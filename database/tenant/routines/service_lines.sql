-- Why goods were given away.
create view service_kind (svc_cd, svc_nm) as
values ('01', '고객'), ('02', '직원'), ('03', '접대'), ('04', '손실'), ('05', '행사'), ('06', '기타');

-- Nothing for other codes.
create function service_reason(code text) returns text language sql stable parallel safe
return (select svc_nm from service_kind where svc_cd = code);

-- Goods given away free of charge, worth their list price, on the day on which their bill counts. A bill can be paid in
-- several ways with one receipt; `is_paid` says that it has a valid payment at all.
create view service_line as
select store_idx, sal_ymd, sal_seq, count_ymd, sign, bill_clr_cd, svc_cd, ord_gb, prod_cd, kic_send_nm,
       sign * qty as qty, sign * qty * unit_price as amt, receipt, receipt is not null as is_paid,
       (select max(m.cancel_msg) from os_cancel_msg m
        where m.store_idx = l.store_idx and m.sal_ymd = l.sal_ymd and m.sal_seq = l.sal_seq
          and m.cancel_type = '5' and m.bill_no = l.tbl_sal_seq::text) as cancel_msg
-- The day of a sale is taken from the line: a period then reads only the few that were given away.
from (select o.*, o.sal_ymd as count_ymd, sign, b.clr_cd as bill_clr_cd
      from os_order o join sold_bill b using (store_idx, sal_ymd, sal_seq)
      union all
      select o.*, count_ymd, sign, b.clr_cd
      from os_order o join refunded_bill b using (store_idx, sal_ymd, sal_seq)) l
cross join lateral (select paid_receipt(store_idx, sal_ymd, sal_seq)) p (receipt)
where ord_gb in ('S', 'Z') and clr_cd is null and bill_clr_cd is distinct from '04';
