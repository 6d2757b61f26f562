#include "stock/vouchers/screens.h"

#include "common/options.h"
#include "common/rooms.h"
#include "fixture.h"
#include "platform/print/preview.h"
#include "support/dialog.h"
#include "support/narrowing.h"
#include "support/sheet.h"

#include <QHeaderView>
#include <QPushButton>
#include <QRegularExpression>
#include <QSpinBox>
#include <QTest>

using test::cell, test::click, test::column;

class Purchases : public VoucherTest {
  protected:
    // A voucher with 10 boxes of each of the first `lines` materials; the first is 돼지 앞다리살, 10 kg at
    // 62,000.
    static void add(const QString& key, const QString& form = "1", int lines = 1,
                    const QString& center = "001")
    {
        const db::Params voucher{{"key", key}, {"form", form}, {"franchise", GetFranchiseIdx()}};
        tenant().exec(R"(
            insert into erp_purchase_order (purchase_order_idx, franchise_idx, purchase_code, center_code, form_types,
                                            jeonpyo_state, ipgo_pre_date, reg_id, upd_id, reg_date)
            select :key, :franchise, min(purchase_code), :center, :form, 'Y', current_date, :user, :user, current_date
            from ecm_purchasecompany where franchise_idx = :franchise)",
                      voucher + db::Params{{"center", center}, {"user", GetLoginUserIdx()}});
        tenant().exec(R"(
            insert into erp_purchase_order_list (purchase_order_list_idx, purchase_order_idx, form_types, jaje_code, unit_gubun,
                unit_qty, jaje_qty, release_price, buy_price1, tax_sw, money_sum, tax_sum, total_sum)
            select :key::text || jaje_code, :key, :form, jaje_code, 'R', 10, 10 * release_weight, buy_price1, buy_price1, tax_sw, s.*
            from ecm_jaje_master, split_tax(10 * buy_price1, tax_sw = '0', tax_sw = '2') s
            where franchise_idx = :franchise order by jaje_code limit :lines)",
                      voucher + db::Params{{"lines", lines}});
        tenant().exec("call sum_purchase(:key)", {{"key", key}});
    }
    static void move(const QString& state)
    {
        tenant().exec("update erp_purchase_order set jeonpyo_state = :state", {{"state", state}});
    }
    void becomeMember(const QString& form = "1")
    {
        become("MEMBER1");
        add("P1", form, 1, "101");
    }
    // Of the ten boxes, eight have come.
    static void receiveShort()
    {
        add("P1");
        move("A");
        tenant().exec(
            "update erp_purchase_order_list set unit_qty = 8, jaje_qty = 80 where form_types = '2'");
        move("B");
    }
    static QString lines(const QByteArray& form)
    {
        return ask(R"(select string_agg(concat_ws(' ', unit_gubun, trim_scale(unit_qty), trim_scale(jaje_qty),
                                                  trim_scale(release_price),
                                                  trim_scale(box_price(release_price, unit_gubun, release_weight)),
                                                  trim_scale(total_sum)), ', ' order by jaje_code, unit_gubun, release_price)
                      from purchase_voucher_line where form_types = ')" +
                   form + "'");
    }
    static void takeIn(ReportScreen& screen, int quantity)
    {
        test::whenDialogOpens([=](QWidget& box) {
            test::type(box, "EditQty", QString::number(quantity));
            click(box, "bsSkinButton1");
        });
        click(screen, "bsSkinButton1");
    }
    static bool showsMoney(const QWidget& window, const char* list = "AdvStringGrid8")
    {
        static const QRegularExpression money("price|money|tax_sum|total_sum"), digit("[1-9]");
        const grid::Columns& columns = test::gridOf(window, list).model().columns();
        return std::ranges::any_of(columns, [&](const grid::Column& column) {
            return QString(column.field).contains(money) &&
                   cell(window, list, 0, column.field).contains(digit);
        });
    }
    // The picker takes the only one there is.
    static void leaveOnePartnerEach()
    {
        test::asMaker(R"(delete from ecm_purchasecompany where purchase_code <> '002';
                         delete from ecm_controlcenter where center_code <> '001')");
    }
};

TEST_F(Purchases, AnOrderIsReceivedShortAndFollowedUp)
{
    leaveOnePartnerEach();
    test::asMaker(R"(insert into ecm_jaje_purchase (franchise_idx, jaje_code, purchase_code)
                     select franchise_idx, jaje_code, '002' from ecm_jaje_master where jaje_name = '무')");
    const QString yesterday = QDate::currentDate().addDays(-1).toString(Qt::ISODate);
    const db::Decimal before = stock();
    ReportScreen& orders = open(ShowPurchaseOrderForm);
    test::whenDialogOpens([&](QWidget& dialog) {
        click(dialog, "BtnOK");
        EXPECT_EQ(messages.last(), "매입처를 확인해주십시오.");
        click(dialog, "BtnFindPurchase");
        click(dialog, "BtnInsert");
        EXPECT_EQ(messages.last(), "물류센터를 선택해주십시오.");
        click(dialog, "BtnOK");
        EXPECT_EQ(messages.last(), "물류센터를 확인해주십시오.");
        click(dialog, "BtnFindCenter");
        test::whenDialogOpens([&](QWidget& picker) {
            EXPECT_FALSE(column(picker, "DBAdvGrid1", "jaje_name").contains("누리된장"))
                << "of another supplier";
            test::choose(picker, "OptionJajePI1", "육류");
            EXPECT_EQ(test::find<QComboBox>(picker, "OptionJajePI2")->findText("근채"), -1) << "of 채소";
            test::choose(picker, "OptionJajePI2", "돈육");
            EXPECT_EQ(test::find<QComboBox>(picker, "OptionJajePI3")->count(), 2);
            EXPECT_EQ(column(picker, "DBAdvGrid1", "jaje_name"), QStringList({"돼지 목살", "돼지 앞다리살"}));
            enter(test::gridOf(picker), 1, "unit_qty", "10");
            EXPECT_EQ(test::captioned(picker, "DBAdvGrid1", 1),
                      "자재명 돼지 앞다리살|수량 10|단위 박스|규격 1kg*10|단가 62,000|금액 620,000|부가세 "
                      "0|합계 620,000");
            EXPECT_EQ(test::captioned(picker, "DBAdvGrid1", -1),
                      "수량 10|금액 620,000|부가세 0|합계 620,000");
            test::picture(picker, "purchase_picker");
            enter(test::gridOf(picker), 0, "unit_qty", "1");
            click(picker, "BtnSave");
            click(picker, "BtnClose");
        });
        click(dialog, "BtnInsert");
        EXPECT_EQ(column(dialog, "DBAdvGrid1", "jaje_name"), QStringList({"돼지 목살", "돼지 앞다리살"}));
        test::gridOf(dialog).goTo(0);
        click(dialog, "BtnDelete"); // picked by mistake
        EXPECT_FALSE(test::find(dialog, "BtnFindPurchase")->isEnabled());
        test::type(dialog, "EditNote", "back door");
        test::type(dialog, "EditIpgoPreDate", yesterday);
        test::picture(dialog, "purchase_dialog");
        click(dialog, "BtnOK");
    });
    click(orders, "BtnNew");
    EXPECT_EQ(ask("select concat_ws(' ', purchase_code, center_code, form_types, jeonpyo_state, note, "
                  "ipgo_pre_date, reg_id, upd_id, reg_date::date, upd_date::date) from erp_purchase_order"),
              QString("002 001 1 Y back door %1 %2 %2 %3 %3").arg(yesterday, GetLoginUserIdx(), today));
    EXPECT_EQ(cell(orders, "DBAdvGrid1", 0, "total_sum"), "620,000");
    EXPECT_FALSE(isTyped(orders.grid(1), "unit_qty"));
    click(orders, "BtnCommand1");
    EXPECT_EQ(messages.last(), "작업이 성공하였습니다.");
    click(orders, "BtnCommand1");
    EXPECT_EQ(messages.last(), "이미 확정되어있습니다.");
    EXPECT_EQ(orders.grid(1).lineCount(), 1); // without those to receive

    ReportScreen& receipts = open(ShowPurchaseIpgoForm);
    EXPECT_EQ(cell(receipts, "DBAdvGrid1", 0, "total_sum"), "620,000");
    EXPECT_FALSE(isTyped(receipts.grid(1), "unit_qty"));
    test::whenDialogOpens([&](QWidget& dialog) {
        click(dialog, "BtnDelete");
        EXPECT_EQ(messages.last(), "보기만 가능합니다.");
        test::typeCell(dialog, "DBAdvGrid1", 0, "unit_qty", "8");
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 0),
                  "자재명 돼지 앞다리살|발주수량 10.0|입고수량 8.0|단위 박스|규격 1kg*10|단가 62,000|금액 "
                  "496,000|부가세 0|합계 496,000");
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", -1),
                  "발주수량 10.0|입고수량 8.0|금액 496,000|부가세 0|합계 496,000");
        click(dialog, "BtnOK");
    });
    command(receipts, Tool::Save);
    click(receipts, "BtnCommand1");
    EXPECT_EQ(cell(receipts, "DBAdvGrid1", 0, "total_sum"), "496,000");
    EXPECT_EQ(stock() - before, 80);
    EXPECT_EQ(lines("3"), "R 2 20 62000 62000 124000");

    tenant().exec("insert into erp_purchase_order_list (purchase_order_list_idx, form_types, jaje_qty) "
                  "values ('as much', '3', 20)"); // of another line is missing
    takeIn(open(ShowPurchaseMiIpgoForm), 12);
    EXPECT_EQ(messages.last(), "자재가 등록되었습니다.");
    EXPECT_EQ(stock() - before, 92);
    EXPECT_EQ(lines("3"), "R 0.8 8 62000 62000 49600");
    EXPECT_EQ(number("select total_sumi from erp_purchase_order"), 570400);

    ReportScreen& again = open(ShowPurchaseIpgoForm);
    said();
    EXPECT_EQ(press("BtnCommand2"), "입고 취소하시겠습니까?");
    EXPECT_EQ(stock(), before);
    EXPECT_EQ(lines("3"), "");
    click(again, "BtnCommand1");
    EXPECT_EQ(lines("3"), "R 0.8 8 62000 62000 49600");
    test::inDialog([&] { command(again, Tool::Save); },
                   [&](QWidget& dialog) {
                       test::type(dialog, "EditDate", "");
                       click(dialog, "BtnOK");
                       EXPECT_EQ(messages.last(), "날짜를 입력하세요.");
                       test::type(dialog, "EditDate", yesterday);
                       click(dialog, "BtnOK");
                   });
    EXPECT_EQ(ask("select ipgo_date from erp_purchase_order where balju_date = current_date"), yesterday);
    takeIn(open(ShowPurchaseMiIpgoForm), 8);
    EXPECT_EQ(lines("3"), "");
    said();
    EXPECT_EQ(press("bsSkinButton1") + press("BtnCommand1"), "") << "nothing is listed any more";
    EXPECT_EQ(stock() - before, 100);
    EXPECT_EQ(ask("select count(*) from erp_purchase_order_list_temp"), "0");
}

