#include "shipments.h"

// Regular orders and returns of one day; V4 was ordered in the last hours of the period.
class VoucherReports : public Shipments {
  protected:
    VoucherReports()
    {
        test::asMaker(R"(
            update erp_store_balju set jeonpyo_kind = 'A',
                balju_date = case balju_idx when 'V4' then '2019-03-31 16:00' else '2019-03-04' end::timestamp
            where balju_idx like 'V_';
            update erp_store_banpum set balju_date = '2019-03-04' where balju_idx like 'R_')");
    }
};

TEST_F(VoucherReports, HaveTheSumsOfEachVoucher)
{
    tenant().exec("update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'V2'");
    open(ShowChulgoPresentConditionForm);
    EXPECT_EQ(shown({"BALJU_DATE", "CHULGO_DATE", "JAJE_NAME", "TOTAL_SUM"}),
              "2019-03-04 2019-03-06 시험장 2,200|소 계 2,200|"
              "2019-03-04 2019-03-05 시험장 4,400|50%_'소스 1,500|소 계 5,900");
    EXPECT_EQ(total("TOTAL_SUM"), "8,100");
}

TEST_F(VoucherReports, AreOfTheStatesOfTheirWindow)
{
    test::asMaker("update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'V2';"
                  "update erp_store_banpum set jeonpyo_state = 'N' where balju_idx = 'R2'");
    for (const auto& [show, vouchers] : {std::pair(&ShowOrderPresentConditionForm, "CV4|"),
                                         {ShowChulgoPresentConditionForm, "CV2||CV1||"},
                                         {ShowBanpumPresentConditionForm, "CR1||CR2|"}}) {
        open(show);
        EXPECT_EQ(shown({"JEONPYO_CODE"}), vouchers) << screen->objectName().toStdString();
    }
}

TEST_F(VoucherReports, AreOfRegularOrdersUntilAnotherKindIsSearched)
{
    test::asMaker(
        "update erp_store_balju set (jeonpyo_kind, center_code) = ('B', null) where balju_idx = 'V4'");
    open(ShowOrderPresentConditionForm);
    EXPECT_EQ(shown({"JEONPYO_CODE"}), "CV2|");
    test::choose(*screen, "optionJeonpyoKind", "기타출고");
    EXPECT_EQ(shown({"JEONPYO_CODE"}), "CV2|") << "not yet searched";
    screen->search();
    EXPECT_EQ(shown({"JEONPYO_CODE", "JEONPYO_KIND"}), "CV4 기타출고|");
}

TEST_F(VoucherReports, AreNarrowedByWhoseTheyAre)
{
    open(ShowOrderPresentConditionForm);
    test::expectNarrowing(*screen, {{"OptionCenter", "김포물류센터", "JEONPYO_CODE", {"CV4", ""}},
                                    {"editJeonpyoCd", "CV4", "JEONPYO_CODE", {"CV4", ""}},
                                    {"OptionBrand", "달보드레분식", "JEONPYO_CODE", {"CV4", ""}},
                                    {"OptionStore", "홍대\n", "JEONPYO_CODE", {"CV4", ""}}});
}

TEST_F(VoucherReports, OfReturnsCanBeNarrowedToAStateUntilTheReset)
{
    open(ShowBanpumPresentConditionForm);
    choose("optionJeonpyoState", "반품확정");
    EXPECT_EQ(shown({"JEONPYO_CODE"}), "CR1|");
    test::click(*screen, "btnReset");
    EXPECT_EQ(test::find<QComboBox>(*screen, "optionJeonpyoState")->currentText(), "선택하세요");
}

TEST_F(VoucherReports, AreExportedAlsoWithoutLines)
{
    open(ShowBanpumPresentConditionForm);
    screen->findChild<PeriodFilter*>()->setPeriod(march1, march1);
    screen->search();
    const office::Table sheet = exported("Excel", "매장별반품현황(2019-03-01~2019-03-01)").first();
    EXPECT_EQ(sheet.name, "2019-03-01~2019-03-01");
    EXPECT_EQ(sheet.rows[0].first(), "반품등록일자");
}

// 강남역점 gets 10 kg and a box on one day, and returns a box.
class MixedUnits : public VoucherReports {
  protected:
    MixedUnits()
    {
        test::asMaker(R"(
            update erp_store_balju set chulgo_date = '2019-03-05' where balju_idx = 'V5';
            update erp_store_balju_list set (unit_qty, jaje_qty, money_sum) = (1, 5, 2000) where balju_idx = 'V5')");
    }
};

TEST_F(MixedUnits, OfOrdersKeepTheirPrices)
{
    open(ShowOrderPresentConditionForm);
    EXPECT_EQ(whole(), "발주일자 2019-03-04|전표번호 CV2|매장명 강남점|관할센터 용인물류센터|전표종류 "
                       "정발주|자재명 시험장|수량 1|단위 박스|규격 T1 규격|단가 2,000|금액 2,000|부가세 "
                       "200|합계 2,200 / 단가 2,400|금액 3,000|부가세 300|합계 3,300");
    EXPECT_EQ(shown({"UNIT_QTY", "RELEASE_UNIT", "RELEASE_PRICE"}), "1 박스 2,000|2,000|2.5 kg 400|400");
}

