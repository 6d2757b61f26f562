#include "common/dm.h"
#include "platform/folders.h"
#include "platform/office/reader.h"
#include "sales/goods/screens.h"
#include "screen/reports/report.h"
#include "subjects/store_filter.h"
#include "support/report.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QComboBox>
#include <QFile>
#include <QRegularExpression>
#include <QScopeGuard>
#include <QTest>

namespace {

// March 2019 in 강남점, and one bill of 강남역점.
const char* const march = R"(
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
    update pi_master_erp_group set prod_l2_cd = 'M' || prod_l2_cd, prod_l3_cd = 'S' || prod_l3_cd;)";

class GoodsReport : public test::OneReport {
  protected:
    explicit GoodsReport(const char* user = "HEAD") : OneScreen(user) { tenant().script(march); }
    ~GoodsReport() override { EXPECT_EQ(messages.texts, QStringList()); }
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
    QString cell(const QString& goods, const QByteArray& field) const
    {
        const int line = model().find({{"PROD_NM", goods}});
        return line < 0 ? "no row" : model().text(line, model().columnOf(field));
    }
};

// They differ in the cancel codes that they respect, in components and in the promotion discount.
TEST_F(GoodsReport, EachCountsByItsOwnRule)
{
    const struct {
        void (*show)();
        QMap<QByteArray, QString> totals;
        QString line = {}; // one of them
    } cases[] = {
        {ShowSaleInquiryForGoodsForm,
         {{"AMTSUM", "23,300"}, {"TOTAMT", "29,300"}, {"VAT", "1,800"}, {"QTY", "6"}},
         "4|식사|옛 '찌개\\|8801|9,000|2|18,000|17,000|15,400|1,600|500|300|200"},
        {ShowSaleInquiryForGoods123Form,
         {{"AMTSUM", "23,300"}, {"TOTAMT", "29,300"}, {"VAT", "1,800"}, {"QTY", "6"}},
         "1|식사|찌개|장찌개|M000001|옛 '찌개\\|8801|9,000|2|18,000|17,000|15,400|1,600|500|300|200"},
        {ShowSaleInquiryForStoreGoodsForm,
         {{"AMTSUM", "23,300"}, {"TOTAMT", "29,300"}, {"VAT", "1,800"}, {"QTY", "6"}},
         "1|강남점|식사|옛 '찌개\\|8801|9,000|2|18,000|17,000|15,400|1,600|500|300|200"},
        {ShowSaledayToStoreForm,
         {{"AMT", "23,250"}, {"TOTAMT", "29,300"}, {"QTY", "6"}, {"DC", "1,050"}},
         "2019-03-05|S0001|강남점|000001|옛 '찌개\\|2|18,000|1,050|16,950"},
        {ShowSaleInquiryForGoodsTakeForm,
         {{"AMTSUM", "4,000"}},
         "1|포장상품|햅쌀 4kg|000022|8800999900518|4,000|1|4,000|4,000|4,000|0|0|0|0"},
        {ShowSaleInquiryForGoodsFForm,
         {{"AMTSUM", "19,300"}, {"TOTAMT", "20,300"}, {"QTY", "3"}},
         "4|식사|옛 '찌개\\|8801|9,000|2|18,000|17,000|15,400|1,600|500|300|200"},
        {ShowSaleInquiryForGoodsSaleGForm,
         {{"AMTSUM", "23,300"}, {"TOTAMT", "29,300"}, {"QTY", "6"}, {"SCALE_G", "450"}},
         "2|식사|옛 '찌개\\|8801|2|0|18,000|17,000|15,400|1,600|500|300|200"},
        {ShowSaleInquiryForGoodsKidForm,
         {{"AMTSUM", "23,500"},
          {"TOTAMT", "29,300"},
          {"QTY", "6"},
          {"LIST_PRICE", "65,000"},
          {"AT_LIST_PRICE", "43,500"},
          {"OVER_LIST_PRICE", "-14,200"}},
         "3|식사|옛 '찌개\\|8801|9,000|2|18,000|0|18,000|17,200|15,600|1,600|500|300"},
        {ShowSaleInquiryForERPGoodsForm,
         {{"AMTSUM", "12,500"}, {"TOTAMT", "18,300"}, {"QTY", "5"}},
         "6|주력|옛 '찌개\\|M000001|9,000|2|18,000|17,200|15,600|1,600|500|300"},
        {ShowSaleInquiryForERPStoreGoodsForm,
         {{"AMTSUM", "12,500"}, {"TOTAMT", "18,300"}, {"QTY", "5"}},
         "4|강남점|주력|옛 '찌개\\|M000001|9,000|2|18,000|17,200|15,600|1,600|500|300"},
        {ShowSaleInquiryForSetGoodsForm,
         {{"AMTSUM", "21,300"}, {"TOTAMT", "22,300"}, {"QTY", "3"}},
         "4|식사|옛 '찌개\\|9,000|2|18,000|17,000|15,400|1,600|500|300|200"},
        {ShowSaleInquiryForGoodsDetailForm,
         {{"AMTSUM", "32,000"}, {"TOTAMT", "38,000"}, {"QTY", "9"}},
         "강남점|식사|옛 '찌개\\|9,000|2|18,000|17,000|15,400|1,600|500|300|200"},
        {ShowSaleInquiryForpurchaseForm,
         {{"AMTSUM", "32,000"},
          {"TOTAMT", "38,000"},
          {"QTY", "9"},
          {"PURAMT", "18,060"},
          {"RATE", "43.56 %"}},
         "식사||||6|29,000|28,000|25,400|2,600|500|300|200|24,350|10,700|17,300|61.79 %"},
        {ShowSaleMoreInquiryForGoodsForm,
         {{"AMTSUM", "23,000"},
          {"TOTAMT", "29,000"},
          {"QTY", "7"},
          {"TOTALPER", "30.95"},
          {"CASH", "4,500"},
          {"CARD", "8,500"}},
         "3|식사|옛 '찌개\\|8801|9,000|2|18,000|17,000|15,400|1,600|500|300|9,000|50.0|9,000|50.0|18,000|"
         "42.86|200"},
        {ShowSaleInquiryForPIGoodsForm,
         {{"AMTSUM", "32,300"}, {"TOTAMT", "38,300"}, {"QTY", "7"}, {"DC", "1,000"}},
         "식사|4|29,300|28,300|25,700|2,600|1,000|96.6"},
        {ShowSaleInquiryForABCGoodsForm,
         {{"AMTSUM", "32,000"}, {"AMT", "38,000"}, {"QTY", "6"}, {"RATE", "99.38%"}, {"DC", "1,000"}},
         "1|A|식사|옛 '찌개\\|9,000|2|18,000|17,000|55.90%|1,000"},
        {ShowSaleInquiryForPITimeForm, {{"FIGURE", "32,000"}, {"FIGURE@05", "17,000"}}},
        {ShowSaleInquiryForPITime2Form, {{"AMTSUM@13", "24,000"}, {"QTY@05", "2"}, {"QTY@06", "0"}}},
        {ShowSaleInquiryForPIMonthForm, {{"FIGURE@201902", "15,200"}, {"FIGURE@201903", "33,030"}}},
        {ShowSaleInquiryForPIDayForm,
         {{"FIGURE", "33,030"}, {"FIGURE@20190306", "-15,170"}, {"FIGURE@20190331", "0"}}},
        {ShowSaleForOrdEmpNoForm, {{"FIGURE", "28,000"}, {"FIGURE@I240102000010002", "28,000"}}},
        {ShowSaleForCalEmpNoForm, {{"FIGURE", "32,000"}, {"FIGURE@I240102000010001", "32,000"}}},
    };
    for (const auto& [show, totals, line] : cases) {
        searchMarch(show);
        EXPECT_TRUE(line.isEmpty() || lines().contains(line)) << screen->report().name << '\n'
                                                              << lines().join('\n').toStdString();
        for (const auto& [field, expected] : totals.asKeyValueRange()) {
            ASSERT_GE(model().columnOf(field), 0) << screen->report().name << ' ' << field.constData();
            EXPECT_EQ(total(field), expected) << screen->report().name << ' ' << field.constData();
            if (const QByteArray slot = field.mid(field.indexOf('@') + 1);
                slot.size() <= 8 && slot != field) {
                const QString caption = model().columns()[model().columnOf(field)].caption;
                EXPECT_TRUE(caption.startsWith(slot.right(2)))
                    << caption.toStdString() << " over " << slot.constData();
            }
        }
        EXPECT_EQ(test::withoutTotal(screen->grid()), QStringList()) << screen->report().name;
        const int sold = model().columnOf("GOODS_NM") < 0 ? -1 : model().find({{"GOODS_NM", "옛 '찌개\\"}});
        if (sold >= 0) {
            const auto sum = [&](const QString& captions) {
                int amount = 0;
                for (int column = 0; column < model().columnCount(); ++column)
                    if (model().columns()[column].caption.contains(QRegularExpression(captions)))
                        amount += model().text(sold, column).remove(',').toInt();
                return amount;
            };
            EXPECT_EQ(sum("^총매출") - sum("할인"), sum("^매출합계$")) << screen->report().name;
            if (model().columnOf("PDC") >= 0) {
                EXPECT_EQ(sum("^할인$") - sum("^P할인$"), 500 - 300) << screen->report().name;
            }
            if (model().columnOf("PUREAMT") >= 0) {
                EXPECT_EQ(sum("^순매출$") + sum("^부가세$"), sum("^매출합계$")) << screen->report().name;
            }
        }
        if (auto* period = screen->filters().find<PeriodFilter>()) {
            period->setPeriod({2019, 3, 31}, {2019, 3, 1});
            screen->search();
            for (const QByteArray& field : totals.keys())
                EXPECT_TRUE(total(field).remove(QRegularExpression("[^1-9]")).isEmpty())
                    << screen->report().name << ' ' << field.constData();
        }
    }
}

