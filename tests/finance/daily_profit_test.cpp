#include "common/rooms.h"
#include "march.h"
#include "platform/office/reader.h"
#include "platform/print/printers.h"
#include "support/captions.h"

#include <QDateEdit>
#include <QGroupBox>
#include <QHeaderView>
#include <QPushButton>
#include <QTest>

static const char *const sales = "AdvStringGrid1", *const outlays = "AdvStringGrid2",
                         *const settlement = "AdvStringGrid3";

class DailyProfit : public MarchAtStore {
  protected:
    // By card in the day shift, and entries of the day after
    DailyProfit()
    {
        test::asMaker(R"(
            insert into os_pay (store_idx, sal_ymd, sal_seq, pay_kind, pay_amt, cancel_yn, upd_dt)
            values ('I24010200001', '20120310', 3, '02', 500, 'N', '2012-03-10 10:00'), ('I24010200001', '20120311', 1, '02', 900, 'N', null);
            insert into ac_info (store_idx, reg_dt, acct_gb, acct_cd, det_cd, amt) values ('I24010200001', '20120311', '2', '001', '002', 900);
            insert into erp_daily_maintenance_fee (store_idx, reg_dt, maintenance_idx, maintenance_gb, maintenance_type, amt)
            values ('I24010200001', '20120311', '001', '2', '2', 900))");
    }
    void TearDown() override
    {
        close();
        said(); // it asks about what was typed
    }
    Screen& open() { return search(room::windowOf("MENU_FMPROFLOSSDAILY")); }
    // 1,500 for electricity, 3,000 that were given back, and 40 for cards.
    Screen& withExpenses()
    {
        Screen& screen = open();
        test::typeCell(screen, outlays, 0, "EXPENSE", "1500");
        test::typeCell(screen, outlays, 1, "EXPENSE", "-3000");
        test::typeCell(screen, settlement, 1, "EXPENSE", "40");
        return screen;
    }
};

TEST_F(DailyProfit, HasSalesAndRefundsByShift)
{
    const Screen& screen = open();
    EXPECT_EQ(screen.windowTitle(), "손익계산서(일보)");
    EXPECT_EQ(test::captioned(screen, sales, 0),
              "구 분 카드|야 간 일매출 0원|야 간 누 계 -20,000원|주 간 일매출 500원|주 간 누 계 "
              "62,500원|일매출합계(주,야간) 500원|일매출누계(월간누계) 42,500원");
    EXPECT_EQ(line(screen, sales, 1), "현금|31,000원|31,000원|0원|-7,000원|31,000원|24,000원|");
}

TEST_F(DailyProfit, TypedExpensesReachEveryTotal)
{
    const Screen& screen = withExpenses();
    test::typeCell(screen, settlement, 0, "EXPENSE", "9"); // cash has none
    EXPECT_EQ(test::captioned(screen, outlays, 0),
              "구분/내역  본사공급|구분/내역  소스류|재료비 매입/지출 1,000원|재료비 일별누계 "
              "5,000원|일반관리비 내 역 전기요금|일반관리비 지 출 1,500원|일반관리비 누 계 3,500원");
    EXPECT_EQ(line(screen, outlays, 6), "합계||4,000원|8,000원|합계|-1,500원|500원|");
    EXPECT_EQ(
        test::captioned(screen, settlement, 1),
        "구 분 카드|일매출(누계) 당 일 500원|일매출(누계) 누 계 42,500원|일지출(누계) 당 일 "
        "40원|일지출(누계) 누 계 340원|통장입금(잔액합계) 당 일 460원|통장입금(잔액합계) 누 계 42,160원");
    EXPECT_EQ(line(screen, settlement, 2), "합계|31,500원|66,500원|2,540원|8,840원|28,960원|57,660원|");
}

TEST_F(DailyProfit, KeepsTheOrderOfItsOutlays)
{
    const Screen& screen = open();
    emit test::gridOf(screen, outlays).table().horizontalHeader()->sectionClicked(3);
    EXPECT_EQ(line(screen, outlays, 2).section('|', 0, 3), "본사공급소계||1,000원|5,000원");
}

TEST_F(DailyProfit, AnExpenseIsAWholeNumberOrNone)
{
    const Screen& screen = open();
    test::typeCell(screen, outlays, 2, "EXPENSE", "7");
    for (const char* refused : {"12a", "1234567890", "1.5"}) {
        test::typeCell(screen, outlays, 2, "EXPENSE", refused);
        EXPECT_EQ(said() + test::cell(screen, outlays, 2, "EXPENSE"), "숫자를 확인해주십시오.7원") << refused;
    }
    test::typeCell(screen, outlays, 2, "EXPENSE", " ");
    EXPECT_EQ(test::cell(screen, outlays, 2, "EXPENSE"), "0원");
}

