#include "ordering/orders/entry/U_StoreBaljuForm.h"

#include "common/dm.h"
#include "common/login.h"
#include "common/ordering/order_kinds.h"
#include "common/ordering/order_rules.h"
#include "common/switches.h"
#include "ordering/orders/entry/entry_dialog.h"
#include "ordering/orders/entry/material_keys.h"
#include "ordering/orders/entry/order_checks.h"
#include "ordering/orders/entry/U_JajeView.h"
#include "ordering/orders/entry/U_StoreBaljuExcelIn.h"
#include "platform/ui/busy.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "platform/ui/typing.h"
#include "platform/ui/watch.h"
#include "platform/ui/window_size.h"

#include <QCheckBox>
#include <QGridLayout>
#include <QLineEdit>

namespace ordering::orders {

using grid::Column, grid::Money, grid::Sum, ui::makeButton;

namespace {

constexpr auto writeTappedQuantity = R"(
    update erp_store_balju_list_temp set unit_qty = :value::numeric, change_yn = 'Y'
    where group_temp_idx = :group_temp_idx and balju_list_idx = :balju_list_idx)";

// Large enough for a finger.
QPushButton* makeKey(const char* name, const QString& caption, const std::function<void()>& press)
{
    QPushButton* key = makeButton(name, caption, press);
    key->setMinimumHeight(40);
    return key;
}

class TfmStoreBaljuForm : public EntryDialog {
  public:
    TfmStoreBaljuForm(QWidget* owner, const Entry& entry);

  private:
    void showStore() override;
    void showPricesOfKind() override;
    bool hasChanges() const override { return EntryDialog::hasChanges() || input() != 0; }
    bool mayStoreSave() override { return checkTouchOrder(entry_, showsCredit_->isChecked()); }
    void makeColumns();
    QWidget* makeKeyPad();
    QWidget* makeCreditBox();
    QLayout* makeButtons();

    // Nothing unless it is a whole number.
    std::optional<db::Decimal> input() const
    {
        const auto number = input_->text().isEmpty() ? db::Decimal() : ui::typedNumber(input_->text());
        return number && number->scale() == 0 && *number >= 0 ? number : std::nullopt;
    }
    void setInput(db::Decimal number) { input_->setText(number.toString(0)); }
    void makeOffer();
    void linesChanged();
    void touch(const QString& material);
    // The rule makes the new quantity of the current line, or none.
    void changeQuantity(const std::function<std::optional<db::Decimal>(db::Decimal)>& rule);
    void importLines();
    void showPictures(bool on);
    void showCredit();

