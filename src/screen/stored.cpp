#include "screen/stored.h"

#include "common/dm.h"
#include "common/franchise_group.h"
#include "common/keys.h"
#include "common/login.h"
#include "common/rights.h"
#include "platform/db/table.h"
#include "platform/ui/message.h"

// An upgrade locks all tables, then exchanges the routines. Holding any table from the start, a save calls
// only those that outlast it.
void lockOwner(const QString& owner)
{
    tenant().exec("select lock_owner(:owner) from (select) once left join erp_opinion_type on false",
                  {{"owner", owner}});
}

bool inTransaction(const QString& failed, const std::function<void()>& work)
{
    return writeFor(IsStoreLogin() ? GetStoreIdx() : GetFranchiseIdx(), failed, work);
}

bool writeFor(const QString& owner, const QString& failed, const std::function<void()>& work)
{
    if (!IsServerConnected()) return false;
    try {
        db::Transaction transaction(tenant());
        lockOwner(owner);
        work();
        transaction.commit();
        return true;
    } catch (const Refusal& refusal) {
        if (!refusal.message().isEmpty()) ShowMsg(refusal.message());
    } catch (const db::Error& error) {
        if (failed.isEmpty())
            qWarning("writing for %s: %s", qUtf8Printable(owner), error.what());
        else
            ShowFailure(failed, error);
    }
    return false;
}

void changeRow(const QByteArray& statement, const db::Params& values, const QString& gone)
{
    if (tenant().exec(statement, collectValues(statement, {valuesOf(values)})) > 0) return;
    if (!gone.isEmpty()) throw Refusal(gone);
    throw db::Error(rowOvertaken);
}

Stamp stamp::time(const char* column, const QString& format)
{
    return {column, [format](const QDateTime& now) { return now.toString(format); }};
}

Stamp stamp::user(const char* column)
{
    return {column, [](const QDateTime&) { return GetLoginUserIdx(); }};
}

Stamp stamp::value(const char* column, const db::Value& value)
{
    return {column, [value](const QDateTime&) { return value; }};
}

Stamp stamp::forTills()
{
    return value("send_yn", "N");
}

bool masterLock(const QString&)
{
    return CheckErpMasterControl();
}

std::function<bool(const QString&)> groupCodesAbove(int last)
{
    return [last](const QString& code) {
        if (GetFranchiseGroupRole() != "S" || (!code.isEmpty() && code.toInt() <= last)) return true;
        ShowMsg(code.isEmpty() ? "통합 코드는 등록할 수 없습니다." : "통합 코드는 수정할 수 없습니다.");
        return false;
    };
}

// Those of `more` that `values` lack.
static db::Params completed(db::Params values, const db::Params& more)
{
    for (const db::Param& param : more)
        if (!valueIn(values, param.name)) values += param;
    return values;
}

StoredRows::StoredRows(const Stored& stored, const ValueSource& values) : stored_(stored)
{
    const auto named = [&](const QByteArray& name) {
        return valueIn(collectValues(':' + name, {values}), name).value_or(db::Value());
    };
    if (stored.owner.column) owner_ += {stored.owner.column, named(stored.owner.value)};
    for (const QByteArray& column : stored.parents)
        parents_ += {column, named(column)};
}

StoredRows::StoredRows(const Stored& stored, const db::Params& values)
    : StoredRows(stored, [&](const QByteArray& name) { return valueIn(values, name); })
{
}

bool StoredRows::hasParents() const
{
    return std::ranges::none_of(owner_ + parents_, [](const db::Param& part) { return part.value.isNull(); });
}

void StoredRows::lock() const
{
    const bool isOwned = !owner_.isEmpty() && !owner_.first().value.isNull();
    lockOwner(isOwned ? QString::fromUtf8(owner_.first().value.text()) : GetFranchiseIdx());
}

db::Params StoredRows::key(const QString& code) const
{
    return owner_ + parents_ + db::Params{{stored_.code, code}};
}

// The statement ends in a condition, to which that of the key is added.
db::Rows StoredRows::query(const QByteArray& sql, db::Params params, const db::Params& key) const
{
    QByteArray statement = sql;
    for (const db::Param& part : key) {
        statement += " and \"" + part.name + "\" = :key_" + part.name;
        params += {"key_" + part.name, part.value};
    }
    return tenant().query(statement, params + db::Params{{"table", stored_.table}});
}

