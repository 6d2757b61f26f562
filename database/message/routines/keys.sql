call count_keys(5, '{KAKAOALPOS, KAKAOALTEMPLATE}');

create function sql_get_seq(prefix text, seq_name text, width integer) returns text language sql volatile
security definer set search_path from current set timezone from current as 'select next_key(prefix, seq_name, width)';

-- Numbers the staged recipients of messages.
create sequence if not exists staged_recipient;
create function send_temp_seq() returns bigint language sql volatile
security definer set search_path from current as $$select nextval('staged_recipient')$$;
