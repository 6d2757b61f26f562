#include "common/choices.h"
#include "sales/days/screens.h"
#include "sales/days/words.h"

using namespace sales::days;
using grid::Column, grid::Columns;

// The months of a year. A business day is one that a store's first till has closed, whatever interim closings
// came before; 일 평균 매출 is before discounts.
void ShowSearchSaleForMonthForm()
{
    showReport(Report{
        .name = "TfmSearchSaleForMonth",
        .title = "월 별 매출조회",
        .filters = {filter::month({.monthObject = nullptr, .years = yearChoices(2011)}),
                    filter::brand(filter::BrandFirst::OwnBrands, {.label = "매장선택"}),
                    filter::storeByPicker()},
        .lists = {{
            .name = "DBAdvGrid1",
            .title = "월별 목록",
            .columns = Columns{Column("TM", "매출년월", grid::Centre)} + billsAndGuests() +
                       Columns{{"AVER", "영업 일", grid::Count, grid::Sum},
                               Column("MONTHAVER", "일 평균 매출", grid::Money).ratio("SAL_AMT", "AVER")},
            .statement = R"(
                select :year || '-' || mm as tm, coalesce(amtsum, 0) as amtsum, coalesce(pureamt, 0) as pureamt,
                       coalesce(cnt, 0) as qty, sales_per_unit(amtsum, cnt) as qtyamt, coalesce(inwon, 0) as inwon,
                       sales_per_unit(amtsum, inwon) as inwonamt, coalesce(aver, 0) as aver,
                       case when aver > 0 then sal_amt end as sal_amt,
                       case when aver > 0 then sal_amt / aver else 0 end as monthaver
                from (select to_char(no, 'FM00') as mm from generate_series(1, 12) no) m
                left join (select *, right(key, 2) as mm, amtsum + dc + coalesce(point_dc, 0) + balance_dc + prom_dc as sal_amt
                           from sales_figures(:stores, :from, :to, per => 'month', by_store => false, loose => true)) f using (mm)
                left join (select substr(sal_ymd, 5, 2) as mm, count(*) as aver
                           from (select distinct store_idx, sal_ymd from oc_register
                                 where store_idx = any(:stores) and sal_ymd between :from and :to
                                   and pos_no = '001' and oc_gb = '2' and sum_gb = '2' and reg_seq > 1 and tot is not null) d
                           group by 1) closed using (mm)
                order by mm)",
            .key = {"tm"},
            .excel = "월별매출(%year%년)",
            .sheet = "%year%년",
            .charts =
                {{.name = "DBChart1", .title = "월 별 매출 조회", .label = "tm", .series = {{"amtsum"}}}},
            .stacked = true,
        }},
    });
}
