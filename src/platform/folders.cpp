#include "platform/folders.h"

#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QSaveFile>
#include <QStandardPaths>

#include <tuple>
#include <unistd.h>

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

QString placeFor(const QString& name)
{
    const QString folder = programFolder(), own = usersFolder();
    const QFileInfo earlier(folder + u'/' + name);
    if (!earlier.exists() || earlier.isWritable()) return folder;
    QDir().mkpath(own);
    return own;
}

QString workFolder(const QString& name)
{
    const QString folder = placeFor(name) + u'/' + name;
    QDir().mkpath(folder);
    return folder;
}

bool putInPlace(QSaveFile& file)
{
    // Other users of this PC may read it by its group alone.
    if (const QFileInfo earlier(file.fileName()); earlier.exists())
        std::ignore = ::fchown(file.handle(), uid_t(-1), earlier.groupId());
    return file.flush() && file.commit(); // which doesn't notice when the last bytes find no room
}
