alter table erp_store_balju_list_add_his add balju_list_idx text;
create index on erp_store_balju_list_add_his (balju_list_idx);
