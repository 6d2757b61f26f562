#include "march.h"

#include "common/rooms.h"
#include "platform/folders.h"
#include "platform/office/reader.h"
#include "platform/print/printers.h"
#include "screen/forms/form.h"
#include "support/captions.h"

#include <QAction>
#include <QBarSeries>
#include <QBarSet>
#include <QChartView>
#include <QComboBox>
#include <QDateEdit>
#include <QGroupBox>
#include <QHeaderView>
#include <QLabel>
#include <QProcess>
#include <QPushButton>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <QTest>

static const char *const sales = "AdvStringGrid1", *const outlays = "AdvStringGrid2",
                         *const settlement = "AdvStringGrid3";

// What the only job there says, without its blanks.
static QString printed(const QTemporaryDir& jobs)
{
    QProcess reader;
    reader.start("pdftotext", {jobs.filePath(QDir(jobs.path()).entryList(QDir::Files).value(0)), "-"});
    reader.waitForFinished(-1);
    return QString(reader.readAll()).remove(QRegularExpression("[\\s\\x01]"));
}

TEST_F(March, CashBooksLeadFromStoresToEntries)
{
    // Another item of the account, one that nobody knows, and another account
    test::asMaker("insert into ac_info (store_idx, reg_dt, acct_gb, acct_cd, det_cd, amt) values "
                  "('I24010200001', '20120310', '2', '001', '003', 10), ('I24010200001', '20120310', '2', "
                  "'001', '999', 20), ('I24010200001', '20120310', '1', '001', '001', 40)");
    const Screen& out = search(room::windowOf("MENU_fmSaleWithDraw"));
    EXPECT_EQ(line(out, "DBAdvGrid1", 0), "강남점|8,530");
    test::doubleClick(out, "DBAdvGrid1", 0);
    EXPECT_EQ(test::gridOf(out, "DBAdvGrid2").lineCount(), 4);
    const int sauces = int(test::column(out, "DBAdvGrid2", "DET_NM").indexOf("소스류"));
    EXPECT_EQ(line(out, "DBAdvGrid2", sauces), "강남점|본사공급|소스류|5,000");
    test::doubleClick(out, "DBAdvGrid2", sauces);
    EXPECT_EQ(test::captioned(out, "DBAdvGrid3", 0), "날짜 2012-03-01|항목 소스류|금액 4,000|상세내역 간장");
    EXPECT_EQ(test::captioned(out, "DBAdvGrid3", -1), "항목 2|금액 5,000");
    test::click(out, "btnExcel");
    EXPECT_TRUE(QFile::exists(workFolder("Excel") + "/출금관리 상세내역(2012-03-01~2012-03-10).xlsx"))
        << said().toStdString();
    said();

    // An entry of an unknown item counts for its account, but isn't listed.
    const Screen& in = search(room::windowOf("MENU_fmSaleDeposit"));
    test::doubleClick(in, "DBAdvGrid1", 0);
    EXPECT_EQ(line(in, "DBAdvGrid1", 0), "강남점|910");
    EXPECT_EQ(line(in, "DBAdvGrid2", 1), "강남점|002|기타입금|870");
    test::doubleClick(in, "DBAdvGrid2", 1);
    EXPECT_EQ(test::column(in, "DBAdvGrid3", "AMT"), QStringList{"800"});
}

