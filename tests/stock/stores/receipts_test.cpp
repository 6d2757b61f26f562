#include "purchases.h"
#include "subjects/launchers.h"

#include <QScopeGuard>

namespace {

class Receipts : public Purchases {
  protected:
    void inReceipt(const QString& order, const char* button, const std::function<void(QWidget& editor)>& act)
    {
        goTo(ShowStockInMasterForm, order);
        test::inNextDialog(act);
        press(button);
    }
};

} // namespace

TEST_F(Receipts, BeginWithWhatWasOrderedAndShowWhatCame)
{
    const QString order = ordered({{"대파", "5"}, {"두부", "3"}});
    ask("update erp_material_input set mat_in_purchase_unit = '02' where store_idx = :store returning 1"); // from now on
    inReceipt(order, "BtnInsert", [&](QWidget& editor) {
        EXPECT_EQ(header(editor).replace(order, "V"),
                  "입고예정일 " + day(0) + "|발주전표번호 V|입고일자 " + day(0));
        EXPECT_EQ(captionedLines(editor, work),
                  "순번 1|자재명 대파|규격 1개|발주단위 개|발주단가 3,500.00|발주수량 5.0|입고수량 5.0|"
                  "입고금액 17,500.00|입고부가세 0.00|입고합계 17,500.00|현재고 13.0\n"
                  "순번 2|자재명 두부|규격 1개|발주단위 개|발주단가 1,800.00|발주수량 3.0|입고수량 3.0|"
                  "입고금액 5,400.00|입고부가세 0.00|입고합계 5,400.00|현재고 17.0");
        EXPECT_EQ(test::captioned(editor, work, -1), "입고금액 22,900.00|입고부가세 0.00|입고합계 22,900.00");
    });
    receive(order, "3", 2);
    inReceipt(order, "BtnEdit", [&](QWidget& editor) {
        EXPECT_EQ(header(editor).replace(order, "V"), "입고예정일 " + day(2) +
                                                          "|발주전표번호 V|입고전표번호 V|입고일자 " +
                                                          day(2) + "|입고비고 3 도착");
        EXPECT_EQ(test::captioned(editor, work, 0),
                  "순번 1|자재명 대파|규격 1개|발주단위 개|발주단가 3,500.00|발주수량 5.0|입고수량 3.0|"
                  "입고금액 10,500.00|입고부가세 0.00|입고합계 10,500.00|현재고 16.0");
        EXPECT_EQ(test::captioned(editor, work, -1), "입고금액 15,900.00|입고부가세 0.00|입고합계 15,900.00");
    });
}

TEST_F(Receipts, AChangedOneCountsOnceOnItsNewDay)
{
    const QString before = leeksByDay("ipgo_qty");
    const int leeks = stock("대파"), tofu = stock("두부");
    const QString order = ordered({{"대파", "5"}, {"두부", "3"}});
    EXPECT_EQ(stock("대파"), leeks) << "not before it comes";
    receive(order, "3", 2);
    changeReceipt(order, "4", 3);
    EXPECT_EQ(leeksByDay("ipgo_qty"), before + " 3:4");
    EXPECT_EQ(leeksEverywhere(), QList<int>(4, leeks + 4));
    EXPECT_EQ(stock("두부"), tofu + 3);
    EXPECT_EQ(history(order), "자재입고3 자재삭제-3 자재수정4");
    EXPECT_EQ(stored("erp_stockin_master", order), "(V,0001," + day(3) + ",19400,0,19400,V,\"4 도착\")");
    EXPECT_EQ(stored("erp_stockin_client", order),
              "(V,1,0001,1개,01,3500,4,14000,0,14000,V) (V,2,0003,1개,01,1800,3,5400,0,5400,V)");
}

TEST_F(Receipts, ADeletedOneTakesBackWhatCameLateToo)
{
    const QString before = leeksByDay("ipgo_qty");
    const int leeks = stock("대파");
    const QString order = ordered({{"대파", "5"}});
    receive(order, "4", 3);
    receiveLate(order, "1");
    ask("call move_store_material(:store, '0001', current_date, received => -1)"); // it came yesterday
    ask("call move_store_material(:store, '0001', current_date - 1, received => 1)");
    tenant().exec(
        "update erp_material_management set mana_date = current_date - 1 where mana_division = '미입고등록'");
    goTo(ShowStockInMasterForm, order);
    command(Tool::Delete);
    EXPECT_EQ(said(), "경고 : " + order + " 입고전표를 삭제하시겠습니까?");
    EXPECT_EQ(leeksEverywhere(), QList<int>(4, leeks));
    EXPECT_EQ(leeksByDay("ipgo_qty"), before);
    EXPECT_EQ(history(order), "자재입고4 미입고등록1 자재삭제-4 자재삭제-1");
    EXPECT_EQ(missing(order), "");
}

TEST_F(Receipts, AnOrderIsReceivedOnceAndOnlyThenHasAReceiptToChange)
{
    const QString order = ordered({{"대파", "5"}});
    goTo(ShowStockInMasterForm, order);
    EXPECT_EQ(press("BtnEdit"), "입고등록이 안된 발주전표 입니다! 입고등록을 하여 주십시요!");
    EXPECT_EQ(press("BtnBar"), "입고등록이 안되어 있습니다! 먼저 입고등록을 하여 주십시요.");
    command(Tool::Delete);
    EXPECT_EQ(said(), "입고등록이 안된 발주전표는 삭제할 수 없습니다.");
    receive(order, "5");
    EXPECT_EQ(press("BtnInsert"), "입고등록된 발주전표 입니다! 수정작업을 하여 주십시요!");

    test::inNextDialog([&](QWidget& editor) {
        ask("update erp_order_in_master set or_m_state = '발주완료' where or_statement_cd = '" +
            order.toUtf8() + "' returning 1");
        EXPECT_EQ(press("BtnSave", &editor), "입고등록이 안된 발주전표 입니다! 입고등록을 하여 주십시요!");
    });
    press("BtnEdit");
}

