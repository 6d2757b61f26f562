#include "fixture.h"
#include "platform/ui/busy.h"

#include <QAbstractButton>

TEST_F(OrderEntry, ShowsTheHeadOfTheOrder)
{
    edit([](QWidget& dialog) {
        QStringList header;
        for (const char* field : {"EditJeonPyoCode", "EditStoreIdx", "EditBaljuTime", "EditNote"})
            header += test::find<QLineEdit>(dialog, field)->text();
        for (const char* field : {"EditJeonPyoState", "EditJeonPyoKind"})
            header += test::find<QComboBox>(dialog, field)->currentText();
        EXPECT_LT(test::find<QComboBox>(dialog, "EditJeonPyoKind")->findText("미지정"), 0);
        for (const char* field : {"EditBaljuDate", "EditChulgoDate"})
            header += test::find<QDateEdit>(dialog, field)->date().toString(Qt::ISODate);
        EXPECT_EQ(header.join('|'), "V1|강남점|10:20:30|문 앞|수주예정|정발주|2024-06-03|2024-06-04");
        test::picture(dialog, "order_entry");
    });
}

TEST_F(OrderEntry, CountsWhatIsTyped)
{
    edit([](QWidget& dialog) {
        type(dialog, "누리된장", "unit_qty", "2.5");
        EXPECT_EQ(line(dialog, "DBAdvGrid1"), "누리된장|2.5|통|14kg|1,000|2,500|250|2,750");
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", -1),
                  "수량 4.5|단가 3,000|금액 4,500|부가세 450|합계 4,950");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "gtotal_sum"), QStringList({"2,750", "1,100", "1,100"}));
        type(dialog, "깐마늘", "grelease_price", "2000");
        test::whenDialogOpens([](QWidget& units) { test::click(units, "BtnUnit2"); });
        test::doubleClick(dialog, "DBAdvGrid1", 1, "gubun_unit_text"); // 5 kg in a box
        EXPECT_EQ(test::cell(dialog, "DBAdvGrid1", 1, "gtotal_sum"), "2,200");
    });
}

TEST_F(OrderEntry, TakesAQuantityWhileItsUnitIsWrittenSlowly)
{
    edit([](QWidget& dialog) {
        const std::unique_ptr<QObject> busy(ui::showBusyWhileWaiting());
        QObject::connect(&static_cast<LiveGrid&>(test::gridOf(dialog)), &LiveGrid::written,
                         [] { tenant().query("select pg_sleep(0.25)"); });
        test::whenDialogOpens([](QWidget& units) { test::click(units, "BtnUnit2"); });
        test::doubleClick(dialog, "DBAdvGrid1", 0, "gubun_unit_text");
        test::typeCell(dialog, "DBAdvGrid1", 0, "unit_qty", "12");
        EXPECT_EQ(test::cell(dialog, "DBAdvGrid1", 0, "unit_qty"), "12");
    });
}

TEST_F(OrderEntry, SavesTheChangesOfAnOrder)
{
    EXPECT_EQ(edit([](QWidget& dialog) {
                  type(dialog, "누리된장", "unit_qty", "2.5");
                  type(dialog, "깐마늘", "grelease_price", "2000");
                  test::whenDialogOpens([](QWidget& units) { test::click(units, "BtnUnit2"); });
                  test::doubleClick(dialog, "DBAdvGrid1", 1, "gubun_unit_text");
                  add(dialog, {"묵은지", "차돌박이"});
                  type(dialog, "차돌박이", "unit_qty", "0"); // this chain keeps such lines
                  test::choose(dialog, "EditJeonPyoKind", "기타출고");
                  test::type(dialog, "EditNote", "뒷문");
                  test::click(dialog, "BtnOK");
              }),
              "V1");
    EXPECT_EQ(orders(),
              "Y 뒷문 2024-06-04 40050 깐마늘 5 W, 누리된장 2.5 R, 무 1 R, 묵은지 1 R, 차돌박이 0 R");
    EXPECT_EQ(ask("select jeonpyo_kind, money_sum::float, tax_sum::float from erp_store_balju where "
                  "balju_idx = 'V1'"),
              "B,39500,550");
    EXPECT_EQ(ask("select 'kg', jaje_qty::float, 'price', release_price, 'tax', tax_sw, 'bought at', "
                  "buy_price1, buy_price2, "
                  "'sums', money_sum::float, tax_sum::float, total_sum::float from erp_store_balju_list "
                  "where balju_list_idx = 'L1'"),
              "kg,35,price,1000,tax,0,bought at,70,50,sums,2500,250,2750");
    EXPECT_EQ(ask("select count(*) from elg_store_balju where end_date >= start_date and db_mode = 'UPDATE'"),
              "1");
}

