#pragma once
#include "common/dm.h"
#include "support/server.h"

#include <atomic>
#include <QHash>
#include <QTemporaryDir>

// The web host of the message service. Numbers that end in 9 have opted out. It knows no reply number, and
// takes only 15880000.
struct WebHost {
    WebHost()
    {
        settings().FilePath = folder.path() + '/';
        settings().WriteString("INSTALLATION", "SMS_SERVICE_ADDRESS", server.address({}));
        settings().WriteString("INSTALLATION", "SMS_OPT_OUT_NUMBER", "0800000000");
    }
    ~WebHost() { settings().FilePath = earlier; }
    static TIniInfo& settings() { return TDM::instance().IniInfo; }

    void serve(QTcpSocket& socket) const
    {
        if (isStopped) return;
        const QString head = test::readUntil(socket, "\r\n\r\n");
        const int length = head.section("Content-Length: ", 1).section('\r', 0, 0).toInt();
        while (socket.bytesAvailable() < length && socket.waitForReadyRead()) {
        }
        const QByteArray body = socket.readAll();
        QThread::msleep(milliseconds);
        const QByteArray reply = QHash<QString, QByteArray>{
            {"/tarnsms/smswhere", "4711"},
            {"/tarnsms/franfind", " 누리봄\n"},
            {"/tarnlogin/smsreject", body.endsWith('9') ? "Y" : "N"},
            {"/tarnlogin/balsinlist", "N"},
            {"/tarnlogin/balsininput",
             body == "storeidx=I24010220001&usertel=15880000"
                 ? "Y"
                 : "N"}}.value(head.section(' ', 1, 1));
        socket.write("HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: " +
                     QByteArray::number(reply.size()) + "\r\n\r\n" + reply);
    }

    QTemporaryDir folder;
    const QString earlier = settings().FilePath;
    std::atomic<bool> isStopped = false;
    std::atomic<int> milliseconds = 0; // that an answer takes
    test::Server server{[this](QTcpSocket& socket) { serve(socket); }};
};
