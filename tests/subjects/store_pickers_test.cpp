#include "common/dm.h"
#include "common/lists.h"
#include "common/options.h"
#include "subjects/store_group_picker.h"
#include "subjects/store_pickers.h"
#include "support/captions.h"
#include "support/windows.h"

namespace {

class StorePickers : public test::OneScreen<> {
  protected:
    StorePickers() : OneScreen("HEAD", {}, &test::sharedDemo) {}
    // All stores that the picker lists.
    static QStringList offered(const QWidget& dialog)
    {
        return test::column(dialog, "DBAdvGrid1", "store_nm");
    }

    QString brand, store, name;
};

// Those of head office. 일산점 has been closed.
class OwnStores : public StorePickers {
  protected:
    OwnStores()
    {
        test::asMaker("update directory.ecm_store_info set shop_open_date = '2020-01-02', "
                      "shop_close_date = '2025-03-04' where store_nm = '일산점'");
    }
};

// The stores of a member or a brand that a group's master may pick.
class MemberStores : public StorePickers {
  protected:
    MemberStores()
    {
        become("GROUP");
        // The master has a store of its own.
        test::asMaker(
            "update directory.ecm_store_info set brand_idx = 'B24010200005' where store_nm = '강남점';"
            "insert into ecm_franchise_group (master_franchise_idx, franchise_idx, franchise_nm, is_use) "
            "values ('FX', 'F11062000001', '남의 회원', 'Y')");
    }
    QString offeredOf(const QString& member)
    {
        QString shown;
        test::inNextDialog([&](QWidget& dialog) { shown = offered(dialog).join(','); });
        EXPECT_FALSE(ShowStoreListGroup(member, brand, store, name));
        return shown;
    }
};

// A list of stores to tick, beside that of a colleague.
class TickedStores : public StorePickers {
  protected:
    TickedStores() { EXPECT_TRUE(FillStoreTempList(list.key()) && FillStoreTempList(ofColleague.key())); }
    QString ticked() const
    {
        return ask(R"(select string_agg(store_nm, ',' order by store_nm)
            from erp_store_list_temp join directory.ecm_store_info using (store_idx)
            where temp_idx = :list and check_value = 1)",
                   {{"list", list.key()}});
    }
    const WorkList list{NewStoreTempIdx(), ClearStoreTempList},
        ofColleague{NewStoreTempIdx(), ClearStoreTempList};
};

class StoreGroups : public TickedStores {
  protected:
    StoreGroups()
    {
        tenant().exec("insert into erp_store_group (esg_idx, franchise_idx, group_name, create_user) "
                      "select 'G', 'FX', ' 남의 매장', create_user from erp_store_group limit 1");
    }
};

} // namespace

TEST_F(OwnStores, APartOfOneNameFindsTheStoreAndItsBrand)
{
    name = "홍대";
    ASSERT_TRUE(FindOrPickStore(brand, store, name));
    EXPECT_EQ(brand + ' ' + store + ' ' + name, "B24010200002 I24010200006 홍대점");
}

TEST_F(OwnStores, OfferAndSearchTheStoresOfTheBrand)
{
    brand = "B24010200001", name = "홍대";
    test::inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(offered(dialog), QStringList()) << "it is of the other brand";
        test::type(dialog, "OptionStore", "강남\n");
        EXPECT_EQ(offered(dialog), QStringList({"강남역점", "강남점"}));
        EXPECT_TRUE(dialog.isVisible()) << "Enter only searched";
        test::click(dialog, "BtnSearchStart");
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 5) << "the box was emptied";
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 4),
                  "매장코드 S0005|매장명 일산점|대표자명 신현윤|사용여부 중지|개점날자 2020-01-02|"
                  "폐점날자 2025-03-04");
        test::doubleClick(dialog, "DBAdvGrid1", 4);
    });
    ASSERT_TRUE(FindOrPickStore(brand, store, name));
    EXPECT_EQ(name, "일산점");
}

