#include "purchases.h"

namespace {

class LateGoods : public Purchases {
  protected:
    // Stands on the line of an order that came short.
    bool goToLine(const QString& order)
    {
        return screen->grid().goTo(
            {{"yet_statement_cd", order}, {"yet_c_cd", "1"}, {"yet_c_mat_cd", "0001"}});
    }
};

} // namespace

TEST_F(LateGoods, AreThoseMissingFromTheReceiptAsItIsNow)
{
    const QString order = ordered({{"대파", "5"}, {"두부", "3"}});
    receive(order, "3");
    changeReceipt(order, "5");
    EXPECT_EQ(missing(order), "");
    changeReceipt(order, "3", 2);
    ask("update erp_yet_stockin_client set yet_create_date = '" + day(1).toUtf8() +
        "' where yet_or_statement_cd = '" + order.toUtf8() + "' returning 1");
    changeReceipt(order, "4", 3);
    EXPECT_EQ(stored("erp_yet_stockin_client", order),
              QString("(V,1,0001,1개,01,3500,1,3500,0,3500,V,,,,,,미입고등록,0001,%1,%2,%3)")
                  .arg(day(0), day(3), day(1)));
}

TEST_F(LateGoods, AreReadAgainWhenTheUserReturns)
{
    const QString order = ordered({{"대파", "5"}});
    receive(order, "4", 3);
    open(ShowYetStockInForm);
    screen->hide();
    ask("update erp_yet_stockin_client set yet_c_money = 77 where yet_or_statement_cd = '" + order.toUtf8() +
        "' returning 1");
    screen->show(); // coming back from another window
    ASSERT_TRUE(screen->grid().goTo({{"yet_statement_cd", order}}));
    EXPECT_EQ(current(), "발주일자 " + day(0) +
                             "|거래처명 새벽시장 채소|자재명 대파|상태구분 미입고등록|미입고수량 1.0|"
                             "금액 77.00|부가세 0.00|합계 3,500.00|입고예정일 " +
                             day(3) + "|순번 1|과세구분 면세");
}

TEST_F(LateGoods, CountOnceWhenTheyCome)
{
    const int leeks = stock("대파");
    const QString order = ordered({{"대파", "5"}});
    receive(order, "4");
    receiveLate(order, "1");
    EXPECT_EQ(press("BtnRetern"), "미입고등록 상태만 반송이 가능합니다.");
    EXPECT_TRUE(screen->grid().hasFocus()); // Enter books no other line
    changeReceipt(order, "4");
    EXPECT_EQ(stock("대파"), leeks + 5);
    EXPECT_EQ(missing(order), "입고완료1");
    open(ShowOrderAndStockSearchForm);
    ASSERT_TRUE(screen->grid().goTo({{"or_statement_cd", order}}));
    EXPECT_EQ(test::cell(*screen, first, screen->grid().currentLine(), "total_in_sum"), "17,500.00");
}

TEST_F(LateGoods, AreNotSettledWithoutAQuantity)
{
    const QString order = ordered({{"대파", "5"}});
    receive(order, "4");
    open(ShowYetStockInForm);
    ASSERT_TRUE(goToLine(order));
    EXPECT_EQ(press("BtnEdit"), "입고수량을 확인해주십시오.");
    EXPECT_EQ(missing(order), "미입고등록1");
}

TEST_F(LateGoods, AreNeitherBookedTwiceNorForgottenWithoutAQuestion)
{
    const int leeks = stock("대파");
    const QString order = ordered({{"대파", "5"}});
    receive(order, "2");
    open(ShowYetStockInForm);
    ASSERT_TRUE(goToLine(order));
    test::typeCell(*screen, first, screen->grid().currentLine(), "yet_new_c_quamtity", "1");
    messages.answers = {0};
    EXPECT_TRUE(press("BtnEdit").startsWith("남은 수량 2.0은(는) 미입고에서 제외됩니다."));
    EXPECT_EQ(missing(order), "미입고등록3");
    press("BtnEdit");
    EXPECT_EQ(stock("대파"), leeks + 3);

    changeReceipt(order, "4"); // the rest of the five
    EXPECT_EQ(stock("대파"), leeks + 5);
    goTo(ShowStockInMasterForm, order);
    test::inNextDialog([&](QWidget& editor) {
        test::typeCell(editor, work, 0, "work_quamtity", "5");
        messages.answers = {0};
        EXPECT_TRUE(press("BtnSave", &editor).startsWith("미입고 등록에서 이미 입고완료한 자재가 있습니다."));
    });
    press("BtnEdit");
    EXPECT_EQ(stock("대파"), leeks + 5);
}

