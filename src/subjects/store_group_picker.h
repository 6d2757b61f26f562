#pragma once
#include <functional>
#include <QString>

// To whom something is sent: one of the saved groups of stores, or stores ticked in the selection list.
// Returns the key of the group, or "DIRECT_SELECTED" for the ticked ones, as store_select_gen takes it; ""
// for neither.
QString ShowStoreGroupPicker(const QString& list);

// Lets the user `choose` on a new selection list (the answer as above), and gives the item with this key to
// those of the stores that the login may see. Tells its failures itself.
enum class Delivery { Notice = 1, ReceiptFooter, Image };
bool deliverToStores(Delivery kind, const QString& item,
                     const std::function<QString(const QString& list)>& choose = ShowStoreGroupPicker);
