insert into system_option_list (option_type, option_cd, option_nm, option_seq)
select 'ERP_NOTICE', 'SMS', 'SMS', 4
where not exists (select from system_option_list where option_type = 'ERP_NOTICE' and option_cd = 'SMS');
