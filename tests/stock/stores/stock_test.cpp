#include "fixture.h"
#include "platform/ui/look.h"
#include "screen/dialogs/import.h"
#include "subjects/launchers.h"
#include "support/chain.h"
#include "support/file_server.h"
#include "support/narrowing.h"
#include "support/workbook.h"

#include <QCheckBox>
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
            for (const Qt::Key key : {Qt::Key_Escape, Qt::Key_Return, Qt::Key_Enter})
                QTest::keyClick(&editor, key); // it stays, and saves nothing
            EXPECT_TRUE(test::find(editor, "EditStoreName")->property("readOnly").toBool()) << "its own";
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
        command(Tool::New);
        EXPECT_EQ(said(), "");
        return screen->grid().currentRow()->text("voucher");
    }
    void goTo(void (*list)(), const QString& voucher)
    {
        open(list);
        screen->grid().goTo(lineOf(*screen, first, voucher, "voucher"));
    }
    // Returns what the editor showed at first.
    QString receive(const QString& order, const QString& leeks, const char* button = "BtnInsert",
                    int daysAgo = 0)
    {
        QStringList shown;
        goTo(ShowStockInMasterForm, order);
        test::inNextDialog([&](QWidget& editor) {
            for (const char* box : {"EditOrderDT", "EditOrderCD", "EditStockInCD", "EditBigo"})
                shown += test::find<QLineEdit>(editor, box)->text();
            auto* day = test::find<QDateEdit>(editor, "EditInDT");
            shown += day->date().toString(Qt::ISODate);
            shown = {shown.join(' '), table(editor, work)};
            day->setDate(QDate::currentDate().addDays(-daysAgo));
            test::type(editor, "EditBigo", leeks + " 도착\n"); // Enter saves nothing yet
            test::typeCell(editor, work, 0, "work_quamtity", leeks);
            EXPECT_EQ(press("BtnSave", &editor), "");
        });
        press(button);
        return shown.join('\n');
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
    // What has moved the stock of 대파.
    QString history(const QString& voucher) const
    {
        return ask(
            "select string_agg(concat(mana_division, mana_rev_quamtity::integer), ' ' order by mana_cd) from "
            "erp_material_management where store_idx = :store and mana_mat_cd = '0001' and mana_bigo like '" +
            voucher.toUtf8() + "%'");
    }
    QString missing(const QString& order) const
    {
        return ask("select string_agg(concat(yet_state, yet_c_quamtity::integer), ' ') from "
                   "erp_yet_stockin_client where yet_or_statement_cd = '" +
                   order.toUtf8() + "'");
    }
    QString workbook(const QList<QStringList>& lines) const
    {
        return test::writeWorkbook(folder.filePath("sheet.xlsx"), lines);
    }

    QTemporaryDir folder;
};

} // namespace

TEST_F(Purchases, AShortReceiptIsBookedAndTakenBackWithWhatCameLate)
{
    const auto arrivals = [&] {
        return ask("select string_agg(concat(current_date - base_day, ':', ipgo_qty::integer), ' ' order by "
                   "base_day) from erp_material_day_sum where store_idx = :store and mat_in_cd = '0001' and "
                   "ipgo_qty <> 0");
    };
    const QString before = arrivals();
    const int leeks = stock("대파"), tofu = stock("두부");
    ask("insert into erp_order_work_client (or_work_cd, store_idx, or_c_cd, or_c_mat_cd, or_c_cost, "
        "or_c_quamtity, or_c_money, or_c_sum) "
        "values ('another editor', :store, 9, '0002', 7, 1, 7, 7) returning 1");
    const QString order = enter(ShowOrderInMasterForm, "새벽", {{"대파", "2"}, {"두부", "3"}, {"대파", "3"}});
    ask("update erp_material_input set mat_in_purchase_unit = '02' where store_idx = :store returning 1"); // from now on
    EXPECT_EQ(test::column(*screen, second, "total"), (QStringList{"17,500.00", "5,400.00"}));
    EXPECT_EQ(stock("대파"), leeks);
    EXPECT_EQ(ask("select count(*) from erp_material_cost_input where mc_mat_pu_cost = 7"), "0")
        << "typed in another editor";

    EXPECT_EQ(receive(order, "3", "BtnInsert", 2), day(0) + ' ' + order + "   " + day(0) + R"(
1|대파|1개|개|3,500.00|5.0|5.0|17,500.00|0.00|17,500.00|13.0
2|두부|1개|개|1,800.00|3.0|3.0|5,400.00|0.00|5,400.00|17.0
|||||||22,900.00|0.00|22,900.00|)");
    receive(order, "5", "BtnEdit");
    EXPECT_EQ(missing(order), "");
    receive(order, "3", "BtnEdit", 2);
    ask("update erp_yet_stockin_client set yet_create_date = '" + day(1).toUtf8() +
        "' where yet_or_statement_cd = '" + order.toUtf8() + "' returning 1");
    EXPECT_EQ(receive(order, "4", "BtnEdit", 3),
              day(2) + ' ' + order + ' ' + order + " 3 도착 " + day(2) + R"(
1|대파|1개|개|3,500.00|5.0|3.0|10,500.00|0.00|10,500.00|16.0
2|두부|1개|개|1,800.00|3.0|3.0|5,400.00|0.00|5,400.00|20.0
|||||||15,900.00|0.00|15,900.00|)");
    EXPECT_EQ(arrivals(), before + " 3:4");
    EXPECT_EQ(stored("erp_stockin_master", order), "(V,0001," + day(3) + ",19400,0,19400,V,\"4 도착\")");
    EXPECT_EQ(stored("erp_stockin_client", order),
              "(V,1,0001,1개,01,3500,4,14000,0,14000,V) (V,2,0003,1개,01,1800,3,5400,0,5400,V)");
    EXPECT_EQ(stored("erp_yet_stockin_client", order),
              QString("(V,1,0001,1개,01,3500,1,3500,0,3500,V,,,,,,미입고등록,0001,%1,%2,%3)")
                  .arg(day(0), day(3), day(1)));
    EXPECT_EQ(press("BtnInsert"), "입고등록된 발주전표 입니다! 수정작업을 하여 주십시요!");
    EXPECT_EQ(leeksEverywhere(), QList<int>(4, leeks + 4));
    EXPECT_EQ(stock("두부"), tofu + 3);
    EXPECT_EQ(missing(order), "미입고등록1");

    open(ShowYetStockInForm);
    screen->hide();
    ask("update erp_yet_stockin_client set yet_c_money = 77 where yet_or_statement_cd = '" + order.toUtf8() +
        "' returning 1");
    screen->show(); // coming back from another window
    ASSERT_TRUE(screen->grid().goTo({{"yet_statement_cd", order}}));
    EXPECT_EQ(line(*screen, first, screen->grid().currentLine()),
              day(0) + "|새벽시장 채소|대파|미입고등록|1.0||77.00|0.00|3,500.00|" + day(3) + "|1|면세");
    test::typeCell(*screen, first, screen->grid().currentLine(), "yet_new_c_quamtity", "1");
    ASSERT_TRUE(screen->grid().goTo({{"yet_statement_cd", order}}));
    EXPECT_EQ(press("BtnEdit"), "");
    EXPECT_EQ(press("BtnRetern"), "미입고등록 상태만 반송이 가능합니다.");
    EXPECT_TRUE(screen->grid().hasFocus()); // Enter books no other line
    receive(order, "4", "BtnEdit");
    ask("call move_store_material(:store, '0001', current_date, received => -1)"); // it came yesterday
    ask("call move_store_material(:store, '0001', current_date - 1, received => 1)");
    ask("update erp_material_management set mana_date = current_date - 1 where mana_division = '미입고등록' "
        "returning 1");
    EXPECT_EQ(stock("대파"), leeks + 5);
    EXPECT_EQ(missing(order), "입고완료1");
    open(ShowOrderAndStockSearchForm);
    ASSERT_TRUE(screen->grid().goTo({{"or_statement_cd", order}}));
    EXPECT_EQ(test::cell(*screen, first, screen->grid().currentLine(), "total_in_sum"), "17,500.00");

    goTo(ShowOrderInMasterForm, order);
    command(Tool::Delete);
    command(Tool::Save);
    EXPECT_EQ(said(),
              "입고완료된 발주입력은 삭제 할 수 없습니다!|입고완료된 발주입력은 수정 할 수 없습니다!");
    goTo(ShowStockInMasterForm, order);
    command(Tool::Delete);
    EXPECT_EQ(said(), "경고 : " + order + " 입고전표를 삭제하시겠습니까?");
    EXPECT_EQ(leeksEverywhere(), QList<int>(4, leeks));
    EXPECT_EQ(arrivals(), before);
    EXPECT_EQ(history(order), "자재입고3 자재삭제-3 자재수정5 자재삭제-5 자재수정3 자재삭제-3 자재수정4 "
                              "미입고등록1 자재삭제-4 자재수정4 자재삭제-4 자재삭제-1");
    EXPECT_EQ(missing(order), "");
    goTo(ShowOrderInMasterForm, order);
    command(Tool::Delete);
    EXPECT_EQ(said(), "경고 : " + order + " 발주전표를 삭제하시겠습니까?");
    EXPECT_FALSE(test::column(*screen, first, "voucher").contains(order));
    EXPECT_EQ(ask("select count(*) from (select or_statement_cd from erp_order_in_client union all select "
                  "st_statement_cd from erp_stockin_client union all select st_statement_cd from "
                  "erp_stockin_master) left_over where or_statement_cd = '" +
                  order.toUtf8() + "'"),
              "0");
}

