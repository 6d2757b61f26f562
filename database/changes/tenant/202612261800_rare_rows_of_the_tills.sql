drop index os_pay_refund_ymd_store_idx_idx;
create index os_pay_refunds_of_day on os_pay (refund_ymd, store_idx, sal_ymd, sal_seq) where refund_ymd is not null;
create index os_pay_refunds_of_bill on os_pay (store_idx, sal_ymd, sal_seq, refund_ymd) where refund_ymd is not null;
create index on os_order (store_idx, sal_ymd, sal_seq) where qty < 0;
create index on os_order (store_idx, sal_ymd, sal_seq) where coalesce(point_dc, 0) <> 0;
create statistics os_order_points on (coalesce(point_dc, 0)) from os_order;
create statistics os_master_key (ndistinct) on store_idx, sal_ymd, sal_seq from os_master;
analyze os_master, os_order;
