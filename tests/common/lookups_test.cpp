#include "common/dm.h"
#include "common/lookups.h"
#include "support/screen.h"

#include <gtest/gtest.h>

class Lookups : public testing::Test {
  protected:
    test::Login login{"STORE1"};
    test::Messages messages;
    const QString franchise = GetFranchiseIdx(), store = GetStoreIdx();
};

TEST_F(Lookups, AStoreHasItsNameItsFranchiseAndAKindOfPrices)
{
    EXPECT_EQ(GetStoreName(store), "강남점");
    EXPECT_EQ(GetStoreName("?"), "");
    EXPECT_EQ(GetStoreFranchiseIdx(store), franchise);
    for (const auto& [stored, read] : {std::pair{"3", "3"}, {" ", "1"}, {"", "1"}}) {
        tenant().exec(
            "update directory.edm_store_erp set chulgodanga_type = :type where erp_store_idx = :store",
            {{"type", stored}, {"store", store}});
        EXPECT_EQ(GetChulgoDangaType(store), read);
    }
}

TEST_F(Lookups, ACentreHasItsNameWithinItsFranchise)
{
    EXPECT_EQ(GetCenterName(), "");
    tenant().exec("insert into ecm_controlcenter (franchise_idx, center_code, center_name) "
                  "values ('F0', 'C', '남의 센터'), (:f, 'D', '다른 센터'), (:f, 'C', '우리 센터')",
                  {{"f", franchise}});
    test::become(LoginKind::Center, franchise, "C");
    EXPECT_EQ(GetCenterName(), "우리 센터");
}

TEST_F(Lookups, AVirtualAccountIsShownWhileItsServiceIsInUse)
{
    tenant().exec("delete from edm_vbank");
    tenant().exec("delete from erp_vbank");
    tenant().exec("delete from local_option_list where option_type = 'VIRTUALACCOUNT'");
    tenant().exec(
        "insert into local_option_list (option_type, option_cd, option_nm) "
        "values ('OTHER', '99', '?'), ('VIRTUALACCOUNT', '98', '?'), ('VIRTUALACCOUNT', '99', '누리은행')");
    tenant().exec(
        R"(insert into erp_vbank (vbank_idx, store_idx, vb_bank_code, vb_virtual_account, vb_account_holder,
                                            vb_use_yn, regdate)
        values ('1', :store, '99', '111', '옛주인', 'Y', '2024-01-01'), ('2', :store, '99', '222', '김누리', 'Y', '2024-02-01'),
               ('3', :store, '99', '333', '해지', 'N', '2024-03-01'), ('4', :store, '99', null, '미발급', 'Y', '2024-04-01'),
               ('5', 'another', '99', '555', '남의 매장', 'Y', '2024-05-01'))",
        {{"store", store}});
    const auto use = [&](const char* use, const char* id) {
        tenant().exec("delete from edm_vbank");
        tenant().exec(
            "insert into edm_vbank values (:f, 'F', :f, :id, 'secret', :use), "
            "(:f, 'B', 'BRAND', 'another', 'secret', 'Y'), ('FX', 'F', 'FX', 'another', 'secret', 'Y')",
            {{"f", franchise}, {"id", id}, {"use", use}});
        return LoadVirtualBankAccount("", true).has_value();
    };
    EXPECT_EQ(GetStoreVirtualAccountText(store), "");
    EXPECT_FALSE(LoadVirtualBankAccount("", true));
    EXPECT_FALSE(use("N", "id"));
    EXPECT_EQ(GetStoreVirtualAccountText(store), "");
    EXPECT_FALSE(use("Y", " "));
    EXPECT_TRUE(use("Y", "id"));
    EXPECT_EQ(messages.texts, QStringList({"서비스가 등록되지 않았습니다.", "서비스가 중지 상태입니다.",
                                           "ID 또는 Password 가 존재하지 않습니다."}));
    EXPECT_EQ(GetStoreVirtualAccountText(store), "누리은행 222 김누리");
    EXPECT_EQ(LoadVirtualBankAccount("BRAND", true)->id, "another");
    EXPECT_EQ(LoadVirtualBankAccount("", true)->id, "id");
    EXPECT_FALSE(use("N", "id"));
    tenant().exec("update edm_vbank set brand_idx = 'B24010200001' where brand_idx = 'BRAND'");
    EXPECT_EQ(GetStoreVirtualAccountText(store), "누리은행 222 김누리") << "its brand has the service";
}

