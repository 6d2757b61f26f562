alter table erp_store_balju_list_temp add royalty_idx text;
