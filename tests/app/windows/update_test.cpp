#include "app/installation.h"
#include "app/main_window.h"
#include "common/authentication.h"
#include "common/dm.h"
#include "common/login.h"
#include "components/reg_edit.h"
#include "support/captions.h"
#include "support/dialog.h"
#include "support/file_server.h"
#include "support/program.h"

#include <gtest/gtest.h>
#include <QCloseEvent>
#include <QDialog>
#include <QLabel>
#include <QListWidget>
#include <QPlainTextEdit>
#include <QSemaphore>
#include <QTest>
#include <QVersionNumber>

namespace {

constexpr auto versionFile = "Update/ERP/ErpV.inf", updaterCabinet = "Update/TarnUpdate/UpdateV.cab";
// Writes down how it was started, but for its version.
const QByteArray witness =
    "#!/bin/sh\n[ \"$*\" = --version ] && exit\necho \"started $*\" > told && mv told started\n";

QByteArray versionLine(int ahead)
{
    const auto running = QVersionNumber::fromString(GetAppVersion());
    return "#version=" + QByteArray::number(running.majorVersion() * 65536 + running.minorVersion() + ahead) +
           "\r\n";
}

class Update : public testing::Test {
  protected:
    Update()
    {
        useServer(files.access().webAddress);
        ProgramUpdate::patienceAtLogin = ProgramUpdate::patienceByHand = 600'000; // the machine may be busy
        maker->script(R"(
            insert into directory.erp_update (gubun, version) values ('1', '9.9');
            update directory.erp_update set version = version where gubun = '2'; -- it comes second now
            insert into directory.ess_upgrade (upgrade_type, upgrade_version, upgrade_title, upgrade_note, upgrade_create_date)
            values ('1', '9.9', '다른 프로그램', '', now() + interval '2 days'),
                   ('2', '9.9', '새 기능', '엑셀 출력', now() + interval '1 day'))");
    }
    static void useServer(const QString& address)
    {
        TDM::instance().IniInfo.WriteString("INSTALLATION", "UPDATE_ADDRESS", address);
    }
    void publish(const QString& name, const QByteArray& content) const
    {
        test::writeFile(files.path(name), content);
    }
    void vouchFor(const QString& name, const QByteArray& content) const
    {
        maker->exec(R"(insert into directory.erp_file_checksum values (:name, :sum)
                       on conflict (file_name) do update set sha256 = excluded.sha256)",
                    {{"name", name}, {"sum", test::sha256(content)}});
    }
    // A release for the program to install by itself; the checksum of the second file is that of `promised`.
    void publishRelease(const QByteArray& promised, const QByteArray& newProgram = witness) const
    {
        const QByteArray cabinet =
            test::cabinet({{QFileInfo(QCoreApplication::applicationFilePath()).fileName(), newProgram}});
        publish("new/Exe.Cab", cabinet);
        publish("new/notes.txt", "new");
        const QByteArray information = versionLine(1) + test::sha256(cabinet).toLatin1() + " Exe.Cab\n" +
                                       test::sha256(promised).toLatin1() + " /new/notes.txt\n";
        publish("new/info.inf", information);
        vouchFor("info.inf", information);
        maker->exec("update directory.erp_update set update_info_path = :path where gubun = '2'",
                    {{"path", files.access().webAddress + "/new/info.inf"}});
        test::writeFile(ownFile(), "old");
        QFile::setPermissions(ownFile(), QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    }
    QString ownFile() const
    {
        return program.folder.filePath(QFileInfo(QCoreApplication::applicationFilePath()).fileName());
    }
    QByteArray whatStarted(const QString& folder = ".") const
    {
        const QString file = program.folder.filePath(folder + "/started");
        EXPECT_TRUE(QTest::qWaitFor([&] { return QFile::exists(file); }, 120'000));
        return test::readFile(file).trimmed();
    }
    QString errorLog() const
    {
        QString text;
        for (const QFileInfo& file :
             QDir(program.folder.filePath("UpdateErrLog")).entryInfoList({"*_POS.Log"}))
            text += QString::fromLocal8Bit(test::readFile(file.filePath()));
        return text;
    }
    void checkByHand() const { QTest::mouseClick(test::find(window, "UpgradeStatusPanel"), Qt::LeftButton); }

    test::Program program;
    test::Messages& messages = program.messages;
    std::unique_ptr<db::Session> maker = program.database.owner();
    test::FtpServer files;
    TfmMain window;
    struct Logout {
        ~Logout() { TByteLogin::instance().SetLoginState(false); }
    } logout;
};

} // namespace

TEST_F(Update, TheLastVersionLineCounts)
{
    const std::pair<QByteArray, int> cases[] = {{"x\n  " + versionLine(1), 1},
                                                {versionLine(0), 0},
                                                {versionLine(1) + versionLine(-1), 0},
                                                {"version=999999", 0}};
    for (const auto& [text, answer] : cases) {
        publish("v.inf", text);
        EXPECT_EQ(CheckUpdateNeeded(files.access().webAddress + "/v.inf", 120'000), answer)
            << text.constData();
    }
    EXPECT_EQ(errorLog(), "");
}

TEST_F(Update, AnUpdaterThatNobodyVouchesForIsNotStarted)
{
    publish(versionFile, versionLine(1));
    publish(updaterCabinet, test::cabinet({{"Tarn_Update.exe", witness}}));
    vouchFor("UpdateV.cab", "something else");
    checkByHand();
    EXPECT_TRUE(std::exchange(messages.texts, {}).last().contains("로그인 후"));
    EXPECT_TRUE(window.start({"HEAD", "demo"}));
    EXPECT_EQ(messages.texts,
              QStringList({"[ERROR] HTTP Exception 업데이트 진행 불가!\n관리자에게 문의하세요.",
                           "업데이트를 진행 할 수 없습니다.\nTarn_Update.exe 파일없음."}));
    EXPECT_TRUE(errorLog().contains("체크섬"));
}

TEST_F(Update, ANewerVersionStartsTheUpdaterAndEndsTheProgram)
{
    const TRkRegEdit shared; // where the updater reads what to replace
    for (const char* name : {"DAREVODU_PATH", "DAREVODU_FILE"})
        shared.ExecEraseValue(name);
    publish(versionFile, versionLine(0));
    EXPECT_TRUE(window.start({"HEAD", "demo"}));

    const QByteArray cabinet = test::cabinet({{"Tarn_Update.exe", witness}});
    publish(versionFile, versionLine(1));
    publish(updaterCabinet, cabinet);
    vouchFor("UpdateV.cab", cabinet);
    struct Work : Screen {
        void closeEvent(QCloseEvent* event) override { event->setAccepted(isSaved); }
        bool isSaved = false;
    };
    auto* work = static_cast<Work*>(openScreen("Work", [] { return new Work; }));
    messages.texts.clear();
    messages.answers = {2, 1, 1};
    for (int i = 0; i < 2; ++i) {
        checkByHand();
        EXPECT_TRUE(TByteLogin::instance().LoginState());
    }
    work->isSaved = true;
    checkByHand();
    EXPECT_EQ(messages.texts, QStringList(3, "업데이트 하시겠습니까?"));
    EXPECT_EQ(whatStarted(), "started ERP");
    EXPECT_FALSE(TByteLogin::instance().LoginState());
    EXPECT_EQ(shared.ExecReadString("DAREVODU_PATH") + '/' + shared.ExecReadString("DAREVODU_FILE"),
              QCoreApplication::applicationFilePath());

    QFile::remove(program.folder.filePath("started"));
    window.show(); // a window that was closed doesn't close again
    EXPECT_FALSE(window.start({"HEAD", "demo"}));
    EXPECT_EQ(whatStarted(), "started ERP");
    EXPECT_EQ(messages.texts.size(), 3);
}

TEST_F(Update, ASilentServerIsGivenUpAndWithoutAnAddressNobodyIsAsked)
{
    useServer({});
    ASSERT_TRUE(window.start({"HEAD", "demo"}));
    checkByHand();
    EXPECT_EQ(messages.last(), "업데이트 서버가 설정되지 않았습니다.\n관리자에게 문의하세요.");
    window.DoLogonLogoff();
    EXPECT_EQ(errorLog(), "");

    ProgramUpdate::patienceAtLogin = 200;
    QSemaphore end;
    const test::Server silent([&](QTcpSocket&) { end.acquire(); });
    useServer(silent.address({}));
    maker->exec("update directory.erp_update set update_info_path = :path",
                {{"path", silent.address("/a.inf")}});
    EXPECT_TRUE(window.start({"HEAD", "demo"}));
    end.release(10);
    EXPECT_EQ(errorLog().count("[ERROR] HTTPMethod Exception "), 1);
}

TEST_F(Update, WithoutTheVersionFileTheProgramReplacesItselfAndComesBackLoggedIn)
{
    publishRelease("new");
    test::whenDialogOpens([](QWidget& dialog) {
        EXPECT_FALSE(dialog.close());
        EXPECT_EQ(test::find<QPlainTextEdit>(dialog, "UpgradeNote")->toPlainText(),
                  "Version : 9.9\n\n제목 : 새 기능\n\n내용 : 엑셀 출력");
        test::picture(dialog, "upgrade");
        test::click(dialog, "BtnStart");
        EXPECT_EQ(test::find<QListWidget>(dialog, "ProgressList")->count(), 6);
    });
    EXPECT_FALSE(window.start({"HEAD", "demo"}));
    EXPECT_EQ(errorLog().count("[ERROR] 업데이트 체크 404 "), 1) << errorLog().toStdString();
    EXPECT_EQ(whatStarted(), "started");
    EXPECT_EQ(test::readFile(program.folder.filePath("notes.txt")), "new");
    EXPECT_EQ(TakeLoginAfterRestart(), QStringList({"HEAD", "demo"}));
}

TEST_F(Update, InformationThatNobodyVouchesForIsNotFollowed)
{
    publishRelease("new");
    const QPointer<QTimer> waiting = test::whenDialogOpens([](QWidget& dialog) {
        ADD_FAILURE() << "the update was offered";
        static_cast<QDialog&>(dialog).done(QDialog::Rejected);
    });
    for (const auto& [change, reason] :
         {std::pair("update directory.erp_file_checksum set sha256 = reverse(sha256)", "일치하지 않습니다"),
          std::pair("delete from directory.erp_file_checksum", "등록된 체크섬이 없습니다")}) {
        maker->exec(change);
        EXPECT_TRUE(window.start({"HEAD", "demo"}));
        EXPECT_TRUE(errorLog().contains(reason)) << errorLog().toStdString();
        window.DoLogonLogoff();
    }
    delete waiting;
}

TEST_F(Update, AfterADamagedFileTheOldProgramWorksOn)
{
    publishRelease("other");
    test::whenDialogOpens([](QWidget& dialog) {
        test::click(dialog, "BtnStart");
        EXPECT_TRUE(test::find(dialog, "TotalGauge")->isVisibleTo(&dialog));
        test::picture(dialog, "upgrade-failed");
        test::click(dialog, "BtnClose");
    });
    EXPECT_TRUE(window.start({"HEAD", "demo"}));
    EXPECT_TRUE(tenant().isOpen());
    EXPECT_EQ(TByteLogin::instance().Password, "demo") << "to be offered at the next login";
    EXPECT_TRUE(messages.last().contains("체크섬"));
    EXPECT_EQ(test::readFile(ownFile()), "old");

    // By hand the same files are offered, and the user is back after the same failure.
    messages.answers = {1};
    test::whenDialogOpens([](QWidget& dialog) {
        test::click(dialog, "BtnStart");
        test::click(dialog, "BtnClose");
    });
    checkByHand();
    EXPECT_TRUE(messages.texts.contains("업데이트 하시겠습니까?"));
    EXPECT_TRUE(tenant().isOpen());
}

TEST_F(Update, ACheckByHandSaysWhyThereIsNothingNew)
{
    publishRelease("new");
    publish("new/info.inf", versionLine(0));
    ASSERT_TRUE(window.start({"HEAD", "demo"}));
    publish("new/info.inf", versionLine(0));
    checkByHand();
    EXPECT_EQ(messages.last(), "최신 버젼을 사용하고 있습니다.");
    QFile::remove(files.path("new/info.inf"));
    checkByHand();
    EXPECT_EQ(messages.last(), "업데이트 서버에 연결할 수 없습니다.");
    maker->exec("update directory.erp_update set update_info_path = null");
    useServer("http://255.255.255.255"); // nobody can be there
    checkByHand();
    EXPECT_TRUE(errorLog().contains("port 8012")) << errorLog().toStdString(); // the usual place
}

TEST_F(Update, AProgramThatDoesNotStartHereReplacesNothing)
{
    publishRelease("new", "#!/bin/sh\necho libnew.so.9: missing >&2\nexit 127\n");
    test::whenDialogOpens([](QWidget& dialog) {
        test::click(dialog, "BtnStart");
        test::picture(dialog, "upgrade-refused");
        test::click(dialog, "BtnClose");
    });
    EXPECT_TRUE(window.start({"HEAD", "demo"}));
    EXPECT_TRUE(messages.last().contains("libnew.so.9")) << messages.last().toStdString();
    EXPECT_EQ(test::readFile(ownFile()), "old");
    EXPECT_FALSE(QFile::exists(program.folder.filePath("notes.txt")));
}

TEST_F(Update, AFailureAfterASwitchOfAccountsLeavesTheMemberLoggedIn)
{
    ASSERT_TRUE(window.start({"GROUP", "demo"}));
    publishRelease("other");
    const QString member = maker->value("select us_idx from directory.erp_user where us_code = 'MEMBER1'");
    test::inDialog(
        [&] {
            ReLoginAndOpen(member, {});
            QCoreApplication::processEvents();
        },
        [](QWidget& dialog) {
            test::click(dialog, "BtnStart");
            test::click(dialog, "BtnClose");
        });
    EXPECT_EQ(GetLoginUserIdx(), member);
    EXPECT_TRUE(tenant().isOpen());
}

TEST_F(Update, TheInformationAndItsFilesMayLieBehindALogin)
{
    publishRelease("new");
    const test::Server guarded([&](QTcpSocket& socket) {
        const QByteArray head = test::readUntil(socket, "\r\n\r\n");
        socket.write(head.contains("Basic " + QByteArray("maker:p@ss").toBase64())
                         ? "HTTP/1.0 200 OK\r\n\r\n" + test::readFile(files.path(head.split(' ')[1].mid(1)))
                         : QByteArray("HTTP/1.0 401 Unauthorized\r\n\r\n"));
    });
    maker->exec(
        "update directory.erp_update set update_info_path = :path, root_id = 'maker', root_pwd = 'p@ss'",
        {{"path", guarded.address("/new/info.inf")}});
    test::inDialog(
        [&] {
            window.start({"HEAD", "demo"});
        },
        [](QWidget& dialog) { test::click(dialog, "BtnStart"); });
    ASSERT_EQ(test::readFile(program.folder.filePath("notes.txt")), "new");
    EXPECT_EQ(whatStarted(), "started");
    TakeLoginAfterRestart();
}

TEST_F(Update, AReleaseIsAnnouncedOnceUntilACheckByHand)
{
    maker->exec("update directory.erp_update set version = '9.9'");
    publish(versionFile, versionLine(0));
    const auto announced = [&] {
        QString text;
        const QPointer<QTimer> waiting = test::whenDialogOpens([&](QWidget& box) {
            text = test::captioned(box) + '|' + test::find<QPlainTextEdit>(box, "EditNote")->toPlainText();
            test::picture(box, "release");
            box.close();
        });
        QMetaObject::invokeMethod(test::find<QTimer>(window, "CheckMessageTimer"), "timeout");
        delete waiting;
        return text;
    };
    const QString release = "현재버젼 " + GetAppVersion() + "|변경버젼 9.9|제목 새 기능|엑셀 출력";
    ASSERT_TRUE(window.start({"HEAD", "demo"}));
    EXPECT_EQ(announced(), release);
    window.DoLogonLogoff();
    ASSERT_TRUE(window.start({"CENTER1", "demo"}));
    EXPECT_EQ(announced(), "");
    checkByHand();
    EXPECT_EQ(messages.last(), "최신 버젼을 사용하고 있습니다.");
    EXPECT_FALSE(test::find(window, "UpgradeStatusPanel")->property("isAlert").toBool());
    EXPECT_EQ(announced(), release);
}

TEST_F(Update, TheKioskProgramIsInstalledWholeOrNotAtAll)
{
    useServer({});
    ASSERT_TRUE(window.start({"STORE1", "demo"}));
    const test::FileServers servers;
    const auto offer = [&](const QString& name, const QByteArray& cabinet) {
        test::writeFile(servers.programFile(name), cabinet);
        vouchFor(name, cabinet);
    };
    offer("VornaKioskExe.Cab", test::cabinet({{"VornaKiosk.exe.uTMP", witness}}));
    OpenKioskManager();
    EXPECT_EQ(messages.last(), "키오스크 관리 프로그램이 설치되지 않았습니다.");
    offer("VornaKioskDll.Cab", test::cabinet({{"kiosk.dll", "library"}}));
    OpenKioskManager();
    EXPECT_EQ(whatStarted("Kiosk"), "started STORE1 demo");
    EXPECT_EQ(test::readFile(program.folder.filePath("Kiosk/kiosk.dll")), "library");
}
