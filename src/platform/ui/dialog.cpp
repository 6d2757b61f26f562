#include "platform/ui/dialog.h"

#include "platform/ui/message.h"

#include <QKeyEvent>
#include <QPlainTextEdit>
#include <QTextEdit>

static QTextDocument* textOf(const QWidget* widget)
{
    if (widget->property("readOnly").toBool()) return nullptr;
    if (const auto* edit = qobject_cast<const QPlainTextEdit*>(widget)) return edit->document();
    const auto* edit = qobject_cast<const QTextEdit*>(widget);
    return edit ? edit->document() : nullptr;
}

bool ui::holdsWork(const QWidget& window)
{
    for (const QObject* child : window.children()) {
        const auto* widget = qobject_cast<const QWidget*>(child);
        if (!widget) continue;
        const auto* work = dynamic_cast<const HoldsWork*>(widget);
        const QTextDocument* text = textOf(widget);
        if (work ? work->hasChanges() : text ? text->isModified() : holdsWork(*widget)) return true;
    }
    return false;
}

void ui::Dialog::setVisible(bool visible)
{
    for (QWidget* child : visible ? findChildren<QWidget*>() : QList<QWidget*>()) {
        if (auto* work = dynamic_cast<HoldsWork*>(child)) work->countAsRead();
        if (QTextDocument* text = textOf(child)) text->setModified(false);
    }
    QDialog::setVisible(visible);
}

void ui::Dialog::closeEvent(QCloseEvent* event)
{
    if (!hasChanges() || mayGiveUp())
        QDialog::closeEvent(event);
    else
        event->ignore();
}

void ui::Dialog::keyPressEvent(QKeyEvent* event)
{
    if (event->matches(QKeySequence::Cancel))
        close();
    else
        QDialog::keyPressEvent(event);
}
