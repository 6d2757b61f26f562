#include "platform/ui/message.h"
#include "sales/days/screens.h"
#include "sales/days/words.h"

using namespace sales::days;
using grid::Money, grid::Sum;

static bool hasPercentage(ReportScreen& screen)
{
    const QString typed = screen.valueOf("royalty");
    if (typed.isEmpty() || db::Decimal::parse(typed)) return true;
    ShowMsg("숫자만 입력해주세요.");
    return false;
}

// A percentage of each store's sales after discounts; without one, all of them.
static const Report royalties{
    .name = "TfmSaleInquiryForPeriod3",
    .title = "매장별 로열티 조회",
    .filters = {filter::brand(filter::BrandFirst::AllUnlessLimited), filter::store(), filter::period(),
                filter::text("royalty", "OptionRoyaltyText", "로열티(%)", {.width = 60})},
    .lists = {{
        .name = "DBAdvGrid1",
        .title = "매장 목록",
        .columns = {{"STORE_NM", "매장명", grid::Text.wide(180)},
                    {"AMTSUM", "매출합계", Money.wide(120), Sum},
                    {"ROYALTY_FEE", "로열티", Money.wide(120), Sum},
                    {"MEMO", "비고", grid::Text.wide(200)}},
        .statement = R"(
            select s.store_idx, s.store_nm, amtsum, ' ' as memo,
                   amtsum * coalesce(replace(:royalty, ',', '')::numeric, 100) * 0.01 as royalty_fee
            from directory.ecm_store_info s
            left join sales_figures(:stores, :from, :to) using (store_idx)
            where s.store_idx = any(:stores)
            order by s.store_nm)",
        .key = {"store_idx"},
        .excel = "기간별 매출조회(%period%)",
        .sheet = "%period%",
    }},
    .check = hasPercentage,
};

void ShowSaleInquiryForPeriod3Form()
{
    showReport(royalties);
}
