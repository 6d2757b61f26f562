#include "platform/db/cluster.h"
#include "platform/db/installation.h"
#include "support/files.h"
#include "support/print.h"

#include <future>
#include <gtest/gtest.h>
#include <QRandomGenerator>
#include <QTcpServer>
#include <QTemporaryDir>
#include <QTest>
#include <QThread>

namespace {

// A server that is reached over the network, and so asks for passwords.
struct Place {
    // Not one of those that any connection may get until the server starts.
    static int freePort()
    {
        QTcpServer probe;
        while (!probe.listen(QHostAddress::LocalHost, QRandomGenerator::global()->bounded(10000, 30000))) {
        }
        return probe.serverPort();
    }
    Place()
    {
        cluster.start();
        db::Session admin;
        admin.open(cluster.server("postgres"));
        admin.changePassword("darevodu", "admin");
    }
    ~Place() { cluster.stop(); }
    db::Server server(const QString& database = "postgres", const QString& user = "darevodu",
                      const QString& password = "admin") const
    {
        return {"127.0.0.1", port, database, user, password};
    }

    const QTemporaryDir folder{"/tmp/darevodu-XXXXXX"};
    const int port = freePort();
    db::Cluster cluster{folder.path(), {.durable = false, .tcpPort = port}};
};

Place& home()
{
    static Place place;
    return place;
}

Place& away()
{
    static Place place;
    return place;
}

QString ask(const db::Server& server, const QByteArray& question)
{
    db::Session session;
    session.open(server);
    return session.value(question);
}

class OwnServer : public testing::Test {
  protected:
    void TearDown() override { ask(away().server(), "drop database one with (force)"); }
    db::Installation installation{away().server()};
};

// The franchise F1 with its user KIM is on another server than its directory; LEE is a user of F2 there. All
// tests share them.
class RemoteTenant : public testing::Test {
  protected:
    static void SetUpTestSuite()
    {
        db::Installation first(home().server());
        first.timeZone = "Pacific/Chatham";
        first.create("chain");
        for (const char* tenant : {"busan", "daegu"})
            add(tenant);
        ask(home().server("chain"), R"(
            with f as (insert into directory.ecm_franchise (franchise_idx, brand_nameserver) values ('F1', 'busan'), ('F2', 'tenant')),
                 b as (insert into directory.ecm_brand (brand_idx, franchise_idx) values ('B1', 'F1')),
                 s as (insert into directory.ecm_store_info (store_idx, store_nm, brand_idx) values ('I1', '해운대점', 'B1'))
            insert into directory.erp_user (us_idx, franchise_idx, us_code, us_fran_or_store, us_use_yn)
            values ('KIM', 'F1', 'KIM', '1', 'Y'), ('LEE', 'F2', 'LEE', '1', 'Y'))");
    }
    RemoteTenant()
    {
        main.open(home().server("chain"));
        far.open(away().server("busan"));
        logIn();
    }
    static bool add(const char* tenant)
    {
        return db::Installation(away().server()).addRemoteTenant("busan", tenant, home().server("chain"));
    }
    // As the program does: the directory tells where the tenant is.
    void logIn()
    {
        const db::Row place =
            main.query("select * from directory.ecm_nameserver where server_id = 'busan'").first();
        tenant.open({place.text("server_ip"), int(place.integer("server_port")), place.text("server_sid"),
                     place.text("server_id"), place.text("server_pwd")});
    }
    static qint64 draw(db::Session& session)
    {
        return session.value("select directory.sql_get_seq('', 'ERPUSER', 5)").toLongLong();
    }

    db::Installation first{home().server()}, there{away().server()};
    db::Session main, far, tenant;
};

} // namespace

TEST(Server, OnThisMachineNeedsNoCertificate)
{
    db::Server server = home().server();
    qputenv("PGSSLMODE", "verify-full");
    EXPECT_THROW(ask(server, "select 1"), db::ConnectionLost);
    server.host = "localhost";
    EXPECT_NO_THROW(ask(server, "select 1"));
    qunsetenv("PGSSLMODE");
}

