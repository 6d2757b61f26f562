#pragma once
#include "support/database.h"
#include "support/server.h"

#include <atomic>
#include <mutex>

namespace test {

// An SMTP server for the login "erp" with the password "비밀". It has no room for mail to "full@…".
class Mailbox {
  public:
    struct Mail {
        QStringList recipients;
        QString sender; // the address of the envelope
        QString from, subject, text;
        QByteArray raw;
    };

    Mailbox() = default;
    // Entered there as the mail server of the service, with the sender "erp@example.kr".
    explicit Mailbox(const Database& database);

    int port() const { return server_.port; }
    QList<Mail> mails() const;
    void stop() { isStopped_ = true; } // it hangs up from now on
    std::atomic<int> delay = 0;        // milliseconds until it greets

  private:
    void serve(QTcpSocket& socket);

    mutable std::mutex mutex_;
    QList<Mail> mails_;
    std::atomic<bool> isStopped_ = false;
    Server server_{[this](QTcpSocket& socket) { serve(socket); }};
};

} // namespace test
