-- What the reports about goods stand on. Their arguments are constants, so the planner drops what isn't asked for.

-- Which cancel codes take a row of sale_line out. The reports differ in this, and people compare them with old ones.
create function line_counts(rule text, is_component boolean, bill text, line text, component text) returns boolean
language sql immutable parallel safe
return case rule
           when 'strict' then bill is null and line is null and component is null
           when 'loose' then bill is distinct from '04' and line is null and component is null
           when 'loose lines' then bill is distinct from '04' and (bill is null or not is_component)
                                   and line is null and component is null
           when 'loose components' then bill is distinct from '04' and line is null and component is distinct from '04'
           when 'only 04' then bill is distinct from '04' and line is distinct from '04' and component is distinct from '04'
       end;

-- The sums of a period for each store, goods, name and price, with the store's own rows of that goods and its classes.
-- A line without such a goods or large class is left out.
--   components  'priced'; 'none'; 'counted': only the quantities of those sold, under the goods row of their set
--   classes     those of the 'line' (of a component: of its set); 'goods': a component has its own;
--               'erp': head office's own, where `barcode` means the management code
--   by_day      fills `count_ymd`
--   latest      `goods_nm` and `named` go by the present name, not by that of the sale
create function goods_sales(stores text[], first_day text, last_day text, rule text default 'strict',
                            components text default 'priced', classes text default 'line', by_day boolean default false,
                            takeout boolean default false, latest boolean default false,
                            large text default null, middle text default null, small text default null,
                            barcode text default null, named text default null)
returns table (store_idx text, store_cd text, store_nm text, count_ymd text, is_component boolean,
               prod_cd text, line_prod_cd text, goods_nm text, sold_nm text, present_nm text, bcd_no text, mgr_cd text,
               prod_l1_cd text, prod_l1_nm text, prod_l2_cd text, prod_l2_nm text, prod_l3_cd text, prod_l3_nm text,
               unit_price numeric, list_price numeric, purchase_price numeric, qty numeric, scale_g numeric,
               totamt numeric, amt numeric, amtsum numeric, vat numeric, dc numeric, pdc numeric, promdc numeric,
               balance_dc numeric, svc numeric, cash numeric, card numeric)