TEST_F(OrderEntry, DeletesTheCurrentLineWhenToldSo)
{
    edit([this](QWidget& dialog) {
        test::gridOf(dialog).goTo({{"jaje_name", "무"}});
        messages.answers = {2};
        test::click(dialog, "BtnDelete");
        EXPECT_EQ(test::gridOf(dialog).currentRow()->text("jaje_name"), "무");
        test::click(dialog, "BtnDelete");
        EXPECT_EQ(test::gridOf(dialog).currentRow()->text("jaje_name"), "깐마늘");
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(messages.texts, QStringList(2, "삭제하시겠습니까?"));
    EXPECT_EQ(orders(), "Y 문 앞 2024-06-04 2200 깐마늘 1 R, 누리된장 1 R");
}

TEST_F(OrderEntry, HeadOfficeFillsAnOrderWithoutLines)
{
    tenant().exec("delete from erp_store_balju_list where balju_idx = 'V1'");
    edit([](QWidget& dialog) {
        add(dialog, {"무"});
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(orders(), "Y 문 앞 2024-06-04 15500 무 1 R");
}

TEST_F(OrderEntry, LeavesAnOrderAloneWhenItIsCancelled)
{
    const auto leave = [](QWidget& dialog) { dialog.close(); };
    edit(leave);
    open({.isNew = true, .store = "I24010200001"}, leave);
    EXPECT_EQ(said(), "") << "nothing was typed";
    EXPECT_EQ(edit([](QWidget& dialog) {
                  type(dialog, "무", "unit_qty", "9");
                  dialog.close();
              }),
              "");
    EXPECT_EQ(said(), "변경된 사항을 저장하지 않았습니다. 그래도 종료할까요?");
    EXPECT_EQ(orders(), untouched);
}

// Head office may still move the days of a confirmed order, and nothing else.
TEST_F(OrderEntry, ConfirmedOrdersKeepTheirLines)
{
    tenant().exec("update erp_store_balju set jeonpyo_state = 'A' where balju_idx = 'V1'");
    EXPECT_EQ(edit([](QWidget& dialog) {
                  type(dialog, "무", "unit_qty", "9");
                  test::click(dialog, "BtnInsert");
                  test::click(dialog, "BtnDelete");
                  test::find<QAbstractButton>(dialog, "BtnSave")->click();
                  const auto* note = test::find<QLineEdit>(dialog, "EditNote");
                  EXPECT_TRUE(note->isReadOnly() || !note->isEnabled());
                  test::find<QDateEdit>(dialog, "EditBaljuDate")->setDate({2024, 6, 5});
                  test::find<QDateEdit>(dialog, "EditChulgoDate")->setDate({2024, 6, 7});
                  test::picture(dialog, "order_entry_confirmed");
                  test::click(dialog, "BtnOK");
              }),
              "V1");
    EXPECT_EQ(orders(), QString(untouched).replace("Y 문", "A 문").replace("06-04", "06-07"));
    EXPECT_EQ(ask("select balju_date from erp_store_balju where balju_idx = 'V1'"), "2024-06-05 10:20:30");
    EXPECT_EQ(messages.texts, QStringList(3, "보기만 가능합니다."));
}

using EntryBesideOthers = OrderEntry;

TEST_F(EntryBesideOthers, TwoUsersNeverMixTheirChanges)
{
    const auto other = login.database.session();
    const struct {
        const char *what, *change, *back;
    } cases[] = {
        {"confirmed", "update erp_store_balju set jeonpyo_state = 'A' where balju_idx = 'V1'",
         "update erp_store_balju set jeonpyo_state = 'Y'  where balju_idx = 'V1'"},
        {"changed", "update erp_store_balju set group_idx = 'G9' where balju_idx = 'V1'", "select"},
        {"without its work rows", "delete from erp_store_balju_list_temp where group_temp_idx <> 'ANOTHER'",
         "select"},
    };
    for (const auto& [what, change, back] : cases) {
        EXPECT_EQ(edit([&](QWidget& dialog) {
                      type(dialog, "무", "unit_qty", "9");
                      other->exec(change);
                      test::click(dialog, "BtnOK");
                      EXPECT_TRUE(dialog.isVisible()) << what;
                  }),
                  "");
        other->exec(back);
        EXPECT_EQ(orders(), untouched) << what;
        EXPECT_TRUE(messages.last().startsWith("전표가 변경되어")) << what;
    }
}

// The other user's confirmation is under way when this one saves: the save waits for it, then gives up.
TEST_F(EntryBesideOthers, SavingWaitsForAConfirmationUnderWay)
{
    edit([&](QWidget& dialog) {
        type(dialog, "무", "unit_qty", "9");
        const test::Rival rival(login.database,
                                "update erp_store_balju set jeonpyo_state = 'A' where balju_idx = 'V1'");
        test::click(dialog, "BtnOK");
        EXPECT_TRUE(dialog.isVisible());
    });
    EXPECT_EQ(orders(), QString(untouched).replace("Y 문", "A 문"));
    EXPECT_TRUE(messages.last().startsWith("전표가 변경되어"));
}

TEST_F(OrderEntry, ANewOrderNeedsALineWithAQuantity)
{
    open({.isNew = true, .store = "I24010200001"}, [this](QWidget& dialog) {
        EXPECT_EQ(press("BtnOK", &dialog), "자재 등록이 존재하지 않습니다.");
        add(dialog, {"깐마늘"});
        type(dialog, "깐마늘", "unit_qty", "0");
        EXPECT_EQ(press("BtnOK", &dialog), "자재 등록이 존재하지 않습니다.");
    });
}

TEST_F(OrderEntry, ANewOrderBecomesOneVoucherForEachCentreAndCalendar)
{
    BaljuCenterOption.set(1);
    tenant().script(R"(
        update ecm_jaje_master set buy_price2 = 50, tax_sw = '2' where jaje_name = '무';
        insert into edm_balju_jaje (franchise_idx, jaje_code) select 'FX', jaje_code from test_material where jaje_name = '무')");
    const QString saved = open({.isNew = true, .store = "I24010200001"}, [](QWidget& dialog) {
        add(dialog, {"깐마늘", "무", "콜라 캔", "보리굴비"});
        type(dialog, "깐마늘", "unit_qty", "0"); // left out
        type(dialog, "무", "unit_qty", "3");
        test::find<QDateEdit>(dialog, "EditChulgoDate")->setDate({2030, 1, 2});
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(ask(R"(
        select string_agg(concat_ws(' ', center_code, coalesce(nullif(gubun, 'GROUP'), '-') <> '-', jeonpyo_option, jaje_name,
                                    (o.money_sum, o.tax_sum, o.total_sum) = (l.money_sum, l.tax_sum, l.total_sum),
                                    balju_idx = :saved), ', ' order by center_code, jeonpyo_option)
        from erp_store_balju o join erp_store_balju_list l using (balju_idx) join test_material using (jaje_code)
        where o.group_idx = (select group_idx from erp_store_balju where balju_idx = :saved))",
                  {{"saved", saved}}),
              "001 f A 무 t t, 001 t B 보리굴비 t f, 002 f A 콜라 캔 t f");
    EXPECT_EQ(
        ask("select store_idx, jeonpyo_state, jeonpyo_kind, balju_date::date = sysdate()::date, chulgo_date, "
            "reg_id = upd_id from erp_store_balju where balju_idx = :saved",
            {{"saved", saved}}),
        "I24010200001,Y,A,t,2030-01-02,t");
    EXPECT_EQ(
        ask("select unit_gubun, unit_qty, 'kg', jaje_qty, 'price', release_price::float, 'tax', tax_sw, "
            "'bought at', "
            "buy_price1, buy_price2, 'sums', round(money_sum, 2), round(tax_sum, 2), round(total_sum, 2) "
            "from erp_store_balju_list where balju_idx = :saved",
            {{"saved", saved}}),
        "R,3,kg,54,price,15500,tax,2,bought at,12500,50,sums,42272.73,4227.27,46500.00");
}

TEST_F(OrderEntry, ATypedPriceGetsALineOfItsOwn)
{
    tenant().exec("update ecm_jaje_master set release_price1 = null where jaje_name = '묵은지'");
    edit([](QWidget& dialog) {
        test::whenDialogOpens([](QWidget& picker) {
            for (const char* material : {"무", "깐마늘", "묵은지"})
                type(picker, material, "unit_qty", "2");
            type(picker, "깐마늘", "grelease_price", "15500"); // that of the other one
            type(picker, "누리된장", "unit_qty", "-3");
            test::click(picker, "BtnSave");
            test::click(picker, "BtnClose");
        });
        test::click(dialog, "BtnInsert");
        type(dialog, "묵은지", "unit_qty", "-1");
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(ask(R"(
        select string_agg(concat_ws(' ', jaje_name, trim_scale(unit_qty), trim_scale(release_price)), ', '
                          order by jaje_name, release_price)
        from erp_store_balju_list join test_material using (jaje_code) where balju_idx = 'V1')"),
              "깐마늘 1 1000, 깐마늘 2 15500, 누리된장 -2 1000, 무 3 1000, 묵은지 -1 0");
}

TEST_F(OrderEntry, AMaterialWithoutWeightIsOrderedInBoxes)
{
    tenant().script(R"(
        update ecm_jaje_master set release_weight = 0, unit_gubun = 'W' where jaje_name in ('묵은지', '무');
        update erp_store_balju_list set unit_gubun = 'W', unit_qty = 7 where balju_list_idx = 'L2' -- it had a weight then
        )");
    edit([&](QWidget& dialog) {
        add(dialog, {"무", "묵은지"});
        type(dialog, "묵은지", "unit_qty", "2");
        test::doubleClick(dialog, "DBAdvGrid1", test::gridOf(dialog).currentLine(), "gubun_unit_text");
        test::whenDialogOpens([](QWidget& box) {
            test::click(box, "BtnGubun2");
            test::click(box, "BtnOK");
        });
        test::find<QAbstractButton>(dialog, "BtnSave")->click();
        EXPECT_EQ(messages.texts, QStringList(2, "출고중량이 없는 자재는 단위를 바꿀 수 없습니다."));
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(orders(), "Y 문 앞 2024-06-04 86800 깐마늘 1 R, 누리된장 1 R, 무 1 R, 무 7 W, 묵은지 2 R");
}

TEST_F(OrderEntry, AFranchiseMayHideTheAmountsOfLines)
{
    BaljuShowMoneyFranchiseOption.set(1);
    edit([](QWidget& dialog) {
        const grid::Model& model = test::gridOf(dialog).model();
        QStringList totals;
        for (const char* field : {"unit_qty", "grelease_price", "gmoney_sum", "gtax_sum", "gtotal_sum"})
            totals +=
                test::cell(dialog, "DBAdvGrid1", 0, field) + ' ' + model.footerText(model.columnOf(field));
        EXPECT_EQ(totals, QStringList({"1 37", "0 0", "0 3,000", "0 300", "0 3,300"}))
            << "but not the sums; and quantities add up in kg";
    });
}

TEST_F(OrderEntry, ACentreThatSeesNoMoneyStillCountsBoxes)
{
    become("CENTER1");
    edit([](QWidget& dialog) {
        const grid::Model& model = test::gridOf(dialog).model();
        EXPECT_EQ(model.footerText(model.columnOf("unit_qty")), "3");
        EXPECT_EQ(model.footerText(model.columnOf("gtotal_sum")), "0");
    });
}

// What has no centre or course of its own goes by the store's.
TEST_F(OrderEntry, ASavedOrderTakesWhatGoesTheSameWay)
{
    BaljuCenterOption.set(1);
    BaljuJajeBaesongOption.set(1);
    tenant().script(R"(
        update ecm_jaje_master set center_code = null where jaje_name in ('무', '묵은지', '차돌박이');
        update ecm_jaje_master set course_code = '003' where jaje_name = '차돌박이')");
    edit([](QWidget& dialog) {
        EXPECT_TRUE(line(dialog, "DBAdvGrid1").endsWith("|용인물류센터|매일배송"))
            << qPrintable(line(dialog, "DBAdvGrid1"));
        test::whenDialogOpens([](QWidget& picker) {
            const QStringList offered = test::column(picker, "DBAdvGrid1", "jaje_name");
            EXPECT_TRUE(offered.contains("묵은지"));
            EXPECT_TRUE(line(picker, "DBAdvGrid1", test::lineOf(picker, "묵은지"))
                            .endsWith("|용인물류센터|매일배송"));
            EXPECT_FALSE(offered.contains("차돌박이")) << "another course";
            EXPECT_FALSE(offered.contains("콜라 캔")) << "another centre";
            test::click(picker, "BtnClose");
        });
        test::click(dialog, "BtnInsert");
    });
}

TEST_F(OrderEntry, AStoreWithoutACentreEntersNothing)
{
    test::asMaker("update directory.edm_store_erp set erp_controlcenter_idx = null where erp_store_idx = "
                  "'I24010200001'");
    for (const EntryKind kind : {EntryKind::Order, EntryKind::Return, EntryKind::Disposal}) {
        EXPECT_EQ(open({.kind = kind, .isNew = true, .store = "I24010200001"},
                       [](QWidget& dialog) {
                           add(dialog, {"무"});
                           test::click(dialog, "BtnOK");
                       }),
                  "");
        EXPECT_EQ(messages.last(), "저장에 실패하였습니다:강남점 매장의 관할센터를 확인해주십시오.");
    }
}

TEST_F(OrderEntry, ShowsTheHistoryOfTheCurrentMaterial)
{
    tenant().exec("update erp_store_balju set jeonpyo_state = 'C' where balju_idx = 'V1'");
    edit([](QWidget& dialog) {
        test::whenDialogOpens([](QWidget& history) {
            test::picture(history, "material_history");
            EXPECT_TRUE(test::column(history, "bsSkinDBGrid1", "balju_idx").contains("V1"));
            test::click(history, "BtnClose");
        });
        test::click(dialog, "BtnJego");
    });
}

// A drink comes with its crate: as many of one as of the other, wherever it was typed.
TEST_F(EntryOfOneChain, PartsAreOrderedWithTheirMaterial)
{
    test::giveFranchiseKey("F18121900001");
    tenant().exec(R"(
        insert into ecm_jaje_master_sub (ejms_idx, franchise_idx, jaje_code, sub_jaje_code, use_yn)
        select franchise, franchise, m.jaje_code, s.sub_jaje_code, used
        from ecm_jaje_master_sub s, test_material m, (values ('F18121900001', 'N'), ('FX', 'Y')) o (franchise, used)
        where m.jaje_name = '무')"); // no longer, and elsewhere
    edit([](QWidget& dialog) {
        test::whenDialogOpens([](QWidget& picker) {
            type(picker, "사이다 캔", "unit_qty", "3");
            EXPECT_EQ(test::cell(picker, "DBAdvGrid1", test::lineOf(picker, "콜라 캔"), "unit_qty"), "3");
            test::click(picker, "BtnSave");
            test::click(picker, "BtnClose");
        });
        test::click(dialog, "BtnInsert");
        test::whenDialogOpens([](QWidget& picker) {
            type(picker, "콜라 캔", "grelease_price", "1");
            type(picker, "콜라 캔", "unit_qty", "1");
            test::click(picker, "BtnSave");
            test::click(picker, "BtnClose");
        });
        test::click(dialog, "BtnInsert");
        type(dialog, "사이다 캔", "unit_qty", "5");
        const auto crates = [] {
            return ask("select string_agg(trim_scale(unit_qty)::text, ' ' order by balju_list_idx) "
                       "from erp_store_balju_list_temp join ecm_jaje_master using (franchise_idx, jaje_code) "
                       "where jaje_name = '콜라 캔'");
        };
        EXPECT_EQ(crates(), "5 0");
        test::gridOf(dialog).goTo({{"jaje_name", "콜라 캔"}});
        test::click(dialog, "BtnDelete");
        type(dialog, "사이다 캔", "unit_qty", "6");
        EXPECT_EQ(crates(), "0 6") << "the line that is left takes them";
        test::gridOf(dialog).goTo({{"jaje_name", "사이다 캔"}});
        test::click(dialog, "BtnDelete");
        EXPECT_EQ(crates(), "0 0");
    });
}

TEST_F(OrderEntry, TheHiddenButtonChangesALineInTheInputBox)
{
    edit([](QWidget& dialog) {
        test::whenDialogOpens([](QWidget& box) {
            test::type(box, "EditQty", "3");
            test::type(box, "EditPrice", "500");
            test::click(box, "BtnGubun2");
            test::click(box, "BtnOK");
        });
        test::find<QAbstractButton>(dialog, "BtnSave")->click();
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(orders(), "Y 문 앞 2024-06-04 3850 깐마늘 1 R, 누리된장 3 W, 무 1 R");
}

TEST_F(OrderEntry, ACentreThatSeesNoPricesLeavesThemAlone)
{
    become("CENTER1");
    edit([](QWidget& dialog) {
        test::whenDialogOpens([](QWidget& box) {
            test::type(box, "EditQty", "5");
            EXPECT_TRUE(test::find<QLineEdit>(box, "EditPrice")->isReadOnly());
            test::click(box, "BtnOK");
        });
        test::find<QAbstractButton>(dialog, "BtnSave")->click();
        test::typeCell(dialog, "DBAdvGrid1", 1, "grelease_price", "7");
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(orders(), "Y 문 앞 2024-06-04 7700 깐마늘 1 R, 누리된장 5 R, 무 1 R");
}

TEST_F(EntryOfOneChain, ARoyaltyStaysAsItWasBilled)
{
    test::giveFranchiseKey("F16121200003");
    tenant().exec("update ecm_jaje_master set store_account_yn = '0' where jaje_name = '무'");
    edit([this](QWidget& dialog) {
        type(dialog, "무", "unit_qty", "9");
        type(dialog, "무", "grelease_price", "9");
        test::click(dialog, "BtnDelete");
        EXPECT_EQ(said(), "선택한 자재는 삭제할 수 없습니다.");
        const auto box = test::whenDialogOpens([](QWidget& box) { test::click(box, "BtnCancel"); });
        test::find<QAbstractButton>(dialog, "BtnSave")->click();
        EXPECT_TRUE(box);
        delete box;
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(orders(), QString(untouched).replace(" 1 깐", " 3300 깐"));
}
