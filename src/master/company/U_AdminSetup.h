#pragma once
#include <QString>

// Withholds items of the main menu from a user: of head office or, with its key, of a store.
void ShowMenuRights(const QString& user, const QString& store = {});