TEST_F(Purchases, TheDialogChangesNothingUntilItSaves)
{
    add("P0", "1", 2); // which a colleague is editing
    add("P1", "1", 3);
    ReportScreen& orders = open(ShowPurchaseOrderForm);
    const QString before = lines("1");
    const QString tomorrow = QDate::currentDate().addDays(1).toString(Qt::ISODate);
    const QByteArray forget = "update erp_purchase_order set upd_id = null, upd_date = null";
    const QByteArray changed =
        "select string_agg(concat_ws(' ', note, nullif(ipgo_pre_date, current_date), upd_id, "
        "upd_date::date), '' order by purchase_order_idx) from erp_purchase_order";
    tenant().exec(forget);
    for (const char* end : {"BtnCancel", "BtnOK"}) {
        EXPECT_EQ(lines("1"), before);
        EXPECT_EQ(ask(changed), "");
        test::whenDialogOpens([&](QWidget& dialog) {
            test::type(dialog, "EditNote", "급함");
            test::type(dialog, "EditIpgoPreDate", tomorrow);
            test::workBeside("erp_purchase_order_list_temp", "group_temp_idx", "unit_qty");
            tenant().exec(R"(
                insert into erp_purchase_order_list_temp (group_temp_idx, purchase_order_idx, purchase_order_list_idx, unit_qty,
                                                          db_state, change_yn, deleting_yn, jaje_code, form_types, unit_gubun)
                values ('colleague', 'P0', 'gone', 99, 'UPDATE', 'Y', 'N', '10003', '1', 'R'),
                       ('colleague', 'P0', 'P010001', 99, 'UPDATE', 'Y', 'N', '10001', '1', 'R'),
                       ('colleague', 'P0', 'P010002', 99, 'UPDATE', 'Y', 'Y', '10002', '1', 'R'),
                       ('colleague', 'P0', 'new', 99, 'INSERT', 'Y', 'N', '10003', '1', 'R'))");
            messages.answers = {0};
            for (const int left : {3, 2}) {
                click(dialog, "BtnDelete"); // 돼지 목살
                EXPECT_EQ(test::gridOf(dialog).lineCount(), left);
            }
            test::whenDialogOpens([](QWidget& box) {
                test::type(box, "EditQty", "25");
                click(box, "BtnGubun2");
                click(box, "BtnOK");
            });
            click(dialog, "BtnSave");
            EXPECT_EQ(ask("select count(*) from erp_purchase_order_list_temp where unit_qty = 25"), "1");
            EXPECT_EQ(ask("select string_agg(unit_qty::integer || change_yn || deleting_yn, ' ' order by "
                          "change_yn, deleting_yn) from "
                          "erp_purchase_order_list_temp where group_temp_idx = 'colleague'"),
                      "99NN 99NN 99NN 99YN 99YN 99YN 99YY");
            click(dialog, end);
            tenant().exec("delete from erp_purchase_order_list_temp");
        });
        command(orders, Tool::Save);
    }
    EXPECT_EQ(lines("1"),
              "R 10 100 62000 62000 620000, W 25 25 6200 62000 155000, R 10 100 98000 98000 980000, "
              "R 10 100 145000 145000 1450000")
        << "one line, and nothing of the colleague's";
    EXPECT_EQ(cell(orders, "DBAdvGrid1", 0, "total_sum"), "1,605,000");
    const QString now = "급함 " + tomorrow + ' ' + GetLoginUserIdx() + ' ' + today;
    EXPECT_EQ(ask(changed), now);
    tenant().exec(forget);
    click(orders, "BtnCommand1");
    EXPECT_EQ(ask(changed), now);
}

TEST_F(Purchases, LinesAreTypedIntoTheList)
{
    becomeMember();
    add("P0", "1", 0, "101"); // another one
    tenant().exec("update ecm_jaje_master set release_weight = 3 where jaje_code = '20001'");
    tenant().exec("update ecm_jaje_master set unit_gubun = 'W' where jaje_name = '깐마늘'"); // 5 kg at 32,000
    PurchaseFormTypeOption.set(1);
    ReportScreen& orders = open(ShowPurchaseOrderForm);
    auto& list = static_cast<LiveGrid&>(orders.grid(1));
    enter(list, 0, "unit_qty", "2");
    for (const char* text : {"0", "2", "", "abc"})
        enter(list, 0, "unit_qty", text);
    for (const char* text : {"%", "'"}) {
        clickInNextDialog("Image2");
        enter(list, 0, "jaje_name", text);
    }
    EXPECT_EQ(lines("1"), "R 2 6 62000 62000 124000");

    clickInNextDialog("BtnUnit2");
    test::doubleClick(orders, "DBAdvGrid2", 0, "unit_gubun_text");
    enter(list, 0, "unit_qty", "3");
    clickInNextDialog("BtnUnit1");
    test::doubleClick(orders, "DBAdvGrid2", 0, "unit_gubun_text");
    EXPECT_EQ(lines("1"), "R 1 3 62000 62000 62000");

    ASSERT_TRUE(list.append());
    enter(list, 1, "jaje_name", "된장");
    EXPECT_EQ(lines("1"), "R 1 3 62000 62000 62000, R 1 14 38000 38000 41800");
    EXPECT_EQ(column(orders, "DBAdvGrid1", "total_sum"), QStringList({"103,800", "0"}));
    enter(list, 1, "jaje_name", "깐마늘");
    messages.answers = {0, 0};
    for (const char* left : {"48,200", "6,400", "0"}) {
        list.goTo(0);
        EXPECT_TRUE(press("BtnListDelete", &orders).endsWith("삭제하시겠습니까?"));
        QTest::keyClick(test::find(orders, "BtnListDelete"), Qt::Key_Return); // one too many
        EXPECT_EQ(cell(orders, "DBAdvGrid1", 0, "total_sum"), left);
    }
    click(orders, "BtnNew");
    EXPECT_EQ(messages.last(), "매입처를 선택해주십시오");
}

TEST_F(Purchases, AReturnTakesAMaterialOutOfUseAndAPickedPrice)
{
    add("R1", "4", 2); // 돼지 목살 stays as it is, and so do second lines of the same material
    const auto addSecond = [](const QString& material) {
        tenant().exec(R"(
            insert into erp_purchase_order_list
            select (jsonb_populate_record(l, jsonb_build_object('purchase_order_list_idx', 'second' || jaje_code))).*
            from erp_purchase_order_list l where jaje_code = :material)",
                      {{"material", material}});
    };
    addSecond("10001");
    tenant().exec(
        "update ecm_jaje_master set jaje_use_yn = '1', buy_price2 = 30000 where jaje_name like '%된장%'");
    tenant().exec("update ecm_jaje_master set release_weight = 5 where jaje_code = '10001'"); // by now
    ReportScreen& returns = open(ShowPurchaseBanpumForm);
    clickInNextDialog("BtnUnit2");
    test::doubleClick(returns, "DBAdvGrid2", 1, "unit_gubun_text");
    EXPECT_EQ(lines("4"),
              "R 10 100 62000 62000 620000, W 100 100 6200 31000 620000, R 10 100 98000 98000 980000");
    enter(returns.grid(1), 1, "jaje_name", "된장");
    addSecond("10014");
    clickInNextDialog("BtnUnit2");
    test::doubleClick(returns, "DBAdvGrid2", 1, "release_price");
    EXPECT_EQ(lines("4"), "R 10 100 62000 62000 620000, R 10 100 98000 98000 980000, R 1 14 30000 30000 "
                          "33000, R 1 14 38000 38000 41800");
    EXPECT_EQ(cell(returns, "DBAdvGrid1", 0, "total_sum"), "1,674,800");
    enter(returns.grid(1), 1, "unit_qty", "7");
    EXPECT_EQ(ask("select count(*) from erp_purchase_order_list where unit_qty = 7"), "1");
}