// The report of days reads the lines.
TEST_F(GoodsReport, MonthsFollowWhatChangesAfterTheyWereSummed)
{
    const auto show = [&](void (*window)()) {
        openBeside(window).filters().find<MonthFilter>()->setMonth({2019, 3, 1});
        test::type(*screen, "OptionStore", "강남점");
        return screen;
    };
    const auto days = show(ShowSaleInquiryForPIDayForm), months = show(ShowSaleInquiryForPIMonthForm);
    const auto sumOf = [&](const auto& window, const QByteArray& field) {
        screen = window;
        screen->search();
        return total(field);
    };
    for (const char* change : {"select", "update os_order set clr_cd = '01' where sal_ymd = '20190307'",
                               "update os_pay set bigo = '20190401' where bigo = '20190306'",
                               "update os_pay set bigo = '20190307' where bigo = '20190401'",
                               "update os_master set sal_ymd = '20190401' where sal_ymd = '20190305'",
                               "delete from os_order_setitem where sal_ymd = '20190228'",
                               "insert into os_pay (store_idx, sal_ymd, sal_seq, cancel_yn, allpay_yn, bigo) "
                               "values ('I24010200001', '20190307', 6, 'N', 'B', '20190301')",
                               "update os_order set clr_cd = null where sal_ymd = '20190307'"}) {
        tenant().script(change);
        for (const char* job : {"select", "call job_sums_of_goods()"}) {
            test::asMaker(job);
            EXPECT_EQ(sumOf(months, "FIGURE@201903"), sumOf(days, "FIGURE")) << change << "; " << job;
        }
    }
    EXPECT_GT(ask("select count(*) from goods_day_sum where count_ymd ^@ '201903'").toInt(), 0);
    EXPECT_EQ(ask("select count(*) from goods_day_due where first_day < '2020' or first_day is null"),
              "0"); // all summed
    for (const auto& window : {days, months})
        test::click(*window, "CbQtyBox");
    EXPECT_EQ(sumOf(months, "FIGURE@201903"), sumOf(days, "FIGURE")) << "quantities";

    tenant().script(R"(
        insert into os_master (store_idx, sal_ymd) values ('I9', to_char(current_date, 'YYYYMMDD'));
        insert into os_master (store_idx, sal_ymd) values ('I9', to_char(current_date - 1, 'YYYYMMDD')), ('I9', null))");
    EXPECT_EQ(ask("select count(*) from goods_day_due where store_idx = 'I9'"), "2")
        << "the first days of a new store";
    // Every day is due again after an upgrade that counts otherwise; the last ones stay so.
    test::asMaker("update goods_day_due set first_day = '20190101'; call job_sums_of_goods()");
    const QDate today = QDate::currentDate();
    for (const auto& window : {days, months})
        window->filters().find<MonthFilter>()->setMonth(today);
    EXPECT_EQ(sumOf(months, "FIGURE@" + today.toString("yyyyMM").toUtf8()), sumOf(days, "FIGURE"));
}

