#include "ordering/orders/order_actions.h"

#include "common/dm.h"
#include "common/franchise_group.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/options.h"
#include "common/ordering/goods_payment.h"
#include "common/ordering/notices.h"
#include "common/ordering/order_dates.h"
#include "common/ordering/order_kinds.h"
#include "common/ordering/order_rules.h"
#include "common/rights.h"
#include "common/switches.h"
#include "ordering/orders/entry/order_checks.h"
#include "ordering/orders/entry/order_dialogs.h"
#include "ordering/orders/entry/U_StoreBaljuForm.h"
#include "ordering/orders/entry/U_StoreBaljuRegister.h"
#include "ordering/orders/order_mail.h"
#include "platform/ui/message.h"
#include "subjects/store_filter.h"
#include "subjects/voucher_states.h"

namespace ordering::orders {

static StoreFilter& storeOf(ReportScreen& screen)
{
    return *screen.filters().find<StoreFilter>();
}

static QStringList centersOf(ReportScreen& screen)
{
    return screen.filters().find<TicksFilter>()->codes();
}

static QString stateOf(const QString& voucher)
{
    return readVoucherState(Entry{.voucher = voucher}.stored());
}

static QString confirmCaption()
{
    return IsStoreLogin() ? "발주확정(F3)" : "수주확정(F3)";
}

// True where there is nothing to say.
static bool saysNothing(const QString& objection)
{
    if (!objection.isEmpty()) ShowMsg(objection);
    return objection.isEmpty();
}

static bool hasOneCenter(const QStringList& centers)
{
    return passes({{[&] { return centers.size() < 2; }, "센터 하나만 선택해주십시오."},
                   {[&] { return !centers.isEmpty(); }, "센터를 선택해주십시오."}});
}

static QString standingAgainst()
{
    const QString standing = CheckStoreOrderState();
    return standing == "정상" ? QString() : standing;
}

static QString noticesToRead()
{
    const UnreadNotices unread = CountUnreadNotices();
    if (!unread) return {};
    QStringList kinds;
    if (unread.notices > 0) kinds += "공지사항";
    if (unread.requests > 0) kinds += "요청사항";
    return "읽지않은 " + kinds.join(',') + "이 있습니다.\r먼저 확인해주십시오.";
}

static QString ordersToPay()
{
    const int waiting = CheckGoodsPaymentOrder();
    if (waiting <= 0) return {};
    return QString("물품대금 즉시결제 대기 전표가 %1 건이 존재합니다.\r대기전표 결제처리 후 발주등록이 "
                   "가능합니다.")
        .arg(waiting);
}

// Outside the window only some kinds can be ordered, if any.
static bool entersWindow(Entry& entry)
{
    if (IsStoreOrderWindowOpen(entry.givenCenter)) return true;
    entry.isOutsideWindow = std::ranges::any_of(
        orderKindChoices(), [](const Choice& kind) { return HasOrderKindOutsideWindow({kind.code}); });
    ShowMsg(entry.isOutsideWindow ? "접수시간이 아닙니다. 주문 종류가 제한됩니다." : "접수시간이 아닙니다.");
    return entry.isOutsideWindow;
}

// Debts stop only the first order of a week.
static bool isSettled(const QString& store)
{
    if (!RefusesWeeksFirstOrderOnDebt()) return true;
    const auto credit = GetStoreCreditStatus(store);
    return !credit || !credit->isChecked || credit->receivables < 1 ||
           !readRows("select from erp_store_balju where store_idx = :store and reg_date >= "
                     "date_trunc('week', sysdate()) limit 1",
                     {{"store", store}})
                .isEmpty();
}

static bool mayStoreOrder(Entry& entry)
{
    return passes({{[] { return saysNothing(noticesToRead()); }},
                   {[&] { return CountStoreBrandOptions(entry.store); }},
                   {[] { return saysNothing(ordersToPay()); }},
                   {[&] { return entersWindow(entry); }},
                   {[&] { return isSettled(entry.store); }, "미수금이 존재함으로 발주가 불가능합니다."}});
}

static BaljuForm formOfEntry()
{
    return IsCollectionReportClient() ? BaljuForm::Grid : GetBaljuFormType();
}

static void announce(ReportScreen& screen, const QString& saved)
{
    if (saved.isEmpty()) return;
    sendOrderMails(saved);
    listSaved(screen, "balju_idx", saved);
}

// "주문완료" submits only what the store's money covers, and leaves all else as a draft.
static void enterByTouch(ReportScreen& screen, const Entry& entry)
{
    const QString saved = ShowStoreBaljuFormDialog(&screen, entry);
    announce(screen, saved);
    if (saved.isEmpty() || !SubmitsCoveredOrders()) return;
    const int drafts = ExecScalarInt(R"(
        select count(*) from erp_store_balju
        where jeonpyo_state = 'N' and group_idx = (select group_idx from erp_store_balju where balju_idx = :saved))",
                                     {{"saved", saved}});
    if (drafts > 0)
        ShowMsg(QString("주문중인 전표가 %1 건 있습니다.\r%2을 확인해주십시오.")
                    .arg(drafts)
                    .arg(confirmCaption()));
}

