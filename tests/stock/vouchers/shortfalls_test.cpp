#include "purchases.h"

#include <QHeaderView>
#include <QSpinBox>

using test::cell, test::click, test::column;

namespace {

// What is missing of a receipt comes late, or is sent back.
class Shortfalls : public Purchases {
  protected:
    // Of ten boxes of 돼지 앞다리살, eight have come, with tax.
    static void missTwo()
    {
        taxPork();
        add("P1");
        move("A");
        receiveShort();
    }
    // Both P1 and P2 have come today, and others that aren't listed.
    static void missVarious()
    {
        addVarious();
        move("A", "P1");
        receiveShort();
        tenant().exec(
            "update erp_purchase_order set ipgo_date = current_date - 8 where purchase_order_idx = 'Old'");
    }
    // What the database answers when so many kg come late.
    static QString comeLate(int quantity)
    {
        return ask("select jaje_miipgo(purchase_order_list_idx, :quantity::integer) "
                   "from erp_purchase_order_list where form_types = '3'",
                   {{"quantity", quantity}});
    }

    struct Receipt {
        const char* weight; // of a box by now; those ordered weigh 10 kg
        const char* units;  // in which eight are counted, one after the other
        const char *missing, *left;
    };
    const QList<Receipt> receipts{{"5", "R", "R 2 20 62000 62000 124000", "R 1 10 62000 62000 62000"},
                                  {"20", "R", "R 2 20 62000 62000 124000", "R 1 10 62000 62000 62000"},
                                  {"0", "R", "R 2 20 62000 62000 124000", "R 1 10 62000 62000 62000"},
                                  {"5", "W", "W 20 20 6200 62000 124000", "W 10 10 6200 62000 62000"},
                                  {"5", "WR", "R 2 20 62000 62000 124000", "R 1 10 62000 62000 62000"}};
    void receive(const Receipt& receipt)
    {
        for (const char* table : {"erp_purchase_order", "erp_purchase_order_list"})
            tenant().exec("delete from :table", {{"table", db::Name(table)}});
        tenant().exec("update ecm_jaje_master set release_weight = 10 where jaje_code = '10001'");
        add("P1");
        move("A");
        tenant().exec(
            "update ecm_jaje_master set release_weight = :weight::numeric where jaje_code = '10001'",
            {{"weight", receipt.weight}});
        open(ShowPurchaseIpgoForm);
        inDialog([&](QWidget& dialog) {
            EXPECT_EQ(cell(dialog, "DBAdvGrid1", 0, "balju_qty"), "10.0");
            for (const char unit : QByteArray(receipt.units))
                setQuantity(dialog, unit == 'W' ? "80" : "8", unit);
            click(dialog, "BtnOK");
        });
        click(*screen, "BtnCommand1");
    }
};

} // namespace

TEST_F(Shortfalls, ThatComeLateJoinTheStockAndTheirOrder)
{
    add("P1");
    move("A");
    const db::Decimal before = stock();
    Purchases::receive("8");
    tenant().exec("insert into erp_purchase_order_list (purchase_order_list_idx, form_types, jaje_qty) "
                  "values ('as much', '3', 20)"); // of another line is missing
    takeIn(12);
    EXPECT_EQ(messages.last(), "자재가 등록되었습니다.");
    EXPECT_EQ(stock() - before, 92);
    EXPECT_EQ(lines("3"), "R 0.8 8 62000 62000 49600");
    EXPECT_EQ(number("select total_sumi from erp_purchase_order"), 570400);

    takeIn(8);
    EXPECT_EQ(lines("3"), "");
    EXPECT_EQ(stock() - before, 100);
    said();
    EXPECT_EQ(press("bsSkinButton1") + press("BtnCommand1"), "") << "nothing is listed any more";
}

TEST_F(Shortfalls, AreCountedInTheBoxesThatWereOrderedAndNoMoreComesLate)
{
    for (const Receipt& receipt : receipts) {
        receive(receipt);
        EXPECT_EQ(lines("3"), receipt.missing) << receipt.weight;
        click(*screen, "BtnCommand2"); // taken back and confirmed again
        click(*screen, "BtnCommand1");
        EXPECT_EQ(lines("3"), receipt.missing) << receipt.weight;
        takeIn(10);
        EXPECT_EQ(lines("3"), receipt.left) << receipt.weight;
        comeLate(3);
        move("A"); // taken back and confirmed again
        move("B");
        EXPECT_EQ(number("select jaje_qty from erp_purchase_order_list where form_types = '3'"), 7);
        EXPECT_EQ(number("select sum(total_sum) from erp_purchase_order_list where form_types in ('2', '3')"),
                  620000);
        comeLate(100);
        EXPECT_EQ(number("select sum(jaje_qty) from erp_purchase_order_list where form_types = '2'"), 100);
    }
}

