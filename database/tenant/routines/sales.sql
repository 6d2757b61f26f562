-- The bills that count on a day: each on its own day, and once more with sign -1 on the day of a later refund.
-- One function that isn't declared parallel safe, anywhere in a statement, leaves all of it to a single process.

-- An amount as it counts. Cheaper than a product, which every sale would pay for the few refunds.
create function signed(sign integer, amount numeric) returns numeric language sql immutable parallel safe
return case when sign > 0 then amount else -amount end;

-- A further key for `group by`, of a type that can't be sorted. The planner has no statistics for these views; with
-- several keys it expects a group for every few rows, and would sort a month of lines on disk.
create function by_hashing() returns xid language sql immutable parallel safe
return '0'::xid;

-- Does after two left joins what inner joins would do. Of those the planner expects next to no rows, and then sorts all
-- lines for the next join, or loops over them.
create function both_found(key text, other_key text) returns boolean language sql immutable parallel safe
return num_nulls(key, other_key) < 1;

create view sold_bill as
select store_idx, sal_ymd, sal_seq, sal_dt, upd_dt, cal_time, tbl_no, pos_no, ord_empno, cal_empno, cust_cd, clr_cd,
       tot_inwon, sal_amt, svc, svc_charge, menu_dc, code_dc, point_dc, balance_dc, prom_dc, vat, cash, card,
       gcard, sikgwon, cre_amt, gc_rep, sal_ymd as count_ymd, 1 as sign
from os_master;

-- A bill is found by the first of its refunded payments, so it is taken off once. The store comes from the payment:
-- asking for one store then reads only its refunds. Two indexes hold all that is needed of the payments.
create view refunded_bill as
select store_idx, sal_ymd, sal_seq, sal_dt, m.upd_dt, cal_time, m.tbl_no, m.pos_no, ord_empno, cal_empno, cust_cd, clr_cd,
       tot_inwon, sal_amt, svc, svc_charge, menu_dc, code_dc, point_dc, balance_dc, prom_dc, m.vat, cash, card,
       gcard, sikgwon, cre_amt, gc_rep, r.refund_ymd as count_ymd, -1 as sign
-- Compared instead of "is not null": the planner then estimates a period rightly. With `distinct`, or a join below
-- `group by`, it starts workers for this subquery alone and then has none for the rest of the statement.
-- Grouped in the order of the bills' index, which then is read from one end to the other.
from (select refund_ymd, store_idx, sal_ymd, sal_seq from os_pay where refund_ymd > '' group by 2, 3, 4, 1) r
join os_master m using (store_idx, sal_ymd, sal_seq)
where not exists (select from os_pay e
                  where (e.store_idx, e.sal_ymd, e.sal_seq) = (r.store_idx, r.sal_ymd, r.sal_seq)
                    and e.refund_ymd > '' and e.refund_ymd < r.refund_ymd);

-- Amounts are as stored: figures are sums of signed(sign, amount). Which cancelled bills (clr_cd) to leave out is up
-- to the reader. Sum per store before joining stores: that reads a period in one go.
create view counted_bill as
select * from sold_bill union all select * from refunded_bill;
