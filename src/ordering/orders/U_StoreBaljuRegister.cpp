#include "ordering/orders/U_StoreBaljuRegister.h"

#include "common/dm.h"
#include "common/keys.h"
#include "common/lists.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/money.h"
#include "common/options.h"
#include "common/order_dates.h"
#include "common/order_kinds.h"
#include "common/switches.h"
#include "ordering/orders/order_checks.h"
#include "ordering/orders/order_dialogs.h"
#include "ordering/orders/U_EcmJajeMasterSelect.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "screen/form.h"
#include "screen/live_grid.h"
#include "screen/store_pickers.h"
#include "screen/value_dialogs.h"
#include "screen/values.h"

#include <QComboBox>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QVBoxLayout>

namespace ordering {

using grid::Column, grid::Money, grid::Sum, ui::makeButton;

namespace {

constexpr auto lines = R"(
    select l.*, row_number() over (order by case when :by_code then m.jaje_l1_cd end,
                                            case when :by_code then l.jaje_code end, m.jaje_name, l.balju_list_idx) as seq,
           coalesce(m.jaje_name, l.jaje_code) as jaje_name, m.standard_type, m.store_account_yn,
           case l.unit_gubun when 'W' then m.weight_unit else m.release_unit end as gubun_unit_text,
           z.center_name, (select min(baesongcourse_name) from ecm_baesongcourse
                           where franchise_idx = l.franchise_idx and baesongcourse_code = l.baesong_idx) as baesongcourse_name,
           l.release_price * :prices as grelease_price, l.money_sum * :prices as gmoney_sum,
           l.tax_sum * :prices as gtax_sum, l.total_sum * :prices as gtotal_sum,
           l.money_sum * :amounts as money, l.tax_sum * :amounts as tax, l.total_sum * :amounts as total
    from erp_store_balju_list_temp l
    left join ecm_jaje_master m on m.franchise_idx = l.franchise_idx and m.jaje_code = l.jaje_code
    left join ecm_controlcenter z on z.franchise_idx = l.franchise_idx and z.center_code = l.center_code
    where l.group_temp_idx = :group and l.deleting_yn = 'N'
    order by seq)";

constexpr auto writeQuantity = R"(
    update erp_store_balju_list_temp
    set unit_qty = case when :whole then ceil(:value::numeric) else :value::numeric end, change_yn = 'Y'
    where group_temp_idx = :group_temp_idx and balju_list_idx = :balju_list_idx)";
constexpr auto writePrice = R"(
    update erp_store_balju_list_temp set release_price = :value::numeric, change_yn = 'Y'
    where group_temp_idx = :group_temp_idx and balju_list_idx = :balju_list_idx)";
// The quantity in weight units stays.
constexpr auto writeUnit = R"(
    update erp_store_balju_list_temp
    set unit_qty = case :value when 'W' then unit_qty * known_weight(release_weight)
                               else trim_scale(unit_qty / known_weight(release_weight)) end,
        unit_gubun = :value, change_yn = 'Y'
    where group_temp_idx = :group_temp_idx and balju_list_idx = :balju_list_idx)";
constexpr auto deleteLine = R"(
    update erp_store_balju_list_temp set deleting_yn = 'Y', change_yn = 'Y', unit_qty = 0, jaje_qty = 0
    where group_temp_idx = :group_temp_idx and balju_list_idx = :balju_list_idx)";

class TfmStoreBaljuRegister : public QDialog {
  public:
    TfmStoreBaljuRegister(QWidget* owner, const Entry& entry, const std::optional<db::Row>& saved);

  protected:
    // Enter belongs to the field or cell that has the cursor.
    void keyPressEvent(QKeyEvent* event) override;

  private:
    void makeForm(const std::optional<db::Row>& saved);
    void makeButtons(QBoxLayout* bar);
    void makeGrid();
    void pickStore();
    void setStore(const QString& store, const QString& name);
    void findDates();
    void postpone();
    void refresh();
    bool mayChange();
    bool isFixed(const db::Row& row) const; // a royalty, which nobody changes
    void addMaterials();
    void deleteMaterial();
    void switchUnit();
    void takeHeader();
    bool save();

    Entry entry_;
    const WorkList work_;
    const EntryHistory history_;
    const bool isEditable_;
    Form* form_;
    LiveGrid* grid_ = new LiveGrid;
    QPushButton* pickStore_ = nullptr;
    bool hasShipDay_ = true;
};

