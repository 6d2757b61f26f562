#include "screen/work.h"

#include "common/dm.h"
#include "common/keys.h"
#include "common/lookups.h"
#include "platform/db/statement.h"
#include "platform/ui/message.h"
#include "screen/filters/filters.h"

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

bool WorkArea::prepare(const ValueSource& values, FilterBar* filters)
{
    const auto value = [&](const QByteArray& name) -> std::optional<db::Value> {
        if (name == "work") return key();
        return values ? values(name) : std::nullopt;
    };
    QHash<QByteArray, QString> asked;
    for (const QByteArray& name : names_)
        if (const auto found = value(name); found && !found->isNull())
            asked.insert(name, QString::fromUtf8(found->text()));
    // What was typed for these values stays while its user looks for the next row.
    if (madeFor_ == asked && (!work_.isMadeForEachSearch || hasChanges())) return true;
    if (filters && hasChanges() && !mayReplaceWork()) return filters->goBack(), true;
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
        atFirst_ = digest();
    } catch (const db::Error& error) {
        ShowFailure(work_.failure, error);
        return false;
    }
    madeFor_ = asked;
    return true;
}

void WorkArea::countAsRead()
{
    try {
        atFirst_ = digest();
    } catch (const db::Error& error) { // what was saved is saved; they may count as changed
        qWarning("work rows not read: %s", error.what());
        atFirst_ = "unread";
    }
}

QString WorkArea::digest() const
{
    QString digest;
    for (const Work::Table& table : work_.tables)
        digest += LookupFieldValue(
            "select concat(count(*), ':', sum(hashtextextended(w::text, 0)), ';') from "
            ":table w where :column = :key",
            {{"table", db::Name(table.name)}, {"column", db::Name(table.key)}, {"key", key()}});
    return digest;
}
