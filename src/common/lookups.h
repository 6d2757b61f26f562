#pragma once
#include "platform/db/session.h"

// Short questions to the tenant's database. While the server is away they find nothing, without a message.
db::Rows readRows(const QByteArray& sql, const db::Params& params = {});
// The first column of the first row.
QString LookupFieldValue(const QByteArray& sql, const db::Params& params = {});
int ExecScalarInt(const QByteArray& sql, const db::Params& params = {}); // -1: no row