TEST_F(Shortfalls, OfWhatWasOrderedByWeightAreCountedInTheBoxesThatCame)
{
    add("P1");
    tenant().exec(
        "update erp_purchase_order_list set unit_gubun = 'W', unit_qty = 100, release_price = 6200");
    move("A");
    tenant().exec("update erp_purchase_order_list set (unit_gubun, unit_qty, jaje_qty, release_price) = "
                  "('R', 16, 80, 31000) where form_types = '2'");                              // of 5 kg
    tenant().exec("update ecm_jaje_master set release_weight = 20 where jaje_code = '10001'"); // by now
    move("B");
    EXPECT_EQ(lines("3"), "R 4 20 31000 31000 124000");
}

TEST_F(Shortfalls, AreOfTheirOwnLineAlone)
{
    add("P1", "1", 20);
    move("A");
    tenant().exec(R"(
        update erp_purchase_order_list set (unit_qty, jaje_qty, money_sum, tax_sum, total_sum) = (0, 0, 0, 0, 0)
        where form_types = '2' and jaje_code = (select max(jaje_code) from erp_purchase_order_list))"); // never
                                                                                                        // came
    tenant().exec("call sum_purchase('P1')");
    move("B");
    EXPECT_EQ(ask("select count(*) from erp_purchase_order_list where form_types = '3'"), "1");
}

TEST_F(Shortfalls, StayAsTheyAreWhileAnotherOrderIsReceivedAndTakenBack)
{
    missTwo();
    const QByteArray kept = "select string_agg(l::text, ' ' order by purchase_order_list_idx) from "
                            "erp_purchase_order_list l where purchase_order_idx = 'P1'";
    const QString before = ask(kept);
    add("P2");
    for (const char* state : {"A", "B", "A", "Y"})
        move(state, "P2");
    EXPECT_EQ(ask(kept), before);
    EXPECT_EQ(
        ask("select string_agg(form_types, '') from erp_purchase_order_list where purchase_order_idx = 'P2'"),
        "1")
        << "nothing to receive is left";
}

TEST_F(Shortfalls, ThatAColleagueTookInAreListedAnewAndPricedWithTheirTax)
{
    missTwo();
    EXPECT_EQ(comeLate(0), "3");
    open(ShowPurchaseMiIpgoForm);
    test::whenDialogOpens([&](QWidget& box) {
        EXPECT_EQ(test::find<QAbstractSpinBox>(box, "EditQty")->text(), "20") << "all that is missing";
        comeLate(5);
        click(box, "bsSkinButton1");
    });
    click(*screen, "bsSkinButton1");
    EXPECT_TRUE(messages.last().startsWith("상태가 변경되어"));
    EXPECT_EQ(cell(*screen, "DBAdvGrid1", 0, "jaje_qty"), "15.00");
    EXPECT_EQ(screen->window()->focusWidget(), &screen->grid().table()) << "Enter must not take in the rest";
    EXPECT_EQ(
        ask(R"(select string_agg(concat_ws(' ', trim_scale(unit_qty), trim_scale(money_sum), trim_scale(tax_sum),
                                                 trim_scale(total_sum)), ', ' order by form_types)
                     from erp_purchase_order_list where late_date is not null or form_types = '3')"),
        "0.5 31000 3100 34100, 1.5 93000 9300 102300");
    EXPECT_EQ(ask(R"(select concat_ws(' ', trim_scale(money_sum), trim_scale(tax_sum), trim_scale(total_sum),
                                      trim_scale(money_sumi), trim_scale(tax_sumi), trim_scale(total_sumi))
                     from erp_purchase_order)"),
              "620000 62000 682000 651000 65100 716100");
}

