#include "components/ftp_transfer.h"
#include "platform/ui/message.h"

#include <gtest/gtest.h>
#include <QPlainTextEdit>
#include <QProcess>
#include <QProgressBar>
#include <QPushButton>
#include <QTcpServer>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>

namespace {

int freePort()
{
    QTcpServer server;
    server.listen(QHostAddress::LocalHost);
    return server.serverPort();
}

void write(const QString& name, const QByteArray& content)
{
    QFile file(name);
    ASSERT_TRUE(file.open(QFile::WriteOnly));
    file.write(content);
}

QByteArray content(const QString& name)
{
    QFile file(name);
    return file.open(QFile::ReadOnly) ? file.readAll() : "no such file";
}

class FtpTransfer : public testing::Test {
  protected:
    // A server for one login, which sees the folder "server".
    static void SetUpTestSuite()
    {
        folder = std::make_unique<QTemporaryDir>();
        port = freePort();
        QDir(folder->path()).mkpath("server/자료");
        write(folder->filePath("passwords"), "secret\n");
        startServer();
    }
    static void startServer(const QString& furtherSettings = {})
    {
        write(folder->filePath("settings"), QString(R"(listen=YES
listen_address=127.0.0.1
listen_port=%1
background=NO
run_as_launching_user=YES
seccomp_sandbox=NO
isolate=NO
isolate_network=NO
connect_from_port_20=NO
anonymous_enable=YES
anon_root=%2/server
secure_email_list_enable=YES
email_password_file=%2/passwords
write_enable=YES
anon_upload_enable=YES
anon_other_write_enable=YES
anon_world_readable_only=NO
ascii_upload_enable=YES
%3
)")
                                                .arg(port)
                                                .arg(folder->path(), furtherSettings)
                                                .toUtf8());
        server = std::make_unique<QProcess>();
        server->start("vsftpd", {folder->filePath("settings")});
        QTcpSocket socket;
        for (int i = 0; i < 100 && socket.state() != QTcpSocket::ConnectedState; ++i) {
            socket.connectToHost("127.0.0.1", quint16(port));
            if (!socket.waitForConnected(100)) QTest::qWait(50);
        }
        ASSERT_EQ(socket.state(), QTcpSocket::ConnectedState) << "vsftpd does not start";
    }
    static void stopServer()
    {
        server->kill();
        server->waitForFinished();
    }
    static void TearDownTestSuite()
    {
        stopServer();
        server.reset();
        folder.reset();
    }

    void SetUp() override
    {
        ftp.Host = "127.0.0.1";
        ftp.Port = port;
        ftp.Username = "anonymous";
        ftp.Password = "secret";
        ftp.DelayTime = 1;
        ui::setMessageHandler([this](const QString& text, int) {
            messages += text;
            return 1;
        });
    }
    void TearDown() override { ui::setMessageHandler({}); }

    static QString onServer(const QString& name) { return folder->filePath("server/" + name); }
    static QString local(const QString& name) { return folder->filePath(name); }

    // Watches the window while it works, as a user would, and closes it after a failure.
    bool execute(TJovFTPSendRecv::Direction direction, const QString& localFile, const QString& remoteFile)
    {
        QTimer user;
        percents.clear();
        QObject::connect(&user, &QTimer::timeout, [&] {
            const QWidget* form = QApplication::activeModalWidget();
            if (!form) return;
            const int percent = form->findChild<QProgressBar*>("ProgressBar1")->value();
            if (percents.isEmpty() || percents.last() != percent) percents += percent;
            log = form->findChild<QPlainTextEdit*>("Memo")->toPlainText().split('\n');
            auto* button = form->findChild<QPushButton*>("BtnCancel");
            if (cancelAt && percent >= cancelAt) {
                cancelAt = 0;
                EXPECT_EQ(button->text(), "취소");
                button->click();
            } else if (log.last() == "전송 실패") {
                EXPECT_EQ(button->text(), "닫기");
                button->click();
            }
        });
        user.start(2);
        return ftp.Execute(direction, localFile, remoteFile);
    }

    inline static std::unique_ptr<QTemporaryDir> folder;
    inline static std::unique_ptr<QProcess> server;
    inline static int port = 0;

