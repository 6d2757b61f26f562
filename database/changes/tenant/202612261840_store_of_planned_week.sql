alter table erp_secom_temp add sabun text;
