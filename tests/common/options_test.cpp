#include "common/choices.h"
#include "common/dm.h"
#include "common/options.h"
#include "common/rights.h"
#include "common/switches.h"
#include "support/screen.h"

#include <gtest/gtest.h>
#include <QComboBox>
#include <QTemporaryDir>
#include <QTest>

// Franchise F1 has the brands B1 (stores S1, S2), B2 (S3) and B3; franchise F2 has B4.
class Options : public testing::Test {
  protected:
    void SetUp() override
    {
        test::asMaker(R"(
            insert into directory.ecm_franchise (franchise_idx, brand_nameserver) values ('F1', 'tenant'), ('F2', 'tenant');
            insert into directory.ecm_brand (brand_idx, franchise_idx, brand_nm)
            values ('B1', 'F1', '나'), ('B2', 'F1', '가'), ('B3', 'F1', '다'), ('B4', 'F2', '라');
            insert into directory.ecm_store_info (store_idx, brand_idx)
            values ('S1', 'B1'), ('S2', 'B1'), ('S3', 'B2');
            insert into directory.edm_store_erp (erp_idx, erp_store_idx, erp_order_enable_yn, erp_use, erp_master_control)
            values ('1', 'S1', 'Y', 'Y', 'E'), ('2', 'S2', 'Y', 'Y', 'P'), ('3', 'S2', 'Y', 'Y', 'P');
            insert into directory.erp_user (us_idx, franchise_idx, us_ctrl_store_type)
            values ('ALL', 'F1', '1'), ('BRAND', 'F1', '2'), ('STORE', 'F1', '3');
            insert into erp_user_brand_mng (ubm_idx, us_idx, brand_idx, manager_check)
            values ('1', 'BRAND', 'B3', 1), ('2', 'BRAND', 'B1', 0), ('3', 'ALL', 'B2', 1);
            insert into erp_user_store_mng (usm_idx, us_idx, store_idx, manager_check)
            values ('1', 'STORE', 'S1', 1), ('2', 'STORE', 'S2', 1), ('3', 'STORE', 'S3', 0), ('4', 'ALL', 'S3', 1);)");
    }
    static QString optionRows()
    {
        return tenant().value("select count(*) from erp_config_setup where store_idx in ('F1', 'S1')");
    }
    static QString texts(const Choices& choices)
    {
        QStringList texts;
        for (const Choice& choice : choices)
            texts += choice.text;
        return texts.join(',');
    }
    test::Login login{"HEAD"};
    test::Messages messages;
};

TEST_F(Options, TheFirstReadWritesTheDefault)
{
    test::become(LoginKind::HeadOffice, "F1");
    EXPECT_EQ(GoodsSortOption.get(), 0);
    EXPECT_EQ(GoodsSortOption.get(), 0);
    EXPECT_EQ(optionRows(), "1");
    EXPECT_EQ(GetBaljuFormType(), BaljuForm::Pos);
    EXPECT_FALSE(IsBaljuMoneyShown());

    EXPECT_TRUE(GoodsSortOption.set(1));
    EXPECT_TRUE(GoodsSortOption.is("CODE_SORT"));
    EXPECT_FALSE(GoodsSortOption.set(2));
    tenant().exec("update erp_config_setup set data_01 = lower(data_01)");
    EXPECT_EQ(GoodsSortOption.get(), 1);
    tenant().exec("update erp_config_setup set data_01 = 'odd'");
    EXPECT_EQ(GoodsSortOption.get(), -1);
    tenant().exec("update erp_config_setup set data_01 = ''");
    EXPECT_EQ(GetBaljuFormType(), BaljuForm::Pos) << "empty is not chosen";

    test::become(LoginKind::Store, "F1", "S1");
    EXPECT_FALSE(TaxIncludeOption.is("TAX_NOT_INCLUDE"));
    EXPECT_EQ(optionRows(), "3") << "a store writes no options of its head office";
    EXPECT_EQ(QtyDecimalsOption.get(), 0);
    EXPECT_EQ(tenant().value("select store_idx from erp_config_setup where store_idx = 'S1'"), "S1");
}

