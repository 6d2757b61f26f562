-- What was done to the structure of each schema since it was created.
create table public.schema_change (
    schema_name text,
    change      text,  -- file in changes/, or 'created'
    applied     timestamp default localtimestamp(0),
    primary key (schema_name, change)
);

-- The files that the routines come from.
create table public.installed_files (digest text);
