#pragma once
#include "platform/grid/grid.h"
#include "support/screen.h"

#include <QAbstractButton>
#include <QComboBox>
#include <QLabel>
#include <QTextDocumentFragment>

namespace test {

// What a user reads: each caption with what stands there, in a form or in a line of a list.
inline QString captioned(const QWidget& form)
{
    QStringList boxes;
    for (const auto* label : form.findChildren<QLabel*>()) {
        const QWidget* box = label->buddy();
        if (qobject_cast<const QAbstractButton*>(box)) continue;
        const char* shown = qobject_cast<const QComboBox*>(box) ? "currentText" : "text";
        if (const QString text = box ? box->property(shown).toString() : QString(); !text.isEmpty())
            boxes += QTextDocumentFragment::fromHtml(label->text()).toPlainText().remove(' ') + ' ' + text;
    }
    return boxes.join('|');
}
inline QString captioned(const QWidget& window, const char* grid, int line)
{
    const grid::Model& list = gridOf(window, grid).model();
    QStringList cells;
    for (int column = 0; column < list.columns().size(); ++column)
        if (const QString text = list.text(line, column); !text.isEmpty())
            cells += QString(list.columns()[column].caption).replace('|', ' ') + ' ' + text;
    return cells.join('|');
}

// Each of these columns then holds its own name.
inline void nameColumns(const QByteArray& table, const QByteArray& columns, const QByteArray& condition)
{
    QByteArrayList values;
    for (const QByteArray& column : columns.simplified().split(' '))
        values += column + " = '" + column + '\'';
    asMaker("update " + table + " set " + values.join(", ") + " where " + condition);
}

} // namespace test
