#include "common/dm.h"
#include "platform/folders.h"
#include "platform/office/reader.h"
#include "sales/days/screens.h"
#include "sales/days/U_SaleStateList.h"
#include "screen/reports/report.h"
#include "subjects/store_filter.h"
#include "support/chain.h"
#include "support/libreoffice.h"
#include "support/report.h"
#include "support/sheet.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QComboBox>
#include <QDateEdit>
#include <QLabel>
#include <QPlainTextEdit>
#include <QRegularExpression>
#include <QTest>

// 강남점 in February 2012, which begins on a Wednesday:
//   3rd   bill 1   30,000 less 1,000 and a promotion of 2,000; cash and card; refunded on the 6th
//         bill 2   10,000 by card, a delivery; a cancelled bill of 7,000 has the same number
//   6th   bill 1   20,000 in certificates, 15,000 of them electronic, and 500 given back
class February : public test::OneScreen<> {
  protected:
    February()
    {
        test::asMaker(R"(
            insert into os_master (store_idx, sal_ymd, sal_seq, sal_dt, upd_dt, tbl_no, pos_no, ord_empno, cal_empno, tot_inwon, sal_amt,
                                   svc, svc_charge, menu_dc, code_dc, point_dc, prom_dc, vat, cash, card, gcard, sikgwon, cre_amt, gc_rep, clr_cd)
            select 'I24010200001', day, seq, day::date + time '12:00', day::date + time '12:30', tbl, pos, case day when '20120206' then '0003' else '0001' end, '0002', guests, amt,
                   0, 0, dc, null, null, prom, 900, cash, card, gcard, 0, 0, change, clr
            from (values ('20120203', 1, '001', '001', 3, 30000, 1000, 2000, 7000, 20000, 0, 0, null),
                         ('20120203', 2, '1001', '002', 1, 10000, 0, null, 0, 10000, 0, 0, null),
                         ('20120203', 2, '1001', '002', 1, 7000, 0, null, 0, 7000, 0, 0, '04'),
                         ('20120206', 1, '002', '001', 2, 20000, 0, null, 0, 0, 20000, 500, null))
                 b (day, seq, tbl, pos, guests, amt, dc, prom, cash, card, gcard, change, clr);
            insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, pay_amt, card_type, card_month, cancel_yn, allpay_yn, bigo,
                                tbl_no, pos_no, upd_dt, card_apv_no, upd_empno)
            select 'I24010200001', p.*, case when card_type is not null then '30012345' end, '0002' from (values
                ('20120203', 1, '2012020300100001-01', '01', 7000, null, null, 'N', 'B', '20120206', '001', '001', '2012-02-03 12:30:00'),
                ('20120203', 1, '2012020300100001-02', '02', 20000, '국민삼성', '3', 'N', 'B', '20120206', '001', '001', '2012-02-03 12:31:00'),
                ('20120206', 9, '2012020300100001-02', '02', 20000, null, null, 'Z', 'Z', null, '001', '001', '2012-02-06 18:00:00'),
                ('20120210', 9, '2012020900100001-01', '02', 1, null, null, 'Z', 'Z', null, '001', '001', '2012-02-10 18:00:00'),
                ('20120203', 2, '2012020300200002-01', '02', 7000, null, '0', 'Y', null, null, '1001', '002', '2012-02-03 12:29:00'),
                ('20120203', 2, '2012020300200002-02', '02', 10000, null, null, 'N', null, null, '1001', '002', '2012-02-03 12:30:00'),
                ('20120206', 1, '2012020600100001-01', '04', 20000, null, null, 'N', null, null, '002', '001', '2012-02-06 12:30:00'))
                p (day, bill, no, kind, amt, card_type, card_month, cancel, allpay, bigo, tbl, pos, paid);
            insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, prod_l2_cd, kic_send_nm, qty, unit_price, amt, vat,
                                  menu_dc, clr_cd, ord_gb, svc_cd, pos_no)
            select store_idx, day, bill, line, prod_cd, prod_l1_cd, prod_l2_cd, prod_nm, qty, price, case when svc is null then qty * price else 0 end, null,
                   dc, clr, case when svc is not null then 'S' when bill = 2 then 'T' end, svc, '003'
            from (values ('20120203', 1, 1, '000016', 1, 25000, 1000, null, null), ('20120203', 1, 2, '000017', 2, 2500, null, null, null),
                         ('20120203', 1, 3, '000018', 1, 3000, null, '04', null), ('20120203', 1, 4, '000018', 1, 400, null, '01', null),
                         ('20120203', 1, 5, '000019', 3, 1500, null, null, '01'), ('20120203', 1, 6, '000001', 2, 8000, null, null, '02'),
                         ('20120203', 2, 1, '000016', 1, 10000, null, null, null), ('20120206', 1, 1, '000017', 1, 20000, null, null, null))
                 l (day, bill, line, prod_cd, qty, price, dc, clr, svc)
            join pi_master using (prod_cd) where store_idx = 'I24010200001';
            insert into pi_master (store_idx, prod_cd, prod_nm, prod_l1_cd) values ('I24010200001', '900009', '공란', '0001');
            insert into ss_master (store_idx, pos_no) values ('I24010200002', '007');
            insert into ms_point_detail (store_idx, sal_ymd, sal_seq, cash_point, grade_point) values ('I24010200001', '20120203', 1, 5, 7), ('I24010200001', '20120203', 2, 100, 0);
            insert into os_associates (store_idx, sal_ymd, sal_seq, type, use_point, cancel_yn)
            values ('I24010200001', '20120206', 1, '91', 15000, 'N'), ('I24010200001', '20120206', 1, '91', 999, 'Y'),
                   ('I24010200001', '20120206', 1, '74', 300, 'N'), ('I24010200001', '20120203', 1, '91', 1000, 'N'), ('I24010200001', '20120203', 1, '74', 50, 'N');
            update os_master set cust_cd = 'A' where store_idx = 'I24010200001' and sal_ymd = '20120203' and sal_seq = 1;
            insert into ms_master (store_idx, cust_cd, cust_nm) values ('I24010200001', 'A', '김단골'), ('I24010200002', 'A', '남의 손님');
            update os_pay set card_no = '01012345678', card_month = '0' where store_idx = 'I24010200001' and sal_ymd = '20120203' and pay_kind = '01';
            update os_pay set bigo = 'Order_Pick' where store_idx = 'I24010200001' and sal_ymd = '20120206' and sal_seq = 1;
            insert into os_giftpay (store_idx, sal_ymd, sal_seq, gift_num, gift_nm, qty, totamt, cancel_yn, etcnum)
            values ('I24010200001', '20120206', 1, '1', '외식상품권', 2, 20000, 'N', '01'), ('I24010200001', '20120206', 1, '2', '취소한 것', 1, 9, 'Y', '01');
            insert into os_giftpay (store_idx, sal_ymd, sal_seq, gift_num, gift_nm, qty, totamt, cancel_yn, etcnum, clr_cd)
            values ('I24010200001', '20120206', 1, '3', '물린 것', 1, 8, 'N', '01', '04'), ('I24010200001', '20120206', 1, '4', '다른 결제', 1, 7, 'N', '02', null);
            update ti_master set tbl_nm = '홀' where store_idx = 'I24010200002' and tbl_no = '001';
            insert into os_smart_header values ('I24010200001', '20120206', 1, '1', '배달의민족'), ('I24010200001', '20120206', 2, '2', '요기요'),
                                               ('I24010200001', '20120203', 1, '2', '요기요'), ('I24010200002', '20120206', 1, '2', '요기요');
            insert into di_calllist values ('I24010200001', '20120203', 2, null, '0003', 'Y'), ('I24010200001', '20120203', 2, null, '0003', 'Y'),
                                           ('I24010200001', '20120203', 2, '0002', '0000', 'Y'), ('I24010200001', '20120203', 2, '0001', '0003', 'N');
            insert into os_order_type_info values ('I24010200001', '가'), ('I24010200001', '나'), ('I24010200002', '다');
            insert into os_order_type_data values ('I24010200001', '20120203', 1, '1', '가'), ('I24010200001', '20120203', 2, '2', '나'),
                                                  ('I24010200001', '20120203', 1, '2', '나'), ('I24010200001', '20120203', 2, '2', '나'),
                                                  ('I24010200001', '20120206', 1, '3', '다'); -- a type that is gone
            insert into cs_received (store_idx, sal_ymd, rcv_amt, cancel_yn, pos_no, upd_empno)
            values ('I24010200001', '20120203', 4000, 'N', '002', '0001');
            insert into oc_register (store_idx, sal_ymd, pos_no, reg_seq, oc_gb, sum_gb, open_dt, close_dt, cancel_yn, tot, vat, dc, point_dc, svc, gc_rep)
            select 'I24010200001', '20120206', pos, seq, act, kind, '2012-02-06 09:00:00', '2012-02-06 ' || closed, cancelled,
                   case kind when '1' then seq else tot end, 100, 10, 2, 1, 500
            from (values ('2', '002', 3, '23:10:00', 'N', 1000), ('2', '001', 2, '21:00:00', 'N', 2000), ('2', '001', 3, '22:00:00', 'N', 3000),
                         ('2', '001', 4, '23:50:00', 'Y', 4000), ('3', '001', 2, '23:40:00', 'N', 5000)) c (act, pos, seq, closed, cancelled, tot),
                 unnest('{1,2}'::text[]) kind)");
        test::addTwinOfSales(login.database);
    }
    ~February() override { EXPECT_EQ(messages.texts, QStringList()); }

    // Searched for 강남점 from one day to another; windows of one day take the last.
    Screen& search(void (*show)(), const QDate& first, const QDate& last)
    {
        Screen& screen = openBeside(show);
        for (auto* store : screen.findChildren<StoreFilter*>())
            store->setStore("I24010200001", "강남점");
        for (auto* period : screen.findChildren<PeriodFilter*>())
            period->setPeriod(first, last);
        for (auto* day : screen.findChildren<DayFilter*>())
            day->setDay(last);
        for (auto* month : screen.findChildren<MonthFilter*>())
            month->setMonth(first);
        screen.command(Tool::Refresh);
        return screen;
    }
    Screen& search(void (*show)(), int first = 1, int last = 29)
    {
        return search(show, {2012, 2, first}, {2012, 2, last});
    }
    // The cells of a line, or of a row of totals, with '|' between them.
    static QString line(const QWidget& screen, const char* grid, int line, const QByteArrayList& fields = {})
    {
        const grid::Model& model = test::gridOf(screen, grid).model();
        QStringList cells;
        for (int i = 0; i < (fields.isEmpty() ? model.columnCount() : fields.size()); ++i) {
            const int column = fields.isEmpty() ? i : model.columnOf(fields[i]);
            if (column < 0 || line >= model.rowCount()) return "missing";
            cells += line < 0 ? model.footerText(column, -line - 1) : model.text(line, column);
        }
        return cells.join('|');
    }
    static constexpr int total = -1, secondTotal = -2;
    static std::string receiptOf(const Screen& bills, int line)
    {
        QString text;
        test::whenDialogOpens([&](QWidget& dialog) {
            text = test::find<QPlainTextEdit>(dialog, "Memo1")->toPlainText().simplified();
            test::click(dialog, "bsSkinButton2");
        });
        test::doubleClick(bills, "DBAdvGrid2", line);
        return text.toStdString();
    }
    static Screen& detailOf(Screen& screen, int line = 0)
    {
        test::doubleClick(screen, "DBAdvGrid1", line);
        Screen& detail = *screen.findChildren<Screen*>().last();
        EXPECT_TRUE(detail.isVisible());
        return detail;
    }
    QStringList said()
    {
        const QStringList texts = messages.texts;
        messages.texts.clear();
        return texts;
    }
};

