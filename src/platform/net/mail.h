#pragma once
#include "platform/net/error.h"

#include <QStringList>

namespace net {

struct Mail {
    QString host;
    int port = 25;
    QString login, password;
    QString senderName, senderAddress;
    QStringList recipients; // addresses
    QString subject, text;
};

// Hands a mail to an SMTP server. Throws Error when the server does not take it for all recipients.
void send(const Mail& mail);

} // namespace net