TEST_F(MixedUnits, OfReturnsKeepTheirPrices)
{
    open(ShowBanpumPresentConditionForm);
    EXPECT_EQ(whole(),
              "반품등록일자 2019-03-04|반품확정일자 2019-03-07|전표번호 CR1|매장명 강남역점|관할센터 "
              "용인물류센터|전표종류 정발주|자재명 시험장|수량 1|단위 박스|규격 T1 규격|단가 2,000|금액 "
              "2,000|부가세 200|합계 2,200 / 단가 4,000|금액 4,000|부가세 400|합계 4,400");
    EXPECT_EQ(shown({"UNIT_QTY", "RELEASE_UNIT"}), "1 박스||1 박스|");
}

TEST_F(MixedUnits, AreAddedUpApart)
{
    open(ShowChulgoPresentConditionSumForm);
    EXPECT_EQ(whole(), "매장명 강남역점|자재명 시험장|수량 10|단위 kg|규격 T1 규격|단가 400|금액 "
                       "4,000|부가세 400|합계 4,400 / 단가 2,900|금액 7,500|부가세 800|합계 10,300");
    EXPECT_EQ(shown({"UNIT_QTY", "RELEASE_UNIT"}), "10 kg|3 박스|1 박스|6");
}

TEST_F(MixedUnits, AreBoxesWhereReturnsAreTakenOff)
{
    open(ShowChulgoBanpumSumForm);
    EXPECT_EQ(shown({"RELEASE_UNIT", "BALJU_UNIT_QTY", "BANPUM_UNIT_QTY", "SUM_UNIT_QTY"}),
              "박스 3 0 3|박스 3 1 2|6 1 5");
}

TEST_F(MixedUnits, AreBoxesWhereTheProfitIsShared)
{
    test::asMaker("update erp_store_balju_list set (unit_qty, jaje_qty, money_sum) = (1, 1, 400) where "
                  "balju_list_idx = 'V1T1'");
    open(ShowChulgoAdjustmentForm);
    EXPECT_EQ(
        shown({"UNIT_QTY", "RELEASE_PRICE", "MONEY_SUM", "BUY_PRICE1", "TOT_BUY_PRICE"}).section('|', 1, 1),
        "1.2 2,000 2,400 1,000 1,200");
}

using ShippedVouchers = Shipments;

TEST_F(ShippedVouchers, AddUpByStore)
{
    tenant().exec("update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'V2'");
    open(ShowChulgoPresentConditionSumForm);
    EXPECT_EQ(shown({"STORE_NM", "UNIT_QTY"}), "강남점 1|소 계 1|강남역점 10|3|소 계 13");
    EXPECT_EQ(total("UNIT_QTY"), "");
    EXPECT_EQ(total("TOTAL_SUM"), "8,100");
}

TEST_F(ShippedVouchers, BeginWithTheOldestStoreWhenToldSo)
{
    test::asMaker(R"(
        update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'V2';
        update directory.ecm_store_info set shop_open_date = '2001-01-01' where store_idx = 'I24010200002')");
    open(ShowChulgoPresentConditionForm);
    EXPECT_EQ(whole(), "출고일자 2019-03-06|전표번호 CV2|매장명 강남점|관할센터 용인물류센터|전표종류 "
                       "정발주|자재명 시험장|수량 1|단위 박스|규격 T1 규격|단가 2,000|금액 2,000|부가세 "
                       "200|합계 2,200 / 단가 2,900|금액 7,500|부가세 600|합계 8,100");
    EXPECT_EQ(shown({"STORE_NM", "TOTAL_SUM"}), "강남점 2,200|2,200|강남역점 4,400|1,500|5,900");
    test::click(*screen, "cbFirstOpenShop");
    screen->search();
    EXPECT_EQ(shown({"STORE_NM"}), "강남역점|||강남점|");
}

// V4 of 홍대점 also has sauce.
class LoadingSheets : public Shipments {
  protected:
    LoadingSheets()
    {
        test::asMaker("update ecm_baesongcar set baesongcar_name = '냉동/1';"
                      "insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, "
                      "unit_qty) values ('V4T2', 'V4', 'T2', 'R', 7)");
        open(ShowBaesongBrandForm);
    }
};

TEST_F(LoadingSheets, AreWrittenForEachVehicleAndBrand)
{
    EXPECT_EQ(shown({"BRAND_NM", "JAJE_NAME", "UNIT_GUBUN_TXT", "UNIT_QTY"}),
              "누리봄밥상 냉동/1 2019년 03월 06일|시험장 박스 1");
    const QList<office::Table> sheets = exported("Report", "배송");
    ASSERT_EQ(sheets.size(), 4);
    EXPECT_EQ(sheets[3].name, "달보드레분식집계");
    EXPECT_EQ(sheets[3].cell(1, 2), "(2 / 2)");
    EXPECT_EQ(sheets[3].rows[2].join(' ').trimmed(), "50%_'소스 박스 7");
    EXPECT_EQ(sheets[3].rows[3].join(' ').trimmed(), "시험장 kg 2.5");
}

TEST_F(LoadingSheets, LeaveOutWhatHasBeenShipped)
{
    tenant().exec("update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'V2'");
    screen->search();
    EXPECT_EQ(exported("Report", "배송").size(), 2);
    choose("OptionCenter", "용인물류센터");
    EXPECT_EQ(screen->grid().lineCount(), 0);
}