// By caption: what a line has, or where captions stand on the left, what is beside them.
static std::map<QString, QString> figuresOf(const QWidget& screen, const char* grid, int line)
{
    const grid::Model& model = test::gridOf(screen, grid).model();
    std::map<QString, QString> figures;
    for (int row = 0; row < model.rowCount() && model.columnCount() > 1; ++row)
        figures[model.text(row, 0)] = model.text(row, 1);
    for (int column = 0; column < model.columnCount(); ++column)
        figures[model.columns()[column].caption.section('|', -1)] =
            line < 0 ? model.footerText(column, -line - 1) : model.text(line, column);
    return figures;
}

// All bills of this December are alike: 5 that count, 10 with the cancel code 01, 100 with 04, 1,000 of
// another store with the same tills, tables and staff, and 2 of November that were refunded on the 18th.
TEST_F(February, EveryWindowGivesTheSameFigures)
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
    test::addTwinOfSales(login.database);
    const std::map<QString, int> ofBill{
        {"건수", 1},        {"매출건수", 1},     {"영수건수", 1},     {"총건수", 1},
        {"일반건수", 1},    {"총주문건수", 1},   {"객수", 7},         {"고객수", 7},
        {"총매출", 100980}, {"매출합계", 98761}, {"판매금액", 98761}, {"총판매금액", 98761},
        {"12월", 98761},    {"일반매출", 98761}, {"로열티", 98761},   {"매출금액", 98761},
        {"순매출", 89761},  {"부가세", 9000},    {"현금", 50000},     {"현금매출", 50000},
        {"카드", 30000},    {"카드매출", 30000}, {"상품권", 6700},    {"상품권환불", 11},
        {"외상", 60},       {"할인", 1200},      {"포인트할인", 30},  {"P할인", 30},
        {"봉사료", 80},     {"서비스", 900},     {"소득공제", 1200},  {"현금일반", 48800},
        {"예치금", 4},      {"프로모션할인", 5}, {"결제금액", 31200}};
    const std::map<QString, QString> besideBills{
        {"외상수금", "2,100"},  {"예약금", "3,200"},    {"선수금", "4,300"}, {"매출취소", "3,432,000"},
        {"영수단가", "98,761"}, {"매출단가", "98,761"}, {"객단가", "14,109"}};
    const struct {
        void (*show)();
        const char* grid;
        int line, bills;
        std::map<QString, QString> others = {};
        bool isDetail = false;
    } windows[]{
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
         {{"현금비율", "50.63 %"},
          {"카드비율", "30.38 %"},
          {"상품권비율", "6.78 %"},
          {"외상비율", "0.06 %"}}},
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
    std::unique_ptr<Screen> screen;
    void (*opened)() = nullptr;
    for (const auto& window : windows) {
        if (std::exchange(opened, window.show) != window.show)
            screen.reset(&search(window.show, {2012, 12, 1}, {2012, 12, 18}));
        const Screen& shown = window.isDetail ? detailOf(*screen) : *screen;
        std::map<QString, QString> expected = window.others;
        expected.insert(besideBills.begin(), besideBills.end());
        for (const auto& [caption, amount] : ofBill)
            expected.try_emplace(caption, grid::Money.text(db::Decimal(window.bills * amount)));
        int known = 0;
        for (const auto& [caption, text] : figuresOf(shown, window.grid, window.line)) {
            if (!expected.contains(caption)) continue;
            EXPECT_EQ(text, expected[caption])
                << shown.objectName().toStdString() << ' ' << caption.toStdString();
            ++known;
        }
        EXPECT_GT(known, 0) << shown.objectName().toStdString();
    }
}

