#include "common/choices.h"
#include "common/dm.h"
#include "common/options.h"
#include "platform/ui/busy.h"
#include "screen/reports/report.h"
#include "subjects/filters.h"
#include "subjects/till_goods.h"
#include "support/chain.h"
#include "support/dialog.h"
#include "support/windows.h"

#include <QAction>
#include <QCheckBox>
#include <QComboBox>
#include <QPushButton>
#include <QTest>

namespace {

const QString Gangnam = "I24010200001";

QString valueOf(const FilterBar& bar, const char* name)
{
    const db::Value value = bar.value(name).value();
    return value.isNull() ? QString() : QString::fromUtf8(value.text());
}

QStringList entries(const QWidget& window, const char* name)
{
    const auto* combo = test::find<QComboBox>(window, name);
    QStringList texts;
    for (int i = 0; i < combo->count(); ++i)
        texts += combo->itemText(i);
    return texts;
}

QStringList storesOf(const FilterBar& bar)
{
    return bar.find<StoreFilter>()->stores();
}

class Filters : public test::OneScreen<> {
  protected:
    Filters() : OneScreen("HEAD", {}, &test::sharedDemo) {}
    // Another brand and another franchise have stores whose names are a part of 강남점's, and 신강남점 has
    // more.
    static void nameAlike()
    {
        test::asMaker("update directory.ecm_store_info set store_nm = case store_nm when '강남역점' then "
                      "'신강남점' when '홍대점' "
                      "then '남점' else '강남' end where store_nm in ('강남역점', '홍대점', '대전둔산점')");
    }
};

} // namespace

TEST_F(Filters, MonthsAndYearsAreAlsoPeriods)
{
    FilterBar bar(
        {filter::month(), filter::month({.yearObject = "Year2", .monthObject = nullptr, .suffix = "_2"})},
        nullptr);
    EXPECT_EQ(valueOf(bar, "month"), QDate::currentDate().toString("yyyyMM"));
    test::choose(bar, "OptionYear", "2012");
    test::choose(bar, "OptionMonth", "02");
    test::choose(bar, "Year2", "2011");
    EXPECT_EQ(valueOf(bar, "from") + ' ' + valueOf(bar, "to"), "20120201 20120229");
    EXPECT_EQ(valueOf(bar, "from_2") + ' ' + valueOf(bar, "to_2"), "20110101 20111231");
    EXPECT_EQ(bar.expand("%year%년 %mm%월, %month%, %year_2%"), "2012년 02월, 201202, 2011");
}

TEST_F(Filters, WhatWasTypedIsNoPattern)
{
    FilterBar bar({filter::text("name", "EditName", "이름")}, nullptr);
    test::type(bar, "EditName", "30%today%1");
    EXPECT_EQ(bar.expand("(%name%)"), "(30%today%1)");
}

TEST_F(Filters, AnotherBrandOwnerOrMemberEmptiesTheList)
{
    const Report report{
        .name = "TfmBrands",
        .title = "Brands",
        .filters = {filter::brand()},
        .lists = {{.name = "DBAdvGrid1", .columns = {{"a", "A"}}, .statement = "select 1 as a"}}};
    ReportScreen screen(report);
    screen.search();
    test::choose(screen, "OptionBrand", entries(screen, "OptionBrand").first());
    EXPECT_EQ(screen.grid().lineCount(), 1) << "the brand that was shown already";
    test::choose(screen, "OptionBrand", entries(screen, "OptionBrand").last());
    EXPECT_EQ(screen.grid().lineCount(), 0);
    screen.search();
    screen.filters().reset();
    EXPECT_EQ(screen.grid().lineCount(), 0) << "the first brand again";

    const struct {
        const char* user;
        QList<MakeFilter> filters;
        const char* box;
    } others[] = {{"HEAD", {filter::owner()}, "OptionBrand"},
                  {"HEAD", filter::anyOwner(), "OptionFranCheck"},
                  {"GROUP", {filter::member()}, "OptionFranchise"}};
    for (const auto& [user, filters, box] : others) {
        test::become(user);
        const Report any{
            .name = "TfmAny",
            .title = "Any",
            .filters = filters,
            .lists = {{.name = "DBAdvGrid1", .columns = {{"a", "A"}}, .statement = "select 1 as a"}}};
        ReportScreen list(any);
        list.search();
        EXPECT_EQ(list.grid().lineCount(), 1) << box;
        if (list.findChild<QComboBox*>(box))
            test::choose(list, box, entries(list, box).last());
        else
            test::click(list, box);
        EXPECT_EQ(list.grid().lineCount(), 0) << box;
    }
}