TEST_F(DailyProfit, IsExportedWithItsThreeTables)
{
    Screen& screen = withExpenses();
    const QTemporaryDir jobs;
    printing::divertJobs(jobs.path(), {});
    screen.command(Tool::Excel);
    EXPECT_TRUE(said().startsWith("프린터가 없습니다.|"));
    const office::Table sheet =
        office::readWorkbook(workFolder("Excel") + "/손익계산서 일보(2012-03-10).xlsx").first();
    EXPECT_EQ(sheet.cell(0, 0) + sheet.cell(2, 0), "( 강남점 ) 점 매출 일보2012년 ( 03 )월 ( 10 )일 ");
    EXPECT_EQ(sheet.rows.last().join('|'), "합계|31500|66500|2540|8840|28960|57660");
    QStringList lines;
    for (const QStringList& row : sheet.rows.mid(3))
        lines += row.value(0);
    EXPECT_EQ(lines.join('|'), " 1. 일별 매출현황|구 분||카드|현금|합 계|| 2. 매입 및 "
                               "지출내역(세부기록)|구분/내역||본사공급||본사공급소계|점포자재구입||"
                               "점포자재구입소계|합계|| 3. 일별정산(누계포함)|구 분||현금|카드|합계");
}

TEST_F(DailyProfit, IsPrintedForItsDay)
{
    const Screen& screen = withExpenses();
    const QTemporaryDir jobs;
    printing::divertJobs(jobs.path(), {"사무실"});
    test::click(screen, "btnPrint");
    const QString paper = printed(jobs);
    EXPECT_TRUE(paper.contains("57,660") && paper.contains("2012년(03)월(10)일")) << qPrintable(paper);
}

TEST_F(DailyProfit, AsksBeforeTypedExpensesAreLost)
{
    Screen& screen = withExpenses();
    messages.answers = {2, 2};
    auto& day = *screen.findChild<DayFilter*>();
    day.setDay({2012, 3, 9});
    screen.command(Tool::Refresh);
    EXPECT_EQ(day.day(), QDate(2012, 3, 10));
    EXPECT_FALSE(screen.close());
    EXPECT_EQ(test::cell(screen, settlement, 1, "EXPENSE"), "40원");
    close();
    EXPECT_EQ(said().count("저장하지 않"), 3);
}

TEST_F(DailyProfit, TakesNoExpenseOnceAnotherDayIsNamed)
{
    const Screen& screen = withExpenses();
    screen.findChild<DayFilter*>()->setDay({2012, 3, 9});
    test::typeCell(screen, outlays, 0, "EXPENSE", "8");
    EXPECT_EQ(test::cell(screen, outlays, 0, "EXPENSE"), "1,500원");
}

TEST_F(StoreReports, ExpensesTypedAfterAnotherStoreIsNamedAreForNeither)
{
    const Screen& daily = search(ShowProfitAndLossDailyForm);
    test::typeCell(daily, outlays, 0, "EXPENSE", "70");
    test::type(daily, "OptionStore", "강남역");
    test::typeCell(daily, outlays, 0, "EXPENSE", "8");
    EXPECT_EQ(test::cell(daily, outlays, 0, "EXPENSE"), "70원");
    test::click(daily, "BtnSave");
    EXPECT_EQ(said(), "( 강남점 ) 점 매출 일보 (2012-03-10)에 저장하시겠습니까?|업데이트에 성공하였습니다.");
    EXPECT_EQ(ask("select string_agg(store_idx || ' ' || amt, '|') from erp_daily_maintenance_fee "
                  "where reg_dt = '20120310' and amt > 0"),
              "I24010200001 70");
    EXPECT_EQ(test::find<QGroupBox>(daily, "bsSkinGroupBox1")->title() + line(daily, sales, 0),
              "( 강남역점 ) 점 매출 일보현금|0원|124,000원|0원|0원|0원|124,000원|");
}

TEST_F(DailyProfit, ExpensesWhoseDayIsCorrectedLandInNoOtherMonthUnasked)
{
    const Screen& screen = withExpenses();
    screen.findChild<DayFilter*>()->setDay({2012, 2, 29});
    messages.answers = {2};
    test::click(screen, "BtnSave");
    EXPECT_TRUE(said().endsWith("(2012-03-10)에 저장하시겠습니까?"));
    EXPECT_EQ(ask("select count(*) from erp_daily_maintenance_fee where reg_dt = '20120310'"), "0");
    EXPECT_EQ(test::cell(screen, outlays, 0, "EXPENSE"), "1,500원");
}

