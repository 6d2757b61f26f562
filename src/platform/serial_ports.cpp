#include "platform/serial_ports.h"

#include <QDir>
#include <QFileInfo>

QStringList serialPorts()
{
    QStringList ports;
    const QDir terminals("/sys/class/tty");
    for (const QString& name : terminals.entryList(QDir::Dirs | QDir::NoDotAndDotDot))
        if (QFileInfo::exists(terminals.filePath(name + "/device"))) ports += name;
    return ports;
}
