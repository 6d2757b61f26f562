-- What happens to saved orders, besides their moves from state to state.

-- False when the order has left the state that the user saw. What head office deletes is kept in the archive.
create function delete_order(voucher text, seen_state text, user_idx text, archives boolean) returns boolean
language plpgsql set search_path from current as $$
begin
    if not move_voucher(current_schema(), 'erp_store_balju', 'balju_idx', voucher, seen_state, seen_state, user_idx, '{}') then
        return false;
    end if;
    if archives then
        insert into erp_store_balju_delete
        select a.* from erp_store_balju o,
             jsonb_populate_record(null::erp_store_balju_delete, to_jsonb(o) || '{"restore_yn": "N"}') a
        where o.balju_idx = voucher;
        insert into erp_store_balju_list_delete select * from erp_store_balju_list where balju_idx = voucher;
    end if;
    delete from erp_store_balju where balju_idx = voucher;
    delete from erp_store_balju_list where balju_idx = voucher;
    return true;
end $$;

-- Gives today's prices to those of the orders that are not confirmed yet, and returns how many lines changed.
-- The orders get a new `group_idx`: a dialog that still holds the old prices can't save them back.
create function reprice_orders(vouchers text[], franchise text, user_idx text) returns integer
language plpgsql set search_path from current as $$
declare
    run constant text := sql_get_seq('G', 'ERPSTOREBALJUTEMP', 5);
    held constant text[] := array(select balju_idx from erp_store_balju
                                  where balju_idx = any(vouchers) and jeonpyo_state in ('N', 'Y')
                                  order by balju_idx for update);
    changed integer;
begin
    with repriced as (
        select l.*, p.price, m.tax_sw as kind, k.buy1, k.buy2, a.money, a.tax
        from erp_store_balju o
        join erp_store_balju_list l using (balju_idx)
        join directory.edm_store_erp e on e.erp_store_idx = o.store_idx
        join ecm_jaje_master m on m.franchise_idx = franchise and m.jaje_code = l.jaje_code
        -- Gifts and discounts keep to the prices of their kind, as when they were entered.
        cross join lateral (
            select case when o.jeonpyo_kind = 'H' then '6'
                        when o.jeonpyo_kind = 'I' then case e.operate_gubun when '가맹' then '7' else '8' end
                        else e.chulgodanga_type end,
                   case o.jeonpyo_kind when 'H' then 0 when 'I' then m.buy_price2 else m.buy_price1 end,
                   case o.jeonpyo_kind when 'H' then 0 when 'I' then m.buy_price1 else m.buy_price2 end
        ) k (price_column, buy1, buy2)
        -- What has no price today keeps the one that was typed for it. Gifts may cost nothing.
        cross join lateral (
            select coalesce(trunc(
                nullif(release_price_of(m, k.price_column), case when o.jeonpyo_kind is distinct from 'H' then 0 end)
                * case l.unit_gubun when 'R' then 1 else m.box_qty end
                / case l.unit_gubun when 'R' then 1 else known_weight(m.release_weight) end + 0.005, 2),
                l.release_price)) p (price)
        cross join lateral (
            select trunc(s.money + 0.005, 2), trunc(s.tax + 0.005, 2)
            from split_tax(p.price * l.unit_qty, m.tax_sw = '0', m.tax_sw = '2') s) a (money, tax)
        where o.balju_idx = any(held)
          and (l.release_price <> p.price or l.tax_sw <> m.tax_sw or l.buy_price1 <> k.buy1 or l.buy_price2 <> k.buy2)),
    log as (
        insert into elg_store_balju_cost_change
            (franchise_idx, group_temp_idx, balju_idx, balju_list_idx, jaje_code, reg_date, reg_user,
             release_price, tax_sw, buy_price1, buy_price2, money_sum, tax_sum, total_sum,
             new_release_price, new_tax_sw, new_buy_price1, new_buy_price2, new_money_sum, new_tax_sum, new_total_sum)
        select franchise, run, balju_idx, balju_list_idx, jaje_code, sysdate(), user_idx,
               release_price, tax_sw, buy_price1, buy_price2, money_sum, tax_sum, total_sum,
               nullif(price, release_price), nullif(kind, tax_sw), nullif(buy1, buy_price1), nullif(buy2, buy_price2),
               nullif(money, money_sum), nullif(tax, tax_sum), nullif(money + tax, total_sum)
        from repriced order by balju_idx, balju_list_idx)
    update erp_store_balju_list l
    set release_price = r.price, tax_sw = r.kind, buy_price1 = r.buy1, buy_price2 = r.buy2, money_sum = r.money,
        tax_sum = r.tax, total_sum = r.money + r.tax
    from repriced r where r.balju_list_idx = l.balju_list_idx;
    get diagnostics changed = row_count;

    update erp_store_balju o
    set (money_sum, tax_sum, total_sum) = (select coalesce(sum(l.money_sum), 0), coalesce(sum(l.tax_sum), 0),
                                                  coalesce(sum(l.total_sum), 0)
                                           from erp_store_balju_list l where l.balju_idx = o.balju_idx),
        upd_id = user_idx, upd_date = sysdate(), group_idx = run
    where o.balju_idx = any(held)
      and exists (select from elg_store_balju_cost_change c where c.balju_idx = o.balju_idx and c.group_temp_idx = run);
    return changed;
end $$;
