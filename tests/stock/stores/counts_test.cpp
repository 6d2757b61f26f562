#include "fixture.h"
#include "screen/dialogs/import.h"
#include "support/workbook.h"

#include <QTemporaryDir>
#include <QTest>

namespace {

class Counts : public StoreStock {
  protected:
    // The sheet of so many days ago.
    void openSheet(int daysAgo = 0)
    {
        open(ShowMaterialManagementForm);
        screen->filters().find<DayFilter>()->setDay(QDate::currentDate().addDays(-daysAgo));
        screen->search();
    }
    void count(const QString& material, const QString& quantity)
    {
        test::typeCell(*screen, first, lineOf(material), "mat_buffer", quantity);
    }
};

class CountWorkbooks : public Counts {
  protected:
    void read(const QWidget& dialog, const QString& storeCode, const QList<QStringList>& lines)
    {
        const QList<QStringList> head{{"매장코드", storeCode, " "}, {"번호", "바코드", "수량"}};
        dialog.findChild<ImportPanel*>()->read(
            test::writeWorkbook(folder.filePath("sheet.xlsx"), head + lines));
        said();
    }
    void inImport(const std::function<void(QWidget& dialog)>& act)
    {
        test::inNextDialog(act);
        press("BtnExcelIn");
    }
    // 사이다, which isn't used any more, and 행주 have the same barcode.
    void shareBarcode() const
    {
        ask("update erp_material_input set mat_in_barcode = 'TWICE', mat_in_use_yn = case when mat_in_cd = "
            "'0103' then 'N' else 'Y' end where store_idx = :store and mat_in_cd in ('0005', '0103')");
    }

    QTemporaryDir folder;
    const QString storeCode = ask("select store_cd from directory.ecm_store_info where store_idx = :store");
};

using CountSheets = Counts;
using CountWorkbookLines = CountWorkbooks;

} // namespace

TEST_F(CountSheets, NeedAStoreAndASearch)
{
    open(ShowMaterialManagementForm);
    EXPECT_EQ(press("BtnSave"), "조회를 먼저 해야 합니다.");
    become("HEAD");
    open(ShowMaterialManagementForm);
    EXPECT_EQ(press("BtnHistory"), "매장을 선택해주십시오.");
    screen->search();
    EXPECT_EQ(said(), "매장을 먼저 선택해주십시오.");
}

TEST_F(CountSheets, AnotherDayClosesTheSheetAndTomorrowHasNone)
{
    openSheet();
    QTest::keyClicks(test::find(*screen, "EditStDateSh"), "20200101");
    EXPECT_EQ(screen->grid().lineCount(), 0);
    openSheet(-1);
    EXPECT_EQ(said(), "내일 이후의 날짜로는 실사할 수 없습니다.");
    EXPECT_EQ(screen->grid().lineCount(), 0);
}

TEST_F(CountSheets, ThatStayedOpenOverNightNameTheirDay)
{
    openSheet(1);
    count("대파", "3");
    EXPECT_EQ(press("BtnSave"), "오늘이 아닌 " + QDate::currentDate().addDays(-1).toString(Qt::ISODate) +
                                    " 자료입니다.\n저장하시겠습니까?");
}

TEST_F(CountSheets, AnotherStoreClosesTheSheet)
{
    become("HEAD");
    open(ShowMaterialManagementForm);
    test::type(*screen, "OptionStore", "강남점\n");
    const QStringList counted = test::column(*screen, first, "mat_quamtity");
    EXPECT_NE(counted, QStringList());
    test::choose(*screen, "EditLargeGroupSh", "소모품");
    test::type(*screen, "OptionStore", "강남역점\n");
    EXPECT_NE(test::column(*screen, first, "mat_quamtity"), counted) << "its own";
    EXPECT_EQ(test::find<QComboBox>(*screen, "EditLargeGroupSh")->currentText(), "소모품")
        << "it has that class too";
}

TEST_F(CountSheets, KeepWhatIsTypedWhileTheNextMaterialIsSearched)
{
    openSheet();
    count("대파", "50");
    for (const QString name : {"두부", ""}) { // counted one after the other
        test::type(*screen, "EditMatNMSh", name + '\n');
        EXPECT_EQ(said(), "");
    }
    messages.answers = {0};
    screen->filters().find<DayFilter>()->setDay(QDate::currentDate().addDays(-1));
    screen->search(); // the sheet and its day stay
    EXPECT_EQ(shown("대파", "mat_data_change"), "수정");
}

