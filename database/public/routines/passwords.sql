-- What is stored of a password. Capitals and small letters are the same; it fits when
-- stored = crypt(upper(typed), stored).
create function password_hash(password text) returns text language sql volatile
return crypt(upper(trim(password)), gen_salt('bf'));
