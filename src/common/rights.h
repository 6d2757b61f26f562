#pragma once
#include <QString>

// The login may use the back office at all: stores need a right of their own.
bool CheckErpPermission(bool showMessage);

// The goods, keys, staff and devices of a store, by default the own one, are kept here and not at its tills.
// Head office may always change them.
bool CheckErpMasterControl(const QString& store = {}, bool showMessage = true);

// The user has not been barred from the menu item.
bool IsMenuUsableForUser(const QString& menuItem);
// In upper case: the items withheld from a user of head office or of `store`, and all that lies below a
// withheld group.
QStringList WithheldMenuItems(const QString& user, const QString& store);

// The user looks after single brands, and searches only when one is chosen. Which stores a login may see is
// answered by the database: store_scope(:user, ...).
bool IsBrandManagedUser();

// The user has an account at the message service.
bool IsSmsRegistered();