db::Rows StoredRows::read(const QString& code, const QByteArray& columns) const
{
    return query("select " + columns + " from :table where true", {}, key(code));
}

bool StoredRows::isTaken(const QByteArray& column, const QString& value, const QString& code,
                         Among among) const
{
    const QByteArray isSame = among.anyCase ? "upper(:column) = upper(:value)" : ":column = :value";
    // Under another parent the same code may stand for another row.
    const db::Params own = parents_ + db::Params{{stored_.code, code}};
    QByteArrayList isOwn;
    db::Params params{{"column", db::Name(column.constData())}, {"value", value}};
    for (const db::Param& part : own) {
        isOwn += '"' + part.name + "\" = :own_" + part.name;
        params += {"own_" + part.name, part.value};
    }
    return !query("select from :table where " + isSame + " and (" + isOwn.join(" and ") + ") is not true",
                  params, among.allParents ? owner_ : owner_ + parents_)
                .isEmpty();
}

QString StoredRows::nextCode() const
{
    const CodeRule& rule = stored_.codes;
    if (rule.by == CodeRule::Sequence) {
        const QString key = stored_.table.path.first() == "directory"
                                ? GetNameServerLinkSeq("I", rule.sequence)
                                : GetSeqValue("I", rule.sequence);
        if (key.isEmpty()) throw Refusal("자동키 생성에 실패하였습니다.");
        return key;
    }
    const auto shown = [&](int code) { return QString::number(code).rightJustified(rule.digits, '0'); };
    if (rule.isNamed)
        return tenant().value("select free_code(:owner, :kind, :first, :last)",
                              {{"owner", owner_.first().value},
                               {"kind", stored_.code},
                               {"first", shown(rule.first)},
                               {"last", shown(rule.last)}});
    const bool isMaster = rule.ofGroup && GetFranchiseGroupRole() == "M";
    const int first = isMaster ? 101 : rule.first, last = isMaster ? 999 : rule.last;
    const db::Row found = query(R"(
        select max(number_) as highest from :table, cast(substring(:code::text from '^\d{1,9}$') as integer) number_
        where number_ between :first and :last)",
                                {{"code", db::Name(stored_.code)}, {"first", first}, {"last", last}},
                                rule.acrossParents ? owner_ : owner_ + parents_)
                              .first();
    const int next = found.isNull("highest") ? first : found.integer("highest") + 1;
    if (next > last && rule.by == CodeRule::Counted) throw Refusal("더 이상 사용할 수 있는 코드가 없습니다.");
    return shown(next);
}

db::Params StoredRows::stamped(db::Params values, bool isNew) const
{
    if (stored_.stamps.isEmpty()) return values;
    const QDateTime now = GetServerDate();
    for (const Stamp& stamp : stored_.stamps)
        if (isNew ? stamp.isForNew : stamp.isForChanged)
            values = completed(values, {{stamp.column, stamp.value(now)}});
    return values;
}

QString StoredRows::insert(const db::Params& values) const
{
    if (!hasParents()) throw db::Error("a new row needs its owner and parents");
    db::Params row = completed(owner_ + parents_, stamped(values, true));
    if (!valueIn(row, stored_.code) && stored_.codes.by != CodeRule::Database) {
        if (stored_.codes.by == CodeRule::User) throw db::Error("a new row needs its code");
        row += {stored_.code, nextCode()};
    }
    return db::insertRow(tenant(), stored_.table, row, stored_.code);
}

void StoredRows::update(const QString& code, const db::Params& values) const
{
    const db::Params changes = stamped(values, false);
    if (!hasParents() || code.isEmpty() ||
        (changes.isEmpty() ? read(code).size()
                           : db::updateRows(tenant(), stored_.table, key(code), changes)) == 0)
        throw db::Error(rowOvertaken);
}

void StoredRows::put(const QString& code, const db::Params& values) const
{
    if (read(code).isEmpty())
        insert(completed({{stored_.code, code}}, values));
    else
        update(code, values);
}

void StoredRows::remove(const QString& code) const
{
    if (query("delete from :table where true", {}, key(code)).changed() == 0) throw db::Error(rowOvertaken);
}
