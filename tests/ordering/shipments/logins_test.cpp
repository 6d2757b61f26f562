#include "shipments.h"

#include "common/options.h"
#include "subjects/store_filter.h"
#include "support/chain.h"

using AllWindows = Shipments;

TEST_F(AllWindows, AgreeOnTheSalesOfThirtyDays)
{
    const db::Row sums = tenant()
                             .query(R"(
        select to_char(sum(total_sum) filter (where not is_return), 'FM999,999,999,990') as shipped,
               to_char(sum(total_sum), 'FM999,999,999,990') as net
        from shipment_line where brand_idx = 'B24010200001' and is_confirmed and chulgo_date between :day::date - 29 and :day)",
                                    {{"day", QDate::currentDate()}})
                             .first();
    ASSERT_NE(sums.text("shipped"), sums.text("net"));
    for (const auto& [show, field, sum] : {std::tuple(&ShowJajeTypeChulgoTotalForm, "TOTAL_SUM", "shipped"),
                                           {ShowJajePurchaseChulgoTotalForm, "TOTAL_SUM", "shipped"},
                                           {ShowJajePurchaseChulgoTotal2Form, "TOTAL_SUM", "shipped"},
                                           {ShowChulgoTotalPurchaseForm, "TOTAL_SUM", "shipped"},
                                           {ShowJajeTypeProfitForm, "SALE_SUM", "net"},
                                           {ShowChulgoDailyReportForm, "SALE_TOTAL", "net"}}) {
        open(show);
        screen->findChild<PeriodFilter*>()->setPeriod(QDate::currentDate().addDays(-29),
                                                      QDate::currentDate());
        screen->search();
        EXPECT_EQ(total(field), sums.text(sum)) << screen->report().name;
    }
}

TEST_F(AllWindows, FindNothingInAPeriodThatEndsBeforeItBegins)
{
    for (const auto show :
         {ShowJajeTypeChulgoTotalForm, ShowJajePurchaseChulgoTotalForm, ShowJajePurchaseChulgoTotal2Form,
          ShowChulgoTotalPurchaseForm, ShowJajeTypeProfitForm, ShowChulgoDailyReportForm}) {
        open(show);
        EXPECT_GT(screen->grid().lineCount(), 0) << screen->report().name;
        screen->findChild<PeriodFilter*>()->setPeriod(march31, march1);
        screen->search();
        EXPECT_EQ(screen->grid().lineCount(), 0) << screen->report().name;
    }
}