TEST_F(Filters, ANameCanServeOneSearch)
{
    const Report report{.name = "TfmKinds",
                        .title = "Kinds",
                        .filters = {filter::choice("kind", "Kind", "Kind", {{"A", "all"}, {"", "none"}}),
                                    filter::textOnce("name", "Name", "Name")},
                        .lists = {{.name = "DBAdvGrid1",
                                   .columns = {{"asked", "Asked"}},
                                   .statement = "select concat(:kind::text, :name::text) as asked"}}};
    ReportScreen screen(report);
    test::type(screen, "Name", "x\n");
    EXPECT_EQ(screen.valueOf("name"), "");
    test::choose(screen, "Kind", "none");
    EXPECT_EQ(test::column(screen, "DBAdvGrid1", "asked"), QStringList("Ax")) << "until the next search";
}

TEST_F(Filters, AWaitingBrandLeavesTheListUntilTheNextSearch)
{
    const Report waiting{
        .name = "TfmWaiting",
        .title = "Waiting",
        .filters = {filter::waitingBrand(filter::BrandFirst::All), filter::store({.servesOnce = true})},
        .lists = {{.name = "DBAdvGrid1", .columns = {{"a", "A"}}, .statement = "select 1 as a"}}};
    ReportScreen list(waiting);
    test::type(list, "OptionStore", "강남\n");
    const auto* store = test::find<QLineEdit>(list, "OptionStore");
    EXPECT_EQ(store->text(), "");
    test::type(list, "OptionStore", "분당");
    store->actions().first()->trigger();
    EXPECT_EQ(store->text(), "분당점") << "picked for the next search";
    test::choose(list, "OptionBrand", "달보드레분식");
    EXPECT_EQ(list.grid().lineCount(), 1);
}

TEST_F(Filters, ClicksDuringTheSearchForAPickedStoreAreLost)
{
    const std::unique_ptr<QObject> busy(ui::showBusyWhileWaiting());
    const Report slow{.name = "TfmSlow",
                      .title = "Slow",
                      .filters = {filter::store()},
                      .lists = {{.name = "DBAdvGrid1",
                                 .columns = {{"a", "A"}},
                                 .statement = "select 1 as a from pg_sleep(0.25)"}}};
    ReportScreen list(slow);
    list.show();
    test::activate(list);
    int searches = 0;
    QObject::connect(&list, &ReportScreen::searched, [&] { ++searches; });
    test::inNextDialog([](QWidget& picker) {
        QTest::keyClick(&test::gridOf(picker, "DBAdvGrid1").table(), Qt::Key_Return);
    });
    test::find<QLineEdit>(list, "OptionStore")->actions().first()->trigger();
    QTest::mouseClick(test::find<QPushButton>(list, "BtnOpen"), Qt::LeftButton);
    EXPECT_EQ(searches, 1);
}

TEST_F(Filters, SomeOfferAllBrandsOnlyToUsersWhoSeeThemAll)
{
    using enum filter::BrandFirst;
    const struct {
        const char* user;
        filter::BrandFirst first;
        const char* offered;
        bool readsAll = false; // the franchise shows every user the sales of all
    } cases[] = {{"HEAD", AllUnlessLimited, "전체,누리봄밥상,달보드레분식"},
                 {"HEADBRAND", AllUnlessLimited, "달보드레분식"},
                 {"HEADSTORE", AllUnlessLimited, "누리봄밥상,달보드레분식"},
                 {"HEADSTORE", AllUnlessLimited, "전체,누리봄밥상,달보드레분식", true},
                 {"HEAD", OwnBrands, "누리봄밥상,달보드레분식"},
                 {"HEAD", Choose, "선택,누리봄밥상,달보드레분식"},
                 {"HEAD", ByLogin, "누리봄밥상,달보드레분식"},
                 {"CENTER1", ByLogin, "전체,누리봄밥상,달보드레분식"},
                 {"STORE1", All, "누리봄밥상"}};
    for (const auto& [user, first, offered, readsAll] : cases) {
        test::become(user);
        StoreBrandSelectOption.set(!readsAll);
        EXPECT_EQ(entries(FilterBar({filter::brand(first)}, nullptr), "OptionBrand").join(','), offered)
            << user;
    }
}