TEST_F(Purchases, NothingIsWrittenToALineThatBecameAnother)
{
    tenant().exec("update ecm_jaje_master set buy_price2 = 30000");
    add("R1", "4");
    for (const QByteArray change : {"jaje_code = '10002'", "unit_gubun = 'W'"}) {
        ReportScreen& returns = open(ShowPurchaseBanpumForm);
        tenant().exec("update erp_purchase_order_list set " + change);
        enter(returns.grid(1), 0, "unit_qty", "2");
        EXPECT_EQ(number("select unit_qty from erp_purchase_order_list"), 10) << change.constData();
    }
    ReportScreen& returns = open(ShowPurchaseBanpumForm);
    tenant().exec("update erp_purchase_order_list set unit_gubun = 'R'");
    clickInNextDialog("BtnUnit2");
    test::doubleClick(returns, "DBAdvGrid2", 0, "release_price");
    EXPECT_EQ(number("select release_price from erp_purchase_order_list"), 62000);
    EXPECT_EQ(messages.texts, QStringList(3, "수정 작업에 실패하였습니다."));
}

TEST_F(Purchases, TheLinesLeaveWithAVoucherThatARefusedEditFindsConfirmed)
{
    add("R1", "4", 2);
    add("R2", "4");
    ReportScreen& returns = open(ShowPurchaseBanpumForm);
    tenant().exec("update erp_purchase_order set jeonpyo_state = 'A' where purchase_order_idx = 'R2'");
    enter(returns.grid(1), 0, "unit_qty", "2");
    EXPECT_EQ(column(returns, "DBAdvGrid1", "purchase_order_idx"), QStringList{"R1"});
    EXPECT_EQ(returns.grid(1).lineCount(), 2);
}

TEST_F(Purchases, ThePickersPriceFollowsTheUnit)
{
    leaveOnePartnerEach();
    tenant().exec(
        "update ecm_jaje_master set unit_gubun = 'W' where jaje_name = '돼지 목살'"); // 10 kg at 98,000
    ReportScreen& disposals = open(ShowPurchaseDisuseForm);
    test::whenDialogOpens([](QWidget& dialog) {
        click(dialog, "BtnFindPurchase");
        click(dialog, "BtnFindCenter");
        test::whenDialogOpens([](QWidget& picker) {
            EXPECT_EQ(cell(picker, "DBAdvGrid1",
                           test::gridOf(picker).model().find({{"jaje_name", "돼지 목살"}}), "release_price"),
                      "9,800");
            test::type(picker, "OptionJajeNM", "앞다리살\n");
            EXPECT_EQ(test::find<QLineEdit>(picker, "OptionJajeNM")->text(), "") << "for the next one";
            test::workBeside("erp_jaje_master_temp", "group_temp_idx", "unit_qty");
            const QByteArray others =
                "select string_agg(r::text, '' order by r::text) from erp_jaje_master_temp r "
                "where group_temp_idx = 'colleague' or jaje_code <> '10001'";
            const QString before = ask(others);
            clickInNextDialog("BtnUnit2");
            test::doubleClick(picker, "DBAdvGrid1", 0, "unit_gubun_text");
            enter(test::gridOf(picker), 0, "unit_qty", "2.5");
            enter(test::gridOf(picker), 0, "release_price", "6100");
            EXPECT_EQ(ask(others), before) << "neither the colleague's nor another material";
            click(picker, "BtnSave");
            click(picker, "BtnClose");
        });
        click(dialog, "BtnInsert");
        EXPECT_EQ(ask("select count(*) from erp_purchase_order_list_temp where group_temp_idx = 'colleague'"),
                  "0");
        click(dialog, "BtnOK");
    });
    click(disposals, "BtnNew");
    EXPECT_EQ(lines("5"), "W 2.5 2.5 6100 61000 15250");
}

TEST_F(Purchases, AnOrderWithoutDialogGoesToThePartnersShown)
{
    leaveOnePartnerEach();
    PurchaseFormTypeOption.set(1);
    ReportScreen& orders = open(ShowPurchaseOrderForm);
    test::type(orders, "OptionPurchaseCompany", "\n");
    EXPECT_EQ(press("BtnNew"), "물류센터를 선택해주십시오");
    test::type(orders, "OptionControlCenter", "\n");
    click(orders, "BtnNew");
    click(orders, "BtnOptionInit");
    click(orders, "BtnNew");
    EXPECT_EQ(ask("select string_agg(purchase_code || center_code, ' ') from erp_purchase_order"), "002001");
    test::whenDialogOpens([](QWidget& dialog) {
        auto& preview = static_cast<print::Preview&>(dialog);
        EXPECT_EQ(preview.view().document().pageCount(), 1); // an empty form
        preview.reject();
    });
    click(orders, "BtnReport");
    command(orders, Tool::Delete);
    EXPECT_EQ(messages.last(), "삭제에 성공하였습니다.");
    EXPECT_EQ(orders.grid().lineCount(), 0);
}

TEST_F(Purchases, TheFocusGoesIntoTheLinesOfTheNewOrderOnly)
{
    leaveOnePartnerEach();
    add("P1");
    tenant().exec("update erp_purchase_order set reg_date = current_date - 1");
    PurchaseFormTypeOption.set(1);
    ReportScreen& orders = open(ShowPurchaseOrderForm);
    test::type(orders, "OptionPurchaseCompany", "\n");
    test::type(orders, "OptionControlCenter", "\n");
    for (const int lastDay : {-1, 0}) {
        const QDate day = QDate::currentDate();
        orders.filters().find<PeriodFilter>()->setPeriod(day.addDays(-7), day.addDays(lastDay));
        EXPECT_EQ(press("BtnNew").contains("목록에 없습니다"), lastDay < 0);
        EXPECT_EQ(orders.grid(1).isAncestorOf(orders.focusWidget()), lastDay == 0);
        EXPECT_EQ(orders.grid().currentRow().has_value(), lastDay == 0);
        EXPECT_EQ(orders.grid(1).lineCount(), 0);
    }
}

TEST_F(Purchases, AVoucherThatWasSetBackCanBeDeleted)
{
    add("P1");
    move("A");
    tenant().exec("update erp_purchase_order set balju_date = current_date - 1");
    for (const char* state : {"Y", "A"})
        move(state);
    EXPECT_EQ(ask("select balju_date from erp_purchase_order"), today) << "ordered anew";
    open(ShowPurchaseOrderForm);
    move("Y");
    EXPECT_EQ(ask("select count(balju_date) from erp_purchase_order"), "0");
    messages.answers = {0};
    command(*screen, Tool::Delete);
    EXPECT_EQ(ask("select count(*) from erp_purchase_order"), "1");
    said();
    command(*screen, Tool::Delete);
    EXPECT_EQ(said(), "전표번호(P1)\n\n삭제하시겠습니까?|삭제에 성공하였습니다.");
}

TEST_F(Purchases, ACentreTypesAMaterialOfAnotherCentre)
{
    add("R1", "4");
    CenterPurchaseShowMoneyOption.set(1);
    become("CENTER1");
    enter(open(ShowPurchaseBanpumForm).grid(1), 0, "jaje_name", "떡볶이소스");
    EXPECT_TRUE(cell(*screen, "DBAdvGrid2", 0, "jaje_name").contains("떡볶이소스"));
    EXPECT_FALSE(isPicked(*screen, "DBAdvGrid2", "release_price")) << "hidden";
}

TEST_F(Purchases, ReturnsAndDisposalsLeaveTheStockWhenConfirmed)
{
    add("R1", "4");
    add("R2", "4");
    add("D1", "5");
    add("D0", "5"); // neither ticked nor current
    const db::Decimal before = stock();
    ReportScreen& returns = open(ShowPurchaseBanpumForm);
    tenant().exec(
        "update erp_purchase_order set balju_date = current_date - right(purchase_order_idx, 1)::integer");
    test::choose(returns, "OptionOrderBy", "반품확정일");
    EXPECT_EQ(column(returns, "DBAdvGrid1", "purchase_order_idx"), QStringList({"R1", "R2"}));
    tenant().exec("update erp_purchase_order set balju_date = null");
    click(returns, "BtnCommand1");
    test::choose(returns, "OptionJeongPyoState", "전체");
    click(returns, "BtnSearch");
    for (const int line : {0, 1})
        returns.grid().model().tick(line, true);
    click(returns, "BtnCommand1");
    EXPECT_EQ(messages.last(), "1 건이 반품확정되었습니다.");
    EXPECT_EQ(cell(returns, "DBAdvGrid1", 0, "balju_date"), today);
    command(returns, Tool::Delete);
    EXPECT_EQ(messages.last(), "확정 전표는 삭제할 수 없습니다.");
    EXPECT_FALSE(isTyped(returns.grid(1), "unit_qty"));
    EXPECT_FALSE(test::find(returns, "BtnListDelete")->isEnabled());
    test::whenDialogOpens([&](QWidget& dialog) {
        EXPECT_FALSE(isTyped(test::gridOf(dialog), "unit_qty"));
        click(dialog, "BtnDelete");
        EXPECT_EQ(messages.last(), "보기만 가능합니다.");
        click(dialog, "BtnCancel");
    });
    command(returns, Tool::Save);

    ReportScreen& disposals = open(ShowPurchaseDisuseForm);
    command(disposals, Tool::Excel);
    const QString sheet = "Report/" + today + "폐기";
    EXPECT_EQ(workbook(sheet).first().rows[1].join('|'),
              "돼지 앞다리살|10|박스|8800888801018|1kg*10|62000|620000|0|620000");
    EXPECT_TRUE(hasNumber(sheet, "620000"));
    EXPECT_FALSE(hasNumber(sheet, "8800888801018")) << "a barcode is none";
    click(disposals, "BtnCommand1");
    EXPECT_EQ(before - stock(), 300);

    ReportScreen& report = open(ShowBaljuBonsaBanpumListForm);
    report.search();
    EXPECT_EQ(cell(report, "AdvStringGrid8", 0, "total_sum"), "1,240,000");

    tenant().exec("update erp_purchase_order set balju_date = current_date - 1");
    for (const char* state : {"Y", "A"}) // taken back and confirmed again
        move(state);
    EXPECT_EQ(ask("select count(*) from erp_purchase_order where balju_date = current_date - 1"), "4");
}

