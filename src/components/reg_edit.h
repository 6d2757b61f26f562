#pragma once
#include <QDateTime>
#include <QSettings>
#include <QStringList>

// Typed values that other programs of this machine share: the registry on Windows, a settings file of the
// user elsewhere.
class TRkRegEdit {
  public:
    QString REGKEY = "CompanyName\\ProgramName\\Default";

    void ExecWriteString(const QString& name, const QString& value) const { write(name, value); }
    void ExecWriteInteger(const QString& name, int value) const { write(name, value); }
    void ExecWriteBooleanl(const QString& name, bool value) const { write(name, int(value)); }
    void ExecWriteDateTime(const QString& name, const QDateTime& value) const;

    // A missing value reads as "", -1, false and 2000-01-01 00:00:01.
    QString ExecReadString(const QString& name) const;
    int ExecReadInteger(const QString& name) const;
    bool ExecReadBoolean(const QString& name) const;
    QDateTime ExecReadDateTime(const QString& name) const;

    // Without `recursive` a key that has keys below it stays.
    void ExecEraseKey(bool recursive) const;
    bool ExecEraseValue(const QString& name) const;
    bool ExecKeyExists() const;
    bool ExecKeyValueExists(const QString& name) const;
    QStringList ExecGetValueNames() const;
    // The texts of all values of another key, sorted.
    static QStringList GetRegDatas(const QString& key);

  private:
    void write(const QString& name, const QVariant& value) const;
};