// A component may be of another class than its set. Two codes with one name are one class, unless it is
// sought by code.
TEST_F(GoodsReport, ClassesAddUpToTheWhole)
{
    tenant().script(R"(
        insert into pi_1 (store_idx, prod_l1_cd, prod_l1_nm, seq) values ('I24010200001', '0099', '식사', 99);
        update pi_master set prod_l1_cd = '0099' where store_idx = 'I24010200001' and prod_cd = '900001';
        update os_order set prod_l1_cd = '0099' where store_idx = 'I24010200001' and prod_cd = '900001')");
    const struct {
        void (*show)();
        const char* field;
        int ofTheOtherCode = 0;
    } windows[] = {{ShowSaleInquiryForGoodsForm, "AMTSUM"},
                   {ShowSaleInquiryForGoods123Form, "AMTSUM"},
                   {ShowSaleInquiryForStoreGoodsForm, "AMTSUM"},
                   {ShowSaledayToStoreForm, "AMT"},
                   {ShowSaleInquiryForGoodsSaleGForm, "AMTSUM"},
                   {ShowSaleInquiryForGoodsKidForm, "AMTSUM"},
                   {ShowSaleInquiryForSetGoodsForm, "AMTSUM"},
                   {ShowSaleInquiryForpurchaseForm, "AMTSUM"},
                   {ShowSaleMoreInquiryForGoodsForm, "AMTSUM"},
                   {ShowSaleInquiryForPITimeForm, "FIGURE", 11000},
                   {ShowSaleInquiryForPITime2Form, "AMTSUM@13", 11000},
                   {ShowSaleForCalEmpNoForm, "FIGURE", 11000},
                   {ShowSaleInquiryForPIMonthForm, "FIGURE"},
                   {ShowSaleInquiryForPIDayForm, "FIGURE"}};
    for (const auto& window : windows) {
        searchMarch(window.show);
        const auto sum = [&] { return total(window.field).remove(',').toInt(); };
        int left = sum();
        EXPECT_GT(left, 0);
        const int all = model().rowCount();
        for (const char* sold : {"식사", "주류·음료", "포장상품"}) {
            test::choose(*screen, "CbPiCode", sold);
            screen->search();
            left -= sum();
            EXPECT_LT(model().rowCount(), all) << screen->report().name;
        }
        EXPECT_EQ(left, window.ofTheOtherCode) << screen->report().name;

        test::choose(*screen, "CbPiCode", "전체");
        const char* const ofTheOldName = window.show == ShowSaleMoreInquiryForGoodsForm ? "0" : "2";
        for (const auto& [box, text, sold] :
             {std::tuple("edtBcd", "8801", "1"), {"edtGoods", "옛", ofTheOldName}}) {
            auto* edit = screen->findChild<QLineEdit*>(box);
            if (!edit) continue;
            edit->setText(text);
            screen->search();
            EXPECT_EQ(total("QTY"), sold) << screen->report().name << ' ' << box;
            edit->clear();
        }
    }
    searchMarch(ShowSaleInquiryForGoodsFForm); // always for one code
    EXPECT_EQ(total("AMTSUM"), "8,300");
    tenant().exec("delete from erp_store_supervisor where store_idx = 'I24010200001'");
    for (const auto show :
         {ShowSaleInquiryForGoodsForm, ShowSaleInquiryForGoodsSaleGForm, ShowSaleInquiryForGoodsDetailForm}) {
        searchMarch(show, "");
        test::choose(*screen, "bsSkinComboBox1", "정유진"); // who looks after 강남역점 alone
        screen->search();
        EXPECT_EQ(total("AMTSUM"), "33,000") << screen->report().name;
    }
}

