#pragma once
#include <QString>

// To whom something is sent: one of the saved groups of stores, or stores ticked in the selection list.
// Returns the key of the group, or "DIRECT_SELECTED" for the ticked ones, as store_select_gen takes it; ""
// for neither.
QString ShowStoreGroupPicker(const QString& list);
