-- What a store owes head office.

create function deposit_amount(deposit ecm_ipgeum_record) returns numeric language sql immutable
return coalesce(case deposit.ipgeum_kind when 'P' then deposit.ipgeum_pn_money
                                         else deposit.ipgeum_bank_money end, 0);

-- Orders from their confirmation on, less confirmed returns and deposits, of the days before `until_date`; of
-- one centre or, without one, of all.
create function receivable(store_idx text, center_code text, until_date timestamp) returns numeric
language sql stable
begin atomic
    select coalesce((select sum(o.total_sum) from erp_store_balju o
                     where o.store_idx = receivable.store_idx and o.jeonpyo_state in ('A', 'B', 'C')
                       and o.chulgo_date < until_date
                       and (o.center_code = receivable.center_code or receivable.center_code is null)), 0)
         - coalesce((select sum(r.total_sum) from erp_store_banpum r
                     where r.store_idx = receivable.store_idx and r.jeonpyo_state = 'A'
                       and r.chulgo_date < until_date
                       and (r.center_code = receivable.center_code or receivable.center_code is null)), 0)
         - coalesce((select sum(deposit_amount(d)) from ecm_ipgeum_record d
                     where d.store_idx = receivable.store_idx
                       and d.ipgeum_date <= to_char(until_date - interval '1 microsecond', 'YYYY-MM-DD')
                       and (d.center_code = receivable.center_code or receivable.center_code is null)), 0);
end;

create function get_misu_sum2(franchise_idx text, store_idx text, until_date timestamp) returns numeric
language sql stable
return receivable(store_idx, null, until_date);

create function get_misu_sum2_center(franchise_idx text, store_idx text, center_code text, until_date timestamp)
returns numeric language sql stable
return receivable(store_idx, center_code, until_date);