TEST_F(Options, AreReadOnceForEachActionOfTheUser)
{
    test::become(LoginKind::HeadOffice, "F1");
    GoodsSortOption.set(0);
    const auto colleagueSets = [](const QString& code) {
        tenant().exec("update erp_config_setup set data_01 = :code where store_idx = 'F1'", {{"code", code}});
    };
    QWidget window;
    QEventLoop loop;
    const auto wait = [&] { QTimer::singleShot(0, &loop, &QEventLoop::quit), loop.exec(); };
    QTimer::singleShot(0, &window, [&] {
        EXPECT_TRUE(GoodsSortOption.is("NAME_SORT"));
        colleagueSets("CODE_SORT");
        EXPECT_TRUE(GoodsSortOption.is("NAME_SORT"));
        QTest::mouseClick(&window, Qt::LeftButton);
        EXPECT_TRUE(GoodsSortOption.is("CODE_SORT"));
        GoodsSortOption.set(0);
        EXPECT_TRUE(GoodsSortOption.is("NAME_SORT")) << "one's own change counts at once";
        colleagueSets("CODE_SORT");
        QTimer::singleShot(0, &window, [] { EXPECT_TRUE(GoodsSortOption.is("CODE_SORT")); });
    });
    wait();
    wait();
}

TEST_F(Options, ReadingLeavesTheTransactionOfTheCallerAlone)
{
    test::become(LoginKind::HeadOffice, "F1");
    {
        db::Transaction transaction(tenant());
        tenant().exec("insert into erp_group_temp (group_temp_idx) values ('X')");
        EXPECT_EQ(GoodsSortOption.get(), 0);
    }
    EXPECT_EQ(tenant().value("select count(*) from erp_group_temp"), "0");

    // Also when the default can't be written.
    tenant().exec("create temp table erp_config_setup (like erp_config_setup, check (option_name is null))");
    db::Transaction transaction(tenant());
    EXPECT_EQ(GoodsSortOption.get(), 0);
    EXPECT_EQ(tenant().value("select 1"), "1");
}

TEST_F(Options, AStoreMayHaveItsOwnOrderForm)
{
    test::become(LoginKind::Store, "F1", "S1");
    tenant().exec("insert into erp_store_ext values ('S1', 'GRID_TYPE', 'N')");
    EXPECT_EQ(GetBaljuFormType(), BaljuForm::Grid);
    tenant().exec("update erp_store_ext set bfts_default = 'Y'");
    EXPECT_EQ(GetBaljuFormType(), BaljuForm::Pos);
}

TEST_F(Options, AFlagMayCarryTwoNumbers)
{
    test::become(LoginKind::HeadOffice, "F1");
    const auto read = [](const QString& value) {
        UpdateConfigOption(OptionOwner::Franchise, "D", value, true);
        const OptionUse option = ReadConfigOptionUse("D", {false, 5, 6});
        return QString("%1 %2 %3").arg(option.use).arg(option.first).arg(option.second);
    };
    EXPECT_EQ(ReadConfigOptionUse("D", {true, 5, 6}).first, 5);
    EXPECT_EQ(read("-7,3"), "1 -7 3");
    EXPECT_EQ(read("-7,x"), "1 -7 6");
    EXPECT_EQ(read(""), "1 5 6");
}

TEST_F(Options, TheLeastSumOfAnOrderIsKeptWhileItIsOff)
{
    test::become(LoginKind::HeadOffice, "F1");
    EXPECT_TRUE(SaveOrderMinSum({false, 50000}));
    EXPECT_EQ(ReadConfigOption(OptionOwner::Franchise, "BALJU_LIMIT_MIN_SUM_MONEY"), "50000");
    EXPECT_TRUE(SaveOrderMinSum({true, 700}));
    EXPECT_TRUE(ReadOrderMinSum().use);
    EXPECT_EQ(ReadOrderMinSum().amount, db::Decimal(700));
}

TEST_F(Options, ADefaultCentreCountsWhileItIsInUse)
{
    test::become(LoginKind::HeadOffice, "F18031900001"); // a franchise that can have one
    for (const bool use : {true, false}) {
        UpdateConfigOption(OptionOwner::Franchise, "VIRTUAL_DEFAULT_CENTER", "002", use);
        EXPECT_EQ(GetFranchiseCenterIdx(), use ? "002" : "");
    }
}

