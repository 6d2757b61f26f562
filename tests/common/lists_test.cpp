#include "common/dm.h"
#include "common/keys.h"
#include "common/lists.h"
#include "support/screen.h"

#include <gtest/gtest.h>

class Lists : public testing::Test {
  protected:
    void SetUp() override
    {
        test::asMaker(R"(
            insert into directory.ecm_franchise (franchise_idx, brand_nameserver) values ('F1', 'tenant'), ('F2', 'tenant');
            insert into directory.ecm_brand (brand_idx, franchise_idx) values ('B1', 'F1'), ('B2', 'F1'), ('B3', 'F2');
            insert into directory.ecm_store_info (store_idx, brand_idx)
            values ('S1', 'B1'), ('S2', 'B1'), ('S3', 'B2'), ('S4', 'B3');)");
    }
    static QString count(const QByteArray& table)
    {
        return tenant().value("select count(*) from :table", {{"table", db::Name(QString(table))}});
    }
    test::Login login{"HEAD"};
    test::Messages messages;
};

TEST_F(Lists, KeysAreNewEveryTime)
{
    const QString first = NewGroupTempIdx(), second = NewGroupTempIdx();
    EXPECT_TRUE(QRegularExpression("^I\\d{11}$").match(first).hasMatch()) << first.toStdString();
    EXPECT_NE(first, second);
    EXPECT_EQ(GetNameServerLinkSeq("T", "CLAIMMNGTEMP").left(1), "T");
    EXPECT_EQ(GetSeqValueViaLink("message", "P", "KAKAOALPOS").size(), 12);

    test::loseConnection();
    EXPECT_EQ(NewGroupTempIdx(), "");
    EXPECT_EQ(messages.texts, QStringList{"서버가 연결되지 않았습니다."});
}

TEST_F(Lists, HoldTheStoresOfTheLogin)
{
    test::become(LoginKind::HeadOffice, "F1");
    WorkList all(NewStoreTempIdx(), ClearStoreTempList);
    ASSERT_TRUE(FillStoreTempList(all.key()));
    EXPECT_EQ(count("erp_store_list_temp"), "3");
    test::become(LoginKind::Store, "F1", "S2");
    {
        WorkList own(NewStoreTempIdx(), ClearStoreTempList);
        ASSERT_TRUE(FillStoreTempList(own.key()));
        EXPECT_EQ(tenant().value("select store_idx from erp_store_list_temp where temp_idx = :key",
                                 {{"key", own.key()}}),
                  "S2");
    }
    EXPECT_EQ(count("erp_store_list_temp"), "3") << "only the own rows go";

    WorkList brands(NewBrandTempIdx(), ClearBrandTempList);
    ASSERT_TRUE(FillBrandTempList(brands.key()));
    EXPECT_EQ(count("erp_brand_list_temp"), "2");
}

TEST_F(Lists, TickedKeysGoAlsoAfterAnError)
{
    try {
        GroupTemp ticked({"A", "B", "C"}, {}, {"", "", "member"});
        EXPECT_EQ(tenant().value("select string_agg(concat(seq, data_idx, info2), ',' order by seq) from "
                                 "erp_group_temp where group_temp_idx = :key",
                                 {{"key", ticked.key()}}),
                  "1A,2B,3Cmember");
        db::Transaction transaction(tenant());
        tenant().exec("select 1 / 0");
    } catch (const db::Error&) {
    }
    EXPECT_EQ(count("erp_group_temp"), "0");

    // Made inside of the failed transaction, the rows go with it.
    try {
        db::Transaction transaction(tenant());
        GroupTemp ticked({"A"});
        tenant().exec("select 1 / 0");
    } catch (const db::Error&) {
    }
    EXPECT_EQ(count("erp_group_temp"), "0");
}
