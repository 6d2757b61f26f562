#pragma once
#include "platform/db/session.h"

// The data module: the connections that the whole program shares.
class TDM : public QObject {
    Q_OBJECT
  public:
    static TDM& instance();

    db::Session NameServer; // the directory: who may log in, and where the own data lies
    db::Session
        ServerSession; // the own tenant's data; `directory.` and `message.` are reached through it too
};

// The session on which every screen works.
inline db::Session& tenant()
{
    return TDM::instance().ServerSession;
}

// Tries once to get a lost connection back and, unless `showMessage` is off, tells the user when it stays
// away.
bool IsServerConnected(bool showMessage = true);