    const WorkArea offer_{{.tables = {{"erp_jaje_master_temp", "group_temp_idx"}}}, entry_.group};
    MaterialKeys* const keys_ = new MaterialKeys(entry_.group);
    QLineEdit* const input_ = new QLineEdit("0");
    QCheckBox* const showsCredit_ = new QCheckBox("여신 정보");
    Form* const credit_ = new Form({Field("order", "OptionCurrOrder", "현재주문").readOnly(),
                                    Field("available", "OptionCanOrder", "주문가능").readOnly().beside()});
    QWidget* keyPad_;
    QPushButton *import_, *pictures_, *ok_;
    TfmJajeVIew* picture_ = nullptr;
};

TfmStoreBaljuForm::TfmStoreBaljuForm(QWidget* owner, const Entry& entry)
    : EntryDialog("TfmStoreBaljuForm", owner, entry)
{
    makeColumns();
    auto* parts = new QGridLayout(this);
    parts->addWidget(form_, 0, 0, 1, 2);
    parts->addWidget(grid_, 1, 0);
    parts->addWidget(makeCreditBox(), 2, 0);
    parts->addWidget(keyPad_ = makeKeyPad(), 3, 0);
    parts->addWidget(keys_, 1, 1, 3, 1);
    parts->addLayout(makeButtons(), 4, 0, 1, 2);
    parts->setRowStretch(1, 1);
    parts->setColumnStretch(0, 11);
    parts->setColumnStretch(1, 9);
    connect(keys_, &MaterialKeys::touched, this, &TfmStoreBaljuForm::touch);
    connect(grid_, &LiveGrid::written, this, &TfmStoreBaljuForm::linesChanged);
    begin();
    ui::sizeWindow(*this, {1008, 700});
}

void TfmStoreBaljuForm::makeColumns()
{
    constexpr grid::Format tenths = grid::Quantity.places(1).wide(48);
    Column quantity("d_unit_qty", "수량", tenths, Sum), total("gtotal_sum", "합계", Money, Sum),
        money("gmoney_sum", "금액", Money, Sum), tax("gtax_sum", "부가세", Money, Sum);
    sumHiddenMoney(quantity, money, tax, total);
    grid::Columns columns{Column("create_seq_text", "", grid::Centre).width(18),
                          Column("jaje_name", "자재명").width(140),
                          quantity,
                          Column("gubun_unit_text", "단위").width(44),
                          {"release_weight", "낱개수량", grid::Quantity.wide(62)},
                          {"grelease_price", "단가", Money, Sum},
                          total,
                          money,
                          tax};
    columns.insert(ShowsStandardTypeFifth() ? 4 : columns.size(), Column("standard_type", "규격"));
    grid_->setColumns(columns);
    grid_->setSortable(false);
    grid_->model().setRowStyle([](const db::Row& row) {
        return grid::Style{.background = row.isNull("create_seq_text") ? QColor() : QColor(0xf0, 0xdd, 0xff)};
    });
}

QWidget* TfmStoreBaljuForm::makeKeyPad()
{
    using db::Decimal;
    using Quantity = std::optional<Decimal>;
    auto* pad = new QWidget;
    pad->setObjectName("KeyPadPanel");
    auto* keys = new QGridLayout(pad);
    keys->setContentsMargins({});
    keys->setSpacing(2);
    input_->setObjectName("edInput");
    input_->setAlignment(Qt::AlignRight);
    input_->setMaxLength(10);
    input_->setMinimumHeight(40);
    input_->setInputMethodHints(Qt::ImhFormattedNumbersOnly);
    // A 2 typed before the "0" is no 20.
    ui::onEvent(input_, QEvent::MouseButtonRelease, [this](QEvent&) { input_->selectAll(); });
    keys->addWidget(input_, 0, 0, 1, 3);
    for (int digit = 0; digit <= 9; ++digit) {
        QPushButton* key =
            makeKey("BtnNum" + QByteArray::number(digit), QString::number(digit), [this, digit] {
                const db::Decimal typed = input().value_or(0);
                if (typed < 10'000'000) setInput(typed * 10 + digit);
                grid_->setFocus();
            });
        keys->addWidget(key, digit == 0 ? 3 : 3 - (digit - 1) / 3, digit == 0 ? 3 : (digit - 1) % 3);
    }
    keys->addWidget(makeKey("BtnClear", "C", [this] { setInput(0); }), 0, 3);

    const auto add = [&](const char* name, const QString& caption,
                         const std::function<Quantity(Decimal)>& rule) {
        return makeKey(name, caption, [this, rule] { changeQuantity(rule); });
    };
    keys->addWidget(add("BtnPlus", "+", [](Decimal now) { return now + 1; }), 1, 3);
    keys->addWidget(
        add("BtnMinus", "−", [](Decimal now) { return IsStoreLogin() && now < 1 ? Quantity() : now - 1; }), 2,
        3);
    const auto asTyped = [this](Decimal) -> Quantity {
        if (!input() || (input() == 0 && !IsEmptyLineClient()))
            refuse("수량을 확인해주십시오.", input_);
        else if (agrees("수량을 변경하시겠습니까?"))
            return input();
        return {};
    };
    const auto none = [](Decimal) { return agrees("삭제하시겠습니까?") ? Quantity(0) : Quantity(); };
    const QList<QPushButton*> tall{add("BtnQtyChange", "수 량 변 경", asTyped),
                                   add("BtnJajeDelete", "지 정 취 소", none)};
    for (int row = 0; QPushButton * key : tall) {
        key->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Preferred);
        keys->addWidget(key, 2 * row++, 4, 2, 1);
    }
    for (int column = 0; column < 5; ++column)
        keys->setColumnStretch(column, 1);
    return pad;
}

QWidget* TfmStoreBaljuForm::makeCreditBox()
{
    TIniInfo& settings = TDM::instance().IniInfo;
    showsCredit_->setObjectName("OptionYeoSinInfo");
    showsCredit_->setChecked(IsStoreLogin() &&
                             settings.ReadString("OPTION", "여신정보", "OFF").trimmed().toUpper() == "ON");
    connect(showsCredit_, &QCheckBox::toggled, this, [this, &settings](bool on) {
        settings.WriteString("OPTION", "여신정보", on ? "ON" : "OFF");
        showCredit();
    });
    auto* box = new QWidget(this);
    auto* row = new QHBoxLayout(box);
    row->setContentsMargins({});
    row->addWidget(showsCredit_);
    row->addWidget(credit_, 1);
    if (!IsStoreLogin()) box->hide();
    return box;
}

