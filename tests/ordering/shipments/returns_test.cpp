#include "shipments.h"

// R1 has brought back a box of V1.
using NetShipments = Shipments;

TEST_F(NetShipments, OfMaterialsHaveTheirProfitOrALossWhereMoreCameBack)
{
    open(ShowJajeTypeProfitForm);
    EXPECT_EQ(whole(), "대분류 김치·장류|중분류 김치|품명 50%_'소스|규격 T2 규격|단위 kg|수량 3|매입단가 "
                       "300|매입총액 900|판매총액 1,500|매출총이익 600|이익율(%) 40.00% / 수량 13|매입단가 "
                       "500|매입총액 3,100|판매총액 5,900|매출총이익 2,800");
    EXPECT_EQ(shown({"SALE_QTY", "BUY_PRICE", "BUY_COST", "SALE_SUM", "NEW_PROFIT_RATE"}),
              "3 300 900 1,500 40.00%|10 200 2,200 4,400 50.00%");
    screen->findChild<PeriodFilter*>()->setPeriod(march6.addDays(1), march31);
    screen->search();
    EXPECT_EQ(shown({"SALE_QTY", "PROFIT", "NEW_PROFIT_RATE"}), "-5 -1,200 -54.55%") << "returns alone";
}

TEST_F(NetShipments, AddUpByDay)
{
    open(ShowChulgoDailyReportForm);
    EXPECT_EQ(whole(), "날자 2019-03-05|대분류 면·떡·쌀|중분류 쌀|품명 시험장|규격 T1 규격|단위 kg|수량 "
                       "10|단가 400|공급가액 4,000|부가세 400|합계금액 4,400|과세구분 과세 / 수량 "
                       "13|공급가액 5,500|부가세 400|합계금액 5,900");
    EXPECT_EQ(shown({"CHULGO_DATE", "SALE_QTY"}),
              "2019-03-05 10|2019-03-05 3|[일 계] 13|2019-03-06 5|[일 계] 5|2019-03-07 -5|[일 계] -5");
}

TEST_F(NetShipments, AddUpByMonth)
{
    open(ShowChulgoDailyReportForm);
    screen->findChild<MonthFilter*>()->setMonth(march1.addDays(-1));
    choose("OptionGubun", "월보");
    for (const char* month : {"MonthPanel", "EndMonthPanel"})
        EXPECT_TRUE(test::find(*screen, month)->isVisibleTo(screen)) << month;
    EXPECT_EQ(shown({"CHULGO_DATE", "SALE_MONEY", "SALE_TAX", "SALE_TOTAL"}),
              "2019-02 4,000 400 4,400|[월 계] 4,000 400 4,400|2019-03 4,000 400 4,400|2019-03 1,500 0 1,500|"
              "[월 계] 5,500 400 5,900");
    EXPECT_EQ(exported("Excel", "판매월보(2019-02~2019-03)").first().name, "2019-02~2019-03");
}

TEST_F(NetShipments, RankStoresAndMaterials)
{
    open(ShowChulgoReportForStoreRankForm);
    EXPECT_EQ(whole(), "매장코드 I24010200002|브랜드명 누리봄밥상|매장명 강남역점|수량 8|공급가액 "
                       "3,500|부가세 200|합계 3,700 / 수량 13|공급가액 5,500|부가세 400|합계 5,900");
    EXPECT_EQ(shown({"STORE_NM", "BALJU_TOTAL_SUM"}), "강남역점 3,700|강남점 2,200");
    open(ShowChulgoJajebyeolRankForm);
    EXPECT_EQ(whole(), "자재코드 T1|자재명 시험장|규격 T1 규격|단위 kg|수량 13|공급가액 5,000|부가세 "
                       "500|합계 5,500 / 수량 16|공급가액 6,500|부가세 500|합계 7,000");
    EXPECT_EQ(shown({"JAJE_CODE", "BALJU_MONEY_SUM"}), "T1 5,000|T2 1,500");
}

