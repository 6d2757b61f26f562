#include "platform/db/installation.h"

#include "jobs/runner.h"
#include "support/database.h"
#include "support/files.h"

#include <future>
#include <gtest/gtest.h>
#include <QCoreApplication>
#include <QProcess>
#include <QTemporaryDir>
#include <QTest>

namespace {

// A database of its own, which is dropped at the end.
struct Built {
    QString name;
    bool isNew;
    ~Built()
    {
        db::Session admin;
        admin.open(test::server("postgres"));
        admin.exec("drop database :name with (force)", {{"name", db::Name(name)}});
    }
    std::unique_ptr<db::Session> session(const QString& login) const
    {
        db::Server server = test::server(name);
        server.user = login;
        auto session = std::make_unique<db::Session>();
        session->open(server);
        return session;
    }
};

// A copy takes a tenth of the time.
Built copyNew()
{
    const QString name = QString("built_%1").arg(QCoreApplication::applicationPid()), first = name + "_first";
    static const Built source{first, db::Installation(test::server("postgres")).create(first)};
    db::Session admin;
    admin.open(test::server("postgres"));
    admin.exec("create database :name owner darevodu_owner template :source strategy file_copy",
               {{"name", db::Name(name)}, {"source", db::Name(first)}});
    return {name, source.isNew};
}

class Installation : public testing::Test {
  protected:
    bool addFranchise(const QString& name, const QString& login)
    {
        return installation.addFranchise(built.name, "tenant", name, login, [] { return "Start!"; });
    }
    // Terminals with their first option, expense items, message slots.
    QString prepared(const QString& login = "tenant") const
    {
        return built.session(login)->value(R"(
            select concat_ws(' ', (select count(*) from ss_option_pos where op_set_yn = 'Y'),
                             (select count(*) from erp_maintenance_fee_info), (select count(*) from erp_message_master)))");
    }
    const Built built = copyNew();
    db::Installation installation{test::server("postgres")};
    const std::unique_ptr<db::Session> maker = built.session("darevodu"), tenant = built.session("tenant");
};

// To a release in which orders have a colour.
class Upgrade : public Installation {
  protected:
    Upgrade()
    {
        tenant->exec("insert into erp_store_balju (balju_idx) values ('kept')");
        QProcess::execute("cp", {"-r", db::Installation::defaultFiles(), files});
        // Who changes a table writes it down twice: as it is now, and how an older one gets there.
        write("tenant/store_orders.sql",
              test::readFile(files + "/tenant/store_orders.sql")
                  .replace("create table erp_store_balju (", "create table erp_store_balju (colour text,"));
        write("changes/tenant/0001_colour.sql",
              "alter table erp_store_balju add colour text default 'red'; alter database " +
                  built.name.toLatin1() + " set work_mem = '32MB';");
        write("tenant/routines/news.sql",
              "create view news as select balju_idx, colour from erp_store_balju;");
    }
    void write(const QString& path, const QByteArray& text) const
    {
        test::writeFile(files + u'/' + path, text);
    }
    QStringList upgrade() const
    {
        return db::Installation(test::server("postgres"), files).upgrade(built.name);
    }
    const QTemporaryDir folder;
    const QString files = folder.filePath("database");
};

class Jobs : public Installation {
  protected:
    Jobs() { add("tenant.job_count", "language sql as 'insert into tenant.runs default values'"); }
    void add(const QByteArray& name, const QByteArray& body) const
    {
        maker->script(
            "set role darevodu_owner; create table if not exists tenant.runs (); create procedure " + name +
            "() " + body + "; reset role");
    }
    QStringList run() { return installation.runJobs(built.name); }
    int runs() const { return maker->value("select count(*) from tenant.runs").toInt(); }
};

} // namespace

TEST_F(Installation, AddsADatabaseAndItsTenantsOnce)
{
    EXPECT_TRUE(built.isNew);
    EXPECT_FALSE(installation.create(built.name));
    EXPECT_TRUE(installation.addTenant(built.name, "another"));
    EXPECT_FALSE(installation.addTenant(built.name, "another"));
    EXPECT_EQ(
        maker->value("select string_agg(server_id, ' ' order by server_id) from directory.ecm_nameserver"),
        "another tenant");
    // Without a search path of its own a login stands in its schema.
    tenant->exec("insert into erp_store_balju (balju_idx) values (sql_get_seq('I', 'ERPSTOREBALJU', 5))");
    EXPECT_EQ(built.session("another")->value("select count(*) from erp_store_balju"), "0");
}