TEST_F(March, MonthStandsBesideTheOneBefore)
{
    test::asMaker("update os_pay set sal_ymd = '20120301' where sal_ymd = '20120305'; "
                  "update erp_daily_maintenance_fee set reg_dt = '20120301' where reg_dt = '20120305'");
    const Screen& screen = search(room::windowOf("MENU_FMPROFLOSSMONTHLY"));
    emit test::gridOf(screen, sales).table().horizontalHeader()->sectionClicked(1); // sorts nothing
    EXPECT_EQ(test::column(screen, sales, "TYPE_NM").join('|'),
              "1.매출|카드|현금|2.재료매입|소스류|채소|3.매출 총 이익|4.일반 관리비|전기요금|5.경상 이익");
    EXPECT_EQ(test::captioned(screen, sales, 1), "항 목 카드|매출 및 금액 전 월 20,000원|매출 및 금액 금 월 "
                                                 "42,000원|비 율 전 월 74.07%|비 율 금 월 63.64%");
    EXPECT_EQ(line(screen, sales, 4), "소스류|0원|5,000원|0%|62.5%|");
    EXPECT_EQ(line(screen, sales, 5), "채소|700원|3,000원|100%|37.5%|");
    EXPECT_EQ(line(screen, sales, 9), "5.경상 이익|26,300원|56,000원|100%|100%|");

    search(ShowProfitAndLossMonthlyForm, {2012, 3, 10}, ""); // all stores together
    EXPECT_EQ(test::column(screen, sales, "CURR_MEACHUL").join('|'),
              "190,000원|42,000원|148,000원|8,090원|5,090원|3,000원|181,910원|2,090원|2,090원|179,820원");

    search(ShowProfitAndLossMonthlyForm, {2011, 1, 1});
    EXPECT_EQ(test::column(screen, sales, "TYPE_NM").join('|'),
              "1.매출|카드|현금|2.재료매입|재료|기타|3.매출 총 이익|4.일반 관리비|급여|기타|5.경상 이익");
    EXPECT_EQ(line(screen, sales, 1), "카드|0원|0원|0%|0%|");
    EXPECT_EQ(line(screen, sales, 4), "재료|0원|0원|0%|0%|");

    search(ShowProfitAndLossMonthlyForm, {2012, 4, 1}); // only the month before has vegetables and cards
    EXPECT_EQ(line(screen, sales, 1), "카드|42,000원|0원|63.64%|0%|");
    EXPECT_EQ(line(screen, sales, 5), "채소|3,000원|0원|37.5%|0%|");
    const QTemporaryDir jobs;
    print::divertJobs(jobs.path(), {});
    test::click(screen, "btnPrint");
    print::divertJobs(jobs.path(), {"사무실"});
    test::click(screen, "btnPrint");
    EXPECT_EQ(said(), "프린터가 없습니다.|인쇄가 완료 되었습니다.");
    const QString paper = printed(jobs);
    EXPECT_TRUE(paper.contains("강남점") && paper.contains("2012년04월") && paper.contains("42,000원"))
        << qPrintable(paper);
    command(Tool::Excel);
    said();
    const office::Table book =
        office::readWorkbook(workFolder("Excel") + "/손익계산서 월보(201204).xlsx").first();
    EXPECT_EQ(book.rows.last().join('|'), "5.경상 이익|56000|4880|100|100");
}

