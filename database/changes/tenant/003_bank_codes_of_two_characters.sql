update local_option_list set option_cd = right(option_cd, 2) where option_type = 'VIRTUALACCOUNT' and option_cd like '0__';
update erp_vbank set vb_bank_code = right(vb_bank_code, 2) where vb_bank_code like '0__';
