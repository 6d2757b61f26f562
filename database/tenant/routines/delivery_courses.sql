-- A delivery course ships on some weekdays (01 is Sunday). Each has its order window, "ddhhddhh": from a weekday
-- and hour up to another, over the end of the week when it must. An order placed then is shipped on that weekday.
create function is_in_order_window(order_window text, moment timestamp) returns boolean language sql immutable
begin atomic
    select case when first < last then hour >= first and hour < last
                when first > last then hour >= first or hour < last
                else false end
    from (select 24 * substr(order_window, 1, 2)::integer + substr(order_window, 3, 2)::integer as first,
                 24 * substr(order_window, 5, 2)::integer + substr(order_window, 7, 2)::integer as last,
                 24 * to_char(moment, 'D')::integer + extract(hour from moment)::integer as hour) w;
end;

-- The weekdays of a course for which an order can be placed at the moment, the first one being the one that counts.
create function open_courses(franchise text, course text, center text default null,
                             moment timestamp default sysdate())
returns table (baesongcourse_code text, baesongcourse_day text, baesongcourse_time text, balju_date timestamp,
               chulgo_date timestamp)
language sql stable
begin atomic
    select c.baesongcourse_code, c.baesongcourse_day, c.baesongcourse_time, moment,
           moment + make_interval(days => (c.baesongcourse_day::integer - to_char(moment, 'D')::integer + 7) % 7)
    from ecm_baesongcourse c
    where c.franchise_idx = franchise and c.baesongcourse_code = course and c.baesongcourse_use_yn = 'Y'
      and (c.center_code = center or center is null) and is_in_order_window(c.baesongcourse_time, moment)
    order by c.baesongcourse_time;
end;

-- The same for the course of a store.
create function open_courses_of_store(store text, center text default null, moment timestamp default sysdate())
returns table (baesongcourse_code text, baesongcourse_day text, baesongcourse_time text, balju_date timestamp,
               chulgo_date timestamp)
language sql stable
begin atomic
    select c.*
    from directory.edm_store_erp e
    join directory.ecm_store_info s on s.store_idx = e.erp_store_idx
    join directory.ecm_brand b on b.brand_idx = s.brand_idx
    cross join lateral open_courses(b.franchise_idx, e.erp_baesongcourse_idx, center, moment) c
    where e.erp_store_idx = store
    order by c.baesongcourse_time;
end;

-- A store may enter a new order now.
create function balju_able_check(arg_store_idx text) returns text language sql stable
return case when exists (select from open_courses_of_store(arg_store_idx)) then 'Y' else 'N' end;

create function fn_balju_able_check(arg_store_idx text) returns text language sql stable
return balju_able_check(arg_store_idx);

-- 1: the course of the store is marked, and its dates come from the procedure below.
create function fn_store_baesong_day(store_idx text) returns integer language sql stable
return coalesce((select max(d.use_yn)
                 from directory.edm_store_erp e
                 join directory.ecm_store_info s on s.store_idx = e.erp_store_idx
                 join directory.ecm_brand b on b.brand_idx = s.brand_idx
                 join edm_baesongcourse_day d on d.franchise_idx = b.franchise_idx
                                             and d.baesongcourse_code = e.erp_baesongcourse_idx
                 where e.erp_store_idx = fn_store_baesong_day.store_idx), 0);

-- The delivery that an order placed now goes with. Its code (course and weekday) changes when the window has
-- closed; a count above 1 tells that several windows are open.
create procedure proc_store_baesongcourse(arg_store_idx text, out arg_chulgo_date timestamp,
                                          out arg_balju_date timestamp, out arg_baesongcourse_code text,
                                          out arg_bs_code text, out arg_count integer) language sql
begin atomic
    select (array_agg(chulgo_date))[1], (array_agg(balju_date))[1], (array_agg(baesongcourse_code))[1],
           (array_agg(concat(baesongcourse_code, '-', baesongcourse_day)))[1], count(*)::integer
    from open_courses_of_store(arg_store_idx);
end;

-- The earliest day on which an order can be shipped: couriers, parcels and urgent orders (E, F, G) leave today,
-- all others by the course.
create function fn_balju_chulgo_check2(franchise_idx text, store_idx text, order_kind text) returns text
language sql stable
return case when order_kind in ('E', 'F', 'G') then to_char(sysdate(), 'YYYY-MM-DD')
            else (select to_char(min(chulgo_date), 'YYYY-MM-DD') from open_courses_of_store(store_idx)) end;

-- The centre and the course with which a material goes to a store: its own, else the store's. One chain has courses of
-- each centre; there `course_center` names the one that ships. Give `store` as a value, not as a column: the directory may
-- be far away, and is then asked once for all materials.
create function way_to_store(m ecm_jaje_master, store text, course_center text default null)
returns table (center text, course text) language sql stable
begin atomic
    select coalesce(m.center_code,
                    (select min(erp_controlcenter_idx) from directory.edm_store_erp where erp_store_idx = store)),
           coalesce((select min(baesongcourse_code) from ecm_baesongcourse
                     where franchise_idx = m.franchise_idx and center_code = course_center),
                    m.course_code,
                    (select min(erp_baesongcourse_idx) from directory.edm_store_erp where erp_store_idx = store));
end;

-- The centre of a new voucher: that of its materials, where each centre has its own, else the store's. Raises without
-- one: no centre would ever see the voucher.
create function shipping_center(store text, of_materials text default null) returns text
language plpgsql stable set search_path from current as $$
declare
    center constant text := coalesce(of_materials, (select min(erp_controlcenter_idx) from directory.edm_store_erp
                                                    where erp_store_idx = store));
begin
    if center is null then
        raise '% 매장의 관할센터를 확인해주십시오.', (select store_nm from directory.ecm_store_info where store_idx = store);
    end if;
    return center;
end $$;
