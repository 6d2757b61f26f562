#include "jobs/run_mail.h"

#include "platform/net/json.h"

namespace jobs {

using net::Json;

namespace {

struct MailColumn {
    const char *field, *caption;
    int width;
    const char* alignment;
};
constexpr MailColumn columns[] = {
    {"reg_date", "주문일자", 78, "center"},  {"chulgo_date", "배송일자", 78, "center"},
    {"store_idx", "점포코드", 90, "center"}, {"store_nm", "점포명", 176, nullptr},
    {"biz_no", "사업자번호", 90, "center"},  {"barcode_no", "바코드", 116, "center"},
    {"jaje_name", "상품명", 0, nullptr},     {"unit_qty", "발주수량", 60, "right"}};

QString paragraph(const QString& text, const char* alignment)
{
    return (alignment ? QString("<p align=\"%1\">").arg(alignment) : "<p>") + text.toHtmlEscaped() + "</p>";
}

QString tableOf(const db::Rows& lines)
{
    QString html = R"(<div style="font-size:10pt; font-family:Gulim, sans-serif;">)"
                   R"(<table border="1" cellpadding="0" cellspacing="1"><thead><tr>)";
    for (const MailColumn& column : columns)
        html += (column.width ? QString("<th width=\"%1\">").arg(column.width) : "<th>") +
                paragraph(column.caption, "center") + "</th>";
    html += "</tr></thead><tbody>";
    for (const db::Row& line : lines) {
        html += "<tr>";
        for (const MailColumn& column : columns) {
            const bool isNumber = qstrcmp(column.field, "unit_qty") == 0;
            const QString text = isNumber ? line.decimal(column.field).toString(0) : line.text(column.field);
            html += "<td>" + paragraph(text, column.alignment) + "</td>";
        }
        html += "</tr>";
    }
    return html + "</tbody></table></div>";
}

// The run is marked before its mail leaves. Only where the service can't have got the request is the mark
// taken back: else the mail may have gone, and its recipient would deliver twice.
void sendWaiting(db::Session& session, const QString& run, const QString& webService)
{
    db::Transaction transaction(session);
    const db::Params key{{"run", run}};
    if (!session.exec(
            "update erp_send_email set send_date = sysdate() where send_idx = :run and send_date is null",
            key))
        return;
    if (session.value(R"(
            select octet_length(r::text) + sum(octet_length(l::text)) > 10000000
            from auto_confirm_run r join auto_confirm_line l using (send_idx) where send_idx = :run group by r)",
                      key) == "t") {
        transaction.commit();
        throw net::Error("it is too long for a mail");
    }
    const auto mail = readRunMail(session, run);
    if (!mail) return;
    transaction.commit();
    session.script("set lock_timeout = '10min'"); // what became of it is to be noted
    MailAnswer answer;
    try {
        answer = sendRunMail(*mail, webService);
    } catch (const net::Refused& refusal) {
        answer.message = refusal.status;
    } catch (const net::Unanswered& silence) {
        answer.message = silence.what();
    } catch (const net::Error&) {
        session.exec("update erp_send_email set send_date = null where send_idx = :run", key);
        throw;
    }
    if (!answer.isAccepted) throw net::Error("the mail wasn't accepted: " + answer.message.toStdString());
    session.exec("update erp_send_email set send_yn = 'Y' where send_idx = :run", key);
}

} // namespace

std::optional<RunMail> readRunMail(db::Session& session, const QString& sendIdx)
{
    const db::Params key{{"run", sendIdx}};
    const db::Rows runs = session.query("select * from auto_confirm_run where send_idx = :run", key);
    if (runs.isEmpty()) return {};
    const db::Row run = runs.first();
    return RunMail{.toEmail = run.text("to_email"),
                   .toName = run.text("to_name"),
                   .subject = run.text("send_subject"),
                   .contents = tableOf(session.query(
                       "select * from auto_confirm_line where send_idx = :run order by place", key)),
                   .cc = run.text("cc"),
                   .day = run.text("work_date")};
}

MailAnswer sendRunMail(const RunMail& mail, const QString& webService)
{
    const Json request = Json::object({{"toEmail", mail.toEmail},
                                       {"toName", mail.toName},
                                       {"subject", mail.subject},
                                       {"contents", mail.contents},
                                       {"cc", mail.cc}});
    const auto answer = net::fetchObject({.address = webService + "/MAIL/sendMail.asp",
                                          .body = request.text(),
                                          .headers = {"Content-Type: text/html"}});
    if (!answer || !answer->contains("Result")) return {};
    return {answer->value("Result").toString() == "success", answer->value("msg").toString()};
}

QStringList sendWaitingRunMails(db::Session& session, const QString& schema, const QString& webService)
{
    QStringList failures;
    try {
        const QString owner = session.value(
            "select viewowner from pg_views where (schemaname, viewname) = (:schema, 'auto_confirm_run')",
            {{"schema", schema}});
        if (owner.isEmpty()) return {};
        session.exec("select set_config('role', :owner, false), "
                     "set_config('search_path', quote_ident(:schema) || ', public', false)",
                     {{"owner", owner}, {"schema", schema}});
        for (const db::Row& run : session.query(R"(
                select send_idx from auto_confirm_run r
                where send_yn = 'N' and send_date is null and work_date >= to_char(current_date - 1, 'YYYY-MM-DD')
                  and franchise_idx in (select franchise_idx from auto_confirm_franchise)
                  and exists (select from auto_confirm_line l where l.send_idx = r.send_idx)
                order by send_idx limit 100)")) { // the next run of the jobs sends the others
            try {
                sendWaiting(session, run.text("send_idx"), webService);
            } catch (const net::Error& error) {
                if (failures.size() < 10)
                    failures += QString("%1, run %2: %3")
                                    .arg(schema, run.text("send_idx").left(20), error.what())
                                    .simplified();
            }
        }
    } catch (const db::ConnectionLost&) {
        throw;
    } catch (const std::exception& error) {
        failures += QString("%1, mail: %2").arg(schema, error.what()).left(1000).simplified();
    }
    return failures;
}

} // namespace jobs
