#include "shipments.h"

#include <QSpinBox>

using MonthlyShipments = Shipments;

TEST_F(MonthlyShipments, OfMaterialsStandSideBySide)
{
    open(ShowChulgoMonthlyReviewForm);
    EXPECT_EQ(filled(), "대분류 김치·장류|중분류 김치|품명 50%_'소스|규격 T2 규격|3월 3|합계 3|평균 0.25 / "
                        "2월 2|3월 6|합계 8|평균 0.67");
    EXPECT_EQ(shown({"JAJE_L1_NM", "JAJE_L2_NM", "MONTH_2", "MONTH_3", "MONTH_12", "JAJE_SUM", "JAJE_AVG"}),
              "김치·장류 김치 0 3 0 3 0.25|소 계 0 3 0 3 0.25|면·떡·쌀 쌀 2 3 0 5 0.42|소 계 2 3 0 5 0.42");
    choose("OptionSort", "금액");
    EXPECT_EQ(total("JAJE_SUM"), "12,500");
}

TEST_F(MonthlyShipments, OfStoresStandSideBySideWithAndWithoutTax)
{
    // V2 has no tax, though its material is of a taxed kind.
    tenant().exec(
        "update erp_store_balju_list set (tax_sum, total_sum) = (0, money_sum) where balju_idx = 'V2'");
    open(ShowPurchaseMonthlyReviewForm);
    EXPECT_EQ(caption(column("TMONTH_3")) + caption(column("NMONTH_3")), "3월|과세3월|비과세");
    const auto* years = test::find<QComboBox>(*screen, "OptionStartDate");
    EXPECT_TRUE(years->itemText(years->count() - 1).startsWith("2019"));
    EXPECT_EQ(filled(), "브랜드 누리봄밥상|거래처명 강남역점|2월 과세 4,400|2월 합계 4,400|3월 과세 "
                        "4,400|3월 비과세 1,500|3월 합계 5,900|합계 10,300|평균 858 / 2월 과세 4,400|2월 "
                        "합계 4,400|3월 과세 4,400|3월 비과세 3,500|3월 합계 7,900|합계 12,300|평균 1,025");
    EXPECT_EQ(shown({"STORE_NM", "TMONTH_3", "NMONTH_3", "SMONTH_3", "TOTAL_SUM", "TOTAL_AVG"}),
              "강남역점 4,400 1,500 5,900 10,300 858|강남점 0 2,000 2,000 2,000 167");
}

TEST_F(MonthlyShipments, StandAgainstWhatTheStoreSold)
{
    test::asMaker(R"(insert into os_master (store_idx, sal_ymd, sal_seq, clr_cd, sal_amt, menu_dc)
                     values ('I24010200002', '20190331', 1, null, 12000, 200), ('I24010200002', '20190331', 2, '04', 9000, 0),
                            ('I24010200003', '20190331', 1, null, 5000, 0);
                     insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, chulgo_date, total_sum)
                     values ('V8', 'I24010200003', 'B', '2019-03-31', 1000))");
    open(ShowMechulBuyMonthlyReviewForm);
    EXPECT_EQ(whole(), "브랜드명 누리봄밥상|센터명 용인물류센터|매장명 강남역점|매장매출 11,800|구매금액 "
                       "5,900|매출이익 5,900|이익율 50.00% / 매장매출 16,800|구매금액 9,100|매출이익 7,700");
    EXPECT_EQ(shown({"STORE_NM", "STORE_SUM", "FRANCHISE_SUM", "PROFIT_RATE"}),
              "강남역점 11,800 5,900 50.00%|강남점 0 2,200 -1.00%|분당점 5,000 1,000 80.00%");
}

using ComparedShipments = Shipments;

TEST_F(ComparedShipments, StandAgainstTheYearBefore)
{
    tenant().exec("update erp_store_balju set chulgo_date = '2018-02-27' where balju_idx = 'V5'");
    open(ShowChulgojajaebyeolPreYearReportForm);
    EXPECT_EQ(filled(),
              "대분류 김치·장류|중분류 김치|품명 50%_'소스|규격 T2 규격|3월 당해년도 3|합 계 당해년도 3|평 "
              "균 당해년도 0.25 / 2월 전년도 10|3월 당해년도 18|합 계 전년도 10|합 계 당해년도 18|평 균 "
              "전년도 0.83|평 균 당해년도 1.5");
    EXPECT_EQ(shown({"LAST2", "CURR2", "CURR3"}), "0 0 3|0 0 3|10 0 15|10 0 15");
}

