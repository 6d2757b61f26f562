#include "common/choices.h"
#include "common/lookups.h"
#include "sales/days/screens.h"
#include "sales/days/words.h"

using namespace sales::days;
using grid::Centre;

static Choices yearsWithSales()
{
    const int now = QDate::currentDate().year();
    const int first =
        LookupFieldValue("select left(min(sal_ymd), 4) from os_master where sal_ymd > '1900'").toInt();
    return yearChoices(first > 0 ? std::min(first, now) : now, true);
}

// The days of a month against the stores that sold in it, a hundred on each sheet. The first sheet begins
// with the totals of all.
void ShowSaleInquiryForPeriod2Form()
{
    showReport(Report{
        .name = "TfmSaleInquiryForPeriod2",
        .title = "월간 매출 현황",
        .filters = {filter::emptying(filter::month({.years = yearsWithSales()})),
                    filter::brand(filter::BrandFirst::OwnBrands, {.label = "매장선택"}),
                    filter::store({.alwaysLimited = true}), filter::openStores()},
        .lists = {{
            .name = "AdvGridWorkbook1",
            .title = "매장 목록",
            .columns = {{"NO", "No.", Centre.wide(40)},
                        {"MONTH_VALUE", "월", Centre.wide(40)},
                        {"TM", "영업일자", Centre.wide(80)},
                        {"DAY_OF_WEEK", "요일", Centre.wide(40)}},
            .across = grid::Across{.by = "place",
                                   .caption = "%store_nm%|%figure%",
                                   .values = {{"VALUE", "", grid::Money.wide(90), grid::Sum}}},
            .statement = R"(
                with sold as (
                    select key as tm, store_nm, cnt, amtsum, dense_rank() over (order by store_nm, store_idx) as rank
                    from sales_figures(:stores, :from, :to, per => 'day') join directory.ecm_store_info using (store_idx)
                ), day as (
                    select no, to_char(day, 'YYYYMMDD') as tm, case no when 1 then to_char(day, 'MM') end as month_value,
                           sales_weekday(day) as day_of_week
                    from generate_series(1, right(:to, 2)::integer) no, lateral (select :from::date + no - 1) d (day)
                ), cell as (
                    select (rank + 99) / 100 as sheet, tm, rank * 2 + f.no as place, store_nm, f.figure, f.value
                    from sold, lateral (values (0, '주문건수', cnt), (1, '판매금액', amtsum)) f (no, figure, value)
                    union all
                    select 1, tm, f.no, '전체', f.figure, coalesce(f.value, 0)
                    from day left join (select tm, sum(cnt) as cnt, sum(amtsum) as amtsum from sold group by 1) s using (tm),
                         lateral (values (0, '총주문건수', cnt), (1, '총판매금액', amtsum)) f (no, figure, value)
                )
                select * from (select distinct sheet from cell) s cross join day left join cell using (sheet, tm)
                order by sheet, tm, place)",
            .key = {"tm"},
            .pages = grid::Pages{"sheet", "그룹_%sheet%"},
            .frozen = 4,
            .fixedOrder = true,
            .excel = "월별매출%year%_%mm%",
            .excelToReport = true,
        }},
        .onOpen = blankForm(),
    });
}
