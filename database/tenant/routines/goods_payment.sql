-- Received orders that wait for immediate payment. They do where the franchise has the service and head office
-- has restricted the store to it; what was ordered before the restriction is paid the usual way.
create function fn_ksanp_balju_check(franchise text, store text) returns integer language sql stable
return (select count(*)::integer
        from erp_loan_store r join unpaid_order b using (store_idx)
        where r.store_idx = store and r.store_loan_use_yn = 'Y' and b.jeonpyo_state = 'C'
          and b.reg_date >= coalesce(r.update_date, r.reg_date, '-infinity')
          and exists (select from directory.edm_ksanp k where k.franchise_idx = franchise and k.ksanp_use_yn = 'Y'));
