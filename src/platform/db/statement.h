#pragma once
#include "platform/db/value.h"

namespace db {

// A statement text with `:names`, ready to be sent: each name has become $1, $2 ...
struct BoundStatement {
    QByteArray sql;
    std::vector<Value> values;
};

// What `params` lack comes from `known`. A name that neither has, or one given and not used, throws
// std::logic_error.
BoundStatement bind(const QByteArray& sql, const Params& params, const ValueSource& known = {});

// The names in the order of their first use.
QList<QByteArray> parameterNames(const QByteArray& sql);

QByteArray quotedIdentifier(const QString& name);

} // namespace db