TEST_F(MarchAtStore, TypedExpensesReachTotalsPaperAndWorkbook)
{
    // By card in the day shift, and entries of the day after
    test::asMaker(R"(
        insert into os_pay (store_idx, sal_ymd, sal_seq, pay_kind, pay_amt, cancel_yn, upd_dt)
        values ('I24010200001', '20120310', 3, '02', 500, 'N', '2012-03-10 10:00'), ('I24010200001', '20120311', 1, '02', 900, 'N', null);
        insert into ac_info (store_idx, reg_dt, acct_gb, acct_cd, det_cd, amt) values ('I24010200001', '20120311', '2', '001', '002', 900);
        insert into erp_daily_maintenance_fee (store_idx, reg_dt, maintenance_idx, maintenance_gb, maintenance_type, amt)
        values ('I24010200001', '20120311', '001', '2', '2', 900))");
    Screen& screen = search(room::windowOf("MENU_FMPROFLOSSDAILY"));
    EXPECT_EQ(screen.windowTitle(), "손익계산서(일보)");
    EXPECT_EQ(test::captioned(screen, sales, 0),
              "구 분 카드|야 간 일매출 0원|야 간 누 계 -20,000원|주 간 일매출 500원|주 간 누 계 "
              "62,500원|일매출합계(주,야간) 500원|일매출누계(월간누계) 42,500원");
    EXPECT_EQ(line(screen, sales, 1), "현금|31,000원|31,000원|0원|-7,000원|31,000원|24,000원|");
    EXPECT_EQ(line(screen, outlays, 2).section('|', 0, 3), "본사공급소계||1,000원|5,000원");

    emit test::gridOf(screen, outlays).table().horizontalHeader()->sectionClicked(3); // sorts nothing
    test::typeCell(screen, outlays, 0, "EXPENSE", "1500");
    test::typeCell(screen, outlays, 1, "EXPENSE", "-3000");
    test::typeCell(screen, outlays, 2, "EXPENSE", "7");
    for (const char* refused : {"12a", "1234567890", "1.5"}) {
        test::typeCell(screen, outlays, 2, "EXPENSE", refused);
        EXPECT_EQ(said() + test::cell(screen, outlays, 2, "EXPENSE"), "숫자를 확인해주십시오.7원") << refused;
    }
    test::typeCell(screen, outlays, 2, "EXPENSE", " ");
    test::typeCell(screen, settlement, 1, "EXPENSE", "40");
    test::typeCell(screen, settlement, 0, "EXPENSE", "9");
    EXPECT_EQ(test::captioned(screen, outlays, 0),
              "구분/내역  본사공급|구분/내역  소스류|재료비 매입/지출 1,000원|재료비 일별누계 "
              "5,000원|일반관리비 내 역 전기요금|일반관리비 지 출 1,500원|일반관리비 누 계 3,500원");
    EXPECT_EQ(line(screen, outlays, 6), "합계||4,000원|8,000원|합계|-1,500원|500원|");
    EXPECT_EQ(
        test::captioned(screen, settlement, 1),
        "구 분 카드|일매출(누계) 당 일 500원|일매출(누계) 누 계 42,500원|일지출(누계) 당 일 "
        "40원|일지출(누계) 누 계 340원|통장입금(잔액합계) 당 일 460원|통장입금(잔액합계) 누 계 42,160원");
    EXPECT_EQ(line(screen, settlement, 2), "합계|31,500원|66,500원|2,540원|8,840원|28,960원|57,660원|");

    const QTemporaryDir jobs;
    print::divertJobs(jobs.path(), {});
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

    print::divertJobs(jobs.path(), {"사무실"});
    test::click(screen, "btnPrint");
    const QString paper = printed(jobs);
    EXPECT_TRUE(paper.contains("57,660") && paper.contains("2012년(03)월(10)일")) << qPrintable(paper);

    messages.answers = {2, 2};
    auto& day = *screen.findChild<DayFilter*>();
    day.setDay({2012, 3, 9});
    test::typeCell(screen, outlays, 0, "EXPENSE", "8"); // for which day?
    EXPECT_EQ(test::cell(screen, outlays, 0, "EXPENSE"), "1,500원");
    screen.command(Tool::Refresh);
    EXPECT_EQ(day.day(), QDate(2012, 3, 10));
    EXPECT_FALSE(screen.close());
    EXPECT_EQ(test::cell(screen, settlement, 1, "EXPENSE"), "40원");
    close();
    EXPECT_EQ(said().count("저장하지 않"), 3);
}

TEST_F(MarchAtStore, AHalfTypedExpenseGoesOnAfterAnotherWindow)
{
    Screen& screen = search(ShowProfitAndLossDailyForm);
    QWidget other;
    const auto goTo = [](QWidget& window) {
        window.show();
        window.activateWindow();
        return QTest::qWaitForWindowActive(&window);
    };
    ASSERT_TRUE(goTo(screen));
    grid::Grid& grid = test::gridOf(screen, outlays);
    grid.goTo(0, grid.model().columnOf("EXPENSE"));
    grid.table().setFocus();
    test::keys("15");
    ASSERT_TRUE(goTo(other) && goTo(screen));
    test::keys("00원\n");
    EXPECT_EQ(test::cell(screen, outlays, 0, "EXPENSE"), "1,500원");

    grid.goTo(1, grid.model().columnOf("EXPENSE"));
    test::keys("12a");
    test::click(screen, "BtnSave");
    EXPECT_EQ(said(), "숫자를 확인해주십시오.");
    EXPECT_EQ(ask("select count(*) from erp_daily_maintenance_fee where reg_dt = '20120310'"), "0");
    test::keys("\n");
    close();
    said();
}

