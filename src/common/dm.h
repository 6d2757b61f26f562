#pragma once
#include "components/ini_info.h"
#include "components/server_config.h"
#include "platform/db/session.h"

// The data module: the connections and settings that the whole program shares.
class TDM : public QObject {
    Q_OBJECT
  public:
    static TDM& instance();
    TDM();

    db::Session NameServer; // the directory: who may log in, and where the own data lies
    db::Session
        ServerSession; // the own tenant's data; `directory.` and `message.` are reached through it too
    db::Server DirectoryServer, TenantServer;

    TIniInfo IniInfo{"ServerConfig.Ini"}; // the settings of this installation
    TRkServerConfig NameServerConfig;     // where the directory is; empty when the program uses its own

    // Each opens its connection anew; false, with a message, when the server can't be reached.
    bool ConnectNameServer();
    bool ConnectTenantServer();
};

// What an installation brings along, in the section INSTALLATION of its settings: addresses and accounts of
// services, the password of new users.
QString GetInstallationSetting(const char* name, const QString& standard = {});

// Every statement of a screen may ask for `:franchise`, `:user`, `:own_store` (empty unless a store is logged
// in) and `:own_center` of the login, and for the factors of common/money.h.
std::optional<db::Value> valueOfLogin(const QByteArray& name);

// The session on which every screen works.
inline db::Session& tenant()
{
    return TDM::instance().ServerSession;
}

// Tries once to get a lost connection back and, unless `showMessage` is off, tells the user when it stays
// away. None comes back after a logout, or inside a transaction.
bool IsServerConnected(bool showMessage = true);
// The same for code that must not go on without it: throws db::ConnectionLost.
void requireServer();

// Tells the user of a failure, and the log all about it. A "%1" in the sentence becomes the error's first
// line.
void ShowFailure(const QString& sentence, const std::exception& error);

// The time of the database; without a connection the local one.
QDateTime GetServerDate();
