#pragma once
#include <functional>
#include <QString>

class QWidget;

// The one message box of the program.
void ShowMsg(const QString& text);
// The same as a question. Enter agrees.
bool agrees(const QString& question);
// Warns of what the user may not expect, such as lost work. Enter declines.
bool insists(const QString& question);
// The same before what was typed is given up, or gives way to other rows.
bool mayGiveUp();
bool mayReplaceWork();
// Says why not, and leads the user to the control that is wrong. Always false.
bool refuse(const QString& reason, QWidget* control = nullptr);

namespace ui {

// Takes the place of the box, so that a test can read and answer what the user would see.
using MessageHandler = std::function<int(const QString& text, int kind)>;
void setMessageHandler(MessageHandler handler);

} // namespace ui
