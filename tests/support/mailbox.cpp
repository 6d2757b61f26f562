#include "support/mailbox.h"

#include <QRegularExpression>

namespace test {

// Put together from its encoded words.
static QString headerOf(const QByteArray& mail, const QString& name)
{
    QString header = QString::fromUtf8(mail.left(mail.indexOf("\r\n\r\n"))).replace("?=\r\n =?", "?==?");
    const QRegularExpression word(R"(=\?UTF-8\?B\?([^?]*)\?=)");
    for (auto match = word.match(header); match.hasMatch(); match = word.match(header))
        header.replace(match.capturedStart(), match.capturedLength(),
                       QString::fromUtf8(QByteArray::fromBase64(match.captured(1).toLatin1())));
    return QRegularExpression('\n' + name + ": ([^\r]*)").match(header).captured(1);
}

Mailbox::Mailbox(const Database& database)
{
    database.owner()->exec(R"(
        with others as (delete from directory.ecm_email_server)
        insert into directory.ecm_email_server
            (email_server_idx, host_name, port_no, user_id, user_name, user_password)
        values (:key, '127.0.0.1', :port, 'erp@example.kr', 'erp', '비밀'))",
                           {{"key", QString::number(port())}, {"port", port()}});
}

QList<Mailbox::Mail> Mailbox::mails() const
{
    const std::lock_guard lock(mutex_);
    return mails_;
}

void Mailbox::serve(QTcpSocket& socket)
{
    if (isStopped_) return;
    const auto ask = [&](const QByteArray& question, const QByteArray& end = "\r\n") {
        socket.write(question + "\r\n");
        return readUntil(socket, end);
    };
    Mail mail;
    bool isKnown = false;
    QThread::msleep(delay);
    QByteArray answer = "220 ready";
    for (QByteArray line; !(line = ask(answer)).isEmpty();) {
        const QString address = QString::fromUtf8(line).section(QRegularExpression("[<>]"), 1, 1);
        answer = "250 fine";
        if (line.startsWith("EHLO")) {
            answer = "250-here\r\n250 AUTH CRAM-MD5 LOGIN";
        } else if (line.startsWith("AUTH")) {
            const QByteArray login = QByteArray::fromBase64(ask("334 VXNlcm5hbWU6"));
            isKnown = QByteArray::fromBase64(ask("334 UGFzc3dvcmQ6")) == "비밀" && login == "erp";
            answer = isKnown ? "235 welcome" : "535 who are you";
        } else if (line.startsWith("MAIL")) {
            mail = {.sender = address};
            if (!isKnown) answer = "530 log in first";
        } else if (line.startsWith("RCPT")) {
            mail.recipients += address;
            if (address.startsWith("full@")) answer = "452-" + address.toUtf8() + "\r\n452 is full";
        } else if (line.startsWith("DATA")) {
            mail.raw = ask("354 go on", "\r\n.\r\n");
            QThread::msleep(delay);
            mail.from = headerOf(mail.raw, "From");
            mail.subject = headerOf(mail.raw, "Subject");
            mail.text = QString::fromUtf8(QByteArray::fromBase64(mail.raw.mid(mail.raw.indexOf("\r\n\r\n"))));
            const std::lock_guard lock(mutex_);
            mails_ += mail;
        } else if (line.startsWith("QUIT")) {
            answer = "221 bye";
        }
    }
}

} // namespace test