TEST_F(LateGoods, WhatIsSentBackInsteadIsNotBooked)
{
    const QString order = ordered({{"대파", "5"}});
    receive(order, "0"); // nothing came
    const int leeks = stock("대파");
    open(ShowYetStockInForm);
    ASSERT_TRUE(goToLine(order));
    test::typeCell(*screen, first, screen->grid().currentLine(), "yet_new_c_quamtity", "4");
    for (const char* told : {"", "미입고등록 상태만 반송이 가능합니다."}) {
        ASSERT_TRUE(goToLine(order));
        EXPECT_EQ(press("BtnRetern"), told);
    }
    EXPECT_EQ(press("BtnEdit"), "미입고등록 상태만 입고등록이 가능합니다.");
    EXPECT_EQ(missing(order), "반송완료5");
    EXPECT_EQ(stock("대파"), leeks);
    changeReceipt(order, "2");
    EXPECT_EQ(missing(order), "반송완료5") << "it is settled";
    EXPECT_EQ(stock("대파"), leeks + 2);
}

TEST_F(LateGoods, ALineIsMeantByItsWholeKey)
{
    const QString order = ordered({{"대파", "5"}});
    receive(order, "0");
    // Others that differ in one part of their key.
    ask(R"(insert into erp_yet_stockin_client
           select (jsonb_populate_record(y, '{"yet_or_statement_cd": "OTHER"}' || k.part)).* from erp_yet_stockin_client y,
                  (values ('{"store_idx": "OTHER"}'::jsonb), ('{"yet_statement_cd": "OTHER"}'), ('{"yet_c_cd": 2}'),
                          ('{"yet_c_mat_cd": "0002"}')) k (part)
           where yet_or_statement_cd = ')" +
        order.toUtf8() + "'");
    open(ShowYetStockInForm);
    ASSERT_TRUE(goToLine(order));
    test::typeCell(*screen, first, screen->grid().currentLine(), "yet_new_c_quamtity", "4");
    ASSERT_TRUE(goToLine(order));
    press("BtnRetern");
    EXPECT_EQ(ask("select count(*) from erp_yet_stockin_client where yet_or_statement_cd = 'OTHER' and "
                  "yet_state = '미입고등록' and yet_new_c_quamtity is null"),
              "4");
}

TEST_F(LateGoods, ALineSettledMeanwhileTakesNoQuantity)
{
    const QString order = ordered({{"대파", "5"}});
    receive(order, "0");
    open(ShowYetStockInForm);
    ask("update erp_yet_stockin_client set yet_state = '반송완료' where yet_or_statement_cd = '" +
        order.toUtf8() + "' returning 1"); // by a colleague
    ASSERT_TRUE(goToLine(order));
    test::typeCell(*screen, first, screen->grid().currentLine(), "yet_new_c_quamtity", "4");
    EXPECT_EQ(said(), "수정작업이 실패하였습니다.");
}

TEST_F(LateGoods, ATypedQuantityGoesWithTheReceiptThatTookItIn)
{
    const QString order = ordered({{"대파", "5"}});
    receive(order, "3");
    open(ShowYetStockInForm);
    ASSERT_TRUE(goToLine(order));
    test::typeCell(*screen, first, screen->grid().currentLine(), "yet_new_c_quamtity", "1");
    changeReceipt(order, "4");
    open(ShowYetStockInForm);
    ASSERT_TRUE(goToLine(order));
    EXPECT_EQ(press("BtnEdit"), "입고수량을 확인해주십시오.");
}
