#include "components/browser.h"

#include <QDesktopServices>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTimer>
#include <QUrl>
#include <QUuid>

static QUrl webAddress(const QString& address)
{
    const QUrl url = QUrl::fromUserInput(address.trimmed());
    return url.scheme() == "http" || url.scheme() == "https" ? url : QUrl();
}

bool OpenUrlInExplorer(const QString& address)
{
    const QUrl url = webAddress(address);
    return url.isValid() && QDesktopServices::openUrl(url);
}

namespace {

// Hands one page to the browser of this machine, once.
class OnePage : public QTcpServer {
  public:
    explicit OnePage(const QByteArray& page) : page_(page)
    {
        listen(QHostAddress::LocalHost);
        QTimer::singleShot(60'000, this, &QObject::deleteLater);
        connect(this, &QTcpServer::newConnection, this, [this] {
            QTcpSocket* socket = nextPendingConnection();
            connect(socket, &QTcpSocket::readyRead, this, [this, socket] { answer(*socket); });
        });
    }
    QString address() const { return QString("http://127.0.0.1:%1/%2").arg(serverPort()).arg(secret_); }

  private:
    void answer(QTcpSocket& socket)
    {
        if (!socket.canReadLine()) return;
        const bool isExpected = socket.readLine().startsWith("GET /" + secret_.toLatin1() + ' ');
        socket.write(isExpected ? "HTTP/1.1 200 OK\r\nContent-Type: text/html; charset=utf-8\r\n"
                                  "Cache-Control: no-store\r\nConnection: close\r\n\r\n" +
                                      page_
                                : QByteArray("HTTP/1.1 404 Not Found\r\nConnection: close\r\n\r\n"));
        socket.disconnectFromHost();
        if (!isExpected) return;
        close();
        connect(&socket, &QTcpSocket::disconnected, this, &QObject::deleteLater);
    }

    const QByteArray page_;
    const QString secret_ = QUuid::createUuid().toString(QUuid::WithoutBraces);
};

} // namespace

bool PostInBrowser(const QString& address, const QList<std::pair<QString, QString>>& fields)
{
    if (!webAddress(address).isValid()) return false;
    QString page = "<!doctype html><form method='post' action=\"" + address.toHtmlEscaped() + "\">";
    for (const auto& [name, value] : fields)
        page += QString("<input type='hidden' name=\"%1\" value=\"%2\">")
                    .arg(name.toHtmlEscaped(), value.toHtmlEscaped());
    page += "</form><script>document.forms[0].submit()</script>";
    auto* server = new OnePage(page.toUtf8());
    if (OpenUrlInExplorer(server->address())) return true;
    delete server;
    return false;
}
