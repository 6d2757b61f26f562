#include "components/reg_edit.h"
#include <QSettings>
#include <QTime>

namespace {

constexpr auto root =
#ifdef Q_OS_WIN
    "HKEY_LOCAL_MACHINE\\Software";
#else
    "";
#endif

std::unique_ptr<QSettings> open(const QString& path)
{
    auto settings = *root ? std::make_unique<QSettings>(root, QSettings::NativeFormat)
                          : std::make_unique<QSettings>(QSettings::IniFormat, QSettings::UserScope,
                                                        "darevodu", "registry");
    settings->beginGroup(QString(path).replace('\\', '/').split('/', Qt::SkipEmptyParts).join('/'));
    return settings;
}

} // namespace

void TRkRegEdit::write(const QString& name, const QVariant& value) const
{
    open(REGKEY)->setValue(name, value);
}

void TRkRegEdit::ExecWriteDateTime(const QString& name, const QDateTime& value) const
{
    write(name, value.toString(Qt::ISODate));
}

QString TRkRegEdit::ExecReadString(const QString& name) const
{
    return open(REGKEY)->value(name).toString();
}

int TRkRegEdit::ExecReadInteger(const QString& name) const
{
    return open(REGKEY)->value(name, -1).toInt();
}

bool TRkRegEdit::ExecReadBoolean(const QString& name) const
{
    return open(REGKEY)->value(name, 0).toInt() != 0;
}

QDateTime TRkRegEdit::ExecReadDateTime(const QString& name) const
{
    const QDateTime value = QDateTime::fromString(ExecReadString(name), Qt::ISODate);
    return value.isValid() ? value : QDateTime(QDate(2000, 1, 1), QTime(0, 0, 1));
}

void TRkRegEdit::ExecEraseKey(bool recursive) const
{
    const auto settings = open(REGKEY);
    if (recursive || settings->childGroups().isEmpty()) settings->remove("");
}

bool TRkRegEdit::ExecEraseValue(const QString& name) const
{
    if (!ExecKeyValueExists(name)) return false;
    open(REGKEY)->remove(name);
    return true;
}

bool TRkRegEdit::ExecKeyExists() const
{
    return !open(REGKEY)->allKeys().isEmpty();
}

bool TRkRegEdit::ExecKeyValueExists(const QString& name) const
{
    return open(REGKEY)->contains(name);
}

QStringList TRkRegEdit::ExecGetValueNames() const
{
    return open(REGKEY)->childKeys();
}

QStringList TRkRegEdit::GetRegDatas(const QString& key)
{
    const auto settings = open(key);
    QStringList values;
    for (const QString& name : settings->childKeys())
        values += settings->value(name).toString();
    values.sort();
    return values;
}
