#pragma once
#include <QWidget>

namespace ui {

// A Wayland desktop shows X11 windows too, and they serve better here. Before the application object is made.
void preferX11();

// The window that its user works in, for what opens over it. Qt knows of none for a moment after a dialog has
// closed, and while another program is in front.
void watchWindows();
QWidget* windowInUse();
// Qt keeps the keys of its user from such a window, but input methods hand them on there until the dialog has
// the keyboard.
bool isBehindDialog(const QWidget& widget);

// An X11 desktop pings the windows that offer to answer, and calls those "not responding" that are late. The
// answer needs the event loop; while that may not run, the offer is taken back.
void offerPings(bool on);

// Asks the desktop to bring a window of these processes to the front. False where it knows none.
bool bringToFront(const QList<int>& processes);

// Hands a file to the desktop's program for its kind. False where there is none.
bool openFile(const QString& path);

} // namespace ui
