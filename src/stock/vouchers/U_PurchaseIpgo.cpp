#include "stock/vouchers/screens.h"

#include "common/switches.h"
#include "stock/vouchers/purchase_lists.h"

using namespace stock::vouchers;

// Goods move on their expected day: those that came after a count would be taken for counted. An order that
// is younger than the count says when they came.
static QString countedSince(const QList<db::Row>& rows)
{
    return remarkOn(rows, R"(
        select count(distinct purchase_order_idx) from purchase_voucher_line l
        join erp_stock_count n on (n.place, n.owner, n.jaje_code) = ('centre', l.franchise_idx, l.jaje_code)
        where purchase_order_idx = any(:vouchers) and form_types = '2' and jeonpyo_state = 'A'
          and base_day > ipgo_pre_date and base_day > balju_date)",
                    "입고예정일 이후에 실사한 자재가 있는 전표가 %1 건 있습니다.\r"
                    "실사 후에 들어온 자재이면 입고예정일을 변경한 후 확정해주십시오.\r");
}

// Goods are booked on their expected day. What came later would be owed for a month that has been paid.
static QString ofEarlierMonths(const QList<db::Row>& rows)
{
    return remarkOn(rows, R"(
        select count(*) from erp_purchase_order
        where purchase_order_idx = any(:vouchers) and jeonpyo_state = 'A'
          and ipgo_pre_date < date_trunc('month', current_date))",
                    "입고예정일이 이번 달 이전인 전표가 %1 건 있어 그 달의 매입으로 등록됩니다.\r"
                    "이번 달에 들어왔으면 입고예정일을 변경한 후 확정해주십시오.\r");
}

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
                              .reportsSuccess = false,
                              .remark =
                                  [](const QList<db::Row>& rows) {
                                      return countedSince(rows) + ofEarlierMonths(rows);
                                  }}) +
                   QList{exportList},
        .isTyped = !IsClientBOrTest(),
    });
}

void ShowPurchaseIpgoForm()
{
    showForFranchise(receipts);
}
