#include "common/lookups.h"
#include "platform/ui/message.h"
#include "stock/stores/purchases.h"
#include "stock/stores/screens.h"
#include "subjects/launchers.h"

using namespace stock::stores;

static void RegisterStockIn(ReportScreen& screen)
{
    const auto order = screen.rowWanted();
    if (!order || !isInState(*order, "발주완료", "입고등록된 발주전표 입니다! 수정작업을 하여 주십시요!"))
        return;
    const QString saved = editReceipt(&screen, order->text("store_idx"), order->text("voucher"), true);
    if (saved.isEmpty()) return;
    screen.searchAgain();
    screen.showSaved({{"voucher", saved}});
}

static QString EditStockIn(ReportScreen& screen, const std::optional<db::Row>& order)
{
    if (!order ||
        !isInState(*order, "입고완료", "입고등록이 안된 발주전표 입니다! 입고등록을 하여 주십시요!"))
        return {};
    return editReceipt(&screen, order->text("store_idx"), order->text("voucher"), false);
}

static void printLabels(ReportScreen& screen)
{
    const auto order = screen.rowWanted();
    if (!order ||
        !isInState(*order, "입고완료", "입고등록이 안되어 있습니다! 먼저 입고등록을 하여 주십시요."))
        return;
    const QString store = order->text("store_idx");
    for (const db::Row& line : readRowsToShow(R"(
            select m.*, st_c_cost, st_c_quamtity
            from erp_stockin_client r join erp_material_input m on (m.store_idx, m.mat_in_cd) = (r.store_idx, r.st_c_mat_cd)
            where r.store_idx = :store and st_statement_cd = :voucher and mat_in_name is not null order by st_c_cd)",
                                              {{"store", store}, {"voucher", order->text("voucher")}}))
        if (!launch::ShowBarCodePrint(
                &screen, {store, line.text("mat_in_cd"), line.text("mat_in_name"),
                          line.text("mat_in_barcode"), Money.text(line.decimal("st_c_cost")),
                          std::max(1, int(line.decimal("st_c_quamtity").toInteger(db::Rounding::HalfUp)))}))
            return;
}

static void importAndReceive(ReportScreen& screen)
{
    const QString store = screen.valueOf("store");
    if (store.isEmpty()) return ShowMsg("매장을 먼저 선택해주십시오.");
    const QString order = importOrder(store);
    if (order.isEmpty()) return;
    showVoucher(screen, order);
    if (editReceipt(&screen, store, order, true).isEmpty())
        return ShowMsg(
            "입고등록을 하지 않아 재고에 반영되지 않았습니다.\r목록에서 입고등록을 하여 주십시요.");
    showVoucher(screen, order);
}

void ShowStockInMasterForm()
{
    Report report = purchaseList(Purchase::Receipt);
    report.name = "TfmStockInMaster";
    report.title = "자재입고 등록";
    report.lists[0].edit = EditStockIn;
    report.lists[0].remove =
        Removal{.statement = "call delete_store_receipt(:store_idx, :voucher)",
                .question = "경고 : %voucher% 입고전표를 삭제하시겠습니까?",
                .failed = "삭제에 실패하였습니다.\r%1",
                .check = [](ReportScreen&, const db::Row& order) {
                    return isInState(order, "입고완료", "입고등록이 안된 발주전표는 삭제할 수 없습니다.");
                }};
    report.lists[1].excel = "매장_자재_입고등록(%today%)";
    report.actions = {{"BtnInsert", "등록", RegisterStockIn},
                      {"BtnEdit", "수정", [](ReportScreen& screen) { screen.command(Tool::Save); }},
                      {.name = "BtnBar",
                       .caption = "바코드",
                       .run = printLabels,
                       .shown = [](ReportScreen&) { return bool(launch::ShowBarCodePrint); }},
                      {"BtnExcelIn", "엑셀 IN", importAndReceive}};
    report.tools = Tools(Tool::Refresh) | Tool::Delete | Tool::Excel;
    report.commands = {{Tool::Excel, exportUnopened(1)}};
    showReport(std::move(report));
}
