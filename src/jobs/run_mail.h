#pragma once
#include "platform/db/session.h"

// The mail of a run of the automatic confirmation.
namespace jobs {

struct RunMail {
    QString toEmail, toName, subject, contents, cc;
    QString day;
};
std::optional<RunMail> readRunMail(db::Session& session, const QString& sendIdx);

struct MailAnswer {
    bool isAccepted = false;
    QString message; // of the service; empty when its answer couldn't be read
};
// Throws net::Error when the service can't be reached; net::Refused or net::Unanswered when it has the
// request.
MailAnswer sendRunMail(const RunMail& mail, const QString& webService);

// Sends the mails that wait in a schema since yesterday, and returns why some didn't go.
QStringList sendWaitingRunMails(db::Session& session, const QString& schema, const QString& webService);

} // namespace jobs
