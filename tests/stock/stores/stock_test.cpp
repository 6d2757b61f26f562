#include "fixture.h"
#include "screen/dialogs/import.h"
#include "subjects/launchers.h"
#include "support/chain.h"
#include "support/file_server.h"
#include "support/libreoffice.h"
#include "support/narrowing.h"

#include <QComboBox>
#include <QLabel>
#include <QScopeGuard>
#include <QTemporaryDir>
#include <QTest>

namespace {

class Purchases : public StoreStock {
  protected:
    struct Line {
        QString material, quantity, price = {};
    };

    // Enters an order or return and leaves its list open on it.
    QString enter(void (*list)(), const QString& supplier, const QList<Line>& lines,
                  const char* last = "BtnSave")
    {
        open(list);
        test::inNextDialog([&](QWidget& editor) {
            EXPECT_EQ(press("BtnInsert", &editor), "거래처를 선택하여 주십시요!");
            test::type(editor, "EditComName", supplier + "\n");
            EXPECT_EQ(press("BtnSave", &editor), "자료가 존재하지 않습니다.");
            test::inNextDialog([&](QWidget& picker) {
                for (const Line& line : lines) {
                    const int at = lineOf(picker, first, line.material);
                    test::typeCell(picker, first, at, "qty", line.quantity);
                    if (!line.price.isEmpty())
                        test::typeCell(picker, first, at, "purchase_money", line.price);
                    EXPECT_TRUE(test::find<QLabel>(picker, "LabelTotals")
                                    ->text()
                                    .startsWith("수량 합계 <b>" + line.quantity + '.'));
                    press("BtnOK", &picker);
                }
                press("BtnCancel", &picker);
            });
            press("BtnInsert", &editor);
            EXPECT_EQ(press(last, &editor), "");
        });
        screen->command(Tool::New);
        return screen->grid().currentRow()->text("voucher");
    }
    void goTo(void (*list)(), const QString& voucher)
    {
        open(list);
        screen->grid().goTo(lineOf(*screen, first, voucher, "voucher"));
    }
    void receive(const QString& order, const QString& leeks, const char* button = "BtnInsert")
    {
        goTo(ShowStockInMasterForm, order);
        test::inNextDialog([&](QWidget& editor) {
            test::typeCell(editor, work, 0, "work_quamtity", leeks);
            EXPECT_EQ(press("BtnSave", &editor), "");
        });
        press(button);
    }
    // The stock of 대파 in the three windows that show it, and as "현재고".
    QList<int> leeksEverywhere()
    {
        QList<int> found{stock("대파")};
        for (const auto& [show, field] : {std::pair(&ShowNowMaterialSearchForm, "mat_quamtity"),
                                          std::pair(&ShowCollectpayDaySearchForm, "last_qty"),
                                          std::pair(&ShowMaterialManagementForm, "mat_quamtity")}) {
            open(show);
            screen->search();
            found += int(figure("대파", field).toInteger());
        }
        return found;
    }
    QString missing(const QString& order) const
    {
        return ask("select string_agg(concat(yet_state, yet_c_quamtity::integer), ' ') from "
                   "erp_yet_stockin_client where yet_or_statement_cd = '" +
                   order.toUtf8() + "'");
    }
    // As LibreOffice writes it.
    QString workbook(const QList<QStringList>& rows, const QString& format) const
    {
        office::Sheet sheet{.name = "Sheet1"};
        for (const QString& caption : rows.first())
            sheet.columns += office::Column{caption};
        for (const QStringList& row : rows.mid(1)) {
            sheet.rows += office::Row{};
            for (const QString& cell : row)
                sheet.rows.last().cells += office::Cell{.content = cell};
        }
        return test::convert(
            test::convert(office::writeWorkbook(folder.filePath("sheet.xlsx"), {sheet}), "ods"), format);
    }

    QTemporaryDir folder;
};

} // namespace

