#include "february.h"

#include <QComboBox>
#include <QDateEdit>
#include <QLabel>
#include <QRegularExpression>
#include <QTest>

namespace {

// All bills of this December are alike: 5 that count, 10 with the cancel code 01, 100 with 04, 1,000 of
// another store with the same tills, tables and staff, and 2 of November that were refunded on the 18th.
class SalesInDecember : public SalesInFebruary {
  protected:
    SalesInDecember()
    {
        test::asMaker(R"(
            create temp table december as
            select store, day, seq, clr, case day when '20121130' then '20121218' end as refund
            from (values ('I24010200001', '20121217', 1, 5, null), ('I24010200001', '20121217', 6, 15, '01'),
                         ('I24010200001', '20121217', 16, 115, '04'), ('I24010200001', '20121130', 1, 2, null),
                         ('I24010200002', '20121217', 1, 1000, null)) b (store, day, first, last, clr), generate_series(first, last) seq;
            insert into os_master (store_idx, sal_ymd, sal_seq, clr_cd, sal_dt, upd_dt, tbl_no, pos_no, ord_empno, cal_empno, tot_inwon, sal_amt,
                                   svc, svc_charge, menu_dc, code_dc, point_dc, balance_dc, prom_dc, vat, cash, card, gcard, sikgwon, cre_amt, gc_rep)
            select store, day, seq, clr, day::date + time '12:00', day::date + time '12:30', '001', '001', '0001', '0002', 7, 100000,
                   900, 80, 1000, 200, 30, 4, 5, 9000, 50000, 30000, 6000, 700, 60, 11
            from december;
            insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, kic_send_nm, qty, unit_price, amt, vat,
                                  menu_dc, code_dc, point_dc, balance_dc, prom_dc)
            select store, day, december.seq, 1, prod_cd, prod_l1_cd, prod_nm, 1, 100000, 100000, 9000, 1000, 200, 30, 4, 5
            from december join pi_master on store_idx = store and prod_cd = '000016';
            insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, pay_amt, card_no, card_apv_date, card_type, cancel_yn, allpay_yn, bigo,
                                tbl_no, pos_no, upd_empno, upd_dt)
            select store, day, seq, concat(day, '001', lpad(seq::text, 5, '0'), '-0', kind), '0' || kind, amount, '0101112222', day, company,
                   case when clr is null then 'N' else 'Y' end, case when refund > '' then 'B' end, refund, '001', '001', '0002', day::date + time '12:30'
            from december, (values (1, 1200, null), (2, 30000, '비씨카드')) p (kind, amount, company);
            insert into os_pay (store_idx, sal_ymd, sal_seq, pay_kind, pay_amt, cancel_yn, allpay_yn, tbl_no, pos_no)
            values ('I24010200001', '20121218', 1, '01', 900, 'Z', 'Z', '001', '001');
            insert into cs_received (store_idx, sal_ymd, rcv_amt, cancel_yn, pos_no, upd_empno)
            values ('I24010200001', '20121217', 2100, 'N', '001', '0001'), ('I24010200001', '20121217', 1, 'Y', '001', '0001'),
                   ('I24010200002', '20121217', 2, 'N', '001', '0001');
            insert into rm_master_amt (store_idx, sal_ymd, newsal_ymd, amt, cancel_yn, pos_no, upd_empno)
            values ('I24010200001', '20121217', '20130105', 3200, 'N', '001', '0001'), ('I24010200001', '20121101', '20121218', 4300, 'N', '001', '0001'),
                   ('I24010200001', '20121217', '20121218', 1, 'Y', '001', '0001'), ('I24010200002', '20121217', '20121218', 2, 'N', '001', '0001');
            insert into rm_master (store_idx, sal_ymd, newsal_ymd, tot_amt)
            values ('I24010200001', '20121217', '20130105', 3200), ('I24010200001', '20121101', '20121217', 4300), ('I24010200002', '20121217', '20130105', 7),
                   ('I24010200001', '20121218', '20130105', 55); -- on a day without bills
            insert into os_order_type_data select store, day, seq, '1', '가' from december;
            insert into oc_register (store_idx, sal_ymd, pos_no, reg_seq, oc_gb, sum_gb, tot) select 'I24010200001', '20121217', pos, 2, '2', '2', 1 from unnest('{001,002}'::text[]) pos)");
        addTwinOfSales();
    }
};

