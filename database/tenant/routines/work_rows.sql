-- Work rows of the entry dialogs: quantities and amounts follow what the user types, changes are marked.

-- Order lines, and the materials that a picker offers for them. Inserted rows bring their own amounts.
create function follow_order_quantity() returns trigger language plpgsql set search_path from current as $$
declare
    is_line constant boolean := tg_table_name = 'erp_store_balju_list_temp';
    price_follows_unit boolean := true;
    weight numeric;
begin
    if is_line then
        if new.deleting_yn = 'Y' then
            new.jaje_qty := 0;
            new.money_sum := 0;
            new.tax_sum := 0;
            new.total_sum := 0;
            return new;
        end if;
        weight := new.release_weight;
    else
        select m.release_weight into weight from ecm_jaje_master m
        where m.franchise_idx = new.franchise_idx and m.jaje_code = new.jaje_code;
        -- 'X': offered for a purchase, where the price is agreed with the supplier.
        price_follows_unit := new.chulgodanga_type is distinct from 'X';
    end if;

    if price_follows_unit and new.unit_gubun <> old.unit_gubun and new.release_price = old.release_price then
        new.release_price := case new.unit_gubun
            when 'W' then new.release_price / known_weight(weight)
            else trim_scale(round(new.release_price * known_weight(weight), 8))
        end;
    end if;
    if new.jaje_qty is not distinct from old.jaje_qty then
        new.jaje_qty := weight_in(new.unit_gubun, new.unit_qty, weight);
    end if;
    if is_line then
        if new.auto_calc = 'N' then return new; end if;
    end if;
    select * into new.money_sum, new.tax_sum, new.total_sum
    from split_tax(new.release_price * new.unit_qty, new.tax_sw = '0', new.tax_sw = '2');
    return new;
end $$;

create trigger amounts before update on erp_store_balju_list_temp for each row
when ((new.unit_qty, new.unit_gubun, new.release_price, new.tax_sw, new.deleting_yn)
      is distinct from (old.unit_qty, old.unit_gubun, old.release_price, old.tax_sw, old.deleting_yn))
execute function follow_order_quantity();

create trigger amounts before update on erp_jaje_master_temp for each row
when ((new.unit_qty, new.unit_gubun, new.release_price, new.tax_sw)
      is distinct from (old.unit_qty, old.unit_gubun, old.release_price, old.tax_sw))
execute function follow_order_quantity();

-- Purchase lines: the dialog converts units itself.
create function follow_purchase_quantity() returns trigger language plpgsql set search_path from current as $$
begin
    select * into new.money_sum, new.tax_sum, new.total_sum
    from split_tax(case when new.deleting_yn = 'Y' then 0 else new.unit_qty * new.release_price end,
                   new.tax_sw = '0', new.tax_sw = '2');
    return new;
end $$;

create trigger amounts_of_new before insert on erp_purchase_order_list_temp for each row
when (new.money_sum is null) execute function follow_purchase_quantity();

create trigger amounts before update on erp_purchase_order_list_temp for each row
when ((new.unit_qty, new.release_price, new.tax_sw, new.deleting_yn)
      is distinct from (old.unit_qty, old.release_price, old.tax_sw, old.deleting_yn))
execute function follow_purchase_quantity();

-- Transfers between stores. Materials of head office carry a franchise and its tax kinds, those of a store
-- don't: they have the store's, and go at their purchase price.
create function follow_transfer_quantity() returns trigger language plpgsql set search_path from current as $$
begin
    select * into new.money_sum, new.tax_sum, new.total_sum
    from split_tax(new.unit_qty * case when new.franchise_idx is null then new.buy_price1 else new.release_price end,
                   new.tax_sw = case when new.franchise_idx is null then '1' else '0' end, new.tax_sw = '2');
    return new;
end $$;

create trigger amounts before insert or update on erp_store_transfer_list_temp for each row
when (new.tax_auto = 'Y') execute function follow_transfer_quantity();
create trigger amounts before insert or update on erp_store_transfer_jaje_temp for each row
when (new.tax_auto = 'Y') execute function follow_transfer_quantity();

-- Other shipments of POS goods: the price is the selling price, with its tax; kind '3' is free of tax.
create function follow_goods_quantity() returns trigger language plpgsql set search_path from current as $$
begin
    select * into new.sal_amt, new.sal_vat, new.sal_tot_amt
    from split_tax(new.qty * new.sal_danga, false, new.tax_sw <> '3');
    return new;
end $$;

create trigger amounts before insert or update on erp_pos_etc_sale_list_temp for each row
when (new.auto_calc = 'Y') execute function follow_goods_quantity();
create trigger amounts before insert or update on erp_pos_etc_sale_pm_temp for each row
execute function follow_goods_quantity();

-- Materials that a store buys itself.
create function follow_material_quantity() returns trigger language plpgsql set search_path from current as $$
begin
    select * into new.money_sum, new.tax_sum, new.total_sum
    from split_tax(new.qty * new.purchase_money, new.tax_division = '1', new.tax_division = '2');
    return new;
end $$;

create trigger amounts before insert or update on erp_material_input_temp for each row
execute function follow_material_quantity();

-- A count is entered once it was typed, even when it equals the book stock.
create function mark_counted() returns trigger language plpgsql as $$
begin
    new.mat_data_change := 'Y';
    return new;
end $$;

create trigger counted before update of silsa_qty on erp_center_mat_temp for each row execute function mark_counted();
create trigger counted before update of silsa_qty on erp_store_jaje_temp for each row execute function mark_counted();
create trigger counted before update of mat_buffer on erp_material_temp for each row execute function mark_counted();

create function mark_changed() returns trigger language plpgsql as $$
begin
    new.is_change := 'Y';
    return new;
end $$;

create trigger changed before update on erp_jajemasterdanga_tmp for each row
when ((new.buy_price1_new, new.release_price1_new, new.release_price2_new)
      is distinct from (old.buy_price1_new, old.release_price1_new, old.release_price2_new))
execute function mark_changed();

create trigger changed before update on erp_jaje_recipe_product_temp for each row
when ((new.product_qty, new.discard_qty) is distinct from (old.product_qty, old.discard_qty))
execute function mark_changed();