TEST_F(Receipts, ATypedPriceBecomesTheSuppliersOnce)
{
    const QString order = ordered({{"주방세제", "1", "300"}}, "한길");
    inReceipt(order, "BtnInsert", [&](QWidget& editor) {
        test::typeCell(editor, work, 0, "or_c_cost", "310");
        EXPECT_EQ(press("BtnSave", &editor), "");
    });
    ordered({{"주방세제", "1", "400"}}, "한길"); // now on offer
    changeReceipt(order, "1");
    EXPECT_EQ(soapPrices(), "9800 9900 300 310 400");
    EXPECT_EQ(ask("select p::text from erp_material_cost_input p where store_idx = :store and mc_mat_pu_cost "
                  "= 310"),
              "(" + store + ",13,0004,0002,4,310," + day(0) + ",Y)");
    goTo(ShowStockInMasterForm, order);
    EXPECT_EQ(test::cell(*screen, first, screen->grid().currentLine(), "st_m_sum"), "310.00");
}

TEST_F(Receipts, FreeGoodsLeaveTheSuppliersPrice)
{
    inReceipt(ordered({{"주방세제", "1"}}, "한길"), "BtnInsert", [&](QWidget& editor) {
        test::typeCell(editor, work, 0, "or_c_cost", "0");
        EXPECT_EQ(press("BtnSave", &editor), "");
    });
    EXPECT_EQ(soapPrices(), "9800 9900");
}

TEST_F(Receipts, OfAnEarlierDayThanTheLastCountAreAskedAbout)
{
    inReceipt(ordered({{"대파", "5"}}), "BtnInsert", [&](QWidget& editor) {
        test::asMaker("insert into erp_stock_count select 'own', store_idx, mat_in_cd, current_date + 1 "
                      "from erp_material_input");
        messages.answers = {2};
        EXPECT_TRUE(press("BtnSave", &editor).startsWith("입고일자 이후에 실사한 자재가 있습니다."));
        test::find<QDateEdit>(editor, "EditInDT")->setDate(QDate::currentDate().addDays(-1));
        EXPECT_EQ(press("BtnSave", &editor), "") << "who says when they came knows it";
    });
}

TEST_F(Receipts, TakeNoDecimalsInPricesAndCloseUnaskedUntilSomethingIsTyped)
{
    const QString order = ordered({{"대파", "5"}});
    inReceipt(order, "BtnInsert", [&](QWidget& editor) {
        test::typeCell(editor, work, 0, "or_c_cost", "310.5");
        EXPECT_EQ(said(), "숫자를 확인해주십시오.");
        test::typeCell(editor, work, 0, "work_quamtity", "9");
        messages.answers = {2};
        EXPECT_FALSE(editor.close());
        EXPECT_EQ(said(), "변경된 사항을 저장하지 않았습니다. 그래도 종료할까요?");
    });
    said();
    goTo(ShowStockInMasterForm, order);
    test::inNextDialog([](QWidget& editor) { EXPECT_TRUE(editor.close()); });
    EXPECT_EQ(press("BtnInsert"), "") << "nothing has been typed";
}

TEST_F(Receipts, TheSlowerOfTwoUsersIsTold)
{
    const int before = stock("대파");
    const QString order = ordered({{"대파", "5"}});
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

TEST_F(Receipts, EachThingThatHasComeGetsALabel)
{
    QStringList labels;
    const auto reset = qScopeGuard([] { launch::ShowBarCodePrint = nullptr; });
    launch::ShowBarCodePrint = [&](QWidget*, const launch::PriceLabel& label) {
        labels += QStringList{label.store,   label.material, label.name,
                              label.barcode, label.price,    QString::number(label.copies)}
                      .join(' ');
        return true;
    };
    const QString order = ordered({{"대파", "3", "4000"}, {"두부", "4", "1900"}, {"애호박", "1"}});
    // Of the last nothing is needed after all; its line stays.
    ask("update erp_order_in_client set or_c_quamtity = 0 where or_c_mat_cd = '0002' and or_statement_cd = "
        "'" +
        order.toUtf8() + "' returning 1");
    inReceipt(order, "BtnInsert", [&](QWidget& editor) {
        test::typeCell(editor, work, 0, "work_quamtity", "0");
        test::gridOf(editor, work).goTo(0);
        EXPECT_TRUE(press("BtnBar", &editor).startsWith("입고등록이 안되어 있거나"));
        test::typeCell(editor, work, 0, "work_quamtity", "2.5");
        EXPECT_EQ(test::cell(editor, work, 0, "work_money"), "10,000.00");
        test::gridOf(editor, work).goTo(0);
        press("BtnBar", &editor);
        EXPECT_EQ(press("BtnSave", &editor), "");
    });
    press("BtnBar");
    EXPECT_EQ(labels,
              (QStringList{store + " 0001 대파 S10001 4,000.00 3", store + " 0001 대파 S10001 4,000 3",
                           store + " 0003 두부 S10003 1,900 4", store + " 0002 애호박 S10002 2,200 1"}));
}
