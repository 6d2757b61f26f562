#pragma once
#include <QScrollArea>

namespace ui {

// Where a window may lie: its screen without the task bar, and without the room of its own frame and title.
QRect roomFor(const QWidget& window);

// An area as large as its content where there is room; else it scrolls.
QScrollArea* scrolling(QWidget& content);

// In place of `resize` for a window or dialog. It opens so large, or wider where its grids have more columns
// than that shows, and never larger than its screen: a dialog that needs more height scrolls.
void sizeWindow(QWidget& window, QSize size);

} // namespace ui
