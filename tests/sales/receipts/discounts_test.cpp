/*
 * Checks the reports of discounts and of points, each of which leads from a summary down to the
 * goods. Discounts are read from the lines of os_order and stand under the name of their coupon,
 * or under 기타 when they come from a menu or a promotion. Tests add odd rows to the March bills,
 * such as unpaid, cancelled or negative lines, then drill from list to list and compare the sums.
 * Where both discount reports must agree, a loop runs the same checks on each.
 */
#include "fixture.h"

namespace {

// Two windows: by day, with later refunds taken off, and by receipt, as they were granted.
class Discounts : public SalesInMarch {
  protected:
    Discounts()
    {
        // Neither row may change a result. The message has the receipt number of 강남점, so a match
        // by number alone would bring it in.
        enter(R"(
            insert into os_cancel_msg values ('I24010200002', '20200302', 1, '3', '2020030200100001-01', '남의 말'); -- another store's word about that receipt
            insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, kic_send_nm, qty, amt, code_dc, code_dccd, pay_sw)
            values ('@', '20200310', 4, 7, '차', 1, 3, 9, '700001', '0') -- wasn't paid
            )");
    }
};

struct Points : SalesInMarch {};

} // namespace

TEST_F(Discounts, OfMenusAndPromotionsAreOneKind)
{
    // The dish of bill 4 now has 50 off by menu and 300 by promotion, which make one line of 350.
    // Its quantity of 2 counts once for both.
    enter("update os_order set menu_dc = 50 where sal_ymd = '20200310' and qty > 0");
    ReportScreen& screen = inMarch(ShowSaleInquiryForCodeForm, 10, 10);
    EXPECT_EQ(lines(screen, 0, "dc_nm,qty,dc"), (QStringList{"기타 2 350", "2 350"}));
    drill(screen, 0);
    EXPECT_EQ(lines(screen, 1), QStringList{"일자 2020-03-10|상품명 100%국'밥|수량 2|할인금액 350"});
}

TEST_F(Discounts, LeadFromTheirKindToReceiptsAndGoods)
{
    // Bill 1 has no promotion and gets 40 from coalesce, and bill 4 gets 300 / 6 = 50. So 기타 comes
    // to 40 + 300 + 50 = 390 for 2 + 2 dishes.
    enter(R"(
        update os_order set menu_dc = coalesce(prom_dc / 6, 40) where sal_ymd like '202003%' and sal_seq in (1, 4) and qty > 0;
        insert into os_master (store_idx, sal_ymd, sal_seq) values ('@', '20200302', 6); -- which has no receipt
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, qty, amt, code_dc, code_dccd, pay_sw) values ('@', '20200302', 6, 2, 1, 10, 10, '700001', '1'))");
    ReportScreen& screen = inMarch(ShowSaleInquiryForBillCodeForm, 1, 31);
    // The coupon's 2,010 is 2,000 of bill 1 and 10 of bill 6, without the 600 of bill 5. The
    // receipts below it show bill 5 but not bill 6, so the two lists don't add up to the same.
    EXPECT_EQ(lines(screen, 0, "dc_nm,qty,dc"),
              (QStringList{"2천원 할인쿠폰 3 2,010", "기타 4 390", "7 2,400"}));
    drill(screen, 0);
    EXPECT_EQ(lines(screen, 1, "영수증번호,할인수량,할인금액"),
              (QStringList{"2020030200100001 2 2,000", "2020030200100005 1 600"}));
    drill(screen, 1);
    EXPECT_EQ(lines(screen, 2, "일자,상품명,수량,할인금액,상세내역"),
              QStringList{"2020-03-02 100%국'밥 2 2,000 실수"});
}

TEST_F(Discounts, CountOnceUnderEachMessageOfTheirBill)
{
    enter("insert into os_cancel_msg values ('@', '20200302', 1, '5', '9', '생신')");
    for (const auto show : {ShowSaleInquiryForCodeForm, ShowSaleInquiryForBillCodeForm}) {
        ReportScreen& discounts = inMarch(show, 2, 2);
        // One report has two lists and the other three, so the loop drills until the last one,
        // with the goods, is filled.
        const int last = discounts.report().lists.size() - 1;
        for (int list = 0; list < last; ++list)
            drill(discounts, list);
        // 실수 was entered for both payments of bill 1 and still makes one line.
        EXPECT_EQ(lines(discounts, last, "수량,할인금액,상세내역"),
                  (QStringList{"2 2,000 생신", "2 2,000 실수"}));
        const grid::Model& model = discounts.grid(last).model();
        // The same discount stands under two messages, but the footer must not make 4 and 4,000 of
        // it.
        EXPECT_EQ(model.footerText(columnNamed(model, "수량")) + ' ' +
                      model.footerText(columnNamed(model, "할인금액")),
                  "2 2,000");
    }
    ReportScreen& others = inMarch(ShowSaleInquiryForCodeForm, 10, 10); // nothing was said about them
    drill(others, 0);
    EXPECT_EQ(test::captioned(others, "DBAdvGrid1", -1), "수량 2|할인금액 300");
}