QLayout* TfmStoreBaljuForm::makeButtons()
{
    auto* bar = new QHBoxLayout;
    QPushButton* delivery = makeDeliveryButton("배송조회");
    QPushButton* unit = makeKey("BtnUnitChange", "단위 변경", [this] { switchUnit(); });
    unit->setEnabled(maySwitchUnits());
    import_ = makeKey("BtnExcelInput", "엑셀입력", [this] { importLines(); });
    pictures_ = makeKey("BtnImageView", "이미지 보기", [this] { showPictures(pictures_->isChecked()); });
    pictures_->setCheckable(true);
    ok_ = makeKey("BtnOK", "주문완료", [this] {
        // A number that still waits may be meant for the current line or for another material.
        if (input() != 0) return ShowMsg("수량을 확인해주십시오.");
        hasChanges() ? save() : ShowMsg("변경된 사항이 없습니다.");
    });
    ok_->setMinimumWidth(140);
    ok_->setEnabled(!IsViewOnlyCenterLogin());
    for (QPushButton* button : {pickStore_, delivery, unit, pictures_, import_}) {
        if (!button) continue;
        button->setMinimumHeight(ok_->minimumHeight());
        bar->addWidget(button);
    }
    if (!ImportsOrderLines()) import_->hide();
    bar->addStretch();
    bar->addWidget(ok_);
    bar->addWidget(makeKey("BtnCancel", "닫기", [this] { close(); }));
    return bar;
}

void TfmStoreBaljuForm::makeOffer()
{
    offer_.clear();
    offerMaterials(entry_, {.leavesOutCourse = IsStoreLogin()});
    keys_->restart();
}

void TfmStoreBaljuForm::showStore()
{
    makeOffer();
    refresh();
    import_->setEnabled(grid_->lineCount() == 0);
    showCredit();
}

void TfmStoreBaljuForm::showPricesOfKind()
{
    try {
        if (!entry_.store.isEmpty()) makeOffer();
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
}

void TfmStoreBaljuForm::linesChanged()
{
    fixKind();
    setInput(0);
    import_->setEnabled(false);
    showCredit();
}

void TfmStoreBaljuForm::touch(const QString& material)
{
    if (pictures_->isChecked()) {
        if (!picture_) picture_ = new TfmJajeVIew(this);
        return picture_->showMaterial(material);
    }
    if (!mayChange() || !CheckSlipKindAllowed(entry_.orderKind, true)) return;
    if (!input()) return void(refuse("수량을 확인해주십시오.", input_));
    const db::Params key{{"group", entry_.group}, {"material", material}};
    try {
        db::Transaction transaction(tenant());
        tenant().exec("update erp_jaje_master_temp set unit_qty = :boxes where group_temp_idx = :group and "
                      "jaje_code = :material",
                      key + db::Params{{"boxes", input() == 0 ? 1 : *input()}});
        tenant().exec("select fn_inserterpstorebaljulisttmp(:group, :franchise, :voucher, :material)",
                      key + db::Params{{"voucher", entry_.voucher}});
        transaction.commit();
    } catch (const db::Error& error) {
        return ShowFailure("저장에 실패하였습니다.", error);
    }
    grid_->refresh();
    grid_->goTo({{"jaje_code", material}});
    linesChanged();
}

void TfmStoreBaljuForm::changeQuantity(const std::function<std::optional<db::Decimal>(db::Decimal)>& rule)
{
    const auto row = grid_->currentRow();
    if (!row || isFixed(*row) || !mayChange()) return;
    const auto quantity = rule(row->decimal("unit_qty"));
    ui::keepInput(); // every tap counts, also after a question
    if (quantity) write({"unit_qty", writeTappedQuantity}, quantity->toString());
}

void TfmStoreBaljuForm::importLines()
{
    if (entry_.store.isEmpty()) return ShowMsg("매장을 먼저 선택해주십시오.");
    if (!mayChange() || !ShowStoreBaljuExcelIn(this, entry_)) return;
    keys_->restart(); // with the sheet's prices
    grid_->refresh();
    linesChanged();
}

void TfmStoreBaljuForm::showPictures(bool on)
{
    keyPad_->setEnabled(!on);
    ok_->setEnabled(!on && !IsViewOnlyCenterLogin());
    if (picture_) picture_->close();
}

void TfmStoreBaljuForm::showCredit()
{
    credit_->setVisible(showsCredit_->isChecked());
    if (!showsCredit_->isChecked()) return;
    try {
        const auto credit = GetStoreCreditStatus(entry_.store, entry_.voucher);
        credit_->setValue("order", credit ? creditTakenBy(entry_).toString(0) : QString());
        credit_->setValue("available",
                          credit && credit->isChecked ? credit->available.toString(0) : QString());
    } catch (const db::Error& error) {
        ShowFailure("오류가 발생하였습니다.", error);
    }
}

} // namespace
} // namespace ordering::orders

QString ShowStoreBaljuFormDialog(QWidget* owner, ordering::orders::Entry asked)
{
    using namespace ordering::orders;
    asked.isByTouch = true;
    asked.heldCenter.clear();
    return enterVoucher(owner, asked,
                        [=](const Entry& entry) { return TfmStoreBaljuForm(owner, entry).exec(); });
}
