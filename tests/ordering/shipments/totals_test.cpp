#include "shipments.h"

#include "support/chain.h"

using ShippedTotals = Shipments;

TEST_F(ShippedTotals, OfMaterialsCountBoxesAndCostWithVat)
{
    test::asMaker(
        "update erp_store_balju_list set tax_sw = '1' where balju_list_idx = 'V2T1'"); // taxed by now
    open(ShowJajeTypeChulgoTotalForm);
    EXPECT_EQ(
        whole(),
        "대분류 김치·장류|중분류 김치|자재코드 T2|품명 50%_'소스|규격 T2 규격|단위 박스|수량 3|매입단가 "
        "300|매입가 900|매출액 1,500|매출이익 600|이익율 40.00% / 매입가 4,420|매출액 8,100|매출이익 3,680");
    EXPECT_EQ(shown({"JAJE_CODE", "BOX_JAJE_QTY", "RELEASE_UNIT", "BUY_PRICE1", "BUY_SUM", "TOTAL_SUM",
                     "PROFIT_RATE"}),
              "T2 3 박스 300 900 1,500 40.00%|T1 3 박스 1,173 3,520 6,600 46.67%");
}

TEST_F(ShippedTotals, CanHidePurchasePricesButNotTheProfit)
{
    open(ShowJajeTypeChulgoTotalForm);
    test::click(*screen, "OptionBuyInfoView");
    EXPECT_EQ(screen->grid().model().columnOf("BUY_SUM"), -1);
    EXPECT_EQ(total("PROFIT"), "3,680");
}

TEST_F(ShippedTotals, FindAMaterialByEverySignOfItsName)
{
    open(ShowJajeTypeChulgoTotalForm);
    type("editJajeName", "%_'\n");
    EXPECT_EQ(shown({"JAJE_CODE"}), "T2");
    choose("optionBugaseType", "과세");
    EXPECT_EQ(shown({"JAJE_CODE"}), "") << "it has no tax";
}

TEST_F(ShippedTotals, KeepStoresOfEqualNameApart)
{
    test::asMaker("update directory.ecm_store_info set store_nm = '강남점' where store_idx = 'I24010200002'");
    open(ShowChulgoTotalPurchaseForm);
    EXPECT_EQ(shown({"STORE_NM", "BALJU_COST", "TOTAL_SUM"}), "강남점 1,200 2,200|강남점 2,900 5,900");
    open(ShowJajePurchaseChulgoTotalForm);
    EXPECT_EQ(shown({"STORE_NM", "BUY_SUM"}), "강남점 1,200|합 계 1,200|강남점 900|강남점 2,000|합 계 2,900");
    tenant().exec("update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'V2'");
    open(ShowChulgoBanpumSumForm);
    EXPECT_EQ(shown({"STORE_NM", "BALJU_TOTAL_SUM"}),
              "강남점 2,200|소 계 2,200|강남점 1,500|4,400|소 계 5,900");
}

TEST_F(ShippedTotals, HaveStoresWithoutAnybodyInCharge)
{
    test::asMaker(
        "update directory.ecm_store_info set super_employee_idx = null where store_idx = 'I24010200002'");
    open(ShowChulgoTotalPurchaseForm);
    EXPECT_EQ(shown({"STORE_NM", "TOTAL_SUM"}), "강남역점 5,900|강남점 2,200");
    EXPECT_EQ(whole(1), "브랜드명 누리봄밥상|매장명 강남점|담당자 강태호|매입가 1,200|매출액 2,200|매출이익 "
                        "1,000|이익율 45.45% / 매입가 4,100|매출액 8,100|매출이익 4,000");
}

TEST_F(ShippedTotals, HaveNoLineForWhatWasTakenBackAtOnce)
{
    test::asMaker(R"(
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, total_sum)
        values ('V2+', 'V2', 'T2', 'R', 1, 1, 0), ('V2-', 'V2', 'T2', 'R', -1, -1, 0))");
    open(ShowJajePurchaseChulgoTotalForm);
    EXPECT_EQ(shown({"STORE_NM", "JAJE_CODE", "BUY_SUM"}),
              "강남역점 T2 900|강남역점 T1 2,000|합 계 2,900|강남점 T1 1,200|합 계 1,200");
}

