#include "february.h"

#include <QComboBox>
#include <QRegularExpression>

namespace {

TEST_F(SalesInFebruary, ACancelledBillWithTheNumberOfAnotherDoublesNothing)
{
    Screen& days = detailOf(search(ShowSaleInquiryForPeriodForm));
    EXPECT_EQ(test::captioned(days, "DBAdvGrid2", 0),
              "날짜 2012-02-03|매출건수 2|매출단가 19,500|객수 4|객단가 9,750|총매출 40,000|매출합계 "
              "37,000|순매출 35,200|부가세 1,800|현금 7,000|현금일반 7,000|소득공제 0|카드 30,000|상품권 "
              "0|환불 0|외상 0|외상수금 4,000|서비스 0|매출취소 7,000|선수금 0|예약금 0|할인 1,000|봉사료 "
              "0|예치금 0|프로모션할인 2,000");
    // The payment that was taken back was another colleague's.
    tenant().exec("update os_pay set card_type = '힣', upd_empno = '0003', tbl_no = '999', bill_no = '1', "
                  "bigo = 'Order_Pick' where cancel_yn = 'Y'");
    Screen& bills = detailOf(search(ShowSaleInquiryForTodayForm, 3, 3));
    EXPECT_EQ(
        test::captioned(bills, "DBAdvGrid2", 0),
        "NO 1|영수증번호 2012020300100001|주문시간 2012-02-03 12:00:00|결재시간 2012-02-03 12:30:00|체류시간 "
        "30분0초|테이블NO 테이블 1|구분 현/카|총매출 30,000|매출합계 27,000|순매출 26,100|부가세 900|할인 "
        "1,000|객수 3|현금매출 7,000|카드매출 20,000|카드사 국민삼성|상품권 0|상품권환불 0|외상 0|서비스 "
        "0|주문자 신지석|계산자 임은아|봉사료 0|예치금 0|프로모션할인 2,000");
    EXPECT_EQ(test::captioned(bills, "DBAdvGrid2", 1),
              "NO 2|영수증번호 2012020300200002|주문시간 2012-02-03 12:00:00|결재시간 2012-02-03 "
              "12:30:00|체류시간 30분0초|테이블NO 배달|구분 카드|총매출 10,000|매출합계 10,000|순매출 "
              "9,100|부가세 900|할인 0|객수 1|현금매출 0|카드매출 10,000|상품권 0|상품권환불 0|외상 0|서비스 "
              "0|주문자 신지석|계산자 임은아|봉사료 0|예치금 0|프로모션할인 0");
    for (const char* text : {"(T)누리막걸리 1 10,000", "[결 제 금 액] 10,000"})
        EXPECT_NE(receiptOf(bills, 1).find(text), std::string::npos) << receiptOf(bills, 1);
    EXPECT_EQ(line(search(ShowSaleOrdEmpForm, 3, 3), "AdvStringGrid6", 16), "매출취소|7,000|7,000");
}

TEST_F(SalesInFebruary, AReceiptIsPrintedAgainAsTheCustomerHasIt)
{
    // A dish was taken off again.
    tenant().script(R"(
        update os_pay set card_no = '4321' where card_type = '국민삼성';
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, kic_send_nm, qty, amt)
        values ('I24010200001', '20120203', 1, 7, '물', 1, 100), ('I24010200001', '20120203', 1, 8, '물', -1, -100))");
    Screen& bills = detailOf(search(ShowSaleInquiryForTodayForm, 3, 3));
    EXPECT_EQ(QString::fromStdString(receiptOf(bills, 0))
                  .remove(QRegularExpression("인쇄일자 : [^ ]+ 시간 : [^ ]+ "))
                  .replace(QString(50, '-'), "|"),
              "영수증 (재인쇄) 영수증번호 : 2012020300100001 상호 : 누리봄밥상 강남점 999-88-00101 "
              "TEL) 02-0807-8560 장서빈 주소 : 서울특별시 강남구 누리로 12 매출일자 : 2012-02-03 "
              "시간 : 2012-02-03 12:30:00 | 품명 수량 할인 금액 | 누리막걸리 1 1,000 25,000 소주 2 5,000 "
              "(S)사이다 3 0 (S)우렁된장찌개 2 0 | 순 매 출 26,100 부 가 세 900 봉 사 료 0 매출합계 27,000 | "
              "계산담당자 : 임은아 | ▶▶ 현금(소득공제) 승인내역 ◀◀ [인 식 번 호] 01012345678 [승 인 번 호] "
              "[결 제 금 액] 7,000 | [카 드 번 호] 4321 [할 부 개 월] 3 [카 드 사 명] 국민삼성 "
              "[승 인 번 호] 30012345 [결 제 금 액] 20,000 |");
}

