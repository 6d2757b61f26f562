#include "common/dm.h"
#include "sales/days/screens.h"
#include "screen/reports/report.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QCheckBox>
#include <QComboBox>

class SalesReport : public test::OneReport {
  protected:
    SalesReport() : OneScreen("HEAD", {}, &test::sharedDemo) {}
    ReportScreen& open(void (*show)())
    {
        ReportScreen& screen = openBeside(show);
        const QDate today = QDate::currentDate();
        screen.filters().find<PeriodFilter>()->setPeriod(today.addDays(-20), today);
        return screen;
    }
    ~SalesReport() override { EXPECT_EQ(messages.texts, QStringList()); }
    static db::Decimal sum(const ReportScreen& screen, const char* grid, const QByteArray& field)
    {
        return test::gridOf(screen, grid).model().sumOfField(field);
    }
};

// 24 hours, then what lunch, dinner and a band of one's own have of them, and the sum.
class SalesByHour : public SalesReport {
  protected:
    SalesByHour() { openHours(); }
    void openHours()
    {
        open(ShowSaleInquiryForTimeForm);
        test::choose(*screen, "cmbTimeSelect", "전체");
        test::click(*screen, "BtnOpen");
    }
    // Searches after a change of the hours.
    void choose(const char* box, const QString& hour)
    {
        test::choose(*screen, box, hour);
        test::click(*screen, "BtnOpen");
    }
    const grid::Model& hours() const { return test::gridOf(*screen, "AdvStringGrid5").model(); }
    db::Decimal amount(int line) const { return hours().row(line).decimal("amt"); }

    static constexpr int lunch = 24, dinner = 25, ownBand = 26, sum = 27;
};

TEST_F(SalesByHour, HoursAddUpToTheTotal)
{
    test::picture(*screen, "TfmSaleInquiryForTime");
    ASSERT_EQ(hours().rowCount(), 28);
    db::Decimal day;
    for (int hour = 0; hour < 24; ++hour)
        day += amount(hour);
    EXPECT_EQ(day, amount(sum));
    EXPECT_EQ(test::cell(*screen, "AdvStringGrid5", 23, "SUM_SHARE"), "100.0%");
    EXPECT_EQ(test::cell(*screen, "AdvStringGrid5", 0, "LABEL"), "06:00~07:00");
}

TEST_F(SalesByHour, LunchAndDinnerShareTheDayBesideABandOfOnesOwn)
{
    const db::Decimal lunches = amount(lunch);
    for (const char* start : {"18:00", "06:00"}) {
        test::choose(*screen, "cmbDinnerStart", start);
        choose("cmbEtcStart", "05:00"); // a single hour
        EXPECT_EQ(amount(sum), amount(lunch) + amount(dinner)) << start;
        EXPECT_EQ(amount(lunch), lunches) << "an hour of both is lunch's";
    }
    test::choose(*screen, "cmbEtcStart", "12:00");
    choose("cmbEtcEnd", "13:00");
    EXPECT_EQ(amount(ownBand), amount(6));
}

TEST_F(SalesByHour, OnlyTablesWithSeatsTurnOver)
{
    const QString turnover = hours().row(sum).text("turnover");
    tenant().exec("insert into ti_master (store_idx, floor, tbl_no, virtual) "
                  "values ('I24010200001', 1, '098', 'Y'), ('I24010200001', 11, '099', 'N')");
    choose("cmbTimeSelect", "디너");
    ASSERT_EQ(hours().rowCount(), 26);
    EXPECT_EQ(hours().row(25).text("turnover"), turnover);
}

TEST_F(SalesByHour, ABandThatEndsBeforeItBeginsIsRefused)
{
    test::choose(*screen, "cmbEtcEnd", "13:00");
    for (const char* start : {"cmbLunchStart", "cmbEtcStart"}) {
        choose(start, "20:00");
        EXPECT_EQ(said(), "시간 설정을 확인해 주세요.");
        EXPECT_EQ(hours().rowCount(), 0);
        test::choose(*screen, start, "06:00");
    }
}

TEST_F(SalesByHour, TheBandsStayWithThePCWhileTheBoxIsTicked)
{
    const auto end = [&] { return test::find<QComboBox>(*screen, "cmbLunchEnd"); };
    EXPECT_EQ(end()->currentText(), "18:00") << "where the hours that start at 17:00 end";
    for (const auto& [last, isTicked] : {std::pair("15:00", true), {"18:00", false}}) {
        test::choose(*screen, "cmbLunchEnd", last);
        test::click(*screen, "chkTimeSaveYN");
        close();
        open(ShowSaleInquiryForTimeForm);
        EXPECT_EQ(end()->currentText(), last);
        EXPECT_EQ(test::find<QCheckBox>(*screen, "chkTimeSaveYN")->isChecked(), isTicked);
    }
}

TEST_F(SalesReport, GrowthComparesTheShownFigures)
{
    ReportScreen& screen = open(ShowSaleInquiryForComparisonPeriodForm);
    test::click(screen, "BtnOpen");
    test::picture(screen, "TfmSaleInquiryForComparisonPeriod");
    const grid::Model& model = test::gridOf(screen, "AdvStringGrid6").model();
    ASSERT_EQ(model.rowCount(), 25);
    const db::Row total = model.row(1);
    const db::Decimal before = total.decimal("before");
    EXPECT_EQ(total.decimal("growth"), db::Decimal::divide((total.decimal("now") - before) * 100, before, 2));
    for (const auto& [rate, amount] : {std::pair(17, 4), {18, 5}, {19, 10}, {20, 6}})
        EXPECT_EQ(model.row(rate).text("growth"), model.row(amount).text("growth")) << rate;
}
