#pragma once

class QEvent;
class QWidget;

// In a box for a number, what is typed replaces it, unless the user has clicked into it or goes on in it.
namespace ui {

bool isForNumbers(const QWidget* widget);

// Called with each event of such a box before the box gets it.
void selectNumber(QWidget& box, const QEvent& event);

// The property of a box whose text a command has taken: what is typed after its message replaces a number.
inline constexpr auto isTaken = "isTaken";

} // namespace ui