TEST_F(SalesInFebruary, AReceiptListsItsCertificatesThoughABillWithItsNumberWasCancelled)
{
    Screen& bills = detailOf(search(ShowSaleInquiryForTodayForm, 6, 6));
    tenant().script(R"(
        insert into os_master (store_idx, sal_ymd, sal_seq, clr_cd) values ('I24010200001', '20120206', 1, '04'); -- a cancelled twin
        insert into os_giftpay (store_idx, sal_ymd, sal_seq, gift_num, gift_nm, qty, totamt, cancel_yn, etcnum)
        values ('I24010200001', '20120206', 1, '5', '도서상품권', 1, 6, 'N', '01'))");
    const std::string receipt = receiptOf(bills, 0);
    EXPECT_NE(receipt.find("= 1. 외식상품권 사용매수 : 2 결제금액 : 20,000 5. 도서상품권 사용매수 : 1 "
                           "결제금액 : 6 현금 환불 : 500 -"),
              std::string::npos)
        << receipt;
    EXPECT_EQ(receipt.find("승 인 번 호"), std::string::npos) << "of the refunded bill with its number";
}

TEST_F(SalesInFebruary, RefundsStayBehindTheSalesHoweverBillsAreSorted)
{
    auto& bills = static_cast<ReportScreen&>(detailOf(search(ShowSaleInquiryForTodayForm, 6, 6)));
    bills.grid().onSort("AMTSUM", Qt::AscendingOrder);
    EXPECT_EQ(test::column(bills, "DBAdvGrid2", "AMTSUM"), QStringList({"20,000", "-27,000"}));
    EXPECT_EQ(test::column(bills, "DBAdvGrid2", "TBL_NO"), QStringList({"배달의민족 002", "테이블 1"}));
}

TEST_F(SalesInFebruary, ADepositOnABillLeadsToItsCustomer)
{
    tenant().script(R"(
        update os_master set balance_dc = 500 where sal_ymd = '20120203' and sal_seq = 2;
        insert into cs_balance (store_idx, cust_cd, sal_ymd, balance_seq, balance_type, balance_amt, cancel_yn, sal_seq, upd_dt)
        values ('I24010200001', 'A', '20120201', '1', '0', 3000, 'N', 1, '1'), ('I24010200001', 'A', '20120203', '2', '1', 500, 'N', 2, '2'),
               ('I24010200001', 'A', '20120204', '3', '0', 9000, 'Y', 1, '3'), ('I24010200001', 'B', '20120203', '4', '0', 7000, 'N', 1, '4'),
               ('I24010200002', 'A', '20120203', '5', '0', 1, 'N', 1, '5');
        insert into cs_balance_sum values ('I24010200001', 'A', 2500), ('I24010200001', 'B', 7000), ('I24010200002', 'A', 1))");
    Screen& bills = detailOf(search(ShowSaleInquiryForTodayForm, 3, 3));
    test::doubleClick(bills, "DBAdvGrid2", 1, "BALANCE_DC");
    Screen& deposit = *bills.findChildren<Screen*>().last();
    EXPECT_EQ(line(deposit, "DBAdvGrid1", 0), "강남점|김단골||2,500");
    EXPECT_EQ(test::gridOf(deposit, "DBAdvGrid1").lineCount(), 1) << "nobody else's";
    test::doubleClick(deposit, "DBAdvGrid1", 0);
    EXPECT_EQ(test::column(deposit, "DBAdvGrid2", "BALANCE_AMT"), QStringList({"3,000", "500"}));
}

