#include "purchases.h"

using test::cell, test::click;

using PurchaseReceipts = Purchases;

TEST_F(PurchaseReceipts, AreBookedAsTheyCameAndTheRestIsMissing)
{
    add("P1");
    move("A");
    const db::Decimal before = stock();
    open(ShowPurchaseIpgoForm);
    EXPECT_EQ(cell(*screen, "DBAdvGrid1", 0, "total_sum"), "620,000");
    inDialog([&](QWidget& dialog) {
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
    click(*screen, "BtnCommand1");
    EXPECT_EQ(cell(*screen, "DBAdvGrid1", 0, "total_sum"), "496,000");
    EXPECT_EQ(stock() - before, 80);
    EXPECT_EQ(lines("3"), "R 2 20 62000 62000 124000");
    EXPECT_EQ(ask("select count(*) from erp_purchase_order_list_temp"), "0");
}

TEST_F(PurchaseReceipts, TakenBackAndConfirmedAgainKeepWhatCameLate)
{
    add("P1");
    move("A");
    const db::Decimal before = stock();
    receive("8");
    takeIn(12);
    open(ShowPurchaseIpgoForm);
    said();
    EXPECT_EQ(press("BtnCommand2"), "입고 취소하시겠습니까?");
    EXPECT_EQ(stock(), before);
    EXPECT_EQ(lines("3"), "");
    click(*screen, "BtnCommand1");
    EXPECT_EQ(lines("3"), "R 0.8 8 62000 62000 49600");
    EXPECT_EQ(stock() - before, 92);
}

TEST_F(PurchaseReceipts, TheirDayIsCorrectedButNeverEmpty)
{
    add("P1");
    move("A");
    move("B");
    open(ShowPurchaseIpgoForm);
    inDialog([&](QWidget& dialog) {
        test::type(dialog, "EditDate", "");
        click(dialog, "BtnOK");
        EXPECT_EQ(messages.last(), "날짜를 입력하세요.");
        test::type(dialog, "EditDate", yesterday);
        click(dialog, "BtnOK");
    });
    EXPECT_EQ(ask("select ipgo_date from erp_purchase_order where balju_date = current_date"), yesterday);
}

TEST_F(PurchaseReceipts, ThatMayHaveComeAfterACountAreAskedAbout)
{
    add("P1");
    tenant().exec(
        "update erp_purchase_order set (reg_date, ipgo_pre_date) = (current_date - 1, current_date - 1)");
    move("A");
    test::asMaker("insert into erp_stock_count select 'centre', franchise_idx, jaje_code, current_date "
                  "from ecm_jaje_master");
    open(ShowPurchaseIpgoForm);
    messages.answers = {2};
    EXPECT_TRUE(press("BtnCommand1").startsWith("입고예정일 이후에 실사한 자재가 있는 전표가 1 건"));
    inDialog([&](QWidget& dialog) {
        test::type(dialog, "EditIpgoPreDate", QDate::currentDate().toString(Qt::ISODate));
        click(dialog, "BtnOK");
    });
    EXPECT_EQ(press("BtnCommand1"), "입고 확정하시겠습니까?");
    test::asMaker("update erp_stock_count set base_day = base_day + 1 where place = 'centre'");
    press("BtnCommand2");
    EXPECT_EQ(press("BtnCommand1"), "입고 확정하시겠습니까?") << "its day is known";
    press("BtnCommand2");
    tenant().exec("update erp_purchase_order set upd_date = upd_date - interval '1 day'");
    EXPECT_TRUE(press("BtnCommand1").startsWith("입고예정일 이후에")) << "taken back since nothing had come";
}

TEST_F(PurchaseReceipts, SayWhenTheyCountForAnEarlierMonthAndWhenTheirCorrectionsAreLost)
{
    add("P1");
    move("A");
    tenant().exec("update erp_purchase_order set (reg_date, ipgo_pre_date) = (day, day) "
                  "from (select date_trunc('month', current_date) - interval '1 day' as day) last");
    open(ShowPurchaseIpgoForm);
    messages.answers = {0, 0};
    EXPECT_TRUE(press("BtnCommand1").startsWith("입고예정일이 이번 달 이전인 전표가 1 건"));
    tenant().exec("update erp_purchase_order set (reg_date, ipgo_pre_date) = (current_date, current_date)");
    EXPECT_EQ(press("BtnCommand1"), "입고 확정하시겠습니까?");

    for (const auto& [boxes, question] : {std::pair("10", "발주 취소하시겠습니까?"),
                                          std::pair("8", "입고수량이나 단가를 수정한 전표가 1 건")}) {
        open(ShowPurchaseIpgoForm);
        inDialog([&](QWidget& dialog) {
            test::typeCell(dialog, "DBAdvGrid1", 0, "unit_qty", boxes);
            click(dialog, "BtnOK");
        });
        open(ShowPurchaseOrderForm);
        said();
        messages.answers = {0};
        EXPECT_TRUE(press("BtnCommand2").startsWith(question)) << boxes;
    }
}

TEST_F(PurchaseReceipts, OnlyMembersTypeThemIntoTheList)
{
    add("H1");
    for (const auto show : {ShowPurchaseOrderForm, ShowPurchaseIpgoForm}) {
        EXPECT_FALSE(isTyped(open(show).grid(1), "unit_qty")) << "head office has its dialog";
        move("A");
    }
    becomeMember();
    move("A");
    enter(open(ShowPurchaseIpgoForm).grid(1), 0, "unit_qty", "4");
    EXPECT_EQ(cell(*screen, "DBAdvGrid1", 0, "total_sum"), "248,000");
}

TEST_F(PurchaseLists, OfReceiptsShowPartnersSumsAndDays)
{
    addVarious();
    receiveShort();
    move("A", "P1");
    EXPECT_EQ(shownBy("MENU_fmPurchaseIpgo"),
              "전표상태 전체|-7~0|-7~0|정렬 발주일||전표번호∇ P2|전표상태 "
              "입고확정|매입처명 한아름축산|물류센터명 김포물류센터"
              "|발주일∇ D|" +
                  amounts + "|입고완료일∇ D||자재명 돼지 앞다리살|입고수량 8.00" + line);
    EXPECT_EQ(test::captioned(*screen, "DBAdvGrid1", -1), "공급가 1,860,000|부가세 186,000|합계액 2,046,000");
}

TEST_F(PurchaseLists, OfReceiptsNarrowByTheirFilters)
{
    addVarious();
    move("A", "P1");
    for (const char* received : {"P2", "Old"})
        move("B", received);
    const char* field = "purchase_order_idx";
    test::expectNarrowing(open(ShowPurchaseIpgoForm),
                          {{"OptionJeongPyoState", "입고확정", field, {"P2", "Old"}},
                           {"OptionPurchaseCompany", "한아름", field, {"P2"}},
                           {"OptionControlCenter", "용인", field, {"P1", "Old"}}});
}

TEST_F(PurchaseLists, OfReceiptsAreSortedAndNarrowedByTheirDay)
{
    add("P1");
    add("P2");
    move("A");
    move("B");
    tenant().exec("update erp_purchase_order set ipgo_date = current_date - 400 - right(purchase_order_idx, "
                  "1)::integer");
    open(ShowPurchaseIpgoForm);
    EXPECT_EQ(listed(*screen), QStringList({"P2", "P1"})) << "ordered on one day";
    test::choose(*screen, "OptionOrderBy", "입고완료일");
    EXPECT_EQ(listed(*screen), QStringList({"P1", "P2"}));
    click(*screen, "OptionIngoDate");
    screen->search();
    EXPECT_EQ(screen->grid().lineCount(), 0) << "they came long ago";
}
