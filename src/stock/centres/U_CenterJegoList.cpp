#include "common/lookups.h"
#include "common/options.h"
#include "platform/grid/sheet.h"
#include "platform/print/list.h"
#include "platform/print/preview.h"
#include "stock/centres/ledger.h"
#include "stock/centres/screens.h"

using grid::Money;

static void printStock(ReportScreen& screen)
{
    if (screen.grid().lineCount() == 0) return;
    grid::Grid printed;
    printed.setColumns({{"jaje_code", "품목코드", grid::Centre},
                        {"jaje_name", "품     명", grid::Text.wide(220)},
                        {"standard_type", "규     격"},
                        {"latest_qty", "재고수량", Money},
                        {"buy_price", "입고단가", Money},
                        {"latest_sum", "금액", Money.wide(96)}});
    printed.setRows(screen.grid().model().rows());
    printing::Preview preview("센터 별 재고현황 출력", &screen);
    preview.setObjectName("TfmCenterJejoListPrint");
    preview.setDocument(printing::documentOf(
        {.title = "재  고  현  황",
         .left = LookupFieldValue(
             "select franchise_nm from directory.ecm_franchise where franchise_idx = :franchise"),
         .right = screen.expand("%day%"),
         .tables = {grid::sheetOf(printed, {})},
         .pageSums = {3, 4, 5}}));
    preview.exec();
}

ReportScreen* ShowCenterJegoListForm()
{
    using namespace stock::centres;
    Report report = ledgerReport({
        .name = "TfmCenterJegoList",
        .title = "센터 별 재고현황",
        .price = Ledger::Purchase,
        .filters = centreFilters(ledgerDay(),
                                 {.objects = {"EditLargeJajeGroup", "EditMiddleGroupSh", "EditSmallGroupSh"}},
                                 stockState()),
        .columns = materialColumns(false) + grid::Columns{{"unit_name", "단위", grid::Centre.wide(60)},
                                                          {"latest_qty", "수량", GetQtyDisplayFormat()},
                                                          {"latest_sum", "매입금액", Money}},
        .excel = "%today%센터별재고현황",
        .sheet = "센터별재고현황",
    });
    report.searchedBy += "has_stock";
    report.tools |= Tool::Preview;
    report.commands.insert(Tool::Preview, printStock);
    return showReport(std::move(report));
}