// Bill 10 is cancelled though its payment is valid, 11 was never paid, 12 belongs to no table; 14 was
// refunded on the spot, and 15 by a till that only remarks it.
class BillsOfAllKinds : public SalesInFebruary {
  protected:
    BillsOfAllKinds()
    {
        tenant().script(R"(
            insert into os_master (store_idx, sal_ymd, sal_seq, sal_dt, upd_dt, cal_empno, clr_cd, cash, card, gcard, cre_amt, sikgwon, gc_rep, tbl_no)
            select 'I24010200001', '20120207', seq, concat('2012-02-07 11:00:', 50 - seq), concat('2012-02-07 12:00:', seq + 10), '0002', case seq when 10 then '04' when 14 then '01' end, cash, card, gcard, credit,
                   case seq when 9 then 5 else 0 end, 7, case seq when 3 then '1000' when 12 then '777' else '001' end
            from (values (1, 1, 2, 0, 0), (2, 1, 0, 3, 0), (3, 1, 0, 0, 4), (4, 0, 2, 3, 0), (5, 0, 2, 0, 4), (6, 0, 0, 3, 4), (7, 0, 0, 3, 0),
                         (8, 0, 0, 0, 4), (9, 0, 0, 0, 0), (10, 0, 2, 0, 0), (11, 1, 0, 0, 0), (12, 1, 0, 0, 0), (13, 1, 0, 0, 0), (14, 0, 0, 3, 0), (15, 0, 2, 0, 0))
                 b (seq, cash, card, gcard, credit);
            insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, upd_empno, tbl_no, cancel_yn, allpay_yn, bigo)
            select store_idx, sal_ymd, sal_seq, concat('20120207001000', sal_seq + 10, '-01'), '04', '0003', tbl_no,
                   case sal_seq when 11 then 'Y' else 'N' end, case sal_seq when 14 then 'B' end,
                   case when sal_seq in (4, 5) then 'SpiderDelivery' when sal_seq in (14, 15) then '20120207' end
            from os_master where sal_ymd = '20120207';
            update os_pay set pay_kind = '01', card_no = (array['77', '0100001234'])[sal_seq], card_month = '1' where sal_ymd = '20120207' and sal_seq < 4;
            insert into ti_master (store_idx, floor, tbl_no, tbl_nm) values ('I24010200001', 1, '1000', '천 번');
            insert into spider_order_state values ('I24010200001', '20120207', 4, 'A1');
            insert into spider_order values ('I24010200001', 'A1', 'A');
            insert into os_master (store_idx, sal_ymd, sal_seq, tbl_no, cash) select 'I24010200002', '20120207', n, '001', 1 from generate_series(7, 14) n;
            insert into os_giftpay (store_idx, sal_ymd, sal_seq, gift_num, gift_nm, qty, totamt, cancel_yn, etcnum)
            values ('I24010200001', '20120207', 14, '1', '물린 것', 2, 9000, 'Y', '01'), ('I24010200001', '20120207', 14, '2', '다른 것', 1, 5, 'Y', '02'),
                   ('I24010200001', '20120207', 7, '3', '남의 것', 1, 5, 'Y', '01'),
                   ('I24010200002', '20120207', 14, '0', '이웃 것', 1, 5, 'N', '01'), ('I24010200002', '20120207', 14, '0', '이웃 것', 1, 5, 'Y', '01');
            insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, cancel_yn, allpay_yn, bigo)
            select 'I24010200002', sal_ymd, sal_seq, bill_no, pay_kind, cancel_yn, allpay_yn, bigo from os_pay where sal_ymd = '20120207' and sal_seq = 14)");
    }
};

TEST_F(BillsOfAllKinds, TellHowTheyWerePaidAndWhereTheyCameFrom)
{
    Screen& bills = detailOf(search(ShowSaleInquiryForTodayForm, 7, 7));
    EXPECT_EQ(test::column(bills, "DBAdvGrid2", "PAY_KIND").join(' '),
              "현/카 현/상 현/외 카/상 카/외 외/상 상품권 외상 현금 카드 현금 상품권 카드 반품 반품");
    EXPECT_EQ(test::column(bills, "DBAdvGrid2", "TBL_NO").first(5).join('|'),
              "테이블 1|테이블 1|천 번|앱주문|테이블 1");
    EXPECT_EQ(line(bills, "DBAdvGrid2", 0, {"CALNM"}), "신현진");
    EXPECT_EQ(test::column(detailOf(search(ShowSaleInquiryForToday4Form, 7, 7)), "DBAdvGrid2", "PAY_KIND")
                  .join(' '),
              "현/카 현/상 현/외 카/상 카/외 외/상 상품권 외상 현금 현금 카드 반품");
}

TEST_F(BillsOfAllKinds, NameTheApprovalOfCashOnTheReceipt)
{
    Screen& bills = detailOf(search(ShowSaleInquiryForTodayForm, 7, 7));
    for (const auto& [bill, title] : {std::pair(0, "▶▶ 사업자 지출증빙 승인내역 ◀◀ [인 식 번 호] 77"),
                                      {1, "▶▶ 현금(자진발급) 승인내역 ◀◀ [인 식 번 호] 0100001234"}})
        EXPECT_NE(receiptOf(bills, bill).find(title), std::string::npos) << receiptOf(bills, bill);
    EXPECT_EQ(receiptOf(bills, 2).find("승인"), std::string::npos) << "without a number";
}

