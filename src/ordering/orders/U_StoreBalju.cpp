#include "ordering/orders/screens.h"

#include "common/choices.h"
#include "common/dm.h"
#include "common/franchise_group.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/money.h"
#include "common/ordering/order_rules.h"
#include "common/rights.h"
#include "common/switches.h"
#include "ordering/orders/cost_histories.h"
#include "ordering/orders/entry/order_entry.h"
#include "ordering/orders/order_actions.h"
#include "ordering/orders/order_mail.h"
#include "ordering/orders/order_workbooks.h"
#include "ordering/orders/words.h"
#include "platform/ui/message.h"
#include "screen/forms/form.h"
#include "subjects/filters.h"
#include "subjects/group_login.h"

#include "subjects/store_workbook.h"
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QVBoxLayout>

using namespace ordering::orders;

// For the service: a click on the label sends the mail of the current order again.
static MakeFilter withMailLink(const MakeFilter& make)
{
    return [make](FilterBar& bar) {
        Filter* filter = make(bar);
        QLabel* label = filter->label();
        label->setObjectName("bsSkinLabel4");
        label->setTextFormat(Qt::RichText);
        label->setText("<a href='mail'>" + label->text() + "</a>");
        QObject::connect(label, &QLabel::linkActivated, filter, [&bar] {
            if (const auto row = ReportScreen::of(bar).grid().currentRow())
                sendOrderMail(row->text("balju_idx"));
        });
        return filter;
    };
}

static MakeFilter cars()
{
    const auto choices = [](const FilterBar& bar) {
        constexpr auto statement = R"(
            select baesongcar_code, baesongcar_name from ecm_baesongcar_all
            where franchise_idx = coalesce(:member, :franchise)
              and (baesongcar_code in (select baesongcar_cd from directory.edm_store_erp where erp_store_idx = :own_store)
                   or :own_store is null)
            order by baesongcar_name)";
        return choicesOf(statement, {{"member", bar.codeOf("member")}}, "선택하세요");
    };
    return filter::choice(
        "car", {.object = "OptionBaesongCar", .label = "배송차량", .choices = choices, .after = "member"});
}

static QList<MakeFilter> filters()
{
    QList<MakeFilter> filters = voucherOwners();
    if (IsMaintenanceMode()) filters[2] = withMailLink(filters[2]);
    filters += {orderCourse(), cars(), orderStates(statesOf(EntryKind::Order)), orderKinds()};
    if (HasFixedOrderPeriods())
        filters += {orderDays(nullptr, {false, -4, 0}), shipDays(nullptr, {true, -3, 6})};
    else
        filters += {orderDays("BALJU_BALJUDATE_FRAN_STORE", {true, -7, 0}),
                    shipDays("BALJU_CHULGODATE_FRAN_STORE", {false, 0, 7})};
    if (IsClientEOrTest())
        filters += filter::choice("option", "OptionJeonpyoOption", "전표옵션",
                                  {{"", "전체"}, {"A", "일반"}, {"B", "매일"}});
    return filters;
}

