#include "common/dm.h"
#include "sales/days/screens.h"
#include "screen/reports/report.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QCheckBox>
#include <QComboBox>

class SalesReport : public test::OneReport {
  protected:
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

TEST_F(SalesReport, HoursAddUpToTheTotal)
{
    ReportScreen& screen = open(ShowSaleInquiryForTimeForm);
    test::choose(screen, "cmbTimeSelect", "전체");
    test::click(screen, "BtnOpen");
    test::picture(screen, "TfmSaleInquiryForTime");
    const grid::Model& model = test::gridOf(screen, "AdvStringGrid5").model();
    ASSERT_EQ(model.rowCount(), 28);
    db::Decimal hours;
    for (int line = 0; line < 24; ++line)
        hours += model.row(line).decimal("amt");
    EXPECT_EQ(hours, model.row(27).decimal("amt"));
    for (const char* dinner : {"18:00", "06:00"}) {
        test::choose(screen, "cmbDinnerStart", dinner);
        test::choose(screen, "cmbEtcStart", "05:00"); // a single hour
        test::click(screen, "BtnOpen");
        EXPECT_EQ(hours, model.row(24).decimal("amt") + model.row(25).decimal("amt"))
            << "lunch and dinner share the day";
    }
    test::choose(screen, "cmbEtcStart", "12:00");
    test::choose(screen, "cmbEtcEnd", "13:00");
    test::click(screen, "BtnOpen");
    EXPECT_EQ(model.row(26).decimal("amt"), model.row(6).decimal("amt"));
    EXPECT_EQ(test::cell(screen, "AdvStringGrid5", 23, "SUM_SHARE"), "100.0%");
    EXPECT_EQ(test::cell(screen, "AdvStringGrid5", 0, "LABEL"), "06:00~07:00");
    const QString turnover = model.row(27).text("turnover");
    tenant().exec("insert into ti_master (store_idx, floor, tbl_no, virtual) "
                  "values ('I24010200001', 1, '098', 'Y'), ('I24010200001', 11, '099', 'N')"); // no seats
    test::choose(screen, "cmbTimeSelect", "디너");
    test::click(screen, "BtnOpen");
    ASSERT_EQ(model.rowCount(), 26);
    EXPECT_EQ(model.row(25).text("turnover"), turnover);

    for (const char* start : {"cmbLunchStart", "cmbEtcStart"}) {
        test::choose(screen, start, "20:00"); // it would end before
        test::click(screen, "BtnOpen");
        EXPECT_EQ(std::exchange(messages.texts, {}), QStringList("시간 설정을 확인해 주세요."));
        EXPECT_EQ(model.rowCount(), 0);
        test::choose(screen, start, "06:00");
    }

    const auto end = [&] { return test::find<QComboBox>(*this->screen, "cmbLunchEnd"); };
    EXPECT_EQ(end()->currentText(), "18:00") << "where the hours that start at 17:00 end";
    const QStringList ends{"15:00", "18:00"};
    for (const QString& last : ends) { // stays with the PC while the box is ticked
        test::choose(*this->screen, "cmbLunchEnd", last);
        test::click(*this->screen, "chkTimeSaveYN");
        close();
        open(ShowSaleInquiryForTimeForm);
        EXPECT_EQ(end()->currentText(), last);
        EXPECT_EQ(test::find<QCheckBox>(*this->screen, "chkTimeSaveYN")->isChecked(), last == ends.front());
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