TEST_F(Shortfalls, AreTakenInOneByOneWhateverIsTicked)
{
    missVarious();
    open(ShowPurchaseMiIpgoForm);
    screen->grid().goTo(0);
    screen->grid().model().tickAll(true);
    EXPECT_EQ(press("bsSkinButton1"), "2 건이 선택되어있습니다.\n선택 해제 후 시도해주십시오.");
    screen->grid().model().tick(1, false);
    test::whenDialogOpens([](QWidget& box) {
        test::type(box, "EditQty", "1");
        click(box, "bsSkinButton1");
    });
    EXPECT_EQ(press("bsSkinButton1"), "자재가 등록되었습니다.");
    EXPECT_TRUE(screen->grid().model().tickedRows().isEmpty()) << "the next line is refused for no rest";
}

TEST_F(Shortfalls, ThatWereSentBackComeNoMore)
{
    missTwo();
    open(ShowPurchaseMiIpgoForm);
    test::choose(*screen, "OptionJeongPyoState", "전체");
    click(*screen, "BtnCommand1");
    click(*screen, "bsSkinButton1");
    EXPECT_EQ(messages.last(), "반송 확정된 제품은 입고 등록할 수 없습니다.");
    EXPECT_EQ(comeLate(5), "2");
}

namespace {

class ShortfallList : public Shortfalls {
  protected:
    ShortfallList() { missVarious(); }
};

} // namespace

TEST_F(ShortfallList, ShowsPartnersQuantitiesAndDays)
{
    EXPECT_EQ(shownBy("MENU_fmPurchaseMiIpgo"),
              "반송상태 반송예정|-7~0|-7~0|정렬 입고일자||전표번호∇ P2|전표상태 입고확정|상태구분 "
              "반송대기|매입처명 한아름축산"
              "|물류센터명 김포물류센터|자재명 돼지 앞다리살|수량 20.00|단가 6,200|금액 124,000|부가세 "
              "12,400|합계 136,400"
              "|바코드 8800888801018|규격 1kg*10|단위 kg|발주일자∇ D|입고일자∇ D");
    EXPECT_FALSE(test::find(*screen, "RegStartDate")->isEnabled());
}

TEST_F(ShortfallList, IsSortedByAChosenOrMarkedCaption)
{
    tenant().exec("update erp_purchase_order set ipgo_date = current_date - 1, balju_date = current_date - 9 "
                  "where purchase_order_idx = 'P2'");
    open(ShowPurchaseMiIpgoForm);
    EXPECT_EQ(listed(*screen), QStringList({"P1", "P2"}));
    screen->grid().model().tick(1, true);
    test::choose(*screen, "OptionOrderBy", "전표번호"); // searches at once
    EXPECT_EQ(listed(*screen), QStringList({"P2", "P1"}));
    EXPECT_TRUE(screen->grid().model().isTicked(0));
    emit screen->grid().table().horizontalHeader()->sectionClicked(
        screen->grid().model().columnOf("ipgo_date"));
    EXPECT_EQ(listed(*screen), QStringList({"P1", "P2"}));
    EXPECT_TRUE(screen->grid().model().isTicked(1)) << "the next button means it still";
}

TEST_F(ShortfallList, NarrowsByItsFilters)
{
    const char* field = "purchase_order_idx";
    test::expectNarrowing(open(ShowPurchaseMiIpgoForm), {{"OptionPurchaseCompany", "한아름", field, {"P2"}},
                                                         {"OptionControlCenter", "용인", field, {"P1"}}});
}

TEST_F(Shortfalls, ThatWereSentBackAreListedApart)
{
    missVarious();
    open(ShowPurchaseMiIpgoForm);
    screen->grid().goTo(0);
    click(*screen, "BtnCommand1");
    EXPECT_EQ(listed(*screen), QStringList{"P1"});
    test::choose(*screen, "OptionJeongPyoState", "반송확정");
    screen->search();
    EXPECT_EQ(listed(*screen), QStringList{"P2"});
}

TEST_F(ShortfallList, IsExportedByItsChosenLines)
{
    open(ShowPurchaseMiIpgoForm);
    const auto exported = [this] {
        command(Tool::Excel);
        return workbook("Report/" + today + "미입고").first().rows;
    };
    EXPECT_EQ(exported().size(), 2) << "its caption and the current one";
    screen->grid().model().tick(1, true);
    screen->grid().table().setCurrentIndex({});
    const QList<QStringList> ticked = exported();
    ASSERT_EQ(ticked.size(), 2);
    EXPECT_EQ(ticked[1].mid(2, 4), QStringList({"들마루농산", "용인물류센터", pork, "20"}));
}
