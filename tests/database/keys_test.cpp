#include "support/database.h"

#include <gtest/gtest.h>

class Keys : public testing::Test {
  protected:
    QString draw(const char* schema, const char* name, int width = 5)
    {
        return session->value("select :schema.sql_get_seq('I', :name, :width)",
                              {{"schema", db::Name(schema)}, {"name", name}, {"width", width}});
    }
    const test::Database database;
    const std::unique_ptr<db::Session> session = database.session();
    const QString today = session->value("select to_char(current_date, 'YYMMDD')");
};

TEST_F(Keys, TellTheirDayAndCountByName)
{
    EXPECT_EQ(draw("tenant", "ERPSTOREBALJU"), "I" + today + "00001");
    EXPECT_EQ(draw("tenant", "ERPSTOREBALJU"), "I" + today + "00002");
    EXPECT_EQ(draw("tenant", "never heard of"), "I" + today + "00001");
    EXPECT_EQ(draw("directory", "ERPUSER"), "I" + today + "00001");
    EXPECT_EQ(draw("message", "KAKAOALTEMPLATE", 4), "I" + today + "0001");
}
