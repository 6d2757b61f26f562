#pragma once
#include "common/files.h"
#include "support/files.h"
#include "support/server.h"

#include <atomic>
#include <QMap>
#include <QTemporaryDir>
#include <QTimer>

namespace test {

// Packed by another program.
QByteArray cabinet(const QMap<QString, QByteArray>& files);
QString sha256(const QByteArray& content);

// A real FTP server whose folder is also served over HTTP, on ports of its own.
class FtpServer {
  public:
    FtpServer();
    ~FtpServer();
    // Account, ports, and the folder of the login.
    ::FileServer access() const;
    QString path(const QString& name) const; // below that folder
    void configure(const QString& furtherSettings);
    // Both services hang up from now on.
    void stop() { isStopped_ = true; }

  private:
    void serveFtp(QTcpSocket& socket);
    void serveWeb(QTcpSocket& socket) const;

    QTemporaryDir folder_;
    std::atomic<bool> isStopped_ = false;
    QList<int> processes_;
    std::optional<Server> ftp_, web_;
};

// Both file servers of the installation while it lives; make it after a test::Program. It closes the window
// of a failed transfer, as a user would.
class FileServers : public FtpServer {
  public:
    FileServers();
    ~FileServers();
    // Where a stored name lies: for writeFile and readFile.
    QString programFile(QString name) const { return path("erp/" + name.replace('\\', '/')); }
    QString tillFile(QString name) const { return path(name.replace('\\', '/')); }

  private:
    QTemporaryDir settings_;
    QString earlierSettings_;
    QTimer user_;
};

} // namespace test