TEST_F(Lookups, TheStockOfAMaterialIsWhatCameLessWhatWent)
{
    tenant().exec(
        R"(insert into erp_store_balju_month_sum (franchise_idx, jaje_code, base_year_month, ipgo_qty, chulgo_qty)
        values (:f, 'M', '2001-01-31', 10.5, 0), (:f, 'M', '2001-02-28', 2, 4), ('F', 'M', '2001-02-28', 99, 0))",
        {{"f", franchise}});
    EXPECT_EQ(GetMaterialLastQty(franchise, "M"), *db::Decimal::parse(u"8.5"));
    EXPECT_EQ(GetMaterialLastQty(franchise, "?"), db::Decimal());
}

TEST_F(Lookups, SubMaterialsAreCountedInTheVoucherBeingWritten)
{
    tenant().exec(
        R"(insert into ecm_jaje_master_sub (ejms_idx, franchise_idx, jaje_code, sub_jaje_code, use_yn)
        values ('1', :f, 'M', 'S1', 'Y'), ('2', :f, 'M', 'S2', 'Y'), ('3', :f, 'M', 'S3', 'N'),
               ('4', 'FX', 'M', 'S1', 'Y'), ('5', :f, 'N', 'S1', 'Y'))",
        {{"f", franchise}});
    tenant().exec("insert into erp_jaje_master_temp (group_temp_idx, jaje_code) values ('G', 'S1'), ('G', "
                  "'S3'), ('colleague', 'S2')");
    EXPECT_EQ(CountSubMaterials(WorkRows::Materials, "G", "M"), 1);
    EXPECT_EQ(CountSubMaterials(WorkRows::OrderLines, "G", "M"), 0);
}

TEST_F(Lookups, ACalendarDayIsSavedOnce)
{
    EXPECT_TRUE(SaveEventCalendarDay("2024-05-01", false, "휴무"));
    EXPECT_TRUE(SaveEventCalendarDay("2024-05-01", true, ""));
    EXPECT_EQ(LookupFieldValue("select concat(count(*), max(balju_able), max(bigo)) from erp_event_calendar "
                               "where date_value = '2024-05-01'"),
              "11");
}

TEST_F(Lookups, FindNothingWithoutAServer)
{
    EXPECT_EQ(ExecScalarInt("select null::integer"), 0);
    EXPECT_EQ(ExecScalarInt("select 12.00"), 12);
    EXPECT_EQ(ExecScalarInt("select 5 where false"), -1);
    test::loseConnection();
    EXPECT_EQ(ExecScalarInt("select 5"), -1);
    EXPECT_EQ(GetStoreName(store), "");
    EXPECT_THROW(readRows("select 5"), db::ConnectionLost);
    EXPECT_THROW(GetChulgoDangaType(store), db::ConnectionLost) << "it decides a price";
    EXPECT_TRUE(messages.texts.isEmpty());
}

TEST_F(Lookups, OnlyACentreHasTheCodeOfOne)
{
    for (const LoginKind kind : {LoginKind::Center, LoginKind::Consignor}) {
        test::become(kind, franchise, "001");
        EXPECT_EQ(ask("select :own_center"), kind == LoginKind::Center ? "001" : "");
    }
}

TEST_F(Lookups, DoNotReconnectInsideASave)
{
    db::Transaction transaction(tenant());
    EXPECT_THROW(test::asMaker("select pg_terminate_backend(pg_backend_pid())"), db::ConnectionLost);
    EXPECT_FALSE(IsServerConnected());
    EXPECT_THROW(GetStoreName(store), db::ConnectionLost);
    EXPECT_THROW(transaction.commit(), db::ConnectionLost);
}

TEST_F(Lookups, AFailureIsToldInOneLine)
{
    ShowFailure("실패:%1", db::Error("no room\nLINE 1: select"));
    ShowFailure("실패\r%1", std::logic_error("no value for :a in select :a"));
    EXPECT_EQ(messages.texts, QStringList({"실패:no room", "실패"}));
    ShowFailure("%1", db::Error(QString(2500, 'x')));
    EXPECT_LT(messages.last().size(), 200);
    ShowFailure("저장에 실패하였습니다.", db::CommitUnknown("lost"));
    EXPECT_FALSE(messages.last().contains("실패"));
    ShowFailure("실패:%1", db::ConnectionLost("server closed the connection unexpectedly"));
    EXPECT_EQ(messages.last(), "실패:서버 연결이 끊어졌습니다.");
}