TEST_F(Purchases, AShortReceiptIsBookedAndTakenBackWithWhatCameLate)
{
    const int leeks = stock("대파"), tofu = stock("두부");
    const QString order = enter(ShowOrderInMasterForm, "새벽", {{"대파", "2"}, {"두부", "3"}, {"대파", "3"}});
    EXPECT_EQ(test::column(*screen, second, "total"), (QStringList{"17,500.00", "5,400.00"}));
    EXPECT_EQ(stock("대파"), leeks);

    receive(order, "3");
    receive(order, "4", "BtnEdit");
    EXPECT_EQ(leeksEverywhere(), QList<int>(4, leeks + 4));
    EXPECT_EQ(stock("두부"), tofu + 3);
    EXPECT_EQ(missing(order), "미입고등록1");

    open(ShowYetStockInForm);
    screen->hide();
    ask("update erp_yet_stockin_client set yet_c_money = 77 where yet_or_statement_cd = '" + order.toUtf8() +
        "' returning 1");
    screen->show(); // coming back from another window
    ASSERT_TRUE(screen->grid().goTo({{"yet_statement_cd", order}}));
    EXPECT_EQ(test::cell(*screen, first, screen->grid().currentLine(), "yet_c_money"), "77.00");
    test::typeCell(*screen, first, screen->grid().currentLine(), "yet_new_c_quamtity", "1");
    ASSERT_TRUE(screen->grid().goTo({{"yet_statement_cd", order}}));
    EXPECT_EQ(press("BtnEdit"), "");
    EXPECT_EQ(press("BtnRetern"), "미입고등록 상태만 반송이 가능합니다.");
    EXPECT_TRUE(screen->grid().hasFocus()); // Enter books no other line
    receive(order, "4", "BtnEdit");
    EXPECT_EQ(stock("대파"), leeks + 5);
    EXPECT_EQ(missing(order), "입고완료1");
    open(ShowOrderAndStockSearchForm);
    ASSERT_TRUE(screen->grid().goTo({{"or_statement_cd", order}}));
    EXPECT_EQ(test::cell(*screen, first, screen->grid().currentLine(), "total_in_sum"), "17,500.00");

    goTo(ShowOrderInMasterForm, order);
    screen->command(Tool::Delete);
    screen->command(Tool::Save);
    EXPECT_EQ(said(),
              "입고완료된 발주입력은 삭제 할 수 없습니다!|입고완료된 발주입력은 수정 할 수 없습니다!");
    goTo(ShowStockInMasterForm, order);
    screen->command(Tool::Delete);
    EXPECT_EQ(said(), "경고 : " + order + " 입고전표를 삭제하시겠습니까?");
    EXPECT_EQ(leeksEverywhere(), QList<int>(4, leeks));
    EXPECT_EQ(missing(order), "");
    goTo(ShowOrderInMasterForm, order);
    screen->command(Tool::Delete);
    EXPECT_FALSE(test::column(*screen, first, "voucher").contains(order));
}

TEST_F(Purchases, WhatIsSentBackInsteadOfComingIsNotBooked)
{
    const QString order = enter(ShowOrderInMasterForm, "새벽", {{"대파", "5"}});
    receive(order, "3");
    const int leeks = stock("대파");
    open(ShowYetStockInForm);
    for (const char* told : {"", "미입고등록 상태만 반송이 가능합니다."}) {
        ASSERT_TRUE(screen->grid().goTo({{"yet_statement_cd", order}}));
        EXPECT_EQ(press("BtnRetern"), told);
    }
    EXPECT_EQ(press("BtnEdit"), "미입고등록 상태만 입고등록이 가능합니다.");
    EXPECT_EQ(missing(order), "반송완료2");
    EXPECT_EQ(stock("대파"), leeks);
}

TEST_F(Purchases, ListsKeepToBothTheirPeriods)
{
    ask("update erp_order_in_master set or_m_date = '2020-03-01 22:00', or_m_in_date = '2020-03-05' "
        "where store_idx = :store returning 1");
    ask("update erp_yet_stockin_client set yet_m_date = '2020-03-01', yet_create_date = '2020-03-05' "
        "where store_idx = :store returning 1");
    for (const auto show : {ShowOrderInMasterForm, ShowStockInMasterForm, ShowYetStockInForm}) {
        open(show);
        SCOPED_TRACE(screen->objectName().toStdString());
        for (const auto& [first, second, isListed] : {std::tuple{1, 5, true}, {1, 4, false}, {2, 5, false}}) {
            const auto periods = screen->findChildren<PeriodFilter*>();
            periods[0]->setPeriod({2020, 3, first}, {2020, 3, first});
            periods[1]->setPeriod({2020, 3, second}, {2020, 3, second});
            screen->search();
            EXPECT_EQ(screen->grid().lineCount() > 0, isListed) << first << ' ' << second;
        }
    }
}

TEST_F(Purchases, TaxIsSplitOffAndOnlySavedOrdersSetPrices)
{
    const auto price = [&] {
        return ask("select string_agg(mc_mat_pu_cost::integer::text, ' ' order by mc_acc_cd) from "
                   "erp_material_cost_input where store_idx = :store and mc_mat_cd = '0004'");
    };
    const QString order = enter(ShowOrderInMasterForm, "한길", {{"주방세제", "2"}});
    receive(order, "2");
    for (const auto& [field, amount] : {std::pair("money", "18,000.00"),
                                        {"tax", "1,800.00"},
                                        {"st_m_money", "18,000.00"},
                                        {"st_m_tax", "1,800.00"},
                                        {"st_m_sum", "19,800.00"}})
        EXPECT_EQ(test::cell(*screen, first, screen->grid().currentLine(), field), amount);

    open(ShowOrderAndStockSearchForm);
    ASSERT_TRUE(screen->grid().goTo({{"or_statement_cd", order}}));
    for (const auto& [field, amount] : {std::pair("or_c_money", "18,000.00"),
                                        {"or_c_tax", "1,800.00"},
                                        {"total_in_money", "18,000.00"},
                                        {"total_in_tax", "1,800.00"},
                                        {"total_in_sum", "19,800.00"}})
        EXPECT_EQ(test::cell(*screen, first, screen->grid().currentLine(), field), amount) << field;

    enter(ShowOrderInMasterForm, "한길", {{"주방세제", "1", "100"}}, "BtnCancel");
    enter(ShowReturnInMasterForm, "한길", {{"주방세제", "1", "220"}});
    for (const char* grid : {first, second})
        for (const auto& [field, amount] :
             {std::pair("money", "200.00"), {"tax", "20.00"}, {"total", "220.00"}})
            EXPECT_EQ(test::cell(*screen, grid, test::gridOf(*screen, grid).currentLine(), field), amount);
    EXPECT_EQ(price(), "9800 9900");
    enter(ShowOrderInMasterForm, "한길", {{"주방세제", "1", "300"}});
    EXPECT_EQ(price(), "9800 9900 300");
    EXPECT_EQ(ask("select count(*) from erp_order_work_client"), "0");
}