TEST_F(NetShipments, StandBesideWhatWentAndCameBack)
{
    open(ShowChulgoBanpumSumForm);
    EXPECT_EQ(caption(column("BANPUM_TAX_SUM")) + caption(column("SUM_MONEY_SUM")),
              "반품|부가세입고|공급가액");
    EXPECT_EQ(
        whole(),
        "매장명 강남역점|대분류 김치·장류|자재명 50%_'소스|자재코드 T2|단위 박스|규격 T2 규격|단가 501|출고 "
        "수량 3|출고 공급가액 1,500|출고 부가세 0|출고 합계 1,500|반품 수량 0|반품 공급가액 0|반품 부가세 "
        "0|반품 합계 0|입고 수량 3|입고 공급가액 1,500|입고 부가세 0|입고 합계 1,500 / 출고 수량 5|출고 "
        "공급가액 5,500|출고 부가세 400|출고 합계 5,900|반품 수량 1|반품 공급가액 2,000|반품 부가세 200|반품 "
        "합계 2,200|입고 수량 4|입고 공급가액 3,500|입고 부가세 200|입고 합계 3,700");
    EXPECT_EQ(shown({"STORE_NM", "RELEASE_PRICE", "BALJU_TOTAL_SUM", "BANPUM_TOTAL_SUM", "SUM_TOTAL_SUM"})
                  .section('|', -1),
              "소 계 5,900 2,200 3,700");
    screen->findChild<PeriodFilter*>()->setPeriod(march6.addDays(1), march31);
    screen->search();
    EXPECT_EQ(
        whole(),
        "매장명 강남역점|대분류 면·떡·쌀|자재명 시험장|자재코드 T1|단위 박스|규격 T1 규격|단가 2,001|출고 "
        "수량 0|출고 공급가액 0|출고 부가세 0|출고 합계 0|반품 수량 1|반품 공급가액 2,000|반품 부가세 "
        "200|반품 합계 2,200|입고 수량 -1|입고 공급가액 -2,000|입고 부가세 -200|입고 합계 -2,200 / 출고 수량 "
        "0|출고 공급가액 0|출고 부가세 0|출고 합계 0|반품 수량 1|반품 공급가액 2,000|반품 부가세 200|반품 "
        "합계 2,200|입고 수량 -1|입고 공급가액 -2,000|입고 부가세 -200|입고 합계 -2,200")
        << "returns alone";
}

using Adjustments = Shipments;

TEST_F(Adjustments, TakeThePurchasePriceAndAFeeOf9PercentOffEachLine)
{
    open(ShowChulgoAdjustmentForm);
    EXPECT_EQ(
        whole(),
        "일자 03/05|거래처코드 9998800102|판매처명 강남역점|그룹2  |그룹3 김치·장류|과세여부 면세|품목코드 "
        "T2 품목|품목명[규격명] 50%_'소스|수량 3|판매단가 500|판매금액 1,500|부가세 0|합계금액 "
        "1,500|상품단가 300|상품금액 900|이익단가 200|이익금액 600|수수료단가 45|수수료율 9%|물류수수료 "
        "135|본사장려금 465 / 수량 4|판매단가 500|판매금액 3,500|부가세 200|합계금액 3,700|상품단가 "
        "300|상품금액 1,900|이익단가 200|이익금액 1,600|수수료단가 45|물류수수료 315|본사장려금 1,285");
    EXPECT_EQ(shown({"CHULGO_DATE", "UNIT_QTY", "RELEASE_PRICE", "BUY_PRICE1", "PROFIT_PRICE", "FEES_PRICE",
                     "TRANSPORTATION_FEES", "FRANCHISE_MONEY"}),
              "03/05 3 500 300 200 45 135 465|03/05 2 2,000 1,000 1,000 180 360 1,640|"
              "03/07 -1 -2,000 -1,000 -1,000 -180 -180 -820");
}

TEST_F(Adjustments, TakeWhatCostsNothingAsProfitAlone)
{
    test::asMaker("update ecm_jaje_master set buy_price1 = null where jaje_code = 'T2'");
    open(ShowChulgoAdjustmentForm);
    EXPECT_EQ(shown({"MONEY_SUM", "TRANSPORTATION_FEES", "FRANCHISE_MONEY"}).section('|', 0, 0),
              "1,500 135 1,365");
}

TEST_F(Adjustments, CountWhatIsOnItsWayAndRegularReturns)
{
    test::asMaker("update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'V1';"
                  "update erp_store_banpum set jeonpyo_kind = 'B' where balju_idx = 'R1'");
    open(ShowChulgoAdjustmentForm);
    EXPECT_EQ(shown({"CHULGO_DATE", "UNIT_QTY"}), "03/05 3|03/05 2") << "without the return";
}

TEST_F(Adjustments, AreNarrowedToAStore)
{
    open(ShowChulgoAdjustmentForm);
    type("OptionStore", "분당\n");
    EXPECT_EQ(screen->grid().lineCount(), 0);
}

using RankedStores = Shipments;

TEST_F(RankedStores, AreTheOpenOnesUntilTheClosedAreChosen)
{
    test::asMaker("update directory.ecm_store_info set store_use = 'N' where store_idx = 'I24010200001'");
    open(ShowChulgoReportForStoreRankForm);
    EXPECT_EQ(shown({"STORE_NM"}), "강남역점");
    choose("OptionStoreUse", "폐점");
    EXPECT_EQ(shown({"STORE_NM"}), "강남점");
    test::click(*screen, "btnReset");
    EXPECT_NE(shown({"STORE_NM"}), "강남점") << "it searches";
    screen->findChild<PeriodFilter*>()->setPeriod(march1, march31);
    screen->search();
    EXPECT_EQ(shown({"STORE_NM"}), "강남역점");
}

TEST_F(RankedStores, AreThoseThatMayOrderUntilTheOthersAreChosen)
{
    test::asMaker(
        "update directory.edm_store_erp set erp_order_enable_yn = 'N' where erp_store_idx = 'I24010200002'");
    open(ShowChulgoReportForStoreRankForm);
    EXPECT_EQ(shown({"STORE_NM"}), "강남점");
    choose("OptionOrderEnable", "불가능");
    EXPECT_EQ(shown({"STORE_NM"}), "강남역점");
}
