#pragma once
#include <QString>

// One file of settings, read and written value by value, so that other programs and an editor see each change
// at once.
class TIniInfo {
  public:
    explicit TIniInfo(const QString& fileName = "Default.Ini");

    QString FilePath; // with a slash at its end
    QString FileName;

    // Reading a key that is missing writes its default, so that the file shows every setting there is.
    QString ReadString(const QString& section, const QString& key, const QString& standard = {});
    bool WriteString(const QString& section, const QString& key, const QString& value);
};
