alter table erp_secom_temp add first_day date;