TEST_F(Purchases, WhatIsSentBackInsteadOfComingIsNotBooked)
{
    const QString order = enter(ShowOrderInMasterForm, "새벽", {{"대파", "5"}});
    receive(order, "0"); // nothing came
    const int leeks = stock("대파");
    // Others that differ in one part of their key.
    ask(R"(insert into erp_yet_stockin_client
           select (jsonb_populate_record(y, '{"yet_or_statement_cd": "OTHER"}' || k.part)).* from erp_yet_stockin_client y,
                  (values ('{"store_idx": "OTHER"}'::jsonb), ('{"yet_statement_cd": "OTHER"}'), ('{"yet_c_cd": 2}'),
                          ('{"yet_c_mat_cd": "0002"}')) k (part)
           where yet_or_statement_cd = ')" +
        order.toUtf8() + "'");
    open(ShowYetStockInForm);
    const auto goToLine = [&] {
        return screen->grid().goTo(
            {{"yet_statement_cd", order}, {"yet_c_cd", "1"}, {"yet_c_mat_cd", "0001"}});
    };
    ASSERT_TRUE(goToLine());
    test::typeCell(*screen, first, screen->grid().currentLine(), "yet_new_c_quamtity", "4");
    for (const char* told : {"", "미입고등록 상태만 반송이 가능합니다."}) {
        ASSERT_TRUE(goToLine());
        EXPECT_EQ(press("BtnRetern"), told);
    }
    EXPECT_EQ(ask("select count(*) from erp_yet_stockin_client where yet_or_statement_cd = 'OTHER' and "
                  "yet_state = '미입고등록' and yet_new_c_quamtity is null"),
              "4");
    EXPECT_EQ(press("BtnEdit"), "미입고등록 상태만 입고등록이 가능합니다.");
    ask("update erp_yet_stockin_client set yet_state = '반송완료' where yet_or_statement_cd = 'OTHER' "
        "returning 1"); // by a colleague
    ASSERT_TRUE(screen->grid().goTo({{"yet_statement_cd", order}, {"yet_c_cd", "2"}}));
    test::typeCell(*screen, first, screen->grid().currentLine(), "yet_new_c_quamtity", "4");
    EXPECT_EQ(said(), "수정작업이 실패하였습니다.");
    EXPECT_EQ(missing(order), "반송완료5");
    EXPECT_EQ(stock("대파"), leeks);
    receive(order, "2", "BtnEdit");
    EXPECT_EQ(missing(order), "반송완료5") << "it is settled";
    EXPECT_EQ(stock("대파"), leeks + 2);
}

