#include "shipments.h"

#include "subjects/launchers.h"

#include <QScopeGuard>

using StoresAcrossMaterials = Shipments;

TEST_F(StoresAcrossMaterials, HaveQuantitiesAndSumsForEachUnit)
{
    open(ShowJajeOrderSubCenterForm);
    EXPECT_EQ(shown({"JAJE_NAME", "MEASURE", "FIGURE@I24010200002", "FIGURE@I24010200006", "FIGURE"}),
              "50%_'소스 수량 3 0 3|금액 1,500 0 1,500|시험장 (박스) 수량 0 0 1|금액 0 0 2,200|"
              "시험장 (kg) 수량 10 2.5 12.5|금액 4,400 1,100 5,500");
    EXPECT_EQ(total("FIGURE"), "6.5");
    EXPECT_EQ(total("FIGURE", 0, 1), "9,200");
    type("OptionPartName", "시험\n");
    EXPECT_EQ(shown({"JAJE_NAME"}), "시험장 (박스)||시험장 (kg)|");
}

TEST_F(StoresAcrossMaterials, NameNoUnitWhereThereIsOnlyOne)
{
    open(ShowJajeOrderSubCenterCntForm);
    type("OptionStore", "역\n");
    EXPECT_EQ(shown({"JAJE_NAME", "FIGURE"}), "50%_'소스 3|시험장 10");
    EXPECT_EQ(total("FIGURE"), "13");
}

TEST_F(StoresAcrossMaterials, AreWrittenUnderWhatWasSearched)
{
    open(ShowJajeOrderSubCenterForm);
    const office::Table sheet = exported("Excel", "매장별자재주문집계").first();
    EXPECT_EQ(sheet.cell(0, 0).trimmed(), "발주일자 :");
    EXPECT_EQ(sheet.cell(1, 0), "출고일자 : 2019-03-01 ~ 2019-03-31");
    EXPECT_EQ(sheet.cell(3, 2), "강남역점");
    EXPECT_EQ(sheet.cell(4, 2), "N0002");
    EXPECT_EQ(sheet.cell(6, 2), "1500");
    EXPECT_EQ(sheet.cell(7, 0), "시험장 (박스)");
}

TEST_F(StoresAcrossMaterials, AreWrittenAlsoWhenThereAreNone)
{
    open(ShowJajeOrderSubCenterForm);
    type("OptionPartName", "x장\n");
    EXPECT_EQ(shown({"MEASURE"}), "");
    EXPECT_EQ(total("FIGURE"), "0");
    const office::Table empty = exported("Excel", "매장별자재주문집계").first();
    EXPECT_EQ(empty.cell(3, 0), "상품");
    EXPECT_EQ(empty.cell(2, 1), "X장");
}

TEST_F(StoresAcrossMaterials, LabelEachMaterialAsOftenAsOrdered)
{
    QString labels;
    launch::ShowJajeLabelPrint = [&](QWidget*, const QList<launch::LabelledMaterial>& materials) {
        for (const auto& material : materials)
            labels += material.code + '=' + plain(material.quantity.toString()) + ' ';
    };
    const auto restore = qScopeGuard([] { launch::ShowJajeLabelPrint = {}; });
    open(ShowJajeOrderSubCenterCntForm);
    screen->command(Tool::Preview);
    EXPECT_EQ(labels, "T2=3 T1=1 T1=12.5 ");
}

TEST_F(StoresAcrossMaterials, AreNarrowedByBrandCentreAndState)
{
    open(ShowJajeOrderSubCenterCntForm);
    for (const auto& [filter, text, sum] : {std::tuple("OptionBrand", "달보드레분식", "2.5"),
                                            {"OptionBrand", "전체", "6.5"},
                                            {"OptionCenter", "김포물류센터", "2.5"},
                                            {"OptionCenter", "용인물류센터", "6"},
                                            {"OptionSubCenter", "상온", "3"},
                                            {"OptionSubCenter", "냉장", "3"},
                                            {"OptionCenter", "선택하세요", "6.5"},
                                            {"optionJeonpyoState", "수주확정", "1.5"},
                                            {"optionJeonpyoState", "선택하세요", "6.5"}}) {
        choose(filter, text);
        EXPECT_EQ(total("FIGURE"), sum) << filter << ' ' << text;
    }
    choose("OptionCenter", "용인물류센터");
    EXPECT_EQ(test::find<QComboBox>(*screen, "OptionSubCenter")->count(), 4) << "its own";
}

