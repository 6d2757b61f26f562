alter table erp_purchase_order add moved_date date;
alter table erp_purchase_order_list add late_date date;