TfmStoreBaljuRegister::TfmStoreBaljuRegister(QWidget* owner, const Entry& entry,
                                             const std::optional<db::Row>& saved)
    : QDialog(owner),
      entry_(entry),
      work_(entry.group, clearLines),
      history_(entry, "TfmStoreBaljuRegister"),
      isEditable_(isEditable(entry))
{
    setObjectName("TfmStoreBaljuRegister");
    setWindowTitle("매장 발주 등록");
    auto* rows = new QVBoxLayout(this);
    makeForm(saved);
    rows->addWidget(form_);
    auto* bar = new QHBoxLayout;
    rows->addLayout(bar);
    makeButtons(bar);
    makeGrid();
    rows->addWidget(grid_, 1);
    auto* buttons = new QHBoxLayout;
    rows->addLayout(buttons);
    buttons->addStretch();
    buttons->addWidget(makeButton("BtnOK", "저장", [this] {
        if (save()) accept();
    }));
    buttons->addWidget(makeButton("BtnCancel", "취소", [this] { reject(); }));

    if (entry_.isNew) {
        if (!entry_.store.isEmpty()) setStore(entry_.store, GetStoreName(entry_.store));
    } else {
        loadLines(entry_);
        refresh();
    }
    resize(std::clamp(grid_->sizeHint().width() + 24, 860, 1240), 640);
}

void TfmStoreBaljuRegister::makeForm(const std::optional<db::Row>& saved)
{
    const bool isStore = IsStoreLogin();
    const bool isShipDayFixed =
        isStore && !IsFreeShipDayClient() &&
        (IsFixedShipDayClient() || !IsStoreOptionOn("BALJU_STORE_CHULGO_EDIT") || entry_.isOfOneMaterial);
    const bool isKindFixed = saved && (!isEditable_ || !CanChangeOrderKind() || !IsNotWelfareOrderClient());
    Choices kinds = entry_.isOutsideWindow ? storeOrderKindChoices() : orderKindChoices();
    if (saved && std::ranges::find(kinds, saved->text("jeonpyo_kind"), &Choice::code) == kinds.end())
        kinds += Choice{saved->text("jeonpyo_kind"), "미지정"};
    const auto field = [](const char* column, const char* object, const QString& label,
                          const Field::Type& type, bool isReadOnly) {
        Field field(column, object, label, type);
        return isReadOnly ? field.readOnly() : field;
    };
    form_ = new Form(
        {field("jeonpyo_code", "EditJeonPyoCode", "전표번호", 12, true),
         field("store_nm", "EditStoreIdx", "매장명", {}, true).beside(),
         field("jeonpyo_state", "EditJeonPyoState", "전표상태",
               isStore ? storeOrderStateChoices() : orderStateChoices(), true)
             .beside(),
         field("jeonpyo_kind", "EditJeonPyoKind", "전표종류", kinds, isKindFixed).beside(),
         field("balju_date", "EditBaljuDate", "발주일", Field::Date, isStore),
         field("balju_time", "EditBaljuTime", "시간", 8, isStore).beside(),
         field("chulgo_date", "EditChulgoDate", "출고일", Field::Date, isShipDayFixed).beside(),
         field("note", "EditNote", "설명", {}, !isEditable_)},
        {required("jeonpyo_code", "번표번호를 확인해주십시오."),
         required("jeonpyo_state", "전표상태를 선택해주십시오."),
         required("jeonpyo_kind", "전표종류를 선택해주십시오."),
         {"balju_time",
          [](const Form& form) { return QTime::fromString(form.value("balju_time"), "HH:mm:ss").isValid(); },
          "발주 시간을 확인해주십시오."}});
    if (saved) {
        form_->load(*saved);
        return;
    }
    form_->setValue("jeonpyo_code", entry_.voucher);
    form_->setValue("jeonpyo_state", entry_.state);
    if (isStore && IsCenterOrderFranchiseKey())
        connect(static_cast<QComboBox*>(form_->control("jeonpyo_kind")), &QComboBox::activated, this,
                [this] { postpone(); });
}

