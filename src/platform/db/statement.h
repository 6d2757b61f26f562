#pragma once
#include "platform/db/value.h"

namespace db {

// A statement text with `:names`, ready to be sent: each name has become $1, $2 ...
// A name that is not given, or given and not used, throws std::logic_error.
struct BoundStatement {
    QByteArray sql;
    std::vector<const Value*> values;
};

BoundStatement bind(const QByteArray& sql, const Params& params);

// The names in the order of their first use.
QList<QByteArray> parameterNames(const QByteArray& sql);

QByteArray quotedIdentifier(const QString& name);

} // namespace db
