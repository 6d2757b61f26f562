#include "platform/ui/number_box.h"

#include <QAbstractSpinBox>
#include <QDateTimeEdit>
#include <QFocusEvent>
#include <QKeyEvent>
#include <QVariant>

namespace ui {

bool isForNumbers(const QWidget* widget)
{
    if (qobject_cast<const QAbstractSpinBox*>(widget)) return !qobject_cast<const QDateTimeEdit*>(widget);
    return widget->inputMethodHints() & (Qt::ImhDigitsOnly | Qt::ImhFormattedNumbersOnly);
}

// Not the first digit of a telephone number or a time.
static bool isZero(const QWidget& box)
{
    const QVariant clean = box.property("cleanText"); // of a spin box, without its unit
    if (!clean.isValid() && (box.inputMethodHints() & Qt::ImhDigitsOnly)) return false;
    return (clean.isValid() ? clean : box.property("text")) == "0";
}

// A 0 is no beginning of a number: what is typed replaces it, wherever the caret stands.
static bool replacesZero(const QWidget& box, const QKeyEvent& key)
{
    const bool isTyped = !key.text().isEmpty() && key.text()[0].isPrint() && key.text() != ".";
    return isZero(box) && (isTyped || key.matches(QKeySequence::Paste));
}

void selectNumber(QWidget& box, const QEvent& event)
{
    constexpr auto goesOn = "goesOnAfterOtherWindows", isRest = "isRestOfNumber";
    bool selects = false;
    if (event.type() == QEvent::KeyPress) {
        const auto& key = static_cast<const QKeyEvent&>(event);
        // A 10 without its 1 becomes 20.
        if (key.key() == Qt::Key_Delete || key.key() == Qt::Key_Backspace)
            box.setProperty(isRest, !isZero(box));
        selects = replacesZero(box, key) && !box.property(isRest).toBool();
        box.setProperty(isTaken, key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter);
    } else if (event.type() == QEvent::FocusOut) {
        // After a message about it the number is typed again.
        const auto reason = static_cast<const QFocusEvent&>(event).reason();
        box.setProperty(goesOn, reason == Qt::ActiveWindowFocusReason && !box.property(isTaken).toBool());
    } else if (event.type() == QEvent::FocusIn) {
        box.setProperty(isRest, false);
        const auto reason = static_cast<const QFocusEvent&>(event).reason();
        selects = reason != Qt::MouseFocusReason && reason != Qt::PopupFocusReason &&
                  !(reason == Qt::ActiveWindowFocusReason && box.property(goesOn).toBool());
    }
    if (selects) QMetaObject::invokeMethod(&box, "selectAll");
}

} // namespace ui