// A purchase with figures of its own everywhere. 강남역점 has one under the same keys.
TEST_F(Purchases, EachListShowsItsFiguresWithinBothPeriods)
{
    test::asMaker(R"(
        create temp table shop as select store_idx from directory.ecm_store_info where store_nm in ('강남점', '강남역점');
        insert into erp_order_in_master (store_idx, or_statement_cd, or_m_com_cd, or_m_date, or_m_in_date, or_m_state, or_m_money,
                                         or_m_tax, or_m_sum, or_m_sale_money, or_m_sale_tax, or_m_sale_sum, or_m_bigo)
        select store_idx, voucher, supplier, '2020-03-01 22:00', '2020-03-05', state, money, 12, 13, 14, 15, 16, '뒷문'
        from shop, (values ('T0', '0001', '발주완료', 10), ('T1', '0003', '입고완료', 11)) o (voucher, supplier, state, money);
        insert into erp_order_in_client (store_idx, or_statement_cd, or_c_cd, or_c_mat_cd, or_c_standard, or_c_unit, or_c_cost,
                                         or_c_quamtity, or_c_money, or_c_tax, or_c_sum, or_c_sale_money, or_c_sale_tax,
                                         or_c_sale_sum, or_c_sale_cost)
        select store_idx, voucher, n, material, '상자', '02', 21, 22, 23, 24, 25, 26, 27, 28, price
        from shop, (values ('T1', 1, '0101', 2200), ('T1', 2, '0003', 0), ('T0', 1, '0002', 0)) l (voucher, n, material, price);
        insert into erp_stockin_master (store_idx, st_statement_cd, st_or_statement_cd, st_m_com_cd, st_m_date, st_m_money,
                                        st_m_tax, st_m_sum)
        select store_idx, 'T1', 'T1', '0003', '2020-03-05', 31, 32, 33 from shop;
        insert into erp_stockin_client (store_idx, st_statement_cd, st_or_statement_cd, st_c_cd, st_c_mat_cd, st_c_cost,
                                        st_c_quamtity, st_c_money, st_c_tax, st_c_sum)
        select store_idx, 'T1', 'T1', n, material, 41, 10, 42, 43, 44 from shop, (values (1, '0101'), (2, '0003')) l (n, material);
        insert into erp_yet_stockin_client (store_idx, yet_statement_cd, yet_or_statement_cd, yet_c_cd, yet_c_mat_cd, yet_m_com_cd,
                                            yet_c_quamtity, yet_c_money, yet_c_tax, yet_c_sum, yet_new_c_quamtity, yet_new_c_money,
                                            yet_new_c_tax, yet_new_c_sum, yet_state, yet_m_in_date, yet_m_date, yet_create_date)
        select store_idx, 'T1', 'T1', n, material, '0003', 12, 51, 52, 53, 5, 100, 200, 300, state, '2020-02-28', '2020-03-01', '2020-03-05'
        from shop, (values (1, '0101', '입고완료'), (2, '0003', '미입고등록')) l (n, material, state);
        insert into erp_return_in_master (store_idx, re_statement_cd, re_m_com_cd, re_m_date, re_m_state, re_m_money, re_m_tax,
                                          re_m_sum, re_m_sale_money, re_m_sale_tax, re_m_sale_sum, re_m_bigo)
        select store_idx, 'T2', '0001', '2020-03-01', '반품확정', 61, 62, 63, 64, 65, 66, '시든 잎' from shop;
        insert into erp_return_in_client (store_idx, re_statement_cd, re_c_cd, re_c_mat_cd, re_c_standard, re_c_unit, re_c_cost,
                                          re_c_quamtity, re_c_money, re_c_tax, re_c_sum)
        select store_idx, 'T2', 1, '0001', '단', '02', 71, 72, 73, 74, 75 from shop;
        update erp_material set mat_quamtity = 80 + right(mat_cd, 1)::integer)");
    const std::tuple<void (*)(), int, const char*, QString> lists[]{
        {ShowOrderInMasterForm, 1, "",
         R"(T1|2020-03-01|한강주류|2020-03-05|입고완료|11.00|12.00|13.00|14|15|16|뒷문
T0|2020-03-01|새벽시장 채소|2020-03-05|발주완료|10.00|12.00|13.00|14|15|16|뒷문
|||||21.00|24.00|26.00||||

2|두부|상자|박스|21.00|22.0|23.00|24.00|25.00|26|27|28|83.0
1|소주|상자|박스|21.00|22.0|23.00|24.00|25.00|26|27|28|81.0)"},
        {ShowStockInMasterForm, 1, "매장_자재_입고등록",
         R"(T1|2020-03-01|한강주류|2020-03-05|입고완료|11.00|12.00|13.00|31.00|32.00|33.00|14|15|16|뒷문
T0|2020-03-01|새벽시장 채소|2020-03-05|발주완료|10.00|12.00|13.00||||14|15|16|뒷문
|||||21.00|24.00|26.00|31.00|32.00|33.00|28|30|32|

1|소주|상자|박스|21.00|22.0|23.00|24.00|25.00|26|27|28|81.0
2|두부|상자|박스|21.00|22.0|23.00|24.00|25.00|26|27|28|83.0)"},
        {ShowReturnInMasterForm, 1, "매장_자재_반품발주",
         R"(T2|2020-03-01|새벽시장 채소|반품확정|61.00|62.00|63.00|64|65|66|시든 잎
||||61.00|62.00|63.00||||

1|대파|단|박스|71.00|72.0|73.00|74.00|75.00|81.0)"},
        {ShowYetStockInForm, 1, "",
         R"(2020-02-28|한강주류|두부|미입고등록|12.0|5.0|51.00|52.00|53.00|2020-03-01|2|면세
2020-02-28|한강주류|소주|입고완료|12.0|5.0|51.00|52.00|53.00|2020-03-01|1|부가세포함
||||||102.00|104.00|106.00|||)"},
        // Only what has been booked has come late.
        {ShowOrderAndStockSearchForm, 1, "발주대비입고현황",
         R"(새벽시장 채소|애호박|1개|박스|2020-03-01|22.0|23.00|24.00|25.00||0.0|0.00|0.00|0.00|22.0
한강주류|소주|1병|박스|2020-03-01|22.0|23.00|24.00|25.00|2020-03-05|15.0|142.00|243.00|344.00|7.0
한강주류|두부|1개|박스|2020-03-01|22.0|23.00|24.00|25.00|2020-03-05|10.0|42.00|43.00|44.00|12.0)"},
        {ShowCompanyAndStockSearchForm, 5, "거래처별 매입현황_강남점",
         R"(한강주류|식재료|두부|1개|10.0|41.00|42.00|43.00|44.00||||||
한강주류|주류·음료|소주|1병|10.0|41.00|42.00|43.00|44.00|2,200.00|20,000.00|2,000.00|22,000.00|21,956.00|99.80 %
합 계||||20.0|82.00|84.00|86.00|88.00|2,200.00|20,000.00|2,000.00|22,000.00|21,956.00|99.80 %
||||20.0|82.00|84.00|86.00|88.00|2,200.00|20,000.00|2,000.00|22,000.00|21,956.00|99.80 %)"}};
    for (const auto& [show, day, exported, shown] : lists) {
        open(show);
        SCOPED_TRACE(screen->objectName().toStdString());
        const auto periods = screen->findChildren<PeriodFilter*>();
        const QDate today = QDate::currentDate();
        EXPECT_EQ(periods.last()->from(),
                  day == 5 ? QDate(today.year(), today.month(), 1) : today.addDays(-7));
        EXPECT_EQ(periods.last()->to(), day == 5 ? today.addDays(today.daysInMonth() - today.day()) : today);
        if (screen->findChild<QComboBox*>("EditStateSh")) {
            EXPECT_EQ(choices(*screen, "EditStateSh"),
                      show == ShowYetStockInForm       ? "미입고등록 반송완료 입고완료"
                      : show == ShowReturnInMasterForm ? "반품준비 반품확정"
                                                       : "발주완료 입고완료");
        }
        // By so many days beside those of the purchase.
        const auto search = [&](int first, int second) {
            const QDate days[]{QDate(2020, 3, day).addDays(first), QDate(2020, 3, 5).addDays(second)};
            for (int i = 0; i < periods.size(); ++i)
                periods[i]->setPeriod(days[i], days[i]);
            screen->search();
            return screen->grid().lineCount();
        };
        const auto expectWithout = [&](const char* period) {
            press(period);
            screen->search();
            EXPECT_GT(screen->grid().lineCount(), 0) << period;
            press(period);
        };
        for (const int aside : {1, -1}) {
            EXPECT_EQ(search(aside, 0), 0);
            for (const char* button : {"BtnInsert", "BtnEdit", "BtnDec", "BtnCen", "BtnRetern"})
                if (screen->findChild<QWidget*>(button)) {
                    EXPECT_EQ(press(button), "") << button;
                }
            EXPECT_EQ(search(0, aside) > 0, periods.size() == 1);
        }
        if (periods.size() > 1) expectWithout("MINDateBox");
        search(1, 0);
        if (show != ShowYetStockInForm) command(Tool::Excel);
        EXPECT_EQ(said(), show == ShowOrderInMasterForm ? "엑셀전환 할 자료가 없습니다." : "");
        if (show != ShowOrderAndStockSearchForm && show != ShowCompanyAndStockSearchForm)
            expectWithout("MDate_Box");
        search(0, 0);
        command(Tool::Refresh);
        QStringList tables;
        for (const List& list : screen->report().lists)
            tables += table(*screen, list.name);
        EXPECT_EQ(tables.join("\n\n"), shown);
        if (show != ShowYetStockInForm) command(Tool::Excel);
        EXPECT_EQ(said().section('/', -1).section('(', 0, 0), exported);
    }
}

TEST_F(Purchases, TaxIsSplitOffAndOnlySavedOrdersSetPrices)
{
    ask("update erp_material_input set mat_in_tax_division = mat_in_tax_division || ' ' where store_idx = "
        ":store returning 1"); // as others write it
    const auto price = [&] {
        return ask(
            "select string_agg(mc_mat_pu_cost::integer::text, ' ' order by mc_acc_cd) from "
            "erp_material_cost_input where store_idx = :store and mc_mat_cd = '0004' and mc_com_cd = '0002'");
    };
    const QString order = enter(ShowOrderInMasterForm, "한길", {{"주방세제", "1"}, {"주방세제", "1"}});
    EXPECT_EQ(line(*screen, first, screen->grid().currentLine()),
              order + '|' + day(0) + "|한길주방|" + day(0) + "|발주완료|18,000.00|1,800.00|19,800.00|0|0|0|");
    receive(order, "1", "BtnInsert", 1);
    EXPECT_EQ(line(*screen, first, screen->grid().currentLine()),
              order + '|' + day(0) + "|한길주방|" + day(1) +
                  "|입고완료|18,000.00|1,800.00|19,800.00|9,000.00|900.00|9,900.00|0|0|0|");
    EXPECT_TRUE(receive(order, "1", "BtnEdit", 1).contains("|2.0|1.0|9,000.00|900.00|9,900.00|"));
    open(ShowYetStockInForm);
    ASSERT_TRUE(screen->grid().goTo({{"yet_statement_cd", order}}));
    EXPECT_EQ(line(*screen, first, screen->grid().currentLine()),
              day(0) + "|한길주방|주방세제|미입고등록|1.0||9,000.00|900.00|9,900.00|" + day(1) +
                  "|1|부가세포함");

    test::typeCell(*screen, first, screen->grid().currentLine(), "yet_new_c_quamtity", "1");
    press("BtnEdit");
    open(ShowOrderAndStockSearchForm);
    ASSERT_TRUE(screen->grid().goTo({{"or_statement_cd", order}}));
    EXPECT_EQ(line(*screen, first, screen->grid().currentLine()),
              "한길주방|주방세제|1개|개|" + day(0) + "|2.0|18,000.00|1,800.00|19,800.00|" + day(1) +
                  "|2.0|18,000.00|1,800.00|19,800.00|0.0");

    enter(ShowOrderInMasterForm, "한길", {{"주방세제", "1", "100"}}, "BtnCancel");
    enter(ShowReturnInMasterForm, "한길", {{"주방세제", "1", "220"}});
    for (const char* grid : {first, second})
        for (const auto& [field, amount] :
             {std::pair("money", "200.00"), {"tax", "20.00"}, {"total", "220.00"}})
            EXPECT_EQ(test::cell(*screen, grid, test::gridOf(*screen, grid).currentLine(), field), amount);
    EXPECT_EQ(price(), "9800 9900");
    enter(ShowOrderInMasterForm, "한길", {{"주방세제", "1", "300"}});
    EXPECT_EQ(price(), "9800 9900 300");
    // A receipt's price is recorded once, whatever is on offer when it is changed.
    const QString dearer = screen->grid().currentRow()->text("voucher");
    for (const auto& [button, cost] : {std::pair("BtnInsert", "310"), {"BtnEdit", ""}}) {
        goTo(ShowStockInMasterForm, dearer);
        test::inNextDialog([&](QWidget& editor) {
            if (*cost) {
                test::typeCell(editor, work, 0, "or_c_cost", "310.5");
                EXPECT_EQ(said(), "숫자를 확인해주십시오.");
                test::typeCell(editor, work, 0, "or_c_cost", cost);
            }
            EXPECT_EQ(press("BtnSave", &editor), "");
        });
        press(button);
        if (*cost) enter(ShowOrderInMasterForm, "한길", {{"주방세제", "1", "400"}});
    }
    EXPECT_EQ(price(), "9800 9900 300 310 400");
    EXPECT_EQ(ask("select p::text from erp_material_cost_input p where store_idx = :store and mc_mat_pu_cost "
                  "= 310"),
              "(" + store + ",13,0004,0002,4,310," + day(0) + ",Y)");
    goTo(ShowStockInMasterForm, dearer);
    EXPECT_EQ(test::cell(*screen, first, screen->grid().currentLine(), "st_m_sum"), "310.00");
    EXPECT_EQ(ask("select count(*) from erp_order_work_client"), "0");
}

TEST_F(Purchases, HeadOfficeChoosesStoreAndSupplierUntilThereIsALine)
{
    ask("update erp_material_input set mat_in_purchase_money = 1234, mat_in_weight_unit = '02' where "
        "store_idx = :store returning 1");
    ask("update erp_material_input set mat_in_use_yn = 'N' where store_idx = :store and mat_in_name = '두부' "
        "returning 1");
    // Prices that are no longer used are still agreed.
    ask("update erp_material_cost_input set mc_in_use_yn = 'N' where store_idx = :store returning 1");
    ask("insert into erp_order_work_client (or_work_cd, store_idx, or_c_cd, or_c_mat_cd, or_c_quamtity) "
        "values ('another editor', :store, 1, '0001', 1) returning 1");
    classifyDrinks();
    addUnlisted("mat_in_purchase_unit");
    addUnlisted("mat_in_tax_division");
    become("HEAD");
    open(ShowOrderInMasterForm);
    test::inNextDialog([&](QWidget& editor) {
        EXPECT_NE(test::find<QComboBox>(editor, "OptionBrand")->currentText(), "");
        EXPECT_EQ(press("BtnInsert", &editor), "매장을 선택하여 주십시요!");
        EXPECT_TRUE(test::find(editor, "EditStoreName")->hasFocus());
        EXPECT_EQ(press("BtnComSearch", &editor), "매장을 먼저 선택해주십시오.");
        test::type(editor, "EditStoreName", "강남점\n");
        EXPECT_TRUE(test::find(editor, "EditComName")->hasFocus());
        test::type(editor, "EditComName", "한길");
        press("BtnComSearch", &editor); // by what was typed
        EXPECT_EQ(test::find<QLineEdit>(editor, "EditComName")->text(), "한길주방");
        test::type(editor, "EditComName", "한강");
        EXPECT_EQ(press("BtnInsert", &editor), "거래처를 선택하여 주십시요!") << "no longer that one";
        test::type(editor, "EditComName", "한길\n");
        test::inNextDialog(
            [](QWidget& all) { EXPECT_EQ(test::gridOf(all, "GridLargeGroup").lineCount(), 3); });
        press("BtnComSearch", &editor); // another one
        test::inNextDialog([&](QWidget& picker) {
            expectLeft(picker, "BtnSearch", first,
                       {{"EditBCD_Search", "S10001", "대파"},
                        {"EditProdNMSh", "행", "행주"},
                        {"EditLargeGroupSh", "주류·음료", "병맥주 사이다 소주"},
                        {"EditMiddleGroupSh", "병제품", "사이다 소주"},
                        {"EditSmallGroupSh", "냉장", "소주"},
                        {"EditLargeGroupSh", "선택", "대파 병맥주 사이다 소주 애호박 주방세제 행주"},
                        {"EditUseSearch", "N", "두부"}});
            test::choose(picker, "EditUseSearch", "Y");
            press("BtnSearch", &picker);
            test::workBeside("erp_material_input_temp", "group_idx", "qty");
            test::typeCell(picker, first, 0, "qty", "1");
            test::typeCell(picker, first, lineOf(picker, first, "주방세제"), "qty", "2");
            EXPECT_EQ(
                ask("select count(*) from erp_material_input_temp where group_idx = 'colleague' and qty "
                    "<> 99"),
                "0");
            EXPECT_EQ(line(picker, first, 0),
                      "0001|대파|1개|1|개|1|1,234.00|1,234.00|0.00|1,234.00|7,000|면세|0001|S10001|" +
                          day(240) + "|사용");
            EXPECT_EQ(line(picker, first, lineOf(picker, first, "주방세제")),
                      "0004|주방세제|1개|2|개|1|9,900.00|18,000.00|1,800.00|19,800.00|19,800|부가세포함|0004|"
                      "S10004|" +
                          day(240) + "|사용");
            EXPECT_EQ(test::find<QLabel>(picker, "LabelTotals")
                          ->text()
                          .remove(" &nbsp;")
                          .remove("<b>")
                          .remove("</b>"),
                      "수량 합계 3.00 금액 합계 19,234.00 부가세 합계 1,800.00 전체 합계 21,034.00");
            press("BtnOK", &picker);
            EXPECT_TRUE(picker.close());
        });
        const auto enabled = [&] {
            QString boxes;
            for (const char* box :
                 {"OptionBrand", "EditStoreName", "BtnStoreSearch", "EditComName", "BtnComSearch"})
                boxes += test::find(editor, box)->isEnabled() &&
                                 !test::find(editor, box)->property("readOnly").toBool()
                             ? '1'
                             : '0';
            return boxes;
        };
        EXPECT_EQ(enabled(), "11111");
        press("BtnInsert", &editor);
        EXPECT_EQ(enabled(), "00000");
        messages.answers = {2};
        EXPECT_FALSE(editor.close());
        EXPECT_EQ(said(), "변경된 사항을 저장하지 않았습니다. 그래도 종료할까요?");
        EXPECT_EQ(table(editor, work), R"(1|대파|1개|개|1,234.00|1|1,234.00|0.00|1,234.00|13
2|주방세제|1개|개|9,900.00|2|18,000.00|1,800.00|19,800.00|17
||||||19,234.00|1,800.00|21,034.00|)");
        messages.answers = {0};
        for (const QStringList& left : {QStringList{"대파", "주방세제"}, {"주방세제"}}) {
            EXPECT_EQ(press("BtnDel", &editor), "삭제하시겠습니까?");
            EXPECT_EQ(test::column(editor, work, "mat_in_name"), left);
        }
        EXPECT_EQ(press("BtnDel", &editor), "삭제하시겠습니까?");
        EXPECT_EQ(ask("select count(*) from erp_order_work_client"), "1") << "in another editor";
        EXPECT_EQ(enabled(), "11111");
        test::type(editor, "EditStoreName", "강남역점\n");
        EXPECT_EQ(test::find<QLineEdit>(editor, "EditComName")->text(), "") << "it was another store's";
        test::choose(editor, "OptionBrand", test::find<QComboBox>(editor, "OptionBrand")->itemText(1));
        EXPECT_EQ(test::find<QLineEdit>(editor, "EditStoreName")->text(), "") << "it was another brand's";
    });
    command(Tool::New);
    test::type(*screen, "OptionStore", "강남점\n");
    test::type(*screen, "OptionCom", "한길\n");
    test::inNextDialog([&](QWidget& editor) {
        EXPECT_EQ(test::find<QComboBox>(editor, "OptionBrand")->currentText() +
                      test::find<QLineEdit>(editor, "EditStoreName")->text() +
                      test::find<QLineEdit>(editor, "EditComName")->text(),
                  "누리봄밥상강남점한길주방");
    });
    command(Tool::New);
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
        test::type(*screen, "OptionStore", "강남점\n");
        test::type(*screen, "OptionCom", "강주\n");
        EXPECT_EQ(test::find<QLineEdit>(*screen, "OptionCom")->text(), "한강주류");
        screen->search();
        QSet<QString> suppliers;
        for (const db::Row& row : screen->grid().model().rows())
            suppliers += row.text("com_in_name");
        EXPECT_EQ(suppliers, QSet<QString>{"한강주류"});
        test::type(*screen, "OptionStore", "강남역점\n");
        EXPECT_EQ(test::find<QLineEdit>(*screen, "OptionCom")->text(), "");
        test::type(*screen, "OptionCom", "강주");
        test::type(*screen, "OptionStore", "강남점\n");
        EXPECT_EQ(test::find<QLineEdit>(*screen, "OptionCom")->text(), "강주") << "each store has its own";
    }
}

