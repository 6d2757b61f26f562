#pragma once
#include <QList>
#include <QString>

namespace ui {

// An X11 desktop pings the windows that offer to answer, and calls those "not responding" that are late. The
// answer needs the event loop; while that may not run, the offer is taken back.
void offerPings(bool on);

// Asks the desktop to bring a window of these processes to the front. False where it knows none.
bool bringToFront(const QList<int>& processes);

// Hands a file to the desktop's program for its kind. False where there is none.
bool openFile(const QString& path);

} // namespace ui