TEST_F(February, ARefundCountsOnItsOwnDay)
{
    Screen& days = search(ShowSearchSaleForDayForm);
    EXPECT_EQ(test::gridOf(days, "AdvStringGrid9").lineCount(), 29);
    EXPECT_EQ(line(days, "AdvStringGrid9", 2), "2012-02-03|금요일|37,000|35,200|2|18,500|4|9,250");
    EXPECT_EQ(line(days, "AdvStringGrid9", 5), "2012-02-06|월요일|-7,000|-7,000|0|0|-1|7,000");
    EXPECT_EQ(line(days, "AdvStringGrid9", total), "||1,034|972|0|638|0|560");
    const Screen& brand = search(ShowSearchSaleForDayCompareToBrandForm);
    for (const char* grid : {"GridBrand", "GridStore"}) {
        EXPECT_TRUE(line(brand, grid, secondTotal).endsWith("||1,034|972|0|638|0|560"));
        EXPECT_EQ(test::gridOf(brand, grid).model().footerLabel(1), "총평균");
    }
    EXPECT_EQ(line(search(ShowSaleInquiryForTimeForm), "AdvStringGrid5", 6),
              "12:00~13:00|30,000|28,200|1,800|2|15,000|3|10,000|3.8%|100.0%|30,000|28,200|1,800|2|3|"
              "100.0%");
    for (const auto& [band, name] : {std::pair(24, "런치"), {27, "합계"}})
        EXPECT_EQ(line(*screen, "AdvStringGrid5", band),
                  QString(name) + "|30,000|28,200|1,800|2|15,000|3|10,000|3.8%|100.0%||||||");
    auto& bills = static_cast<ReportScreen&>(detailOf(search(ShowSaleInquiryForTodayForm, 6, 6)));
    tenant().exec("insert into os_master (store_idx, sal_ymd, sal_seq, clr_cd) "
                  "values ('I24010200001', '20120206', 1, '04')"); // a cancelled twin
    const std::string receipt = receiptOf(bills, 0);
    EXPECT_NE(receipt.find("= 1. 외식상품권 사용매수 : 2 결제금액 : 20,000 현금 환불 : 500 -"),
              std::string::npos)
        << receipt;
    EXPECT_EQ(receipt.find("승 인 번 호"), std::string::npos) << "of the refunded bill with its number";
    bills.grid().onSort("AMTSUM", Qt::AscendingOrder);
    EXPECT_EQ(test::column(bills, "DBAdvGrid2", "AMTSUM"), QStringList({"20,000", "-27,000"}));
    EXPECT_EQ(test::column(bills, "DBAdvGrid2", "TBL_NO"), QStringList({"배달의민족 002", "테이블 1"}));
    EXPECT_EQ(line(search(ShowSearchSaleForMonthPosForm), "DBAdvGrid2", 1),
              "2012-02|20,000|19,100|1|900|2|10,000|9,100|1|900|1");
    EXPECT_EQ(line(search(ShowSaleInquiryForWeek2Form), "AdvStringGrid8", 0),
              "강남점|0|-7,000|0|0|0|37,000|0|30,000");
    test::type(*screen, "OptionStore", "분당");
    EXPECT_EQ(line(*screen, "AdvStringGrid8", 0), "missing") << "figures under another name";
    EXPECT_EQ(line(search(ShowSaleInquiryForPeriod2Form), "AdvGridWorkbook1", 2),
              "3||20120203|금|2|37,000|2|37,000");
    EXPECT_TRUE(test::barsOf(days, "DBChart1").startsWith("매출합계 0 0 37000 0 0 -7000 0"));
    Screen& ranking = search(ShowSearchSaleForTopForm, 4, 10);
    EXPECT_EQ(line(ranking, "DBAdvGrid2", 0), "1|강남점|-7,000");
    for (const char* chart : {"DBChart1", "DBChart3"})
        EXPECT_EQ(test::barsOf(ranking, chart), "매출합계 -7000");
    EXPECT_EQ(line(search(ShowSearchSaleForTopDForm, 4, 7), "DBAdvGrid1", 0), "missing"); // one day alone
    EXPECT_EQ(line(search(ShowSaleInquiryForTableForm, 6, 6), "AdvStringGrid6", 0, {"LABEL", "CNT"}),
              "TABLE 테이블 1|-1");
    Screen& tables = search(ShowSaleInquiryForTableForm, 3, 3);
    const QByteArrayList besideBills{"LABEL", "CNT", "SALCLR", "CRE_RCV"};
    EXPECT_EQ(line(tables, "AdvStringGrid6", 0, besideBills), "TABLE 배달 1|1|7,000|4,000");
    EXPECT_EQ(line(tables, "AdvStringGrid6", 1, besideBills), "TABLE 테이블 1|1|0|0");
    EXPECT_EQ(line(search(ShowSaleOrderTypePaymentForm, 3, 3), "AdvStringGrid6", 2),
              "순매출|28,100|9,100|37,200"); // before promotions
    EXPECT_EQ(line(search(ShowSaleInquiryForDayDetailForm, 6, 6), "DBAdvGrid1", total, {"AMTSUM"}), "-9,000");
    EXPECT_TRUE(test::find<QLabel>(search(ShowSaleInquiryForMonthForm), "Label6")
                    ->text()
                    .contains(QRegularExpression("매출: 37,000.*현금: 7,000.*카드: 30,000.*외상: 0")));
    Screen& calendar = search(ShowSaleInquiryForDeliveryForm);
    const auto third = [&] { return test::find<QLabel>(calendar, "Label6")->text(); };
    EXPECT_TRUE(third().contains(QRegularExpression("일반: 27,000.*배달: 10,000.*합계: 37,000")));
    test::choose(calendar, "OptionBrand", "달보드레분식");
    EXPECT_FALSE(third().contains("000"));

    tenant().exec("insert into os_pay (store_idx, sal_ymd, sal_seq, cancel_yn, allpay_yn, bigo) "
                  "values ('I24010200001', '20120203', 1, 'N', 'B', '20120207')"); // the rest of its payments
    days.command(Tool::Refresh);
    EXPECT_EQ(line(days, "AdvStringGrid9", secondTotal, {"AMTSUM"}), "30,000");
    tenant().exec(
        "insert into os_pay (store_idx, sal_ymd, sal_seq, cancel_yn, allpay_yn, bigo) "
        "values ('I24010200001', '20120203', 2, 'N', 'B', '20120301')"); // the only one of its month
    EXPECT_EQ(line(search(ShowSaleInquiryForStoreMonthForm), "AdvStringGrid8", 0, {"AMTSUM@02", "AMTSUM@03"}),
              "30,000|0");
}

