#include "ordering/orders/order_road.h"

#include "common/options.h"
#include "common/ordering/order_rules.h"
#include "common/ordering/vouchers.h"
#include "ordering/orders/entry/U_StoreBaljuForm.h"
#include "ordering/orders/entry/U_StoreBaljuRegister.h"
#include "ordering/orders/paper/statement_page.h"
#include "support/sheet.h"

#include <QAbstractButton>
#include <QComboBox>
#include <QDateEdit>
#include <QElapsedTimer>
#include <QLabel>
#include <QProcess>

using namespace ordering::orders;

// Orders of the demo chain's stores.
class OrderEntry : public test::OneReport {
  protected:
    OrderEntry()
    {
        BaljuShowMoneyFranchiseOption.set(0);
        tenant().script(R"(
            create temp table test_material as
            select franchise_idx, jaje_code, jaje_name from ecm_jaje_master where franchise_idx = 'F11062000001';
            insert into erp_store_balju (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date,
                                         chulgo_date, note, center_code, baesong_idx, group_idx, total_sum)
            values ('V1', 'V1', 'I24010200001', 'Y', 'A', '2024-06-03 10:20:30', '2024-06-04', '문 앞', '001', '001', 'G0', 1);
            insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty,
                                              release_price, tax_sw, buy_price1, buy_price2, money_sum, tax_sum, total_sum)
            select 'L' || i, 'V1', jaje_code, 'R', 1, release_weight, 1000, '0', 70, 50, 1000, 100, 1100
            from (values (1, '누리된장'), (2, '무'), (3, '깐마늘')) l (i, name)
            join ecm_jaje_master on jaje_name = name and franchise_idx = 'F11062000001')");
        orderElsewhere("V1");
    }

    // Opens the dialog, lets `act` work in it and closes it; returns the key of what was saved.
    QString open(const Entry& entry, const std::function<void(QWidget&)>& act)
    {
        test::whenDialogOpens([&](QWidget& dialog) {
            act(dialog);
            if (dialog.isVisible()) test::click(dialog, "BtnCancel");
        });
        const QString elsewhere = orderedElsewhere(), saved = ShowStoreBaljuRegisterDialog(nullptr, entry);
        EXPECT_EQ(orderedElsewhere(), elsewhere) << "another user's dialog";
        EXPECT_EQ(ask("select count(*) from erp_store_balju_list_temp where group_temp_idx <> 'ANOTHER'"),
                  "0");
        return saved;
    }
    QString edit(const std::function<void(QWidget&)>& act) { return open({.voucher = "V1"}, act); }
    static void type(QWidget& dialog, const char* material, const char* field, const char* text)
    {
        const int line = test::gridOf(dialog).model().find({{"jaje_name", material}});
        test::typeCell(dialog, "DBAdvGrid1", line, field, text);
    }
    // Adds one unit of each material.
    static void add(QWidget& dialog, const QList<const char*>& materials)
    {
        const auto waiting = test::whenDialogOpens([&](QWidget& picker) {
            for (const char* material : materials)
                type(picker, material, "unit_qty", "1");
            test::click(picker, "BtnSave");
            test::click(picker, "BtnClose");
        });
        test::click(dialog, "BtnInsert");
        delete waiting;
    }
    // The headers that lines belong to, with their lines.
    static QString orders(const char* condition = "balju_idx = 'V1'")
    {
        return ask(QByteArray(R"(
            select string_agg(concat_ws(' ', o.jeonpyo_state, o.note, o.chulgo_date, round(o.total_sum), lines), '; ' order by lines)
            from erp_store_balju o
            join (select balju_idx, string_agg(concat_ws(' ', jaje_name, trim_scale(unit_qty), unit_gubun), ', ' order by jaje_name, unit_gubun) as lines
                  from erp_store_balju_list join test_material using (jaje_code) group by balju_idx) l using (balju_idx)
            where )") +
                   condition);
    }
    static constexpr auto untouched = "Y 문 앞 2024-06-04 1 깐마늘 1 R, 누리된장 1 R, 무 1 R";
};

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

