create index on dc_master (store_idx, prodcd);
