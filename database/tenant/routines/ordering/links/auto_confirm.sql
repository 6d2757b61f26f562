-- Franchises with the option AUTO_BALJU_CONFIRM have their submitted orders confirmed, and each run mailed.

create view auto_confirm_franchise as
select distinct on (franchise_idx) franchise_idx, franchise_nm, data_01 as to_email
from erp_config_setup join home_franchise on franchise_idx = store_idx
where fran_or_store_or_brand = '1' and option_name = 'AUTO_BALJU_CONFIRM' and use_yn = 'Y' order by franchise_idx, config_idx;

-- The lines that a run has confirmed, as they are by now; none of orders that were taken back since. The history of a merge
-- tells from which order a line came; what was merged before the run belongs to the order.
create view auto_confirmed as
select c.group_work_idx, o.store_idx, o.reg_date, o.chulgo_date, l.balju_list_idx, l.jaje_code, l.unit_qty
from erp_auto_balju_confirm c join erp_send_email e using (group_work_idx)
join erp_store_balju o using (balju_idx) left join erp_store_balju_list l using (balju_idx)
where not exists (select from erp_store_balju_list_add_his m join erp_store_balju_add_his h using (group_temp_idx, balju_idx)
                  where m.balju_list_idx = l.balju_list_idx and h.work_date >= e.reg_date)
  and o.jeonpyo_state in ('A', 'B', 'C')
union all
select c.group_work_idx, o.store_idx, h.reg_date, o.chulgo_date, l.balju_list_idx, l.jaje_code, l.unit_qty
from erp_auto_balju_confirm c join erp_send_email e using (group_work_idx)
join erp_store_balju_add_his h on h.balju_idx = c.balju_idx and h.work_date >= e.reg_date
join erp_store_balju_list_add_his m on (m.group_temp_idx, m.balju_idx) = (h.group_temp_idx, h.balju_idx)
join erp_store_balju_list l on l.balju_list_idx = m.balju_list_idx
join erp_store_balju o on o.balju_idx = l.balju_idx and o.jeonpyo_state in ('A', 'B', 'C');

-- A run belongs to the franchise of its orders; `cc` are the copy recipients of that.
create view auto_confirm_run as
select e.*, f.franchise_idx,
       (select string_agg(user_email, '; ' order by email_idx) from erp_send_email_list l
        where l.franchise_idx = f.franchise_idx and l.use_yn = 'Y') as cc
from erp_send_email e
cross join lateral (select franchise_idx
                    from erp_auto_balju_confirm c
                    join elg_erp_store_balju_state using (balju_idx) -- it outlives them
                    join directory.view_storeinfo_all using (store_idx) join home_franchise using (franchise_idx)
                    where c.group_work_idx = e.group_work_idx limit 1) f;

-- Its lines of the material class that the franchise has chosen. Without `offset 0` those of all runs are read.
create view auto_confirm_line with (security_invoker) as
select r.send_idx, to_char(l.reg_date, 'YYYY-MM-DD') as reg_date, to_char(l.chulgo_date, 'YYYY-MM-DD') as chulgo_date,
       s.store_idx, s.store_nm, s.biz_no, m.barcode_no, m.jaje_name, l.unit_qty,
       row_number() over (partition by r.send_idx order by s.store_nm, s.store_idx, m.jaje_name, m.jaje_code, l.balju_list_idx) as place
from auto_confirm_run r
cross join lateral (select * from auto_confirmed c where c.group_work_idx = r.group_work_idx offset 0) l
join directory.ecm_store_info s using (store_idx)
join directory.ecm_brand b on (b.brand_idx, b.franchise_idx) = (s.brand_idx, r.franchise_idx)
join ecm_jaje_master m on m.franchise_idx = r.franchise_idx and m.jaje_code = l.jaje_code
where m.jaje_l1_cd = franchise_option(r.franchise_idx, 'AUTO_BALJU_JAJE_L1_CD');

-- Confirms and mails orders that never were confirmed: where somebody has taken that back, an order waits for them. The
-- orders keep their last user, as lists show none without one.
create procedure auto_balju_confirm(run_time timestamp) language plpgsql set search_path from current as $$
declare
    -- Of all chains at once, in the order in which head offices move them.
    held constant text[] := array(
        select balju_idx from erp_store_balju
        where jeonpyo_state = 'Y'
          and store_idx in (select store_idx from directory.ecm_store_info join directory.ecm_brand using (brand_idx)
                            join auto_confirm_franchise using (franchise_idx))
        order by balju_idx for update);
    chain record;
    orders text[];
    run text;
begin
    perform set_config('voucher.mover', 'nobody', true);
    for chain in select * from auto_confirm_franchise loop
        with confirmed as (
            update erp_store_balju o set jeonpyo_state = 'A', confirm_date = run_time, upd_date = run_time
            where balju_idx = any (held)
              and not exists (select from elg_erp_store_balju_state s where s.balju_idx = o.balju_idx and s.to_state = 'A')
              and store_idx in (select store_idx from directory.ecm_store_info join directory.ecm_brand b using (brand_idx)
                                where b.franchise_idx = chain.franchise_idx)
            returning balju_idx)
        select array_agg(balju_idx) into orders from confirmed;
        continue when orders is null;

        run := sql_get_seq('W', 'AUTOBALJUCONFIRM', 5);
        insert into erp_auto_balju_confirm (group_work_idx, balju_idx) select run, unnest(orders);
        insert into erp_send_email (send_idx, group_work_idx, to_email, to_name, send_subject, reg_count, work_date, reg_date, send_yn)
        values (sql_get_seq('E', 'ERPSENDEMAIL', 5), run, chain.to_email, '발주 담당자',
                concat('[', chain.franchise_nm, '] ', to_char(run_time, 'YYYY-MM-DD'), ' 발주 내역'), cardinality(orders),
                to_char(run_time, 'YYYY-MM-DD'), run_time, 'N');
    end loop;
    perform set_config('voucher.mover', '', true);
end $$;

create procedure job_auto_confirm() language sql set search_path from current as $$
call auto_balju_confirm(sysdate())
$$;
