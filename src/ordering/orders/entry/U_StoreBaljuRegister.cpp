#include "ordering/orders/entry/U_StoreBaljuRegister.h"

#include "common/login.h"
#include "common/money.h"
#include "common/options.h"
#include "common/ordering/order_kinds.h"
#include "common/switches.h"
#include "ordering/orders/entry/entry_dialog.h"
#include "ordering/orders/entry/order_checks.h"
#include "ordering/orders/entry/order_dialogs.h"
#include "ordering/orders/entry/U_EcmJajeMasterSelect.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"
#include "subjects/material_boxes.h"
#include "subjects/value_dialogs.h"

#include <QBoxLayout>

namespace ordering::orders {

using grid::Column, grid::Money, grid::Sum, ui::makeButton;

namespace {

constexpr auto writeQuantity = R"(
    update erp_store_balju_list_temp
    set unit_qty = case when :whole then ceil(:value::numeric) else :value::numeric end, change_yn = 'Y'
    where group_temp_idx = :group_temp_idx and balju_list_idx = :balju_list_idx)";
constexpr auto writePrice = R"(
    update erp_store_balju_list_temp set release_price = :value::numeric, change_yn = 'Y'
    where group_temp_idx = :group_temp_idx and balju_list_idx = :balju_list_idx)";
constexpr auto writeReason = R"(
    update erp_store_balju_list_temp l
    set minor_cd = r.minor_cd, minor_nm = r.minor_nm, change_yn = 'Y'
    from erp_store_banpum_reason_link r
    where r.franchise_idx = l.franchise_idx and r.minor_cd = :value
      and group_temp_idx = :group_temp_idx and balju_list_idx = :balju_list_idx)";
constexpr auto writeAll = R"(
    update erp_store_balju_list_temp
    set unit_qty = :value::numeric, unit_gubun = :unit, release_price = coalesce(:price::numeric, release_price),
        change_yn = 'Y'
    where group_temp_idx = :group_temp_idx and balju_list_idx = :balju_list_idx)";
constexpr auto deleteLine = R"(
    update erp_store_balju_list_temp set deleting_yn = 'Y', change_yn = 'Y', unit_qty = 0, jaje_qty = 0
    where group_temp_idx = :group_temp_idx and balju_list_idx = :balju_list_idx)";

class TfmStoreBaljuRegister : public EntryDialog {
  public:
    TfmStoreBaljuRegister(QWidget* owner, const Entry& entry);

  private:
    void showStore() override { refresh(); }
    bool mayStoreSave() override { return checkStoreOrder(entry_); }
    bool hasReasons() const { return !entry_.isOrder() && HasReturnReasons(); }
    void makeButtons(QBoxLayout* bar);
    void makeColumns();
    void makeEdits();
    void addMaterials();
    void changeLine();
    void deleteMaterial();
    void pickReason(const db::Row& row);
};

TfmStoreBaljuRegister::TfmStoreBaljuRegister(QWidget* owner, const Entry& entry)
    : EntryDialog("TfmStoreBaljuRegister", owner, entry)
{
    auto* rows = new QVBoxLayout(this);
    rows->addWidget(form_);
    auto* bar = new QHBoxLayout;
    rows->addLayout(bar);
    makeButtons(bar);
    makeColumns();
    makeEdits();
    rows->addWidget(grid_, 1);
    auto* buttons = new QHBoxLayout;
    rows->addLayout(buttons);
    buttons->addStretch();
    buttons->addWidget(makeButton("BtnOK", "저장", [this] {
        if (grid_->finishTyping()) save();
    }));
    buttons->addWidget(makeButton("BtnCancel", "취소", [this] { reject(); }));
    begin();
    ui::sizeWindow(*this, {std::clamp(grid_->sizeHint().width() + 24, 860, 1240), 640});
}

void TfmStoreBaljuRegister::makeButtons(QBoxLayout* bar)
{
    QPushButton* add = makeButton("BtnInsert", "등록", [this] { addMaterials(); });
    add->setEnabled(entry_.onlyMaterial.isEmpty());
    bar->addWidget(add);
    QPushButton* change = makeButton("BtnSave", "수정", [this] { changeLine(); });
    bar->addWidget(change);
    change->hide();
    bar->addWidget(makeButton("BtnDelete", "삭제", [this] { deleteMaterial(); }));
    if (pickStore_) bar->addWidget(pickStore_);
    bar->addStretch();
    bar->addWidget(makeDeliveryButton("배송 일정 조회"));
    if (IsStoreLogin()) return;
    bar->addWidget(makeButton("BtnJego", "재고조회", [this] {
        if (const auto row = grid_->currentRow())
            ShowMaterialHistory(row->text("franchise_idx"), row->text("jaje_code"));
    }));
}

