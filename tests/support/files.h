#pragma once
#include <QDir>
#include <stdexcept>

namespace test {

// With its folders. Returns the path.
inline QString writeFile(const QString& path, const QByteArray& content)
{
    QDir().mkpath(QFileInfo(path).path());
    QFile file(path);
    if (!file.open(QFile::WriteOnly)) throw std::runtime_error("can't write " + path.toStdString());
    file.write(content);
    return path;
}

inline QByteArray readFile(const QString& path)
{
    QFile file(path);
    return file.open(QFile::ReadOnly) ? file.readAll() : "no such file";
}

} // namespace test
