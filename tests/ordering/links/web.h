#pragma once
#include "links_fixture.h"
#include "support/server.h"

#include <atomic>
#include <mutex>
#include <QJsonDocument>
#include <QJsonObject>
#include <QRegularExpression>
#include <QSemaphore>
#include <QTest>

// The maker's web services. The answer is found by the name of the page.
class Web {
  public:
    explicit Web(const QHash<QByteArray, QByteArray>& answers) : answers_(answers)
    {
        TDM::instance().IniInfo.WriteString("INSTALLATION", "WEB_SERVICE_ADDRESS", address());
    }
    QString address() const { return server_.address(""); }
    QStringList posted(const QByteArray& page) const
    {
        const std::lock_guard lock(mutex_);
        return posted_.value(page);
    }
    QSemaphore answering{1000};
    std::atomic<const char*> status = "200 OK"; // "": hangs up

  private:
    void serve(QTcpSocket& socket)
    {
        const QByteArray head = test::readUntil(socket, "\r\n\r\n"),
                         page = head.split(' ').value(1).split('/').last();
        const int length =
            QRegularExpression("content-length: (\\d+)").match(head.toLower()).captured(1).toInt();
        while (socket.bytesAvailable() < length && socket.waitForReadyRead()) {
        }
        {
            const std::lock_guard lock(mutex_);
            posted_[page] += socket.readAll();
        }
        answering.acquire();
        if (!*status) return;
        socket.write("HTTP/1.1 " + QByteArray(status) +
                     "\r\nContent-Type: text/html\r\nConnection: close\r\n\r\n" + answers_.value(page));
    }
    const QHash<QByteArray, QByteArray> answers_;
    mutable std::mutex mutex_;
    QHash<QByteArray, QStringList> posted_;
    test::Server server_{[this](QTcpSocket& socket) { serve(socket); }};
};

inline bool waitFor(const std::function<bool()>& condition)
{
    return QTest::qWaitFor(condition, 600'000);
}

inline QJsonObject objectOf(const QString& text)
{
    return QJsonDocument::fromJson(text.toUtf8()).object();
}
