#include "support/chain.h"

#include "platform/db/installation.h"
#include "support/screen.h"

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
            group by c.oid) tables)",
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

} // namespace test
