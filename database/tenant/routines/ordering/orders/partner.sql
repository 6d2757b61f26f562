-- Orders that a logistics partner delivers: the store says, material by material, what has arrived.

-- The work rows of an order. Of one that is still on its way everything is expected to arrive.
create procedure pramo_ipgo_temp_ver2(arg_group_idx text, arg_balju_idx text) language sql
set search_path from current as $$
insert into erp_store_ipgo_temp_pramo
    (group_idx, jaje_code, ord_unit, inbox_qty, chulgo_qty, chulgo_money, chulgo_tax, ipgo_qty, ipgo_money, ipgo_tax)
select arg_group_idx, l.jaje_code, min(case when u.is_mixed then m.weight_unit else l.gubun_unit_text end),
       sum(coalesce(nullif(l.inbox_qty, 0), l.unit_qty) * q.factor), sum(l.unit_qty * q.factor), sum(l.money_sum),
       sum(l.tax_sum), sum(q.arrived * q.factor), sum(l.money_sum * q.arrived / l.unit_qty),
       sum(l.tax_sum * q.arrived / l.unit_qty)
from store_order_list o
join store_order_line_list l using (franchise_idx, home, balju_idx)
join ecm_jaje_master m using (franchise_idx, jaje_code)
-- A material that was ordered in both units is counted in weight units.
cross join lateral (select count(distinct unit_gubun) > 1 from erp_store_balju_list
                    where balju_idx = l.balju_idx and jaje_code = l.jaje_code) u (is_mixed)
cross join lateral (select case when u.is_mixed then l.jaje_qty / l.unit_qty else 1 end,
                           case o.jeonpyo_state when 'B' then l.unit_qty else l.ipgo_qty end) q (factor, arrived)
where home = current_schema() and balju_idx = arg_balju_idx and l.unit_qty <> 0
group by l.jaje_code
$$;

-- Books the receipt. What is missing becomes a return, unless the goods were bought directly (`arg_saip`).
create procedure pramo_ipgo_process_ver2(arg_group_idx text, arg_balju_idx text, arg_saip boolean, arg_user_idx text)
language plpgsql set search_path from current as $$
declare
    line record;
    back text; -- the return
    is_reported boolean;
    shown_now constant text := arg_group_idx || '+';
begin
    if not move_voucher(current_schema(), 'erp_store_balju', 'balju_idx', arg_balju_idx, 'B', 'C', arg_user_idx,
                        '{ipgo_date}') then
        raise '출고 상태에서 확정이 가능합니다.';
    end if;
    -- The shipment may have been corrected since its quantities were shown.
    call pramo_ipgo_temp_ver2(shown_now, arg_balju_idx);
    if exists (select from erp_store_ipgo_temp_pramo where group_idx in (arg_group_idx, shown_now)
               group by jaje_code, chulgo_qty having count(*) <> 2) then
        raise '출고수량이 변경되었습니다. 화면을 닫고 다시 시도해주십시오.';
    end if;
    delete from erp_store_ipgo_temp_pramo where group_idx = shown_now;
    for line in select l.*, w.chulgo_qty as shipped, w.chulgo_qty - w.ipgo_qty as missing,
                       trim_scale(l.unit_qty * w.ipgo_qty / w.chulgo_qty) as arrived
                from erp_store_balju_list l
                join erp_store_ipgo_temp_pramo w on w.group_idx = arg_group_idx and w.jaje_code = l.jaje_code
                where l.balju_idx = arg_balju_idx and w.chulgo_qty <> 0
                order by l.balju_list_idx loop
        if line.missing < 0 then raise '입고수량은 출고수량보다 많을 수 없습니다.'; end if;

        -- The partner may have reported the line already, in either table or in both.
        update erp_store_bj_bp_det_pramo set ipgo_qty = line.arrived where ord_seq = line.balju_list_idx;
        is_reported := found;
        update erp_store_bj_bp_det_si_pramo set ipgo_qty = line.arrived where ord_seq = line.balju_list_idx;
        is_reported := is_reported or found;
        if not is_reported and arg_saip then
            insert into erp_store_bj_bp_det_si_pramo values (line.balju_list_idx, line.unit_qty, line.arrived);
        elsif not is_reported then
            insert into erp_store_bj_bp_det_pramo values (line.balju_list_idx, line.unit_qty, line.arrived);
        end if;
        continue when arg_saip or line.missing = 0;

        back := coalesce(back, sql_get_seq('I', 'ERPSTOREBALJU', 5));
        insert into erp_store_banpum_list
            (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw, buy_price1,
             buy_price2, money_sum, tax_sum, total_sum)
        values (sql_get_seq('I', 'ERPSTOREBALJULIST', 5), back, line.jaje_code, line.unit_gubun,
                line.unit_qty - line.arrived, trim_scale(line.jaje_qty * line.missing / line.shipped), line.release_price,
                line.tax_sw, line.buy_price1, line.buy_price2, trim_scale(line.money_sum * line.missing / line.shipped),
                trim_scale(line.tax_sum * line.missing / line.shipped),
                trim_scale(line.total_sum * line.missing / line.shipped));
    end loop;

    insert into erp_store_banpum
        (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date, chulgo_date, note, center_code,
         group_idx, money_sum, tax_sum, total_sum, reg_id, reg_date, upd_id, upd_date)
    select back, back, o.store_idx, 'Y', o.jeonpyo_kind, sysdate(), sysdate(), '미입고 ' || o.jeonpyo_code, o.center_code,
           arg_group_idx, s.money, s.tax, s.total, arg_user_idx, sysdate(), arg_user_idx, sysdate()
    from erp_store_balju o,
         (select sum(money_sum), sum(tax_sum), sum(total_sum) from erp_store_banpum_list where balju_idx = back) s (money, tax, total)
    where o.balju_idx = arg_balju_idx and back is not null;
end $$;
