-- A month of orders, returns and disposals of the stores, and of what head office buys. The newer, the less is done.

-- Every third day a store gets a delivery; what comes tomorrow and later is still on its way through the states.
create temp table voucher as
select shop.no as shop, brand.franchise, brand.no as brand, store_idx, centre, course, ship, ship - 1 as ordered,
       pg_temp.idx('I', ship - 1, 50000 + shop.no) as idx,
       case ship - today when 3 then 'N' when 2 then 'Y' when 1 then 'A' when 0 then 'B'
            when -1 then case when shop.no % 3 = 0 then 'B' else 'C' end else 'C' end as state,
       case when (ship - today + 90 + shop.no) % 11 = 0 then 'B' else 'A' end as kind,
       shop.no * 1000 + today - ship + 10 as key, login.us_idx as orderer, head.us_idx as head
from chain, shop join brand on brand.no = shop.brand join login on login.owner = store_idx and login.kind = '2'
join login head on head.franchise = brand.franchise and head.kind = '1'
and head.code in ('HEAD', 'MEMBER1', 'MEMBER2')
cross join lateral (select today + back as ship
                    from generate_series(-least(days, 30), 3) back
                    where (back + 90 + shop.no) % 3 = 0 or back > 0 and shop.no % 2 = back % 2) s
where today - ship < opened and (closed is null or today - ship > closed);
-- What the stores of a brand may order.
create temp table offer as
select brand.no as brand, jaje_code, name, weight, price, tax, buy,
       row_number() over (partition by brand.no order by article.no) as rank,
       count(*) over (partition by brand.no) as choices
from brand join article using (franchise)
where large <> '로열티' and name <> '위생장갑' and (brands is null or brand.no = any (brands));
create temp table voucher_line as
select idx, n, jaje_code, unit, qty, qty * case unit when 'R' then weight else 1 end as jaje_qty, line_price, tax,
       buy, money, tax_sum, total
from voucher
cross join lateral generate_series(1, 4 + pg_temp.pick(key, 30, 5)) n
join offer on offer.brand = voucher.brand and rank = 1 + (pg_temp.pick(key, 31, 100) + n * 3) % choices
cross join lateral (select case when name = '육회용 홍두깨' then 'W' else 'R' end as unit,
                           1 + pg_temp.pick(key * 10 + n, 32, 6)::numeric as qty) q
cross join lateral (select case unit when 'R' then price else price / weight end as line_price) p
cross join lateral split_tax(qty * line_price, tax = '0', tax = '2') s (money, tax_sum, total)
where n <= choices / 3;
-- The royalty of last month came with the first order.
insert into voucher_line
select min(voucher.idx), 15, article.jaje_code, 'R', 1, 1, price, tax, buy, price, price / 10, price * 1.1
from voucher join article using (franchise) where franchise = 1 and large = '로열티'
group by shop, article.jaje_code, price, tax, buy;

insert into erp_store_balju
    (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date, chulgo_date, note, center_code,
     group_idx, baesong_idx, gubun, jeonpyo_option, money_sum, tax_sum, total_sum, confirm_date, ipgo_date,
     suju_date, reg_id, reg_date, upd_id, upd_date)
select idx, idx, store_idx, state, kind, ordered + time '14:20', ship,
       case when shop % 4 = 0 then '오전 배송 부탁드립니다.' end, centre, 'G' || substr(idx, 2), course, 'GROUP', 'A',
       sum(money), sum(tax_sum), sum(total), case when state in ('A', 'B', 'C') then ordered end,
       case when state = 'C' then ship + time '10:40' end,
       case when state in ('B', 'C') then ship + time '05:10' end, orderer, ordered + time '14:20',
       case when state > 'B' then orderer else head end, ordered + time '17:00'
from voucher join voucher_line using (idx)
group by idx, store_idx, state, kind, ordered, ship, shop, centre, course, orderer, head;
insert into erp_store_balju_list
    (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw, buy_price1,
     buy_price2, money_sum, tax_sum, total_sum)
select concat(left(idx, 7), 40000 + shop * 16 + n), idx, jaje_code, unit, qty, jaje_qty, line_price, tax, buy, buy,
       money, tax_sum, total
from voucher_line join voucher using (idx);
insert into erp_store_balju_list_ext2 (mng_idx, balju_list_idx, mng_code, qty)
select pg_temp.idx('I', date '2024-01-02', 60000 + row_number() over (order by balju_list_idx)), balju_list_idx,
       'L' || substr(balju_list_idx, 2, 8), unit_qty
from erp_store_balju_list join ecm_jaje_master_ext using (jaje_code);

