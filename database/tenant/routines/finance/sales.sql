-- Sales as the reports on a store's operation count them: less goods, code and point discounts, but neither promotions
-- nor deposits; only cancel code 04 leaves a bill out. Hours are '00' to '23'.
create view net_bill as
select store_idx, count_ymd, sal_ymd, sign, substr(sal_dt, 12, 2) as opened_hour, substr(upd_dt, 12, 2) as paid_hour,
       signed(sign, sal_amt) as gross,
       signed(sign, coalesce(sal_amt, 0) - coalesce(menu_dc, 0) - coalesce(code_dc, 0) - coalesce(point_dc, 0)) as net
from counted_bill
where clr_cd is distinct from '04';

-- The same for goods. The components of a set don't count.
create view net_line as
select store_idx, count_ymd, sign, prod_cd, prod_l1_cd, coalesce(amt, 0) - dc - point_dc as net
from sale_line
where not is_component and bill_clr_cd is distinct from '04' and line_clr_cd is null;

create view day_part (label, first_hour, last_hour) as
values ('점심(7~13)', '07', '13'), ('오후(14~17)', '14', '17'), ('저녁(18~23)', '18', '24');

create function percent_of(part numeric, whole numeric) returns numeric language sql immutable parallel safe
return part * 100 / nullif(whole, 0);

create function month_length(day date) returns numeric language sql immutable parallel safe
return extract(day from date_trunc('month', day::timestamp) + interval '1 month - 1 day');

-- The bills of a whole brand; `of_store` is 0 for those of other stores than the given ones.
create function bills_against_brand(stores text[], brand text, first_day text, last_day text)
returns table (count_ymd text, sal_ymd text, opened_hour text, paid_hour text, of_store numeric, of_brand numeric)
language sql stable parallel safe
begin atomic
    select count_ymd, sal_ymd, opened_hour, paid_hour, case when store_idx = any (stores) then net else 0 end, net
    from net_bill
    where store_idx = any ((select stores_of_brand(brand))::text[]) and count_ymd between first_day and last_day;
end;

-- For each store and large class, of the goods and classes that the store still has.
create function net_class_sales(stores text[], first_day text, last_day text)
returns table (store_idx text, prod_l1_cd text, prod_l1_nm text, net numeric)
language sql stable parallel safe
begin atomic
    select l.store_idx, l.prod_l1_cd, c.prod_l1_nm, sum(l.net)
    from (select store_idx, prod_cd, prod_l1_cd, sum(net) as net from net_line
          where store_idx = any ((select stores)::text[]) and count_ymd between first_day and last_day
          group by 1, 2, 3, by_hashing()) l
    join pi_1 c on (c.store_idx, c.prod_l1_cd) = (l.store_idx, l.prod_l1_cd)
    where exists (select from pi_master g where (g.store_idx, g.prod_cd) = (l.store_idx, l.prod_cd))
    group by 1, 2, 3;
end;

-- The classes met by code: the given stores' sales and names beside the brand's average store.
create function classes_against_brand(stores text[], brand text, first_day text, last_day text)
returns table (prod_nm text, of_store numeric, of_average numeric)
language sql stable parallel safe
begin atomic
    select max(prod_l1_nm) filter (where store_idx = any (stores)),
           coalesce(sum(net) filter (where store_idx = any (stores)), 0), sum(net) / cardinality(stores_of_brand(brand))
    from net_class_sales(stores_of_brand(brand), first_day, last_day)
    group by prod_l1_cd;
end;

-- Sums by the day of the sale; later refunds aren't in them.
create view os_master_sum as
select store_idx, sal_ymd, clr_cd, sum(coalesce(sal_amt, 0)) as sal_amt, sum(coalesce(point_dc, 0)) as point_dc,
       sum(coalesce(code_dc, 0)) as code_dc, sum(coalesce(menu_dc, 0)) as menu_dc
from os_master
group by 1, 2, 3;

create view os_master_time as
select store_idx, sal_ymd, substr(upd_dt, 12, 2) as tm, sum(coalesce(sal_amt, 0)) as sal_amt,
       sum(coalesce(point_dc, 0)) as point_dc, sum(coalesce(code_dc, 0)) as code_dc, sum(coalesce(menu_dc, 0)) as menu_dc
from os_master
where clr_cd is distinct from '04'
group by 1, 2, 3;

create view os_order_sum as
select store_idx, count_ymd as sal_ymd, prod_l1_cd, sum(net) as brand_amtsum
from net_line
where sign > 0
group by 1, 2, 3;