TEST_F(AllWindows, NarrowTheirSumsByEveryFilter)
{
    // 분당점 gets soy bean paste from the other centre.
    test::asMaker(R"(
        update erp_store_balju set (store_idx, center_code) = ('I24010200003', '002') where balju_idx = 'V2';
        update erp_store_balju_list
        set tax_sw = '2',
            jaje_code = (select jaje_code from ecm_jaje_master where franchise_idx = 'F11062000001' and jaje_name = '누리된장')
        where balju_idx = 'V2')");
    const QList<std::pair<const char*, QString>> choices{
        {"OptionCenter", "김포물류센터"}, {"optionBugaseType", "비과세"}, {"optionBugaseType", "과세"},
        {"optionBaeSongCar", "2호차"},    {"OptionZone", "경기"},         {"OptionSanggun", "주택가"},
        {"OptionEmployee", "강태호"},     {"OptionJajePI1", "김치·장류"}, {"OptionJajePI2", "장류"},
        {"OptionJajePI3", "고추장"}};
    for (const auto& [show, field, sums] :
         {std::tuple(&ShowJajeTypeChulgoTotalForm, "TOTAL_SUM",
                     "김포물류센터 2,200|비과세 1,500|과세 6,600|2호차 2,200|경기 2,200|주택가 "
                     "2,200|김치·장류 3,700|장류 2,200|된장 2,200"),
          {ShowJajePurchaseChulgoTotalForm, "TOTAL_SUM",
           "김포물류센터 2,200|비과세 1,500|과세 6,600|2호차 2,200|강태호 2,200|김치·장류 3,700|장류 "
           "2,200|된장 2,200"},
          {ShowJajePurchaseChulgoTotal2Form, "TOTAL_SUM",
           "김포물류센터 2,200|비과세 1,500|과세 6,600|2호차 2,200|강태호 2,200|김치·장류 3,700|장류 "
           "2,200|된장 2,200"},
          {ShowChulgoTotalPurchaseForm, "TOTAL_SUM",
           "김포물류센터 2,200|비과세 1,500|과세 6,600|2호차 2,200|강태호 2,200"},
          {ShowPurchaseMonthlyReviewForm, "TOTAL_SUM", "김포물류센터 2,200"},
          {ShowChulgoMonthlyReviewForm, "JAJE_SUM",
           "김포물류센터 0.36|비과세 3|과세 4.36|김치·장류 3.36|장류 0.36"},
          {ShowChulgojajaebyeolPreYearReportForm, "CURR_TOTAL",
           "김포물류센터 5|비과세 3|과세 25|김치·장류 8|장류 5"},
          {ShowMechulBuyMonthlyReviewForm, "FRANCHISE_SUM", "김포물류센터 0"},
          {ShowJajePITypeOrderTotalForm, "TOTAL_SUM",
           "김포물류센터 3,300|김치·장류 3,700|장류 2,200|된장 2,200"},
          {ShowChulgoBanpumSumForm, "SUM_TOTAL_SUM", "김포물류센터 0"},
          {ShowJajeTypeProfitForm, "SALE_SUM",
           "김포물류센터 2,200|비과세 1,500|과세 2,200|김치·장류 3,700|장류 2,200|된장 2,200"},
          {ShowChulgoDailyReportForm, "SALE_TOTAL",
           "김포물류센터 2,200|비과세 1,500|과세 2,200|김치·장류 3,700|장류 2,200|된장 2,200"},
          {ShowChulgoReportForStoreRankForm, "BALJU_TOTAL_SUM",
           "김포물류센터 2,200|김치·장류 3,700|장류 2,200|고추장 0|된장 2,200"},
          {ShowChulgoJajebyeolRankForm, "BALJU_TOTAL_SUM",
           "김포물류센터 3,300|김치·장류 3,700|장류 2,200|고추장 0|된장 2,200"}}) {
        open(show);
        QStringList found;
        for (const auto& [name, text] : choices) {
            const auto* combo = screen->findChild<QComboBox*>(name);
            if (!combo) continue;
            const QString all = combo->currentText();
            choose(name, text);
            found += text + ' ' + total(field);
            if (!QByteArray(name).startsWith("OptionJajePI")) choose(name, all); // classes lead to each other
        }
        screen->filters().reset();
        for (auto* period : screen->findChildren<PeriodFilter*>())
            period->setPeriod(march1, march31);
        for (const char* edit : {"editJajeName", "editJajeName1", "OptionJajeNM"}) {
            if (!screen->findChild<QLineEdit*>(edit)) continue;
            type(edit, "된장");
            screen->search();
            found += "된장 " + total(field);
        }
        EXPECT_EQ(found.join('|'), sums) << screen->report().name;
    }
}

TEST_F(AllWindows, ByClassLeaveOutWhatHasNone)
{
    test::asMaker("update ecm_jaje_master set jaje_l1_cd = null where jaje_code = 'T2'");
    for (const auto& [show, field, sum] :
         {std::tuple(&ShowChulgojajaebyeolPreYearReportForm, "CURR_TOTAL", "25"),
          {ShowChulgoMonthlyReviewForm, "JAJE_SUM", "5"},
          {ShowChulgoDailyReportForm, "SALE_TOTAL", "4,400"},
          {ShowJajeTypeProfitForm, "SALE_SUM", "4,400"},
          {ShowJajePITypeOrderTotalForm, "MONEY_SUM", "25,000"},
          {ShowChulgoAdjustmentForm, "TOTAL_SUM", "2,200"},
          {ShowJajeTypeChulgoTotalForm, "TOTAL_SUM", "8,100"}}) { // by material
        open(show);
        EXPECT_EQ(total(field), sum) << screen->report().name;
    }
    open(ShowJajeOrderTotalForm);
    EXPECT_LT(screen->grid().model().columnOf("QUANTITY@T2"), 0);
}

