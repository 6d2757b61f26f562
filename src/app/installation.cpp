#include "app/installation.h"

#include "common/dm.h"
#include "common/files.h"
#include "common/login.h"
#include "common/switches.h"
#include "components/reg_edit.h"
#include "platform/folders.h"
#include "platform/processes.h"
#include "platform/ui/desktop.h"
#include "platform/ui/message.h"

#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QProcess>
#include <QStandardPaths>

void RegisterProgramPlace()
{
    const TRkRegEdit registry;
    registry.ExecWriteString("DAREVODU_PATH", QCoreApplication::applicationDirPath());
    registry.ExecWriteString("DAREVODU_FILE", QFileInfo(QCoreApplication::applicationFilePath()).fileName());
}

void InitMainFolders(const QString& title)
{
    const QString wanted = TDM::instance().IniInfo.ReadString("SETUP", "MAKE_SHORTCUTLINK", "TRUE");
    if (wanted.compare("TRUE", Qt::CaseInsensitive) == 0 && (IsStoreLogin() || !IsNoShortcutClient()))
        EnsureDesktopShortcut(title);

    for (const char* folder : {"Cert", "Excel", "Filter", "Report", "DownLoad"})
        workFolder(folder);
}

void EnsureDesktopShortcut(const QString& title)
{
    const QDir desktop(QStandardPaths::writableLocation(QStandardPaths::DesktopLocation));
    const QString program = QCoreApplication::applicationFilePath();
    for (const QFileInfo& file : desktop.entryInfoList(QDir::Files | QDir::Hidden | QDir::System))
        if (file.isSymLink() && QFileInfo(file.symLinkTarget()) == QFileInfo(program)) return;
    QString name = title;
    for (const char c : R"(\/:*?"<>|)")
        name.remove(QLatin1Char(c));
#ifdef Q_OS_WIN
    name += ".lnk";
#endif
    const QString shortcut = desktop.filePath(name);
    if (!QFile::exists(shortcut)) QFile::remove(shortcut); // it may lead to where the program was before
    if (desktop.exists()) QFile::link(program, shortcut);
}

static constexpr auto kioskProgram = "VornaKiosk.exe";

// Both cabinets or none: with the program alone in its place, the other half would never be fetched.
static void UpdateKioskProgram(const QDir& folder)
{
    try {
        if (!folder.exists(kioskProgram))
            InstallDownloads({{"VornaKioskExe.Cab"}, {"VornaKioskDll.Cab"}}, folder.path());
    } catch (const net::Error& error) {
        qWarning("kiosk program: %s", error.what());
    }
}

void OpenKioskManager()
{
    if (const QList<int> running = processesOf(kioskProgram); !running.isEmpty()) {
        if (!ui::bringToFront(running)) ShowMsg("키오스크 관리 프로그램이 이미 실행중입니다.");
        return;
    }
    const QString folder = programFolder() + "/Kiosk", program = folder + '/' + kioskProgram;
    UpdateKioskProgram(folder);
    if (!QFile::exists(program)) {
        ShowMsg("키오스크 관리 프로그램이 설치되지 않았습니다.");
        return;
    }
    const TByteLogin& login = TByteLogin::instance();
    const bool isKnown = !login.Login.isEmpty() && !login.Password.isEmpty();
    if (!QProcess::startDetached(program, isKnown ? QStringList{login.Login, login.Password} : QStringList(),
                                 folder))
        ShowMsg("작업에 실패하였습니다.");
}
