-- A material's release weight, the weight units in one box, may be 0 or empty. Boxes work all the same; by weight
-- such a material has neither a price nor a quantity.

-- The weight by which boxes and weight units convert; empty when there is none.
create function known_weight(release_weight numeric) returns numeric language sql immutable parallel safe
return case when release_weight > 0 then release_weight end;

-- What a box counts for in stock.
create function box_weight(release_weight numeric) returns numeric language sql immutable parallel safe
return coalesce(known_weight(release_weight), 1);

-- The price of a box, from that of a line in either unit.
create function box_price(price numeric, unit_gubun text, release_weight numeric) returns numeric
language sql immutable parallel safe
return price * case unit_gubun when 'W' then known_weight(release_weight) else 1 end;

-- The boxes in a line of either unit.
create function boxes_in(unit_gubun text, unit_qty numeric, jaje_qty numeric, release_weight numeric) returns numeric
language sql immutable parallel safe
return case unit_gubun when 'W' then jaje_qty / known_weight(release_weight) else unit_qty end;

-- What a line of either unit counts for in stock. Eight places undo what a conversion into boxes has left over.
create function weight_in(unit_gubun text, unit_qty numeric, release_weight numeric) returns numeric
language sql immutable parallel safe
return trim_scale(round(unit_qty * case unit_gubun when 'R' then box_weight(release_weight) else 1 end, 8));

-- A sum that is empty when one of its parts is.
create function add_known(sum numeric, more numeric) returns numeric language sql immutable parallel safe return sum + more;
create aggregate known_sum(numeric) (sfunc = add_known, stype = numeric, initcond = '0', parallel = safe);
