-- The rows from which the statements of orders (kind 1), returns (2) and disposals (3) are printed.

-- Franchises that have something of their own on their statements. The program knows the first two rules as
-- IsClientGroupC and IsMaterialCostClient.
create function statement_rule(franchise_idx text, rule text) returns boolean language sql immutable
return (franchise_idx, rule) in (
    ('F17011300001', 'debt per centre'), ('F11062000001', 'debt per centre'),
    ('F18031900001', 'debt per centre'), ('F19021300001', 'debt per centre'),
    ('F17011300001', 'trace number'), ('F11062000001', 'trace number'),
    ('F13032800001', 'classes mixed'));

-- A line of a voucher, with the voucher's sums (f_) and what its store owes before and after it, if that is asked for.
create type statement_line as (
    franchise_idx text, store_idx text, center_code text, day date, note text, bankbook_code text,
    f_money_sum numeric, f_tax_sum numeric, f_total_sum numeric,
    last_misu numeric, misu_sum numeric, last_ipgum numeric,
    line_idx text, jaje_code text, unit_gubun text, qty numeric, release_price numeric,
    money_sum numeric, tax_sum numeric, total_sum numeric, trace_number text);

-- The vouchers of a day follow each other by their keys. A disposal changes no debt, nor does an order that is paid.
-- Many are read one by one: planning each anew would take longer than reading it.
create function statement_lines(kind integer, voucher text, with_debt boolean default true) returns setof statement_line
language plpgsql stable set search_path from current as $$
begin return query
with head as (
    select h.*, b.franchise_idx,
           case when statement_rule(b.franchise_idx, 'debt per centre') then h.center_code end as debt_center
    from (select balju_idx, store_idx, center_code, chulgo_date as day, money_sum, tax_sum, total_sum, note,
                 jeonpyo_state as order_state
          from erp_store_balju where kind = 1
          union all
          select balju_idx, store_idx, center_code, chulgo_date, money_sum, tax_sum, total_sum, note, null
          from erp_store_banpum where kind = 2
          union all
          select balju_idx, store_idx, center_code, chulgo_date, money_sum, tax_sum, total_sum, note, null
          from erp_store_disuse where kind = 3) h
    join directory.ecm_store_info s using (store_idx)
    join directory.ecm_brand b using (brand_idx)
    where h.balju_idx = voucher
), debt as materialized (
    select receivable(h.store_idx, h.debt_center, h.day) + orders.earlier - returns.earlier as before,
           case kind when 1 then coalesce((select o.total_sum from unpaid_order o where o.balju_idx = h.balju_idx), 0)
                     when 2 then -h.total_sum else 0 end as change,
           deposits.of_day, deposits.latest
    from head h
    cross join lateral (
        select coalesce(sum(o.total_sum), 0) as earlier from unpaid_order o
        -- A draft, or what was taken back, is not owed. Papers of orders that all wait for the same follow each other.
        where o.jeonpyo_state = any (owed_states(h.store_idx) || nullif(h.order_state, 'N'))
          and o.store_idx = h.store_idx and o.chulgo_date = h.day and o.balju_idx < h.balju_idx
          and (o.center_code = h.debt_center or h.debt_center is null)) orders
    cross join lateral (
        select coalesce(sum(r.total_sum), 0) as earlier from erp_store_banpum r
        where kind <> 1 and r.jeonpyo_state = 'A'
          and r.store_idx = h.store_idx and r.chulgo_date = h.day and r.balju_idx < h.balju_idx
          and (r.center_code = h.debt_center or h.debt_center is null)) returns
    cross join lateral (
        select coalesce(sum(deposit_amount(d)) filter (where d.ipgeum_date = h.day::text), 0) as of_day,
               coalesce((array_agg(deposit_amount(d) order by d.reg_date desc nulls last))[1], 0) as latest
        from ecm_ipgeum_record d
        where d.store_idx = h.store_idx and (d.center_code = h.debt_center or h.debt_center is null)) deposits
    where with_debt
), line as (
    select balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, money_sum,
           tax_sum, total_sum
    from erp_store_balju_list where kind = 1 and balju_idx = voucher
    union all
    select balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, money_sum,
           tax_sum, total_sum
    from erp_store_banpum_list where kind = 2 and balju_idx = voucher
    union all
    select balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, money_sum,
           tax_sum, total_sum
    from erp_store_disuse_list where kind = 3 and balju_idx = voucher
)
select h.franchise_idx, h.store_idx, h.center_code, h.day, h.note, e.bankbook_code,
       h.money_sum, h.tax_sum, h.total_sum,
       debt.before, debt.before + coalesce(debt.change, 0) - debt.of_day, debt.latest,
       l.balju_list_idx, l.jaje_code, l.unit_gubun, case l.unit_gubun when 'W' then l.jaje_qty else l.unit_qty end,
       l.release_price, l.money_sum, l.tax_sum, l.total_sum,
       case when kind = 1 and statement_rule(h.franchise_idx, 'trace number')
            then (select max(mng_code) from erp_store_balju_list_ext2 t
                  where t.balju_list_idx = l.balju_list_idx) end
