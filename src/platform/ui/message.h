#pragma once
#include <functional>
#include <QString>

class QWidget;

// The one message box of the program. Kind 2 asks (OK and Cancel), every other kind informs. Returns 1 for
// OK.
int ShowMsg(const QString& text, int kind = 1);
// Asks before what was typed is given up. Enter keeps it.
bool mayGiveUp(const QString& question = "변경된 사항을 저장하지 않았습니다. 그래도 종료할까요?");
// The same where other rows would take its place.
bool mayReplaceWork();
// Says why not, and leads the user to the control that is wrong. Always false.
bool refuse(const QString& reason, QWidget* control = nullptr);

namespace ui {

// Takes the place of the box, so that a test can read and answer what the user would see.
using MessageHandler = std::function<int(const QString& text, int kind)>;
void setMessageHandler(MessageHandler handler);

} // namespace ui