TEST_F(Purchases, OfTwoUsersOneWinsAndTheOtherIsTold)
{
    becomeMember();
    const QString before = lines("1");
    ReportScreen& orders = open(ShowPurchaseOrderForm);
    {
        const test::Rival rival(login.database, "update erp_purchase_order set jeonpyo_state = 'A'");
        enter(orders.grid(1), 0, "unit_qty", "2");
    }
    EXPECT_EQ(messages.last(), "수정 작업에 실패하였습니다.");
    command(orders, Tool::Delete);
    EXPECT_EQ(messages.last(), "확정 전표는 삭제할 수 없습니다.");
    EXPECT_EQ(lines("1"), before);

    ReportScreen& receipts = openBeside(ShowPurchaseIpgoForm);
    enter(receipts.grid(1), 0, "unit_qty", "4");
    EXPECT_EQ(cell(receipts, "DBAdvGrid1", 0, "total_sum"), "248,000");

    move("Y");
    test::whenDialogOpens([&](QWidget& dialog) {
        enter(test::gridOf(dialog), 0, "unit_qty", "2");
        const test::Rival rival(login.database,
                                "delete from erp_purchase_order; delete from erp_purchase_order_list");
        click(dialog, "BtnOK");
        EXPECT_TRUE(messages.last().startsWith("저장에 실패하였습니다."));
        click(dialog, "BtnCancel");
    });
    command(orders, Tool::Save);
    EXPECT_EQ(lines("1"), "");
}

TEST_F(Purchases, TheDialogKeepsWhatAColleagueHasTypedMeanwhile)
{
    add("R1", "4");
    ReportScreen& returns = open(ShowPurchaseBanpumForm);
    test::whenDialogOpens([&](QWidget& dialog) {
        test::workBeside("erp_purchase_order_list_temp", "group_temp_idx", "unit_qty");
        const QByteArray copy =
            "select l::text from erp_purchase_order_list_temp l where group_temp_idx = 'colleague'";
        const QString before = ask(copy);
        enter(test::gridOf(dialog), 0, "release_price", "50000");
        enter(test::gridOf(dialog), 0, "unit_qty", "3");
        clickInNextDialog("BtnUnit2");
        test::doubleClick(dialog, "DBAdvGrid1", 0, "unit_gubun_text");
        EXPECT_EQ(ask(copy), before) << "who works on a copy too";
        enter(returns.grid(1), 0, "unit_qty", "2");
        click(dialog, "BtnOK");
        EXPECT_TRUE(messages.last().startsWith("저장에 실패하였습니다."));
        click(dialog, "BtnCancel");
    });
    command(returns, Tool::Save);
    EXPECT_EQ(lines("4"), "R 2 20 62000 62000 124000");
}

TEST_F(Purchases, WhatIsMissingIsCountedInTheBoxesThatWereOrdered)
{
    // Ordered by weight, received in boxes of 5 kg, which weigh 20 by now.
    add("P1");
    tenant().exec(
        "update erp_purchase_order_list set unit_gubun = 'W', unit_qty = 100, release_price = 6200");
    move("A");
    tenant().exec("update erp_purchase_order_list set (unit_gubun, unit_qty, jaje_qty, release_price) = "
                  "('R', 16, 80, 31000) where form_types = '2'");
    tenant().exec("update ecm_jaje_master set release_weight = 20 where jaje_code = '10001'");
    move("B");
    EXPECT_EQ(lines("3"), "R 4 20 31000 31000 124000");

    const struct {
        const char* weight; // of a box by now
        const char* units;  // in which it's counted, one after the other
        const char *missing, *left;
    } cases[] = {{"5", "R", "R 2 20 62000 62000 124000", "R 1 10 62000 62000 62000"},
                 {"20", "R", "R 2 20 62000 62000 124000", "R 1 10 62000 62000 62000"},
                 {"0", "R", "R 2 20 62000 62000 124000", "R 1 10 62000 62000 62000"},
                 {"5", "W", "W 20 20 6200 62000 124000", "W 10 10 6200 62000 62000"},
                 {"5", "WR", "R 2 20 62000 62000 124000", "R 1 10 62000 62000 62000"}};
    for (const auto& [weight, units, missing, left] : cases) {
        for (const char* table : {"erp_purchase_order", "erp_purchase_order_list"})
            tenant().exec("delete from :table", {{"table", db::Name(table)}});
        tenant().exec("update ecm_jaje_master set release_weight = 10 where jaje_code = '10001'");
        add("P1");
        move("A");
        tenant().exec(
            "update ecm_jaje_master set release_weight = :weight::numeric where jaje_code = '10001'",
            {{"weight", weight}});
        ReportScreen& receipts = open(ShowPurchaseIpgoForm);
        test::whenDialogOpens([&](QWidget& dialog) {
            EXPECT_EQ(cell(dialog, "DBAdvGrid1", 0, "balju_qty"), "10.0");
            for (const char unit : QByteArray(units)) {
                test::whenDialogOpens([&](QWidget& box) {
                    test::type(box, "EditQty", unit == 'W' ? "80" : "8");
                    click(box, unit == 'W' ? "BtnGubun2" : "BtnGubun1");
                    click(box, "BtnOK");
                });
                click(dialog, "BtnSave");
            }
            click(dialog, "BtnOK");
        });
        command(receipts, Tool::Save);
        for (int i = 0; i < 2; ++i) { // taken back and confirmed again
            click(receipts, "BtnCommand1");
            EXPECT_EQ(lines("3"), missing) << weight;
            click(receipts, i == 0 ? "BtnCommand2" : "BtnSearch");
        }
        takeIn(open(ShowPurchaseMiIpgoForm), 10);
        EXPECT_EQ(lines("3"), left) << weight;
        ask("select jaje_miipgo(purchase_order_list_idx, 3) from erp_purchase_order_list where form_types = "
            "'3'");
        move("A");
        move("B");
        EXPECT_EQ(number("select jaje_qty from erp_purchase_order_list where form_types = '3'"), 7);
        EXPECT_EQ(number("select sum(total_sum) from erp_purchase_order_list where form_types in ('2', '3')"),
                  620000);
        ask("select jaje_miipgo(purchase_order_list_idx, 100) from erp_purchase_order_list where form_types "
            "= "
            "'3'");
        EXPECT_EQ(number("select sum(jaje_qty) from erp_purchase_order_list where form_types = '2'"), 100)
            << "no more than was missing";
    }
}