TEST_F(Filters, OfferWhatIsInUseOfTheOwnFranchise)
{
    test::addNeighbour();
    test::asMaker(R"(
        update ecm_baesongcar set baesongcar_use_yn = 'N' where baesongcar_code = '002';
        update ecm_jaje_pi_1 set use_yn = 'N' where jaje_l1_nm = '육류';
        update ecm_jaje_pi_1 set jaje_l1_nm = '남의 ' || jaje_l1_nm where franchise_idx = 'FX';
        update ecm_jaje_pi_2 set jaje_l2_nm = '남의 ' || jaje_l2_nm where franchise_idx = 'FX';
        update ecm_jaje_pi_3 set jaje_l3_nm = '남의 ' || jaje_l3_nm where franchise_idx = 'FX';
        update ecm_jaje_pi_1 set jaje_l1_nm = '분식' || jaje_l1_nm where brand_idx = 'B24010200002';
        update pi_1 set use_yn = 'N' where prod_l1_nm = '식사';
        update pi_1 set seq = -1 where prod_l1_nm = '주류·음료')");
    const struct {
        const char *user, *object;
        MakeFilter filter;
        const char* entries;
    } cases[] = {
        {"HEAD", "OptionMngNM", filter::supervisor(),
         "전체,강태호,김하늘,박서연,신예준,이도윤,정유진,최민준"},
        {"HEAD", "OptionEmployee", filter::inCharge(),
         "선택하세요,강태호,김하늘,박서연,신예준,이도윤,정유진,최민준"},
        {"HEAD", "OptionZone", filter::region(), "선택하세요,경기,서울,인천"},
        {"HEAD", "OptionSanggun", filter::tradeArea(), "선택하세요,대학가,역세권,오피스가,주택가"},
        {"HEAD", "optionBaeSongCar", filter::car(), "선택하세요,1호차,3호차,4호차"},
        {"HEAD", "OptionPurchase", filter::supplier(),
         "선택하세요,들마루농산,맛누리식품,새참음료,온새미포장,푸른물수산,한아름축산"},
        {"HEAD", "OptionCenter", filter::center(), "선택하세요,김포물류센터,용인물류센터"},
        {"CENTER1", "OptionCenter", filter::center(), "용인물류센터"},
        {"HEAD", "OptionJajePI1", filter::materialClasses({.inUseOnly = true}),
         "선택,김치·장류,로열티,면·떡·쌀,소모품,수산물,음료,채소"},
        {"HEAD", "CbPiCode", filter::goodsClasses({.inUseOnly = true}),
         "전체,일품요리,주류·음료,주류·음료,포장상품"},
        {"HEAD", "CbPiCode", filter::goodsClasses({}, filter::ClassOrder::AsAtTheTill),
         "전체,주류·음료,주류·음료,식사,일품요리,포장상품,파스타,피자,리조또,샐러드,스테이크,디저트,에이드,"
         "와인"},
    };
    for (const auto& [user, object, filter, offered] : cases) {
        test::become(user);
        EXPECT_EQ(entries(FilterBar({filter::brand(), filter::store(), filter}, nullptr), object).join(','),
                  offered)
            << user << ' ' << object;
    }
}

