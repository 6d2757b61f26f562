#include "platform/net/http.h"
#include "platform/net/mail.h"
#include "platform/waiting.h"
#include "support/mailbox.h"

#include <gmock/gmock.h>
#include <QCoreApplication>
#include <QElapsedTimer>
#include <QProcess>
#include <QRegularExpression>
#include <QSslKey>
#include <QSslServer>
#include <QTemporaryDir>
#include <QThread>

using test::readUntil, test::Server, testing::HasSubstr;

namespace {

// Answers with the request itself.
void serveWeb(QTcpSocket& socket)
{
    QByteArray request = readUntil(socket, "\r\n\r\n");
    const auto length = QRegularExpression("Content-Length: (\\d+)").match(QString::fromUtf8(request));
    while (length.hasMatch() && request.size() < request.indexOf("\r\n\r\n") + 4 + length.captured(1).toInt())
        request += readUntil(socket, "}");
    if (request.startsWith("GET /slow")) QThread::sleep(3);
    QByteArray status = "200 OK";
    if (request.startsWith("GET /none")) status = "404 Not Found";
    if (request.startsWith("GET /moved")) status = "302 Found\r\nLocation: file:///etc/hostname";
    socket.write("HTTP/1.1 " + status + "\r\nContent-Length: " + QByteArray::number(request.size()) +
                 "\r\n\r\n" + request);
    socket.waitForBytesWritten();
}

std::string errorOf(const std::function<void()>& action)
{
    try {
        action();
    } catch (const net::Error& error) {
        return error.what();
    }
    return "";
}

// The longest that the windows stand still meanwhile, in milliseconds.
qint64 stillnessDuring(const std::function<void()>& action)
{
    qint64 longest = 0;
    QElapsedTimer sinceMoved;
    sinceMoved.start();
    waiting::setWay([&](const waiting::Sleep& sleep) {
        for (bool isDone = false; !isDone; longest = std::max(longest, sinceMoved.restart()))
            isDone = sleep(20);
    });
    action();
    waiting::setWay({});
    return std::max(longest, sinceMoved.elapsed());
}

} // namespace

TEST(Http, AsksAndSends)
{
    const Server server(serveWeb);
    EXPECT_THAT(net::get(server.address("/그림/a b.jpg")).toStdString(),
                testing::StartsWith("GET /%EA%B7%B8%EB%A6%BC/a%20b.jpg HTTP/1.1\r\n"));
    qint64 seen = 0;
    const QByteArray answer = net::fetch({.address = server.address("/send"),
                                          .body = R"({"a":"가"})",
                                          .headers = {"Content-Type: application/json"},
                                          .onProgress = [&](qint64 done, qint64) { seen = done; }});
    EXPECT_THAT(answer.toStdString(), testing::StartsWith("POST /send"));
    EXPECT_THAT(answer.toStdString(), HasSubstr("\r\nContent-Type: application/json\r\n"));
    EXPECT_TRUE(answer.endsWith("\r\n\r\n{\"a\":\"가\"}"));
    EXPECT_EQ(seen, answer.size());
}

TEST(Http, LetsTheWindowsLiveMeanwhile)
{
    const Server server([](QTcpSocket& socket) {
        QThread::msleep(1000);
        serveWeb(socket);
    });
    EXPECT_LT(stillnessDuring([&] { net::get(server.address("/")); }), 800);
}

TEST(Http, FailsClearly)
{
    const Server server(serveWeb);
    EXPECT_THAT(errorOf([&] { net::get(server.address("/none")); }), HasSubstr("404"));
    EXPECT_THAT(errorOf([&] { net::get(server.address("/moved")); }), HasSubstr("Protocol \"file\""));
    EXPECT_THAT(errorOf([&] { net::get("file:///etc/hostname"); }), HasSubstr("Protocol \"file\""));
    EXPECT_NE(errorOf([&] { net::get("http://127.0.0.1:1/"); }), "");
    EXPECT_NE(errorOf([&] { net::fetch({.address = server.address("/"), .mostBytes = 10}); }), "");
    EXPECT_THAT(errorOf([&] { net::fetch({.address = server.address("/slow"), .patience = 1}); }),
                HasSubstr("too slow"));
}

// A server that shows a certificate of its own making is not the one that was asked.
TEST(Http, ChecksCertificates)
{
    const QTemporaryDir folder;
    const QString key = folder.filePath("key"), certificate = folder.filePath("certificate");
    QProcess::execute("openssl",
                      {"req", "-x509", "-newkey", "rsa:2048", "-nodes", "-subj", "/CN=127.0.0.1", "-addext",
                       "subjectAltName=IP:127.0.0.1", "-keyout", key, "-out", certificate});
    QFile keyFile(key);
    ASSERT_TRUE(keyFile.open(QFile::ReadOnly)) << "openssl is missing";
    QSslConfiguration settings = QSslConfiguration::defaultConfiguration();
    settings.setPrivateKey(QSslKey(&keyFile, QSsl::Rsa));
    settings.setLocalCertificateChain(QSslCertificate::fromPath(certificate));
    QSslServer server;
    server.setSslConfiguration(settings);
    ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
    std::string error;
    const std::unique_ptr<QThread> client(QThread::create([&] {
        error = errorOf([&] { net::get(QString("https://127.0.0.1:%1/").arg(server.serverPort())); });
    }));
    client->start();
    while (!client->wait(10))
        QCoreApplication::processEvents();
    EXPECT_THAT(error, HasSubstr("certificate"));
}

class Mails : public testing::Test {
  protected:
    Mails() { qputenv("smtp_proxy", "http://127.0.0.1:1"); } // for the web
    test::Mailbox mailbox;
    net::Mail mail{.host = "127.0.0.1",
                   .port = mailbox.port(),
                   .login = "erp",
                   .password = "비밀",
                   .senderName = "강남점",
                   .senderAddress = "erp@example.kr",
                   .recipients = {"a@example.kr", " b@example.kr"},
                   .subject = QString("전표번호(1) ").repeated(10),
                   .text = "매 장 명 : 강남점\r.\r끝"};
};

TEST_F(Mails, ReachAllRecipientsAsTheyWereWritten)
{
    net::send(mail);
    ASSERT_EQ(mailbox.mails().size(), 1);
    const test::Mailbox::Mail arrived = mailbox.mails().first();
    EXPECT_EQ(arrived.sender, "erp@example.kr");
    EXPECT_EQ(arrived.recipients, QStringList({"a@example.kr", "b@example.kr"}));
    EXPECT_EQ(arrived.from, "강남점 <erp@example.kr>");
    EXPECT_EQ(arrived.subject, mail.subject);
    EXPECT_EQ(arrived.text, "매 장 명 : 강남점\r\n.\r\n끝");
    for (const QByteArray& line : arrived.raw.split('\n'))
        EXPECT_LE(line.trimmed().size(), 76);
}

TEST_F(Mails, LetTheWindowsLiveMeanwhile)
{
    mailbox.delay = 1100;
    EXPECT_LT(stillnessDuring([&] { net::send(mail); }), 800);
}

TEST_F(Mails, ThatAreRefusedNameTheirRecipient)
{
    for (const char* refused : {"full@example.kr", "a@example.kr\r\nDATA"}) {
        mail.recipients = {"a@example.kr", refused};
        EXPECT_THAT(errorOf([&] { net::send(mail); }), HasSubstr(refused));
    }
}
