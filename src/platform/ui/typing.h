#pragma once
#include "platform/db/decimal.h"

#include <optional>
#include <QTime>

class QAbstractButton;
class QLineEdit;
class QWidget;

// What every command begins with: takes what is still being typed in a window, be it a syllable, a day or a
// cell. False when that was refused; the user knows why, and nothing should be saved.
bool finishTyping(const QWidget& window);
// The same before a window is closed or its changes are given up: only what would be written at once counts.
bool finishBeforeLeaving(const QWidget& window);

namespace ui {

// A control that holds back what is typed into it until it is left.
class HoldsTyping {
  public:
    // False when it was refused, and the user has been told.
    virtual bool finishTyping() = 0;
    virtual bool writesAtOnce() const { return false; }

  protected:
    ~HoldsTyping() = default;
};

// From now on typing is also finished by a click on a button that takes no focus, and by a window's cross.
void watchTyping();
// But not by this one, whose command sees to it.
void leaveTypingTo(QAbstractButton* button);

// The password that a box begins with gives way to what is typed: behind it nobody would see that.
void typeOver(QLineEdit* box);

// The number that somebody typed or pasted: " -1,250.5\n". Commas stand between thousands or not at all. How
// large, how fine and whether below 0 it may be is up to the caller.
std::optional<db::Decimal> typedNumber(const QString& text);
// "6:00", "0600" or "06:00:00"; invalid when it is no time.
QTime typedTime(const QString& text);

} // namespace ui
