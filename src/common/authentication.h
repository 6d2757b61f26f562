#pragma once
#include "common/login.h"
#include "platform/db/session.h"

// Whom a login belongs to, and where that franchise's data lies.
struct Identity {
    LoginKind kind = LoginKind::None;
    QString user, name;
    QString franchise, store; // the store, centre or consignor
    QString caption;          // of the main window
    db::Server server;
};

// Finds the directory: published at a configured address, or the program's own database. False, with a
// message, when it can't be reached.
bool PrepareNameServerSession();

// Asks the directory. Nothing when the login is not known, or after a message why it may not be used.
std::optional<Identity> AuthenticateUser(const QString& id, const QString& password);

// The record of a login: written at its start and completed at its end. An error stops neither.
void WriteLoginLog(bool loggedIn, const QString& key, const QString& user);
