#include "order_road.h"

#include "common/lookups.h"
#include "subjects/launchers.h"

#include <QComboBox>
#include <QTest>

// 강남점 pays through the service. T1 and T2 have arrived, T3 is on its way; the payment of T1 has begun.
class Receipts : public OrderRoad {
  protected:
    Receipts()
    {
        launch::ShowGoodsPaymentPage = [this](QWidget*, const QString& order) { paid += order; };
        test::asMaker(R"(
            delete from directory.edm_ksanp;
            insert into directory.edm_ksanp (franchise_idx, ksanp_use_yn) values ('F11062000001', 'Y');
            update erp_store_balju set jeonpyo_state = case balju_idx when 'T3' then 'B' else 'C' end where balju_idx like 'T_';
            insert into erp_loan values ('T1', 'N', '2020-03-05'))");
        become("STORE1");
    }
    ~Receipts() override { launch::ShowGoodsPaymentPage = page_; }

    ReportScreen& list() { return OrderRoad::list(ShowStoreBaljuConfirmForm); }
    QString press(const char* button, const char* order)
    {
        goTo(*screen, order);
        return OrderRoad::press(button);
    }

    QStringList paid;

  private:
    const decltype(launch::ShowGoodsPaymentPage) page_ = launch::ShowGoodsPaymentPage;
};

TEST_F(Receipts, AreBookedForTickedOrders)
{
    tenant().script(R"(
        update erp_store_balju set jeonpyo_state = 'B' where balju_idx in ('T1', 'T2');
        update erp_store_balju set jeonpyo_kind = 'B' where balju_idx = 'T2')");
    tick(list(), {"T1", "T2"});
    EXPECT_EQ(OrderRoad::press("BtnCommand2"), "입고확정 작업을 하시겠습니까?|2 건이 확정되었습니다.");
    EXPECT_EQ(states(), "CCBC");
    EXPECT_EQ(ask("select count(*) from erp_store_balju where balju_idx in ('T1', 'T2') "
                  "and ipgo_date::date = current_date and upd_id = :user"),
              "2");
}

TEST_F(Receipts, TellOfDaysAndPayments)
{
    tenant().exec("update erp_loan set state_yn = 'Y'");
    tenant().exec("update erp_store_balju set ipgo_date = '2020-03-05 09:00' where balju_idx = 'T1'");
    EXPECT_EQ(test::column(list(), "GridStoreBalju", "PAYMENT_STATE"),
              QStringList({"배송중", "입고확정", "결제완료"}));
    EXPECT_EQ(
        test::captioned(*screen, "GridStoreBalju", 2),
        "전표번호 T1|발주일자 2020-03-02 10:30:00|매장명 강남점|관할센터 용인물류센터|출고일자 "
        "2020-03-04|입고일자 2020-03-05 09:00:00|전표상태 결제완료|전표종류 정발주|수주금액 5,000|수주세액 "
        "500|수주합계 5,500|설명 문 앞|등록자 김하늘|수정자 김하늘|결제등록일 2020-03-05 00:00:00");
    test::choose(*screen, "OptionPayMent", "결제대기");
    EXPECT_EQ(orders(*screen), "T3 T2");
}

TEST_F(Receipts, AreTakenBackUnlessAPaymentHasBegun)
{
    list();
    for (const char* state : {"N", "Y"}) {
        tenant().exec("update erp_loan set state_yn = :state", {{"state", state}});
        EXPECT_EQ(press("BtnCommand3", "T1"), "입고취소 작업을 할 수 없습니다.(결제완료 상태)") << state;
    }
    tenant().exec("update erp_store_balju set ipgo_date = '2020-03-05' where balju_idx = 'T2'");
    press("BtnCommand3", "T2");
    EXPECT_EQ(states(), "CBBC");
    EXPECT_NE(test::cell(*screen, "GridStoreBalju", screen->grid().currentLine(), "IPGO_DATE"), "");
}

using ReceiptsOfTwoUsers = Receipts;

TEST_F(ReceiptsOfTwoUsers, OfTwoWhoReceiveAtOnceOneIsTold)
{
    tenant().exec("update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'T1'");
    ReportScreen& screen = list();
    goTo(screen, "T1");
    {
        const test::Rival rival(login.database, "update erp_store_balju set jeonpyo_state = 'C', ipgo_date = "
                                                "'2020-03-05' where balju_idx = 'T1'");
        test::click(screen, "BtnCommand2");
    }
    EXPECT_TRUE(messages.last().startsWith("상태가 변경되어"));
    EXPECT_EQ(ask("select ipgo_date::date from erp_store_balju where balju_idx = 'T1'"), "2020-03-05");
}

TEST_F(Receipts, ArePaidOnce)
{
    list();
    EXPECT_EQ(press("BtnCommand4", "T1"), "이미 결제된 상태입니다.");
    EXPECT_EQ(press("BtnCommand4", "T3"), "입고확정 후 사용할 수 있습니다.");
    goTo(*screen, "T2");
    auto* button = test::find(*screen, "BtnCommand4");
    QTest::mouseClick(button, Qt::LeftButton);
    QTest::mouseDClick(button, Qt::LeftButton);
    QTest::mouseRelease(button, Qt::LeftButton);
    EXPECT_EQ(paid, QStringList("T2"));
}

TEST_F(Receipts, ArePaidByStoresThatUseTheService)
{
    become("HEAD");
    list();
    EXPECT_EQ(press("BtnCommand4", "T2"), "");
    tenant().exec("update directory.edm_ksanp set ksanp_use_yn = 'N'");
    become("STORE1");
    list();
    EXPECT_TRUE(press("BtnCommand4", "T2").startsWith("물품대금 서비스(KSANP) 가입 후"));
    EXPECT_EQ(paid, QStringList());
}

TEST_F(Receipts, AreNotPaidByTheMasterOfAGroup)
{
    become("GROUP");
    list();
    for (const char* button : {"BtnCommand4", "BtnCommand5", "BtnJegoHistoryView"})
        EXPECT_FALSE(test::find(*screen, button)->isEnabled()) << button;
}

TEST_F(Receipts, LeadToTheStockOfTheirMaterial)
{
    list();
    test::whenDialogOpens([](QWidget& history) {
        EXPECT_EQ(test::find<QLineEdit>(history, "EditJajeName")->text(), "누리된장");
        EXPECT_EQ(test::find<QLineEdit>(history, "EditJego")->text().remove(','),
                  GetMaterialLastQty("F11062000001", "10014").toString(0));
        test::click(history, "BtnClose");
    });
    test::click(*screen, "BtnJegoHistoryView");
}
