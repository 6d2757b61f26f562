#include "purchases.h"

using test::cell, test::click, test::column;

using ReturnsAndDisposals = Purchases;
using SupplierReturns = Purchases;
using Disposals = Purchases;

namespace {

class TypedReturns : public Purchases {
  protected:
    // A second line of the same material, which stays as it is.
    static void addSecond(const QString& material)
    {
        tenant().exec(R"(
            insert into erp_purchase_order_list
            select (jsonb_populate_record(l, jsonb_build_object('purchase_order_list_idx', 'second' || jaje_code))).*
            from erp_purchase_order_list l where jaje_code = :material)",
                      {{"material", material}});
    }
};

} // namespace

TEST_F(ReturnsAndDisposals, AreTakenOffTheStockWhenConfirmed)
{
    add("R1", "4");
    add("D1", "5");
    add("D0", "5"); // neither ticked nor current
    const db::Decimal before = stock();
    click(open(ShowPurchaseBanpumForm), "BtnCommand1");
    EXPECT_EQ(before - stock(), 100);
    click(open(ShowPurchaseDisuseForm), "BtnCommand1");
    EXPECT_EQ(before - stock(), 200);
}

TEST_F(SupplierReturns, OfTheTickedTheUnconfirmedAreConfirmed)
{
    add("R1", "4");
    add("R2", "4");
    move("A", "R2");
    open(ShowPurchaseBanpumForm);
    test::choose(*screen, "OptionJeongPyoState", "전체");
    click(*screen, "BtnSearch");
    for (const int line : {0, 1})
        screen->grid().model().tick(line, true);
    click(*screen, "BtnCommand1");
    EXPECT_EQ(messages.last(), "1 건이 반품확정되었습니다.");
    EXPECT_EQ(column(*screen, "DBAdvGrid1", "balju_date"), QStringList({today, today}));
}

TEST_F(ReturnsAndDisposals, KeepTheirDayWhenTheyAreConfirmedAgainButOrdersDoNot)
{
    add("R1", "4");
    add("D1", "5");
    add("P1");
    move("A");
    tenant().exec("update erp_purchase_order set balju_date = current_date - 1");
    move("Y");
    EXPECT_EQ(ask("select count(balju_date) from erp_purchase_order where form_types = '1'"), "0");
    move("A");
    EXPECT_EQ(ask("select balju_date from erp_purchase_order where form_types = '1'"), today);
    EXPECT_EQ(ask("select count(*) from erp_purchase_order where balju_date = current_date - 1"), "2");
}

TEST_F(SupplierReturns, ConfirmedOnesAreClosed)
{
    add("R1", "4");
    move("A");
    open(ShowPurchaseBanpumForm);
    test::choose(*screen, "OptionJeongPyoState", "전체");
    click(*screen, "BtnSearch");
    command(Tool::Delete);
    EXPECT_EQ(messages.last(), "확정 전표는 삭제할 수 없습니다.");
    EXPECT_FALSE(isTyped(screen->grid(1), "unit_qty"));
    EXPECT_FALSE(test::find(*screen, "BtnListDelete")->isEnabled());
    inDialog([&](QWidget& dialog) {
        EXPECT_FALSE(isTyped(test::gridOf(dialog), "unit_qty"));
        click(dialog, "BtnDelete");
        EXPECT_EQ(messages.last(), "보기만 가능합니다.");
    });
}

TEST_F(PurchaseLists, OfReturnsAreSortedByTheDayOfTheirConfirmation)
{
    add("R1", "4");
    add("R2", "4");
    open(ShowPurchaseBanpumForm);
    tenant().exec(
        "update erp_purchase_order set balju_date = current_date - right(purchase_order_idx, 1)::integer");
    test::choose(*screen, "OptionOrderBy", "반품확정일");
    EXPECT_EQ(listed(*screen), QStringList({"R1", "R2"}));
}

TEST_F(PurchaseLists, OfReturnsAndDisposalsShowPartnersSumsAndDays)
{
    addVarious();
    for (const auto& [item, key, name] : {std::tuple("MENU_fmPurchaseBanpum", "R1", QString("반품")),
                                          {"MENU_fmPurchaseDisuse", "D1", QString("폐기")}}) {
        EXPECT_EQ(shownBy(item), "전표상태 " + name + "예정|-7~0|-7~0|정렬 등록일||전표번호∇ " + key +
                                     "|전표상태 " + name +
                                     "예정|매입처명 들마루농산|물류센터명 용인물류센터|등록일∇ D 00:00:00|" +
                                     amounts + "||자재명 돼지 앞다리살|입고수량 10.00" + line);
        EXPECT_EQ(listed(*screen), QStringList{key});
    }
}

TEST_F(SupplierReturns, TheDialogLeavesAColleaguesWorkCopyAloneAndKeepsWhatHeHasTyped)
{
    add("R1", "4");
    ReportScreen& returns = open(ShowPurchaseBanpumForm);
    inDialog([&](QWidget& dialog) {
        test::workBeside("erp_purchase_order_list_temp", "group_temp_idx", "unit_qty");
        const QByteArray copy =
            "select l::text from erp_purchase_order_list_temp l where group_temp_idx = 'colleague'";
        const QString before = ask(copy);
        enter(test::gridOf(dialog), 0, "release_price", "50000");
        enter(test::gridOf(dialog), 0, "unit_qty", "3");
        chooseUnit(dialog, "DBAdvGrid1", 0, 'W');
        EXPECT_EQ(ask(copy), before);
        enter(returns.grid(1), 0, "unit_qty", "2");
        click(dialog, "BtnOK");
        EXPECT_TRUE(messages.last().startsWith("저장에 실패하였습니다."));
    });
    EXPECT_EQ(lines("4"), "R 2 20 62000 62000 124000");
}

