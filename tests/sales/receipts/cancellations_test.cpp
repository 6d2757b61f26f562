#include "fixture.h"
#include "platform/folders.h"
#include "platform/office/reader.h"

#include <QHeaderView>
#include <QLabel>

namespace {

// Payments that were cancelled at the till.
struct CancelledPayments : SalesInMarch {};

class CancelledDishes : public SalesInMarch {
  protected:
    // Of the same bill: by a colleague, at a table that is gone, and one that cost nothing.
    static void cancelMore()
    {
        enter(R"(
            insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, kic_send_nm, qty, unit_price, amt, upd_empno, upd_dt, join_pre_tbl_no)
            values ('@', '20200310', 4, 3, '차', -1, 3000, -3000, '0003', '2020-03-11 00:00:40', '001'),
                   ('@', '20200310', 4, 5, '차', -1, 1, -1, '0002', '2020-03-11 00:00:50', '777'),
                   ('@', '20200310', 4, 6, '물', -1, 0, 0, '0003', '2020-03-11 00:00:55', '001');
            insert into ti_master (store_idx, floor, tbl_no) values ('I24010200002', 1, '777'); -- another store's
            insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, cancel_yn) values ('@', '20200310', 4, '2020031000200004-02', 'Y');
            update ei_employee set emp_nm = case emp_no when '0002' then '김철수' when '0003' then '홍길동' else '직원' || emp_no end where store_idx = '@')");
    }
};

// Whole bills that were given back later.
class Returns : public SalesInMarch {
  protected:
    // Others have a word too: another store about that receipt, and the store about a dish of its bill.
    Returns()
    {
        enter(R"(
            insert into os_cancel_msg values ('I24010200002', '20200302', 1, '3', '2020030200100001-01', '남의 말'),
                                             ('@', '20200302', 1, '5', '1', '생일'))");
    }
};

} // namespace

TEST_F(CancelledPayments, LeadToTheGoodsOfTheirBillOnce)
{
    enter("update os_order set ord_gb = case sal_seq when 2 then 'S' else 'Z' end, menu_dc = 7 "
          "where sal_ymd = '20200302' and sal_seq in (2, 3)");
    ReportScreen& screen = inMarch(ShowCancellationSalesForm, 2, 5);
    EXPECT_EQ(lines(screen, 0, "amt"), QStringList{"20,000"});
    drill(screen, 0);
    EXPECT_EQ(lines(screen, 1),
              (QStringList{
                  "일자 2020-03-02|취소시간 13:00:07|영수증번호 2020030200100002-01|금액 4,000|종류 현금",
                  "일자 2020-03-02|취소시간 13:00:07|영수증번호 2020030200100002-02|금액 6,000|종류 카드",
                  "일자 2020-03-02|취소시간 13:00:07|영수증번호 2020030200100003-01|금액 10,000|종류 현금"}));
    drill(screen, 1);
    EXPECT_EQ(lines(screen, 2), QStringList{"상품명 (S)100%국'밥|수량 2|할인 547|금액 20,000|상세내역 실수"});
    drill(screen, 1, 2);
    EXPECT_EQ(lines(screen, 2, "상품명,수량,상세내역,취소사유"), QStringList{"(TS)100%국'밥 1 변심"});
}

TEST_F(CancelledDishes, AreListedWithTheirTableAndWhoTookThemBack)
{
    cancelMore();
    ReportScreen& screen = inMarch(ShowSaleOrdCancelForm, 1, 31);
    EXPECT_EQ(lines(screen, 0, "amt"), QStringList{"13,001"});
    drill(screen, 0);
    EXPECT_EQ(lines(screen, 1),
              (QStringList{
                  "일자 2020-03-10|영수증번호 2020031000100004|취소사유 오타|주문시간 23:59:00|"
                  "취소시간 2020-03-11 00:00:30|경과시간 1분 30초|상품명 100%국'밥|수량 1|금액 10,000|"
                  "포스번호 003|담당자 김철수",
                  "일자 2020-03-10|영수증번호 2020031000100004|취소시간 2020-03-11 00:00:40|상품명 차|수량 1|"
                  "금액 3,000|담당자 홍길동"}))
        << "without the table that is gone";
}

TEST_F(CancelledDishes, StandUnderTheEmployeeWhoTookThemBack)
{
    cancelMore();
    ReportScreen& screen = inMarch(ShowSaleOrdEmpCancelForm, 1, 31);
    EXPECT_EQ(lines(screen, 0, "담당자명,주문취소 금액"), (QStringList{"김철수 10,001", "홍길동 3,000"}));
    drill(screen, 0);
    EXPECT_EQ(lines(screen, 1),
              (QStringList{
                  "일자 2020-03-10|영수증번호 2020031000100004|포스번호 003|취소사유 오타|주문시간 23:59:00|"
                  "취소시간 2020-03-11 00:00:30|상품명 100%국'밥|수량 1|금액 10,000",
                  "일자 2020-03-10|영수증번호 2020031000100004|취소시간 2020-03-11 00:00:50|상품명 차|수량 1|"
                  "금액 1"}));
}

