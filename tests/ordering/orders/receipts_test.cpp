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

TEST_F(Receipts, OfTwoWhoReceiveAtOnceOneIsTold)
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

TEST_F(Receipts, AreOnlyListedForTheMasterOfAGroup)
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

// What 강남점 owes: for all, before the order T2, and with it.
class Debts : public Receipts {
  protected:
    Debts()
    {
        test::asMaker(R"(
            insert into erp_store_balju select m.* from erp_store_balju o, -- of another store
                jsonb_populate_record(o, '{"balju_idx": "S1", "store_idx": "I24010200002"}') m where o.balju_idx = 'T1')");
    }
    static QString owed()
    {
        return ask("select 'all', receivable('I24010200001', null, '2020-03-09'), 'before', min(last_misu), "
                   "'with it', min(misu_sum) from statement_lines(1, 'T2')");
    }
};

TEST_F(Debts, EndWithThePayment)
{
    EXPECT_EQ(owed(), "all,16500,before,5500,with it,11000") << "the payment of T1 has only begun";
    tenant().exec("update erp_loan set state_yn = 'Y'");
    EXPECT_EQ(owed(), "all,11000,before,0,with it,5500");
    tenant().exec("insert into erp_loan values ('T2', 'Y')");
    EXPECT_EQ(owed(), "all,5500,before,0,with it,0");
}

TEST_F(Debts, OnAStatementAreThoseToItsCentre)
{
    tenant().exec("update erp_store_balju set center_code = '002' where balju_idx = 'T1'");
    EXPECT_EQ(owed(), "all,16500,before,0,with it,5500");
}

TEST_F(Debts, AreLessWhatWentBackToTheCentre)
{
    tenant().script(R"(
        update erp_store_balju set center_code = '002' where balju_idx = 'T1';
        insert into erp_store_banpum (balju_idx, store_idx, jeonpyo_state, chulgo_date, center_code, total_sum)
        select code, store, state, case code when 'U0' then '2020-03-03' else '2020-03-04' end::date, center, total
        from (values ('U0', 'I24010200001', 'A', '001', 3000), ('U1', 'I24010200001', 'A', '001', 200), ('U2', 'I24010200001', 'Y', '001', 30),
                     ('U3', 'I24010200002', 'A', '001', 4), ('U4', 'I24010200001', 'A', '002', 5),
                     ('U5', 'I24010200001', 'A', '001', 1000)) r (code, store, state, center, total);
        insert into erp_store_banpum_list (balju_list_idx, balju_idx, jaje_code) values ('U5', 'U5', '10014'))");
    EXPECT_EQ(ask("select 'before', last_misu, 'with it', misu_sum from statement_lines(2, 'U5')"),
              "before,7800,with it,6800");
}

// A chain whose centre 001 belongs to a partner, who has reported paste of T1 three times; T4 was bought
// directly. Each order also has an empty line, and two that make up for each other.
class PartnerReceipts : public OrderRoad {
  protected:
    PartnerReceipts()
    {
        test::giveFranchiseKey(login.database, "F17061500001");
        tenant().script(R"(
            insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, data_01)
            values ('T', 'F17061500001', '1', 'PRAMO_SYNC_CENTER', '001');
            update erp_store_balju set jeonpyo_state = 'B' where balju_idx in ('T1', 'T4');
            insert into erp_store_bj_bp_det_pramo values ('T11', 1, 1), ('T11', 1, 0.9);
            insert into erp_store_bj_bp_det_si_pramo values ('T11', 1, 1);
            insert into erp_store_ipgo_temp_pramo -- another store receives the same
            select 'OTHER', jaje_code, '통', 70, 70, 7000, 700, 7, 700, 70 from ecm_jaje_master where jaje_name = '누리된장';
            update erp_store_balju set jeonpyo_kind = 'G' where balju_idx = 'T1';
            update erp_store_balju_list set buy_price1 = 70, buy_price2 = 50 where balju_idx = 'T1';
            insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty)
            select 'T33', 'T3', jaje_code, 'W', 7, 7 from erp_store_balju_list where balju_list_idx = 'T32'; -- in kg too
            insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, money_sum, tax_sum)
            select concat(o, 4 + i), o, jaje_code, 'R', i, i, 0, 0
            from unnest('{T1,T4}'::text[]) o, generate_series(-1, 1) i, ecm_jaje_master
            where jaje_name = '묵은지' and franchise_idx = 'F17061500001')");
        list(ShowStoreBaljuConfirmForm);
    }
    ~PartnerReceipts() override
    {
        EXPECT_EQ(
            ask("select distinct group_idx, ipgo_qty, ipgo_money, ipgo_tax from erp_store_ipgo_temp_pramo"),
            "OTHER,7,700,70");
    }

    void inReceipt(const char* order, const std::function<void(QWidget&)>& act)
    {
        goTo(*screen, order);
        test::inNextDialog(act);
        command(Tool::Save);
    }
    // Of two units of paste only half a one has arrived.
    QString receive(const char* order)
    {
        inReceipt(order, [](QWidget& dialog) {
            test::typeCell(dialog, "DBAdvGrid1", 0, "ipgo_qty", "0.5");
            test::click(dialog, "BtnOK");
        });
        return said();
    }
};

