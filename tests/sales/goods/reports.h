#pragma once
#include "common/dm.h"
#include "sales/goods/screens.h"
#include "screen/reports/report.h"
#include "support/captions.h"
#include "support/report.h"
#include "support/windows.h"

#include <gtest/gtest.h>

class GoodsWindows : public test::OneReport {
  protected:
    explicit GoodsWindows(const char* user = "HEAD", test::Scene* scene = &test::sharedDemo)
        : OneScreen(user, {}, scene)
    {
    }
    ~GoodsWindows() override { EXPECT_EQ(messages.texts, QStringList()); }
    void searchMarch(void (*show)(), const QString& store = "강남점")
    {
        open(show);
        if (auto* period = screen->filters().find<PeriodFilter>())
            period->setPeriod({2019, 3, 1}, {2019, 3, 31});
        if (auto* month = screen->filters().find<MonthFilter>()) month->setMonth({2019, 3, 1});
        if (!store.isEmpty()) test::type(*screen, "OptionStore", store);
        screen->search();
    }
    const grid::Model& model() const { return screen->grid().model(); }
    QString total(const QByteArray& field) const { return model().footerText(model().columnOf(field)); }
    // Each line, subtotals too, as the texts of these columns or of all.
    QStringList lines(const QByteArrayList& fields = {}) const
    {
        QStringList lines;
        for (int line = 0; line < model().rowCount(); ++line) {
            QStringList cells;
            for (int column = 0; fields.isEmpty() && column < model().columnCount(); ++column)
                cells += model().text(line, column);
            for (const QByteArray& field : fields)
                cells += model().text(line, model().columnOf(field));
            lines += cells.join('|');
        }
        return lines;
    }
    // What stands at each caption of a line.
    QStringList captioned() const
    {
        QStringList lines;
        for (int line = 0; line < model().rowCount(); ++line)
            lines += test::captioned(*screen, screen->report().lists.first().name, line);
        return lines;
    }
    QString cell(const QString& goods, const QByteArray& field) const
    {
        const int line = model().find({{"PROD_NM", goods}});
        return line < 0 ? "no row" : model().text(line, model().columnOf(field));
    }
};

// March 2019 in 강남점, and one bill of 강남역점. One more row here changes the totals of all tests: a case
// adds rows of its own.
inline test::Scene march{[] {
    test::asMaker(R"(
    create temp table bills (shop, day, seq, clr, amt, cash, card) as values
        (1, '20190305', 1, null, 37000, 18500, 18500), (1, '20190228', 2, null, 15000, 5000, 10000),
        (1, '20190306', 3, '01', 9000, 0, 9000), (1, '20190306', 4, '04', 9000, 0, 9000),
        (1, '20190306', 5, null, -9000, -9000, 0), (1, '20190307', 6, null, 11000, 0, 0), (2, '20190307', 7, null, 33000, 33000, 0);
    create temp view bill as select 'I2401020000' || shop as store, * from bills;
    insert into os_master (store_idx, sal_ymd, sal_seq, clr_cd, sal_amt, menu_dc, code_dc, point_dc, balance_dc, prom_dc, cash, card,
                           tbl_no, pos_no, cal_empno, sal_dt)
    select store, day, seq, clr, amt, dc, 4 * dc, 3 * dc, dc / 2, 2 * dc, cash, card, '001', case seq when 2 then '009' else '001' end,
           '0001', day::date || ' 12:00:00'
    from bill cross join lateral (select case seq when 1 then 100 end) d (dc);
    insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, prod_l2_cd, prod_l3_cd, kic_send_nm,
                          qty, unit_price, amt, vat, ord_gb, scale_g, clr_cd, upd_dt, upd_empno, pos_no)
    select store, day, seq, line, prod_cd, prod_l1_cd, prod_l2_cd, prod_l3_cd, prod_nm, qty, price, l.amt, vat, kind, grams, l.clr,
           day::date || ' 13:10:00', case line when 3 then '0099' else '0002' end, '002' -- whom the store doesn't know
    from (values (1, 1, '000001', 2, 9000, 18000, 1600, null, null, null), (1, 2, '000025', 1, 15000, 15000, 1300, null, 100, null),
                 (1, 3, '000022', 1, 4000, 4000, 0, 'T', 250, null), (2, 1, '000025', 1, 15000, 15000, 1300, null, null, null),
                 (3, 1, '000001', 1, 9000, 9000, 800, null, null, null), (4, 1, '000001', 1, 9000, 9000, 800, null, null, null),
                 (5, 1, '000001', -1, -9000, -9000, -800, null, null, null), (5, 2, '000001', 1, 9000, 9000, 800, null, null, '01'),
                 (5, 3, '000019', 2, 2500, 0, 0, 'S', null, null), (6, 1, '900001', 1, 11000, 11000, 1000, null, null, null),
                 (7, 1, '900001', 3, 11000, 33000, 3000, null, null, null)) l (seq, line, prod_cd, qty, price, amt, vat, kind, grams, clr)
    join bill using (seq) join (select store_idx as store, prod_cd, prod_nm, prod_l1_cd, prod_l2_cd, prod_l3_cd from pi_master) m using (store, prod_cd);
    update os_order set kic_send_nm = '옛 ''찌개\', menu_dc = 100, code_dc = 400, point_dc = 300, prom_dc = 200, balance_dc = 50,
        upd_dt = '2019-03-05 05:59:00'
    where sal_ymd = '20190305' and tbl_sal_seq = 1;
    insert into os_order_setitem (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_i_cd, prod_nm, kic_send_nm, qty, unit_price, amt, vat, clr_cd)
    select store, day, seq, line, case seq when 3 then '000001' else '000025' end, goods, '- ' || name, '누리봄 점심세트', qty, c.amt, qty * c.amt, 0, c.clr
    from (values (1, 2, '000019', '사이다', 2, 250, null), (1, 2, '000020', '매실차', 1, 700, '01'), (2, 1, '000019', '사이다', 1, 200, null),
                 (3, 1, '000019', '사이다', 1, 30, null), (1, 2, '000020', '매실차', 1, 900, '04'))
         c (seq, line, goods, name, qty, amt, clr) join bill using (seq);
    insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, cancel_yn, allpay_yn, bigo, upd_dt) values
        ('I24010200001', '20190228', 2, '2019022800100002-01', 'N', 'B', '20190306', '2019-02-28 12:30:00'),
        ('I24010200001', '20190228', 2, '2019022800100002-02', 'N', 'B', '20190306', '2019-02-28 12:31:00'),
        ('I24010200001', '20190306', 9, '2019022800100002-01', 'Z', 'Z', null, '2019-03-06 20:00:00'),
        ('I24010200002', '20190306', 9, '2019022800100002-01', 'Z', 'Z', null, '2019-03-06 21:00:00');
    insert into ti_master (store_idx, floor, tbl_no, tbl_nm) values ('I24010200001', 77, '001', '옥상');
    update pi_master set bcd_no = '8801' where store_idx = 'I24010200001' and prod_cd = '000001';
    update pi_2_erp_group set prod_l2_cd = 'M' || prod_l2_cd;
    update pi_3_erp_group set prod_l2_cd = 'M' || prod_l2_cd, prod_l3_cd = 'S' || prod_l3_cd;
    update pi_master_erp_group set prod_l2_cd = 'M' || prod_l2_cd, prod_l3_cd = 'S' || prod_l3_cd)");
}};

class GoodsReport : public GoodsWindows {
  protected:
    explicit GoodsReport(const char* user = "HEAD") : GoodsWindows(user, &march) {}
};