TEST_F(Purchases, HeadOfficeChoosesStoreAndSupplierUntilThereIsALine)
{
    become("HEAD");
    open(ShowOrderInMasterForm);
    test::inNextDialog([&](QWidget& editor) {
        EXPECT_EQ(press("BtnInsert", &editor), "매장을 선택하여 주십시요!");
        EXPECT_EQ(press("BtnComSearch", &editor), "매장을 먼저 선택해주십시오.");
        test::type(editor, "EditStoreName", "강남점\n");
        test::type(editor, "EditComName", "한길\n");
        test::inNextDialog([&](QWidget& picker) {
            test::typeCell(picker, first, 0, "qty", "1");
            press("BtnOK", &picker);
            EXPECT_TRUE(picker.close());
        });
        press("BtnInsert", &editor);
        EXPECT_FALSE(test::find(editor, "BtnStoreSearch")->isEnabled());
        EXPECT_EQ(press("BtnDel", &editor), "삭제하시겠습니까?");
        EXPECT_TRUE(test::find(editor, "BtnStoreSearch")->isEnabled());
    });
    screen->command(Tool::New);
}

TEST_F(Purchases, ATypedSupplierNarrowsTheListsOfATypedStore)
{
    const QDate today = QDate::currentDate();
    ask("insert into erp_company_input (store_idx, com_in_name) values (:store, '한강') returning 1");
    become("HEAD");
    for (const auto show : {ShowOrderInMasterForm, ShowYetStockInForm, ShowOrderAndStockSearchForm,
                            ShowCompanyAndStockSearchForm}) {
        open(show);
        for (auto* period : screen->findChildren<PeriodFilter*>())
            period->setPeriod(today.addDays(-40), today);
        test::type(*screen, "OptionStore", "강남점");
        test::type(*screen, "OptionCom", "한강");
        screen->search();
        EXPECT_EQ(screen->grid().lineCount(), 0) << "another one's name in full";
        test::type(*screen, "OptionCom", "강주");
        screen->search();
        EXPECT_GT(screen->grid().lineCount(), 0) << "a part of 한강주류";
    }
}

TEST_F(Purchases, AReturnCountsOnceOnItsDay)
{
    const int before = stock("대파");
    enter(ShowReturnInMasterForm, "새벽", {{"대파", "2"}});
    EXPECT_EQ(press("BtnDec"), "반품확정을 하시겠습니까?");
    EXPECT_EQ(press("BtnDec"), "반품준비 상태가 아닙니다.");
    screen->command(Tool::Save);
    screen->command(Tool::Delete);
    EXPECT_EQ(said(), "반품확정된 반품등록은 수정할수 없습니다! 전표취소 후 수정하여 주십시요!|"
                      "반품확정된 반품등록은 삭제할수 없습니다! 전표취소 후 삭제하여 주십시요!");
    EXPECT_EQ(stock("대파"), before - 2);
    test::choose(*screen, "EditStateSh", "반품확정");
    screen->search();
    press("BtnCen");
    test::choose(*screen, "EditStateSh", "선택");
    screen->search();

    test::inNextDialog([&](QWidget& editor) {
        test::find<QDateEdit>(editor, "EditInDT")->setDate(QDate::currentDate().addDays(-3));
        test::typeCell(editor, work, 0, "or_c_quamtity", "3");
        EXPECT_EQ(press("BtnSave", &editor), "");
    });
    screen->command(Tool::Save);
    EXPECT_EQ(ask("select string_agg(concat(current_date - base_day, ':', return_qty::integer), ' ') from "
                  "erp_material_day_sum where store_idx = :store and mat_in_cd = '0001' and return_qty <> 0"),
              "3:3");
    screen->command(Tool::Delete);
    EXPECT_EQ(stock("대파"), before);
}

TEST_F(Purchases, TheSlowerOfTwoUsersIsTold)
{
    const int before = stock("대파");
    const QString order = enter(ShowOrderInMasterForm, "새벽", {{"대파", "5"}});
    const auto saveAgainst = [&](const QByteArray& change) {
        QString told;
        goTo(ShowStockInMasterForm, order);
        test::inNextDialog([&](QWidget& editor) {
            const test::Rival rival(login.database,
                                    forRival("select lock_owner(:store); " + change +
                                             " and or_statement_cd = '" + order.toUtf8() + "'"));
            told = press("BtnSave", &editor);
        });
        press("BtnInsert");
        return told;
    };
    EXPECT_TRUE(saveAgainst("update erp_order_in_client set or_c_quamtity = 9 where store_idx = :store")
                    .startsWith("다른 사용자가"));
    EXPECT_EQ(saveAgainst("update erp_order_in_master set or_m_state = '입고완료' where store_idx = :store"),
              "입고등록된 발주전표 입니다! 수정작업을 하여 주십시요!");
    EXPECT_EQ(stock("대파"), before);
}

