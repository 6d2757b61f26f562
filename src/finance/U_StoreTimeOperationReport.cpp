#include "finance/against_brand.h"
#include "finance/screens.h"

using namespace finance;
using namespace grid;

// By the hour in which a bill was paid; shares are those of the sales from 07 to 23.
void ShowStoreTimeOperationReportForm()
{
    constexpr Format ofHour = grid::Money.places(0, 2).unit("%").wide(70),
                     ofPart = grid::Money.places(0, 3).unit("%").wide(70);
    showAgainstBrand("TfmStoreTimeOperationReport", "시간 별 매출 분석",
                     {
                         .name = "AdvStringGrid4",
                         .columns =
                             {
                                 {"TM", "시간", Centre.wide(50)},
                                 {"AMT_STORE", "%store_title%|금액", Won},
                                 {"PER_STORE", "%store_title%|비율", ofHour},
                                 {"PER_BRAND", "전체 가맹점 평균", ofHour},
                                 Column("LABEL", "시간 분류 별", Centre).oncePerGroup(),
                                 Column("SAL_AMT", "%store_title%", ofPart.wide(115)).oncePerGroup(),
                                 Column("BRAND_AMT", "전체 가맹점 평균", ofPart).oncePerGroup(),
                                 Column("DABI", "전체 가맹점 평균 대비|%", ofPart).oncePerGroup(),
                                 Column("PANGGA", "전체 가맹점 평균 대비|평가", Centre).oncePerGroup(),
                             },
                         .statement = R"(
            select *, sal_amt - brand_amt as dabi, case when sal_amt > brand_amt then '양호' else '부족' end as pangga,
                   (select '00~06시 매출 ' || to_char(sum(net), 'FM999,999,999,999,999') || '원은 포함되지 않았습니다.'
                    from net_bill
                    where store_idx = any(:stores) and count_ymd between :from and :to and paid_hour not between '07' and '23'
                    having sum(net) <> 0) as remark
            from (select tm, label, s as amt_store,
                         round(percent_of(s, sum(s) over ()), 2) as per_store,
                         round(percent_of(b, sum(b) over ()), 2) as per_brand,
                         round(percent_of(sum(s) over part, sum(s) over ()), 3) as sal_amt,
                         round(percent_of(sum(b) over part, sum(b) over ()), 3) as brand_amt
                  from (select to_char(n, 'FM00') as tm from generate_series(7, 23) n) hours
                  join day_part on tm between first_hour and last_hour
                  left join (select paid_hour as tm, sum(of_store) as of_store, sum(of_brand) as of_brand
                             from bills_against_brand(:stores, :brand, :from, :to) group by 1) h using (tm)
                  cross join lateral (select coalesce(of_store, 0) as s, coalesce(of_brand, 0) as b) f
                  window part as (partition by label)) h
            order by tm)",
                         .remark = "remark",
                         .breaks = {{"label", ""}},
                         .excel = "시간별 매출 분석(매장운영보고서)%month%",
                     });
}