TEST_F(StorePickers, TellNoMoreOfAPartnersStoresThanTheirNames)
{
    test::asMaker("update directory.ecm_store_info set delete_yn = 'Y' where store_nm = '인천구월점'");
    brand = "B24010200002";
    test::inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(offered(dialog), QStringList({"신촌점", "홍대점"})) << "those of the brand alone";
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 0), "매장코드 S0007|매장명 신촌점");
    });
    EXPECT_FALSE(FindOrPickPartnerStore(brand, store, name));
}

TEST_F(StorePickers, OfferAUserOfOneBrandItsStoresAlsoWhereReportsShowAll)
{
    become("HEADBRAND");
    StoreBrandSelectOption.set(0); // reports show every store
    test::inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(offered(dialog), QStringList({"신촌점", "인천구월점", "홍대점"}));
    });
    EXPECT_FALSE(FindOrPickStore(brand, store, name));
}

TEST_F(MemberStores, AreThoseOfAllMembersOrOfOne)
{
    EXPECT_EQ(offeredOf(""), "대전둔산점,청주점,대구동성로점,부산서면점");
    EXPECT_EQ(offeredOf("F24010200002"), "대전둔산점,청주점");
}

TEST_F(MemberStores, TheOneChosenBeforeIsMarked)
{
    store = "I24010200010";
    test::inNextDialog([](QWidget& dialog) { test::click(dialog, "BtnOK"); });
    EXPECT_TRUE(ShowStoreListGroup("", brand, store, name));
    EXPECT_EQ(name, "청주점");
}

TEST_F(MemberStores, TheOnlyOneThatFitsIsTakenAtOnce)
{
    name = "점";
    EXPECT_TRUE(ShowStoreListGroup("F24010200001", brand, store, name));
    EXPECT_EQ(name, "강남점");
    brand = store = {}, name = "청주";
    EXPECT_TRUE(ShowStoreListGroup("", brand, store, name));
    EXPECT_EQ(name, "청주점");
}

TEST_F(MemberStores, ArePickedWithinABrand)
{
    brand = "B24010200004";
    test::inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 2);
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 0).section('|', 0, 4),
                  "매장코드 S0011|브랜드 아름드리찜닭|매장명 대구동성로점|대표자명 서하아|사용여부 사용");
        test::click(dialog, "BtnOK");
    });
    EXPECT_TRUE(ShowStoreListGroup("", brand, store, name, true));
    EXPECT_EQ(brand + ' ' + store + ' ' + name, "B24010200004 I24010200011 대구동성로점");
}

TEST_F(TickedStores, AreThoseThatAreShown)
{
    test::inNextDialog([&](QWidget& dialog) {
        test::choose(dialog, "OptionBrand", "달보드레분식");
        test::click(dialog, "bsSkinButton1");
        EXPECT_EQ(ticked(), "신촌점,인천구월점,홍대점") << "those of the other brand are not shown";
        test::type(dialog, "OptionStore", "신\n");
        test::doubleClick(dialog, "DBAdvGrid1", 0);
        EXPECT_EQ(test::cell(dialog, "DBAdvGrid1", 0, "check_value_txt"), "");
        test::doubleClick(dialog, "DBAdvGrid1", 0);
        EXPECT_EQ(test::cell(dialog, "DBAdvGrid1", 0, "check_value_txt"), "선택");
        test::click(dialog, "bsSkinButton2");
        test::type(dialog, "OptionStore", "\n");
        dialog.close();
    });
    EXPECT_FALSE(ShowStoreMultiSelect(list.key()));
    EXPECT_EQ(ticked(), "인천구월점,홍대점") << "ticks stay without OK";
}

