#pragma once
#include "screen/forms/field.h"

namespace master::materials {

// Several things that belong to a row, chosen between two lists and shown in a combo.
struct Chosen {
    QByteArray column;           // holds their codes, joined by commas; it is none of the editor's table
    const char *object, *button; // the combo and "선택"
    QString label, none;
    const char* names; // statement: code and name of those in `column`
    Choices (*offer)();
    const char* dialog;           // class name
    QString title, hint, nothing; // the hint has "적용" or "취소" for %1
};
// The combo is the field "<column>_shown".
QList<Field> fieldsOf(const Chosen& chosen);

// For `RowEditor::onShown`: a combo that only lists something stands on its first entry.
void showFirst(Form& form, const QByteArray& column);

} // namespace master::materials
