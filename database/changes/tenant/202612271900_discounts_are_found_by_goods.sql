-- A longer code names no goods and would not fit into the index, nor would the remains of an update.
alter table dc_master alter prodcd type text using left(prodcd, 100);
create index on dc_master (store_idx, prodcd);
