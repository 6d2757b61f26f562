/*
 * Checks the report of gift certificates taken as payment: a summary with a line for each
 * certificate and price, and a child window with the bills behind such a line. The fixture's
 * constructor adds certificates, payments and discounts to the March sales. A test that needs more
 * rows enters them before it opens a screen, and what the lists show is compared as text. Two
 * tests ask the view certificate_line directly and open no window.
 */
#include "fixture.h"
#include "subjects/launchers.h"

#include <QComboBox>
#include <QLabel>
#include <QScopeGuard>

namespace {

class Certificates : public SalesInMarch {
  protected:
    // Those of bill 4 came with a payment each. Others were never given back.
    Certificates()
    {
        // Bill 4 comes to 5,679: 10,000 less 1, 20, 300 and 4,000. The 7 of prom_dc isn't taken
        // off. Through etcnum a certificate belongs to the payment whose bill_no ends in the same
        // two digits, so gift_cd '02' moves to the new payment of 5,000. On bill 5 just the three
        // of 3,000 count: the others are cancelled or hang on a cancelled payment.
        enter(R"(
            update os_master set menu_dc = 1, code_dc = 20, point_dc = 300, balance_dc = 4000, prom_dc = 7, svc_charge = 8, upd_dt = '2020-03-10 14:00:00'
            where sal_ymd = '20200310' and clr_cd is null;
            insert into os_giftpay (store_idx, sal_ymd, sal_seq, gift_cd, gift_nm, qty, gift_amt, totamt, etcnum, cancel_yn)
            values ('@', '20200302', 5, '03', '도서상품권', 3, 3000, 9000, '01', 'N'), ('@', '20200302', 5, '04', '도서상품권', 1, 1, 1, '01', 'Y');
            insert into os_giftpay (store_idx, sal_ymd, sal_seq, gift_cd, gift_nm, qty, gift_amt, totamt, etcnum, cancel_yn)
            values ('@', '20200302', 5, '03', '도서상품권', 1, 3000, 3000, '02', 'N'); -- with a payment that was cancelled
            insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, pay_amt, cancel_yn) values ('@', '20200302', 5, '2020030200100005-02', '04', 3000, 'Y');
            update os_giftpay set etcnum = '02' where gift_cd = '02';
            insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, pay_amt, cancel_yn, allpay_yn, bigo)
            values ('@', '20200310', 4, '2020031000100004-02', '04', 5000, 'N', 'B', '20200312');
            update os_pay set upd_empno = '0007' where sal_ymd = '20200310')");
    }
    ReportScreen& taken(int from, int to) { return inMarch(ShowSaleInquiryForGiftpayForm, from, to); }
    // The window of the bills behind the first.
    ReportScreen& bills()
    {
        // The period has to reach the 12th, when bill 4 was refunded, or the window would lack the
        // lines of the refund.
        ReportScreen& screen = taken(10, 12);
        drill(screen, 0);
        // The window is a child of the summary and is deleted with it, so the reference must not
        // outlive the summary.
        return *screen.findChild<ReportScreen*>();
    }
};

} // namespace

TEST_F(Certificates, StandByNameWithTheAmountsOfTheirBills)
{
    // Subtotals take part in the numbering, so the names stand at 1, 3 and 5. Cash, card and
    // change are those of the whole bill, which is why both names of bill 4 show 700, 200 and 100.
    EXPECT_EQ(
        lines(taken(2, 10), 0),
        (QStringList{"No 1|상품권명 누리봄 상품권|상품권금액 10,000|사용매수 2|상품권회수액 "
                     "20,000|현금환불액 100|현금결제 700|카드결제 200",
                     "No 소 계|사용매수 2|상품권회수액 20,000|현금환불액 100|현금결제 700|카드결제 200",
                     "No 3|상품권명 도서상품권|상품권금액 3,000|사용매수 3|상품권회수액 9,000|현금환불액 "
                     "0|현금결제 0|카드결제 0",
                     "No 소 계|사용매수 3|상품권회수액 9,000|현금환불액 0|현금결제 0|카드결제 0",
                     "No 5|상품권명 백화점 상품권|상품권금액 5,000|사용매수 1|상품권회수액 5,000|현금환불액 "
                     "100|현금결제 700|카드결제 200",
                     "No 소 계|사용매수 1|상품권회수액 5,000|현금환불액 100|현금결제 700|카드결제 200"}));
}

TEST_F(Certificates, OfOneNameCountTheirBillOnce)
{
    // Both certificates of bill 4 now have one name and differ in price. Each line shows the
    // bill's 700 in cash, yet the subtotal stays at 700 instead of 1,400, while the certificates
    // do add up: 20,000 + 5,000 = 25,000.
    enter("update os_giftpay set gift_nm = '누리봄 상품권' where gift_cd = '02'");
    ReportScreen& screen = taken(10, 10);
    EXPECT_EQ(lines(screen, 0, "상품권회수액,현금결제"),
              (QStringList{"20,000 700", "5,000 700", "25,000 700"}));
    drill(screen, 0);
    EXPECT_EQ(lines(*screen.findChild<ReportScreen*>(), 0, "상품권 회수,현금결제"),
              (QStringList{"20,000 700", "5,000 700", "25,000 700"}));
}

