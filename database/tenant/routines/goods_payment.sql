-- Received orders that wait for immediate payment. They do where the franchise has the service and head office
-- has restricted the store to it; what was ordered before the restriction is paid the usual way.
create function fn_ksanp_balju_check(franchise text, store text) returns integer language sql stable
return (select count(*)::integer
        from erp_loan_store r join erp_store_balju b using (store_idx)
        where r.store_idx = store and r.store_loan_use_yn = 'Y' and b.jeonpyo_state = 'C'
          and b.reg_date >= coalesce(r.update_date, r.reg_date, '-infinity')
          and not exists (select from erp_loan l where l.balju_idx = b.balju_idx and l.state_yn = 'Y')
          and exists (select from directory.edm_ksanp k where k.franchise_idx = franchise and k.ksanp_use_yn = 'Y'));