TEST_F(Options, OrdersCanBeStoppedByFranchiseBrandAndStore)
{
    test::become(LoginKind::HeadOffice, "F1");
    tenant().exec("insert into erp_config_setup values ('other', 'F2', '1', 'BALJU_ABLE', null, 'N'), "
                  "('brand', 'B2', '3', 'BALJU_ABLE', null, 'N')");
    EXPECT_TRUE(CountStoreBrandOptions("S1")) << "others are stopped";
    EXPECT_FALSE(CountStoreBrandOptions("S3")) << "unknown to the back office";
    EXPECT_EQ(messages.texts, QStringList{"현재 주문불가 상태입니다.\n본사에 문의해주시기 바랍니다."});
    tenant().exec("insert into erp_config_setup values ('1', 'B1', '3', 'BALJU_ABLE', null, 'N')");
    EXPECT_FALSE(CountStoreBrandOptions("S1"));
    tenant().exec(
        "update erp_config_setup set store_idx = 'F1', fran_or_store_or_brand = '1' where config_idx = '1'");
    EXPECT_FALSE(CountStoreBrandOptions("S1"));
    tenant().exec("update erp_config_setup set use_yn = 'Y' where config_idx = '1'");
    EXPECT_TRUE(CountStoreBrandOptions("S1"));
}

TEST_F(Options, BrandsAreThoseThatTheUserManages)
{
    const auto offered = [&](const char* user, bool all = false) {
        test::become(LoginKind::HeadOffice, "F1", {}, user);
        return texts(brandChoices("전체", all));
    };
    EXPECT_EQ(offered("BRAND"), "전체,가,나,다") << "the franchise has not limited its users";
    EXPECT_TRUE(StoreBrandSelectOption.set(1));
    EXPECT_EQ(offered("BRAND"), "전체,다");
    EXPECT_TRUE(IsBrandManagedUser());
    EXPECT_EQ(offered("BRAND", true), "전체,가,나,다");
    EXPECT_EQ(offered("STORE"), "전체,나");
    EXPECT_EQ(offered("ALL"), "전체,가,나,다");
    EXPECT_FALSE(IsBrandManagedUser());
    test::become(LoginKind::Store, "F1", "S3");
    EXPECT_EQ(texts(brandChoices("전체")), "가");
}

