#pragma once
#include <QString>

// Limits what a user of head office sees to some brands or stores. `type` is the user's present limit
// (`us_ctrl_store_type`). True when another one was saved; ticks are kept in any case.
bool ShowUserVisibility(const QString& user, int type);
