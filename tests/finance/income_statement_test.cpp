#include "common/rooms.h"
#include "march.h"
#include "platform/office/reader.h"
#include "screen/forms/form.h"
#include "support/captions.h"

#include <QAction>
#include <QBarSeries>
#include <QBarSet>
#include <QChartView>
#include <QComboBox>
#include <QLabel>

static const char* const sales = "AdvStringGrid1";

// What a store enters of its month.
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
    // What the month draws besides its sales, and what another store and other months have.
    static void enterFigures()
    {
        test::asMaker(R"(
            insert into ei_working_sum (store_idx, wkymd, totsum)
            values ('I24010200001', '20120331', 700), ('I24010200001', '20120401', 50), ('I24010200001', '20120229', 50),
                   ('I24010200002', '20120331', 50);
            insert into ecm_incomestate (store_idx, sal_ymd, pos_cash, total_benefit) values ('I24010200001', '201202', 1, 2), ('I24010200002', '201203', 3, 4);
            update os_master set cre_amt = 70, gcard = 8 where sal_ymd = '20120310')");
    }
    Screen& screen = search(ShowIncomeStatementRegisterForm);
};

// Head office reads what stores have registered: every field of 강남점 in March has a figure of its own.
class Registered : public March {
  protected:
    Registered()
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
    }
    // March beside a month of another year.
    Screen& comparedWith(const QString& year, const QString& month)
    {
        Screen& screen = search(room::windowOf("MENU_fmIncomeStatement"));
        test::choose(screen, "OptionYear1", year);
        test::choose(screen, "OptionMonth1", month);
        screen.command(Tool::Refresh);
        return screen;
    }
    Screen& profits(const QString& store = {})
    {
        return search(room::windowOf("MENU_fmBusinessProfits"), {2012, 3, 1}, store);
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
};

TEST_F(Register, OpensOnlyWhatAStoreTypes)
{
    EXPECT_TRUE(is("silver", "EditPay7") && is("silver", "EditTotal"));
    QStringList closed;
    for (const auto* edit : screen.findChild<Form*>()->findChildren<QLineEdit*>())
        if (edit->isReadOnly()) closed += edit->objectName().mid(4);
    EXPECT_EQ(closed.join(' '), "Cash Card Weasang Gift Total1 Material Code Total2 Pay2 Pay24 Total3 Total");
}

TEST_F(Register, ShowsTheColoursOfItsLabels)
{
    for (const auto* label : screen.findChildren<QLabel*>())
        EXPECT_TRUE(!label->text().startsWith("<font") || label->textFormat() == Qt::RichText)
            << qPrintable(label->text());
}

TEST_F(Register, DrawsTheFiguresOfItsMonth)
{
    enterFigures();
    screen.command(Tool::Refresh);
    EXPECT_EQ(shown("EditCash") + '|' + shown("EditCard") + '|' + shown("EditWeasang") + '|' +
                  shown("EditGift") + '|' + shown("EditPay2"),
              "31,000|62,000|70|8|700");
}

TEST_F(Register, RefusesWhatIsNoNumber)
{
    test::type(screen, "EditPay7", "1-2");
    screen.command(Tool::Save);
    EXPECT_EQ(said() + storedProfit(), "숫자를 확인해주십시오.");
    test::type(screen, "EditPay7", "1"); // else the window stays open
    close();
    said();
}

TEST_F(Register, TakesCostsAndExpensesOffTheSalesAndSavesItsMonthAlone)
{
    enterFigures();
    screen.command(Tool::Refresh);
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
}

TEST_F(Register, MaterialsAreTheDeliveriesOfTheMonthLessItsReturns)
{
    test::asMaker(R"(
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, chulgo_date, total_sum)
        values ('M1', 'I24010200001', 'A', '2012-03-31', 10), ('M2', 'I24010200001', 'B', '2012-03-31', 300),
               ('M3', 'I24010200001', 'C', '2012-03-01', 800), ('M4', 'I24010200001', 'C', '2012-04-01', 20),
               ('M5', 'I24010200001', 'C', '2012-02-29', 20), ('M6', 'I24010200002', 'C', '2012-03-31', 20);
        insert into erp_store_banpum (balju_idx, store_idx, jeonpyo_state, chulgo_date, total_sum)
        values ('M7', 'I24010200001', 'A', '2012-03-01', 100), ('M8', 'I24010200001', 'Y', '2012-03-01', 20))");
    screen.command(Tool::Refresh);
    EXPECT_EQ(shown("EditMaterial"), "1,000");
}

TEST_F(Register, MarksWhatHasChangedSinceItWasSaved)
{
    screen.command(Tool::Save);
    said();
    test::asMaker("insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, chulgo_date, total_sum) "
                  "values ('M1', 'I24010200001', 'C', '2012-03-31', 1000)");
    screen.command(Tool::Refresh);
    EXPECT_TRUE(is("yellow", "EditMaterial") && is("yellow", "EditTotal") && is("white", "EditCash"));
    EXPECT_EQ(storedProfit(), "82500");
    screen.command(Tool::Save);
    EXPECT_EQ(said(), "수정 되었습니다.");
    EXPECT_EQ(storedProfit(), "81500");
}

