-- What was typed at the till about a bill. Each payment repeats it, so equal texts are one.
create view bill_message as
select store_idx, sal_ymd, sal_seq, cancel_msg, bool_or(cancel_type = '3') as is_of_cancellation,
       row_number() over (partition by store_idx, sal_ymd, sal_seq order by cancel_msg) as no
from os_cancel_msg
group by store_idx, sal_ymd, sal_seq, cancel_msg;

-- The reasons chosen for a cancelled line, or with tbl_sal_seq 0 for the whole bill.
create view cancellation_reason as
select distinct store_idx, sal_ymd, sal_seq, tbl_sal_seq, clr_nm from os_order_cancel_msg;

-- Dishes taken back one by one, as positive figures. `waited` are the seconds since the order, also past midnight.
create view cancelled_order_line as
select store_idx, sal_ymd, sal_seq, tbl_sal_seq, kic_send_nm, pos_no, ord_time, upd_dt, upd_empno, join_pre_tbl_no as tbl_no,
       -qty as qty, -amt as amt,
       (second_of_day(substr(upd_dt, 12, 8)) - second_of_day(ord_time) + 86400) % 86400 as waited,
       (select substr(max(p.bill_no), 1, 16) from os_pay p
        where (p.store_idx, p.sal_ymd, p.sal_seq) = (o.store_idx, o.sal_ymd, o.sal_seq) and substr(p.bill_no, 18, 2) = '01') as receipt
from os_order o
where qty < 0 and amt < 0;

-- The goods and components of returned bills, once for each payment that was given back; `is_first_payment` makes it once.
create view returned_line as
select p.store_idx, p.sal_ymd, p.sal_seq, p.bigo as return_ymd, p.bill_no, substr(p.bill_no, 1, 16) as receipt, z.upd_dt,
       not exists (select from os_pay e join os_pay r using (store_idx, bill_no)
                   where (e.store_idx, e.sal_ymd, e.sal_seq) = (p.store_idx, p.sal_ymd, p.sal_seq)
                     and e.allpay_yn = 'B' and r.allpay_yn = 'Z' and e.bill_no < p.bill_no) as is_first_payment,
       l.is_component, l.kic_send_nm, l.pos_no, l.qty, l.dc, l.amt
from os_pay p
cross join lateral (select max(z.upd_dt) as upd_dt from os_pay z
                    where z.store_idx = p.store_idx and z.bill_no = p.bill_no and z.allpay_yn = 'Z' having count(*) > 0) z
cross join lateral (select false as is_component, kic_send_nm, pos_no, qty, amt,
                           coalesce(menu_dc, 0) + coalesce(code_dc, 0) + coalesce(point_dc, 0) + coalesce(prom_dc, 0) as dc
                    from os_order o
                    where (o.store_idx, o.sal_ymd, o.sal_seq) = (p.store_idx, p.sal_ymd, p.sal_seq) and pay_sw = '1'
                    union all
                    select true, substr(prod_nm, 3), pos_no, qty, amt, 0
                    from os_order_setitem c
                    where (c.store_idx, c.sal_ymd, c.sal_seq) = (p.store_idx, p.sal_ymd, p.sal_seq) and pay_sw = '1') l
where p.allpay_yn = 'B';
