/*
 * Gives the tests of the receipt reports their base: rows to search, a way to open a report and a
 * way to read it. A test enters its rows first, then opens a window through inMarch(), search() or
 * open(), and reads it with lines() or sum() or goes deeper with drill(). That order matters,
 * because the first search also adds the twin of the sales. SalesInMarch has a set of bills in
 * place before the body of a test begins.
 */
#pragma once
#include "sales/receipts/screens.h"
#include "sales/twin.h"
#include "screen/reports/report.h"
#include "subjects/store_filter.h"
#include "support/captions.h"
#include "support/windows.h"

#include <gtest/gtest.h>

// One window of the room at a time, of 강남점 on days long past: a test fills them itself.
class TillReports : public test::OneReport {
  protected:
    explicit TillReports(const QString& user = "HEAD") : OneScreen(user, {}, &test::sharedDemo) {}
    // A test that brings up a message has to take it out of messages.texts before it ends, or it
    // fails here.
    ~TillReports() override { EXPECT_EQ(messages.texts, QStringList()); }
    // '@' stands for the store.
    static void enter(QByteArray sql, const QString& store = gangnam)
    {
        // The quotes are replaced together with the sign, so '@' has to stand as a whole literal
        // in the SQL. Rows of other stores are written with their own index and stay as they are.
        test::asMaker(sql.replace("'@'", '\'' + store.toUtf8() + '\''));
    }

    ReportScreen& open(void (*show)())
    {
        // The base has to be named, since this method hides the one it calls and would otherwise
        // call itself without end.
        ReportScreen& screen = OneScreen::open(show);
        // Reports without a store filter are left alone, and so is the filter when a store itself
        // is logged in.
        if (auto* store = screen.filters().find<StoreFilter>(); store && !IsStoreLogin())
            store->setStore(gangnam, "강남점");
        return screen;
    }
    ReportScreen& search(void (*show)(), QDate from, QDate to)
    {
        ReportScreen& screen = open(show);
        // A report without a period is searched as it is, and the days given have no effect.
        if (auto* period = screen.filters().find<PeriodFilter>()) period->setPeriod(from, to);
        // exchange() lets this run at the first search of a test and not again. It stands after
        // the test's own rows and before the query, so rows entered between two searches come too
        // late for it.
        if (!std::exchange(hasTwin_, true)) addTwinOfSales();
        screen.search();
        return screen;
    }
    ReportScreen& inMarch(void (*show)(), int from, int to)
    {
        return search(show, {2020, 3, from}, {2020, 3, to});
    }

    // A column by its caption or, where two have the same, by its field.
    static int columnNamed(const grid::Model& model, const QString& name)
    {
        // The first column with the caption wins, so the second of two alike can be reached by its
        // field alone.
        for (int column = 0; column < model.columnCount(); ++column)
            if (model.columns()[column].caption == name) return column;
        const int column = model.columnOf(name.toUtf8());
        // Throwing ends the test with the name that wasn't found, where -1 would go on as an
        // index.
        if (column < 0) throw std::runtime_error("no column " + name.toStdString());
        return column;
    }
    static QString sum(ReportScreen& screen, int list, const QString& name)
    {
        const grid::Model& model = screen.grid(list).model();
        // The sum is written as money, so 900 and 100 come back as "1,000".
        return grid::Money.text(model.sumOfField(model.columns()[columnNamed(model, name)].field));
    }
    // By its key the cursor finds a row again after the next search.
    static void expectRowsToDiffer(ReportScreen& screen, int list)
    {
        const grid::Grid& grid = screen.grid(list);
        // A grid without a key has nothing to find a row by, so the loop doesn't start. Subtotals
        // are no data and are skipped.
        for (int line = 0; !grid.key().isEmpty() && line < grid.lineCount(); ++line)
            if (grid.model().isData(line)) {
                // If two rows had one key, find() could give a single line for both, and the other
                // would fail here.
                EXPECT_EQ(grid.model().find(grid.keyOf(grid.model().row(line))), line)
                    << screen.report().name << " takes a row for another in list " << list;
            }
    }
    // The lines of a list, each as these columns between blanks, or whole with its captions.
    static QStringList lines(ReportScreen& screen, int list, const QString& names = {})
    {
        // Reading a list thus checks its keys too, without the test asking for it.
        expectRowsToDiffer(screen, list);
        const grid::Model& model = screen.grid(list).model();
        QStringList all;
        // rowCount() takes in the subtotals, so they stand among the lines and a test has to
        // expect them.
        for (int line = 0; names.isEmpty() && line < model.rowCount(); ++line)
            all += test::captioned(screen, screen.report().lists[list].name, line);
        if (names.isEmpty()) return all;
        for (int line = 0; line < model.rowCount(); ++line) {
            QStringList cells;
            for (const QString& name : names.split(','))
                cells += model.text(line, columnNamed(model, name));
            // simplified() removes the blanks that empty cells leave. A subtotal without a name
            // becomes "20,000 700", and one with nothing in the columns asked for becomes an empty
            // text, which still counts as a line.
            all += cells.join(' ').simplified();
        }
        return all;
    }
    static void drill(ReportScreen& screen, int list, int line = 0)
    {
        test::doubleClick(screen, screen.report().lists[list].name, line);
    }

