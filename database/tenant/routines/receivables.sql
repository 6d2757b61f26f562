-- What a store owes head office.

-- Royalties that wait for an order to bill them.
create view due_royalty as
select * from erp_store_balju_royalty where balju_idx is null and pay_date <= to_char(sysdate(), 'YYYY-MM');
do $$
begin
    execute format('grant update on due_royalty to %I', current_schema()); -- hold_royalties locks them
end $$;

-- What was paid through the payment service is not owed.
create view unpaid_order as
select * from erp_store_balju o where not exists (select from erp_loan l where l.balju_idx = o.balju_idx and l.state_yn = 'Y');

create function deposit_amount(deposit ecm_ipgeum_record) returns numeric language sql immutable
return coalesce(case deposit.ipgeum_kind when 'P' then deposit.ipgeum_pn_money
                                         else deposit.ipgeum_bank_money end, 0);

-- The states in which a store's orders are owed: from confirmation on or, where the franchise wants it, from shipment.
-- This and the next are asked for many stores one by one, and in this language planned only once.
create function owed_states(store text) returns text[] language plpgsql stable set search_path from current as $$
begin
    return case when exists (
        select from directory.ecm_store_info s
        join directory.ecm_brand b using (brand_idx)
        join erp_config_setup c on c.store_idx = b.franchise_idx and c.fran_or_store_or_brand = '1'
        where s.store_idx = store and c.option_name = 'BALJU_MISU_CONFIRM_TYPE_FRANCHISE'
          and c.data_01 = 'TYPE_B') then array['B', 'C'] else array['A', 'B', 'C'] end;
end $$;

-- Orders that are owed, less confirmed returns and deposits, of the days before `until_date`; of
-- one centre or, without one, of all.
create function receivable(store text, center text, until_date timestamp) returns numeric
language plpgsql stable set search_path from current as $$
declare
    owed constant text[] := owed_states(store);
begin
    return coalesce((select sum(o.total_sum) from unpaid_order o
                     where o.store_idx = store and o.jeonpyo_state = any(owed) and o.chulgo_date < until_date
                       and (o.center_code = center or center is null)), 0)
         - coalesce((select sum(r.total_sum) from erp_store_banpum r
                     where r.store_idx = store and r.jeonpyo_state = 'A' and r.chulgo_date < until_date
                       and (r.center_code = center or center is null)), 0)
         - coalesce((select sum(deposit_amount(d)) from ecm_ipgeum_record d
                     where d.store_idx = store
                       and d.ipgeum_date <= to_char(until_date - interval '1 microsecond', 'YYYY-MM-DD')
                       and (d.center_code = center or center is null)), 0);
end $$;

create function get_misu_sum2(franchise_idx text, store_idx text, until_date timestamp) returns numeric
language sql stable
return receivable(store_idx, null, until_date);

create function get_misu_sum2_center(franchise_idx text, store_idx text, center_code text, until_date timestamp)
returns numeric language sql stable
return receivable(store_idx, center_code, until_date);

-- What a store may still order. Open orders are submitted, and not owed yet; `left_out` is one that is being edited.
create function store_credit(store text, center text, left_out text)
returns table (is_checked boolean, credit_limit numeric, receivables numeric, open_orders numeric, available numeric,
               royalty numeric) language sql stable
begin atomic
    select e.yeosin_enabled is not distinct from 'Y', c.*, c.credit_limit - c.receivables - c.open_orders,
           (select coalesce(sum(r.pay_money), 0) from due_royalty r where r.store_idx = store)
    from directory.edm_store_erp e,
    lateral (select coalesce(e.yeosinhando, 0), receivable(store, center, sysdate() + interval '30 days'),
                    coalesce(sum(o.total_sum), 0)
             from unpaid_order o
             where o.store_idx = store and o.jeonpyo_state in ('Y', 'A') and o.jeonpyo_state <> all(owed_states(store))
               and o.balju_idx is distinct from left_out and (o.center_code = center or center is null)
            ) c (credit_limit, receivables, open_orders)
    where e.erp_store_idx = store
    order by e.erp_idx limit 1;
end;
