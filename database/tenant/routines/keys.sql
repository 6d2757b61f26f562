-- A new key at every call. Names whose keys meet in one column or argument share a counter.
create function sql_get_seq(prefix text, seq_name text, width integer) returns text language sql volatile
security definer set search_path from current as $$
select case seq_name
           when 'NOTICEBOARD' then directory.sql_get_seq(prefix, 'ERPNOTICE', width)
           when 'ERPRETURNINMASTER' then next_key(prefix, 'ERPORDERINMASTER', width)
           when 'ERPORDERWORKCLIENT' then next_key(prefix, 'ERPORDERINMASTER', width)
           else next_key(prefix, seq_name, width)
       end
$$;