TEST_F(MarchAtStore, ASaveKeepsWhatAColleagueEntered)
{
    test::asMaker("delete from erp_maintenance_fee_info where maintenance_type = '1'");
    const Screen& screen = search(ShowProfitAndLossDailyForm);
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
    EXPECT_EQ(line(screen, settlement, 1), "카드|0원|42,000원|40원|340원|-40원|41,660원|fee");
    test::typeCell(screen, outlays, 2, "BIGO", "a note alone");
    command(Tool::Refresh);
    EXPECT_TRUE(said().contains("저장하지 않"));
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

TEST_F(March, AnotherPickedStoreShowsItsOwnStatement)
{
    test::asMaker(R"(
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, chulgo_date, total_sum) values ('M1', 'I24010200002', 'C', '2012-03-31', 20);
        delete from directory.edm_store_erp where erp_store_idx = 'I24010200002')");
    const Screen& screen = search(room::windowOf("MENU_fmIncomeStatementRegister"));
    const auto* total = test::find<QLineEdit>(screen, "EditTotal1");
    EXPECT_EQ(total->text(), "93,000");
    test::inNextDialog([](QWidget& dialog) {
        test::gridOf(dialog).goTo({{"store_nm", "강남역점"}});
        test::click(dialog, "BtnOK");
    });
    test::find<QLineEdit>(screen, "OptionStore")->actions().first()->trigger();
    EXPECT_EQ(total->text(), "123,950");
    EXPECT_EQ(test::find<QLineEdit>(screen, "EditMaterial")->text(), "0"); // it has left head office's supply

    // What is typed after another store has been named is for neither.
    const Screen& daily = search(ShowProfitAndLossDailyForm);
    test::typeCell(daily, outlays, 0, "EXPENSE", "70");
    test::type(daily, "OptionStore", "강남역");
    test::typeCell(daily, outlays, 0, "EXPENSE", "8");
    EXPECT_EQ(test::cell(daily, outlays, 0, "EXPENSE"), "70원");
    test::click(daily, "BtnSave");
    EXPECT_EQ(said(), "업데이트에 성공하였습니다.");
    EXPECT_EQ(ask("select string_agg(store_idx || ' ' || amt, '|') from erp_daily_maintenance_fee "
                  "where reg_dt = '20120310' and amt > 0"),
              "I24010200001 70");
    EXPECT_EQ(test::find<QGroupBox>(daily, "bsSkinGroupBox1")->title() + line(daily, sales, 0),
              "( 강남역점 ) 점 매출 일보현금|0원|124,000원|0원|0원|0원|124,000원|");
}

class Register : public MarchAtStore {
  protected:
    QString shown(const char* edit) { return test::find<QLineEdit>(screen, edit)->text(); }
    bool is(const char* colour, const char* edit)
    {
        return test::find(screen, edit)->styleSheet().contains(colour);
    }
    // All that is stored around this month, but for the zeros.
    static QString storedFigures()
    {
        return ask(R"(
            select string_agg(concat_ws(' ', right(store_idx, 1), sal_ymd, figures), E'\n' order by store_idx, sal_ymd) from ecm_incomestate i
            cross join lateral (select string_agg(key || ' ' || value, ', ' order by key) as figures from jsonb_each_text(to_jsonb(i))
                                where value <> '0' and key not in ('store_idx', 'sal_ymd', 'upd_dt')) f
            where sal_ymd < '2013')");
    }
    static QString storedProfit()
    {
        return ask("select total_benefit from ecm_incomestate where store_idx = 'I24010200001' "
                   "and sal_ymd = '201203'");
    }
    Screen& screen = search(ShowIncomeStatementRegisterForm);
};

