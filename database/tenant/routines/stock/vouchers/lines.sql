-- The arithmetic of a line, for purchases and for what stores send back.

-- Eight places undo what a conversion of units has left over: three thirds of a box cost one box.
create function voucher_line_money(qty numeric, price numeric, tax_sw text, out money numeric, out tax numeric,
                                   out total numeric) language sql immutable
begin atomic
    select * from split_tax(trim_scale(round(qty * price, 8)), tax_sw = '0', tax_sw = '2');
end;

-- The weight units in one unit of a line.
create function line_unit_weight(unit text, release_weight numeric) returns numeric language sql immutable
return case unit when 'R' then box_weight(release_weight) else 1 end;

-- The weight of a box by which a line in boxes was made: its material may have got another since.
create function weight_of_line(unit text, unit_qty numeric, jaje_qty numeric, release_weight numeric) returns numeric
language sql immutable
return coalesce(case unit when 'R' then trim_scale(round(jaje_qty / nullif(unit_qty, 0), 8)) end, release_weight);

create function price_in_unit(price numeric, from_unit text, to_unit text, release_weight numeric) returns numeric
language sql immutable
return trim_scale(round(price * line_unit_weight(to_unit, release_weight) / line_unit_weight(from_unit, release_weight),
                        case to_unit when 'R' then 8 else 14 end));

create function quantity_in_unit(jaje_qty numeric, unit text, release_weight numeric) returns numeric
language sql immutable
return trim_scale(round(jaje_qty / line_unit_weight(unit, release_weight), 16));

-- One unit of a material: at its purchase price or, for a store, at the release price of that store.
create function first_line_of(franchise text, material text, store text)
returns table (jaje_code text, unit_gubun text, unit_qty numeric, jaje_qty numeric, release_price numeric, tax_sw text,
               buy_price1 numeric, buy_price2 numeric, money_sum numeric, tax_sum numeric, total_sum numeric)
language sql stable
begin atomic
    select m.jaje_code, u.unit, 1::numeric, line_unit_weight(u.unit, m.release_weight), p.price, m.tax_sw, m.buy_price1,
           case when store is null then m.buy_price1 else m.buy_price2 end,
           case when store is null then s.money else round(s.money) end,
           case when store is null then s.tax else round(s.total - round(s.money)) end, s.total
    from ecm_jaje_master m,
    lateral (select case when m.unit_gubun = 'W' then 'W' else 'R' end) u (unit),
    lateral (select case when store is null then m.buy_price1
                         else release_price_of(m, (select e.chulgodanga_type from directory.edm_store_erp e
                                                   where e.erp_store_idx = store order by e.erp_idx limit 1))
                    end) b (box_price),
    lateral (select price_in_unit(coalesce(b.box_price, 0), 'R', u.unit, m.release_weight)) p (price),
    lateral voucher_line_money(1, p.price, m.tax_sw) s
    where m.franchise_idx = franchise and m.jaje_code = material;
end;
