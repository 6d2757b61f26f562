-- What the stock lists of centres and stores stand on.

-- The materials that their filters let through. One without a middle or small class is found under each.
create function stock_materials(franchise text, supplier text, center text, class_1 text, class_2 text, class_3 text,
                                name_part text, barcode text, use_code text)
returns setof classed_material language sql stable
begin atomic
    select m.* from find_materials(franchise, null, class_1, null, null, name_part, use_code, center) m
    where coalesce(m.jaje_l2_cd = class_2, true) and coalesce(m.jaje_l3_cd = class_3, true)
      and (m.barcode_no = barcode or barcode is null)
      and (supplier is null or m.jaje_code in (select p.jaje_code from ecm_jaje_purchase p
                                               where p.franchise_idx = franchise and p.purchase_code = supplier));
end;

-- A weight unit without VAT, from the price of a box.
create function net_unit_price(box_price numeric, release_weight numeric, tax_sw text) returns numeric language sql immutable
return coalesce((select money from split_tax(box_price / known_weight(release_weight), false, tax_sw = '2')), 0);

-- What a store pays for a box of each material, and what a weight unit is booked at.
create function store_material_prices(store text)
returns table (jaje_code text, box_price numeric, unit_price numeric) language sql stable
begin atomic
    select m.jaje_code, p.box_price, net_unit_price(p.box_price, m.release_weight, m.tax_sw)
    from directory.ecm_store_info s
    join directory.ecm_brand b using (brand_idx)
    join ecm_jaje_master m on m.franchise_idx = b.franchise_idx
    left join directory.edm_store_erp e on e.erp_store_idx = s.store_idx
    cross join lateral (select release_price_of(m, e.chulgodanga_type)) p (box_price)
    where s.store_idx = store;
end;

-- Like stock_on; a period that ends before it begins keeps its opening stock, and has no movements.
create function stock_ledger(place text, owner text, first_day date, last_day date)
returns table (jaje_code text, last_qty numeric, ipgo_qty numeric, ipgo_sum numeric, chulgo_qty numeric, chulgo_sum numeric,
               bipgo_qty numeric, bipgo_sum numeric, bchulgo_qty numeric, bchulgo_sum numeric, disuse_qty numeric,
               disuse_sum numeric, pos_etc_sale_qty numeric, pos_etc_sale_sum numeric, trans_in_qty numeric,
               trans_in_sum numeric, trans_out_qty numeric, trans_out_sum numeric, recalc_qty numeric, recalc_sum numeric,
               late_qty numeric)
language sql stable
begin atomic
    select jaje_code, last_qty, ipgo_qty, ipgo_sum, chulgo_qty, chulgo_sum, bipgo_qty, bipgo_sum, bchulgo_qty, bchulgo_sum,
           disuse_qty, disuse_sum, pos_etc_sale_qty, pos_etc_sale_sum, trans_in_qty, trans_in_sum, trans_out_qty,
           trans_out_sum, recalc_qty, recalc_sum, late_qty
    from stock_on(place, owner, first_day, last_day)
    union all
    select jaje_code, last_qty, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, last_qty
    from stock_on(place, owner, first_day, first_day) where first_day > last_day;
end;

-- For the lines of transfers.
create function transfer_materials(store text)
returns table (jaje_code text, jaje_name text, jaje_l1_nm text, unit_name text, standard_type text) language sql stable
begin atomic
    select m.jaje_code, m.jaje_name, m.jaje_l1_nm, m.release_unit, m.standard_type
    from directory.ecm_store_info s
    join directory.ecm_brand b using (brand_idx)
    join classed_material m on m.franchise_idx = b.franchise_idx
    where s.store_idx = store;
end;
