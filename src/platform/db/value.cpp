#include "platform/db/value.h"

namespace db {

Value::Value(const QString& text)
{
    QByteArray bytes = text.toUtf8();
    bytes.removeIf([](char c) { return c == '\0'; });
    if (!bytes.isEmpty()) text_ = bytes;
}

Value::Value(const QStringList& list)
{
    QByteArray text = "{";
    for (const QString& entry : list) {
        if (text.size() > 1) text += ',';
        const Value value(entry);
        if (value.isNull()) {
            text += "NULL";
            continue;
        }
        QByteArray quoted = value.text();
        quoted.replace('\\', "\\\\").replace('"', "\\\"");
        text += '"' + quoted + '"';
    }
    text_ = text + '}';
}

Value::Value(const QByteArray& bytes)
    : text_(bytes.isNull() ? std::nullopt : std::optional("\\x" + bytes.toHex()))
{
}

} // namespace db