TEST_F(February, ACancelledTwinDoublesNothing)
{
    Screen& days = detailOf(search(ShowSaleInquiryForPeriodForm));
    EXPECT_EQ(line(days, "DBAdvGrid2", 0), "2012-02-03|2|19,500|4|9,750|40,000|37,000|35,200|1,800|7,000|"
                                           "7,000|0|30,000|0|0|0|4,000|0|7,000|0|0|1,000||0|0|2,000");
    // The payment that was taken back was another colleague's. A dish was taken off again.
    tenant().script(R"(
        update os_pay set card_type = '힣', upd_empno = '0003', tbl_no = '999', bill_no = '1', bigo = 'Order_Pick' where cancel_yn = 'Y';
        update os_pay set card_no = '4321' where card_type = '국민삼성';
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, kic_send_nm, qty, amt)
        values ('I24010200001', '20120203', 1, 7, '물', 1, 100), ('I24010200001', '20120203', 1, 8, '물', -1, -100))");
    Screen& bills = detailOf(search(ShowSaleInquiryForTodayForm, 3, 3));
    EXPECT_EQ(line(bills, "DBAdvGrid2", 0), "1|2012020300100001|2012-02-03 12:00:00|2012-02-03 12:30:00|"
                                            "30분0초|테이블 1|현/카|30,000|27,000|26,100|900|1,000|3|"
                                            "7,000|20,000|국민삼성|0|0|0|0|신지석|임은아||0|0|2,000");
    EXPECT_EQ(line(bills, "DBAdvGrid2", 1), "2|2012020300200002|2012-02-03 12:00:00|2012-02-03 12:30:00|"
                                            "30분0초|배달|카드|10,000|10,000|9,100|900|0|1|0|10,000||0|0|"
                                            "0|0|신지석|임은아||0|0|0");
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
    for (const char* text : {"(T)누리막걸리 1 10,000", "[결 제 금 액] 10,000"})
        EXPECT_NE(receiptOf(bills, 1).find(text), std::string::npos) << receiptOf(bills, 1);
    EXPECT_EQ(line(search(ShowSaleSearchPosForm), "AdvStringGrid6", 7), "외상수금|0|4,000|4,000");

    // Of another driver's calls one was made, one was cancelled, one never arrived, and one was to the hall.
    tenant().script(R"(
        insert into os_master (store_idx, sal_ymd, sal_seq, tbl_no, sal_amt, clr_cd)
        values ('I24010200001', '20120207', 2, '1001', 500, null), ('I24010200001', '20120207', 3, '1002', 60, '04'), ('I24010200001', '20120207', 4, '1003', 900, null);
        insert into os_pay (store_idx, sal_ymd, sal_seq, pay_amt, cancel_yn) values ('I24010200001', '20120207', 3, 60, 'Y'), ('I24010200001', '20120207', 4, 8, 'Y');
        insert into di_calllist values ('I24010200001', '20120207', 2, '0002', '0003', 'Y'), ('I24010200001', '20120207', 3, '0002', '0001', 'Y'),
                                       ('I24010200001', '20120207', 4, '0002', '0001', 'Y'), ('I24010200001', '20120206', 1, '0002', '0003', 'Y'), ('I24010200001', '20120207', 2, '0001', '0003', 'N'))");
    EXPECT_EQ(line(search(ShowSaleOrdEmpForm, 3, 3), "AdvStringGrid6", 16), "매출취소|7,000|7,000");
    Screen& drivers = search(ShowSaleCallForm);
    EXPECT_EQ(line(drivers, "AdvStringGrid6", 1), "매출합계|10,000|500|10,500");
    EXPECT_EQ(line(drivers, "AdvStringGrid6", 16), "매출취소|7,000|60|7,060");
}

TEST_F(February, ADepositOnABillLeadsToItsCustomer)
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
TEST_F(February, EachBillTellsHowItWasPaidAndWhereItCameFrom)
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
    Screen& bills = detailOf(search(ShowSaleInquiryForTodayForm, 7, 7));
    EXPECT_EQ(test::column(bills, "DBAdvGrid2", "PAY_KIND").join(' '),
              "현/카 현/상 현/외 카/상 카/외 외/상 상품권 외상 현금 카드 현금 상품권 카드 반품 반품");
    EXPECT_EQ(test::column(bills, "DBAdvGrid2", "TBL_NO").first(5).join('|'),
              "테이블 1|테이블 1|천 번|앱주문|테이블 1");
    EXPECT_EQ(line(bills, "DBAdvGrid2", 0, {"CALNM"}), "신현진");
    for (const auto& [bill, title] : {std::pair(0, "▶▶ 사업자 지출증빙 승인내역 ◀◀ [인 식 번 호] 77"),
                                      {1, "▶▶ 현금(자진발급) 승인내역 ◀◀ [인 식 번 호] 0100001234"}})
        EXPECT_NE(receiptOf(bills, bill).find(title), std::string::npos) << receiptOf(bills, bill);
    EXPECT_EQ(receiptOf(bills, 2).find("승인"), std::string::npos) << "without a number";
    tenant().exec("insert into os_master (store_idx, sal_ymd, sal_seq, gc_rep, clr_cd) "
                  "values ('I24010200001', '20120207', 14, 7, '04')"); // a cancelled twin
    const std::string refunded = receiptOf(bills, 13);
    EXPECT_NE(refunded.find("= 1. 물린 것 사용매수 : -2 결제금액 : -9,000 현금 환불 : -7 -"),
              std::string::npos)
        << refunded;
    EXPECT_EQ(test::column(detailOf(search(ShowSaleInquiryForToday4Form, 7, 7)), "DBAdvGrid2", "PAY_KIND")
                  .join(' '),
              "현/카 현/상 현/외 카/상 카/외 외/상 상품권 외상 현금 현금 카드 반품");
}

TEST_F(February, CardsAreSplitByCompany)
{
    Screen& month = search(ShowSaleInquiryForPeriod1Form);
    EXPECT_EQ(line(month, "AdvStringGrid9", 0), "국민삼성|0|20,000|1|0|20,000|1|0|0|0|0");
    EXPECT_EQ(line(month, "AdvStringGrid9", 1), "백업단말기|17,000|0|1|7,000|0|1|10,000|0|0|10,000");
    EXPECT_EQ(line(month, "DBAdvGrid1", 0, {"CARD", "CASH", "GCARD"}), "10,000|-500|20,500");
    EXPECT_EQ(line(search(ShowSaleInquiryForToday1Form, 6, 6), "AdvStringGrid9", total,
                   {"APPROVED_INSTALMENT", "NET_AMT"}),
              "0|-20,000");
}

// A bill of another cancel code counts only behind the lists.
TEST_F(February, ElectronicGiftCardsLeaveTheCertificates)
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

