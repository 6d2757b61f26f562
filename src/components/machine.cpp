#include "components/machine.h"

#include "platform/serial_ports.h"
#include "platform/ui/message.h"

#include <QAbstractSocket>
#include <QCoreApplication>
#include <QEventLoop>
#include <QFileInfo>
#include <QHostAddress>
#include <QLocalServer>
#include <QLocalSocket>
#include <QNetworkAddressEntry>
#include <QNetworkInterface>
#include <QSysInfo>
#include <QTimer>

void TByteDelay::Delay(int milliseconds)
{
    if (milliseconds <= 0) return;
    QEventLoop loop;
    QTimer::singleShot(milliseconds, Qt::PreciseTimer, &loop, &QEventLoop::quit);
    loop.exec();
}

bool TOneInstance::start(const QString& wanted)
{
    const QString name =
        wanted.isEmpty() ? QFileInfo(QCoreApplication::applicationFilePath()).fileName() : wanted;
    QLocalSocket other;
    other.connectToServer(name);
    if (!other.waitForConnected(500)) {
        server_ = new QLocalServer(this);
        server_->setSocketOptions(QLocalServer::UserAccessOption);
        QLocalServer::removeServer(name); // left over by a copy that crashed
        server_->listen(name);
        connect(server_, &QLocalServer::newConnection, this, [this] {
            QLocalSocket* socket = server_->nextPendingConnection();
            connect(socket, &QLocalSocket::readyRead, this, &TOneInstance::raiseWanted);
            connect(socket, &QLocalSocket::disconnected, socket, &QObject::deleteLater);
        });
        return true;
    }
    emit ApplicationExists();
    if (InformUser)
        ShowMsg(Terminate ? "Another instance of this application appears to be running. You must \r\n"
                            "close any previous instances before continuing. "
                          : "Another instance of this application appears to be running!");
    if (!Terminate) return true;
    if (RaisePriorInstance) {
        other.write("raise");
        other.waitForBytesWritten(500);
    }
    return false;
}

QString TJovComputerInfo::ComputerName()
{
    return QSysInfo::machineHostName();
}

QString TJovComputerInfo::CurrentUser()
{
    return qEnvironmentVariable("USER", qEnvironmentVariable("USERNAME"));
}

static QNetworkAddressEntry firstAddress()
{
    for (const QNetworkInterface& card : QNetworkInterface::allInterfaces())
        for (const QNetworkAddressEntry& entry : card.addressEntries())
            if (!entry.ip().isLoopback() && entry.ip().protocol() == QAbstractSocket::IPv4Protocol)
                return entry;
    return {};
}

QString TJovComputerInfo::IPAddress()
{
    const QHostAddress address = firstAddress().ip();
    return address.isNull() ? "0.0.0.0" : address.toString();
}

QString TJovComputerInfo::SubnetMask()
{
    return firstAddress().netmask().toString();
}

QStringList TRkComport::GetPortList()
{
    return serialPorts();
}

QStringList TRkComport::GetPortList1(int count)
{
    QStringList ports;
    for (int i = 1; i <= count; ++i)
        ports += "COM" + QString::number(i);
    return ports;
}

QStringList TRkComport::GetBaudRateList()
{
    return {"Custom", "110",   "300",   "600",   "1200",  "2400",   "4800",   "9600",
            "14400",  "19200", "38400", "56000", "57600", "115200", "128000", "256000"};
}