TEST_F(Purchases, AShortfallIsTakenInOnceAndNotAfterItWasSentBack)
{
    tenant().exec("update ecm_jaje_master set tax_sw = '0' where jaje_code = '10001'");
    receiveShort();
    EXPECT_EQ(ask("select jaje_miipgo(purchase_order_list_idx, 0) from erp_purchase_order_list where "
                  "form_types = '3'"),
              "3");
    const QByteArray kept = "select string_agg(l::text, ' ' order by purchase_order_list_idx) from "
                            "erp_purchase_order_list l where purchase_order_idx = 'P1'";
    const QString before = ask(kept);
    add("P2");
    for (const char* state : {"A", "B", "A", "Y"}) // of that one only
        tenant().exec("update erp_purchase_order set jeonpyo_state = :state where purchase_order_idx = 'P2'",
                      {{"state", state}});
    EXPECT_EQ(ask(kept), before);
    EXPECT_EQ(
        ask("select string_agg(form_types, '') from erp_purchase_order_list where purchase_order_idx = 'P2'"),
        "1")
        << "nothing to receive is left";
    tenant().exec("delete from erp_purchase_order where purchase_order_idx = 'P2'");
    ReportScreen& screen = open(ShowPurchaseMiIpgoForm);
    test::whenDialogOpens([&](QWidget& box) {
        EXPECT_EQ(test::find<QAbstractSpinBox>(box, "EditQty")->text(), "20"); // all that is missing
        ask("select jaje_miipgo(purchase_order_list_idx, 5) from erp_purchase_order_list where form_types = "
            "'3'");
        click(box, "bsSkinButton1");
    });
    click(screen, "bsSkinButton1");
    EXPECT_TRUE(messages.last().startsWith("상태가 변경되어"));
    EXPECT_EQ(cell(screen, "DBAdvGrid1", 0, "jaje_qty"), "15.00");
    EXPECT_EQ(
        ask(R"(select string_agg(concat_ws(' ', trim_scale(unit_qty), trim_scale(money_sum), trim_scale(tax_sum),
                                                 trim_scale(total_sum)), ', ' order by form_types)
                     from erp_purchase_order_list where late_date is not null or form_types = '3')"),
        "0.5 31000 3100 34100, 1.5 93000 9300 102300");
    EXPECT_EQ(ask(R"(select concat_ws(' ', trim_scale(money_sum), trim_scale(tax_sum), trim_scale(total_sum),
                                      trim_scale(money_sumi), trim_scale(tax_sumi), trim_scale(total_sumi))
                     from erp_purchase_order)"),
              "620000 62000 682000 651000 65100 716100");
    EXPECT_EQ(screen.window()->focusWidget(), &screen.grid().table()); // Enter must not take in the rest
    screen.grid().model().tick(0, true);
    screen.grid().table().setCurrentIndex({});
    command(screen, Tool::Excel);
    EXPECT_EQ(workbook("Report/" + today + "미입고").first().cell(1, 5), "15");
    screen.grid().goTo(0);
    screen.grid().model().tick(0, false);

    test::choose(screen, "OptionJeongPyoState", "전체");
    click(screen, "BtnCommand1");
    click(screen, "bsSkinButton1");
    EXPECT_EQ(messages.last(), "반송 확정된 제품은 입고 등록할 수 없습니다.");
    EXPECT_EQ(ask("select jaje_miipgo(purchase_order_list_idx, 5) from erp_purchase_order_list where "
                  "form_types = '3'"),
              "2");
}

TEST_F(Purchases, ACentreSeesItsOwnAndNoHiddenMoney)
{
    tenant().exec("update ecm_jaje_master set tax_sw = '0' where jaje_code = '10001'");
    for (const auto& [number, center] : {std::pair("1", "001"), {"2", "002"}}) {
        add(QString("P") + number, "1", 1, center);
        add(QString("R") + number, "4", 1, center);
    }
    move("A");
    CenterPurchaseShowMoneyOption.set(1);
    become("CENTER1");
    for (const auto show : {ShowPurchaseOrderForm, ShowPurchaseIpgoForm}) {
        ReportScreen& screen = open(show);
        EXPECT_EQ(column(screen, "DBAdvGrid1", "purchase_order_idx"), QStringList({"P1"}));
        EXPECT_FALSE(showsMoney(screen, "DBAdvGrid1") || showsMoney(screen, "DBAdvGrid2"));
        if (show != ShowPurchaseOrderForm) continue;
        test::whenDialogOpens([&](QWidget& dialog) {
            auto& preview = static_cast<print::Preview&>(dialog);
            const QString paper = test::texts(preview.view().document(), 0).join('|');
            EXPECT_TRUE(paper.contains("|돼지 앞다리살|1kg*10|박스|0|10.0|0|0|0|")) << paper.toStdString();
            preview.reject();
        });
        click(screen, "BtnReport");
    }
    for (const auto show : {ShowBaljuContrastPurchaseForm, ShowBaljuContrastBanpumForm,
                            ShowIpgoScheduleListForm, ShowBaljuBonsaBanpumListForm}) {
        ReportScreen& report = open(show);
        report.search();
        EXPECT_EQ(column(report, "AdvStringGrid8", "jaje_qty"),
                  QStringList({"100", "100"})); // and its subtotal
        EXPECT_FALSE(showsMoney(report)) << report.objectName().toStdString();
        const auto* centres = report.findChild<QComboBox*>("ComboCenter");
        EXPECT_TRUE(!centres || centres->findText("김포물류센터") < 0);
    }
    tenant().exec("update erp_purchase_order_list set unit_qty = 8, jaje_qty = 80 where form_types = '2'");
    move("B");
    open(ShowPurchaseMiIpgoForm);
    EXPECT_EQ(column(*screen, "DBAdvGrid1", "purchase_order_idx"), QStringList{"P1"});
    EXPECT_FALSE(showsMoney(*screen, "DBAdvGrid1"));
    open(ShowBaljuContrastPurchaseForm).search();
    EXPECT_EQ(cell(*screen, "AdvStringGrid8", 0, "ipgo_jaje_qty"), "80");
    EXPECT_FALSE(showsMoney(*screen)) << "nor of what has come";
    open(ShowJajePurchaseIpgoTotalForm);
    test::choose(*screen, "OptionBrand", "누리봄밥상");
    screen->search();
    ASSERT_EQ(column(*screen, "AdvStringGrid8", "box_qty"), QStringList({"8", "8"}));
    EXPECT_FALSE(showsMoney(*screen));
    test::asMaker("delete from ecm_purchasecompany where purchase_code <> '002';"
                  "update ecm_jaje_master set center_code = '002' where jaje_name = '돼지 목살'");
    add("P3");
    ReportScreen& orders = open(ShowPurchaseOrderForm);
    command(orders, Tool::Excel);
    EXPECT_EQ(workbook("Report/" + today + "발주").first().rows[1].mid(5), QStringList({"0", "0", "0", "0"}));
    test::whenDialogOpens([](QWidget& dialog) {
        EXPECT_EQ(test::find<QLineEdit>(dialog, "EditCenter")->text(), "용인물류센터");
        EXPECT_FALSE(test::find(dialog, "BtnFindCenter")->isEnabled());
        click(dialog, "BtnFindPurchase");
        test::whenDialogOpens([](QWidget& picker) {
            const QStringList offered = column(picker, "DBAdvGrid1", "jaje_name");
            EXPECT_TRUE(offered.contains("돼지 앞다리살"));
            EXPECT_FALSE(offered.contains("돼지 목살")) << "another centre's";
            EXPECT_FALSE(isTyped(test::gridOf(picker), "release_price"));
            test::type(picker, "OptionBarcode", "8800888801018\n");
            EXPECT_EQ(column(picker, "DBAdvGrid1", "jaje_name"), QStringList{"돼지 앞다리살"});
            enter(test::gridOf(picker), 0, "unit_qty", "3");
            EXPECT_FALSE(showsMoney(picker, "DBAdvGrid1"));
            click(picker, "BtnSave");
            click(picker, "BtnClose");
        });
        click(dialog, "BtnInsert");
        EXPECT_EQ(cell(dialog, "DBAdvGrid1", 0, "unit_qty"), "3.0");
        EXPECT_FALSE(showsMoney(dialog, "DBAdvGrid1") || isTyped(test::gridOf(dialog), "release_price"));
        click(dialog, "BtnCancel");
    });
    click(orders, "BtnNew");
}

TEST_F(Purchases, AMarkedCaptionChoosesTheOrder)
{
    add("P1");
    add("P2");
    tenant().exec(
        "update erp_purchase_order set ipgo_pre_date = current_date + 1 where purchase_order_idx = 'P1'");
    ReportScreen& orders = open(ShowPurchaseOrderForm);
    EXPECT_EQ(column(orders, "DBAdvGrid1", "purchase_order_idx"), QStringList({"P2", "P1"}));
    emit orders.grid().table().horizontalHeader()->sectionClicked(
        orders.grid().model().columnOf("ipgo_pre_date"));
    EXPECT_EQ(column(orders, "DBAdvGrid1", "purchase_order_idx"), QStringList({"P1", "P2"}));
}

TEST_F(Purchases, AnOrderOf25LinesTakesTwoPages)
{
    add("P1", "1", 25);
    tenant().exec("update erp_purchase_order_list set unit_qty = 2.26");
    tenant().exec("update erp_purchase_order set ipgo_date = current_date");
    ReportScreen& orders = open(ShowPurchaseOrderForm);
    test::whenDialogOpens([&](QWidget& dialog) {
        auto& preview = static_cast<print::Preview&>(dialog);
        test::picture(preview, "purchase_order_paper");
        const print::Document& document = preview.view().document();
        EXPECT_EQ(document.pageCount(), 2);
        EXPECT_EQ(test::texts(document, 0).count("2.26"), 24);
        QStringList head{"수    신", "들마루농산", "발    신", "용인물류센터"};
        for (const auto& [caption, field] :
             {std::pair("담 당 자", "empnm"), {"전화번호", "emp_telno"}, {"팩스번호", "business_fax"}})
            head +=
                {caption,
                 ask(QByteArray("select purchase_") + field +
                     " from ecm_purchasecompany where franchise_idx = :franchise and purchase_code = '001'"),
                 caption,
                 ask(QByteArray("select center_") + field +
                     " from ecm_controlcenter where franchise_idx = :franchise and center_code = '001'")};
        const QString paper = test::texts(document, 0).join('|');
        for (const QString& text :
             {head.join('|'), "|3|누리된장|14kg|통|38,000|2.26|380,000|38,000|418,000|" + today + "|4|",
              QString("|합  계|54.24|10,215,909|322,091|10,538,000")})
            EXPECT_TRUE(paper.contains(text)) << text.toStdString() << paper.toStdString();
        EXPECT_EQ(test::texts(document, document.pageCount() - 1).last(),
                  cell(orders, "DBAdvGrid1", 0, "total_sum"));
        preview.reject();
    });
    click(orders, "BtnReport");
}

