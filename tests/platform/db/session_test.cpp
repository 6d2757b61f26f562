#include "platform/db/session.h"
#include "platform/db/statement.h"
#include "platform/waiting.h"
#include "support/database.h"

#include <future>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

using db::Decimal;
using db::Name;
using db::Session;
using db::Transaction;

TEST(Statement, BindsNamesOutsideOfTextsAndComments)
{
    const db::Params params{{"a", 1}, {"b", "x"}, {"sort", Name("na\"me", db::Order::Descending)}};
    const auto bound = db::bind("select ':a', x::text, $$:a$$, y[1:2] -- :a\n from t where a = :a or a = :a "
                                "and b = :b order by :sort",
                                params);
    EXPECT_EQ(bound.sql, "select ':a', x::text, $$:a$$, y[1:2] -- :a\n from t where a = $1 or a = $1 and b = "
                         "$2 order by \"na\"\"me\" desc nulls last");
    EXPECT_EQ(bound.values.size(), 2u);
    EXPECT_THROW(db::bind("select :c", params), std::logic_error);
    EXPECT_THROW(db::bind("select :a", params), std::logic_error);
}

class SessionTest : public testing::Test {
  protected:
    void SetUp() override
    {
        session.script("create temp table t (id integer primary key, name text, amount numeric, day date, at "
                       "timestamp, data bytea)");
    }
    QString ids() { return session.value("select string_agg(id::text, '' order by id) from t"); }
    test::Database database;
    std::unique_ptr<Session> opened = database.session();
    Session& session = *opened;
};

TEST_F(SessionTest, ValuesComeBackAsTheyWent)
{
    const QDateTime at(QDate(2024, 2, 29), QTime(23, 59, 58));
    EXPECT_EQ(session.exec("insert into t values (:id, :name, :amount, :day, :at, :data)",
                           {{"id", 1},
                            {"name", "김밥 '천국' \\ %"},
                            {"amount", Decimal::parse("0.10")},
                            {"day", at.date()},
                            {"at", at},
                            {"data", QByteArray("\0\xff", 2)}}),
              1);
    session.exec("insert into t values (2, :name, :amount, :day, null, null)",
                 {{"name", ""}, {"amount", std::optional<Decimal>()}, {"day", QDate()}});

    const db::Rows rows = session.query("select * from t order by id");
    const db::Row row = rows.first();
    EXPECT_EQ(row.text("NAME"), "김밥 '천국' \\ %");
    EXPECT_EQ(row.decimal("amount"), Decimal::parse("0.1"));
    EXPECT_EQ(row.date("day"), at.date());
    EXPECT_EQ(row.time("at"), at);
    EXPECT_EQ(row.bytes("data"), QByteArray("\0\xff", 2));
    EXPECT_TRUE(rows[1].isNull("name") && rows[1].isNull("amount") && rows[1].isNull("day"));
    EXPECT_THROW(row.text("nothing"), std::logic_error);
}

TEST_F(SessionTest, SchemasHaveAnyName)
{
    db::Server server = database.server();
    server.searchPath = QStringList{"Sae bom", "\\"};
    session.open(server);
    EXPECT_EQ(session.value("show search_path"), R"("Sae bom","\")");
}

TEST_F(SessionTest, ListsAndTextsAreValuesWithoutZeroBytes)
{
    session.script("insert into t (id, name) values (1, 'a,\"b'), (2, 'c'), (3, 'd')");
    const auto found = [&](const db::Value& names) {
        return session.value("select string_agg(id::text, '' order by id) from t where :names::text[] is "
                             "null or name = any(:names)",
                             {{"names", names}});
    };
    EXPECT_EQ(found(QStringList{"a,\"b", "d"}), "13");
    EXPECT_EQ(found(QStringList{QString("c") + QChar(0), "d"}), "23");
    EXPECT_EQ(session.value("select :text::text", {{"text", QString("a") + QChar(0) + "b"}}), "ab");
    EXPECT_EQ(found(QStringList{}), "");
    EXPECT_EQ(found(db::Value::anyOf({})), "123");
}

TEST_F(SessionTest, AnErrorTellsWhatTheDatabaseSaid)
{
    session.script("insert into t (id) values (1)");
    try {
        session.exec("insert into t (id) values (1)");
        FAIL();
    } catch (const db::Error& error) {
        EXPECT_TRUE(error.isDuplicate());
        EXPECT_TRUE(error.message().contains("t_pkey"));
    }
    EXPECT_TRUE(session.isAlive());
}

using Transactions = SessionTest;

TEST_F(Transactions, Nest)
{
    {
        Transaction outer(session);
        session.exec("insert into t (id) values (1)");
        try {
            Transaction step(session);
            session.exec("insert into t (id) values (2)");
            session.exec("insert into t (id) values (1)");
        } catch (const db::Error&) {
        }
        {
            Transaction step(session);
            session.exec("insert into t (id) values (3)");
            step.commit();
        }
        outer.commit();
    }
    EXPECT_EQ(ids(), "13");
}