TEST_F(TypedReturns, KeepThePriceOfTheirBoxInAnotherUnit)
{
    add("R1", "4", 2);
    addSecond("10001");
    tenant().exec("update ecm_jaje_master set release_weight = 5 where jaje_code = '10001'"); // by now
    open(ShowPurchaseBanpumForm);
    chooseUnit(*screen, "DBAdvGrid2", 1, 'W');
    EXPECT_EQ(lines("4"),
              "R 10 100 62000 62000 620000, W 100 100 6200 31000 620000, R 10 100 98000 98000 980000");
}

TEST_F(TypedReturns, TakeAMaterialThatIsOutOfUseAtAPickedPrice)
{
    tenant().exec(
        "update ecm_jaje_master set jaje_use_yn = '1', buy_price2 = 30000 where jaje_name like '%된장%'");
    add("R1", "4", 2);
    open(ShowPurchaseBanpumForm);
    enter(screen->grid(1), 1, "jaje_name", "된장");
    addSecond("10014");
    clickInNextDialog("BtnUnit2");
    test::doubleClick(*screen, "DBAdvGrid2", 1, "release_price");
    EXPECT_EQ(lines("4"), "R 10 100 98000 98000 980000, R 1 14 30000 30000 33000, R 1 14 38000 38000 41800");
    EXPECT_EQ(cell(*screen, "DBAdvGrid1", 0, "total_sum"), "1,054,800");
    enter(screen->grid(1), 1, "unit_qty", "7");
    EXPECT_EQ(ask("select count(*) from erp_purchase_order_list where unit_qty = 7"), "1");
}

TEST_F(TypedReturns, WriteNothingToALineThatBecameAnother)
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

TEST_F(TypedReturns, ARefusedEditListsTheOpenVouchersAnew)
{
    add("R1", "4", 2);
    add("R2", "4");
    ReportScreen& returns = open(ShowPurchaseBanpumForm);
    move("A", "R2");
    enter(returns.grid(1), 0, "unit_qty", "2");
    EXPECT_EQ(listed(returns), QStringList{"R1"});
    EXPECT_EQ(returns.grid(1).lineCount(), 2);
}

TEST_F(Disposals, ThePickersPriceFollowsTheUnit)
{
    tenant().exec(
        "update ecm_jaje_master set unit_gubun = 'W' where jaje_name = '돼지 목살'"); // 10 kg at 98,000
    inNewOne(ShowPurchaseDisuseForm, [&](QWidget& dialog) {
        inPicker(dialog, [&](QWidget& picker) {
            EXPECT_EQ(cell(picker, "DBAdvGrid1", test::lineOf(picker, neck), "release_price"), "9,800");
            test::type(picker, "OptionJajeNM", "앞다리살\n");
            EXPECT_EQ(test::find<QLineEdit>(picker, "OptionJajeNM")->text(), "") << "for the next one";
            chooseUnit(picker, "DBAdvGrid1", 0, 'W');
            enter(test::gridOf(picker), 0, "unit_qty", "2.5");
            enter(test::gridOf(picker), 0, "release_price", "6100");
            click(picker, "BtnSave");
        });
        click(dialog, "BtnOK");
    });
    EXPECT_EQ(lines("5"), "W 2.5 2.5 6100 61000 15250");
}

TEST_F(Disposals, ThePickerLeavesOtherMaterialsAndAColleaguesAlone)
{
    inNewOne(ShowPurchaseDisuseForm, [&](QWidget& dialog) {
        inPicker(dialog, [&](QWidget& picker) {
            test::type(picker, "OptionJajeNM", "앞다리살\n");
            test::workBeside("erp_jaje_master_temp", "group_temp_idx", "unit_qty");
            const QByteArray others =
                "select string_agg(r::text, '' order by r::text) from erp_jaje_master_temp r "
                "where group_temp_idx = 'colleague' or jaje_code <> '10001'";
            const QString before = ask(others);
            chooseUnit(picker, "DBAdvGrid1", 0, 'W');
            enter(test::gridOf(picker), 0, "unit_qty", "2.5");
            enter(test::gridOf(picker), 0, "release_price", "6100");
            EXPECT_EQ(ask(others), before);
            click(picker, "BtnSave");
        });
        EXPECT_EQ(ask("select count(*) from erp_purchase_order_list_temp where group_temp_idx = 'colleague'"),
                  "0");
    });
}

TEST_F(PurchasePapers, AsWorkbooksHaveAmountsAsNumbersAndBarcodesAsText)
{
    add("D1", "5");
    open(ShowPurchaseDisuseForm);
    command(Tool::Excel);
    const QString sheet = "Report/" + today + "폐기";
    EXPECT_EQ(workbook(sheet).first().rows[1].join('|'),
              "돼지 앞다리살|10|박스|8800888801018|1kg*10|62000|620000|0|620000");
    EXPECT_TRUE(hasNumber(sheet, "620000"));
    EXPECT_FALSE(hasNumber(sheet, "8800888801018"));
}
