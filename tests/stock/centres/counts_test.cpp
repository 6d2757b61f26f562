#include "fixture.h"
#include "screen/dialogs/import.h"
#include "support/file_server.h"
#include "support/libreoffice.h"
#include "support/workbook.h"

#include <QDateEdit>
#include <QTemporaryDir>
#include <QTest>

namespace {

// The sheet of the centres, in the hands of head office.
class Counts : public Stock {
  protected:
    void openSheet(ReportScreen* (*show)() = ShowCenterMaterialManagementForm)
    {
        open(show);
        screen->search();
    }
    void count(const QString& material, const QString& quantity)
    {
        test::typeCell(*screen, firstGrid(), lineOf(material, firstGrid()), "silsa_qty", quantity);
    }
    // What stands on the sheet of a colleague.
    static QString countedBeside(const char* sheet)
    {
        return ask("select string_agg(distinct silsa_qty::integer::text, ' ') from :sheet where group_idx = "
                   "'colleague'",
                   {{"sheet", db::Name(sheet)}});
    }
    // The arrow of the day's year.
    void stepYear()
    {
        auto* day = test::find<QDateEdit>(*screen, "OptionStartDate");
        day->setCurrentSection(QDateEdit::YearSection);
        day->stepBy(-1);
    }
};

// 강남점 counts its own.
class StoreCounts : public Counts {
  protected:
    StoreCounts()
    {
        become("STORE1");
        openSheet(ShowStoreJajeManagementForm);
    }
};

} // namespace

TEST_F(Counts, OnlyWhatWasCountedIsBookedAgainstTheStockOfThatMoment)
{
    openSheet();
    const db::Decimal uncounted = stock({}, paste);
    test::workBeside("erp_center_mat_temp", "group_idx", "silsa_qty");
    count(rice, "500");
    EXPECT_EQ(test::cell(*screen, firstGrid(), lineOf(rice, firstGrid()), "mat_data_change_text"), "수정");
    tenant().exec(
        "update erp_center_mat_temp set silsa_qty = null, mat_data_change = 'Y' where jaje_code = :code",
        {{"code", code("무")}});
    {
        const test::Rival other(login.database, QString(R"(
            select lock_stock();
            insert into erp_store_balju_day_sum (franchise_idx, jaje_code, base_day, chulgo_qty)
            values ('%1', '%2', '2020-01-01', 40), ('%1', '%3', '2020-01-01', 14))")
                                                    .arg(GetFranchiseIdx(), code(rice), code(paste))
                                                    .toUtf8());
        EXPECT_EQ(press("BtnSave"), "저장하시겠습니까?");
    }
    EXPECT_EQ(stock({}, rice), 500);
    EXPECT_EQ(stock({}, rice, "recalc_sum"), stock({}, rice, "recalc_qty") * 2600); // 20 kg at 52,000
    EXPECT_EQ(stock({}, paste), uncounted - 14);
    EXPECT_EQ(ask("select string_agg(jaje_code, ' ') from erp_stock_count where base_day = current_date"),
              code(rice));
    EXPECT_EQ(figure(rice, "gap_qty"), 0);
}

TEST_F(Counts, AreNumbers)
{
    openSheet();
    count(rice, "x");
    EXPECT_EQ(said(), "숫자를 확인해주십시오.");
}

TEST_F(Counts, TheSheetHasWhatABrandGets)
{
    test::asMaker("update ecm_jaje_master set jaje_l1_cd = null where jaje_name = '콜라 캔'");
    openSheet();
    EXPECT_FALSE(test::column(*screen, firstGrid(), "jaje_name").contains("콜라 캔"));
}

TEST_F(Counts, LeaveAColleaguesSheetAlone)
{
    openSheet();
    test::workBeside("erp_center_mat_temp", "group_idx", "silsa_qty");
    count(rice, "500");
    EXPECT_EQ(countedBeside("erp_center_mat_temp"), "99");
    press("BtnSave");
    EXPECT_EQ(ask("select string_agg(jaje_code, ' ') from erp_stock_count where base_day = current_date"),
              code(rice));
    EXPECT_EQ(test::column(*screen, firstGrid(), "jaje_name").count(rice), 1);
}