TEST_F(CancelledDishes, AreSortedByHowLongTheirGuestsWaited)
{
    enter(
        R"(insert into os_order (store_idx, sal_ymd, sal_seq, qty, amt, ord_time, upd_dt, upd_empno, join_pre_tbl_no)
             values ('@', '20200310', 7, 9, 45, null, null, null, null), ('@', '20200310', 7, -1, -5, '23:59:00', '2020-03-11 00:11:00', '0002', '001'))");
    ReportScreen& screen = inMarch(ShowSaleOrdCancelForm, 10, 10);
    drill(screen, 0);
    emit screen.grid(1).table().horizontalHeader()->sectionClicked(5);
    EXPECT_EQ(lines(screen, 1, "경과시간,금액"), (QStringList{"12분 0초 5", "1분 30초 10,000"}));
    emit screen.grid(1).table().horizontalHeader()->sectionClicked(5);
    screen.command(Tool::Excel);
    messages.texts.clear();
    const QString file = workFolder("Excel") + "/주문취소 내역(2020-03-10~2020-03-10).xlsx";
    EXPECT_EQ(office::readWorkbook(file).first().cell(1, 5), "1분 30초");
}

TEST_F(CancelledDishes, LeadToTheirWholeOrderInOneWindow)
{
    ReportScreen& screen = inMarch(ShowSaleOrdCancelForm, 10, 10);
    drill(screen, 0);
    drill(screen, 1);
    drill(screen, 1);
    const auto orders = screen.findChildren<ReportScreen*>();
    ASSERT_EQ(orders.size(), 1);
    EXPECT_EQ(test::find<QLabel>(*orders.first(), "LabelTitle")->text(),
              "강남점 매장의 2020-03-10 전체주문내역");
    EXPECT_EQ(lines(*orders.first(), 0),
              (QStringList{"일자 2020-03-10|영수증번호 2020031000100004|포스번호 003|주문시간 "
                           "23:59:00|상품명 100%국'밥|수량 2|금액 20,000",
                           "일자 2020-03-10|영수증번호 2020031000100004|포스번호 003|주문시간 "
                           "23:59:00|취소시간 2020-03-11 00:00:30|상품명 100%국'밥|수량 -1|금액 -10,000"}));
}

TEST_F(Returns, StandUnderEachPaymentOfTheirBill)
{
    // Another store gave back a receipt of that number at another time.
    enter(R"(
        update os_order set menu_dc = 40 where sal_ymd = '20200302' and sal_seq = 1;
        update os_pay set bill_no = replace(bill_no, '009000', '001000'), upd_dt = '2020-12-31' where store_idx = 'I24010200002')");
    ReportScreen& screen = inMarch(ShowSaleReturnInfoForm, 1, 10);
    EXPECT_EQ(lines(screen, 0, "pay_amt"), QStringList{"17,000"});
    drill(screen, 0);
    EXPECT_EQ(lines(screen, 1),
              (QStringList{
                  "반품시간 2020-03-05 13:00:07|반품영수증 2020030200100001-01|포스번호 003|상품명 100%국'밥|"
                  "수량 2|할인 3,040|금액 20,000|상세내역 실수",
                  "반품시간 2020-03-05 13:00:07|반품영수증 2020030200100001-02|포스번호 003|상품명 100%국'밥|"
                  "수량 2|할인 3,040|금액 20,000|상세내역 실수"}));
}

TEST_F(Returns, OfAReceiptListItsPaidGoodsOnce)
{
    // On bill 4 a first payment was cancelled at once, and some was left unpaid.
    enter(R"(
        update os_pay set bill_no = '2020031000100004-02' where bill_no = '2020031000100004-01';
        insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_amt, cancel_yn, allpay_yn) values ('@', '20200310', 4, '2020031000100004-01', 10000, 'Y', 'B');
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, kic_send_nm, qty, amt, code_dc, code_dccd, pay_sw)
        values ('@', '20200310', 4, 7, '차', 1, 3, 9, '700001', '0');
        insert into os_order_setitem (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_i_cd, prod_nm, qty, amt, pay_sw)
        values ('@', '20200310', 4, 1, 'T1', 'T2', '- 물', 1, 3, '0');
        update os_pay set allpay_yn = 'B', bigo = '20200306' where sal_ymd = '20200302' and sal_seq = 5 -- the till still has to tell of it
        )");
    ReportScreen& screen = inMarch(ShowSaleReturnBillInfoForm, 5, 12);
    drill(screen, 0);
    EXPECT_EQ(lines(screen, 1, "bill_no,amt"),
              (QStringList{"2020030200100001 20,000", "2020031000100004 10,500"}));
    drill(screen, 1);
    EXPECT_EQ(lines(screen, 2, "수량,할인,상세내역"), QStringList{"2 3,000 실수"});
    drill(screen, 1, 1);
    EXPECT_EQ(lines(screen, 2),
              (QStringList{"반품시간 2020-03-12 13:00:07|반품영수증 2020031000100004-02|포스번호 003|"
                           "반품사유 오타|상품명 100%국'밥|수량 1|할인 300|금액 10,000",
                           "반품시간 2020-03-12 13:00:07|반품영수증 2020031000100004-02|반품사유 오타|"
                           "상품명 김치|수량 1|할인 0|금액 500"}));
}
