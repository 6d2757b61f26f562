#pragma once
#include <QKeySequence>

class QAbstractButton;

namespace ui {

// While the button is in view the key presses it, even one that the main window uses for something else.
void giveKey(QAbstractButton* button, const QKeySequence& key);

} // namespace ui
