create table erp_store_jaje_count (
    store_idx text,  -- ref ecm_store_info
    jaje_code text,  -- material; ref ecm_jaje_master
    base_day  date,  -- day of the count
    primary key (store_idx, jaje_code, base_day)
);
comment on table erp_store_jaje_count is 'What a store counted when, also without a difference; written by erp_store_jaje_mng_silsa';

create table erp_jaje_recipe_issue (
    store_idx text,  -- ref ecm_store_info
    base_day  date,  -- day on which the sales count
    prod_cd   text,  -- POS goods; ref pi_master
    seq       integer,  -- a further one whenever recipe or prices have changed
    qty       numeric not null,  -- goods sold; negative where more were refunded
    materials jsonb not null,  -- in one of them, as booked: {"jaje_code": [quantity, amount], …}
    primary key (base_day, store_idx, prod_cd, seq)
);
comment on table erp_jaje_recipe_issue is 'Sales whose materials have left the stock of a store; written by book_sales';

-- Earlier counts are known by their differences only.
insert into erp_store_jaje_count select store_idx, jaje_code, base_day from erp_store_goods_day_sum where recalc_qty <> 0;

-- The sales of days that have issues are booked. By which recipes is not known: what a day issued beside its production
-- is shared among its goods as today's recipes would.
with days as (
    select distinct store_idx, base_day, to_char(base_day, 'YYYYMMDD') as ymd from erp_store_goods_day_sum where chulgo_qty <> 0
), bills as (
    select store_idx, sal_ymd, sal_seq, sal_ymd as ymd, 1 as sign from os_master where clr_cd is null
    union all
    select store_idx, sal_ymd, sal_seq, refund_ymd, -1
    from (select store_idx, sal_ymd, sal_seq, min(refund_ymd) as refund_ymd from os_pay where refund_ymd > ''
          group by store_idx, sal_ymd, sal_seq) r
    join os_master using (store_idx, sal_ymd, sal_seq) where clr_cd is null
), lines as (
    select store_idx, sal_ymd, sal_seq, prod_cd, qty from os_order where clr_cd is null
    union all
    select store_idx, sal_ymd, sal_seq, c.prod_i_cd, c.qty
    from os_order_setitem c join os_order o using (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd)
    where c.clr_cd is null and o.clr_cd is null
), sold as (
    select store_idx, base_day, prod_cd, qty
    from (select store_idx, ymd, prod_cd, sum(sign * qty) as qty from bills join lines using (store_idx, sal_ymd, sal_seq)
          group by store_idx, ymd, prod_cd) s
    join days using (store_idx, ymd)
    left join erp_jaje_recipe_product_plan p using (store_idx, base_day, prod_cd)
    where prod_cd is not null and qty <> 0 and coalesce(p.product_qty, 0) <= 0
), used as (
    select s.*, jaje_code, used_qty, sum(qty * used_qty) over (partition by store_idx, base_day, jaje_code) as day_qty
    from sold s
    join directory.ecm_store_info using (store_idx)
    left join (select store_idx as brand_idx, prod_cd, jaje_code, sum(used_qty) as used_qty from erp_jaje_recipe
               where use_yn = 'Y' group by store_idx, prod_cd, jaje_code) r using (brand_idx, prod_cd)
), produced as (
    select p.store_idx, base_day, jaje_code, sum(used_qty * product_qty) as product_qty, sum(used_money * product_qty) as product_sum
    from erp_jaje_recipe_product p
    join directory.ecm_store_info s using (store_idx)
    join erp_jaje_recipe_group g on (g.group_idx, g.store_idx, g.prod_cd) = (p.recipe_group_idx, s.brand_idx, p.prod_cd)
    group by p.store_idx, base_day, jaje_code
)
insert into erp_jaje_recipe_issue
select store_idx, base_day, prod_cd, 1, qty,
       coalesce(jsonb_object_agg(jaje_code, array[round(one_qty, 6), round(one_sum, 6)]) filter (where one_qty > 0), '{}')
from used
left join erp_store_goods_day_sum using (store_idx, base_day, jaje_code)
left join produced using (store_idx, base_day, jaje_code)
cross join lateral (select (chulgo_qty - coalesce(product_qty, 0)) * used_qty / nullif(day_qty, 0),
                           (chulgo_sum - coalesce(product_sum, 0)) * used_qty / nullif(day_qty, 0)) o (one_qty, one_sum)
group by store_idx, base_day, prod_cd, qty;
