#include "stock/vouchers/screens.h"

#include "common/switches.h"
#include "stock/vouchers/purchase_lists.h"

using namespace stock::vouchers;

// What really came of the confirmed orders.
static Report receipts()
{
    const Action exportList{"bsSkinButton1", "입고 목록 엑셀 OUT", [](ReportScreen& screen) {
                                if (screen.grid().lineCount() > 0)
                                    ExportGridToExcel(today() + "_매입목록", today(), screen.grid());
                            }};
    return reportOf({
        .name = "TfmPurchaseIpgo",
        .form = PurchaseForm::Receipt,
        .filters = {.states = {{"A", "입고예정"}, {"B", "입고확정"}},
                    .firstPeriod = "발주 일자",
                    .secondPeriod = "입고 일자",
                    .sorts = {{"balju_date", "발주일"},
                              {"ipgo_date", "입고완료일"},
                              {"purchase_order_idx", "전표번호"}}},
        .firstDay = "balju_date",
        .secondDay = "ipgo_date",
        .firstDate = {"balju_date", "발주일∇", grid::Day},
        .lastDate = {"ipgo_date", "입고완료일∇", grid::Day.wide(96)},
        .actions = actionsOf({.name = "입고",
                              .confirm = "입고 확정",
                              .cancel = "입고취소",
                              .from = "A",
                              .to = "B",
                              .hasKeys = false,
                              .reportsSuccess = false}) +
                   QList{exportList},
        .isTyped = !IsClientBOrTest(),
    });
}

void ShowPurchaseIpgoForm()
{
    showForFranchise(receipts);
}
