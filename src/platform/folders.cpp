#include "platform/folders.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QStandardPaths>

QString programFolder()
{
    const QString wanted = qEnvironmentVariable("DAREVODU_FOLDER", QCoreApplication::applicationDirPath());
    if (QDir().mkpath(wanted) && QFileInfo(wanted).isWritable()) return wanted;
    const QString own = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) + "/darevodu";
    QDir().mkpath(own);
    return own;
}

QString workFolder(const QString& name)
{
    const QString folder = programFolder() + u'/' + name;
    QDir().mkpath(folder);
    return folder;
}