// "직접 입력 방식": an order without lines, which is filled by editing it.
static void makeEmptyOrder(ReportScreen& screen, const Entry& entry)
{
    const QStringList centers = centersOf(screen);
    if (centers.size() != 1)
        return void(refuse("센터를 선택해주십시오.", screen.filters().find<TicksFilter>()));
    const OrderDates dates = GetDeliveryDates(entry.store, entry.givenCenter).value();
    db::Transaction transaction(tenant());
    const QString voucher = tenant().value(R"(
        insert into erp_store_balju (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date, chulgo_date,
                                     center_code, reg_id, reg_date, upd_id, upd_date)
        select key, key, :store, 'Y', 'A', :ordered, :shipped, :center, :user, sysdate(), :user, sysdate()
        from sql_get_seq('I', 'ERPSTOREBALJU', 5) key
        returning balju_idx)",
                                           {{"store", entry.store},
                                            {"ordered", dates.ordered},
                                            {"shipped", dates.shipped.date()},
                                            {"center", centers.first()}});
    transaction.commit();
    beginLines(screen, "balju_idx", voucher);
}

static void attempt(const std::function<void()>& action)
{
    try {
        if (IsServerConnected()) action();
    } catch (const db::Error& error) {
        ShowFailure("작업에 실패하였습니다:%1", error);
    }
}

void newOrder(ReportScreen& screen)
{
    attempt([&] {
        const QStringList centers = centersOf(screen);
        StoreFilter& store = storeOf(screen);
        if (!passes({{[] { return GetFranchiseGroupRole() != "M"; }, "로그인 변경을 통해 등록이 가능합니다."},
                     {[&] { return !(NeedsOneTickedCenter() || IsClientB()) || hasOneCenter(centers); }},
                     {[] { return saysNothing(standingAgainst()); }},
                     {[&] { return !store.code().isEmpty() || store.pickAndSearch(); }}}))
            return;
        Entry entry{.isNew = true,
                    .store = store.code(),
                    .heldCenter = NeedsOneTickedCenter() ? centers.first() : QString(),
                    .givenCenter = centerOfCourses(centers.value(0))};
        if (!IsStoreLogin() && GetBaljuFormType() == BaljuForm::Excel) return makeEmptyOrder(screen, entry);
        if (IsStoreLogin() && !mayStoreOrder(entry)) return;
        const BaljuForm form = formOfEntry();
        if (form == BaljuForm::Grid) announce(screen, ShowStoreBaljuRegisterDialog(&screen, entry));
        if (form == BaljuForm::Pos) enterByTouch(screen, entry);
    });
}

void editOrder(ReportScreen& screen)
{
    attempt([&] {
        std::optional<db::Row> row;
        if (!passes({{[] { return GetFranchiseGroupRole() != "M"; }, "로그인 변경을 통해 수정이 가능합니다."},
                     {[&] { return (row = screen.rowWanted()).has_value(); }},
                     {[&] { return !IsStoreLogin() || CountStoreBrandOptions(row->text("store_idx")); }}}))
            return;
        const Entry entry{.voucher = row->text("balju_idx")};
        if (formOfEntry() == BaljuForm::Pos) return enterByTouch(screen, entry);
        if (!CheckSlipKindAllowed(row->text("jeonpyo_kind"), true)) return;
        const QString saved = ShowStoreBaljuRegisterDialog(&screen, entry);
        if (!saved.isEmpty() && RemindsOfUnsubmittedOrder() && stateOf(saved) == "N")
            ShowMsg(confirmCaption() + "을 확인해주십시오.");
        announce(screen, saved);
    });
}

