#include "stock/stores/purchases.h"
#include "stock/stores/screens.h"

using namespace stock::stores;

static QString EditOrder(ReportScreen& screen, const std::optional<db::Row>& order)
{
    if (!order) return enterPurchase(Purchase::Order, screen), QString();
    if (!isInState(*order, "발주완료", "입고완료된 발주입력은 수정 할 수 없습니다!")) return {};
    return editPurchase(Purchase::Order, &screen, *order);
}

void ShowOrderInMasterForm()
{
    Report report = purchaseList(Purchase::Order);
    report.name = "TfmOrderInMaster";
    report.title = "발주 등록";
    report.lists[0].edit = EditOrder;
    report.lists[0].remove =
        Removal{.statement = "call delete_store_order(:store_idx, :voucher)",
                .question = "경고 : %voucher% 발주전표를 삭제하시겠습니까?",
                .failed = "삭제에 실패하였습니다.\r%1",
                .check = [](ReportScreen&, const db::Row& order) {
                    return isInState(order, "발주완료", "입고완료된 발주입력은 삭제 할 수 없습니다!");
                }};
    report.lists[1].excel = "매장_자재_매입발주(%today%)";
    showReport(std::move(report));
}