TEST_F(Purchases, TheReportsAgreeWithTheVouchers)
{
    add("P1", "1", 20);
    add("P2", "1", 5);
    add("R1", "4", 2);
    tenant().exec("update ecm_jaje_master set jaje_name = '돼지 목살' where jaje_name = '돼지 앞다리살'");
    move("A");
    for (const auto& [show, lines] : {std::pair(&ShowIpgoScheduleListForm, 21),
                                      {ShowBaljuContrastBanpumForm, 21},
                                      {ShowBaljuBonsaBanpumListForm, 3}}) {
        open(show).search();
        EXPECT_EQ(screen->grid().lineCount(), lines) << "each material, and their sum";
    }
    ReportScreen& contrast = open(ShowBaljuContrastPurchaseForm);
    contrast.search();
    EXPECT_EQ(cell(contrast, "AdvStringGrid8", 0, "totalgap"), "100");
    // It never came
    tenant().exec(R"(
        update erp_purchase_order_list set (unit_qty, jaje_qty, money_sum, tax_sum, total_sum) = (0, 0, 0, 0, 0)
        where form_types = '2' and jaje_code = (select max(jaje_code) from erp_purchase_order_list))");
    tenant().exec("call sum_purchase('P1')");
    move("B");
    EXPECT_EQ(ask("select count(*) from erp_purchase_order_list where form_types = '3'"), "1")
        << "of each line, what is missing of that one";
    contrast.search();
    EXPECT_EQ(cell(contrast, "AdvStringGrid8", 0, "totalgap"), "0");

    const QString total = number("select sum(total_sumi) from erp_purchase_order").toString(0);
    ReportScreen& report = open(ShowJajePurchaseIpgoTotalForm);
    report.search();
    const QStringList money = column(report, "AdvStringGrid8", "money_sum");
    EXPECT_EQ(column(report, "AdvStringGrid8", "total_sum").last(), total);
    EXPECT_EQ(report.grid().lineCount(), 20);
    click(report, "OptionBox");
    report.search();
    EXPECT_EQ(cell(report, "AdvStringGrid8", 0, "day"), ask("select current_date"));
    EXPECT_EQ(column(report, "AdvStringGrid8", "money_sum"), money);
    command(report, Tool::Excel);
    messages.answers = {2};
    command(report, Tool::Excel);
    EXPECT_EQ(messages.texts.filter("겹쳐쓰시겠습니까?").size(), 1);

    // What had been missing counts on the day on which it came, as in the stock.
    tenant().exec("update erp_purchase_order set ipgo_date = current_date - 400 - right(purchase_order_idx, "
                  "1)::integer");
    tenant().exec("update erp_purchase_order_list set late_date = current_date where purchase_order_idx = "
                  "'P2' and form_types = '2'");
    report.search();
    EXPECT_EQ(
        column(report, "AdvStringGrid8", "total_sum").last(),
        number("select total_sumi from erp_purchase_order where purchase_order_idx = 'P2'").toString(0));
    ReportScreen& receipts = open(ShowPurchaseIpgoForm);
    EXPECT_EQ(column(receipts, "DBAdvGrid1", "purchase_order_idx"), QStringList({"P2", "P1"}));
    test::choose(receipts, "OptionOrderBy", "입고완료일");
    EXPECT_EQ(column(receipts, "DBAdvGrid1", "purchase_order_idx"), QStringList({"P1", "P2"}));
    click(receipts, "OptionIngoDate"); // their day of receipt is long ago
    receipts.search();
    EXPECT_EQ(receipts.grid().lineCount(), 0);
}

TEST_F(Purchases, AreNotForStoresAndConsignors)
{
    become("STORE1");
    for (const auto show : {ShowPurchaseOrderForm, ShowPurchaseIpgoForm, ShowPurchaseMiIpgoForm,
                            ShowPurchaseBanpumForm, ShowPurchaseDisuseForm}) {
        show();
        EXPECT_EQ(said(), "권한이 없습니다.");
    }
    TByteLogin::instance().LoginType = ltVendor;
    for (const auto show : {ShowPurchaseOrderForm, ShowStoreBanpumSForm, ShowStoreDisuseForm}) {
        show();
        EXPECT_EQ(said(), "권한이 없습니다.");
    }
}

TEST_F(Purchases, TheListsNarrowByTheirFilters)
{
    tenant().exec("update ecm_jaje_master set tax_sw = '0' where jaje_code = '10001'");
    for (const char* key : {"P1", "P2", "P3", "Old", "Foreign"})
        add(key, "1", 1, QByteArray(key) == "P2" ? "002" : "001");
    add("R1", "4");
    add("D1", "5");
    test::asMaker(R"(
        update erp_purchase_order set reg_date = current_date + time '23:30' where purchase_order_idx = 'P1';
        update erp_purchase_order set reg_date = current_date - 8 where purchase_order_idx = 'Old';
        update erp_purchase_order set franchise_idx = 'FX' where purchase_order_idx = 'Foreign';
        update erp_purchase_order set purchase_code = '002' where purchase_order_idx = 'P2';
        update erp_purchase_order set jeonpyo_state = 'A' where purchase_order_idx in ('P2', 'Old', 'Foreign'))");
    const char* field = "purchase_order_idx";
    // With the days of its first voucher as D.
    const auto lists = [&](const char* item) {
        open(room::windowOf(item));
        QStringList shown{test::filtersOf(*screen)};
        for (const List& list : screen->report().lists)
            shown += test::captioned(*screen, list.name, 0).replace(today, "D");
        return shown.join("||");
    };
    const QString amounts = "공급가 620,000|부가세 62,000|합계액 682,000";
    const QString line =
        "|단위 박스|바코드 8800888801018|규격 1kg*10|단가 62,000|금액 620,000|부가세 62,000|합계 682,000";
    EXPECT_EQ(lists("MENU_fmfmPurchaseOrder"), "전표상태 전체|-7~0|-7~0|정렬 등록일||전표번호∇ P1|전표상태 "
                                               "발주예정|매입처명 들마루농산|물류센터명 용인물류센터"
                                               "|등록일∇ D 23:30:00|" +
                                                   amounts +
                                                   "|입고예정일∇ D||자재명 돼지 앞다리살|수량 10.0" + line);
    for (const auto& [item, key, name] : {std::tuple("MENU_fmPurchaseBanpum", "R1", QString("반품")),
                                          {"MENU_fmPurchaseDisuse", "D1", QString("폐기")}})
        EXPECT_EQ(lists(item), "전표상태 " + name + "예정|-7~0|-7~0|정렬 등록일||전표번호∇ " + key +
                                   "|전표상태 " + name +
                                   "예정|매입처명 들마루농산|물류센터명 용인물류센터|등록일∇ D 00:00:00|" +
                                   amounts + "||자재명 돼지 앞다리살|입고수량 10.00" + line);
    test::expectNarrowing(open(ShowPurchaseOrderForm),
                          {{"OptionJeongPyoState", "발주확정", field, {"P2"}},
                           {"OptionPurchaseCompany", "한아름", field, {"P2"}},
                           {"OptionControlCenter", "용인", field, {"P1", "P3"}}});
    click(*screen, "OptionIngoDate"); // of their confirmation
    screen->search();
    EXPECT_EQ(column(*screen, "DBAdvGrid1", field), QStringList{"P2"});
    EXPECT_EQ(column(open(ShowPurchaseBanpumForm), "DBAdvGrid1", field), QStringList{"R1"});
    EXPECT_EQ(column(open(ShowPurchaseDisuseForm), "DBAdvGrid1", field), QStringList{"D1"});

    tenant().exec("update erp_purchase_order set jeonpyo_state = 'A' where purchase_order_idx = 'P1'");
    tenant().exec(
        "update erp_purchase_order_list set unit_qty = 8, jaje_qty = jaje_qty - 20 where form_types = '2'");
    tenant().exec(
        "update erp_purchase_order set jeonpyo_state = 'B' where purchase_order_idx in ('P2', 'Old')");
    EXPECT_EQ(lists("MENU_fmPurchaseIpgo"), "전표상태 전체|-7~0|-7~0|정렬 발주일||전표번호∇ P2|전표상태 "
                                            "입고확정|매입처명 한아름축산|물류센터명 김포물류센터"
                                            "|발주일∇ D|" +
                                                amounts +
                                                "|입고완료일∇ D||자재명 돼지 앞다리살|입고수량 8.00" + line);
    EXPECT_EQ(test::captioned(*screen, "DBAdvGrid1", -1), "공급가 1,860,000|부가세 186,000|합계액 2,046,000");
    test::expectNarrowing(open(ShowPurchaseIpgoForm),
                          {{"OptionJeongPyoState", "입고확정", field, {"P2", "Old"}},
                           {"OptionPurchaseCompany", "한아름", field, {"P2"}},
                           {"OptionControlCenter", "용인", field, {"P1", "Old"}}});
    tenant().exec(
        "update erp_purchase_order set jeonpyo_state = 'B' where purchase_order_idx in ('P1', 'Foreign')");
    tenant().exec(
        "update erp_purchase_order set ipgo_date = current_date - 8 where purchase_order_idx = 'Old'");
    EXPECT_FALSE(test::find(open(ShowPurchaseMiIpgoForm), "RegStartDate")->isEnabled());
    EXPECT_EQ(lists("MENU_fmPurchaseMiIpgo"),
              "반송상태 반송예정|-7~0|-7~0|정렬 입고일자||전표번호∇ P2|전표상태 입고확정|상태구분 "
              "반송대기|매입처명 한아름축산"
              "|물류센터명 김포물류센터|자재명 돼지 앞다리살|수량 20.00|단가 62,000|금액 124,000|부가세 "
              "12,400|합계 136,400"
              "|바코드 8800888801018|규격 1kg*10|단위 kg|발주일자∇ D|입고일자∇ D");
    tenant().exec("update erp_purchase_order set ipgo_date = current_date - 1, balju_date = current_date - 9 "
                  "where purchase_order_idx = 'P2'");
    open(ShowPurchaseMiIpgoForm);
    EXPECT_EQ(column(*screen, "DBAdvGrid1", field), QStringList({"P1", "P2"}));
    test::choose(*screen, "OptionOrderBy", "전표번호"); // searches at once
    EXPECT_EQ(column(*screen, "DBAdvGrid1", field), QStringList({"P2", "P1"}));
    emit screen->grid().table().horizontalHeader()->sectionClicked(
        screen->grid().model().columnOf("ipgo_date"));
    EXPECT_EQ(column(*screen, "DBAdvGrid1", field), QStringList({"P1", "P2"}));
    tenant().exec("update erp_purchase_order set ipgo_date = current_date where purchase_order_idx = 'P2'");
    test::expectNarrowing(open(ShowPurchaseMiIpgoForm), {{"OptionPurchaseCompany", "한아름", field, {"P2"}},
                                                         {"OptionControlCenter", "용인", field, {"P1"}}});
    screen->search();
    screen->grid().goTo(0);
    command(*screen, Tool::Excel);
    EXPECT_EQ(workbook("Report/" + today + "미입고").first().rows.size(), 2)
        << "its caption and the current one";
    click(*screen, "BtnCommand1");
    EXPECT_EQ(column(*screen, "DBAdvGrid1", field), QStringList{"P1"});
    test::choose(*screen, "OptionJeongPyoState", "반송확정");
    screen->search();
    EXPECT_EQ(column(*screen, "DBAdvGrid1", field), QStringList{"P2"});
}

