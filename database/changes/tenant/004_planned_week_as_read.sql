alter table erp_secom_temp add old_starts text[], add old_ends text[];
