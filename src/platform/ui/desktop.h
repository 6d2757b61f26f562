#pragma once

namespace ui {

// An X11 desktop pings the windows that offer to answer, and calls those "not responding" that are late. The
// answer needs the event loop; while that may not run, the offer is taken back.
void offerPings(bool on);

} // namespace ui
