-- The monthly bookings in Douzone iU. A store's voucher holds its month as it is now, less what was transferred.

-- Shipped orders less confirmed returns of the stores that take part: taxed (v) and tax-free (nv). Also of those without
-- a code there: nobody has said whether they do.
create function duzon_iu_month(franchise text, month text)
returns table (store_idx text, v_cnt integer, v_money_sum numeric, v_tax_sum numeric, v_total_sum numeric,
               nv_cnt integer, nv_money_sum numeric, nv_tax_sum numeric, nv_total_sum numeric)
language sql stable
begin atomic
    select l.store_idx,
           (count(*) filter (where taxed))::integer, coalesce(sum(money_sum) filter (where taxed), 0),
           coalesce(sum(tax_sum) filter (where taxed), 0), coalesce(sum(total_sum) filter (where taxed), 0),
           (count(*) filter (where not taxed))::integer, coalesce(sum(money_sum) filter (where not taxed), 0),
           coalesce(sum(tax_sum) filter (where not taxed), 0), coalesce(sum(total_sum) filter (where not taxed), 0)
    from shipment_line l
    left join erp_duzon_iu_store z on z.dzn_store_idx = l.store_idx
    cross join lateral (select l.tax_sw is distinct from '1') t (taxed)
    where l.franchise_idx = franchise and l.total_sum <> 0 and (z.dzn_use_yn = 'Y' or z.dzn_store_idx is null)
      and l.chulgo_date >= to_date(month, 'YYYY-MM') and l.chulgo_date < (to_date(month, 'YYYY-MM') + interval '1 month')::date
      and case when is_return then jeonpyo_state = 'A' else jeonpyo_state in ('B', 'C') end
    group by l.store_idx;
end;

-- What the prepared figures still have to book: receivables (row 1) against taxed sales, VAT and tax-free sales.
-- The books take whole won.
create view duzon_iu_due as
select d.franchise_idx, d.year_month_date, d.store_idx, r.row_no, r.amount - sent.amount as amount
from elg_duzon_iu_data_log d
join erp_duzon_iu_store z on z.dzn_store_idx = d.store_idx and z.dzn_use_yn = 'Y'
cross join lateral (values (round(v_total_sum), round(v_tax_sum), round(nv_total_sum), round(nv_tax_sum)))
    won (v_total, v_tax, nv_total, nv_tax)
cross join lateral (values (1, v_total + nv_total), (2, v_total - v_tax), (3, v_tax + nv_tax), (4, nv_total - nv_tax))
    r (row_no, amount)
cross join lateral (select coalesce(sum(dzn_amt), 0) from sim_fran_duzon_server s
                    where (s.franchise_idx, s.year_month_date, s.store_idx) = (d.franchise_idx, d.year_month_date, d.store_idx)
                      and s.dzn_row_no = r.row_no and s.send_yn = 'Y') sent (amount);

-- The stores that have something to book of a month by now: also what was booked may change, when a return is confirmed
-- late or an order gets another day.
create function duzon_iu_unsent(franchise text, month text) returns table (store_idx text) language sql stable
begin atomic
    select z.dzn_store_idx
    from erp_duzon_iu_store z
    left join duzon_iu_month(franchise, month) m on m.store_idx = z.dzn_store_idx
    left join elg_duzon_iu_data_log d
        on (d.franchise_idx, d.year_month_date, d.store_idx) = (franchise, month, z.dzn_store_idx)
    where z.dzn_use_yn = 'Y'
      and (d.send_yn = 'N'
           or (round(coalesce(m.v_total_sum, 0)), round(coalesce(m.v_tax_sum, 0)),
               round(coalesce(m.nv_total_sum, 0)), round(coalesce(m.nv_tax_sum, 0)))
              <> (round(coalesce(d.v_total_sum, 0)), round(coalesce(d.v_tax_sum, 0)),
                  round(coalesce(d.nv_total_sum, 0)), round(coalesce(d.nv_tax_sum, 0))));
end;

-- Whoever prepares or transfers does so alone until the commit.
create procedure lock_duzon_iu(franchise text) language sql set search_path from current as $$
select lock_owner('duzon iU of ' || franchise)
$$;

-- Brings the stores' figures up to date and tells whether any of them has something to book.
create function renew_duzon_iu_figures(franchise text, month text) returns boolean
language plpgsql set search_path from current as $$
begin
    call lock_duzon_iu(franchise);
    -- A store whose figures were deleted starts anew.
    delete from sim_fran_duzon_server s
    where franchise_idx = franchise and year_month_date = month
      and store_idx not in (select store_idx from elg_duzon_iu_data_log
                            where franchise_idx = franchise and year_month_date = month);
    delete from elg_duzon_iu_data_log
    where franchise_idx = franchise and year_month_date = month
      and store_idx not in (select store_idx from sim_fran_duzon_server
                            where franchise_idx = franchise and year_month_date = month and send_yn = 'Y');
    -- What was booked may have been taken back altogether.
    update elg_duzon_iu_data_log
    set (v_cnt, v_money_sum, v_tax_sum, v_total_sum, nv_cnt, nv_money_sum, nv_tax_sum, nv_total_sum) = (0, 0, 0, 0, 0, 0, 0, 0)
    where franchise_idx = franchise and year_month_date = month
      and store_idx in (select dzn_store_idx from erp_duzon_iu_store where dzn_use_yn = 'Y');

    insert into elg_duzon_iu_data_log
        (franchise_idx, year_month_date, dzn_code_company, store_idx, v_cnt, v_money_sum, v_tax_sum, v_total_sum,
         nv_cnt, nv_money_sum, nv_tax_sum, nv_total_sum)
    select franchise, month, z.dzn_code_company, m.*
    from duzon_iu_month(franchise, month) m join erp_duzon_iu_store z on z.dzn_store_idx = m.store_idx
    on conflict (franchise_idx, year_month_date, store_idx) do update
    set (dzn_code_company, v_cnt, v_money_sum, v_tax_sum, v_total_sum, nv_cnt, nv_money_sum, nv_tax_sum, nv_total_sum)
      = (excluded.dzn_code_company, excluded.v_cnt, excluded.v_money_sum, excluded.v_tax_sum, excluded.v_total_sum,
         excluded.nv_cnt, excluded.nv_money_sum, excluded.nv_tax_sum, excluded.nv_total_sum);

    update elg_duzon_iu_data_log
    set send_yn = case when store_idx in (select store_idx from duzon_iu_due
                                          where franchise_idx = franchise and year_month_date = month and amount <> 0)
                       then 'N' else 'Y' end
    where franchise_idx = franchise and year_month_date = month;
    return exists (select from elg_duzon_iu_data_log where franchise_idx = franchise and year_month_date = month and send_yn = 'N');