TEST_F(TickedStores, MayBeOfOneBrandAlone)
{
    test::inNextDialog([&](QWidget& dialog) {
        EXPECT_FALSE(test::find(dialog, "OptionBrand")->isEnabled());
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 5);
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 0),
                  "브랜드 명칭 누리봄밥상|브랜드 사용여부 브랜드  운영|매장명칭 강남역점|"
                  "매장 사용여부 매장 운영");
        test::choose(dialog, "OptionUse", "중지");
        EXPECT_EQ(offered(dialog), QStringList("일산점"));
        test::click(dialog, "BtnOK");
    });
    EXPECT_TRUE(ShowStoreMultiSelect(list.key(), "B24010200001"));
}

TEST_F(OwnStores, BrandsAreTickedOneByOne)
{
    const WorkList list(NewBrandTempIdx(), ClearBrandTempList),
        ofColleague(NewBrandTempIdx(), ClearBrandTempList);
    ASSERT_TRUE(FillBrandTempList(list.key()) && FillBrandTempList(ofColleague.key()));
    test::inNextDialog([&](QWidget& dialog) {
        test::type(dialog, "OptionBrand", "달보드레\n");
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 1);
        test::doubleClick(dialog, "DBAdvGrid1", 0);
        test::click(dialog, "BtnSearch");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "check_value_txt"), QStringList({"", "선택"}));
        test::click(dialog, "BtnOK");
    });
    EXPECT_TRUE(ShowBrandMultiSelect(list.key()));
}

TEST_F(StoreGroups, AreThoseOfTheFranchiseUnlessStoresAreTickedInTheirPlace)
{
    tenant().exec("update erp_store_group set register_date = '2020-01-02'");
    test::inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(test::captioned(dialog, "StoreGroupDBGrid", 0),
                  "구분형태 브랜드별|그룹명칭 누리봄밥상 매장|등록자 김하늘|등록날짜 2020-01-02|"
                  "설명 브랜드 공지용");
        EXPECT_FALSE(test::find(dialog, "BtnStoreSelect")->isEnabled());
        test::doubleClick(dialog, "StoreGroupDBGrid", 0);
    });
    const QString group = ShowStoreGroupPicker(list.key());
    EXPECT_EQ(ask("select franchise_idx from erp_store_group where esg_idx = :group", {{"group", group}}),
              GetFranchiseIdx());

    test::inNextDialog([&](QWidget& dialog) {
        test::click(dialog, "OptionSelect1");
        EXPECT_EQ(press("bsSkinButton1", &dialog), "선택한 매장이 없습니다.");
        EXPECT_TRUE(dialog.isVisible());
        test::inNextDialog([](QWidget& stores) { test::doubleClick(stores, "DBAdvGrid1", 0); });
        test::click(dialog, "BtnStoreSelect");
        test::click(dialog, "bsSkinButton1");
    });
    EXPECT_EQ(ShowStoreGroupPicker(list.key()), "DIRECT_SELECTED");
}

TEST_F(StoreGroups, AreDeliveredToAsFarAsTheUserLooksAfterThem)
{
    become("HEADSTORE");
    tenant().exec("insert into erp_notice (notice_idx) values ('N')");
    for (const QString group : {"I24010242003", "G"})
        EXPECT_EQ(deliverToStores(Delivery::Notice, "N", [&](const QString&) { return group; }),
                  group != "G");
    EXPECT_EQ(said(), "선택한 매장이 없습니다.");
    EXPECT_EQ(ask("select string_agg(to_franchise_or_store_idx, ' ' order by 1) from erp_notice_list "
                  "where notice_idx = 'N'"),
              "I24010200002 I24010200006");
}

TEST_F(StoreGroups, AFranchiseWithoutAnyCanTakeNone)
{
    tenant().exec("delete from erp_store_group");
    test::inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(press("bsSkinButton1", &dialog), "선태한 매장 그룹이 존재하지 않습니다.");
        test::click(dialog, "bsSkinButton2");
    });
    EXPECT_EQ(ShowStoreGroupPicker(list.key()), "");
}
