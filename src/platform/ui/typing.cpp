#include "platform/ui/typing.h"

#include "platform/ui/busy.h"
#include "platform/ui/desktop.h"
#include "platform/ui/message.h"
#include "platform/ui/number_box.h"
#include "platform/ui/watch.h"

#include <algorithm>
#include <QAbstractButton>
#include <QAbstractSpinBox>
#include <QApplication>
#include <QInputMethodEvent>
#include <QLineEdit>
#include <QPointer>
#include <QRegularExpression>
#include <QSpinBox>
#include <utility>

namespace {

constexpr auto finishesItself = "finishesTyping";

class Watch : public QObject {
  public:
    explicit Watch(QObject* application) : QObject(application) { application->installEventFilter(this); }

    // For an input method that keeps its syllable although it was asked for it.
    void takeSyllable()
    {
        if (!composing_ || composing_ != QApplication::focusWidget() || syllable_.isEmpty()) return;
        QInputMethodEvent finished;
        finished.setCommitString(syllable_);
        QGuiApplication::inputMethod()->reset();
        if (!syllable_.isEmpty()) QCoreApplication::sendEvent(composing_, &finished);
    }

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override
    {
        if (!watched->isWidgetType()) return false;
        auto* widget = static_cast<QWidget*>(watched);
        switch (event->type()) {
        case QEvent::Polish:
            if (auto* box = qobject_cast<QSpinBox*>(widget)) tellRange(*box);
            return false;
        case QEvent::InputMethod:
            if (widget == deaf_) return true;
            if (isEcho(static_cast<QInputMethodEvent&>(*event))) return true;
            if (!static_cast<QInputMethodEvent*>(event)->commitString().isEmpty()) composedIn_ = widget;
            // A table hands it on to its cell.
            if (!widget->inherits("QAbstractItemView"))
                note(*widget, static_cast<QInputMethodEvent&>(*event));
            return false;
        case QEvent::InputMethodQuery:
            // Digits need no input method. Keys that go through one come back later, behind a click on "저장"
            // that followed them during a slow write. And Qt lets syllables into boxes that are only read.
            if (!(widget->inputMethodHints() & (Qt::ImhDigitsOnly | Qt::ImhFormattedNumbersOnly)) &&
                !widget->property("readOnly").toBool())
                return false;
            watched->event(event);
            static_cast<QInputMethodQueryEvent*>(event)->setValue(Qt::ImEnabled, false);
            return true;
        // The Escape that has just ended a syllable must not also close the window, or give up the cell.
        case QEvent::ShortcutOverride:
            if (isForCommands(static_cast<QKeyEvent&>(*event)))
                event->ignore();
            else if (isEscape(*event) && composedIn_ == widget)
                event->accept();
            else
                return false;
            return true;
        case QEvent::KeyPress:
            taken_.clear();
            if (ui::isBehindDialog(*widget)) return true;
            if (isIdleSwitch(static_cast<QKeyEvent&>(*event), *widget)) return true;
            if (isMeantForClosedBox(*widget, static_cast<QKeyEvent&>(*event))) return true;
            if (qobject_cast<QAbstractButton*>(widget)) ui::keepInput(false); // what it begins runs once
            return std::exchange(composedIn_, {}) == widget && isEscape(*event);
        case QEvent::MouseButtonPress:
            if (!syllable_.isEmpty())
                QGuiApplication::inputMethod()->commit(); // a table would leave it behind
            if (deaf_ && deaf_->isAncestorOf(widget)) deaf_.clear();
            if (!widget->isEnabled() && !qobject_cast<QAbstractButton*>(widget)) leaveBoxFor(*widget);
            return event->spontaneous() && qobject_cast<QAbstractButton*>(widget) && !mayPress(*widget);
        case QEvent::MouseButtonRelease: // a digit typed behind the others would leave most ranges
            if (auto* box = qobject_cast<QSpinBox*>(widget->parentWidget()); box && box->minimum() >= 0)
                if (box->hasFocus() && !box->findChild<QLineEdit*>()->hasSelectedText()) box->selectAll();
            return false;
        case QEvent::Close:
            if (!event->spontaneous() || finishBeforeLeaving(*widget)) return false;
            event->ignore();
            return true;
        default:
            return false;
        }
    }

  private:
    // Qt drops the digit that would leave the range, and 1 is taken for 15.
    static void tellRange(QSpinBox& box)
    {
        const auto tell = [&box] {
            ShowMsg(QString("%1부터 %2까지 입력할 수 있습니다.").arg(box.minimum()).arg(box.maximum()));
            box.selectAll();
        };
        connect(box.findChild<QLineEdit*>(), &QLineEdit::inputRejected, &box, tell, Qt::QueuedConnection);
    }

    // What is typed "into" a closed box must not reach the one that had the focus. A list keeps it, since
    // commands go by that, but takes no text until it is clicked or another key is pressed.
    void leaveBoxFor(const QWidget& closed)
    {
        QWidget* now = QApplication::focusWidget();
        if (now && now->inherits("QAbstractItemView")) deaf_ = now;
        if (!now || now == deaf_) return;
        QWidget* around = closed.parentWidget();
        while (around && (!around->isEnabled() || around->focusProxy()))
            around = around->parentWidget();
        if (around) around->setFocus(Qt::MouseFocusReason);
    }

