#include "platform/db/installation.h"

#include "jobs/runner.h"
#include "platform/db/cluster.h"
#include "support/database.h"

#include <future>
#include <gtest/gtest.h>
#include <QCoreApplication>
#include <QDir>
#include <QProcess>
#include <QTcpServer>
#include <QTemporaryDir>
#include <QTest>
#include <QThread>

using db::Installation;

namespace {

// A database of its own, which is dropped at the end.
struct Built {
    QString name = QString("built_%1").arg(QCoreApplication::applicationPid());
    bool isNew = Installation(test::server("postgres")).create(name);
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

QString start()
{
    return "Start!";
}

// A server that is reached over the network, and so asks for passwords.
struct Place {
    static int freePort()
    {
        QTcpServer probe;
        probe.listen(QHostAddress::LocalHost);
        return probe.serverPort();
    }
    Place()
    {
        cluster.start();
        db::Session admin;
        admin.open(address);
        admin.changePassword("darevodu", "admin");
        address.host = "127.0.0.1";
        address.password = "admin";
    }
    ~Place() { cluster.stop(); }

    QTemporaryDir folder{"/tmp/darevodu-XXXXXX"};
    db::Cluster cluster{folder.path(), {.durable = false, .tcpPort = freePort()}};
    db::Server address = cluster.server("postgres");
};

void copyFolder(const QString& from, const QString& to)
{
    QDir().mkpath(to);
    for (const QFileInfo& entry : QDir(from).entryInfoList(QDir::AllEntries | QDir::NoDotAndDotDot)) {
        const QString target = to + u'/' + entry.fileName();
        entry.isDir() ? copyFolder(entry.filePath(), target) : void(QFile::copy(entry.filePath(), target));
    }
}

void write(const QString& path, const QByteArray& text)
{
    QDir().mkpath(QFileInfo(path).path());
    QFile file(path);
    ASSERT_TRUE(file.open(QFile::WriteOnly));
    file.write(text);
}

} // namespace

TEST(Installation, AddsTenantsAndFranchises)
{
    const Built built;
    EXPECT_TRUE(built.isNew);
    Installation installation(test::server("postgres"));
    EXPECT_FALSE(installation.create(built.name));
    EXPECT_TRUE(installation.addTenant(built.name, "another"));
    EXPECT_FALSE(installation.addTenant(built.name, "another"));

    const auto maker = built.session("darevodu"), tenant = built.session("tenant"),
               another = built.session("another");
    // Without a search path of its own a login stands in its schema.
    tenant->exec("insert into erp_store_balju (balju_idx) values (sql_get_seq('I', 'ERPSTOREBALJU', 5))");
    EXPECT_EQ(another->value("select count(*) from erp_store_balju"), "0");
    maker->exec("set search_path to directory, public");
    EXPECT_EQ(maker->value("select string_agg(server_id, ' ' order by server_id) from ecm_nameserver"),
              "another tenant");

    EXPECT_TRUE(installation.addFranchise(built.name, "another", "새봄", "saebom", start));
    EXPECT_FALSE(installation.addFranchise(built.name, "another", "새봄", "SAEBOM",
                                           [] { return ADD_FAILURE(), "x"; }));
    EXPECT_EQ(
        maker->value(
            "select brand_nameserver || store_nm || directory.is_password(us_idx, 'start!') "
            "from erp_user join ecm_franchise using (franchise_idx) join ecm_brand using (franchise_idx) "
            "join ecm_store_info using (brand_idx) where us_code = 'SAEBOM'"),
        "another새봄true");

    // The master of a franchise group reads the orders of its members.
    maker->script(R"(
        insert into ecm_brand (brand_idx, franchise_idx) values ('B1', 'F1'), ('B2', 'F2');
        insert into ecm_store_info (store_idx, brand_idx) values ('I1', 'B1'), ('I2', 'B2'))");
    maker->exec(
        "insert into tenant.ecm_franchise_group (master_franchise_idx, franchise_idx, dbuser_id, is_use) "
        "values ('F1', 'F2', 'another', 'Y')");
    another->exec("insert into erp_store_balju (balju_idx, store_idx) values ('1', 'I1'), ('2', 'I2')");
    another->exec(
        "insert into erp_store_balju_list (balju_list_idx, balju_idx) values ('1', '1'), ('2', '2')");
    EXPECT_EQ(tenant->value("select string_agg(master_franchise_idx || franchise_idx || balju_idx, ' ') "
                            "from erp_store_balju_group join erp_store_balju_list_group "
                            "using (master_franchise_idx, franchise_idx, balju_idx)"),
              "F1F22");
    // Also those that are no members, but only as long as one is.
    const QByteArray orders = "select count(*) from erp_store_balju_all where home = 'another'";
    EXPECT_EQ(tenant->value(orders), "2");
    maker->exec("update tenant.ecm_franchise_group set is_use = 'N'");
    EXPECT_EQ(tenant->value(orders), "0");
    EXPECT_NO_THROW(tenant->query("select from erp_store_balju_group where store_idx::integer > 0"))
        << "an error would tell the stores";
}

TEST(Installation, AddsBrandsAndStoresThatCanBeginAtOnce)
{
    const Built built;
    Installation installation(test::server("postgres"));
    installation.addFranchise(built.name, "tenant", "새봄", "saebom", start);
    EXPECT_TRUE(installation.addStore(built.name, "둘째", "saebom"));
    EXPECT_FALSE(installation.addStore(built.name, "둘째", "saebom"));
    EXPECT_THROW(installation.addBrand(built.name, "여름", "nobody"), db::Error);
    EXPECT_TRUE(installation.addBrand(built.name, "여름", "saebom"));
    EXPECT_FALSE(installation.addBrand(built.name, "여름", "saebom"));
    for (const char* brand : {"", "가을"})
        EXPECT_THROW(installation.addStore(built.name, "셋째", "saebom", brand), db::Error);
    EXPECT_TRUE(installation.addStore(built.name, "셋째", "saebom", "여름"));

    const auto tenant = built.session("tenant");
    EXPECT_EQ(tenant->value(R"(
        select string_agg(concat_ws(' ', brand_nm, store_nm, brand_use || store_use || erp_use || erp_order_enable_yn || yeosin_enabled,
                                    pos_no), ', ' order by store_idx)
        from directory.ecm_store_info join directory.ecm_brand using (brand_idx)
        join directory.edm_store_erp on erp_store_idx = store_idx join ss_master using (store_idx))"),
              "새봄 새봄 YYYYN 001, 새봄 둘째 YYYYN 001, 여름 셋째 YYYYN 001");
    EXPECT_EQ(tenant->value("select count(*) from erp_store_banpum_reason_link"), "5");
    EXPECT_EQ(tenant->value("select count(*) from erp_jaje_master_bill_info"), "1");

    // Others may bear the same names.
    EXPECT_TRUE(installation.addStore(built.name, "둘째", "saebom", "여름"));
    EXPECT_TRUE(installation.addFranchise(built.name, "tenant", "새봄", "gaeul", start));
}

TEST(Installation, CreatesNothingThatNobodyCanLogInTo)
{
    const Place place;
    Installation installation(place.address);
    QString password = "first";
    installation.askDirectoryPassword = [&] { return password; };
    const auto logIn = [&](const QString& database, const QString& user, const QString& secret) {
        db::Session().open({place.address.host, place.address.port, database, user, secret});
    };
    installation.create("one");
    QFile log(place.folder.filePath("server.log"));
    ASSERT_TRUE(log.open(QFile::ReadOnly));
    EXPECT_EQ(log.readAll().count("ERROR"), 0);

    password = "second";
    EXPECT_THROW(installation.create("two"), db::Error) << "its tenant's login is that of the first";
    EXPECT_TRUE(installation.create("two", "other"));
    EXPECT_NO_THROW(logIn("one", "directory", "first"));

    db::Session admin;
    admin.open(place.address);
    admin.script("drop database one with (force)");
    admin.script("drop database two with (force)");
    EXPECT_TRUE(installation.create("one"));
    EXPECT_NO_THROW(logIn("one", "directory", "second"));
    db::Server one = place.address;
    one.database = "one";
    admin.open(one);
    EXPECT_NO_THROW(logIn("one", "tenant", admin.value("select server_pwd from directory.ecm_nameserver")));
}

TEST(Installation, UpgradesAsAWholeOrNotAtAll)
{
    const Built built;
    Installation(test::server("postgres")).addTenant(built.name, "another");
    const auto tenant = built.session("tenant"), another = built.session("another");
    tenant->exec("insert into erp_store_balju (balju_idx) values ('kept')");
    // As in a copy of an older database.
    const auto maker = built.session("darevodu");
    maker->exec("alter database :name owner to darevodu", {{"name", db::Name(built.name)}});
    maker->script(R"(
        alter table directory.ecm_store_info alter ceo_nm set statistics 100;
        insert into directory.ecm_store_info (store_idx, ceo_nm) values ('I1', '김사장');
        analyze directory.ecm_store_info)");

    const QTemporaryDir folder;
    const QString files = folder.filePath("database");
    copyFolder(Installation::defaultFiles(), files);
    // Who changes a table writes it down twice: as it is now, and how an older one gets there.
    QFile orders(files + "/tenant/store_orders.sql");
    ASSERT_TRUE(orders.open(QFile::ReadOnly));
    write(files + "/tenant/store_orders.sql",
          orders.readAll().replace("create table erp_store_balju (",
                                   "create table erp_store_balju (colour text,"));
    write(files + "/changes/tenant/0001_colour.sql",
          "alter table erp_store_balju add colour text default 'red'; alter database " +
              built.name.toLatin1() + " set work_mem = '32MB';");
    write(files + "/changes/tenant/0002_broken.sql", "alter table nothing add colour text;");
    write(files + "/tenant/routines/news.sql",
          "create view news as select balju_idx, colour from erp_store_balju;");
    Installation next(test::server("postgres"), files);
    try {
        next.upgrade(built.name);
        ADD_FAILURE();
    } catch (const db::Error& error) {
        EXPECT_TRUE(error.message().startsWith("another: changes/tenant/0002_broken.sql: ")) << error.what();
    }
    EXPECT_THROW(tenant->value("select colour from erp_store_balju"), db::Error);
    EXPECT_EQ(tenant->value("select count(*) from counted_bill"), "0"); // routines are still there

    QFile::remove(files + "/changes/tenant/0002_broken.sql");
    write(files + "/seed/tenant/colours.sql", "update erp_store_balju set colour = concat('dark', colour);");
    EXPECT_EQ(next.upgrade(built.name), (QStringList{"another 0001_colour", "another seed colours",
                                                     "tenant 0001_colour", "tenant seed colours"}));
    EXPECT_EQ(tenant->value("select balju_idx || colour from news"), "keptdarkred");
    EXPECT_EQ(another->value("select count(*) from news"), "0");
    EXPECT_EQ(maker->value(
                  "select string_agg(attname, ' ') from pg_stats where attname in ('store_idx', 'ceo_nm')"),
              "store_idx");
    EXPECT_EQ(tenant->exec("insert into directory.elg_demon_log default values"), 1); // and so are the rights
    EXPECT_THROW(tenant->exec("insert into directory.erp_user default values"), db::Error);
    EXPECT_EQ(next.upgrade(built.name), QStringList());

    write(files + "/seed/tenant/more.sql", "select");
    EXPECT_EQ(next.upgrade(built.name), (QStringList{"another seed more", "tenant seed more"}));

    // A release without new files is one too.
    built.session("darevodu")->script("update directory.erp_update set version = '0.9'");
    EXPECT_EQ(next.upgrade(built.name), QStringList());
    EXPECT_EQ(tenant->value("select version from directory.erp_update"), ODU_VERSION);

    // A database that is built from the new files has the change already.
    EXPECT_TRUE(next.addTenant(built.name, "late"));
    EXPECT_EQ(next.upgrade(built.name), QStringList());
}

TEST(Installation, AnUpgradeWaitsForWhoIsSaving)
{
    const Built built;
    const auto maker = built.session("darevodu"), tenant = built.session("tenant");
    maker->script("update installed_files set digest = 'older'");
    db::Transaction saving(*tenant);
    tenant->exec("insert into erp_store_balju (balju_idx) values ('1')");
    const auto begin = [&] {
        return std::async(std::launch::async,
                          [&] { return Installation(test::server("postgres")).upgrade(built.name); });
    };
    auto upgrade = begin(), second = begin(); // a program on another PC, which begins as well
    const QByteArray isWaiting = "select count(*) from pg_stat_activity where datname = current_database() "
                                 "and wait_event_type = 'Lock'";
    EXPECT_TRUE(QTest::qWaitFor([&] { return maker->value(isWaiting) == "2"; }, 30000));
    EXPECT_EQ(tenant->value("select count(*) from counted_bill"), "0"); // a view, which the upgrade renews
    saving.commit();
    EXPECT_EQ(upgrade.get() + second.get(), QStringList());
    EXPECT_EQ(maker->value("select count(*) from tenant.erp_store_balju"), "1");
}

// A table is written down twice; the change for older databases is easily forgotten.
TEST(Installation, UpgradesTheLastReleaseToTheTablesOfToday)
{
    const QTemporaryDir folder;
    const QString unpack = "cd \"$0\" && git archive f18158394464e46d9fa2b16cd7b5da9218086fcc database | tar "
                           "-xC \"$1\""; // 1.6.1
    if (QProcess::execute("sh", {"-c", unpack, Installation::defaultFiles() + "/..", folder.path()}) != 0)
        GTEST_SKIP() << "there is no git, or its history begins later";
    const db::Server server = test::server("postgres");
    const auto build = [&](const QString& which, const QString& files) {
        const QString name = which + QString::number(QCoreApplication::applicationPid());
        return Built{name, Installation(server, files).create(name, "Saebom")};
    };
    const Built today = build("today", Installation::defaultFiles()),
                last = build("last", folder.filePath("database"));
    // Any login may have filled its tables with texts that fit into the old indexes alone, and somebody has
    // copied some by hand. The bills that tills have left '' in are due once more.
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
        create table "Saebom".os_master_copy as table "Saebom".os_master;
        create table directory.erp_user_copy as table directory.erp_user;
        delete from schema_change where change = '202612281330_tills_leave_nothing_empty')");
    Installation(server).upgrade(last.name);
    const auto tenant = last.session("Saebom");
    EXPECT_EQ(tenant->value("select count(*) from erp_store_balju, ecm_ipgeum_record"), "1");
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

TEST(Installation, ATenantOnAServerOfItsOwnSeesTheSameDirectory)
{
    Place home, away;
    Installation first(home.address);
    first.timeZone = "Nowhere/Land";
    EXPECT_THROW(first.create("chain"), db::Error);
    first.timeZone = "Pacific/Chatham";
    first.create("chain");
    db::Server directory = home.address;
    directory.database = "chain";
    Installation there(away.address);
    EXPECT_THROW(Installation(away.address, away.folder.filePath("no files"))
                     .addRemoteTenant("busan", "busan", directory),
                 db::Error);
    EXPECT_TRUE(there.addRemoteTenant("busan", "busan", directory));
    db::Session far;
    far.open(away.address);
    far.script("drop database busan with (force)"); // as after a command that was ended, or an older backup
    EXPECT_TRUE(there.addRemoteTenant("busan", "busan", directory));
    EXPECT_FALSE(there.addRemoteTenant("busan", "busan", directory));
    EXPECT_TRUE(there.addRemoteTenant("busan", "daegu", directory));
    // A database of that name on a further server would take over the link.
    EXPECT_THROW(first.addRemoteTenant("busan", "ulsan", directory), db::Error);
    for (const char* login : {"darevodu", "darevodu_program", "busan_link"})
        EXPECT_THROW(first.addTenant("chain", login), db::Error) << login;

    // As the program does: the directory tells where the tenant is.
    db::Session main;
    main.open(directory);
    db::Server remote = away.address;
    remote.database = "busan";
    far.open(remote);
    // As in a directory from an older backup.
    main.script("alter role busan_link rename to lost");
    main.script("delete from directory.ecm_nameserver where server_id = 'daegu'");
    EXPECT_TRUE(there.addRemoteTenant("busan", "daegu", directory));
    const db::Row place =
        main.query("select * from directory.ecm_nameserver where server_idx = 'busan'").first();
    EXPECT_EQ(main.value("show timezone"), "Pacific/Chatham");
    EXPECT_EQ(far.value("show timezone"), "Pacific/Chatham");
    db::Session tenant;
    tenant.open({.host = place.text("server_ip"),
                 .port = place.integer("server_port"),
                 .database = place.text("server_sid"),
                 .user = place.text("server_id"),
                 .password = place.text("server_pwd")});

    EXPECT_THROW(tenant.exec("create temp table mine ()"), db::Error);
    const QByteArray drawKey = "select directory.sql_get_seq('', 'ERPUSER', 5)";
    const qint64 key = tenant.value(drawKey).toLongLong();
    EXPECT_EQ(main.value(drawKey).toLongLong(), key + 1);
    EXPECT_TRUE(tenant.value("select sql_get_seq('I', 'ERPSTOREBALJU', 5)").endsWith("00001"));
    main.exec("insert into directory.ecm_franchise (franchise_idx, brand_nameserver) values ('F1', 'busan'), "
              "('F2', 'tenant')");
    const QByteArray addUser = R"(
        insert into directory.erp_user (franchise_idx, us_name, us_code, us_pass, us_fran_or_store, us_use_yn)
        values (:franchise, '김', 'KIM', directory.password_hash('pw'), '1', 'Y'))";
    tenant.exec(addUser, {{"franchise", "F1"}});
    tenant.exec("update directory.erp_user set us_name = :name where us_code = 'KIM'", {{"name", "이"}});
    const QByteArray user =
        "select us_idx || us_name || us_ctrl_store_type from directory.erp_user where us_code = 'KIM'";
    EXPECT_EQ(tenant.value(user), QString("I%1이0").arg(key + 2));
    EXPECT_EQ(tenant.value(user), main.value(user));
    EXPECT_EQ(tenant.value("select directory.is_password(us_idx, 'PW') from directory.erp_user"), "t");
    EXPECT_THROW(tenant.value("select us_pass from directory.erp_user"), db::Error);
    main.exec("insert into directory.ecm_brand (brand_idx, franchise_idx) values ('B1', 'F1')");
    main.exec("insert into directory.ecm_store_info (store_idx, store_nm, brand_idx) values ('I1', "
              "'해운대점', 'B1')");
    EXPECT_EQ(tenant.value("select store_nm from store_scope((select us_idx from directory.erp_user))"),
              "해운대점");

