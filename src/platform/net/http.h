#pragma once
#include "platform/net/error.h"

#include <functional>
#include <optional>
#include <QByteArrayList>
#include <QString>

namespace net {

struct Request {
    QString address;
    std::optional<QByteArray> body = {}; // makes it a POST
    QByteArrayList headers = {};         // "Content-Type: application/json"
    QString user = {}, password = {};    // where the server wants a login
    int patience = 30;                   // seconds without a sign of the server
    int mostMilliseconds = 0;            // for all of it; 0: as long as it takes
    qint64 mostBytes = 200'000'000;
    std::function<void(qint64 done, qint64 total)> onProgress = {}; // the total is 0 while it is unknown
};

// The server has answered, but not with what was asked for.
struct Refused : Error {
    Refused(const char* reason, const QString& status) : Error(reason), status(status) {}
    QString status; // "404 Not Found"
};

// What was posted has left, but no whole answer came: the server may have acted on it.
struct Unanswered : Error {
    explicit Unanswered(const char* reason) : Error(reason) {}
};

// The answer to a web request, never from a cache. Throws Error for everything but success.
QByteArray fetch(const Request& request);

inline QByteArray get(const QString& address)
{
    return fetch({.address = address});
}

} // namespace net
