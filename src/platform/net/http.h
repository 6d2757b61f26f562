#pragma once
#include "platform/net/error.h"

#include <QByteArray>
#include <QString>

namespace net {

// Fetches a web address, never from a cache. Throws Error for everything but success.
QByteArray get(const QString& address);

} // namespace net
