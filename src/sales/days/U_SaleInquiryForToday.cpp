#include "sales/days/screens.h"
#include "sales/days/store_sales.h"
#include "subjects/sales_figures.h"

using namespace sales::days;

static Report leadingToBills(Report report, Payments payments)
{
    report.lists.first().onRow = [payments](ReportScreen& screen, const db::Row& store, const QByteArray&) {
        showBillList(screen, store, payments);
    };
    return report;
}

// One row for each store: the sales of one day.
static Report today(const char* name, const QString& title, Payments payments)
{
    grid::Columns figures = salesFigures({"CNT"}) + salesFigures();
    if (payments == Payments::WithGiftCards)
        figures = withColumnsAfter(figures, "GCARD", giftCardColumns().first(1));
    Report report = storeSales(name, title, payments,
                               {filter::brand(filter::BrandFirst::AllUnlessLimited), filter::store(),
                                filter::supervisor(), filter::openStores(), daysUpTo(1, true)},
                               figures);
    List& stores = report.lists.first();
    stores.excel = "금일 매출조회(%day%,%brand%%store%)";
    stores.sheet = "%day%,%brand%%store%";
    stores.heading = "%brand% %store% %day%";
    return leadingToBills(report, payments);
}

void ShowSaleInquiryForTodayForm()
{
    showReport(today("TfmSaleInquiryForToday", "금일매출조회", Payments::Plain));
}

void ShowSaleInquiryForToday4Form()
{
    showReport(today("TfmSaleInquiryForToday4", "금일매출조회 4", Payments::WithGiftCards));
}

void ShowSaleInquiryForToday1Form()
{
    showReport(leadingToBills(storeSalesWithCards("TfmSaleInquiryForToday1", "금일/신용카드 매출 조회",
                                                  daysUpTo(1), "금일", "%day%"),
                              Payments::WithCards));
}
