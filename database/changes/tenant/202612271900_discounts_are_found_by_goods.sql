-- Longer codes name no store and no goods, and would not fit into the index, nor would the remains of an update.
delete from dc_master where length(store_idx) > 100;
alter table dc_master alter prodcd type text using left(prodcd, 100);
create index on dc_master (store_idx, prodcd);
