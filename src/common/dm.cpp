#include "common/dm.h"

#include "platform/ui/message.h"

TDM& TDM::instance()
{
    static TDM module;
    return module;
}

bool TDM::ConnectNameServer()
{
    try {
        NameServer.open(DirectoryServer);
        return true;
    } catch (const db::Error& error) {
        qWarning("directory: %s", error.what());
        ShowMsg("서버 접속에 실패하였습니다.");
        return false;
    }
}

bool TDM::ConnectTenantServer()
{
    try {
        ServerSession.open(TenantServer);
        return true;
    } catch (const db::Error& error) {
        ShowMsg("서버 접속에 실패하였습니다.\r" + error.message());
        return false;
    }
}

QString GetInstallationSetting(const char* name, const QString& standard)
{
    return TDM::instance().IniInfo.ReadString("INSTALLATION", name, standard);
}

bool IsServerConnected(bool showMessage)
{
    db::Session& session = tenant();
    // The server may have gone since the last statement.
    if (session.isAlive()) return true;
    if (!session.server().user.isEmpty() && session.reopen()) return true;
    if (showMessage) ShowMsg("서버가 연결되지 않았습니다.");
    return false;
}

QDateTime GetServerDate()
{
    if (IsServerConnected(false)) return tenant().query("select sysdate() as now").first().time("now");
    return QDateTime::currentDateTime();
}
