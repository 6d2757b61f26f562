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
return price * case unit_gubun when 'W' then box_weight(release_weight) else 1 end;
