#include "shipments.h"

using SalesOfStores = Shipments;

TEST_F(SalesOfStores, AreThoseOfTheStoreThatTheQuickSearchFindsNext)
{
    open(ShowChulgoReportForStoreForm);
    type("EditSpeedSearch", "강남\n");
    EXPECT_EQ(shown({"SALE_COST", "SALE_TOTAL"}, 1), "400 2,200|2,200");
    type("EditSpeedSearch", "강남\n");
    EXPECT_EQ(total("SALE_TOTAL", 1), "3,700");
    EXPECT_EQ(exported("Report", "거래처별판매현황(강남역점)").first().name, "From_2019-03-01_TO_2019-03-31");
}

TEST_F(SalesOfStores, HaveTodaysPricesWhenToldSo)
{
    open(ShowChulgoReportForStoreForm);
    type("EditSpeedSearch", "강남역\n");
    test::asMaker("update ecm_jaje_master set release_price1 = 2500 where jaje_code = 'T1'");
    test::click(*screen, "OptionDanga");
    test::click(*screen, "bsSkinButton1");
    EXPECT_EQ(shown({"SALE_COST"}, 1).section('|', 0, 0), "500");
}

using SalesOfMaterials = Shipments;

TEST_F(SalesOfMaterials, AreThoseOfTheMaterialThatTheQuickSearchFinds)
{
    test::asMaker(
        "update ecm_jaje_master set release_price1 = 2500 where jaje_code = 'T1'"); // 500 for a kg now
    open(ShowChulgojajaebyeolSalesForm);
    EXPECT_EQ(whole(), "자재코드 T2|자재명 50%_'소스|규격 T2 규격|대분류 김치·장류|중분류 김치|소분류 "
                       "묵은지|사용여부 사용|프랜차이져 F11062000001");
    EXPECT_EQ(whole(screen->grid().model().find({{"jaje_code", "T1"}})),
              "자재코드 T1|자재명 시험장|규격 T1 규격|대분류 가루|중분류 쌀|소분류 쌀|사용여부 "
              "사용|프랜차이져 F11062000001")
        << "classed as its brand calls it";
    type("EditSpeedSearch", "시험\n");
    EXPECT_EQ(whole(0, 1),
              "일자 2019-03-05|브랜드 누리봄밥상|매장명 강남역점|수량 10|단위 kg|규격 T1 규격|단가 500|금액 "
              "4,000|부가세 400|합계 4,400|자재명 시험장 / 수량 10|금액 4,000|부가세 400|합계 4,400");
    EXPECT_EQ(shown({"STORE_NM", "BALJU_JAJE_QTY"}, 1), "강남역점 10|강남점 5|강남역점 -5");
}

TEST_F(SalesOfMaterials, AddUpByDayForOneStoreOrAll)
{
    open(ShowChulgojajaebyeolPurchaseSalesForm);
    type("EditSpeedSearch", "시험\n");
    EXPECT_EQ(shown({"CHULGO_DATE", "BALJU_JAJE_QTY"}, 1),
              "2019-03-05 10|2019-03-07 -5|[일 계] 5|2019-03-06 5|[일 계] 5");
    type("OptionStore", "역\n");
    EXPECT_EQ(total("BALJU_TOTAL_SUM", 1), "2,200");
}

TEST_F(SalesOfMaterials, AreChosenByClassAndUse)
{
    open(ShowChulgojajaebyeolSalesForm);
    QString counts;
    for (const auto& [name, text] :
         {std::pair("OptionJajePI1", "김치·장류"), {"OptionJajePI2", "장류"}, {"OptionJajePI3", "고추장"}}) {
        choose(name, text);
        counts += QString::number(screen->grid().lineCount()) + ' ';
    }
    EXPECT_EQ(counts, "6 2 1 ");
    EXPECT_EQ(shown({"JAJE_NAME", "JAJE_USE_YN"}), "비빔고추장 사용");
    choose("OptionUseYn", "사용안함");
    EXPECT_EQ(shown({"JAJE_NAME"}), "");
}