TEST_F(Filters, AClassOffersThoseBelowIt)
{
    const struct {
        MakeFilter filter;
        const char *large, *middle, *small; // the boxes
        const char *chosen, *offered;
    } classes[] = {{filter::materialClasses(), "OptionJajePI1", "OptionJajePI2", "OptionJajePI3",
                    "김치·장류 장류", "선택,김치,소스,장류,선택,고추장,된장"},
                   {filter::goodsClasses(), "CbPiCode", "CbPiCode2", "CbPiCode3", "일품요리 구이",
                    "전체,구이,볶음,전,전체,고기구이,생선구이"},
                   {filter::ownerClasses({}, "B24010200001"), "OptionLargeGroup", "OptionMiddleGroup",
                    "OptionSmallGroup", "일품요리 구이",
                    "선택하세요,구이,볶음,전,선택하세요,생선구이,고기구이"}};
    for (const auto& [filter, large, middle, small, chosen, offered] : classes) {
        const FilterBar bar({filter::brand(), filter::store(), filter}, nullptr);
        test::choose(bar, large, QString(chosen).section(' ', 0, 0));
        const QStringList below = entries(bar, middle);
        test::choose(bar, middle, QString(chosen).section(' ', 1));
        EXPECT_EQ((below + entries(bar, small)).join(','), offered) << large;
    }
}

TEST_F(Filters, TheCentresOfOneChainSeeTheStoresOfAllCentresButAreTheirOwn)
{
    become("CENTER1");
    const auto seen = [] { return ask("select count(*) from store_scope(:user)").toInt(); };
    const int own = seen();
    EXPECT_EQ(entries(FilterBar({filter::center()}, nullptr), "OptionCenter").size(), 1);
    EXPECT_EQ(storesOf(FilterBar({filter::store()}, nullptr)).size(), own);
    EXPECT_GT(storesOf(FilterBar({filter::store({.forVouchers = true})}, nullptr)).size(), own)
        << "vouchers may name any centre";
    test::giveFranchiseKey("F18101700001");
    EXPECT_GT(seen(), own);
    EXPECT_EQ(entries(FilterBar({filter::center()}, nullptr), "OptionCenter").size(), 3);
    EXPECT_EQ(entries(FilterBar({filter::ownCenter()}, nullptr), "OptionCenter"),
              QStringList("용인물류센터"));

    const FilterBar fixed({filter::centers()}, nullptr);
    EXPECT_EQ(valueOf(fixed, "centers"), "{\"001\"}");
    EXPECT_FALSE(test::find(fixed, "OptionCenter")->isEnabled());
    test::become("HEAD");
    const FilterBar any({filter::centers()}, nullptr);
    test::inDialog([&] { test::click(any, "BtnCenterSelect"); },
                   [](QWidget& centres) { test::click(centres, "BtnOK"); });
    EXPECT_EQ(valueOf(any, "centers"), "{\"002\"}");
}

TEST_F(Filters, ResetAlsoRefillsWhatFollows)
{
    FilterBar bar({filter::brand(), filter::store(), filter::goodsClasses({.levels = 2})}, nullptr);
    FilterBar ofList({filter::text("name", "Name", "Name")}, nullptr, &bar);
    const QStringList first = entries(bar, "CbPiCode");
    test::type(bar, "OptionStore", "강남");
    test::type(ofList, "Name", "x");
    test::choose(bar, "OptionBrand", "달보드레분식");
    EXPECT_NE(entries(bar, "CbPiCode"), first);
    EXPECT_EQ(bar.expand("%store%"), "") << "a store belongs to its brand";
    EXPECT_EQ(valueOf(ofList, "name"), "x");
    bar.reset();
    EXPECT_EQ(entries(bar, "CbPiCode"), first);
    EXPECT_EQ(valueOf(ofList, "name"), "");
    test::choose(bar, "CbPiCode", first[1]);
    EXPECT_EQ(valueOf(bar, "class_1_name"), first[1]);
    EXPECT_FALSE(bar.value("class_3"));
}

