#pragma once
#include "platform/net/error.h"

#include <functional>
#include <memory>
#include <optional>
#include <QByteArray>
#include <QString>

class QIODevice;

namespace net {

class FtpStopped : public Error {
    using Error::Error;
};

struct FtpServer {
    QString host;
    int port = 21;
    QString user, password;
    bool passive = true;
};

// One connection to an FTP server. Each call returns when its work is done, or throws Error. Names travel
// in UTF-8; a path without a leading slash starts from the folder of the login.
class Ftp {
  public:
    // `idle` runs again and again while the server is waited for, so that windows live.
    Ftp(const FtpServer& server, std::function<void()> idle);
    ~Ftp();

    // Ends the running call by FtpStopped; for `idle` and what it lets happen.
    void stop();

    void connect(); // and log in
    void changeFolder(const QString& path);
    // Those that lead to a file, as far as the server allows it.
    void makeFoldersOf(const QString& path);
    void remove(const QString& path);
    // Nothing when there is no such file, -1 when the server doesn't tell.
    std::optional<qint64> size(const QString& path);

    void openFile(const QString& path);
    QByteArray read(); // the next piece of the opened file; empty at its end

    // Under its name the file appears only when it is whole; until then an earlier one stays.
    void upload(QIODevice& file, const QString& path, bool asText = false);

  private:
    struct Connection;
    std::unique_ptr<Connection> connection_;
};

} // namespace net