TEST_F(GoodsReport, ClassesStandTogetherAndSwitchesMergeRows)
{
    searchMarch(ShowSaleInquiryForGoodsForm);
    EXPECT_EQ(lines({"NO", "GOODS_NM", "UNIT_PRICE", "QTY"}),
              (QStringList{"1|누리봄 점심세트|15,000|0", "2|사이다|200|-1", "3|사이다|250|2",
                           "4|옛 '찌개\\|9,000|2", "5|우렁된장찌개|-9,000|-1", "6|점주특선 순두부|11,000|1",
                           "식사|||3", "8|사이다|2,500|2", "주류·음료|||2", "10|햅쌀 4kg|4,000|1",
                           "포장상품|||1"}));
    test::type(*screen, "edtGoods", "'찌개\\\n");
    EXPECT_EQ(total("QTY"), "2");
    test::click(*screen, "Chk_Last");
    test::click(*screen, "Chk_Price");
    test::find<QLineEdit>(*screen, "edtGoods")->setText("찌개");
    screen->search();
    EXPECT_EQ(lines({"GOODS_NM", "UNIT_PRICE", "QTY"}), (QStringList{"우렁된장찌개|0|1", "||1"}));

    searchMarch(ShowSaleInquiryForGoodsSaleGForm); // a component in its own class, with the grams of its set
    test::choose(*screen, "CbPiCode", "주류·음료");
    screen->search();
    EXPECT_EQ(total("SCALE_G"), "100");
    searchMarch(ShowSaleInquiryForPIGoodsForm);
    EXPECT_EQ(lines({"PROD_L1_NM", "RATE"}), (QStringList{"식사|96.6", "주류·음료|100.0", "포장상품|100.0"}));
    EXPECT_EQ(test::barsOf(*screen, "DBChart1"), " 28300 0 4000");
    searchMarch(ShowSaledayToStoreForm);
    test::choose(*screen, "CbPiCode", "주류·음료");
    test::choose(*screen, "CbPiCode2", "음료");
    screen->search();
    EXPECT_EQ(total("AMT"), "300");
    // A dish counts where it was sold, also when it has left its class.
    tenant().exec(
        "update pi_master set prod_l1_cd = '', prod_l2_cd = '', prod_l3_cd = '' where prod_cd = '000001'");
    test::choose(*screen, "CbPiCode", "식사");
    test::choose(*screen, "CbPiCode2", "찌개");
    test::choose(*screen, "CbPiCode3", "장찌개");
    screen->search();
    EXPECT_EQ(lines({"PROD_CD", "AMT"}).join(" "), "000001|16,950 000001|-9,000 900001|11,000");
    tenant().exec("update pi_master set pur_tot_amt = null"); // not known yet
    searchMarch(ShowSaleInquiryForpurchaseForm);
    EXPECT_TRUE(lines({"GOODS_NM", "PURAMT", "SALTOT", "RATE"}).contains("옛 '찌개\\|0|17,000|100.00 %"))
        << lines().join('\n').toStdString();
}

TEST_F(GoodsReport, TheDatabaseAddsUpEachStore)
{
    tenant().exec(R"(
        update os_order o set prod_l3_cd = m.prod_l3_cd from pi_master m
        where m.store_idx = o.store_idx and m.prod_nm = '묵은지김치찌개' and o.prod_cd = '900001' and sal_ymd = '20190307')");
    searchMarch(ShowSaleInquiryForStoreGoodsForm, "강남");
    test::click(*screen, "Chk_Last");
    test::choose(*screen, "CbPiCode2", "찌개");
    screen->search();
    EXPECT_EQ(lines({"NO", "UNIT_PRICE", "QTY"}), (QStringList{"1|0|1", "2|11,000|1", "강남점 소계|11,000|2",
                                                               "3|11,000|3", "강남역점 소계|11,000|3"}));
    test::choose(*screen, "CbPiCode", "식사");
    test::choose(*screen, "CbPiCode2", "찌개");
    test::choose(*screen, "CbPiCode3", "장찌개");
    screen->search();
    EXPECT_EQ(lines({"NO", "UNIT_PRICE", "QTY"}), (QStringList{"1|0|1", "강남점 소계|0|1"}));
    searchMarch(ShowSaleInquiryForGoods123Form);
    EXPECT_TRUE(lines({"NO"}).contains("대분류 소계"));
    tenant().exec(
        "update os_order set kic_send_nm = '순두부' where prod_cd = '900001' and sal_ymd = '20190307'");
    searchMarch(ShowSaleInquiryForGoods123Form, "강남");
    test::type(*screen, "edtGoods", "순두부\n");
    EXPECT_EQ(lines({"GOODS_NM", "UNIT_PRICE", "QTY"}).first(), "순두부|11,000|4") << "in both stores";
    searchMarch(ShowSaleInquiryForERPStoreGoodsForm);
    test::choose(*screen, "CbPiCode", "주력");
    EXPECT_EQ(test::find<QComboBox>(*screen, "CbPiCode2")->count(), 2);
    test::choose(*screen, "CbPiCode2", "식사류");
    test::choose(*screen, "CbPiCode3", "전체 식사");
    screen->search();
    EXPECT_EQ(total("QTY"), "3");
}