TEST_F(Certificates, ThatStayedValidAreNotGivenBackWithTheirBill)
{
    enter(
        R"(insert into os_giftpay (store_idx, sal_ymd, sal_seq, gift_cd, gift_nm, qty, etcnum, cancel_yn) values ('@', '20200310', 4, '06', '문화상품권', 1, '01', 'N'))");
    // Bill 4 was refunded, but this certificate has cancel_yn 'N'. One row of the 10th is
    // expected, and none that takes it back on the 12th.
    EXPECT_EQ(ask("select count_ymd, bill_amt from certificate_line where gift_nm = '문화상품권'"),
              "20200310,5679");
}

TEST_F(Certificates, OfABillWithoutDiscountsShowItsWholeAmount)
{
    enter("update os_master set menu_dc = null, code_dc = null, point_dc = null where sal_ymd = '20200302' "
          "and sal_seq = 5");
    // A null discount has to count as 0, since in SQL a subtraction with null gives null. With its
    // 600 and 300 the bill would come to 9,100.
    EXPECT_EQ(ask("select bill_amt from certificate_line where gift_nm = '도서상품권'"), "10000");
}

TEST_F(Certificates, AreChosenFromThoseOfTheStore)
{
    enter("insert into gi_master values ('I24010200002', '77', '남의 상품권')");
    ReportScreen& screen = taken(2, 10);
    test::type(screen, "OptionStore", "강남점\n");
    EXPECT_EQ(test::find<QComboBox>(screen, "CbGiCode")->findText("남의 상품권"), -1);
    test::choose(screen, "CbGiCode", "누리봄 상품권");
    screen.search();
    // The second line is the subtotal, which has no name. Without the choice there would be six
    // lines.
    EXPECT_EQ(lines(screen, 0, "상품권명"), (QStringList{"누리봄 상품권", ""}));
    drill(screen, 0);
    EXPECT_EQ(lines(*screen.findChild<ReportScreen*>(), 0, "일자,상품권 회수"),
              (QStringList{"2020-03-10 20,000", "소 계 20,000"}));
}

TEST_F(Certificates, ThatWereRefundedCountOnBothDays)
{
    // The refund keeps the receipt number of the sale and turns the sign of all its amounts.
    EXPECT_EQ(
        lines(bills(), 0),
        (QStringList{
            "일자 2020-03-10|영수증번호 2020031000100004-01|총매출액 5,679|상품권 회수 20,000|"
            "현금 환불 100|현금결제 700|카드결제 200",
            "일자 소 계|총매출액 5,679|상품권 회수 20,000|현금 환불 100|현금결제 700|카드결제 200",
            "일자 2020-03-12|영수증번호 2020031000100004-01|총매출액 -5,679|상품권 회수 -20,000|"
            "현금 환불 -100|현금결제 -700|카드결제 -200",
            "일자 소 계|총매출액 -5,679|상품권 회수 -20,000|현금 환불 -100|현금결제 -700|카드결제 -200"}));
}

TEST_F(Certificates, OfABillLeadToItsReceipt)
{
    const auto earlier = std::exchange(launch::showReceipt, {});
    // showReceipt outlives the test and the lambda below refers to a local of it, so the earlier
    // function has to come back even if something throws.
    const auto restore = qScopeGuard([&] { launch::showReceipt = earlier; });
    QString shown;
    launch::showReceipt = [&](const launch::ReceiptBill& bill, QWidget*) {
        shown = QStringList{bill.day,
                            QString::number(bill.sequence),
                            bill.store,
                            bill.number,
                            bill.time,
                            bill.cashier,
                            bill.giftCertificate,
                            bill.serviceCharge.toString(),
                            bill.net.toString(),
                            bill.tax.toString(),
                            bill.total.toString()}
                    .join(' ');
    };
    ReportScreen& bills = this->bills();
    drill(bills, 0, 2);
    const QString receipt = "20200310 4 I24010200001 2020031000100004-01 2020-03-10 14:00:00 0007 "
                            "누리봄 상품권 8 4770 909 5679";
    // Emptying the text proves that the button fills it anew.
    EXPECT_EQ(std::exchange(shown, {}), receipt);
    test::click(bills, "bsSkinButton3");
    EXPECT_EQ(shown, receipt);
    test::clickCell(bills, "AdvStringGrid8", 1, "count_ymd"); // a subtotal
    EXPECT_EQ(press("bsSkinButton3", &bills), "내역을 선택해 주십시오.");
}

TEST_F(Certificates, HaveTheirBillsInAWindowOfTheirName)
{
    ReportScreen& bills = this->bills();
    EXPECT_EQ(test::find<QLabel>(bills, "LabelTitle")->text(),
              "누리봄밥상 강남점 누리봄 상품권 상품권 매출상세 내역 입니다.");
    EXPECT_FALSE(bills.filters().find<PeriodFilter>()->isEnabled());
    test::click(bills, "BtnClose");
    // The window is still asked after it was closed, so closing has to hide it and not delete it
    // at once.
    EXPECT_FALSE(bills.isVisible());
}