from head h left join debt on true join line l using (balju_idx)
left join edm_store_erp_extend e on e.store_idx = h.store_idx;
end $$;

-- The same for a member of a franchise group, whose vouchers may lie in a schema of its own.
create function statement_lines(kind integer, voucher text, master_idx text, member_idx text,
                                with_debt boolean default true)
returns setof statement_line language plpgsql stable security definer set search_path from current as $$
declare
    home text;
begin
    for home in select coalesce(dbuser_id, current_schema()) from ecm_franchise_group
                where master_franchise_idx = master_idx and franchise_idx = member_idx and is_use = 'Y'
                union all select current_schema() where master_idx is null loop
        return query execute format('select * from %I.statement_lines($1, $2, $3)', home)
                     using kind, voucher, with_debt;
    end loop;
end $$;

-- Who supplies, head office or its centre, and who receives.
create function statement_parties(store text, franchise text, center text, master_idx text, member_idx text,
                                  supplier text,
                                  out biz_no text, out store_nm text, out ceo_nm text, out addr text,
                                  out biz_condition text, out biz_item text,
                                  out franchise_biz_no text, out franchise_nm text, out franchise_ceoname text,
                                  out franchise_addr text, out franchise_condition text, out franchise_item text)
language sql stable set search_path from current as $$
select s.biz_no, s.store_nm, s.ceo_nm, concat_ws(' ', s.addr, s.addr_detail), s.biz_type, s.biz_kind, supplying.*
from directory.ecm_store_info s
left join lateral (
    select regexp_replace(c.center_biz_no, '[^0-9]', '', 'g'), c.center_name, c.center_ceo_nm,
           concat_ws(' ', c.center_addr, c.center_addrdetail), c.center_business_condition, c.center_business_type
    from ecm_controlcenter_all c
    where supplier = 'CENTER' and c.franchise_idx = franchise and c.center_code = center
    union all
    select coalesce(g.franchise_biz_no, f.franchise_biz_no), coalesce(g.franchise_nm, f.franchise_nm),
           coalesce(g.franchise_ceoname, f.franchise_ceoname), coalesce(g.franchise_addr, f.franchise_addr),
           f.franchise_biz_type, f.franchise_biz_kind
    from directory.ecm_franchise f
    left join ecm_franchise_group g on g.master_franchise_idx = master_idx and g.franchise_idx = member_idx
    where supplier <> 'CENTER' and f.franchise_idx = franchise) supplying on true
where s.store_idx = store
$$;

-- Writes the pages of a voucher. Each comes twice, for the supplier (odd group) and for the receiver, line by
-- line, and is filled up with rows that carry only what the foot of the page shows. Returns the last page's first
-- group and the last row.
create function write_statement(kind integer, master_idx text, member_idx text, print_key text,
                                first_group integer, last_row integer, voucher text, print_option integer,
                                supplier text, sort_name text, out last_group integer, out idx_no integer)
language plpgsql set search_path from current as $$
declare
    per_page constant integer := case print_option when 1 then 25 else 15 end;
begin
    with line as (
        select l.*, m.jaje_name, m.standard_type,
               case l.unit_gubun when 'W' then m.weight_unit else m.release_unit end as unit,
               (count(*) over () + per_page - 1) / per_page as pages,
               row_number() over (order by
                   case when not statement_rule(l.franchise_idx, 'classes mixed') then m.jaje_l1_cd end,
                   case when sort_name <> 'SORT_CODE' then m.jaje_name end, m.jaje_code, l.line_idx) as count_no
        from statement_lines(kind, voucher, master_idx, member_idx) l
        join ecm_jaje_master_all m on m.franchise_idx = l.franchise_idx and m.jaje_code = l.jaje_code
    ), any_line as (
        select * from line limit 1
    ), parties as (
        select p.* from any_line l
        cross join statement_parties(l.store_idx, l.franchise_idx, l.center_code, master_idx, member_idx,
                                     supplier) p
    )
    insert into erp_store_balju_prn_temp (
        group_idx, group_no, idx, franchise_idx, pageno, misu_sum, last_ipgum, last_misu, reg_date,
        f_money_sum, f_tax_sum, f_total_sum,
        count_no, balju_idx, biz_no, store_nm, addr,
        franchise_biz_no, franchise_nm, franchise_ceoname, franchise_addr,
        jaje_name, standard_type, release_unit, jaje_qty, release_price, money_sum, tax_sum, total_sum)
    select print_key, first_group + 2 * page + copy, last_row + 2 * slot - 1 + copy, member_idx,
           concat(page + 1, '/', any_line.pages), any_line.misu_sum, any_line.last_ipgum, any_line.last_misu,
           any_line.day::text, any_line.f_money_sum, any_line.f_tax_sum, any_line.f_total_sum,
           l.count_no, case when l.count_no is not null then voucher end, p.biz_no, p.store_nm, p.addr,
           p.franchise_biz_no, p.franchise_nm, p.franchise_ceoname, p.franchise_addr,
           l.jaje_name || coalesce(':' || l.trace_number, ''), l.standard_type, l.unit, l.qty,
           l.release_price, l.money_sum, l.tax_sum, l.total_sum
    from any_line
    cross join generate_series(1, any_line.pages * per_page) slot
    cross join lateral (select (slot - 1) / per_page as page) pages
    cross join generate_series(0, 1) copy
    left join line l on l.count_no = slot
    left join parties p on l.count_no is not null;

    get diagnostics idx_no = row_count;
    last_group := first_group + greatest(idx_no / per_page - 2, 0);
    idx_no := last_row + idx_no;