TEST_F(GoodsReport, TheWorkbookHasWhatWasSearchedAndATitleUnlessItIsPlain)
{
    const auto takeSheet = [](const char* folder) {
        const QString file = workFolder(folder) + "/매장별상품별매출조회(2019-03-01-2019-03-31).xlsx";
        const office::Table sheet = office::readWorkbook(file).first();
        QFile::remove(file);
        return sheet;
    };
    searchMarch(ShowSaleInquiryForStoreGoodsForm);
    screen->filters().find<PeriodFilter>()->setPeriod({2020, 1, 1}, {2020, 1, 2});
    screen->command(Tool::Excel);
    messages.texts.clear();
    const office::Table titled = takeSheet("Excel");
    EXPECT_EQ(titled.cell(0, 0), "매장별상품별매출조회 : 2019-03-01 ~ 2019-03-31");
    EXPECT_EQ(titled.rows.last().value(0), "총 계");
    EXPECT_EQ(titled.rows.last().value(8), "23300");
    test::click(*screen, "bsSkinButton1");
    EXPECT_EQ(takeSheet("Report").rows, titled.rows.mid(1));

    const std::tuple<void (*)(), const char*, const char*> books[] = {
        {ShowSaleInquiryForGoodsForm, "상품별매출조회(2019-03-01~2019-03-31)", "강남점 2019-03-01"},
        {ShowSaleInquiryForPITimeForm, "상품 시간대 별 매출조회(2019-03-01~2019-03-31)", "강남점 2019-03-01"},
        {ShowSaleInquiryForPIMonthForm, "상품 월별 매출조회(2019)", "강남점 2019년"}};
    for (const auto& [show, file, title] : books) {
        searchMarch(show);
        screen->command(Tool::Excel);
        messages.texts.clear();
        const QString book = workFolder("Excel") + '/' + file + ".xlsx";
        EXPECT_TRUE(office::readWorkbook(book).first().cell(0, 0).contains(title)) << file;
    }

    const auto setPlain = [](const QString& franchises) {
        TDM::instance().IniInfo.WriteString("INSTALLATION", "STORE_GOODS_PLAIN_EXCEL_FRANCHISES", franchises);
    };
    setPlain("F00000000000, " + GetFranchiseIdx());
    const auto restore = qScopeGuard([&] { setPlain({}); });
    searchMarch(ShowSaleInquiryForStoreGoodsForm);
    screen->command(Tool::Excel);
    EXPECT_EQ(takeSheet("Report").rows, titled.rows.mid(1));
}

TEST_F(GoodsReport, AWeekOfTheDemoChainAgreesWithTheTillsRows)
{
    const QDate last = QDate::currentDate(), first = last.addDays(-6);
    const db::Row expected =
        tenant()
            .query(R"(
        with bill as (
            select store_idx, sal_ymd, sal_seq, 1 as sign from os_master where sal_ymd between :from and :to
            union all
            select distinct store_idx, sal_ymd, sal_seq, -1 from os_pay
            where bigo between :from and :to and cancel_yn = 'N' and allpay_yn = 'B'),
        line as (
            select sign, m.clr_cd as bill_clr_cd, o.*,
                   amt - coalesce(o.menu_dc, 0) - coalesce(o.code_dc, 0) - coalesce(o.point_dc, 0) - coalesce(o.prom_dc, 0) as net
            from bill join os_master m using (store_idx, sal_ymd, sal_seq) join os_order o using (store_idx, sal_ymd, sal_seq)
            where store_idx = 'I24010200001' and o.clr_cd is null)
        select sum(sign * net) as amtsum, sum(sign * vat) as vat,
               sum(sign * qty * case when qty < 0 and amt < 0 then abs(unit_price) else unit_price end) as totamt,
               (select sum(sign * net) from line where bill_clr_cd is distinct from '04') as of_lines
        from (select sign, net, vat, qty, unit_price, amt from line where bill_clr_cd is null
              union all
              select sign, c.amt, c.vat, c.qty, c.unit_price, c.amt
              from line join os_order_setitem c using (store_idx, sal_ymd, sal_seq, tbl_sal_seq)
              where bill_clr_cd is null and c.clr_cd is null) sold)",
                   {{"from", first.toString("yyyyMMdd")}, {"to", last.toString("yyyyMMdd")}})
            .first();
    const auto searchWeek = [&](void (*show)()) {
        test::type(open(show), "OptionStore", "강남점");
        screen->filters().find<PeriodFilter>()->setPeriod(first, last);
        screen->search();
    };
    const auto money = [&](const char* field) {
        return QLocale(QLocale::English).toString(expected.text(field).toDouble(), 'f', 0);
    };
    for (const auto show :
         {ShowSaleInquiryForGoodsForm, ShowSaleInquiryForGoods123Form, ShowSaleInquiryForStoreGoodsForm}) {
        searchWeek(show);
        for (const char* field : {"TOTAMT", "AMTSUM", "VAT"})
            EXPECT_EQ(total(field), money(field)) << screen->report().name << ' ' << field;
    }
    for (const auto show : {ShowSaleInquiryForPITimeForm, ShowSaleForOrdEmpNoForm, ShowSaleForCalEmpNoForm}) {
        searchWeek(show);
        EXPECT_EQ(total("FIGURE"), money("of_lines")) << screen->report().name;
    }
    searchWeek(ShowSaleInquiryForPITime2Form);
    double hours = 0;
    for (int hour = 0; hour < 24; ++hour)
        hours += total("AMTSUM@" + QByteArray::number(hour).rightJustified(2, '0')).remove(',').toDouble();
    EXPECT_EQ(hours, expected.text("of_lines").toDouble());
}

TEST_F(GoodsReport, AClassThatWasPaidNeitherWayHasSharesOfZero)
{
    tenant().exec(
        "update os_master set clr_cd = '01' where sal_ymd = '20190228'"); // its refund lowers nothing
    searchMarch(ShowSaleMoreInquiryForGoodsForm);
    EXPECT_TRUE(lines({"TOTALPER"}).contains("31.58"));
    tenant().exec("update os_master set card = 0 where sal_ymd like '2019%'");
    screen->search();
    EXPECT_FALSE(lines({"CASHPER", "CARDPER"}).contains("100.0|100.0")) << "all was paid in cash";
    tenant().exec("update os_master set cash = 0 where sal_ymd like '2019%'");
    screen->search();
    EXPECT_EQ(lines({"CASHPER", "CARDPER"}).last(), "0.0|0.0");
}