language sql stable parallel safe
begin atomic
    select s.store_idx, st.store_cd, st.store_nm, s.count_ymd, s.is_component,
           s.prod_cd, s.line_prod_cd, case when latest then m.prod_nm else s.prod_nm end, s.prod_nm, m.prod_nm,
           m.bcd_no, m.mgr_cd,
           k.l1, n.l1, k.l2, n.l2, k.l3, n.l3,
           s.unit_price * worth, coalesce(m.sal_tot_amt, 0), coalesce(m.pur_tot_amt, 0),
           coalesce(s.qty, 0), coalesce(s.scale_g, 0), coalesce(s.totamt, 0) * worth, coalesce(s.amt, 0) * worth,
           (coalesce(s.amt, 0) - s.dc - s.pdc - s.promdc) * worth, -- sale_line's amtsum, cheaper from the sums
           coalesce(s.vat, 0) * worth, s.dc, s.pdc, s.promdc, s.balance_dc, coalesce(s.svc, 0),
           coalesce(s.cash, 0) * worth, coalesce(s.card, 0) * worth
    from (select l.store_idx, l.is_component, l.prod_cd, l.line_prod_cd, l.prod_nm, l.prod_l1_cd, l.prod_l2_cd,
                 l.prod_l3_cd, l.unit_price, case when by_day then l.count_ymd end as count_ymd,
                 sum(l.qty) as qty, sum(l.line_scale_g) as scale_g, sum(l.totamt) as totamt, sum(l.amt) as amt,
                 sum(l.vat) as vat, sum(l.dc) as dc, sum(l.point_dc) as pdc,
                 sum(l.prom_dc) as promdc, sum(l.balance_dc) as balance_dc, sum(l.svc) as svc,
                 -- A line has the share of the bill's payments that it has of its amount.
                 sum(l.amt * l.bill_cash / nullif(l.bill_amt, 0)) as cash,
                 sum(l.amt * l.bill_card / nullif(l.bill_amt, 0)) as card
          from sale_line l
          where l.store_idx = any(stores) and l.count_ymd between first_day and last_day
            and line_counts(rule, l.is_component, l.bill_clr_cd, l.line_clr_cd, l.component_clr_cd)
            and (not l.is_component or components = 'priced' or components = 'counted' and l.sign > 0)
            and (l.is_takeout or not takeout)
            and (strpos(upper(l.written_nm), upper(named)) > 0 or named is null or latest)
          group by 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, by_hashing()) s
    cross join lateral (select case when components = 'counted' and s.is_component then 0 else 1 end) w (worth)
    left join directory.ecm_store_info st on st.store_idx = s.store_idx
    left join pi_master m on m.store_idx = s.store_idx
                         and m.prod_cd = case components when 'counted' then s.line_prod_cd else s.prod_cd end
    left join pi_master_erp_group e on classes = 'erp' and (e.store_idx, e.prod_cd) = (st.brand_idx, s.line_prod_cd)
    cross join lateral (
        select case when classes = 'erp' then e.prod_l1_cd when classes = 'goods' and s.is_component then m.prod_l1_cd else s.prod_l1_cd end,
               case when classes = 'erp' then e.prod_l2_cd when classes = 'goods' and s.is_component then m.prod_l2_cd else s.prod_l2_cd end,
               case when classes = 'erp' then e.prod_l3_cd when classes = 'goods' and s.is_component then m.prod_l3_cd else s.prod_l3_cd end
    ) k (l1, l2, l3)
    left join pi_1 c1 on classes <> 'erp' and (c1.store_idx, c1.prod_l1_cd) = (s.store_idx, k.l1)
    left join pi_2 c2 on classes <> 'erp' and (c2.store_idx, c2.prod_l1_cd, c2.prod_l2_cd) = (s.store_idx, k.l1, k.l2)
    left join pi_3 c3 on classes <> 'erp' and (c3.store_idx, c3.prod_l2_cd, c3.prod_l3_cd) = (s.store_idx, k.l2, k.l3)
    left join pi_1_erp_group e1 on (e1.store_idx, e1.prod_l1_cd) = (e.store_idx, e.prod_l1_cd)
    left join pi_2_erp_group e2 on (e2.store_idx, e2.prod_l1_cd, e2.prod_l2_cd) = (e.store_idx, e.prod_l1_cd, e.prod_l2_cd)
    left join pi_3_erp_group e3 on (e3.store_idx, e3.prod_l2_cd, e3.prod_l3_cd) = (e.store_idx, e.prod_l2_cd, e.prod_l3_cd)
    cross join lateral (select case classes when 'erp' then e1.prod_l1_nm else c1.prod_l1_nm end,
                               case classes when 'erp' then e2.prod_l2_nm else c2.prod_l2_nm end,
                               case classes when 'erp' then e3.prod_l3_nm else c3.prod_l3_nm end) n (l1, l2, l3)
    where both_found(m.store_idx, case classes when 'erp' then e1.store_idx else c1.store_idx end)
      and (n.l1 = large or large is null) and (n.l2 = middle or middle is null) and (n.l3 = small or small is null)
      and (strpos(case classes when 'erp' then m.mgr_cd else m.bcd_no end, barcode) > 0 or barcode is null)
      and (strpos(upper(m.prod_nm), upper(named)) > 0 or named is null or not latest);
end;

-- The columns of a cross table of goods `per` 'hour', 'day', 'month', 'order taker' or 'cashier'. The day of a
-- restaurant begins at six.
create function goods_sales_slots(per text, stores text[], first_day text, last_day text)
returns table (slot text, head text, place bigint) language sql stable parallel safe
begin atomic
    select hour, hour || ':00', n from generate_series(6::bigint, 29) n, lpad((n % 24)::text, 2, '0') hour where per = 'hour'
    union all
    select to_char(d, 'YYYYMMDD'), to_char(d, 'DD"일"'), n
    from generate_series(first_day::timestamp, last_day::timestamp, '1 day') with ordinality g (d, n) where per = 'day'
    union all
    select to_char(d, 'YYYYMM'), to_char(d, 'MM"월"'), n
    from generate_series(first_day::timestamp, last_day::timestamp, '1 month') with ordinality g (d, n) where per = 'month'
    union all
    select store_idx || emp_no, emp_nm, row_number() over (order by emp_nm, store_idx, emp_no)
    from ei_employee where store_idx = any(stores) and per in ('order taker', 'cashier');
end;