    // Whoever gets in is taken for one of its tenants: not those of other databases, nor after an upgrade.
    const QByteArray admitted =
        "select string_agg(rolname, ' ' order by rolname) from pg_roles "
        "where rolcanlogin and has_database_privilege(oid, current_database(), 'connect')";
    far.script("create role ulsan login in role darevodu_program");
    EXPECT_EQ(far.value(admitted), "busan daegu darevodu");
    far.script("grant connect on database busan to public"); // as in older ones
    db::Server guest = away.cluster.server("busan");
    guest.user = "ulsan";
    db::Session intruder;
    intruder.open(guest);

    // What the directory has learned since arrives with the next upgrade.
    main.exec("create function directory.latest() returns text return 'news'");
    EXPECT_EQ(there.upgrade("busan"), QStringList());
    EXPECT_EQ(far.value(admitted), "busan daegu darevodu");
    EXPECT_THROW(intruder.query("select"), db::ConnectionLost);
    EXPECT_EQ(tenant.value("select directory.latest()"), "news");
    EXPECT_EQ(tenant.value(drawKey).toLongLong(), key + 3);
    EXPECT_EQ(tenant.value(user), main.value(user));

    // The jobs bring the message logs of a new month, and no tenant takes away the rights on them.
    EXPECT_THROW(tenant.exec("drop owned by darevodu_program"), db::Error);
    EXPECT_EQ(first.runJobs("chain"), QStringList());
    EXPECT_EQ(there.runJobs("busan"), QStringList());
    const QByteArray log =
        main.value("select 'message.' || min(kakao_name) from directory.view_kakao_table_list").toLatin1();
    EXPECT_EQ(tenant.value("select count(*) from " + log), "0");