TEST_F(Purchases, EachReportHasTheMaterialsThatItsFiltersName)
{
    // 돼지 목살 is that of other days and of another franchise.
    for (const QString form : {"1", "4", "5"}) {
        add("V" + form, form, 14);
        for (const char* other : {"Yesterday", "Tomorrow", "Foreign"})
            add(other + form, form, 2);
    }
    test::asMaker(R"(
        delete from erp_purchase_order_list
        where jaje_code <> all(case when purchase_order_idx like 'V%' then array['10001', '10003', '10014'] else array['10002'] end);
        update erp_purchase_order set franchise_idx = 'FX' where purchase_order_idx like 'Foreign%')");
    test::asMaker("update ecm_jaje_pi_1 set use_yn = 'N' where jaje_l1_nm = '소모품';"
                  "update ecm_purchasecompany set purchase_use_yn = 'N' where purchase_name = '맛누리식품'");
    move("A");
    test::asMaker(R"(
        update erp_purchase_order
        set (balju_date, ipgo_pre_date) = (select day, day from (select current_date + case when purchase_order_idx like 'Y%' then -1 else 1 end) d (day))
        where purchase_order_idx ~ '^[YT]')");
    const auto materials = [this] {
        screen->search();
        const auto* suppliers = screen->findChild<QComboBox*>("ComboPurchase");
        EXPECT_TRUE(!suppliers || suppliers->findText("맛누리식품") < 0) << "no longer in use";
        QSet<QString> names;
        for (const db::Row& row : screen->grid().model().rows())
            names += row.text("jaje_name");
        return names;
    };
    const QString pork = "돼지 앞다리살", beef = "차돌박이", paste = "누리된장";
    const auto expectClasses = [&](bool offersStopped) {
        EXPECT_EQ(materials(), QSet({pork, beef, paste})) << screen->objectName().toStdString();
        EXPECT_EQ(screen->findChild<QComboBox*>("OptionJajePI1")->findText("소모품") >= 0, offersStopped);
        test::choose(*screen, "OptionJajePI1", "육류");
        EXPECT_EQ(materials(), QSet({pork, beef})) << screen->objectName().toStdString();
        test::choose(*screen, "OptionJajePI2", "우육");
        EXPECT_EQ(materials(), QSet({beef})) << screen->objectName().toStdString();
    };
    for (const auto show :
         {ShowBaljuBonsaBanpumListForm, ShowBaljuBonsaDisuseListForm, ShowBaljuContrastBanpumForm}) {
        open(show);
        expectClasses(false);
        EXPECT_EQ(cell(*screen, "AdvStringGrid8", 0, "jaje_qty"), "100");
    }
    open(ShowBaljuContrastPurchaseForm);
    EXPECT_EQ(materials(), QSet({pork, beef, paste}));
    EXPECT_EQ(cell(*screen, "AdvStringGrid8", 0, "weight_unit"), "kg");
    open(ShowIpgoScheduleListForm);
    EXPECT_EQ(materials(), QSet({pork, beef, paste}));
    EXPECT_EQ(cell(*screen, "AdvStringGrid8", 0, "weight_unit"), "kg");
    test::type(*screen, "OptionBarcode", "8800888801018");
    EXPECT_EQ(materials(), QSet({pork}));

    move("B");
    test::type(*screen, "OptionBarcode", "");
    EXPECT_EQ(materials(), QSet<QString>()) << "all have come";
    open(ShowJajePurchaseIpgoTotalForm);
    test::asMaker(R"(update ecm_jaje_pi_1 set jaje_l1_nm = '가' || jaje_l1_nm
                     where franchise_idx = 'FX' or brand_idx <> ')" +
                  screen->valueOf("brand").toUtf8() + "'");
    expectClasses(true);
    EXPECT_EQ(cell(*screen, "AdvStringGrid8", 0, "jaje_l1_nm") +
                  cell(*screen, "AdvStringGrid8", 0, "jaje_l2_nm"),
              "육류우육");
}

