-- What the tills took in. A cancelled payment is nothing; the record of a refund lowers the day and the shift in which
-- it was made. Whatever isn't a card counts as cash.
create view till_income as
select store_idx, sal_ymd, case pay_kind when '02' then 'card' else 'cash' end as kind,
       case pay_kind when '02' then '카드' else '현금' end as type_nm,
       coalesce(substr(upd_dt, 12, 8) between '06:00:01' and '18:00:00', false) as is_day_shift,
       case cancel_yn when 'Z' then -abs(pay_amt) else pay_amt end as amt
from os_pay
where cancel_yn is distinct from 'Y';

-- The items under which materials are paid from the cash drawer.
create view drawer_purchase_item as
select store_idx, acct_gb, acct_cd, acct_nm, det_cd, det_nm
from ac_master join ac_detail using (store_idx, acct_gb, acct_cd)
where acct_gb = '2' and acct_nm in ('본사공급', '점포자재구입');

-- What a store got from head office and gave back, with tax.
create view erp_ledger_day_sum as
select store_idx, chulgo_date as base_day, sum(shipped) as b_out_sum, sum(returned) as b_in_sum
from (select store_idx, chulgo_date, total_sum as shipped, 0 as returned
      from erp_store_balju where jeonpyo_state in ('B', 'C')
      union all
      select store_idx, chulgo_date, 0, coalesce(total_sum, 0) from erp_store_banpum where jeonpyo_state = 'A') v
group by 1, 2;

-- The lines of an income statement that nobody types, as they stand now. Later refunds don't count.
create function drawn_income_figures(store text, month text)
returns table (pos_cash numeric, pos_card numeric, pos_weasang numeric, pos_gift numeric, pos_total numeric,
               pos_vat numeric, prime_code_pay numeric, main_labor_pay2 numeric, prime_material_pay numeric)
language sql stable
begin atomic
    select coalesce(sum(cash), 0), coalesce(sum(card), 0), coalesce(sum(cre_amt), 0), coalesce(sum(gcard), 0),
           coalesce(sum(coalesce(sal_amt, 0) - coalesce(menu_dc, 0) - coalesce(code_dc, 0) - coalesce(point_dc, 0)
                        - coalesce(prom_dc, 0)), 0),
           coalesce(sum(vat), 0),
           (select coalesce(sum(amt), 0) from ac_info
            where store_idx = store and acct_gb = '2' and reg_dt between month || '01' and month || '31'),
           (select coalesce(sum(totsum), 0) from ei_working_sum
            where store_idx = store and wkymd between month || '01' and month || '31'),
           (select coalesce(sum(b_out_sum - b_in_sum), 0) from erp_ledger_day_sum
            where store_idx = store and base_day >= to_date(month, 'YYYYMM')
              and base_day < to_date(month, 'YYYYMM') + interval '1 month'
              and exists (select from directory.edm_store_erp where erp_store_idx = store))
    from os_master
    where store_idx = store and sal_ymd between month || '01' and month || '31' and clr_cd is distinct from '04';
end;
