/*
 * Asks the user for a single value in a small modal dialog: a quantity, a unit, a price or a seat
 * colour. The quantity, unit and price functions take the current value by reference, overwrite it
 * only when the user accepts, and return whether that happened; the seat colour is returned
 * directly. Units and prices depend on a material, which is read from the database before its
 * dialog opens. Each dialog lives on the stack, and its handlers write through references to the
 * caller's variable, so they are valid only while exec() runs.
 */
#include "subjects/value_dialogs.h"

#include "common/lookups.h"
#include "components/controls/painting.h"
#include "platform/grid/column.h"
#include "platform/ui/desktop.h"
#include "platform/ui/dialog.h"
#include "platform/ui/look.h"
#include "platform/ui/message.h"
#include "platform/ui/typing.h"

#include <QAbstractSpinBox>
#include <QButtonGroup>
#include <QDialog>
#include <QDialogButtonBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QToolButton>

namespace {

// The base of the dialogs here, opened over the window in use. The object name is set apart from
// the visible title.
struct Dialog : ui::Dialog {
    Dialog(const char* name, const QString& title) : ui::Dialog(ui::windowInUse())
    {
        setObjectName(name);
        setWindowTitle(title);
    }
    // The place for the controls under a heading.
    QGridLayout* makeGroup(const QString& heading)
    {
        auto* group = new QGroupBox(heading);
        (new QVBoxLayout(this))->addWidget(group);
        return new QGridLayout(group);
    }
};

// Keeps whatever is typed; a QSpinBox would drop digits, or fall back to its last value.
class QuantityEdit : public QAbstractSpinBox, public ui::HoldsWork {
  public:
    QuantityEdit(int least, int most, int value) : least_(least), most_(most)
    {
        setAlignment(Qt::AlignRight);
        setMinimumWidth(110);
        showQuantity(value);
    }
    // Nothing unless it is a whole number within the bounds.
    std::optional<int> quantity() const
    {
        // Text that isn't a number, has decimals or lies out of bounds gives an empty result. The
        // bounds are checked before the conversion, so the number surely fits an int: with a most
        // of 999, typing 3000000000 is refused, not wrapped.
        const auto number = ui::typedNumber(text());
        if (!number || number->scale() > 0 || *number < least_ || *number > most_) return {};
        return int(number->toInteger());
    }
    // Compares texts, not numbers, so typing the first text again counts as no change. Until
    // countAsRead() is called the text is compared with an empty one.
    bool hasChanges() const override { return text() != atFirst_; }
    void countAsRead() override { atFirst_ = text(); }
    void stepBy(int steps) override
    {
        // Unusable text steps to the least value, whatever the direction: with least 1 and one
        // step up, the fallback is 0 and 0 + 1 gives 1. Otherwise the step is clamped, so 98 plus
        // 10 with a most of 99 gives 99.
        showQuantity(std::clamp(quantity().value_or(least_ - steps) + steps, least_, most_));
    }

  protected:
    // Both arrows stay enabled even at a bound, because stepBy() does the clamping and must also
    // be reachable when the text is no number.
    StepEnabled stepEnabled() const override { return StepUpEnabled | StepDownEnabled; }

  private:
    void showQuantity(int value)
    {
        lineEdit()->setText(grid::Count.text(db::Decimal(value)));
        // Leaves the number selected, so that the next digit typed replaces it.
        lineEdit()->selectAll();
    }

