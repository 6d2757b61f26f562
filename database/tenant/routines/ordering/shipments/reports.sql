-- The confirmed lines that a franchise ships to its own stores in a period; what is null narrows nothing.
-- `taxes` are tax kinds of the lines, `material` is a part of the name.
create function shipments(franchise text, first_day date, last_day date, brand text default null,
                          stores text[] default null, center text default null, class_1 text default null,
                          class_2 text default null, class_3 text default null, material text default null,
                          taxes text[] default null, with_returns boolean default false)
returns setof shipment_line language sql stable parallel safe
begin atomic
    select l.*
    from shipment_line l
    where l.franchise_idx = franchise and l.is_confirmed and (not l.is_return or with_returns)
      and l.chulgo_date between first_day and last_day
      and (l.brand_idx = brand or brand is null)
      and (l.store_idx = any(stores) or stores is null)
      and (l.center_code = center or center is null)
      and (l.tax_sw = any(taxes) or taxes is null)
      and (coalesce(class_1, class_2, class_3, material) is null
           or l.jaje_code in (select m.jaje_code from ecm_jaje_master m
                              where m.franchise_idx = franchise
                                and (m.jaje_l1_cd = class_1 or class_1 is null)
                                and (m.jaje_l2_cd = class_2 or class_2 is null)
                                and (m.jaje_l3_cd = class_3 or class_3 is null)
                                and (strpos(upper(m.jaje_name), upper(material)) > 0 or material is null)));
end;

-- Every material of a franchise once, with the names of its classes. A large class has a row for each brand that
-- uses it: `is_classed` says whether `brand` does or, without one, any.
create function classed_materials(franchise text, brand text default null)
returns table (jaje_code text, jaje_name text, standard_type text, release_unit text, weight_unit text,
               box_weight numeric, buy_price1 numeric, release_price1 numeric, tax_sw text, center_code text,
               jaje_use_yn text, new_code text, jaje_l1_cd text, jaje_l2_cd text, jaje_l3_cd text,
               is_classed boolean, jaje_l1_nm text, jaje_l2_nm text, jaje_l3_nm text)
language sql stable parallel safe
begin atomic
    select m.jaje_code, m.jaje_name, m.standard_type, m.release_unit, m.weight_unit, box_weight(m.release_weight),
           m.buy_price1, m.release_price1, m.tax_sw, m.center_code, m.jaje_use_yn, m.new_code,
           m.jaje_l1_cd, m.jaje_l2_cd, m.jaje_l3_cd, large.code is not null, large.name, middle.name, small.name
    from ecm_jaje_master m
    left join (select jaje_l1_cd, min(jaje_l1_nm) from ecm_jaje_pi_1
               where franchise_idx = franchise and (brand_idx = brand or brand is null) group by 1) large (code, name)
        on large.code = m.jaje_l1_cd
    left join (select jaje_l1_cd, jaje_l2_cd, min(jaje_l2_nm) from ecm_jaje_pi_2
               where franchise_idx = franchise group by 1, 2) middle (above, code, name)
        on (middle.above, middle.code) = (m.jaje_l1_cd, m.jaje_l2_cd)
    left join (select jaje_l2_cd, jaje_l3_cd, min(jaje_l3_nm) from ecm_jaje_pi_3
               where franchise_idx = franchise group by 1, 2) small (above, code, name)
        on (small.above, small.code) = (m.jaje_l2_cd, m.jaje_l3_cd)
    where m.franchise_idx = franchise;
end;
