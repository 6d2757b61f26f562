#pragma once
#include "platform/net/mail.h"

// A mail server of the service that may still send today; the mail is counted. "" when there is none.
QString GetEmailServerIdx();

// Both tell the user why a mail didn't go. Recipients are addresses between commas.
bool SendMailSmtp(const net::Mail& mail);
bool SendMailViaErpServer(const QString& senderName, const QString& recipients, const QString& subject,
                          const QString& body);