    int least_, most_;
    QString atFirst_;
};

QPushButton* makeButton(int number, const QString& caption)
{
    auto* button = new QPushButton(caption);
    button->setObjectName("BtnUnit" + QString::number(number));
    // Push buttons in a QDialog are auto-default otherwise, and Enter pressed elsewhere in the
    // dialog could click one of them.
    button->setAutoDefault(false);
    return button;
}

// The result may be empty, which the callers handle: the prices then become db::Decimal() and the
// units get general captions.
db::Rows readMaterial(const QString& franchise, const QString& material)
{
    return readRowsToShow(
        "select * from ecm_jaje_master where franchise_idx = :franchise and jaje_code = :material",
        {{"franchise", franchise}, {"material", material}});
}

// The numbered prices of a material; by weight, they are divided by the weight of a release unit.
struct PriceList {
    const char* dialog;
    QString heading;
    // Only the beginning of the column name. priceOf() appends the number, counted from 1:
    // release_price with a count of 8 covers release_price1 to release_price8.
    const char* column;
    QString caption;
    int count;
    bool isWholeWithoutWeight; // else there is no price by weight
};
const PriceList releasePrices{"TfmPriceSelect", "단가를 선택하십시오", "release_price", "출고단가", 8, false};
const PriceList buyPrices{"TfmBuyPriceSelect", "구매단가를 선택하십시오", "buy_price", "구매단가", 2, true};

// The stored price is for a whole release unit, "R"; any other unit gets its share by weight. A
// price of 12000 with a weight of 20 gives 12000 for "R" and 600 for "W". Without a positive
// weight, "W" gives the whole 12000 from buyPrices, but db::Decimal() from releasePrices.
db::Decimal priceOf(const PriceList& list, int number, const db::Row& material, const QString& unit)
{
    const db::Decimal price = material.decimal(list.column + QByteArray::number(number));
    const db::Decimal weight = material.decimal("release_weight");
    if (unit == "R" || (weight <= 0 && list.isWholeWithoutWeight)) return price;
    constexpr int places = 14; // as `price_in_unit` has them, when a line changes its unit
    return weight > 0 ? db::Decimal::divide(price, weight, places) : db::Decimal();
}

// Shows each numbered price in a row that can be chosen by its button or by Enter in its field.
// `price` also marks the current row, so it must stay untouched until a choice is made.
bool pickPrice(const PriceList& list, const db::Rows& material, const QString& unit, db::Decimal& price)
{
    Dialog dialog(list.dialog, list.caption);
    QGridLayout* rows = dialog.makeGroup(list.heading);
    dialog.setFocusPolicy(Qt::StrongFocus);
    dialog.setFocus(); // one Enter too many takes no other price than the line has
    for (int i = 1; i <= list.count; ++i) {
        const db::Decimal offered =
            material.isEmpty() ? db::Decimal() : priceOf(list, i, material.first(), unit);
        auto* edit = new QLineEdit(grid::Money.places(0, 3).text(offered));
        edit->setObjectName("Edit" + QString::number(i));
        edit->setAlignment(Qt::AlignRight);
        edit->setReadOnly(true);
        edit->setMinimumWidth(110);
        QPushButton* button = makeButton(i, "선택");
        rows->addWidget(new QLabel(list.caption + ' ' + QString::number(i)), i, 0);
        rows->addWidget(edit, i, 1);
        rows->addWidget(button, i, 2);
        // `offered` is copied because it ends with the loop pass, while the dialog and `price`
        // outlive the handler. The caller gets this value, not the formatted text in the field.
        const auto choose = [&dialog, &price, offered] {
            price = offered;
            dialog.accept();
        };
        QObject::connect(button, &QPushButton::clicked, &dialog, choose);
        QObject::connect(edit, &QLineEdit::returnPressed, &dialog, choose);
        // The dialog loses the focus to the first row that matches, and later rows then fail the
        // second test. If prices 1 and 3 both equal the current one, row 1 is focused.
        if (offered == price && dialog.focusWidget() == &dialog) edit->setFocus();
    }
    return dialog.exec() == QDialog::Accepted;
}

} // namespace

// The starting quantity is shown as it is, even out of bounds, but can't be accepted then. On
// cancel `quantity` keeps its value.
bool InputQuantity(int& quantity, int least, int most)
{
    Dialog dialog("TfmCommonInputQty", "입력 선택");
    auto* rows = new QGridLayout(&dialog);
    auto* edit = new QuantityEdit(least, most, quantity);
    edit->setObjectName("EditQty");
    rows->addWidget(new QLabel("수     량"), 0, 0);
    rows->addWidget(edit, 0, 1);
    auto* buttons = new QDialogButtonBox;
    buttons->addButton("확인", QDialogButtonBox::AcceptRole)->setObjectName("bsSkinButton1");
    buttons->addButton("취소", QDialogButtonBox::RejectRole)->setObjectName("bsSkinButton2");
    rows->addWidget(buttons, 1, 0, 1, 2);
    QObject::connect(buttons, &QDialogButtonBox::rejected, &dialog, &QDialog::reject);
    QObject::connect(buttons, &QDialogButtonBox::accepted, &dialog, [&] {
        // An empty optional compares less than any number, so this one test refuses unusable text
        // as well as zero and negatives, even where `least` would allow them. The dialog then
        // stays open with the text selected for retyping.
        if (edit->quantity() > 0) return dialog.accept();
        ShowMsg("수량을 확인해주십시오.");
        edit->setFocus();
        edit->selectAll();
    });
    if (dialog.exec() != QDialog::Accepted) return false;
    // Never empty here, since the dialog is accepted only after the test above.
    quantity = *edit->quantity();
    return true;
}

