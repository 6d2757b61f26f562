#include "common/choices.h"
#include "common/dm.h"
#include "common/messenger.h"
#include "common/ordering/goods_payment.h"
#include "common/ordering/notices.h"
#include "common/pos_options.h"
#include "common/switches.h"
#include "support/chain.h"
#include "support/screen.h"

#include <gtest/gtest.h>

TEST(GoodsPayment, AFranchiseHasOneContract)
{
    const test::Login login("HEAD");
    test::Messages messages;
    const QString franchise = GetFranchiseIdx();
    test::asMaker("delete from directory.edm_ksanp");
    EXPECT_EQ(GetGoodsPaymentSettings(franchise), GoodsPaymentSettings());
    {
        const test::Rival rival(login.database, R"(
            select pg_advisory_xact_lock(hashtext('edm_ksanp'), hashtext('F11062000001'));
            insert into directory.edm_ksanp (franchise_idx, ksanp_use_yn) values ('F11062000001', 'N'))");
        EXPECT_TRUE(SaveGoodsPaymentSettings(franchise, {true, " 누리봄 ", " A1 ", "7 "}));
    }
    EXPECT_EQ(GetGoodsPaymentSettings(franchise), (GoodsPaymentSettings{true, "누리봄", "A1", "7"}));
    EXPECT_TRUE(IsGoodsPaymentEnabled());
    tenant().exec("insert into directory.edm_ksanp select * from directory.edm_ksanp");
    EXPECT_FALSE(IsGoodsPaymentEnabled()) << "two contracts are none";

    test::loseConnection();
    EXPECT_FALSE(SaveGoodsPaymentSettings(franchise, {}));
    EXPECT_EQ(messages.texts, QStringList("저장에 실패하였습니다."));
}

TEST(GoodsPayment, ARestrictedStoreHasToPayWhatItReceivedSince)
{
    const test::Login login("STORE1");
    test::asMaker(R"(
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, reg_date)
        select key, 'I24010200001', state, day::date
        from (values ('before', 'C', '2098-12-31'), ('shipped', 'B', '2099-01-02'), ('paid', 'C', '2099-01-02'),
                     ('withdrawn', 'C', '2099-01-02'), ('due', 'C', '2099-01-02')) o (key, state, day);
        insert into erp_loan values ('paid', 'Y'), ('withdrawn', 'N');
        delete from erp_loan_store;
        insert into erp_loan_store (store_idx, store_loan_use_yn, reg_date)
        values ('I24010200001', 'Y', '2099-01-01'), ('I24010200002', 'Y', '2020-01-01');
        insert into directory.edm_ksanp (franchise_idx, ksanp_use_yn) values ('FX', 'Y'))");
    ASSERT_TRUE(SaveGoodsPaymentSettings(GetFranchiseIdx(), {false}));
    EXPECT_EQ(CheckGoodsPaymentOrder(), 0);
    ASSERT_TRUE(SaveGoodsPaymentSettings(GetFranchiseIdx(), {true}));
    EXPECT_EQ(CheckGoodsPaymentOrder(), 2);
    tenant().exec("update erp_loan_store set update_date = '2099-01-03'");
    EXPECT_EQ(CheckGoodsPaymentOrder(), 0) << "restricted anew";
    tenant().exec("update erp_loan_store set update_date = null, store_loan_use_yn = 'N' where store_idx = "
                  "'I24010200001'");
    EXPECT_EQ(CheckGoodsPaymentOrder(), 0);
}

TEST(PosOptions, AreHandedToTheTillsAndRead)
{
    const test::Login login("HEAD");
    tenant().script(R"(
        insert into ss_etc_option (store_idx, title, posno, note, send_yn) values ('S', 'FRANEMPNM', '002', '남', 'Y');
        insert into ss_option (store_idx, option_idx, set_cd, set_gb_cd, au_grade)
        values ('S', 'A', '01', '01', '01'), ('S', 'B', '02', '01', '01'), ('S', 'C', '02', '02', '01'), ('S', 'D', '13', '01', '01');
        insert into ss_option_pos (store_idx, op_idx, op_pos_no, op_set_yn)
        values ('S', 'A', '001', 'N'), ('S', 'B', '001', 'Y'), ('S', 'B', '002', 'N'), ('S', 'C', '002', 'Y'), ('S', 'D', '002', 'Y'))");
    ASSERT_TRUE(SaveEtcOption("S", "FRANEMPNM", "김"));
    tenant().exec("update ss_etc_option set send_yn = 'Y'");
    ASSERT_TRUE(SaveEtcOption("S", "FRANEMPNM", "이"));
    EXPECT_EQ(tenant().value("select string_agg(concat(posno, note, send_yn), ' ' order by posno) "
                             "from ss_etc_option where store_idx = 'S'"),
              "001이N 002남Y");
    EXPECT_EQ(GetPosOptionSet("S", "001"), 2);
    EXPECT_EQ(GetPosOptionSet("S", "002"), 1);
}

