#pragma once
#include <functional>
#include <QString>

// The one message box of the program. Kind 2 asks (OK and Cancel), every other kind informs. Returns 1 for
// OK.
int ShowMsg(const QString& text, int kind = 1);

namespace ui {

// Takes the place of the box, so that a test can read and answer what the user would see.
using MessageHandler = std::function<int(const QString& text, int kind)>;
void setMessageHandler(MessageHandler handler);

} // namespace ui
