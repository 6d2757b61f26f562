-- A blank for each line break, of whichever kind.
create function on_one_line(words text) returns text language sql immutable
return regexp_replace(words, '\r\n?|\n', ' ', 'g');