void copyOrder(ReportScreen& screen)
{
    attempt([&] {
        std::optional<db::Row> row;
        if (!passes({{[&] { return !screen.valueOf("brand").isEmpty() || !IsBrandManagedUser(); },
                      "브랜드를 선택후 사용하실 수 있습니다."},
                     {[&] { return (row = screen.rowWanted(0, "전표가 없습니다.")).has_value(); }}}))
            return;
        Entry copy{.isNew = true,
                   .copied = row->text("balju_idx"),
                   .givenCenter = centerOfCourses(row->text("center_code"))};
        // Given up and pressed once more, it must not mean an order of that store.
        screen.grid().keepingToRow([&] {
            if (storeOf(screen).pickAndSearch()) copy.store = storeOf(screen).code();
        });
        announce(screen, ShowStoreBaljuRegisterDialog(&screen, copy));
    });
}

void repriceOrders(ReportScreen& screen)
{
    const QList<db::Row> rows = screen.rowsWanted(ReportScreen::Ticked);
    const auto confirmed = std::ranges::count_if(
        rows, [](const db::Row& row) { return !QString("NY").contains(row.text("jeonpyo_state")); });
    QString question = "선택하신 전표의 자재 단가를 적용하시겠습니까?";
    if (confirmed > 0) question += QString("\r확정된 전표 %1건은 변경되지 않습니다.").arg(confirmed);
    if (rows.isEmpty() || !agrees(question)) return;
    QStringList vouchers;
    // The key of a member's order may be that of another one here.
    for (const db::Row& row : rows)
        if (row.text("franchise_idx") == GetFranchiseIdx()) vouchers += row.text("balju_idx");
    attempt([&] {
        db::Transaction transaction(tenant());
        const QString changed =
            tenant().value("select reprice_orders(:vouchers, :franchise, :user)", {{"vouchers", vouchers}});
        transaction.commit();
        screen.grid().untick();
        screen.refresh();
        ShowMsg(changed + " 건이 적용되었습니다.");
    });
}

static bool mayDelete(ReportScreen& screen, const db::Row& row)
{
    const auto ticked = screen.grid().model().tickedRows().size();
    const auto isOpen = [&] {
        return isOpenState(EntryKind::Order, row.text("jeonpyo_state")) &&
               isOpenState(EntryKind::Order, stateOf(row.text("balju_idx")));
    };
    bool may = false;
    attempt([&] {
        may = passes({{CanDeleteStoreOrder, "삭제권한이 없습니다."},
                      {[=] { return ticked == 0; },
                       QString("%1 건이 선택되어있습니다.\r선택 해제 후 시도해주십시오.").arg(ticked)},
                      {isOpen, "삭제할 수 없는 상태입니다."},
                      {[&] { return CheckSlipKindAllowed(row.text("jeonpyo_kind"), true); }}});
    });
    return may;
}

Removal orderRemoval()
{
    return {.statement =
                "select where delete_order(:balju_idx, :jeonpyo_state, :user, :own_store::text is null)",
            .question = "%store_nm% 매장을 선택하셨습니다. 전표번호(%balju_idx%)\r\r삭제하시겠습니까?",
            .done = "삭제가 성공하였습니다.",
            .failed = "삭제가 실패하였습니다:%1",
            .check = mayDelete};
}

static bool isOfKind(const db::Row& row, const QString& kinds)
{
    return !row.isNull("jeonpyo_kind") && kinds.contains(row.text("jeonpyo_kind"));
}

static bool mayStoreMove(const db::Row& row)
{
    return (!IsWelfareOrderClient() || isOfKind(row, "AG")) &&
           (!LimitsStateChangesByKind() || isOfKind(row, "AB"));
}

// What the logistics partner has been told stays confirmed.
static bool mayLoseConfirmation(const db::Row& row)
{
    if (LimitsStateChangesByKind()) return isOfKind(row, "ABCD");
    const QString partner = GetSyncCenterCode();
    return partner.isEmpty() || (row.text("center_code") != partner && isOfKind(row, "AGHI"));
}

