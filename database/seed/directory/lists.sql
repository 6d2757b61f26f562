-- The service kind of every tenant: without it nobody can log in.
insert into system_option_list (option_type, option_cd, option_nm, option_seq, option_nm1, option_nm4)
values ('POS_DIVISION', '1', '프랜차이즈', 1, 'SERVICE', 'DarevODU');