TEST_F(Options, ListsOfChoicesHoldOnesOwn)
{
    test::become(LoginKind::Center, "F1", "002");
    test::asMaker(R"(
        insert into ecm_controlcenter (franchise_idx, center_code, center_name) values ('F1', '001', '가'), ('F1', '002', '나');
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_name)
        values ('F1', '001', '02', '월수'), ('F1', '001', '04', '월수');
        insert into ecm_zone (franchise_idx, zone_type, zone_code, zone_name) values ('F1', '1', '1', '서울'), ('F1', '2', '1', '역세권');
        update directory.ecm_franchise set franchise_nm = '본사' where franchise_idx = 'F1';
        insert into ecm_jaje_pi_1 (franchise_idx, brand_idx, jaje_l1_cd, jaje_l1_nm) values ('F1', 'B1', '901', '육류');
        insert into ecm_jaje_pi_2 (franchise_idx, jaje_l1_cd, jaje_l2_cd, jaje_l2_nm) values ('F1', '901', '902', '소');
        insert into ecm_jaje_pi_3 (franchise_idx, jaje_l2_cd, jaje_l3_cd, jaje_l3_nm) values ('F1', '902', '903', '등심');
        insert into erp_company_input (store_idx, com_in_cd, com_in_name) values ('S1', '1', '농장');
        insert into ecm_purchasecompany (franchise_idx, purchase_code, purchase_name) values ('F1', '1', '농협');
        insert into ss_master (store_idx, pos_no, pos_nm) values ('S1', '001', '계산대');
        -- Others have the same codes.
        insert into directory.ecm_franchise (franchise_idx, brand_nameserver) values ('F3', 'tenant');
        insert into directory.ecm_brand (brand_idx, franchise_idx, brand_nm) values ('B5', 'F3', '남');
        insert into ecm_controlcenter (franchise_idx, center_code, center_name) values ('F2', '002', '남');
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_name)
        values ('F2', '001', '02', '남');
        insert into ecm_zone (franchise_idx, zone_type, zone_code, zone_name) values ('F2', '2', '1', '남');
        insert into ecm_jaje_pi_1 (franchise_idx, brand_idx, jaje_l1_cd, jaje_l1_nm) values ('F2', 'B1', '901', '남'), ('F1', 'B2', '901', '남');
        insert into ecm_jaje_pi_2 (franchise_idx, jaje_l1_cd, jaje_l2_cd, jaje_l2_nm) values ('F2', '901', '902', '남'), ('F1', '900', '904', '남');
        insert into ecm_jaje_pi_3 (franchise_idx, jaje_l2_cd, jaje_l3_cd, jaje_l3_nm) values ('F2', '902', '903', '남'), ('F1', '904', '905', '남');
        insert into erp_company_input (store_idx, com_in_cd, com_in_name) values ('S2', '1', '남');
        insert into ecm_purchasecompany (franchise_idx, purchase_code, purchase_name) values ('F2', '1', '남');
        insert into ss_master (store_idx, pos_no, pos_nm) values ('S2', '001', '남');)");
    test::asMaker(
        "insert into ecm_franchise_group (master_franchise_idx, franchise_idx, franchise_nm, is_use) "
        "values ('F1', 'F2', '회원', 'Y'), ('F1', 'F3', '옛 회원', 'N')");
    EXPECT_EQ(texts(centerChoices("선택")), "선택,나");
    EXPECT_EQ(texts(centerChoices({}, true)), "가,나");
    EXPECT_EQ(texts(deliveryCourseChoices()), "월수");
    EXPECT_EQ(texts(zoneChoices(ZoneType::TradeArea)), "역세권");
    EXPECT_EQ(texts(groupBrandChoices({}, true)), "가,나,다,라");
    EXPECT_EQ(texts(groupBrandChoices({}, false, "전체")), "전체,라");
    EXPECT_EQ(texts(groupBrandChoices("F2", true)), "라");
    EXPECT_EQ(texts(clientCompanyChoices("S1", {}, true)), "농장,미지정 매입처");
    EXPECT_EQ(texts(userChoices("선택")), "");
    EXPECT_EQ(texts(materialClassChoices(1, "B1")), "육류");
    EXPECT_EQ(texts(materialClassChoices(2, materialClassChoices(1, "B1").first().code)), "소");
    EXPECT_EQ(texts(materialClassChoices(3, materialClassChoices(2, "901").value(0).code)), "등심");
    EXPECT_EQ(texts(bankChoices()).section(',', 0, 0), "선택하세요");
    for (const SystemList list : {SystemList::Units, SystemList::TaxKinds, SystemList::GoodsKinds})
        EXPECT_NO_THROW(systemChoices(list));
    EXPECT_EQ(texts(purchaseCompanyChoices()), "농협");
    EXPECT_EQ(texts(posChoices("S1")), "계산대");
    test::asMaker(R"(insert into directory.erp_user (us_idx, franchise_idx, us_fran_or_store, us_name)
                     values ('U1', 'F1', '1', '가'), ('U2', 'F1', '2', '점주'), ('U3', 'F1', '3', '나'), ('U4', 'F2', '1', '남'))");
    EXPECT_EQ(texts(userChoices("선택")), "선택,가,나") << "those of head office and its centres";
    const int year = GetServerDate().date().year();
    EXPECT_EQ(texts(yearChoices(year - 1, true)), QString("%1,%2").arg(year).arg(year - 1));
    EXPECT_TRUE(yearChoices(year + 1).isEmpty());
}

TEST(Choices, ABoxFallsBackToTheFirstWhereTheChosenOneIsGone)
{
    const Choices choices{{"2025", "2025"}, {"2026", "2026"}};
    QComboBox box;
    EXPECT_EQ(FillCombo(&box, choices, "2026"), 1);
    EXPECT_EQ(FillCombo(&box, choices, "gone"), -1);
    EXPECT_EQ(box.currentIndex(), 0);
}

TEST_F(Options, AStoreNeedsTheRightToUseTheBackOfficeAndToChangeItsMaster)
{
    for (const char* store : {"S1", "S2", "S3"}) {
        test::become(LoginKind::Store, "F1", store);
        EXPECT_EQ(CheckErpPermission(true), store == QString("S1")) << store;
        EXPECT_EQ(CheckErpMasterControl(), store == QString("S1")) << store;
    }
    EXPECT_EQ(messages.texts.size(), 4);
    EXPECT_TRUE(CheckErpMasterControl("S1", false));

    test::become(LoginKind::Center, "F1", "001");
    test::loseConnection();
    EXPECT_TRUE(CheckErpPermission(true));
    EXPECT_TRUE(CheckErpMasterControl("S2"));
    EXPECT_EQ(messages.texts.size(), 4);
    test::become(LoginKind::Store, "F1", "S1");
    EXPECT_FALSE(CheckErpPermission(true));
    EXPECT_EQ(messages.last(), "서버가 연결되지 않았습니다.");
}

