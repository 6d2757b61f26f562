-- Members of a group share the codes of centres and materials; a material need not have a centre.
alter table erp_center_mat_day_sum add franchise_idx text, drop constraint erp_center_mat_day_sum_pkey,
    add unique nulls not distinct (franchise_idx, center_code, mat_in_cd, base_day);
alter table erp_center_mat_month_sum add franchise_idx text, drop constraint erp_center_mat_month_sum_pkey,
    add unique nulls not distinct (franchise_idx, center_code, mat_in_cd, base_year_month);
alter table erp_center_mat_day_sum alter center_code drop not null;
alter table erp_center_mat_month_sum alter center_code drop not null;

update erp_center_mat_day_sum s
set franchise_idx = (select franchise_idx from ecm_jaje_master m where m.jaje_code = s.mat_in_cd
                     order by m.center_code is distinct from s.center_code, franchise_idx limit 1);
update erp_center_mat_month_sum s
set franchise_idx = (select franchise_idx from ecm_jaje_master m where m.jaje_code = s.mat_in_cd
                     order by m.center_code is distinct from s.center_code, franchise_idx limit 1);