TEST_F(Register, DrawsAddsUpAndMarksWhatHasChanged)
{
    EXPECT_TRUE(is("silver", "EditPay7") && is("silver", "EditTotal"));
    QStringList closed;
    for (const auto* edit : screen.findChild<Form*>()->findChildren<QLineEdit*>())
        if (edit->isReadOnly()) closed += edit->objectName().mid(4);
    EXPECT_EQ(closed.join(' '), "Cash Card Weasang Gift Total1 Material Code Total2 Pay2 Pay24 Total3 Total");
    for (const auto* label : screen.findChildren<QLabel*>())
        EXPECT_TRUE(!label->text().startsWith("<font") || label->textFormat() == Qt::RichText)
            << qPrintable(label->text());
    test::asMaker(R"(
        insert into ei_working_sum (store_idx, wkymd, totsum)
        values ('I24010200001', '20120331', 700), ('I24010200001', '20120401', 50), ('I24010200001', '20120229', 50),
               ('I24010200002', '20120331', 50);
        insert into ecm_incomestate (store_idx, sal_ymd, pos_cash, total_benefit) values ('I24010200001', '201202', 1, 2), ('I24010200002', '201203', 3, 4);
        update os_master set cre_amt = 70, gcard = 8 where sal_ymd = '20120310')");
    screen.command(Tool::Refresh);
    EXPECT_EQ(shown("EditCash") + '|' + shown("EditCard") + '|' + shown("EditWeasang") + '|' +
                  shown("EditGift") + '|' + shown("EditPay2"),
              "31,000|62,000|70|8|700");
    test::type(screen, "EditPay7", "1-2");
    screen.command(Tool::Save);
    EXPECT_EQ(said() + storedProfit(), "숫자를 확인해주십시오.");
    test::type(screen, "EditPay7", "10000");
    test::type(screen, "EditDirect", "-500");
    EXPECT_EQ(shown("EditTotal1") + '|' + shown("EditTotal2") + '|' + shown("EditTotal3"),
              "93,000|8,000|12,700");
    screen.command(Tool::Save);
    EXPECT_EQ(said(), "저장 되었습니다.");
    EXPECT_EQ(storedFigures(), "1 201202 pos_cash 1, total_benefit 2\n1 201203 main_labor_pay2 700, "
                               "main_lease_pay 10000, main_total 12700, pos_card 62000, "
                               "pos_cash 31000, pos_gift 8, pos_total 93000, pos_vat 2000, pos_weasang 70, "
                               "prime_code_pay 8500, prime_direct_pay -500, "
                               "prime_total 8000, total_benefit 72300\n2 201203 pos_cash 3, total_benefit 4");
    EXPECT_TRUE(is("white", "EditTotal"));

    test::asMaker(R"(
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, chulgo_date, total_sum)
        values ('M1', 'I24010200001', 'A', '2012-03-31', 10), ('M2', 'I24010200001', 'B', '2012-03-31', 300),
               ('M3', 'I24010200001', 'C', '2012-03-01', 800), ('M4', 'I24010200001', 'C', '2012-04-01', 20),
               ('M5', 'I24010200001', 'C', '2012-02-29', 20), ('M6', 'I24010200002', 'C', '2012-03-31', 20);
        insert into erp_store_banpum (balju_idx, store_idx, jeonpyo_state, chulgo_date, total_sum)
        values ('M7', 'I24010200001', 'A', '2012-03-01', 100), ('M8', 'I24010200001', 'Y', '2012-03-01', 20))");
    screen.command(Tool::Refresh);
    EXPECT_EQ(shown("EditMaterial"), "1,000");
    EXPECT_TRUE(is("yellow", "EditMaterial") && is("yellow", "EditTotal") && is("white", "EditCash"));
    EXPECT_EQ(storedProfit(), "72300");
    screen.command(Tool::Save);
    EXPECT_EQ(said(), "수정 되었습니다.");
    EXPECT_EQ(storedProfit(), "71300");
}

TEST_F(Register, AStoreThatChangesItsBrandKeepsItsFigures)
{
    test::asMaker(
        "update directory.ecm_store_info set brand_idx = 'B24010200002' where store_idx = 'I24010200001'");
    screen.command(Tool::Refresh);
    EXPECT_EQ(shown("EditTotal1"), "93,000");

    test::type(screen, "EditPay7", "10000");
    test::choose(screen, "OptionMonth", "03"); // as it stands
    EXPECT_EQ(shown("EditPay7").remove(','), "10000");

    messages.answers = {2, 2, 2};
    test::choose(screen, "OptionMonth", "04");
    screen.command(Tool::Refresh);
    EXPECT_FALSE(screen.close());
    EXPECT_EQ(shown("EditPay7").remove(',') + test::find<QComboBox>(screen, "OptionMonth")->currentText(),
              "1000003");
    screen.command(Tool::Save);
    EXPECT_EQ(said().count("저장하지 않"), 3);
}

TEST_F(Register, TheSlowerUserIsTold)
{
    for (const char* faster : {"insert into ecm_incomestate (store_idx, sal_ymd, total_benefit) values "
                               "('I24010200001', '201203', 5)",
                               "update ecm_incomestate set main_ad_pay = 1 where sal_ymd = '201203'"}) {
        screen.command(Tool::Refresh);
        {
            const test::Rival rival(login.database, faster);
            screen.command(Tool::Save);
        }
        EXPECT_TRUE(said().contains("에 실패하였습니다."));
        EXPECT_EQ(storedProfit(), "5");
    }
}

