#include "platform/ui/clicks.h"

#include <algorithm>
#include <array>
#include <QAbstractButton>
#include <QAbstractEventDispatcher>
#include <QAbstractItemView>
#include <QAbstractNativeEventFilter>
#include <QApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPlainTextEdit>
#include <QPointer>
#include <QTextEdit>
#include <xcb/xcb.h>

namespace {

// Held keys walk through lists, texts and numbers. These would press a button, tick a row, or answer the
// question that they have just called.
bool isWalking(const QObject& widget, int key)
{
    switch (key) {
    case Qt::Key_Return:
    case Qt::Key_Enter:
        return qobject_cast<const QTextEdit*>(&widget) || qobject_cast<const QPlainTextEdit*>(&widget);
    case Qt::Key_Space:
        return !qobject_cast<const QAbstractButton*>(&widget) &&
               !qobject_cast<const QAbstractItemView*>(&widget);
    default:
        return key != Qt::Key_Escape;
    }
}

bool isCommand(QEvent::Type type)
{
    return type == QEvent::MouseButtonPress || type == QEvent::MouseButtonDblClick || type == QEvent::Wheel ||
           type == QEvent::KeyPress || type == QEvent::ShortcutOverride || type == QEvent::ContextMenu;
}

class Clicks : public QObject, QAbstractNativeEventFilter {
  public:
    explicit Clicks(QApplication* application) : QObject(application)
    {
        application->installEventFilter(this);
        application->installNativeEventFilter(this);
        connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::awake, this,
                [this] { isClosing_ = false; });
        connect(qApp, &QApplication::focusChanged, this, [this](QWidget* from, const QWidget* to) {
            focusBefore_ = from;
            if (spent && to && to != spent && to->window() == spent->window()) spent = nullptr;
        });
    }
    bool isHeld(const QKeyEvent& key, bool isForSure) const
    {
        if (pressed_.second == 0) return key.isAutoRepeat(); // not on X
        const auto time = key.timestamp();
        if (time == 0) return repeats_ > (isForSure ? doubtful : 0);
        // After a standstill others come first, or follow.
        return std::ranges::any_of(holds_, [&](const Hold& hold) {
            return key.nativeScanCode() == hold.key && time >= (isForSure ? hold.surelyFrom : hold.from) &&
                   time <= hold.to;
        });
    }
    bool isRowGone = false;
    QPointer<QWidget> spent; // a button, until the keyboard leaves it

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override
    {
        if (isClosing_ && watched->isWindowType() && isCommand(event->type())) {
            isDropping_ |= event->type() == QEvent::MouseButtonPress;
            event->accept(); // nor is it a shortcut
            return true;
        }
        switch (event->type()) {
        case QEvent::MouseButtonPress:
            if (!static_cast<QMouseEvent*>(event)->flags().testFlag(Qt::MouseEventCreatedDoubleClick))
                isRowGone = isDialogGone_ = isDropping_ = false;
            focusBefore_ = nullptr;
            return false;
        case QEvent::ShortcutOverride:
            isHeld_ = isHeld(static_cast<QKeyEvent&>(*event), false);
            return false;
        case QEvent::Shortcut:
            return isHeld_;
        case QEvent::KeyPress: {
            const auto& pressed = static_cast<QKeyEvent&>(*event);
            const bool isEnter = pressed.key() == Qt::Key_Return || pressed.key() == Qt::Key_Enter;
            if (isEnter && spent && watched == spent) return true;
            return watched->isWidgetType() && ui::isHeld(pressed) && !isWalking(*watched, pressed.key());
        }
        case QEvent::Hide:
            isClosing_ |= watched->isWidgetType() && static_cast<QWidget*>(watched)->isModal();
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

    // X repeats a key by a release and a press in one moment, xrdp within some milliseconds. Qt often takes
    // that for a new press, and an input method hands it on as one.
    bool nativeEventFilter(const QByteArray& type, void* message, qintptr*) override
    {
        if (type != "xcb_generic_event_t") return false;
        const auto& event = *static_cast<const xcb_key_press_event_t*>(message);
        const int kind = event.response_type & 0x7f;
        if (kind == XCB_KEY_PRESS) {
            // A second press that a remote desktop tells together with the release of the first one looks
            // like a repeat too. But a held key waits before its first repeat.
            const auto [key, time] = std::exchange(pressed_, {event.detail, event.time});
            const bool isSecond = event.detail == key && event.time - time < 150 && !isAgain_;
            isAgain_ = event.detail == released_.first && event.time - released_.second < 10;
            repeats_ = isAgain_ && !isSecond ? repeats_ + 1 : 0;
            if (repeats_ == 1) {
                std::ranges::rotate(holds_, holds_.end() - 1);
                holds_[0] = {event.detail, event.time};
            }
            if (repeats_ > 0) holds_[0].to = event.time;
            // No key repeats as fast as a remote desktop tells presses that have waited.
            if (repeats_ > 0 && repeats_ <= doubtful) holds_[0].surelyFrom = event.time + 10;
        }
        if (kind == XCB_KEY_RELEASE) released_ = {event.detail, event.time};
        return false;
    }

  private:
    bool isDialogGone_ = false, isDropping_ = false, isHeld_ = false;
    // A dialog, whose `exec` returns only when all that came with the closing click or key is handed on: to
    // the windows below, where the row that it named changes, and to itself, where it answers or saves again.
    bool isClosing_ = false;
    static constexpr int doubtful = 3; // the first repeats
    bool isAgain_ = false;             // the last key press that X has told
    int repeats_ = 0;                  // up to that one
    QPointer<QWidget> focusBefore_;    // this click
    std::pair<xcb_keycode_t, xcb_timestamp_t> released_, pressed_;
    struct Hold {
        xcb_keycode_t key;
        xcb_timestamp_t from, surelyFrom, to;
    };
    std::array<Hold, 8> holds_{}; // the last ones, newest first: a standstill may hand on several
};

QPointer<Clicks> clicks;

} // namespace

void ui::watchClicks()
{
    if (!clicks) clicks = new Clicks(qApp);
}

bool ui::isHeld(const QKeyEvent& key, bool isForSure)
{
    const bool isFromKeyboard = key.nativeScanCode() != 0;
    return isFromKeyboard && clicks ? clicks->isHeld(key, isForSure) : key.isAutoRepeat();
}

void ui::rowIsGone(QWidget* button)
{
    if (!clicks) return;
    clicks->isRowGone = true;
    if (button) clicks->spent = button;
}
