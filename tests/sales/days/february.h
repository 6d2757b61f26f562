#pragma once
#include "common/dm.h"
#include "sales/days/screens.h"
#include "sales/twin.h"
#include "screen/reports/report.h"
#include "subjects/store_filter.h"
#include "support/captions.h"
#include "support/report.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QPlainTextEdit>

inline constexpr int total = -1, secondTotal = -2; // lines of sums

// 강남점 in February 2012, which begins on a Wednesday:
//   3rd   bill 1   30,000 less 1,000 and a promotion of 2,000; cash and card; refunded on the 6th
//         bill 2   10,000 by card, a delivery; a cancelled bill of 7,000 has the same number
//   6th   bill 1   20,000 in certificates, 15,000 of them electronic, and 500 given back
inline test::Scene salesInFebruary{[] {
    db::Transaction transaction(tenant());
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
    addTwinOfSales();
    transaction.commit();
}};

class SalesInFebruary : public test::OneScreen<> {
  protected:
    SalesInFebruary() : OneScreen("HEAD", {}, &salesInFebruary) {}
    ~SalesInFebruary() override { EXPECT_EQ(messages.texts, QStringList()); }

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
inline std::map<QString, QString> figuresOf(const QWidget& screen, const char* grid, int line)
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