TEST_F(February, ABillIsOneBlockHoweverItWasPaid)
{
    tenant().exec(R"(
        insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, cancel_yn, allpay_yn, upd_dt)
        values ('I24010200001', '20120206', 10, '2012020100100001-01', 'Z', 'Z', '2012-02-06 19:00:00'), -- another refund
               ('I24010200002', '20120206', 9, '2012020300100001-02', 'Z', 'Z', '2012-02-06 20:00:00'))");
    tenant().exec("update os_pay set bill_no = '1' where cancel_yn = 'Y'");
    Screen& paid = search(ShowSalePayDetailForm);
    EXPECT_EQ(test::column(paid, "DBAdvGrid1", "PAY_TYPE"),
              QStringList({"현금/카드", "", "", "", "카드", "상품권", "반품", "", "", ""}));
    EXPECT_EQ(line(paid, "DBAdvGrid1", 6), "2012-02-06|2012020300100001|반품|-27,000|000016|누리막걸리|"
                                           "-1|25,000|-25,000|-25,000||-1,000|현금(7000) 국민삼성(20000)");
    Screen& lines = search(ShowSaleInquiryForDayDetailForm);
    EXPECT_EQ(test::column(lines, "DBAdvGrid1", "KIND"),
              QStringList({"정상", "", "", "", "정상", "정상", "반품", "", "", ""}));
    EXPECT_EQ(test::column(lines, "DBAdvGrid1", "SVC").join('|'), "0|0|4,500||0|0|0|0|-4,500|");
    EXPECT_EQ(test::column(lines, "DBAdvGrid1", "POINT_SVC").join('|'), "|||16,000||||||-16,000");
    EXPECT_EQ(
        line(lines, "DBAdvGrid1", 6),
        "2012-02-06 18:00:00|테이블 1|-3|반품|누리막걸리|000016|주류·음료|EA|-1|25,000|-24,000|-24,000||"
        "0|-1,000|-3,000|A|김단골|-7,000|-20,000|0|0|0|0||0|0|강남점|003|임은아|현금|"
        "2012020300100001-I24010200001||-12|||2012-02-03 12:00:00|2012-02-06 18:00:00");

    EXPECT_EQ(line(paid, "DBAdvGrid1", 0),
              "2012-02-03|2012020300100001|현금/카드|27,000|000016|누리막걸리|1|25,000|25,000|25,000||"
              "1,000|현금(7000) 국민삼성(20000)");
    EXPECT_EQ(line(paid, "DBAdvGrid1", 1), "||||000017|소주|2|2,500|5,000|5,000||0|");
    EXPECT_EQ(line(lines, "DBAdvGrid1", 0),
              "2012-02-03 12:00:00|테이블 1|3|정상|누리막걸리|000016|주류·음료|EA|1|25,000|24,000|24,000|"
              "|0|1,000|3,000|A|김단골|7,000|20,000|0|0|0|0||0|0|강남점|003|임은아|현금|"
              "2012020300100001-I24010200001||12||||");
    tenant().script(R"(
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, kic_send_nm, qty, amt) values ('I24010200001', '20120208', 1, 1, '국밥', 1, 21);
        insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, pay_amt, card_type, card_apv_date, cancel_yn)
        select 'I24010200001', '20120208', 1, '2012020800100001-0' || amount, kind, amount, company, approved, 'N'
        from (values ('01', 1, null, '20120208'), ('02', 2, null, null), ('03', 3, null, null), ('04', 4, null, '20120208'), ('04', 5, null, null), ('01', 6, '식권', null))
             p (kind, amount, company, approved))");
    paid.findChild<PeriodFilter*>()->setPeriod({2012, 2, 8}, {2012, 2, 8});
    paid.command(Tool::Refresh);
    EXPECT_EQ(line(paid, "DBAdvGrid1", 0, {"PAY_TYPE", "PAY_AMT", "MEMO"}),
              "현금/카드/외상/상품권/상품권/현금|21|현금영수증(1) 백업단말기(2) 외상(3) 상품권 현금영수증(4) "
              "상품권(5) 상품권(6)");
    const auto sold = [&](const char* box, const char* goodsClass) {
        test::choose(lines, box, goodsClass);
        lines.command(Tool::Refresh);
        return test::column(lines, "DBAdvGrid1", "PROD_NM").join(' ');
    };
    EXPECT_EQ(sold("CbPiCode", "주류·음료"), "누리막걸리 소주 사이다 누리막걸리 소주 누리막걸리 소주 사이다");
    EXPECT_EQ(test::find<QComboBox>(lines, "CbPiCode2")->findText("찌개"), -1); // of another class
    EXPECT_EQ(sold("CbPiCode2", "음료"), "사이다 사이다");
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

TEST_F(February, OrderTypesHaveTheirOwnFigures)
{
    Screen& payments = search(ShowSaleOrderTypePaymentForm, 3, 3);
    EXPECT_EQ(test::gridOf(payments, "AdvStringGrid6").lineCount(), 17);
    EXPECT_EQ(line(payments, "AdvStringGrid6", 1), "매출합계|29,000|10,000|39,000");
    EXPECT_EQ(line(payments, "AdvStringGrid6", 7), "외상수금|4,000|0|4,000");
    EXPECT_EQ(line(payments, "AdvStringGrid6", 16), "매출취소|7,000|0|7,000");
    EXPECT_EQ(line(search(ShowSaleOrderTypeGoodsForm, 3, 3), "AdvStringGrid8", total,
                   {"AMOUNT@가", "AMOUNT@나", "AMOUNT"}),
              "29,000|10,000|39,000");
    Screen& goods = search(ShowSaleOrderTypeGoodsForm);
    EXPECT_EQ(line(goods, "AdvStringGrid8", total), "|0|10,000|0|0|0|10,000"); // without a type that is gone
    EXPECT_FALSE(test::column(goods, "AdvStringGrid8", "PROD_NM").contains("공란"));
    test::choose(goods, "CbPiCode", "포장상품");
    goods.command(Tool::Refresh);
    EXPECT_EQ(test::column(goods, "AdvStringGrid8", "PROD_NM").join('|'),
              "제철나물 한봉|포기김치 1kg|햅쌀 4kg");
}

TEST_F(February, TheClosingIsTheLatestOfTheFirstTill)
{
    test::asMaker(R"(
        insert into oc_register (store_idx, sal_ymd, pos_no, reg_seq, oc_gb, sum_gb, open_dt, close_dt, cancel_yn, tot)
        values ('I24010200001', '20120131', '001', 9, '2', '2', '2012-02-06 09:30:00', '2012-02-06 23:59:00', 'N', 77), -- late
               ('I24010200002', '20120206', '001', 9, '2', '2', '2012-02-06 09:30:00', '2012-02-06 23:58:00', 'N', 88),
               ('I24010200001', '20120206', '001', 1, '1', '1', '2012-02-06 08:50:00', null, 'N', 0))");
    Screen& form = search(ShowSaleDaySettleForm, 6, 6);
    const auto boxes = [&] {
        QStringList texts;
        for (const char* name : {"EdCloseDay", "EdSaleQty1", "EdSaleCost1", "EdEtcQty9", "EdEtcCost9"})
            texts += test::find<QLineEdit>(form, name)->text();
        return texts.join('|');
    };
    EXPECT_EQ(form.windowTitle(), "일일 마감현황");
    EXPECT_EQ(boxes(), "02월 06일 23:10|3|3,000|1|20,000");
    form.command(Tool::Excel);
    said();
    const office::Table sheet =
        office::readWorkbook(workFolder("Excel") + "/일일 마감현황(2012-02-06).xlsx").first();
    QString cells;
    for (const QStringList& row : sheet.rows)
        cells += row.join(',') + '\n';
    for (const char* row : {"개점시간,02월 06일 09:00,,,준비금", ",반품금액,1,20,000"})
        EXPECT_TRUE(cells.contains(row)) << row << '\n' << cells.toStdString();

    search(ShowSaleDaySettleForm, 3, 3);
    EXPECT_EQ(said(), QStringList{"일일마감 데이터가 없습니다.\n조회일자를 확인해 주세요."});
    EXPECT_EQ(boxes(), "|0|0|0|0");
    Screen& registrations = search(ShowSaleDeadlineSearchForm);
    EXPECT_EQ(line(registrations, "DBAdvGrid1", total, {"OC_GB", "TOT"}), "5|11,000");
    const QByteArrayList times{"STORE_NM", "SAL_YMD", "OC_GB", "OPEN_DT", "CLOSE_DT"};
    EXPECT_EQ(line(registrations, "DBAdvGrid1", 0, times), "강남점|2012-02-06|개점|2012-02-06 08:50:00|");
    EXPECT_EQ(line(registrations, "DBAdvGrid1", 1, times),
              "강남점|2012-02-06|중간마감|2012-02-06 09:00:00|2012-02-06 23:40:00");
    test::choose(registrations, "OC_GB_Combo", "일일마감");
    registrations.command(Tool::Refresh);
    EXPECT_EQ(line(registrations, "DBAdvGrid1", total, {"OC_GB", "TOT"}), "3|6,000");
    test::asMaker("insert into os_master (store_idx, sal_ymd, sal_seq, sal_amt) "
                  "values ('I24010200001', '20120301', 1, 5000)"); // in a month that was never closed
    Screen& months = search(ShowSearchSaleForMonthForm);
    for (const int row : {1, total})
        EXPECT_EQ(line(months, "DBAdvGrid1", row, {"AVER", "MONTHAVER"}), "1|30,000");
    EXPECT_EQ(test::barsOf(months, "DBChart1"), " 0 30000 5000 0 0 0 0 0 0 0 0 0");
}