end $$;

-- Called with their arguments by name.
create function insert_erpstorebalju_prntemp(
    arg_group_idx text, arg_group_no integer, arg_idx_no integer, arg_jeonpyo_idx text,
    arg_print_option integer, arg_fran_or_center text, arg_sort_name text,
    out arg_return_group_no integer, out arg_return_idx_no integer)
language sql as
'select * from write_statement(1, null, null, arg_group_idx, arg_group_no, arg_idx_no,
                              arg_jeonpyo_idx, arg_print_option, arg_fran_or_center, arg_sort_name)';

create function insert_erpstorebanpum_prntemp(
    arg_group_idx text, arg_group_no integer, arg_idx_no integer, arg_jeonpyo_idx text,
    arg_print_option integer, arg_fran_or_center text, arg_sort_name text,
    out arg_return_group_no integer, out arg_return_idx_no integer)
language sql as
'select * from write_statement(2, null, null, arg_group_idx, arg_group_no, arg_idx_no,
                              arg_jeonpyo_idx, arg_print_option, arg_fran_or_center, arg_sort_name)';

create function insert_erpstoredisuse_prntemp(
    arg_group_idx text, arg_group_no integer, arg_idx_no integer, arg_jeonpyo_idx text,
    arg_print_option integer, arg_fran_or_center text, arg_sort_name text,
    out arg_return_group_no integer, out arg_return_idx_no integer)
language sql as
'select * from write_statement(3, null, null, arg_group_idx, arg_group_no, arg_idx_no,
                              arg_jeonpyo_idx, arg_print_option, arg_fran_or_center, arg_sort_name)';

-- The vouchers of a member of the franchise group.
create function insert_erpstorebalju_prntemp2(
    arg_master_franchise_idx text, arg_franchise_idx text, arg_group_idx text, arg_group_no integer,
    arg_idx_no integer, arg_jeonpyo_idx text, arg_print_option integer, arg_fran_or_center text,
    arg_sort_name text,
    out arg_return_group_no integer, out arg_return_idx_no integer)
language sql as
'select * from write_statement(1, arg_master_franchise_idx, arg_franchise_idx, arg_group_idx, arg_group_no,
                              arg_idx_no, arg_jeonpyo_idx, arg_print_option, arg_fran_or_center, arg_sort_name)';

create function insert_erpstorebanpum_prntemp2(
    arg_group_idx text, arg_group_no integer, arg_idx_no integer, arg_master_franchise_idx text,
    arg_franchise_idx text, arg_jeonpyo_idx text, arg_print_option integer, arg_fran_or_center text,
    arg_sort_name text,
    out arg_return_group_no integer, out arg_return_idx_no integer)
language sql as
'select * from write_statement(2, arg_master_franchise_idx, arg_franchise_idx, arg_group_idx, arg_group_no,
                              arg_idx_no, arg_jeonpyo_idx, arg_print_option, arg_fran_or_center, arg_sort_name)';

create function insert_erpstoredisuse_prntemp2(
    arg_group_idx text, arg_group_no integer, arg_idx_no integer, arg_master_franchise_idx text,
    arg_franchise_idx text, arg_jeonpyo_idx text, arg_print_option integer, arg_fran_or_center text,
    arg_sort_name text,
    out arg_return_group_no integer, out arg_return_idx_no integer)
language sql as
'select * from write_statement(3, arg_master_franchise_idx, arg_franchise_idx, arg_group_idx, arg_group_no,
                              arg_idx_no, arg_jeonpyo_idx, arg_print_option, arg_fran_or_center, arg_sort_name)';