TEST_F(GoodsReport, BoxesFollowOnlyWhatTheyDependOn)
{
    const auto box = [&](const char* name) { return test::find<QComboBox>(*screen, name); };
    for (const auto show : {ShowSaleForOrdEmpNoForm, ShowSaleInquiryForPIDayForm}) {
        test::choose(open(show), "CbPiCode", "일품요리");
        test::type(*screen, "OptionStore", "강남");
        EXPECT_EQ(box("CbPiCode")->currentText(), "일품요리");
        test::type(*screen, "OptionStore", "강남역점\n");
        EXPECT_EQ(box("CbPiCode")->currentText(), "전체");
    }
    for (const auto show : {ShowSaleInquiryForStoreGoodsForm, ShowSaledayToStoreForm}) {
        test::choose(open(show), "CbPiCode", "일품요리");
        test::type(*screen, "OptionStore", "강남역점\n");
        EXPECT_EQ(box("CbPiCode")->currentText(), "전체");
    }
    for (const auto show : {ShowSaleInquiryForPITimeForm, ShowSaleInquiryForPITime2Form}) {
        EXPECT_EQ(test::find<QComboBox>(open(show), "CbPosNo")->count(), 1) << "without a store";
        test::type(*screen, "OptionStore", "강남");
        test::find(*screen, "OptionStartDate")->setFocus();
        QTest::keyClick(test::find(*screen, "OptionStartDate"), Qt::Key_Down);
        EXPECT_GT(box("CbPosNo")->count(), 1);
    }
    open(ShowSaleInquiryForERPStoreGoodsForm);
    EXPECT_GT(box("CbPiCode2")->count(), 1);
    test::choose(*screen, "CbPiCode", "주력");
    EXPECT_EQ(box("CbPiCode3")->count(), 1);

    tenant().script(
        "update pi_1 set use_yn = 'N' where prod_l1_nm = '일품요리'; "
        "update pi_1 set prod_l1_nm = '역점 식사' where store_idx = 'I24010200002' and prod_l1_nm = '식사'");
    for (const auto show : {ShowSaleInquiryForPITimeForm, ShowSaleInquiryForPITime2Form})
        EXPECT_EQ(test::find<QComboBox>(open(show), "CbPiCode")->findText("일품요리"), -1);
    test::type(open(ShowSaleInquiryForGoodsFForm), "OptionStore", "강남역점");
    EXPECT_GE(box("CbPiCode")->findText("역점 식사"), 0);
    const int classes = box("CbPiCode")->count();
    EXPECT_EQ(box("CbPiCode")->findText("일품요리"), -1);
    test::loseConnection();
    test::type(*screen, "OptionStore", "강");
    EXPECT_EQ(box("CbPiCode")->count(), classes);
    EXPECT_EQ(press("BtnOpen"), "서버가 연결되지 않았습니다.");
}

TEST_F(GoodsReport, OneCodeIsAnotherDishInEachStore)
{
    const std::pair<void (*)(), const char*> tables[] = {
        {ShowSaleInquiryForPITimeForm, "FIGURE"},  {ShowSaleInquiryForPITime2Form, "AMTSUM@13"},
        {ShowSaleInquiryForPIMonthForm, "FIGURE"}, {ShowSaleInquiryForPIDayForm, "FIGURE"},
        {ShowSaleForOrdEmpNoForm, "FIGURE"},       {ShowSaleForCalEmpNoForm, "FIGURE"}};
    tenant().exec("insert into pi_master (store_idx, prod_cd, prod_nm, prod_l1_cd) "
                  "select store_idx, '900009', '공란', prod_l1_cd from pi_master where prod_cd = '900001'");
    for (const auto& [show, field] : tables) {
        searchMarch(show, "강남");
        EXPECT_EQ(cell("점주특선 순두부", field), "11,000") << screen->report().name;
        EXPECT_EQ(cell("점주특선 잔치국수", field), "33,000") << screen->report().name;
        EXPECT_EQ(cell("청국장", field), "0") << screen->report().name;
        EXPECT_LT(model().find({{"PROD_NM", "계란찜"}}), model().find({{"PROD_NM", "청국장"}}));
        EXPECT_EQ(cell("공란", field), "no row")
            << screen->report().name; // a gap between the keys of the tills
    }
    EXPECT_EQ(total("FIGURE@I240102000010001"), "32,000");
    EXPECT_EQ(total("FIGURE@I240102000020001"), "33,000");
    EXPECT_EQ(total("FIGURE"), "65,000");
}

TEST_F(GoodsReport, CrossTablesGoByTheTillOfTheBillAndSayWhatTheyNeed)
{
    searchMarch(ShowSaleInquiryForPITimeForm);
    test::doubleClick(*screen, "AdvStringGrid9", 0, "PROD_NM");
    test::doubleClick(*screen, "AdvStringGrid9", 0, "FIGURE"); // far from the name
    EXPECT_EQ(std::exchange(messages.texts, {}), lines({"PROD_NM"}).first(1));
    screen->filters().refillAfter("store");
    test::choose(*screen, "CbPosNo", "001");
    test::click(*screen, "CbQtyBox");
    screen->search();
    EXPECT_EQ(total("FIGURE"), "7");
    tenant().exec("update pi_master set prod_l1_cd = '0002' where prod_cd = '900001'"); // has left its class
    screen->search();
    EXPECT_EQ(total("FIGURE"), "6");
    screen->filters().find<PeriodFilter>()->setPeriod({2019, 3, 1}, {2020, 3, 1});
    screen->search();
    searchMarch(ShowSaleInquiryForPITime2Form);
    const auto* tills = test::find<QComboBox>(*screen, "CbPosNo");
    for (const auto& [first, offered] : {std::pair("20190228", 3), {"20190301", 2}}) {
        QTest::keyClicks(test::find(*screen, "OptionStartDate"), first);
        EXPECT_EQ(tills->count(), offered) << "those that sold since " << first;
    }
    searchMarch(ShowSaleForOrdEmpNoForm, "");
    EXPECT_EQ(cell("점주특선 순두부", "FIGURE"), "0");
    EXPECT_EQ(std::exchange(messages.texts, {}),
              (QStringList{"조회기간은 최대 12개월 까지 가능합니다.", "매장을 선택하세요."}));
}

