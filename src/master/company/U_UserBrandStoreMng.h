#pragma once
#include <QString>

// Limits what a user of head office sees to some brands or stores. `type` is the user's present limit
// (`us_ctrl_store_type`). True when that or its ticks were changed.
bool ShowUserVisibility(const QString& user, int type);
