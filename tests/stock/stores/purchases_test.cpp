// What orders, receipts and returns have in common.
#include "purchases.h"

#include <QTest>

namespace {

using PurchaseEditors = Purchases;

} // namespace

TEST_F(PurchaseEditors, StayOpenOnEnterAndEscape)
{
    for (const auto list : {ShowOrderInMasterForm, ShowReturnInMasterForm}) {
        open(list);
        test::inNextDialog([&](QWidget& editor) {
            for (const Qt::Key key : {Qt::Key_Escape, Qt::Key_Return, Qt::Key_Enter})
                QTest::keyClick(&editor, key);
            test::type(editor, "EditBigo", "급함\n");
            EXPECT_TRUE(editor.isVisible());
            EXPECT_EQ(said(), "") << "nothing was saved";
        });
        command(Tool::New);
    }
}

TEST_F(PurchaseEditors, NeedASupplierAndALine)
{
    for (const auto list : {ShowOrderInMasterForm, ShowReturnInMasterForm}) {
        open(list);
        test::inNextDialog([&](QWidget& editor) {
            EXPECT_TRUE(test::find(editor, "EditStoreName")->property("readOnly").toBool()) << "its own";
            EXPECT_EQ(press("BtnInsert", &editor), "거래처를 선택하여 주십시요!");
            test::type(editor, "EditComName", "새벽\n");
            EXPECT_EQ(press("BtnSave", &editor), "자료가 존재하지 않습니다.");
        });
        command(Tool::New);
    }
}

TEST_F(PurchaseEditors, ACancelledOneLeavesNothing)
{
    enter(ShowOrderInMasterForm, "한길", {{"주방세제", "1", "100"}}, "BtnCancel");
    EXPECT_EQ(soapPrices(), "9800 9900");
    EXPECT_EQ(ask("select count(*) from erp_order_work_client"), "0");
}

TEST_F(Purchases, LinesOfAnotherEditorAreNeitherSavedPricedNorDeleted)
{
    ask("insert into erp_order_work_client (or_work_cd, store_idx, or_c_cd, or_c_mat_cd, or_c_cost, "
        "or_c_quamtity, or_c_money, or_c_sum) "
        "values ('another editor', :store, 1, '0002', 7, 1, 7, 7) returning 1");
    ordered({{"대파", "2"}});
    EXPECT_EQ(test::column(*screen, second, "total"), QStringList{"7,000.00"});
    EXPECT_EQ(ask("select count(*) from erp_material_cost_input where mc_mat_pu_cost = 7"), "0");
    test::inNextDialog([&](QWidget& editor) {
        press("BtnDel", &editor);
        EXPECT_EQ(ask("select count(*) from erp_order_work_client"), "1");
    });
    command(Tool::Save);
}

TEST_F(Purchases, TaxIsSplitOffFromTheOrderToTheLastReceipt)
{
    ask("update erp_material_input set mat_in_tax_division = mat_in_tax_division || ' ' where store_idx = "
        ":store returning 1"); // as others write it
    const QString order = ordered({{"주방세제", "2"}}, "한길");
    EXPECT_EQ(current().replace(order, "V"),
              "전표번호 V|발주일자 " + day(0) + "|거래처명 한길주방|입고날자 " + day(0) +
                  "|상태구분 발주완료|발주금액 18,000.00|발주세액 1,800.00|발주합계 19,800.00|판매금액 0|"
                  "판매세액 0|판매합계 0");
    receive(order, "1", 1);
    EXPECT_EQ(current().replace(order, "V"),
              "전표번호 V|발주일자 " + day(0) + "|거래처명 한길주방|입고날자 " + day(1) +
                  "|상태구분 입고완료|발주금액 18,000.00|발주세액 1,800.00|발주합계 19,800.00|"
                  "입고금액 9,000.00|입고세액 900.00|입고합계 9,900.00|판매금액 0|판매세액 0|판매합계 0");
    goTo(ShowStockInMasterForm, order);
    test::inNextDialog([&](QWidget& editor) {
        EXPECT_EQ(test::captioned(editor, work, 0),
                  "순번 1|자재명 주방세제|규격 1개|발주단위 개|발주단가 9,900.00|발주수량 2.0|"
                  "입고수량 1.0|입고금액 9,000.00|입고부가세 900.00|입고합계 9,900.00|현재고 18.0");
    });
    press("BtnEdit");
    open(ShowYetStockInForm);
    ASSERT_TRUE(screen->grid().goTo({{"yet_statement_cd", order}}));
    EXPECT_EQ(current(), "발주일자 " + day(0) +
                             "|거래처명 한길주방|자재명 주방세제|상태구분 미입고등록|미입고수량 1.0|"
                             "금액 9,000.00|부가세 900.00|합계 9,900.00|입고예정일 " +
                             day(1) + "|순번 1|과세구분 부가세포함");

    receiveLate(order, "1");
    open(ShowOrderAndStockSearchForm);
    ASSERT_TRUE(screen->grid().goTo({{"or_statement_cd", order}}));
    EXPECT_EQ(current(), "매입처 한길주방|자재명 주방세제|규격 1개|단위 개|발주일자 " + day(0) +
                             "|발주수량 2.0|발주금액 18,000.00|부가세 1,800.00|합계액 19,800.00|입고일자 " +
                             day(1) +
                             "|입고수량 2.0|입고금액 18,000.00|부가세 1,800.00|합계 19,800.00|수량차이 0.0");
}

TEST_F(Purchases, AnyChangeMakesAnotherVersion)
{
    const QString order = ordered({{"대파", "5"}});
    receive(order, "5");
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
    ordered({{"대파", "5"}});
    test::loseConnection();
    command(Tool::Delete);
    EXPECT_EQ(said(), "서버가 연결되지 않았습니다.");
}
