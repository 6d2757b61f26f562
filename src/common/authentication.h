#pragma once
#include "common/login.h"
#include "platform/db/session.h"

// Whom a login belongs to, and where that franchise's data lies.
struct Identity {
    LoginKind kind = LoginKind::None;
    QString id, user, name;
    QString franchise, store; // the store, centre or consignor
    QString title;            // of the main window
    db::Server server;
};

// Finds the directory: published at a configured address, or the program's own database. False, with a
// message, when it can't be reached.
bool PrepareNameServerSession();

// An installation that was never told of a server brings its own database, with a chain to try it on, and
// runs its jobs.
void StartOwnDatabase(); // in the background; the first login waits for it
void LeaveOwnDatabase(); // stops it unless another program still uses it

// Asks the directory. Nothing when the login is not known, or after a message why it may not be used.
// Throws db::Error when the directory can't answer.
std::optional<Identity> AuthenticateUser(const QString& id, const QString& password);

// Where the current login's data lies by now; nothing when the directory can't be reached or refuses the
// login. Says nothing.
std::optional<db::Server> FindTenantServer();

// The same for a user whom the current one may become without a password; ask before logging out.
std::optional<Identity> IdentifyUser(const QString& user);

// Logs out and in again as a user whom a link of the franchise group allows the current one to become; then
// opens the menu item.
void ReLoginAndOpen(const QString& user, const QString& menuItem);

// The record of a login: written at its start and completed at its end. An error stops neither.
void WriteLoginLog(bool loggedIn, const QString& key, const QString& user);