    // A routine over there sees what the open transaction has written over there.
    const QString sender = main.value("select us_idx from directory.erp_user");
    for (const char* product : {"", ", '3001'", ""}) // only one that is named changes what is there
        main.exec(QByteArray("call directory.open_message_account(:user") + product + ')',
                  {{"user", sender}});
    {
        db::Transaction sending(tenant);
        tenant.exec(
            R"(insert into message.send_new_temp (tmp_seq, send_tmp_cd, send_user_idx, send_gubun, send_phone)
                       values (message.send_temp_seq(), 'B', :user, 'F', '01000000001'))",
            {{"user", sender}});
        EXPECT_EQ(tenant.value("select message.fn_new_combine_sms('F1', :user, 'B', '15880000', 'F', '안녕', "
                               "null, 'Y', null)",
                               {{"user", sender}}),
                  "SUCCESS-1-1");
    }
    EXPECT_EQ(main.value("select count(*) from message.sc_tran"), "0");

    // The link is held like a login of its tenants.
    EXPECT_EQ(
        tenant.value(
            "select server_pwd from directory.admit_within_group((select us_idx from directory.erp_user))"),
        place.text("server_pwd"));
    EXPECT_THROW(tenant.exec("select directory.log_in('KIM', 'pw')"), db::Error);
    main.exec("update directory.erp_user set franchise_idx = 'F2', us_code = 'LEE'");
    EXPECT_EQ(tenant.exec("update directory.erp_user set us_pass = 'mine'"), 0);
    EXPECT_THROW(tenant.exec(addUser, {{"franchise", "F2"}}), db::Error);
    EXPECT_EQ(
        tenant.value(
            "select server_id from directory.admit_within_group((select us_idx from directory.erp_user))"),
        "");

    // What the login of every PC does to itself is undone with a new password.
    db::Server visitor = home.cluster.server("chain");
    visitor.user = "directory";
    db::Session vandal, next;
    vandal.open(visitor);
    vandal.script(R"(alter role directory set default_transaction_read_only = on;
                     alter role directory in database chain set default_transaction_read_only = on)");
    first.changeDirectoryPassword("new");
    visitor.host = home.address.host;
    visitor.password = "new";
    next.open(visitor);
    EXPECT_EQ(next.value("show default_transaction_read_only"), "off");
    EXPECT_EQ(next.value("show track_activities"), "off"); // each PC would read the passwords of others

    // So is what a tenant's login does.
    tenant.script("alter role busan password 'mine'");
    there.renewTenantPassword("busan", directory);
    EXPECT_THROW(tenant.query("select"), db::ConnectionLost); // who has the former password
    EXPECT_THROW(there.renewTenantPassword("darevodu", directory), db::Error);
    remote.user = "busan";
    remote.password = main.value("select server_pwd from directory.ecm_nameserver where server_id = 'busan'");
    EXPECT_NO_THROW(next.open(remote));
}

