#include "screen/values.h"

#include "common/dm.h"
#include "platform/db/statement.h"

ValueSource valuesOf(const db::Params& params)
{
    return [params](const QByteArray& name) -> std::optional<db::Value> {
        const auto found = std::ranges::find(params, name, &db::Param::name);
        return found == params.end() ? std::nullopt : std::optional(found->value);
    };
}

db::Params collectValues(const QByteArray& statement, const QList<ValueSource>& sources)
{
    db::Params params;
    for (const QByteArray& name : db::parameterNames(statement)) {
        std::optional<db::Value> value;
        for (const ValueSource& source : sources)
            if ((value = source(name))) break;
        if (!value) value = valueOfLogin(name);
        if (value) params += {name, *value}; // the session reports a name that nobody knows
    }
    return params;
}

QByteArray inOrder(const QByteArray& statement, const QList<db::Name>& columns, db::Params& params)
{
    QByteArray sorted = "select * from (select *, row_number() over () as statement_order from (" +
                        statement + ") list) list order by ";
    for (const db::Name& column : columns) {
        const QByteArray name = "sort_" + QByteArray::number(params.size());
        params += {name, column};
        sorted += ':' + name + ", ";
    }
    return sorted + "statement_order";
}

std::optional<db::Value> valueIn(const db::Params& params, const QByteArray& name)
{
    const auto found = std::ranges::find(params, name, &db::Param::name);
    return found == params.end() ? std::nullopt : std::optional(found->value);
}
