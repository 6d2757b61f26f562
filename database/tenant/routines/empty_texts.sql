-- Others may write '' for what is empty: tills, the delivery service, fingerprint readers, partners. Here only null is;
-- '' would be a cancel code, or the approval of a cash receipt. Each table has a function of its own, since one for all
-- would cost a bill more than storing it. A new table that others write must match the pattern.
do $$
declare
    written record;
begin
    for written in
        select relname as name, string_agg(format('new.%I', attname), ', ') as texts,
               string_agg(format('new.%1$I := nullif(new.%1$I, %2$L);', attname, ''), ' ') as emptied
        from pg_class c join pg_attribute a on attrelid = c.oid
        where relnamespace = quote_ident(current_schema())::regnamespace and relkind = 'r'
          and pg_has_role(relowner, 'usage') -- no copy that somebody else has made
          and relname ~ '^(os|oc|rm|cs|ms|di|spider)_|^(ac_info|dc_ticket|ei_working|gi_master|t_secom|tst_name)'
                        '|^erp_(as_board|cust_voice|loan|opinion_board|secom|survey_cust)|_pramo$'
          and attnum > 0 and not attisdropped and atttypid = 'text'::regtype and not attnotnull and attgenerated = ''
        group by relname
    loop
        execute format('create function %1$I() returns trigger language plpgsql as %2$L;
                        create trigger empty_is_null before insert or update on %3$I for each row when (%4$L in (%5$s))
                        execute function %1$I()',
                       'empty_is_null_in_' || written.name, format('begin %s return new; end', written.emptied),
                       written.name, '', written.texts);
    end loop;
end $$;