insert into erp_store_banpum_reason_link (franchise_idx, minor_cd, minor_nm)
select franchise_idx, code, name
from franchise, (values ('01', '파손'), ('02', '유통기한 임박'), ('03', '오배송'), ('04', '품질 불량')) r (code, name);
-- Returns and disposals take back a part of an earlier delivery.
create temp table back as
select what, shop, idx as origin, store_idx, centre,
       pg_temp.idx('I', ship + 2, case what when 'return' then 60000 else 70000 end + shop) as idx, ship + 2 as day,
       case when ship + 2 < today - 6 then 'A' when shop % 2 = 0 then 'N' else 'Y' end as state, orderer, head
from voucher, chain, unnest(array['return', 'disposal']) what
where state = 'C' and (key + case what when 'return' then 0 else 3 end) % 5 = 0;
create temp table back_line as
select what, back.idx, n, jaje_code, unit, weight_qty as jaje_qty, 1::numeric as qty, line_price, tax, buy, s.*,
       '0' || 1 + n % 4 as reason
from back join voucher_line l on l.idx = origin and n <= 2
cross join lateral (select l.jaje_qty / l.qty as weight_qty) w
cross join lateral split_tax(line_price, l.tax = '0', l.tax = '2') s (back_money, back_tax, back_total);
insert into erp_store_banpum
    (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date, chulgo_date, ipgo_date,
     confirm_date, note, center_code, money_sum, tax_sum, total_sum, reg_id, reg_date, upd_id, upd_date)
select idx, idx, store_idx, state, 'A', day + time '15:00', day, case state when 'A' then day + time '18:00' end,
       case state when 'A' then day end, '반품 요청', centre, sum(back_money), sum(back_tax), sum(back_total), orderer,
       day + time '15:00', head, day + time '18:00'
from back join back_line using (what, idx) where what = 'return'
group by idx, store_idx, state, day, centre, orderer, head;
insert into erp_store_banpum_list
    (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw, buy_price1,
     buy_price2, money_sum, tax_sum, total_sum, minor_cd)
select concat(left(idx, 7), 50000 + shop * 16 + n), idx, jaje_code, unit, qty, jaje_qty, line_price, tax, buy, buy,
       back_money, back_tax, back_total, reason
from back_line join back using (what, idx) where what = 'return';
insert into erp_store_disuse
    (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date, chulgo_date, ipgo_date,
     confirm_date, note, center_code, money_sum, tax_sum, total_sum, reg_id, reg_date, upd_id, upd_date)
select idx, idx, store_idx, state, 'A', day + time '21:00', day, case state when 'A' then day + time '22:00' end,
       case state when 'A' then day end, '유통기한 경과', centre, sum(back_money), sum(back_tax), sum(back_total),
       orderer, day + time '21:00', head, day + time '22:00'
from back join back_line using (what, idx) where what = 'disposal'
group by idx, store_idx, state, day, centre, orderer, head;
insert into erp_store_disuse_list
    (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw, buy_price1,
     buy_price2, money_sum, tax_sum, total_sum, minor_cd)
select concat(left(idx, 7), 60000 + shop * 16 + n), idx, jaje_code, unit, qty, jaje_qty, line_price, tax, buy, buy,
       back_money, back_tax, back_total, reason
from back_line join back using (what, idx) where what = 'disposal';

-- Stores pay every week; royalties of the last months are charged with an order or still open.
insert into ecm_ipgeum_record
    (store_idx, reg_date, center_code, ipgeum_date, ipgeum_kind, ipgeum_pn_money, ipgeum_bank_money)
select store_idx, today - back + time '11:00', centre, (today - back)::text,
       case when back = 7 then 'P' else 'B' end, case when back = 7 then 500000 end,
       case when back <> 7 then 700000 + shop.no * 10000 end
from shop, chain, generate_series(7, 28, 7) back where closed is null;
insert into erp_store_balju_royalty
    (r_idx, franchise_idx, store_idx, jaje_code, pay_date, pay_money, balju_idx, apply_date, note_text, reg_date,
     reg_user, upd_date, upd_user)
select pg_temp.idx('I', date '2024-01-02', 70000 + shop.no * 3 + back), franchise_idx, store_idx, jaje_code,
       to_char(today - back * interval '1 month', 'YYYY-MM'), 300000, applied.idx,
       case when applied.idx is not null then applied.ordered end, '월 로열티', today - 20, us_idx, today - 20, us_idx
from shop join article on article.franchise = 1 and article.large = '로열티', generate_series(0, 1) back, login, chain
cross join lateral (select (select min(idx) from voucher where voucher.shop = shop.no and back = 1) as idx,
                           today - 25 as ordered) applied
where shop.no <= 8 and closed is null and login.code = 'HEAD';

-- Head office buys from every supplier once a week: the last orders are open, one came in short.
create temp table purchase as
select supplier.franchise, franchise_idx, supplier.code as supplier, form, today - back as day, us_idx,
       case when form = '1' then case when back < 2 then 'Y' when back < 5 then 'A' else 'B' end
            when back < 7 then 'Y' else 'A' end as state, back,
       case when supplier.franchise > 1 then '101' when supplier.code < '005' then '001' else '002' end as centre,
       pg_temp.idx('I', today - back, 80000 + supplier.franchise * 1000 + supplier.code::integer * 8 + form::integer) as idx
