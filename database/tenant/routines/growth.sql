-- By how many percent an amount has grown, reckoned with the whole numbers that are shown. From nothing, or from a
-- loss, any positive amount is 100.
create function growth_of(amount numeric, before numeric) returns numeric language sql immutable parallel safe
return case when round(before) > 0 then round((round(amount) - round(before)) * 100 / round(before), 2)
            when round(before) <= 0 then case when round(amount) > 0 then 100 else 0 end end;