TEST_F(ShippedTotals, OfStoresTellTheDayOfTheOnlyMaterial)
{
    open(ShowJajePurchaseChulgoTotalForm);
    EXPECT_EQ(whole(3), "매장명 강남점|대분류 면·떡·쌀|중분류 쌀|품명 시험장|자재코드 T1|규격 T1 규격|단위 "
                        "박스|수량 1|매입단가 1,200|매입가 1,200|매출액 2,200|매출이익 1,000|이익률 45.45% / "
                        "수량 6|매입단가 2,500|매입가 4,100|매출액 8,100|매출이익 4,000");
    type("editJajeName", "시험\n");
    EXPECT_EQ(shown({"CHULGO_DATE", "BUY_SUM"}), "2019-03-05 2,000|합 계 2,000|2019-03-06 1,200|합 계 1,200");
}

TEST_F(ShippedTotals, NestStoresAndCentersEitherWay)
{
    open(ShowJajePurchaseChulgoTotal2Form);
    EXPECT_EQ(
        whole(),
        "매장명 강남역점|센터 용인물류센터|대분류 면·떡·쌀|중분류 쌀|품명 시험장|규격 T1 규격|단위 박스|수량 "
        "2|매입단가 1,100|매입가 2,200|공급가 4,000|부가세 400|매출액 4,400|매출이익 2,200|이익률 50.00% / "
        "수량 6|매입단가 2,720|매입가 4,420|공급가 7,500|부가세 600|매출액 8,100|매출이익 3,680");
    EXPECT_EQ(shown({"STORE_NM", "TOTAL_SUM"}), "강남역점 4,400|소 계 4,400|강남역점 1,500|소 계 1,500|합 계 "
                                                "5,900|강남점 2,200|소 계 2,200|합 계 2,200");
    EXPECT_EQ(total("BUY_SUM"), "4,420");
    choose("OptionFormType", "센터 별 매장");
    EXPECT_EQ(caption(0), "센터");
    EXPECT_EQ(shown({"CENTER_NAME", "TOTAL_SUM"}), "용인물류센터 4,400|소 계 4,400|용인물류센터 2,200|소 계 "
                                                   "2,200|합 계 6,600|1,500|소 계 1,500|합 계 1,500");
}

TEST_F(ShippedTotals, LeaveAnEarlierWorkbookWhenToldSo)
{
    open(ShowJajePurchaseChulgoTotal2Form);
    exported("Excel", "거래처별자재집계(2019-03-01~2019-03-31)");
    messages.answers = {2};
    EXPECT_EQ(exported("Excel", "거래처별자재집계(2019-03-01~2019-03-31)(1)").size(), 1);
}

TEST_F(ShippedTotals, HaveClosedStoresToo)
{
    test::asMaker(R"(
        update directory.ecm_store_info set store_use = 'N' where store_idx = 'I24010200001';
        update directory.edm_store_erp set erp_order_enable_yn = 'N' where erp_store_idx = 'I24010200002')");
    open(ShowChulgoTotalPurchaseForm);
    EXPECT_EQ(total("TOTAL_SUM"), "8,100");
}

using ShipmentsOfOneChain = Shipments;

TEST_F(ShipmentsOfOneChain, StandByName)
{
    test::giveFranchiseKey("F15040700001");
    test::asMaker("update ecm_jaje_master set jaje_name = '1등급 쌀' where jaje_code = 'T1'");
    open(ShowJajeTypeChulgoTotalForm);
    EXPECT_EQ(shown({"JAJE_CODE"}), "T1|T2");
}

TEST_F(ShipmentsOfOneChain, ToABrandAreThoseOfItsStores)
{
    test::giveFranchiseKey("F13082700001");
    open(ShowJajePITypeOrderTotalForm);
    choose("OptionBrand", "누리봄밥상");
    EXPECT_EQ(total("MONEY_SUM"), "25,500");
}