TEST_F(Purchases, NothingIsDeletedThatAColleagueHasMovedMeanwhile)
{
    const QByteArray received = "update erp_order_in_master set or_m_state = '입고완료' where store_idx = "
                                ":store and or_statement_cd = ";
    for (const auto& [list, change] :
         {std::pair(&ShowOrderInMasterForm, received),
          {ShowReturnInMasterForm, "update erp_return_in_master set re_m_state = '반품확정' where store_idx "
                                   "= :store and re_statement_cd = "}}) {
        const QString voucher = enter(list, "새벽", {{"대파", "5"}});
        const int before = stock("대파");
        {
            const test::Rival rival(login.database, forRival("select lock_owner(:store); " + change + "'" +
                                                             voucher.toUtf8() + "'"));
            screen->command(Tool::Delete);
        }
        EXPECT_TRUE(said().contains("이미 변경되었거나 삭제된 자료입니다."));
        EXPECT_EQ(stock("대파"), before);
        screen->search();
        EXPECT_TRUE(test::column(*screen, first, "voucher").contains(voucher));
    }
}

TEST_F(Purchases, ALostConnectionIsNotTakenForAnotherState)
{
    enter(ShowOrderInMasterForm, "새벽", {{"대파", "5"}});
    test::loseConnection();
    screen->command(Tool::Delete);
    EXPECT_EQ(said(), "서버가 연결되지 않았습니다.");
}

TEST_F(Purchases, AnotherDayClosesTheCountAndClassesNarrowEachOther)
{
    open(ShowMaterialManagementForm);
    screen->search();
    QTest::keyClicks(test::find(*screen, "EditStDateSh"), "20200101");
    EXPECT_EQ(screen->grid().lineCount(), 0);
    screen->filters().find<DayFilter>()->setDay(QDate::currentDate().addDays(1));
    screen->search();
    EXPECT_EQ(said(), "내일 이후의 날짜로는 실사할 수 없습니다.");
    EXPECT_EQ(screen->grid().lineCount(), 0);
    test::choose(*screen, "EditLargeGroupSh", "소모품");
    EXPECT_EQ(test::find<QComboBox>(*screen, "EditMiddleGroupSh")->itemText(1), "주방용품");
}

TEST_F(Purchases, OnlyTypedCountsAreBookedAgainstTheStockOfThatMoment)
{
    open(ShowMaterialManagementForm);
    screen->search();
    const int tofu = stock("두부");
    test::typeCell(*screen, first, lineOf(*screen, first, "대파"), "mat_buffer", "50");
    for (const QString name : {"두부", ""}) { // counted one after the other
        test::type(*screen, "EditMatNMSh", name + '\n');
        EXPECT_EQ(said(), "");
    }
    messages.answers = {0};
    screen->filters().find<DayFilter>()->setDay(QDate::currentDate().addDays(-1));
    screen->search(); // the sheet and its day stay
    EXPECT_EQ(shown("대파", "mat_data_change"), "수정");
    test::type(*screen, "EditMatNMSh", "없는 자재\n"); // all counts are booked, whatever is listed
    EXPECT_EQ(screen->grid().lineCount(), 0);
    said();
    {
        const test::Rival rival(
            login.database,
            forRival("call move_store_material(:store, '0001', current_date, corrected => 7);"
                     "call move_store_material(:store, '0003', current_date, received => 2)"));
        EXPECT_TRUE(press("BtnSave").contains("재고가 변경된 자재가 1건"));
    }
    test::type(*screen, "EditMatNMSh", "\n");
    EXPECT_EQ(stock("대파"), 50);
    EXPECT_EQ(stock("두부"), tofu + 2);
    EXPECT_TRUE(shown("대파", "history_1").endsWith("TO 50.0"));
    screen->grid().goTo(lineOf(*screen, first, "대파"));
    test::inNextDialog([&](QWidget& history) {
        EXPECT_EQ(test::cell(history, first, 0, "mana_division"), "실사재고");
        test::choose(history, "EditDivision", "자재입고");
        press("BtnSearch", &history);
        EXPECT_FALSE(test::column(history, first, "mana_division").contains("실사재고"));
    });
    press("BtnHistory");
}

TEST_F(Purchases, ACountThatAgreesWithTheSheetIsBookedToo)
{
    ask("call move_store_material(:store, '0001', current_date, received => 1000)");
    open(ShowMaterialManagementForm);
    screen->search();
    const int counted = stock("대파");
    test::typeCell(*screen, first, lineOf(*screen, first, "대파"), "mat_buffer",
                   shown("대파", "mat_buffer").remove(','));
    ask("call move_store_material(:store, '0001', current_date, received => 2)");
    press("BtnSave");
    EXPECT_EQ(stock("대파"), counted);
}

