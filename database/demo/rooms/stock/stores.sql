-- 강남점 and 강남역점 buy their drinks themselves, and their tills use them up.

create temp table bottle as
select store_idx, shop.no as shop, b.*, prod_cd, price
from shop, (values ('0101', '소주', 1500), ('0102', '병맥주', 1900), ('0103', '사이다', 800)) b (code, name, cost)
join goods_code g on g.brand = 1 and g.name = b.name
where shop.no <= 2;

insert into erp_material_class_input (store_idx, mat_class_l1_cd, mat_class_m1_cd, mat_class_s1_cd, mat_class_name, mat_class_use_yn)
select distinct store_idx, '0003', m, s, c.name, 'Y'
from bottle, (values ('0000', '0000', '주류·음료'), ('0001', '0000', '병제품'), ('0001', '0001', '냉장')) c (m, s, name);
insert into erp_company_input (store_idx, com_in_cd, com_in_name, com_in_business_kind, com_in_date, com_in_use_yn)
select distinct store_idx, '0003', '한강주류', '2', (today - 90)::text, 'Y' from bottle, chain;
insert into erp_material_input
    (store_idx, mat_in_cd, mat_in_name, mat_in_class_l1_cd, mat_in_class_m1_cd, mat_in_class_s1_cd, mat_in_standard,
     mat_in_purchase_unit, mat_in_purchase_weight, mat_in_weight_unit, mat_in_purchase_money, mat_in_tax_division,
     mat_in_sale_money, mat_in_barcode, mat_in_date, mat_in_stock_yn, mat_in_propriety_stock, mat_in_last_date,
     mat_in_consumer_money, mat_in_bar_kind, prodcd, mat_in_use_yn)
select store_idx, code, name, '0003', '0001', '0001', '1병', '01', 1, '01', cost, '2', price, 'S' || shop || code,
       (today - 90)::text, 'Y', 40, (today - 90)::text, price, '01', prod_cd, 'Y'
from bottle, chain;

-- A delivery twelve days ago and one today, of which a crate of 소주 is still missing.
do $$
declare
    delivery record;
begin
    for delivery in select distinct store_idx, back, (today - back)::text as day, pg_temp.idx('I', today - back, 98000 + shop) as key
                    from bottle, chain, unnest(array[12, 0]) back order by back desc loop
        insert into erp_order_work_client
            (or_work_cd, or_statement_cd, store_idx, or_c_cd, or_c_mat_cd, or_c_standard, or_c_unit, or_c_cost, or_c_quamtity,
             or_c_money, or_c_tax, or_c_sum, or_c_sale_cost)
        select 'demo', delivery.key, store_idx, code::integer - 100, code, '1병', '01', cost, 120, a.*, price
        from bottle, store_material_amounts(store_idx, code, cost * 120) a where store_idx = delivery.store_idx;
        call save_store_order('demo', delivery.store_idx, delivery.key, '0003', delivery.day, null);
        update erp_order_in_master set or_m_date = delivery.day::date where or_statement_cd = delivery.key;
        update erp_order_work_client
        set or_c_quamtity = 100,
            (or_c_money, or_c_tax, or_c_sum) = (select * from store_material_amounts(store_idx, or_c_mat_cd, or_c_cost * 100))
        where or_work_cd = 'demo' and or_c_mat_cd = '0101' and delivery.back = 0;
        call save_store_receipt('demo', delivery.store_idx, delivery.key, '0003', delivery.day, null);
        update erp_material_management set mana_date = delivery.day::date where mana_bigo = delivery.key;
        delete from erp_order_work_client where or_work_cd = 'demo';
    end loop;

    -- The sales of the day before yesterday were never booked.
    for delivery in select distinct store_idx, today from bottle, chain loop
        call post_store_material_sales(delivery.store_idx, delivery.today - 12, delivery.today - 3);
        call post_store_material_sales(delivery.store_idx, delivery.today - 1, delivery.today);
    end loop;
end $$;

insert into erp_store_transfer_s_list
    (transfer_list_idx, transfer_idx, jaje_code, jaje_qty, unit_qty, release_price, tax_sw, buy_price1, money_sum, tax_sum, total_sum)
select pg_temp.idx('I', today - n, 98000 + code::integer), pg_temp.idx('I', today - n, 98000), prod_cd, 2 + n, 2 + n, price, '2', cost, a.*
from bottle, chain, generate_series(0, 2) n, split_tax(cost * (2 + n), false, true) a where shop = 1;
insert into erp_store_transfer_s
    (transfer_idx, store_idx, to_store_idx, jeonpyo_state, trans_date, money_sum, tax_sum, total_sum, reg_date, reg_id)
select transfer_idx, (select store_idx from shop where no = 1), (select store_idx from shop where no = 2),
       (array['N', 'Y', 'A'])[1 + n], today - n, sum(money_sum), sum(tax_sum), sum(total_sum), today - n,
       (select us_idx from login where code = 'HEAD')
from chain, generate_series(0, 2) n, erp_store_transfer_s_list
where transfer_idx = pg_temp.idx('I', today - n, 98000)
group by transfer_idx, n, today;
