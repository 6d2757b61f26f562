-- Returns and disposals of the last week in every state, and today's dealings with suppliers.

do $$
declare
    v record;
begin
    for v in
        select vouchers, note, state, store_idx, centre, franchise_idx, today - back as day, us_idx, number,
               pg_temp.idx('I', today - back, number) as idx
        from chain, shop join brand on brand.no = shop.brand join franchise on franchise.no = brand.franchise
             join login on login.owner = store_idx and login.kind = '2',
             (values ('N', 0), ('Y', 1), ('A', 3)) s (state, back),
             (values ('erp_store_banpum', '배송 중 파손', 87000), ('erp_store_disuse', '냉장고 고장', 87200)) k (vouchers, note, base),
             lateral (select base + shop.no * 12 + back * 3) n (number)
        where shop.no in (1, 2, 9, 11)
    loop
        execute format($insert$
            insert into %I (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw,
                            buy_price1, buy_price2, money_sum, tax_sum, total_sum)
            select pg_temp.idx('I', $1, $2 + a.no %% 2 + 1), $3, l.*
            from article a, first_line_of(a.franchise_idx, a.jaje_code, $4) l
            where a.franchise_idx = $5 and a.no in (9, 14)$insert$, v.vouchers || '_list')
        using v.day, v.number, v.idx, v.store_idx, v.franchise_idx;
        execute format($insert$
            insert into %I (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date, chulgo_date,
                            ipgo_date, confirm_date, note, center_code, money_sum, tax_sum, total_sum, reg_id, reg_date,
                            upd_id, upd_date)
            select $1, $1, $2, $3, 'A', $4 + time '09:10', $4, case $3 when 'A' then $4 + time '11:00' end,
                   case $3 when 'A' then $4 end, $5, $6, sum(money_sum), sum(tax_sum), sum(total_sum), $7,
                   $4 + time '09:10', $7, $4 + time '09:10'
            from %I where balju_idx = $1$insert$, v.vouchers, v.vouchers || '_list')
        using v.idx, v.store_idx, v.state, v.day, v.note, v.centre, v.us_idx;
    end loop;
end $$;

create temp table dealing as
select d.*, pg_temp.idx('I', today, number) as idx, today, franchise_idx, us_idx
from (values (87400, '1', 'B', '001', '당일 입고', array[9, 10, 11, 12], 6),
             (87450, '1', 'A', '003', '오후 입고 예정', array[7, 8], 4),
             (87500, '4', 'A', '001', '짓무름', array[9], 1),
             (87550, '5', 'A', '004', '포장 파손', array[13, 14], 1),
             (87600, '1', 'Y', '004', '월말 정기 발주', array(select generate_series(2, 26)), 3))
         d (number, form, state, supplier, note, materials, qty),
     chain, franchise, login
where franchise.no = 1 and login.code = 'HEAD';
insert into erp_purchase_order_list
    (purchase_order_list_idx, purchase_order_idx, form_types, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price,
     tax_sw, buy_price1, buy_price2, money_sum, tax_sum, total_sum, ori_purchase_order_list_idx)
select pg_temp.idx('I', today, number + a.no + case line_type when '2' then 300 else 0 end), idx, line_type, jaje_code,
       'R', qty, qty * weight, buy, a.tax, buy, buy, s.*,
       case line_type when '2' then pg_temp.idx('I', today, number + a.no) end
from dealing d join article a on a.franchise = 1 and a.no = any (materials),
     unnest(case when form = '1' and state <> 'Y' then array['1', '2'] else array[form] end) line_type,
     voucher_line_money(qty, buy, a.tax) s;
insert into erp_purchase_order
    (purchase_order_idx, franchise_idx, purchase_code, center_code, form_types, jeonpyo_state, note, ipgo_pre_date,
     balju_date, ipgo_date, money_sum, tax_sum, total_sum, money_sumi, tax_sumi, total_sumi, reg_id, reg_date, upd_id,
     upd_date)
select idx, franchise_idx, supplier, '001', form, state, note, today, case when state <> 'Y' then today end,
       case state when 'B' then today end, own.*, received.*, us_idx, today + time '08:30', us_idx, today + time '08:30'
from dealing,
lateral (select sum(money_sum), sum(tax_sum), sum(total_sum) from erp_purchase_order_list
         where purchase_order_idx = idx and form_types = form) own,
lateral (select coalesce(sum(money_sum), 0), coalesce(sum(tax_sum), 0), coalesce(sum(total_sum), 0)
         from erp_purchase_order_list where purchase_order_idx = idx and form_types = '2') received;
drop table dealing;