TEST_F(Purchases, AnotherStoreClosesTheCountingSheet)
{
    become("HEAD");
    open(ShowMaterialManagementForm);
    screen->search();
    EXPECT_EQ(said(), "매장을 먼저 선택해주십시오.");
    test::type(*screen, "OptionStore", "강남점\n");
    screen->search();
    ASSERT_GT(screen->grid().lineCount(), 0);
    test::type(*screen, "OptionStore", "강남역점\n");
    EXPECT_EQ(screen->grid().lineCount(), 0);
}

TEST_F(Purchases, CountsComeFromAWorkbook)
{
    const QString file = workbook(
        {{"매장코드", ask("select store_cd from directory.ecm_store_info where store_idx = :store").toLower(),
          " "},
         {"번호", "바코드", "수량"},
         {"1", "S10001", "0"},
         {"2", "S10002", "열"},
         {"3", "S10003", "1"},
         {"4", "S10003", "2"},
         {"5", "S10004", "-3"}},
        "xlsx");
    open(ShowMaterialManagementForm);
    screen->search();
    test::inNextDialog([&](QWidget& dialog) {
        dialog.findChild<ImportPanel*>()->read(file);
        EXPECT_EQ(test::column(dialog, "GridExcel", "status"),
                  (QStringList{"정상", "수량오류", "자재중복", "자재중복", "수량오류"}));
        EXPECT_TRUE(press("BtnInsert", &dialog).endsWith("저장에 성공하였습니다."));
    });
    press("BtnExcelIn");
    EXPECT_EQ(figure("대파", "gap"), -stock("대파"));
    EXPECT_NE(stock("대파"), 0);
    press("BtnSave");
    EXPECT_EQ(stock("대파"), 0);
}

TEST_F(Purchases, ACountSheetOfAnotherStoreIsToldSo)
{
    const QString file =
        workbook({{"매장코드", "none"}, {"번호", "바코드", "수량"}, {"1", "S10001", "2"}}, "xlsx");
    open(ShowMaterialManagementForm);
    screen->search();
    test::inNextDialog([&](QWidget& dialog) {
        dialog.findChild<ImportPanel*>()->read(file);
        EXPECT_EQ(said(), "1건의 오류가 발견되었습니다.");
        EXPECT_TRUE(press("BtnInsert", &dialog).startsWith("매장이 존재하지 않습니다."));
    });
    press("BtnExcelIn");
}

TEST_F(Purchases, ADeliveryListBecomesTheCurrentOrder)
{
    ask("update erp_material_input set mat_in_barcode = 'TWICE' where store_idx = :store and mat_in_cd in "
        "('0002', '0003')");
    const QString file = workbook({{"입고날짜", "2020.3.7", "거래처", "1"},
                                   {"번호", "바코드", "수량", "구매단가"},
                                   {"1", "S10001", "4", "3000"},
                                   {"2", "TWICE", "1"},
                                   {"3", "S10004", "둘"},
                                   {"4", "NONE", "1"},
                                   {"5", "S10005", "2"}},
                                  "xls");
    const QString other = office::writeWorkbook(folder.filePath("other.xlsx"),
                                                {office::Sheet{.name = "Sheet1", .columns = {{"매장코드"}}}});
    test::writeFile(folder.filePath("damaged.xls"), test::readFile(file).left(700));
    become("HEAD");
    open(ShowStockInMasterForm);
    test::choose(*screen, "OptionBrand",
                 ask("select brand_nm from directory.ecm_store_info join directory.ecm_brand using "
                     "(brand_idx) where store_idx = :store"));
    test::type(*screen, "OptionStore", "강남점\n");
    test::choose(*screen, "EditStateSh", "발주완료"); // hides it, as the days of delivery do
    test::inNextDialog([&](QWidget& dialog) {
        auto* panel = dialog.findChild<ImportPanel*>();
        panel->read(folder.filePath("damaged.xls"));
        EXPECT_NE(said(), "");
        panel->read(other);
        EXPECT_EQ(said(), "엑셀IN 형식이 아닙니다.");
        panel->read(file);
        EXPECT_EQ(said(), "3건의 오류가 발견되었습니다.");
        test::inNextDialog([](QWidget& picker) { test::doubleClick(picker, first, 0); });
        test::doubleClick(dialog, "GridExcel", 1);
        EXPECT_EQ(test::column(dialog, "GridExcel", "status"),
                  (QStringList{"정상", "정상", "수량오류", "검색실패", "정상"}));
        const QByteArray use =
            "update erp_company_input set com_in_use_yn = '%' where com_in_cd = '0001' returning 1";
        ask(QByteArray(use).replace('%', 'N'));
        EXPECT_EQ(press("BtnInsert", &dialog), "거래처가 중지상태입니다.");
        ask(QByteArray(use).replace('%', 'Y'));
        EXPECT_EQ(press("BtnInsert", &dialog), "새벽시장 채소입니다. 거래처가 정확합니까?|오류가 존재합니다. "
                                               "그래도 저장하시겠습니까?|저장에 성공하였습니다.");
        test::inNextDialog([&](QWidget& editor) {
            test::typeCell(editor, work, 0, "work_quamtity", "3");
            EXPECT_EQ(press("BtnSave", &editor), "");
        });
        press("BtnClose", &dialog);
    });
    press("BtnExcelIn");
    EXPECT_EQ(test::cell(*screen, first, screen->grid().currentLine(), "day"), "2020-03-07");
    EXPECT_EQ(test::column(*screen, second, "mat_in_name"), (QStringList{"대파", "두부", "행주"}));
    EXPECT_EQ(test::column(*screen, second, "sale_money"), (QStringList{"28,000", "3,600", "28,000"}));
    EXPECT_EQ(test::column(*screen, second, "sale_total"), (QStringList{"28,000", "3,600", "30,800"}));

    // Sale amounts and margin are those of the three that came.
    become("STORE1");
    open(ShowCompanyAndStockSearchForm);
    screen->filters().find<PeriodFilter>()->setPeriod({2020, 3, 7}, {2020, 3, 7});
    screen->search();
    EXPECT_EQ(shown("대파", "or_sale_margin", "MasterGrid"), "12,000.00");
    EXPECT_EQ(shown("두부", "st_c_sum", "MasterGrid"), "1,800.00");
    EXPECT_EQ(test::column(*screen, "MasterGrid", "or_sale_rate").last(), "52.71 %"); // of all
}

