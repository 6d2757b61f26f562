-- 강남점 counts every month; the last month is still to be closed.
insert into erp_store_sale_silsa_close
select r.*
from chain cross join shop
join login on login.owner = shop.store_idx and kind = '2' and code = 'STORE1'
cross join lateral (select distinct to_char(today - make_interval(months => ago), 'YYYY') from generate_series(0, 3) ago) y (year)
cross join lateral jsonb_populate_record(null::erp_store_sale_silsa_close, (
    select jsonb_build_object('store_idx', shop.store_idx, 'base_year', year)
           || jsonb_object_agg('close_yn_' || mm, case when is_closed then 'Y' else 'N' end)
           || jsonb_object_agg('reg_date_' || mm, case when is_closed then to_date(year || mm || '26', 'YYYYMMDD') end)
           || jsonb_object_agg('reg_user_' || mm, case when is_closed then us_idx end)
    from generate_series(1, 12) n, to_char(n, 'FM00') mm,
         lateral (select year || mm < to_char(today - interval '1 month', 'YYYYMM')) o (is_closed))) r;

insert into erp_store_sale_silsa
select r.*
from (select jsonb_build_object('store_idx', store_idx, 'base_year', to_char(day, 'YYYY'), 'jaje_code', jaje_code)
             || jsonb_object_agg('unit_' || mm, 'R') || jsonb_object_agg('qty_' || mm, boxes)
             || jsonb_object_agg('money_' || mm, boxes * price)
      from chain, shop, article, generate_series(1, 3) ago,
           lateral (select today - make_interval(months => ago), 2 + (ago + article.no) % 4) d (day, boxes), to_char(day, 'MM') mm
      where shop.no = 1 and article.franchise = 1 and article.name in ('누리된장', '신동진쌀', '묵은지', '무', '돼지 앞다리살')
      group by store_idx, to_char(day, 'YYYY'), jaje_code) c (counts),
     jsonb_populate_record(null::erp_store_sale_silsa, counts) r;

-- 강남역점 offers it a box, and waits for its word.
insert into erp_store_transfer_list
    (transfer_list_idx, transfer_idx, jaje_code, jaje_qty, unit_qty, release_price, tax_sw, buy_price1, money_sum, tax_sum,
     total_sum)
select pg_temp.idx('I', today - 1, 92002), pg_temp.idx('I', today - 1, 92001), jaje_code, 1, 1, price, tax, buy, s.*
from chain, article, split_tax(price, tax = '0', tax = '2') s (money, vat, total)
where franchise = 1 and name = '묵은지';
insert into erp_store_transfer
    (transfer_idx, store_idx, to_store_idx, jeonpyo_state, trans_date, center_idx, money_sum, tax_sum, total_sum, reg_date,
     reg_id, upd_date, upd_id)
select transfer_idx, login.owner, shop.store_idx, 'Y', today - 1, article.centre, money_sum, tax_sum, total_sum,
       today - 1 + time '15:10', us_idx, today - 1 + time '15:12', us_idx
from chain, shop, login, erp_store_transfer_list join article using (jaje_code)
where shop.no = 1 and login.code = 'STORE2' and article.franchise = 1 and transfer_idx = pg_temp.idx('I', today - 1, 92001);

-- It has used more of one material than it ever got.
insert into erp_store_goods_day_sum (store_idx, jaje_code, base_day, chulgo_qty, chulgo_sum)
select store_idx, jaje_code, today - 34, weight * 60, price * 60
from chain, shop, article where shop.no = 1 and article.franchise = 1 and article.name = '깐마늘';
