#include "subjects/material_boxes.h"

#include "common/login.h"
#include "common/lookups.h"
#include "common/options.h"
#include "common/switches.h"
#include "platform/ui/busy.h"
#include "platform/ui/desktop.h"
#include "platform/ui/dialog.h"
#include "platform/ui/message.h"
#include "screen/dialogs/picker.h"
#include "subjects/filters.h"
#include "subjects/value_dialogs.h"

#include <QButtonGroup>
#include <QDialogButtonBox>
#include <QFormLayout>
#include <QLineEdit>
#include <QPushButton>

using grid::Column;

static constexpr auto materials = R"(
    select jaje_code, jaje_name, standard_type from ecm_jaje_master
    where franchise_idx = :franchise and (jaje_use_yn = '0' or :unused_too)
      and coalesce(center_code = coalesce(:own_center, :center), true)
      and (strpos(upper(jaje_name), upper(:search)) > 0 or :search is null)
      and (barcode_no = :barcode or :barcode is null)
    order by jaje_l1_cd, case when :by_code then jaje_code end, jaje_name, jaje_code)";

std::optional<QString> ShowMaterialSearch(const QString& name, const QString& center)
{
    const Picker picker{
        .name = "TfmJajeSelectPopup",
        .title = "자재선택",
        .filters = {filter::text("search", "OptionJajeNM", "자재명"),
                    filter::text("barcode", "OptionBarcode", "바코드")},
        .columns = {Column("jaje_name", "자재명").width(187), Column("standard_type", "규격").width(209)},
        .statement = materials,
        .key = {"jaje_code"},
        .filled = Picker::BySearch,
        .search = {"BtnSearch", "검색"},
        .accept = {},
        .cancel = {"Image2", "닫기"},
    };
    const auto row =
        pickRow(picker, name.trimmed(),
                {{"center", center}, {"unused_too", false}, {"by_code", GoodsSortOption.is("CODE_SORT")}});
    return row ? std::optional(row->text("jaje_code")) : std::nullopt;
}

static std::optional<QString> findMaterial(const QString& name, const QString& center, bool unusedToo)
{
    const db::Params asked{{"search", name.trimmed()}, {"barcode", nullptr},      {"center", nullptr},
                           {"own_center", nullptr},    {"unused_too", unusedToo}, {"by_code", false}};
    const db::Rows found = readRows(materials, collectValues(materials, {valuesOf(asked)}));
    return found.size() == 1 ? found.first().text("jaje_code") : ShowMaterialSearch(name, center);
}

std::optional<QString> findPurchaseMaterial(const db::Row& row, const QString& name)
{
    return findMaterial(name, row.text("center_code"), true); // what is no longer used may still go back
}

std::optional<QString> findStoreMaterial(const db::Row& row, const QString& name)
{
    return findMaterial(name, BaljuCenterOption.is("PART_CENTER") ? row.text("center_code") : QString(),
                        false);
}

std::optional<QString> pickUnit(const db::Row& row)
{
    QString unit = row.text("unit_gubun");
    return ShowUnitPicker(GetFranchiseIdx(), row.text("jaje_code"), unit) ? std::optional(unit)
                                                                          : std::nullopt;
}

static std::optional<QString> pickPriceWith(decltype(ShowPricePicker) picker, const db::Row& row)
{
    db::Decimal price = row.decimal("release_price");
    if (!picker(GetFranchiseIdx(), row.text("jaje_code"), row.text("unit_gubun"), price)) return {};
    return price.toString();
}

std::optional<QString> pickReleasePrice(const db::Row& row)
{
    return pickPriceWith(ShowPricePicker, row);
}

std::optional<QString> pickBuyPrice(const db::Row& row)
{
    return pickPriceWith(ShowBuyPricePicker, row);
}

bool ShowStoreBaljuInputBox(bool isPriceEditable, db::Decimal& quantity, db::Decimal& price,
                            const QString& releaseUnit, const QString& weightUnit, QString& unit)
{
    struct Dialog : ui::Dialog {
        using ui::Dialog::Dialog;
        bool hasChanges() const override
        {
            return std::ranges::any_of(findChildren<QLineEdit*>(), &QLineEdit::isModified);
        }
    } dialog(ui::windowInUse());
    dialog.setObjectName("TfmStoreBaljuInputBox");
    dialog.setWindowTitle("입력 선택");
    auto* rows = new QFormLayout(&dialog);
    constexpr grid::Format format = grid::Money.places(0, grid::Format::typedPlaces);
    // Returns what reads the field. A number that nobody touched keeps the places that aren't shown.
    const auto addNumber = [&](const char* name, const QString& label, db::Decimal given, bool isEditable,
                               bool isSigned, const QString& complaint) {
        auto* edit = new QLineEdit(format.text(given));
        edit->setObjectName(name);
        edit->setAlignment(Qt::AlignRight);
        edit->setInputMethodHints(Qt::ImhFormattedNumbersOnly);
        edit->selectAll();
        edit->setReadOnly(!isEditable);
        rows->addRow(label, edit);
        return [=]() -> std::optional<db::Decimal> {
            const auto number = edit->text() == format.text(given) ? given : format.typedNumber(edit->text());
            if (number && (isSigned || *number >= 0)) return number;
            ShowMsg(complaint);
            edit->setFocus();
            return {};
        };
    };
    const auto readQuantity =
        addNumber("EditQty", "수     량", quantity, true, IsClientBOrTest(), "수량을 확인해주십시오.");
    const auto readPrice =
        addNumber("EditPrice", "금     액", price, isPriceEditable, false, "금액을 확인해주십시오.");

    QButtonGroup units;
    const auto addUnit = [&](const char* name, const QString& label, const QString& caption) {
        auto* button = new QPushButton(QString(caption).replace('&', "&&"));
        button->setObjectName(name);
        button->setCheckable(true);
        button->setAutoDefault(false);
        units.addButton(button);
        rows->addRow(label, button);
        return button;
    };
    QPushButton* released = addUnit("BtnGubun1", "출고단위", releaseUnit);
    QPushButton* weighed = addUnit("BtnGubun2", "중량단위", weightUnit);
    (unit == "W" ? weighed : released)->setChecked(true);

    auto* buttons = new QDialogButtonBox;
    buttons->addButton("확인", QDialogButtonBox::AcceptRole)->setObjectName("BtnOK");
    buttons->addButton("취소", QDialogButtonBox::RejectRole)->setObjectName("BtnCancel");
    rows->addRow(buttons);
    QObject::connect(buttons, &QDialogButtonBox::rejected, &dialog, &QDialog::reject);
    QObject::connect(buttons, &QDialogButtonBox::accepted, &dialog, [&] {
        const auto typedQuantity = readQuantity();
        const auto typedPrice = typedQuantity ? readPrice() : std::nullopt;
        if (!typedPrice) return;
        quantity = *typedQuantity;
        price = *typedPrice;
        unit = released->isChecked() ? "R" : "W";
        dialog.accept();
    });
    if (dialog.exec() != QDialog::Accepted) return false;
    ui::keepInput(); // a lost click on the next line would change this one again
    return true;
}
