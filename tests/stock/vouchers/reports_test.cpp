#include "reports.h"

using test::cell, test::click, test::column;

// What is to come, how it came, and what it cost.
using DeliverySchedule = PurchaseReports;
using OrdersAndReceipts = PurchaseReports;
using ReceiptTotals = PurchaseReports;

TEST_F(AllReports, HoldTheDaysMaterialsOfTheFranchise)
{
    tradeOnOtherDaysToo();
    for (const auto show :
         {ShowBaljuBonsaBanpumListForm, ShowBaljuBonsaDisuseListForm, ShowBaljuContrastBanpumForm,
          ShowBaljuContrastPurchaseForm, ShowIpgoScheduleListForm, ShowJajePurchaseIpgoTotalForm}) {
        if (show == ShowJajePurchaseIpgoTotalForm) move("B");
        open(show);
        EXPECT_EQ(materials(), QSet({pork, beef, paste})) << screen->objectName().toStdString();
    }
}

TEST_F(PurchaseReports, KeepMaterialsOfOneNameApart)
{
    add("P1", "1", 20);
    add("P2", "1", 5);
    add("R1", "4", 2);
    tenant().exec("update ecm_jaje_master set jaje_name = '돼지 목살' where jaje_name = '돼지 앞다리살'");
    move("A");
    for (const auto& [show, lines] : {std::pair(&ShowIpgoScheduleListForm, 21),
                                      {ShowBaljuContrastBanpumForm, 21},
                                      {ShowBaljuBonsaBanpumListForm, 3}}) {
        open(show).search();
        EXPECT_EQ(screen->grid().lineCount(), lines) << "each material, and their sum";
    }
}

TEST_F(DeliverySchedule, NarrowsByItsFilters)
{
    trade();
    open(room::windowOf("MENU_fmIpgoScheduleList"));
    EXPECT_EQ(test::filtersOf(*screen), "조회일자 0~0|거래처 전체|정렬방식 예정일");
    screen->search();
    EXPECT_EQ(screen->grid().lineCount(), 6) << "two materials of each supplier, and their sum";
    EXPECT_EQ(shownIn(0),
              "예정일 D|거래처 들마루농산|품명 돼지 앞다리살|바코드 8800888801018|규격 1kg*10|단위 kg|수량 "
              "100|공급가 620,000|부가세 0|합계액 620,000|입고장소 용인물류센터");
    test::choose(*screen, "ComboPurchase", "들마루농산");
    EXPECT_EQ(sums(), "예정일 소 계|수량 240|공급가 1,000,000|부가세 38,000|합계액 1,038,000");
    test::type(*screen, "OptionProdName", "된장");
    EXPECT_EQ(sums(), "예정일 소 계|수량 140|공급가 380,000|부가세 38,000|합계액 418,000");
}

TEST_F(DeliverySchedule, FindsABarcodeUntilAllHasCome)
{
    tradeOnOtherDaysToo();
    open(ShowIpgoScheduleListForm);
    test::type(*screen, "OptionBarcode", "8800888801018");
    EXPECT_EQ(materials(), QSet({pork}));
    test::type(*screen, "OptionBarcode", "");
    move("B");
    EXPECT_EQ(materials(), QSet<QString>());
}

TEST_F(DeliverySchedule, KeepsCentresApart)
{
    add("P1");
    add("P2", "1", 1, "002");
    move("A");
    open(ShowIpgoScheduleListForm).search();
    EXPECT_EQ(column(*screen, list, "center_name"), QStringList({"용인물류센터", "김포물류센터", ""}));
}

TEST_F(DeliverySchedule, IsSortedBySupplierOrDay)
{
    add("P1");
    add("P2");
    move("A");
    tenant().exec("update erp_purchase_order set (purchase_code, balju_date) = ('002', current_date - 1) "
                  "where purchase_order_idx = 'P2'");
    open(ShowIpgoScheduleListForm);
    for (const auto& [order, first] : {std::pair("거래처", "들마루농산"), {"예정일", "한아름축산"}}) {
        test::choose(*screen, "OptionStoreUse", order); // searches at once
        EXPECT_EQ(cell(*screen, list, 0, "purchase_name"), first);
    }
}

