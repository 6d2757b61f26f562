#include "stock/vouchers/screens.h"

#include "common/switches.h"
#include "stock/vouchers/purchase_lists.h"

using namespace stock::vouchers;

// Goods move, and are owed, on their expected day, which is proposed when the order is entered. An order that
// is younger than that day says when they came, and so does one whose receipt was taken back
// today; earlier, perhaps nothing had come.
static QString cameLater(const QList<db::Row>& rows)
{
    const QString counted = remarkOn(rows, R"(
        select count(distinct purchase_order_idx) from erp_purchase_order h
        join erp_purchase_order_list l using (purchase_order_idx)
        join erp_stock_count n on (n.place, n.owner, n.jaje_code) = ('centre', h.franchise_idx, l.jaje_code)
        where purchase_order_idx = any(:vouchers) and l.form_types = '2' and l.jaje_qty <> 0 and jeonpyo_state = 'A'
          and base_day > ipgo_pre_date and reg_date::date <= ipgo_pre_date
          and (ipgo_pre_date, upd_date::date) is distinct from (moved_date, current_date))",
                                     "입고예정일 이후에 실사한 자재가 있는 전표가 %1 건 있습니다.\r"),
                  ofEarlierMonths = remarkOn(rows, R"(
        select count(*) from erp_purchase_order
        where purchase_order_idx = any(:vouchers) and jeonpyo_state = 'A'
          and ipgo_pre_date < date_trunc('month', current_date) and reg_date::date <= ipgo_pre_date
          and (ipgo_pre_date, upd_date::date) is distinct from (moved_date, current_date))",
                                             "입고예정일이 이번 달 이전인 전표가 %1 건 있어 그 달의 매입으로 "
                                             "등록됩니다.\r");
    if (counted.isEmpty() && ofEarlierMonths.isEmpty()) return {};
    return counted + ofEarlierMonths +
           "입고예정일보다 늦게 들어왔으면 입고예정일을 변경한 후 확정해주십시오.\r";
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
                              .remark = cameLater}) +
                   QList{exportList},
        .isTyped = !IsClientBOrTest(),
    });
}

void ShowPurchaseIpgoForm()
{
    showForFranchise(receipts);
}