from supplier join franchise on franchise.no = supplier.franchise
join login on login.franchise = franchise.no
and login.code in ('HEAD', 'GROUP', 'MEMBER1', 'MEMBER2'), chain, unnest(array['1', '4', '5']) form
cross join lateral generate_series(supplier.code::integer % 3 + case form when '1' then 0 else 4 end,
                                   least(days, 30), case form when '1' then 7 else 12 end) back;
create temp table purchase_line as
select purchase.idx, purchase.supplier, form, n, jaje_code, weight, buy, tax, qty, weight * qty as jaje_qty, s.*
from purchase
join (select *, row_number() over (partition by franchise, supplier order by no) as n
      from article where supplier is not null) a using (franchise, supplier)
cross join lateral (select case form when '1' then 5 + pg_temp.pick(a.no * 100 + back, 33, 20) else 1 end::numeric as qty) q
cross join lateral split_tax(qty * buy, tax = '0', tax = '2') s (money, tax_sum, total)
where form = '1' or n <= 2;
insert into erp_purchase_order
    (purchase_order_idx, franchise_idx, purchase_code, center_code, form_types, jeonpyo_state, note, ipgo_pre_date,
     balju_date, ipgo_date, money_sum, tax_sum, total_sum, money_sumi, tax_sumi, total_sumi, money_summ, tax_summ,
     total_summ, reg_id, reg_date, upd_id, upd_date)
select idx, franchise_idx, purchase.supplier, centre, purchase.form, state,
       case purchase.form when '4' then '품질 불량 반품' when '5' then '기한 경과 폐기' end, day + 2,
       case when state <> 'Y' then day end, case state when 'B' then day + 2 end, sum(money), sum(tax_sum),
       sum(total), case when state <> 'Y' and purchase.form = '1' then sum(money) else 0 end,
       case when state <> 'Y' and purchase.form = '1' then sum(tax_sum) else 0 end,
       case when state <> 'Y' and purchase.form = '1' then sum(total) else 0 end, 0, 0, 0, us_idx,
       day + time '10:00', us_idx, day + time '10:30'
from purchase join purchase_line using (idx)
group by idx, franchise_idx, purchase.supplier, centre, purchase.form, state, day, us_idx;
insert into erp_purchase_order_list
    (purchase_order_list_idx, purchase_order_idx, form_types, jaje_code, unit_gubun, unit_qty, jaje_qty,
     release_price, tax_sw, buy_price1, buy_price2, money_sum, tax_sum, total_sum)
select concat(left(idx, 7), 71000 + row_number() over (partition by left(idx, 7) order by idx, n)), idx, form,
       jaje_code, 'R', qty, jaje_qty, buy, tax, buy, buy, money, tax_sum, total
from purchase_line;
insert into erp_purchase_order_list
    (purchase_order_list_idx, purchase_order_idx, form_types, jaje_code, unit_gubun, unit_qty, jaje_qty,
     release_price, tax_sw, buy_price1, buy_price2, money_sum, tax_sum, total_sum, ori_purchase_order_list_idx,
     form_types_3_rtn_flag)
select concat(left(purchase_order_list_idx, 7), right(purchase_order_list_idx, 5)::integer + kind::integer * 1000),
       purchase_order_idx, kind, jaje_code, 'R', part, part * weight, l.release_price, l.tax_sw, l.buy_price1,
       l.buy_price2, s.*, purchase_order_list_idx, case kind when '3' then 'Y' end
from erp_purchase_order_list l join erp_purchase_order o using (purchase_order_idx)
join purchase on idx = purchase_order_idx
cross join lateral (select jaje_qty / unit_qty as weight,
                           case when state = 'B' and back = 7 + purchase.supplier::integer % 3 then 2 else 0 end as missing) m
cross join lateral (values ('2', unit_qty - missing), ('3', missing::numeric)) r (kind, part)
cross join lateral split_tax(part * l.release_price, l.tax_sw = '0', l.tax_sw = '2') s
where l.form_types = '1' and state <> 'Y' and part > 0;
update erp_purchase_order o
set money_sumi = s.money, tax_sumi = s.tax, total_sumi = s.total
from (select purchase_order_idx, sum(money_sum) as money, sum(tax_sum) as tax, sum(total_sum) as total
      from erp_purchase_order_list where form_types = '2' group by purchase_order_idx) s
where s.purchase_order_idx = o.purchase_order_idx;

-- Days on which nobody can order.
insert into erp_event_calendar (franchise_idx, date_value, balju_able, bigo)
select franchise_idx, (today + ahead)::text, able, note
from franchise, chain, (values (10, 0, '물류센터 정기휴무'), (17, 0, '재고조사'), (18, 1, '정상 배송')) e (ahead, able, note)
where no = 1;
