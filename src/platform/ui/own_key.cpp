#include "platform/ui/own_key.h"

#include "platform/ui/clicks.h"
#include "platform/ui/desktop.h"
#include "platform/ui/typing.h"

#include <QAbstractButton>
#include <QApplication>
#include <QKeyEvent>

namespace ui {

namespace {

// A second shortcut with the same key would only make both ambiguous.
class OwnKey : public QObject {
  public:
    OwnKey(QAbstractButton* button, const QKeySequence& key) : QObject(button), button_(button), key_(key)
    {
        qApp->installEventFilter(this);
    }

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override
    {
        if (event->type() != QEvent::ShortcutOverride && event->type() != QEvent::KeyPress) return false;
        const auto* pressed = static_cast<QKeyEvent*>(event);
        const auto* target = qobject_cast<QWidget*>(watched);
        if (QKeySequence(pressed->keyCombination()) != key_ || !target || !button_->isVisible() ||
            target->window() != button_->window() || isBehindDialog(*button_))
            return false;
        event->accept();
        if (event->type() == QEvent::KeyPress && !isHeld(*pressed) && button_->isEnabled() &&
            finishTyping(*button_->window()))
            button_->click();
        return true;
    }

  private:
    QAbstractButton* button_;
    QKeySequence key_;
};

} // namespace

void giveKey(QAbstractButton* button, const QKeySequence& key)
{
    new OwnKey(button, key);
}

} // namespace ui
