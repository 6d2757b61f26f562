#pragma once
#include <functional>
#include <future>
#include <memory>
#include <QTcpServer>
#include <QTcpSocket>
#include <QThread>

namespace test {

// Less when the other side hangs up before.
inline QByteArray readUntil(QTcpSocket& socket, const QByteArray& end)
{
    QByteArray text;
    while (!text.endsWith(end) && (socket.bytesAvailable() || socket.waitForReadyRead()))
        text += socket.read(1);
    return text;
}

// A server on this machine that answers one connection after the other in a thread of its own.
class Server {
  public:
    explicit Server(std::function<void(QTcpSocket&)> serve)
    {
        std::promise<int> listening;
        thread_.reset(QThread::create([&listening, serve = std::move(serve)] {
            QTcpServer server;
            server.listen(QHostAddress::LocalHost);
            listening.set_value(server.serverPort());
            while (!QThread::currentThread()->isInterruptionRequested()) {
                if (!server.hasPendingConnections() && !server.waitForNewConnection(20)) continue;
                const std::unique_ptr<QTcpSocket> socket(server.nextPendingConnection());
                serve(*socket);
                socket->disconnectFromHost();
                if (socket->state() != QTcpSocket::UnconnectedState) socket->waitForDisconnected(1000);
            }
        }));
        thread_->start();
        port = listening.get_future().get();
    }
    ~Server()
    {
        thread_->requestInterruption();
        thread_->wait();
    }
    QString address(const QString& path) const
    {
        return QString("http://127.0.0.1:%1%2").arg(port).arg(path);
    }

    int port = 0;

  private:
    std::unique_ptr<QThread> thread_;
};

} // namespace test
