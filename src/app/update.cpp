#include "app/update.h"

#include "app/main_window.h"
#include "app/update_windows.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "components/reg_edit.h"
#include "platform/folders.h"
#include "platform/net/http.h"
#include "platform/secret.h"
#include "platform/ui/message.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QFileInfo>
#include <QProcess>
#include <QRegularExpression>
#include <QUrl>
#include <QVersionNumber>
#include <QWidget>

namespace {

constexpr auto versionFile = "/Update/ERP/ErpV.inf";
constexpr auto loginNeeded = "업데이트를 진행 할 수 없습니다.\r\n로그인 후 다시 시도해 주십시오.";

QString updateServer()
{
    const QString address = GetInstallationSetting("UPDATE_ADDRESS");
    return address.chopped(address.endsWith('/'));
}

// major * 65536 + minor: a third number makes no release to fetch.
qint64 numberOf(const QString& version)
{
    const auto parts = QVersionNumber::fromString(version);
    return parts.majorVersion() * 65536 + parts.minorVersion();
}

// A version file, or an information file: the same with a line "SHA-256 address" for each file.
struct Release {
    qint64 version = 0;
    QList<Download> files;

    bool isNewer() const { return version > numberOf(GetAppVersion()); }
};

Release parseRelease(const QString& address, const QByteArray& text)
{
    static const QRegularExpression fileLine(R"(^([0-9a-fA-F]{64})\s+(.+)$)");
    Release release;
    for (const QString& untrimmed : QString::fromUtf8(text).split('\n')) {
        const QString line = untrimmed.trimmed();
        if (line.startsWith("#version="))
            release.version = line.section('=', 1).toLongLong();
        else if (const QRegularExpressionMatch file = fileLine.match(line); file.hasMatch())
            release.files += Download{QUrl(address).resolved(file.captured(2)).toString(), file.captured(1)};
    }
    return release;
}

void WriteUpdateErrorLog(const QString& text)
{
    static QDateTime now; // it names the entry, so no two may share it
    now = std::max(QDateTime::currentDateTime(), now.addMSecs(1));
    TIniInfo log(now.toString("yyyyMMdd") + "_POS.Log");
    log.FilePath = workFolder("UpdateErrLog") + '/';
    log.WriteString(now.toString("yyyy-MM-dd hh:mm:ss.zzz"), "Log", text.trimmed());
}

void DownloadUpdateCab(const QString& address)
{
    try {
        InstallDownloads({{address}}, programFolder());
    } catch (const net::Error& error) {
        const QString failure = "[ERROR] HTTP Exception 업데이트 진행 불가!";
        WriteUpdateErrorLog(failure + ' ' + QString::fromUtf8(error.what()));
        ShowMsg(failure + "\r\n관리자에게 문의하세요.");
    }
}

// Where the information file lies, and the login for it and its files.
net::Request GetUpdateInfoPath()
{
    QUrl standard(updateServer());
    standard.setPort(8012);
    standard.setPath("/DarevODU/DarevODU1.inf");
    const db::Rows rows = readRowsToShow(
        "select update_info_path, root_id, root_pwd from directory.erp_update where gubun = '2'");
    if (rows.isEmpty()) return {.address = standard.toString()};
    const db::Row row = rows.first();
    const QString path = row.text("update_info_path");
    return {.address = path.isEmpty() ? standard.toString() : path,
            .user = row.text("root_id"),
            .password = row.text("root_pwd")};
}

// The files of a newer version; none where there is none. Nothing without information that can be trusted.
std::optional<QList<Download>> newerFiles(int milliseconds)
{
    try {
        net::Request information = GetUpdateInfoPath();
        information.mostMilliseconds = milliseconds;
        const QByteArray text = net::fetch(information);
        Release release = parseRelease(information.address, text);
        if (!release.isNewer()) return QList<Download>();
        requireTrusted(information.address, text);
        for (Download& file : release.files) {
            file.user = information.user;
            file.password = information.password;
        }
        return release.files;
    } catch (const std::runtime_error& error) {
        WriteUpdateErrorLog("[ERROR] 업데이트 정보 " + QString::fromUtf8(error.what()));
        return {};
    }
}

} // namespace

int CheckUpdateNeeded(const QString& address, int milliseconds)
{
    try {
        return parseRelease(address, net::fetch({.address = address, .mostMilliseconds = milliseconds}))
            .isNewer();
    } catch (const net::Refused& refusal) {
        WriteUpdateErrorLog("[ERROR] 업데이트 체크 " + refusal.status);
    } catch (const net::Error& error) {
        WriteUpdateErrorLog("[ERROR] HTTPMethod Exception " + QString::fromUtf8(error.what()));
    }
    return -1;
}

