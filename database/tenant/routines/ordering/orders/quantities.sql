-- Materials with an order calendar of their own that can be ordered at the moment, and the day on which they come.
create function open_material_days(franchise text, moment timestamp)
returns table (jaje_code text, chulgo_date date) language sql stable
begin atomic
    select c.jaje_code,
           min(moment::date + (strpos('일월화수목금토', c.store_delivery_week_day) - today.no + 7) % 7)
    from edm_balju_jaje c,
         lateral (select to_char(moment, 'D')::integer as no,
                         substr('일월화수목금토', to_char(moment, 'D')::integer, 1) as name,
                         to_char(moment, 'HH24:MI:SS') as clock) today
    where c.franchise_idx = franchise
      and (c.store_po_week_day = today.name and clock between c.from_time_start and c.from_time_end
           or c.store_po_week_day2 = today.name and clock between c.to_time_start and c.to_time_end)
    group by c.jaje_code;
end;

-- What a store usually orders for a weekday: the average of the last four weeks or, when it ordered a material only
-- once then, of the last eight.
create function usual_order_quantities(store text, ship_day date)
returns table (jaje_code text, balju_count4 bigint, jumun_qty4 numeric, balju_count8 bigint, jumun_qty8 numeric,
               gubun text, avg_qty numeric) language sql stable
begin atomic
    select w.*, a.*
    from (select l.jaje_code, count(*) filter (where is_recent) as count4,
                 coalesce(sum(l.unit_qty) filter (where is_recent), 0) as qty4, count(*) as count8,
                 sum(l.unit_qty) as qty8
          from erp_store_balju o
          join erp_store_balju_list l on l.balju_idx = o.balju_idx,
          lateral (select o.chulgo_date >= ship_day - 28) r (is_recent)
          where o.store_idx = store and o.jeonpyo_state in ('A', 'B', 'C') and o.jeonpyo_kind in ('A', 'G')
            and o.chulgo_date between ship_day - 56 and ship_day - 7 and (ship_day - o.chulgo_date) % 7 = 0
          group by l.jaje_code) w,
    lateral (select case when count4 > 1 then '4주' else '8주' end,
                    round(case when count4 > 1 then qty4 / count4 else qty8 / count8 end)) a (gubun, avg_qty)
    where avg_qty >= 1;
end;