TEST_F(Counts, AreBookedWhateverIsListedAgainstTheStockOfThatMoment)
{
    openSheet();
    const int tofu = stock("두부");
    count("대파", "50");
    test::type(*screen, "EditMatNMSh", "없는 자재\n");
    EXPECT_EQ(screen->grid().lineCount(), 0);
    {
        const test::Rival rival(
            login.database,
            forRival("call move_store_material(:store, '0001', current_date, corrected => 7);"
                     "call move_store_material(:store, '0003', current_date, received => 2)"));
        EXPECT_TRUE(press("BtnSave").contains("재고가 변경된 자재가 1건"));
    }
    EXPECT_EQ(stock("대파"), 50);
    EXPECT_EQ(stock("두부"), tofu + 2) << "not counted";
}

TEST_F(Counts, OfOtherSheetsAreNeitherTypedNorBooked)
{
    test::asMaker(R"(
        insert into erp_material_temp (group_idx, store_idx, mat_in_cd, mat_quamtity, mat_buffer, mat_data_change, user_set_date)
        select 'another sheet', store_idx, '0001', 0, 99, 'Y', '2020-01-01' from directory.ecm_store_info where store_nm = '강남역점')");
    openSheet();
    test::workBeside("erp_material_temp", "group_idx", "mat_buffer");
    count("대파", "50");
    EXPECT_EQ(
        ask("select count(*) from erp_material_temp where group_idx = 'colleague' and mat_buffer <> 99"),
        "0");
    press("BtnSave");
    EXPECT_EQ(stock("대파"), 50);
    EXPECT_EQ(ask("select concat(mat_data_change, mat_buffer) from erp_material_temp where group_idx = "
                  "'another sheet'"),
              "Y99")
        << "still to be booked";
}

TEST_F(Counts, TheHistoryOfAMaterialIsFoundByDayAndWork)
{
    openSheet();
    count("대파", "50");
    press("BtnSave");
    EXPECT_TRUE(shown("대파", "history_1").endsWith("TO 50.0"));
    screen->grid().goTo(lineOf("대파"));
    ask("update erp_material_management set mana_date = case mana_division when '실사재고' then current_date "
        "else '2020-03-05' end + time '09:00' where store_idx = :store returning 1");
    test::inNextDialog([&](QWidget& history) {
        EXPECT_EQ(history.findChild<PeriodFilter*>()->from(), QDate::currentDate().addDays(-2));
        EXPECT_EQ(choices(history, "EditDivision"),
                  "자재입고 자재삭제 자재수정 반품입고 반품삭제 반품수정 미입고등록 실사재고");
        EXPECT_EQ(test::captioned(history, first, 0), "자재명 대파|작업구분 실사재고|등록일자 " + day(0) +
                                                          " 09:00:00|현재고 13.0|실사재고 50.0|조정값 37.0");
        EXPECT_EQ(test::gridOf(history, first).lineCount(), 1) << "of the last days";
        history.findChild<PeriodFilter*>()->setPeriod({2020, 3, 5}, {2020, 3, 5});
        press("BtnSearch", &history);
        EXPECT_FALSE(test::column(history, first, "mana_division").contains("실사재고"));
        test::choose(history, "EditDivision", "자재입고");
        press("BtnSearch", &history);
        EXPECT_EQ(table(history, first), R"(대파|자재입고|2020-03-05 09:00:00|10.0|13.0|3.0
대파|자재입고|2020-03-05 09:00:00|6.0|10.0|4.0
대파|자재입고|2020-03-05 09:00:00|0.0|6.0|6.0)");
    });
    press("BtnHistory");
}

TEST_F(Counts, ThatAgreeWithTheSheetAreBookedToo)
{
    openSheet(1);
    const int counted = stock("대파");
    ask("call move_store_material(:store, '0001', current_date, received => 1000)"); // the day after
    test::typeCell(*screen, first, lineOf("대파"), "mat_buffer", shown("대파", "mat_buffer").remove(','));
    messages.answers = {0};
    press("BtnSave");
    EXPECT_EQ(shown("대파", "mat_data_change"), "수정") << "not yet";
    ask("call move_store_material(:store, '0001', current_date - 1, received => 2)");
    press("BtnSave");
    EXPECT_EQ(stock("대파"), counted + 1000);
    EXPECT_EQ(ask("select recalc_qty::integer from erp_material_day_sum where store_idx = :store and "
                  "mat_in_cd = '0001' and base_day = current_date - 1"),
              "-2");
}

TEST_F(Counts, HoldWhateverIsBookedLaterForTheDaysBefore)
{
    openSheet(1);
    count("대파", "50");
    press("BtnSave");
    const int counted = stock("대파");
    ask("call move_store_material(:store, '0001', current_date - 2, received => 9, moved_in => 5, moved_out "
        "=> 2)");
    ask("call move_store_material(:store, '0001', current_date - 1, sold => 4)");
    EXPECT_EQ(stock("대파"), counted) << "the sales of that day had been counted too";
}

