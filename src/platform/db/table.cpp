#include "platform/db/table.h"

namespace db {

namespace {

// "key_" keeps a column apart that is both looked for and changed.
QByteArray condition(const Params& key, Params& params)
{
    QByteArrayList parts;
    for (const Param& param : key) {
        if (param.value.isNull()) {
            parts += '"' + param.name + "\" is null";
            continue;
        }
        parts += '"' + param.name + "\" = :key_" + param.name;
        params += {"key_" + param.name, param.value};
    }
    if (parts.isEmpty()) throw std::logic_error("rows are changed by their key only");
    return " where " + parts.join(" and ");
}

QByteArray insertion(const Params& values)
{
    QByteArrayList columns, places;
    for (const Param& param : values) {
        columns += '"' + param.name + '"';
        places += ':' + param.name;
    }
    return "insert into :table_ (" + columns.join(", ") + ") values (" + places.join(", ") + ')';
}

} // namespace

qint64 insertRow(Session& session, const Name& table, const Params& values)
{
    return session.exec(insertion(values), Params{{"table_", table}} + values);
}

QString insertRow(Session& session, const Name& table, const Params& values, const Name& returned)
{
    return session.value(insertion(values) + " returning :returned_",
                         Params{{"table_", table}, {"returned_", returned}} + values);
}

qint64 updateRows(Session& session, const Name& table, const Params& key, const Params& values)
{
    QByteArrayList changes;
    for (const Param& param : values)
        changes += '"' + param.name + "\" = :" + param.name;
    Params params = Params{{"table_", table}} + values;
    const QByteArray where = condition(key, params);
    return session.exec("update :table_ set " + changes.join(", ") + where, params);
}

} // namespace db
