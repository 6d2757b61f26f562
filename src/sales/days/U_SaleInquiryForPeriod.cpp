#include "common/login.h"
#include "platform/ui/message.h"
#include "sales/days/screens.h"
#include "sales/days/store_sales.h"
#include "subjects/sales_figures.h"

using namespace sales::days;
using grid::Column, grid::Money, grid::Sum;

static Action searchDays(const char* name, const QString& caption, int first, int last)
{
    return {name, caption, [=](ReportScreen& screen) {
                const QDate today = QDate::currentDate();
                screen.filters().find<PeriodFilter>()->setPeriod(today.addDays(first), today.addDays(last));
                screen.search();
            }};
}

static bool isAYearAtMost(ReportScreen& screen)
{
    const auto* period = screen.filters().find<PeriodFilter>();
    if (std::abs(period->from().daysTo(period->to())) <= 365) return true;
    ShowMsg("조회기간은 최대 12개월 까지 가능합니다.");
    return false;
}

// Stores see it here, but can't use it.
static Filter* supervisor(FilterBar& bar)
{
    Filter* filter = filter::supervisor()(bar);
    filter->setHidden(false);
    filter->setEnabled(!IsStoreLogin());
    return filter;
}

static Report leadingToDays(Report report, Payments payments)
{
    report.lists.first().onRow = [payments](ReportScreen& screen, const db::Row& store, const QByteArray&) {
        showStoreDays(screen, store, payments);
    };
    return report;
}

// One row for each store: the sales of a period.
static Report period(const char* name, const QString& title, Payments payments)
{
    grid::Columns figures = withColumnsAfter(salesFigures({"CNT"}) + salesFigures(), "GCARD",
                                             {Column("GC_REP", "상품권 환불", Money, Sum)});
    figures = withColumnsAfter(figures, "BALANCE_DC",
                               salesFigures({"INWON"})
                                   << Column("INWONAMT", "객단가", Money).ratio("DISCOUNTED", "INWON"));
    if (payments == Payments::WithGiftCards) figures = withColumnsAfter(figures, "GC_REP", giftCardColumns());
    Report report =
        storeSales(name, title, payments,
                   {filter::brand(filter::BrandFirst::AllUnlessLimited), filter::store(), supervisor,
                    filter::openStores(), filter::period(), filter::region({"EditZone", "지역"}),
                    filter::tradeArea({"EditSangGun", "상권"}),
                    filter::flag("by_opening", "cbFirstOpenShop", "최초 오픈 일자별 정렬")},
                   figures);
    report.lists.first().excel = "기간별 매출조회(%period%)";
    report.lists.first().sheet = "%period%";
    report.actions = {searchDays("bsSkinButton1", "전일", -1, -1), searchDays("bsSkinButton2", "금일", 0, 0),
                      searchDays("bsSkinButton3", "전주", -7, 0)};
    report.check = isAYearAtMost;
    return leadingToDays(report, payments);
}

void ShowSaleInquiryForPeriodForm()
{
    showReport(period("TfmSaleInquiryForPeriod", "기간 별 매출 조회", Payments::Plain));
}

void ShowSaleInquiryForPeriod4Form()
{
    showReport(period("TfmSaleInquiryForPeriod4", "기간 별 매출 조회 4", Payments::WithGiftCards));
}

void ShowSaleInquiryForPeriod1Form()
{
    showReport(leadingToDays(storeSalesWithCards("TfmSaleInquiryForPeriod1", "기간별/신용카드 매출 조회",
                                                 filter::period(), "기간별", "%period%"),
                             Payments::WithCards));
}