// Each figure of it is another one here.
TEST_F(February, AClosingReadsAlikeInItsFormAndInTheList)
{
    test::asMaker(R"(
        create temp table closing as select * from oc_register where pos_no = '001' and reg_seq = 3 and sum_gb = '2' and sal_ymd = '20120206';
        delete from oc_register where store_idx = 'I24010200001' and sal_ymd = '20120206';
        insert into oc_register
        select (jsonb_populate_record(closing, amounts)).*
        from closing, (select jsonb_object_agg(attname, attnum * 1000) from pg_attribute
                       where attrelid = 'oc_register'::regclass and atttypid = 'numeric'::regtype) a (amounts))");
    const auto plain = [](QString name) { return name.remove(QRegularExpression("[()]|매출$|액$")); };
    std::map<QString, QString> listed{
        {"준비금", "29,000"}, {"입금", "30,000"}, {"출금", "31,000"}, {"보유현금", "33,000"}};
    for (const auto& [caption, text] : figuresOf(search(ShowSaleDeadlineSearchForm), "DBAdvGrid1", 0))
        listed[plain(caption)] = text;
    Screen& form = search(ShowSaleDaySettleForm, 6, 6);
    int same = 0;
    const QRegularExpression amounts("^Ed([A-Z][a-z]+)Cost([0-9]+)$");
    for (const auto* amount : form.findChildren<QLineEdit*>(amounts)) {
        const auto name = amounts.match(amount->objectName());
        const auto* label = form.findChild<QLabel*>("Lb" + name.captured(1) + name.captured(2));
        if (!label) label = form.findChild<QLabel*>("Label1"); // one stands apart
        if (!listed.contains(plain(label->text()))) continue;
        EXPECT_EQ(amount->text(), listed[plain(label->text())]) << label->text().toStdString();
        ++same;
    }
    EXPECT_EQ(same, 34);
}

TEST_F(February, AWindowThatStayedOpenOverNewYearOffersTheNewOne)
{
    const QString now = QDate::currentDate().toString("yyyy");
    for (const auto show : {ShowSearchSaleForMonthForm, ShowSearchSaleForDayForm}) {
        Screen& screen = search(show);
        auto* years = test::find<QComboBox>(screen, "OptionYear");
        const int place = years->findText(now);
        years->removeItem(place);
        screen.findChild<MonthFilter*>()->reset();
        EXPECT_EQ(years->currentText(), now);
        EXPECT_EQ(years->currentIndex(), place);
    }
}

TEST_F(February, TheVoucherPrintsEveryRow)
{
    tenant().exec(R"(
        insert into os_pay (store_idx, sal_ymd, sal_seq, pay_kind, pay_amt, card_type, cancel_yn)
        select 'I24010200001', '20120206', 100 + n, '02', n, company, 'N'
        from unnest('{삼성,국민,신한,외환,하나,비씨,EDC,현대,롯데,우리,농협,씨티,수협,전북,제주}'::text[]) with ordinality c (company, n)
        union all select 'I24010200001', '20120206', 200, '03', 100, null, 'N')");
    auto& screen = static_cast<ReportScreen&>(search(ShowSaleStateListForm, 6, 8));
    test::picture(screen, "TfmSaleStateList");
    EXPECT_EQ(
        test::column(screen, "DBAdvGrid1", "PAY_AMT"),
        QStringList({"-8,500", "1", "-19,998", "3", "9", "13", "8", "9", "175", "21,500", "0", "0", "39"}));
    EXPECT_EQ(
        test::column(screen, "DBAdvGrid1", "CARDNAME").join(' '),
        "현금매출현금 외상매출금삼성카드 외상매출금국민카드 외상매출금신한카드 외상매출금하나카드 "
        "외상매출금비씨카드 "
        "외상매출금현대카드 외상매출금롯데카드 외상매출금기타 미수금자사상품권 부가세 총매출액 매출에누리");
    EXPECT_EQ(test::column(screen, "DBAdvGrid1", "PAY_CNT").join(' '), "-1 1 0 1 2 2 1 1 7 1 0 0 39");
    EXPECT_EQ(test::column(screen, "DBAdvGrid1", "RGCNT").join(' '), "0 0 0 0 0 0 0 0 0 0 300 8 0");
    EXPECT_EQ(line(screen, "DBAdvGrid1", 11), "012|강남점|총매출액|0|0|8|5,700");
    tenant().exec("update oc_register set vat = null, gc_rep = null, dc = nullif(dc, reg_seq * 5), point_dc "
                  "= case pos_no when '001' then 2 end, svc = case pos_no when '002' then 1 end");
    tenant().exec("update os_master set gc_rep = null");
    screen.search();
    EXPECT_EQ(test::column(screen, "DBAdvGrid1", "PAY_AMT").join(' '),
              "-7,000 1 -19,998 3 9 13 8 9 175 20,000 0 0 25");
    EXPECT_EQ(test::cell(screen, "DBAdvGrid1", 11, "RGAMT"), "6,000");
    EXPECT_EQ(line(screen, "DBAdvGrid2", 0), "0|-10,000|-9,000|-9,000|0|-7,000|-20,000|20,000||0|-1,000|0");
    const print::Document document = sales::days::voucherSummaryOf(screen);
    QStringList printed;
    for (int page = 0; page < document.pageCount(); ++page)
        printed += test::texts(document, page);
    for (const QString& text :
         test::column(screen, "AdvStringGrid9", "CARD_COMPANY") + QStringList{"매출에누리", "환불"})
        EXPECT_TRUE(printed.contains(text)) << text.toStdString();
    EXPECT_TRUE(printed.join(' ').contains("2012년02월06일 ~ 2012년02월08일"));
    bool isPreviewed = false;
    const auto opening = test::whenDialogOpens([&](QWidget& preview) {
        isPreviewed = true;
        test::picture(preview, "TfmSaleStateList-preview");
        preview.close();
    });
    screen.command(Tool::Preview);
    delete opening;
    EXPECT_TRUE(isPreviewed);
}

TEST_F(February, WeeksRunFromSundayToSaturday)
{
    ShowSaleInquiryForWeekdayForm();
    Screen& screen = *Workspace::instance().screens().last();
    QTest::keyClicks(test::find(screen, "OptionStartDate"), "20120208");
    QTest::keyClicks(test::find(screen, "OptionStartDate1"), "20120204");
    EXPECT_EQ(test::find<QDateEdit>(screen, "OptionEndDate")->date(), QDate(2012, 2, 11));
    test::click(screen, "BtnOpen");
    EXPECT_EQ(line(screen, "AdvStringGrid6", 1), "월요일|-7,000|0|0|0|-1|7,000|0|0|0|0|0|0|0.00 %");
    EXPECT_EQ(line(screen, "AdvStringGrid6", 5),
              "금요일|0|0|0|0|0|0|37,000|1,800|2|18,500|4|9,250|-100.00 %");
    EXPECT_EQ(line(screen, "AdvStringGrid6", total),
              "|-1,000|0|0|0|0|1,000|5,286|257|0|2,643|1|1,321|-118.92 %");
    EXPECT_EQ(line(screen, "AdvStringGrid6", secondTotal),
              "|-7,000|0|0|0|-1|7,000|37,000|1,800|2|18,500|4|9,250|-118.92 %");
    EXPECT_EQ(test::barsOf(screen, "Chart1"), "조회기간 0 -7000 0 0 0 0 0 대비기간 0 0 0 0 0 37000 0");
}

