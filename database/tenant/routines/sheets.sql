-- The number in a cell of an imported sheet, thousands commas allowed; null when it holds anything else.
create function sheet_number(cell text) returns numeric language sql immutable
return case when replace(cell, ',', '') ~ '^-?(\d{1,9}(\.\d*)?|\.\d+)$' then replace(cell, ',', '')::numeric end;
