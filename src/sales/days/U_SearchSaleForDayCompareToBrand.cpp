#include "sales/days/screens.h"
#include "sales/days/words.h"

using namespace sales::days;
using grid::Centre, grid::Column, grid::Columns;

static Columns dayColumns()
{
    return Columns{{"DAY", "매출일", grid::Day}, {"WEEKDAY", "요일", Centre.wide(52)}} + billsAndGuests();
}

static void exportStores(ReportScreen& screen)
{
    const QString typed = screen.expand("%store%", 1).toUpper();
    const QString month = screen.expand("%year%년 %mm%월", 1);
    ExportGridToExcel("브랜드대비일별매출 선택매장(" + month + ')',
                      month + '[' + (typed.isEmpty() ? "전체매장" : typed) + ']', screen.grid(1),
                      {.toReport = false});
}

// The days of a month: of the whole brand, whoever asks, and of each chosen store. In a total, no bills or
// guests count as one. Averages are per day, but for the amounts per bill and guest, which are the mean of
// all rows.
static const Report againstBrand{
    .name = "TfmSearchSaleForDayCompareToBrand",
    .title = "브랜드대비 일별 매출 조회",
    .filters = {filter::month(), filter::brand(), filter::storeByPicker()},
    .lists = {{
                  .name = "GridBrand",
                  .title = "브랜드 매출",
                  .columns = dayColumns(),
                  .statement = R"(
                      with day as (select * from sales_of_each_day(stores_of_brand(:brand), :from, :to))
                      select 0 as place, null as total, day, weekday, amtsum, pureamt, qty, qtyamt, inwon, inwonamt from day
                      union all
                      select 1, '총합계', null, null, sum(amtsum), sum(pureamt), sum(qty), sum(amtsum) / coalesce(nullif(sum(qty), 0), 1),
                             sum(inwon), sum(amtsum) / coalesce(nullif(sum(inwon), 0), 1)
                      from day
                      union all
                      select 2, '총평균', null, null, avg(amtsum), avg(pureamt), avg(qty), avg(qtyamt), avg(inwon), avg(inwonamt) from day
                      order by place, day)",
                  .totals = {.total = "total"},
                  .fixedOrder = true,
                  .excel = "브랜드대비일별매출(%year%년 %mm%월)",
                  .sheet = "%year%년 %mm%월",
              },
              {
                  .name = "GridStore",
                  .title = "선택 매장 매출",
                  .columns = Columns{Column("STORE_NM", "매장명", Centre).styled([](const db::Row&) {
                                 return grid::Style{.background = {}, .text = {}, .bold = true};
                             })} +
                             dayColumns(),
                  .statement = R"(
                      with day as (
                          select s.store_nm, d.*
                          from sales_of_each_day(:stores, :from, :to, by_store => true) d
                          join directory.ecm_store_info s using (store_idx)
                      ), summed as (
                          select store_idx, right(:to, 2)::numeric as days, coalesce(sum(amtsum), 0) as amtsum,
                                 coalesce(sum(pureamt), 0) as pureamt, coalesce(sum(qty), 0) as qty, coalesce(avg(qtyamt), 0) as qtyamt,
                                 coalesce(sum(inwon), 0) as inwon, coalesce(avg(inwonamt), 0) as inwonamt
                          from day group by rollup (store_idx)
                      )
                      select store_idx, 0 as place, null as total, null as subtotal, store_nm, day, weekday,
                             amtsum, pureamt, qty, qtyamt, inwon, inwonamt
                      from day
                      union all
                      select store_idx, l.place, case when store_idx is null then '총' || l.label end,
                             case when store_idx is not null then '소계' || l.label end, null, null, null,
                             amtsum / l.parts, pureamt / l.parts, qty / l.parts, l.per_bill, inwon / l.parts, l.per_guest
                      from summed,
                           lateral (values (1, '합계', 1, amtsum / coalesce(nullif(qty, 0), 1), amtsum / coalesce(nullif(inwon, 0), 1)),
                                           (2, '평균', days, qtyamt, inwonamt)) l (place, label, parts, per_bill, per_guest)
                      order by store_idx, place, day)",
                  .totals = {.total = "total", .subtotal = "subtotal"},
              }},
    .actions = {{"bsSkinButton1", "선택매장 엑셀 출력", exportStores}},
    .searchButton = "BtnSearchStart",
};

void ShowSearchSaleForDayCompareToBrandForm()
{
    showReport(againstBrand);
}
