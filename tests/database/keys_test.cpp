#include "fixture.h"

#include <future>
#include <set>

class Keys : public DatabaseTest {
  protected:
    Keys() : DatabaseTest(scene) {}
    static QString draw(db::Session& session, const char* name, int width = 5, const char* schema = "tenant")
    {
        return session.value("select :schema.sql_get_seq('I', :name, :width)",
                             {{"schema", db::Name(schema)}, {"name", name}, {"width", width}});
    }
    static inline test::Scene scene; // numbers that were drawn stay so: no other tests draw here
    const QString today = ask("select to_char(current_date, 'YYMMDD')");
};

TEST_F(Keys, TellTheirDayAndCountByName)
{
    EXPECT_EQ(draw(tenant(), "TRANSFER"), "I" + today + "00001");
    EXPECT_EQ(draw(tenant(), "TRANSFER"), "I" + today + "00002");
    EXPECT_EQ(draw(tenant(), "TRANSFERSALE"), "I" + today + "00001");
    EXPECT_EQ(draw(tenant(), "KAKAOALPOS", 5, "message"), "I" + today + "00001");
    EXPECT_EQ(draw(tenant(), "emoticon", 4, "directory").size(), 11);
}

TEST_F(Keys, ARestoredServerRepeatsNone)
{
    draw(tenant(), "emoticon", 4, "directory");
    EXPECT_EQ(ask(R"(
        select start::date < current_date
            or right(directory.sql_get_seq('I', 'emoticon', 4), 4)::integer > 10000 * extract(epoch from start::time) / 86400
        from (select pg_postmaster_start_time()::timestamp) server (start))"),
              "t");
}

TEST_F(Keys, MeetInOneColumnWithoutRepeatingEachOther)
{
    int number = 0;
    for (const char* name : {"ERPORDERINMASTER", "ERPRETURNINMASTER", "ERPORDERWORKCLIENT"})
        EXPECT_EQ(draw(tenant(), name), "I" + today + "0000" + QString::number(++number));
    // Notices of the boards and of head office.
    const QString notice = draw(tenant(), "NOTICEBOARD");
    EXPECT_EQ(draw(tenant(), "ERPNOTICE", 5, "directory"),
              "I" + QString::number(notice.mid(1).toLongLong() + 1));
}

TEST_F(Keys, AreDrawnByKnownNamesOnly)
{
    // Whoever could add names would fill the server's table of locks.
    for (const char* schema : {"tenant", "directory", "message"}) {
        const db::Transaction refused(tenant());
        EXPECT_THROW(draw(tenant(), "transfer", 5, schema), db::Error);
    }
}

TEST_F(Keys, RunOnWhenADayHasNoNumberLeft)
{
    test::asMaker("set role darevodu_owner; call count_keys(1, '{A}')");
    std::set<QString> keys;
    for (int i = 0; i < 25; ++i)
        keys.insert(draw(tenant(), "A", 1));
    EXPECT_EQ(keys.size(), 25u);
    EXPECT_EQ(keys.rbegin()->size(), 8);
}

TEST_F(Keys, ComeOnceWhoeverAsks)
{
    login.keepChanges();
    // Everybody meets the first key of the day, in transactions that stay open.
    auto drawMany = [this] {
        const auto own = login.database.session();
        const db::Transaction open(*own);
        QStringList keys;
        for (int i = 0; i < 200; ++i)
            keys += draw(*own, "ERPSTOREBALJUEXT2");
        return keys;
    };
    std::vector<std::future<QStringList>> callers;
    for (int i = 0; i < 6; ++i)
        callers.push_back(std::async(std::launch::async, drawMany));
    std::set<QString> keys;
    for (auto& caller : callers)
        for (const QString& key : caller.get())
            keys.insert(key);
    EXPECT_EQ(keys.size(), 1200u);
}
