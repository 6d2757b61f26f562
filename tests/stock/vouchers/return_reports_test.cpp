#include "reports.h"

using test::cell, test::click, test::column;

using ReturnList = PurchaseReports;
using PurchasesAndReturns = PurchaseReports;

TEST_F(ReturnList, NarrowsByItsFilters)
{
    trade();
    open(room::windowOf("MENU_fmBaljuBonsaBanpumList"));
    EXPECT_EQ(test::filtersOf(*screen), "조회일자 0~0|거래선 전체");
    screen->search();
    EXPECT_EQ(screen->grid().lineCount(), 6) << "two materials of each supplier, and their sum";
    EXPECT_EQ(shownIn(0), "일자 D|업체 들마루농산|제품명 누리된장|반품수량 70|금액 209,000|비고 파손");
    test::choose(*screen, "ComboPurchase", "들마루농산");
    EXPECT_EQ(sums(), "일자 소 계|반품수량 120|금액 519,000");
    test::type(*screen, "editJajeName", "된장");
    EXPECT_EQ(sums(), "일자 소 계|반품수량 70|금액 209,000");
}

TEST_F(ReturnList, AddsUpTheVouchersOfADay)
{
    add("R1", "4");
    add("R2", "4");
    move("A");
    open(ShowBaljuBonsaBanpumListForm).search();
    EXPECT_EQ(cell(*screen, list, 0, "total_sum"), "1,240,000");
}

TEST_F(PurchasesAndReturns, NarrowByTheirFilters)
{
    trade();
    open(room::windowOf("MENU_fmBaljuContrastBanpum"));
    EXPECT_EQ(test::filtersOf(*screen), "그룹기준 거래처|거래처 전체|물류센터 전체|조회일자 0~0");
    screen->search();
    EXPECT_EQ(screen->grid().lineCount(), 6) << "two materials of each supplier, and their sum";
    EXPECT_EQ(
        shownIn(0),
        "NO 1|상품 돼지 앞다리살|매입단위 kg|매입 수량 100|매입 원가 6,200|매입 금액 620,000|매입 부가세 "
        "0|매입 합계 620,000|반품 수량 50|반품 원가 12,400|반품 금액 310,000|반품 부가세 0|반품 합계 "
        "310,000|소계 수량 50|소계 소계 310,000");
    EXPECT_EQ(cell(*screen, list, 1, "price") + ' ' + cell(*screen, list, 1, "banpum_price"),
              "2,714.29 1,000")
        << "sent back for less";
    test::choose(*screen, "ComboPurchase", "들마루농산");
    EXPECT_EQ(sums(), "NO [ 들마루농산 ] 전체합계|매입 수량 240|매입 금액 1,000,000|매입 부가세 38,000|매입 "
                      "합계 1,038,000|반품 수량 120|반품 금액 500,000|반품 부가세 19,000|반품 합계 "
                      "519,000|소계 수량 120|소계 소계 519,000");
    test::type(*screen, "editJajeName", "된장");
    EXPECT_EQ(sums(), "NO [ 들마루농산 ] 전체합계|매입 수량 140|매입 금액 380,000|매입 부가세 38,000|매입 "
                      "합계 418,000|반품 수량 70|반품 금액 190,000|반품 부가세 19,000|반품 합계 209,000|소계 "
                      "수량 70|소계 소계 209,000");
}

TEST_F(PurchaseReports, PriceTheWeightThatWasOrdered)
{
    add("P1");
    move("A");
    tenant().exec("update ecm_jaje_master set release_weight = 5"); // those ordered weigh 10
    open(ShowBaljuContrastBanpumForm).search();
    EXPECT_EQ(cell(*screen, list, 0, "price"), "6,200");
}

TEST_F(PurchasesAndReturns, AreAddedUpForEachCentre)
{
    add("P1");
    add("P2", "1", 1, "002");
    move("A");
    open(ShowBaljuContrastBanpumForm);
    test::choose(*screen, "ComboPurchase", "들마루농산");
    test::choose(*screen, "OptionPurCen", "물류센터");
    EXPECT_EQ(test::filtersOf(*screen), "그룹기준 물류센터|거래처 전체|물류센터 전체|조회일자 0~0");
    for (const QString center : {"용인물류센터", "김포물류센터"}) {
        test::choose(*screen, "ComboCenter", center);
        screen->search();
        EXPECT_EQ(column(*screen, list, "jaje_qty"), QStringList({"100", "100"}));
        EXPECT_EQ(cell(*screen, list, 1, "no"), "[ " + center + " ] 전체합계");
    }
}

TEST_F(PurchaseReports, OfPickedPartnersAreFiltered)
{
    leaveOnePartnerEach();
    open(ShowBaljuContrastBanpumForm);
    for (const char* button : {"BtnPurchaseSelect", "BtnCenterSelect"})
        click(*screen, button);
    EXPECT_EQ(test::filtersOf(*screen),
              "그룹기준 거래처|거래처 한아름축산|물류센터 용인물류센터|조회일자 0~0");
}
