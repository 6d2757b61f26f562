#include "screen/values.h"

#include "common/login.h"
#include "platform/db/statement.h"

static std::optional<db::Value> ofLogin(const QByteArray& name)
{
    if (name == "franchise") return GetFranchiseIdx();
    if (name == "user") return GetLoginUserIdx();
    if (name == "own_store") return IsStoreLogin() ? GetStoreIdx() : QString();
    if (name == "own_center") return IsCenterLogin() ? GetCenterCode() : QString();
    return {};
}

db::Params collectValues(const QByteArray& statement, const QList<ValueSource>& sources)
{
    db::Params params;
    for (const QByteArray& name : db::parameterNames(statement)) {
        std::optional<db::Value> value;
        for (const ValueSource& source : sources)
            if ((value = source(name))) break;
        if (!value) value = ofLogin(name);
        if (value) params += {name, *value}; // the session reports a name that nobody knows
    }
    return params;
}