TEST_F(OrdersAndReceipts, ShowWhatCameOfAnOrder)
{
    trade();
    receive();
    open(room::windowOf("MENU_fmBaljuContrastPurchase"));
    EXPECT_EQ(test::filtersOf(*screen), "조회일자 0~0|매입처 전체");
    test::choose(*screen, "ComboPurchase", "들마루농산");
    screen->search();
    EXPECT_EQ(shownIn(1),
              "거래처 들마루농산|품명 누리된장|규격 14kg|단위 kg|발주내역 발주일 D|발주내역 입고예정일 "
              "2100-01-01|발주내역 수량 140|발주내역 공급가 380,000|발주내역 부가세 38,000|발주내역 합계액 "
              "418,000|발주내역 입고예정장소 용인물류센터|입고내역 일자 D|입고내역 수량 112|입고내역 공급가 "
              "304,000|입고내역 부가세 30,400|입고내역 합계액 334,400|입고내역 입고장소 "
              "용인물류센터|발주/입고\n수량차이 28");
    EXPECT_EQ(sums(), "거래처 D ~ D  소 계|발주내역 수량 240|발주내역 공급가 1,000,000|발주내역 부가세 "
                      "38,000|발주내역 합계액 1,038,000|입고내역 수량 212|입고내역 공급가 924,000|입고내역 "
                      "부가세 30,400|입고내역 합계액 954,400|발주/입고\n수량차이 28");
}

TEST_F(OrdersAndReceipts, DifferByAllUntilItComes)
{
    add("P1", "1", 20);
    move("A");
    for (const auto& [state, gap] : {std::pair("A", "100"), {"B", "0"}}) {
        move(state);
        open(ShowBaljuContrastPurchaseForm).search();
        EXPECT_EQ(cell(*screen, list, 0, "totalgap"), gap);
    }
}

TEST_F(ReceiptTotals, NarrowByTheirFilters)
{
    trade();
    receive();
    open(room::windowOf("MENU_PUR_JAJE_IPGO"));
    EXPECT_EQ(test::filtersOf(*screen), "브랜드 누리봄밥상|입고일자 0~0");
    test::type(*screen, "OptionPurchase", "들마루농산");
    screen->search();
    EXPECT_EQ(shownIn(0),
              "매입처명 들마루농산|대분류 김치·장류|중분류 장류|품명 누리된장|규격 14kg|단위 통|수량 "
              "8|매입단가 38,000.00|공급가 304,000|부가세 30,400|매입가 334,400");
    EXPECT_EQ(sums(), "매입처명 합 계|수량 18|공급가 924,000|부가세 30,400|매입가 954,400");
    test::choose(*screen, "OptionJajePI1", "김치·장류");
    EXPECT_EQ(sums(), "매입처명 합 계|수량 8|공급가 304,000|부가세 30,400|매입가 334,400");
}

TEST_F(ReceiptTotals, AgreeWithTheVouchersByMaterialAndByDay)
{
    add("P1", "1", 20);
    add("P2", "1", 5);
    move("A");
    tenant().exec(R"(
        update erp_purchase_order_list set (unit_qty, jaje_qty, money_sum, tax_sum, total_sum) = (0, 0, 0, 0, 0)
        where form_types = '2' and jaje_code = (select max(jaje_code) from erp_purchase_order_list))"); // never
                                                                                                        // came
    tenant().exec("call sum_purchase('P1')");
    move("B");
    open(ShowJajePurchaseIpgoTotalForm).search();
    const QStringList money = column(*screen, list, "money_sum");
    EXPECT_EQ(cell(*screen, list, screen->grid().lineCount() - 1, "total_sum"),
              number("select sum(total_sumi) from erp_purchase_order").toString(0));
    EXPECT_EQ(screen->grid().lineCount(), 20);
    click(*screen, "OptionBox");
    screen->search();
    EXPECT_EQ(cell(*screen, list, 0, "day"), today);
    EXPECT_EQ(column(*screen, list, "money_sum"), money);
}

TEST_F(ReceiptTotals, CountWhatCameLateOnItsOwnDay)
{
    add("P1", "1", 20);
    add("P2", "1", 5);
    move("A");
    move("B");
    tenant().exec("update erp_purchase_order set ipgo_date = current_date - 400");
    tenant().exec("update erp_purchase_order_list set late_date = current_date where purchase_order_idx = "
                  "'P2' and form_types = '2'");
    open(ShowJajePurchaseIpgoTotalForm).search();
    EXPECT_EQ(
        cell(*screen, list, screen->grid().lineCount() - 1, "total_sum"),
        number("select total_sumi from erp_purchase_order where purchase_order_idx = 'P2'").toString(0));
}

