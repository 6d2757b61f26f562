-- Autovacuum never looks at a table in which fewer than fifty rows have changed, and so not at brands, centres and
-- options, which most lists begin with. The jobs of every schema look at those once a day.
create procedure job_analyse() language plpgsql set client_min_messages = error as $$
declare
    overlooked constant text := (
        select string_agg(oid::regclass::text, ', ') from pg_class
        where relnamespace = quote_ident(current_schema())::regnamespace and relkind = 'r' and reltuples < 500
          and (reltuples = -1 or pg_stat_get_mod_since_analyze(oid) > 0)
          and coalesce(greatest(pg_stat_get_last_analyze_time(oid), pg_stat_get_last_autoanalyze_time(oid))
                       < now() - interval '1 day', true));
begin
    if overlooked is not null then
        execute 'analyze (skip_locked) ' || overlooked;
    end if;
end $$;
