create table erp_stock_count (
    place     text,
    owner     text,
    jaje_code text,
    base_day  date,
    primary key (place, owner, jaje_code, base_day)
);
comment on table erp_stock_count is 'What was counted when, also without a difference; written by the database';
insert into erp_stock_count
select * from (
    select 'store', store_idx, jaje_code, base_day from erp_store_jaje_count
    union
    select 'centre', franchise_idx, mat_in_cd, base_day from erp_center_mat_day_sum where recalc_qty <> 0 and franchise_idx is not null
    union
    select 'own', store_idx, mat_in_cd, base_day from erp_material_day_sum where recalc_qty <> 0) counted (place, owner, code, day)
where length(owner || code) <= 200; -- longer ones name nothing, and might not fit into the key
-- A mistyped day would hide all movements until then.
delete from erp_stock_count where base_day > current_date;
drop table erp_store_jaje_count;