TEST_F(OrderEntry, TwoUsersNeverMixTheirChanges)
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
TEST_F(OrderEntry, SavingWaitsForAConfirmationUnderWay)
{
    const db::Server& server = tenant().server();
    const auto isWaiting = [&, session = login.database.session()](const char* event) {
        QElapsedTimer timer;
        timer.start();
        while (timer.elapsed() < 5000)
            if (session->value("select count(*) from pg_stat_activity where datname = current_database() and "
                               "wait_event = :event",
                               {{"event", event}}) != "0")
                return true;
        return false;
    };
    QProcess psql;
    edit([&](QWidget& dialog) {
        type(dialog, "무", "unit_qty", "9");
        psql.start(
            "psql",
            {"-h", server.host, "-p", QString::number(server.port), "-U", server.user, "-d", server.database,
             "-c",
             QString(
                 "begin; set search_path to %1, public; update erp_store_balju set jeonpyo_state = 'A' where "
                 "balju_idx = 'V1'; select pg_sleep(0.5); commit")
                 .arg(server.searchPath.value(0))});
        ASSERT_TRUE(isWaiting("PgSleep"));
        test::click(dialog, "BtnOK");
        EXPECT_TRUE(psql.waitForFinished());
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
    EXPECT_EQ(ask(R"(
        select concat_ws(' ', store_idx, jeonpyo_state, jeonpyo_kind, balju_date::date = sysdate()::date, chulgo_date, reg_id = upd_id, l.unit_gubun,
                         unit_qty, jaje_qty, release_price::float, tax_sw, buy_price1, buy_price2, round(l.money_sum, 2), round(l.tax_sum, 2),
                         round(l.total_sum, 2))
        from erp_store_balju join erp_store_balju_list l using (balju_idx) where balju_idx = :saved)",
                  {{"saved", saved}}),
              "I24010200001 Y A t 2030-01-02 t R 3 54 15500 2 12500 50 42272.73 4227.27 46500.00");
}

// 콜라 캔 goes with course 003, all else with the store's.
class CoursesOfMaterials : public OrderEntry {
  protected:
    CoursesOfMaterials()
    {
        BaljuCenterOption.set(1);
        tenant().exec("update ecm_jaje_master set course_code = '003' where jaje_name = '콜라 캔'");
    }
    // Orders something of each; returns the courses of the vouchers.
    QString order()
    {
        const QString saved = open({.isNew = true, .store = "I24010200001"}, [](QWidget& dialog) {
            add(dialog, {"무", "콜라 캔"});
            test::click(dialog, "BtnOK");
        });
        return ask(R"(
            select string_agg(baesong_idx, ' ' order by center_code) from erp_store_balju
            where group_idx = (select group_idx from erp_store_balju where balju_idx = :saved))",
                   {{"saved", saved}});
    }
};

TEST_F(CoursesOfMaterials, AreThoseOfTheirVouchers)
{
    EXPECT_EQ(order(), "001 003");
}

TEST_F(CoursesOfMaterials, HoldAStoreWhileTheyAreClosedUnlessTheMaterialHasACalendar)
{
    BaljuJajeBaesongOption.set(1);
    test::asMaker(R"(
        update directory.edm_store_erp set yeosin_enabled = 'N';
        update ecm_baesongcourse set baesongcourse_time = case baesongcourse_code when '003' then '01000100'
            else concat('0', to_char(sysdate(), 'D'), '000', to_char(sysdate() + interval '2 days', 'D'), '00') end)");
    become("STORE1");
    EXPECT_EQ(order(), "");
    EXPECT_EQ(said(), "배송일자가 존재하지 않습니다.");
    tenant().exec(R"(
        insert into edm_balju_jaje (franchise_idx, jaje_code, store_po_week_day, from_time_start, from_time_end, store_delivery_week_day)
        select franchise_idx, jaje_code, substr('일월화수목금토', to_char(sysdate(), 'D')::integer, 1), '00:00:00', '23:59:59', '화'
        from test_material where jaje_name = '콜라 캔')");
    EXPECT_EQ(order(), "001 003") << qPrintable(said());
}