    TJovFTPSendRecv ftp;
    QStringList log, messages;
    QList<int> percents;
    int cancelAt = 0;
};

const QByteArray large = QByteArray("0123456789abcde\n").repeated(200'000);

} // namespace

TEST_F(FtpTransfer, ThereAndBackUnderAKoreanName)
{
    write(local("공지.txt"), large);
    ASSERT_TRUE(execute(TJovFTPSendRecv::Send, local("공지.txt"), "자료\\공지 #1;50%.txt"));
    EXPECT_EQ(log, QString("FTP Connect\n연결되었음\n로그인\n연결 대기\n전송 시작\n쓰기 전송 작업 시작\n"
                           "쓰기 전송 작업 완료\n전송 작업 완료\n끊겼음\nFTP DisConnect\n전송 성공")
                       .split('\n'));
    EXPECT_EQ(QDir(onServer("자료")).entryList(QDir::Files), QStringList("공지 #1;50%.txt"));
    EXPECT_EQ(content(onServer("자료/공지 #1;50%.txt")), large);
    EXPECT_GT(percents.size(), 5);

    ASSERT_TRUE(execute(TJovFTPSendRecv::Receive, local("back.txt"), onServer("자료\\공지 #1;50%.txt")));
    EXPECT_EQ(log, QString("인터넷 열기 시도\n인터넷 열기 성공\n인터넷 연결 시도\n인터넷 연결 성공\n"
                           "경로 변경 시도\n경로 변경 성공\n파일 읽기\n파일 읽기 성공\n전송 시작\n전송 완료\n"
                           "파일 닫기\n연결 끊기\n인터넷 닫기\n전송 성공")
                       .split('\n'));
    EXPECT_EQ(content(local("back.txt")), large);
    EXPECT_GT(percents.size(), 5);
    EXPECT_EQ(percents.last(), 100);
}

TEST_F(FtpTransfer, ReplacesFilesAlsoInActiveModeAsTextOrEmpty)
{
    ftp.Passive = false;
    ftp.TransferType = ftASCII;
    write(onServer("text"), "old");
    write(local("text"), "one\ntwo\n");
    ASSERT_TRUE(execute(TJovFTPSendRecv::Send, local("text"), "text"));
    EXPECT_EQ(content(onServer("text")), "one\ntwo\n");
    write(local("empty"), "");
    ASSERT_TRUE(execute(TJovFTPSendRecv::Send, local("empty"), "empty"));
    EXPECT_EQ(content(onServer("empty")), "");
    write(local("empty"), "old");
    ASSERT_TRUE(execute(TJovFTPSendRecv::Receive, local("empty"), onServer("empty")));
    EXPECT_EQ(content(local("empty")), "");
}

TEST_F(FtpTransfer, ReplacesFilesOnAServerThatNeverRenames)
{
    stopServer();
    startServer("cmds_denied=RNFR");
    write(onServer("replaced"), "old");
    write(local("new"), "new");
    EXPECT_TRUE(execute(TJovFTPSendRecv::Send, local("new"), "replaced"));
    EXPECT_EQ(content(onServer("replaced")), "new");
    EXPECT_FALSE(QFile::exists(onServer("replaced.part")));
    stopServer();
    startServer();
}

TEST_F(FtpTransfer, ACancelledTransferLeavesTheEarlierFile)
{
    ftp.DelayTime = 10;
    write(local("large"), large);
    write(onServer("kept"), "old");
    cancelAt = 10;
    EXPECT_FALSE(execute(TJovFTPSendRecv::Send, local("large"), "kept"));
    EXPECT_EQ(log.mid(log.size() - 2), (QStringList{"전송 취소", "전송 실패"}));
    EXPECT_EQ(content(onServer("kept")), "old");
    EXPECT_FALSE(QFile::exists(onServer("kept.part")));

    write(onServer("large"), large);
    write(local("kept"), "old");
    cancelAt = 10;
    EXPECT_FALSE(execute(TJovFTPSendRecv::Receive, local("kept"), onServer("large")));
    EXPECT_TRUE(log.contains("전송 취소"));
    EXPECT_LT(percents.last(), 100);
    EXPECT_EQ(content(local("kept")), "old");
    EXPECT_TRUE(messages.isEmpty());
}

TEST_F(FtpTransfer, FailuresAreTold)
{
    EXPECT_FALSE(execute(TJovFTPSendRecv::Receive, local("none"), "/missing.txt"));
    EXPECT_EQ(log.mid(log.size() - 2), (QStringList{"/missing.txt 파일이 없습니다.", "전송 실패"}));
    EXPECT_FALSE(QFile::exists(local("none")));
    EXPECT_FALSE(execute(TJovFTPSendRecv::Send, "", "x"));
    EXPECT_EQ(log, (QStringList{"파일명이 없습니다.", "전송 실패"}));
    EXPECT_FALSE(execute(TJovFTPSendRecv::Send, local("none"), "x"));
    EXPECT_EQ(log, (QStringList{"파일이 존재하지 않습니다.", "전송 실패"}));
    EXPECT_TRUE(messages.isEmpty());

    write(local("some"), "text");
    EXPECT_FALSE(execute(TJovFTPSendRecv::Send, local("some"), "missing/x"));
    EXPECT_EQ(messages, QStringList("553 Could not create file."));
    EXPECT_FALSE(execute(TJovFTPSendRecv::Send, local("some"), "x\r\nDELE y"));
    ftp.Password = "wrong";
    messages.clear();
    EXPECT_FALSE(execute(TJovFTPSendRecv::Send, local("some"), "x"));
    EXPECT_EQ(messages, QStringList("530 Login incorrect."));
    ftp.Port = freePort();
    EXPECT_FALSE(execute(TJovFTPSendRecv::Receive, local("none"), "x"));
    EXPECT_EQ(log.mid(log.size() - 2), (QStringList{"인터넷 연결 실패", "전송 실패"}));
}
