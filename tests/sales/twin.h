#pragma once
#include "support/screen.h"

// 신촌점, of another brand, gets all that the open transaction entered for the tills of 강남점 before 2021:
// the same days, numbers and codes, but other amounts, names and times.
inline void addTwinOfSales()
{
    test::asMaker(R"(
        set session_replication_role = replica;
        do $$ begin
            execute coalesce((
                select string_agg(format('insert into %1$s (store_idx, %2$s) select %3$L, %7$s from %1$s
                                          where store_idx = %4$L and %5$I < %6$L on conflict do nothing',
                                         name, columns, 'I24010200007', 'I24010200001', day, '2021', values), ';')
                from (select attrelid::regclass as name, bool_or(attname = 'store_idx') as is_of_store,
                             string_agg(quote_ident(attname), ',') filter (where attname <> 'store_idx') as columns,
                             string_agg(format(case when atttypid = 'numeric'::regtype then '3 * %I'
                                                    when attname ~ '^bill_no$|_dt$' then 'overlay(%I placing ''9'' from 1)'
                                                    when attname ~ '^card_(type|no|apv_no)$|_nm$|_msg$' then '''힣'' || %I'
                                                    else '%I' end, attname), ',') filter (where attname <> 'store_idx') as values,
                             max(attname) filter (where attname in ('sal_ymd', 'ymd')) as day
                      from pg_attribute join pg_stat_xact_user_tables on relid = attrelid
                      where n_tup_ins > 0 and schemaname = 'tenant' and attnum > 0 and attgenerated = '' and not attisdropped
                      group by 1) tables
                where day is not null and is_of_store), 'select'); -- nothing was entered
        end $$)");
}
