#include "common/dm.h"

#include "platform/ui/message.h"

#include <QElapsedTimer>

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
    static QElapsedTimer sinceFailure;
    const bool hasJustFailed = sinceFailure.isValid() && sinceFailure.elapsed() < 5000;
    db::Session& session = tenant();
    // The server may have gone since the last statement.
    bool isConnected = session.isAlive();
    // A screen asks many times while it opens, but waits only once for a server that doesn't answer.
    if (!isConnected && !session.server().user.isEmpty() && (showMessage || !hasJustFailed)) {
        isConnected = session.reopen();
        if (!isConnected) sinceFailure.start();
    }
    if (!isConnected && showMessage) ShowMsg("서버가 연결되지 않았습니다.");
    return isConnected;
}

QDateTime GetServerDate()
{
    if (IsServerConnected(false)) return tenant().query("select sysdate() as now").first().time("now");
    return QDateTime::currentDateTime();
}