TEST_F(Counts, OneThatAgreesWithTheSheetCountsToo)
{
    openSheet();
    const db::Decimal shown = stock({}, rice);
    count(rice, QString::number(shown.toInteger()));
    tenant().exec(R"(insert into erp_center_mat_day_sum (franchise_idx, mat_in_cd, base_day, recalc_qty)
                     values (:franchise, :code, current_date, -100))",
                  {{"franchise", GetFranchiseIdx()}, {"code", code(rice)}});
    press("BtnSave");
    EXPECT_EQ(stock({}, rice), shown);
}

TEST_F(Counts, AMembersCountIsItsOwn)
{
    const char* others =
        R"(select sum(recalc_qty) from erp_center_mat_day_sum where franchise_idx <> :franchise)";
    become("MEMBER1");
    const QString before = ask(others);
    openSheet();
    count("무", "3");
    press("BtnSave");
    EXPECT_EQ(stock({}, "무"), 3);
    EXPECT_EQ(ask(others), before);
}

TEST_F(Counts, AMaterialWithoutACentreIsCountedAgain)
{
    test::asMaker("update ecm_jaje_master set center_code = null where jaje_name = '신동진쌀'");
    openSheet();
    for (const char* boxes : {"7", "5"}) {
        count(rice, boxes);
        EXPECT_EQ(press("BtnSave"), "저장하시겠습니까?");
        EXPECT_EQ(stock({}, rice), number(boxes));
    }
}

TEST_F(Counts, AreBookedOnTheDayThatWasSearched)
{
    openSheet();
    count(rice, "7");
    const QDate earlier = QDate::currentDate().addDays(-3);
    screen->filters().find<DayFilter>()->setDay(earlier);
    EXPECT_EQ(press("BtnSave"), "조회를 먼저 해야 합니다.");
    screen->search();
    EXPECT_EQ(figure(rice, "gap_qty"), 0);
    count(rice, "7");
    EXPECT_TRUE(press("BtnSave").contains(earlier.toString(Qt::ISODate)));
    EXPECT_EQ(stock({}, rice, "late_qty", 3), 7);
}

TEST_F(Counts, AKeptSheetTakesNoOtherDaysCounts)
{
    openSheet();
    count(rice, "7");
    stepYear();
    EXPECT_EQ(screen->grid().lineCount(), 0);
    messages.answers = {0};
    press("BtnExcelIn");
    EXPECT_EQ(figure(rice, "silsa_qty"), 7);
    stepYear();
    EXPECT_EQ(screen->grid().lineCount(), 0);
}

TEST_F(Counts, NothingLiesInTheCentresTomorrow)
{
    openSheet();
    EXPECT_GT(screen->grid().lineCount(), 0);
    screen->filters().find<DayFilter>()->setDay(QDate::currentDate().addDays(1));
    screen->search();
    EXPECT_EQ(screen->grid().lineCount(), 0);
}

