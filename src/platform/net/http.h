#pragma once
#include <QByteArray>
#include <QString>
#include <stdexcept>

namespace net {

class Error : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Fetches a web address, never from a cache. Throws Error for everything but success.
QByteArray get(const QString& address);

} // namespace net
