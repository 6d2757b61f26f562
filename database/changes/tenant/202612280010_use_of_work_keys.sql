create table work_key_use (
    key_hash oid primary key,  -- hash of the key, as the lock of its program has it
    last_day date not null  -- on which a program was seen to hold it
);
comment on table work_key_use is 'When work keys were in use, so that a program that was away finds its rows again';
