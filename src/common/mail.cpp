#include "common/mail.h"

#include "common/dm.h"
#include "common/lookups.h"
#include "platform/ui/desktop.h"
#include "platform/ui/message.h"

#include <QApplication>
#include <QDeadlineTimer>
#include <QDialog>
#include <QLabel>
#include <QRegularExpression>
#include <QScopeGuard>
#include <QVBoxLayout>
#include <QWindow>

QString GetEmailServerIdx()
{
    return LookupFieldValue("select directory.email_send_check()").trimmed();
}

bool SendMailSmtp(const net::Mail& mail)
{
    try {
        QApplication::setOverrideCursor(Qt::WaitCursor);
        const auto restore = qScopeGuard([] { QApplication::restoreOverrideCursor(); });
        net::send(mail);
        return true;
    } catch (const net::Error& error) {
        ShowMsg(QString("ERROR: ") + error.what());
        return false;
    }
}

bool SendMailViaErpServer(const QString& senderName, const QString& recipients, const QString& subject,
                          const QString& body)
{
    if (!IsServerConnected(false)) return refuse("서버접속에 실패하였습니다.");
    db::Rows servers;
    try {
        const QString key = GetEmailServerIdx();
        if (key.isEmpty())
            return refuse("DarevODU 일일 EMail 전송 제한이 초과되었거나,\r서버에 접속이 실패하였습니다.\r"
                          "잠시 후 재시도해주시기 바랍니다.");
        servers = tenant().query(R"(select host_name, port_no, user_name, user_password, user_id
            from directory.ecm_email_server where email_server_idx = :key)",
                                 {{"key", key}});
    } catch (const db::Error& error) {
        ShowFailure("DB 접근에 실패하였습니다.", error);
        return false;
    }
    if (servers.isEmpty()) return refuse("DarevODU 메일 서버 정보가 존재하지 않습니다.");

    QDialog progress(ui::windowInUse(), Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint);
    progress.setObjectName("EmailProcess");
    progress.setWindowTitle("Email 전송 (1분정도 소요됩니다)");
    auto* layout = new QVBoxLayout(&progress);
    layout->setContentsMargins(48, 16, 48, 132); // below the text the busy sign turns
    layout->addWidget(new QLabel(progress.windowTitle()));
    progress.show();
    // It stays empty unless the desktop has shown it before the program waits for the server.
    for (const QDeadlineTimer patience(500); !progress.windowHandle()->isExposed() && !patience.hasExpired();)
        QApplication::processEvents(QEventLoop::ExcludeUserInputEvents);

    const db::Row server = servers.first();
    return SendMailSmtp(
        {.host = server.text("host_name"),
         .port = server.integer("port_no"),
         .login = server.text("user_name"),
         .password = server.text("user_password"),
         .senderName = senderName,
         .senderAddress = server.text("user_id"),
         .recipients = recipients.trimmed().split(QRegularExpression(R"(\s*[,;]\s*)"), Qt::SkipEmptyParts),
         .subject = subject,
         .text = body});
}
