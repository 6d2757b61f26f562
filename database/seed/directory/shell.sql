-- The maker's notices that the message window opens.
insert into system_option_list (option_type, option_cd, option_nm, option_seq) values ('ERP_NOTICE', 'SMS', 'SMS', 4);