// Tells the user the reason itself, so a caller only has to stop on false.
bool mayChangeUnit(db::Decimal releaseWeight)
{
    if (releaseWeight <= 0) ShowMsg("출고중량이 없는 자재는 단위를 바꿀 수 없습니다.");
    return releaseWeight > 0;
}

// True means that the unit really changed. A material that is found but has no release weight ends
// it before the dialog opens; one that isn't found still gets the dialog.
bool ShowUnitPicker(const QString& franchise, const QString& material, QString& unit)
{
    const db::Rows found = readMaterial(franchise, material);
    if (!found.isEmpty() && !mayChangeUnit(found.first().decimal("release_weight"))) return false;
    Dialog dialog("TfmUnitSelect", "단위");
    QGridLayout* columns = dialog.makeGroup("단위를 선택하십시오");
    const auto add = [&](int number, const QString& code, const QString& label, const QString& name) {
        // Qt reads a single & in a caption as the mark of a shortcut key, so it is doubled to
        // appear as typed.
        QPushButton* button = makeButton(number, QString(name).replace('&', "&&"));
        button->setMinimumSize(120, 48);
        columns->addWidget(button, 0, number);
        if (unit == code) button->setFocus();
        columns->addWidget(new QLabel(label), 1, number, Qt::AlignHCenter);
        QObject::connect(button, &QPushButton::clicked, &dialog, [&dialog, &unit, code] {
            // Choosing the present unit closes the dialog as a cancel would, which spares the
            // caller a conversion to the same unit.
            if (unit == code) return dialog.reject();
            unit = code;
            dialog.accept();
        });
    };
    add(1, "R", "출고단위", found.isEmpty() ? "출고단위" : found.first().text("release_unit"));
    add(2, "W", "낱개단위", found.isEmpty() ? "중량단위" : found.first().text("weight_unit"));
    return dialog.exec() == QDialog::Accepted;
}

// `unit` decides how the prices are shown and returned, so pass the unit that the line has now.
// Picking the same price again also returns true.
bool ShowPricePicker(const QString& franchise, const QString& material, const QString& unit,
                     db::Decimal& price)
{
    return pickPrice(releasePrices, readMaterial(franchise, material), unit, price);
}

bool ShowBuyPricePicker(const QString& franchise, const QString& material, const QString& unit,
                        db::Decimal& price)
{
    return pickPrice(buyPrices, readMaterial(franchise, material), unit, price);
}

// Returns the index of the saved colour, from 0 to 10, or -1 when the dialog is closed without
// saving. A `colour` outside that range leaves no swatch checked, and saving without a choice then
// gives -1 too.
int ShowSeatColorPicker(int colour)
{
    Dialog dialog("TfmTableSelect", "좌석 색상");
    QGridLayout* columns = dialog.makeGroup("선택하세요");
    dialog.setStyleSheet(QString("QToolButton:checked { border: 2px solid %1; padding: 2px 3px; }")
                             .arg(ui::colour::accent.name()));
    // A button group is exclusive by default, so checking one swatch releases the others. The ids
    // are the colour indices, which lets checkedId() serve as the result.
    QButtonGroup swatches;
    for (int i = 0; i <= 10; ++i) {
        QPixmap square(30, 30);
        square.fill(controls::tableColour(i, dialog.palette()));
        auto* swatch = new QToolButton;
        swatch->setObjectName("Color" + QString::number(i));
        swatch->setCheckable(true);
        swatch->setChecked(i == colour);
        swatch->setIcon(square);
        swatch->setIconSize(square.size());
        swatches.addButton(swatch, i);
        columns->addWidget(swatch, 0, i);
    }
    auto* buttons = new QDialogButtonBox;
    buttons->addButton("저장", QDialogButtonBox::AcceptRole)->setObjectName("BtnSave");
    buttons->addButton("닫기", QDialogButtonBox::RejectRole)->setObjectName("BtnClose");
    // Relies on makeGroup() having installed the outer layout, and puts the buttons under the
    // swatches.
    dialog.layout()->addWidget(buttons);
    QObject::connect(buttons, &QDialogButtonBox::accepted, &dialog, &QDialog::accept);
    QObject::connect(buttons, &QDialogButtonBox::rejected, &dialog, &QDialog::reject);
    return dialog.exec() == QDialog::Accepted ? swatches.checkedId() : -1;
}
