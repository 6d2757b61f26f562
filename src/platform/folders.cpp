#include "platform/folders.h"

#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QSaveFile>
#include <QStandardPaths>

QString usersFolder()
{
    return QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) + "/darevodu";
}

bool isInBuildFolder()
{
    return QFile::exists(QCoreApplication::applicationDirPath() + "/../CMakeCache.txt");
}

QString installedFolder()
{
    return qEnvironmentVariable("DAREVODU_FOLDER",
                                isInBuildFolder() ? usersFolder() : QCoreApplication::applicationDirPath());
}

QString programFolder()
{
    const QString wanted = installedFolder();
    if (QDir().mkpath(wanted) && QFileInfo(wanted).isWritable()) return wanted;
    const QString own = usersFolder();
    QDir().mkpath(own);
    return own;
}

QString workFolder(const QString& name)
{
    const QString folder = programFolder() + u'/' + name;
    QDir().mkpath(folder);
    return folder;
}

bool putInPlace(QSaveFile& file)
{
    return file.flush() && file.commit(); // which doesn't notice when the last bytes find no room
}
