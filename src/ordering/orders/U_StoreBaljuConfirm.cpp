#include "ordering/orders/screens.h"

#include "common/dm.h"
#include "common/franchise_group.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/ordering/goods_payment.h"
#include "common/ordering/order_kinds.h"
#include "common/ordering/order_rules.h"
#include "common/switches.h"
#include "ordering/orders/entry/order_entry.h"
#include "ordering/orders/U_BaljuIpgoReg.h"
#include "ordering/orders/words.h"
#include "platform/ui/clicks.h"
#include "platform/ui/message.h"
#include "subjects/filters.h"

using namespace ordering::orders;
using grid::Column, grid::Moment;

// Also a payment that has only been begun counts.
static bool hasLoan(const db::Row& order)
{
    return !readRows("select from erp_loan where balju_idx = :order and :home = current_schema()",
                     {{"order", order.text("balju_idx")}, {"home", order.text("home")}})
                .isEmpty();
}

static void payOrder(ReportScreen& screen)
{
    const auto row = screen.rowWanted();
    if (!row) return;
    if (readVoucherState(Entry{.voucher = row->text("balju_idx")}.stored()) != "C")
        ShowMsg("입고확정 후 사용할 수 있습니다.");
    else if (hasLoan(*row))
        ShowMsg("이미 결제된 상태입니다.");
    else {
        launch::ShowGoodsPaymentPage(&screen, row->text("balju_idx"));
        ui::rowIsGone(); // a double click pays once
    }
}

// A button of the payment service, which only stores use.
static Action ofService(const char* name, const QString& caption, bool isThere,
                        const std::function<void(ReportScreen&)>& use)
{
    const auto run = [use](ReportScreen& screen) {
        try {
            if (!IsGoodsPaymentEnabled())
                ShowMsg("물품대금 서비스(KSANP) 가입 후 사용이 가능합니다.\r\r물품대금 서비스란\r\r"
                        "프랜차이즈 가맹점이 본사 물품 주문 후 대금 결제를\r본사로 바로 결제해주는 서비스 "
                        "입니다.\r\r"
                        "프랜차이즈 가맹점은 매번 현금결제에 대한 부담이 없어져\r자유롭게 물품을 주문하여 "
                        "사용금액에 대해서는\r"
                        "익월 회수하는 시스템입니다.");
            else if (IsStoreLogin())
                use(screen);
        } catch (const db::Error& error) {
            ShowFailure("작업에 실패하였습니다.", error);
        }
    };
    return {.name = name, .caption = caption, .run = run, .shown = [=](ReportScreen&) { return isThere; }};
}

static void receiveFromPartner(ReportScreen& screen)
{
    const auto row = screen.grid().currentRow();
    const QString partner = GetSyncCenterCode();
    if (row && !partner.isEmpty() &&
        ShowBaljuIpgoReg(&screen, row->text("balju_idx"), row->text("center_code") != partner))
        screen.searchAgain();
}

static Action cancelReceipts(bool hasService)
{
    static constexpr auto paid = "입고취소 작업을 할 수 없습니다.(결제완료 상태)";
    StateChange change{
        .name = "BtnCommand3",
        .caption = "입고취소",
        .table = "erp_store_balju",
        .from = "C",
        .to = "B",
        .done = "%1 건이 취소되었습니다.",
        .checksFirst = true,
    };
    if (hasService) change.check = [](const db::Row& row) { return hasLoan(row) ? paid : QString(); };
    return changeState(change);
}

static QList<Action> actions(bool hasService)
{
    const StateChange receive{.name = "BtnCommand2",
                              .caption = "입고확정",
                              .table = "erp_store_balju",
                              .from = "B",
                              .to = "C",
                              .done = "%1 건이 확정되었습니다.",
                              .dated = {"ipgo_date"}};
    QList<Action> moves{changeState(receive), cancelReceipts(hasService)};
    QList<Action> others{
        ofService("BtnCommand4", "물품대금 즉시결제", bool(launch::ShowGoodsPaymentPage), payOrder),
        ofService("BtnCommand5", "물품대금 전자계약서", bool(launch::ShowGoodsPaymentRegistration),
                  [](ReportScreen& screen) { launch::ShowGoodsPaymentRegistration(&screen); }),
        showStock("BtnJegoHistoryView")};
    if (IsLogisticsPartnerClient())
        for (Action& move : moves)
            move.enabled = [](ReportScreen&) { return false; };
    for (Action& other : others)
        other.enabled = [](ReportScreen&) { return !IsGroupMasterLogin(); };
    return moves + others;
}

static List receivedOrders(const Choices& states)
{
    List orders = orderList(states);
    grid::Columns& columns = orders.columns;
    columns.removeIf([](const Column& column) { return column.field.startsWith("BAESONG"); });
    const auto state = std::ranges::find(columns, QByteArray("JEONPYO_STATE"), &Column::field);
    state->field = "PAYMENT_STATE";
    state->codes += grid::Code{"D", "결제완료", QColor("#0f7b8a")};
    columns.insert(state, Column("IPGO_DATE", "입고일자", Moment));
    columns += Column("PAY_DATE", "결제등록일", Moment);
    if (IsLogisticsPartnerClient())
        orders.onRow = [](ReportScreen& screen, const db::Row&, const QByteArray&) {
            receiveFromPartner(screen);
        };
    return orders;
}

// Stores say that their orders have arrived, and pay for them.
static Report storeBaljuConfirm()
{
    const bool hasService = IsServerConnected(false) && IsGoodsPaymentEnabled();
    const Choices states{{"B", IsStoreLogin() ? "배송중" : "출고완료"}, {"C", "입고확정"}};
    Choices payments{{"", "선택"}};
    if (hasService) payments += {{"Y", "결제완료"}, {"N", "결제대기"}};
    return {
        .name = "TfmStoreBaljuConfirm",
        .title = "입고 관리",
        .filters = voucherOwners() +
                   QList<MakeFilter>{filter::choice("payment", "OptionPayMent", "결제상태", payments),
                                     allTicked("states", "OptionJeonpyoState", "입고 상태", states),
                                     allTicked("kinds", "OptionJeonpyoKind", "주문 종류", orderKindChoices()),
                                     shipDays(nullptr, {true, -7, 0}),
                                     filter::period({.label = "입고 일자",
                                                     .fromObject = "IpgoStartDate",
                                                     .toObject = "IpgoEndDate",
                                                     .from = "received_from",
                                                     .to = "received_to",
                                                     .firstDay = -7,
                                                     .useObject = "OptionIpgoDate",
                                                     .isUsed = false})},
        .lists = {receivedOrders(states), orderLines()},
        .actions = actions(hasService),
        .tools = IsLogisticsPartnerClient() ? Tool::Refresh | Tool::Save : Tools(Tool::Refresh),
        .commands = {{Tool::Save, receiveFromPartner}},
        .given = orderValues(),
        .search = "검색",
        .fillsAtOnce = true,
        .searchedBy = {"member", "brand", "centers", "payment"},
    };
}

void ShowStoreBaljuConfirmForm()
{
    if (GetLoginType() == ltVendor) return ShowMsg("권한이 없습니다.");
    showReport(storeBaljuConfirm());
}
