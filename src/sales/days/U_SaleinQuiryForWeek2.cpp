#include "sales/days/screens.h"
#include "sales/days/words.h"

using namespace sales::days;

// Open stores against the days of the week.
static const Report storesByWeekdays{
    .name = "TfmSaleInQuiryForWeek2",
    .title = "매장별 요일별 매출조회",
    .filters = {filter::brand(), filter::emptying(filter::store()), filter::period()},
    .lists = {{
        .name = "AdvStringGrid8",
        .title = "매장별 요일별 매출조회",
        .columns = {{"STORE_NM", "매장명"}},
        .across = grid::Across{.by = "weekday",
                               .caption = "%name%",
                               .values = {{"AMTSUM", "", grid::Money.wide(100), grid::Sum}},
                               .total = "매출합계",
                               .zeroes = true},
        .heads =
            "select weekday, substr('일월화수목금토', weekday, 1) as name from generate_series(1, 7) weekday",
        .statement = R"(
            select *
            from (select s.store_idx, s.store_nm, s.store_use, f.key as weekday, f.amtsum,
                         '폐점 매장의 매출 ' || to_char(nullif(sum(f.amtsum) filter (where s.store_use <> 'Y') over (), 0), 'FM999,999,999,999,999')
                         || '원은 포함되지 않았습니다.' as remark
                  from directory.ecm_store_info s
                  left join sales_figures(:stores, :from, :to, per => 'weekday', loose => true) f using (store_idx)
                  where s.store_idx = any(:stores)) stores
            where store_use = 'Y'
            order by store_nm, store_idx)",
        .remark = "remark",
        .key = {"store_idx"},
        .excel = "매장별 요일별 매출조회(%from%,%to%%store%)",
        .sheet = "%from%,%to%%store%",
    }},
    .onOpen = blankForm(),
};

void ShowSaleInquiryForWeek2Form()
{
    showReport(storesByWeekdays);
}