TEST_F(Purchases, EachThingThatHasComeGetsALabel)
{
    QStringList labels;
    const auto reset = qScopeGuard([] { launch::ShowBarCodePrint = nullptr; });
    launch::ShowBarCodePrint = [&](QWidget*, const launch::PriceLabel& label) {
        labels += label.name + ' ' + label.price + ' ' + QString::number(label.copies);
        return true;
    };
    const QString order =
        enter(ShowOrderInMasterForm, "새벽", {{"대파", "2"}, {"대파", "3", "4000"}, {"두부", "2"}});
    ask("update erp_order_in_client set or_c_sale_cost = 7000 where or_statement_cd = '" + order.toUtf8() +
        "' returning 1");
    test::inNextDialog([&](QWidget& editor) {
        test::typeCell(editor, work, 1, "or_c_quamtity", "4");
        EXPECT_EQ(press("BtnSave", &editor), "");
    });
    screen->command(Tool::Save);
    EXPECT_EQ(test::column(*screen, second, "sale_total"), (QStringList{"35,000", "28,000"}));
    goTo(ShowStockInMasterForm, order);
    EXPECT_EQ(press("BtnEdit"), "입고등록이 안된 발주전표 입니다! 입고등록을 하여 주십시요!");
    EXPECT_EQ(press("BtnBar"), "입고등록이 안되어 있습니다! 먼저 입고등록을 하여 주십시요.");
    screen->command(Tool::Delete);
    EXPECT_EQ(said(), "입고등록이 안된 발주전표는 삭제할 수 없습니다.");
    test::inNextDialog([&](QWidget& editor) {
        test::typeCell(editor, work, 0, "work_quamtity", "0");
        test::gridOf(editor, work).goTo(0);
        EXPECT_TRUE(press("BtnBar", &editor).startsWith("입고등록이 안되어 있거나"));
        test::typeCell(editor, work, 0, "work_quamtity", "3");
        EXPECT_EQ(test::cell(editor, work, 0, "work_money"), "12,000.00");
        EXPECT_EQ(press("BtnSave", &editor), "");
    });
    press("BtnInsert");
    press("BtnBar");
    EXPECT_EQ(labels, (QStringList{"대파 4,000 3", "두부 1,800 4"}));
}

TEST_F(StoreStock, APeriodsMovementsStandBetweenTheStocksAroundIt)
{
    ask("call move_store_material(:store, '0101', '2020-01-31', received => 7)");
    ask("call move_store_material(:store, '0101', '2020-02-10', received => 100, returned => 8, corrected => "
        "-2, "
        "sold => 30, sold_for => 46000)");
    ask("call move_store_material(:store, '0101', '2020-03-06', received => 500)");
    open(ShowCollectpayDaySearchForm);
    screen->filters().find<PeriodFilter>()->setPeriod({2020, 2, 1}, {2020, 3, 5});
    screen->search();
    QStringList figures;
    for (const char* field : {"late_qty", "ipgo_qty", "ipgo_sum", "sale_qty", "sale_sum", "return_qty",
                              "return_sum", "recalc_qty", "recalc_sum", "last_qty", "last_sum"})
        figures += figure("소주", field).toString();
    EXPECT_EQ(figures.join(' '), "7 100 150000 30 46000 8 12000 -2 -3000 67 100500");

    open(ShowMaterialManagementForm);
    screen->filters().find<DayFilter>()->setDay({2020, 2, 10});
    screen->search();
    EXPECT_EQ(figure("소주", "mat_quamtity"), 67);
    EXPECT_EQ(figure("소주", "mat_buffer"), 67);

    open(ShowNowMaterialSearchForm);
    screen->filters().find<DayFilter>()->setDay({2020, 3, 5});
    screen->search();
    EXPECT_EQ(figure("소주", "purchasemoney"), 67 * 1500);
    EXPECT_EQ(figure("소주", "salemoney"), 67 * 5000);
    EXPECT_TRUE(test::column(*screen, first, "mat_in_name").contains("대파"));
    test::giveFranchiseKey(login.database, "F12092000001"); // lists only what its tills sell
    open(ShowNowMaterialSearchForm);
    screen->search();
    EXPECT_FALSE(test::column(*screen, first, "mat_in_name").contains("대파"));
}