TEST_F(Purchases, AReturnCountsOnceOnItsDay)
{
    const int before = stock("대파");
    const QString voucher = enter(ShowReturnInMasterForm, "새벽", {{"대파", "2"}});
    ask("update erp_return_in_master set re_m_state = '반품확정' where re_statement_cd = '" +
        voucher.toUtf8() + "' returning 1"); // by a colleague
    EXPECT_EQ(press("BtnDec"), "반품준비 상태가 아닙니다.");
    EXPECT_EQ(test::cell(*screen, first, screen->grid().currentLine(), "stage"), "반품확정");
    press("BtnCen");
    EXPECT_EQ(press("BtnDec"), "반품확정을 하시겠습니까?");
    EXPECT_EQ(press("BtnDec"), "반품준비 상태가 아닙니다.");
    command(Tool::Save);
    command(Tool::Delete);
    EXPECT_EQ(said(), "반품확정된 반품등록은 수정할수 없습니다! 전표취소 후 수정하여 주십시요!|"
                      "반품확정된 반품등록은 삭제할수 없습니다! 전표취소 후 삭제하여 주십시요!");
    EXPECT_EQ(stock("대파"), before - 2);
    test::choose(*screen, "EditStateSh", "반품확정");
    screen->search();
    EXPECT_EQ(press("BtnCen"), "반품취소을 하시겠습니까?|전표취소 작업이 완료되었습니다.");
    test::choose(*screen, "EditStateSh", "선택");
    screen->search();

    for (const char* remark : {"", "시든 잎"}) {
        test::inNextDialog([&](QWidget& editor) {
            EXPECT_EQ(test::find<QComboBox>(editor, "OptionBrand")->currentText() +
                          test::find<QLineEdit>(editor, "EditStoreName")->text() +
                          test::find<QLineEdit>(editor, "EditComName")->text(),
                      "누리봄밥상강남점새벽시장 채소");
            EXPECT_EQ(test::find<QLineEdit>(editor, "EditBigo")->text(), remark);
            EXPECT_EQ(test::find<QDateEdit>(editor, "EditInDT")->date().toString(Qt::ISODate),
                      day(*remark ? 3 : 0));
            test::type(editor, "EditBigo", "시든 잎");
            test::find<QDateEdit>(editor, "EditInDT")->setDate(QDate::currentDate().addDays(-3));
            test::workBeside("erp_order_work_client", "or_work_cd", "or_c_quamtity");
            test::typeCell(editor, work, 0, "or_c_cost", "1\b"); // emptied
            EXPECT_EQ(test::cell(editor, work, 0, "or_c_money"), "0.00");
            test::typeCell(editor, work, 0, "or_c_cost", "3500");
            test::typeCell(editor, work, 0, "or_c_quamtity", "3");
            EXPECT_EQ(ask("select string_agg(concat(or_c_quamtity, ' ', or_c_cost), '') from "
                          "erp_order_work_client where or_work_cd = 'colleague'"),
                      "99 3500");
            ask("delete from erp_order_work_client where or_work_cd = 'colleague' returning 1");
            const QByteArray confirm =
                "update erp_return_in_master set re_m_state = '%' where re_statement_cd = '" +
                voucher.toUtf8() + "' returning 1";
            ask(QByteArray(confirm).replace('%', "반품확정"));
            EXPECT_EQ(press("BtnInsert", &editor) + press("BtnDel", &editor) + press("BtnSave", &editor),
                      "발주완료된 전표만 등록이 가능합니다.발주완료된 전표만 삭제가 가능합니다.발주완료된 "
                      "전표만 저장이 가능합니다.");
            ask(QByteArray(confirm).replace('%', "반품준비"));
            EXPECT_EQ(press("BtnSave", &editor), "");
        });
        command(Tool::Save);
    }
    EXPECT_EQ(line(*screen, first, screen->grid().currentLine()),
              voucher + '|' + day(3) + "|새벽시장 채소|반품준비|10,500.00|0.00|10,500.00|0|0|0|시든 잎");
    EXPECT_EQ(ask("select string_agg(concat(current_date - base_day, ':', return_qty::integer), ' ') from "
                  "erp_material_day_sum where store_idx = :store and mat_in_cd = '0001' and return_qty <> 0"),
              "3:3");
    EXPECT_EQ(stored("erp_return_in_client", voucher), "(V,1,0001,1개,01,3500,3,10500,0,10500,,,,)");
    command(Tool::Delete);
    EXPECT_EQ(said(), "경고 : " + voucher + " 반품전표를 삭제하시겠습니까?");
    EXPECT_EQ(stored("erp_return_in_client", voucher), "");
    EXPECT_EQ(history(voucher), "반품입고-2 반품삭제2 반품수정-3 반품삭제3 반품수정-3 반품삭제3");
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

    receive(order, "5", "BtnEdit");
    test::inNextDialog([&](QWidget& editor) {
        ask("update erp_order_in_master set or_m_state = '발주완료' where or_statement_cd = '" +
            order.toUtf8() + "' returning 1");
        EXPECT_EQ(press("BtnSave", &editor), "입고등록이 안된 발주전표 입니다! 입고등록을 하여 주십시요!");
    });
    press("BtnEdit");
    const QByteArray version = "select store_purchase_version(:store, '" + order.toUtf8() + "')";
    for (const char* change :
         {"order_in_master set or_m_bigo = 'x' where or",
          "order_in_master set or_m_in_date = '2020-01-01' where or",
          "order_in_client set or_c_cost = 1 where or", "order_in_client set or_c_mat_cd = '0002' where or",
          "stockin_master set st_m_bigo = 'x' where st", "stockin_client set st_c_cost = 1 where st",
          "stockin_client set st_c_quamtity = 1 where st"}) {
        const QString seen = ask(version);
        ask("update erp_" + QByteArray(change) + "_statement_cd = '" + order.toUtf8() + "' returning 1");
        EXPECT_NE(ask(version), seen) << change;
    }
    const QString seen = ask(version);
    ask("update erp_stockin_client set st_c_cost = 2 where store_idx = :store and st_statement_cd <> '" +
        order.toUtf8() + "' returning 1");
    EXPECT_EQ(ask(version), seen) << "another receipt";
}