static void showCredit(Form& form)
{
    std::optional<StoreCredit> credit;
    try {
        if (IsServerConnected(false)) credit = GetStoreCreditStatus(GetStoreIdx());
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
    const StoreCredit figures = credit.value_or(StoreCredit{});
    const auto show = [&](const char* field, db::Decimal amount, bool isShown) {
        form.setValue(field, isShown ? amount.toString(0) : QString());
    };
    form.setValue("use", !credit ? "" : figures.isChecked ? "사용" : "미사용");
    show("limit", figures.limit, figures.isChecked);
    show("receivables", figures.receivables, credit.has_value());
    show("orders", figures.openOrders, credit.has_value());
    show("available", figures.available - figures.royalty, figures.isChecked);
    show("royalty", figures.royalty, credit.has_value());
}

// What a store owes and may still order, and where it pays.
static QWidget* creditPane(grid::Grid& lines)
{
    const QString account =
        ShowsDriverAndVirtualAccount() ? GetStoreVirtualAccountText(GetStoreIdx()) : QString();
    const auto figure = [](const char* column, const QString& label) {
        return Field(column, label).readOnly().alignedRight();
    };
    Field royalty = figure("royalty", "로얄티"),
          bank = Field("account", "EditVirtual", "가상계좌정보").readOnly().alignedRight();
    if (!IsCenterOrderFranchiseKey()) royalty.unseen();
    if (account.isEmpty()) bank.unseen();
    auto* form =
        new Form({figure("use", "여신설정"), figure("limit", "여신금액"), figure("receivables", "미수금액"),
                  figure("orders", "현재주문"), figure("available", "주문가능"), royalty, bank});
    form->setValue("account", account);
    QObject::connect(&lines, &grid::Grid::filled, form, [form] { showCredit(*form); });
    showCredit(*form);
    auto* box = new QGroupBox("여신 정보");
    box->setObjectName("OptionYeoSinInfo");
    box->setMaximumWidth(account.isEmpty() ? 240 : 380);
    (new QVBoxLayout(box))->addWidget(form->scrolling());
    return box;
}

// Goes to one of them: to one that the filters hide, if there is any, as that is told.
static void showImported(ReportScreen& screen, const QStringList& orders)
{
    if (orders.isEmpty()) return;
    screen.search();
    const auto isHidden = [&](const QString& order) {
        return screen.grid().model().rows().where("balju_idx", order).isEmpty();
    };
    const auto hidden = std::ranges::find_if(orders, isHidden);
    screen.showSaved({{"balju_idx", hidden == orders.end() ? orders.first() : *hidden}});
}

static void importOrders(ReportScreen& screen)
{
    showImported(screen, launch::ShowDalmontOrderImport(&screen));
}

static void importWelfareOrders(ReportScreen& screen)
{
    showImported(screen, launch::ShowWelfareOrderRegister());
}

static void showRepricings(ReportScreen& screen)
{
    if (const auto row = screen.rowWanted()) ShowOrderCostHistory(row->text("balju_idx"));
}

// The buttons that this login has.
static QList<Action> offered(std::initializer_list<std::pair<bool, Action>> buttons)
{
    QList<Action> actions;
    for (const auto& [isOffered, action] : buttons)
        if (isOffered) actions += action;
    return actions;
}

static QList<Action> actions()
{
    const bool isStore = IsStoreLogin(), movesOrders = !isStore || IsExtendedOrderKindFranchise();
    const bool reprices = (RepricesVouchers() && !IsConsignorLogin()) || RepricesVouchersInCenters();
    Action statements = printStatements(StatementKind::Order);
    statements.caption += "(F6)";
    statements.key = Qt::Key_F6;
    return offered({
        {GetFranchiseGroupRole() != "M", {"BtnCommand1", "발주등록", newOrder, Qt::Key_F2}},
        {movesOrders, confirmOrders()},
        {movesOrders, cancelOrders()},
        {true, {"BtnBaesong", "배송일정(F5)", showDeliveryDays, Qt::Key_F5}},
        {!isStore || IsClientStoreLoginA(), statements},
        {CopiesVouchers(), {"BtnCopy", "전표복사", copyOrder}},
        {reprices, {"BtnJajeCostApply", "현재 자재단가 적용", repriceOrders}},
        {reprices, {"BtnJajeCostHistory", "단가적용 이력", showRepricings}},
        {ExportsOrderUpload(), {"BtnQuellsExcel", "발주 업로드", showOrderUpload}},
        {ImportsOrderUpload() && launch::ShowDalmontOrderImport,
         {"BtnQuellsExcel", "발주 업로드", importOrders}},
        {!isStore && !GetFranchiseGroupRole().isEmpty(), switchLoginButton("MENU_fmStoreBalju")},
    });
}

static QList<Action> workbooks()
{
    const bool isStore = IsStoreLogin(), seesMoney = IsMoneyShown(MoneyOf::StoreVouchers);
    const auto exportShort = [](ReportScreen& screen) {
        exportStoreWorkbook(
            screen,
            {.layout = StoreWorkbook::Short, .name = "매장수주목록", .sumsPrices = SumsPricesOfVouchers()});
    };
    const auto exportList = [](ReportScreen& screen) {
        if (screen.grid().lineCount() > 0) screen.exportList();
    };
    return offered({
        {!isStore && seesMoney, {"BtnExcelReport", "엑셀출력(시트)", exportSheetPerOrder}},
        {seesMoney, {"BtnExcelReportAll", "엑셀출력(전체)", exportAllLines}},
        {isStore || ExportsVouchersBySupplier(),
         {"BtnExcelForPurchase", "엑셀(전표 매입처)", exportSupplierBlocks}},
        {seesMoney, {"BtnExcelReportPurchase", "엑셀(전체 매입처)", exportSheetPerSupplier}},
        {true, {"BtnExcelOutSimpleMode", "간편 엑셀출력", exportShort}},
        {ExportsVoucherList(), {"BtnExcelOnlyMaster", "발주전표엑셀", exportList}},
        {isStore || hasUploadLayout(),
         {"btnBizExcel", !isStore && UploadsTavrinLayout() ? "코르빈엑셀" : "엑셀출력(ECOUNT)",
          exportUploadLayout}},
        {ListsOrdersForLogistics(), {"BtnFerrowin", "물류 연동 발주 출력", showLogisticsList}},
        {!HidesOrderStockButton() && seesMoney && GetFranchiseGroupRole() != "M", showStock("BtnJegoView")},
    });
}

static Tools tools()
{
    Tools tools = Tool::Refresh | Tool::Excel;
    if (ImportsWelfareCardOrders() && IsHeadOfficeLogin() && IsMaintenanceMode() &&
        launch::ShowWelfareOrderRegister)
        tools |= Tool::Preview;
    if (GetFranchiseGroupRole() == "M") return tools;
    return IsViewOnlyCenterLogin() ? tools | Tool::New : tools | Tool::New | Tool::Save | Tool::Delete;
}

// Stores enter and submit their orders; head office enters orders for them, and confirms.
static Report storeBalju()
{
    List orders = orderList(statesOf(EntryKind::Order)), lines = orderLines(false);
    orders.excel = "수주관리_(%today%)";
    orders.sheet = "발주목록";
    orders.excelToReport = true;
    orders.remove = orderRemoval();
    orders.actions = workbooks();
    if (!IsViewOnlyCenterLogin())
        orders.onRow = [](ReportScreen& screen, const db::Row&, const QByteArray&) { editOrder(screen); };
    if (IsStoreLogin()) lines.pane = creditPane;
    const char* lineOrder = !IsStoreLogin() && GetBaljuFormType() == BaljuForm::Excel ? "entry"
                            : GoodsSortOption.is("CODE_SORT")                         ? "class and code"
                                                                                      : "class and name";
    return {
        .name = "TfmStoreBalju",
        .title = IsStoreLogin() ? "매장 발주 관리" : "수주관리",
        .filters = filters(),
        .lists = {orders, lines},
        .actions = actions(),
        .tools = tools(),
        .commands = {{Tool::New, newOrder},
                     {Tool::Save, editOrder},
                     {Tool::Preview, importWelfareOrders},
                     {Tool::Excel,
                      [](ReportScreen& screen) {
                          exportStoreWorkbook(screen, {.sumsPrices = SumsPricesOfVouchers()});
                      }}},
        .given = orderValues(
            {{"line_order", lineOrder}, {"with_driver", IsStoreLogin() && ShowsDriverAndVirtualAccount()}}),
        .search = "검색",
        .fillsAtOnce = true,
        .searchedBy = {"member", "brand", "course", "car", "centers"},
    };
}

void ShowStoreBaljuManageForm()
{
    if (!CheckErpPermission(true)) return;
    if (GetLoginType() == ltVendor) return ShowMsg("권한이 없습니다.");
    showReport(storeBalju());
}
