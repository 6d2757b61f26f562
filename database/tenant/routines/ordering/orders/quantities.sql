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
-- once then, of the last eight. A material ordered both in boxes and by weight counts in boxes; less than one is none.
create function usual_order_quantities(store text, ship_day date)
returns table (jaje_code text, unit_gubun text, balju_count4 bigint, jumun_qty4 numeric, balju_count8 bigint,
               jumun_qty8 numeric, gubun text, avg_qty numeric) language sql stable
begin atomic
    select w.*, gubun, round(average)
    from (select l.jaje_code, l.unit, count(*) filter (where is_recent) as count4,
                 coalesce(sum(qty) filter (where is_recent), 0) as qty4, count(*) as count8, sum(qty) as qty8
          from (select l.*, m.release_weight, min(l.unit_gubun) over (partition by l.jaje_code) as unit,
                       o.chulgo_date >= ship_day - 28 as is_recent
                from erp_store_balju o
                join erp_store_balju_list l on l.balju_idx = o.balju_idx
                join ecm_jaje_master m on m.franchise_idx = (select directory.franchise_of_store(store)) and m.jaje_code = l.jaje_code
                where o.store_idx = store and o.jeonpyo_state in ('A', 'B', 'C') and o.jeonpyo_kind in ('A', 'G')
                  and o.chulgo_date between ship_day - 56 and ship_day - 7 and (ship_day - o.chulgo_date) % 7 = 0
                  and (l.unit_gubun = 'R' or known_weight(m.release_weight) is not null)) l,
          lateral (select l.unit_qty / case l.unit_gubun when l.unit then 1 else known_weight(l.release_weight) end) q (qty)
          group by l.jaje_code, l.unit) w,
    lateral (select case when count4 > 1 then '4주' else '8주' end,
                    case when count4 > 1 then qty4 / count4 else qty8 / count8 end) a (gubun, average)
    where average >= 1;
end;
