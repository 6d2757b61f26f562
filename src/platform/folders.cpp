#include "platform/folders.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QStandardPaths>

QString installedFolder()
{
    return qEnvironmentVariable("DAREVODU_FOLDER", QCoreApplication::applicationDirPath());
}

QString programFolder()
{
    const QString wanted = installedFolder();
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
