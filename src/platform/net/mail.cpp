#include "platform/net/mail.h"

#include "platform/net/transfer.h"
#include "platform/waiting.h"

#include <algorithm>
#include <QDateTime>
#include <QDeadlineTimer>
#include <QUuid>

namespace net {

namespace {

// Headers hold ASCII only; other texts are written in words that fit into lines of 76 letters.
QByteArray headerText(const QString& text)
{
    QByteArray words, word;
    auto finish = [&] {
        if (!words.isEmpty()) words += "\r\n ";
        words += "=?UTF-8?B?" + word.toBase64() + "?=";
        word.clear();
    };
    for (const char32_t letter : text.toUcs4()) {
        const QByteArray bytes = QString::fromUcs4(&letter, 1).toUtf8();
        if (word.size() + bytes.size() > 39) finish();
        word += bytes;
    }
    finish();
    return words;
}

// "<a@b.kr>"; an address that could say more than itself is refused.
QByteArray bracketed(const QString& address)
{
    const QString plain = address.trimmed();
    if (plain.isEmpty() || std::any_of(plain.begin(), plain.end(), [](QChar c) {
            return c.unicode() <= ' ' || c.unicode() > '~' || c == '<' || c == '>' || c == ',';
        }))
        throw Error("메일 주소를 확인해주십시오: " + address.toStdString());
    return '<' + plain.toLatin1() + '>';
}

QByteArray message(const Mail& mail, const QByteArrayList& recipients)
{
    const QByteArray sender = bracketed(mail.senderAddress);
    const QString text = QString(mail.text).replace("\r\n", "\n").replace('\r', '\n').replace('\n', "\r\n");
    QByteArray message = "Date: " + QDateTime::currentDateTime().toString(Qt::RFC2822Date).toLatin1() +
                         "\r\nMessage-ID: <" + QUuid::createUuid().toByteArray(QUuid::Id128) +
                         sender.mid(sender.indexOf('@')) + "\r\nFrom: " + headerText(mail.senderName) + ' ' +
                         sender + "\r\nTo: " + recipients.join(",\r\n ") +
                         "\r\nSubject: " + headerText(mail.subject) +
                         "\r\nMIME-Version: 1.0\r\nContent-Type: text/plain; charset=utf-8"
                         "\r\nContent-Transfer-Encoding: base64\r\n\r\n";
    const QByteArray body = text.toUtf8().toBase64();
    for (qsizetype at = 0; at < body.size(); at += 76)
        message += body.mid(at, 76) + "\r\n";
    return message;
}

size_t give(char* target, size_t size, size_t count, QByteArray* rest)
{
    const qsizetype bytes = std::min(qsizetype(size * count), rest->size());
    std::copy_n(rest->constData(), bytes, target);
    rest->remove(0, bytes);
    return size_t(bytes);
}

int isOver(const QDeadlineTimer* patience, curl_off_t, curl_off_t, curl_off_t, curl_off_t)
{
    return patience->hasExpired();
}

void deliver(const Mail& mail)
{
    TextList recipients;
    QByteArrayList addresses;
    for (const QString& recipient : mail.recipients) {
        addresses += bracketed(recipient);
        recipients.append(addresses.last());
    }
    QByteArray rest = message(mail, addresses);
    const QDeadlineTimer patience(61'000);
    Transfer transfer;
    transfer.set(CURLOPT_URL, (mail.port == 465 ? "smtps://" : "smtp://") + mail.host.toUtf8() + ':' +
                                  QByteArray::number(mail.port));
    transfer.set(CURLOPT_PROTOCOLS_STR, "smtp,smtps");
    transfer.set(CURLOPT_USE_SSL, long(CURLUSESSL_TRY));
    if (!mail.login.isEmpty()) {
        transfer.set(CURLOPT_USERNAME, mail.login.toUtf8());
        transfer.set(CURLOPT_PASSWORD, mail.password.toUtf8());
        // Else libcurl tries nothing but the safest way that the server names, also where that isn't set up.
        transfer.set(CURLOPT_LOGIN_OPTIONS, "AUTH=LOGIN;AUTH=PLAIN");
    }
    transfer.converse();
    transfer.set(CURLOPT_TIMEOUT, 60);
    // Else a silent server gets two minutes more to say goodbye.
    transfer.set(CURLOPT_FORBID_REUSE, 1);
    transfer.set(CURLOPT_NOPROGRESS, 0);
    transfer.set(CURLOPT_XFERINFODATA, &patience);
    transfer.set(CURLOPT_XFERINFOFUNCTION, isOver);
    transfer.set(CURLOPT_MAIL_FROM, bracketed(mail.senderAddress));
    transfer.set(CURLOPT_MAIL_RCPT, recipients.first);
    transfer.set(CURLOPT_UPLOAD, 1);
    transfer.set(CURLOPT_READFUNCTION, give);
    transfer.set(CURLOPT_READDATA, &rest);
    transfer.perform();
}

} // namespace

void send(const Mail& mail)
{
    waiting::inThread([&] { deliver(mail); }); // libcurl returns only when the server has taken the text
}

} // namespace net