TEST_F(AllWindows, OfDemonstrationsFillTheirLists)
{
    for (const auto show : {ShowAnalysisForMenuForm, ShowStoreSaleReportForm, ShowJajeQtyForProdForm}) {
        OneScreen::open(show);
        screen->filters().find<StoreFilter>()->setStore("I24010200001", "강남점");
        screen->search();
        for (int list = 0; list < screen->report().lists.size(); ++list) {
            screen->showTabOf(list);
            EXPECT_GT(screen->grid(list).lineCount(), 0) << screen->report().lists[list].name;
        }
    }
}

template<const char* user>
struct As : Shipments {
    As() : Shipments(user) {}
};
constexpr char headStore[] = "HEADSTORE", center[] = "CENTER1", store[] = "STORE1", group[] = "GROUP";
using ShipmentsOfSomeStores = As<headStore>;
using ShipmentsOfCenter = As<center>;
using ShipmentsOfStore = As<store>;
using ShipmentsOfGroup = As<group>;

TEST_F(ShipmentsOfSomeStores, NameOnlyTheirOwnButCountMaterialsWhole)
{
    for (const auto show : {ShowChulgoTotalPurchaseForm, ShowPurchaseMonthlyReviewForm,
                            ShowMechulBuyMonthlyReviewForm, ShowChulgoReportForStoreRankForm}) {
        open(show);
        EXPECT_EQ(shown({"STORE_NM"}), "강남역점") << screen->report().name;
    }
    open(ShowJajeOrderTotalForm);
    EXPECT_EQ(shown({"STORE_NM"}), "강남역점|홍대점");
    open(ShowJajeTypeChulgoTotalForm);
    EXPECT_EQ(total("TOTAL_SUM"), "8,100");
    open(ShowChulgoDailyReportForm);
    EXPECT_EQ(total("SALE_TOTAL"), "5,900");

    for (const auto show :
         {ShowJajePurchaseChulgoTotalForm, ShowJajePurchaseChulgoTotal2Form, ShowChulgoAdjustmentForm,
          ShowChulgoPresentConditionForm, ShowChulgoPresentConditionSumForm, ShowChulgoBanpumSumForm}) {
        open(show);
        const QString stores = shown({"STORE_NM"});
        EXPECT_TRUE(stores.contains("강남역점") && !stores.contains("강남점")) << screen->report().name;
    }
}

TEST_F(ShipmentsOfSomeStores, ForAUserOfOneBrandAreThoseToItsStores)
{
    become("HEADBRAND");
    open(ShowChulgoJajebyeolRankForm);
    EXPECT_EQ(shown({"JAJE_CODE", "BALJU_MONEY_SUM"}), "T1 1,000");
    open(ShowJajePITypeOrderTotalForm);
    EXPECT_EQ(total("MONEY_SUM"), "1,000");
}

TEST_F(ShipmentsOfSomeStores, StayLimitedInOneWindowWhateverTheFranchiseSays)
{
    StoreBrandSelectOption.set(0);
    open(ShowPurchaseMonthlyReviewForm);
    EXPECT_EQ(shown({"STORE_NM"}), "강남역점|강남점");
    open(ShowJajeOrderTotalForm);
    EXPECT_EQ(shown({"STORE_NM"}), "강남역점|강남점|홍대점");
    open(ShowChulgoReportForStoreForm);
    EXPECT_EQ(shown({"STORE_NM"}), "강남역점|분당점");
}

TEST_F(ShipmentsOfCenter, KeepToItsVouchers)
{
    // 강남점 gets its goods from the other centre by now.
    test::asMaker("update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'V4';"
                  "update directory.edm_store_erp set erp_controlcenter_idx = '002' where erp_store_idx = "
                  "'I24010200001'");
    open(ShowChulgoPresentConditionForm);
    EXPECT_EQ(total("TOTAL_SUM"), "5,900");
    open(ShowJajeOrderSubCenterCntForm);
    EXPECT_EQ(total("FIGURE"), "6");
    open(ShowJajeTypeProfitForm); // all brands, each material once
    EXPECT_EQ(shown({"SALE_SUM"}), "1,500|4,400");
    open(ShowChulgoReportForStoreForm);
    EXPECT_EQ(shown({"STORE_NM"}), "강남역점|분당점|수원시청점");
    open(ShowChulgojajaebyeolSalesForm);
    type("EditSpeedSearch", "시험\n");
    EXPECT_EQ(total("BALJU_TOTAL_SUM", 1), "4,400");
    for (const auto& [show, field, sum] :
         {std::tuple(&ShowChulgoPresentConditionSumForm, "TOTAL_SUM", "5,900"),
          {ShowChulgoBanpumSumForm, "BALJU_TOTAL_SUM", "5,900"},
          {ShowChulgoAdjustmentForm, "TOTAL_SUM", "3,700"}}) {
        open(show);
        EXPECT_EQ(total(field), sum) << screen->report().name;
    }
}

