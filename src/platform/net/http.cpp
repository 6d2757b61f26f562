#include "platform/net/http.h"

#include "platform/net/transfer.h"

#include <QUrl>

namespace net {

namespace {

struct Answer {
    const Request& request;
    QByteArray body = {};
    QString status = {};
};

size_t takeHeader(char* data, size_t size, size_t count, Answer* answer)
{
    const QString line = QString::fromLatin1(data, qsizetype(size * count));
    if (line.startsWith("HTTP/")) answer->status = line.section(' ', 1).trimmed();
    return size * count;
}

size_t take(char* data, size_t size, size_t count, Answer* answer)
{
    const auto bytes = qsizetype(size * count);
    if (answer->body.size() + bytes > answer->request.mostBytes) return 0;
    answer->body.append(data, bytes);
    return size * count;
}

int report(Answer* answer, curl_off_t total, curl_off_t done, curl_off_t, curl_off_t)
{
    if (answer->request.onProgress) answer->request.onProgress(done, total);
    return 0;
}

} // namespace

QByteArray fetch(const Request& request)
{
    Answer answer{request};
    TextList headers;
    headers.append("Cache-Control: no-cache");
    for (const QByteArray& header : request.headers)
        headers.append(header);
    const QByteArray address = QUrl(request.address).toEncoded();
    Transfer transfer;
    transfer.set(CURLOPT_URL, address);
    transfer.set(CURLOPT_PROTOCOLS_STR, "http,https");
    transfer.set(CURLOPT_REDIR_PROTOCOLS_STR, address.startsWith("https:") ? "https" : "http,https");
    transfer.set(CURLOPT_FOLLOWLOCATION, 1);
    transfer.set(CURLOPT_MAXREDIRS, 10);
    transfer.set(CURLOPT_FAILONERROR, 1);
    transfer.set(CURLOPT_CONNECTTIMEOUT, 8);
    transfer.set(CURLOPT_LOW_SPEED_LIMIT, 1);
    transfer.set(CURLOPT_LOW_SPEED_TIME, request.patience);
    transfer.set(CURLOPT_TIMEOUT_MS, request.mostMilliseconds);
    if (!request.user.isEmpty()) {
        transfer.set(CURLOPT_USERNAME, request.user.toUtf8());
        transfer.set(CURLOPT_PASSWORD, request.password.toUtf8());
    }
    if (request.body) {
        transfer.set(CURLOPT_POSTFIELDSIZE, long(request.body->size()));
        transfer.set(CURLOPT_POSTFIELDS, *request.body);
    }
    transfer.set(CURLOPT_HTTPHEADER, headers.first);
    transfer.set(CURLOPT_WRITEFUNCTION, take);
    transfer.set(CURLOPT_WRITEDATA, &answer);
    transfer.set(CURLOPT_HEADERFUNCTION, takeHeader);
    transfer.set(CURLOPT_HEADERDATA, &answer);
    transfer.set(CURLOPT_XFERINFOFUNCTION, report);
    transfer.set(CURLOPT_XFERINFODATA, &answer);
    transfer.set(CURLOPT_NOPROGRESS, 0);
    try {
        transfer.perform();
    } catch (const Error& error) {
        if (answer.status.left(3).toInt() >= 400) throw Refused(error.what(), answer.status);
        if (request.body && transfer.get(CURLINFO_SIZE_UPLOAD_T) >= request.body->size())
            throw Unanswered(error.what());
        throw;
    }
    return answer.body;
}

} // namespace net
