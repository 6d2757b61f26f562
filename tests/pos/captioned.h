#pragma once
#include "support/screen.h"

#include <QAbstractButton>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QTextDocumentFragment>

// What a user reads: each caption with what stands there, and with the number of entries to choose from.
namespace test {

inline QString captioned(const QWidget& form)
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

// In a line of a list.
inline QString captioned(const QWidget& window, const char* grid, int line)
{
    const grid::Model& list = gridOf(window, grid).model();
    QStringList cells;
    for (int column = 0; column < list.columns().size(); ++column)
        if (const QString text = list.text(line, column); !text.isEmpty())
            cells += QString(list.columns()[column].caption).replace('|', ' ') + ' ' + text;
    return cells.join('|');
}

// The row of sums below a list.
inline QString footed(const QWidget& window, const char* grid)
{
    const grid::Model& list = gridOf(window, grid).model();
    QStringList sums;
    for (int column = 0; column < list.columns().size(); ++column)
        if (const QString text = list.footerText(column); !text.isEmpty())
            sums += list.columns()[column].caption + ' ' + text;
    return sums.join('|');
}

} // namespace test
