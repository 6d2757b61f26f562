-- Today three vehicles are loaded, for both brands, and a return is confirmed. Two stores have ordered in each of the
-- last 13 months.
create temp table shipments_line as
select v.*, store_idx, shop.centre, course, jaje_code, tax, buy, line_price, s.*,
       pg_temp.idx('I', day - 1, 91800 + v.shop + is_return::integer * 10) as idx,
       qty * case v.unit when 'R' then weight else 1 end as jaje_qty,
       row_number() over (partition by day order by v.shop, is_return, jaje_code, v.unit) as n
from (select shop, today as day, 'A' as state, name, unit, qty, is_return
      from chain, (values (2, '묵은지', 'R', 1, false), (2, '묵은지', 'W', 2.5, false), (2, '누리된장', 'R', 1, false),
                          (3, '묵은지', 'R', 2, false), (3, '무', 'R', 2, false), (3, '무', 'R', 1, true),
                          (6, '쌀떡볶이떡', 'R', 2, false), (6, '사이다 캔', 'R', 1, false)) l (shop, name, unit, qty, is_return)
      union all
      select shop, (date_trunc('month', today) - back * interval '1 month')::date + shop, 'C', name, 'R', 1 + back % 2, false
      from chain, generate_series(1, 13) back, (values (2, '무'), (2, '냉면육수'), (6, '라면사리')) l (shop, name)) v
join shop on shop.no = v.shop
join article on article.franchise = 1 and article.name = v.name
cross join lateral (select case v.unit when 'R' then price else price / weight end as line_price) p
cross join lateral split_tax(qty * line_price, tax = '0', tax = '2') s (money, tax_sum, total);

insert into erp_store_balju
    (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date, chulgo_date, center_code, group_idx,
     baesong_idx, gubun, jeonpyo_option, money_sum, tax_sum, total_sum, confirm_date, ipgo_date, reg_id, reg_date,
     upd_id, upd_date)
select idx, idx, store_idx, state, 'A', day - 1 + time '16:00', day, l.centre, 'G' || substr(idx, 2), course, 'GROUP',
       'A', sum(money), sum(tax_sum), sum(total), day - 1, case state when 'C' then day + time '10:40' end, us_idx,
       day - 1 + time '16:00', us_idx, day - 1 + time '17:00'
from shipments_line l, login where login.code = 'HEAD' and not is_return
group by idx, store_idx, state, day, l.centre, course, us_idx;
insert into erp_store_balju_list
    (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw, buy_price1,
     buy_price2, money_sum, tax_sum, total_sum)
select concat(left(idx, 7), 91820 + n), idx, jaje_code, unit, qty, jaje_qty, line_price, tax, buy, buy, money, tax_sum, total
from shipments_line where not is_return;

insert into erp_store_banpum
    (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date, chulgo_date, ipgo_date, confirm_date,
     note, center_code, money_sum, tax_sum, total_sum, reg_id, reg_date, upd_id, upd_date)
select idx, idx, store_idx, state, 'A', day - 1 + time '16:00', day, day, day, '반품 요청', l.centre, money, tax_sum, total,
       us_idx, day - 1 + time '16:00', us_idx, day
from shipments_line l, login where login.code = 'HEAD' and is_return;
insert into erp_store_banpum_list
    (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw, buy_price1,
     buy_price2, money_sum, tax_sum, total_sum, minor_cd)
select concat(left(idx, 7), 91820 + n), idx, jaje_code, unit, qty, jaje_qty, line_price, tax, buy, buy, money, tax_sum,
       total, '04'
from shipments_line where is_return;