TEST_F(Register, AMonthThatGoesOnIsNotTakenForTheLastOneUnasked)
{
    test::asMaker("delete from ecm_incomestate");
    search(ShowIncomeStatementRegisterForm, QDate::currentDate());
    messages.answers = {2};
    screen.command(Tool::Save);
    EXPECT_TRUE(said().contains("아직 끝나지 않았습니다."));
    EXPECT_EQ(ask("select count(*) from ecm_incomestate"), "0");
}

TEST_F(Register, AStoreThatChangesItsBrandKeepsItsFigures)
{
    test::asMaker(
        "update directory.ecm_store_info set brand_idx = 'B24010200002' where store_idx = 'I24010200001'");
    screen.command(Tool::Refresh);
    EXPECT_EQ(shown("EditTotal1"), "93,000");
}

TEST_F(Register, AsksBeforeTypedFiguresAreLost)
{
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
    login.keepChanges(); // the connection will break
    screen.command(Tool::Save);
    said();
    // It breaks between the stored statement and the drawn figures.
    test::asMaker(R"(
        drop function drawn_income_figures;
        create function drawn_income_figures(text, text) returns boolean language sql security definer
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

TEST_F(StoreReports, AnotherMonthOrPickedStoreShowsItsOwnStatement)
{
    test::asMaker(R"(
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, chulgo_date, total_sum) values ('M1', 'I24010200002', 'C', '2012-03-31', 20);
        delete from directory.edm_store_erp where erp_store_idx = 'I24010200002')");
    const Screen& screen = search(room::windowOf("MENU_fmIncomeStatementRegister"));
    const auto* total = test::find<QLineEdit>(screen, "EditTotal1");
    EXPECT_EQ(total->text(), "93,000");
    test::choose(screen, "OptionMonth", "04");
    EXPECT_EQ(total->text(), "5,000");
    test::choose(screen, "OptionMonth", "03");
    test::inNextDialog([](QWidget& dialog) {
        test::gridOf(dialog).goTo({{"store_nm", "강남역점"}});
        test::click(dialog, "BtnOK");
    });
    test::find<QLineEdit>(screen, "OptionStore")->actions().first()->trigger();
    EXPECT_EQ(total->text(), "123,950");
    EXPECT_EQ(test::find<QLineEdit>(screen, "EditMaterial")->text(), "0"); // it has left head office's supply
}

TEST_F(Registered, StatementsStandBesideThoseOfAnotherMonth)
{
    const Screen& screen = comparedWith("2011", "12");
    const grid::Model& model = test::gridOf(screen, sales).model();
    EXPECT_EQ(line(screen, sales, 0), "매출액|현금매출|400|300|33.33 %");
    EXPECT_EQ(line(screen, sales, 1), "|카드매출|800|1,000|-20.00 %");
    EXPECT_EQ(line(screen, sales, 35), "|합계|14,400|0|100.00 %");
    EXPECT_EQ(model.footerLabel(0) + model.footerText(2) + '|' + model.footerText(4),
              "영업이익14,800|100.00 %");
    QStringList captions;
    for (const grid::Column& column : model.columns())
        captions += column.caption;
    EXPECT_EQ(captions.join('|'), "구분||2012년 03월|2011년 12월|대비기간신장률");

    EXPECT_EQ(bars(screen, "Chart1"), "조회기간 2400|대비기간 0");
}

TEST_F(Registered, StatementsAreReadAsTheyWereStored)
{
    const Screen& screen = comparedWith("2011", "12");
    QStringList asStored; // but for the VAT of the sales, which is an expense
    for (int column = 1; column <= 36; ++column)
        asStored += QLocale(QLocale::Korean).toString(column * 400);
    asStored.move(4, 33);
    EXPECT_EQ(test::column(screen, sales, "AMT"), asStored);
}

TEST_F(Registered, StatementsAreExportedWithBothMonths)
{
    comparedWith("2011", "12").command(Tool::Excel);
    said();
    const office::Table sheet =
        office::readWorkbook(workFolder("Excel") + "/손익계산서 조회(2012년 03월 - 2011년 12월).xlsx")
            .first();
    EXPECT_EQ(sheet.rows.last().mid(0, 4).join('|'), "영업이익||14800|-50");
}

TEST_F(Registered, AMonthWithoutAStatementIsNamed)
{
    comparedWith("2011", "12");
    const Screen& screen = comparedWith("2011", "01");
    const grid::Model& model = test::gridOf(screen, sales).model();
    EXPECT_EQ(said(), "대비기간에 등록된 손익계산서가 없습니다.");
    EXPECT_EQ(test::captioned(screen, sales, 0), "구분 매출액| 현금매출|2012년 03월 400");
    EXPECT_EQ(model.columns()[3].caption, "대비월");
    search(ShowIncomeStatementForm, {2012, 4, 1}).command(Tool::Excel);
    EXPECT_EQ(said() + model.columns()[2].caption,
              "조회기간에 등록된 손익계산서가 없습니다.|엑셀에 저장할 데이터가 없습니다.조회월");
}

TEST_F(Registered, ProfitsOfEachStoreStandInAListAndCharts)
{
    const Screen& screen = profits();
    EXPECT_EQ(test::captioned(screen, sales, 0),
              "매장명 강남점|매출합계 93,000|매입합계 1,100|영업이익 14,800");
    EXPECT_EQ(line(screen, sales, 1), "강남역점|124,700|30|60");
    EXPECT_EQ(line(screen, sales, 2).section('|', 1), "0|0|0");
    EXPECT_EQ(test::gridOf(screen, sales).lineCount(), 4);
    EXPECT_EQ(bars(screen, "DBChart1") + '|' + bars(screen, "DBChart2"), "매출 93000|매입 1100|이익 14800");
    const auto* amounts = qobject_cast<QBarSeries*>(
        test::find(screen, "DBChart1")->findChild<QChartView*>()->chart()->series().first());
    EXPECT_FALSE(amounts->isLabelsVisible());
}

TEST_F(Registered, ProfitsLeadToTheStatementOfTheSearchedMonth)
{
    const Screen& screen = profits();
    test::choose(screen, "OptionMonth", "02"); // not searched
    QString inPopup;
    test::whenDialogOpens([&](QWidget& popup) {
        const grid::Model& month = test::gridOf(popup, sales).model();
        inPopup = month.columns().last().caption + ' ' + month.footerText(2);
        test::picture(popup, "TfmBusinessProfitsDetail");
        test::click(popup, "BtnClose");
    });
    test::doubleClick(screen, sales, 0);
    EXPECT_EQ(inPopup, "2012년 03월 14,800");
}

TEST_F(Registered, ProfitsAreExportedForTheirMonth)
{
    Screen& screen = profits("강남점");
    screen.command(Tool::Excel);
    said();
    EXPECT_EQ(test::column(screen, sales, "STORE_NM"), QStringList{"강남점"});
    EXPECT_EQ(office::readWorkbook(workFolder("Excel") + "/영업이익현황(2012년 03월).xlsx")
                  .first()
                  .rows.last()
                  .join('|'),
              "합계|93000|1100|14800");
}

TEST_F(Registered, HeadOfficeReadsAStatementButChangesNothing)
{
    Screen& screen = search(ShowIncomeStatementRegisterForm);
    EXPECT_EQ(
        screen.windowTitle() + test::captioned(*screen.findChild<Form*>()),
        "손익계산서 등록현금매출 31,000|카드매출 62,000|외상매출 0|상품권매출 0|합계 93,000|본사물류 "
        "0|지출코드합계 8,500|직접구입비 3,600|기타 4,000|합계 16,100|인건비고정 4,800|인건비아르바이트 "
        "0|수도세 5,600|전기세 6,000|가스비 6,400|통신비 6,800|임대료 7,200|건물관리비 7,600|보험료 "
        "8,000|국민연금 8,400|건강보험 8,800|고용보험 9,200|산재보험 9,600|광고비 10,000|복리후생비 "
        "10,400|청소유지비 10,800|소모품비 11,200|은행수수료 11,600|고정지출1 12,000|고정지출2 12,400|기타1 "
        "12,800|기타2 13,200|기타3 13,600|매출부가세 2,000|기타부가세 14,000|합계 222,400|영업이익 -145,500");
    EXPECT_TRUE(test::find<QLineEdit>(screen, "EditPay7")->isReadOnly());
    screen.command(Tool::Save);
    EXPECT_EQ(said() + screen.saveCaption(), "각 매장에서만 등록 가능합니다.수정");
}

TEST_F(Registered, AStatementIsThatOfOneStore)
{
    const Screen& screen = search(ShowIncomeStatementRegisterForm);
    search(ShowIncomeStatementRegisterForm, {2012, 3, 1}, "");
    const auto* total = test::find<QLineEdit>(screen, "EditTotal");
    EXPECT_EQ(said() + total->styleSheet() + total->text(), "매장을 먼저 선택해주십시오.0");
}

TEST_F(StoreReports, SuppliersSeeNoProfits)
{
    TByteLogin::instance().LoginType = ltVendor;
    for (const auto show :
         {ShowIncomeStatementRegisterForm, ShowIncomeStatementForm, ShowBusinessProfitsForm}) {
        show();
        EXPECT_EQ(said(), "권한이 없습니다.");
        EXPECT_TRUE(Workspace::instance().screens().isEmpty());
    }
}