TEST_F(Filters, ATypedNameMeansEveryStoreOfItOrTheOneInFullThatReportsShowTheUser)
{
    nameAlike();
    FilterBar bar({filter::store(), filter::followingStore(filter::pos())}, nullptr);
    EXPECT_TRUE(bar.value("named_stores")->isNull());
    test::type(bar, "OptionStore", "강남");
    EXPECT_FALSE(bar.value("named_stores")->isNull());
    EXPECT_EQ(storesOf(bar).size(), 2) << "another franchise has a store of that name";
    EXPECT_EQ(entries(bar, "CbPosNo"), QStringList({"전체", "001", "002"})) << "each of both stores";
    FilterBar ofBrand({filter::brand(), filter::store()}, nullptr);
    test::type(ofBrand, "OptionStore", "남점");
    EXPECT_EQ(storesOf(ofBrand).size(), 2) << "another brand has a store of that name";
    test::type(ofBrand, "OptionStore", "강남점");
    EXPECT_EQ(storesOf(ofBrand), QStringList(Gangnam));
    test::type(bar, "OptionStore", "강남점");
    EXPECT_EQ(storesOf(bar), QStringList(Gangnam)) << "its name in full";

    become("HEADSTORE"); // looks after 신강남점 alone of the two
    FilterBar limited({filter::store()}, nullptr);
    test::type(limited, "OptionStore", "강남점");
    EXPECT_EQ(storesOf(limited), QStringList());
    StoreBrandSelectOption.set(0); // reports show every store
    EXPECT_EQ(storesOf(limited), QStringList(Gangnam));
    FilterBar always({filter::store({.alwaysLimited = true})}, nullptr);
    test::type(always, "OptionStore", "강남점");
    EXPECT_EQ(storesOf(always), QStringList());
}

TEST_F(Filters, TillsAreThoseOfThePickedStore)
{
    FilterBar beside({filter::store(), filter::pos()}, nullptr);
    test::type(beside, "OptionStore", "강남점");
    beside.find<StoreFilter>()->pick();
    EXPECT_GT(entries(beside, "CbPosNo").size(), 1);
    test::type(beside, "OptionStore", "");
    EXPECT_EQ(entries(beside, "CbPosNo").size(), 1) << "no store, no tills";
}

TEST_F(Filters, APickedStoreStandsAloneUntilAnotherNameIsTyped)
{
    FilterBar bar({filter::store()}, nullptr);
    bar.find<StoreFilter>()->setStore(Gangnam, "강남");
    EXPECT_EQ(storesOf(bar), QStringList(Gangnam));
    EXPECT_EQ(filter::storesOfBox(bar), QStringList(Gangnam));
    test::type(bar, "OptionStore", "강남역점");
    EXPECT_EQ(storesOf(bar), QStringList("I24010200002"));
    EXPECT_EQ(filter::storesOfBox(bar), QStringList("I24010200002"));
}

TEST_F(Filters, OneStoreIsAskedForBeforeASearch)
{
    FilterBar bar({filter::brand(), filter::oneStore("Which?"), filter::pos(), filter::storeSupplier(),
                   filter::center()},
                  nullptr);
    EXPECT_FALSE(bar.check());
    EXPECT_EQ(messages.last(), "Which?");
    EXPECT_TRUE(bar.value("named_stores")->isNull());
}

TEST_F(Filters, AStoreThatIsFoundBringsItsBrandAndIsSearchedAtOnce)
{
    FilterBar picking({filter::brand(filter::BrandFirst::All), filter::oneStore()}, nullptr);
    int searches = 0;
    QObject::connect(&picking, &FilterBar::submitted, [&] { ++searches; });
    test::type(picking, "OptionStore", "홍대점\n");
    EXPECT_EQ(picking.expand("%brand% %store%"), "달보드레분식 홍대점") << "with its brand";
    EXPECT_EQ(searches, 1);
}

TEST_F(Filters, OneStoreBringsItsTillsAndSuppliers)
{
    FilterBar bar(
        {filter::brand(), filter::oneStore(), filter::pos(), filter::storeSupplier(), filter::center()},
        nullptr);
    test::choose(bar, "OptionCenter", "김포물류센터");
    test::type(bar, "OptionStore", "강남점");
    EXPECT_TRUE(bar.check());
    EXPECT_EQ(valueOf(bar, "store"), Gangnam);
    EXPECT_EQ(valueOf(bar, "center"), "") << "it may not deliver there";
    EXPECT_FALSE(bar.value("named_stores")->isNull());
    EXPECT_TRUE(entries(bar, "CbPosNo").contains("001"));
    EXPECT_EQ(entries(bar, "OptionCompany"),
              QStringList({"선택하세요", "새벽시장 채소", "한강주류", "한길주방"}));

    test::type(bar, "OptionStore", "x");
    EXPECT_EQ(entries(bar, "CbPosNo"), QStringList("전체"));
    test::inDialog([&] { EXPECT_FALSE(bar.check()) << "none was chosen"; }, [](QWidget&) {});
}

