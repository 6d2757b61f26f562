#pragma once
#include <QString>

// One file of settings, read and written value by value, so that other programs and an editor see each change
// at once.
class TIniInfo {
  public:
    explicit TIniInfo(const QString& fileName = "Default.Ini");

    QString FilePath; // with a slash at its end
    QString FileName;
    // Beside a program that may not write there: that file holds for all that the user's own leaves out or
    // empty.
    QString InstalledPath;

    // Reading a key that is missing writes its default, so that the file shows every setting there is; not
    // where it would hide what is entered into the installed file later.
    QString ReadString(const QString& section, const QString& key, const QString& standard = {});
    bool WriteString(const QString& section, const QString& key, const QString& value);
};