TEST_F(StoreStock, SalesAreBookedOnceByTheJobOrAsAGap)
{
    const QByteArray gaps = "select count(*) from store_material_sales(:store, current_date - 1, "
                            "current_date) where mat_in_cd is not null and sold <> booked";
    ask("delete from erp_material_day_sum where store_idx = :store and base_day >= current_date - 1");
    test::asMaker("call job_store_material_sales(); call job_store_material_sales()");
    EXPECT_EQ(ask(gaps), "0");
    ask("update os_order set sal_ymd = '20200230' where (store_idx, sal_ymd) = (:store, to_char(current_date "
        "- 5, 'YYYYMMDD'))");
    ask("update os_master set sal_ymd = '20200230' where (store_idx, sal_ymd) = (:store, "
        "to_char(current_date - 5, 'YYYYMMDD'))");
    ask("call post_store_material_sales(:store, '2020-02-29', '2020-03-01')"); // a till's odd day stops
                                                                               // nothing

    ask("call move_store_material(:store, '0101', '2020-01-02', sold => 4, sold_for => 20000)");
    const int before = stock("소주");
    open(ShowJegoAutoFixForm);
    screen->filters().find<PeriodFilter>()->setPeriod({2020, 1, 1}, {2020, 1, 2});
    screen->search();
    for (const auto& [field, text] : {std::pair("pos_qty", "0"),
                                      {"jego_qty", "4"},
                                      {"jego_sum", "20,000"},
                                      {"danga", "5,000"},
                                      {"gap_qty", "-4"},
                                      {"gap_sum", "-20,000"},
                                      {"last_sum", "0"}})
        EXPECT_EQ(shown("소주", field, "GridStoreBalju"), text) << field;
    {
        const test::Rival rival(login.database,
                                forRival("select wtz_jego(:store, '0101', '20200102', -1, -5000)"));
        test::doubleClick(*screen, "GridStoreBalju", 0);
    }
    EXPECT_TRUE(said().endsWith("이미 변경된 자료입니다."));
    EXPECT_EQ(press("BtnQtyFix"), "작업을 진행하시겠습니까?");
    EXPECT_EQ(screen->grid().lineCount(), 0);
    EXPECT_EQ(stock("소주"), before + 4);
}

TEST_F(StoreStock, ACompletedSalesTransferMovesWhatWasSoldInThePeriod)
{
    const QString receiver =
        ask("select store_idx from directory.ecm_store_info where store_nm = '강남역점'");
    ask("call move_store_material(:store, '0101', '2020-01-01', sold => 4)");
    ask("call move_store_material(:store, '0101', '2020-01-02', sold => 3)");
    ask("update erp_material_input m set prodcd = first.prodcd from erp_material_input first "
        "where (first.store_idx, first.mat_in_cd, m.mat_in_cd) = (m.store_idx, '0101', '0102') returning 1");
    ask("call move_store_material(:store, '0102', '2020-01-02', sold => 50)"); // under the same goods code
    const int here = stock("소주"), there = stock("소주", receiver);
    ShowStoreJajeTransferSaleForm();
    EXPECT_EQ(said(), "권한이 없습니다."); // it is head office's
    become("HEAD");
    open(ShowStoreJajeTransferSaleForm);
    test::inNextDialog([&](QWidget& editor) {
        test::type(editor, "OptionFromStore", "강남점\n");
        test::type(editor, "OptionToStore", "강남역점\n");
        test::inNextDialog([&](QWidget& picker) {
            picker.findChild<PeriodFilter*>()->setPeriod({2020, 1, 1}, {2020, 1, 2});
            press("BtnSearch", &picker);
            EXPECT_EQ(test::column(picker, second, "total_sum"), QStringList{"10,500"});
            press("BtnSave", &picker);
            test::keys("\n"); // one Enter too many
            EXPECT_EQ(press("BtnClose", &picker), "") << "nobody has typed what it proposes";
        });
        press("BtnInsert", &editor);
        EXPECT_EQ(press("BtnOK", &editor), "");
    });
    screen->command(Tool::New);
    const QString voucher = screen->grid().currentRow()->text("transfer_idx");
    EXPECT_EQ(stock("소주"), here);
    ask("update erp_store_transfer_s set trans_date = current_date - 1 where transfer_idx = '" +
        voucher.toUtf8() + "' returning 1");
    press("BtnConfirm");
    EXPECT_EQ(ask("select trans_out_qty::integer from erp_material_day_sum where store_idx = :store and "
                  "mat_in_cd = '0101' and base_day = current_date - 1"),
              "7");
    EXPECT_EQ(stock("소주"), here - 7);
    EXPECT_EQ(stock("소주", receiver), there + 7);

    screen->filters().find<ChecksFilter>()->setCodes({"A"});
    screen->search();
    ASSERT_TRUE(screen->grid().goTo({{"transfer_idx", voucher}}));
    press("BtnCancel");
    EXPECT_EQ(stock("소주"), here);
    EXPECT_EQ(stock("소주", receiver), there);
}