TEST_F(Discounts, AreGivenBackOnTheDayOfTheRefund)
{
    ReportScreen& coupons = inMarch(ShowSaleInquiryForCodeForm, 1, 31);
    drill(coupons, 0);
    // The refund repeats the goods of the sale with the sign turned.
    EXPECT_EQ(lines(coupons, 1, "일자,할인금액,상세내역"),
              (QStringList{"2020-03-02 2,000 실수", "2020-03-05 -2,000 실수"}));
}

TEST_F(Discounts, LeadNowhereFromASubtotal)
{
    for (const auto show : {ShowSaleInquiryForCodeForm, ShowSaleInquiryForBillCodeForm}) {
        ReportScreen& screen = inMarch(show, 2, 2);
        drill(screen, 0);
        // The list has to be filled first, or finding it empty afterwards would prove nothing.
        EXPECT_GT(screen.grid(1).lineCount(), 0);
        drill(screen, 0, screen.grid().model().rowCount() - 1);
        EXPECT_EQ(screen.grid(1).lineCount(), 0);
    }
}

TEST_F(Discounts, UnderACodeThatTheStoreLacksAreNotListed)
{
    enter("update os_order set code_dccd = '999999' where sal_ymd = '20200302'");
    for (const auto show : {ShowSaleInquiryForCodeForm, ShowSaleInquiryForBillCodeForm})
        EXPECT_EQ(inMarch(show, 2, 2).grid().lineCount(), 0);
}

TEST_F(Discounts, ThatWereTakenBackLowerTheDaysSumButWereNeverGranted)
{
    enter(R"(
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, qty, amt, code_dc, code_dccd, menu_dc, pay_sw)
        values ('@', '20200310', 4, 9, 'T1', 'T1', -1, 0, -500, '700001', -20, '1'))");
    // The coupon gives -500, 기타 gives 300 - 20 = 280, and both together -220.
    EXPECT_EQ(lines(inMarch(ShowSaleInquiryForCodeForm, 10, 10), 0, "할인합계"),
              (QStringList{"-500", "280", "-220"}));
    // By receipt the negative line is passed over whole, its -20 included, so the 300 stays.
    EXPECT_EQ(lines(inMarch(ShowSaleInquiryForBillCodeForm, 10, 10), 0, "할인합계"),
              (QStringList{"300", "300"}));
}

TEST_F(Points, AddUpTheReceiptsOfAStore)
{
    // Bills 1 and 5 make 20,000 + 10,000 and 1,000 + 300. The cancel code '01' doesn't keep bill 5
    // out here, while bills 2 and 3 with '04' don't count.
    EXPECT_EQ(lines(inMarch(ShowSalePointForm, 2, 2), 0),
              (QStringList{"매장명 강남점|총매출 30,000|포인트 사용 1,300",
                           "매장명 소계|총매출 30,000|포인트 사용 1,300"}));
}

TEST_F(Points, LeadToReceiptsWithTheCardsOfTheMemberAndToTheGoods)
{
    enter(R"(
        update os_order set ord_gb = 'S', amt = 0, cust_cd = '100001' where sal_ymd = '20200302' and sal_seq = 1; -- was free
        insert into ms_card (store_idx, card_no, cust_cd) values ('@', '11', '100001'); -- a second one
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, kic_send_nm, qty, unit_price, point_dc, clr_cd, cust_cd, pay_sw)
        values ('@', '20200302', 1, 3, '차', 1, 100, 9, null, null, '0'), -- wasn't paid
               ('@', '20200302', 1, 4, '물', 1, 100, 50, '01', null, '1'), -- was cancelled
               ('@', '20200302', 1, 5, '빵', 1, 100, 0, null, '100002', '1') -- was bought without points)");
    ReportScreen& screen = inMarch(ShowSalePointForm, 2, 2);
    drill(screen, 0);
    // The 20,000 stays although the dish now costs 0, so it isn't added up from the goods. Bill 5
    // has its member in ms_point_detail but not in os_order, and shows no card. Nor do cards of
    // 100002 appear, who used no points.
    EXPECT_EQ(lines(screen, 1, "총매출,포인트사용,카드번호"),
              (QStringList{"20,000 1,000 11, 900001100001", "10,000 300"}));
    drill(screen, 1);
    EXPECT_EQ(lines(screen, 2), QStringList{"일자 2020-03-02|상품명 100%국'밥|수량 2|포인트 1,000|금액 0"});
}