// The lists of what is to be shipped begin with today.
static QString lateOnes(const QList<db::Row>& rows, const QString& state)
{
    const auto late = std::ranges::count_if(rows, [&](const db::Row& row) {
        return row.text("jeonpyo_state") == state && row.date("chulgo_date").daysTo(QDate::currentDate()) > 0;
    });
    if (late == 0) return {};
    return QString("출고일이 지난 전표가 %1 건 있습니다. 출고되지 않을 수 있습니다.\r").arg(late);
}

// An order that confirms itself is mailed to its supplier, once. What is moved by hand, the supplier never
// hears of.
static QString remarkOnMails(const QList<db::Row>& rows, const QString& state)
{
    if (IsStoreLogin() || !IsAutoOrderConfirmOn()) return {};
    QStringList orders;
    for (const db::Row& row : rows)
        if (row.text("jeonpyo_state") == state) orders += row.text("balju_idx");
    const int count = ExecScalarInt(R"(
        select count(distinct l.balju_idx)
        from erp_store_balju_list l
        join ecm_jaje_master m on m.franchise_idx = :franchise and m.jaje_code = l.jaje_code
        where l.balju_idx = any(:orders) and m.jaje_l1_cd = franchise_option(:franchise, 'AUTO_BALJU_JAJE_L1_CD')
          and :was_mailed = exists (select from erp_auto_balju_confirm c join erp_send_email using (group_work_idx)
                                    where c.balju_idx = l.balju_idx and (send_date is not null or not :was_mailed)))",
                                    {{"orders", orders}, {"was_mailed", state == "A"}});
    if (count <= 0) return {};
    return QString(state == "A" ? "이미 메일로 전송된 전표가 %1 건 있습니다.\r취소나 변경은 메일로 전송되지 "
                                  "않으니 매입처에 알려주십시오.\r"
                                : "직접 확정하면 메일로 전송되지 않는 전표가 %1 건 있습니다.\r")
        .arg(count);
}

Action confirmOrders()
{
    StateChange change{"BtnCommand2", confirmCaption(),         "erp_store_balju", "Y",
                       "A",           "%1 건이 확정되었습니다."};
    if (IsStoreLogin()) {
        change.from = "N";
        change.to = "Y";
        change.allows = mayStoreMove;
        change.check = [](const db::Row& row) {
            return CheckOrderCreditLimit(row.text("balju_idx")) < 0 ? "여신을 초과하였습니다." : QString();
        };
        change.after = [](const db::Row& row) { sendOrderMail(row.text("balju_idx")); };
    } else {
        change.dated = {"confirm_date"};
    }
    change.shortcut = Qt::Key_F3;
    change.remark = [state = change.from](const QList<db::Row>& rows) {
        return lateOnes(rows, state) + remarkOnMails(rows, state);
    };
    Action confirm = changeState(change);
    // What a store had entered before it was stopped.
    if (IsStoreLogin())
        confirm.run = [submit = confirm.run](ReportScreen& screen) {
            if (IsServerConnected() && CountStoreBrandOptions(GetStoreIdx())) submit(screen);
        };
    return confirm;
}

Action cancelOrders()
{
    const bool isStore = IsStoreLogin();
    return changeState({.name = "BtnCommand3",
                        .caption = isStore ? "확정취소(F4)" : "수주취소(F4)",
                        .table = "erp_store_balju",
                        .from = isStore ? "Y" : "A",
                        .to = isStore ? "N" : "Y",
                        .done = "%1 건이 취소되었습니다.",
                        .shortcut = Qt::Key_F4,
                        .allows = isStore ? mayStoreMove : mayLoseConfirmation,
                        .remark = [](const QList<db::Row>& rows) { return remarkOnMails(rows, "A"); }});
}

void showDeliveryDays(ReportScreen& screen)
{
    const QStringList centers = centersOf(screen);
    if (centers.size() > 1) return ShowMsg("센터 하나만 선택해주십시오.");
    if (const QString store = storeOf(screen).code(); !store.isEmpty())
        return ShowDeliveryCourseInfo(store, centers.value(0));
    refuse("매장을 먼저 선택해주십시오.", &storeOf(screen));
}

} // namespace ordering::orders