TEST_F(OwnServer, LogsNoErrorOfANewDatabase)
{
    const QString log = away().folder.filePath("server.log");
    ASSERT_TRUE(QFile::exists(log));
    const qsizetype before = test::readFile(log).count("ERROR");
    installation.create("one");
    EXPECT_EQ(test::readFile(log).count("ERROR"), before);
}

TEST_F(OwnServer, KeepsThePasswordsOfItsDatabasesUntilTheLastIsDropped)
{
    QString password = "first";
    installation.askDirectoryPassword = [&] { return password; };
    installation.create("one");
    password = "second";
    EXPECT_THROW(installation.create("two"), db::Error) << "its tenant's login is that of the first";
    EXPECT_TRUE(installation.create("two", "other"));
    EXPECT_NO_THROW(ask(away().server("one", "directory", "first"), "select 1"));

    ask(away().server(), "drop database one with (force)");
    ask(away().server(), "drop database two with (force)");
    EXPECT_TRUE(installation.create("one"));
    EXPECT_NO_THROW(ask(away().server("one", "directory", "second"), "select 1"));
    password = ask(away().server("one"), "select server_pwd from directory.ecm_nameserver");
    EXPECT_NO_THROW(ask(away().server("one", "tenant", password), "select 1"));
}

TEST_F(OwnServer, GivesACopyTheOwnerAndTheSettingsOfItsDatabaseAgain)
{
    installation.timeZone = "Pacific/Chatham";
    installation.create("one");
    ask(away().server(), "create database copy template one");
    installation.upgrade("copy");
    EXPECT_EQ(ask(away().server("copy"),
                  "select concat_ws(' ', pg_get_userbyid(datdba), current_setting('timezone'), source) "
                  "from pg_database, pg_settings where datname = current_database() and name = 'jit'"),
              "darevodu_owner Pacific/Chatham database");
    ask(away().server(), "drop database copy with (force)");
}

// They were made anew on a server without the time zone: its own may be right by now.
TEST_F(OwnServer, GivesACopyNoTimeZoneOfRoutinesThatHaveLostIt)
{
    installation.timeZone = "Pacific/Chatham";
    installation.create("one");
    ask(away().server(), "create database copy template one");
    ask(away().server("copy"), "update pg_proc set proconfig = array_replace(proconfig, "
                               "'TimeZone=Pacific/Chatham', 'TimeZone=Etc/UTC') where proconfig is not null");
    installation.upgrade("copy");
    EXPECT_NE(ask(away().server("copy"), "select source from pg_settings where name = 'TimeZone'"),
              "database");
    ask(away().server(), "drop database copy with (force)");
}

TEST_F(OwnServer, TakesBackWhatTheLoginOfAllPCsDidToItselfWithANewPassword)
{
    installation.askDirectoryPassword = [] { return "old"; };
    installation.create("one");
    db::Session vandal;
    vandal.open(away().server("one", "directory", "old"));
    vandal.script(R"(alter role directory set default_transaction_read_only = on;
                     alter role directory in database one set default_transaction_read_only = on)");
    installation.changeDirectoryPassword("new");
    const db::Server next = away().server("one", "directory", "new");
    EXPECT_EQ(ask(next, "show default_transaction_read_only"), "off");
    EXPECT_EQ(ask(next, "show track_activities"), "off"); // each PC would read the passwords of others
}

TEST_F(RemoteTenant, HasTheSettingsOfItsDirectory)
{
    for (db::Session* session : {&main, &far})
        EXPECT_EQ(session->value("select concat(current_setting('timezone'), ' ', source) from pg_settings "
                                 "where name = 'jit'"),
                  "Pacific/Chatham database");
}

