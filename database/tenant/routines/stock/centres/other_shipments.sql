-- Goods that left a store without a bill, and their materials by the recipes of head office.

-- The goods of a store that an other shipment can name.
create function shippable_goods(store text) returns setof pi_master language sql stable
begin atomic
    select g.* from pi_master g join directory.ecm_store_info s using (store_idx)
    where g.store_idx = store and g.virtual = 'N' and g.use_yn = 'Y'
      and exists (select from recipe_use r where r.brand_idx = s.brand_idx and r.prod_cd = g.prod_cd);
end;

-- Stores an other shipment from its work lines. The result is 1, or 0 for a voucher that is no longer registered.
create function fn_erp_pos_etc_sale(arg_reg_mode text, arg_reg_type text, arg_store_idx text, inout arg_jeonpyo_idx text,
                                    arg_group_idx text, arg_user text, arg_sale_type text, arg_sale_date text,
                                    arg_sale_note text, out result integer)
language plpgsql set search_path from current as $$
begin
    if arg_reg_mode = 'INSERT' then
        arg_jeonpyo_idx := sql_get_seq('E', 'ERPPOSETCSALEWORK', 5);
        insert into erp_pos_etc_sale (jeonpyo_idx, store_idx, jeonpyo_state, reg_date)
        values (arg_jeonpyo_idx, arg_store_idx, 'Y', sysdate());
    end if;
    update erp_pos_etc_sale
    set reg_type = arg_reg_type, sale_type = arg_sale_type, sale_date = arg_sale_date::date, note_text = arg_sale_note,
        upd_date = sysdate(), upd_user = arg_user,
        (money_sum, tax_sum, total_sum) = (
            select coalesce(sum(sal_amt), 0), coalesce(sum(sal_vat), 0), coalesce(sum(sal_tot_amt), 0)
            from erp_pos_etc_sale_list_temp where group_idx = arg_group_idx)
    where jeonpyo_idx = arg_jeonpyo_idx and store_idx = arg_store_idx and jeonpyo_state = 'Y';
    result := found::integer;
    if result = 0 then return; end if;

    delete from erp_pos_etc_sale_recipe where jeonpyo_idx = arg_jeonpyo_idx;
    delete from erp_pos_etc_sale_list where jeonpyo_idx = arg_jeonpyo_idx;
    insert into erp_pos_etc_sale_list (jeonpyo_list_idx, jeonpyo_idx, prod_cd, qty, sal_danga, sal_amt, sal_vat, sal_tot_amt,
                                       tax_sw, pur_amt, pur_vat, pur_tot_amt)
    select coalesce(jeonpyo_list_idx, sql_get_seq('I', 'ERPPOSETCSALEWORK', 5)), arg_jeonpyo_idx, prod_cd, qty, sal_danga,
           sal_amt, sal_vat, sal_tot_amt, tax_sw, pur_amt, pur_vat, pur_tot_amt
    from erp_pos_etc_sale_list_temp where group_idx = arg_group_idx;

    -- sal_danga is the material in one dish; the purchase prices are for one dish too.
    insert into erp_pos_etc_sale_recipe (jeonpyo_list_idx, jaje_code, jeonpyo_idx, prod_cd, sal_tot_qty, recipe_qty, sal_danga,
                                         sal_amt, sal_vat, sal_tot_amt, tax_sw, pur_amt, pur_vat, pur_tot_amt)
    select l.jeonpyo_list_idx, r.jaje_code, l.jeonpyo_idx, l.prod_cd, l.qty * r.used_qty, r.used_qty, dish,
           sale.money, sale.tax, sale.total, m.tax_sw, cost.money, cost.tax, cost.total
    from erp_pos_etc_sale_list l
    join directory.ecm_store_info s on s.store_idx = arg_store_idx
    join directory.ecm_brand b using (brand_idx)
    join recipe_use r using (brand_idx, prod_cd)
    left join ecm_jaje_master m using (franchise_idx, jaje_code)
    left join store_material_prices(arg_store_idx) p using (jaje_code)
    cross join lateral (select round(r.used_qty * coalesce(p.unit_price, 0), 6)) d (dish)
    cross join lateral split_tax(dish * l.qty, m.tax_sw in ('0', '2'), false) sale
    cross join lateral split_tax(round(r.used_qty * net_unit_price(m.buy_price1, m.release_weight, m.tax_sw), 6),
                                 m.tax_sw in ('0', '2'), false) cost
    where l.jeonpyo_idx = arg_jeonpyo_idx;
end $$;
