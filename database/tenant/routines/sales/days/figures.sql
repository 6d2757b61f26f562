-- An amount for each bill, guest or day; 0 where there is none.
create function sales_per_unit(amount numeric, units numeric) returns numeric language sql immutable parallel safe
return coalesce(amount / nullif(units, 0), 0);

create function sales_weekday(day date) returns text language sql immutable parallel safe
return substr('일월화수목금토', extract(dow from day)::integer + 1, 1);

-- Every day of a period with its figures, 0 without bills. Only cancel code 04 is left out. The length of a table's
-- number tells the hall from deliveries. `by_store` gives every store all its days.
create function sales_of_each_day(stores text[], first_day text, last_day text, pos text default null,
                                  by_store boolean default false)
returns table (day date, weekday text, amtsum numeric, pureamt numeric, vat numeric, qty bigint, qtyamt numeric, inwon bigint,
               inwonamt numeric, cash numeric, card numeric, cre_amt numeric, hall numeric, delivery numeric, store_idx text)
language sql stable parallel safe
begin atomic
    select d.day, sales_weekday(d.day) || '요일', coalesce(amtsum, 0), coalesce(pureamt, 0), coalesce(vat, 0),
           coalesce(qty, 0), sales_per_unit(amtsum, qty), coalesce(inwon, 0), sales_per_unit(amtsum, inwon),
           coalesce(cash, 0), coalesce(card, 0), coalesce(cre_amt, 0), coalesce(hall, 0), coalesce(delivery, 0),
           nullif(store, '')
    from (select first_day::date + n as day from generate_series(0, last_day::date - first_day::date) n) d
    cross join unnest(case when by_store then stores else '{""}' end) store
    left join (select case when by_store then store_idx else '' end as sold_in, count_ymd,
                      sum(amtsum) as amtsum, sum(pureamt) as pureamt, sum(vat) as vat, sum(cnt) as qty,
                      sum(inwon) as inwon, sum(cash) as cash, sum(card) as card, sum(cre_amt) as cre_amt,
                      sum(amtsum) filter (where length(tbl_no) = 3) as hall,
                      sum(amtsum) filter (where length(tbl_no) = 4) as delivery
               from sale_figure
               where count_ymd between first_day and last_day and store_idx = any ((select stores)::text[])
                 and clr_cd is distinct from '04' and (pos_no = pos or pos is null)
               group by 1, 2, by_hashing()) f on (sold_in, count_ymd) = (store, to_char(d.day, 'YYYYMMDD'));
end;

-- What was paid with electronic gift cards and paid back on them, as the bills count.
create view gift_card_figure as
select store_idx, count_ymd, clr_cd,
       case type when '91' then signed(sign, use_point) else 0 end as gift_card_use_amt,
       case type when '74' then signed(sign, use_point) else 0 end as gift_card_ref_amt
from (select a.store_idx, a.sal_ymd as count_ymd, sign, clr_cd, type, use_point, cancel_yn
      from os_associates a join sold_bill using (store_idx, sal_ymd, sal_seq)
      union all
      select b.store_idx, count_ymd, sign, clr_cd, type, use_point, cancel_yn
      from refunded_bill b join os_associates using (store_idx, sal_ymd, sal_seq)) a
where cancel_yn = 'N' and type in ('91', '74');

-- How a bill was ordered. Where a till has noted several types, the first by name holds.
create view bill_order_type as
select store_idx, sal_ymd, sal_seq, type_nm
from os_order_type_data t
where not exists (select from os_order_type_data e
                  where (e.store_idx, e.sal_ymd, e.sal_seq) = (t.store_idx, t.sal_ymd, t.sal_seq)
                    and (e.type_nm is null, coalesce(e.type_nm, ''), e.ctid) < (t.type_nm is null, coalesce(t.type_nm, ''), t.ctid));

-- Money that the tills took beside the bills: credit collected, deposits taken and deposits used.
create view side_figure as
select store_idx, sal_ymd as count_ymd, pos_no, upd_empno, rcv_amt as cre_rcv, 0::numeric as dep, 0::numeric as usedep
from cs_received where cancel_yn = 'N'
union all
select store_idx, sal_ymd, pos_no, upd_empno, 0, amt, 0 from rm_master_amt where cancel_yn = 'N'
union all
select store_idx, newsal_ymd, pos_no, upd_empno, 0, 0, amt from rm_master_amt where cancel_yn = 'N';

-- Valid payments as the lists of bills and the voucher read them: unlike in payment_line, a day in the remark alone
-- makes a refund. Amounts are as stored.
create view listed_payment as
select *, sal_ymd as count_ymd, 1 as sign from os_pay where cancel_yn = 'N'
union all
select *, bigo, -1 from os_pay where cancel_yn = 'N' and bigo ~ '^[0-9]{8}$';