// 보리굴비 has a calendar; all else goes by the store's course.
class Calendars : public OrderEntry {
  protected:
    Calendars()
    {
        test::asMaker("update directory.edm_store_erp set yeosin_enabled = 'N'");
        become("STORE1");
    }
    static void setOpen(bool course, bool calendar)
    {
        tenant().exec(R"(
            update ecm_baesongcourse set baesongcourse_time = case when not :open then '01000100'
                else concat('0', to_char(sysdate(), 'D'), '000', to_char(sysdate() + interval '2 days', 'D'), '00') end)",
                      {{"open", course}});
        tenant().exec(R"(
            update edm_balju_jaje
            set from_time_start = '00:00:00', from_time_end = '23:59:59', store_po_week_day2 = null,
                store_po_week_day = case when :open then substr('일월화수목금토', to_char(sysdate(), 'D')::integer, 1) end)",
                      {{"open", calendar}});
    }
    // `then` happens before the order is saved.
    QString order(
        const QList<const char*>& materials, const std::function<void()>& then = [] {})
    {
        setOpen(true, true);
        return open({.isNew = true}, [&](QWidget& dialog) {
            add(dialog, materials);
            then();
            test::click(dialog, "BtnOK");
        });
    }
};

TEST_F(Calendars, AloneHoldTheirMaterial)
{
    const struct {
        QList<const char*> materials;
        bool course, calendar;
        const char* message;
    } cases[] = {{{"보리굴비"}, true, false, "접수시간이 아닙니다"},
                 {{"보리굴비", "무"}, false, true, "접수시간이 경과되었습니다."},
                 {{"보리굴비"}, false, true, ""}};
    QString saved;
    for (const auto& one : cases) {
        saved = order(one.materials, [&] { setOpen(one.course, one.calendar); });
        EXPECT_EQ(said(), one.message);
    }
    EXPECT_EQ(ask("select o.chulgo_date = d.chulgo_date from erp_store_balju o, "
                  "open_material_days('F11062000001', sysdate()) d "
                  "where balju_idx = :saved",
                  {{"saved", saved}}),
              "t")
        << "it ships on their day";
}

TEST_F(Calendars, AloneHoldTheChangesOfAnOrder)
{
    const QString saved = order({"보리굴비"});
    for (const bool calendar : {true, false}) {
        setOpen(!calendar, calendar);
        EXPECT_EQ(open({.voucher = saved},
                       [](QWidget& dialog) {
                           type(dialog, "보리굴비", "unit_qty", "8");
                           test::click(dialog, "BtnOK");
                       }),
                  calendar ? saved : "");
    }
}

TEST_F(Calendars, DoNotHoldHeadOffice)
{
    const QString saved = order({"보리굴비"});
    setOpen(true, false);
    become("HEAD");
    open({.voucher = saved}, [](QWidget& dialog) {
        add(dialog, {"무"});
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 2);
        test::click(dialog, "BtnOK");
    });
}

TEST_F(OrderEntry, AStoreWithDeliveryDaysChangesAnOrderUntilTheirWindowCloses)
{
    test::giveFranchiseKey(login.database, "F12042300001");
    test::asMaker(R"(
        update directory.edm_store_erp set yeosin_enabled = 'N', erp_baesongcourse_idx = '001';
        delete from ecm_baesongcourse;
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_time)
        values ('F12042300001', '001', '03', '01000724');
        insert into edm_baesongcourse_day values ('F12042300001', '001', 1))");
    become("STORE1");
    const auto change = [this](const char* then) {
        return edit([=](QWidget& dialog) {
            type(dialog, "무", "unit_qty", "4");
            tenant().exec(then);
            test::click(dialog, "BtnOK");
        });
    };
    EXPECT_EQ(change("select"), "V1") << qPrintable(said());
    EXPECT_EQ(change("update ecm_baesongcourse set baesongcourse_time = '01000100'"), "");
    EXPECT_EQ(said(), "발주 등록 시간이 경과하였습니다.");
}

TEST_F(OrderEntry, AStoreOfOneChainSavesOnlyForTheDayOfItsCourse)
{
    test::giveFranchiseKey(login.database, "F12022400001");
    test::asMaker(R"(
        delete from ecm_baesongcourse;
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_time)
        values ('F12022400001', '001', to_char(sysdate() + interval '3 days', '"0"D'), '01000724'))");
    become("STORE1");
    for (const auto& [days, saved] : {std::pair(2, ""), {3, "V1"}}) {
        tenant().exec("update erp_store_balju set chulgo_date = sysdate()::date + :days::integer where "
                      "balju_idx = 'V1'",
                      {{"days", days}});
        EXPECT_EQ(edit([](QWidget& dialog) {
                      type(dialog, "무", "unit_qty", "4");
                      test::click(dialog, "BtnOK");
                  }),
                  saved);
        EXPECT_EQ(said(), *saved ? "" : "접수시간이 아닙니다");
    }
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

