create function sql_get_seq(prefix text, seq_name text, width integer) returns text language sql volatile
security definer set search_path from current as 'select next_key(prefix, seq_name, width)';