TEST_F(StoreStock, EachListNarrowsByItsFilters)
{
    ask("update erp_material_input set mat_in_use_yn = 'N' where mat_in_name = '두부' returning 1");
    ask("update erp_company_input set com_in_use_yn = 'N' where com_in_name = '새벽시장 채소' returning 1");
    ask("update erp_material_input set mat_in_class_s1_cd = '0000' where mat_in_name = '사이다' returning 1");
    const QList<test::Narrowing> ofMaterials{
        {"EditLargeGroupSh", "소모품", "mat_in_name", {"주방세제", "행주"}},
        {"EditBCD_Search", "S10001", "mat_in_name", {"대파"}},
        {"EditMatNMSh", "대파", "mat_in_name", {"대파"}},
        {"EditMatUseYN", "N", "mat_in_name", {"두부"}}};
    const QList<test::Narrowing> ofSupplier{
        {"OptionCompany", "한길주방", "mat_in_name", {"주방세제", "행주"}}};
    const QList<test::Narrowing> ofVouchers{{"OptionCom", "한강", "com_in_name", {"한강주류"}},
                                            {"EditStateSh", "입고완료", "stage", {"입고완료"}}};
    const std::pair<void (*)(), QList<test::Narrowing>> cases[] = {
        {ShowCollectpayDaySearchForm, ofMaterials},
        {ShowNowMaterialSearchForm, ofMaterials + ofSupplier},
        {ShowMaterialManagementForm, ofMaterials + ofSupplier},
        {ShowOrderInMasterForm, ofVouchers},
        {ShowStockInMasterForm, ofVouchers},
        {ShowYetStockInForm, {{"EditStateSh", "입고완료", "yet_state", {"입고완료"}}}},
        {ShowOrderAndStockSearchForm, {{"EditMatUseYN", "N", "mat_in_name", {"두부"}}}},
        {ShowCompanyAndStockSearchForm,
         {{"OptionLarge", "소모품", "mat_class_name", {"소모품", ""}},
          {"OptionMaterialName", "대파", "mat_in_name", {"대파", ""}}}},
        {ShowCompanyInputForm,
         {{"EditProdNMSh", "한길", "com_in_name", {"한길주방"}},
          {"EditUseSearch", "N", "com_in_name", {"새벽시장 채소"}}}},
        {ShowMaterialInputForm,
         {{"EditProdNMSh", "대파", "mat_in_name", {"대파"}},
          {"EditBCD_Search", "S10001", "mat_in_name", {"대파"}},
          {"EditUseSearch", "N", "mat_in_name", {"두부"}}}}};
    for (const auto& [show, filters] : cases) {
        open(show);
        SCOPED_TRACE(screen->objectName().toStdString());
        for (const char* combo : {"EditMatUseYN", "EditLargeGroupSh"})
            if (screen->findChild<QComboBox*>(combo)) test::choose(*screen, combo, "선택");
        test::expectNarrowing(*screen, filters);
        if (!screen->findChild<QComboBox*>("EditSmallGroupSh")) continue;
        for (const auto& [combo, choice, isListed] : {std::tuple{"EditLargeGroupSh", "주류·음료", true},
                                                      {"EditMiddleGroupSh", "병제품", true},
                                                      {"EditSmallGroupSh", "냉장", false}}) {
            test::choose(*screen, combo, choice);
            screen->search();
            const QStringList left =
                test::column(*screen, screen->report().lists.first().name, "mat_in_name");
            EXPECT_TRUE(left.contains("소주")) << choice;
            EXPECT_EQ(left.contains("사이다"), isListed) << choice;
        }
    }
}

TEST_F(StoreStock, ListsHoldOnlyTheStoresOfTheLogin)
{
    const auto storesListed = [&] {
        QSet<QString> stores;
        for (const auto show : {ShowOrderInMasterForm, ShowYetStockInForm}) {
            open(show);
            EXPECT_GT(screen->grid().lineCount(), 0);
            for (const db::Row& row : screen->grid().model().rows())
                stores += row.text("store_idx");
        }
        return stores;
    };
    EXPECT_EQ(storesListed(), QSet{store});
    become("HEADSTORE");
    QSet<QString> own;
    for (const db::Row& row :
         tenant().query("select store_idx from store_scope(:user)", {{"user", GetLoginUserIdx()}}))
        own += row.text("store_idx");
    const QSet<QString> listed = storesListed();
    EXPECT_FALSE(listed.isEmpty());
    EXPECT_TRUE(own.contains(listed));
}