TEST(Installation, PreparesNewStoresAndRunsEveryJob)
{
    const Built built;
    Installation installation(test::server("postgres"));
    installation.addTenant(built.name, "another");
    installation.addFranchise(built.name, "tenant", "새봄", "saebom", start);
    const auto maker = built.session("darevodu"), tenant = built.session("tenant");
    EXPECT_EQ(tenant->value("select source from pg_settings where name = 'jit'"), "database");
    // Terminals with their first option, expense items, message slots.
    const QByteArray prepared = R"(
        select concat_ws(' ', (select count(*) from ss_option_pos where op_set_yn = 'Y'),
                         (select count(*) from erp_maintenance_fee_info), (select count(*) from erp_message_master)))";
    EXPECT_EQ(tenant->value(prepared), "1 3 1");

    maker->script(R"(
        delete from tenant.erp_maintenance_fee_info where maintenance_idx = '002';
        insert into tenant.ss_master (store_idx, pos_no) select store_idx, '002' from tenant.ss_master;
        insert into directory.ecm_store_info (store_idx, brand_idx) select 'I2', brand_idx from directory.ecm_brand;
        set role darevodu_owner;
        create procedure tenant.job_a() language plpgsql
        as $$ begin delete from erp_message_master; delete from ss_master; raise E'out of\npaper'; end $$)");
    const QStringList failures = installation.runJobs(built.name);
    ASSERT_EQ(failures.size(), 1);
    EXPECT_TRUE(failures[0].startsWith("tenant.job_a: ") && failures[0].contains("out of paper"));
    // Few rows have statistics too.
    EXPECT_EQ(
        maker->value("select count(*) from pg_stats where (tablename, attname) = ('ecm_brand', 'brand_idx')"),
        "1");
    EXPECT_EQ(tenant->value(prepared), "3 5 1");
    EXPECT_EQ(built.session("another")->value(prepared), "0 0 0");
}

