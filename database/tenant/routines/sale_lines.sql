-- The two kinds of rows that sale_line puts on bills, in the same columns.
create view bill_goods as
select store_idx, sal_ymd, sal_seq, tbl_sal_seq, false as is_component, prod_cd, kic_send_nm as prod_nm,
       kic_send_nm, prod_cd as line_prod_cd, kic_send_nm as line_prod_nm, prod_l1_cd, prod_l2_cd, prod_l3_cd,
       clr_cd as line_clr_cd, null::text as component_clr_cd, ord_gb, svc_cd, code_dccd, pay_sw, pos_no as line_pos_no,
       upd_dt as line_dt, ord_time, upd_empno, unit_price, qty, scale_g, amt, vat as line_vat,
       coalesce(menu_dc, 0) as line_menu_dc, coalesce(code_dc, 0) as line_code_dc, coalesce(point_dc, 0) as line_point_dc,
       coalesce(prom_dc, 0) as line_prom_dc, coalesce(balance_dc, 0) as line_balance_dc,
       kic_send_nm as written_nm, scale_g as line_scale_g
from os_order;

create view bill_component as
select store_idx, sal_ymd, sal_seq, tbl_sal_seq, true as is_component, c.prod_i_cd as prod_cd, substr(c.prod_nm, 3) as prod_nm,
       c.kic_send_nm, o.prod_cd as line_prod_cd, o.kic_send_nm as line_prod_nm, prod_l1_cd, prod_l2_cd, prod_l3_cd,
       o.clr_cd as line_clr_cd, c.clr_cd as component_clr_cd, ord_gb, svc_cd, code_dccd, o.pay_sw, o.pos_no as line_pos_no,
       upd_dt as line_dt, ord_time, upd_empno, c.unit_price, c.qty, null::numeric as scale_g, c.amt, c.vat as line_vat,
       0::numeric as line_menu_dc, 0::numeric as line_code_dc, 0::numeric as line_point_dc,
       0::numeric as line_prom_dc, 0::numeric as line_balance_dc,
       c.prod_nm as written_nm, o.scale_g as line_scale_g
from os_order_setitem c join os_order o using (store_idx, sal_ymd, sal_seq, tbl_sal_seq)
where (c.prod_cd = o.prod_cd) is true; -- no key for the planner, which would look the line up by its goods

-- Goods sold, on the day on which their bill counts; those of a later refund once more, negative. The components of a
-- set stand beside its line, under their own goods (prod_cd, prod_nm: the name as sold; written_nm: with the
-- till's prefix), with the line's goods (line_prod_cd), weight (line_scale_g), class, kind of order, time and order
-- taker, and without discounts. `is_valid` is the strict rule: no cancel code on bill, line or component. Sum by store
-- and goods first, then join pi_master and the classes.
create view sale_line as
select store as store_idx, day as count_ymd, sal_ymd, sal_seq, tbl_sal_seq, sign, is_component,
       clr_cd is null and line_clr_cd is null and component_clr_cd is null as is_valid,
       clr_cd as bill_clr_cd, line_clr_cd, component_clr_cd, pay_sw,
       prod_cd, prod_nm, written_nm, kic_send_nm, line_prod_cd, line_prod_nm, prod_l1_cd, prod_l2_cd, prod_l3_cd,
       ord_gb, ord_gb in ('T', 'Z') as is_takeout, svc_cd, code_dccd,
       line_pos_no as pos_no, line_dt as upd_dt, ord_time, upd_empno, cal_empno, tbl_no, cust_cd,
       pos_no as bill_pos_no,
       sal_dt as bill_sal_dt, upd_dt as bill_upd_dt, sal_amt as bill_amt, cash as bill_cash, card as bill_card,
       unit_price,
       signed(sign, qty) as qty,
       signed(sign, scale_g) as scale_g,
       signed(sign, line_scale_g) as line_scale_g,
       -- Some tills write a line that is taken back with both quantity and price negative.
       signed(case when qty < 0 and unit_price < 0 and amt < 0 then -sign else sign end, qty * unit_price) as totamt,
       signed(sign, amt) as amt,
       signed(sign, line_vat) as vat,
       signed(sign, line_menu_dc) as menu_dc,
       signed(sign, line_code_dc) as code_dc,
       signed(sign, line_menu_dc + line_code_dc) as dc,
       signed(sign, line_point_dc) as point_dc,
       signed(sign, line_prom_dc) as prom_dc,
       signed(sign, line_balance_dc) as balance_dc,
       -- Unlike a bill's, these two keep what was paid from a deposit.
       signed(sign, net) as amtsum,
       signed(sign, net - coalesce(line_vat, 0)) as pureamt,
       case when ord_gb in ('S', 'Z') and not is_component then signed(sign, qty * unit_price) else 0 end as svc
-- Four joins, since the planner can't look rows up in a union of joins. A period narrows only the table from which
-- `store` and `day` are taken, so that is the one with the fewest rows.
from (select b.store_idx as store, b.count_ymd as day, * from sold_bill b join bill_goods using (store_idx, sal_ymd, sal_seq)
      union all
      select c.store_idx, c.sal_ymd, * from sold_bill join bill_component c using (store_idx, sal_ymd, sal_seq)
      union all
      select b.store_idx, b.count_ymd, * from refunded_bill b join bill_goods using (store_idx, sal_ymd, sal_seq)
      union all
      select b.store_idx, b.count_ymd, * from refunded_bill b join bill_component using (store_idx, sal_ymd, sal_seq)) l
cross join lateral (select coalesce(amt, 0) - line_menu_dc - line_code_dc - line_point_dc - line_prom_dc) n (net);

-- For reports about a few of the bills: find those first, and join this laterally. A join with sale_line would read
-- the lines of all others too.
create function lines_of_bill(store text, sold_on text, seq integer) returns setof sale_line
language sql stable parallel safe
begin atomic
    select * from sale_line where (store_idx, sal_ymd, sal_seq) = (store, sold_on, seq) offset 0;
end;
