-- What stores do with materials: transfers, other shipments, production, and what they buy for themselves.

-- Every fourth day one store helps out another; the last transfers are not completed.
create temp table transfer as
select pg_temp.idx('I', day, 90000 + n) as idx, n, sender.store_idx as sender, receiver.store_idx as receiver, day,
       us_idx, case n when 0 then 'N' when 1 then 'Y' else 'A' end as state
from chain, generate_series(0, 5) n join shop sender on sender.no = 1 + n % 3
join shop receiver on receiver.no = 2 + n % 3 join login on login.owner = sender.store_idx and kind = '2'
cross join lateral (select today - n * 4 as day) d;
insert into erp_store_transfer_list
    (transfer_list_idx, transfer_idx, jaje_code, jaje_qty, unit_qty, release_price, tax_sw, buy_price1, buy_price2,
     unit_gubun, money_sum, tax_sum, total_sum)
select concat(left(idx, 7), 90000 + n * 10 + no % 10), idx, jaje_code, weight * 2, 2, price, tax, buy, buy, 'R', s.*
from transfer join article on franchise = 1 and name in ('누리된장', '신동진쌀')
cross join lateral split_tax(price * 2, tax = '0', tax = '2') s (money, tax_sum, total);
insert into erp_store_transfer
    (transfer_idx, store_idx, to_store_idx, jeonpyo_state, trans_date, center_idx, money_sum, tax_sum, total_sum,
     reg_date, reg_id, upd_date, upd_id)
select idx, sender, receiver, state, day, '001', sum(money_sum), sum(tax_sum), sum(total_sum), day + time '16:00',
       us_idx, day + time '16:00', us_idx
from transfer join erp_store_transfer_list on transfer_idx = idx group by idx, sender, receiver, state, day, us_idx;

-- Goods that left a store without a bill, with the materials in them.
create temp table shipment as
select pg_temp.idx('E', today - n * 3, 94000 + n) as idx, n, store_idx, shop.brand, today - n * 3 as day, us_idx,
       case when n < 2 then 'Y' else 'A' end as state, (array['S', 'R', 'C', 'X', 'I', 'D', 'L'])[1 + n % 7] as type
from chain, generate_series(0, 8) n join shop on shop.no = 1 + n % 2 * 5
join login on login.owner = store_idx and kind = '2';
insert into erp_pos_etc_sale
    (jeonpyo_idx, store_idx, sale_type, sale_date, reg_type, jeonpyo_state, confirm_date, money_sum, tax_sum,
     total_sum, note_text, reg_date, upd_date, upd_user)
select idx, store_idx, type, day, 'ERP', state, case state when 'A' then day end, s.*, '마감 점검', day + time '21:30',
       day + time '21:30', us_idx
from shipment join menu on menu.brand = shipment.brand and rank = 1
cross join lateral split_tax(price * 2, false, true) s (money, tax_sum, total);
insert into erp_pos_etc_sale_list
    (jeonpyo_list_idx, jeonpyo_idx, prod_cd, qty, sal_danga, sal_amt, sal_vat, sal_tot_amt, tax_sw, pur_amt,
     pur_vat, pur_tot_amt)
select replace(idx, 'E', 'I'), idx, prod_cd, 2, price, s.*, tax, 0, 0, 0
from shipment join menu on menu.brand = shipment.brand and rank = 1
cross join lateral split_tax(price * 2, false, true) s (money, tax_sum, total);
insert into erp_pos_etc_sale_recipe
    (jeonpyo_list_idx, jaje_code, jeonpyo_idx, prod_cd, sal_tot_qty, recipe_qty, sal_danga, sal_amt, sal_vat,
     sal_tot_amt, tax_sw, pur_amt, pur_vat, pur_tot_amt)
select replace(idx, 'E', 'I'), jaje_code, idx, prod_cd, qty * 2, qty, round(cost), round(cost * qty * 2), 0,
       round(cost * qty * 2), '1', 0, 0, 0
from shipment join menu using (brand) join recipe using (brand, prod_cd) where rank = 1;

-- Dated recipes, and what a store produced by them.
insert into erp_jaje_recipe_group (group_idx, store_idx, prod_cd, jaje_code, used_qty, used_money)
select pg_temp.idx('I', today - 60, 1), brand_idx, prod_cd, jaje_code, qty, round(cost * qty, 2)
from recipe join brand on brand.no = brand, chain;
insert into erp_jaje_recipe_product_plan (store_idx, base_day, prod_cd, product_qty, discard_qty)
select store_idx, today - n, prod_cd, 20 + n, n % 3
from shop join goods_code using (brand), generate_series(0, 6) n, chain
where shop.no = 1 and name in ('떡갈비', '고등어구이');
insert into erp_jaje_recipe_product
    (ejrp_idx, store_idx, base_day, recipe_group_idx, product_qty, discard_qty, prod_cd, chulgo_qty, bipgo_qty)
