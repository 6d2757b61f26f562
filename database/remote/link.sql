-- The way from a tenant's own server to the directory, also to one that has lost the link's login. The caller has set link.*
-- for this transaction.
do $$
begin
    execute format('create server if not exists directory foreign data wrapper postgres_fdw
                    options (host %L, port %L, dbname %L, fetch_size ''1000'')',
                   current_setting('link.host'), current_setting('link.port'), current_setting('link.database'));
    drop user mapping if exists for public server directory;
    execute format('create user mapping for public server directory options (user %L, password %L)',
                   current_setting('link.user'), current_setting('link.password'));
end $$;
grant usage on foreign server directory to darevodu_owner;
