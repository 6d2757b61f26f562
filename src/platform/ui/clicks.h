#pragma once

class QKeyEvent;
class QWidget;

namespace ui {

// From now on the second click of a double click reaches nothing when the first one has closed a dialog, or
// chosen in a popup: it was never meant for what lies below. And a key that is held down walks through lists,
// texts and numbers, but presses no button, runs no shortcut and answers no question.
// What arrived together with the answer to a dialog reaches nothing either: a program that stood still for a
// moment finds the answer and the next click at once, and the command that asked comes first.
void watchClicks();
// Its first repeats may be further presses that a remote desktop tells late: `isForSure` leaves them out.
bool isHeld(const QKeyEvent& key, bool isForSure = false);
// The current row of a list, or the current screen, has given way to another one: no button acts on that by
// the same double click, nor the one that has the keyboard by an Enter too many.
void rowIsGone(QWidget* button = nullptr);

} // namespace ui