TEST_F(StoresAcrossMaterials, AreOfThePeriodOfTheirOrderOrReceiptAndOfItsCourse)
{
    // On the last day, on another course than the store's; and when the first day begins.
    test::asMaker("update erp_store_balju set (balju_date, ipgo_date, baesong_idx) = ('2019-03-31 16:00', "
                  "'2019-03-31 10:40', '002') where balju_idx = 'V1';"
                  "update erp_store_balju set (balju_date, ipgo_date) = ('2019-03-01', '2019-03-01') where "
                  "balju_idx = 'V4'");
    open(ShowJajeOrderSubCenterCntForm);
    for (const char* period : {"chkBaesong", "chkDelivery"}) {
        test::click(*screen, period);
        screen->search();
        EXPECT_EQ(total("FIGURE"), "15.5") << period;
    }
    choose("OptionBaegongcourse", "월수금배송");
    EXPECT_EQ(total("FIGURE"), "13");
    choose("optionJeonpyoState", "출고완료");
    EXPECT_EQ(total("FIGURE"), "0");
}

using OrderTotals = Shipments;

TEST_F(OrderTotals, OfStoresCountEveryState)
{
    open(ShowJajeOrderTotalForm);
    EXPECT_EQ(whole(), "브랜드 누리봄밥상|가맹점 강남역점|가루 시험장 T1 규격 2|김치·장류 50%_'소스 T2 규격 "
                       "3 / 가루 시험장 T1 규격 12.5|김치·장류 50%_'소스 T2 규격 3");
}

TEST_F(OrderTotals, OfStoresAreNarrowedByCentreStateCourseAndVehicle)
{
    open(ShowJajeOrderTotalForm);
    test::expectNarrowing(*screen, {{"OptionCenter", "김포물류센터", "STORE_NM", {"홍대점"}},
                                    {"optionJeonpyoState", "수주예정", "STORE_NM", {"강남점"}}});
    choose("OptionBaegongcourse", "월수금배송");
    EXPECT_EQ(total("QUANTITY@T1"), "0");
    choose("OptionBaegongcourse", "전체");
    choose("OptionBaegongCar", "1호차");
    EXPECT_EQ(shown({"STORE_NM", "QUANTITY@T1"}), "강남역점 2|강남점 10|홍대점");
    choose("OptionUnitGubun", "낱개단위");
    EXPECT_EQ(total("QUANTITY@T1"), "60");
}

TEST_F(OrderTotals, OfMaterialsCountEveryState)
{
    open(ShowJajePITypeOrderTotalForm);
    EXPECT_EQ(whole(),
              "대분류 김치·장류|중분류 김치|자재명 50%_'소스|규격 T2 규격|단위 박스|출고단가 500|수량 3|금액 "
              "1,500|부가세 0|합계 1,500 / 수량 15.5|금액 26,500|부가세 2,500|합계 29,000");
    EXPECT_EQ(shown({"RELEASE_PRICE", "JAJE_QTY", "MONEY_SUM"}),
              "500 3 1,500|3 1,500|2,000 12.5 25,000|12.5 25,000");
    choose("optionJeonpyoState", "배송준비중");
    EXPECT_EQ(total("MONEY_SUM"), "3,000");
}

TEST_F(OrderTotals, OfMaterialsAreNarrowedByNameAndClassInUse)
{
    open(ShowJajePITypeOrderTotalForm);
    EXPECT_LT(test::find<QComboBox>(*screen, "OptionJajePI1")->findText("로열티"), 0) << "not in use";
    test::expectNarrowing(*screen, {{"editJajeName", "소스", "JAJE_NAME", {"50%_'소스", ""}}});
}

TEST_F(OrderTotals, OfABrandAreThoseOfItsClassesWhateverTheStore)
{
    open(ShowJajePITypeOrderTotalForm);
    choose("OptionBrand", "누리봄밥상");
    EXPECT_EQ(total("MONEY_SUM"), "26,500");
    type("OptionStore", "강남점\n");
    EXPECT_EQ(total("MONEY_SUM"), "20,000") << "a typed store counts";
    type("OptionStore", "홍대점");
    EXPECT_EQ(screen->grid().lineCount(), 0) << "no column tells whose sums these were";
}
