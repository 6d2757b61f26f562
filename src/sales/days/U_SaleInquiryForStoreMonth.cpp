#include "sales/days/screens.h"
#include "sales/days/words.h"

using namespace sales::days;

// Stores against the months of a year. A month with more refunds than sales shows 0.
static const Report storesByMonths{
    .name = "TfmSaleInquiryForStoreMonth",
    .title = "매장별 년별 매출조회",
    .filters = {filter::brand(), filter::store({.notBoth = "매장선택 또는 담당자 선택 한가지만 가능합니다."}),
                filter::supervisor(), filter::openStores(""), filter::year()},
    .lists = {{
        .name = "AdvStringGrid8",
        .title = "매장 목록",
        .columns = {{"STORE_NM", "매장명", grid::Centre.wide(120)}},
        .across = grid::Across{.by = "month_no",
                               .caption = "%month_no%월",
                               .values = {{"AMTSUM", "", grid::Money, grid::Sum}},
                               .total = "합계",
                               .zeroes = true},
        .heads = "select to_char(no, 'FM00') as month_no from generate_series(1, 12) no",
        .statement = R"(
            select s.store_idx, s.store_nm, right(f.key, 2) as month_no, f.amtsum
            from directory.ecm_store_info s
            left join sales_figures(:stores, :from, :to, per => 'month', loose => true) f
                on f.store_idx = s.store_idx and f.amtsum + f.balance_dc + f.prom_dc >= 0
            where s.store_idx = any(:stores)
            order by s.store_nm, s.store_idx)",
        .key = {"store_idx"},
        .frozen = 1,
        .excel = "매장별 년별 매출조회(%year%)",
        .sheet = "%year%",
    }},
    .onOpen = blankForm(),
};

void ShowSaleInquiryForStoreMonthForm()
{
    showReport(storesByMonths);
}
