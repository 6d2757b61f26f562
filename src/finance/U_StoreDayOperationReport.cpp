#include "finance/against_brand.h"
#include "finance/screens.h"

using namespace finance;
using namespace grid;

// What each weekday adds to the month's daily average. A refund goes by the weekday of its bill.
void ShowStoreDayOperationReportForm()
{
    showAgainstBrand("TfmStoreDayOperationReport", "요일 별 매출 분석",
                     {
                         .name = "AdvStringGrid4",
                         .columns =
                             {
                                 {"WEEKDAY", "요일", Centre},
                                 {"DAY_STORE_AMT", "%store_title%", Won.wide(120)},
                                 {"DAY_BRAND_AMT", "전체 가맹점 평균", Won},
                                 Column("KIND", "요일 분류별", Centre).oncePerGroup(),
                                 Column("STORE_AMT", "%store_title%", Won.wide(120)).oncePerGroup(),
                                 Column("BRAND_AMT", "전체 가맹점 평균", Won).oncePerGroup(),
                                 Column("DABI_AMT", "전체 가맹점 평균 대비|금액", Won).oncePerGroup(),
                                 Column("DABI_PER", "전체 가맹점 평균 대비|%", Percent).oncePerGroup(),
                             },
                         .statement = R"(
            select *, store_amt - brand_amt as dabi_amt, round(percent_of(store_amt - brand_amt, brand_amt)) as dabi_per
            from (select n, weekday, kind, round(s / days) as day_store_amt, round(b / days / stores) as day_brand_amt,
                         round(round(sum(s) over alike / days) / count(*) over alike) as store_amt,
                         round(round(sum(b) over alike / days / stores) / count(*) over alike) as brand_amt
                  from unnest('{월, 화, 수, 목, 금, 토, 공휴일}'::text[]) with ordinality w (weekday, n)
                  left join (select extract(isodow from written_day(sal_ymd)) as n, sum(of_store) as of_store, sum(of_brand) as of_brand
                             from bills_against_brand(:stores, :brand, :from, :to) group by 1) d using (n)
                  cross join lateral (select coalesce(of_store, 0) as s, coalesce(of_brand, 0) as b,
                                             case when n <= 5 then '평일' else '주말' end as kind,
                                             month_length(:from::text::date) as days,
                                             greatest(cardinality(stores_of_brand(:brand)), 1) as stores) f
                  window alike as (partition by kind)) w
            order by n)",
                         .breaks = {{"kind", ""}},
                         .excel = "요일별 매출 분석(매장운영보고서)%month%",
                     });
}
