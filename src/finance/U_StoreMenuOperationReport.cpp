#include "finance/against_brand.h"
#include "finance/screens.h"

using namespace finance;
using namespace grid;

// Classes that only other stores sell aren't listed, but have their share of the brand's sales.
void ShowStoreMenuOperationReportForm()
{
    constexpr Format share = grid::Money.places(0, 2).unit("%").wide(70);
    showAgainstBrand("TfmStoreMenuOperationReport", "메뉴 별 매출 분석",
                     {
                         .name = "AdvStringGrid4",
                         .columns =
                             {
                                 {"PROD_NM", "메뉴 분류별", Centre.wide(140)},
                                 {"STORE_AMT", "%store_title%|금액", Won},
                                 {"STORE_AVG", "%store_title%|비율", share},
                                 {"BRAND_AVG", "전체 가맹점 비율", share},
                                 {"BIUL", "전체 가맹점 평균 대비|비율", share},
                                 {"PUNGGA", "전체 가맹점 평균 대비|평가", Centre},
                             },
                         .statement = R"(
            select *, store_avg - brand_avg as biul, case when store_avg > brand_avg then '양호' else '부족' end as pungga
            from (select prod_nm, of_store as store_amt,
                         round(percent_of(of_store, sum(of_store) over ()), 2) as store_avg,
                         round(percent_of(of_average, sum(of_average) over ()), 2) as brand_avg
                  from classes_against_brand(:stores, :brand, :from, :to)) c
            where store_amt > 0
            order by store_amt desc, prod_nm)",
                         .excel = "메뉴별 매출 분석(매장운영보고서)%month%",
                     });
}