TEST_F(Register, NothingIsSavedAfterHalfALoad)
{
    screen.command(Tool::Save);
    said();
    // The connection breaks between the stored statement and the drawn figures.
    test::asMaker(R"(
        drop function drawn_income_figures;
        create function drawn_income_figures(text, text) returns boolean language sql
        return pg_terminate_backend(pg_backend_pid()))");
    screen.command(Tool::Refresh);
    EXPECT_NE(said(), "");
    EXPECT_TRUE(test::find<QLineEdit>(screen, "EditPay7")->isReadOnly());
    ASSERT_TRUE(tenant().reopen());
    screen.command(Tool::Save);
    EXPECT_EQ(said(), "조회된 데이터가 없습니다.");
    EXPECT_EQ(storedProfit(), "82500");
    const Screen& again = open(ShowIncomeStatementRegisterForm);
    EXPECT_TRUE(test::find<QLineEdit>(again, "EditPay7")->isReadOnly());
    EXPECT_TRUE(again.tools().testFlag(Tool::Save));
}

// The first bars of a chart with their names.
static QString bars(const QWidget& screen, const char* chart)
{
    const auto* series = qobject_cast<QBarSeries*>(
        test::find(screen, chart)->findChild<QChartView*>()->chart()->series().first());
    QStringList bars;
    for (const QBarSet* set : series->barSets())
        bars += set->label() + ' ' + QString::number(set->at(0));
    return bars.join('|');
}