TEST_F(RemoteTenant, ChangesTheUsersOfItsFranchiseInTheDirectory)
{
    const qint64 key = draw(main);
    tenant.exec(R"(
        insert into directory.erp_user (franchise_idx, us_name, us_code, us_pass, us_fran_or_store, us_use_yn)
        values ('F1', '김', 'NEW', directory.password_hash('pw'), '1', 'Y'))");
    tenant.exec("update directory.erp_user set us_name = :name where us_code = 'NEW'", {{"name", "이"}});
    const QByteArray user =
        "select us_idx || us_name || us_ctrl_store_type || directory.is_password(us_idx, 'PW') "
        "from directory.erp_user where us_code = 'NEW'";
    EXPECT_EQ(tenant.value(user), QString("I%1이0true").arg(key + 1));
    EXPECT_EQ(tenant.value(user), main.value(user));
    EXPECT_EQ(tenant.value("select store_nm from store_scope('KIM')"), "해운대점");
}

TEST_F(RemoteTenant, MayDoNoMoreThanOneBesideItsDirectory)
{
    for (const char* statement :
         {"create temp table mine ()", "select us_pass from directory.erp_user",
          "select directory.log_in('KIM', 'pw')", "drop owned by darevodu_program",
          "insert into directory.erp_user (franchise_idx, us_code) values ('F2', 'NEW')"})
        EXPECT_THROW(tenant.exec(statement), db::Error) << statement;
    EXPECT_EQ(tenant.exec("update directory.erp_user set us_pass = 'mine' where us_code = 'LEE'"), 0);
}

TEST_F(RemoteTenant, LetsTheUsersOfItsFranchisesInAlone)
{
    const QByteArray key = "select server_pwd from directory.admit_within_group(:user)";
    EXPECT_EQ(tenant.value(key, {{"user", "KIM"}}), tenant.server().password);
    EXPECT_EQ(tenant.value(key, {{"user", "LEE"}}), "");
}

// Whoever gets in is taken for one of its tenants.
TEST_F(RemoteTenant, SharesItsDatabaseWithNoOtherLogin)
{
    const QByteArray admitted =
        "select string_agg(rolname, ' ' order by rolname) from pg_roles "
        "where rolcanlogin and has_database_privilege(oid, current_database(), 'connect')";
    far.script("create role ulsan login password 'ulsan' in role darevodu_program");
    EXPECT_EQ(far.value(admitted), "busan daegu darevodu");
    far.script("grant connect on database busan to public"); // as in older ones
    db::Session intruder;
    intruder.open(away().server("busan", "ulsan", "ulsan"));
    there.upgrade("busan");
    EXPECT_EQ(far.value(admitted), "busan daegu darevodu");
    EXPECT_THROW(intruder.query("select"), db::ConnectionLost);
}

TEST_F(RemoteTenant, IsUpgradedByChangesThatReadItsDirectory)
{
    const QString change = "202612301110_classes_of_what_was_sold";
    far.exec("delete from schema_change where (schema_name, change) = ('busan', :change)",
             {{"change", change}});
    EXPECT_EQ(there.upgrade("busan"), QStringList("busan " + change));
}

TEST_F(RemoteTenant, LearnsWhatIsNewInItsDirectoryWithAnUpgrade)
{
    main.exec("create function directory.latest() returns text return 'news'");
    EXPECT_EQ(there.upgrade("busan"), QStringList());
    EXPECT_EQ(tenant.value("select directory.latest()"), "news");
}

TEST_F(RemoteTenant, IsNotUpgradedTogetherWithItsDirectory)
{
    main.exec("create function directory.former() returns text return 'x'");
    db::Transaction upgrade(main);
    main.script(
        "alter view directory.remote_routine owner to darevodu_owner; drop function directory.former()");
    auto late = std::async(std::launch::async, [&] { return there.upgrade("busan"); });
    EXPECT_TRUE(QTest::qWaitFor(
        [] { return ask(home().server("chain"), "select count(*) from pg_locks where not granted") == "1"; },
        30000));
    upgrade.commit();
    try {
        late.get();
        ADD_FAILURE();
    } catch (const db::Error& error) {
        EXPECT_TRUE(error.message().contains("try again")) << error.what();
    }
    EXPECT_EQ(there.upgrade("busan"), QStringList());
}

