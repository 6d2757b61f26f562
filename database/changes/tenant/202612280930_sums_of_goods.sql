-- Goods sold are summed by day, all at the first run of the jobs.
create table goods_day_sum (
    store_idx text, count_ymd text, prod_cd text, prod_l1_cd text, is_component boolean, qty numeric, amtsum numeric);
create index on goods_day_sum (store_idx, count_ymd);
create table goods_day_due (store_idx text, first_day text);
create index on goods_day_due (store_idx, first_day);
insert into goods_day_due select store_idx, min(sal_ymd) from os_master where sal_ymd > '' group by store_idx;