TEST(Installation, ARestoredServerGivesNoKeyOutAgain)
{
    Place place;
    Installation(place.address).create("chain");
    db::Server server = place.address;
    server.database = "chain";
    const auto draw = [&] {
        db::Session session;
        session.open(server);
        return session.value("select directory.sql_get_seq('', 'STORE', 5)").toLongLong();
    };
    const qint64 lost = draw();
    place.cluster.stop();
    QThread::sleep(2); // no backup is restored sooner
    place.cluster.start();
    db::Session restored;
    restored.open(server);
    restored.script("alter sequence directory.\"key_STORE_5\" restart");
    EXPECT_GT(draw(), lost);
}

// What they fill the dump would fill once more, and then its keys fail.
TEST(Installation, NoJobRunsWhileADumpIsBeingRestored)
{
    const Built built;
    Installation installation(test::server("postgres"));
    installation.addFranchise(built.name, "tenant", "새봄", "saebom", start);
    const Built half{built.name + "_half", false};
    built.session("darevodu")->exec("create database :name", {{"name", db::Name(half.name)}});
    const auto restore = [&](const QString& sections) {
        const QString command =
            "pg_dump -h $0 -U darevodu $2 $1 | psql -h $0 -U darevodu -qo /dev/null ${1}_half";
        return QProcess::execute("sh", {"-c", command, test::server({}).host, built.name, sections});
    };
    const auto maker = half.session("darevodu");
    const auto items = [&] {
        EXPECT_EQ(installation.runJobs(half.name), QStringList());
        return maker->value("select count(*) from tenant.erp_maintenance_fee_info");
    };
    ASSERT_EQ(restore("--section=pre-data --section=data"), 0);
    maker->script("delete from tenant.erp_maintenance_fee_info"); // as if they were still to come
    EXPECT_EQ(items(), "0");
    ASSERT_EQ(restore("--section=post-data"), 0);
    EXPECT_EQ(items(), "3");
}