TEST_F(RemoteTenant, ReadsTheMessageLogOfANewMonth)
{
    EXPECT_EQ(first.runJobs("chain"), QStringList());
    EXPECT_EQ(there.runJobs("busan"), QStringList());
    const QByteArray log =
        main.value("select 'message.' || min(kakao_name) from directory.view_kakao_table_list").toLatin1();
    EXPECT_EQ(tenant.value("select count(*) from " + log), "0");
}

// A routine over there sees what the open transaction has written over there.
TEST_F(RemoteTenant, SendsMessagesThatItHasJustWritten)
{
    for (const char* product : {"", ", '3001'", ""}) // only one that is named changes what is there
        main.exec(QByteArray("call directory.open_message_account('KIM'") + product + ')');
    {
        const db::Transaction sending(tenant);
        tenant.exec(
            R"(insert into message.send_new_temp (tmp_seq, send_tmp_cd, send_user_idx, send_gubun, send_phone)
                       values (message.send_temp_seq(), 'B', 'KIM', 'F', '01000000001'))");
        EXPECT_EQ(tenant.value("select message.fn_new_combine_sms('F1', 'KIM', 'B', '15880000', 'F', '안녕', "
                               "null, 'Y', null)"),
                  "SUCCESS-1-1");
    }
    EXPECT_EQ(main.value("select count(*) from message.sc_tran"), "0");
}

TEST_F(RemoteTenant, DrawsEachKeyOnceAlsoFromARestoredDirectory)
{
    EXPECT_TRUE(tenant.value("select sql_get_seq('I', 'ERPSTOREBALJU', 5)").endsWith("00001"));
    const qint64 lost = draw(tenant);
    home().cluster.stop();
    QThread::sleep(4); // no backup is restored sooner
    home().cluster.start();
    ask(home().server("chain"), "alter sequence directory.\"key_ERPUSER_5\" restart");
    EXPECT_GT(draw(tenant), lost);
}

TEST_F(RemoteTenant, GetsItsLoginBackWithANewPassword)
{
    tenant.script("alter role busan password 'mine'");
    there.renewTenantPassword("busan", home().server("chain"));
    EXPECT_THROW(tenant.query("select"), db::ConnectionLost); // who has the former password
    EXPECT_NO_THROW(logIn());
    EXPECT_THROW(there.renewTenantPassword("darevodu", home().server("chain")), db::Error);
}

TEST_F(RemoteTenant, IsAddedAgainWhenItWasLost)
{
    EXPECT_FALSE(add("busan"));
    // As in a directory from an older backup.
    main.script("alter role busan_link rename to lost;"
                "delete from directory.ecm_nameserver where server_id = 'daegu'");
    // As from a dump, which tells the directory's place in another order.
    far.script(QString("alter server directory options (drop host);"
                       "alter server directory options (add host '%1')")
                   .arg(home().server("chain").host)
                   .toUtf8());
    EXPECT_TRUE(add("daegu"));
    EXPECT_NO_THROW(draw(tenant));
    ask(away().server(), "drop database busan with (force)");
    EXPECT_THROW(db::Installation(away().server(), "no files")
                     .addRemoteTenant("busan", "busan", home().server("chain")),
                 db::Error);
    EXPECT_TRUE(add("busan"));
    EXPECT_TRUE(add("daegu"));
}

TEST_F(RemoteTenant, TakesNoNameInUse)
{
    // A database of that name on a further server would take over the link.
    EXPECT_THROW(first.addRemoteTenant("busan", "ulsan", home().server("chain")), db::Error);
    for (const char* login : {"darevodu", "darevodu_program", "busan_link"})
        EXPECT_THROW(first.addTenant("chain", login), db::Error) << login;
}