TEST_F(CountWorkbookLines, EachIsCheckedAgainstTheSheet)
{
    shareBarcode();
    ask("update erp_material_input set mat_in_barcode = case store_idx when :store then '0880' else '00880' "
        "end where mat_in_cd = '0102'");
    ask("update erp_material_input set mat_in_use_yn = 'N' where store_idx = :store and mat_in_cd = '0101'");
    openSheet();
    inImport([&](QWidget& dialog) {
        read(dialog, storeCode.toLower(),
             {{"1", "S10001", "0"},
              {"2", "S10002", "열"},
              {"3", "S10003", "1"},
              {"4", "S10003", "2"},
              {"5", "S10004", "-3"},
              {"6", "S10101", "2"},
              {"7", "NONE", "2"},
              {"8", "", "2"},
              {"9", "TWICE", "6"},
              {"10", "TWICE", "5"},
              {"11", "880", "1"}});
        EXPECT_EQ(table(dialog, "GridExcel"), R"(1|S10001|0|정상|0001|대파
2|S10002|열|수량오류||
3|S10003|1|자재중복|0003|두부
4|S10003|2|자재중복|0003|두부
5|S10004|-3|수량오류||
6|S10101|2|사용중지|0101|소주
7|NONE|2|검색실패||
8||2|바코드없음||
9|TWICE|6|중복실패||
10|TWICE|5|중복실패||
11|0880|1|정상|0102|병맥주)");
    });
}

TEST_F(CountWorkbookLines, AMaterialIsChosenOnceWhereSeveralHaveTheBarcode)
{
    shareBarcode();
    openSheet();
    inImport([&](QWidget& dialog) {
        read(dialog, storeCode, {{"1", "TWICE", "6"}, {"2", "TWICE", "5"}});
        test::inNextDialog([](QWidget& picker) {
            EXPECT_EQ(table(picker, first), "0103|N|사이다|1병\n0005|Y|행주|1개");
            test::inNextDialog([](QWidget& again) { test::doubleClick(again, first, 1); });
            test::doubleClick(picker, first, 0);
        });
        said();
        messages.answers = {0};
        test::doubleClick(dialog, "GridExcel", 0);
        EXPECT_EQ(said(), "사용하지 않는 자재입니다.\n그래도 선택하시겠습니까?");
        test::inNextDialog([](QWidget& picker) { test::doubleClick(picker, first, 1); });
        test::doubleClick(dialog, "GridExcel", 1);
        EXPECT_EQ(said(), "자재가 존재합니다. 중복 선택되었습니다.");
        EXPECT_EQ(table(dialog, "GridExcel"), "1|TWICE|6|정상|0005|행주\n2|TWICE|5|중복실패||");
    });
}

TEST_F(CountWorkbooks, GoOntoTheSheetAndAreBookedWithIt)
{
    openSheet();
    test::workBeside("erp_material_temp", "group_idx", "mat_buffer");
    const int leeks = stock("대파"), tofu = stock("두부");
    EXPECT_NE(leeks, 0);
    inImport([&](QWidget& dialog) {
        read(dialog, storeCode, {{"1", "S10001", "0"}, {"2", "S10003", "열"}, {"3", "S10005", "6"}});
        EXPECT_TRUE(press("BtnInsert", &dialog).endsWith("저장에 성공하였습니다."));
    });
    EXPECT_EQ(
        ask("select count(*) from erp_material_temp where group_idx = 'colleague' and mat_buffer <> 99"),
        "0");
    EXPECT_EQ(figure("대파", "gap"), -leeks);
    EXPECT_EQ(press("BtnSave"), "저장하시겠습니까?");
    EXPECT_EQ(stock("대파"), 0);
    EXPECT_EQ(stock("행주"), 6);
    EXPECT_EQ(stock("두부"), tofu);
}

TEST_F(CountWorkbooks, AreOfTheStoreWhoseSheetIsOpen)
{
    openSheet();
    inImport([&](QWidget& dialog) {
        const auto import = [&](const QString& code, const char* barcode) {
            read(dialog, code, {{"1", barcode, "2"}});
            return press("BtnInsert", &dialog);
        };
        EXPECT_EQ(import("", "S10001"), "매장코드가 존재하지 않습니다.");
        const QString another =
            ask("select store_cd from directory.ecm_store_info where store_nm = '강남역점'");
        for (const QString& code : {QString("none"), another})
            EXPECT_TRUE(import(code, "S10001").startsWith("매장이 존재하지 않습니다.")) << qPrintable(code);
        EXPECT_EQ(import(storeCode, "NONE"),
                  "강남점입니다. 매장이 정확합니까?|등록할 자재가 존재하지 않습니다.");
        test::asMaker("update directory.ecm_store_info set store_use = 'N'");
        EXPECT_EQ(import(storeCode, "S10001"), "매장이 중지상태입니다.");
    });
}
