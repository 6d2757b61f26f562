#pragma once
#include "platform/db/session.h"

namespace db {

inline constexpr auto owner = "darevodu_owner"; // of everything; nobody logs in with it
// What a login may do in the directory and the message service: see public/rights.sql.
inline constexpr auto program = "darevodu_program"; // tenants and the links of other servers
inline constexpr auto visitor = "darevodu_visitor"; // the program before anybody has logged in

// Roles belong to the whole server: another database may have brought them. True when it is new.
bool createRole(Session& session, const QString& name, const QByteArray& options);
bool createLogin(Session& session, const QString& name, const char* group = program);

void createDirectoryLogin(Session& session);
inline constexpr auto hideStatements = "alter role directory set track_activities = off";

// Returns the password. A login outlives its database, and nobody knows the password that it had there.
QString createTenantLogin(Session& session, const QString& tenant);
QString renewPassword(Session& session, const QString& login);

// Another database of this server that grants something to a role, or "".
QString otherDatabaseOf(Session& session, const QString& role);

// Takes back what a login has given itself.
void resetSettings(Session& session, const QString& login);

// A session outlives its password, and the right to connect. One that is changing its own login holds up
// whoever does the same.
void endSessions(Session& session, const QString& login = {});

} // namespace db