// What one of them adds to the figure of each caption; others count no bills.
const std::map<QString, int> ofBill{
    {"건수", 1},         {"매출건수", 1},       {"영수건수", 1},  {"총건수", 1},       {"일반건수", 1},
    {"총주문건수", 1},   {"객수", 7},           {"고객수", 7},    {"총매출", 100980},  {"매출합계", 98761},
    {"판매금액", 98761}, {"총판매금액", 98761}, {"12월", 98761},  {"일반매출", 98761}, {"로열티", 98761},
    {"매출금액", 98761}, {"순매출", 89761},     {"부가세", 9000}, {"현금", 50000},     {"현금매출", 50000},
    {"카드", 30000},     {"카드매출", 30000},   {"상품권", 6700}, {"상품권환불", 11},  {"외상", 60},
    {"할인", 1200},      {"포인트할인", 30},    {"P할인", 30},    {"봉사료", 80},      {"서비스", 900},
    {"소득공제", 1200},  {"현금일반", 48800},   {"예치금", 4},    {"프로모션할인", 5}, {"결제금액", 31200}};
const std::map<QString, QString> besideBills{
    {"외상수금", "2,100"},  {"예약금", "3,200"},    {"선수금", "4,300"}, {"매출취소", "3,432,000"},
    {"영수단가", "98,761"}, {"매출단가", "98,761"}, {"객단가", "14,109"}};

