-- Materials that became dearer in the last days, as they were before.
insert into elg_ecm_jaje_master
select old.*
from (values ('돼지 목살', 1), ('깐마늘', 3), ('신동진쌀', 5)) changed (jaje_name, ago)
join ecm_jaje_master m using (jaje_name)
join directory.erp_user u on u.franchise_idx = m.franchise_idx and u.us_code = 'HEAD'
cross join chain
cross join jsonb_populate_record(null::elg_ecm_jaje_master, to_jsonb(m) || jsonb_build_object(
    'create_date', today - ago + time '10:20', 'upd_user', u.us_idx, 'work_ip', '192.168.0.21', 'work_computer', 'PURCHASE-1',
    'buy_price1', buy_price1 - 1500, 'release_price1', release_price1 - 2000)) old;

-- Prices that the group's master has sent to a member: its own ones, which the member has now.
insert into ecm_jaje_master_group_apply
select sent.*
from member_price p
join directory.erp_user u on u.franchise_idx = p.master_franchise_idx and u.us_code = 'GROUP'
cross join chain
cross join jsonb_populate_record(null::ecm_jaje_master_group_apply, to_jsonb(p) || jsonb_build_object(
    'group_temp_idx', pg_temp.idx('I', today - 2, 61101), 'apply_date', today - 2 + time '15:00', 'user_idx', u.us_idx)) sent
where p.franchise_nm = '가온들푸드' and p.reg_type is null;
