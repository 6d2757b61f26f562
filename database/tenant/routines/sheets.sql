-- The number in a cell of an imported sheet, thousands commas allowed; null when it holds anything else,
-- or more digits than a spreadsheet keeps.
create function sheet_number(cell text) returns numeric language sql immutable
return case when replace(cell, ',', '') ~ '^-?(\d{1,15}(\.\d*)?|\.\d+)$' then replace(cell, ',', '')::numeric end;

-- The same for a quantity: one of ten digits or more is rather a barcode in the wrong column.
create function sheet_quantity(cell text) returns numeric language sql immutable
return case when abs(sheet_number(cell)) < 1e9 then sheet_number(cell) end;