struct Window {
    void (*show)();
    const char* grid;
    int line, bills;
    std::map<QString, QString> others = {};
    bool isDetail = false;
};
const Window windows[]{
    {ShowSaleInquiryForPeriodForm, "DBAdvGrid1", total, 3, {{"객단가", "14,250"}, {"상품권 환불", "33"}}},
    {ShowSaleInquiryForPeriodForm,
     "DBAdvGrid2",
     total,
     13,
     {{"상품권", "78,000"},
      {"환불", "165"},
      {"매출단가", "99,750"},
      {"객단가", "14,250"},
      {"소득공제", "3,600"},
      {"현금일반", "646,400"},
      {"매출취소", "0"}},
     true},
    {ShowSaleInquiryForPeriod1Form, "DBAdvGrid1", total, 3, {{"현금", "149,967"}, {"상품권", "20,133"}}},
    {ShowSaleInquiryForPeriod3Form, "DBAdvGrid1", total, 3},
    {ShowSaleInquiryForTodayForm, "DBAdvGrid1", total, -2},
    {ShowSaleInquiryForTodayForm, "DBAdvGrid2", total, -2, {{"상품권", "-12,000"}}, true},
    {ShowSaleDeliveryInquiryForm, "DBAdvGrid1", total, 3},
    {ShowSaleDeliveryInquiryForm,
     "DBAdvGrid2",
     total,
     13,
     {{"매출합계", "1,284,998"}, {"순매출", "1,167,998"}, {"일반매출", "1,283,958"}},
     true},
    {ShowSearchSaleForDayForm, "AdvStringGrid9", secondTotal, 13},
    {ShowSearchSaleForDayCompareToBrandForm, "GridBrand", total, 1013},
    {ShowSearchSaleForDayCompareToBrandForm, "GridStore", total, 13},
    {ShowSearchSaleForMonthForm, "DBAdvGrid1", 11, 13, {{"영업 일", "1"}, {"일 평균 매출", "1,300,000"}}},
    {ShowSearchSaleForMonthPosForm, "DBAdvGrid1", 11, 13},
    {ShowSearchSaleForTopMForm, "DBAdvGrid1", 0, 1000},
    {ShowSearchSaleForTopMForm, "DBAdvGrid2", 0, 13},
    {ShowSaleInquiryForStoreMonthForm, "AdvStringGrid8", total, 13},
    {ShowSaleInquiryForWeek2Form, "AdvStringGrid8", total, 13},
    {ShowSaleInquiryForPeriod2Form, "AdvGridWorkbook1", total, 3},
    {ShowSaleSearchPosForm, "AdvStringGrid6", total, 13},
    {ShowSaleOrdEmpForm, "AdvStringGrid6", total, 13, {{"매출취소", "3,120,000"}}},
    {ShowSaleCalEmpForm,
     "AdvStringGrid6",
     total,
     13,
     {{"매출취소", "3,120,000"}, {"외상수금", "0"}, {"예약금", "0"}, {"선수금", "0"}}},
    {ShowSaleOrderTypePaymentForm,
     "AdvStringGrid6",
     total,
     13,
     {{"매출취소", "3,120,000"}, {"매출합계", "1,284,010"}, {"순매출", "1,167,010"}}},
    {ShowSaleOrderTypeGoodsForm, "AdvStringGrid8", total, 13, {{"합계", "1,284,010"}}},
    {ShowSaleInquiryForComparisonPeriodForm,
     "AdvStringGrid6",
     total,
     13,
     {{"현금비율", "50.63 %"}, {"카드비율", "30.38 %"}, {"상품권비율", "6.78 %"}, {"외상비율", "0.06 %"}}},
    {ShowSaleInquiryForTimeForm, "AdvStringGrid5", 23, 13, {{"매출단가", "0"}}},
    {ShowSaleInquiryForTableForm, "AdvStringGrid6", total, 13},
    {ShowSaleOrdEmpBillForm, "DBAdvGrid1", total, 13},
    {ShowSalePayDetailForm,
     "DBAdvGrid1",
     total,
     3,
     {{"합계", "300,000"}, {"공급가", "273,000"}, {"할인", "3,717"}}},
    {ShowSaleInquiryForDayDetailForm,
     "DBAdvGrid1",
     total,
     13,
     {{"서비스", "0"},
      {"수량", "13"},
      {"금액", "1,166,893"},
      {"할인금액", "15,717"},
      {"총할인금액", "15,717"},
      {"정산(현금)", "650,000"},
      {"정산(카드)", "390,000"},
      {"정산(PAYCO)", "78,000"},
      {"정산(기타)", "780"},
      {"봉사금액", "1,040"},
      {"마일리지 사용금액", "390"}}},
    {ShowSaleStateListForm,
     "DBAdvGrid2",
     0,
     3,
     {{"매출합계", "296,310"},
      {"순매출", "269,310"},
      {"현금", "149,967"},
      {"상품권", "18,033"},
      {"환불", "33"}}}};

TEST_F(SalesInDecember, EveryWindowGivesTheSameFigures)
{
    std::unique_ptr<Screen> screen;
    void (*opened)() = nullptr;
    int known = 0;
    for (const auto& window : windows) {
        if (std::exchange(opened, window.show) != window.show)
            screen.reset(&search(window.show, {2012, 12, 1}, {2012, 12, 18}));
        const Screen& shown = window.isDetail ? detailOf(*screen) : *screen;
        std::map<QString, QString> expected = window.others;
        expected.insert(besideBills.begin(), besideBills.end());
        for (const auto& [caption, amount] : ofBill)
            expected.try_emplace(caption, grid::Money.text(db::Decimal(window.bills * amount)));
        for (const auto& [caption, text] : figuresOf(shown, window.grid, window.line)) {
            if (!expected.contains(caption)) continue;
            EXPECT_EQ(text, expected[caption])
                << shown.objectName().toStdString() << ' ' << caption.toStdString();
            ++known;
        }
    }
    EXPECT_EQ(known, 306);
}

