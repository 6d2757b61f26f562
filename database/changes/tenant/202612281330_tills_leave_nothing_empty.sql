-- Tills and others have written '' for what is empty, and so kept bills out of the sums.
insert into goods_day_due
select store_idx, min(sal_ymd)
from (select store_idx, sal_ymd from os_master where clr_cd = ''
      union all select store_idx, sal_ymd from os_order where clr_cd = ''
      union all select store_idx, sal_ymd from os_order_setitem where clr_cd = '') b
where sal_ymd > '' group by store_idx;
do $$
declare
    written record;
    emptied bigint;
begin
    for written in
        select relname as name, string_agg(quote_ident(attname), ', ') as texts,
               string_agg(format('nullif(%I, %L)', attname, ''), ', ') as nulls
        from pg_class c join pg_attribute a on attrelid = c.oid
        where relnamespace = quote_ident(current_schema())::regnamespace and relkind = 'r'
          and pg_has_role(relowner, 'usage') -- no copy that somebody else has made
          and relname ~ '^(os|oc|rm|cs|ms|di|spider)_|^(ac_info|dc_ticket|ei_working|gi_master|t_secom|tst_name)'
                        '|^erp_(as_board|cust_voice|loan|opinion_board|secom|survey_cust)|_pramo$'
          and attnum > 0 and not attisdropped and atttypid = 'text'::regtype and not attnotnull and attgenerated = ''
        group by relname
    loop
        execute format('update %1$I set (%2$s) = row(%3$s) where %4$L in (%2$s)', written.name, written.texts, written.nulls, '');
        get diagnostics emptied = row_count;
        if emptied > 0 then execute format('analyze %I', written.name); end if;
    end loop;
end $$;