TEST_F(OrderEntry, TheCreditLeftIsTheSameWheneverDebtsBegin)
{
    tenant().exec("update erp_store_balju set jeonpyo_state = 'A' where balju_idx = 'V1'");
    MisuConfirmTypeOption.set(0);
    const StoreCredit onConfirmation = GetStoreCreditStatus("I24010200001").value();
    MisuConfirmTypeOption.set(1);
    const StoreCredit onShipment = GetStoreCreditStatus("I24010200001").value();
    EXPECT_LT(onShipment.receivables, onConfirmation.receivables);
    EXPECT_EQ(onShipment.available, onConfirmation.available);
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
            EXPECT_TRUE(line(picker, "DBAdvGrid1", int(offered.indexOf("묵은지")))
                            .endsWith("|용인물류센터|매일배송"));
            EXPECT_FALSE(offered.contains("차돌박이")) << "another course";
            EXPECT_FALSE(offered.contains("콜라 캔")) << "another centre";
            test::click(picker, "BtnClose");
        });
        test::click(dialog, "BtnInsert");
    });
}

TEST_F(OrderEntry, ACopyGoesByTheStoreThatGetsIt)
{
    BaljuCenterOption.set(1);
    BaljuJajeBaesongOption.set(1);
    tenant().exec("update ecm_jaje_master set center_code = null where jaje_name = '무'");
    const QString copy = open({.isNew = true, .copied = "V1", .store = "I24010200005"}, [](QWidget& dialog) {
        tenant().exec(
            "update erp_store_balju_list_temp set deleting_yn = 'Y' where group_temp_idx <> 'ANOTHER' "
            "and jaje_code not in (select jaje_code from test_material where jaje_name = '무')");
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(ask("select concat_ws(' ', center_code, baesong_idx) from erp_store_balju where "
                  "balju_idx = :copy",
                  {{"copy", copy}}),
              "002 002");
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

// Prices and quantities are those of the model, not of today.
TEST_F(OrderEntry, ACopyStaysWithItsCentre)
{
    const auto copyTo = [this](const char* store) {
        return open({.isNew = true, .copied = "V1", .store = store},
                    [](QWidget& dialog) { test::click(dialog, "BtnOK"); });
    };
    EXPECT_EQ(copyTo("I24010200006"), "");
    EXPECT_EQ(messages.last(), "전표복사할 매장의 센터가 다릅니다.");
    const QString copy = copyTo("I24010200002");
    EXPECT_EQ(ask("select string_agg(distinct buy_price1 || ' ' || buy_price2, ',') "
                  "from erp_store_balju_list where balju_idx = :copy",
                  {{"copy", copy}}),
              "70 50");
    EXPECT_EQ(ask("select concat(store_idx, ' ', total_sum) from erp_store_balju where balju_idx = :copy",
                  {{"copy", copy}}),
              "I24010200002 3300");
    EXPECT_EQ(orders(), untouched);
}

TEST_F(OrderEntry, TheLinesOfOneStoreNeverGoToAnother)
{
    open({.isNew = true, .copied = "V1", .store = "I24010200002"}, [this](QWidget& dialog) {
        test::whenDialogOpens([](QWidget& stores) {
            test::asMaker(R"(
                create function refuse() returns trigger language plpgsql as $$ begin raise 'refused'; end $$;
                create trigger refuse before delete on erp_store_balju_list_temp execute function refuse())");
            test::doubleClick(stores, "DBAdvGrid1",
                              test::gridOf(stores).model().find({{"store_idx", "I24010200001"}}));
        });
        test::click(dialog, "BtnStore");
        test::asMaker("drop trigger refuse on erp_store_balju_list_temp");
        test::click(dialog, "BtnOK");
        EXPECT_EQ(messages.last(), "매장명을 확인해주십시오.");
    });
}

TEST_F(OrderEntry, ShowsWhenAStoreMayOrder)
{
    tenant().exec("update ecm_baesongcourse set baesongcourse_time = '01090215'");
    edit([](QWidget& dialog) {
        test::whenDialogOpens([](QWidget& courses) {
            test::picture(courses, "delivery_courses");
            EXPECT_EQ(line(courses, "DBAdvGrid1", 2), "001|매일배송|화요일|일요일 09 시 ~ 월요일 15 시");
            EXPECT_EQ(test::column(courses, "DBAdvGrid1", "baesongcourse_code"), QStringList(7, "001"));
            test::click(courses, "bsSkinButton1");
        });
        test::click(dialog, "BtnBaesongView");
    });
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
TEST_F(OrderEntry, PartsAreOrderedWithTheirMaterial)
{
    test::giveFranchiseKey(login.database, "F18121900001");
    tenant().exec(R"(
        insert into ecm_jaje_master_sub (ejms_idx, franchise_idx, jaje_code, sub_jaje_code, use_yn)
        select franchise, franchise, m.jaje_code, s.sub_jaje_code, used
        from ecm_jaje_master_sub s, test_material m, (values ('F18121900001', 'N'), ('FX', 'Y')) o (franchise, used)
        where m.jaje_name = '무')"); // no longer, and elsewhere
    edit([](QWidget& dialog) {
        test::whenDialogOpens([](QWidget& picker) {
            type(picker, "사이다 캔", "unit_qty", "3");
            const int crate = test::gridOf(picker).model().find({{"jaje_name", "콜라 캔"}});
            EXPECT_EQ(test::cell(picker, "DBAdvGrid1", crate, "unit_qty"), "3");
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

// 강남점 may order all day.
class EntryOfStores : public OrderEntry {
  protected:
    EntryOfStores()
    {
        test::asMaker(R"(
            update ecm_baesongcourse set baesongcourse_time =
                concat('0', to_char(sysdate(), 'D'), '000', to_char(sysdate() + interval '1 day', 'D'), '00');
            update directory.edm_store_erp set yeosin_enabled = 'N')");
        become("STORE1");
    }
};

TEST_F(EntryOfStores, TakesWholeUnitsAndNothingBack)
{
    open({.isNew = true}, [](QWidget& dialog) {
        test::whenDialogOpens([](QWidget& picker) {
            type(picker, "무", "unit_qty", "-1");
            EXPECT_EQ(test::gridOf(picker).currentRow()->text("unit_qty"), "0");
            type(picker, "무", "unit_qty", "1");
            test::click(picker, "BtnSave");
            test::click(picker, "BtnClose");
        });
        test::click(dialog, "BtnInsert");
        type(dialog, "무", "unit_qty", "-3");
        EXPECT_EQ(test::cell(dialog, "DBAdvGrid1", 0, "unit_qty"), "1.0");
        type(dialog, "무", "unit_qty", "1.2");
        EXPECT_EQ(test::cell(dialog, "DBAdvGrid1", 0, "unit_qty"), "2.0");
        test::picture(dialog, "order_entry_store");
    });
}

TEST_F(EntryOfStores, LeavesPricesAndDaysAlone)
{
    open({.isNew = true}, [](QWidget& dialog) {
        add(dialog, {"무"});
        type(dialog, "무", "grelease_price", "1");
        EXPECT_EQ(test::cell(dialog, "DBAdvGrid1", 0, "grelease_price"), "15,500");
        for (const char* day : {"EditBaljuDate", "EditChulgoDate"}) {
            const auto* edit = test::find<QDateEdit>(dialog, day);
            EXPECT_TRUE(edit->isReadOnly() || !edit->isEnabled()) << day;
        }
    });
}

TEST_F(EntryOfStores, StaysWithinTheirCreditAndIsSubmittedLater)
{
    const QString saved = open({.isNew = true}, [this](QWidget& dialog) {
        add(dialog, {"무"});
        test::asMaker(
            "update directory.edm_store_erp set yeosin_enabled = 'Y', yeosinhando = 1000000"); // it owes more
        EXPECT_EQ(press("BtnOK", &dialog), "여신한도를 초과하였습니다.");
        test::asMaker("update directory.edm_store_erp set yeosin_enabled = 'N'");
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(ask("select jeonpyo_state from erp_store_balju where balju_idx = :saved", {{"saved", saved}}),
              "N");
}

TEST_F(EntryOfStores, NeedsNoOpenWindowForReturns)
{
    tenant().exec("update ecm_baesongcourse set baesongcourse_time = '01000100'");
    EXPECT_NE(open({.kind = EntryKind::Return, .isNew = true},
                   [](QWidget& dialog) {
                       add(dialog, {"무"});
                       test::click(dialog, "BtnOK");
                   }),
              "")
        << qPrintable(said());
}

TEST_F(EntryOfStores, OnlyShowsASubmittedOrderAndNoneOfAnotherStore)
{
    EXPECT_EQ(edit([](QWidget& dialog) { test::click(dialog, "BtnOK"); }), "");
    EXPECT_EQ(said(), "보기만 가능합니다.");
    tenant().exec("update erp_store_balju set store_idx = 'I24010200002' where balju_idx = 'V1'");
    EXPECT_EQ(ShowStoreBaljuRegisterDialog(nullptr, {.voucher = "V1"}), "");
    EXPECT_TRUE(said().startsWith("상태가 변경되어"));
}

TEST_F(OrderEntry, OnlyUrgentOrdersOfAWelfareStoreWaitToBeSubmitted)
{
    test::giveFranchiseKey(login.database, "F17061500001");
    become("STORE1");
    open({.isNew = true}, [](QWidget& dialog) {
        QStringList states;
        for (const char* kind : {"긴급발주", "정발주"}) {
            test::choose(dialog, "EditJeonPyoKind", kind);
            states += test::find<QComboBox>(dialog, "EditJeonPyoState")->currentText();
        }
        EXPECT_EQ(states.join(" "), "주문중 주문완료");
    });
}

TEST_F(OrderEntry, WelfareStoresOrderNoGifts)
{
    test::giveFranchiseKey(login.database, "F17061500001");
    become("STORE1");
    open({.isNew = true}, [this](QWidget& dialog) {
        test::choose(dialog, "EditJeonPyoKind", "증정");
        EXPECT_TRUE(press("BtnInsert", &dialog).endsWith("증정 는(은) 선택할 수 없습니다."));
    });
    test::whenDialogOpens([this](QWidget& form) {
        test::choose(form, "EditJeonPyoKind", "증정");
        EXPECT_TRUE(press("BtnGoodsMenu01", &form).endsWith("증정 는(은) 선택할 수 없습니다."));
        test::click(form, "BtnCancel");
    });
    ShowStoreBaljuFormDialog(nullptr, {.isNew = true});
}

TEST_F(OrderEntry, ReturnsAndDisposalsAreEnteredAndChanged)
{
    BaljuCenterOption.set(1);
    tenant().exec("update ecm_jaje_master set buy_price2 = 50 where jaje_name in ('무', '콜라 캔')");
    for (const EntryKind kind : {EntryKind::Return, EntryKind::Disposal}) {
        const KindTraits& traits = traitsOf(kind);
        const QString saved =
            open({.kind = kind, .isNew = true, .store = "I24010200001"}, [&](QWidget& dialog) {
                EXPECT_EQ(dialog.windowTitle(), "매장 " + traits.word + " 등록");
                QStringList labels;
                for (const auto* label : dialog.findChildren<QLabel*>())
                    labels += label->text();
                EXPECT_TRUE(labels.contains(traits.word + "사유")) << qPrintable(labels.join('|'));
                add(dialog, {"무", "누리된장", "콜라 캔", "깐마늘"});
                type(dialog, "깐마늘", "unit_qty", "0");
                test::click(dialog, "BtnOK");
            });
        const auto vouchers = [&] {
            return ask(R"(
                select string_agg(concat_ws(' ', center_code, store_idx, jeonpyo_state, jeonpyo_kind, chulgo_date = sysdate()::date,
                                            (money_sum, tax_sum, total_sum) = (money, tax, total), lines), ', ' order by center_code)
                from :headers join (select balju_idx, sum(money_sum) as money, sum(tax_sum) as tax, sum(total_sum) as total,
                                           string_agg(concat_ws(' ', jaje_name, trim_scale(unit_qty), trim_scale(jaje_qty), tax_sw,
                                                                buy_price1, buy_price2), ' ' order by jaje_name) as lines
                                    from :lines join test_material using (jaje_code) group by balju_idx) l using (balju_idx)
                where reg_date > sysdate() - interval '1 hour' and group_idx is not null)",
                       {{"headers", db::Name(traits.headers)}, {"lines", db::Name(traits.lines)}});
        };
        const QString entered = "001 I24010200001 Y A t t 누리된장 1 14 0 38000 38000 무 1 18 1 12500 50, "
                                "002 I24010200001 Y A t t 콜라 캔 1 24 2 13500 50";
        EXPECT_EQ(vouchers(), entered);
        open({.kind = kind, .voucher = saved}, [](QWidget& dialog) {
            type(dialog, "무", "unit_qty", "4");
            test::click(dialog, "BtnOK");
        });
        EXPECT_EQ(vouchers(), QString(entered).replace("무 1 18", "무 4 72"));
        StatementRows printed(static_cast<StatementKind>(kind), false);
        printed.BuildRowsFromList({saved});
        const print::Document paper = drawStatements(printed);
        ASSERT_EQ(paper.pageCount(), 1);
        const QString text = test::drawn(paper, 0);
        EXPECT_EQ(text.section(" 명", 0, 0).remove(' '), traits.word);
        EXPECT_TRUE(text.contains(
            "|1|누리된장|1|통|14kg|46,000|46,000|4,600|50,600|2|무|4|박스|18kg|15,500|62,000|0|62,000|"
            "공급가액|108,000|부 가 세|4,600|합 계|112,600|"))
            << qPrintable(text);
    }
    EXPECT_EQ(messages.texts, QStringList());
}

TEST_F(OrderEntry, ReturnedLinesKeepTheirReasons)
{
    test::giveFranchiseKey(login.database, "F17061500001");
    tenant().script(R"(
        insert into erp_store_banpum (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, balju_date, chulgo_date)
        values ('R1', 'R1', 'I24010200001', 'Y', '2024-06-03', '2024-06-03');
        insert into erp_store_banpum_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, minor_cd)
        values ('R11', 'R1', 'A', 'R', 1, 1, '01'), ('R12', 'R1', 'B', 'R', 1, 1, '02');
        update erp_store_balju_list_temp set balju_list_idx = 'R12')"); // another user has this line open
    const auto giveReason = [](QWidget& dialog) {
        test::whenDialogOpens([](QWidget& reasons) {
            test::type(reasons, "EditMinorNM", "배송");
            test::click(reasons, "BtnOpen");
            EXPECT_EQ(test::column(reasons, "GridStoreBalju", "minor_nm"), QStringList("오배송"));
            test::click(reasons, "BtnOK");
        });
        const int last = test::gridOf(dialog).lineCount() - 1;
        test::doubleClick(dialog, "DBAdvGrid1", last, "minor_nm");
    };
    const auto reasonsOf = [](const QString& saved) {
        return ask("select string_agg(minor_cd, ' ' order by jaje_code) from erp_store_banpum_list "
                   "where balju_idx = :saved",
                   {{"saved", saved}});
    };
    open({.kind = EntryKind::Return, .voucher = "R1"}, [&](QWidget& dialog) {
        giveReason(dialog);
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "minor_nm"), QStringList({"파손", "오배송"}));
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(reasonsOf("R1"), "01 03");
    EXPECT_EQ(reasonsOf(open({.kind = EntryKind::Return, .isNew = true, .store = "I24010200001"},
                             [&](QWidget& dialog) {
                                 add(dialog, {"무"});
                                 giveReason(dialog);
                                 test::click(dialog, "BtnOK");
                             })),
              "03");
}

TEST_F(OrderEntry, ReturnsOfOneChainHaveFixedPrices)
{
    test::giveFranchiseKey(login.database, "F17061500001");
    open({.kind = EntryKind::Return, .isNew = true, .store = "I24010200001"}, [](QWidget& dialog) {
        add(dialog, {"무"});
        type(dialog, "무", "grelease_price", "1");
        EXPECT_EQ(test::cell(dialog, "DBAdvGrid1", 0, "grelease_price"), "15,500");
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

TEST_F(OrderEntry, ARoyaltyStaysAsItWasBilled)
{
    test::giveFranchiseKey(login.database, "F16121200003");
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