TEST_F(ShipmentsOfCenter, AreNotShownWhereABrandIsNeeded)
{
    open(ShowJajeTypeChulgoTotalForm);
    EXPECT_EQ(screen->grid().lineCount(), 0);
    for (const auto& [show, message] :
         {std::pair(&ShowChulgoTotalPurchaseForm, "브랜드를 먼저 선택해주십시오."),
          {ShowMechulBuyMonthlyReviewForm, "브랜드를 먼저 선택해주십시오."},
          {ShowJajePurchaseChulgoTotalForm, "브랜드를 먼저 선택해주십시오."},
          {ShowJajePurchaseChulgoTotal2Form, "브랜드를 먼저 선택해주십시오."},
          {ShowChulgojajaebyeolPreYearReportForm, "브랜드를 선택해주십시오."}}) {
        said();
        open(show);
        EXPECT_EQ(messages.last(), message) << screen->report().name;
    }
}

TEST_F(ShipmentsOfStore, AreItsOwn)
{
    open(ShowJajePITypeOrderTotalForm);
    choose("OptionCenter", "용인물류센터");
    EXPECT_EQ(total("MONEY_SUM"), "20,000");
    open(ShowChulgoBanpumSumForm);
    EXPECT_EQ(screen->grid().lineCount(), 0);
    open(ShowJajeTypeChulgoTotalForm);
    EXPECT_EQ(total("TOTAL_SUM"), "2,200");
    open(ShowJajeTypeProfitForm);
    EXPECT_EQ(total("SALE_SUM"), "2,200");
}

TEST_F(ShipmentsOfStore, AreNotComparedWithThoseOfOthers)
{
    for (const auto show :
         {ShowJajeOrderTotalForm, ShowJajeOrderSubCenterForm, ShowJajeOrderSubCenterCntForm,
          ShowChulgoReportForStoreForm, ShowChulgoReportForStoreRankForm, ShowChulgoJajebyeolRankForm,
          ShowChulgojajaebyeolSalesForm, ShowChulgojajaebyeolPurchaseSalesForm}) {
        show();
        EXPECT_EQ(said(), "권한이 없습니다.");
    }
}

TEST_F(ShipmentsOfGroup, AreThoseOfOneMemberOrAll)
{
    login.keepChanges();
    test::giveMemberOwnSchema();
    // Each schema counts its vouchers by itself.
    test::asMaker("update erp_store_balju set balju_idx = 'V7' where balju_idx = 'V6';"
                  "update erp_store_balju_list set balju_idx = 'V7' where balju_idx = 'V6'");
    for (const auto& [show, field] : {std::pair(&ShowChulgoPresentConditionSumForm, "TOTAL_SUM"),
                                      {ShowChulgoPresentConditionForm, "TOTAL_SUM"},
                                      {ShowChulgoBanpumSumForm, "SUM_TOTAL_SUM"},
                                      {ShowJajePITypeOrderTotalForm, "TOTAL_SUM"}}) {
        open(show);
        EXPECT_EQ(total(field), "2,100") << screen->report().name;
        choose("OptionFranchise", "아름드리푸드");
        EXPECT_EQ(total(field), "1,400") << screen->report().name;
    }
    open(ShowJajeOrderTotalForm);
    EXPECT_EQ(total("QUANTITY@20001"), "3");
    open(ShowChulgoJajebyeolRankForm);
    EXPECT_EQ(screen->grid().lineCount(), 0);
}