TEST_F(GoodsReport, GradesFollowTheRunningShareOverAllClasses)
{
    tenant().exec(
        "update os_master set sal_amt = sal_amt + 7800 where sal_ymd = '20190305'"); // 40,000 in all
    searchMarch(ShowSaleInquiryForABCGoodsForm);
    EXPECT_EQ(lines({"ABC", "RATE"}).first(4), (QStringList{"A|45.00%", "A|27.50%", "B|22.50%", "C|12.50%"}));
    searchMarch(ShowSaleInquiryForProdL1ABCGoodsForm);
    EXPECT_EQ(total("RATE"), "");
    EXPECT_EQ(lines({"NO", "ABC", "AMT"}).last(5),
              (QStringList{"소계||29,000", "6|C|5,000", "소계||5,000", "7|C|4,000", "소계||4,000"}));
}

TEST_F(GoodsReport, ASetThatIsAskedForBringsItsParts)
{
    searchMarch(ShowSaleInquiryForGoodsDetailForm);
    auto* goods = test::find<QComboBox>(*screen, "CbPiMasterCode");
    EXPECT_EQ(goods->count(), 1) << "without a class";
    test::choose(*screen, "CbPiCode", "식사");
    goods->setEditText("누리봄 점심");
    QTest::keyClick(goods, Qt::Key_Return);
    goods->hidePopup();
    EXPECT_EQ(goods->count(), 2);
    goods->setEditText("사이다"); // of another class
    QTest::keyClick(goods, Qt::Key_Return);
    EXPECT_EQ(goods->count(), 1);
    goods->setEditText("누리봄 점심");
    QTest::keyClick(goods, Qt::Key_Enter);
    goods->hidePopup();
    test::choose(*screen, "CbPiMasterCode", "누리봄 점심세트");
    screen->search();
    EXPECT_EQ(lines({"GOODS_NM", "QTY", "TOTAMT"}), (QStringList{"누리봄 점심세트|0|0", "사이다|2|0"}));

    searchMarch(ShowSaleInquiryForGoodsDetailForm);
    test::type(*screen, "EdProdNm", "된장\n"); // its present name
    EXPECT_EQ(lines({"GOODS_NM"}).join(' '), "사이다 옛 '찌개\\ 우렁된장찌개 우렁된장찌개");
    test::choose(*screen, "CbPiCode", "포장상품");
    test::type(*screen, "EdProdNm", "\n");
    EXPECT_EQ(lines({"GOODS_NM"}), QStringList("햅쌀 4kg"));
}

TEST_F(GoodsReport, ATypedGoodsTakesThePlaceOfTheChosenOne)
{
    tenant().exec("update pi_master set prod_nm = '점심' where prod_cd = '900001'");
    searchMarch(ShowSaleInquiryForGoodsDetailForm);
    test::choose(*screen, "CbPiCode", "식사");
    test::choose(*screen, "CbPiMasterCode", "누리봄 점심세트");
    const auto typed = [&](const QString& name) {
        test::type(*screen, "CbPiMasterCode", name);
        screen->search();
        return lines({"GOODS_NM"});
    };
    EXPECT_EQ(typed("점심"), QStringList("점주특선 순두부")) << "the name that it has now, in full";
    EXPECT_EQ(typed("누리"), (QStringList{"누리봄 점심세트", "사이다"}));
}

TEST_F(GoodsReport, ReceiptsNeedAStoreAndListARefundOnce)
{
    searchMarch(ShowSaleInQuiryForbillProdSelectForm, {});
    EXPECT_EQ(std::exchange(messages.texts, {}), QStringList{"매장 선택은 필수 입니다."});
    test::type(*screen, "OptionStore", "강남점");
    test::click(*screen, "CheckBox1");
    QTest::keyClicks(test::find(*screen, "OptionStartDate"), "20190228");
    screen->search();
    const QStringList shown = lines();
    ASSERT_EQ(shown.size(), 8);
    EXPECT_EQ(shown[1], "|강남점|I24010200001|강남점|I24010200001|2019-03-05 12:00:00|정상|테이블 1|"
                        "우렁된장찌개|9,000|2|1,000|17,000");
    EXPECT_EQ(shown.last(), "2019022800100002|강남점|I24010200001|강남점|I24010200001|"
                            "2019-03-06 20:00:00|반품|테이블 1|누리봄 점심세트|15,000|-1|0|-15,000");
}

