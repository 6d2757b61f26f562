-- What a store owes, and who worked on a day, is asked without reading all that there ever was. Longer rows name nothing
-- and would not fit into the indexes, nor would the remains of a deletion: then the table is written anew.
do $$
begin
    delete from erp_store_balju where length(concat(balju_idx, store_idx, center_code, jeonpyo_state, total_sum)) > 500;
    if found then
        alter table erp_store_balju alter center_code type text using left(center_code, 500);
    end if;
    delete from ecm_ipgeum_record
    where length(concat(store_idx, ipgeum_date, center_code, ipgeum_kind, ipgeum_pn_money, ipgeum_bank_money)) > 500;
    if found then
        alter table ecm_ipgeum_record alter center_code type text using left(center_code, 500);
    end if;
end $$;
drop index erp_store_balju_store_idx_chulgo_date_idx;
create index on erp_store_balju (store_idx, chulgo_date) include (center_code, jeonpyo_state, total_sum, balju_idx);
drop index ecm_ipgeum_record_store_idx_ipgeum_date_idx;
create index on ecm_ipgeum_record (store_idx, ipgeum_date)
    include (center_code, ipgeum_kind, ipgeum_pn_money, ipgeum_bank_money, reg_date);
create index on ei_working (store_idx, emp_no) where sum_flag = 'N';
create index on ei_working_sum (replace(left(workstarttime, 10), '-', ''));
analyze ei_working_sum;