end $$;

create procedure sp_fran_duzon_iu_data_gen(arg_franchise_idx text, arg_work_date text, arg_version integer, arg_user_idx text)
language sql set search_path from current as $$
insert into elg_duzon_iu_log (franchise_idx, year_month_date, version_no, resend_count, create_date, reg_user, send_yn)
values (arg_franchise_idx, arg_work_date, arg_version, 0, sysdate(), arg_user_idx,
        case when renew_duzon_iu_figures(arg_franchise_idx, arg_work_date) then 'N' else 'Y' end)
on conflict (franchise_idx, year_month_date) do update
set (version_no, create_date, reg_user, send_yn) = (excluded.version_no, excluded.create_date, excluded.reg_user, excluded.send_yn)
$$;

create procedure sp_fran_duzon_iu_data_add(arg_franchise_idx text, arg_work_date text)
language plpgsql set search_path from current as $$
declare
    has_additions constant boolean := renew_duzon_iu_figures(arg_franchise_idx, arg_work_date);
begin
    update elg_duzon_iu_log set resend_count = case when has_additions then coalesce(resend_count, 0) + 1 else 0 end
    where franchise_idx = arg_franchise_idx and year_month_date = arg_work_date;
end $$;

-- Replaces the rows that wait. A voucher keeps its ID: by that a transfer recognises what an earlier one that was
-- cut off has left in the accounting database. `arg_option` changes nothing.
create procedure sp_fran_duzon_in_date_sim(arg_franchise_idx text, arg_work_date text, arg_option boolean)
language sql set search_path from current as $$
call lock_duzon_iu(arg_franchise_idx);
with replaced as (
    delete from sim_fran_duzon_server
    where franchise_idx = arg_franchise_idx and year_month_date = arg_work_date and send_yn = 'N'
    returning store_idx, dzn_row_id),
due as (select * from duzon_iu_due where franchise_idx = arg_franchise_idx and year_month_date = arg_work_date),
voucher as materialized (
    select store_idx, sum(amount) filter (where row_no = 2) as taxed,
           coalesce((select min(dzn_row_id) from replaced r where r.store_idx = due.store_idx),
                    sql_get_seq('D', 'DUZONIUVOUCHER', 5)) as id
    from due group by store_idx having bool_or(amount <> 0))
insert into sim_fran_duzon_server
    (franchise_idx, year_month_date, store_idx, send_yn, dzn_row_id, dzn_no_docu, dzn_row_no, dzn_no_doline,
     dzn_cd_company, dzn_cd_wdept, dzn_id_write, dzn_cd_pc, dzn_bizarea, dzn_cd_docu, dzn_st_docu, dzn_dt_acct,
     dzn_dt_write, dzn_nm_pumm, dzn_nm_note, dzn_no_tax, dzn_tp_drcr, dzn_cd_acct, dzn_amt, dzn_cd_partner,
     dzn_nm_partner, dzn_cd_mngd1, dzn_nm_mngd1, dzn_no_company, dzn_nm_ceo, dzn_tp_job, dzn_cls_job,
     dzn_dt_start, dzn_tp_tax, dzn_am_taxstd, dzn_am_addtax)
select arg_franchise_idx, arg_work_date, v.store_idx, 'N', v.id, v.id, row_no,
       row_number() over (partition by v.id order by row_no),
       f.dzn_co_cd, f.dzn_id_write, f.dzn_cd_wdept, -- the settings keep department and employee crosswise
       f.dzn_yesan_danwe, f.dzn_yesan_danwe, '11', '1', last_day, to_char(sysdate(), 'YYYYMMDD'), note, note, '*',
       case row_no when 1 then '1' else '2' end,
       case row_no when 1 then f.dzn_acct_cd_left1 when 3 then f.dzn_acct_cd_right2 else f.dzn_acct_cd_right1 end,
       amount, z.dzn_code_company, s.store_nm, z.dzn_duzon_iu_code, s.store_nm, z.dzn_no_company, s.ceo_nm, s.biz_type,
       s.biz_kind, last_day, case row_no when 3 then '11' when 4 then '13' end,
       case row_no when 3 then v.taxed when 4 then amount end, case row_no when 3 then amount end
from voucher v join due using (store_idx)
join erp_duzon_iu_store z on z.dzn_store_idx = v.store_idx
join directory.ecm_store_info s on s.store_idx = v.store_idx
left join edm_franchise_duzon_iu f on f.dzn_franchise_idx = arg_franchise_idx
cross join lateral (select to_char(to_date(arg_work_date, 'YYYY-MM') + interval '1 month - 1 day', 'YYYYMMDD'),
                           concat(arg_work_date, ' 상품매출 ', s.store_nm)) t (last_day, note)
where amount <> 0 or row_no = 1
$$;