TEST_F(SalesInFebruary, ARefundCountsOnItsOwnDay)
{
    Screen& days = search(ShowSearchSaleForDayForm);
    EXPECT_EQ(test::gridOf(days, "AdvStringGrid9").lineCount(), 29);
    EXPECT_EQ(line(days, "AdvStringGrid9", 2), "2012-02-03|금요일|37,000|35,200|2|18,500|4|9,250");
    EXPECT_EQ(line(days, "AdvStringGrid9", 5), "2012-02-06|월요일|-7,000|-7,000|0|0|-1|7,000");
    EXPECT_TRUE(test::barsOf(days, "DBChart1").startsWith("매출합계 0 0 37000 0 0 -7000 0"));
    EXPECT_EQ(test::captioned(search(ShowSaleInquiryForWeek2Form), "AdvStringGrid8", 0),
              "매장명 강남점|일 0|월 -7,000|화 0|수 0|목 0|금 37,000|토 0|매출합계 30,000");
    EXPECT_EQ(line(search(ShowSaleInquiryForPeriod2Form), "AdvGridWorkbook1", 2),
              "3||20120203|금|2|37,000|2|37,000");
    Screen& ranking = search(ShowSearchSaleForTopForm, 4, 10);
    EXPECT_EQ(line(ranking, "DBAdvGrid2", 0), "1|강남점|-7,000");
    for (const char* chart : {"DBChart1", "DBChart3"})
        EXPECT_EQ(test::barsOf(ranking, chart), "매출합계 -7000");
    EXPECT_EQ(line(search(ShowSaleInquiryForTableForm, 6, 6), "AdvStringGrid6", 0, {"LABEL", "CNT"}),
              "TABLE 테이블 1|-1");
    EXPECT_EQ(line(search(ShowSaleInquiryForDayDetailForm, 6, 6), "DBAdvGrid1", total, {"AMTSUM"}), "-9,000");
}

TEST_F(SalesInFebruary, ABillIsRefundedOnceHoweverManyDaysThatTakes)
{
    tenant().exec("insert into os_pay (store_idx, sal_ymd, sal_seq, cancel_yn, allpay_yn, bigo) "
                  "values ('I24010200001', '20120203', 1, 'N', 'B', '20120207')");
    Screen& days = search(ShowSearchSaleForDayForm);
    EXPECT_EQ(line(days, "AdvStringGrid9", secondTotal, {"AMTSUM"}), "30,000");
}

TEST_F(SalesInFebruary, ARefundThatIsAloneInItsMonthCountsNowhere)
{
    tenant().exec("insert into os_pay (store_idx, sal_ymd, sal_seq, cancel_yn, allpay_yn, bigo) "
                  "values ('I24010200001', '20120203', 2, 'N', 'B', '20120301')");
    EXPECT_EQ(line(search(ShowSaleInquiryForStoreMonthForm), "AdvStringGrid8", 0, {"AMTSUM@02", "AMTSUM@03"}),
              "30,000|0");
}

TEST_F(SalesInFebruary, DaysOfAMonthHaveTheirAverage)
{
    Screen& days = search(ShowSearchSaleForDayForm);
    EXPECT_EQ(line(days, "AdvStringGrid9", total), "||1,034|972|0|638|0|560");
    const Screen& brand = search(ShowSearchSaleForDayCompareToBrandForm);
    for (const char* grid : {"GridBrand", "GridStore"}) {
        EXPECT_TRUE(line(brand, grid, secondTotal).endsWith("||1,034|972|0|638|0|560"));
        EXPECT_EQ(test::gridOf(brand, grid).model().footerLabel(1), "총평균");
    }
}