TEST(Messenger, TemplatesAreOfferedByClass)
{
    const test::Login login("HEAD");
    test::asMaker(R"(set search_path = message;
        truncate kakao_al_large, kakao_al_middle, kakao_al_template, kakao_al_master, kakao_al_plus_friend;
        insert into kakao_al_large values ('L1', '회원', 2), ('L2', '주문', 1);
        insert into kakao_al_middle values ('M1', '가입', 'L1', 1, 'JOIN'), ('M2', '접수', 'L2', 1, 'TAKE');
        insert into kakao_al_template (template_idx, large_idx, middle_idx, template_code)
        values ('T1', 'L1', 'M1', 'x'), ('T2', 'L2', 'M2', 'x'), ('T3', 'L1', 'gone', 'x');
        insert into kakao_al_master values ('E1', 'T1', '환영'), ('E2', 'T2', '포장'), ('E3', 'T3', '옛것');
        insert into kakao_al_plus_friend values ('P1', '@b'), ('P2', '@a'))");
    EXPECT_EQ(kakaoLargeChoices("전체"), Choices({{"", "전체"}, {"L2", "주문"}, {"L1", "회원"}}));
    EXPECT_EQ(kakaoMiddleChoices("L1"), Choices({{"M1", "가입"}}));
    EXPECT_EQ(
        kakaoMasterChoices(),
        Choices({{"E2", "주문 : 접수 : 포장"}, {"E1", "회원 : 가입 : 환영"}, {"E3", "회원 :  : 옛것"}}));
    EXPECT_EQ(kakaoMasterChoices("M1").size(), 1);
    EXPECT_EQ(kakaoSenderChoices(), Choices({{"P2", "@a"}, {"P1", "@b"}}));
    EXPECT_EQ(GetKakaoTemplateCode("E1") + GetKakaoTemplateCode("E3") + GetKakaoMiddleTemplateCode("M2"),
              "JOINTAKE");
    EXPECT_EQ(GetSmsDbSeq("T", "KAKAOALTEMPLATE").size(), 12);
}

TEST(Messenger, LogsAreFoundByTheirMonths)
{
    const test::Login login("HEAD");
    const auto agent = login.database.owner();
    agent->script(
        agent
            ->value(R"(select concat(string_agg('drop table message.' || tablename, ';'), ';') from pg_tables
                                 where schemaname = 'message' and tablename ~ '_log_\d')")
            .toUtf8() +
        "set role darevodu_owner; set search_path = message");
    EXPECT_EQ(kakaoYearChoices(), Choices({{"", "선택"}}));
    agent->script(R"(
        create table kakao_log_202312 as select 'a' as msgkey; create table kakao_log_202401 as select 'b' as msgkey;
        create table kakao_log_202403 as select 'c' as msgkey; create table kakao_log_202404 as select 'd' as msgkey;
        create table sc_log_202101 (); create table mms_log_202102 (); create table mms_log_202201 ())");
    EXPECT_EQ(kakaoYearChoices(), Choices({{"2024", "2024"}, {"2023", "2023"}}));
    EXPECT_EQ(smsYearChoices(), Choices({{"2022", "2022"}, {"2021", "2021"}}));
    EXPECT_EQ(KakaoTableExists("2024", "01", "03"), 2);
    EXPECT_EQ(tenant().value("select string_agg(msgkey, '' order by msgkey) from (" +
                             BuildKakaoHistorySql("2024", "01", "03") + ") log"),
              "bc");
    EXPECT_EQ(BuildKakaoHistorySql("2024", "02", "02"), "");
}

TEST(DemoChain, TakesTheKeyOfAnotherFranchise)
{
    const test::Login login("STORE1");
    EXPECT_FALSE(CountUnreadNotices()) << "nothing keeps this store from ordering";
    const Choices centers = centerChoices();
    ASSERT_FALSE(centers.isEmpty() || HasReturnReasons());
    test::giveFranchiseKey("F17061500001");
    EXPECT_TRUE(HasReturnReasons());
    EXPECT_EQ(centerChoices(), centers);
    EXPECT_EQ(tenant().value("select count(*) from erp_config_setup where store_idx = 'F11062000001'"), "0");
}
