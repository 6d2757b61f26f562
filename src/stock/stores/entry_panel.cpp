#include "stock/stores/entry_panel.h"

#include <QApplication>
#include <QShortcut>

namespace stock::stores {

grid::Columns purchaseColumns()
{
    return {{"mat_in_purchase_unit", "구매단위", Code},
            {"mat_in_purchase_weight", "구매중량", Count},
            {"mat_in_purchase_money", "구매단가", Money},
            {"mat_in_tax_division", "과/면세", Code},
            {"mat_in_sale_money", "판매단가", Money},
            {"mat_in_management_cd", "관리코드", Code},
            {"mat_in_barcode", "바코드"},
            {"mat_in_date", "등록일자", Day}};
}

RowEditor entryPanel(const Stored& stored, const QList<Field>& fields, const QList<Check>& checks)
{
    return {.stored = stored,
            .title = {},
            .saveButton = "BtnSave",
            .cancelButton = "BtnCencle",
            .fields = fields,
            .checks = checks,
            .texts = {"등록이 성공하였습니다.", "등록이 실패하였습니다.", "수정이 성공하였습니다.",
                      "수정이 실패하였습니다."},
            .removal = {.button = "BtnEdit", .done = "삭제 되었습니다.", .failed = "삭제에 실패하였습니다."}};
}

Field chosenField(const char* column, const char* object, const QString& label, const char* statement)
{
    return Field(column, object, label).untyped().offering([statement](const Form& form) {
        return form.choicesOf(statement, " ");
    });
}

Field materialField(const char* column)
{
    return chosenField(column, "EditMatName", "자재명",
                       "select mat_in_cd, mat_in_name from erp_material_input where store_idx = :own_store");
}

Check notZero(const char* column, const QString& message)
{
    return {column, [column](const Form& form) { return !form.number(column).isZero(); }, message,
            Check::Always};
}

void whenTaken(grid::Grid& list, const std::function<void(const db::Row&)>& take)
{
    QObject::connect(&list, &grid::Grid::clicked, &list, take);
    QObject::connect(&list, &grid::Grid::activated, &list, take);
}

void walkByEnter(RowEditorPanel& panel, const QByteArrayList& columns)
{
    for (int i = 0; i < columns.size(); ++i) {
        QWidget* control = panel.form().control(columns[i]);
        auto* enter = new QShortcut(control);
        enter->setKeys({Qt::Key_Return, Qt::Key_Enter, Qt::Key_Tab});
        enter->setContext(Qt::WidgetShortcut);
        QObject::connect(enter, &QShortcut::activated, &panel, [&panel, next = columns.value(i + 1)] {
            if (QApplication::activeModalWidget()) return; // it has yet to get the keyboard
            next.isEmpty() ? panel.save() : panel.form().focus(next);
        });
    }
}

} // namespace stock::stores