TEST_F(SalesInFebruary, BillsCountInTheirHourAndInItsBand)
{
    const Screen& hours = search(ShowSaleInquiryForTimeForm);
    const QString figures =
        "|시간대별매출 매출합계 30,000|시간대별매출 순매출 28,200|시간대별매출 부가세 1,800"
        "|시간대별매출 매출건수 2|시간대별매출 매출단가 15,000|시간대별매출 객수 3"
        "|시간대별매출 고객단가 10,000|시간대별매출 회전율 3.8%|시간대별매출 비율 100.0%";
    EXPECT_EQ(test::captioned(hours, "AdvStringGrid5", 6),
              "판매시간 12:00~13:00" + figures +
                  "|누적매출 매출합계 30,000|누적매출 순매출 28,200|누적매출 부가세 1,800|누적매출 매출건수 2"
                  "|누적매출 객수 3|누적매출 비율 100.0%");
    for (const auto& [band, name] : {std::pair(24, "런치"), {27, "합계"}})
        EXPECT_EQ(test::captioned(hours, "AdvStringGrid5", band), "판매시간 " + (name + figures));
}

TEST_F(SalesInFebruary, EachTillHasItsColumns)
{
    EXPECT_EQ(test::captioned(search(ShowSearchSaleForMonthPosForm), "DBAdvGrid2", 1),
              "매출년월 2012-02|POS-001 매출합계 20,000|POS-001 순매출 19,100|POS-001 영수건수 1|POS-001 "
              "부가세 900|POS-001 고객수 2|POS-002 매출합계 10,000|POS-002 순매출 9,100|POS-002 영수건수 "
              "1|POS-002 부가세 900|POS-002 고객수 1");
}

TEST_F(SalesInFebruary, NoFiguresStayUnderTheNameOfAnotherStore)
{
    search(ShowSaleInquiryForWeek2Form);
    test::type(*screen, "OptionStore", "분당");
    EXPECT_EQ(line(*screen, "AdvStringGrid8", 0), "missing");
}

TEST_F(SalesInFebruary, ARankingOfADayHasThatDayAlone)
{
    EXPECT_EQ(line(search(ShowSearchSaleForTopDForm, 4, 7), "DBAdvGrid1", 0), "missing");
}

TEST_F(SalesInFebruary, TablesHaveWhatWasCancelledAndPaidLater)
{
    Screen& tables = search(ShowSaleInquiryForTableForm, 3, 3);
    const QByteArrayList besideBills{"LABEL", "CNT", "SALCLR", "CRE_RCV"};
    EXPECT_EQ(line(tables, "AdvStringGrid6", 0, besideBills), "TABLE 배달 1|1|7,000|4,000");
    EXPECT_EQ(line(tables, "AdvStringGrid6", 1, besideBills), "TABLE 테이블 1|1|0|0");
}

TEST_F(SalesInFebruary, TheCalendarAddsUpItsMonth)
{
    EXPECT_TRUE(test::find<QLabel>(search(ShowSaleInquiryForMonthForm), "Label6")
                    ->text()
                    .contains(QRegularExpression("매출: 37,000.*현금: 7,000.*카드: 30,000.*외상: 0")));
    Screen& calendar = search(ShowSaleInquiryForDeliveryForm);
    const auto third = [&] { return test::find<QLabel>(calendar, "Label6")->text(); };
    EXPECT_TRUE(third().contains(QRegularExpression("일반: 27,000.*배달: 10,000.*합계: 37,000")));
    test::choose(calendar, "OptionBrand", "달보드레분식");
    EXPECT_FALSE(third().contains("000"));
}

TEST_F(SalesInFebruary, TheComparedPeriodHasItsOwnFigures)
{
    Screen& comparison = openBeside(ShowSaleInquiryForComparisonPeriodForm);
    comparison.findChild<StoreFilter*>()->setStore("I24010200001", "강남점");
    const auto periods = comparison.findChildren<PeriodFilter*>();
    periods[0]->setPeriod({2012, 2, 6}, {2012, 2, 7});
    periods[1]->setPeriod({2012, 2, 3}, {2012, 2, 5});
    tenant().exec("insert into cs_received (store_idx, sal_ymd, rcv_amt, cancel_yn) "
                  "values ('I24010200001', '20120206', 600, 'N')");
    comparison.command(Tool::Refresh);
    EXPECT_EQ(line(comparison, "AdvStringGrid6", 1), "매출합계|-7,000|37,000|-118.92 %");
    EXPECT_EQ(line(comparison, "AdvStringGrid6", 7), "외상수금|600|4,000|-85.00 %");
    EXPECT_EQ(line(comparison, "AdvStringGrid6", 22), "매출취소|0|7,000|-100.00 %");
    EXPECT_EQ(test::barsOf(comparison, "Chart1"),
              "조회기간 -7000 -20000 20000 0 -7000 0 대비기간 7000 30000 0 0 37000 7000");
}

