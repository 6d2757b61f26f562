-- The rows from which the tax invoices of orders are printed.

-- Writes one invoice over the vouchers: the supplier's copy and, equal to it, the receiver's, each of the four
-- lines that the form has. More materials than that are summed up in one line. Every row names both parties.
create function write_tax_invoice(master_idx text, member_idx text, print_key text, first_group integer,
                                  last_row integer, vouchers text[], reg_date text, supplier text,
                                  out last_group integer, out idx_no integer)
language plpgsql set search_path from current as $$
begin
    with source as (
        select b.franchise_idx, o.store_idx, o.center_code, l.jaje_code, l.unit_gubun,
               case l.unit_gubun when 'W' then l.jaje_qty else l.unit_qty end as qty,
               l.release_price, l.money_sum, l.tax_sum, m.jaje_name, m.standard_type
        from erp_store_balju_all o
        join erp_store_balju_list_all l using (home, balju_idx)
        join directory.ecm_store_info s using (store_idx)
        join directory.ecm_brand b using (brand_idx)
        join ecm_jaje_master_all m on m.franchise_idx = b.franchise_idx and m.jaje_code = l.jaje_code
        where o.balju_idx = any(vouchers)
          and o.home = case when master_idx is null then current_schema() else (
              select coalesce(g.dbuser_id, current_schema()) from ecm_franchise_group g
              where g.master_franchise_idx = master_idx and g.franchise_idx = member_idx and g.is_use = 'Y') end
    ), material as (
        select jaje_name, standard_type, sum(qty) as qty, release_price, sum(money_sum) as money,
               sum(tax_sum) as tax, row_number() over (order by jaje_name, jaje_code, release_price) as no,
               count(*) over () as materials
        from source group by jaje_code, jaje_name, standard_type, unit_gubun, release_price
    ), line as (
        select no, jaje_name, standard_type, qty, release_price, money, tax from material where materials <= 4
        union all
        select 1, concat(min(jaje_name) filter (where no = 1), ' 외 ', count(*) - 1, '건'), null, null, null,
               sum(money), sum(tax)
        from material having count(*) > 4
    )
    insert into erp_store_balju_prn_temp (
        group_idx, group_no, idx, franchise_idx, balju_idx, reg_date,
        biz_no, store_nm, ceo_nm, addr, s_biz_kind, s_biz_type,
        franchise_biz_no, franchise_nm, franchise_ceoname, franchise_addr, f_biz_kind, f_biz_type,
        f_money_sum, f_tax_sum, f_total_sum,
        count_no, jaje_name, standard_type, jaje_qty, release_price, money_sum, tax_sum, total_sum)
    select print_key, first_group + copy, last_row + 2 * slot - 1 + copy, member_idx, vouchers[1],
           write_tax_invoice.reg_date,
           p.biz_no, p.store_nm, p.ceo_nm, p.addr, p.biz_condition, p.biz_item,
           p.franchise_biz_no, p.franchise_nm, p.franchise_ceoname, p.franchise_addr, p.franchise_condition,
           p.franchise_item, total.money, total.tax, total.money + total.tax,
           l.no, l.jaje_name, l.standard_type, l.qty, l.release_price, l.money, l.tax, l.money + l.tax
    from (select * from source limit 1) any_line
    cross join statement_parties(any_line.store_idx, any_line.franchise_idx, any_line.center_code, master_idx,
                                 member_idx, supplier) p
    cross join (select sum(money) as money, sum(tax) as tax from line) total
    cross join generate_series(1, 4) slot
    cross join generate_series(0, 1) copy
    left join line l on l.no = slot;

    get diagnostics idx_no = row_count;
    last_group := first_group; -- an invoice has one page
    idx_no := last_row + idx_no;
end $$;

-- One voucher.
create function insert_erpstorebaljub1_prntemp(
    arg_group_idx text, arg_group_no integer, arg_idx_no integer, arg_jeonpyo_idx text, arg_reg_date text,
    arg_fran_or_center text default 'FRANCHISE', out arg_return_group_no integer, out arg_return_idx_no integer)
language sql as
'select * from write_tax_invoice(null, null, arg_group_idx, arg_group_no, arg_idx_no, array[arg_jeonpyo_idx],
                                arg_reg_date, arg_fran_or_center)';

create function insert_erpstorebaljub1_prntmp2(
    arg_master_franchise_idx text, arg_franchise_idx text, arg_group_idx text, arg_group_no integer,
    arg_idx_no integer, arg_jeonpyo_idx text, arg_reg_date text, arg_fran_or_center text default 'FRANCHISE',
    out arg_return_group_no integer, out arg_return_idx_no integer)
language sql as
'select * from write_tax_invoice(arg_master_franchise_idx, arg_franchise_idx, arg_group_idx, arg_group_no,
                                arg_idx_no, array[arg_jeonpyo_idx], arg_reg_date, arg_fran_or_center)';

-- The vouchers of a store that stand in a work list; with a centre as supplier only those of that centre.
create function insert_erpstorebaljub2_prntemp(
    arg_group_idx text, arg_group_no integer, arg_idx_no integer, arg_store_idx text, arg_center_code text,
    arg_reg_date text, arg_fran_or_center text, arg_group_work_idx text,
    out arg_return_group_no integer, out arg_return_idx_no integer)
language sql as $$
select * from write_tax_invoice(null, null, arg_group_idx, arg_group_no, arg_idx_no, array(
    select o.balju_idx from erp_group_temp t join erp_store_balju o on o.balju_idx = t.data_idx
    where t.group_temp_idx = arg_group_work_idx and o.store_idx = arg_store_idx
      and (arg_fran_or_center <> 'CENTER' or o.center_code is not distinct from arg_center_code)
    order by o.balju_idx), arg_reg_date, arg_fran_or_center)
$$;

create function insert_erpstorebaljub2_prntmp2(
    arg_master_franchise_idx text, arg_franchise_idx text, arg_group_idx text, arg_group_no integer,
    arg_idx_no integer, arg_store_idx text, arg_center_code text, arg_reg_date text, arg_fran_or_center text,
    arg_group_work_idx text, out arg_return_group_no integer, out arg_return_idx_no integer)
language sql as $$
select * from write_tax_invoice(
    arg_master_franchise_idx, arg_franchise_idx, arg_group_idx, arg_group_no, arg_idx_no, array(
        select o.balju_idx from erp_group_temp t
        join erp_store_balju_group o on o.balju_idx = t.data_idx
                                    and o.master_franchise_idx = t.info1 and o.franchise_idx = t.info2
        where t.group_temp_idx = arg_group_work_idx
          and t.info1 = arg_master_franchise_idx and t.info2 = arg_franchise_idx and o.store_idx = arg_store_idx
          and (arg_fran_or_center <> 'CENTER' or o.center_code is not distinct from arg_center_code)
        order by o.balju_idx), arg_reg_date, arg_fran_or_center)
$$;
