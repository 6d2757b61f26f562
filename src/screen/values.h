#pragma once
#include "platform/db/value.h"

using db::ValueSource;
ValueSource valuesOf(const db::Params& params);

// The values that a statement asks for, each from the first source that knows the name, or of the login.
db::Params collectValues(const QByteArray& statement, const QList<ValueSource>& sources);

// The rows of a statement in another order; equal ones stay as they were. Adds the columns to `params`.
QByteArray inOrder(const QByteArray& statement, const QList<db::Name>& columns, db::Params& params);

std::optional<db::Value> valueIn(const db::Params& params, const QByteArray& name);