TEST_F(Purchases, EachReportNarrowsByItsFilters)
{
    // Two suppliers bring 앞다리살 and 된장, and get half of it back; more comes tomorrow.
    for (const QString key : {"P1", "P2", "P3"}) {
        add(key, "1", 14);
        add("R" + key, "4", 14);
    }
    tenant().exec("delete from erp_purchase_order_list where jaje_code not in ('10001', '10014')");
    add("D1", "5", 2); // also of 돼지 목살
    tenant().exec(R"(
        update erp_purchase_order_list
        set (jaje_qty, money_sum, tax_sum, total_sum) = (jaje_qty / 2, money_sum / 2, tax_sum / 2, total_sum / 2)
        where form_types = '4')");
    tenant().exec("update erp_purchase_order_list set release_price = 7000 where jaje_code = '10014' and "
                  "form_types = '4'"); // cheaper than it was bought
    tenant().exec("update erp_purchase_order set note = '파손'");
    tenant().exec("update erp_purchase_order set purchase_code = '002' where purchase_order_idx like '%P2'");
    move("A");
    tenant().exec(
        R"(update erp_purchase_order set balju_date = current_date + 1, ipgo_pre_date = current_date + 1
                     where purchase_order_idx like '%P3')");
    const struct {
        const char* item;
        const char* nameBox;
        QString filters, line; // with today as D
        QList<const char*> fields;
        QStringList ofSupplier, named;
    } cases[] = {
        {"MENU_fmIpgoScheduleList",
         "OptionProdName",
         "조회일자 0~0|거래처 전체|정렬방식 예정일",
         "예정일 D|거래처 들마루농산|품명 돼지 앞다리살|바코드 8800888801018|규격 1kg*10|단위 kg|수량 "
         "100|공급가 620,000|부가세 0|합계액 620,000|입고장소 용인물류센터",
         {"jaje_qty", "money_sum", "tax_sum", "total_sum"},
         {"240", "1,000,000", "38,000", "1,038,000"},
         {"140", "380,000", "38,000", "418,000"}},
        {"MENU_fmBaljuBonsaBanpumList",
         "editJajeName",
         "조회일자 0~0|거래선 전체",
         "일자 D|업체 들마루농산|제품명 누리된장|반품수량 70|금액 209,000|비고 파손",
         {"jaje_qty", "total_sum"},
         {"120", "519,000"},
         {"70", "209,000"}},
        {"MENU_fmBaljuContrastBanpum",
         "editJajeName",
         "그룹기준 거래처|거래처 전체|물류센터 전체|조회일자 0~0",
         "NO 1|상품 돼지 앞다리살|매입단위 kg|매입 수량 100|매입 원가 6,200|매입 금액 620,000|매입 부가세 "
         "0|매입 합계 620,000|반품 수량 50|반품 원가 12,400|반품 금액 310,000|반품 부가세 0|반품 합계 "
         "310,000|소계 수량 50|소계 소계 310,000",
         {"jaje_qty", "total_sum", "banpum_jaje_qty", "banpum_money_sum", "banpum_tax_sum",
          "banpum_total_sum", "jaje_qty_gap", "total_sum_gap"},
         {"240", "1,038,000", "120", "500,000", "19,000", "519,000", "120", "519,000"},
         {"140", "418,000", "70", "190,000", "19,000", "209,000", "70", "209,000"}},
    };
    for (const auto& [item, nameBox, filters, line, fields, ofSupplier, named] : cases) {
        open(room::windowOf(item));
        const auto sums = [&] {
            screen->search();
            QStringList texts;
            for (const char* field : fields)
                texts += column(*screen, "AdvStringGrid8", field).last();
            return texts;
        };
        EXPECT_EQ(test::filtersOf(*screen), filters);
        screen->search();
        EXPECT_EQ(screen->grid().lineCount(), 6); // two materials of each, and their sum
        EXPECT_EQ(test::captioned(*screen, "AdvStringGrid8", 0).replace(today, "D"), line);
        if (fields.size() > 4) {
            EXPECT_EQ(cell(*screen, "AdvStringGrid8", 1, "price") + ' ' +
                          cell(*screen, "AdvStringGrid8", 1, "banpum_price"),
                      "2,714.29 1,000");
        }
        test::choose(*screen, "ComboPurchase", "들마루농산");
        EXPECT_EQ(sums(), ofSupplier) << screen->objectName().toStdString();
        test::type(*screen, nameBox, "된장");
        EXPECT_EQ(sums(), named) << screen->objectName().toStdString();
    }

    // Of 된장, eight boxes come in place of ten.
    tenant().exec(R"(
        update erp_purchase_order_list set (unit_qty, jaje_qty, money_sum, tax_sum, total_sum) = (8, 112, 304000, 30400, 334400)
        where form_types = '2' and jaje_code = '10014')");
    tenant().exec("update erp_purchase_order set jeonpyo_state = 'B' where form_types = '1'");
    tenant().exec("update erp_purchase_order set ipgo_pre_date = '2100-01-01'");
    const auto sums = [&](const QList<const char*>& fields) {
        screen->search();
        QStringList texts;
        for (const char* field : fields)
            texts += column(*screen, "AdvStringGrid8", field).last();
        return texts.join(' ');
    };
    open(room::windowOf("MENU_fmBaljuContrastPurchase"));
    EXPECT_EQ(test::filtersOf(*screen), "조회일자 0~0|매입처 전체");
    test::choose(*screen, "ComboPurchase", "들마루농산");
    screen->search();
    EXPECT_EQ(test::captioned(*screen, "AdvStringGrid8", 1).replace(today, "D"),
              "거래처 들마루농산|품명 누리된장|규격 14kg|단위 kg|발주내역 발주일 D|발주내역 입고예정일 "
              "2100-01-01|발주내역 수량 140|발주내역 공급가 380,000|발주내역 부가세 38,000|발주내역 합계액 "
              "418,000|발주내역 입고예정장소 용인물류센터|입고내역 일자 D|입고내역 수량 112|입고내역 공급가 "
              "304,000|입고내역 부가세 30,400|입고내역 합계액 334,400|입고내역 입고장소 "
              "용인물류센터|발주/입고\n수량차이 28");
    EXPECT_EQ(sums({"jaje_qty", "money_sum", "tax_sum", "total_sum", "ipgo_jaje_qty", "ipgo_money_sum",
                    "ipgo_tax_sum", "ipgo_total_sum", "totalgap"}),
              "240 1,000,000 38,000 1,038,000 212 924,000 30,400 954,400 28");
    open(room::windowOf("MENU_PUR_JAJE_IPGO"));
    EXPECT_EQ(test::filtersOf(*screen), "브랜드 누리봄밥상|입고일자 0~0");
    test::type(*screen, "OptionPurchase", "들마루농산");
    screen->search();
    EXPECT_EQ(test::captioned(*screen, "AdvStringGrid8", 0),
              "매입처명 들마루농산|대분류 김치·장류|중분류 장류|품명 누리된장|규격 14kg|단위 통|수량 "
              "8|매입단가 38,000.00|공급가 304,000|부가세 30,400|매입가 334,400");
    EXPECT_EQ(sums({"box_qty", "money_sum", "tax_sum", "total_sum"}), "18 924,000 30,400 954,400");
    test::choose(*screen, "OptionJajePI1", "김치·장류");
    EXPECT_EQ(sums({"box_qty", "money_sum", "tax_sum", "total_sum"}), "8 304,000 30,400 334,400");
}

TEST_F(Purchases, ReportsKeepCentresApartAndPriceTheUnitShown)
{
    add("P1");
    add("P2", "1", 1, "002");
    move("A");
    open(ShowIpgoScheduleListForm).search();
    EXPECT_EQ(column(*screen, "AdvStringGrid8", "center_name"),
              QStringList({"용인물류센터", "김포물류센터", ""}));
    tenant().exec("update erp_purchase_order set (purchase_code, balju_date) = ('002', current_date - 1) "
                  "where purchase_order_idx = 'P2'");
    for (const auto& [order, first] : {std::pair("거래처", "들마루농산"), {"예정일", "한아름축산"}}) {
        test::choose(*screen, "OptionStoreUse", order); // searches at once
        EXPECT_EQ(cell(*screen, "AdvStringGrid8", 0, "purchase_name"), first);
    }
    tenant().exec("update erp_purchase_order set (purchase_code, balju_date) = ('001', current_date)");
    tenant().exec("update ecm_jaje_master set release_weight = 5"); // those ordered weigh 10
    open(ShowBaljuContrastBanpumForm).search();
    EXPECT_EQ(cell(*screen, "AdvStringGrid8", 0, "price"), "6,200");
    test::choose(*screen, "ComboPurchase", "들마루농산");
    test::choose(*screen, "OptionPurCen", "물류센터");
    EXPECT_EQ(test::filtersOf(*screen), "그룹기준 물류센터|거래처 전체|물류센터 전체|조회일자 0~0");
    for (const QString center : {"용인물류센터", "김포물류센터"}) {
        test::choose(*screen, "ComboCenter", center);
        screen->search();
        EXPECT_EQ(column(*screen, "AdvStringGrid8", "jaje_qty"), QStringList({"100", "100"}));
        EXPECT_EQ(cell(*screen, "AdvStringGrid8", 1, "no"), "[ " + center + " ] 전체합계");
    }
    tenant().exec(
        "update erp_purchase_order_list set unit_gubun = 'W', unit_qty = jaje_qty, release_price = 6200 "
        "where form_types = '2'");
    move("B");
    open(ShowJajePurchaseIpgoTotalForm).search();
    EXPECT_EQ(cell(*screen, "AdvStringGrid8", 0, "price"), "62,000.00");

    leaveOnePartnerEach();
    open(ShowBaljuContrastBanpumForm);
    for (const char* button : {"BtnPurchaseSelect", "BtnCenterSelect"})
        click(*screen, button);
    EXPECT_EQ(test::filtersOf(*screen),
              "그룹기준 거래처|거래처 한아름축산|물류센터 용인물류센터|조회일자 0~0");
}

TEST_F(Purchases, TheSupplyValueLeavesOutIncludedTax)
{
    tenant().exec("update ecm_jaje_master set tax_sw = '2', buy_price1 = 1100 where jaje_code = '10001'");
    add("P1");
    test::whenDialogOpens([&](QWidget& dialog) {
        enter(test::gridOf(dialog), 0, "unit_qty", "20");
        click(dialog, "BtnOK");
    });
    command(open(ShowPurchaseOrderForm), Tool::Save);
    EXPECT_EQ(number("select tax_sum from erp_purchase_order_list"), 2000);
    command(*screen, Tool::Excel);
    EXPECT_EQ(workbook("Report/" + today + "발주").first().rows[1].mid(5),
              QStringList({"1100", "20000", "2000", "22000"}));
    move("A");
    move("B");
    ReportScreen& report = open(ShowJajePurchaseIpgoTotalForm);
    report.search();
    EXPECT_EQ(cell(report, "AdvStringGrid8", 0, "price"), "1,100.00");
    EXPECT_EQ(cell(report, "AdvStringGrid8", 0, "money_sum"), "20,000");
    EXPECT_EQ(cell(report, "AdvStringGrid8", 0, "total_sum"), "22,000");

    test::type(report, "editJajeName", "앞다리살");
    for (const auto& [tax, lines] : {std::pair("과세", 2), {"비과세", 0}}) { // with its sum
        test::choose(report, "optionBugaseType", tax);
        report.search();
        ASSERT_EQ(report.grid().lineCount(), lines) << tax;
        if (lines == 0) continue;
        EXPECT_EQ(cell(report, "AdvStringGrid8", 0, "day"), ask("select current_date"));
    }
}

TEST_F(Purchases, TheTaxOfficesSheetHasItsHeadings)
{
    ASSERT_TRUE(ExportESeroStatementExcel());
    const office::Table sheet = workbook("Report/" + today + "이세로_거래명세서").first();
    EXPECT_EQ(sheet.cell(1, 1), "국세청 전자세금계산서 e세로 엑셀 업로드 파일");
    EXPECT_EQ(sheet.cell(5, 53), "비고4");
    EXPECT_EQ(sheet.rows.value(5).size(), 59);
}