TEST_F(ComparedShipments, StandAgainstTheMonthBefore)
{
    open(ShowChulgojajaebyeolPreMonthReportForm);
    EXPECT_EQ(shown({"LAST27", "CURR5", "CURR6", "CURR_AVG"}),
              "0 3 0 0.1|0 3 0 0.1|10 10 5 0.48|10 10 5 0.48");
}

TEST_F(ComparedShipments, StandAgainstTheWeekBefore)
{
    open(ShowChulgojajaebyeolPreWeekReportForm);
    EXPECT_EQ(filled(), "대분류 김치·장류|중분류 김치|품명 50%_'소스|규격 T2 규격|화 2019-03-05 3|합 계 "
                        "금주일 3|평 균 금주일 0.43 / 화 2019-03-05 13|수 2019-02-27 10|수 2019-03-06 5|합 "
                        "계 전주일 10|합 계 금주일 18|평 균 전주일 1.43|평 균 금주일 2.57");
    EXPECT_EQ(caption(column("LAST4")), "수|2019-02-27");
    EXPECT_EQ(total("LAST4"), "10");
    EXPECT_EQ(total("CURR4"), "5");
    EXPECT_EQ(total("CURR7"), "0");
}

TEST_F(ComparedShipments, OfAWeekMayEndOnAnyDay)
{
    open(ShowChulgojajaebyeolPreWeekReportForm);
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

using WeeklyOrders = Shipments;

TEST_F(WeeklyOrders, OfStoresAreMeasuredAgainstTheAverageBefore)
{
    tenant().exec("update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'V4'");
    open(ShowStatWeekStoreForm);
    screen->findChild<PeriodFilter*>()->setPeriod(march6, march6.addDays(7));
    test::find<QSpinBox>(*screen, "OptionWeek")->setValue(3);
    screen->search();
    EXPECT_EQ(shown({"STORE_NM", "AVERAGE_CNT", "CNT_RATE@2019-03-04", "SUM_RATE@2019-03-04",
                     "TOTAL_SUM@2019-03-11"}),
              "강남역점 0.33 303.03% 402.27%|강남점 0 100.00% 100.00%|홍대점 0 100.00% 100.00%");
    EXPECT_EQ(whole(), "구분 매장명 강남역점|과거 3주 평균 건수 0.33|과거 3주 평균 금액 1,466.67|2019-03-04 "
                       "~ 2019-03-10 건수 1|2019-03-04 ~ 2019-03-10 달성율 303.03%|2019-03-04 ~ 2019-03-10 "
                       "금액 5,900|2019-03-04 ~ 2019-03-10 달성율 402.27%");
}

// Paste was expensive the week before.
class WeeklyMaterials : public Shipments {
  protected:
    WeeklyMaterials()
    {
        test::asMaker(R"(
            update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'V4';
            update erp_store_balju_list set total_sum = 900000 where balju_idx = 'V5')");
        open(ShowStatWeekJajeForm);
        screen->findChild<PeriodFilter*>()->setPeriod(march6, march6);
        screen->search();
    }
};

TEST_F(WeeklyMaterials, AreRedWhereTheyFellBelowTheAverage)
{
    EXPECT_EQ(shown({"STORE_NM", "TOTAL_CNT@2019-03-04"}), "시험장 3|50%_'소스 1");
    EXPECT_EQ(whole(), "구분 자재명 시험장|과거 12주 평균 건수 0.08|과거 12주 평균 금액 75,000|2019-03-04 ~ "
                       "2019-03-10 건수 3|2019-03-04 ~ 2019-03-10 달성율 3,750.00%|2019-03-04 ~ 2019-03-10 "
                       "금액 7,700|2019-03-04 ~ 2019-03-10 달성율 10.27%");
    EXPECT_EQ(screen->grid().model().style(0, column("TOTAL_SUM@2019-03-04")).text, Qt::red);
    EXPECT_FALSE(screen->grid().model().style(1, column("TOTAL_SUM@2019-03-04")).text.isValid());
}

TEST_F(WeeklyMaterials, AreWrittenToAWorkbookOfTheDay)
{
    const QString today = QDate::currentDate().toString(Qt::ISODate);
    EXPECT_EQ(exported("Report", "주간발주자재분석(" + today + ')').first().name, today);
}

TEST_F(WeeklyMaterials, AreNarrowedByTheirClasses)
{
    choose("OptionJajejP1", "면·떡·쌀");
    choose("OptionJajejP2", "쌀");
    EXPECT_EQ(shown({"STORE_NM"}), "시험장");
    test::asMaker("update ecm_jaje_master set jaje_l3_cd = null where jaje_code = 'T1'");
    choose("OptionJajejP3", "쌀");
    EXPECT_EQ(shown({"STORE_NM"}), "");
    choose("OptionJajejP2", "떡");
    EXPECT_EQ(shown({"STORE_NM"}), "");
}