TEST_F(Purchases, NothingIsDeletedThatAColleagueHasMovedMeanwhile)
{
    const QByteArray order = "update erp_order_in_master set or_m_state = '%' where or_statement_cd = '";
    const QByteArray confirm =
        "update erp_return_in_master set re_m_state = '반품확정' where re_statement_cd = '";
    for (const auto& [list, change] :
         {std::pair(&ShowOrderInMasterForm, QByteArray(order).replace('%', "입고완료")),
          {ShowReturnInMasterForm, confirm},
          {ShowStockInMasterForm, QByteArray(order).replace('%', "발주완료")}}) {
        const bool isReturn = list == ShowReturnInMasterForm;
        const QString voucher = enter(isReturn ? list : ShowOrderInMasterForm, "새벽", {{"대파", "5"}});
        if (list == ShowStockInMasterForm) receive(voucher, "5");
        const int before = stock("대파");
        {
            const test::Rival rival(
                login.database, forRival("select lock_owner(:store); " + change + voucher.toUtf8() + "'"));
            command(Tool::Delete);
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
    command(Tool::Delete);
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

    ask("insert into erp_material_class_input (store_idx, mat_class_l1_cd, mat_class_m1_cd, mat_class_s1_cd, "
        "mat_class_name) "
        "values (:store, '0001', '0002', '0000', '가공류'), (:store, '0001', '0001', '0001', '잎'), "
        "(:store, '0001', '0001', '0002', '뿌리'), (:store, '0001', '0002', '0001', '통조림') returning 1");
    const auto offered = [&](const QWidget& window) {
        QString offer;
        for (const auto& [box, choice] : {std::pair("EditLargeGroupSh", "식재료"),
                                          {"EditMiddleGroupSh", "채소류"},
                                          {"EditSmallGroupSh", "잎"}}) {
            offer += choices(window, box) + ' ';
            test::choose(window, box, choice);
        }
        return offer;
    };
    EXPECT_EQ(offered(*screen), "소모품 식재료 주류·음료 가공류 채소류 뿌리 잎 "); // by name
    open(ShowNowMaterialSearchForm);
    EXPECT_EQ(offered(*screen), "식재료 소모품 주류·음료 가공류 채소류 뿌리 잎 ");
    open(ShowMaterialCostInputForm);
    EXPECT_EQ(offered(*screen), "식재료 소모품 주류·음료 채소류 가공류 잎 뿌리 "); // by code
}

TEST_F(Purchases, OnlyTypedCountsAreBookedAgainstTheStockOfThatMoment)
{
    test::asMaker(R"(
        insert into erp_material_temp (group_idx, store_idx, mat_in_cd, mat_quamtity, mat_buffer, mat_data_change, user_set_date)
        select 'another sheet', store_idx, '0001', 0, 99, 'Y', '2020-01-01' from directory.ecm_store_info where store_nm = '강남역점')");
    open(ShowMaterialManagementForm);
    screen->search();
    const int tofu = stock("두부");
    test::workBeside("erp_material_temp", "group_idx", "mat_buffer");
    test::typeCell(*screen, first, lineOf(*screen, first, "대파"), "mat_buffer", "50");
    EXPECT_EQ(
        ask("select count(*) from erp_material_temp where group_idx = 'colleague' and mat_buffer <> 99"),
        "0");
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
    EXPECT_EQ(ask("select concat(mat_data_change, mat_buffer) from erp_material_temp where group_idx = "
                  "'another sheet'"),
              "Y99")
        << "still to be booked";
    EXPECT_TRUE(shown("대파", "history_1").endsWith("TO 50.0"));
    screen->grid().goTo(lineOf(*screen, first, "대파"));
    ask("update erp_material_management set mana_date = case mana_division when '실사재고' then current_date "
        "else "
        "'2020-03-05' end + time '09:00' where store_idx = :store returning 1");
    test::inNextDialog([&](QWidget& history) {
        EXPECT_EQ(history.findChild<PeriodFilter*>()->from(), QDate::currentDate().addDays(-2));
        EXPECT_EQ(choices(history, "EditDivision"),
                  "자재입고 자재삭제 자재수정 반품입고 반품삭제 반품수정 미입고등록 실사재고");
        EXPECT_EQ(table(history, first), "대파|실사재고|" + day(0) + " 09:00:00|20.0|50.0|30.0");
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

TEST_F(Purchases, ACountThatAgreesWithTheSheetIsBookedToo)
{
    open(ShowMaterialManagementForm);
    EXPECT_EQ(press("BtnSave"), "조회를 먼저 해야 합니다.");
    screen->filters().find<DayFilter>()->setDay(QDate::currentDate().addDays(-1));
    screen->search();
    const int counted = stock("대파");
    ask("call move_store_material(:store, '0001', current_date, received => 1000)"); // the day after
    test::typeCell(*screen, first, lineOf(*screen, first, "대파"), "mat_buffer",
                   shown("대파", "mat_buffer").remove(','));
    messages.answers = {0};
    press("BtnSave");
    EXPECT_EQ(shown("대파", "mat_data_change"), "수정") << "not yet";
    ask("call move_store_material(:store, '0001', current_date - 1, received => 2)");
    press("BtnSave");
    EXPECT_EQ(stock("대파"), counted + 1000);
    EXPECT_EQ(ask("select recalc_qty::integer from erp_material_day_sum where store_idx = :store and "
                  "mat_in_cd = '0001' and base_day = current_date - 1"),
              "-2");
    // What is booked later for the days before had been counted, and so had the sales of that day.
    ask("call move_store_material(:store, '0001', current_date - 2, received => 9, moved_in => 5, moved_out "
        "=> 2)");
    ask("call move_store_material(:store, '0001', current_date - 1, sold => 4)");
    EXPECT_EQ(stock("대파"), counted + 1000);
}

TEST_F(Purchases, AnotherStoreClosesTheCountingSheet)
{
    become("HEAD");
    open(ShowMaterialManagementForm);
    EXPECT_EQ(press("BtnHistory"), "매장을 선택해주십시오.");
    screen->search();
    EXPECT_EQ(said(), "매장을 먼저 선택해주십시오.");
    test::type(*screen, "OptionStore", "강남점\n");
    const QStringList counted = test::column(*screen, first, "mat_quamtity");
    EXPECT_NE(counted, QStringList());
    test::choose(*screen, "EditLargeGroupSh", "소모품");
    test::type(*screen, "OptionStore", "강남역점\n");
    EXPECT_NE(test::column(*screen, first, "mat_quamtity"), counted) << "its own";
    EXPECT_EQ(test::find<QComboBox>(*screen, "EditLargeGroupSh")->currentText(), "선택");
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
         {"5", "S10004", "-3"},
         {"6", "S10101", "2"},
         {"7", "NONE", "2"},
         {"8", "", "2"},
         {"9", "TWICE", "6"},
         {"10", "TWICE", "5"},
         {"11", "880", "1"}});
    ask("update erp_material_input set mat_in_barcode = 'TWICE', mat_in_use_yn = case when mat_in_cd = "
        "'0103' then 'N' else "
        "'Y' end where store_idx = :store and mat_in_cd in ('0005', '0103')");
    ask("update erp_material_input set mat_in_barcode = case store_idx when :store then '0880' else '00880' "
        "end where mat_in_cd = '0102'");
    ask("update erp_material_input set mat_in_use_yn = 'N' where store_idx = :store and mat_in_cd = '0101'");
    open(ShowMaterialManagementForm);
    screen->search();
    test::workBeside("erp_material_temp", "group_idx", "mat_buffer");
    test::inNextDialog([&](QWidget& dialog) {
        dialog.findChild<ImportPanel*>()->read(file);
        test::inNextDialog([](QWidget& picker) {
            EXPECT_EQ(table(picker, first), "0103|N|사이다|1병\n0005|Y|행주|1개");
            test::inNextDialog([](QWidget& again) { test::doubleClick(again, first, 1); });
            test::doubleClick(picker, first, 0);
        });
        said();
        messages.answers = {0};
        test::doubleClick(dialog, "GridExcel", 8);
        EXPECT_EQ(said(), "사용하지 않는 자재입니다.\n그래도 선택하시겠습니까?");
        test::inNextDialog([](QWidget& picker) { test::doubleClick(picker, first, 1); });
        test::doubleClick(dialog, "GridExcel", 9);
        EXPECT_EQ(said(), "자재가 존재합니다. 중복 선택되었습니다.");
        EXPECT_EQ(table(dialog, "GridExcel"), R"(1|S10001|0|정상|0001|대파
2|S10002|열|수량오류||
3|S10003|1|자재중복|0003|두부
4|S10003|2|자재중복|0003|두부
5|S10004|-3|수량오류||
6|S10101|2|사용중지|0101|소주
7|NONE|2|검색실패||
8||2|바코드없음||
9|TWICE|6|정상|0005|행주
10|TWICE|5|중복실패||
11|0880|1|정상|0102|병맥주)");
        EXPECT_TRUE(press("BtnInsert", &dialog).endsWith("저장에 성공하였습니다."));
    });
    press("BtnExcelIn");
    EXPECT_EQ(
        ask("select count(*) from erp_material_temp where group_idx = 'colleague' and mat_buffer <> 99"),
        "0");
    EXPECT_EQ(figure("대파", "gap"), -stock("대파"));
    EXPECT_NE(stock("대파"), 0);
    const int tofu = stock("두부");
    EXPECT_EQ(press("BtnSave"), "저장하시겠습니까?");
    EXPECT_EQ(stock("대파"), 0);
    EXPECT_EQ(stock("행주"), 6);
    EXPECT_EQ(stock("두부"), tofu);
}

TEST_F(Purchases, ACountSheetOfAnotherStoreIsToldSo)
{
    open(ShowMaterialManagementForm);
    screen->search();
    test::inNextDialog([&](QWidget& dialog) {
        const auto import = [&](const QString& code, const char* barcode) {
            dialog.findChild<ImportPanel*>()->read(
                workbook({{"매장코드", code}, {"번호", "바코드", "수량"}, {"1", barcode, "2"}}));
            said();
            return press("BtnInsert", &dialog);
        };
        EXPECT_EQ(import("", "S10001"), "매장코드가 존재하지 않습니다.");
        EXPECT_TRUE(import("none", "S10001").startsWith("매장이 존재하지 않습니다."));
        const QString own = ask("select store_cd from directory.ecm_store_info where store_idx = :store");
        EXPECT_EQ(import(own, "NONE"), "강남점입니다. 매장이 정확합니까?|등록할 자재가 존재하지 않습니다.");
        test::asMaker("update directory.ecm_store_info set store_use = 'N'");
        EXPECT_EQ(import(own, "S10001"), "매장이 중지상태입니다.");
    });
    press("BtnExcelIn");
}

TEST_F(Purchases, ADeliveryListBecomesTheCurrentOrder)
{
    addUnlisted("mat_in_purchase_unit");
    addUnlisted("mat_in_tax_division");
    test::asMaker("update erp_material_input set mat_in_barcode = 'TWICE' " // in every store
                  "where mat_in_cd in ('0002', '0003') or mat_in_cd like 'mat%'");
    ask("update erp_material_input set mat_in_weight_unit = '02', mat_in_use_yn = case mat_in_cd when '0102' "
        "then 'N' else 'Y' end "
        "where store_idx = :store returning 1");
    ask("update erp_material_cost_input set mc_in_use_yn = 'N' where store_idx = :store and mc_mat_cd = "
        "'0003' and mc_acc_cd = 2");
    ask("delete from erp_material_cost_input where store_idx = :store and mc_mat_cd = '0002' returning 1");
    const QString file = workbook({{"입고날짜", "2020.3.7", "거래처", "1"},
                                   {"번호", "바코드", "수량", "구매단가"},
                                   {"1", "S10001", "4", "3000"},
                                   {"2", "TWICE", "1"},
                                   {"3", "S10004", "둘"},
                                   {"4", "NONE", "1"},
                                   {"5", "S10005", "2.004"},
                                   {"6", "S10102", "1"},
                                   {"7", "", "1"},
                                   {"8", "S10101", "1", "싸게"}});
    const QString other = test::writeWorkbook(folder.filePath("other.xlsx"), {{"매장코드"}});
    test::writeFile(folder.filePath("damaged.xlsx"), test::readFile(file).left(700));
    become("HEAD");
    open(ShowStockInMasterForm);
    EXPECT_EQ(press("BtnExcelIn"), "매장을 먼저 선택해주십시오.");
    test::choose(*screen, "OptionBrand",
                 ask("select brand_nm from directory.ecm_store_info join directory.ecm_brand using "
                     "(brand_idx) where store_idx = :store"));
    test::type(*screen, "OptionStore", "강남점\n");
    test::type(*screen, "OptionCom", "한길");
    test::choose(*screen, "EditStateSh", "발주완료"); // hides it, as the days of delivery do
    test::inNextDialog([&](QWidget& dialog) {
        auto* panel = dialog.findChild<ImportPanel*>();
        panel->read(folder.filePath("damaged.xlsx"));
        EXPECT_NE(said(), "");
        panel->read(other);
        EXPECT_EQ(said(), "엑셀IN 형식이 아닙니다.");
        panel->read(file);
        EXPECT_EQ(said(), "6건의 오류가 발견되었습니다.");
        test::inNextDialog([](QWidget& picker) {
            EXPECT_EQ(table(picker, first),
                      "0003|Y|두부|1개|개|면세|1,700|3,600\n0002|Y|애호박|1개|개|면세|2,200|4,400");
            test::doubleClick(picker, first, 0);
        });
        test::doubleClick(dialog, "GridExcel", 1);
        EXPECT_EQ(table(dialog, "GridExcel"),
                  R"(1|S10001|4.00|정상|0001|대파|1개|개|01|면세|3|3,000|12,000|0|12,000|7,000|28,000|0|28,000
2|TWICE|1.00|정상|0003|두부|1개|개|01|면세|3|1,700|1,700|0|1,700|3,600|3,600|0|3,600
3|S10004|둘|수량오류|||||||||||||||
4|NONE|1.00|검색실패|||||||||||||||
5|S10005|2.00|정상|0005|행주|1개|개|01|부가세포함|2|7,700|14,000|1,400|15,400|15,400|28,000|2,800|30,800
6|S10102|1.00|사용중지|0102|병맥주|1병|개|01|부가세포함|2|1,900|1,727.27|172.73|1,900|5,500|5,000|500|5,500
7||1.00|바코드없음|||||||||||||||
8|S10101|1.00|금액오류||||||||싸게|||||||)");
        const grid::Model& rows = test::gridOf(dialog, "GridExcel").model();
        const int name = rows.columnOf("mat_in_name"), cost = rows.columnOf("cost");
        EXPECT_EQ(rows.style(0, cost).text, ui::colour::warning) << "a price of its own";
        EXPECT_EQ(rows.style(1, cost).text, ui::colour::accent) << "chosen by hand";
        EXPECT_EQ(rows.style(1, name).text, ui::colour::accent);
        const QByteArray use =
            "update erp_company_input set com_in_use_yn = '%' where com_in_cd = '0001' returning 1";
        ask(QByteArray(use).replace('%', 'N'));
        EXPECT_EQ(press("BtnInsert", &dialog), "거래처가 중지상태입니다.");
        ask(QByteArray(use).replace('%', 'Y'));
        EXPECT_EQ(press("BtnInsert", &dialog), "새벽시장 채소입니다. 거래처가 정확합니까?|오류가 존재합니다. "
                                               "그래도 저장하시겠습니까?|저장에 성공하였습니다.");
        test::inNextDialog([&](QWidget& editor) {
            EXPECT_EQ(test::cell(*screen, first, screen->grid().currentLine(), "remark"), "sheet.xlsx");
            test::typeCell(editor, work, 0, "work_quamtity", "3");
            EXPECT_EQ(press("BtnSave", &editor), "");
        });
        press("BtnClose", &dialog);
    });
    press("BtnExcelIn");
    EXPECT_EQ(test::cell(*screen, first, screen->grid().currentLine(), "day"), "2020-03-07");
    EXPECT_EQ(
        line(*screen, first, screen->grid().currentLine()) + '\n' + table(*screen, second),
        screen->grid().currentRow()->text("voucher") + '|' + day(0) +
            R"(|누리봄밥상|강남점|새벽시장 채소|2020-03-07|입고완료|27,700.00|1,400.00|29,100.00|24,700.00|1,400.00|26,100.00|59,600|2,800|62,400|sheet.xlsx
1|대파|1개|개|3,000.00|4|12,000.00|0.00|12,000.00|28,000|0|28,000|16
2|두부|1개|개|1,700.00|1|1,700.00|0.00|1,700.00|3,600|0|3,600|18
3|행주|1개|개|7,700.00|2|14,000.00|1,400.00|15,400.00|28,000|2,800|30,800|19)");

    // Sale amounts and margin are those of the three that came.
    become("STORE1");
    open(ShowCompanyAndStockSearchForm);
    screen->filters().find<PeriodFilter>()->setPeriod({2020, 3, 7}, {2020, 3, 7});
    screen->search();
    EXPECT_EQ(shown("대파", "or_sale_margin", "MasterGrid"), "12,000.00");
    EXPECT_EQ(test::column(*screen, "MasterGrid", "or_sale_rate").last(), "52.89 %"); // of all
}

TEST_F(Purchases, ADeliveryListMayWriteItsDayInManyWays)
{
    open(ShowStockInMasterForm);
    test::inNextDialog([](QWidget&) {});
    EXPECT_EQ(press("BtnExcelIn"), "") << "nothing has been imported";
    test::inNextDialog([&](QWidget& dialog) {
        for (const char* day : {"20200301", "43892", "20년 3월 3일", "2020-03-04", "2020.13.5"}) {
            dialog.findChild<ImportPanel*>()->read(workbook(
                {{"입고날짜", day, "거래처", "0001"}, {"번호", "바코드", "수량"}, {"1", "S10001", "1"}}));
            EXPECT_EQ(press("BtnInsert", &dialog).contains("입고날짜가 정확하지 않습니다."),
                      QString(day).contains("13"));
        }
        ask("update erp_company_input set com_in_use_yn = 'N' where com_in_cd = '0002' returning 1");
        for (const auto& [supplier, head, refusal] :
             {std::tuple{"", "거래처코드가 존재하지 않습니다.", "거래처코드가 존재하지 않습니다."},
              {"9", "거래처가 존재하지 않습니다.", "거래처가 존재하지 않습니다."},
              {"2", "한길주방 중지상태입니다.", "거래처가 중지상태입니다."}}) {
            dialog.findChild<ImportPanel*>()->read(workbook({{"입고날짜", "2020.3.1", "거래처", supplier},
                                                             {"번호", "바코드", "수량"},
                                                             {"1", "S10001", "1"}}));
            EXPECT_EQ(dialog.findChild<ImportPanel*>()->title(),
                      QString("입고날짜 : 2020.3.1    거래처명 : ") + head);
            EXPECT_EQ(press("BtnInsert", &dialog), refusal);
        }
        test::inNextDialog([&](QWidget& receipt) {
            test::typeCell(receipt, work, 0, "work_quamtity", "9");
            messages.answers = {2};
            EXPECT_FALSE(receipt.close());
            EXPECT_EQ(said(), "변경된 사항을 저장하지 않았습니다. 그래도 종료할까요?");
        });
    });
    press("BtnExcelIn");
    test::inNextDialog([](QWidget& receipt) { EXPECT_TRUE(receipt.close()); });
    EXPECT_EQ(press("BtnInsert"), "") << "nothing has been typed";
    EXPECT_EQ(ask("select string_agg(right(or_m_in_date, 2), ' ' order by or_statement_cd) from "
                  "erp_order_in_master where store_idx = :store and or_m_in_date like '2020-03%'"),
              "01 02 03 04");
}

TEST_F(Purchases, EachThingThatHasComeGetsALabel)
{
    QStringList labels;
    const auto reset = qScopeGuard([] { launch::ShowBarCodePrint = nullptr; });
    launch::ShowBarCodePrint = [&](QWidget*, const launch::PriceLabel& label) {
        labels += QStringList{label.store,   label.material, label.name,
                              label.barcode, label.price,    QString::number(label.copies)}
                      .join(' ');
        return true;
    };
    const QString order = enter(ShowOrderInMasterForm, "새벽",
                                {{"대파", "2"}, {"대파", "3", "4000"}, {"두부", "2"}, {"애호박", "1"}});
    ask("update erp_order_in_client set or_c_sale_cost = 7000 where or_statement_cd = '" + order.toUtf8() +
        "' returning 1");
    test::inNextDialog([&](QWidget& editor) {
        test::typeCell(editor, work, 1, "or_c_quamtity", "4");
        test::typeCell(editor, work, 1, "or_c_cost", "1900");
        test::typeCell(editor, work, 2, "or_c_quamtity", "0"); // its line stays
        test::type(editor, "EditBigo", "급함");
        test::find<QDateEdit>(editor, "EditInDT")->setDate(QDate::currentDate().addDays(-1));
        EXPECT_EQ(press("BtnSave", &editor), "");
    });
    command(Tool::Save);
    EXPECT_EQ(line(*screen, first, screen->grid().currentLine()) + '\n' + table(*screen, second),
              order + '|' + day(0) + "|새벽시장 채소|" + day(1) +
                  R"(|발주완료|26,600.00|0.00|26,600.00|63,000|0|63,000|급함
1|대파|1개|개|4,000.00|5.0|19,000.00|0.00|19,000.00|35,000|0|35,000|13.0
2|두부|1개|개|1,900.00|4.0|7,600.00|0.00|7,600.00|28,000|0|28,000|17.0
3|애호박|1개|개|2,200.00|0.0|0.00|0.00|0.00|0|0|0|14.0)");
    goTo(ShowStockInMasterForm, order);
    EXPECT_EQ(press("BtnEdit"), "입고등록이 안된 발주전표 입니다! 입고등록을 하여 주십시요!");
    EXPECT_EQ(press("BtnBar"), "입고등록이 안되어 있습니다! 먼저 입고등록을 하여 주십시요.");
    command(Tool::Delete);
    EXPECT_EQ(said(), "입고등록이 안된 발주전표는 삭제할 수 없습니다.");
    test::inNextDialog([&](QWidget& editor) {
        test::typeCell(editor, work, 0, "work_quamtity", "0");
        test::gridOf(editor, work).goTo(0);
        EXPECT_TRUE(press("BtnBar", &editor).startsWith("입고등록이 안되어 있거나"));
        test::typeCell(editor, work, 0, "work_quamtity", "2.5");
        EXPECT_EQ(test::cell(editor, work, 0, "work_money"), "10,000.00");
        test::gridOf(editor, work).goTo(0);
        press("BtnBar", &editor);
        EXPECT_EQ(press("BtnSave", &editor), "");
    });
    press("BtnInsert");
    press("BtnBar");
    EXPECT_EQ(labels,
              (QStringList{store + " 0001 대파 S10001 4,000.00 3", store + " 0001 대파 S10001 4,000 3",
                           store + " 0003 두부 S10003 1,900 4", store + " 0002 애호박 S10002 2,200 1"}));
}

TEST_F(StoreStock, APeriodsMovementsStandBetweenTheStocksAroundIt)
{
    ask("call move_store_material(:store, '0101', '2020-01-31', received => 7)");
    ask("call move_store_material(:store, '0101', '2020-02-10', received => 100, returned => 8, corrected => "
        "-2, sold => 30, sold_for => 46000, moved_in => 5, moved_out => 1)");
    ask("call move_store_material(:store, '0101', '2020-03-06', received => 500)");
    open(ShowCollectpayDaySearchForm);
    test::type(*screen, "EditMatNMSh", "소주");
    screen->filters().find<PeriodFilter>()->setPeriod({2020, 2, 1}, {2020, 3, 5});
    screen->search();
    test::workBeside("erp_material_collectpay_temp", "group_idx", "last_qty");
    screen->refresh();
    EXPECT_EQ(table(*screen, first),
              "소주|1병|개|7.0|100.0|150,000.00|30.0|46,000.00|8.0|12,000.00|-2.0|-3,000.00|71.0|106,500.00");

    open(ShowMaterialManagementForm);
    test::type(*screen, "EditMatNMSh", "소주");
    screen->filters().find<DayFilter>()->setDay({2020, 2, 10});
    screen->search();
    EXPECT_EQ(table(*screen, first), "소주|S10101|1병|개|1,500.00|71.0|71.0|0.0| |" + day(0) +
                                         " 자재입고 FROM 120.0 TO 220.0|" + day(12) +
                                         " 자재입고 FROM 0.0 TO 120.0||||||||");

    open(ShowNowMaterialSearchForm);
    test::type(*screen, "EditMatNMSh", "소주");
    screen->filters().find<DayFilter>()->setDay({2020, 3, 5});
    screen->search();
    EXPECT_EQ(table(*screen, first), "소주|1병|개|40.0|71.0|106,500.00|355,000.00\n||||71|106,500|355,000");
    test::type(*screen, "EditMatNMSh", "");
    screen->search();
    EXPECT_TRUE(test::column(*screen, first, "mat_in_name").contains("대파"));
    tenant().exec("update pi_master set inv_yn = 'Y'");     // in every store
    test::giveFranchiseKey(login.database, "F12092000001"); // lists only what its tills sell
    open(ShowNowMaterialSearchForm);
    screen->search();
    EXPECT_EQ(test::column(*screen, first, "mat_in_name"), (QStringList{"병맥주", "사이다", "소주"}));
    ask("update pi_master set virtual = case prod_cd when '000017' then 'N' else 'Y' end where store_idx = "
        ":store returning 1");
    screen->search();
    EXPECT_EQ(test::column(*screen, first, "mat_in_name"), QStringList{"소주"});
    ask("update pi_master set inv_yn = 'N' where store_idx = :store returning 1");
    screen->search();
    EXPECT_EQ(screen->grid().lineCount(), 0);
}

TEST_F(StoreStock, SalesAreBookedOnceByTheJobOrAsAGap)
{
    const QByteArray gaps =
        "select count(*) from store_material_sales(:store, current_date - 1, current_date) "
        "where mat_in_cd is not null and (sold, sold_for) <> (booked, booked_for)";
    ask("delete from erp_material_day_sum where store_idx = :store and base_day >= current_date - 1");
    test::asMaker("call job_store_material_sales(); update erp_material_day_sum set sale_sum = sale_sum + 1 "
                  "where sale_qty > 0; call job_store_material_sales()");
    EXPECT_EQ(ask(gaps), "0");
    ask("update os_order set sal_ymd = '20200230' where (store_idx, sal_ymd) = (:store, to_char(current_date "
        "- 5, 'YYYYMMDD'))");
    ask("update os_master set sal_ymd = '20200230' where (store_idx, sal_ymd) = (:store, "
        "to_char(current_date - 5, 'YYYYMMDD'))");
    // A till's odd day stops nothing
    ask("call post_store_material_sales(:store, '2020-02-29', '2020-03-01')");

    // Five bottles of beer, and two that came back from last year. 강남역점 has sold the same.
    test::asMaker(R"(
        create temp table bottle as
        select store_idx, day, seq, clr from directory.ecm_store_info,
               (values ('20191230', 1, null), ('20200102', 1, null), ('20200102', 2, '01')) b (day, seq, clr)
        where store_nm in ('강남점', '강남역점');
        insert into os_master (store_idx, sal_ymd, sal_seq, clr_cd) select * from bottle;
        insert into os_pay (store_idx, sal_ymd, sal_seq, pay_kind, pay_amt, cancel_yn, allpay_yn, bigo, tbl_no, pos_no)
        select store_idx, day, seq, '01', 11000, 'N', 'B', '20200102', '001', '001' from bottle where day = '20191230';
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, qty, unit_price, amt, menu_dc, clr_cd)
        select store_idx, day, bottle.seq, line, prod_cd, g.prod_l1_cd, qty, 5500, qty * 5500, qty * 10, line_clr
        from bottle join pi_master g using (store_idx) join erp_material_input m using (store_idx),
             (values (1, '20191230', 2, null), (1, '20200102', 5, null), (2, '20200102', 7, '01')) l (line, sold, qty, line_clr)
        where prod_cd = prodcd and mat_in_name = '병맥주' and day = sold;
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, qty, unit_price, amt)
        select store_idx, '20200102', 1, 3, prod_cd, prod_l1_cd, 13, 9000, 117000 from bottle join pi_master using (store_idx)
        where prod_cd = '000001' and bottle.seq = 1 and day = '20200102')");
    ask("call move_store_material(:store, '0101', '2020-01-02', sold => 4, sold_for => 20000, corrected => "
        "6)");
    ask("call move_store_material(:store, '0101', '2020-01-03', sold => 2)"); // a day later
    const int before = stock("소주");
    open(ShowJegoAutoFixForm);
    screen->filters().find<PeriodFilter>()->setPeriod({2020, 1, 1}, {2020, 1, 2});
    screen->search();
    messages.answers = {0, 0};
    press("BtnQtyFix");
    test::doubleClick(*screen, "GridStoreBalju", 0);
    EXPECT_EQ(said(), "작업을 진행하시겠습니까?"); // and nothing is done, as was answered
    const QString otherGoods = store + "||||20200102|13|0|0|0|0|13|0|0"; // no material stands for them
    EXPECT_EQ(table(*screen, "GridStoreBalju"),
              store + "|000018|0102|병맥주|20200102|3|0|0|0|0|3|0|0\n" + store +
                  "|000017|0101|소주|20200102|0|4|20,000|6|5,000|-4|-20,000|0\n" + otherGoods);
    {
        const test::Rival rival(login.database,
                                forRival("select wtz_jego(:store, '0101', '20200102', -1, -5000)"));
        test::doubleClick(*screen, "GridStoreBalju", lineOf(*screen, "GridStoreBalju", "소주"));
    }
    EXPECT_EQ(said(), "작업을 진행하시겠습니까?|오류가 발생하였습니다\n이미 변경된 자료입니다.");
    EXPECT_EQ(press("BtnQtyFix"), "작업을 진행하시겠습니까?");
    EXPECT_EQ(table(*screen, "GridStoreBalju"), otherGoods);
    EXPECT_EQ(
        ask("select string_agg(concat_ws(' ', mat_in_cd, sale_qty, sale_sum), ', ' order by mat_in_cd) from "
            "erp_material_day_sum where store_idx = :store and base_day = '2020-01-02'"),
        "0101 0 0, 0102 3 0");
    EXPECT_EQ(stock("소주"), before + 4);
    ask("call post_store_material_sales(:store, '2020-01-02', '2020-01-02')"); // what was paid for them
    EXPECT_EQ(ask("select concat(sale_qty, ' ', sale_sum) from erp_material_day_sum where store_idx = :store "
                  "and mat_in_cd = '0102' and base_day = '2020-01-02'"),
              "3 16470");
    become("HEAD");
    open(ShowJegoAutoFixForm);
    EXPECT_EQ(test::find<QComboBox>(*screen, "OptionBrand")->currentText(), "선택");
}

TEST_F(StoreStock, ACompletedSalesTransferMovesWhatWasSoldInThePeriod)
{
    const QString receiver =
        ask("select store_idx from directory.ecm_store_info where store_nm = '강남역점'");
    for (const char* other : {"2019-12-31", "2020-01-03"})
        ask("call move_store_material(:store, '0101', '" + QByteArray(other) + "', sold => 100)");
    ask("update erp_material_input set mat_in_purchase_unit = '02' where mat_in_name = '소주' returning 1"); // its weight counts
    ask("call move_store_material(:store, '0101', '2020-01-01', sold => 4)");
    ask("call move_store_material(:store, '0101', '2020-01-02', sold => 3)");
    ask("update erp_material_input m set prodcd = first.prodcd from erp_material_input first "
        "where (first.store_idx, first.mat_in_cd, m.mat_in_cd) = (m.store_idx, '0101', '0102') returning 1");
    ask("call move_store_material(:store, '0102', '2020-01-02', sold => 50)"); // under the same goods code
    ask("call move_store_material(:store, '0103', '2020-01-02', sold => 60)"); // the other store has none
    test::asMaker("update erp_material_input set prodcd = null where mat_in_cd = '0103' and store_idx = '" +
                  receiver.toUtf8() + "'");
    // The other store sells it too, and nobody has bought 대파.
    ask("call move_store_material('" + receiver.toUtf8() + "', '0101', '2020-01-02', sold => 8)");
    ask("update erp_material_input set prodcd = '000001' where mat_in_name = '대파' returning 1");
    ask("insert into erp_store_transfer_list_temp (group_work_idx, jaje_code, buy_price1) "
        "select 'colleague', prodcd, 9 from erp_material_input "
        "where store_idx = :store and mat_in_cd = '0101'");
    const int here = stock("소주"), there = stock("소주", receiver);
    TByteLogin::instance().LoginType = ltVendor;
    for (const auto show : {ShowStoreJajeTransferSaleForm, ShowCompanyAndStockSearchForm}) {
        show();
        EXPECT_EQ(said(), "권한이 없습니다.");
    }
    become("HEAD");
    open(ShowStoreJajeTransferSaleForm);
    test::inNextDialog([&](QWidget& editor) {
        test::type(editor, "OptionFromStore", "강남점\n");
        test::type(editor, "OptionToStore", "강남역점\n");
        test::inNextDialog([&](QWidget& picker) {
            EXPECT_EQ(picker.findChild<PeriodFilter*>()->from(), QDate::currentDate().addDays(-7));
            picker.findChild<PeriodFilter*>()->setPeriod({2020, 1, 1}, {2020, 1, 2});
            press("BtnSearch", &picker);
            test::workBeside("erp_store_transfer_jaje_temp", "group_work_idx", "unit_qty");
            press("BtnSearch", &picker);
            EXPECT_EQ(table(picker, second), "소주|주류·음료|개|1병|1,500|7|9,545|955|10,500");
            press("BtnSave", &picker);
            test::keys("\n"); // one Enter too many
            EXPECT_EQ(press("BtnClose", &picker), "") << "nobody has typed what it proposes";
        });
        press("BtnInsert", &editor);
        ask("update erp_material_input set mat_in_purchase_money = 1600 where mat_in_name = '소주' returning "
            "1");
        ask("call move_store_material(:store, '0001', '2020-01-01', sold => 2)");
        test::inNextDialog([&](QWidget& picker) { // it keeps its price
            picker.findChild<PeriodFilter*>()->setPeriod({2020, 1, 1}, {2020, 1, 1});
            press("BtnSearch", &picker);
            EXPECT_EQ(table(picker, second), "대파|식재료|개|1개|3,500|2|7,000|0|7,000\n"
                                             "소주|주류·음료|개|1병|1,500|4|5,455|545|6,000");
            expectLeft(picker, "BtnSearch", second,
                       {{"EditMatNMSh", "주", "소주"},
                        {"EditMatNMSh", "맥", ""},
                        {"EditLargeGroupSh", "식재료", "대파"},
                        {"EditLargeGroupSh", "주류·음료", "소주"}},
                       "jaje_name");
            press("BtnClose", &picker);
        });
        press("BtnInsert", &editor);
        EXPECT_EQ(press("BtnOK", &editor), "");
    });
    command(Tool::New);
    const QString voucher = screen->grid().currentRow()->text("transfer_idx");
    EXPECT_EQ(stock("소주"), here);
    EXPECT_EQ(ask("select concat_ws(' ', jaje_qty, unit_qty, release_price, tax_sw, buy_price1) from "
                  "erp_store_transfer_s_list where transfer_idx = '" +
                  voucher.toUtf8() + "'"),
              "7 7 5000 2 1500");
    test::inNextDialog([&](QWidget& editor) {
        test::typeCell(editor, second, 0, "unit_qty", "6");
        editor.findChild<DayFilter*>()->setDay(QDate::currentDate().addDays(-1));
        EXPECT_EQ(press("BtnOK", &editor), "");
    });
    command(Tool::Save);
    press("BtnConfirm");
    EXPECT_EQ(ask("select trans_out_qty::integer from erp_material_day_sum where store_idx = :store and "
                  "mat_in_cd = '0101' and base_day = current_date - 1"),
              "6");
    EXPECT_EQ(stock("소주"), here - 6);
    EXPECT_EQ(stock("소주", receiver), there + 6);

    screen->filters().find<ChecksFilter>()->setCodes({}); // lists every state
    screen->search();
    ASSERT_TRUE(screen->grid().goTo({{"transfer_idx", voucher}}));
    said();
    command(Tool::Save);
    EXPECT_EQ(said(), "수정할 수 없는 상태입니다.");
    press("BtnCancel");
    EXPECT_EQ(stock("소주"), here);
    EXPECT_EQ(stock("소주", receiver), there);
}

TEST_F(StoreStock, EachListNarrowsByItsFilters)
{
    ask("update erp_material_input set mat_in_use_yn = 'N' where mat_in_name = '두부' returning 1");
    ask("update erp_company_input set com_in_use_yn = 'N' where com_in_name = '새벽시장 채소' returning 1");
    // 행주 never moved
    ask("delete from erp_material_day_sum where store_idx = :store and mat_in_cd = '0005' returning 1");
    classifyDrinks();
    addUnlisted("mat_in_purchase_unit");
    const QList<test::Narrowing> ofMaterials{
        {"EditLargeGroupSh", "소모품", "mat_in_name", {"주방세제", "행주"}},
        {"EditBCD_Search", "S10001", "mat_in_name", {"대파"}},
        {"EditMatNMSh", "대파", "mat_in_name", {"대파"}},
        {"EditMatUseYN", "N", "mat_in_name", {"두부"}}};
    const QList<test::Narrowing> ofSupplier{
        {"OptionCompany", "한길주방", "mat_in_name", {"주방세제", "행주"}},
        {"OptionCompany", "미지정 매입처", "mat_in_name", {"병맥주", "사이다", "소주"}}};
    const QList<test::Narrowing> ofVouchers{{"OptionCom", "한강", "com_in_name", {"한강주류"}},
                                            {"EditStateSh", "입고완료", "stage", {"입고완료"}}};
    const QDate today = QDate::currentDate();
    const QString month =
        QString("입고일자 %1~%2").arg(1 - today.day()).arg(today.daysInMonth() - today.day());
    const std::tuple<void (*)(), QString, QList<test::Narrowing>> cases[] = {
        {ShowCollectpayDaySearchForm, "브랜드 누리봄밥상|강남점|검색기간 -7~0|사용 Y", ofMaterials},
        {ShowNowMaterialSearchForm, "브랜드 누리봄밥상|강남점|조회일자 0|사용 Y", ofMaterials + ofSupplier},
        {ShowMaterialManagementForm, "브랜드 누리봄밥상|강남점|조회일자 0|사용 Y", ofMaterials + ofSupplier},
        {ShowOrderInMasterForm, "브랜드 누리봄밥상|강남점|상태구분 선택|-7~0|-7~0", ofVouchers},
        {ShowStockInMasterForm, "브랜드 누리봄밥상|강남점|상태구분 선택|-7~0|-7~0", ofVouchers},
        {ShowYetStockInForm,
         "브랜드 누리봄밥상|강남점|상태구분 선택|-7~0|-7~0",
         {{"EditStateSh", "입고완료", "yet_state", {"입고완료"}}}},
        {ShowOrderAndStockSearchForm,
         "브랜드 누리봄밥상|강남점|발주기간 -7~0|사용 선택",
         {{"EditMatUseYN", "N", "mat_in_name", {"두부"}}}},
        {ShowCompanyAndStockSearchForm,
         "브랜드 누리봄밥상|강남점|" + month,
         {{"OptionLarge", "소모품", "mat_class_name", {"소모품", ""}},
          {"OptionMaterialName", "대파", "mat_in_name", {"대파", ""}}}},
        {ShowCompanyInputForm,
         "매장 누리봄밥상|사용 선택",
         {{"EditProdNMSh", "한길", "com_in_name", {"한길주방"}},
          {"EditUseSearch", "N", "com_in_name", {"새벽시장 채소"}}}},
        {ShowMaterialInputForm,
         "매장 누리봄밥상|대분류 소모품|사용 선택",
         {{"EditProdNMSh", "대파", "mat_in_name", {"대파"}},
          {"EditBCD_Search", "S10001", "mat_in_name", {"대파"}},
          {"EditUseSearch", "N", "mat_in_name", {"두부"}}}}};
    for (const auto& [show, shown, filters] : cases) {
        open(show);
        SCOPED_TRACE(screen->objectName().toStdString());
        EXPECT_EQ(test::filtersOf(*screen), shown);
        if (show == ShowCompanyAndStockSearchForm) { // not only of this month
            screen->filters().find<PeriodFilter>()->setPeriod(today.addDays(-40), today);
        }
        for (const char* combo : {"EditMatUseYN", "EditLargeGroupSh"})
            if (screen->findChild<QComboBox*>(combo)) test::choose(*screen, combo, "선택");
        test::expectNarrowing(*screen, filters);
        if (!screen->findChild<QComboBox*>("EditSmallGroupSh")) continue;
        expectLeft(*screen, "BtnSearch", screen->report().lists.first().name,
                   {{"EditLargeGroupSh", "주류·음료", "병맥주 사이다 소주"},
                    {"EditMiddleGroupSh", "병제품", "사이다 소주"},
                    {"EditSmallGroupSh", "냉장", "소주"}});
    }
    addUnlisted("mat_in_tax_division");
    screen->search();
    EXPECT_EQ(test::column(*screen, "cxGrid1", "mat_in_name"), QStringList{"소주"});

    for (const auto& [show, neverMoved] :
         {std::pair(&ShowCollectpayDaySearchForm,
                    "행주|1개|개|0.0|0.0|0.00|0.0|0.00|0.0|0.00|0.0|0.00|0.0|0.00"),
          {ShowNowMaterialSearchForm, "행주|1개|개|10.0|"},
          {ShowMaterialManagementForm, "행주|S10005|1개|개|7,700.00|0.0|0.0|0.0| |"}}) {
        open(show);
        screen->search();
        const QString cloth = line(*screen, first, lineOf(*screen, first, "행주"));
        EXPECT_TRUE(cloth.startsWith(neverMoved)) << cloth.toStdString();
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
    for (const db::Row& row : tenant().query("select store_idx from store_scope(:user)"))
        own += row.text("store_idx");
    const QSet<QString> listed = storesListed();
    EXPECT_FALSE(listed.isEmpty());
    EXPECT_TRUE(own.contains(listed));
    const db::Row row = screen->grid().model().row(0);
    EXPECT_EQ(
        test::cell(*screen, first, 0, "brand_nm") + ' ' + test::cell(*screen, first, 0, "store_nm"),
        ask("select concat(brand_nm, ' ', store_nm) from directory.ecm_store_info join directory.ecm_brand "
            "using (brand_idx) where store_idx = '" +
            row.text("store_idx").toUtf8() + "'"));
}