void KeepLoginForRestart(const QString& id, const QString& password)
{
    const TRkRegEdit registry;
    registry.ExecWriteString("LOGID", id);
    registry.ExecWriteString("LOGPW", protect(password));
}

QStringList TakeLoginAfterRestart()
{
    const TRkRegEdit registry;
    const QStringList kept{registry.ExecReadString("LOGID"), unprotect(registry.ExecReadString("LOGPW"))};
    for (const char* name : {"LOGID", "LOGPW"})
        registry.ExecEraseValue(name);
    return kept;
}

ProgramUpdate::ProgramUpdate(QWidget* window) : QObject(window), window_(window) {}

bool ProgramUpdate::CheckUpdateAtLogin()
{
    if (updateServer().isEmpty()) return false;
    const QDeadlineTimer deadline(patienceAtLogin);
    // A silent server leaves some time for the second.
    const int answer = CheckUpdateNeeded(updateServer() + versionFile, patienceAtLogin * 7 / 10);
    if (answer < 0)
        return upgradeItself(
            newerFiles(std::max(1, int(deadline.remainingTime()))).value_or(QList<Download>()));
    return answer == 1 && startUpdater();
}

void ProgramUpdate::CheckUpdateManually()
{
    if (updateServer().isEmpty())
        return ShowMsg("업데이트 서버가 설정되지 않았습니다.\r관리자에게 문의하세요.");
    int answer = CheckUpdateNeeded(updateServer() + versionFile, patienceByHand);
    std::optional<QList<Download>> files;
    if (answer < 0) {
        if (!TByteLogin::instance().LoginState()) return ShowMsg(loginNeeded); // which tells the address
        files = newerFiles(patienceByHand);
        if (files) answer = files->isEmpty() ? 0 : 1;
    }
    if (answer < 0) {
        ShowMsg("업데이트 서버에 연결할 수 없습니다.");
    } else if (answer == 0) {
        ShowMsg("최신 버젼을 사용하고 있습니다.");
        UpdateInfoPending = true;
        emit stateChanged(updateCheckCaption, false);
    } else if (agrees("업데이트 하시겠습니까?") && TfmMain::instance().CloseAllMdiChildren()) {
        files ? upgradeItself(*files) : startUpdater();
    }
}

void ProgramUpdate::announce(const QString& version, const QString& title, const QString& note)
{
    if (numberOf(version) <= numberOf(GetAppVersion())) return; // the check would find nothing
    emit stateChanged(updateCheckCaption, true);
    if (std::exchange(UpdateInfoPending, false)) ShowUpgradeInfoBox(window_, version, title, note);
}

bool ProgramUpdate::startUpdater()
{
    const QString updater = programFolder() + "/Tarn_Update.exe";
    if (!QFileInfo::exists(updater)) {
        // Without HTTPS its checksum is needed, which only a login can read.
        if (!TByteLogin::instance().LoginState() && QUrl(updateServer()).scheme() != "https") {
            ShowMsg(loginNeeded);
            return false;
        }
        DownloadUpdateCab(updateServer() + "/Update/TarnUpdate/UpdateV.cab");
    }
    if (!QFileInfo::exists(updater))
        ShowMsg("업데이트를 진행 할 수 없습니다.\r\nTarn_Update.exe 파일없음.");
    else if (!QProcess::startDetached(updater, {"ERP"}, programFolder()))
        ShowMsg("업데이트를 진행 할 수 없습니다.\r\nTarn_Update.exe 실행 실패.");
    else
        leave();
    return UpdateRestartPending;
}

bool ProgramUpdate::upgradeItself(const QList<Download>& files)
{
    if (files.isEmpty()) return false;

    // Both are gone afterwards: the window logs out, and moves the running program aside.
    const TByteLogin& login = TByteLogin::instance();
    const QString password = login.Password;
    const QString program =
        installedFolder() + '/' + QFileInfo(QCoreApplication::applicationFilePath()).fileName();
    emit stateChanged("업데이트", false);
    if (ShowUpgrade(window_, files)) {
        KeepLoginForRestart(login.Login, password);
        if (QProcess::startDetached(program, {}, installedFolder())) {
            leave();
            return true;
        }
        TakeLoginAfterRestart();
        ShowMsg("업데이트가 완료되었습니다.\r프로그램을 다시 시작해주십시오.");
    }
    return true;
}

void ProgramUpdate::leave()
{
    UpdateRestartPending = true;
    emit leaving();
}