    bool isMeantForClosedBox(const QWidget& focused, const QKeyEvent& key)
    {
        if (&focused != deaf_ || key.text().isEmpty() || !key.text().front().isPrint()) deaf_.clear();
        return !deaf_.isNull();
    }

    // When a click ends a syllable, Qt enters it, and a moment later IBus sends it once more, to whichever
    // box has the focus by then. One that is really typed again is composed first.
    bool isEcho(const QInputMethodEvent& input)
    {
        if (!input.preeditString().isEmpty()) taken_.clear();
        return !input.commitString().isEmpty() && std::exchange(taken_, {}) == input.commitString();
    }

    // Shift and Space switch between Hangul and Latin letters. Where no letters are typed they do nothing.
    static bool isIdleSwitch(const QKeyEvent& key, QWidget& focused)
    {
        if (key.keyCombination() != (Qt::SHIFT | Qt::Key_Space)) return false;
        QInputMethodQueryEvent query(Qt::ImEnabled | Qt::ImHints);
        QCoreApplication::sendEvent(&focused, &query);
        return !query.value(Qt::ImEnabled).toBool() ||
               (query.value(Qt::ImHints).toInt() & Qt::ImhHiddenText) || // a password got a blank
               focused.window()->windowType() == Qt::Popup; // a combo's entries call themselves editable
    }

    // A text takes Ctrl and a letter only where that is no shortcut: on X11 it would keep Ctrl+E.
    static bool isForCommands(const QKeyEvent& key)
    {
        return key.modifiers() == Qt::ControlModifier && key.key() <= Qt::Key_Z;
    }

    static bool isEscape(const QEvent& event)
    {
        return static_cast<const QKeyEvent&>(event).key() == Qt::Key_Escape;
    }

    void note(QWidget& box, const QInputMethodEvent& input)
    {
        if (!syllable_.isEmpty() && input.commitString() == syllable_ && input.preeditString().isEmpty())
            taken_ = syllable_;
        composing_ = &box;
        syllable_ = input.preeditString();
    }

    static bool mayPress(const QWidget& button)
    {
        ui::keepInput(false); // what the button begins runs once
        const bool takesFocus = (button.focusPolicy() & Qt::ClickFocus) != 0;
        if (!takesFocus && !button.property(finishesItself).toBool() && !finishTyping(*button.window()))
            return false;
        // A message about what was typed has taken the release: the button would stay down.
        return QGuiApplication::mouseButtons() != Qt::NoButton;
    }

    QPointer<QWidget> composing_;
    QPointer<QWidget> composedIn_; // since the last key that was no letter of a syllable
    QString syllable_, taken_;
    QPointer<QWidget> deaf_;
};

QPointer<Watch> watch;

bool finish(const QWidget& window, bool isLeaving)
{
    QGuiApplication::inputMethod()->commit();
    if (watch) watch->takeSyllable();
    if (QWidget* box = window.focusWidget()) box->setProperty(ui::isTaken, true);
    if (auto* box = qobject_cast<QAbstractSpinBox*>(window.focusWidget());
        box && !dynamic_cast<ui::HoldsTyping*>(box))
        box->interpretText();
    QList<QPointer<QWidget>> controls; // finishing one may remove others
    for (QWidget* child : window.findChildren<QWidget*>())
        if (const auto* holder = dynamic_cast<ui::HoldsTyping*>(child))
            if (child->window() == window.window() && (holder->writesAtOnce() || !isLeaving))
                controls += child;
    return std::ranges::all_of(controls, [](const QPointer<QWidget>& control) {
        return !control || dynamic_cast<ui::HoldsTyping&>(*control).finishTyping();
    });
}

} // namespace

bool finishTyping(const QWidget& window)
{
    const bool isTaken = finish(window, false);
    ui::keepInput(false); // the command that follows runs once
    return isTaken;
}

bool finishBeforeLeaving(const QWidget& window)
{
    return finish(window, true);
}

void ui::leaveTypingTo(QAbstractButton* button)
{
    button->setProperty(finishesItself, true);
}

void ui::watchTyping()
{
    if (!::watch) ::watch = new Watch(qApp);
}

void ui::typeOver(QLineEdit* box)
{
    watch(box, [box](QEvent& event) {
        const bool isClick =
            event.type() == QEvent::MouseButtonRelease || event.type() == QEvent::ContextMenu;
        if (isClick && !box->isModified()) box->selectAll();
        return false;
    });
}

std::optional<db::Decimal> ui::typedNumber(const QString& text)
{
    static const QRegularExpression form(R"(^-?(\d{0,18}|[1-9]\d{0,2}(,\d{3}){1,5})(\.\d{0,18})?$)");
    const QString number = text.trimmed();
    return form.match(number).hasMatch() ? db::Decimal::parse(number) : std::nullopt;
}

QTime ui::typedTime(const QString& text)
{
    static const QRegularExpression form(R"(^\s*(?|(\d\d?):(\d\d?)(?::(\d\d?))?|(\d\d)(\d\d)(\d\d)?)\s*$)");
    const auto parts = form.match(text);
    if (!parts.hasMatch()) return {};
    return {parts.captured(1).toInt(), parts.captured(2).toInt(), parts.captured(3).toInt()};
}