TEST_F(Counts, AnImportTellsWhatItCannotCountAndTakesTheRest)
{
    become("CENTER1");
    QTemporaryDir folder;
    const QString xlsx =
        test::writeWorkbook(folder.filePath("counts.xlsx"), {{"센터코드", "999", "", ""},
                                                             {"번호", "자재코드", "바코드", "수량"},
                                                             {"1", code(rice), "", "1,250"},
                                                             {"2", code("라면사리"), "", "5"},
                                                             {"3", code(paste), "", "많이"},
                                                             {"4", "", "", "1"},
                                                             {"5", code(paste), "0", "1"},
                                                             {"6", code(paste), "", "30"},
                                                             {"8", "", "8800888801100", "44"},
                                                             {"7", code(paste), "", "12"},
                                                             {"9", code("묵은지"), "", "0"}});
    const QString xls = test::convert(xlsx, "xls");
    test::writeFile(folder.filePath("damaged.xls"), test::readFile(xls).left(700));
    openSheet();
    test::workBeside("erp_center_mat_temp", "group_idx", "silsa_qty");
    test::inNextDialog([&](QWidget& dialog) {
        dialog.findChild<ImportPanel*>()->read(folder.filePath("damaged.xls"));
        EXPECT_NE(said(), "");
        for (const QString& workbook : {xls, xlsx}) {
            dialog.findChild<ImportPanel*>()->read(workbook);
            EXPECT_EQ(said(), "6건의 오류가 발견되었습니다.");
            EXPECT_EQ(test::column(dialog, "GridExcel", "status").join(' '),
                      "정상 검색실패 수량오류 코드없음 검색실패 자재중복 정상 자재중복 정상");
        }
        test::picture(dialog, "count-import");
        EXPECT_EQ(test::column(dialog, "GridExcel", "jaje_name").first(), rice);
        EXPECT_EQ(test::column(dialog, "GridExcel", "quantity").at(2), "많이");
        EXPECT_EQ(press("BtnInsert", &dialog),
                  "오류가 존재합니다. 그래도 저장하시겠습니까?|저장에 성공하였습니다.");
    });
    press("BtnExcelIn");
    EXPECT_EQ(countedBeside("erp_center_mat_temp"), "99");
    press("BtnSave");
    EXPECT_EQ(stock({}, rice), 1250);
    EXPECT_EQ(stock({}, "무"), 44);
    EXPECT_EQ(stock({}, "묵은지"), 0) << "none is left";
}

TEST_F(StoreCounts, AreBookedAgainstTheStockOfThatMoment)
{
    test::workBeside("erp_store_jaje_temp", "group_idx", "silsa_qty");
    count(paste, "12.5");
    EXPECT_EQ(countedBeside("erp_store_jaje_temp"), "99");
    {
        const test::Rival other(login.database, QString(R"(
            select lock_stock();
            insert into erp_store_goods_day_sum (store_idx, jaje_code, base_day, chulgo_qty) values ('%1', '%2', '2020-01-01', 9))")
                                                    .arg(GetStoreIdx(), code(paste))
                                                    .toUtf8());
        press("BtnSave");
    }
    EXPECT_EQ(stock(gangnam, paste), number("12.5"));
    EXPECT_EQ(db::Decimal::divide(stock(gangnam, paste, "recalc_sum"), stock(gangnam, paste, "recalc_qty"), 4)
                  .rounded(0),
              3286);
}

TEST_F(StoreCounts, AskAboutGoodsThatHaveComeButAreNotTakenInByThen)
{
    test::asMaker(R"(
        update erp_store_balju set jeonpyo_state = 'C', ipgo_date = chulgo_date where jeonpyo_state = 'B';
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, chulgo_date)
        select 'V', store_idx, 'B', current_date - 2 from directory.ecm_store_info where store_nm = '강남점';
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, jaje_qty)
        select jaje_code, 'V', jaje_code, 14 from ecm_jaje_master -- only the first of them is counted
        where franchise_idx = 'F11062000001' and jaje_name in ('누리된장', '무', '사이다 캔'))");
    const auto isAsked = [this](int ago, int found = 14) {
        screen->filters().find<DayFilter>()->setDay(QDate::currentDate().addDays(-ago));
        screen->search();
        count(paste, (figure(paste, "late_qty") + found).toString());
        messages.answers = {0};
        return press("BtnSave").contains("입고확정하지 않은 전표가 1 건");
    };
    EXPECT_TRUE(isAsked(0));
    tenant().exec("update erp_store_balju set jeonpyo_state = 'C', ipgo_date = now() where balju_idx = 'V'");
    EXPECT_FALSE(isAsked(0));
    EXPECT_TRUE(isAsked(1)) << "a count that is entered late";
    tenant().exec(
        "update erp_store_balju set jeonpyo_state = 'B', chulgo_date = current_date where balju_idx = 'V'");
    EXPECT_TRUE(isAsked(0)) << "they came this morning";
    EXPECT_FALSE(isAsked(0, 1)) << "they are still on their way";
    tenant().exec("update erp_store_jaje_temp set late_qty = -99, silsa_qty = 1 where mat_data_change = 'Y'");
    messages.answers = {0};
    EXPECT_EQ(press("BtnSave"), "저장하시겠습니까?") << "only the books lacked so much";
    test::asMaker("update erp_store_balju set jeonpyo_state = 'B'");
    EXPECT_FALSE(isAsked(0)) << "the store never confirms any";
}

