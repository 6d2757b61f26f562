#include "reports.h"

#include <QComboBox>
#include <QTest>

namespace {

TEST_F(GoodsReport, ClassesStandTogether)
{
    searchMarch(ShowSaleInquiryForGoodsForm);
    EXPECT_EQ(lines({"NO", "GOODS_NM", "UNIT_PRICE", "QTY"}),
              (QStringList{"1|누리봄 점심세트|15,000|0", "2|사이다|200|-1", "3|사이다|250|2",
                           "4|옛 '찌개\\|9,000|2", "5|우렁된장찌개|-9,000|-1", "6|점주특선 순두부|11,000|1",
                           "식사|||3", "8|사이다|2,500|2", "주류·음료|||2", "10|햅쌀 4kg|4,000|1",
                           "포장상품|||1"}));
}

TEST_F(GoodsReport, SwitchesMergePricesAndFormerNames)
{
    searchMarch(ShowSaleInquiryForGoodsForm);
    test::type(*screen, "edtGoods", "'찌개\\\n");
    EXPECT_EQ(total("QTY"), "2");
    test::click(*screen, "Chk_Last");
    test::click(*screen, "Chk_Price");
    test::find<QLineEdit>(*screen, "edtGoods")->setText("찌개");
    screen->search();
    EXPECT_EQ(lines({"GOODS_NM", "UNIT_PRICE", "QTY"}), (QStringList{"우렁된장찌개|0|1", "||1"}));
}

TEST_F(GoodsReport, AComponentStandsInItsOwnClassWithTheGramsOfItsSet)
{
    searchMarch(ShowSaleInquiryForGoodsSaleGForm);
    test::choose(*screen, "CbPiCode", "주류·음료");
    screen->search();
    EXPECT_EQ(total("SCALE_G"), "100");
}

TEST_F(GoodsReport, EachClassHasItsShareAfterDiscountsAndItsBar)
{
    searchMarch(ShowSaleInquiryForPIGoodsForm);
    EXPECT_EQ(lines({"PROD_L1_NM", "RATE"}), (QStringList{"식사|96.6", "주류·음료|100.0", "포장상품|100.0"}));
    EXPECT_EQ(test::barsOf(*screen, "DBChart1"), " 28300 0 4000");
}

TEST_F(GoodsReport, ADishCountsInTheClassWhereItWasSold)
{
    searchMarch(ShowSaledayToStoreForm);
    test::choose(*screen, "CbPiCode", "주류·음료");
    test::choose(*screen, "CbPiCode2", "음료");
    screen->search();
    EXPECT_EQ(total("AMT"), "300");
    tenant().exec(
        "update pi_master set prod_l1_cd = '', prod_l2_cd = '', prod_l3_cd = '' where prod_cd = '000001'");
    test::choose(*screen, "CbPiCode", "식사");
    test::choose(*screen, "CbPiCode2", "찌개");
    test::choose(*screen, "CbPiCode3", "장찌개");
    screen->search();
    EXPECT_EQ(lines({"PROD_CD", "AMT"}).join(" "), "000001|16,950 000001|-9,000 900001|11,000");
}

TEST_F(GoodsReport, AnUnknownPurchasePriceCountsAsNothing)
{
    tenant().exec("update pi_master set pur_tot_amt = null");
    searchMarch(ShowSaleInquiryForpurchaseForm);
    EXPECT_TRUE(lines({"GOODS_NM", "PURAMT", "SALTOT", "RATE"}).contains("옛 '찌개\\|0|17,000|100.00 %"))
        << lines().join('\n').toStdString();
}

TEST_F(GoodsReport, EachStoreHasItsSubtotal)
{
    tenant().exec(R"(
        update os_order o set prod_l3_cd = m.prod_l3_cd from pi_master m
        where m.store_idx = o.store_idx and m.prod_nm = '묵은지김치찌개' and o.prod_cd = '900001' and sal_ymd = '20190307')");
    searchMarch(ShowSaleInquiryForStoreGoodsForm, "강남");
    test::click(*screen, "Chk_Last");
    test::choose(*screen, "CbPiCode2", "찌개");
    screen->search();
    EXPECT_EQ(lines({"NO", "UNIT_PRICE", "QTY"}), (QStringList{"1|0|1", "2|11,000|1", "강남점 소계|11,000|2",
                                                               "3|11,000|3", "강남역점 소계|11,000|3"}));
    test::choose(*screen, "CbPiCode", "식사");
    test::choose(*screen, "CbPiCode2", "찌개");
    test::choose(*screen, "CbPiCode3", "장찌개");
    screen->search();
    EXPECT_EQ(lines({"NO", "UNIT_PRICE", "QTY"}), (QStringList{"1|0|1", "강남점 소계|0|1"}));
}

TEST_F(GoodsReport, ClassesHaveTheirSubtotalsOverAllStores)
{
    searchMarch(ShowSaleInquiryForGoods123Form);
    EXPECT_TRUE(lines({"NO"}).contains("대분류 소계"));
    tenant().exec(
        "update os_order set kic_send_nm = '순두부' where prod_cd = '900001' and sal_ymd = '20190307'");
    searchMarch(ShowSaleInquiryForGoods123Form, "강남");
    test::type(*screen, "edtGoods", "순두부\n");
    EXPECT_EQ(lines({"GOODS_NM", "UNIT_PRICE", "QTY"}).first(), "순두부|11,000|4") << "in both stores";
}

TEST_F(GoodsReport, ClassesOfHeadOfficeNarrowTheGoodsOfStores)
{
    searchMarch(ShowSaleInquiryForERPStoreGoodsForm);
    test::choose(*screen, "CbPiCode", "주력");
    EXPECT_EQ(test::find<QComboBox>(*screen, "CbPiCode2")->count(), 2);
    test::choose(*screen, "CbPiCode2", "식사류");
    test::choose(*screen, "CbPiCode3", "전체 식사");
    screen->search();
    EXPECT_EQ(total("QTY"), "3");
}

TEST_F(GoodsReport, SharesLeaveOutTheRefundOfACancelledBill)
{
    tenant().exec("update os_master set clr_cd = '01' where sal_ymd = '20190228'");
    searchMarch(ShowSaleMoreInquiryForGoodsForm);
    EXPECT_TRUE(lines({"TOTALPER"}).contains("31.58"));
}

TEST_F(GoodsReport, AClassPaidNeitherInCashNorByCardHasSharesOfZero)
{
    tenant().exec("update os_master set clr_cd = '01' where sal_ymd = '20190228'");
    searchMarch(ShowSaleMoreInquiryForGoodsForm);
    tenant().exec("update os_master set card = 0 where sal_ymd like '2019%'");
    screen->search();
    EXPECT_FALSE(lines({"CASHPER", "CARDPER"}).contains("100.0|100.0")) << "all was paid in cash";
    tenant().exec("update os_master set cash = 0 where sal_ymd like '2019%'");
    screen->search();
    EXPECT_EQ(lines({"CASHPER", "CARDPER"}).last(), "0.0|0.0");
}

TEST_F(GoodsReport, GradesFollowTheRunningShareOverAllClasses)
{
    tenant().exec(
        "update os_master set sal_amt = sal_amt + 7800 where sal_ymd = '20190305'"); // 40,000 in all
    searchMarch(ShowSaleInquiryForABCGoodsForm);
    EXPECT_EQ(lines({"ABC", "RATE"}).first(4), (QStringList{"A|45.00%", "A|27.50%", "B|22.50%", "C|12.50%"}));
    searchMarch(ShowSaleInquiryForProdL1ABCGoodsForm);
    EXPECT_EQ(total("RATE"), "");
    EXPECT_EQ(lines({"NO", "ABC", "AMT"}).last(5),
              (QStringList{"소계||29,000", "6|C|5,000", "소계||5,000", "7|C|4,000", "소계||4,000"}));
}

TEST_F(GoodsReport, GoodsAreOfferedByNameWithinTheirClass)
{
    searchMarch(ShowSaleInquiryForGoodsDetailForm);
    auto* goods = test::find<QComboBox>(*screen, "CbPiMasterCode");
    EXPECT_EQ(goods->count(), 1) << "without a class";
    test::choose(*screen, "CbPiCode", "식사");
    goods->setEditText("누리봄 점심");
    QTest::keyClick(goods, Qt::Key_Return);
    goods->hidePopup();
    EXPECT_EQ(goods->count(), 2);
    goods->setEditText("사이다"); // of another class
    QTest::keyClick(goods, Qt::Key_Return);
    EXPECT_EQ(goods->count(), 1);
    goods->setEditText("누리봄 점심");
    QTest::keyClick(goods, Qt::Key_Enter);
    goods->hidePopup();
    EXPECT_EQ(goods->count(), 2);
}

TEST_F(GoodsReport, ASetThatIsAskedForBringsItsParts)
{
    searchMarch(ShowSaleInquiryForGoodsDetailForm);
    test::choose(*screen, "CbPiCode", "식사");
    test::choose(*screen, "CbPiMasterCode", "누리봄 점심세트");
    screen->search();
    EXPECT_EQ(lines({"GOODS_NM", "QTY", "TOTAMT"}), (QStringList{"누리봄 점심세트|0|0", "사이다|2|0"}));
}

TEST_F(GoodsReport, DetailsAreFoundByPresentNameAndClass)
{
    searchMarch(ShowSaleInquiryForGoodsDetailForm);
    test::type(*screen, "EdProdNm", "된장\n"); // its present name
    EXPECT_EQ(lines({"GOODS_NM"}).join(' '), "사이다 옛 '찌개\\ 우렁된장찌개 우렁된장찌개");
    test::choose(*screen, "CbPiCode", "포장상품");
    test::type(*screen, "EdProdNm", "\n");
    EXPECT_EQ(lines({"GOODS_NM"}), QStringList("햅쌀 4kg"));
}

TEST_F(GoodsReport, ATypedNameTakesThePlaceOfTheChosenGoods)
{
    tenant().exec("update pi_master set prod_nm = '점심' where prod_cd = '900001'");
    searchMarch(ShowSaleInquiryForGoodsDetailForm);
    test::choose(*screen, "CbPiCode", "식사");
    test::choose(*screen, "CbPiMasterCode", "누리봄 점심세트");
    const auto typed = [&](const QString& name) {
        test::type(*screen, "CbPiMasterCode", name);
        screen->search();
        return lines({"GOODS_NM"});
    };
    EXPECT_EQ(typed("점심"), QStringList("점주특선 순두부")) << "the name that it has now, in full";
    EXPECT_EQ(typed("누리"), (QStringList{"누리봄 점심세트", "사이다"}));
}

TEST_F(GoodsReport, ReceiptsNeedAStore)
{
    searchMarch(ShowSaleInQuiryForbillProdSelectForm, {});
    EXPECT_EQ(std::exchange(messages.texts, {}), QStringList{"매장 선택은 필수 입니다."});
}

TEST_F(GoodsReport, ReceiptsListARefundOnce)
{
    test::type(open(ShowSaleInQuiryForbillProdSelectForm), "OptionStore", "강남점");
    test::click(*screen, "CheckBox1");
    QTest::keyClicks(test::find(*screen, "OptionStartDate"), "20190228");
    screen->search();
    const QStringList shown = lines();
    ASSERT_EQ(shown.size(), 8);
    EXPECT_EQ(shown[1], "|강남점|I24010200001|강남점|I24010200001|2019-03-05 12:00:00|정상|테이블 1|"
                        "우렁된장찌개|9,000|2|1,000|17,000");
    EXPECT_EQ(shown.last(), "2019022800100002|강남점|I24010200001|강남점|I24010200001|"
                            "2019-03-06 20:00:00|반품|테이블 1|누리봄 점심세트|15,000|-1|0|-15,000");
}

} // namespace