TEST_F(February, AHundredStoresFillASheet)
{
    test::asMaker(R"(
        with store as (insert into directory.ecm_store_info (store_idx, brand_idx, store_nm, store_use)
                       select 'I12020100' || n, 'B24010200001', '같은점', 'Y' from generate_series(101, 200) n returning store_idx)
        insert into os_master (store_idx, sal_ymd, sal_seq, sal_amt) select store_idx, '20120201', 1, 10 from store)");
    auto& screen = static_cast<ReportScreen&>(search(ShowSaleInquiryForPeriod2Form));
    screen.filters().find<StoreFilter>()->reset();
    screen.search();
    const auto sheets = screen.grid().pages();
    ASSERT_EQ(sheets.size(), 2U);
    EXPECT_EQ(sheets[0]->model().columnCount(), 6 + 200);
    EXPECT_EQ(sheets[0]->model().footerText(5), "31,000");
    EXPECT_EQ(sheets[1]->model().columnCount(), 4 + 2);
    EXPECT_EQ(sheets[1]->lineCount(), 29);
}

TEST_F(February, ALimitedUserSeesTheBrandWholeButOnlyTheOwnStores)
{
    tenant().exec("insert into os_master (store_idx, sal_ymd, sal_seq, sal_amt) values ('I24010200002', "
                  "'20120201', 1, 2900)");
    test::become(LoginKind::HeadOffice, GetFranchiseIdx(), {},
                 ask("select us_idx from directory.erp_user where us_code = 'HEADSTORE'"));
    Screen& screen = search(ShowSearchSaleForDayCompareToBrandForm);
    EXPECT_EQ(test::gridOf(screen, "GridStore").lineCount(), 0);
    test::type(screen, "OptionStore", "점");
    test::click(screen, "BtnSearchStart");
    test::picture(screen, "TfmSearchSaleForDayCompareToBrand");
    EXPECT_EQ(line(screen, "GridBrand", total, {"AMTSUM"}), "32,900");
    EXPECT_EQ(test::gridOf(screen, "GridStore").lineCount(), 2 * (29 + 2));
    EXPECT_EQ(line(screen, "GridStore", 29, {"STORE_NM", "AMTSUM", "QTYAMT"}), "소계합계|2,900|2,900");
    EXPECT_EQ(line(screen, "GridStore", 30, {"STORE_NM", "AMTSUM", "QTYAMT"}), "소계평균|100|100");
    EXPECT_EQ(line(screen, "GridStore", secondTotal, {"AMTSUM", "QTYAMT"}), "100|50");
    test::click(screen, "bsSkinButton1");
    said();
    const office::Table sheet =
        office::readWorkbook(workFolder("Excel") + "/브랜드대비일별매출 선택매장(2012년 02월).xlsx").first();
    EXPECT_EQ(sheet.rows.size(), 2 * (29 + 2) + 3);
    EXPECT_EQ(test::column(search(ShowSearchSaleForTopMForm), "DBAdvGrid1", "STORE_NM"),
              QStringList{"강남역점"});
}

TEST_F(February, TheDaysOfTwoStoresStandSideBySide)
{
    auto& list = static_cast<ReportScreen&>(search(ShowSaleInquiryForPeriodForm));
    test::type(list, "OptionStore", "강남\n");
    const QPointer<Screen> other = &detailOf(list, 0), own = &detailOf(list, 1);
    own->findChild<PeriodFilter*>()->setPeriod({2012, 2, 6}, {2012, 2, 6});
    test::click(*own, "bsSkinButton2");
    EXPECT_EQ(test::column(*own, "DBAdvGrid2", "SAL_YMD"), QStringList{"2012-02-06"});
    EXPECT_EQ(other->findChild<PeriodFilter*>()->from(), QDate(2012, 2, 1));
    close();
    EXPECT_FALSE(own || other);
}

TEST_F(February, OddConditionsAreRefusedOrListNothing)
{
    auto& period = static_cast<ReportScreen&>(search(ShowSaleInquiryForPeriodForm, 20, 1));
    EXPECT_EQ(line(period, "DBAdvGrid1", 0, {"STORE_NM", "AMT"}), "강남점|");
    test::type(period, "OptionStore", "'%\\\n");
    EXPECT_EQ(period.grid().lineCount(), 0);
    period.filters().find<PeriodFilter>()->setPeriod({2024, 1, 1}, {2025, 1, 1});
    period.search();
    EXPECT_EQ(said(), QStringList{"조회기간은 최대 12개월 까지 가능합니다."});

    Screen& royalty = search(ShowSaleInquiryForPeriod3Form);
    test::type(royalty, "OptionRoyaltyText", "3.5\n");
    EXPECT_EQ(line(royalty, "DBAdvGrid1", 0, {"ROYALTY_FEE"}), "1,050");
    test::type(royalty, "OptionRoyaltyText", "abc\n");
    EXPECT_EQ(said(), QStringList{"숫자만 입력해주세요."});

    test::type(royalty, "OptionRoyaltyText", "");
    test::type(royalty, "OptionStore", "강남\n");
    EXPECT_EQ(test::column(royalty, "DBAdvGrid1", "ROYALTY_FEE"), QStringList({"", "30,000"}));
    for (const auto show : {ShowSaleSearchPosForm, ShowSaleOrdEmpForm, ShowSaleInquiryForTableForm})
        open(show).command(Tool::Refresh);
    EXPECT_EQ(said(), QStringList(3, "매장을 선택하세요."));
}

TEST_F(February, TheComparedPeriodHasItsOwnFigures)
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

TEST_F(February, ASearchNeverWaitsForATill)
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

// 강남점 alone sold in this month, and it isn't one of this user's stores.
TEST_F(February, NoTypedNameLeadsToAStoreOfOthers)
{
    test::become(LoginKind::HeadOffice, GetFranchiseIdx(), {},
                 ask("select us_idx from directory.erp_user where us_code = 'HEADSTORE'"));
    const QRegularExpression leak("강남점|[1-9][0-9]?,[05]00");
    for (const auto show : {ShowSaleInquiryForToday1Form,
                            ShowSaleInquiryForPeriod4Form,
                            ShowSaleInquiryForPeriod1Form,
                            ShowSaleInquiryForPeriod2Form,
                            ShowSaleInquiryForPeriod3Form,
                            ShowSaleDeliveryInquiryForm,
                            ShowSearchSaleForDayForm,
                            ShowSearchSaleForMonthForm,
                            ShowSearchSaleForMonthPosForm,
                            ShowSaleInquiryForStoreMonthForm,
                            ShowSaleInquiryForWeek2Form,
                            ShowSaleSearchPosForm,
                            ShowSaleOrdEmpForm,
                            ShowSaleCallForm,
                            ShowSaleInquiryForTableForm,
                            ShowSaleOrdEmpBillForm,
                            ShowSaleOrderTypePaymentForm,
                            ShowSaleOrderTypeGoodsForm,
                            ShowSaleInquiryForDayDetailForm,
                            ShowSaleDeadlineSearchForm}) {
        const std::unique_ptr<Screen> screen(&search(show, 3, 6));
        for (const char* typed : {"강남", "%", "'\\"}) {
            screen->findChild<StoreFilter*>()->setStore({}, typed);
            screen->command(Tool::Refresh);
            for (const grid::Grid* grid : screen->findChildren<grid::Grid*>())
                for (int row = 0; row < grid->lineCount(); ++row)
                    for (int column = 0; column < grid->model().columnCount(); ++column)
                        ASSERT_FALSE(grid->model().text(row, column).contains(leak))
                            << screen->objectName().toStdString() << ' ' << typed;
        }
    }
}