void TfmStoreBaljuRegister::makeButtons(QBoxLayout* bar)
{
    QPushButton* add = makeButton("BtnInsert", "등록", [this] { addMaterials(); });
    add->setEnabled(!entry_.isOfOneMaterial);
    bar->addWidget(add);
    bar->addWidget(makeButton("BtnDelete", "삭제", [this] { deleteMaterial(); }));
    if (entry_.isNew && !IsStoreLogin() && !IsCenterOrderFranchiseKey())
        bar->addWidget(pickStore_ = makeButton("BtnStore", "매장 선택", [this] { pickStore(); }));
    bar->addStretch();
    bar->addWidget(makeButton("BtnBaesongView", "배송 일정 조회", [this] {
        if (entry_.store.isEmpty())
            ShowMsg("매장을 먼저 선택해주십시오.");
        else
            ShowDeliveryCourseInfo(entry_.store, entry_.givenCenter);
    }));
    if (IsStoreLogin()) return;
    bar->addWidget(makeButton("BtnJego", "재고조회", [this] {
        if (const auto row = grid_->currentRow())
            ShowMaterialHistory(row->text("franchise_idx"), row->text("balju_idx"), row->text("jaje_code"));
    }));
}

void TfmStoreBaljuRegister::makeGrid()
{
    const bool isHeadOffice = !IsStoreLogin(), isMoneyShown = IsMoneyShown(MoneyOf::StoreLines);
    const bool isUnitFixed = !IsNotWelfareOrderClient() || IsCollectionReportClient();
    Column quantity("unit_qty", "수량", GetQtyDisplayFormat().wide(60), Sum);
    Column unit = Column("gubun_unit_text", "단위").width(91);
    Column price("grelease_price", "단가", Money.wide(86), Sum),
        money("gmoney_sum", "금액", Money.wide(86), Sum), tax("gtax_sum", "부가세", Money.wide(86), Sum),
        total("gtotal_sum", "합계", Money.wide(86), Sum);
    if (!isMoneyShown) { // the lines show none, the total row does
        quantity.sumOf("jaje_qty");
        money.sumOf("money");
        tax.sumOf("tax");
        total.sumOf("total");
    }
    if (isEditable_ && !isUnitFixed) unit.marked();
    Column center = Column("center_name", "센터명").width(110),
           course = Column("baesongcourse_name", "배송코스").width(110);
    if (!BaljuCenterOption.is("PART_CENTER")) center.hidden();
    if (!BaljuJajeBaesongOption.is("PART_BAESONG")) course.hidden();

    grid_->setObjectName("DBAdvGrid1");
    Column number("seq", "순번", grid::Count);
    if (!IsNumberedLineClient()) number.hidden();
    grid_->setColumns({number, Column("jaje_name", "자재명").width(183), quantity, unit,
                       Column("standard_type", "규격").width(158), price, money, tax, total, center, course});
    grid_->setKey({"balju_list_idx"});
    grid_->setFooterLabel("합   계");
    if (isEditable_) {
        QList<CellEdit> edits{
            {.field = "unit_qty",
             .write = writeQuantity,
             .follow = IsCollectionReportClient() ? sumSubMaterials : nullptr,
             .given = {{"whole", IsClientE()}, {"work", db::Name("erp_store_balju_list_temp")}}}};
        if (isHeadOffice && isMoneyShown && IsNotWelfareOrderClient())
            edits += CellEdit{"grelease_price", writePrice};
        grid_->setEdits(edits);
        grid_->model().canEdit = [this](int line, const Column&) {
            return !isFixed(grid_->model().row(line));
        };
    }
    connect(grid_, &grid::Grid::activated, this, [this](const db::Row&, const QByteArray& field) {
        if (field == "gubun_unit_text") switchUnit();
    });
}

bool TfmStoreBaljuRegister::isFixed(const db::Row& row) const
{
    return IsCenterOrderFranchiseKey() && row.text("store_account_yn") == "0";
}

void TfmStoreBaljuRegister::pickStore()
{
    QString brand, store, name = form_->value("store_nm");
    if (ShowStoreInfoList(brand, store, name)) setStore(store, name);
}

// The lines and days of a new order are those of its store.
void TfmStoreBaljuRegister::setStore(const QString& store, const QString& name)
{
    entry_.store = store;
    form_->setValue("store_nm", name);
    findDates();
    work_.clear();
    loadLines(entry_);
    if (IsCenterOrderFranchiseKey())
        tenant().exec("call sp_store_balju_royalty(:group, :voucher, :franchise, :store)",
                      {{"group", entry_.group},
                       {"voucher", entry_.voucher},
                       {"franchise", GetFranchiseIdx()},
                       {"store", store}});
    refresh();
}

