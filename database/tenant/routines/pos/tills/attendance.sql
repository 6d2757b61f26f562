-- The days that the tills have closed, and the clock-ins that they have not. A shift counts on the day it began.
-- `emp_nm` and `id` are as the till recorded them, `staff_nm` is the name that the user has now.
create view working_day as
select w.store_idx, e.emp_no, true as is_closed, replace(left(w.workstarttime, 10), '-', '') as ymd,
       trim(w.id) as id, nullif(trim(w.emp_nm), '') as emp_nm, e.emp_nm as staff_nm, e.emp_cardno,
       w.workstarttime, w.workendtime, w.outcnt, w.outtime, w.tottime, w.totsum
from ei_working_sum w join ei_employee e on e.store_idx = w.store_idx and e.emp_no = w.empno
union all
select distinct store_idx, emp_no, false, to_char(w.wk_date, 'YYYYMMDD'), trim(e.id), nullif(trim(e.emp_nm), ''),
       e.emp_nm, e.emp_cardno, w.wk_datetime, null::text, 0, 0, 0, 0::numeric
from ei_working w join ei_employee e using (store_idx, emp_no)
where w.sum_flag = 'N' and w.wk_cd = '01';

-- A work row for each person of a store's fingerprint reader, with what that store has planned for seven days.
create procedure sp_secom_insert_temp(arg_group_idx text, arg_start_date text) language sql
begin atomic
    insert into erp_secom_temp
        (group_idx, juminno, sabun, first_day, db_change, day1_start, day1_end, day2_start, day2_end, day3_start, day3_end,
         day4_start, day4_end, day5_start, day5_end, day6_start, day6_end, day7_start, day7_end, old_starts, old_ends)
    select arg_group_idx, juminno, sabun, arg_start_date::date, 'N', s[1], e[1], s[2], e[2], s[3], e[3], s[4], e[4], s[5], e[5],
           s[6], e[6], s[7], e[7], s, e
    from (select p.juminno, p.sabun, array_agg(r.time_s_mg order by n) as s, array_agg(r.time_e_mg order by n) as e
          from (select distinct juminno, sabun from t_secom_person) p
          cross join generate_series(0, 6) n
          left join lateral (select time_s_mg, time_e_mg from erp_secom
                             where juminno = p.juminno and store_idx = p.sabun and work_date = arg_start_date::date + n
                             order by secom_idx limit 1) r on true
          group by p.juminno, p.sabun) week;
end;

-- Stores the edited times as the plan of the day records; a day that has none yet gets one. The other times may
-- have been changed by a colleague meanwhile, and stay.
create procedure sp_secom_temp_insert(arg_group_idx text) language plpgsql set search_path from current as $$
declare
    plan record;
begin
    perform lock_owner('erp_secom');
    for plan in select t.juminno, t.sabun, t.first_day + d.n::integer - 1 as day,
                       nullif(starts, old_start) as starts, starts is distinct from old_start as has_start,
                       nullif(ends, old_end) as ends, ends is distinct from old_end as has_end
                from erp_secom_temp t,
                     unnest(array[day1_start, day2_start, day3_start, day4_start, day5_start, day6_start, day7_start],
                            array[day1_end, day2_end, day3_end, day4_end, day5_end, day6_end, day7_end], old_starts, old_ends)
                     with ordinality d (starts, ends, old_start, old_end, n)
                where t.group_idx = arg_group_idx and t.db_change = 'Y' loop
        continue when not plan.has_start and not plan.has_end;
        update erp_secom
        set time_s_mg = case when plan.has_start then plan.starts else time_s_mg end,
            time_e_mg = case when plan.has_end then plan.ends else time_e_mg end, update_date = sysdate()
        where secom_idx = (select min(secom_idx) from erp_secom -- the one that the week shows
                           where juminno = plan.juminno and store_idx = plan.sabun and work_date = plan.day);
        insert into erp_secom (secom_idx, work_date, store_idx, store_nm, juminno, name, time_s_mg, time_e_mg, create_date)
        select sql_get_seq('I', 'ERPSECOM', 6), plan.day, s.store_idx, s.store_nm, p.juminno, p.name, plan.starts, plan.ends,
               sysdate()
        from t_secom_person p join directory.ecm_store_info s on s.store_idx = p.sabun
        where p.juminno = plan.juminno and p.sabun = plan.sabun and coalesce(plan.starts, plan.ends) is not null
          and not exists (select from erp_secom where juminno = plan.juminno and store_idx = plan.sabun and work_date = plan.day)
        limit 1;
    end loop;
    update erp_secom_temp
    set db_change = 'N', old_starts = array[day1_start, day2_start, day3_start, day4_start, day5_start, day6_start, day7_start],
        old_ends = array[day1_end, day2_end, day3_end, day4_end, day5_end, day6_end, day7_end]
    where group_idx = arg_group_idx and db_change = 'Y';
end $$;