select pg_temp.idx('I', base_day, 95000 + prod_cd::integer), store_idx, base_day, pg_temp.idx('I', today - 60, 1),
       product_qty, discard_qty, prod_cd, product_qty, 0
from erp_jaje_recipe_product_plan, chain;

-- Each open store buys some things from the market: classes, suppliers, materials, prices, recipes.
create temp table buyer as select store_idx, no as shop, brand from shop where closed is null and no <= 12;
insert into erp_material_class_input
    (store_idx, mat_class_l1_cd, mat_class_m1_cd, mat_class_s1_cd, mat_class_name, mat_class_use_yn)
select store_idx, l, m, '0000', name, 'Y'
from buyer,
     (values ('0001', '0000', '식재료'), ('0001', '0001', '채소류'), ('0002', '0000', '소모품'), ('0002', '0001', '주방용품')) c (l, m, name);
insert into erp_company_input
    (store_idx, com_in_cd, com_in_name, com_in_ceo_name, com_in_business_license, com_in_business_kind,
     com_in_business_type, com_in_business_condition, com_in_responsibility, com_in_responsibility_tel, com_in_tel,
     com_in_date, com_in_use_yn)
select store_idx, code, name, pg_temp.person(shop * 10 + code::integer + 7000),
       '999-88-0' || 7000 + shop * 10 + code::integer, '1', '소매', '식품',
       pg_temp.person(shop * 10 + code::integer + 7100), pg_temp.phone('010', shop * 10 + code::integer),
       pg_temp.phone('02', shop * 10 + code::integer), (today - 250)::text, 'Y'
from buyer, chain, (values ('0001', '새벽시장 채소'), ('0002', '한길주방')) c (code, name);
create temp table ware (code text, name text, l text, company text, cost integer, tax text);
insert into ware values
    ('0001', '대파', '0001', '0001', 3500, '3'), ('0002', '애호박', '0001', '0001', 2200, '3'),
    ('0003', '두부', '0001', '0001', 1800, '3'), ('0004', '주방세제', '0002', '0002', 9900, '2'),
    ('0005', '행주', '0002', '0002', 7700, '2');
insert into erp_barcode_information
    (store_idx, bar_kind, bar_name, bar_top, bar_height, bar_mat_yn, bar_mat_x, bar_mat_y, bar_sale_x, bar_sale_y,
     bar_consumer_x, bar_consumer_y, bar_line_yn, bar_line_x, bar_left, bar_modul, bar_mat_fontsize, bar_sale_yn,
     bar_consumer_yn)
select store_idx, '01', '기본 라벨', 0, 0, 1, 0, 0, 0, 0, 0, 0, 1, 0, 0, 1, 9, 1, 1 from shop on conflict do nothing;
insert into erp_material_input
    (store_idx, mat_in_cd, mat_in_name, mat_in_class_l1_cd, mat_in_class_m1_cd, mat_in_class_s1_cd, mat_in_standard,
     mat_in_purchase_unit, mat_in_purchase_weight, mat_in_weight_unit, mat_in_purchase_money, mat_in_tax_division,
     mat_in_sale_money, mat_in_management_cd, mat_in_barcode, mat_in_date, mat_in_valid_date, mat_in_country,
     mat_in_stock_yn, mat_in_propriety_stock, mat_in_last_date, mat_in_consumer_money, mat_in_bar_kind, prodcd,
     mat_in_use_yn)
select store_idx, code, name, l, '0001', '0000', '1개', '01', 1, '01', cost, tax, cost * 2, code,
       'S' || shop || code, (today - 240)::text, 7, '국내산', 'Y', 10, (today - 100)::text, cost * 2.2, '01', null, 'Y'
from buyer, ware, chain;
insert into erp_material_cost_input
    (store_idx, mc_in_cd, mc_mat_cd, mc_com_cd, mc_acc_cd, mc_mat_pu_cost, mc_in_date, mc_in_use_yn)
select store_idx, code::integer * 2 + step - 1, code, company, step, cost - 200 + step * 100,
       (today - 200 + step * 100)::text, 'Y'
from buyer, ware, generate_series(1, 2) step, chain;
insert into erp_recipe_input
    (store_idx, re_in_cd, re_prod_cd, re_mat_cd, re_amount, re_rate, re_in_date, re_in_use_yn)
select store_idx, code::integer, '000001', code, 0.1 * code::integer, 100, (today - 200)::text, 'Y'
from buyer, ware, chain where company = '0001';

-- Weekly orders to them; the newest is still expected, one older came in short, one was partly returned.
create temp table shopping as
select store_idx, shop, company, back, today - back as day,
       pg_temp.idx('I', today - back, 96000 + shop * 10 + company::integer) as idx
from buyer, chain, (values ('0001'), ('0002')) c (company), generate_series(1, 22, 7) back;
create temp table shopping_line as
select s.*, row_number() over (partition by s.store_idx, idx order by code)::integer as n, code, cost, tax,
       4 + back % 5 as qty,
       case when back = 8 and code = '0001' then 3 when back = 1 then 0 else 4 + back % 5 end as came, u.*
