#include "screen/work.h"

#include "common/dm.h"
#include "common/keys.h"
#include "common/lookups.h"
#include "platform/db/statement.h"

static QString drawKey()
{
    try {
        return NewGroupTempIdx();
    } catch (const db::Error& error) {
        qWarning("no work key: %s", error.what());
        return {};
    }
}

static WorkList::Clear clearing(const QList<Work::Table>& tables)
{
    return [tables](const QString& key) {
        for (const Work::Table& table : tables)
            clearWorkTable(table.name, table.key, key);
    };
}

WorkArea::WorkArea(const Work& work, const QString& key)
    : WorkList(key.isEmpty() ? drawKey() : key, clearing(work.tables)),
      work_(work),
      names_(work.by + db::parameterNames(work.fill))
{
}

bool WorkArea::prepare(const ValueSource& values)
{
    const auto value = [&](const QByteArray& name) -> std::optional<db::Value> {
        if (name == "work") return key();
        return values ? values(name) : std::nullopt;
    };
    QHash<QByteArray, QString> asked;
    for (const QByteArray& name : names_)
        if (const auto found = value(name); found && !found->isNull())
            asked.insert(name, QString::fromUtf8(found->text()));
    if (madeFor_ == asked && !work_.isMadeForEachSearch) return true;
    expire();
    if (!IsServerConnected()) return false;
    try {
        if (key().isEmpty()) throw db::Error("no key");
        db::Transaction transaction(tenant());
        for (const Work::Table& table : work_.tables)
            tenant().exec("delete from :table where :column = :key",
                          {{"table", db::Name(table.name)}, {"column", db::Name(table.key)}, {"key", key()}});
        if (work_.fill) tenant().exec(work_.fill, collectValues(work_.fill, {value}));
        if (work_.make) work_.make(key(), asked);
        transaction.commit();
    } catch (const db::Error& error) {
        ShowFailure(work_.failure, error);
        return false;
    }
    madeFor_ = asked;
    return true;
}

bool WorkArea::hasChanges() const
{
    if (!work_.typed || !isPrepared()) return false;
    const Work::Table& table = work_.tables.first();
    return ExecScalarInt("select count(*) from :table where :column = :key and :typed = 'Y'",
                         {{"table", db::Name(table.name)},
                          {"column", db::Name(table.key)},
                          {"key", key()},
                          {"typed", db::Name(work_.typed)}}) != 0;
}
