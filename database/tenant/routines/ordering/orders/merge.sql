-- Orders that head office can merge: confirmed ones of the same store, centre and ship date. Returned goods, paid
-- orders and those of an earlier merge stay as they are.
create view mergeable_order as
select *
from (select o.*, b.franchise_idx, s.store_nm, c.center_name,
             count(*) over (partition by b.franchise_idx, o.chulgo_date, o.store_idx, o.center_code) as orders
      from erp_store_balju o
      join directory.ecm_store_info s on s.store_idx = o.store_idx
      join directory.ecm_brand b on b.brand_idx = s.brand_idx
      join ecm_controlcenter c on c.franchise_idx = b.franchise_idx and c.center_code = o.center_code
      where o.jeonpyo_state = 'A'
        and not exists (select from erp_store_balju_list l where l.balju_idx = o.balju_idx and l.unit_qty < 0)
        and not exists (select from erp_loan p where p.balju_idx = o.balju_idx)
        and not exists (select from erp_store_balju_add_his h where h.balju_idx = o.balju_idx)) o
where orders > 1;

-- Merges them into the oldest regular order of each store and centre, else into the oldest. Lines move as they are:
-- each keeps its price and its trace numbers. Only the stores that the user may see are touched.
create procedure sp_balju_group_add(arg_franchise_idx text, arg_chulgo_date text, arg_user_idx text,
                                    inout merges integer default 0)
language plpgsql set search_path from current as $$
declare
    work constant text := sql_get_seq('I', 'ERPGROUPTEMPLIST_IDX', 5);
    -- Who is changing or shipping one of them finishes first, and nobody begins until all are merged.
    held constant text[] := array(
        select balju_idx from erp_store_balju
        where balju_idx in (select balju_idx from mergeable_order
                            where franchise_idx = arg_franchise_idx and chulgo_date = arg_chulgo_date::date
                              and store_idx in (select store_idx from store_scope(arg_user_idx, always_limited => true)))
        order by balju_idx for update);
    merged record;
begin
    for merged in
        select coalesce(min(balju_idx) filter (where jeonpyo_kind = 'A'), min(balju_idx)) as kept,
               array_agg(balju_idx) as orders,
               count(distinct concat(gubun)) > 1 as is_mixed,
               string_agg(distinct nullif(trim(note), ''), ' / ') as note
        from mergeable_order
        where franchise_idx = arg_franchise_idx and chulgo_date = arg_chulgo_date::date and balju_idx = any (held)
        group by store_idx, center_code having count(*) > 1 -- the others may have gone, or come since
    loop
        insert into erp_store_balju_add_his
            (group_temp_idx, balju_idx, work_date, chulgo_date, store_idx, balju_date, reg_date, upd_date)
        select work, balju_idx, sysdate(), chulgo_date, store_idx, balju_date, reg_date, upd_date
        from erp_store_balju where balju_idx = any(merged.orders);
        insert into erp_store_balju_list_add_his
            (group_temp_idx, balju_idx, jaje_code, unit_qty, money_sum, tax_sum, total_sum, balju_list_idx)
        select work, balju_idx, jaje_code, unit_qty, money_sum, tax_sum, total_sum, balju_list_idx
        from erp_store_balju_list where balju_idx = any(merged.orders);

        update erp_store_balju_list set balju_idx = merged.kept where balju_idx = any(merged.orders);
        update erp_store_balju_royalty set balju_idx = merged.kept where balju_idx = any(merged.orders);
        -- Also those about to go, for the log of their states names the last user. The new group refuses whoever
        -- still edits the order as it was.
        update erp_store_balju
        set upd_id = arg_user_idx, upd_date = sysdate(), group_idx = work where balju_idx = any(merged.orders);
        delete from erp_store_balju where balju_idx = any(merged.orders) and balju_idx <> merged.kept;
        -- They are yet to arrive: a day on which one was received by mistake is not that of all.
        update erp_store_balju
        set ipgo_date = null, note = merged.note,
            -- Only an order of one material has a calendar of its own.
            gubun = case when merged.is_mixed then 'GROUP' else gubun end,
            jeonpyo_option = case when merged.is_mixed then 'A' else jeonpyo_option end,
            money_sum = s.money, tax_sum = s.tax, total_sum = s.total
        from (select coalesce(sum(money_sum), 0) as money, coalesce(sum(tax_sum), 0) as tax,
                     coalesce(sum(total_sum), 0) as total
              from erp_store_balju_list where balju_idx = merged.kept) s
        where balju_idx = merged.kept;
        merges := merges + 1;
    end loop;
end $$;