TEST_F(BillsOfAllKinds, GiveBackTheirCertificatesOnTheReceiptOfTheRefund)
{
    Screen& bills = detailOf(search(ShowSaleInquiryForTodayForm, 7, 7));
    tenant().exec("insert into os_master (store_idx, sal_ymd, sal_seq, gc_rep, clr_cd) "
                  "values ('I24010200001', '20120207', 14, 7, '04')"); // a cancelled twin
    const std::string refunded = receiptOf(bills, 13);
    EXPECT_NE(refunded.find("= 1. 물린 것 사용매수 : -2 결제금액 : -9,000 현금 환불 : -7 -"),
              std::string::npos)
        << refunded;
}

TEST_F(SalesInFebruary, ABillIsListedOnceHoweverItWasPaid)
{
    tenant().exec(R"(
        insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, cancel_yn, allpay_yn, upd_dt)
        values ('I24010200001', '20120206', 10, '2012020100100001-01', 'Z', 'Z', '2012-02-06 19:00:00'), -- another refund
               ('I24010200002', '20120206', 9, '2012020300100001-02', 'Z', 'Z', '2012-02-06 20:00:00'))");
    tenant().exec("update os_pay set bill_no = '1' where cancel_yn = 'Y'");
    Screen& paid = search(ShowSalePayDetailForm);
    EXPECT_EQ(test::column(paid, "DBAdvGrid1", "PAY_TYPE"),
              QStringList({"현금/카드", "", "", "", "카드", "상품권", "반품", "", "", ""}));
    EXPECT_EQ(
        test::captioned(paid, "DBAdvGrid1", 0),
        "일자 2012-02-03|영수증번호 2012020300100001|결제수단 현금/카드|결제금액 27,000|품목코드 000016|품명 "
        "누리막걸리|수량 1|단가 25,000|합계 25,000|공급가 25,000|할인 1,000|비고 현금(7000) 국민삼성(20000)");
    EXPECT_EQ(line(paid, "DBAdvGrid1", 1), "||||000017|소주|2|2,500|5,000|5,000||0|");
    EXPECT_EQ(test::captioned(paid, "DBAdvGrid1", 6),
              "일자 2012-02-06|영수증번호 2012020300100001|결제수단 반품|결제금액 -27,000|품목코드 "
              "000016|품명 누리막걸리|수량 -1|단가 25,000|합계 -25,000|공급가 -25,000|할인 -1,000|비고 "
              "현금(7000) 국민삼성(20000)");
    Screen& lines = search(ShowSaleInquiryForDayDetailForm);
    EXPECT_EQ(test::column(lines, "DBAdvGrid1", "KIND"),
              QStringList({"정상", "", "", "", "정상", "정상", "반품", "", "", ""}));
    EXPECT_EQ(test::column(lines, "DBAdvGrid1", "SVC").join('|'), "0|0|4,500||0|0|0|0|-4,500|");
    EXPECT_EQ(test::column(lines, "DBAdvGrid1", "POINT_SVC").join('|'), "|||16,000||||||-16,000");
    EXPECT_EQ(test::captioned(lines, "DBAdvGrid1", 0),
              "거래일시 2012-02-03 12:00:00|테이블 테이블 1|인원수 3|구분 정상|품명 누리막걸리|품목코드 "
              "000016|품목대분류 주류·음료|단위 EA|수량 1|단가 25,000|매출금액 24,000|금액 24,000|서비스 "
              "0|할인금액 1,000|총할인금액 3,000|회원코드 A|회원명 김단골|정산(현금) 7,000|정산(카드) "
              "20,000|봉사금액 0|정산(PAYCO) 0|정산(KONA) 0|정산(기타) 0|쿠폰 사용금액 0|미수금액 0|매장명 "
              "강남점|POS명 003|사원명 임은아|카드사 현금|영수증 2012020300100001-I24010200001|마일리지 "
              "생성금액 12");
    EXPECT_EQ(test::captioned(lines, "DBAdvGrid1", 6),
              "거래일시 2012-02-06 18:00:00|테이블 테이블 1|인원수 -3|구분 반품|품명 누리막걸리|품목코드 "
              "000016|품목대분류 주류·음료|단위 EA|수량 -1|단가 25,000|매출금액 -24,000|금액 -24,000|서비스 "
              "0|할인금액 -1,000|총할인금액 -3,000|회원코드 A|회원명 김단골|정산(현금) -7,000|정산(카드) "
              "-20,000|봉사금액 0|정산(PAYCO) 0|정산(KONA) 0|정산(기타) 0|쿠폰 사용금액 0|미수금액 0|매장명 "
              "강남점|POS명 003|사원명 임은아|카드사 현금|영수증 2012020300100001-I24010200001|마일리지 "
              "생성금액 -12|원거래일시 2012-02-03 12:00:00|반품일시 2012-02-06 18:00:00");
}

