#include "finance/against_brand.h"
#include "finance/screens.h"

using namespace finance;
using namespace grid;

// The months of a year up to the chosen one. The brand's total is whole, its daily figure that of an average
// store.
void ShowStoreOperationReportForm()
{
    showAgainstBrand("TfmStoreOperationReport", "월별 매출 추이",
                     {
                         .name = "AdvStringGrid4",
                         .columns =
                             {
                                 {"MONTH_NM", "월", Centre.wide(40)},
                                 {"AMT_STORE", "%store_title%|총 매출", Won},
                                 {"AVG_STORE", "%store_title%|일 평균 매출", Won.wide(90)},
                                 {"CHANGE_STORE1", "전월 대비|총 매출", Won},
                                 {"PER_STORE1", "전월 대비|(%)", Percent},
                                 {"CHANGE_STORE2", "전월 대비|일 평균 매출", Won.wide(90)},
                                 {"PER_STORE2", "전월 대비|(%)", Percent},
                                 {"AMT_BRAND", "전체 가맹점 평균|총 매출", Won},
                                 {"AVG_BRAND", "전체 가맹점 평균|일 평균 매출 ", Won.wide(90)},
                                 {"CHANGE_BRAND1", "전월 대비|총매출", Won},
                                 {"PER_BRAND1", "전월 대비|(%)", Percent},
                                 {"CHANGE_BRAND2", "전월 대비|일 평균 매출", Won.wide(90)},
                                 {"PER_BRAND2", "전월 대비|(%)", Percent},
                             },
                         .statement = R"(
            with month as (
                select n, first_day <= :to::text::date as is_read,
                       coalesce(of_store, 0) as amt_store, round(coalesce(of_brand, 0)) as amt_brand,
                       round(coalesce(of_store / month_length(first_day), 0)) as avg_store,
                       round(coalesce(of_brand / month_length(first_day) / cardinality(stores_of_brand(:brand)), 0)) as avg_brand
                from generate_series(0, 12) n
                cross join lateral (select (make_date(:year::integer, 1, 1) + (n - 1) * interval '1 month')::date) d (first_day)
                left join (select left(count_ymd, 6) as ym, sum(of_store) as of_store, sum(of_brand) as of_brand
                           from bills_against_brand(:stores, :brand, (:year::integer - 1)::text || '1201', :to)
                           group by 1) s on ym = to_char(first_day, 'YYYYMM'))
            select m.n || '월' as month_nm, m.amt_store, m.avg_store, m.amt_brand, m.avg_brand,
                   m.amt_store - p.amt_store as change_store1, percent_of(m.amt_store - p.amt_store, abs(p.amt_store)) as per_store1,
                   m.avg_store - p.avg_store as change_store2, percent_of(m.avg_store - p.avg_store, abs(p.avg_store)) as per_store2,
                   m.amt_brand - p.amt_brand as change_brand1, percent_of(m.amt_brand - p.amt_brand, abs(p.amt_brand)) as per_brand1,
                   m.avg_brand - p.avg_brand as change_brand2, percent_of(m.avg_brand - p.avg_brand, abs(p.avg_brand)) as per_brand2
            from month m left join month p on p.n = m.n - 1 and m.is_read
            where m.n > 0
            order by m.n)",
                         .excel = "월별 매출 추이(매장운영보고서)_%store%%month%",
                         .sheet = "%store%%month%",
                     });
}