TEST_F(Filters, AUserOfOneBrandChoosesItBeforeAStore)
{
    become("HEADBRAND");
    FilterBar ofAll({filter::brand(filter::BrandFirst::All), filter::oneStore()}, nullptr);
    test::type(ofAll, "OptionStore", "홍대점");
    EXPECT_FALSE(ofAll.check());
    EXPECT_EQ(messages.last(), "브랜드를 선택후 사용하실 수 있습니다.");
}

TEST_F(Filters, WhatAStoreRecordSaysNarrowsTheStores)
{
    const struct {
        MakeFilter filter;
        const char *object, *update;
    } cases[] = {
        {filter::inCharge(), "OptionEmployee",
         "update directory.ecm_store_info set super_employee_idx = case store_idx when :store then :code "
         "end"},
        {filter::region(), "OptionZone",
         "update directory.edm_store_erp set erp_zone_idx = case erp_store_idx when :store then :code end"},
        {filter::tradeArea(), "OptionSanggun",
         "update directory.edm_store_erp set erp_sanggun_idx = case erp_store_idx when :store then :code "
         "end"},
        {filter::car(), "optionBaeSongCar",
         "update directory.edm_store_erp set baesongcar_cd = case erp_store_idx when :store then :code end"}};
    for (const auto& each : cases) {
        FilterBar bar({filter::store(), each.filter}, nullptr);
        EXPECT_GT(storesOf(bar).size(), 1);
        test::choose(bar, each.object, entries(bar, each.object).last());
        tenant().exec(each.update, {{"store", Gangnam}, {"code", bar.all().last()->code()}});
        EXPECT_EQ(storesOf(bar), QStringList(Gangnam)) << each.object;
    }
}

TEST_F(Filters, StoresAreThoseOfASupervisorOrOne)
{
    FilterBar bar({filter::store(), filter::supervisor(), filter::openStores()}, nullptr);
    test::choose(bar, "OptionMngNM", "정유진");
    EXPECT_EQ(storesOf(bar).size(), 4);
    test::choose(bar, "OptionOpen", "폐점");
    EXPECT_EQ(storesOf(bar), QStringList("I24010200008"));
    EXPECT_TRUE(bar.check());
    test::type(bar, "OptionStore", "강남점");
    EXPECT_FALSE(bar.check());
    EXPECT_EQ(messages.last(), "매장선택 또는 슈퍼바이저 선택 한가지만 가능합니다.");
}

TEST_F(Filters, ARenamedStoreStillSeesItself)
{
    become("STORE1");
    const FilterBar bar({filter::member(), filter::store(), filter::supervisor()}, nullptr);
    test::asMaker("update directory.ecm_store_info set store_nm = 'New' where store_nm = '강남점';"
                  "delete from directory.edm_store_erp"); // a new one has none yet
    EXPECT_EQ(storesOf(bar), QStringList(Gangnam));
    EXPECT_FALSE(test::find(bar, "OptionStore")->isEnabled());
    for (const char* box : {"OptionFranchise", "OptionMngNM"})
        EXPECT_FALSE(test::find(bar, box)->isVisibleTo(&bar)) << box << " is head office's";
}

