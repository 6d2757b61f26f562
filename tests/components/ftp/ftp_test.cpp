#include "components/ftp_transfer.h"
#include "platform/ui/message.h"
#include "support/file_server.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QPlainTextEdit>
#include <QProgressBar>
#include <QPushButton>

using test::readFile, test::writeFile;

namespace {

class FtpTransfer : public testing::Test {
  protected:
    void SetUp() override
    {
        qputenv("ftp_proxy", "http://127.0.0.1:1"); // for the web
        QDir().mkpath(onServer("자료"));
        const FileServer access = server.access();
        ftp = {
            .Host = access.host, .Port = access.port, .Username = access.user, .Password = access.password};
        ftp.DelayTime = 1;
        ui::setMessageHandler([this](const QString& text, int) {
            messages += text;
            return 1;
        });
    }
    void TearDown() override { ui::setMessageHandler({}); }

    QString onServer(const QString& name) const { return server.path(name); }
    QString local(const QString& name) const { return folder.filePath(name); }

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

    QTemporaryDir folder;
    test::FtpServer server;
    TJovFTPSendRecv ftp;
    QStringList log, messages;
    QList<int> percents;
    int cancelAt = 0;
};

const QByteArray large = QByteArray("0123456789abcde\n").repeated(200'000);

} // namespace

TEST_F(FtpTransfer, ThereAndBackUnderAKoreanName)
{
    writeFile(local("공지.txt"), large);
    ASSERT_TRUE(execute(TJovFTPSendRecv::Send, local("공지.txt"), "자료\\공지 #1;50%.txt"));
    EXPECT_EQ(log, QString("FTP Connect\n연결되었음\n로그인\n연결 대기\n전송 시작\n쓰기 전송 작업 시작\n"
                           "쓰기 전송 작업 완료\n전송 작업 완료\n끊겼음\nFTP DisConnect\n전송 성공")
                       .split('\n'));
    EXPECT_EQ(QDir(onServer("자료")).entryList(QDir::Files), QStringList("공지 #1;50%.txt"));
    EXPECT_EQ(readFile(onServer("자료/공지 #1;50%.txt")), large);
    EXPECT_GT(percents.size(), 5);

    ASSERT_TRUE(execute(TJovFTPSendRecv::Receive, local("back.txt"), onServer("자료\\공지 #1;50%.txt")));
    EXPECT_EQ(log, QString("인터넷 열기 시도\n인터넷 열기 성공\n인터넷 연결 시도\n인터넷 연결 성공\n"
                           "경로 변경 시도\n경로 변경 성공\n파일 읽기\n파일 읽기 성공\n전송 시작\n전송 완료\n"
                           "파일 닫기\n연결 끊기\n인터넷 닫기\n전송 성공")
                       .split('\n'));
    EXPECT_EQ(readFile(local("back.txt")), large);
    EXPECT_GT(percents.size(), 5);
    EXPECT_EQ(percents.last(), 100);
}

TEST_F(FtpTransfer, ReplacesFilesAlsoInActiveModeAsTextOrEmpty)
{
    ftp.Passive = false;
    ftp.TransferType = ftASCII;
    writeFile(onServer("text"), "old");
    writeFile(local("text"), "one\ntwo\n");
    ASSERT_TRUE(execute(TJovFTPSendRecv::Send, local("text"), "text"));
    EXPECT_EQ(readFile(onServer("text")), "one\ntwo\n");
    writeFile(local("empty"), "");
    ASSERT_TRUE(execute(TJovFTPSendRecv::Send, local("empty"), "empty"));
    EXPECT_EQ(readFile(onServer("empty")), "");
    writeFile(local("empty"), "old");
    ASSERT_TRUE(execute(TJovFTPSendRecv::Receive, local("empty"), onServer("empty")));
    EXPECT_EQ(readFile(local("empty")), "");
}

TEST_F(FtpTransfer, ReplacesFilesOnAServerThatNeverRenames)
{
    server.configure("cmds_denied=RNFR");
    writeFile(onServer("replaced"), "old");
    writeFile(local("new"), "new");
    EXPECT_TRUE(execute(TJovFTPSendRecv::Send, local("new"), "replaced"));
    EXPECT_EQ(readFile(onServer("replaced")), "new");
    EXPECT_FALSE(QFile::exists(onServer("replaced.part")));
}

TEST_F(FtpTransfer, ACancelledTransferLeavesTheEarlierFile)
{
    ftp.DelayTime = 10;
    writeFile(local("large"), large);
    writeFile(onServer("kept"), "old");
    cancelAt = 10;
    EXPECT_FALSE(execute(TJovFTPSendRecv::Send, local("large"), "kept"));
    EXPECT_EQ(log.mid(log.size() - 2), (QStringList{"전송 취소", "전송 실패"}));
    EXPECT_EQ(readFile(onServer("kept")), "old");
    EXPECT_FALSE(QFile::exists(onServer("kept.part")));

    writeFile(onServer("large"), large);
    writeFile(local("kept"), "old");
    cancelAt = 10;
    EXPECT_FALSE(execute(TJovFTPSendRecv::Receive, local("kept"), onServer("large")));
    EXPECT_TRUE(log.contains("전송 취소"));
    EXPECT_LT(percents.last(), 100);
    EXPECT_EQ(readFile(local("kept")), "old");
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

    writeFile(local("some"), "text");
    EXPECT_FALSE(execute(TJovFTPSendRecv::Send, local("some"), "missing/x"));
    EXPECT_EQ(messages, QStringList("553 Could not create file."));
    EXPECT_FALSE(execute(TJovFTPSendRecv::Send, local("some"), "x\r\nDELE y"));
    ftp.Password = "wrong";
    messages.clear();
    EXPECT_FALSE(execute(TJovFTPSendRecv::Send, local("some"), "x"));
    EXPECT_EQ(messages, QStringList("530 Login incorrect."));
    server.stop();
    EXPECT_FALSE(execute(TJovFTPSendRecv::Receive, local("none"), "x"));
    EXPECT_EQ(log.mid(log.size() - 2), (QStringList{"인터넷 연결 실패", "전송 실패"}));
}
