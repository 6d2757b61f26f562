#pragma once
#include <QString>

// Business partners, found by a part of their name: the only one that matches, else the one that the user
// picks in a list that starts on `code`. Code and name are replaced only when one was chosen.

bool SelectPurchaseCompany(const QString& franchise, QString& code, QString& name);
bool SelectControlCenter(const QString& franchise, QString& code, QString& name);
// A store's own suppliers.
bool SearchClientCompany(const QString& store, QString& code, QString& name);

// A user of the franchise with that class, such as "MSTR". The list always opens, on `user`.
bool ShowFranStoreUserView(const QString& franchise, const QString& userClass, QString& user, QString& name);