TEST_F(Filters, TillDataBelongsToABrandOrAStore)
{
    FilterBar any(filter::anyOwner() << filter::ownerClasses(), nullptr);
    const QString brand = any.codeOf("brand");
    EXPECT_EQ(valueOf(any, "owner"), brand);
    EXPECT_EQ(valueOf(FilterBar({filter::owner()}, nullptr), "owner"), brand);
    test::find<QCheckBox>(any, "OptionFranCheck")->click();
    EXPECT_EQ(entries(any, "OptionLargeGroup").size(), 1);
    test::type(any, "OptionStore", "강남점\n");
    EXPECT_EQ(valueOf(any, "owner"), Gangnam);
    EXPECT_GT(entries(any, "OptionLargeGroup").size(), 1);
    test::type(any, "OptionStore", "없는 매장");
    test::find<QCheckBox>(any, "OptionFranCheck")->click();
    EXPECT_TRUE(any.check()) << "the brand's, whatever was typed for a store";
    test::find<QCheckBox>(any, "OptionFranCheck")->click();
    any.reset();
    EXPECT_EQ(valueOf(any, "owner"), brand);
    EXPECT_FALSE(test::find(any, "OptionStore")->isEnabled());
}

TEST_F(Filters, AStoresTillDataIsItsOwn)
{
    test::become(LoginKind::Store, GetFranchiseIdx(), Gangnam);
    EXPECT_EQ(valueOf(FilterBar({filter::owner()}, nullptr), "owner"), Gangnam);
    const FilterBar own(filter::anyOwner(), nullptr);
    EXPECT_EQ(valueOf(own, "owner"), Gangnam);
    EXPECT_FALSE(test::find(own, "OptionFranCheck")->isEnabled()) << "head office's data isn't theirs";
}

TEST_F(Filters, ClassesOfTheTillAreWithoutBlankKeysAndInTheirOrder)
{
    test::asMaker(R"(
        insert into pi_1 (store_idx, prod_l1_cd, prod_l1_nm, virtual, use_yn, send_yn, seq)
        values ('B', '1', '뒤', 'N', 'Y', 'N', 3), ('B', '2', '빈 키', 'Y', 'Y', 'N', 1), ('B', '3', '앞', 'N', 'N', 'Y', 2),
               ('C', '4', '남의 것', 'N', 'Y', 'Y', 4);
        insert into pi_2 (store_idx, prod_l1_cd, prod_l2_cd, prod_l2_nm, virtual, use_yn, send_yn, seq)
        select store_idx, '7', prod_l1_cd, prod_l1_nm, virtual, use_yn, send_yn, seq from pi_1 where store_idx in ('B', 'C')
        union all values ('B', '8', '8', '다른 것', 'N', 'Y', 'Y', 5);
        insert into pi_3 (store_idx, prod_l2_cd, prod_l3_cd, prod_l3_nm, virtual, use_yn, send_yn, seq)
        select store_idx, prod_l1_cd, prod_l2_cd, prod_l2_nm, virtual, use_yn, send_yn, seq from pi_2 where store_idx in ('B', 'C'))");
    for (const int level : {1, 2, 3}) {
        const auto classes = [level](const ClassOffer& offer) {
            QStringList names;
            for (const Choice& choice : realClasses("B", level, "7", offer))
                names += choice.text;
            return names.join(',');
        };
        EXPECT_EQ(classes({.first = "전체"}) + ' ' + classes({.inUse = true}) + ' ' +
                      classes({.byName = true}),
                  "전체,앞,뒤 뒤 뒤,앞")
            << level;
    }
}

// The master of a group, whose own store is 강남점.
class GroupFilters : public Filters {
  protected:
    GroupFilters()
    {
        become("GROUP");
        test::asMaker(R"(
            insert into directory.ecm_brand (brand_idx, franchise_idx, brand_nm) values ('B', 'F24010200001', 'Own');
            update directory.ecm_store_info set brand_idx = 'B' where store_nm = '강남점';
            update directory.ecm_store_info set store_nm = '가대전둔산점' where store_nm = '대구동성로점';
            update directory.ecm_store_info set store_nm = '둔산' where store_nm = '분당점';
            insert into ecm_franchise_group (master_franchise_idx, franchise_idx, franchise_nm, is_use)
            values ('FX', 'F11062000001', '남의 회원', 'Y'))");
    }
};