TEST_F(Installation, RefusesATimeZoneThatIsUnknown)
{
    installation.timeZone = "Nowhere/Land";
    EXPECT_THROW(installation.create(built.name + "_nowhere"), db::Error);
    EXPECT_EQ(maker->value("select count(*) from pg_database where datname ^@ :name",
                           {{"name", built.name + "_nowhere"}}),
              "0");
}

TEST_F(Installation, AddsAFranchiseWithItsStoreAndLogin)
{
    installation.addTenant(built.name, "another");
    EXPECT_TRUE(installation.addFranchise(built.name, "another", "새봄", "saebom", [] { return "Start!"; }));
    EXPECT_FALSE(installation.addFranchise(built.name, "another", "새봄", "SAEBOM",
                                           [] { return ADD_FAILURE(), "x"; }));
    EXPECT_EQ(maker->value(R"(
        select brand_nameserver || store_nm || directory.is_password(us_idx, 'start!')
        from directory.erp_user join directory.ecm_franchise using (franchise_idx)
        join directory.ecm_brand using (franchise_idx) join directory.ecm_store_info using (brand_idx)
        where us_code = 'SAEBOM')"),
              "another새봄true");
}

TEST_F(Installation, AddsOneBrandOrStoreOfEachNameToItsOwner)
{
    addFranchise("새봄", "saebom");
    const auto addStore = [&](const char* name, const char* brand) {
        return installation.addStore(built.name, name, "saebom", brand);
    };
    EXPECT_TRUE(addStore("둘째", ""));
    EXPECT_FALSE(addStore("둘째", ""));
    EXPECT_THROW(installation.addBrand(built.name, "여름", "nobody"), db::Error);
    EXPECT_TRUE(installation.addBrand(built.name, "여름", "saebom"));
    EXPECT_FALSE(installation.addBrand(built.name, "여름", "saebom"));
    for (const char* brand : {"", "가을"})
        EXPECT_THROW(addStore("셋째", brand), db::Error);
    EXPECT_TRUE(addStore("둘째", "여름"));
    EXPECT_TRUE(addFranchise("새봄", "gaeul"));
}

TEST_F(Installation, AddsStoresThatCanBeginAtOnce)
{
    addFranchise("새봄", "saebom");
    EXPECT_EQ(prepared(), "1 3 1");
    installation.addBrand(built.name, "여름", "saebom");
    installation.addStore(built.name, "둘째", "saebom", "여름");
    EXPECT_EQ(tenant->value(R"(
        select string_agg(concat_ws(' ', brand_nm, store_nm, brand_use || store_use || erp_use || erp_order_enable_yn || yeosin_enabled,
                                    pos_no), ', ' order by store_idx)
        from directory.ecm_store_info join directory.ecm_brand using (brand_idx)
        join directory.edm_store_erp on erp_store_idx = store_idx join ss_master using (store_idx))"),
              "새봄 새봄 YYYYN 001, 여름 둘째 YYYYN 001");
    EXPECT_EQ(tenant->value("select count(*) from erp_store_banpum_reason_link"), "5");
    EXPECT_EQ(tenant->value("select count(*) from erp_jaje_master_bill_info"), "1");
}

TEST_F(Upgrade, AppliesAllChangesOrNone)
{
    installation.addTenant(built.name, "another");
    write("changes/tenant/0002_broken.sql", "alter table nothing add colour text;");
    try {
        upgrade();
        ADD_FAILURE();
    } catch (const db::Error& error) {
        EXPECT_TRUE(error.message().startsWith("another: changes/tenant/0002_broken.sql: ")) << error.what();
    }
    EXPECT_THROW(tenant->value("select colour from erp_store_balju"), db::Error);
    EXPECT_EQ(tenant->value("select count(*) from counted_bill"), "0"); // routines are still there
}

