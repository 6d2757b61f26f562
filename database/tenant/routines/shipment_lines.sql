-- What head office ships to stores and takes back: the lines of orders, and of returns with sign -1 and negative
-- figures, also those of a group's members (`home`). `is_confirmed` is what most reports count, by chulgo_date.
create view shipment_line as
select v.home, v.sign, v.sign < 0 as is_return, v.balju_idx, v.balju_list_idx, v.jeonpyo_code, v.jeonpyo_kind,
       v.jeonpyo_state, v.jeonpyo_state in ('A', 'B', 'C') as is_confirmed,
       b.franchise_idx, s.brand_idx, v.store_idx, v.center_code, v.baesong_idx,
       v.balju_date, v.confirm_date, v.chulgo_date, v.ipgo_date,
       v.jaje_code, v.unit_gubun, v.tax_sw, v.release_price, v.buy_price1,
       signed(sign, v.unit_qty) as unit_qty,
       signed(sign, v.jaje_qty) as jaje_qty,
       signed(sign, case v.unit_gubun when 'R' then v.unit_qty when 'W' then v.jaje_qty / weight end) as box_qty,
       signed(sign, v.money_sum) as money_sum,
       signed(sign, v.tax_sum) as tax_sum,
       signed(sign, v.total_sum) as total_sum,
       signed(sign, cost) as cost,
       -- By the tax kind that the material has now, not the line's.
       with_tax(signed(sign, cost), m.tax_sw = '0') as cost_with_vat
from (select home, 1 as sign, balju_idx, balju_list_idx, jeonpyo_code, jeonpyo_kind, jeonpyo_state, store_idx, center_code,
             baesong_idx, balju_date, confirm_date, chulgo_date, ipgo_date, jaje_code, unit_gubun, tax_sw, release_price,
             buy_price1, unit_qty, jaje_qty, l.money_sum, l.tax_sum, l.total_sum
      from erp_store_balju_all join erp_store_balju_list_all l using (home, balju_idx)
      union all
      select home, -1, balju_idx, balju_list_idx, jeonpyo_code, jeonpyo_kind, jeonpyo_state, store_idx, center_code,
             null, balju_date, confirm_date, chulgo_date, ipgo_date, jaje_code, unit_gubun, tax_sw, release_price,
             buy_price1, unit_qty, jaje_qty, l.money_sum, l.tax_sum, l.total_sum
      from erp_store_banpum_all join erp_store_banpum_list_all l using (home, balju_idx)) v
left join directory.ecm_store_info s on s.store_idx = v.store_idx
left join directory.ecm_brand b on b.brand_idx = s.brand_idx
left join ecm_jaje_master_all m on m.franchise_idx = b.franchise_idx and m.jaje_code = v.jaje_code
cross join lateral (select box_weight(m.release_weight)) w (weight)
cross join lateral (select case v.unit_gubun when 'R' then v.buy_price1 * v.unit_qty
                                             when 'W' then v.buy_price1 * v.jaje_qty / weight end) c (cost);

-- Profit in percent of sales; without sales -1, 0 or 1 says which way it went.
create function profit_rate(sales numeric, cost numeric) returns numeric language sql immutable parallel safe
return case when sales = 0 then -sign(cost) else (sales - cost) * 100 / sales end;
