#include "components/ini_info.h"

#include "platform/folders.h"

#include <QFile>
#include <QSaveFile>
#include <QStringList>

namespace {

struct Place {
    qsizetype line = -1;    // of the key, or -1
    qsizetype section = -1; // the line after which a new key belongs, or -1
};

// An empty value may be our default, and the administrator's stand in a section of the same name below.
Place find(const QStringList& lines, const QString& section, const QString& key)
{
    Place place;
    bool inside = false;
    for (qsizetype i = 0; i < lines.size(); ++i) {
        const QString line = lines[i].trimmed();
        if (line.startsWith('[')) {
            inside = line.compare('[' + section + ']', Qt::CaseInsensitive) == 0;
            if (inside) place.section = i;
        } else if (inside && !line.isEmpty()) {
            place.section = i;
            if (!line.startsWith(';') &&
                line.section('=', 0, 0).trimmed().compare(key, Qt::CaseInsensitive) == 0) {
                place.line = i;
                if (!line.section('=', 1).isEmpty()) return place;
            }
        }
    }
    return place;
}

// False when the file is there and can't be read.
bool read(const QString& name, QStringList& lines)
{
    QFile file(name);
    if (!file.exists()) return true;
    if (!file.open(QFile::ReadOnly)) return false;
    lines = QString::fromLocal8Bit(file.readAll()).remove('\r').split('\n');
    while (!lines.isEmpty() && lines.last().isEmpty())
        lines.removeLast();
    return true;
}

std::optional<QString> valueIn(const QString& name, const QString& section, const QString& key)
{
    QStringList lines;
    read(name, lines);
    const Place place = find(lines, section, key);
    if (place.line < 0) return {};
    return lines[place.line].section('=', 1).trimmed();
}

} // namespace

TIniInfo::TIniInfo(const QString& fileName) : FilePath(placeFor(fileName) + '/'), FileName(fileName)
{
    if (const QString installed = installedFolder() + '/'; installed != FilePath) InstalledPath = installed;
}

QString TIniInfo::ReadString(const QString& section, const QString& key, const QString& standard)
{
    const std::optional<QString> own = valueIn(FilePath + FileName, section, key);
    if (own && !own->isEmpty()) return *own;
    if (!InstalledPath.isEmpty())
        return valueIn(InstalledPath + FileName, section, key).value_or(own.value_or(standard));
    if (!own) WriteString(section, key, standard);
    return own.value_or(standard);
}

bool TIniInfo::WriteString(const QString& section, const QString& key, const QString& value)
{
    QStringList lines;
    if (!read(FilePath + FileName, lines)) return false;
    const Place place = find(lines, section, key);
    const QString line = key + '=' + QString(value).replace('\r', ' ').replace('\n', ' ');
    if (place.line >= 0) {
        lines[place.line] = line;
    } else if (place.section >= 0) {
        lines.insert(place.section + 1, line);
    } else {
        lines << '[' + section + ']' << line;
    }
    QSaveFile file(FilePath + FileName);
    if (!file.open(QFile::WriteOnly)) return false;
    file.write((lines.join("\r\n") + "\r\n").toLocal8Bit());
    return putInPlace(file);
}