TEST_F(SalesInFebruary, WeeksRunFromSundayToSaturday)
{
    ShowSaleInquiryForWeekdayForm();
    Screen& screen = *Workspace::instance().screens().last();
    QTest::keyClicks(test::find(screen, "OptionStartDate"), "20120208");
    QTest::keyClicks(test::find(screen, "OptionStartDate1"), "20120204");
    EXPECT_EQ(test::find<QDateEdit>(screen, "OptionEndDate")->date(), QDate(2012, 2, 11));
    test::click(screen, "BtnOpen");
    EXPECT_EQ(test::captioned(screen, "AdvStringGrid6", 1),
              "요일 월요일|조회기간 매출합계 -7,000|조회기간 부가세 0|조회기간 영수건 0|조회기간 영수단가 "
              "0|조회기간 고객수 -1|조회기간 객단가 7,000|대비기간 매출합계 0|대비기간 부가세 0|대비기간 "
              "영수건 0|대비기간 영수단가 0|대비기간 고객수 0|대비기간 객단가 0|신장율 0.00 %");
    EXPECT_EQ(test::captioned(screen, "AdvStringGrid6", 5),
              "요일 금요일|조회기간 매출합계 0|조회기간 부가세 0|조회기간 영수건 0|조회기간 영수단가 "
              "0|조회기간 고객수 0|조회기간 객단가 0|대비기간 매출합계 37,000|대비기간 부가세 1,800|대비기간 "
              "영수건 2|대비기간 영수단가 18,500|대비기간 고객수 4|대비기간 객단가 9,250|신장율 -100.00 %");
    EXPECT_EQ(test::captioned(screen, "AdvStringGrid6", total),
              "조회기간 매출합계 -1,000|조회기간 부가세 0|조회기간 영수건 0|조회기간 영수단가 0|조회기간 "
              "고객수 0|조회기간 객단가 1,000|대비기간 매출합계 5,286|대비기간 부가세 257|대비기간 영수건 "
              "0|대비기간 영수단가 2,643|대비기간 고객수 1|대비기간 객단가 1,321|신장율 -118.92 %");
    EXPECT_EQ(line(screen, "AdvStringGrid6", secondTotal),
              "|-7,000|0|0|0|-1|7,000|37,000|1,800|2|18,500|4|9,250|-118.92 %");
    EXPECT_EQ(test::barsOf(screen, "Chart1"), "조회기간 0 -7000 0 0 0 0 0 대비기간 0 0 0 0 0 37000 0");
}

TEST_F(SalesInFebruary, CardsAreSplitByCompany)
{
    Screen& month = search(ShowSaleInquiryForPeriod1Form);
    EXPECT_EQ(test::captioned(month, "AdvStringGrid9", 0),
              "카드사명 국민삼성|승인정보(A) 일시불 0|승인정보(A) 할부 20,000|승인정보(A) 건수 1|취소정보(B) "
              "일시불 0|취소정보(B) 할부 20,000|취소정보(B) 건수 1|합계(A-B) 일시불 0|합계(A-B) 할부 "
              "0|합계(A-B) 건수 0|승인계 0");
    EXPECT_EQ(test::captioned(month, "AdvStringGrid9", 1),
              "카드사명 백업단말기|승인정보(A) 일시불 17,000|승인정보(A) 할부 0|승인정보(A) 건수 "
              "1|취소정보(B) 일시불 7,000|취소정보(B) 할부 0|취소정보(B) 건수 1|합계(A-B) 일시불 "
              "10,000|합계(A-B) 할부 0|합계(A-B) 건수 0|승인계 10,000");
    EXPECT_EQ(line(month, "DBAdvGrid1", 0, {"CARD", "CASH", "GCARD"}), "10,000|-500|20,500");
    EXPECT_EQ(line(search(ShowSaleInquiryForToday1Form, 6, 6), "AdvStringGrid9", total,
                   {"APPROVED_INSTALMENT", "NET_AMT"}),
              "0|-20,000");
}