TEST_F(February, ClosedStoresAreListedOnlyForWhomAsksForThem)
{
    test::asMaker("update directory.ecm_store_info set store_use = 'N' where store_idx = 'I24010200001'");
    for (const auto show :
         {ShowSaleInquiryForTodayForm, ShowSaleInquiryForPeriodForm, ShowSaleDeliveryInquiryForm}) {
        test::type(open(show), "OptionStore", "강남\n");
        EXPECT_EQ(test::column(*screen, "DBAdvGrid1", "STORE_NM"), QStringList{"강남역점"});
        test::choose(*screen, "OptionOpen", "폐점");
        screen->command(Tool::Refresh);
        EXPECT_EQ(test::column(*screen, "DBAdvGrid1", "STORE_NM"), QStringList{"강남점"});
    }
    EXPECT_EQ(test::gridOf(search(ShowSaleInquiryForDayDetailForm), "DBAdvGrid1").lineCount(), 0);
    EXPECT_EQ(line(search(ShowSaleInquiryForWeek2Form), "AdvStringGrid8", 0), "missing");
}

TEST_F(February, AStoreSeesItsTillsApart)
{
    test::become("STORE1");
    EXPECT_EQ(test::column(search(ShowSearchSaleForMonthPosForm), "DBAdvGrid1", "AMTSUM").mid(1, 2),
              QStringList({"20,000", "10,000"}));
}

TEST_F(February, OpeningDatesOrderTheStoresAlsoAfterAColumnDid)
{
    test::asMaker(
        "update directory.ecm_store_info set shop_open_date = '19900101' where store_nm = '분당점'");
    auto& screen = static_cast<ReportScreen&>(search(ShowSaleInquiryForPeriodForm));
    test::type(screen, "OptionStore", "점\n");
    screen.grid().onSort("STORE_NM", Qt::AscendingOrder);
    ASSERT_NE(line(screen, "DBAdvGrid1", 0, {"STORE_NM"}), "분당점");
    test::click(screen, "cbFirstOpenShop");
    screen.search();
    EXPECT_EQ(line(screen, "DBAdvGrid1", 0, {"STORE_NM"}), "분당점");
}

TEST_F(February, ATillThatIsGoneCanStillBeChosen)
{
    tenant().exec("update os_master set pos_no = '077' where sal_ymd = '20120203' and sal_seq = 2");
    auto& screen = static_cast<ReportScreen&>(search(ShowSearchSaleForDayForm));
    screen.filters().refillAfter("store");
    test::choose(screen, "CbPosNo", "077");
    screen.search();
    EXPECT_EQ(line(screen, "AdvStringGrid9", secondTotal, {"AMTSUM", "QTY"}), "10,000|1");
}

TEST_F(February, DeliveriesOfADayKeepTheirPromotions)
{
    tenant().exec("update os_master set prom_dc = 400 where sal_ymd = '20120203' and tbl_no = '1001'");
    Screen& stores = search(ShowSaleDeliveryInquiryForm, 3, 3);
    EXPECT_EQ(line(stores, "DBAdvGrid1", 0),
              "강남점|2|40,000|36,600|34,800|1,800|1|9,600|26.23|1|27,000|73.77");
    Screen& days = detailOf(stores);
    EXPECT_EQ(line(days, "DBAdvGrid2", 0),
              "2012-02-03|2|40,000|39,000|37,200|1,800|1|10,000|25.64|1|29,000|74.36");
    tenant().exec("update os_master set vat = null where sal_ymd = '20120203'"); // tax-free
    days.command(Tool::Refresh);
    EXPECT_EQ(line(days, "DBAdvGrid2", 0),
              "2012-02-03|2|40,000|39,000|39,000|0|1|10,000|25.64|1|29,000|74.36");
}

TEST_F(February, WorkbooksShowWhatTheScreensShow)
{
    const struct {
        void (*show)();
        const char *folder, *file;
        QStringList cells;
    } books[]{
        {ShowSaleInquiryForPeriod1Form,
         "Excel",
         "기간별_신용카드 매출 조회(2012-02-01~2012-02-29)",
         {"강남점", "20,500", "백업단말기", "17,000"}},
        {ShowSaleInquiryForMonthForm, "Excel", "월간 매출조회(2012년02월)", {"주간계", "매출: 37,000"}},
        {ShowSearchSaleForDayForm, "Excel", "일별매출(2012년 02월)", {"강남점 2012년 02월", "평균", "1,034"}},
        {ShowSaleInquiryForPeriod2Form, "Report", "월별매출2012_02", {"총판매금액", "강남점", "-7,000"}}};
    for (const auto& book : books) {
        search(book.show).command(Tool::Excel);
        said();
        const QString shown =
            test::shownCells(workFolder(book.folder) + '/' + book.file + ".xlsx").join('\n');
        for (const QString& cell : book.cells)
            EXPECT_TRUE(shown.contains(cell)) << book.file << ": " << cell.toStdString();
    }
}

TEST_F(February, FormsHaveTheirLabelsBeforeASearch)
{
    const QDate today = QDate::currentDate();
    EXPECT_EQ(test::column(open(ShowSaleSearchPosForm), "AdvStringGrid6", "LABEL").join(' '),
              "총매출 매출합계 순매출 부가세 현금 카드 외상 외상수금 예약금 선수금 상품권 상품권환불 할인 "
              "포인트할인 "
              "봉사료 서비스 매출취소 예치금 프로모션할인");
    EXPECT_EQ(test::column(open(ShowSaleInquiryForComparisonPeriodForm), "AdvStringGrid6", "LABEL").join(' '),
              "총매출 매출합계 순매출 부가세 현금 카드 외상 외상수금 예약금 선수금 상품권 상품권환불 객수 "
              "객단가 할인 "
              "포인트할인 봉사료 현금비율 카드비율 상품권비율 외상비율 서비스 매출취소 예치금 프로모션할인");
    for (const char* end : {"OptionStartDate1", "OptionEndDate1"})
        EXPECT_EQ(test::find<QDateEdit>(*screen, end)->date(), today.addDays(-7)) << end;
    for (const char* count : {"CbTopRow", "CbDownRow"})
        EXPECT_EQ(test::find<QComboBox>(open(ShowSearchSaleForTopForm), count)->currentText(), "5");
    open(ShowSaleOrdEmpBillForm).command(Tool::Excel);
    EXPECT_EQ(said(), QStringList("엑셀전환 할 자료가 없습니다."));
    open(ShowSaleInquiryForPeriodForm);
    for (const auto& [button, first, last] :
         {std::tuple("bsSkinButton1", -1, -1), {"bsSkinButton2", 0, 0}, {"bsSkinButton3", -7, 0}}) {
        test::click(*screen, button);
        const auto* period = screen->findChild<PeriodFilter*>();
        EXPECT_EQ(std::pair(period->from(), period->to()),
                  std::pair(today.addDays(first), today.addDays(last)));
    }
    EXPECT_EQ(test::gridOf(open(ShowSaleInquiryForStoreMonthForm), "AdvStringGrid8").model().columnCount(),
              14);
    test::choose(open(ShowSaleInquiryForPeriod2Form), "OptionMonth", "04");
    EXPECT_EQ(line(*screen, "AdvGridWorkbook1", 29, {"NO", "VALUE@1"}), "30|0");
}