TEST_F(Upgrade, AppliesEachChangeAndSeedOnceToEveryTenant)
{
    installation.addTenant(built.name, "another");
    write("seed/tenant/colours.sql", "update erp_store_balju set colour = concat('dark', colour);");
    EXPECT_EQ(upgrade(), (QStringList{"another 0001_colour", "another seed colours", "tenant 0001_colour",
                                      "tenant seed colours"}));
    EXPECT_EQ(tenant->value("select balju_idx || colour from news"), "keptdarkred");
    EXPECT_EQ(built.session("another")->value("select count(*) from news"), "0");
    EXPECT_EQ(upgrade(), QStringList());
    write("seed/tenant/more.sql", "select");
    EXPECT_EQ(upgrade(), (QStringList{"another seed more", "tenant seed more"}));
    // A tenant that is built from the new files has them already.
    EXPECT_TRUE(db::Installation(test::server("postgres"), files).addTenant(built.name, "late"));
    EXPECT_EQ(upgrade(), QStringList());
}

TEST_F(Upgrade, GivesACopyOfAnOlderDatabaseItsOwnerAndItsRules)
{
    maker->exec("alter database :name owner to darevodu", {{"name", db::Name(built.name)}});
    maker->script(R"(
        alter table directory.ecm_store_info alter ceo_nm set statistics 100;
        insert into directory.ecm_store_info (store_idx, ceo_nm) values ('I1', '김사장');
        analyze directory.ecm_store_info)");
    upgrade();
    EXPECT_EQ(maker->value(
                  "select string_agg(attname, ' ') from pg_stats where attname in ('store_idx', 'ceo_nm')"),
              "store_idx");
    EXPECT_EQ(tenant->exec("insert into directory.elg_demon_log default values"), 1);
    EXPECT_THROW(tenant->exec("insert into directory.erp_user default values"), db::Error);
}

TEST_F(Upgrade, IsStoppedByNoLimitForAllSessionsAndNoTenantThatWasDropped)
{
    installation.addTenant(built.name, "dropped");
    maker->script("drop schema dropped cascade");
    for (const char* setting : {"search_path to tenant", "statement_timeout to '20ms'"})
        maker->exec(QByteArray("alter database :name set ") + setting, {{"name", db::Name(built.name)}});
    EXPECT_FALSE(upgrade().isEmpty());
}

TEST_F(Upgrade, DropsNoViewOfOthers)
{
    maker->script("create view report as select from tenant.counted_bill");
    EXPECT_THROW(upgrade(), db::Error);
    EXPECT_EQ(maker->value("select count(*) from report"), "0");
}

TEST_F(Upgrade, NotesAReleaseWithoutNewFilesToo)
{
    maker->script("update directory.erp_update set version = '0.9'");
    EXPECT_EQ(installation.upgrade(built.name), QStringList());
    EXPECT_EQ(tenant->value("select version from directory.erp_update"), ODU_VERSION);
}

TEST_F(Upgrade, WaitsForWhoIsSaving)
{
    db::Transaction saving(*tenant);
    tenant->exec("insert into erp_store_balju (balju_idx) values ('1')");
    const auto begin = [&] { return std::async(std::launch::async, [&] { return upgrade(); }); };
    auto first = begin(), second = begin(); // a program on another PC, which begins as well
    const QByteArray isWaiting = "select count(*) from pg_stat_activity where datname = current_database() "
                                 "and wait_event_type = 'Lock'";
    EXPECT_TRUE(QTest::qWaitFor([&] { return maker->value(isWaiting) == "2"; }, 30000));
    EXPECT_EQ(tenant->value("select count(*) from counted_bill"), "0"); // a view, which the upgrade renews
    saving.commit();
    EXPECT_EQ(first.get() + second.get(), QStringList("tenant 0001_colour"));
    EXPECT_EQ(maker->value("select count(*) from tenant.erp_store_balju"), "2");
}

// 1.6.1, and whichever was the last before the present commit.
class OlderRelease : public testing::TestWithParam<const char*> {};
INSTANTIATE_TEST_SUITE_P(From, OlderRelease,
                         testing::Values("f18158394464e46d9fa2b16cd7b5da9218086fcc",
                                         "$(git log -1 --format=%H -G^project HEAD~1 -- CMakeLists.txt)"));