TEST(Installation, NoLoginHoldsUpTheJobsOfOthers)
{
    const Built built;
    Installation installation(test::server("postgres"));
    installation.addTenant(built.name, "another");
    const auto maker = built.session("darevodu"), another = built.session("another");
    maker->script(R"(
        set role darevodu_owner;
        create procedure another.job_a() language sql as 'delete from another.erp_opinion_type';
        create procedure tenant.job_a() language sql as 'insert into tenant.erp_opinion_type default values')");
    const auto runs = [&] { return maker->value("select count(*) from tenant.erp_opinion_type").toInt(); };
    const int before = runs();
    {
        const db::Transaction anotherRun(*maker);
        maker->query("select from installed_files for update");
        EXPECT_EQ(installation.runJobs(built.name), QStringList());
        EXPECT_EQ(runs(), before);
    }
    another->script("select pg_advisory_lock(hashtext('jobs'), 0); begin; lock erp_opinion_type");
    const QStringList failures = installation.runJobs(built.name);
    ASSERT_EQ(failures.size(), 1);
    EXPECT_TRUE(failures[0].startsWith("another.job_a: "));
    EXPECT_EQ(runs(), before + 1);

    // One that is busy for long ends when the next run has done the jobs of others. The server would end the
    // idle connection by itself.
    another->script("rollback");
    maker->script(R"(
        create or replace procedure another.job_a() language plpgsql as $$
        declare
            before constant bigint := (select count(*) from tenant.erp_opinion_type);
        begin
            for n in 1 .. 1000 loop
                perform pg_sleep(0.01);
                if (select count(*) from tenant.erp_opinion_type) > before then return; end if;
            end loop;
            raise 'nobody else had a turn';
        end $$)");
    auto busy = std::async([&] { return Installation(test::server("postgres")).runJobs(built.name); });
    EXPECT_TRUE(QTest::qWaitFor([&] {
        return built.session("darevodu")->value(R"(
            select count(pg_terminate_backend(turn.pid)) from pg_stat_activity turn join pg_stat_activity job using (datname)
            where datname = current_database() and turn.state = 'idle in transaction' and job.query = 'call "job_a"()')") ==
               "1";
    }));
    EXPECT_EQ(installation.runJobs(built.name), QStringList());
    EXPECT_EQ(busy.get(), QStringList());
}

TEST(Installation, ARunnerDoesTheJobsAgainAndAgain)
{
    const Built built;
    const auto maker = built.session("darevodu");
    maker->script(R"(
        set role darevodu_owner;
        create table tenant.runs ();
        create procedure tenant.job_count() language sql as 'insert into tenant.runs default values')");
    const auto runs = [&] { return maker->value("select count(*) from tenant.runs").toInt(); };
    const Installation installation(test::server("postgres"));
    {
        const jobs::Runner runner(installation, built.name, std::chrono::hours(1));
        EXPECT_TRUE(QTest::qWaitFor([&] { return runs() == 1; }, 30000));
    } // and doesn't wait for the hour
    const jobs::Runner runner(installation, built.name, std::chrono::milliseconds(10));
    EXPECT_TRUE(QTest::qWaitFor([&] { return runs() > 2; }, 30000));
}
