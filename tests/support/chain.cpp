#include "support/chain.h"

#include "common/dm.h"
#include "platform/db/installation.h"
#include "support/screen.h"

#include <gtest/gtest.h>

namespace test {

// Rows only move: no trigger books or logs anything.
static void move(const QByteArray& sql)
{
    asMaker("set session_replication_role = replica;" + sql);
}

void giveFranchiseKey(const QString& key)
{
    const QString old = ask("select franchise_idx from directory.erp_user where us_code = 'HEAD'");
    move(QString(R"(
        do $do$ begin execute (
            select string_agg(statement, ';') from (
                select format('update %s set %s where %L in (%s)', c.oid::regclass,
                              string_agg(format('%1$I = replace(%1$I, %2$L, %3$L)', attname, 'OLD', 'NEW'), ', '),
                              'OLD', string_agg(quote_ident(attname), ', ')) as statement
                from pg_class c join pg_attribute a on a.attrelid = c.oid
                where c.relkind = 'r' and pg_get_userbyid(c.relowner) = 'darevodu_owner' and pg_relation_size(c.oid) > 0
                  and a.atttypid = 'text'::regtype and a.attgenerated = ''
                group by c.oid having bool_or(attname ~ 'fran|owner|lev_idx|code_idx|etc')) tables);
        end $do$)")
             .replace("OLD", old)
             .replace("NEW", key)
             .toUtf8());
    if (GetFranchiseIdx() == old) TByteLogin::instance().FranChiseID = key;
}

void giveMemberOwnSchema()
{
    if (tenant().isInTransaction()) throw std::logic_error("its schema stays: keep the changes first");
    db::Installation(server("postgres")).addTenant(tenant().server().database, "member");
    QByteArray sql = R"(
        update ecm_franchise_group set dbuser_id = 'member' where franchise_idx = 'F24010200003';
        update directory.ecm_franchise set brand_nameserver = 'member' where franchise_idx = 'F24010200003';)";
    for (const char* list : {"ecm_bankbook", "ecm_baesongcar", "ecm_baesongcourse", "ecm_controlcenter",
                             "ecm_jaje_master", "ecm_jaje_pi_1", "ecm_jaje_pi_2", "ecm_jaje_pi_3",
                             "ecm_jaje_purchase", "ecm_purchasecompany", "ecm_zone"})
        sql += QByteArray("insert into member.LIST select * from LIST where franchise_idx = 'F24010200003';")
                   .replace("LIST", list);
    for (const char* vouchers : {"erp_store_balju", "erp_store_banpum", "erp_store_disuse"})
        sql += QByteArray(R"(
            with heads as (delete from VOUCHERS where store_idx in (
                               select store_idx from directory.view_storeinfo_all where franchise_idx = 'F24010200003')
                           returning *),
                 lines as (delete from VOUCHERS_list where balju_idx in (select balju_idx from heads) returning *),
                 moved as (insert into member.VOUCHERS select * from heads)
            insert into member.VOUCHERS_list select * from lines;)")
                   .replace("VOUCHERS", vouchers);
    move(sql + "call refresh_group_views()");
}

void addNeighbour()
{
    move(R"(
        do $$
        declare
            list regclass;
        begin
            for list in select attrelid from pg_attribute join pg_class on oid = attrelid
                        where attname = 'franchise_idx' and relkind = 'r' and relnamespace = 'tenant'::regnamespace
                          and obj_description(oid) !~ '^Work table' loop
                execute format($q$insert into %1$s
                                  select copy.* from %1$s r, jsonb_populate_record(r, replace(to_jsonb(r)::text, %2$L, 'FX')::jsonb) copy
                                  where r.franchise_idx = %2$L on conflict do nothing$q$, list, 'F11062000001');
            end loop;
        end $$)");
}

Neighbour::Neighbour()
{
    addNeighbour();
    before_ = rows();
}

Neighbour::~Neighbour()
{
    QStringList changed;
    EXPECT_NO_THROW(changed = rows());
    for (const QString& line : before_)
        changed.removeOne(line);
    EXPECT_EQ(changed.join(' '), "") << "written in another franchise";
}

QStringList Neighbour::rows()
{
    const QString each = tenant().value(R"(
        select string_agg(format('select concat(%L, '' '', count(*), '' '', sum(hashtext(r::text))) as line from %s r
                                  where franchise_idx = ''FX''', attrelid::regclass, attrelid::regclass), ' union all ')
        from pg_attribute join pg_class on oid = attrelid
        where attname = 'franchise_idx' and relkind = 'r' and relnamespace = 'tenant'::regnamespace
          and obj_description(oid) !~ '^Work table')");
    return tenant().value("select string_agg(line, ',') from (" + each.toUtf8() + ") lines").split(',');
}

} // namespace test