TEST_F(March, HeadOfficeReadsWhatWasRegistered)
{
    test::asMaker(R"(
        insert into ecm_incomestate (store_idx, sal_ymd, pos_cash, pos_card, total_benefit)
        values ('I24010200001', '201112', 300, 1000, -50), ('I24010200002', '201203', 500, 9000, 60);
        insert into ecm_incomestate
        select statement.*
        from jsonb_populate_record(null::ecm_incomestate,
                 (select jsonb_object_agg(attname, (attnum - 2) * 400) from pg_attribute
                  where attrelid = 'ecm_incomestate'::regclass and attnum > 2)
                 || '{"store_idx": "I24010200001", "sal_ymd": "201203"}') statement;
        insert into erp_store_balju (balju_idx, store_idx, balju_date, money_sum)
        values ('M1', 'I24010200001', '2012-03-31 23:00', 1100), ('M2', 'I24010200001', '2012-04-01', 20),
               ('M3', 'I24010200001', '2012-02-29 23:00', 20), ('M4', 'I24010200002', '2012-03-01', 30))");
    Screen& inquiry = search(room::windowOf("MENU_fmIncomeStatement"));
    const grid::Model& model = test::gridOf(inquiry, sales).model();
    test::choose(inquiry, "OptionYear1", "2011");
    test::choose(inquiry, "OptionMonth1", "12");
    inquiry.command(Tool::Refresh);
    EXPECT_EQ(line(inquiry, sales, 0), "매출액|현금매출|400|300|33.33 %");
    EXPECT_EQ(line(inquiry, sales, 1), "|카드매출|800|1,000|-20.00 %");
    EXPECT_EQ(line(inquiry, sales, 35), "|합계|14,400|0|100.00 %");
    EXPECT_EQ(model.footerLabel(0) + model.footerText(2) + '|' + model.footerText(4),
              "영업이익14,800|100.00 %");
    QStringList asStored; // but for the VAT of the sales, which is an expense
    for (int column = 1; column <= 36; ++column)
        asStored += QLocale(QLocale::Korean).toString(column * 400);
    asStored.move(4, 33);
    EXPECT_EQ(test::column(inquiry, sales, "AMT"), asStored);
    QStringList captions;
    for (const grid::Column& column : model.columns())
        captions += column.caption;
    EXPECT_EQ(captions.join('|'), "구분||2012년 03월|2011년 12월|대비기간신장률");

    EXPECT_EQ(bars(inquiry, "Chart1"), "조회기간 2400|대비기간 0");

    inquiry.command(Tool::Excel);
    said();
    const office::Table sheet =
        office::readWorkbook(workFolder("Excel") + "/손익계산서 조회(2012년 03월 - 2011년 12월).xlsx")
            .first();
    EXPECT_EQ(sheet.rows.last().mid(0, 4).join('|'), "영업이익||14800|-50");

    test::choose(inquiry, "OptionMonth1", "01");
    inquiry.command(Tool::Refresh);
    EXPECT_EQ(said(), "대비기간에 등록된 손익계산서가 없습니다.");
    EXPECT_EQ(test::captioned(inquiry, sales, 0), "구분 매출액| 현금매출|2012년 03월 400");
    EXPECT_EQ(model.columns()[3].caption, "대비월");
    search(ShowIncomeStatementForm, {2012, 4, 1}).command(Tool::Excel);
    EXPECT_EQ(said() + model.columns()[2].caption,
              "조회기간에 등록된 손익계산서가 없습니다.|엑셀에 저장할 데이터가 없습니다.조회월");

    const Screen& profits = search(room::windowOf("MENU_fmBusinessProfits"), {2012, 3, 1}, "");
    EXPECT_EQ(test::captioned(profits, sales, 0),
              "매장명 강남점|매출합계 93,000|매입합계 1,100|영업이익 14,800");
    EXPECT_EQ(line(profits, sales, 1), "강남역점|124,700|30|60");
    EXPECT_EQ(line(profits, sales, 2).section('|', 1), "0|0|0");
    EXPECT_EQ(test::gridOf(profits, sales).lineCount(), 4);
    EXPECT_EQ(bars(profits, "DBChart1") + '|' + bars(profits, "DBChart2"), "매출 93000|매입 1100|이익 14800");
    const auto* amounts = qobject_cast<QBarSeries*>(
        test::find(profits, "DBChart1")->findChild<QChartView*>()->chart()->series().first());
    EXPECT_FALSE(amounts->isLabelsVisible());
    test::choose(profits, "OptionMonth", "02"); // not searched
    QString inPopup;
    test::whenDialogOpens([&](QWidget& popup) {
        const grid::Model& month = test::gridOf(popup, sales).model();
        inPopup = month.columns().last().caption + ' ' + month.footerText(2);
        test::picture(popup, "TfmBusinessProfitsDetail");
        test::click(popup, "BtnClose");
    });
    test::doubleClick(profits, sales, 0);
    EXPECT_EQ(inPopup, "2012년 03월 14,800");

    search(ShowBusinessProfitsForm, {2012, 3, 1}).command(Tool::Excel);
    said();
    EXPECT_EQ(test::column(profits, sales, "STORE_NM"), QStringList{"강남점"});
    EXPECT_EQ(office::readWorkbook(workFolder("Excel") + "/영업이익현황(2012년 03월).xlsx")
                  .first()
                  .rows.last()
                  .join('|'),
              "합계|93000|1100|14800");

    Screen& entry = search(ShowIncomeStatementRegisterForm);
    EXPECT_EQ(
        entry.windowTitle() + test::captioned(*entry.findChild<Form*>()),
        "손익계산서 등록현금매출 31,000|카드매출 62,000|외상매출 0|상품권매출 0|합계 93,000|본사물류 "
        "0|지출코드합계 8,500|직접구입비 3,600|기타 4,000|합계 16,100|인건비고정 4,800|인건비아르바이트 "
        "0|수도세 5,600|전기세 6,000|가스비 6,400|통신비 6,800|임대료 7,200|건물관리비 7,600|보험료 "
        "8,000|국민연금 8,400|건강보험 8,800|고용보험 9,200|산재보험 9,600|광고비 10,000|복리후생비 "
        "10,400|청소유지비 10,800|소모품비 11,200|은행수수료 11,600|고정지출1 12,000|고정지출2 12,400|기타1 "
        "12,800|기타2 13,200|기타3 13,600|매출부가세 2,000|기타부가세 14,000|합계 222,400|영업이익 -145,500");
    EXPECT_TRUE(test::find<QLineEdit>(entry, "EditPay7")->isReadOnly());
    entry.command(Tool::Save);
    EXPECT_EQ(said() + entry.saveCaption(), "각 매장에서만 등록 가능합니다.수정");
    search(ShowIncomeStatementRegisterForm, {2012, 3, 1}, "");
    const auto* total = test::find<QLineEdit>(entry, "EditTotal");
    EXPECT_EQ(said() + total->styleSheet() + total->text(), "매장을 먼저 선택해주십시오.0");

    close();
    TByteLogin::instance().LoginType = ltVendor;
    for (const auto show :
         {ShowIncomeStatementRegisterForm, ShowIncomeStatementForm, ShowBusinessProfitsForm}) {
        show();
        EXPECT_EQ(said(), "권한이 없습니다.");
        EXPECT_TRUE(Workspace::instance().screens().isEmpty());
    }
}
