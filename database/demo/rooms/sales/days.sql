-- The first store of each brand has already closed today, with the figures of its interim closing.
insert into oc_register
select closed.*
from oc_register r
cross join jsonb_populate_record(r, '{"oc_gb": "2", "reg_seq": 3}') closed
where r.oc_gb = '3' and r.sal_ymd = (select to_char(today, 'YYYYMMDD') from chain)
  and r.store_idx in (select min(store_idx) from shop where closed is null group by brand);

-- At the first store a guest got what was left of an electronic gift card paid back today.
insert into os_associates (store_idx, sal_ymd, sal_seq, type, use_point, cancel_yn, type_seqno, upd_dt)
select store_idx, sal_ymd, sal_seq, '74', 3000, 'N', 13, upd_dt
from os_master
where store_idx = (select store_idx from shop where no = 1) and clr_cd is null
  and sal_ymd = (select to_char(today, 'YYYYMMDD') from chain)
order by gcard desc, sal_seq
limit 1;