void TfmStoreBaljuRegister::makeColumns()
{
    const grid::Format amount = Money.wide(hasReasons() ? 72 : 86);
    Column number("seq", "순번", grid::Count),
        quantity("unit_qty", "수량", GetQtyDisplayFormat().wide(60), Sum),
        unit("gubun_unit_text", "단위", grid::Text.wide(hasReasons() ? 45 : 91)),
        price("grelease_price", "단가", amount, Sum), money("gmoney_sum", "금액", amount, Sum),
        tax("gtax_sum", "부가세", amount, Sum), total("gtotal_sum", "합계", amount, Sum),
        center("center_name", "센터명"), course("baesongcourse_name", "배송코스"),
        reason("minor_nm", "반품사유");
    sumHiddenMoney(quantity, money, tax, total);
    unit.isMarked = isEditable_ && maySwitchUnits();
    reason.isMarked = isEditable_;
    number.isHidden = !IsNumberedLineClient();
    center.isHidden = !entry_.isOrder() || !BaljuCenterOption.is("PART_CENTER");
    course.isHidden = !entry_.isOrder() || !BaljuJajeBaesongOption.is("PART_BAESONG");
    reason.isHidden = !hasReasons();
    grid_->setColumns({number, Column("jaje_name", "자재명").width(183), quantity, unit,
                       Column("standard_type", "규격").width(158), price, money, tax, total, center, course,
                       reason});
}

void TfmStoreBaljuRegister::makeEdits()
{
    connect(grid_, &grid::Grid::activated, this, [this](const db::Row& row, const QByteArray& field) {
        if (field == "gubun_unit_text") switchUnit();
        if (field == "minor_nm") pickReason(row);
    });
    if (!isEditable_) return;
    const auto isOpen = [this](const db::Row& row) { return !isFixed(row); };
    QList<CellEdit> edits{{.field = "unit_qty",
                           .write = writeQuantity,
                           .follow = IsCollectionReportClient() ? sumSubMaterials : nullptr,
                           .given = {{"whole", IsClientE()}, {"work", db::Name("erp_store_balju_list_temp")}},
                           .when = isOpen,
                           .isSigned = !IsStoreLogin()}};
    if (!IsStoreLogin() && IsMoneyShown(MoneyOf::StoreLines) && !IsWelfareOrderClient())
        edits += {.field = "grelease_price", .write = writePrice, .when = isOpen};
    grid_->setEdits(edits);
}

void TfmStoreBaljuRegister::addMaterials()
{
    if (!mayChange()) return;
    takeHeader();
    if (!CheckSlipKindAllowed(entry_.orderKind, true)) return;
    if (entry_.store.isEmpty() && pickStore_) pickStore();
    if (entry_.store.isEmpty()) return ShowMsg("매장을 먼저 선택해주십시오.");
    if (!ShowMaterialPicker(entry_)) return;
    if (pickStore_) pickStore_->hide();
    fixKind();
    grid_->refresh();
}

void TfmStoreBaljuRegister::changeLine()
{
    const auto row = grid_->currentRow();
    if (!row || isFixed(*row) || !mayChange()) return;
    db::Decimal quantity = row->decimal("unit_qty"), price = row->decimal("grelease_price");
    QString unit = row->text("unit_gubun");
    const bool setsPrice = !IsStoreLogin() && IsMoneyShown(MoneyOf::StoreLines);
    if (!ShowStoreBaljuInputBox(setsPrice, quantity, price, row->text("release_unit"),
                                row->text("weight_unit"), unit))
        return;
    if (unit == row->text("unit_gubun") || mayChangeUnit(row->decimal("release_weight")))
        write({.field = {},
               .write = writeAll,
               .given = {{"unit", unit}, {"price", setsPrice ? std::optional(price) : std::nullopt}},
               .failure = "수정 작업에 실패하였습니다."},
              quantity.toString());
}

void TfmStoreBaljuRegister::deleteMaterial()
{
    const auto row = grid_->currentRow();
    if (!row || !mayChange()) return;
    if (isFixed(*row))
        ShowMsg("선택한 자재는 삭제할 수 없습니다.");
    else if (agrees("삭제하시겠습니까?"))
        write({.field = {},
               .write = deleteLine,
               .follow = IsCollectionReportClient() ? sumSubMaterials : nullptr,
               .given = {{"work", db::Name("erp_store_balju_list_temp")}},
               .failure = "삭제 작업이 실패하였습니다."});
}

void TfmStoreBaljuRegister::pickReason(const db::Row& row)
{
    if (!mayChange()) return;
    if (const auto reason = ShowBanpumReason(row.text("minor_cd")))
        write({.field = "minor_nm", .write = writeReason, .failure = "작업에 실패하였습니다:%1"}, *reason);
}

} // namespace
} // namespace ordering::orders

QString ShowStoreBaljuRegisterDialog(QWidget* owner, const ordering::orders::Entry& asked)
{
    using namespace ordering::orders;
    return enterVoucher(owner, asked,
                        [=](const Entry& entry) { return TfmStoreBaljuRegister(owner, entry).exec(); });
}