TEST_F(SalesInFebruary, EachPaymentOfABillIsNamedWithItsAmount)
{
    tenant().script(R"(
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, kic_send_nm, qty, amt) values ('I24010200001', '20120208', 1, 1, '국밥', 1, 21);
        insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, pay_amt, card_type, card_apv_date, cancel_yn)
        select 'I24010200001', '20120208', 1, '2012020800100001-0' || amount, kind, amount, company, approved, 'N'
        from (values ('01', 1, null, '20120208'), ('02', 2, null, null), ('03', 3, null, null), ('04', 4, null, '20120208'), ('04', 5, null, null), ('01', 6, '식권', null))
             p (kind, amount, company, approved))");
    Screen& paid = search(ShowSalePayDetailForm, 8, 8);
    EXPECT_EQ(line(paid, "DBAdvGrid1", 0, {"PAY_TYPE", "PAY_AMT", "MEMO"}),
              "현금/카드/외상/상품권/상품권/현금|21|현금영수증(1) 백업단말기(2) 외상(3) 상품권 현금영수증(4) "
              "상품권(5) 상품권(6)");
}

TEST_F(SalesInFebruary, SoldDishesAreFoundByTheirClass)
{
    Screen& lines = search(ShowSaleInquiryForDayDetailForm);
    const auto sold = [&](const char* box, const char* goodsClass) {
        test::choose(lines, box, goodsClass);
        lines.command(Tool::Refresh);
        return test::column(lines, "DBAdvGrid1", "PROD_NM").join(' ');
    };
    EXPECT_EQ(sold("CbPiCode", "주류·음료"), "누리막걸리 소주 사이다 누리막걸리 소주 누리막걸리 소주 사이다");
    EXPECT_EQ(test::find<QComboBox>(lines, "CbPiCode2")->findText("찌개"), -1); // of another class
    EXPECT_EQ(sold("CbPiCode2", "음료"), "사이다 사이다");
}

TEST_F(SalesInFebruary, WhoTookTheOrdersLeadsToBillsAndTheirDishes)
{
    tenant().exec(
        "update os_order set kic_send_nm = '소주' where sal_ymd = '20120203' and prod_cd = '000016'");
    tenant().exec("insert into os_master (store_idx, sal_ymd, sal_seq, ord_empno, tbl_no, sal_amt) "
                  "values ('I24010200001', '20120205', 1, '0001', '001', 3)"); // not paid yet
    Screen& takers = search(ShowSaleOrdEmpBillForm);
    test::doubleClick(takers, "DBAdvGrid1", 0);
    EXPECT_EQ(test::column(takers, "DBAdvGrid2", "AMTSUM"), QStringList({"27,000", "10,000"}));
    EXPECT_EQ(line(takers, "DBAdvGrid2", 1), "2012-02-03|1001|2012020300200002|10,000");
    test::doubleClick(takers, "DBAdvGrid2", 0);
    EXPECT_EQ(test::column(takers, "DBAdvGrid3", "AMT"), QStringList({"25,000", "5,000", "400", "0", "0"}));
    EXPECT_EQ(line(takers, "DBAdvGrid3", 1), "소주|2|5,000");
    test::click(takers, "ChkAmt");
    takers.command(Tool::Refresh);
    test::doubleClick(takers, "DBAdvGrid1", 0);
    test::doubleClick(takers, "DBAdvGrid2", 0);
    EXPECT_EQ(test::column(takers, "DBAdvGrid3", "KIC_SEND_NM"), QStringList({"사이다", "우렁된장찌개"}));
    takers.findChild<PeriodFilter*>()->setPeriod({2012, 2, 6}, {2012, 2, 6}); // when one was refunded
    takers.command(Tool::Refresh);
    test::doubleClick(takers, "DBAdvGrid1", 0);
    EXPECT_EQ(test::column(takers, "DBAdvGrid2", "AMTSUM"), QStringList());
    test::click(takers, "BtnExcelSub1"); // says nothing
}

} // namespace
