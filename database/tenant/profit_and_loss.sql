-- Running costs and income statements.

create table erp_daily_maintenance_fee (
    store_idx        text,  -- ref ecm_store_info
    reg_dt           text,  -- day 'YYYYMMDD'
    maintenance_idx  text,  -- expense item; '000' = card fee; ref erp_maintenance_fee_info
    maintenance_gb   text,  -- '2' daily
    maintenance_type text,  -- '1' card fee, '2' expense
    amt              numeric,  -- amount in won (whole won)
    bigo             text,  -- day's note for the item
    upd_dt           timestamp,  -- database time of the last write
    upd_emp_no       text,  -- user key of the last writer
    primary key (store_idx, reg_dt, maintenance_idx, maintenance_gb, maintenance_type)
);
comment on table erp_daily_maintenance_fee is 'Daily expenses of a store';

create table erp_maintenance_fee_info (
    store_idx        text,  -- ref ecm_store_info
    maintenance_idx  text,
    maintenance_nm   text,  -- max 200
    maintenance_type text,  -- '1' card fee, '2' expense
    primary key (store_idx, maintenance_idx)
);
comment on table erp_maintenance_fee_info is 'Expense items of a store; entered by the maker';

create table ecm_incomestate (
    store_idx            text,  -- ref ecm_store_info
    sal_ymd              text,  -- month 'YYYYMM'
    pos_cash             numeric,  -- POS sales in cash
    pos_card             numeric,  -- POS sales by card
    pos_weasang          numeric,  -- POS sales on credit
    pos_gift             numeric,  -- POS sales by gift certificate
    pos_vat              numeric,  -- tax of the POS sales
    pos_total            numeric,  -- net POS sales
    prime_material_pay   numeric,  -- shipments less returns of the store ledger
    prime_code_pay       numeric,  -- cash withdrawals at the POS
    prime_direct_pay     numeric,  -- direct purchases
    prime_etc_pay        numeric,  -- other cost of goods
    prime_total          numeric,  -- cost of goods
    main_labor_pay1      numeric,  -- wages
    main_labor_pay2      numeric,  -- wages from the attendance data
    main_water_pay       numeric,  -- water
    main_electricity_pay numeric,  -- electricity
    main_gas_pay         numeric,  -- gas
    main_internet_pay    numeric,  -- internet
    main_lease_pay       numeric,  -- rent
    main_building_pay    numeric,  -- building
    main_insure_pay      numeric,  -- insurance
    main_nps_pay         numeric,  -- national pension
    main_nhic_pay        numeric,  -- health insurance
    main_ei_pay          numeric,  -- employment insurance
    main_sanjae_pay      numeric,  -- accident insurance
    main_ad_pay          numeric,  -- advertising
    main_welfare_pay     numeric,  -- welfare
    main_clean_pay       numeric,  -- clean
    main_supply_pay      numeric,  -- supplies
    main_bank_pay        numeric,  -- bank charges
    main_outlay_pay1     numeric,  -- outlay 1
    main_outlay_pay2     numeric,  -- outlay 2
    main_etc_pay1        numeric,  -- other 1
    main_etc_pay2        numeric,  -- other 2
    main_etc_pay3        numeric,  -- other 3
    main_etc_vat         numeric,  -- VAT
    main_total           numeric,  -- operating costs
    total_benefit        numeric,  -- profit
    upd_dt               text,  -- 'YYYY-MM-DD HH24:MI:SS'
    primary key (store_idx, sal_ymd)
);
comment on table ecm_incomestate is 'Income statement of a store and month';
