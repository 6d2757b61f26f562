-- Why goods were given away; nothing for other codes.
create function service_reason(svc_cd text) returns text language sql immutable
return case svc_cd when '01' then '고객' when '02' then '직원' when '03' then '접대'
                   when '04' then '손실' when '05' then '행사' when '06' then '기타' end;

-- Goods given away free of charge, worth their list price, on the day on which their bill counts. A bill can be paid in
-- several ways with one receipt; `is_paid` says that it has a valid payment at all.
create view service_line as
select b.store_idx, b.sal_ymd, b.sal_seq, b.count_ymd, b.sign, b.clr_cd as bill_clr_cd, o.svc_cd, o.ord_gb, o.prod_cd, o.kic_send_nm,
       b.sign * o.qty as qty, b.sign * o.qty * o.unit_price as amt, p.receipt, p.receipt is not null as is_paid,
       (select max(m.cancel_msg) from os_cancel_msg m
        where m.store_idx = o.store_idx and m.sal_ymd = o.sal_ymd and m.sal_seq = o.sal_seq
          and m.cancel_type = '5' and m.bill_no = o.tbl_sal_seq::text) as cancel_msg
from counted_bill b
join os_order o on o.store_idx = b.store_idx and o.sal_ymd = b.sal_ymd and o.sal_seq = b.sal_seq
left join lateral (select max(substr(p.bill_no, 1, 16)) as receipt from os_pay p
                   where p.store_idx = b.store_idx and p.sal_ymd = b.sal_ymd and p.sal_seq = b.sal_seq
                     and p.cancel_yn = 'N') p on true
where o.ord_gb in ('S', 'Z') and o.clr_cd is null;
