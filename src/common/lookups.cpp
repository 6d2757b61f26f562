#include "common/lookups.h"

#include "common/dm.h"

db::Rows readRows(const QByteArray& sql, const db::Params& params)
{
    return IsServerConnected(false) ? tenant().query(sql, params) : db::Rows();
}

QString LookupFieldValue(const QByteArray& sql, const db::Params& params)
{
    const db::Rows rows = readRows(sql, params);
    return rows.isEmpty() ? QString() : rows.text(0, 0);
}

int ExecScalarInt(const QByteArray& sql, const db::Params& params)
{
    const db::Rows rows = readRows(sql, params);
    return rows.isEmpty() ? -1 : rows.text(0, 0).toInt();
}