TEST_F(PartnerReceipts, AreBookedInTheirDialogWhichOnlyItsButtonsClose)
{
    for (const char* button : {"BtnCommand2", "BtnCommand3"})
        EXPECT_FALSE(test::find(*screen, button)->isEnabled());
    inReceipt("T1", [](QWidget& dialog) {
        EXPECT_FALSE(dialog.close());
        test::click(dialog, "BtnCancel");
        EXPECT_FALSE(dialog.isVisible());
    });
    EXPECT_EQ(states(), "BYAB");
}

TEST_F(PartnerReceipts, TakeAtMostWhatWasShipped)
{
    inReceipt("T1", [this](QWidget& dialog) {
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "inbox_qty"), QStringList({"2", "1", "0"}));
        test::typeCell(dialog, "DBAdvGrid1", 0, "ipgo_qty", "3");
        EXPECT_EQ(said(), "입고수량은 출고수량보다 많을 수 없습니다.");
        for (const char* quantity : {"1", "2", "0.5"}) {
            test::typeCell(dialog, "DBAdvGrid1", 0, "ipgo_qty", quantity);
            EXPECT_EQ(test::cell(dialog, "DBAdvGrid1", 0, "ipgo_qty"), quantity);
        }
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 0),
                  "자재명 누리된장|규격 14kg|단위 통|발주수량 2|출고수량 2|출가공급가 4,000.00|출고부가세 "
                  "400.00|입고수량 0.5|입고공급가 1,000.00|입고부가세 100.00");
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", -1),
                  "발주수량 3|출고수량 3|출가공급가 5,000.00|출고부가세 500.00|입고수량 1.5|입고공급가 "
                  "2,000.00|입고부가세 200.00");
    });
}

TEST_F(PartnerReceipts, AreNotBookedWhenTheShipmentWasCorrectedMeanwhile)
{
    inReceipt("T1", [this](QWidget& dialog) {
        for (const QByteArray correction : {"+ 1", "- 1"}) {
            tenant().exec("update erp_store_balju_list set unit_qty = unit_qty " + correction +
                          " where balju_idx like 'T_'");
            EXPECT_EQ(press("BtnOK", &dialog).contains("출고수량이 변경되었습니다."), correction == "+ 1");
        }
    });
    EXPECT_EQ(states(), "CYAB");
}

TEST_F(PartnerReceipts, MakeAReturnOfWhatIsMissing)
{
    EXPECT_TRUE(receive("T1").contains("자동 반품전표가 생성"));
    EXPECT_EQ(states(), "CYAB");
    EXPECT_EQ(test::captioned(*screen, "GridStoreBaljuList", 0),
              "자재명 누리된장|발주수량 2|출고수량 2|입고수량 0.5|단위 통|규격 14kg|단가 2,000|금액 "
              "4,000|부가세 400|합계 4,400");
    EXPECT_EQ(
        ask(R"(select string_agg(concat_ws(' ', note, jeonpyo_state, jeonpyo_kind, center_code, unit_qty, jaje_qty, release_price, buy_price1,
                                              buy_price2, l.money_sum, l.tax_sum, l.total_sum,
                                              (o.money_sum, o.tax_sum, o.total_sum) = (l.money_sum, l.tax_sum, l.total_sum)), ', ')
                     from erp_store_banpum o join erp_store_banpum_list l using (balju_idx) where note like '미입고%')"),
        "미입고 T1 Y G 001 1.5 21 2000 70 50 3000 300 3300 t");
}

TEST_F(PartnerReceipts, LeaveTheReturnOfGoodsBoughtDirectlyToTheStore)
{
    EXPECT_TRUE(receive("T4").contains("수동으로 반품전표를 생성"));
    EXPECT_EQ(states(), "BYAC");
    EXPECT_EQ(test::column(*screen, "GridStoreBaljuList", "IPGO_QTY"),
              QStringList({"0.5", "1", "0", "0", "0"}));
    EXPECT_EQ(ask("select count(*) from erp_store_banpum where note like '미입고%'"), "0");
}

TEST_F(PartnerReceipts, AreReportedWhereTheLineIsKnownOrElseByItsKind)
{
    receive("T1");
    receive("T4");
    const auto reported = [](const char* table) {
        return ask("select ord_seq, ipgo_qty from :table where ord_seq like 'T%' order by 1, 2",
                   {{"table", db::Name(table)}});
    };
    EXPECT_EQ(reported("erp_store_bj_bp_det_pramo"), "T11,1|T11,1|T12,0.5");
    EXPECT_EQ(reported("erp_store_bj_bp_det_si_pramo"), "T11,1|T41,1|T42,0.5")
        << "of what was bought directly";
}

TEST_F(PartnerReceipts, AreOnlyShownOnceTheyAreBooked)
{
    receive("T1");
    inReceipt("T1", [](QWidget& dialog) {
        test::typeCell(dialog, "DBAdvGrid1", 0, "ipgo_qty", "2");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "ipgo_qty"), QStringList({"0.5", "1", "0"}));
        EXPECT_FALSE(test::find(dialog, "BtnOK")->isEnabled());
    });
}

TEST_F(PartnerReceipts, CountWhatWasOrderedInBothUnitsByItsWeight)
{
    tenant().script(R"(
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty)
        select 'T23', balju_idx, jaje_code, 'W', 7, 7 from erp_store_balju_list where balju_list_idx = 'T22';
        call pramo_ipgo_temp_ver2('W', 'T2'))");
    EXPECT_EQ(ask("delete from erp_store_ipgo_temp_pramo where group_idx = 'W' returning chulgo_qty::float, "
                  "ord_unit"),
              "1,박스|35,kg");
}
