#pragma once
#include "platform/db/session.h"

namespace db {

// Single rows by column names that stand in the code. The values may be filters of forms; names never come
// from users.
qint64 insertRow(Session& session, const Name& table, const Params& values);
// The same; returns what the column `returned` got.
QString insertRow(Session& session, const Name& table, const Params& values, const Name& returned);
// Changes the rows that match `key` (NULL matches NULL) and returns how many there were.
qint64 updateRows(Session& session, const Name& table, const Params& key, const Params& values);

} // namespace db