TEST_F(StoreCounts, OutlastASlipIntoTheDay)
{
    count(paste, "12.5");
    QTest::keyClicks(screen->findChild<QWidget*>("OptionStartDate"), "20200101");
    QTest::keyClick(screen->findChild<QWidget*>("OptionStartDate"), Qt::Key_Down);
    screen->search();
    press("BtnSave");
    EXPECT_EQ(stock(gangnam, paste), number("12.5"));
}

TEST_F(StoreCounts, OutlastAFailedSave)
{
    count(paste, "12.5");
    test::asMaker("alter table erp_store_goods_day_sum add constraint broken check (false) not valid");
    EXPECT_EQ(press("BtnSave"), "저장하시겠습니까?|저장에 실패하였습니다.");
    test::asMaker("alter table erp_store_goods_day_sum drop constraint broken");
    screen->search();
    press("BtnSave");
    EXPECT_EQ(stock(gangnam, paste), number("12.5"));
}

TEST_F(StoreCounts, KeepTheirWindowOpenUntilTheyAreSaved)
{
    login.keepChanges();
    count(paste, "3");
    messages.answers = {0, 0};
    const db::Server server = tenant().server();
    tenant().close();
    EXPECT_FALSE(screen->close()) << "they can be saved when the server is back";
    tenant().open(server);
    EXPECT_FALSE(screen->close());
    EXPECT_EQ(figure(paste, "silsa_qty"), 3);
}

TEST_F(StoreCounts, MakeRoomForAnotherDaysSheetAfterTheQuestion)
{
    count(paste, "3");
    messages.answers = {0};
    stepYear();
    EXPECT_EQ(screen->filters().find<DayFilter>()->day(), QDate::currentDate());
    EXPECT_EQ(figure(paste, "silsa_qty"), 3);
    stepYear();
    EXPECT_EQ(figure(paste, "gap_qty"), 0) << "listed at once";
    count(paste, "2");
    press("BtnSave");
    EXPECT_EQ(stock(gangnam, paste, "late_qty",
                    int(screen->filters().find<DayFilter>()->day().daysTo(QDate::currentDate()))),
              2);
}

TEST_F(Counts, ThatAreKeptBringAllTheirFiltersBack)
{
    open(ShowStoreJajeManagementForm);
    test::choose(*screen, "OptionBrand", "누리봄밥상");
    test::type(*screen, "OptionStore", gangnam + '\n');
    EXPECT_GT(screen->grid().lineCount(), 0) << "once the store is known";
    test::choose(*screen, "OptionLargeGroup", "김치·장류");
    screen->search();
    count(paste, "3");
    const auto shown = [this] {
        QStringList texts;
        for (const Filter* filter : screen->filters().all())
            texts += filter->text();
        return texts;
    };
    const QStringList searched = shown();

    test::choose(*screen, "OptionBrand", "달보드레분식");
    screen->filters().find<DayFilter>()->setDay(QDate::currentDate().addDays(-1));
    messages.answers = {0};
    test::type(*screen, "OptionStore", "신촌점\n");
    EXPECT_EQ(shown(), searched);
    EXPECT_EQ(figure(paste, "silsa_qty"), 3);
    EXPECT_EQ(said().count("저장하지 않은"), 1);
}