TEST_F(DailyProfit, ExpensesOfAnEveningLandOnNoOtherDayUnasked)
{
    const auto setDay = [](const QByteArray& day) {
        test::asMaker(
            "create or replace function tenant.business_day() returns date language sql stable return " +
            day);
    };
    setDay("current_date - 1");
    const Screen& afterMidnight = search(ShowProfitAndLossDailyForm, QDate::currentDate());
    for (const char* answer : {"( 강남점 ) 점 매출 일보 (", "업데이트에"}) {
        test::click(afterMidnight, "BtnSave");
        EXPECT_TRUE(said().startsWith(answer));
    }
    close();
    const Screen& leftOpen = withExpenses();
    setDay("current_date + 1");
    messages.answers = {2};
    test::click(leftOpen, "BtnSave");
    EXPECT_TRUE(said().endsWith("(2012-03-10)에 저장하시겠습니까?"));
    EXPECT_EQ(ask("select count(*) from erp_daily_maintenance_fee where reg_dt = '20120310'"), "0");
}

TEST_F(DailyProfit, AHalfTypedExpenseGoesOnAfterAnotherWindow)
{
    Screen& screen = open();
    QWidget other;
    test::activate(screen);
    grid::Grid& grid = test::gridOf(screen, outlays);
    grid.goTo(0, grid.model().columnOf("EXPENSE"));
    grid.table().setFocus();
    test::keys("15");
    test::activate(other); // to another window and back
    test::activate(screen);
    test::keys("00원\n");
    EXPECT_EQ(test::cell(screen, outlays, 0, "EXPENSE"), "1,500원");
}

TEST_F(DailyProfit, ARefusedExpenseIsNotSaved)
{
    Screen& screen = open();
    test::activate(screen);
    grid::Grid& grid = test::gridOf(screen, outlays);
    grid.goTo(0, grid.model().columnOf("EXPENSE"));
    grid.table().setFocus();
    test::keys("12a");
    test::click(screen, "BtnSave");
    EXPECT_EQ(said(), "숫자를 확인해주십시오.");
    EXPECT_EQ(ask("select count(*) from erp_daily_maintenance_fee where reg_dt = '20120310'"), "0");
    test::keys("\n");
}

TEST_F(DailyProfit, ASaveKeepsWhatAColleagueEntered)
{
    test::asMaker("delete from erp_maintenance_fee_info where maintenance_type = '1'");
    const Screen& screen = open();
    test::typeCell(screen, outlays, 0, "EXPENSE", "1500");
    test::typeCell(screen, outlays, 1, "BIGO", "it's");
    test::typeCell(screen, settlement, 1, "EXPENSE", "40");
    test::typeCell(screen, settlement, 1, "BIGO", "fee");
    test::asMaker(R"(
        insert into erp_daily_maintenance_fee (store_idx, reg_dt, maintenance_idx, maintenance_gb, maintenance_type, amt, bigo)
        values ('I24010200001', '20120310', '001', '2', '2', 1, '계량기'), ('I24010200001', '20120310', '002', '2', '2', 700, null),
               ('I24010200001', '20120310', '003', '2', '2', 9, null))");
    for (int i = 0; i < 2; ++i) {
        test::click(screen, "BtnSave");
        EXPECT_EQ(said(), "업데이트에 성공하였습니다.");
        EXPECT_EQ(
            ask(
                R"(select string_agg(concat_ws(' ', maintenance_idx, amt, bigo, upd_emp_no, upd_dt::date - current_date), '|' order by maintenance_idx)
                                    from erp_daily_maintenance_fee where reg_dt = '20120310')"),
            "000 40 fee I24010220101 0|001 1500 계량기 I24010220101 0|002 700 it's I24010220101 0|"
            "003 9|004 0 I24010220101 0");
    }
    EXPECT_EQ(test::column(screen, outlays, "BIGO").mid(0, 3), (QStringList{"계량기", "it's", ""}));
    EXPECT_EQ(line(screen, settlement, 1), "카드|500원|42,500원|40원|340원|460원|42,160원|fee");
}

TEST_F(DailyProfit, AsksBeforeANoteAloneIsLost)
{
    const Screen& screen = open();
    test::typeCell(screen, outlays, 2, "BIGO", "a note alone");
    command(Tool::Refresh);
    EXPECT_TRUE(said().contains("저장하지 않"));
}

TEST_F(DailyProfit, SavesNothingForADayThatWasNotSearched)
{
    const Screen& screen = open();
    QTest::keyClicks(test::find(screen, "OptionStartDate"), "20120309"); // not searched
    EXPECT_EQ(test::gridOf(screen, sales).lineCount(), 0);
    command(Tool::Refresh);
    auto* day = test::find<QDateEdit>(screen, "OptionStartDate");
    day->setSelectedSection(QDateEdit::DaySection);
    QTest::keyClicks(day, "08");
    EXPECT_GT(test::gridOf(screen, sales).lineCount(), 0);
    said();
    test::find<QPushButton>(screen, "BtnSave")->click(); // as a screen reader does: the keyboard stays there
    EXPECT_EQ(said(), "조회를 먼저 해야 합니다.");
}