// A table is written down twice; the change for older databases is easily forgotten, or added to one that the
// last release has brought.
TEST_P(OlderRelease, UpgradesWithItsRowsToTheTablesOfToday)
{
    const QTemporaryDir folder;
    const QString unpack = QString("cd \"$0\" && git archive %1 database | tar -xC \"$1\"").arg(GetParam());
    if (QProcess::execute("sh", {"-c", unpack, db::Installation::defaultFiles() + "/..", folder.path()}) != 0)
        GTEST_SKIP() << "there is no git, or its history begins later";
    const db::Server server = test::server("postgres");
    const auto build = [&](const QString& which, const QString& files) {
        const QString name = which + QString::number(QCoreApplication::applicationPid());
        return Built{name, db::Installation(server, files).create(name, "Saebom")};
    };
    const Built today = build("today", db::Installation::defaultFiles()),
                last = build("last", folder.filePath("database"));
    // Any login may have filled its tables with texts that fit into the old indexes alone, and somebody has
    // copied some by hand. The bills that tills have left '' in are due once more, and a class comes back
    // that was deleted after goods had been sold in it.
    last.session("darevodu")->script(R"(
        set session_replication_role = replica;
        do $$
        declare
            filled record;
            long constant text := (select string_agg(md5(i::text), '') from generate_series(1, 400) i);
        begin
            for filled in
                select attrelid::regclass as name, string_agg(quote_ident(attname), ', ') as columns,
                       string_agg(case when typcategory = 'D' then '''2026-01-01'''
                                       when typcategory = 'S' and not is_indexed then '$1' else '''1''' end, ', ') as row
                from pg_attribute join pg_class t on t.oid = attrelid join pg_type y on y.oid = atttypid
                cross join lateral (select exists (select from pg_index where indrelid = t.oid and attnum = any (indkey))) i (is_indexed)
                where relnamespace = '"Saebom"'::regnamespace and relkind = 'r' and attnum > 0 and not attisdropped
                  and (attnotnull or typcategory = 'S') and attidentity = '' and attgenerated = ''
                group by 1 loop
                execute format('insert into %s (%s) values (%s)', filled.name, filled.columns, filled.row) using long;
            end loop;
        end $$;
        insert into "Saebom".os_master (store_idx, sal_ymd, clr_cd) values ('I1', '20250101', '');
        insert into "Saebom".os_order (store_idx, prod_cd, prod_l1_cd) values ('1', '1', '9001');
        create table "Saebom".os_master_copy as table "Saebom".os_master;
        create table directory.erp_user_copy as table directory.erp_user;
        delete from schema_change
        where change in ('202612281330_tills_leave_nothing_empty', '202612301110_classes_of_what_was_sold');
        update installed_files set digest = '')");
    db::Installation(server).upgrade(last.name);
    const auto tenant = last.session("Saebom");
    EXPECT_EQ(tenant->value("select count(*) from erp_store_balju, ecm_ipgeum_record"), "1");
    EXPECT_EQ(tenant->value("select use_yn from pi_1 where prod_l1_cd = '9001'"), "N");
    EXPECT_EQ(tenant->value("select concat(clr_cd is null, first_day) from os_master "
                            "join goods_day_due using (store_idx) where store_idx = 'I1'"),
              "t20250101");
    const auto tables = [](const Built& built) {
        QSet<QString> lines;
        for (const db::Row row : built.session("darevodu")->query(R"(
                with ours as (select * from pg_class where relkind = 'r' and relowner = 'darevodu_owner'::regrole)
                select concat_ws(' ', t.oid::regclass, attname, format_type(atttypid, atttypmod), attnotnull, attidentity,
                                 attgenerated, attstattarget, pg_get_expr(adbin, adrelid)) as line
                from ours t join pg_attribute a on attrelid = t.oid and attnum > 0 and not attisdropped
                left join pg_attrdef on adrelid = t.oid and adnum = attnum
                union all
                select pg_get_indexdef(indexrelid) from pg_index join ours t on indrelid = t.oid
                union all
                select concat_ws(' ', t.oid::regclass, conname, pg_get_constraintdef(c.oid))
                from pg_constraint c join ours t on conrelid = t.oid)"))
            lines += row.text("line");
        return lines;
    };
    const QSet<QString> upgraded = tables(last), fresh = tables(today);
    EXPECT_EQ((fresh - upgraded).values().join('\n').toStdString(), "");
    EXPECT_EQ((upgraded - fresh).values().join('\n').toStdString(), "");
}

TEST_F(Jobs, PrepareStoresAndTillsThatWereEnteredByHand)
{
    installation.addTenant(built.name, "another");
    addFranchise("새봄", "saebom");
    maker->script(R"(
        delete from tenant.erp_maintenance_fee_info where maintenance_idx = '002';
        insert into tenant.ss_master (store_idx, pos_no) select store_idx, '002' from tenant.ss_master;
        insert into directory.ecm_store_info (store_idx, brand_idx) select 'I2', brand_idx from directory.ecm_brand)");
    EXPECT_EQ(run(), QStringList());
    EXPECT_EQ(prepared() + '|' + prepared("another"), "3 5 1|0 0 0");
}

TEST_F(Jobs, GatherStatisticsOfFewRowsToo)
{
    addFranchise("새봄", "saebom");
    run();
    EXPECT_EQ(
        maker->value("select count(*) from pg_stats where (tablename, attname) = ('ecm_brand', 'brand_idx')"),
        "1");
}

TEST_F(Jobs, ThatFailAreNamedAndTakenBack)
{
    add("tenant.job_a", "language plpgsql as $$ begin delete from runs; raise E'out of\npaper'; end $$");
    maker->script("insert into tenant.runs default values");
    const QStringList failures = run();
    ASSERT_EQ(failures.size(), 1);
    EXPECT_TRUE(failures[0].startsWith("tenant.job_a: ") && failures[0].contains("out of paper"));
    EXPECT_EQ(runs(), 2);
}

// What they fill the dump would fill once more, and then its keys fail.
TEST_F(Jobs, WaitUntilADumpIsRestored)
{
    const Built half{built.name + "_half", false};
    maker->exec("create database :name", {{"name", db::Name(half.name)}});
    const auto restore = [&](const QString& sections) {
        const QString command =
            "pg_dump -h $0 -U darevodu $2 $1 | psql -h $0 -U darevodu -qo /dev/null ${1}_half";
        return QProcess::execute("sh", {"-c", command, test::server({}).host, built.name, sections});
    };
    const auto runs = [&] {
        EXPECT_EQ(installation.runJobs(half.name), QStringList());
        return half.session("darevodu")->value("select count(*) from tenant.runs");
    };
    ASSERT_EQ(restore("--section=pre-data --section=data"), 0);
    EXPECT_EQ(runs(), "0");
    ASSERT_EQ(restore("--section=post-data"), 0);
    EXPECT_EQ(runs(), "1");
}

TEST_F(Jobs, RunOnceAtATime)
{
    const db::Transaction anotherRun(*maker);
    maker->query("select from installed_files for update");
    EXPECT_EQ(run(), QStringList());
    EXPECT_EQ(runs(), 0);
}

TEST_F(Jobs, ThatWaitForALockHoldUpNoOther)
{
    installation.addTenant(built.name, "another");
    add("another.job_a", "language sql as 'delete from another.erp_opinion_type'");
    const auto another = built.session("another");
    another->script("select pg_advisory_lock(hashtext('jobs'), 0); begin; lock erp_opinion_type");
    const QStringList failures = run();
    ASSERT_EQ(failures.size(), 1);
    EXPECT_TRUE(failures[0].startsWith("another.job_a: "));
    EXPECT_EQ(runs(), 1);
}

TEST_F(Jobs, ThatTakeLongLeaveTheOthersToTheNextRun)
{
    installation.addTenant(built.name, "another");
    add("another.job_a", R"(language plpgsql as $$
        begin
            for n in 1 .. 1000 loop
                perform pg_sleep(0.01);
                if exists (select from tenant.runs) then return; end if;
            end loop;
            raise 'nobody else had a turn';
        end $$)");
    auto busy = std::async([&] { return db::Installation(test::server("postgres")).runJobs(built.name); });
    // The server would end the idle connection by itself.
    EXPECT_TRUE(QTest::qWaitFor([&] {
        return maker->value(R"(
            select count(pg_terminate_backend(turn.pid)) from pg_stat_activity turn join pg_stat_activity job using (datname)
            where datname = current_database() and turn.state = 'idle in transaction' and job.query = 'call "job_a"()')") ==
               "1";
    }));
    EXPECT_EQ(run(), QStringList());
    EXPECT_EQ(busy.get(), QStringList());
}

TEST_F(Jobs, AreRunAgainAndAgainByTheRunner)
{
    {
        const jobs::Runner runner(installation, built.name, std::chrono::hours(1));
        EXPECT_TRUE(QTest::qWaitFor([&] { return runs() == 1; }, 30000));
    } // and doesn't wait for the hour
    const jobs::Runner runner(installation, built.name, std::chrono::milliseconds(10));
    EXPECT_TRUE(QTest::qWaitFor([&] { return runs() > 2; }, 30000));
}
