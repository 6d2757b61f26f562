#include "support/chain.h"

#include "platform/db/installation.h"
#include "support/screen.h"

#include <gtest/gtest.h>

namespace test {

// Rows only move: no trigger books or logs anything.
static std::unique_ptr<db::Session> mover(const Database& database)
{
    auto session = database.owner();
    session->script("set session_replication_role = replica");
    return session;
}

void giveFranchiseKey(const Database& database, const QString& key)
{
    const auto session = mover(database);
    const QString old = session->value("select franchise_idx from directory.erp_user where us_code = 'HEAD'");
    const QString updates = session->value(R"(
        select string_agg(statement, ';') from (
            select format('update %s set %s where %L in (%s)', c.oid::regclass,
                          string_agg(format('%1$I = replace(%1$I, %2$L, %3$L)', attname, :old::text, :key::text), ', '),
                          :old::text, string_agg(quote_ident(attname), ', ')) as statement
            from pg_class c join pg_attribute a on a.attrelid = c.oid
            where c.relkind = 'r' and pg_get_userbyid(c.relowner) = 'darevodu_owner' and pg_relation_size(c.oid) > 0
              and a.atttypid = 'text'::regtype and a.attgenerated = ''
            group by c.oid having bool_or(attname ~ 'fran|owner|lev_idx|code_idx|etc')) tables)",
                                           {{"old", old}, {"key", key}});
    session->script(updates.toUtf8());
    if (GetFranchiseIdx() == old) TByteLogin::instance().FranChiseID = key;
}

void giveMemberOwnSchema(const Database& database)
{
    db::Installation(server("postgres")).addTenant(database.server().database, "member");
    const auto session = mover(database);
    session->script(R"(
        update ecm_franchise_group set dbuser_id = 'member' where franchise_idx = 'F24010200003';
        update directory.ecm_franchise set brand_nameserver = 'member' where franchise_idx = 'F24010200003')");
    for (const QString vouchers : {"erp_store_balju", "erp_store_banpum", "erp_store_disuse"})
        session->exec(R"(
            with heads as (delete from :heads where store_idx in (
                               select store_idx from directory.view_storeinfo_all where franchise_idx = 'F24010200003')
                           returning *),
                 lines as (delete from :lines where balju_idx in (select balju_idx from heads) returning *),
                 moved as (insert into :own_heads select * from heads)
            insert into :own_lines select * from lines)",
                      {{"heads", db::Name(vouchers)},
                       {"lines", db::Name(vouchers + "_list")},
                       {"own_heads", db::Name("member", vouchers)},
                       {"own_lines", db::Name("member", vouchers + "_list")}});
    session->script("call refresh_group_views()");
}

void addNeighbour(const Database& database)
{
    mover(database)->script(R"(
        do $$
        declare
            list regclass;
        begin
            for list in select attrelid from pg_attribute join pg_class on oid = attrelid
                        where attname = 'franchise_idx' and relkind = 'r' and relnamespace = 'tenant'::regnamespace
                          and pg_relation_size(oid) between 1 and 90000 and obj_description(oid) !~ '^Work table' loop
                execute format($q$insert into %1$s
                                  select copy.* from %1$s r, jsonb_populate_record(r, replace(to_jsonb(r)::text, %2$L, 'FX')::jsonb) copy
                                  where r.franchise_idx = %2$L on conflict do nothing$q$, list, 'F11062000001');
            end loop;
        end $$)");
}

Neighbour::Neighbour(const Database& database) : session_(mover(database))
{
    addNeighbour(database);
    before_ = rows();
}

Neighbour::~Neighbour()
{
    QStringList changed = rows();
    for (const QString& line : before_)
        changed.removeOne(line);
    EXPECT_EQ(changed.join(' '), "") << "written in another franchise";
}

QStringList Neighbour::rows() const
{
    const QString each = session_->value(R"(
        select string_agg(format('select concat(%L, '' '', count(*), '' '', sum(hashtext(r::text))) as line from %s r
                                  where franchise_idx = ''FX''', attrelid::regclass, attrelid::regclass), ' union all ')
        from pg_attribute join pg_class on oid = attrelid
        where attname = 'franchise_idx' and relkind = 'r' and relnamespace = 'tenant'::regnamespace
          and pg_relation_size(oid) between 1 and 90000 and obj_description(oid) !~ '^Work table')");
    return session_->value("select string_agg(line, ',') from (" + each.toUtf8() + ") lines").split(',');
}

} // namespace test
