#include "platform/ui/clicks.h"

#include <QAbstractButton>
#include <QApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPlainTextEdit>
#include <QPointer>
#include <QTextEdit>

namespace {

// A dialog that has just opened gets the keyboard only when the desktop moves it there.
bool isBehindDialog(const QWidget* window)
{
    const QWidget* dialog = QApplication::activeModalWidget();
    if (!dialog || dialog->windowModality() != Qt::ApplicationModal) return false;
    while (window && window != dialog)
        window = window->parentWidget();
    return !window;
}

class Clicks : public QObject {
  public:
    explicit Clicks(QObject* application) : QObject(application)
    {
        application->installEventFilter(this);
        connect(qApp, &QApplication::focusChanged, this, [this](QWidget* from, const QWidget* to) {
            focusBefore_ = from;
            if (spent && to && to != spent && to->window() == spent->window()) spent = nullptr;
        });
    }
    bool isRowGone = false;
    QPointer<QWidget> spent;          // a button, until the keyboard leaves it
    std::pair<int, quint64> released; // the last key, and when

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override
    {
        switch (event->type()) {
        case QEvent::MouseButtonPress:
            if (!static_cast<QMouseEvent*>(event)->flags().testFlag(Qt::MouseEventCreatedDoubleClick))
                isRowGone = isDialogGone_ = isDropping_ = false;
            focusBefore_ = nullptr;
            return false;
        case QEvent::KeyRelease: {
            const auto& key = static_cast<QKeyEvent&>(*event);
            released = {key.key(), key.timestamp()};
            return false;
        }
        case QEvent::ShortcutOverride:
            isHeld_ = ui::isHeld(static_cast<QKeyEvent&>(*event));
            return false;
        case QEvent::Shortcut:
            return isHeld_ || isBehindDialog(QApplication::activeWindow());
        case QEvent::KeyPress: {
            const auto& pressed = static_cast<QKeyEvent&>(*event);
            const bool isEnter = pressed.key() == Qt::Key_Return || pressed.key() == Qt::Key_Enter;
            if (isEnter && spent && watched == spent) return true;
            return (isEnter || pressed.key() == Qt::Key_Escape) && ui::isHeld(pressed) &&
                   watched->isWidgetType() && !qobject_cast<QTextEdit*>(watched) &&
                   !qobject_cast<QPlainTextEdit*>(watched);
        }
        case QEvent::Hide:
            if (const auto* window = qobject_cast<QWidget*>(watched);
                window && (window->isModal() || (window->windowType() == Qt::Popup &&
                                                 window->geometry().contains(QCursor::pos()))))
                isDialogGone_ = true;
            return false;
        case QEvent::MouseButtonDblClick: {
            isDropping_ = isDialogGone_;
            const auto* button = qobject_cast<QAbstractButton*>(watched);
            if (isDropping_ || !isRowGone || !button || button->isCheckable()) return isDropping_;
            if (button->hasFocus() && focusBefore_) focusBefore_->setFocus(); // nor does Enter act there
            return true;
        }
        case QEvent::MouseButtonRelease:
            return std::exchange(isDropping_, false);
        default:
            return false;
        }
    }

  private:
    bool isDialogGone_ = false, isDropping_ = false, isHeld_ = false;
    QPointer<QWidget> focusBefore_; // this click
};

QPointer<Clicks> clicks;

} // namespace

void ui::watchClicks()
{
    if (!clicks) clicks = new Clicks(qApp);
}

bool ui::isHeld(const QKeyEvent& key)
{
    return key.isAutoRepeat() ||
           (clicks && key.timestamp() != 0 && clicks->released == std::pair(key.key(), key.timestamp()));
}

void ui::rowIsGone(QWidget* button)
{
    if (!clicks) return;
    clicks->isRowGone = true;
    if (button) clicks->spent = button;
}