TEST_F(GoodsReport, TheNameOfAGoodsGoesWithItsStore)
{
    const struct {
        void (*show)();
        bool before, afterwards; // is there a box for it
    } windows[] = {{ShowSaleInquiryForGoodsKidForm, false, false},
                   {ShowSaleInquiryForGoodsForm, true, true},
                   {ShowSaleInquiryForStoreGoodsForm, true, false}};
    for (const auto& window : windows) {
        open(window.show);
        auto* name = test::find<QLineEdit>(*screen, "edtGoods");
        EXPECT_EQ(name->isVisibleTo(screen), window.before) << screen->report().name;
        test::type(*screen, "OptionStore", "분당\n");
        EXPECT_TRUE(name->isVisibleTo(screen)) << screen->report().name;
        name->setText("찌개");
        test::type(*screen, "OptionStore", "수원");
        EXPECT_EQ(name->isVisibleTo(screen), window.afterwards) << screen->report().name;
        EXPECT_EQ(name->text(), "");
    }
    become("STORE1");
    EXPECT_TRUE(test::find(open(ShowSaleInquiryForGoodsKidForm), "edtGoods")->isVisibleTo(screen));
}

TEST_F(GoodsReport, TodayHasSomethingForEach)
{
    for (const auto show :
         {ShowSaleInquiryForPIGoodsForm, ShowSaleInquiryForABCGoodsForm, ShowSaleInquiryForPITimeForm})
        EXPECT_EQ(open(show).filters().find<PeriodFilter>()->from(), QDate::currentDate().addDays(-1));
    for (const auto show : {ShowSaleInquiryForGoodsTakeForm, ShowSaleInquiryForGoodsFForm,
                            ShowSaleInquiryForSetGoodsForm, ShowSaleInquiryForERPStoreGoodsForm}) {
        test::type(open(show), "OptionStore", "강남점");
        screen->search();
        EXPECT_GT(model().rowCount(), 0) << screen->report().name;
    }
    test::become("STORE1");
    EXPECT_EQ(test::find<QComboBox>(open(ShowSaleInquiryForGoodsDetailForm), "bsSkinComboBox1")->count(), 1);
}

struct GoodsOfSomeStores : GoodsReport {
    GoodsOfSomeStores() : GoodsReport("HEADSTORE") {}
};

TEST_F(GoodsOfSomeStores, NothingOfAnotherStoreIsCounted)
{
    for (const auto show : {ShowSaleInquiryForGoodsForm, ShowSaleInquiryForStoreGoodsForm,
                            ShowSaleInquiryForPITimeForm, ShowSaleInquiryForABCGoodsForm}) {
        searchMarch(show, "");
        EXPECT_EQ(model().sumOfField(model().columnOf("FIGURE") < 0 ? "AMTSUM" : "FIGURE"),
                  db::Decimal(33000))
            << screen->report().name;
    }
    EXPECT_EQ(total("RATE"), "100.00%");
}

TEST_F(GoodsOfSomeStores, NoWindowFindsAnotherStoreByName)
{
    for (const auto show : {ShowSaleInquiryForGoodsForm,
                            ShowSaleInquiryForGoodsDetailForm,
                            ShowSaleInquiryForGoods123Form,
                            ShowSaleInquiryForPIGoodsForm,
                            ShowSaleInquiryForPITimeForm,
                            ShowSaleInquiryForPITime2Form,
                            ShowSaleInquiryForPIMonthForm,
                            ShowSaleInquiryForPIDayForm,
                            ShowSaleInquiryForABCGoodsForm,
                            ShowSaleInquiryForProdL1ABCGoodsForm,
                            ShowSaleInquiryForSetGoodsForm,
                            ShowSaleForOrdEmpNoForm,
                            ShowSaleForCalEmpNoForm,
                            ShowSaleInquiryForpurchaseForm,
                            ShowSaleMoreInquiryForGoodsForm,
                            ShowSaleInquiryForGoodsTakeForm,
                            ShowSaleInquiryForGoodsFForm,
                            ShowSaleInquiryForGoodsSaleGForm,
                            ShowSaleInquiryForGoodsKidForm,
                            ShowSaleInquiryForStoreGoodsForm,
                            ShowSaledayToStoreForm,
                            ShowSaleInquiryForERPGoodsForm,
                            ShowSaleInquiryForERPStoreGoodsForm}) {
        searchMarch(show, "강남점");
        EXPECT_EQ(model().rowCount(), 0) << screen->report().name;
        EXPECT_EQ(std::exchange(messages.texts, {}), QStringList()) << screen->report().name;
    }
    open(ShowSaleInQuiryForbillProdSelectForm)
        .filters()
        .find<StoreFilter>()
        ->setStore("I24010200001", "강남점");
    screen->search();
    EXPECT_EQ(model().rowCount(), 0);
}

struct GoodsOfAConsignor : GoodsReport {
    GoodsOfAConsignor() : GoodsReport("CONSIGN1") {}
};

TEST_F(GoodsOfAConsignor, OnlyItsOwnAreListed)
{
    test::asMaker("insert into pi_master_consignor (franchise_idx, brand_idx, prod_cd, cons_code) "
                  "select franchise_idx, 'B24010200002', '900001', cons_code from pi_master_consignor where "
                  "cons_code = '001' limit 1");
    searchMarch(ShowSaleConsignorGoodsForm, "");
    EXPECT_EQ(lines({"GOODS_NM", "AMTSUM"}), (QStringList{"햅쌀 4kg|4,000", "|4,000"}));
    test::asMaker("update pi_master set prod_nm = '새 쌀' where prod_cd = '000022'");
    test::click(*screen, "Chk_Last");
    screen->search();
    EXPECT_EQ(lines({"GOODS_NM"}).first(), "새 쌀");
    open(ShowSaleConsignorGoodsForm).search();
    EXPECT_GT(model().rowCount(), 0);
    test::choose(*screen, "OptionBrand", "달보드레분식");
    screen->search();
    EXPECT_EQ(model().rowCount(), 0);
}

} // namespace
