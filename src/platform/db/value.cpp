#include "platform/db/value.h"

namespace db {

Value::Value(const QStringList& list)
{
    QByteArray text = "{";
    for (const QString& entry : list) {
        if (text.size() > 1) text += ',';
        if (entry.isEmpty()) {
            text += "NULL";
            continue;
        }
        QByteArray quoted = entry.toUtf8();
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
