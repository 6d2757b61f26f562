#pragma once
#include "common/dm.h"
#include "support/screen.h"

#include <gtest/gtest.h>

namespace test {

// All tests of a program share a database, for what one of them enters and saves is gone when it ends:
//     Reports() : OneScreen("HEAD", {}, test::Passing::database()) { test::Passing::enter(…); }
//     test::Passing passing;
// A scene that many begin with is set once, for good: Passing::database(scene).
// Other sessions see nothing of what is entered later. A test that needs some takes a database of its own,
// and lets it stay.
class Passing {
  public:
    static const std::shared_ptr<Database>& database(const QByteArray& scene = {})
    {
        static auto* const end = static_cast<End*>(testing::AddGlobalTestEnvironment(new End));
        std::shared_ptr<Database>& database = end->databases[scene];
        if (!database) database = ownDatabase(scene);
        return database;
    }
    static std::shared_ptr<Database> ownDatabase(const QByteArray& scene = {})
    {
        auto database = std::make_shared<Database>();
        const auto maker = database->owner();
        maker->script(routines);
        maker->script(scene);
        return database;
    }
    // What was entered so far and from now on.
    void letStay() { transaction_.commit(); }
    // Sets the scene as the maker would.
    static void enter(const QByteArray& sql)
    {
        tenant().query("select enter_as_maker(:sql)", {{"sql", QString::fromUtf8(sql)}});
    }
    // 신촌점, of another brand, gets all that was entered for the tills of 강남점 before 2021: the same days,
    // numbers and codes, but other amounts, names and times.
    static void addTwinOfSales() { tenant().query("select add_twin_of_sales()"); }

  private:
    struct End : testing::Environment {
        void TearDown() override { databases.clear(); }
        std::map<QByteArray, std::shared_ptr<Database>> databases;
    };

    static constexpr auto routines = R"(
        create function enter_as_maker(sql text) returns void language plpgsql security definer as $$
        begin
            execute sql;
        end $$;
        create function add_twin_of_sales() returns void language plpgsql security definer set session_replication_role = replica as $$
        begin
            execute coalesce((
                select string_agg(format('insert into %1$s (store_idx, %2$s) select %3$L, %7$s from %1$s
                                          where store_idx = %4$L and %5$I < %6$L on conflict do nothing',
                                         name, columns, 'I24010200007', 'I24010200001', day, '2021', values), ';')
                from (select attrelid::regclass as name, bool_or(attname = 'store_idx') as is_of_store,
                             string_agg(quote_ident(attname), ',') filter (where attname <> 'store_idx') as columns,
                             string_agg(format(case when atttypid = 'numeric'::regtype then '3 * %I'
                                                    when attname ~ '^bill_no$|_dt$' then 'overlay(%I placing ''9'' from 1)'
                                                    when attname ~ '^card_(type|no|apv_no)$|_nm$|_msg$' then '''힣'' || %I'
                                                    else '%I' end, attname), ',') filter (where attname <> 'store_idx') as values,
                             max(attname) filter (where attname in ('sal_ymd', 'ymd')) as day
                      from pg_attribute join pg_stat_xact_user_tables on relid = attrelid
                      where n_tup_ins > 0 and schemaname = 'tenant' and attnum > 0 and attgenerated = '' and not attisdropped
                      group by 1) tables
                where day is not null and is_of_store), 'select'); -- nothing was entered
        end $$)";

    db::Transaction transaction_{tenant()};
};

} // namespace test
