-- A material with the names of its classes: once, however many `brands` its large class applies to.
create view classed_material as
select m.*, l1.jaje_l1_nm, l2.jaje_l2_nm, l3.jaje_l3_nm, l1.brands
from ecm_jaje_master m
left join (select franchise_idx, jaje_l1_cd, min(jaje_l1_nm) as jaje_l1_nm, array_agg(brand_idx) as brands
           from ecm_jaje_pi_1 group by franchise_idx, jaje_l1_cd) l1 using (franchise_idx, jaje_l1_cd)
left join ecm_jaje_pi_2 l2 on (l2.franchise_idx, l2.jaje_l2_cd) = (m.franchise_idx, m.jaje_l2_cd)
left join ecm_jaje_pi_3 l3 on (l3.franchise_idx, l3.jaje_l3_cd) = (m.franchise_idx, m.jaje_l3_cd);

-- Those that the usual filters let through; null is no condition.
create function find_materials(franchise text, brand text, class_1 text, class_2 text, class_3 text, name_part text,
                               use_code text, center text default null)
returns setof classed_material language sql stable
begin atomic
    select * from classed_material
    where franchise_idx = franchise
      and (brand = any (brands) or brand is null)
      and (jaje_l1_cd = class_1 or class_1 is null)
      and (jaje_l2_cd = class_2 or class_2 is null)
      and (jaje_l3_cd = class_3 or class_3 is null)
      and has_text(jaje_name, name_part)
      and (jaje_use_yn = use_code or use_code is null)
      and (center_code = center or center is null);
end;

-- A stored shelf life as it reads: '121' is '12일'.
create function shelf_life_text(stored text) returns text language sql immutable
return left(stored, -1) || translate(right(stored, 1), '0123', '시일월년');

-- The one of a material's eight release prices that a `chulgodanga_type` means; whatever is no 2 to 8 means the first.
create function release_price_of(m ecm_jaje_master_all, price_type text) returns numeric language sql immutable
return case trim(price_type) when '2' then m.release_price2 when '3' then m.release_price3 when '4' then m.release_price4
                             when '5' then m.release_price5 when '6' then m.release_price6 when '7' then m.release_price7
                             when '8' then m.release_price8 else m.release_price1 end;
create function release_price_of(m ecm_jaje_master, price_type text) returns numeric language sql immutable
return release_price_of(row(null, m.*)::ecm_jaje_master_all, price_type);