    static constexpr auto gangnam = "I24010200001";

  private:
    // Googletest makes a new fixture for each test, so this starts as false every time and the
    // first search() sets it.
    bool hasTwin_ = false;
};

// Bill 1 has a coupon, points, two payments, and was refunded three days later. Bills 2 and 3 were cancelled,
// one of them with a message for each payment. On bill 4 a dish was taken back after midnight; it was
// refunded too, and a cancelled bill has its number. Bill 5 has another cancel code, which only some reports
// leave out. 강남역점 has bills with the same numbers, from another till, and so has April.
class SalesInMarch : public TillReports {
  protected:
    // A refunded payment has 'B' and the day of the refund in bigo. On that day a row with 'Z'
    // repeats its bill_no under another sal_seq. So the 7,000 and 10,000 of bill 1 stand on the
    // 2nd as sal_seq 1 and on the 5th as sal_seq 9.
    SalesInMarch()
    {
        // The figures of a dish follow from its short row. Bill 1 has 2 dishes and a coupon of
        // 2,000, which gives amt 20,000, vat 1,800, code_dc 2,000 and point_dc 1,000. Bill 4 has a
        // promotion of 300, so balance_dc is 100, and its 2 and -1 dishes come to the 10,000 of
        // its os_master row. nullif() stores null where a coupon or promotion is 0, so the reports
        // meet nulls among the discounts.
        const QByteArray march = R"(
            insert into pi_1 (store_idx, prod_l1_cd, prod_l1_nm) values ('@', 'T1', '국') on conflict do nothing;
            insert into pi_master (store_idx, prod_cd, prod_l1_cd, prod_nm, tax_sw) values ('@', 'T1', 'T1', '새 국밥', '2'), ('@', 'T2', 'T1', '새 김치', '3')
            on conflict do nothing;
            insert into os_master (store_idx, sal_ymd, sal_seq, sal_amt, menu_dc, code_dc, point_dc, vat, cash, card, gc_rep, clr_cd)
            values ('@', '20200302', 1, 20000, 0, 2000, 1000, 1545, 7000, 10000, 0, null), ('@', '20200302', 2, 10000, 0, 0, 0, 909, 4000, 6000, 0, '04'),
                   ('@', '20200302', 3, 10000, 0, 0, 0, 909, 10000, 0, 0, '04'), ('@', '20200302', 5, 10000, 0, 600, 300, 909, 0, 0, 0, '01'),
                   ('@', '20200310', 4, 10000, 0, 0, 0, 909, 700, 200, 100, null),
                   ('@', '20200310', 4, 9, 0, 0, 0, 0, 9, 9, 9, '04');
            insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, kic_send_nm, qty, unit_price, amt, vat, code_dc,
                                  code_dccd, point_dc, prom_dc, balance_dc, clr_cd, pay_sw, ord_time, upd_dt, upd_empno, join_pre_tbl_no)
            select '@', day, seq, line, 'T1', 'T1', '100%국''밥', qty, 10000, qty * 10000, qty * 900, nullif(coupon, 0), '700001', nullif(coupon / 2, 0), nullif(promotion, 0), promotion / 3, clr, '1', '23:59:00',
                   day::date + 1 || ' 00:00:30', '0002', '001'
            from (values ('20200302', 1, 1, 2, 2000, 0, null), ('20200302', 2, 1, 2, 500, 40, null), ('20200302', 2, 2, 5, 0, 0, '04'),
                         ('20200302', 3, 1, 1, 0, 0, null), ('20200302', 5, 1, 1, 600, 0, null), ('20200310', 4, 1, 2, 0, 300, null), ('20200310', 4, 2, -1, 0, 0, null))
                   l (day, seq, line, qty, coupon, promotion, clr);
            insert into os_order_setitem (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_i_cd, prod_nm, qty, unit_price, amt, vat, pay_sw)
            values ('@', '20200310', 4, 1, 'T1', 'T2', '- 김치', 1, 500, 500, 0, '1');
            insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, pay_amt, card_type, card_month, cancel_yn, allpay_yn, bigo)
            values ('@', '20200302', 1, '2020030200100001-01', '01', 7000, null, null, 'N', 'B', '20200305'),
                   ('@', '20200302', 1, '2020030200100001-02', '02', 10000, 'LOTTE CARD', '0', 'N', 'B', '20200305'),
                   ('@', '20200305', 9, '2020030200100001-01', '01', 7000, null, null, 'Z', 'Z', null),
                   ('@', '20200305', 9, '2020030200100001-02', '02', 10000, null, null, 'Z', 'Z', null),
                   ('@', '20200302', 2, '2020030200100002-01', '01', 4000, null, null, 'Y', null, null),
                   ('@', '20200302', 2, '2020030200100002-02', '02', 6000, 'my lotte', '3', 'Y', null, null),
                   ('@', '20200302', 3, '2020030200100003-01', '01', 10000, null, null, 'Y', null, null),
                   ('@', '20200302', 5, '2020030200100005-01', '04', 9100, null, null, 'N', null, null),
                   ('@', '20200310', 4, '2020031000100004-01', '04', 10000, null, null, 'N', 'B', '20200312'),
                   ('@', '20200312', 8, '2020031000100004-01', '04', 10000, null, null, 'Z', 'Z', null);
            insert into os_giftpay (store_idx, sal_ymd, sal_seq, gift_cd, gift_nm, qty, gift_amt, totamt, etcnum, cancel_yn)
            values ('@', '20200310', 4, '01', '누리봄 상품권', 2, 10000, 20000, '01', 'Y'), ('@', '20200310', 4, '02', '백화점 상품권', 1, 5000, 5000, '01', 'Y');
            insert into os_cancel_msg (store_idx, sal_ymd, sal_seq, cancel_type, bill_no, cancel_msg)
            select store_idx, sal_ymd, sal_seq, '3', bill_no, '실수' from os_pay where sal_ymd = '20200302' and sal_seq < 3;
            insert into os_cancel_msg values ('@', '20200302', 2, '5', '1', '생신');
            insert into os_order_cancel_msg values ('@', '20200302', 3, 0, '변심'), ('@', '20200302', 3, 1, '품절'), ('@', '20200310', 4, 2, '오타');
            insert into os_etc_inwon (store_idx, sal_ymd, sal_seq, n11, n12, n21, n22, n31, n32, n41, n42, n51, n52, n61, n62)
            values ('@', '20200302', 1, 0, 5, 6, 7, 2, 1, 8, 9, 10, 11, 3, 0), ('@', '20200302', 2, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7),
                   ('@', '20200302', 5, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7);
            insert into os_staff_score values ('@', '20200302', 1, '0001', '가', '4'), ('@', '20200302', 1, '0001', '가', '0'), ('@', '20200302', 2, '0001', '가', '5'),
                                              ('@', '20200302', 1, '0002', '나', '3'), ('@', '20200302', 5, '0002', '나', '5'), ('@', '20200310', 4, '0001', '가', '2');
            insert into os_deliveryapp values ('@', '20200302', 1, '요기요'), ('@', '20200302', 5, '쿠팡'), ('@', '20200310', 4, '먹깨비 앱');
            insert into ms_point_detail (store_idx, sal_ymd, sal_seq, cust_cd) values ('@', '20200302', 1, '100001'), ('@', '20200302', 5, '100001'), ('@', '20200310', 4, '100002');
            update os_pay set upd_dt = sal_ymd::date + time '13:00:07' where store_idx = '@' and sal_ymd between '20200302' and '20200312';
            update os_order set pos_no = '003' where store_idx = '@' and sal_ymd between '20200302' and '20200312';)";
        // The text runs three times. In the second, '@' becomes the other store before enter() can
        // fill in 강남점, and 2020030200100001-01 turns into 2020030200900001-01. The third moves
        // days and receipt numbers to April alike. It repeats the products of the first, which
        // would fail without "on conflict do nothing". replace() changes an array in place, so
        // each variant needs its own copy of march.
        enter(march + QByteArray(march).replace("'@'", "'I24010200002'").replace("001000", "009000") +
              QByteArray(march).replace("202003", "202004"));
    }
};
