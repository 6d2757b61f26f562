create function deposit_movement(balance_type text) returns text language sql immutable parallel safe
return case balance_type when '0' then '적립' when '1' then '사용' when '2' then '절사' else '기타' end;