TEST_F(GroupFilters, MeanTheMembersWithOrWithoutTheMaster)
{
    for (const bool withOwn : {false, true}) {
        FilterBar bar({filter::member(withOwn ? filter::Members::WithOwn : filter::Members::Alone),
                       filter::memberLink(), filter::brand(), filter::store()},
                      nullptr);
        EXPECT_FALSE(test::find(bar, "OptionFranchiseInfo")->isVisibleTo(&bar))
            << "only the maker's business";
        EXPECT_EQ(valueOf(bar, "members").contains(GetFranchiseIdx()), withOwn);
        EXPECT_EQ(entries(bar, "OptionBrand").contains("Own"), withOwn);
        EXPECT_EQ(storesOf(bar).contains(Gangnam), withOwn);
        EXPECT_GT(storesOf(bar).size(), 1);
        test::type(bar, "OptionStore", "점");
        const auto pick = [&] { bar.find<StoreFilter>()->pick(); };
        test::inDialog(pick, [&](QWidget& stores) {
            EXPECT_EQ(test::column(stores, "DBAdvGrid1", "store_nm").contains("강남점"), withOwn);
            test::type(stores, "OptionStore", "청주\n");
            test::click(stores, "BtnOK");
        });
        EXPECT_EQ(bar.expand("%brand% %store%"), "가온들국수 청주점");
    }
}

TEST_F(GroupFilters, FindStoresByNameWithinTheMembers)
{
    FilterBar bar({filter::member(), filter::brand(), filter::store()}, nullptr);
    test::type(bar, "OptionStore", "대전둔산점");
    EXPECT_EQ(storesOf(bar).size(), 1) << "another member's has a longer name";
    test::type(bar, "OptionStore", "둔산");
    EXPECT_EQ(storesOf(bar).size(), 2) << "a store of that very name is in no member";
}

TEST_F(GroupFilters, AMemberHasItsOwnBrandsAndStores)
{
    FilterBar bar({filter::member(), filter::brand(), filter::store()}, nullptr);
    test::choose(bar, "OptionFranchise", "가온들푸드");
    EXPECT_EQ(entries(bar, "OptionBrand"), QStringList({"선택", "가온들국수"}));
    EXPECT_EQ(storesOf(bar).size(), 2);
}

TEST_F(Filters, ThePickerOffersAllWhenOneIsPickedAlready)
{
    FilterBar bar({filter::brand(), filter::store(), filter::supplierByName()}, nullptr);
    int searches = 0;
    QObject::connect(&bar, &FilterBar::submitted, [&] { ++searches; });
    const struct {
        const char *box, *name, *column;
        int searches; // a supplier waits for the next one
    } cases[] = {{"OptionStore", "강남점", "store_nm", 3},
                 {"OptionPurchase", "한아름축산", "purchase_name", 0}};
    for (const auto& each : cases) {
        const auto* edit = test::find<QLineEdit>(bar, each.box);
        const auto press = [&] { edit->actions().first()->trigger(); };
        test::type(bar, each.box, each.name);
        press();
        test::inDialog(press, [&](QWidget& dialog) {
            auto* list = dialog.findChild<grid::Grid*>();
            EXPECT_EQ(list->currentRow()->text(each.column), each.name);
            list->goTo(0);
            test::click(dialog, "BtnOK");
        });
        EXPECT_NE(edit->text(), each.name);
        test::type(bar, each.box, each.name);
        press();
        EXPECT_EQ(edit->text(), each.name) << "a typed name is taken at once";
        EXPECT_EQ(std::exchange(searches, 0), each.searches) << each.box;
    }
}

TEST_F(Filters, ASupplierIsPickedOrTyped)
{
    const Choice supplier = purchaseCompanyChoices().first();
    FilterBar bar({filter::supplierByName()}, nullptr);
    test::type(bar, "OptionPurchase", supplier.text);
    EXPECT_EQ(valueOf(bar, "supplier_names"), "{\"" + supplier.text + "\"}");
    test::find<QLineEdit>(bar, "OptionPurchase")->actions().first()->trigger();
    EXPECT_EQ(valueOf(bar, "supplier") + valueOf(bar, "supplier_names"), supplier.code);
    test::type(bar, "OptionPurchase", "x");
    EXPECT_EQ(valueOf(bar, "supplier"), "");
}