from shopping s join ware using (company)
cross join lateral split_tax(cost * (4 + back % 5), tax = '1', tax = '2') u (money, tax_sum, total);
insert into erp_order_in_master
    (store_idx, or_statement_cd, or_m_com_cd, or_m_in_date, or_m_date, or_m_money, or_m_tax, or_m_sum,
     or_m_sale_money, or_m_sale_tax, or_m_sale_sum, or_m_state)
select store_idx, idx, company, (day + 1)::text, day + time '22:00', sum(money), sum(tax_sum), sum(total), 0, 0, 0,
       case back when 1 then '발주완료' else '입고완료' end
from shopping_line group by store_idx, idx, company, day, back;
insert into erp_order_in_client
    (store_idx, or_statement_cd, or_c_cd, or_c_mat_cd, or_c_standard, or_c_unit, or_c_cost, or_c_quamtity,
     or_c_money, or_c_tax, or_c_sum)
select store_idx, idx, n, code, '1개', '01', cost, qty, money, tax_sum, total from shopping_line;
insert into erp_stockin_master
    (store_idx, st_statement_cd, st_m_com_cd, st_m_date, st_m_money, st_m_tax, st_m_sum, st_or_statement_cd)
select store_idx, idx, company, (day + 1)::text, sum(u.money), sum(u.tax_sum), sum(u.total), idx
from shopping_line l
cross join lateral split_tax(cost * came, l.tax = '1', l.tax = '2') u (money, tax_sum, total)
where back > 1
group by store_idx, idx, company, day;
insert into erp_stockin_client
    (store_idx, st_statement_cd, st_c_cd, st_c_mat_cd, st_c_standard, st_c_unit, st_c_cost, st_c_quamtity,
     st_c_money, st_c_tax, st_c_sum, st_or_statement_cd)
select store_idx, idx, n, code, '1개', '01', cost, came, u.*, idx
from shopping_line l
cross join lateral split_tax(cost * came, l.tax = '1', l.tax = '2') u (money, tax_sum, total)
where back > 1;
insert into erp_yet_stockin_client
    (store_idx, yet_statement_cd, yet_c_cd, yet_c_mat_cd, yet_c_standard, yet_c_unit, yet_c_cost, yet_c_quamtity,
     yet_c_money, yet_c_tax, yet_c_sum, yet_or_statement_cd, yet_state, yet_m_com_cd, yet_m_in_date, yet_m_date,
     yet_create_date)
select store_idx, idx, n, code, '1개', '01', cost, qty - came, u.*, idx,
       (array['미입고등록', '입고완료', '반송완료'])[1 + shop % 3], company, day::text, (day + 1)::text, (day + 1)::text
from shopping_line l
cross join lateral split_tax(cost * (qty - came), l.tax = '1', l.tax = '2') u (money, tax_sum, total)
where back > 1 and came < qty
on conflict do nothing;
insert into erp_return_in_master
    (store_idx, re_statement_cd, re_m_com_cd, re_m_date, re_m_money, re_m_tax, re_m_sum, re_m_state, re_m_bigo)
select store_idx, concat(left(idx, 7), right(idx, 5)::integer + 1000), company, (day + 2)::text, cost, 0, cost,
       case when back > 10 then '반품확정' else '반품준비' end, '시든 채소'
from shopping_line where code = '0002' and back > 1;
insert into erp_return_in_client
    (store_idx, re_statement_cd, re_c_cd, re_c_mat_cd, re_c_standard, re_c_unit, re_c_cost, re_c_quamtity,
     re_c_money, re_c_tax, re_c_sum)
select store_idx, concat(left(idx, 7), right(idx, 5)::integer + 1000), 1, code, '1개', '01', cost, 1, cost, 0, cost
from shopping_line where code = '0002' and back > 1;
do $$
declare
    voucher record;
    materials integer;
begin
    for voucher in select store_idx, st_statement_cd as key, st_m_date::date as day, '자재입고' as work from erp_stockin_master
                   union all select store_idx, re_statement_cd, re_m_date::date, '반품입고' from erp_return_in_master
                   order by day, key loop
        call erp_material_save_roof(voucher.store_idx, voucher.key, voucher.work, materials);
        update erp_material_management set mana_date = voucher.day + time '09:00'
        where store_idx = voucher.store_idx and mana_bigo = voucher.key;
    end loop;
end $$;

-- The dishes produced and sold took materials out of the stores.
do $$
declare
    today constant date := (select today from chain);
    stores constant text[] := array(select store_idx from shop where brand in (select brand from recipe));
    produced constant material_issue[] := array(
        select (store_idx, base_day, jaje_code, product_qty, product_sum)::material_issue from produced_material);
begin
    call issue_materials(produced);
    call post_recipe_issues(stores, today - 32, today);
end $$;