TEST_F(Options, TheFirstReadingLeavesWhatSomebodySavesAtThatMoment)
{
    test::become(LoginKind::HeadOffice, "F1");
    const ChoiceOption option{"LATE", {"A", "B"}};
    {
        // The lock lets the reading pass and holds up the writing of the default.
        const test::Rival rival(login.database, R"(lock erp_config_setup in share row exclusive mode;
            insert into erp_config_setup values ('RIVAL', 'F1', '1', 'LATE', 'B'))");
        option.get();
    }
    EXPECT_EQ(option.get(), 1);
    EXPECT_EQ(optionRows(), "1");
}

TEST_F(Options, AMenuIsBarredForOneUserOfAStore)
{
    test::become(LoginKind::Store, "F1", "S1", "U");
    tenant().exec("insert into esc_admin values ('S1', 'colleague', 'MENU_fmNotice', '2', 'S', 'N')");
    EXPECT_TRUE(IsMenuUsableForUser("MENU_fmNotice"));
    tenant().exec("insert into esc_admin values ('S1', 'U', 'menu_FMNOTICE', '2', 'S', 'N')");
    EXPECT_FALSE(IsMenuUsableForUser("MENU_fmNotice"));
    tenant().exec("insert into esc_admin values ('S1', 'U', 'MENU_fmSurvey', '2', 'S', 'Y')");
    EXPECT_TRUE(IsMenuUsableForUser("MENU_fmSurvey"));
    tenant().exec("insert into esc_admin select * from esc_admin");
    EXPECT_FALSE(IsMenuUsableForUser("MENU_fmNotice"));
    test::become(LoginKind::HeadOffice, "F1", {}, "U");
    EXPECT_TRUE(IsMenuUsableForUser("MENU_fmNotice"));
}

TEST_F(Options, SomeSwitchesAreForSingleFranchises)
{
    const struct {
        const char* name;
        bool expected;
        LoginKind kind;
        const char* franchise;
        std::function<bool()> ask;
    } cases[] = {
        {"listed", true, LoginKind::Store, "F11062000001", IsMaterialCostClient},
        {"not listed", false, LoginKind::Store, "F11062000002", IsMaterialCostClient},
        {"excepted", false, LoginKind::Store, "F17061500001", IsNotWelfareOrderClient},
        {"not excepted", true, LoginKind::Store, "F1", IsNotWelfareOrderClient},
        {"centre", true, LoginKind::Center, "F13101000002", IsViewOnlyCenterLogin},
        {"head office instead of centre", false, LoginKind::HeadOffice, "F13101000002",
         IsViewOnlyCenterLogin},
        {"store", true, LoginKind::Store, "F20081000001", IsClientE},
        {"centre instead of store", false, LoginKind::Center, "F20081000001", IsClientE},
        {"head office", true, LoginKind::HeadOffice, "F15040700001", IsClientGroupF},
        {"store instead of head office", false, LoginKind::Store, "F15040700001", IsClientGroupF},
        {"anyone but stores", true, LoginKind::Center, "F14080400001", CopiesVouchers},
        {"store instead of the others", false, LoginKind::Store, "F14080400001", CopiesVouchers},
        {"store deletes orders", true, LoginKind::Store, "F21102600003", CanDeleteStoreOrder},
        {"head office deletes none", false, LoginKind::HeadOffice, "F21102600003", CanDeleteStoreOrder},
    };
    for (const auto& c : cases) {
        test::become(c.kind, c.franchise);
        EXPECT_EQ(c.ask(), c.expected) << c.name;
    }
}

TEST_F(Options, MaintenanceModeNeedsItsWord)
{
    QTemporaryDir folder;
    TIniInfo& settings = TDM::instance().IniInfo;
    const QString path = std::exchange(settings.FilePath, folder.path() + '/');
    EXPECT_FALSE(IsMaintenanceMode());
    EXPECT_EQ(settings.ReadString("OPTION", "MODE"), "NORMAL");
    settings.WriteString("OPTION", "MODE", " debug ");
    EXPECT_TRUE(IsMaintenanceMode());
    settings.WriteString("OPTION", "MODE", "DEBUGS");
    EXPECT_FALSE(IsMaintenanceMode());
    settings.FilePath = path;
}

TEST_F(Options, ADemonstrationIsNoLiveServer)
{
    EXPECT_FALSE(IsLiveNameServer());
    test::asMaker("update directory.ecm_nameserver_ext set is_demo = 'N'");
    EXPECT_TRUE(IsLiveNameServer());
    test::loseConnection();
    EXPECT_FALSE(IsLiveNameServer());
}