void TfmStoreBaljuRegister::findDates()
{
    entry_.delivery = deliveryOf(entry_);
    std::optional<OrderDates> dates;
    if (entry_.isOutsideWindow && IsStoreLogin())
        dates = OrderDates{entry_.opened, entry_.opened};
    else if (!IsClientEOrTest() || !IsStoreLogin() || IsStoreOrderWindowOpen(entry_.givenCenter))
        dates = GetDeliveryDates(entry_.store, entry_.givenCenter);
    hasShipDay_ = dates.has_value();
    form_->control("chulgo_date")->setVisible(hasShipDay_);
    if (!dates) return;
    form_->setValue("balju_date", dates->ordered.toString(Qt::ISODate));
    form_->setValue("balju_time", dates->ordered.toString("HH:mm:ss"));
    form_->setValue("chulgo_date", dates->shipped.toString(Qt::ISODate));
}

// Some kinds of order are shipped later than others.
void TfmStoreBaljuRegister::postpone()
{
    const QString first = GetOrderOutgoingDate(entry_.store, form_->value("jeonpyo_kind"));
    if (first <= form_->value("chulgo_date")) return;
    form_->setValue("chulgo_date", first);
    ShowMsg("출고일이 재조정되었습니다.");
}

void TfmStoreBaljuRegister::refresh()
{
    const auto value = [this](const QByteArray& name) -> std::optional<db::Value> {
        if (name == "group") return entry_.group;
        if (name == "by_code") return GoodsSortOption.is("CODE_SORT");
        return {};
    };
    grid_->load(lines, collectValues(lines, {value}));
}

bool TfmStoreBaljuRegister::mayChange()
{
    if (isEditable_ && IsServerConnected() && isEditable(entry_)) return true;
    ShowMsg("보기만 가능합니다.");
    return false;
}

void TfmStoreBaljuRegister::addMaterials()
{
    if (!mayChange()) return;
    takeHeader();
    if (!CheckSlipKindAllowed(entry_.orderKind, true)) return;
    if (entry_.store.isEmpty() && pickStore_) pickStore();
    if (entry_.store.isEmpty()) {
        ShowMsg("매장을 먼저 선택해주십시오.");
        return;
    }
    takeHeader();
    if (!ShowMaterialPicker(entry_)) return;
    if (pickStore_) pickStore_->hide();
    if (!IsNotWelfareOrderClient())
        form_->control("jeonpyo_kind")->setEnabled(false); // the prices are its own
    grid_->refresh();
}

void TfmStoreBaljuRegister::deleteMaterial()
{
    const auto row = grid_->currentRow();
    if (!row || !mayChange()) return;
    if (isFixed(*row)) {
        ShowMsg("선택한 자재는 삭제할 수 없습니다.");
    } else if (ShowMsg("삭제하시겠습니까?", 2) == 1) {
        grid_->write(grid_->currentLine(),
                     {.field = {},
                      .write = deleteLine,
                      .follow = IsCollectionReportClient() ? sumSubMaterials : nullptr,
                      .given = {{"work", db::Name("erp_store_balju_list_temp")}},
                      .failure = "삭제 작업이 실패하였습니다."},
                     {});
    }
}

void TfmStoreBaljuRegister::switchUnit()
{
    const auto row = grid_->currentRow();
    if (!row || IsCollectionReportClient() || !IsNotWelfareOrderClient() || isFixed(*row) || !mayChange())
        return;
    QString unit = row->text("unit_gubun");
    if (ShowUnitPicker(row->text("franchise_idx"), row->text("jaje_code"), unit))
        grid_->write(grid_->currentLine(), {"unit_gubun", writeUnit}, unit);
}

void TfmStoreBaljuRegister::takeHeader()
{
    entry_.orderKind = form_->value("jeonpyo_kind");
    entry_.note = form_->value("note");
    entry_.ordered = QDateTime(QDate::fromString(form_->value("balju_date"), Qt::ISODate),
                               QTime::fromString(form_->value("balju_time"), "HH:mm:ss"));
    entry_.shipDay = hasShipDay_ ? QDate::fromString(form_->value("chulgo_date"), Qt::ISODate) : QDate();
}

