/*
 * Drives the dialog that Save opens for a shipped order, where the store enters how much has
 * arrived, and checks both the screen and the tenant's tables. The fixture adds its own rows to
 * the scene of OrderRoad, and the tests then work mainly through inReceipt() or receive(). In
 * states() each letter stands for one order from T1 to T4, so booking T1 turns BYAB into CYAB and
 * booking T4 gives BYAC. Working rows of the dialog share one table with other stores, which is
 * why the destructor looks at that table after each test.
 */
#include "order_road.h"

// A chain whose centre 001 belongs to a partner, who has reported paste of T1 three times; T4 was bought
// directly. Each order also has an empty line, and two that make up for each other.
class PartnerReceipts : public OrderRoad {
  protected:
    PartnerReceipts() : OrderRoad(&scene) { list(ShowStoreBaljuConfirmForm); }
    static void setOut()
    {
        // Must come first: the script updates and copies rows of T1, T3 and T4, and an update or
        // insert ... select that matches nothing does nothing, without an error.
        OrderRoad::setOut();
        test::giveFranchiseKey("F17061500001");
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
    }
    ~PartnerReceipts() override
    {
        // Only the other store's row may be left, with its figures untouched. A test that fills
        // this table under another group has to clear it again.
        EXPECT_EQ(
            ask("select distinct group_idx, ipgo_qty, ipgo_money, ipgo_tax from erp_store_ipgo_temp_pramo"),
            "OTHER,7,700,70");
    }
    // Static, so that its address can be handed to the base class before any member of this object
    // exists.
    static inline test::Scene scene{setOut};

    void inReceipt(const char* order, const std::function<void(QWidget&)>& act)
    {
        goTo(*screen, order);
        // Has to be set up before Save, since that command is what opens the dialog.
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
        // Closing the window is refused, while BtnCancel does close it and leaves T1 at B.
        EXPECT_FALSE(dialog.close());
        test::click(dialog, "BtnCancel");
        EXPECT_FALSE(dialog.isVisible());
    });
    EXPECT_EQ(states(), "BYAB");
}

TEST_F(PartnerReceipts, TakeAtMostWhatWasShipped)
{
    inReceipt("T1", [this](QWidget& dialog) {
        // The dialog adds up lines of the same material: the five lines of T1 become three rows,
        // the last being -1 + 0 + 1 = 0.
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "inbox_qty"), QStringList({"2", "1", "0"}));
        test::typeCell(dialog, "DBAdvGrid1", 0, "ipgo_qty", "3");
        EXPECT_EQ(said(), "입고수량은 출고수량보다 많을 수 없습니다.");
        // 0.5 comes last because the amounts below are worked out from it: 0.5 of 2 shipped makes
        // 1,000 of 4,000, and tax 100 of 400.
        for (const char* quantity : {"1", "2", "0.5"}) {
            test::typeCell(dialog, "DBAdvGrid1", 0, "ipgo_qty", quantity);
            EXPECT_EQ(test::cell(dialog, "DBAdvGrid1", 0, "ipgo_qty"), quantity);
        }
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 0),
                  "자재명 누리된장|규격 14kg|단위 통|발주수량 2|출고수량 2|출가공급가 4,000.00|출고부가세 "
                  "400.00|입고수량 0.5|입고공급가 1,000.00|입고부가세 100.00");
        // Row -1 holds the totals: 0.5 of the paste plus the 1 preset in the second row gives 1.5.
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", -1),
                  "발주수량 3|출고수량 3|출가공급가 5,000.00|출고부가세 500.00|입고수량 1.5|입고공급가 "
                  "2,000.00|입고부가세 200.00");
    });
}

TEST_F(PartnerReceipts, AreNotBookedWhenTheShipmentWasCorrectedMeanwhile)
{
    inReceipt("T1", [this](QWidget& dialog) {
        // The first pass raises the quantities behind the open dialog, so BtnOK reports the change
        // and books nothing. The second restores them, and the same dialog then books: what counts
        // is whether the quantities still match, not whether somebody has touched them.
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
    // The amounts stay those of the 2 units shipped, although only 0.5 was received.
    EXPECT_EQ(test::captioned(*screen, "GridStoreBaljuList", 0),
              "자재명 누리된장|발주수량 2|출고수량 2|입고수량 0.5|단위 통|규격 14kg|단가 2,000|금액 "
              "4,000|부가세 400|합계 4,400");
    EXPECT_EQ(ask("select note, jeonpyo_state, jeonpyo_kind, center_code, money_sum, tax_sum, total_sum "
                  "from erp_store_banpum where note like '미입고%'"),
              "미입고 T1,Y,G,001,3000,300,3300");
    // 2 - 0.5 = 1.5 units are missing, which at 14 kg each is 21 kg and at 2000 each is 3000 plus
    // 300 tax. The single row also shows that lines without a shortage, the empty one and the
    // opposite pair among them, do not get into the return.
    EXPECT_EQ(
        ask("select 'quantity', unit_qty, 'kg', jaje_qty, 'price', release_price, 'bought at', l.buy_price1, "
            "l.buy_price2, 'sums', l.money_sum, l.tax_sum, l.total_sum "
            "from erp_store_banpum join erp_store_banpum_list l using (balju_idx) where note like '미입고%'"),
        "quantity,1.5,kg,21,price,2000,bought at,70,50,sums,3000,300,3300");
}

TEST_F(PartnerReceipts, LeaveTheReturnOfGoodsBoughtDirectlyToTheStore)
{
    EXPECT_TRUE(receive("T4").contains("수동으로 반품전표를 생성"));
    EXPECT_EQ(states(), "BYAC");
    // Here the lines stand singly again, so the pair of -1 and 1 shows as two zeros beside the
    // empty line.
    EXPECT_EQ(test::column(*screen, "GridStoreBaljuList", "IPGO_QTY"),
              QStringList({"0.5", "1", "0", "0", "0"}));
    EXPECT_EQ(ask("select count(*) from erp_store_banpum where note like '미입고%'"), "0");
}

TEST_F(PartnerReceipts, AreReportedWhereTheLineIsKnownOrElseByItsKind)
{
    receive("T1");
    receive("T4");
    const auto reported = [](const char* table) {
        // The table name is bound as db::Name because it is an identifier, not a value.
        return ask("select ord_seq, ipgo_qty from :table where ord_seq like 'T%' order by 1, 2",
                   {{"table", db::Name(table)}});
    };
    // T11 already had rows and gets no further one. T12 had none, so it is added to the table that
    // goes with the kind of T1, while both lines of T4 go to the other table.
    EXPECT_EQ(reported("erp_store_bj_bp_det_pramo"), "T11,1|T11,1|T12,0.5");
    EXPECT_EQ(reported("erp_store_bj_bp_det_si_pramo"), "T11,1|T41,1|T42,0.5")
        << "of what was bought directly";
}

TEST_F(PartnerReceipts, AreOnlyShownOnceTheyAreBooked)
{
    receive("T1");
    inReceipt("T1", [](QWidget& dialog) {
        test::typeCell(dialog, "DBAdvGrid1", 0, "ipgo_qty", "2");
        // The typed 2 is not taken over: the booked 0.5 stays, and BtnOK is disabled.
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
    // The added line brings 7 of the 35 kg; the other 28 are what two units of 14 kg weigh.
    // Deleting while reading also clears group W, as the destructor accepts no rows but those of
    // OTHER.
    EXPECT_EQ(ask("delete from erp_store_ipgo_temp_pramo where group_idx = 'W' returning chulgo_qty::float, "
                  "ord_unit"),
              "1,박스|35,kg");
}
