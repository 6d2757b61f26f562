#include "support/captions.h"

#include "support/screen.h"

#include <QAbstractButton>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QTextDocumentFragment>

namespace test {

QString captioned(const QWidget& form)
{
    const QList<QLabel*> labels = form.findChildren<QLabel*>();
    QStringList boxes;
    for (const auto* label : labels) {
        const QWidget* box = label->buddy();
        if (!box || qobject_cast<const QAbstractButton*>(box)) continue;
        const auto* combo = qobject_cast<const QComboBox*>(box);
        QString text = combo ? QString("%1/%2").arg(combo->currentText()).arg(combo->count())
                             : box->property("text").toString();
        for (const char part : {'2', '3'}) { // of one value in several boxes
            const auto* next = form.findChild<QLineEdit*>(box->objectName().chopped(1) + part);
            if (!box->objectName().endsWith('1') || !next || next->text().isEmpty()) continue;
            if (std::ranges::count(labels, next, &QLabel::buddy) == 0) text += '-' + next->text();
        }
        if (!text.isEmpty())
            boxes += QTextDocumentFragment::fromHtml(label->text()).toPlainText().remove(' ') + ' ' + text;
    }
    return boxes.join('|');
}

QString captioned(const QWidget& window, const char* grid, int line)
{
    const grid::Model& list = gridOf(window, grid).model();
    QStringList cells;
    for (int column = 0; line < list.rowCount() && column < list.columns().size(); ++column)
        if (const QString text = line < 0 ? list.footerText(column) : list.text(line, column);
            !text.isEmpty())
            cells += QString(list.columns()[column].caption).replace('|', ' ') + ' ' + text;
    return cells.join('|');
}

void nameColumns(const QByteArray& table, const QByteArray& columns, const QByteArray& condition)
{
    QByteArrayList values;
    for (const QByteArray& column : columns.simplified().split(' '))
        values += column + " = '" + column + '\'';
    asMaker("update " + table + " set " + values.join(", ") + " where " + condition);
}

} // namespace test
