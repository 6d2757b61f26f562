-- The discounts on paid lines, signed like sale_line: a coupon under its code, menu and promotion discounts under '0'.
-- A line with both stands twice. `is_granted` leaves out refunds and discounts that were taken back.
create view discount_line as
select store_idx, count_ymd, sal_ymd, sal_seq, sign, bill_clr_cd, kic_send_nm, code_dccd, qty, d.dc_cd, d.dc,
       sign > 0 and d.is_positive as is_granted
from sale_line l
cross join lateral (values (nullif(code_dccd, '0'), code_dc, code_dc <> 0, code_dc > 0),
                           ('0', menu_dc + prom_dc, menu_dc <> 0 or prom_dc <> 0, menu_dc > 0 or prom_dc > 0))
           d (dc_cd, dc, applies, is_positive)
where not is_component and line_clr_cd is null and bill_clr_cd is distinct from '04' and pay_sw = '1'
  and (code_dc <> 0 or menu_dc <> 0 or prom_dc <> 0) and d.applies;

-- Lines on which a member used points, signed like sale_line; each once, however its bill was paid.
create view point_use_line as
select store_idx, count_ymd, sal_ymd, sal_seq, sign, tbl_sal_seq, line_clr_cd, ord_gb, kic_send_nm, qty, amt, point_dc,
       qty * unit_price as gross
from sale_line l
where not is_component and pay_sw = '1' and point_dc <> 0 and btrim(line_clr_cd) is distinct from '04' and bill_clr_cd is distinct from '04'
  and exists (select from os_pay p
              where (p.store_idx, p.sal_ymd, p.sal_seq) = (l.store_idx, l.sal_ymd, l.sal_seq) and p.cancel_yn = 'N');

-- Three ways of paying through a partner, in the same columns. `type` is the dc_seq of the partner's code in group 0001;
-- lines of a bill with the same `item` and `code_no` are shown as one.
create view partner_card_line as
select store_idx, sal_ymd, sal_seq, type, type_seqno, row(prod_cd, prod_nm, apv_type)::text as item, code_no,
       case when type in ('16', '20', '45') or apv_type = '04' or type = '77' and apv_type = '02' then '금액권' else prod_nm end as prod_nm,
       coalesce(case when type in ('34', '45', '77', '37') then use_point when type = '54' then dc_amt_etc1 else dc_amt end, 0) as amt
from os_associates
where cancel_yn <> 'Y';

create view payco_line as
select store_idx, sal_ymd, sal_seq, type, type_seqno, row(prod_cd, prod_nm)::text as item, null::text as code_no,
       'PAYCO POINT'::text as prod_nm, coalesce(use_point, 0) as amt
from os_associates
where type = '17' and dc_type = '1' and cancel_yn = 'N';

create view mobile_pay_line as
select store_idx, sal_ymd, sal_seq, pay_type as type, type_seqno, service_type as item, null::text as code_no,
       service_type as prod_nm, coalesce(approval_amt, 0) as amt
from os_mobile_pay
where cancel_yn = 'N';

-- The points and gifticons of one chain's partner: earned (1), gifticon (2), earned later or that cancelled (3), used (5).
create view partner_point_line as
select store_idx, sal_ymd, type, cancel_yn, dc_amt,
       earned as addcnt, earned * coalesce(dc_amt_etc1, 0) as addpoint, later as amcnt, later * coalesce(dc_amt_etc1, 0) as ampoint,
       used as usecnt, used * coalesce(use_point, 0) as usepoint, gift as giftcnt, gift * coalesce(dc_amt, 0) as giftamt
from os_associates
cross join lateral (select case cancel_yn when 'N' then 1 else 0 end, case cancel_yn when 'Y' then 1 else 0 end) s (valid, cancelled)
cross join lateral (select (type = '1')::integer * valid, (type = '2')::integer * valid,
                           (type = '3')::integer * (valid - cancelled), (type = '5')::integer * valid) k (earned, gift, later, used)
where type in ('1', '2', '3', '5');