// A bill of another cancel code counts only behind the lists.
TEST_F(SalesInFebruary, ElectronicGiftCardsLeaveTheCertificates)
{
    tenant().script(R"(
        insert into os_master (store_idx, sal_ymd, sal_seq, clr_cd) values ('I24010200001', '20120206', 5, '01');
        insert into os_associates (store_idx, sal_ymd, sal_seq, type, use_point, cancel_yn)
        values ('I24010200001', '20120206', 5, '91', 70, 'N'), ('I24010200001', '20120206', 5, '74', 8, 'N'))");
    Screen& today = search(ShowSaleInquiryForToday4Form, 6, 6);
    EXPECT_EQ(line(today, "DBAdvGrid1", 0, {"GCARD", "GIFT_CARD_USE_AMT"}), "6,000|14,000");
    const QByteArrayList fields{"GCARD", "GIFT_CARD_USE_AMT", "GIFT_CARD_REF_AMT"};
    EXPECT_EQ(line(detailOf(today), "DBAdvGrid2", 0, fields), "5,000|15,000|300");
    Screen& period = search(ShowSaleInquiryForPeriod4Form, 6, 6);
    EXPECT_EQ(line(period, "DBAdvGrid1", 0, fields), "6,000|14,000|250");
    EXPECT_EQ(line(detailOf(period), "DBAdvGrid2", 0, fields), "5,930|14,070|258");
}

TEST_F(SalesInFebruary, OrderTypesHaveTheirOwnFigures)
{
    Screen& payments = search(ShowSaleOrderTypePaymentForm, 3, 3);
    EXPECT_EQ(test::gridOf(payments, "AdvStringGrid6").lineCount(), 17);
    EXPECT_EQ(line(payments, "AdvStringGrid6", 1), "매출합계|29,000|10,000|39,000");
    EXPECT_EQ(line(payments, "AdvStringGrid6", 2), "순매출|28,100|9,100|37,200") << "before promotions";
    EXPECT_EQ(line(payments, "AdvStringGrid6", 7), "외상수금|4,000|0|4,000");
    EXPECT_EQ(line(payments, "AdvStringGrid6", 16), "매출취소|7,000|0|7,000");
    EXPECT_EQ(line(search(ShowSaleOrderTypeGoodsForm, 3, 3), "AdvStringGrid8", total,
                   {"AMOUNT@가", "AMOUNT@나", "AMOUNT"}),
              "29,000|10,000|39,000");
}

TEST_F(SalesInFebruary, OrderTypesInUseListTheDishesOfAClass)
{
    Screen& goods = search(ShowSaleOrderTypeGoodsForm);
    EXPECT_EQ(line(goods, "AdvStringGrid8", total), "|0|10,000|0|0|0|10,000"); // without a type that is gone
    EXPECT_FALSE(test::column(goods, "AdvStringGrid8", "PROD_NM").contains("공란"));
    test::choose(goods, "CbPiCode", "포장상품");
    goods.command(Tool::Refresh);
    EXPECT_EQ(test::column(goods, "AdvStringGrid8", "PROD_NM").join('|'),
              "제철나물 한봉|포기김치 1kg|햅쌀 4kg");
}