TEST_F(Transactions, ChangeNothingWithoutACommit)
{
    session.exec("insert into t (id) values (1)");
    const std::function<void()> beginnings[] = {[] {}, [&] { session.exec("delete from t"); },
                                                [&] { session.script("delete from t; select 1"); }};
    for (const auto& begin : beginnings) {
        Transaction left(session);
        begin();
    }
    EXPECT_EQ(ids(), "1");
}

TEST_F(Transactions, WithAnErrorAreNotCommitted)
{
    Transaction failed(session);
    EXPECT_THROW(session.exec("select 1 / 0"), db::Error);
    EXPECT_THROW(failed.commit(), db::Error)
        << "a commit that PostgreSQL turns into a rollback is no success";
}

// For the price of one wait.
TEST_F(SessionTest, ACommitBringsTheAnswerToAQuestion)
{
    session.script("create temp table pair (id integer unique deferrable initially deferred)");
    const auto add = [&](const QByteArray& question) {
        Transaction transaction(session);
        session.exec("insert into pair values (1)");
        return transaction.commit(question, {});
    };
    EXPECT_TRUE(add("select 1 / 0").isEmpty()) << "what is saved is no failure";
    EXPECT_THROW(add("select 1"), db::Error) << "the server refused the commit, not the question";
    session.exec("update pair set id = 2");
    EXPECT_EQ(add("select sum(id) from pair").text(0, 0), "3");
}

TEST_F(SessionTest, ALostConnectionIsNoRefusedStatementAndCanBeReopened)
{
    int lost = 0;
    QObject::connect(&session, &Session::lost, &session, [&] { ++lost; });
    const auto other = database.session();
    other->query("select pg_terminate_backend(:pid)", {{"pid", session.value("select pg_backend_pid()")}});
    EXPECT_THROW(
        {
            Transaction transaction(session);
            session.query("select 1");
        },
        db::ConnectionLost);
    EXPECT_EQ(lost, 1);
    EXPECT_FALSE(session.isOpen());
    EXPECT_TRUE(session.reopen());
    EXPECT_EQ(session.value("select 1"), "1");
}

TEST_F(SessionTest, IsNotReopenedInsideATransactionOrAfterItWasClosed)
{
    {
        Transaction transaction(session);
        EXPECT_THROW(session.query("select pg_terminate_backend(pg_backend_pid())"), db::ConnectionLost);
        EXPECT_FALSE(session.reopen());
        EXPECT_THROW(transaction.commit(), db::ConnectionLost);
    }
    EXPECT_TRUE(session.reopen());
    session.close();
    EXPECT_FALSE(session.reopen());
}

// The line breaks while the commit waits in a trigger for the lock that `owner` holds.
class LostCommit : public SessionTest {
  protected:
    void SetUp() override
    {
        owner->script(R"(
            create table public.saved (id integer);
            grant all on public.saved to public;
            create function public.hold() returns trigger language plpgsql
                as 'begin perform pg_advisory_xact_lock(7); return null; end';
            create constraint trigger hold after insert on public.saved deferrable initially deferred
                for each row execute function public.hold();
            select pg_advisory_lock(7))");
        // A new socket gets the lowest number that is free.
        session.close();
        socket = ::socket(AF_UNIX, SOCK_STREAM, 0);
        ::close(socket);
        session.open(database.server());
    }
    void TearDown() override { waiting::setWay({}); }

    void save(const std::function<void()>& meanwhile)
    {
        Transaction transaction(session);
        session.exec("insert into public.saved values (1)");
        waiting::setWay([&, isCut = false](const waiting::Sleep& sleep) mutable { // it outlives this call
            while (!sleep(10)) {
                if (isCut) continue;
                std::async([&] {
                    isCut =
                        owner->value(
                            "select count(*) from pg_locks where objid = 7 and not granted and "
                            "database = (select oid from pg_database where datname = current_database())") !=
                        "0";
                    if (!isCut) return;
                    ::shutdown(socket, SHUT_RD);
                    meanwhile();
                }).get();
            }
        });
        transaction.commit();
    }
    QString saved() { return owner->value("select count(*) from public.saved"); }

    std::unique_ptr<Session> owner = database.owner();
    int socket = -1;
};

TEST_F(LostCommit, ThatWentThroughIsASuccess)
{
    int lost = 0;
    QObject::connect(&session, &Session::lost, &session, [&] { ++lost; });
    save([&] { owner->script("select pg_advisory_unlock(7); begin; lock public.saved; commit"); });
    EXPECT_EQ(lost, 1);
    EXPECT_EQ(saved(), "1");
}

TEST_F(LostCommit, ThatStillHangsIsEndedAndAFailure)
{
    EXPECT_THROW(save([] {}), db::ConnectionLost);
    owner->script("select pg_advisory_unlock(7); begin; lock public.saved; commit");
    EXPECT_EQ(saved(), "0");
}

TEST_F(LostCommit, IsUnknownWhileTheServerStaysAway)
{
    Session admin;
    admin.open(test::server("postgres"));
    admin.exec("alter database :name allow_connections false", {{"name", Name(database.server().database)}});
    EXPECT_THROW(save([] {}), db::CommitUnknown);
}
