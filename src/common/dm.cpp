#include "common/dm.h"

#include "platform/ui/message.h"

TDM& TDM::instance()
{
    static TDM module;
    return module;
}

bool IsServerConnected(bool showMessage)
{
    db::Session& session = tenant();
    if (session.isOpen()) return true;
    if (!session.server().database.isEmpty() && session.reopen()) return true;
    if (showMessage) ShowMsg("서버가 연결되지 않았습니다.");
    return false;
}