TEST_F(ReceiptTotals, PriceTheBoxOfWhatCameByWeight)
{
    add("P1");
    move("A");
    tenant().exec(
        "update erp_purchase_order_list set unit_gubun = 'W', unit_qty = jaje_qty, release_price = 6200 "
        "where form_types = '2'");
    move("B");
    open(ShowJajePurchaseIpgoTotalForm).search();
    EXPECT_EQ(cell(*screen, list, 0, "price"), "62,000.00");
}

TEST_F(PurchaseReports, TellTheSupplyValueFromIncludedTax)
{
    tenant().exec("update ecm_jaje_master set tax_sw = '2', buy_price1 = 1100 where jaje_code = '10001'");
    add("P1");
    move("A");
    move("B");
    open(ShowJajePurchaseIpgoTotalForm).search();
    EXPECT_EQ(cell(*screen, list, 0, "price"), "1,100.00");
    EXPECT_EQ(cell(*screen, list, 0, "money_sum"), "10,000");
    EXPECT_EQ(cell(*screen, list, 0, "total_sum"), "11,000");

    test::type(*screen, "editJajeName", "앞다리살");
    for (const auto& [tax, lines] : {std::pair("과세", 2), {"비과세", 0}}) { // with its sum
        test::choose(*screen, "optionBugaseType", tax);
        screen->search();
        ASSERT_EQ(screen->grid().lineCount(), lines) << tax;
        if (lines > 0) {
            EXPECT_EQ(cell(*screen, list, 0, "day"), today);
        }
    }
}

TEST_F(ReceiptTotals, AskBeforeTheyOverwriteTheirWorkbook)
{
    add("P1");
    move("A");
    move("B");
    open(ShowJajePurchaseIpgoTotalForm).search();
    command(Tool::Excel);
    messages.answers = {2};
    command(Tool::Excel);
    EXPECT_EQ(messages.texts.filter("겹쳐쓰시겠습니까?").size(), 1);
}

TEST_F(AllReports, TheTaxOfficesSheetHasItsHeadings)
{
    ASSERT_TRUE(ExportESeroStatementExcel());
    const office::Table sheet = workbook("Report/" + today + "이세로_거래명세서").first();
    EXPECT_EQ(sheet.cell(1, 1), "국세청 전자세금계산서 e세로 엑셀 업로드 파일");
    EXPECT_EQ(sheet.cell(5, 53), "비고4");
    EXPECT_EQ(sheet.rows.value(5).size(), 59);
}

namespace {

// 맛누리식품 and 소모품 are out of use; the classes of other brands have other names.
class ReportFilters : public AllReports {
  protected:
    ReportFilters()
    {
        test::asMaker(R"(
            update ecm_purchasecompany set purchase_use_yn = 'N' where purchase_name = '맛누리식품';
            update ecm_jaje_pi_1 set use_yn = 'N' where jaje_l1_nm = '소모품';
            update ecm_jaje_pi_1 set jaje_l1_nm = '가' || jaje_l1_nm
            where franchise_idx = 'FX' or brand_idx not in (
                select brand_idx from directory.ecm_brand where brand_nm = '누리봄밥상'))");
    }
};

} // namespace

TEST_F(ReportFilters, OfferTheSuppliersThatAreInUse)
{
    for (const auto show :
         {ShowBaljuBonsaBanpumListForm, ShowBaljuBonsaDisuseListForm, ShowBaljuContrastBanpumForm,
          ShowBaljuContrastPurchaseForm, ShowIpgoScheduleListForm}) {
        const auto* suppliers = test::find<QComboBox>(open(show), "ComboPurchase");
        EXPECT_TRUE(suppliers->findText("들마루농산") > 0 && suppliers->findText("맛누리식품") < 0)
            << screen->objectName().toStdString();
    }
}

TEST_F(ReportFilters, OfReturnsAndDisposalsNarrowByTheirClasses)
{
    tradeOnOtherDaysToo();
    for (const auto show :
         {ShowBaljuBonsaBanpumListForm, ShowBaljuBonsaDisuseListForm, ShowBaljuContrastBanpumForm}) {
        open(show);
        expectClasses(false);
        EXPECT_EQ(cell(*screen, list, 0, "jaje_qty"), "100");
    }
}

TEST_F(ReportFilters, OfReceiptTotalsHaveTheClassesOfTheBrandEvenStoppedOnes)
{
    tradeOnOtherDaysToo();
    move("B");
    open(ShowJajePurchaseIpgoTotalForm);
    expectClasses(true);
    EXPECT_EQ(cell(*screen, list, 0, "jaje_l1_nm") + cell(*screen, list, 0, "jaje_l2_nm"), "육류우육");
}
