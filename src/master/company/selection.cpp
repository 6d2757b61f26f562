#include "master/company/selection.h"

#include "common/lookups.h"
#include "screen/values.h"

namespace master::company {

Selection::Selection(const Members& members) : WorkList(members.drawKey(), members.clear), members_(members)
{
}

static QStringList membersIn(const db::Rows& rows)
{
    QStringList members;
    for (const db::Row& row : rows)
        members += row.text("member");
    return members;
}

void Selection::tickSaved(const QString& parent)
{
    saved_ = savedOf(parent);
    run("update :list set check_value = 1 where temp_idx = :temp_idx and :listed = any(:saved)");
}

QStringList Selection::savedOf(const QString& parent) const
{
    return membersIn(run("select :column as member from :table where :parent = :code", parent));
}

QStringList Selection::ticked() const
{
    return membersIn(
        run("select :listed as member from :list where temp_idx = :temp_idx and check_value = 1"));
}

int Selection::countChanged() const
{
    return run("select from :list where temp_idx = :temp_idx and (check_value = 1) <> (:listed = "
               "any(:saved))")
        .size();
}

void Selection::save(const QString& parent) const
{
    run(R"(delete from :table
           where :parent = :code and :column = any(:saved)
             and :column in (select :listed from :list where temp_idx = :temp_idx and check_value = 0))",
        parent);
    run(R"(with added as (
               select l.*, case when :sequence::text is not null then sql_get_seq('I', :sequence, 5) end as drawn
               from :list l
               where temp_idx = :temp_idx and check_value = 1 and :listed <> all(:saved)
                 and :listed not in (select :column from :table where :parent = :code))
           insert into :table
           select member.*
           from added a, jsonb_populate_record(cast(null as :table), to_jsonb(a) || (
                    select jsonb_object_agg(name, value)
                    from unnest(:filled::text[], array[:code, a.:listed, drawn]) filled (name, value)
                    where name is not null)) member)",
        parent);
}

db::Rows Selection::run(const QByteArray& statement, const QString& parent) const
{
    const db::Params known{{"table", db::Name(members_.table)},
                           {"parent", db::Name(members_.parent)},
                           {"column", db::Name(members_.column)},
                           {"filled", QStringList{members_.parent, members_.column, members_.key}},
                           {"sequence", members_.sequence},
                           {"list", db::Name(members_.list)},
                           {"listed", db::Name(members_.listed)},
                           {"temp_idx", key()},
                           {"code", parent},
                           {"saved", saved_}};
    const ValueSource named = [&](const QByteArray& name) { return valueIn(known, name); };
    return readRows(statement, collectValues(statement, {named}));
}

QString countText(const std::function<int()>& count)
{
    try {
        return QString("%1개").arg(count());
    } catch (const db::Error& error) {
        qWarning("members not counted: %s", error.what());
        return {};
    }
}

} // namespace master::company
