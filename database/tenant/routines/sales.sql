-- The bills that count on a day: each on its own day, and once more with sign -1 on the day of a later refund.
-- Figures are sums of sign * amount; which cancelled bills (clr_cd) to leave out is up to the reader. Sum per
-- store before joining stores: that reads a period in one go.
create view counted_bill as
select m.*, m.sal_ymd as count_ymd, 1 as sign
from os_master m
union all
select m.*, r.refund_ymd, -1
-- Compared instead of "is not null": the planner then estimates a period rightly.
from (select distinct store_idx, sal_ymd, sal_seq, refund_ymd from os_pay where refund_ymd > '') r
join os_master m using (store_idx, sal_ymd, sal_seq);
