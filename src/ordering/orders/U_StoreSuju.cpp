#include "ordering/orders/screens.h"

#include "common/login.h"
#include "common/money.h"
#include "common/switches.h"
#include "ordering/orders/U_BaljuJeonpyoAdd.h"
#include "ordering/orders/words.h"
#include "platform/ui/message.h"
#include "subjects/store_workbook.h"

using namespace ordering::orders;

static StoreWorkbook shipped()
{
    if (IsOneSheetWorkbookClient()) return {.name = "매장수주목록", .isOneSheet = true};
    return {};
}

// Head office ships the orders that it has confirmed.
static Report storeSuju()
{
    const Choices states{{"A", "수주확정"}, {"B", "출고완료"}, {"C", "입고완료"}};
    const auto move = [](const char* name, const QString& caption, const char* from, const char* to,
                         const QString& done) {
        return changeState({name, caption, "erp_store_balju", from, to, done});
    };
    QList<Action> actions{
        move("BtnCommand2", "출고확정", "A", "B", "%1 건이 확정되었습니다."),
        move("BtnCommand3", "출고취소", "B", "A", "%1 건이 취소되었습니다."),
        move("BtnCommand4", "출고-수주 취소", "B", "Y", "출고-수주 취소작업이 %1 건이 되었습니다."),
        printStatements(StatementKind::Order)};
    // A tax invoice is nothing but amounts, which some centres must not see.
    if (IsMoneyShown(MoneyOf::StoreVouchers))
        actions += {printTaxInvoices(BillKind::Voucher), printTaxInvoices(BillKind::Store)};
    if (IsClientGroupF())
        actions += Action{"BtnJeonpyoAdd", "전표 합치기", [](ReportScreen& screen) {
                              if (ShowOrderSlipAdd(&screen)) screen.searchAgain();
                          }};
    return {
        .name = "TfmStoreSuju",
        .title = "출고 관리",
        .filters =
            voucherOwners() + QList<MakeFilter>{orderCourse(), orderStates(states), orderKinds(),
                                                orderDays("BALJU_BALJUDATE2_FRAN_STORE", {false, 0, 0}),
                                                shipDays("BALJU_CHULGODATE2_FRAN_STORE", {true, 0, 7})},
        .lists = {orderList(states), orderLines()},
        .actions = actions,
        .tools = Tool::Refresh | Tool::Preview | Tool::Excel,
        .commands = {{Tool::Preview, openOrder},
                     {Tool::Excel, [](ReportScreen& screen) { exportStoreWorkbook(screen, shipped()); }}},
        .given = orderValues(),
        .search = "검색",
        .fillsAtOnce = true,
        .searchedBy = {"member", "brand", "course", "centers"},
    };
}

void ShowStoreSujuForm()
{
    if (GetLoginType() != ltFranChise) {
        ShowMsg("권한이 없습니다.");
        return;
    }
    showReport(storeSuju());
}
