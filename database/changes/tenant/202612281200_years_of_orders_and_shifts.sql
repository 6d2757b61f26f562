-- What a store owes, and who worked on a day, is asked without reading all that there ever was. Texts that name nothing
-- and would not fit into the indexes are shortened, and the table written anew, as an update would leave their remains.
do $$
begin
    if exists (select from erp_store_balju
               where length(concat(balju_idx, store_idx, center_code, jeonpyo_state, total_sum)) > 500) then
        alter table erp_store_balju
            alter balju_idx type text using case when length(balju_idx) > 100 then md5(balju_idx) else balju_idx end,
            alter store_idx type text using left(store_idx, 100), alter center_code type text using left(center_code, 100),
            alter jeonpyo_state type text using left(jeonpyo_state, 100),
            alter total_sum type numeric using left(total_sum::text, 100)::numeric;
    end if;
    if exists (select from ecm_ipgeum_record
               where length(concat(store_idx, ipgeum_date, center_code, ipgeum_kind, ipgeum_pn_money, ipgeum_bank_money)) > 500) then
        alter table ecm_ipgeum_record
            alter store_idx type text using left(store_idx, 100), alter ipgeum_date type text using left(ipgeum_date, 100),
            alter center_code type text using left(center_code, 100), alter ipgeum_kind type text using left(ipgeum_kind, 100),
            alter ipgeum_pn_money type numeric using left(ipgeum_pn_money::text, 100)::numeric,
            alter ipgeum_bank_money type numeric using left(ipgeum_bank_money::text, 100)::numeric;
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
