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
returns table (baesongcourse_code text, baesongcourse_time text, balju_date timestamp, chulgo_date timestamp)
language sql stable
begin atomic
    select c.baesongcourse_code, c.baesongcourse_time, moment,
           moment + make_interval(days => (c.baesongcourse_day::integer - to_char(moment, 'D')::integer + 7) % 7)
    from ecm_baesongcourse c
    where c.franchise_idx = franchise and c.baesongcourse_code = course and c.baesongcourse_use_yn = 'Y'
      and (c.center_code = center or center is null) and is_in_order_window(c.baesongcourse_time, moment)
    order by c.baesongcourse_time;
end;

-- The same for the course of a store.
create function open_courses_of_store(store text, center text default null, moment timestamp default sysdate())
returns table (baesongcourse_code text, baesongcourse_time text, balju_date timestamp, chulgo_date timestamp)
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
