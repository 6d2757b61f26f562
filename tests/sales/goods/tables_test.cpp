#include "reports.h"

#include <QComboBox>
#include <QTest>

namespace {

// The report of months reads sums that jobs make, that of days the lines of the bills.
class GoodsByMonth : public GoodsReport {
  protected:
    ReportScreen* show(void (*window)())
    {
        openBeside(window).filters().find<MonthFilter>()->setMonth({2019, 3, 1});
        test::type(*screen, "OptionStore", "강남점");
        return screen;
    }
    QString sumOf(ReportScreen* window, const QByteArray& field)
    {
        screen = window;
        screen->search();
        return total(field);
    }

    ReportScreen* const days = show(ShowSaleInquiryForPIDayForm);
    ReportScreen* const months = show(ShowSaleInquiryForPIMonthForm);
};

TEST_F(GoodsByMonth, MonthsFollowWhatChangesAfterTheyWereSummed)
{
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
    for (ReportScreen* window : {days, months})
        test::click(*window, "CbQtyBox");
    EXPECT_EQ(sumOf(months, "FIGURE@201903"), sumOf(days, "FIGURE")) << "quantities";
}

TEST_F(GoodsByMonth, TheFirstDaysOfANewStoreAreDue)
{
    tenant().script(R"(
        insert into os_master (store_idx, sal_ymd) values ('I9', to_char(current_date, 'YYYYMMDD'));
        insert into os_master (store_idx, sal_ymd) values ('I9', to_char(current_date - 1, 'YYYYMMDD')), ('I9', null))");
    EXPECT_EQ(ask("select count(*) from goods_day_due where store_idx = 'I9'"), "2");
}

TEST_F(GoodsByMonth, AllDaysAreSummedAgainOnceTheyAreDue)
{
    test::asMaker("update goods_day_due set first_day = '20190101'; call job_sums_of_goods()");
    const QDate today = QDate::currentDate();
    for (ReportScreen* window : {days, months})
        window->filters().find<MonthFilter>()->setMonth(today);
    EXPECT_EQ(sumOf(months, "FIGURE@" + today.toString("yyyyMM").toUtf8()), sumOf(days, "FIGURE"));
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

TEST_F(GoodsReport, ADoubleClickOnADishSaysItsFullName)
{
    searchMarch(ShowSaleInquiryForPITimeForm);
    test::doubleClick(*screen, "AdvStringGrid9", 0, "PROD_NM");
    test::doubleClick(*screen, "AdvStringGrid9", 0, "FIGURE"); // far from the name
    EXPECT_EQ(std::exchange(messages.texts, {}), lines({"PROD_NM"}).first(1));
}

TEST_F(GoodsReport, HoursGoByTheTillOfTheBill)
{
    searchMarch(ShowSaleInquiryForPITimeForm);
    screen->filters().refillAfter("store");
    test::choose(*screen, "CbPosNo", "001");
    test::click(*screen, "CbQtyBox");
    screen->search();
    EXPECT_EQ(total("FIGURE"), "7");
}

TEST_F(GoodsReport, HoursKeepWhatADishSoldInAnotherClass)
{
    searchMarch(ShowSaleInquiryForPITimeForm);
    EXPECT_EQ(total("FIGURE"), "32,000");
    tenant().exec("update pi_master set prod_l1_cd = '0002' where prod_nm = '점주특선 순두부'");
    screen->search();
    EXPECT_EQ(total("FIGURE"), "32,000");
}

TEST_F(GoodsReport, TillsAreOfferedThatHaveSoldInThePeriod)
{
    searchMarch(ShowSaleInquiryForPITime2Form);
    const auto* tills = test::find<QComboBox>(*screen, "CbPosNo");
    for (const auto& [first, offered] : {std::pair("20190228", 3), {"20190301", 2}}) {
        QTest::keyClicks(test::find(*screen, "OptionStartDate"), first);
        EXPECT_EQ(tills->count(), offered) << "those that sold since " << first;
    }
}

TEST_F(GoodsReport, HoursSpanAYearAtMostAndStaffNeedAStore)
{
    searchMarch(ShowSaleInquiryForPITimeForm);
    screen->filters().find<PeriodFilter>()->setPeriod({2019, 3, 1}, {2020, 3, 1});
    screen->search();
    searchMarch(ShowSaleForOrdEmpNoForm, "");
    EXPECT_EQ(cell("점주특선 순두부", "FIGURE"), "0");
    EXPECT_EQ(std::exchange(messages.texts, {}),
              (QStringList{"조회기간은 최대 12개월 까지 가능합니다.", "매장을 선택하세요."}));
}

} // namespace
