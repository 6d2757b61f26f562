#include "common/dm.h"
#include "common/options.h"
#include "ordering/shipments/screens.h"
#include "platform/folders.h"
#include "platform/office/reader.h"
#include "screen/reports/report.h"
#include "subjects/launchers.h"
#include "subjects/store_filter.h"
#include "support/chain.h"
#include "support/narrowing.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QComboBox>
#include <QFile>
#include <QLineEdit>
#include <QRegularExpression>
#include <QScopeGuard>
#include <QSpinBox>

namespace {

// Early 2019. 시험장 comes in boxes of 5 kg and is classed as rice, the sauce as kimchi, without weight and
// centre. Stores: 1 강남점, 2 강남역점, 6 홍대점 (the other brand, centre and vehicle), 9 and 11 of the
// group's members.
const char* const spring = R"(
    insert into ecm_jaje_master (franchise_idx, jaje_code, jaje_name, jaje_l1_cd, jaje_l2_cd, jaje_l3_cd, release_unit, weight_unit,
                                 standard_type, new_code, jaje_acronym, release_weight, buy_price1, release_price1, release_price2,
                                 tax_sw, center_code, jaje_use_yn)
    select franchise_idx, code, name, jaje_l1_cd, jaje_l2_cd, jaje_l3_cd, '박스', 'kg', code || ' 규격', code || ' 품목', acronym,
           weight, buy, price, price + 1, tax, centre, '0'
    from ecm_jaje_master
    join (values ('T1', '시험장', '신동진쌀', 5, 1000, 2000, '0', '001', '001'), ('T2', '50%_''소스', '묵은지', 0, 300, 500, '1', null, '002'))
         m (code, name, classed_as, weight, buy, price, tax, centre, acronym) on classed_as = jaje_name
    where franchise_idx = 'F11062000001';
    update ecm_jaje_pi_1 set use_yn = 'N' where jaje_l1_nm = '로열티';
    -- The other brand calls their class by another name.
    update ecm_jaje_pi_1 set jaje_l1_nm = '가루' where brand_idx = 'B24010200002' and jaje_l1_nm = '면·떡·쌀';
    -- Another franchise has all of it under the same codes.
    do $$
    declare
        list text;
    begin
        foreach list in array array['ecm_jaje_master', 'ecm_controlcenter', 'ecm_baesongcar', 'ecm_jaje_pi_1', 'ecm_jaje_pi_2',
                                    'ecm_jaje_pi_3', 'ecm_sub_controlcenter'] loop
            execute format('insert into %1$s select copy.* from %1$s r, jsonb_populate_record(r, ''{"franchise_idx": "FX"}'') copy
                            where r.franchise_idx = ''F11062000001''', list);
        end loop;
    end $$;
    create temp table line (idx, shop, day, state, centre, code, unit, qty, base, price, tax, buy) as values
        ('V1', 2, date '2019-03-05', 'C', '001', 'T1', 'W', 10, 10, 400, 400, 1000),
        ('V1', 2, '2019-03-05', 'C', '001', 'T2', 'R', 3, 3, 500, 0, 300),
        ('V2', 1, '2019-03-06', 'A', '001', 'T1', 'R', 1, 5, 2000, 200, 1200),
        ('V3', 1, '2019-03-06', 'Y', '001', 'T1', 'R', 9, 45, 2000, 1800, 1000),
        ('V4', 6, '2019-03-06', 'A', '002', 'T1', 'W', 2.5, 2.5, 400, 100, 1000),
        ('V5', 2, '2019-02-27', 'C', '001', 'T1', 'R', 2, 10, 2000, 400, 1000),
        ('V6', 9, '2019-03-06', 'B', '101', '20001', 'R', 1, 10, 700, 0, 500),
        ('V7', 11, '2019-03-06', 'B', '101', '20001', 'R', 2, 20, 700, 0, 500),
        ('R1', 2, '2019-03-07', 'A', '001', 'T1', 'R', 1, 5, 2000, 200, 1000),
        ('R2', 2, '2019-03-07', 'Y', '001', 'T1', 'R', 1, 5, 2000, 200, 1000);
    create temp view head as
    select idx, 'I240102' || lpad(shop::text, 5, '0'), state, day, centre, sum(qty * price + tax) from line group by 1, 2, 3, 4, 5;
    create temp view detail as
    select idx || code as key, idx, code, unit, qty, base, price, (tax = 0)::integer, buy, qty * price as money, tax, qty * price + tax from line;
    insert into erp_store_balju (jeonpyo_code, balju_idx, store_idx, jeonpyo_state, chulgo_date, center_code, total_sum)
    select 'C' || idx, * from head where idx like 'V%';
    insert into erp_store_banpum (jeonpyo_code, balju_idx, store_idx, jeonpyo_state, chulgo_date, center_code, total_sum)
    select 'C' || idx, * from head where idx like 'R%';
    update erp_store_banpum set jeonpyo_kind = 'A' where balju_idx like 'R_';
    insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw,
                                      buy_price1, money_sum, tax_sum, total_sum) select * from detail where idx like 'V%';
    insert into erp_store_banpum_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw,
                                       buy_price1, money_sum, tax_sum, total_sum) select * from detail where idx like 'R%';)";

const QDate march1(2019, 3, 1), march6(2019, 3, 6), march31(2019, 3, 31);

class Shipments : public test::OneReport {
  protected:
    explicit Shipments(const char* user = "HEAD") : OneScreen(user) { test::asMaker(spring); }

    // Opens a window on March 2019, or the sixth, and searches.
    void open(void (*show)())
    {
        OneScreen::open(show);
        for (auto* period : screen->findChildren<PeriodFilter*>())
            period->setPeriod(march1, march31);
        for (auto* month : screen->findChildren<MonthFilter*>())
            month->setMonth(march1);
        for (auto* day : screen->findChildren<DayFilter*>())
            day->setDay(march6);
        screen->search();
    }
    void choose(const char* combo, const QString& text)
    {
        test::choose(*screen, combo, text);
        screen->search();
    }
    void type(const char* edit, const QString& text) { test::type(*screen, edit, text); }
    // The lines as "a b|a b", empty cells left out and quantities without trailing zeroes.
    QString shown(const QByteArrayList& fields, int list = 0) const
    {
        const grid::Model& model = screen->grid(list).model();
        QStringList lines;
        for (int line = 0; line < model.rowCount(); ++line) {
            QStringList cells;
            for (const QByteArray& field : fields)
                cells += plain(model.text(line, column(field, list)));
            lines += cells.join(' ').simplified();
        }
        return lines.join('|');
    }
    // All cells of a line, and the sums below the list.
    QString whole(int line = 0, int list = 0) const
    {
        const grid::Model& model = screen->grid(list).model();
        QStringList cells, sums;
        for (int cell = 0; cell < model.columnCount(); ++cell) {
            cells += plain(model.text(line, cell));
            sums += plain(model.footerText(cell, 0));
        }
        const QString below = sums.join(' ').simplified();
        return cells.join('|') + (below.isEmpty() ? "" : " / " + below);
    }
    QString total(const QByteArray& field, int list = 0, int row = 0) const
    {
        return plain(screen->grid(list).model().footerText(column(field, list), row));
    }
    int column(const QByteArray& field, int list = 0) const
    {
        const int found = screen->grid(list).model().columnOf(field);
        if (found < 0) throw std::runtime_error("no column " + field.toStdString());
        return found;
    }
    QString caption(int column) const { return screen->grid().model().columns()[column].caption; }
    static QString plain(QString text) { return text.remove(QRegularExpression("\\.0+$|(?<=\\.\\d)0$")); }
    QList<office::Table> exported(const char* folder, const QString& name)
    {
        const QString path = workFolder(folder) + '/' + name + ".xlsx";
        QFile::remove(path);
        screen->command(Tool::Excel);
        return office::readWorkbook(path);
    }
};

template<const char* user>
struct As : Shipments {
    As() : Shipments(user) {}
};
constexpr char headStore[] = "HEADSTORE", center[] = "CENTER1", store[] = "STORE1", group[] = "GROUP";
using ShipmentsOfSomeStores = As<headStore>;
using ShipmentsOfCenter = As<center>;
using ShipmentsOfStore = As<store>;
using ShipmentsOfGroup = As<group>;

TEST_F(Shipments, AllWindowsAgreeOnTheSalesOfThirtyDays)
{
    const db::Row sums = tenant()
                             .query(R"(
        select to_char(sum(total_sum) filter (where not is_return), 'FM999,999,999,990') as shipped,
               to_char(sum(total_sum), 'FM999,999,999,990') as net
        from shipment_line where brand_idx = 'B24010200001' and is_confirmed and chulgo_date between :day::date - 29 and :day)",
                                    {{"day", QDate::currentDate()}})
                             .first();
    ASSERT_NE(sums.text("shipped"), sums.text("net"));
    for (const auto& [show, field, sum] : {std::tuple(&ShowJajeTypeChulgoTotalForm, "TOTAL_SUM", "shipped"),
                                           {ShowJajePurchaseChulgoTotalForm, "TOTAL_SUM", "shipped"},
                                           {ShowJajePurchaseChulgoTotal2Form, "TOTAL_SUM", "shipped"},
                                           {ShowChulgoTotalPurchaseForm, "TOTAL_SUM", "shipped"},
                                           {ShowJajeTypeProfitForm, "SALE_SUM", "net"},
                                           {ShowChulgoDailyReportForm, "SALE_TOTAL", "net"}}) {
        open(show);
        auto* period = screen->findChild<PeriodFilter*>();
        period->setPeriod(QDate::currentDate().addDays(-29), QDate::currentDate());
        screen->search();
        EXPECT_EQ(total(field), sums.text(sum)) << screen->report().name;
        period->setPeriod(march31, march1);
        screen->search();
        EXPECT_EQ(screen->grid().lineCount(), 0) << screen->report().name;
    }
}

TEST_F(Shipments, MaterialsCountBoxesAndCostWithVat)
{
    test::asMaker(
        "update erp_store_balju_list set tax_sw = '1' where balju_list_idx = 'V2T1'"); // taxed by now
    open(ShowJajeTypeChulgoTotalForm);
    EXPECT_EQ(whole(),
              "김치·장류|김치|T2|50%_'소스|T2 규격|박스|3|300|900|1,500|600|40.00% / 4,420 8,100 3,680");
    EXPECT_EQ(shown({"JAJE_CODE", "BOX_JAJE_QTY", "RELEASE_UNIT", "BUY_PRICE1", "BUY_SUM", "TOTAL_SUM",
                     "PROFIT_RATE"}),
              "T2 3 박스 300 900 1,500 40.00%|T1 3 박스 1,173 3,520 6,600 46.67%");
    test::click(*screen, "OptionBuyInfoView");
    EXPECT_EQ(screen->grid().model().columnOf("BUY_SUM"), -1);
    EXPECT_EQ(total("PROFIT"), "3,680");
    type("editJajeName", "%_'\n");
    EXPECT_EQ(shown({"JAJE_CODE"}), "T2");
    choose("optionBugaseType", "과세");
    EXPECT_EQ(shown({"JAJE_CODE"}), "");
    close();
    test::giveFranchiseKey(login.database, "F15040700001"); // sorts by name
    test::asMaker("update ecm_jaje_master set jaje_name = '1등급 쌀' where jaje_code = 'T1'");
    open(ShowJajeTypeChulgoTotalForm);
    EXPECT_EQ(shown({"JAJE_CODE"}), "T1|T2");
}

TEST_F(Shipments, StoresOfEqualNameAndWithoutAnybodyInChargeKeepTheirLines)
{
    test::asMaker("update directory.ecm_store_info set store_nm = '강남점', super_employee_idx = null where "
                  "store_idx = 'I24010200002'");
    open(ShowChulgoTotalPurchaseForm);
    EXPECT_EQ(whole(), "누리봄밥상|강남점|강태호|1,200|2,200|1,000|45.45% / 4,100 8,100 4,000");
    EXPECT_EQ(shown({"STORE_NM", "BALJU_COST", "TOTAL_SUM"}), "강남점 1,200 2,200|강남점 2,900 5,900");
    tenant().exec("update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'V2'");
    open(ShowChulgoBanpumSumForm);
    EXPECT_EQ(shown({"STORE_NM", "BALJU_TOTAL_SUM"}),
              "강남점 2,200|소 계 2,200|강남점 1,500|4,400|소 계 5,900");
    // A line that was taken back at once
    test::asMaker(R"(
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, total_sum)
        values ('V2+', 'V2', 'T2', 'R', 1, 1, 0), ('V2-', 'V2', 'T2', 'R', -1, -1, 0))");
    open(ShowJajePurchaseChulgoTotalForm);
    EXPECT_EQ(whole(), "강남점|면·떡·쌀|쌀|시험장|T1|T1 규격|박스|1|1,200|1,200|2,200|1,000|45.45% / 6 2,500 "
                       "4,100 8,100 4,000");
    EXPECT_EQ(shown({"STORE_NM", "BUY_SUM"}), "강남점 1,200|합 계 1,200|강남점 900|강남점 2,000|합 계 2,900");
    type("editJajeName", "시험\n");
    EXPECT_EQ(shown({"CHULGO_DATE", "BUY_SUM"}), "2019-03-06 1,200|합 계 1,200|2019-03-05 2,000|합 계 2,000");
}

TEST_F(Shipments, StoresAndCentersNestEitherWay)
{
    open(ShowJajePurchaseChulgoTotal2Form);
    EXPECT_EQ(whole(),
              "강남역점|용인물류센터|면·떡·쌀|쌀|시험장|T1 "
              "규격|박스|2|1,100|2,200|4,000|400|4,400|2,200|50.00% / 6 2,720 4,420 7,500 600 8,100 3,680");
    EXPECT_EQ(shown({"STORE_NM", "TOTAL_SUM"}), "강남역점 4,400|소 계 4,400|강남역점 1,500|소 계 1,500|합 계 "
                                                "5,900|강남점 2,200|소 계 2,200|합 계 2,200");
    EXPECT_EQ(total("BUY_SUM"), "4,420");
    choose("OptionFormType", "센터 별 매장");
    EXPECT_EQ(caption(0), "센터");
    EXPECT_EQ(shown({"CENTER_NAME", "TOTAL_SUM"}), "용인물류센터 4,400|소 계 4,400|용인물류센터 2,200|소 계 "
                                                   "2,200|합 계 6,600|1,500|소 계 1,500|합 계 1,500");

    exported("Excel", "거래처별자재집계(2019-03-01~2019-03-31)");
    messages.answers = {2};
    EXPECT_EQ(exported("Excel", "거래처별자재집계(2019-03-01~2019-03-31)(1)").size(), 1);
}

TEST_F(Shipments, MonthsStandSideBySide)
{
    open(ShowChulgoMonthlyReviewForm);
    EXPECT_EQ(
        whole(),
        "김치·장류|김치|50%_'소스|T2 규격|0|0|3|0|0|0|0|0|0|0|0|0|3|0.25 / 0 2 6 0 0 0 0 0 0 0 0 0 8 0.67");
    EXPECT_EQ(shown({"JAJE_L1_NM", "JAJE_L2_NM", "MONTH_2", "MONTH_3", "MONTH_12", "JAJE_SUM", "JAJE_AVG"}),
              "김치·장류 김치 0 3 0 3 0.25|소 계 0 3 0 3 0.25|면·떡·쌀 쌀 2 3 0 5 0.42|소 계 2 3 0 5 0.42");
    choose("OptionSort", "금액");
    EXPECT_EQ(total("JAJE_SUM"), "12,500");
    open(ShowPurchaseMonthlyReviewForm);
    EXPECT_EQ(caption(column("TMONTH_3")) + caption(column("NMONTH_3")), "3월|과세3월|비과세");
    const auto* years = test::find<QComboBox>(*screen, "OptionStartDate");
    EXPECT_TRUE(years->itemText(years->count() - 1).startsWith("2019"));
    EXPECT_EQ(whole(), "누리봄밥상|강남역점|0|0|0|4,400|0|4,400|4,400|1,500|5,900|0|0|0|0|0|0|0|0|0|0|0|0|0|"
                       "0|0|0|0|0|0|0|0|0|0|0|0|0|0|10,300|858 / 0 0 0 4,400 0 4,400 6,600 1,500 8,100 0 0 0 "
                       "0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 12,500 1,042");
    EXPECT_EQ(shown({"STORE_NM", "TMONTH_3", "NMONTH_3", "SMONTH_3", "TOTAL_SUM", "TOTAL_AVG"}),
              "강남역점 4,400 1,500 5,900 10,300 858|강남점 2,200 0 2,200 2,200 183");

    test::asMaker(R"(insert into os_master (store_idx, sal_ymd, sal_seq, clr_cd, sal_amt, menu_dc)
                     values ('I24010200002', '20190331', 1, null, 12000, 200), ('I24010200002', '20190331', 2, '04', 9000, 0),
                            ('I24010200003', '20190331', 1, null, 5000, 0);
                     insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, chulgo_date, total_sum)
                     values ('V8', 'I24010200003', 'B', '2019-03-31', 1000))");
    open(ShowMechulBuyMonthlyReviewForm);
    EXPECT_EQ(whole(), "누리봄밥상|용인물류센터|강남역점|11,800|5,900|5,900|50.00% / 16,800 9,100 7,700");
    EXPECT_EQ(shown({"STORE_NM", "STORE_SUM", "FRANCHISE_SUM", "PROFIT_RATE"}),
              "강남역점 11,800 5,900 50.00%|강남점 0 2,200 -1.00%|분당점 5,000 1,000 80.00%");
}

TEST_F(Shipments, PeriodsAreComparedWithThoseBefore)
{
    open(ShowChulgojajaebyeolPreYearReportForm);
    EXPECT_EQ(whole(),
              "김치·장류|김치|50%_'소스|T2 규격|0|0|0|0|0|3|0|0|0|0|0|0|0|0|0|0|0|0|0|0|0|0|0|0|0|3|0|0.25 / "
              "0 0 0 10 0 18 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 28 0 2.33");
    EXPECT_EQ(shown({"LAST3", "CURR2", "CURR3"}), "0 0 3|0 0 3|0 10 15|0 10 15");
    open(ShowChulgojajaebyeolPreMonthReportForm);
    EXPECT_EQ(shown({"LAST27", "CURR5", "CURR6", "CURR_AVG"}),
              "0 3 0 0.1|0 3 0 0.1|10 10 5 0.48|10 10 5 0.48");
    open(ShowChulgojajaebyeolPreWeekReportForm);
    EXPECT_EQ(whole(), "김치·장류|김치|50%_'소스|T2 규격|0|0|0|0|0|3|0|0|0|0|0|0|0|0|0|3|0|0.43 / 0 0 0 0 0 "
                       "13 10 5 0 0 0 0 0 0 10 18 1.43 2.57");
    EXPECT_EQ(caption(column("LAST4")), "수|2019-02-27");
    EXPECT_EQ(total("LAST4"), "10");
    EXPECT_EQ(total("CURR4"), "5");
    test::click(*screen, "OptionStartDateCheck");
    choose("OptionSort", "금액");
    EXPECT_EQ(caption(column("CURR7")), "수|2019-03-06");
    EXPECT_EQ(total("LAST7"), "4,400");
    EXPECT_EQ(total("CURR7"), "2,200");
    screen->findChild<DayFilter*>()->setDay(march6.addDays(-1));
    screen->search();
    EXPECT_EQ(total("CURR1"), "4,400") << "the first day is none of the week before";
    EXPECT_EQ(total("LAST1"), "0");
}

TEST_F(Shipments, ReturnsAreTakenOff)
{
    open(ShowJajeTypeProfitForm);
    EXPECT_EQ(whole(),
              "김치·장류|김치|50%_'소스|T2 규격|kg|3|300|900|1,500|600|40.00% / 13 500 3,100 5,900 2,800");
    EXPECT_EQ(shown({"SALE_QTY", "BUY_PRICE", "BUY_COST", "SALE_SUM", "NEW_PROFIT_RATE"}),
              "3 300 900 1,500 40.00%|10 200 2,200 4,400 50.00%");
    screen->findChild<PeriodFilter*>()->setPeriod(march6.addDays(1), march31);
    screen->search();
    EXPECT_EQ(shown({"SALE_QTY", "PROFIT", "NEW_PROFIT_RATE"}), "-5 -1,200 -54.55%");

    open(ShowChulgoDailyReportForm);
    EXPECT_EQ(whole(),
              "2019-03-05|면·떡·쌀|쌀|시험장|T1 규격|kg|10|400|4,000|400|4,400|과세 / 13 5,500 400 5,900");
    EXPECT_EQ(shown({"CHULGO_DATE", "SALE_QTY"}),
              "2019-03-05 10|2019-03-05 3|[일 계] 13|2019-03-06 5|[일 계] 5|2019-03-07 -5|[일 계] -5");
    screen->findChild<MonthFilter*>()->setMonth(march1.addDays(-1));
    choose("OptionGubun", "월보");
    for (const char* month : {"MonthPanel", "EndMonthPanel"})
        EXPECT_TRUE(test::find(*screen, month)->isVisibleTo(screen)) << month;
    EXPECT_EQ(shown({"CHULGO_DATE", "SALE_MONEY", "SALE_TAX", "SALE_TOTAL"}),
              "2019-02 4,000 400 4,400|[월 계] 4,000 400 4,400|2019-03 4,000 400 4,400|2019-03 1,500 0 1,500|"
              "[월 계] 5,500 400 5,900");
    EXPECT_EQ(exported("Excel", "판매월보(2019-02~2019-03)").first().name, "2019-02~2019-03");

    open(ShowChulgoReportForStoreRankForm);
    EXPECT_EQ(whole(), "I24010200002|누리봄밥상|강남역점|8|3,500|200|3,700 / 13 5,500 400 5,900");
    EXPECT_EQ(shown({"STORE_NM", "BALJU_TOTAL_SUM"}), "강남역점 3,700|강남점 2,200");
    open(ShowChulgoJajebyeolRankForm);
    EXPECT_EQ(whole(), "T1|시험장|T1 규격|kg|13|5,000|500|5,500 / 16 6,500 500 7,000");
    EXPECT_EQ(shown({"JAJE_CODE", "BALJU_MONEY_SUM"}), "T1 5,000|T2 1,500");
    open(ShowChulgoBanpumSumForm);
    EXPECT_EQ(caption(column("BANPUM_TAX_SUM")) + caption(column("SUM_MONEY_SUM")),
              "반품|부가세입고|공급가액");
    EXPECT_EQ(whole(),
              "강남역점|김치·장류|50%_'소스|T2|박스|T2 규격|501|3|1,500|0|1,500|0|0|0|0|3|1,500|0|1,500 / 5 "
              "5,500 400 5,900 1 2,000 200 2,200 4 3,500 200 3,700");
    EXPECT_EQ(shown({"STORE_NM", "RELEASE_PRICE", "BALJU_TOTAL_SUM", "BANPUM_TOTAL_SUM", "SUM_TOTAL_SUM"})
                  .section('|', -1),
              "소 계 5,900 2,200 3,700");
    screen->findChild<PeriodFilter*>()->setPeriod(march6.addDays(1), march31);
    screen->search();
    EXPECT_EQ(
        whole(),
        "강남역점|면·떡·쌀|시험장|T1|박스|T1 규격|2,001|0|0|0|0|1|2,000|200|2,200|-1|-2,000|-200|-2,200 / "
        "0 0 0 0 1 2,000 200 2,200 -1 -2,000 -200 -2,200");
    open(ShowChulgoAdjustmentForm);
    EXPECT_EQ(whole(), "03/05|9998800102|강남역점| |김치·장류|면세|T2 "
                       "품목|50%_'소스|3|500|1,500|0|1,500|300|900|200|600|45|9%|135|465 / 4 500 3,500 200 "
                       "3,700 300 1,900 200 1,600 45 315 1,285");
    EXPECT_EQ(shown({"CHULGO_DATE", "UNIT_QTY", "RELEASE_PRICE", "BUY_PRICE1", "PROFIT_PRICE", "FEES_PRICE",
                     "TRANSPORTATION_FEES", "FRANCHISE_MONEY"}),
              "03/05 3 500 300 200 45 135 465|03/05 2 2,000 1,000 1,000 180 360 1,640|"
              "03/07 -1 -2,000 -1,000 -1,000 -180 -180 -820");
    test::asMaker(
        "update ecm_jaje_master set buy_price1 = null where jaje_code = 'T2';"
        "update erp_store_banpum set jeonpyo_kind = 'B' where balju_idx = 'R1';"
        "update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'V1'"); // still on its way
    screen->search();
    EXPECT_EQ(total("FRANCHISE_MONEY"), "3,005") << "what costs nothing is all profit";
    type("OptionStore", "분당\n");
    EXPECT_EQ(screen->grid().lineCount(), 0);
}

TEST_F(Shipments, BoxesAndKilogramsAreNeitherAddedNorMistaken)
{
    // 강남역점 gets 10 kg and a box on one day, and returns a box.
    test::asMaker(R"(
        update erp_store_balju set chulgo_date = '2019-03-05' where balju_idx = 'V5';
        update erp_store_balju_list set (unit_qty, jaje_qty, money_sum) = (1, 5, 2000) where balju_idx = 'V5';
        update erp_store_balju set jeonpyo_kind = 'A', -- one in the last hours of the period
            balju_date = case balju_idx when 'V4' then '2019-03-31 16:00' else '2019-03-04' end::timestamp
        where balju_idx like 'V_';
        update erp_store_banpum set balju_date = '2019-03-04' where balju_idx like 'R_')");
    open(ShowOrderPresentConditionForm);
    EXPECT_EQ(whole(), "2019-03-04|CV2|강남점|용인물류센터|정발주|시험장|1|박스|T1 "
                       "규격|2,000|2,000|200|2,200 / 2,400 3,000 300 3,300");
    EXPECT_EQ(shown({"UNIT_QTY", "RELEASE_UNIT", "RELEASE_PRICE"}), "1 박스 2,000|2,000|2.5 kg 400|400");
    test::expectNarrowing(*screen, {{"OptionCenter", "김포물류센터", "JEONPYO_CODE", {"CV4", ""}},
                                    {"editJeonpyoCd", "CV4", "JEONPYO_CODE", {"CV4", ""}},
                                    {"OptionBrand", "달보드레분식", "JEONPYO_CODE", {"CV4", ""}},
                                    {"OptionStore", "홍대\n", "JEONPYO_CODE", {"CV4", ""}}});
    test::asMaker(
        "update erp_store_balju set (jeonpyo_kind, center_code) = ('B', null) where balju_idx = 'V4'");
    screen->search();
    EXPECT_EQ(shown({"JEONPYO_CODE"}), "") << "regular orders at first";
    choose("optionJeonpyoKind", "기타출고");
    EXPECT_EQ(shown({"JEONPYO_CODE", "JEONPYO_KIND"}), "CV4 기타출고|");
    open(ShowBanpumPresentConditionForm);
    EXPECT_EQ(whole(), "2019-03-04|2019-03-07|CR1|강남역점|용인물류센터|정발주|시험장|1|박스|T1 "
                       "규격|2,000|2,000|200|2,200 / 4,000 4,000 400 4,400");
    EXPECT_EQ(shown({"UNIT_QTY", "RELEASE_UNIT"}), "1 박스||1 박스|");
    test::expectNarrowing(*screen, {{"optionJeonpyoState", "반품확정", "JEONPYO_CODE", {"CR1", ""}}});
    open(ShowChulgoPresentConditionSumForm);
    EXPECT_EQ(whole(), "강남역점|시험장|10|kg|T1 규격|400|4,000|400|4,400 / 2,900 7,500 800 10,300");
    EXPECT_EQ(shown({"UNIT_QTY", "RELEASE_UNIT"}), "10 kg|3 박스|1 박스|6");
    open(ShowChulgoBanpumSumForm);
    EXPECT_EQ(shown({"RELEASE_UNIT", "BALJU_UNIT_QTY", "BANPUM_UNIT_QTY", "SUM_UNIT_QTY"}),
              "박스 3 0 3|박스 3 1 2|6 1 5");
    test::asMaker("update erp_store_balju_list set (unit_qty, jaje_qty, money_sum) = (1, 1, 400) where "
                  "balju_list_idx = 'V1T1'");
    open(ShowChulgoAdjustmentForm);
    EXPECT_EQ(
        shown({"UNIT_QTY", "RELEASE_PRICE", "MONEY_SUM", "BUY_PRICE1", "TOT_BUY_PRICE"}).section('|', 1, 1),
        "1.2 2,000 2,400 1,000 1,200");
}

TEST_F(Shipments, ClosedStoresAreRankedApartUntilTheReset)
{
    test::asMaker("update directory.ecm_store_info set store_use = 'N' where store_idx = 'I24010200001'");
    open(ShowChulgoReportForStoreRankForm);
    EXPECT_EQ(shown({"STORE_NM"}), "강남역점");
    choose("OptionStoreUse", "폐점");
    EXPECT_EQ(shown({"STORE_NM"}), "강남점");
    test::click(*screen, "btnReset");
    EXPECT_NE(shown({"STORE_NM"}), "강남점") << "it searches";
    screen->findChild<PeriodFilter*>()->setPeriod(march1, march31);
    screen->search();
    EXPECT_EQ(shown({"STORE_NM"}), "강남역점");
    test::asMaker(
        "update directory.edm_store_erp set erp_order_enable_yn = 'N' where erp_store_idx = 'I24010200002'");
    screen->search();
    EXPECT_EQ(shown({"STORE_NM"}), "") << "it may no longer order";
    choose("OptionOrderEnable", "불가능");
    EXPECT_EQ(shown({"STORE_NM"}), "강남역점");
    open(ShowChulgoTotalPurchaseForm); // their money stays in the totals
    EXPECT_EQ(total("TOTAL_SUM"), "8,100");
}

TEST_F(Shipments, TheQuickSearchGoesRoundAndFillsTheRightSide)
{
    open(ShowChulgoReportForStoreForm);
    type("EditSpeedSearch", "강남\n");
    EXPECT_EQ(shown({"SALE_COST", "SALE_TOTAL"}, 1), "400 2,200|2,200");
    type("EditSpeedSearch", "강남\n");
    EXPECT_EQ(total("SALE_TOTAL", 1), "3,700");
    EXPECT_EQ(exported("Report", "거래처별판매현황(강남역점)").first().name, "From_2019-03-01_TO_2019-03-31");
    test::asMaker("update ecm_jaje_master set release_price1 = 2500 where jaje_code = 'T1'");
    test::click(*screen, "OptionDanga");
    test::click(*screen, "bsSkinButton1");
    EXPECT_EQ(shown({"SALE_COST"}, 1).section('|', 0, 0), "500") << "today's price";

    open(ShowChulgojajaebyeolSalesForm);
    EXPECT_EQ(whole(), "T2|50%_'소스|T2 규격|김치·장류|김치|묵은지|사용|F11062000001");
    EXPECT_EQ(whole(screen->grid().model().find({{"jaje_code", "T1"}})),
              "T1|시험장|T1 규격|가루|쌀|쌀|사용|F11062000001");
    type("EditSpeedSearch", "시험\n");
    EXPECT_EQ(whole(0, 1),
              "2019-03-05|누리봄밥상|강남역점|10|kg|T1 규격|500|4,000|400|4,400|시험장 / 10 4,000 400 4,400");
    EXPECT_EQ(shown({"STORE_NM", "BALJU_JAJE_QTY"}, 1), "강남역점 10|강남점 5|강남역점 -5");
    open(ShowChulgojajaebyeolPurchaseSalesForm);
    type("EditSpeedSearch", "시험\n");
    EXPECT_EQ(shown({"CHULGO_DATE", "BALJU_JAJE_QTY"}, 1),
              "2019-03-05 10|2019-03-07 -5|[일 계] 5|2019-03-06 5|[일 계] 5");
    type("OptionStore", "역\n");
    EXPECT_EQ(total("BALJU_TOTAL_SUM", 1), "2,200");
}

TEST_F(Shipments, StoresStandAcrossTheirMaterials)
{
    open(ShowJajeOrderSubCenterForm);
    EXPECT_EQ(shown({"JAJE_NAME", "MEASURE", "FIGURE@I24010200002", "FIGURE@I24010200006", "FIGURE"}),
              "50%_'소스 수량 3 0 3|금액 1,500 0 1,500|시험장 (박스) 수량 0 0 1|금액 0 0 2,200|"
              "시험장 (kg) 수량 10 2.5 12.5|금액 4,400 1,100 5,500");
    EXPECT_EQ(total("FIGURE"), "6.5");
    EXPECT_EQ(total("FIGURE", 0, 1), "9,200");
    const office::Table sheet = exported("Excel", "매장별자재주문집계").first();
    EXPECT_EQ(sheet.cell(0, 0).trimmed(), "발주일자 :");
    EXPECT_EQ(sheet.cell(1, 0), "출고일자 : 2019-03-01 ~ 2019-03-31");
    EXPECT_EQ(sheet.cell(3, 2), "강남역점");
    EXPECT_EQ(sheet.cell(4, 2), "N0002");
    EXPECT_EQ(sheet.cell(6, 2), "1500");
    EXPECT_EQ(sheet.cell(7, 0), "시험장 (박스)");
    type("OptionPartName", "시험\n");
    EXPECT_EQ(shown({"JAJE_NAME"}), "시험장 (박스)||시험장 (kg)|");
    type("OptionPartName", "x장\n");
    EXPECT_EQ(shown({"MEASURE"}), "");
    EXPECT_EQ(total("FIGURE"), "0");
    const office::Table empty = exported("Excel", "매장별자재주문집계").first();
    EXPECT_EQ(empty.cell(3, 0), "상품");
    EXPECT_EQ(empty.cell(2, 1), "X장");

    QString labels;
    launch::ShowJajeLabelPrint = [&](QWidget*, const QList<launch::LabelledMaterial>& materials) {
        for (const auto& material : materials)
            labels += material.code + '=' + plain(material.quantity.toString()) + ' ';
    };
    const auto restore = qScopeGuard([] { launch::ShowJajeLabelPrint = {}; });
    open(ShowJajeOrderSubCenterCntForm);
    screen->command(Tool::Preview);
    EXPECT_EQ(labels, "T2=3 T1=1 T1=12.5 ");
    QString sums;
    for (const auto& [filter, text] : {std::pair("OptionBrand", "달보드레분식"),
                                       {"OptionBrand", "전체"},
                                       {"OptionCenter", "김포물류센터"},
                                       {"OptionCenter", "용인물류센터"},
                                       {"OptionSubCenter", "상온"},
                                       {"OptionSubCenter", "냉장"},
                                       {"OptionCenter", "선택하세요"},
                                       {"optionJeonpyoState", "수주확정"},
                                       {"optionJeonpyoState", "선택하세요"}}) {
        choose(filter, text);
        sums += total("FIGURE") + ' ';
    }
    EXPECT_EQ(sums, "2.5 6.5 2.5 6 3 3 6.5 1.5 6.5 ");
    choose("OptionCenter", "용인물류센터");
    EXPECT_EQ(test::find<QComboBox>(*screen, "OptionSubCenter")->count(), 4);
    choose("OptionCenter", "선택하세요");
    type("OptionStore", "역\n"); // it has one unit only
    EXPECT_EQ(shown({"JAJE_NAME", "FIGURE"}), "50%_'소스 3|시험장 10");
    EXPECT_EQ(total("FIGURE"), "13");

    // Ordered and received on the last day, on another course than the store's, or when the first begins.
    test::asMaker("update erp_store_balju set (balju_date, ipgo_date, baesong_idx) = ('2019-03-31 16:00', "
                  "'2019-03-31 10:40', '002') where balju_idx = 'V1';"
                  "update erp_store_balju set (balju_date, ipgo_date) = ('2019-03-01', '2019-03-01') where "
                  "balju_idx = 'V4'");
    open(ShowJajeOrderSubCenterCntForm);
    for (const char* period : {"chkBaesong", "chkDelivery"}) {
        test::click(*screen, period);
        screen->search();
        EXPECT_EQ(total("FIGURE"), "15.5") << period;
    }
    choose("OptionBaegongcourse", "월수금배송");
    EXPECT_EQ(total("FIGURE"), "13");
    choose("optionJeonpyoState", "출고완료");
    EXPECT_EQ(total("FIGURE"), "0");
}

TEST_F(Shipments, OrderTotalsCountEveryState)
{
    open(ShowJajeOrderTotalForm);
    EXPECT_EQ(whole(), "누리봄밥상|강남역점|2|3 / 12.5 3");
    test::expectNarrowing(*screen, {{"OptionCenter", "김포물류센터", "STORE_NM", {"홍대점"}},
                                    {"optionJeonpyoState", "수주예정", "STORE_NM", {"강남점"}}});
    choose("OptionBaegongcourse", "월수금배송");
    EXPECT_EQ(total("QUANTITY@T1"), "0");
    choose("OptionBaegongcourse", "전체");
    choose("OptionBaegongCar", "1호차");
    EXPECT_EQ(shown({"STORE_NM", "QUANTITY@T1"}), "강남역점 2|강남점 10|홍대점");
    choose("OptionUnitGubun", "낱개단위");
    EXPECT_EQ(total("QUANTITY@T1"), "60");
    open(ShowJajePITypeOrderTotalForm);
    EXPECT_EQ(whole(),
              "김치·장류|김치|50%_'소스|T2 규격|박스|500|3|1,500|0|1,500 / 15.5 26,500 2,500 29,000");
    EXPECT_EQ(shown({"RELEASE_PRICE", "JAJE_QTY", "MONEY_SUM"}),
              "500 3 1,500|3 1,500|2,000 12.5 25,000|12.5 25,000");
    EXPECT_LT(test::find<QComboBox>(*screen, "OptionJajePI1")->findText("로열티"), 0) << "not in use";
    test::expectNarrowing(*screen, {{"editJajeName", "소스", "JAJE_NAME", {"50%_'소스", ""}}});
    choose("optionJeonpyoState", "배송준비중");
    EXPECT_EQ(total("MONEY_SUM"), "3,000");
    choose("optionJeonpyoState", "선택하세요");
    choose("OptionBrand", "누리봄밥상");
    EXPECT_EQ(total("MONEY_SUM"), "26,500") << "a brand chooses classes, not stores";
    type("OptionStore", "강남점\n");
    EXPECT_EQ(total("MONEY_SUM"), "20,000") << "a typed store counts";
    type("OptionStore", "홍대점");
    EXPECT_EQ(screen->grid().lineCount(), 0) << "no column tells whose sums these were";
    close();
    test::giveFranchiseKey(login.database, "F13082700001");
    open(ShowJajePITypeOrderTotalForm);
    choose("OptionBrand", "누리봄밥상");
    EXPECT_EQ(total("MONEY_SUM"), "25,500") << "in this chain it chooses both";
}

TEST_F(Shipments, WeeksAreMeasuredAgainstTheAverageBefore)
{
    tenant().exec("update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'V4'");
    open(ShowStatWeekStoreForm);
    screen->findChild<PeriodFilter*>()->setPeriod(march6, march6.addDays(7));
    test::find<QSpinBox>(*screen, "OptionWeek")->setValue(3);
    screen->search();
    EXPECT_EQ(shown({"STORE_NM", "AVERAGE_CNT", "CNT_RATE@2019-03-04", "SUM_RATE@2019-03-04",
                     "TOTAL_SUM@2019-03-11"}),
              "강남역점 0.33 303.03% 402.27%|강남점 0 100.00% 100.00%|홍대점 0 100.00% 100.00%");
    EXPECT_EQ(whole(), "강남역점|0.33|1,466.67|1|303.03%|5,900|402.27%||||");
    EXPECT_EQ(caption(1), "과거 3주 평균|건수");
    EXPECT_EQ(caption(3), "2019-03-04 ~ 2019-03-10|건수");

    tenant().exec("update erp_store_balju_list set total_sum = 900000 where balju_idx = 'V5'");
    open(ShowStatWeekJajeForm);
    screen->findChild<PeriodFilter*>()->setPeriod(march6, march6);
    screen->search();
    EXPECT_EQ(shown({"STORE_NM", "TOTAL_CNT@2019-03-04"}), "시험장 3|50%_'소스 1");
    EXPECT_EQ(whole(), "시험장|0.08|75,000|3|3,750.00%|7,700|10.27%");
    EXPECT_EQ(screen->grid().model().style(0, column("TOTAL_SUM@2019-03-04")).text, Qt::red);
    EXPECT_FALSE(screen->grid().model().style(1, column("TOTAL_SUM@2019-03-04")).text.isValid());
    const QString today = QDate::currentDate().toString(Qt::ISODate);
    EXPECT_EQ(exported("Report", "주간발주자재분석(" + today + ')').first().name, today);
    choose("OptionJajejP1", "면·떡·쌀");
    choose("OptionJajejP2", "쌀");
    EXPECT_EQ(shown({"STORE_NM"}), "시험장");
    test::asMaker("update ecm_jaje_master set jaje_l3_cd = null where jaje_code = 'T1'");
    choose("OptionJajejP3", "쌀");
    EXPECT_EQ(shown({"STORE_NM"}), "");
    choose("OptionJajejP2", "떡");
    EXPECT_EQ(shown({"STORE_NM"}), "");
}

TEST_F(Shipments, WhatIsShippedLeavesTheLoadingSheets)
{
    tenant().exec("update ecm_baesongcar set baesongcar_name = '냉동/1'");
    test::asMaker("insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, "
                  "unit_qty) values ('V4T2', 'V4', 'T2', 'R', 7)");
    open(ShowBaesongBrandForm);
    EXPECT_EQ(shown({"BRAND_NM", "JAJE_NAME", "UNIT_GUBUN_TXT", "UNIT_QTY"}),
              "누리봄밥상 냉동/1 2019년 03월 06일|시험장 박스 1");
    const QList<office::Table> sheets = exported("Report", "배송");
    ASSERT_EQ(sheets.size(), 4);
    EXPECT_EQ(sheets[3].name, "달보드레분식집계");
    EXPECT_EQ(sheets[3].cell(1, 2), "(2 / 2)");
    EXPECT_EQ(sheets[3].rows[2].join(' ').trimmed(), "50%_'소스 박스 7");
    EXPECT_EQ(sheets[3].rows[3].join(' ').trimmed(), "시험장 kg 2.5");

    tenant().exec("update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'V2'");
    screen->search();
    EXPECT_EQ(exported("Report", "배송").size(), 2);
    choose("OptionCenter", "용인물류센터");
    EXPECT_EQ(screen->grid().lineCount(), 0);
    open(ShowChulgoPresentConditionSumForm);
    EXPECT_EQ(shown({"STORE_NM", "UNIT_QTY"}), "강남점 1|소 계 1|강남역점 10|3|소 계 13");
    EXPECT_EQ(total("UNIT_QTY"), "");
    EXPECT_EQ(total("TOTAL_SUM"), "8,100");

    test::asMaker("update directory.ecm_store_info set shop_open_date = '2001-01-01' where store_idx = "
                  "'I24010200002'");
    open(ShowChulgoPresentConditionForm);
    EXPECT_EQ(whole(), "|2019-03-06|CV2|강남점|용인물류센터|정발주|시험장|1|박스|T1 "
                       "규격|2,000|2,000|200|2,200 / 2,900 7,500 600 8,100");
    EXPECT_EQ(shown({"STORE_NM", "TOTAL_SUM"}), "강남점 2,200|2,200|강남역점 4,400|1,500|5,900");
    test::click(*screen, "cbFirstOpenShop");
    screen->search();
    EXPECT_EQ(shown({"STORE_NM"}), "강남역점|||강남점|");
}

TEST_F(Shipments, EveryFilterNarrowsTheSums)
{
    // 분당점 gets soy bean paste from the other centre.
    test::asMaker(R"(
        update erp_store_balju set (store_idx, center_code) = ('I24010200003', '002') where balju_idx = 'V2';
        update erp_store_balju_list
        set tax_sw = '2',
            jaje_code = (select jaje_code from ecm_jaje_master where franchise_idx = 'F11062000001' and jaje_name = '누리된장')
        where balju_idx = 'V2')");
    const QList<std::pair<const char*, QString>> choices{
        {"OptionCenter", "김포물류센터"}, {"optionBugaseType", "비과세"}, {"optionBugaseType", "과세"},
        {"optionBaeSongCar", "2호차"},    {"OptionZone", "경기"},         {"OptionSanggun", "주택가"},
        {"OptionEmployee", "강태호"},     {"OptionJajePI1", "김치·장류"}, {"OptionJajePI2", "장류"},
        {"OptionJajePI3", "고추장"}};
    for (const auto& [show, field, sums] :
         {std::tuple(&ShowJajeTypeChulgoTotalForm, "TOTAL_SUM",
                     "2,200 1,500 6,600 2,200 2,200 2,200 3,700 2,200 2,200"),
          {ShowJajePurchaseChulgoTotalForm, "TOTAL_SUM", "2,200 1,500 6,600 2,200 2,200 3,700 2,200 2,200"},
          {ShowJajePurchaseChulgoTotal2Form, "TOTAL_SUM", "2,200 1,500 6,600 2,200 2,200 3,700 2,200 2,200"},
          {ShowChulgoTotalPurchaseForm, "TOTAL_SUM", "2,200 1,500 6,600 2,200 2,200"},
          {ShowPurchaseMonthlyReviewForm, "TOTAL_SUM", "2,200"},
          {ShowChulgoMonthlyReviewForm, "JAJE_SUM", "0.36 3 4.36 3.36 0.36"},
          {ShowChulgojajaebyeolPreYearReportForm, "CURR_TOTAL", "5 3 25 8 5"},
          {ShowMechulBuyMonthlyReviewForm, "FRANCHISE_SUM", "0"},
          {ShowJajePITypeOrderTotalForm, "TOTAL_SUM", "3,300 3,700 2,200 2,200"},
          {ShowChulgoBanpumSumForm, "SUM_TOTAL_SUM", "0"},
          {ShowJajeTypeProfitForm, "SALE_SUM", "2,200 1,500 2,200 3,700 2,200 2,200"},
          {ShowChulgoDailyReportForm, "SALE_TOTAL", "2,200 1,500 2,200 3,700 2,200 2,200"},
          {ShowChulgoReportForStoreRankForm, "BALJU_TOTAL_SUM", "2,200 3,700 2,200 0 2,200"},
          {ShowChulgoJajebyeolRankForm, "BALJU_TOTAL_SUM", "3,300 3,700 2,200 0 2,200"}}) {
        open(show);
        QStringList found;
        for (const auto& [name, text] : choices) {
            const auto* combo = screen->findChild<QComboBox*>(name);
            if (!combo) continue;
            const QString all = combo->currentText();
            choose(name, text);
            found += total(field);
            if (!QByteArray(name).startsWith("OptionJajePI")) choose(name, all); // classes lead to each other
        }
        screen->filters().reset();
        for (auto* period : screen->findChildren<PeriodFilter*>())
            period->setPeriod(march1, march31);
        for (const char* edit : {"editJajeName", "editJajeName1", "OptionJajeNM"}) {
            if (!screen->findChild<QLineEdit*>(edit)) continue;
            type(edit, "된장");
            screen->search();
            found += total(field);
        }
        EXPECT_EQ(found.join(' '), sums) << screen->report().name;
    }

    open(ShowChulgojajaebyeolSalesForm);
    QString counts;
    for (const auto& [name, text] : choices.last(3)) {
        choose(name, text);
        counts += QString::number(screen->grid().lineCount()) + ' ';
    }
    EXPECT_EQ(counts, "6 2 1 ");
    EXPECT_EQ(shown({"JAJE_NAME", "JAJE_USE_YN"}), "비빔고추장 사용");
    choose("OptionUseYn", "사용안함");
    EXPECT_EQ(shown({"JAJE_NAME"}), "");
}

TEST_F(Shipments, ReportsByClassLeaveOutWhatHasNone)
{
    test::asMaker("update ecm_jaje_master set jaje_l1_cd = null where jaje_code = 'T2'");
    for (const auto& [show, field, sum] :
         {std::tuple(&ShowChulgojajaebyeolPreYearReportForm, "CURR_TOTAL", "25"),
          {ShowChulgoMonthlyReviewForm, "JAJE_SUM", "5"},
          {ShowChulgoDailyReportForm, "SALE_TOTAL", "4,400"},
          {ShowJajeTypeProfitForm, "SALE_SUM", "4,400"},
          {ShowJajePITypeOrderTotalForm, "MONEY_SUM", "25,000"},
          {ShowChulgoAdjustmentForm, "TOTAL_SUM", "2,200"},
          {ShowJajeTypeChulgoTotalForm, "TOTAL_SUM", "8,100"}}) { // by material
        open(show);
        EXPECT_EQ(total(field), sum) << screen->report().name;
    }
    open(ShowJajeOrderTotalForm);
    EXPECT_LT(screen->grid().model().columnOf("QUANTITY@T2"), 0);
}

TEST_F(Shipments, DemonstrationsFillTheirLists)
{
    for (const auto show : {ShowAnalysisForMenuForm, ShowStoreSaleReportForm, ShowJajeQtyForProdForm}) {
        OneScreen::open(show);
        screen->filters().find<StoreFilter>()->setStore("I24010200001", "강남점");
        screen->search();
        for (int list = 0; list < screen->report().lists.size(); ++list) {
            screen->showTabOf(list);
            EXPECT_GT(screen->grid(list).lineCount(), 0) << screen->report().lists[list].name;
        }
    }
}

TEST_F(ShipmentsOfSomeStores, NameOnlyTheirOwnButCountMaterialsWhole)
{
    for (const auto show : {ShowChulgoTotalPurchaseForm, ShowPurchaseMonthlyReviewForm,
                            ShowMechulBuyMonthlyReviewForm, ShowChulgoReportForStoreRankForm}) {
        open(show);
        EXPECT_EQ(shown({"STORE_NM"}), "강남역점") << screen->report().name;
    }
    open(ShowJajeOrderTotalForm);
    EXPECT_EQ(shown({"STORE_NM"}), "강남역점|홍대점");
    open(ShowJajeTypeChulgoTotalForm);
    EXPECT_EQ(total("TOTAL_SUM"), "8,100");
    open(ShowChulgoDailyReportForm);
    EXPECT_EQ(total("SALE_TOTAL"), "5,900");

    for (const auto show :
         {ShowJajePurchaseChulgoTotalForm, ShowJajePurchaseChulgoTotal2Form, ShowChulgoAdjustmentForm,
          ShowChulgoPresentConditionForm, ShowChulgoPresentConditionSumForm, ShowChulgoBanpumSumForm}) {
        open(show);
        const QString stores = shown({"STORE_NM"});
        EXPECT_TRUE(stores.contains("강남역점") && !stores.contains("강남점")) << screen->report().name;
    }
    become("HEADBRAND");
    open(ShowChulgoJajebyeolRankForm);
    EXPECT_EQ(shown({"JAJE_CODE", "BALJU_MONEY_SUM"}), "T1 1,000");
    open(ShowJajePITypeOrderTotalForm);
    EXPECT_EQ(total("MONEY_SUM"), "1,000");
    become("HEADSTORE");

    StoreBrandSelectOption.set(0); // the franchise no longer limits its users, but one window always does
    open(ShowPurchaseMonthlyReviewForm);
    EXPECT_EQ(shown({"STORE_NM"}), "강남역점|강남점");
    open(ShowJajeOrderTotalForm);
    EXPECT_EQ(shown({"STORE_NM"}), "강남역점|강남점|홍대점");
    open(ShowChulgoReportForStoreForm);
    EXPECT_EQ(shown({"STORE_NM"}), "강남역점|분당점");
}

TEST_F(ShipmentsOfCenter, KeepToItsVouchers)
{
    // 강남점 gets its goods from the other centre by now.
    test::asMaker("update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'V4';"
                  "update directory.edm_store_erp set erp_controlcenter_idx = '002' where erp_store_idx = "
                  "'I24010200001'");
    open(ShowChulgoPresentConditionForm);
    EXPECT_EQ(total("TOTAL_SUM"), "5,900");
    open(ShowJajeOrderSubCenterCntForm);
    EXPECT_EQ(total("FIGURE"), "6");
    open(ShowJajeTypeProfitForm); // all brands, each material once
    EXPECT_EQ(shown({"SALE_SUM"}), "1,500|4,400");
    open(ShowChulgoReportForStoreForm);
    EXPECT_EQ(shown({"STORE_NM"}), "강남역점|분당점|수원시청점");
    open(ShowChulgojajaebyeolSalesForm);
    type("EditSpeedSearch", "시험\n");
    EXPECT_EQ(total("BALJU_TOTAL_SUM", 1), "4,400");
    for (const auto& [show, field, sum] :
         {std::tuple(&ShowChulgoPresentConditionSumForm, "TOTAL_SUM", "5,900"),
          {ShowChulgoBanpumSumForm, "BALJU_TOTAL_SUM", "5,900"},
          {ShowChulgoAdjustmentForm, "TOTAL_SUM", "3,700"}}) {
        open(show);
        EXPECT_EQ(total(field), sum) << screen->report().name;
    }
    open(ShowJajeTypeChulgoTotalForm);
    EXPECT_EQ(screen->grid().lineCount(), 0);
    for (const auto& [show, message] :
         {std::pair(&ShowChulgoTotalPurchaseForm, "브랜드를 먼저 선택해주십시오."),
          {ShowMechulBuyMonthlyReviewForm, "브랜드를 먼저 선택해주십시오."},
          {ShowJajePurchaseChulgoTotalForm, "브랜드를 먼저 선택해주십시오."},
          {ShowJajePurchaseChulgoTotal2Form, "브랜드를 먼저 선택해주십시오."},
          {ShowChulgojajaebyeolPreYearReportForm, "브랜드를 선택해주십시오."}}) {
        said();
        open(show);
        EXPECT_EQ(messages.last(), message) << screen->report().name;
    }
}

TEST_F(ShipmentsOfStore, AreItsOwn)
{
    open(ShowJajePITypeOrderTotalForm);
    choose("OptionCenter", "용인물류센터");
    EXPECT_EQ(total("MONEY_SUM"), "20,000");
    open(ShowChulgoBanpumSumForm);
    EXPECT_EQ(screen->grid().lineCount(), 0);
    open(ShowJajeTypeChulgoTotalForm);
    EXPECT_EQ(total("TOTAL_SUM"), "2,200");
    open(ShowJajeTypeProfitForm);
    EXPECT_EQ(total("SALE_SUM"), "2,200");
    close();
    for (const auto show :
         {ShowJajeOrderTotalForm, ShowJajeOrderSubCenterForm, ShowJajeOrderSubCenterCntForm,
          ShowChulgoReportForStoreForm, ShowChulgoReportForStoreRankForm, ShowChulgoJajebyeolRankForm,
          ShowChulgojajaebyeolSalesForm, ShowChulgojajaebyeolPurchaseSalesForm}) {
        show();
        EXPECT_EQ(said(), "권한이 없습니다.");
    }
}

TEST_F(ShipmentsOfGroup, AreThoseOfOneMemberOrAll)
{
    test::giveMemberOwnSchema(login.database);
    // Each schema counts its vouchers by itself.
    test::asMaker("update erp_store_balju set balju_idx = 'V7' where balju_idx = 'V6';"
                  "update erp_store_balju_list set balju_idx = 'V7' where balju_idx = 'V6';"
                  "insert into member.ecm_jaje_master select * from ecm_jaje_master where franchise_idx = "
                  "'F24010200003'");
    for (const auto& [show, field] : {std::pair(&ShowChulgoPresentConditionSumForm, "TOTAL_SUM"),
                                      {ShowChulgoPresentConditionForm, "TOTAL_SUM"},
                                      {ShowChulgoBanpumSumForm, "SUM_TOTAL_SUM"},
                                      {ShowJajePITypeOrderTotalForm, "TOTAL_SUM"}}) {
        open(show);
        EXPECT_EQ(total(field), "2,100") << screen->report().name;
        choose("OptionFranchise", "아름드리푸드");
        EXPECT_EQ(total(field), "1,400") << screen->report().name;
    }
    open(ShowJajeOrderTotalForm);
    EXPECT_EQ(total("QUANTITY@20001"), "3");
    open(ShowChulgoJajebyeolRankForm);
    EXPECT_EQ(screen->grid().lineCount(), 0);
}

} // namespace
