#include "platform/net/http.h"
#include "platform/net/mail.h"
#include "platform/waiting.h"
#include "support/server.h"

#include <gmock/gmock.h>
#include <QCoreApplication>
#include <QProcess>
#include <QRegularExpression>
#include <QSslKey>
#include <QSslServer>
#include <QTemporaryDir>
#include <QThread>

using test::Server, testing::HasSubstr;

namespace {

QByteArray readUntil(QTcpSocket& socket, const QByteArray& end)
{
    QByteArray text;
    while (!text.endsWith(end) && (socket.bytesAvailable() || socket.waitForReadyRead(5000)))
        text += socket.read(1);
    return text;
}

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
        QThread::msleep(300);
        serveWeb(socket);
    });
    int turns = 0;
    waiting::setWay([&](const waiting::Sleep& sleep) {
        while (!sleep(20))
            ++turns;
    });
    net::get(server.address("/"));
    waiting::setWay({});
    EXPECT_GT(turns, 5);
}

TEST(Http, FailsClearly)
{
    const Server server(serveWeb);
    EXPECT_THAT(errorOf([&] { net::get(server.address("/none")); }), HasSubstr("404"));
    EXPECT_THAT(errorOf([&] { net::get(server.address("/moved")); }), HasSubstr("not supported"));
    EXPECT_THAT(errorOf([&] { net::get("file:///etc/hostname"); }), HasSubstr("not supported"));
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

TEST(Mail, ReachesAllRecipients)
{
    QByteArray session, content;
    const Server server([&](QTcpSocket& socket) {
        socket.write("220 ready\r\n");
        for (QByteArray line; !(line = readUntil(socket, "\r\n")).isEmpty();) {
            session += line;
            if (line.startsWith("EHLO"))
                socket.write("250-here\r\n250 AUTH LOGIN\r\n");
            else if (line.startsWith("AUTH"))
                socket.write("334 VXNlcm5hbWU6\r\n");
            else if (line.startsWith("DATA")) {
                socket.write("354 go on\r\n");
                content = readUntil(socket, "\r\n.\r\n");
                socket.write("250 taken\r\n");
            } else if (line.startsWith(QByteArray("erp").toBase64()))
                socket.write("334 UGFzc3dvcmQ6\r\n");
            else if (line.startsWith(QByteArray("비밀").toBase64()))
                socket.write("235 welcome\r\n");
            else if (line.contains("full@"))
                socket.write("452 mailbox full\r\n");
            else
                socket.write("250 fine\r\n");
        }
    });
    net::Mail mail{.host = "127.0.0.1",
                   .port = server.port,
                   .login = "erp",
                   .password = "비밀",
                   .senderName = "강남점",
                   .senderAddress = "erp@example.kr",
                   .recipients = {"a@example.kr", " b@example.kr"},
                   .subject = QString("전표번호(1) ").repeated(10),
                   .text = "매 장 명 : 강남점\r.\r끝"};
    net::send(mail);
    for (const char* line :
         {"MAIL FROM:<erp@example.kr>", "RCPT TO:<a@example.kr>", "RCPT TO:<b@example.kr>"})
        EXPECT_THAT(session.toStdString(), HasSubstr(line));
    const qsizetype end = content.indexOf("\r\n\r\n");
    EXPECT_EQ(QByteArray::fromBase64(content.mid(end)), "매 장 명 : 강남점\r\n.\r\n끝");
    // Subject and sender, put together from their encoded words.
    QString header = QString::fromUtf8(content.left(end));
    for (const QString& line : header.split("\r\n"))
        EXPECT_LE(line.size(), 76);
    header.replace("?=\r\n =?", "?==?");
    const QRegularExpression word("=\\?UTF-8\\?B\\?([^?]*)\\?=");
    for (auto match = word.match(header); match.hasMatch(); match = word.match(header))
        header.replace(match.capturedStart(), match.capturedLength(),
                       QString::fromUtf8(QByteArray::fromBase64(match.captured(1).toLatin1())));
    EXPECT_TRUE(header.contains("Subject: " + mail.subject + "\r\n")) << header.toStdString();
    EXPECT_TRUE(header.contains("From: 강남점 <erp@example.kr>\r\n"));

    mail.recipients = {"a@example.kr", "full@example.kr"};
    EXPECT_THAT(errorOf([&] { net::send(mail); }), HasSubstr("452"));
    mail.recipients = {"a@example.kr\r\nDATA"};
    EXPECT_NE(errorOf([&] { net::send(mail); }), "");
}