bool TfmStoreBaljuRegister::save()
{
    if (!grid_->finishTyping() || !IsServerConnected()) return false;
    takeHeader();
    try {
        const bool mayChangeLines = isEditable_ && isEditable(entry_);
        if (!mayChangeLines && (IsStoreLogin() || !IsNotWelfareOrderClient())) {
            ShowMsg("보기만 가능합니다.");
            return false;
        }
        QString missing;
        if (entry_.isNew) {
            if (entry_.store.isEmpty())
                missing = "매장명을 확인해주십시오.";
            else if (!entry_.shipDay.isValid())
                missing = "배송코스를 확인해주십시오.";
            else if (grid_->lineCount() == 0)
                missing = "자재 등록이 존재하지 않습니다.";
            else if (!isCopyOfCenter(entry_))
                missing = "전표복사할 매장의 센터가 다릅니다.";
        }
        if (!missing.isEmpty()) {
            ShowMsg(missing);
            return false;
        }
        if (!form_->check() || (IsStoreLogin() && !checkStoreOrder(entry_))) return false;
        if (entry_.isNew) {
            if (insertOrders(entry_)) return true;
            ShowMsg("자재 등록이 존재하지 않습니다.");
        } else {
            if (mayChangeLines ? updateOrder(entry_) : updateOrderDates(entry_)) return true;
            ShowMsg("전표가 변경되어 저장하지 못하였습니다.\r새로 고침을 시도후 확인해주십시오.");
        }
    } catch (const db::Error& error) {
        ShowFailure("저장에 실패하였습니다:%1", error);
    }
    return false;
}

void TfmStoreBaljuRegister::keyPressEvent(QKeyEvent* event)
{
    const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    // Escape gives up a cell; once too often it must not give up the order.
    if (!isEnter && !(event->key() == Qt::Key_Escape && isEditable_)) QDialog::keyPressEvent(event);
}

// The order as it is saved, when the login may see it.
std::optional<db::Row> readOrder(const QString& voucher)
{
    const db::Rows found = tenant().query(R"(
        select o.*, s.store_nm, to_char(o.balju_date, 'HH24:MI:SS') as balju_time
        from erp_store_balju o join store_scope(:user, for_vouchers => true) s on s.store_idx = o.store_idx
        where o.balju_idx = :voucher and (o.center_code = :center or :center is null))",
                                          {{"user", GetLoginUserIdx()},
                                           {"voucher", voucher},
                                           {"center", IsCenterLogin() ? GetCenterCode() : QString()}});
    return found.size() == 1 ? std::optional(found.first()) : std::nullopt;
}

} // namespace
} // namespace ordering

QString ShowStoreBaljuRegisterDialog(QWidget* owner, const ordering::Entry& asked)
{
    using namespace ordering;
    if (!IsServerConnected()) return {};
    try {
        Entry entry = asked;
        entry.opened = GetServerDate();
        entry.group = GetSeqValue("G", "ERPSTOREBALJUTEMP");
        std::optional<db::Row> saved;
        if (entry.isNew) {
            entry.voucher = GetSeqValue("I", "ERPSTOREBALJU");
            entry.state = IsStoreLogin() && IsExtendedOrderKindFranchise() ? "N" : "Y";
            entry.center = GetCenterCode();
            if (IsStoreLogin()) entry.store = GetStoreIdx();
        } else if ((saved = readOrder(entry.voucher))) {
            entry.store = saved->text("store_idx");
            entry.state = saved->text("jeonpyo_state");
            entry.savedGroup = saved->text("group_idx");
            entry.center = entry.givenCenter = saved->text("center_code");
            entry.course = saved->text("baesong_idx");
            entry.isOfOneMaterial =
                IsStoreLogin() && IsClientEOrTest() && saved->text("jeonpyo_option") == "B";
            if (hasOwnDeliveryDays(entry.store)) entry.delivery = entry.course;
        }
        if (entry.group.isEmpty() || entry.voucher.isEmpty() || (!entry.isNew && !saved)) {
            ShowMsg("데이터 조회에 실패하였습니다.");
            return {};
        }
        TfmStoreBaljuRegister dialog(owner, entry, saved);
        return dialog.exec() == QDialog::Accepted ? entry.voucher : QString();
    } catch (const db::Error& error) {
        qWarning("order %s: %s", qPrintable(asked.voucher), error.what());
        ShowMsg("데이터 조회에 실패하였습니다.");
        return {};
    }
}
