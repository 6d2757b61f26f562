#include "common/dm.h"

#include "common/authentication.h"
#include "common/login.h"
#include "common/money.h"
#include "platform/ui/desktop.h"
#include "platform/ui/message.h"

#include <QDeadlineTimer>
#include <QElapsedTimer>
#include <QWidget>

TDM& TDM::instance()
{
    static TDM module;
    return module;
}

TDM::TDM()
{
    ServerSession.known = valueOfLogin;
}

std::optional<db::Value> valueOfLogin(const QByteArray& name)
{
    if (name == "franchise") return GetFranchiseIdx();
    if (name == "user") return GetLoginUserIdx();
    if (name == "own_store") return IsStoreLogin() ? GetStoreIdx() : QString();
    if (name == "own_center") return IsCenterLogin() ? GetCenterCode() : QString();
    if (name == "amounts") return int(IsMoneyShown(MoneyOf::StoreVouchers));
    if (name == "prices") return int(IsMoneyShown(MoneyOf::StoreLines));
    if (name == "purchase_prices") return int(IsMoneyShown(MoneyOf::Purchases));
    return {};
}

bool TDM::ConnectNameServer()
{
    try {
        NameServer.open(DirectoryServer);
        return true;
    } catch (const db::Error& error) {
        ShowFailure("서버 접속에 실패하였습니다.", error);
        return false;
    }
}

bool TDM::ConnectTenantServer()
{
    try {
        ServerSession.open(TenantServer);
        return true;
    } catch (const db::Error& error) {
        ShowFailure("서버 접속에 실패하였습니다.\r%1", error);
        return false;
    }
}

QString GetInstallationSetting(const char* name, const QString& standard)
{
    const QString value = TDM::instance().IniInfo.ReadString("INSTALLATION", name, standard);
    return value.isEmpty() ? standard : value; // who lists all settings leaves some empty
}

static bool reconnect(db::Session& session)
{
    const QDeadlineTimer patience(5000);
    if (session.reopen()) return true;
    // A server that answers may have got another password; one that doesn't is waited for only once.
    const auto server = patience.hasExpired() ? std::nullopt : FindTenantServer();
    if (!server) return false;
    TDM::instance().TenantServer = *server;
    try {
        session.open(*server);
        return true;
    } catch (const db::ConnectionLost&) {
        return false;
    }
}

bool IsServerConnected(bool showMessage)
{
    static QElapsedTimer sinceFailure;
    const bool hasJustFailed = sinceFailure.isValid() && sinceFailure.elapsed() < 5000;
    db::Session& session = tenant();
    // The server may have gone since the last statement.
    bool isConnected = session.isAlive();
    // A screen asks many times while it opens, but waits only once for a server that doesn't answer.
    if (!isConnected && !session.isInTransaction() && !session.server().user.isEmpty() &&
        (showMessage || !hasJustFailed)) {
        isConnected = reconnect(session);
        if (isConnected)
            sinceFailure.invalidate();
        else
            sinceFailure.start();
    }
    if (!isConnected && showMessage) ShowMsg("서버가 연결되지 않았습니다.");
    return isConnected;
}

void requireServer()
{
    if (!IsServerConnected(false)) throw db::ConnectionLost("not connected");
}

static QString firstLine(const std::exception& error)
{
    if (dynamic_cast<const std::logic_error*>(&error)) return {}; // for developers; it may quote a statement
    // Before the login it tells whoever looks after the server what is wrong.
    if (dynamic_cast<const db::ConnectionLost*>(&error) && TByteLogin::instance().LoginState())
        return "서버 연결이 끊어졌습니다.";
    constexpr int longest = 160;
    const QString line = QString::fromUtf8(error.what()).trimmed().section('\n', 0, 0).trimmed();
    return line.size() > longest ? line.first(longest) + "…" : line;
}

void ShowFailure(const QString& sentence, const std::exception& error)
{
    const QWidget* window = ui::windowInUse();
    qWarning("%s: %s", window ? qUtf8Printable(window->objectName()) : "failure", error.what());
    if (dynamic_cast<const db::CommitUnknown*>(&error))
        ShowMsg("서버 연결이 끊어져 저장 여부를 확인할 수 없습니다.\r다시 입력하기 전에 조회하여 확인해 "
                "주십시오.");
    else
        ShowMsg(QString(sentence).replace("%1", firstLine(error)).trimmed());
}

QDateTime GetServerDate()
{
    if (IsServerConnected(false)) return tenant().query("select sysdate() as now").first().time("now");
    return QDateTime::currentDateTime();
}