TEST_F(SalesInFebruary, DeliveriesStandBesideTheHallAndKeepPromotionsDayByDay)
{
    tenant().exec("update os_master set prom_dc = 400 where sal_ymd = '20120203' and tbl_no = '1001'");
    Screen& stores = search(ShowSaleDeliveryInquiryForm, 3, 3);
    EXPECT_EQ(test::captioned(stores, "DBAdvGrid1", 0),
              "매장명 강남점|총건수 2|총매출 40,000|매출합계 36,600|순매출 34,800|부가세 1,800|배달건수 "
              "1|배달매출 9,600|배달 구성비(%) 26.23|일반건수 1|일반매출 27,000|일반 구성비(%) 73.77");
    Screen& days = detailOf(stores);
    EXPECT_EQ(test::captioned(days, "DBAdvGrid2", 0),
              "날짜 2012-02-03|총건수 2|총매출 40,000|매출합계 39,000|순매출 37,200|부가세 1,800|배달건수 "
              "1|배달매출 10,000|배달 구성비(%) 25.64|일반건수 1|일반매출 29,000|일반 구성비(%) 74.36");
    tenant().exec("update os_master set vat = null where sal_ymd = '20120203'"); // tax-free
    days.command(Tool::Refresh);
    EXPECT_EQ(test::captioned(days, "DBAdvGrid2", 0),
              "날짜 2012-02-03|총건수 2|총매출 40,000|매출합계 39,000|순매출 39,000|부가세 0|배달건수 "
              "1|배달매출 10,000|배달 구성비(%) 25.64|일반건수 1|일반매출 29,000|일반 구성비(%) 74.36");
}

TEST_F(SalesInFebruary, DebtsCountAtTheTillThatCollectedThem)
{
    EXPECT_EQ(line(search(ShowSaleSearchPosForm), "AdvStringGrid6", 7), "외상수금|0|4,000|4,000");
}

TEST_F(SalesInFebruary, DriversHaveTheDeliveriesThatTheyMade)
{
    // Of another driver's calls one was made, one was cancelled, one never arrived, and one was to the hall.
    tenant().script(R"(
        insert into os_master (store_idx, sal_ymd, sal_seq, tbl_no, sal_amt, clr_cd)
        values ('I24010200001', '20120207', 2, '1001', 500, null), ('I24010200001', '20120207', 3, '1002', 60, '04'), ('I24010200001', '20120207', 4, '1003', 900, null);
        insert into os_pay (store_idx, sal_ymd, sal_seq, pay_amt, cancel_yn) values ('I24010200001', '20120207', 3, 60, 'Y'), ('I24010200001', '20120207', 4, 8, 'Y');
        insert into di_calllist values ('I24010200001', '20120207', 2, '0002', '0003', 'Y'), ('I24010200001', '20120207', 3, '0002', '0001', 'Y'),
                                       ('I24010200001', '20120207', 4, '0002', '0001', 'Y'), ('I24010200001', '20120206', 1, '0002', '0003', 'Y'), ('I24010200001', '20120207', 2, '0001', '0003', 'N'))");
    Screen& drivers = search(ShowSaleCallForm);
    EXPECT_EQ(line(drivers, "AdvStringGrid6", 1), "매출합계|10,000|500|10,500");
    EXPECT_EQ(line(drivers, "AdvStringGrid6", 16), "매출취소|7,000|60|7,060");
}

TEST_F(SalesInFebruary, ASearchNeverWaitsForATill)
{
    const auto till = login.database.session();
    Screen& screen = search(ShowSaleInquiryForPeriodForm);
    db::Transaction selling(*till);
    till->exec("insert into os_master (store_idx, sal_ymd, sal_seq, sal_amt) values ('I24010200001', "
               "'20120207', 1, 500)");
    screen.command(Tool::Refresh);
    EXPECT_EQ(line(screen, "DBAdvGrid1", 0, {"AMTSUM"}), "30,000");
    selling.commit();
    screen.command(Tool::Refresh);
    EXPECT_EQ(line(screen, "DBAdvGrid1", 0, {"AMTSUM"}), "30,500");
}

} // namespace
