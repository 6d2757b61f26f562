-- The figures that every sales report shows, one row for each counted bill; reports sum them by store, day,
-- hour, staff ... A refund of a later day counts negative. Reports leave out cancelled bills by clr_cd: the strict
-- ones take null only, the loose ones all but '04'.
create view sale_figure as
select store_idx, count_ymd, sal_ymd, sal_seq, clr_cd, sal_dt, upd_dt, pos_no, tbl_no, ord_empno, cal_empno, sign,
       sign as cnt,
       signed(sign, sal_amt + svc + svc_charge) as amt,
       signed(sign, net) as amtsum,
       signed(sign, net - coalesce(vat, 0)) as pureamt,
       signed(sign, vat) as vat,
       signed(sign, cash) as cash,
       signed(sign, card) as card,
       signed(sign, coalesce(gcard, 0) + coalesce(sikgwon, 0)) as gcard,
       signed(sign, gcard) as gcard_only,
       signed(sign, cre_amt) as cre_amt,
       signed(sign, coalesce(menu_dc, 0) + coalesce(code_dc, 0)) as dc,
       signed(sign, point_dc) as point_dc,
       signed(sign, coalesce(balance_dc, 0)) as balance_dc,
       signed(sign, coalesce(prom_dc, 0)) as prom_dc,
       signed(sign, gc_rep) as gc_rep,
       signed(sign, svc) as svc,
       signed(sign, svc_charge) as svc_charge,
       sign * tot_inwon as inwon
from (select *, coalesce(sal_amt, 0) - coalesce(menu_dc, 0) - coalesce(code_dc, 0) - coalesce(point_dc, 0)
                - coalesce(balance_dc, 0) - coalesce(prom_dc, 0) as net
      from counted_bill) b;

-- Never null, so that sums can be joined by it.
create function sales_key(per text, count_ymd text, upd_dt text, pos_no text, tbl_no text, taker text, cashier text)
returns text language sql stable parallel safe
return coalesce(case per when 'day' then count_ymd when 'month' then substr(count_ymd, 1, 6) when 'year' then substr(count_ymd, 1, 4)
                         when 'weekday' then to_char(written_day(count_ymd), 'D') when 'hour' then substr(upd_dt, 12, 2)
                         when 'pos' then pos_no when 'table' then tbl_no when 'taker' then taker when 'cashier' then cashier
                end, '');

-- These figures summed over a period, for each store unless told otherwise, and `per` 'day', 'month', 'year', 'weekday'
-- (1 is Sunday), 'hour' of payment, 'pos', 'table', 'taker' or 'cashier', which then is the `key`. Only what the
-- statement asks for is computed. Payments have no order taker, so cash isn't split for them.
create function sales_figures(stores text[], first_day text, last_day text, per text default null,
                              by_store boolean default true, loose boolean default false)
returns table (store_idx text, key text, cnt bigint, amt numeric, amtsum numeric, pureamt numeric, vat numeric, cash numeric,
               card numeric, gcard numeric, cre_amt numeric, dc numeric, point_dc numeric, svc_charge numeric, svc numeric,
               balance_dc numeric, prom_dc numeric, gc_rep numeric, inwon bigint, soduk numeric, ncash numeric)
language sql stable parallel safe
begin atomic
    select case when by_store then f.store end, nullif(f.key, ''), cnt, amt, amtsum, pureamt, vat, cash, card, gcard, cre_amt,
           dc, point_dc, svc_charge, svc, balance_dc, prom_dc, gc_rep, inwon,
           case when per is distinct from 'taker' then coalesce(r.soduk, 0) end,
           case when per is distinct from 'taker' then cash - coalesce(r.soduk, 0) end
    from (select store, key, sum(sign * bills)::bigint as cnt, sum(sign * amt) as amt, sum(sign * net) as amtsum,
                 sum(sign * (net - coalesce(vat, 0))) as pureamt, sum(sign * vat) as vat, sum(sign * cash) as cash,
                 sum(sign * card) as card, sum(sign * (gcard + sikgwon)) as gcard, sum(sign * cre_amt) as cre_amt,
                 sum(sign * (menu_dc + code_dc)) as dc, sum(sign * point_dc) as point_dc, sum(sign * svc_charge) as svc_charge,
                 sum(sign * svc) as svc, sum(sign * balance_dc) as balance_dc, sum(sign * prom_dc) as prom_dc,
                 sum(sign * gc_rep) as gc_rep, sum(sign * inwon)::bigint as inwon
          -- The figures of sale_figure, but computed from the sums: bill by bill they cost half as much again.
          from (select *, sal_amt - menu_dc - code_dc - coalesce(point_dc, 0) - balance_dc - prom_dc as net
                from (select case when by_store then store_idx else '' end as store, sign,
                             sales_key(per, count_ymd, upd_dt, pos_no, tbl_no, ord_empno, cal_empno) as key,
                             count(*) as bills, sum(sal_amt + svc + svc_charge) as amt, coalesce(sum(sal_amt), 0) as sal_amt,
                             sum(vat) as vat, sum(cash) as cash, sum(card) as card, coalesce(sum(gcard), 0) as gcard,
                             coalesce(sum(sikgwon), 0) as sikgwon, sum(cre_amt) as cre_amt,
                             coalesce(sum(menu_dc), 0) as menu_dc, coalesce(sum(code_dc), 0) as code_dc,
                             sum(point_dc) as point_dc, sum(svc_charge) as svc_charge, sum(svc) as svc,
                             coalesce(sum(balance_dc), 0) as balance_dc, coalesce(sum(prom_dc), 0) as prom_dc,
                             sum(gc_rep) as gc_rep, sum(tot_inwon) as inwon
                      from counted_bill
                      where count_ymd between first_day and last_day and store_idx = any (stores)
                        and (clr_cd is null or loose and clr_cd <> '04')
                      group by 1, 2, 3, by_hashing()) sums) sums
          group by store, key) f
    left join (select case when by_store then store_idx else '' end as store,
                      sales_key(per, count_ymd, upd_dt, pos_no, tbl_no, null, upd_empno) as key, sum(amt) as soduk
               from payment_line
               where count_ymd between first_day and last_day and store_idx = any (stores) and is_cash_receipt and is_valid
               group by 1, 2) r on r.store = f.store and r.key = f.key;
end;
