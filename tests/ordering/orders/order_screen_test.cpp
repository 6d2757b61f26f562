/*
 * Drives the order screens as different logins would and compares grids, messages, workbooks and
 * database rows with expected text. The tests work on the fixture's orders T1 to T4: they prepare
 * them by SQL, pick a login with become(), open a screen with open() or list() and press its
 * buttons. SQL that runs after a screen has loaded makes the screen stale, which several tests use
 * on purpose. A handler for a dialog is set with whenDialogOpens() before the step that opens it.
 * Lists run from T4 down to T1, while states() spells the states from T1 up to T4.
 */
#include "order_road.h"

#include "common/lookups.h"
#include "common/options.h"
#include "common/ordering/order_rules.h"
#include "ordering/orders/cost_histories.h"
#include "ordering/orders/entry/order_dialogs.h"
#include "ordering/orders/entry/U_StoreBaljuForm.h"
#include "ordering/orders/order_mail.h"
#include "platform/ui/tick_combo.h"
#include "platform/waiting.h"
#include "subjects/launchers.h"
#include "support/mailbox.h"

#include <QComboBox>
#include <QPushButton>
#include <QScopeGuard>
#include <QTest>

using OrderScreen = OrderRoad;

// Goes through five logins and compares the orders listed, the amounts shown and the buttons
// offered. A login that may not see money still gets its rows, with 0 in place of the amounts. The
// last login of the table, CENTER2, stays active for the checks that follow the loop.
TEST_F(OrderScreen, EachLoginSeesItsOwn)
{
    // The order of these names counts. The loop collects the buttons it finds in this order and
    // joins them with spaces, so the shorter lists in the table must keep the same order or the
    // comparison of text fails.
    const char* all = "Copy JajeCostApply BillList ExcelReport ExcelReportAll ExcelForPurchase "
                      "ExcelReportPurchase ExcelOnlyMaster JegoView";
    const char* ofCentres = "Copy JajeCostApply BillList ExcelForPurchase";
    const struct {
        const char *login, *orders;
        bool seesMoney;
        const char* buttons; // besides those that everybody has
    } cases[] = {{"HEAD", "T4 T3 T2 T1", true, all},
                 {"HEADSTORE", "T4", true, all},
                 {"STORE1", "T3 T2 T1", true, "ExcelReportAll ExcelForPurchase ExcelReportPurchase JegoView"},
                 {"CENTER1", "T3 T1", false, ofCentres},
                 {"CENTER2", "T4", false, ofCentres}};
    // Without a centre T2 drops out of the centres' lists: CENTER1 is left with T3 and T1, while
    // HEAD and STORE1 go on seeing it.
    tenant().exec("update erp_store_balju set center_code = null where balju_idx = 'T2'"); // an old one
    // Cuts the money out of the joined rows: cells 10 to 12 of an order are sum, tax and total,
    // and from cell 4 on a line holds price, sum, tax and total. The order's 5,000 exceeds the
    // line's 4,000 because the order has a second line of 1,000.
    const auto amounts = [this] {
        return line(*screen, "GridStoreBalju").section('|', 10, 12) + " of " +
               line(*screen, "GridStoreBaljuList").section('|', 4);
    };
    for (const auto& [id, listed, seesMoney, buttons] : cases) {
        become(id);
        ReportScreen& screen = list();
        EXPECT_EQ(orders(screen), listed) << id;
        EXPECT_EQ(amounts(), seesMoney ? "5,000|500|5,500 of 2,000|4,000|400|4,400" : "0|0|0 of 0|0|0|0")
            << id;
        // A button that a login doesn't get is expected to be absent, not disabled, so the test is
        // whether findChild() returns null.
        QStringList offered;
        for (const QString& button : QString(all).split(' '))
            if (screen.findChild<QWidget*>("Btn" + button)) offered += button;
        EXPECT_EQ(offered.join(' '), buttons) << id;
        screen.resize(1010, 640);
        test::picture(screen, QString("orders_") + id);
    }
    // CENTER2 is still logged in. Cells 11 to 13 of this workbook take price, sum and tax, so they
    // show whether the export hides money as the grid does.
    open(ShowStoreBaljuManageForm);
    EXPECT_EQ(press("btnBizExcel"), "")
        << "nothing was left out"; // a centre's workbook hides what its screen hides
    EXPECT_EQ(workbook("ECOUNT_(%1)")[0].rows[1].mid(11, 3), QStringList({"0", "0", "0"}));
    command(Tool::Excel);
    // From cell 6 on the row starts with the material's name. The quantity stands there twice, as
    // ordered and by weight: 2 tubs of 14kg make 28 kg. Quantities stay visible to a centre while
    // the four amounts after them are 0.
    EXPECT_EQ(workbook("%1_거래명세서")[0].rows[1].mid(6).join('|'),
              "누리된장|14kg|2|통|28|kg|0|0|0|0|부가세별도");
    become("HEAD");
    // With this option at 1 head office keeps the amounts of the order but gets 0 for those of its
    // lines, so the two halves of amounts() differ.
    BaljuShowMoneyFranchiseOption.set(1);
    list();
    EXPECT_EQ(amounts(), "5,000|500|5,500 of 0|0|0|0");
    test::giveFranchiseKey(login.database, "F13101000002");
    become("CENTER1");
    // The mask joins two tools, so the check fails if either of them is offered. list() also
    // leaves the new screen in the member that the next line reads.
    EXPECT_FALSE(list().tools() & (Tool::Delete | Tool::Save)) << "its centres may only look";
    EXPECT_FALSE(screen->findChild<QWidget*>("btnBizExcel")) << "it has no layout of its own";
    // The form is opened directly here, not by a tool of the screen, and even so its OK button has
    // to be disabled.
    test::whenDialogOpens([](QWidget& form) {
        EXPECT_FALSE(test::find(form, "BtnOK")->isEnabled());
        test::click(form, "BtnCancel");
    });
    ShowStoreBaljuFormDialog(nullptr, {.isNew = true, .store = "I24010200001"});
}

// Gives the orders different courses, vehicles and kinds of slip, then sets one filter at a time
// and reads which orders remain. The expected texts and counts are partly asked from the database,
// so they follow the fixture's data.
TEST_F(OrderScreen, IsNarrowedByItsFilters)
{
    // T1 alone gets course 003 and T2 alone slip option B. The store of T4 gets vehicle 002 and
    // the other stores 001. Course 003 of franchise F0 is a decoy: it has the same code as the one
    // in use here, but its name must not turn up. Course 002 is put out of use, so it has to
    // disappear from the combo.
    test::asMaker(R"(
        update erp_store_balju set baesong_idx = '003', note = '개업', upd_id = (select us_idx from directory.erp_user where us_code = 'STORE1'),
            reg_date = '2020-03-02 10:31', upd_date = '2020-03-03 08:00' where balju_idx = 'T1';
        update erp_store_balju set jeonpyo_option = case balju_idx when 'T2' then 'B' else 'A' end;
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_name) values ('F0', '003', '가');
        update ecm_baesongcourse set baesongcourse_use_yn = 'N' where baesongcourse_code = '002';
        update directory.edm_store_erp set erp_baesongcourse_idx = '001', baesongcar_cd = '001';
        update directory.edm_store_erp set baesongcar_cd = '002' where erp_store_idx = 'I24010200006')");
    ReportScreen& screen = list();
    // Row 3 is T1, the last of the four. Creation and change are set to different times and users
    // above, so swapped columns would show.
    EXPECT_EQ(line(screen, "GridStoreBalju", 3),
              "|T1|2020-03-02 10:30:00|강남점|용인물류센터|1호차|화요 "
              "특별배송|2020-03-04|수주예정|정발주|5,000|500|5,500|"
              "개업|김하늘|2020-03-02 10:31:00|장서빈|2020-03-03 08:00:00");
    EXPECT_EQ(line(screen, "GridStoreBaljuList"), "누리된장|2|통|14kg|2,000|4,000|400|4,400");
    // The four orders have equal amounts, so the first footer is four times one order: 4 × 5,000 =
    // 20,000 and 4 × 5,500 = 22,000. The second footer adds up the lines of the current order and
    // so equals that order's own amounts.
    EXPECT_EQ(sums(screen, "GridStoreBalju") + " of " + sums(screen, "GridStoreBaljuList"),
              "20,000|2,000|22,000 of 5,000|500|5,500");
    // Builds table and column names from one word: "baesongcar" leads to ecm_baesongcar,
    // baesongcar_name and baesongcar_code. The franchise has to be in the condition because the
    // setup gives F0 a course with the same code. min() reduces several rows of one code to a
    // single value.
    const auto name = [](const char* table, const char* code) {
        return ask(QByteArray("select min(") + table + "_name) from ecm_" + table +
                   " where franchise_idx = 'F11062000001' and " + table + "_code = '" + code + "'");
    };
    const struct {
        const char* combo;
        QString text;
        const char* orders;
    } cases[] = {{"OptionbaesongCourse", name("baesongcourse", "003"), "T1"},
                 {"OptionbaesongCourse", name("baesongcourse", "001"), "T4 T3 T2"},
                 {"OptionBaesongCar", name("baesongcar", "002"), "T4"},
                 {"OptionBaesongCar", name("baesongcar", "001"), "T3 T2 T1"}};
    // The list is read right after the choice, without a call of search(), so choosing in these
    // combos has to narrow it by itself. Going back to the neutral entry at the end keeps one case
    // from narrowing the next.
    for (const auto& [combo, text, found] : cases) {
        test::choose(screen, combo, text);
        EXPECT_EQ(orders(screen), found) << combo;
        test::choose(screen, combo, "선택하세요");
    }
    // The 1 is the neutral entry that stands before the real ones. Codes are counted once however
    // many rows they have, and 002 is left out because the setup has put it out of use.
    EXPECT_EQ(QString::number(test::find<QComboBox>(screen, "OptionbaesongCourse")->count()),
              ask("select count(distinct baesongcourse_code) + 1 from ecm_baesongcourse where franchise_idx "
                  "= 'F11062000001' and "
                  "baesongcourse_code <> '002'"))
        << "those in use";
    // The entry chosen here stands for option B, which the setup gave to T2 alone. Unlike the
    // combos above, this one is followed by an explicit search().
    test::choose(screen, "OptionJeonpyoOption", "매일");
    screen.search();
    EXPECT_EQ(orders(screen), "T2");
    EXPECT_EQ(QString::number(test::find<QComboBox>(screen, "OptionBaesongCar")->count()),
              ask("select count(*) + 1 from ecm_baesongcar where franchise_idx = 'F11062000001'"));
    become("STORE1");
    // The two entries are the neutral one and vehicle 001, which the setup assigned to this store.
    EXPECT_EQ(test::find<QComboBox>(list(), "OptionBaesongCar")->count(), 2) << "its own";
}

// Checks three orders of the lines within an order. The first two group by class and then go by
// name or by code; the third follows the line ids T40, T41 and T42.
TEST_F(OrderScreen, LinesStandAsTheyAreSortedOrEntered)
{
    // T40 is measured in unit W, which the grid shows as kg. Its id sorts before T41 and T42, so
    // it comes first when lines stand as entered.
    tenant().exec(R"(
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty)
        select 'T40', 'T4', jaje_code, 'W', 1 from ecm_jaje_master
        where jaje_name = '묵은지' and franchise_idx = 'F11062000001')");
    // Closing first makes list() open a new screen, so an option set between two calls takes
    // effect.
    const auto lines = [this] {
        close();
        return test::column(list(), "GridStoreBaljuList", "JAJE_NAME").join(' ');
    };
    EXPECT_EQ(lines(), "누리된장 묵은지 무") << "by class and name";
    EXPECT_EQ(test::column(*screen, "GridStoreBaljuList", "GUBUN_UNIT_TEXT"),
              QStringList({"통", "kg", "박스"}));
    GoodsSortOption.set(1);
    EXPECT_EQ(lines(), "묵은지 누리된장 무") << "by class and code";
    BaljuFormTypeFranchiseOption.set(2);
    EXPECT_EQ(lines(), "묵은지 무 누리된장");
}

// Puts the orders on both edges of the period from 2020-03-01 to 2020-03-08. The first minute of
// the first day and 23:59 of the last day belong to it; 23:59 of the day before and 00:00 of the
// day after don't.
TEST_F(OrderScreen, PeriodsReachToTheLastMinute)
{
    // Order date and shipping date are spread so that each filter finds a different pair. By order
    // date T1 and T2 lie inside, by shipping date T2 and T3, and T2 alone by both. The receipt
    // date is set equal to the order date.
    tenant().exec(R"(
        update erp_store_balju set balju_date = ordered::timestamp, ipgo_date = ordered::timestamp, chulgo_date = shipped::date
        from (values ('T1', '2020-03-01 00:00', '2020-02-29'), ('T2', '2020-03-08 23:59', '2020-03-08'),
                     ('T3', '2020-03-09 00:00', '2020-03-01'), ('T4', '2020-02-29 23:59', '2020-03-09')) o (code, ordered, shipped)
        where balju_idx = code)");
    // Ticks exactly the named date boxes and unticks the others, so that nothing is left over from
    // the previous call. A box that the current screen doesn't have is skipped, which lets one
    // helper serve both forms.
    const auto found = [&](const QStringList& periods) {
        for (const char* box : {"OptionBaljuDate", "OptionChulgoDate", "OptionIpgoDate"})
            if (auto* use = screen->findChild<QCheckBox*>(box)) use->setChecked(periods.contains(box));
        screen->search();
        return orders(*screen);
    };
    // Counts the days from the start date to today. It is read after open() and before list(),
    // while the period is still the one that the form sets for itself.
    const auto firstDay = [&](const char* box) {
        return test::find<QDateEdit>(*screen, box)->date().daysTo(QDate::currentDate());
    };
    open(ShowStoreBaljuManageForm);
    EXPECT_EQ(firstDay("BaljuStartDate"), 7);
    EXPECT_EQ(orders(list()), "T2 T1") << "by the day of the order";
    EXPECT_EQ(found({"OptionChulgoDate"}), "T3 T2");
    EXPECT_EQ(found({"OptionBaljuDate", "OptionChulgoDate"}), "T2");
    // The form for receipts is then opened on orders in state C. In LIKE the underscore stands for
    // exactly one character, so the pattern takes T1 to T4 and no longer ids.
    tenant().exec("update erp_store_balju set jeonpyo_state = 'C' where balju_idx like 'T_'");
    open(ShowStoreBaljuConfirmForm);
    EXPECT_EQ(firstDay("ChulgoStartDate"), 7);
    EXPECT_EQ(firstDay("IpgoStartDate"), 7);
    list(ShowStoreBaljuConfirmForm);
    EXPECT_EQ(found({"OptionIpgoDate"}), "T2 T1");
}

// Compares the credit figures on the screen with those that GetStoreCreditStatus() calculates,
// first with credit switched on and then with it switched off.
TEST_F(OrderScreen, AStoreSeesWhatItMayStillOrder)
{
    test::asMaker("update directory.edm_store_erp set yeosin_enabled = 'Y', yeosinhando = 90000000");
    become("STORE1");
    // Opens the list anew and joins the texts of the visible fields. isVisibleTo() asks whether a
    // field would be shown along with the screen, so a field that was hidden on purpose is left
    // out even if the screen itself isn't on display.
    const auto shown = [this] {
        QStringList figures;
        for (const auto* figure : test::find(list(), "OptionYeoSinInfo")->findChildren<QLineEdit*>())
            if (figure->isVisibleTo(screen)) figures += figure->text();
        return figures.join(' ');
    };
    const StoreCredit credit = GetStoreCreditStatus("I24010200001").value();
    const QString owed = credit.receivables.toString(0) + ' ' + credit.openOrders.toString(0) + ' ';
    EXPECT_EQ(shown(), "사용 90,000,000 " + owed + credit.available.toString(0));
    test::asMaker("update directory.edm_store_erp set yeosin_enabled = 'N'");
    // Limit and available credit are blank now but still visible, so each leaves an empty text
    // between the spaces. That is why two spaces follow the first word and why the trailing space
    // of owed stays at the end. What is owed doesn't depend on the switch.
    EXPECT_EQ(shown(), "미사용  " + owed);
}

// Opens the history of one material under four logins. The material occurs in the orders of two
// stores, so each login must find its own part of T1 and T4.
TEST_F(OrderScreen, TheHistoryOfAMaterialNamesOnlyOrdersOfTheLogin)
{
    tenant().exec("update erp_store_balju set jeonpyo_state = 'B' where balju_idx in ('T1', 'T4')");
    const QString material = ask("select jaje_code from erp_store_balju_list where balju_list_idx = 'T11'");
    for (const auto& [id, listed] : {std::pair("HEAD", "T4 T1"), std::pair("HEADSTORE", "T4"),
                                     std::pair("STORE1", "T1"), std::pair("CENTER2", "T4")}) {
        become(id);
        QStringList shown;
        test::whenDialogOpens([&shown](QWidget& history) {
            shown = test::column(history, "bsSkinDBGrid1", "balju_idx").filter("T");
            // Joins the first cell and everything from the third on, leaving out the second. No
            // separator is put between the parts, so the date 2020-03-04 and the quantity 18 run
            // together.
            EXPECT_EQ(line(history, "bsSkinDBGrid1").section('|', 0, 0) +
                          line(history, "bsSkinDBGrid1").section('|', 2),
                      "2020-03-0418");
            history.close();
        });
        ShowMaterialHistory("F11062000001", material);
        EXPECT_EQ(shown.join(' '), listed) << id;
    }
}

// Confirms ticked orders, takes one back and then reads the log of these changes, including the
// log entries of returns and gifts.
TEST_F(OrderScreen, ConfirmsAndTakesBack)
{
    ReportScreen& screen = list();
    tick(screen, {"T1", "T2", "T3"});
    test::click(screen, "BtnCommand2");
    // Three orders are ticked but two are counted, because T3 is confirmed already. Its
    // confirm_date is empty in the fixture, so the count of filled dates below also gives 2, for
    // T1 and T2.
    EXPECT_EQ(messages.last(), "2 건이 확정되었습니다.");
    EXPECT_EQ(
        ask("select count(*) from erp_store_balju where balju_idx like 'T_' and confirm_date is not null"),
        "2");

    // The change goes straight to the database, so the screen has to search again to learn of it.
    // With no kind ticked the list isn't narrowed by kind: both T1, now of kind E, and T2 can be
    // reached.
    tenant().exec("update erp_store_balju set jeonpyo_kind = 'E' where balju_idx = 'T1'");
    for (QCheckBox* kind : test::find(screen, "OptionJeonpyoKind")->findChildren<QCheckBox*>())
        kind->setChecked(false);
    screen.search();
    goTo(screen, "T1");
    test::click(screen, "BtnCommand3");
    EXPECT_EQ(messages.last(), "수주취소(F4) 작업이 불가능합니다.");
    goTo(screen, "T2");
    test::click(screen, "BtnCommand3");
    // The letters follow the life of an order: N is not submitted, Y submitted, A confirmed, B
    // shipped and C received. T1 stays at A because its kind refuses the step back, while T2 has
    // returned to Y.
    EXPECT_EQ(states(), "AYAY");

    // Copies the first log entry of T2 and of T4 three times, as a change from Y to A: as an order
    // dated four days earlier, as a return and as a gift. The old one must not appear in the lists
    // below, and the other two must be told apart by their type.
    test::asMaker(R"(
        insert into elg_erp_store_balju_state (balju_idx, balju_type, store_idx, from_state, to_state, user_id, create_date)
        select balju_idx, type, store_idx, 'Y', 'A', user_id, create_date - days * interval '1 day'
        from elg_erp_store_balju_state, (values ('BALJU', 4), ('BANPUM', 0), ('GIFT', 0)) more (type, days)
        where balju_idx in ('T2', 'T4') and work_state = 'I')");
    ReportScreen& history = open(ShowBaljuStateViewForm);
    test::choose(history, "OptionBaljuType", "발주");
    // The number is typed in small letters and still finds T2. The newline is the Enter key, which
    // starts the search.
    test::type(history, "OptionBaljuIdx", "t2\n");
    // Three entries remain for T2: its registration, which has no state before it, the
    // confirmation and the step back. The copy dated four days earlier would have made a fourth.
    EXPECT_EQ(test::column(history, "DBAdvGrid1", "before"), QStringList({"", "수주예정", "수주확정"}));
    EXPECT_EQ(test::column(history, "DBAdvGrid1", "work_state"), QStringList({"등록", "수정", "수정"}));
    EXPECT_EQ(line(history, "DBAdvGrid1", 2).section('|', 1),
              "강남점|발주|T2|2020-03-04|본사|김하늘|HEAD|수주확정|수주예정|수정");
    test::choose(history, "OptionBaljuType", "반품");
    history.search();
    EXPECT_EQ(test::column(history, "DBAdvGrid1", "after"), QStringList("반품확정"));
    test::choose(history, "OptionBaljuType", "선택");
    history.search();
    // With no type chosen the copied gift entry is listed too. Its type has no wording of its own
    // for the state, so it falls back to the general one.
    EXPECT_TRUE(test::column(history, "DBAdvGrid1", "after").contains("기타"));
    become("HEADSTORE");
    open(ShowBaljuStateViewForm).search();
    // The three entries are the registration of T4 and its copies as a return and as a gift. The
    // copy dated earlier is again left out, and nothing of T2 may show because it belongs to
    // another store.
    EXPECT_EQ(test::column(*this->screen, "DBAdvGrid1", "balju_idx").filter("T"),
              QStringList({"T4", "T4", "T4"}));
    StoreBrandSelectOption.set(0);
    EXPECT_EQ(orders(list()), "T4") << "orders are limited whatever the franchise says";
}

// Each of them would wait for a server in another town.
TEST_F(OrderScreen, ManyOrdersMoveTogetherUpToTheOneThatIsRefused)
{
    // Makes 100 orders, M100 to M199, from T1: jsonb_populate_record() takes the whole row and
    // replaces the two numbers. The trigger raises an error just for rows whose old note is
    // 'refused', so it does nothing until a test sets that note.
    test::asMaker(R"(
        insert into erp_store_balju
        select m.* from erp_store_balju o, generate_series(100, 199) i,
                        jsonb_populate_record(o, jsonb_build_object('balju_idx', 'M' || i, 'jeonpyo_code', 'M' || i)) m
        where o.balju_idx = 'T1';
        create function refuse() returns trigger language plpgsql as $$ begin raise 'refused'; end $$;
        create trigger refuse before update on erp_store_balju for each row when (old.note = 'refused') execute function refuse())");
    ReportScreen& screen = list();
    // Confirms everything listed and returns how often the program had to wait for the server. The
    // replaced way of waiting counts each wait once and then goes on sleeping until sleep()
    // reports the end. The way is set back before returning, so later steps wait as usual.
    const auto confirm = [&] {
        screen.grid().model().tickAll(true);
        int trips = 0;
        waiting::setWay([&trips](const waiting::Sleep& sleep) {
            ++trips;
            while (!sleep(1000)) {
            }
        });
        test::click(screen, "BtnCommand2");
        waiting::setWay({});
        return trips;
    };
    // Fewer than 50 waits for 103 orders means that they travel in groups. The 103 are the hundred
    // copies and T1, T2 and T4; T3 was confirmed before.
    EXPECT_LT(confirm(), 50);
    EXPECT_EQ(messages.last(), "103 건이 확정되었습니다.");

    // The orders T1 to T4 remain confirmed, so the second run can count copies only.
    tenant().script(R"(update erp_store_balju set jeonpyo_state = 'Y' where balju_idx like 'M%';
                       update erp_store_balju set note = 'refused' where balju_idx = 'M150')");
    screen.search();
    messages.texts.clear();
    confirm();
    EXPECT_EQ(messages.texts.filter("작업을 종료합니다.").size(), 1);
    // The work goes down the list from M199. It stops at M150, so M199 to M151 are confirmed,
    // which are 199 - 151 + 1 = 49. What came before the refusal stays confirmed and what comes
    // after isn't tried, hence M151 as the lowest id in state A.
    EXPECT_EQ(messages.last(), "49 건이 확정되었습니다.");
    EXPECT_EQ(
        ask("select min(balju_idx) from erp_store_balju where balju_idx like 'M%' and jeonpyo_state = 'A'"),
        "M151");
}

// Replaces the import by a function that returns order numbers, and checks where the screen goes
// afterwards. It must load the list again, go to the first number returned and tell of a number
// that the list doesn't contain.
TEST_F(OrderScreen, TellsOfAnUploadedOrderThatIsNotListed)
{
    // The replacement refers to local variables of this test, so it has to be gone before they
    // are, even when a check ends the test early.
    const auto restore = qScopeGuard([] { launch::ShowDalmontOrderImport = {}; });
    QStringList uploaded{"T3", "T1"};
    launch::ShowDalmontOrderImport = [&](QWidget*) {
        tenant().exec("update erp_store_balju set balju_date = '2020-03-02' where balju_idx = 'T3'");
        return uploaded;
    };
    // The date lies before the listed period, so T3 is absent when the screen opens. The import
    // itself moves it back in, and the screen can reach T3 only by reading the list again after
    // the import.
    tenant().exec("update erp_store_balju set balju_date = '2020-01-01' where balju_idx = 'T3'");
    ReportScreen& screen = list();
    EXPECT_EQ(press("BtnQuellsExcel"), "");
    EXPECT_EQ(screen.grid().currentRow()->text("balju_idx"), "T3");
    // T0 doesn't exist, so it can't be found however often the list is read.
    uploaded += "T0";
    EXPECT_TRUE(press("BtnQuellsExcel").contains("목록에 없습니다"));
}

// A store submits T1 and one mail goes out. An order without lines sends none, and with the mail
// server stopped the next submission still succeeds.
TEST_F(OrderScreen, SubmittingSendsOneMailAndNeedsNone)
{
    test::Mailbox mailbox(login.database);
    // A second setting with another address belongs to a different owner and must not cause a
    // second mail. T1 and T2 share a group and are set to N, the state from which a store submits.
    tenant().script(R"(
        update erp_config_setup set use_yn = 'Y' where option_name = 'IPGO_EMAIL';
        insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, use_yn, data_01)
        values ('T', 'F24010200001', '1', 'IPGO_EMAIL', 'Y', 'another@example.kr');
        update erp_store_balju set jeonpyo_state = 'N', group_idx = 'G' where balju_idx in ('T1', 'T2'))");
    become("STORE1");
    ReportScreen& screen = list();
    goTo(screen, "T1");
    test::click(screen, "BtnCommand2");
    ASSERT_EQ(mailbox.mails().size(), 1);
    EXPECT_TRUE(mailbox.mails()[0].subject.startsWith("전표번호(T1) 날짜("));
    // simplified() turns each run of spaces and line breaks into one space, so the check covers
    // the words and their order but not the layout.
    EXPECT_TRUE(mailbox.mails()[0].text.simplified().startsWith(
        "매 장 명 : 강남점 전표번호 : T1 발주일자 : 2020-03-02 10:30:00 출고예정 : 2020-03-04 비 고 : 문 "
        "앞"));
    EXPECT_TRUE(mailbox.mails()[0].text.contains("누리된장 2 통"));
    tenant().exec("delete from erp_store_balju_list where balju_idx = 'T3'");
    ordering::orders::sendOrderMail("T3");
    EXPECT_EQ(mailbox.mails().size(), 1) << "there is nothing to tell of";
    // From here on a mail can't be delivered. T2 must reach state Y all the same, and the step
    // back must return it to N.
    mailbox.stop();
    goTo(screen, "T2");
    test::click(screen, "BtnCommand2");
    EXPECT_EQ(states(), "YYAY");
    test::click(screen, "BtnCommand3");
    EXPECT_EQ(states(), "YNAY");
    tenant().exec("update erp_store_balju set jeonpyo_kind = 'E' where balju_idx = 'T2'");
    // The kind was changed behind the screen. Without this refresh the button would act on the
    // kind that was loaded before.
    screen.refresh();
    test::click(screen, "BtnCommand2"); // a kind that head office submits
    EXPECT_EQ(states(), "YNAY");
}

// Tries to delete a confirmed order, one that changes at the same moment and an open one. The last
// of these moves to the archive tables, and with a tick set deletion is refused.
TEST_F(OrderScreen, DeletesOneOpenOrderIntoTheArchive)
{
    ReportScreen& screen = list();
    goTo(screen, "T3");
    screen.command(Tool::Delete);
    EXPECT_EQ(messages.last(), "삭제할 수 없는 상태입니다.");
    goTo(screen, "T2");
    {
        // The screen has loaded T2 as open while another session confirms it. The deletion must
        // notice the state in the database and not trust the one on the screen. The braces end the
        // rival session before the next step.
        const test::Rival rival(login.database,
                                "update erp_store_balju set jeonpyo_state = 'A' where balju_idx = 'T2'");
        screen.command(Tool::Delete);
    }
    EXPECT_TRUE(messages.last().startsWith("삭제가 실패하였습니다"));
    goTo(screen, "T1");
    screen.command(Tool::Delete);
    EXPECT_EQ(orders(screen), "T4 T3 T2");
    // The archive holds one order, T1, with its two lines. The last figure counts what is left of
    // the lines of T1 and T2, and these two belong to T2. If the failed attempt had archived
    // anything, the figures would be higher.
    EXPECT_EQ(
        ask(R"(select concat_ws(' ', balju_idx, restore_yn, total_sum, (select count(*) from erp_store_balju_list_delete),
                                      (select count(*) from erp_store_balju_list where balju_idx in ('T1', 'T2')))
                     from erp_store_balju_delete)"),
        "T1 N 5500 2 2");
    tick(screen, {"T4"});
    screen.command(Tool::Delete);
    EXPECT_EQ(messages.last(), "1 건이 선택되어있습니다.\n선택 해제 후 시도해주십시오.");
}

// Applies today's prices to ticked orders, then checks the amounts, the log of the change and what
// each login may read in that log. Orders that are confirmed keep their old prices.
TEST_F(OrderScreen, RepricesWhatIsNotConfirmed)
{
    // Price type 3 makes release_price3 the price that counts. It is set to 900 first and then to
    // 1000 for the franchise of the orders, which leaves two steps in the material's price
    // history. The 7 of franchise FX would show if prices were taken from a foreign franchise. T2
    // goes to N, a state that can be repriced too.
    test::asMaker(R"(
        update directory.edm_store_erp set chulgodanga_type = '3';
        update ecm_jaje_master set release_price3 = 900;
        update ecm_jaje_master set release_price3 = 1000, tax_sw = case jaje_name when '무' then '0' else '2' end
        where franchise_idx = 'F11062000001';
        update ecm_jaje_master set release_price3 = 7 where franchise_idx = 'FX';
        update erp_store_balju set jeonpyo_state = 'N' where balju_idx = 'T2')");
    ReportScreen& screen = list();
    tick(screen, {"T1", "T2", "T3", "T4"});
    // The answer 2 declines the question, so the question is the sole message and nothing is
    // applied.
    messages.answers = {2};
    test::click(screen, "BtnJajeCostApply");
    EXPECT_EQ(said(), "선택하신 전표의 자재 단가를 적용하시겠습니까?");
    {
        // T4 is confirmed by another session after it was ticked as open. Together with T3, which
        // was confirmed before, that leaves T1 and T2 to be counted.
        const test::Rival rival(login.database,
                                "update erp_store_balju set jeonpyo_state = 'A' where balju_idx = 'T4'");
        test::click(screen, "BtnJajeCostApply");
    }
    EXPECT_EQ(said(), "선택하신 전표의 자재 단가를 적용하시겠습니까?|2 건이 적용되었습니다.");
    // count() skips nulls, so the figures tell how many orders have a group, a change date and a
    // creation date. The two repriced orders got a new group and a change date, and no creation
    // date was filled in.
    EXPECT_EQ(
        ask("select concat_ws(' ', count(group_idx), count(upd_date), count(reg_date)) from erp_store_balju "
            "where balju_idx like 'T_'"),
        "2 2 0")
        << "whoever still edits the old prices can't save them";
    // The new total is 3,100: the 2 tubs at 1,000 include their tax and make 2,000, and the box at
    // 1,000 gets 100 of tax added and makes 1,100.
    EXPECT_EQ(test::column(screen, "GridStoreBalju", "TOTAL_SUM"),
              QStringList({"5,500", "5,500", "3,100", "3,100"}));
    // Tax option 2 takes the tax out of the price: 2000 / 1.1 = 1818.18, and 181.82 is left as
    // tax. With the other line, 1000 and 100, the order comes to 2818.18 and 281.82, so its sums
    // are those of its lines.
    EXPECT_EQ(ask(R"(select concat_ws(' ', l.money_sum, l.tax_sum, o.money_sum, o.tax_sum)
                     from erp_store_balju_list l join erp_store_balju o using (balju_idx) where balju_list_idx = 'T12')"),
              "1818.18 181.82 2818.18 281.82");
    screen.grid().model().tickAll(false);
    goTo(screen, "T1");
    const QString group = ask("select group_idx from erp_store_balju where balju_idx = 'T1'");
    test::click(screen, "BtnJajeCostApply");
    // A second run finds the prices unchanged, so it counts nothing and leaves the group as it
    // was. A new group would lock out somebody who is editing the order.
    EXPECT_EQ(messages.last(), "0 건이 적용되었습니다.");
    EXPECT_EQ(ask("select group_idx from erp_store_balju where balju_idx = 'T1'"), group)
        << "who edits it can go on";
    tenant().exec(R"(
        update elg_store_balju_cost_change
        set reg_date = reg_date - case when balju_idx = 'T1' then 1 when balju_list_idx = 'T21' then 2 else 0 end * interval '1 day')");
    test::whenDialogOpens([](QWidget& history) {
        test::picture(history, "repricings");
        EXPECT_EQ(test::column(history, "DBAdvGrid1", "price") +
                      test::column(history, "DBAdvGrid1", "new_price"),
                  QStringList({"2,000", "1,000"}));
        test::choose(history, "OptionJeonpyo", "전체 전표");
        EXPECT_EQ(test::column(history, "DBAdvGrid1", "balju_idx").filter("T"), QStringList({"T1", "T2"}));
        const int bean = test::gridOf(history).model().find({{"balju_idx", "T2"}, {"jaje_name", "누리된장"}});
        // After old and new price and two further cells come pairs of old and new: sum 4,000 and
        // 1,818, tax 400 and 182, total 4,400 and 2,000. The row is looked up by order and
        // material, so the check doesn't depend on its position.
        EXPECT_EQ(line(history, "DBAdvGrid1", bean).section('|', 3),
                  "누리된장|2,000|1,000||38,000|4,000|1,818|400|182|4,400|2,000|김하늘");
        history.close();
    });
    test::click(screen, "BtnJajeCostHistory");
    test::whenDialogOpens([](QWidget& history) {
        test::picture(history, "material_prices");
        EXPECT_EQ(test::column(history, "DBAdvGrid1", "release_price3").mid(0, 2),
                  QStringList({"1,000", "900"}));
        EXPECT_EQ(line(history, "DBAdvGrid1").section('|', 1),
                  "1|18|12,500|15,500|16,000|1,000|15,500|15,500|15,500|15,500|15,500");
        history.close();
    });
    ShowMaterialCostHistory(ask("select jaje_code from erp_store_balju_list where balju_list_idx = 'T11'"));
    // Opens the log of T1 and returns its row from the material's name on. The handler fills the
    // text before ShowOrderCostHistory() returns, and a login that may not see T1 gets an empty
    // text.
    const auto listed = [] {
        QString listed;
        test::whenDialogOpens([&](QWidget& history) {
            listed = line(history, "DBAdvGrid1").section('|', 3);
            history.close();
        });
        ShowOrderCostHistory("T1");
        return listed;
    };
    // CENTER1 ships T1 and finds the row, but with its amounts at 0. For the other two logins T1
    // is not theirs, so the log stays empty.
    for (const auto& [id, expected] : {std::pair("CENTER1", "누리된장|0|0||0|0|0|0|0|0|0|김하늘"),
                                       std::pair("CENTER2", ""), std::pair("HEADSTORE", "")}) {
        become(id);
        EXPECT_EQ(listed(), expected) << id;
    }
    test::giveFranchiseKey(login.database, "F12022400001");
    // With the option set, the centre gets the prices and sums of the store. The cell that showed
    // 38,000 to head office still shows 0.
    CenterPurchaseShowMoneyOption.set(1);
    become("CENTER1");
    EXPECT_EQ(listed(), "누리된장|2,000|1,000||0|4,000|1,818|400|182|4,400|2,000|김하늘")
        << "what a store pays, but not what head office does";
}

// Calls the SQL function reprice_orders() directly to check kinds H and I. A gift ends with a
// total and purchase prices of 0, while the other order is billed at the discount price.
TEST_F(OrderScreen, RepricingBillsNoGift)
{
    // T1 becomes the gift, of kind H, and T2 gets kind I. Line T22 is changed to 7 kg of a
    // material sold in 14kg tubs, so half a tub has to be priced.
    test::asMaker(R"(
        update directory.edm_store_erp set operate_gubun = '가맹';
        update ecm_jaje_master set release_price6 = 0, release_price7 = 100, buy_price1 = 70, buy_price2 = 50, tax_sw = '0';
        update erp_store_balju set jeonpyo_kind = case balju_idx when 'T1' then 'H' else 'I' end where balju_idx in ('T1', 'T2');
        update ecm_jaje_master set release_price7 = 1400, box_qty = 1 where jaje_name = '누리된장';
        update erp_store_balju_list set unit_gubun = 'W', unit_qty = 7 where balju_list_idx = 'T22')");
    // The function returns how many lines it changed, not how many orders. That is why 2 comes
    // back below when T2 alone is affected, and 4 when both orders are.
    const auto reprice = [] { return ask("select reprice_orders('{T1,T2}', 'F11062000001', 'U')"); };
    reprice();
    // T2 comes to 100 for the box plus 0.5 × 1400 = 700 for the half tub, together 800, and 880
    // with a tenth of tax. In its lines buy_price1 holds the material's buy_price2, 50, and
    // buy_price2 its buy_price1, 70.
    EXPECT_EQ(
        ask(R"(select string_agg(concat_ws(' ', o.total_sum::float, buy_price1::float, buy_price2::float), ', ' order by balju_idx)
                     from erp_store_balju o join erp_store_balju_list using (balju_idx) where balju_list_idx in ('T11', 'T21'))"),
        "0 0 0, 880 50 70")
        << "of the discount 100 for a box and 700 for a half, and their tax";
    tenant().exec("update ecm_jaje_master set buy_price2 = 51");
    const auto gift = [] { return ask("select group_idx from erp_store_balju where balju_idx = 'T1'"); };
    const QString seen = gift();
    EXPECT_EQ(reprice(), "2") << "the purchase price alone, which a gift doesn't have";
    EXPECT_EQ(gift(), seen) << "who edits it can go on";
    tenant().exec("update ecm_jaje_master set buy_price1 = 71");
    EXPECT_EQ(reprice(), "2") << "and the other one";
    // Price type 4 now points to a price that is null. The order must keep its 5500; a missing
    // price may not be taken for 0.
    test::asMaker("update directory.edm_store_erp set chulgodanga_type = '4'; update ecm_jaje_master set "
                  "release_price4 = null");
    ask("select reprice_orders('{T4}', 'F11062000001', 'U')");
    EXPECT_EQ(ask("select total_sum from erp_store_balju where balju_idx = 'T4'"), "5500")
        << "without a price of today";
    // Changing the tax option alone counts as a change, for the gift's lines as well, so all four
    // lines of T1 and T2 are written.
    tenant().exec("update ecm_jaje_master set tax_sw = '1'");
    EXPECT_EQ(reprice(), "4");
}

// Sets up one obstacle after another and tries to open a new order each time. The changes add up,
// so a case also proves that its message comes before those of the earlier cases.
TEST_F(OrderScreen, AStoreIsToldWhyItCannotOrder)
{
    test::giveFranchiseKey(login.database, "F12022400001");
    become("STORE1");
    ReportScreen& screen = list();
    // This franchise's screen puts the driver's phone number in brackets after the vehicle. When
    // the number is null the brackets must go as well, which the next check covers.
    EXPECT_EQ(test::cell(screen, "GridStoreBalju", 0, "BAESONGCAR_NAME"), "1호차(010-0220-0816)");
    tenant().exec("update ecm_baesongcar set baesongcar_gisa_tel = null");
    screen.refresh();
    EXPECT_EQ(test::cell(screen, "GridStoreBalju", 0, "BAESONGCAR_NAME"), "1호차");
    // Each speaks before those that were set up earlier.
    const std::pair<const char*, const char*> gates[] = {
        {R"(update directory.edm_store_erp set yeosin_enabled = 'Y'; delete from ecm_ipgeum_record;
            update erp_store_balju set reg_date = case balju_idx when 'T1' then sysdate() else '2020-03-02' end
            where store_idx = 'I24010200001')",
         ""}, // not the first one of this week
        {"update erp_store_balju set reg_date = '2020-03-02' where balju_idx = 'T1'",
         "미수금이 존재함으로 발주가 불가능합니다."},
        {"update ecm_baesongcourse set baesongcourse_time = '01000100'", "접수시간이 아닙니다."},
        {R"(delete from directory.edm_ksanp;
            insert into directory.edm_ksanp (franchise_idx, ksanp_use_yn) values ('F12022400001', 'Y');
            insert into erp_loan_store (store_idx, store_loan_use_yn, reg_date) values ('I24010200001', 'Y', sysdate());
            update erp_store_balju set jeonpyo_state = 'C', reg_date = sysdate() where balju_idx = 'T1')",
         "물품대금 즉시결제 대기 전표가 1 건이 존재합니다.\n대기전표 결제처리 후 발주등록이 가능합니다."},
        {"update directory.edm_store_erp set erp_order_enable_yn = 'N'",
         "현재 주문불가 상태입니다.\n본사에 문의해주시기 바랍니다."},
        {"update erp_notice_list set read_count = 0; update erp_notice set reg_type = '1', reg_kind = '2'",
         "읽지않은 공지사항이 있습니다.\n먼저 확인해주십시오."},
        {"update erp_notice set reg_type = '2'", "읽지않은 요청사항이 있습니다.\n먼저 확인해주십시오."}};
    for (const auto& [change, message] : gates) {
        test::asMaker(change);
        // In most cases no form opens, and the handler would go on waiting and catch the form of a
        // later step. Deleting what whenDialogOpens() returned removes it after each case.
        const auto opened = test::whenDialogOpens([](QWidget& dialog) { dialog.close(); });
        screen.command(Tool::New);
        delete opened;
        EXPECT_EQ(said(), message);
    }
}

// With courses kept per centre, the ticked centre decides the course and the shipping date of a
// new order. Centre 002 must lead to its own course, three days ahead, and not to that of 001,
// which would ship tomorrow.
TEST_F(OrderScreen, AChainWithCoursesOfEachCentreShipsByThatOfTheTickedOne)
{
    test::giveFranchiseKey(login.database, "F18031900001");
    BaljuCenterOption.set(1);
    BaljuFormTypeFranchiseOption.set(0);
    // The day of a course is '0' followed by the weekday number from to_char(..., 'D'), where
    // Sunday is 1: a Tuesday gives '03'. The days count from sysdate(), so the test holds on
    // whatever weekday it runs. Code 001 exists for both centres, so the code alone doesn't
    // identify a course.
    tenant().script(R"(
        delete from ecm_baesongcourse;
        insert into ecm_baesongcourse
            (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_time, center_code)
        select 'F18031900001', code, '0' || to_char(sysdate() + days * interval '1 day', 'D'), '01000724', center
        from (values ('001', 1, '001'), ('001', 3, '002'), ('0', 1, '001'), ('000', 3, '002')) c (code, days, center))");
    ReportScreen& screen = list();
    test::type(screen, "OptionStore", "강남점\n");
    // With this way of ordering, no ticked centre and several ticked ones get different messages,
    // and no form opens in either case.
    for (const auto& [ticked, message] :
         {std::pair(QStringList(), "센터를 선택해주십시오."),
          std::pair(QStringList{"001", "002"}, "센터 하나만 선택해주십시오.")}) {
        test::find<ui::TickCombo>(screen, "OptionCenter")->setTicked(ticked);
        screen.command(Tool::New);
        EXPECT_EQ(said(), message);
    }
    test::find<ui::TickCombo>(screen, "OptionCenter")->setTicked({"002"});
    test::whenDialogOpens([](QWidget& courses) {
        // Two rows are expected, one for each course of centre 002. substr() picks the weekday's
        // letter by its number, starting with Sunday at 1, so both rows name the day three days
        // ahead.
        EXPECT_EQ(test::column(courses, "DBAdvGrid1", "delivered"),
                  QStringList(2, ask("select substr('일월화수목금토', to_char(sysdate() + interval '3 days', "
                                     "'D')::integer, 1) || '요일'")));
        test::click(courses, "bsSkinButton1");
    });
    test::click(screen, "BtnBaesong");
    test::whenDialogOpens([](QWidget& dialog) {
        // The picker opens while the order form is open, so its handler is set inside the form's
        // handler, just before the button that opens it. It saves one line and closes, and after
        // that the form can be confirmed.
        test::whenDialogOpens([](QWidget& picker) {
            test::typeCell(picker, "DBAdvGrid1", 0, "unit_qty", "1");
            test::click(picker, "BtnSave");
            test::click(picker, "BtnClose");
        });
        test::click(dialog, "BtnInsert");
        test::click(dialog, "BtnOK");
    });
    screen.command(Tool::New);
    EXPECT_EQ(ask("select concat_ws(' ', store_idx, center_code, baesong_idx, chulgo_date - sysdate()::date) "
                  "from erp_store_balju where balju_idx like 'I' || to_char(sysdate(), 'YYMMDD') || '0%'"),
              "I24010200001 002 000 3")
        << qPrintable(said());
}

// Head office copies T1 for another store, and then creates an order without lines by a single
// command. The latter needs exactly one ticked centre.
TEST_F(OrderScreen, HeadOfficeMakesAnEmptyOrderOrACopy)
{
    ReportScreen& screen = list();
    // No Enter follows the name, so the list still contains T1 of the other store. The name serves
    // as the target of the copy and of the new order.
    test::type(screen, "OptionStore", "분당점");
    goTo(screen, "T1");
    test::whenDialogOpens([](QWidget& dialog) { test::click(dialog, "BtnOK"); });
    test::click(screen, "BtnCopy");
    BaljuFormTypeFranchiseOption.set(2);
    for (const QStringList& centres : {QStringList(), QStringList{"001", "002"}}) {
        test::find<ui::TickCombo>(screen, "OptionCenter")->setTicked(centres);
        // Empties the collected messages, so that the check below sees those of this command
        // alone.
        said();
        screen.command(Tool::New);
        EXPECT_EQ(said(), "센터를 선택해주십시오.");
    }
    test::find<ui::TickCombo>(screen, "OptionCenter")->setTicked({"002"});
    // NOT VALID skips the rows that exist and applies the constraint to new ones. An empty order
    // has a total of 0 and breaks it, which makes the database refuse the insertion and shows how
    // the screen reports that.
    test::asMaker("alter table erp_store_balju add constraint priced check (total_sum > 0) not valid");
    screen.command(Tool::New);
    EXPECT_TRUE(said().startsWith("작업에 실패하였습니다:"));
    test::asMaker("alter table erp_store_balju drop constraint priced");
    test::find<ui::TickCombo>(screen, "OptionCenter")->setTicked({"002"});
    screen.command(Tool::New);
    // Two orders are found: the copy for centre 001 with its 5500 and the empty order for 002 with
    // 0. The refused attempt has left no third one. The t says that the shipping date equals the
    // first date that open_courses_of_store() offers to the store.
    EXPECT_EQ(
        ask(R"(select string_agg(concat_ws(' ', store_idx, center_code, jeonpyo_state, jeonpyo_kind, total_sum,
                                                 chulgo_date = (select w.chulgo_date::date from open_courses_of_store(store_idx) w limit 1)),
                                       ', ' order by balju_idx)
                     from erp_store_balju where balju_idx like 'I' || to_char(sysdate(), 'YYMMDD') || '0%')"),
        "I24010200003 001 Y A 5500 t, I24010200003 002 Y A 0 t");
}

// Writes the workbooks for three ticked orders and compares sample rows. T3 has lost its lines, so
// it shows how each layout deals with an empty order.
TEST_F(OrderScreen, WritesItsWorkbooks)
{
    tenant().script(R"(
        delete from erp_store_balju_list where balju_idx = 'T3';
        update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'T1';
        update ecm_jaje_master set center_code = '002' where jaje_name = '누리된장' -- but the order is for 001
        )");
    ReportScreen& screen = list();
    tick(screen, {"T1", "T2", "T3"});
    for (const char* button : {"BtnExcelReport", "BtnExcelReportAll", "BtnExcelForPurchase",
                               "BtnExcelReportPurchase", "BtnExcelOutSimpleMode", "BtnExcelOnlyMaster"})
        test::click(screen, button);
    command(Tool::Excel);
    EXPECT_EQ(messages.texts, QStringList());

    auto sheets = workbook("매장수주목록_(%1)");
    // Each ticked order has a sheet, in the order of the list. T3 has no lines and its sheet is
    // named by the number alone, while the sheet of T2 also names the franchise and the store.
    ASSERT_EQ(sheets.size(), 3);
    EXPECT_EQ(sheets[0].name + ' ' + sheets[1].name, "T3 F11062000001_T2(강남점)");
    EXPECT_EQ(sheets[1].rows[1].join('|'),
              "T2|2020-03-02 10:30:00|강남점|용인물류센터|2020-03-04|수주예정|5000|500|5500");
    EXPECT_EQ(sheets[1].rows[4].join('|'), "1|누리된장|2|통|14kg|8800888801148|2000|4000|400|4400");

    sheets = workbook("매장수주목록(%1)");
    // The five rows are the header and two lines each for T2 and T1. T3 adds no row here, so row 3
    // is the first line of T1.
    ASSERT_EQ(sheets[0].rows.size(), 5);
    EXPECT_EQ(
        sheets[0].rows[1].join('|'),
        "강남점|T2|2020-03-02|용인물류센터|2020-03-04|수주예정|1호차(010-0220-0816)|M10014|10014||김치·장류|"
        "누리된장|2|통|14kg|8800888801148|2000|4000|400|4400");
    EXPECT_EQ(sheets[0].cell(3, 1) + sheets[0].cell(3, 5), "T1출고완료");

    sheets = workbook("매장수주매입처별_(%1)");
    // Collects the rows where a block begins, counted from 1 as a spreadsheet does. Four blocks
    // come from two orders with two suppliers each.
    QList<int> blocks;
    for (int row = 0; row < sheets[0].rows.size(); ++row)
        if (sheets[0].cell(row, 0) == "전표번호") blocks += row + 1;
    EXPECT_EQ(blocks, QList({3, 9, 16, 22}));
    EXPECT_EQ(sheets[0].rows[3].join('|'), "T2|2020-03-02 10:30:00|강남점|들마루농산");
    EXPECT_EQ(sheets[0].rows[6].join('|'), "1|무|1|박스|18kg");

    sheets = workbook("수주매입처별_(%1)");
    ASSERT_EQ(sheets.size(), 2);
    EXPECT_EQ(sheets[1].name, sheets[1].cell(0, 1));
    // The lines of T1 and T2 are added up since supplier, material, store and dates agree: 2 + 2 =
    // 4 tubs, 8000 with 800 of tax, 8800 in total.
    EXPECT_EQ(sheets[1].rows[2].join('|'), "1|누리된장|14kg|4|통|8000|800|8800|강남점|2020-03-02|2020-03-04");
    EXPECT_EQ(sheets[1].rows[3].join('|'), "|소  계||4|통");

    EXPECT_EQ(workbook("%1_매장수주목록")[0].rows[0].join('|'), "자재명|자재코드|단위수량|단가");
    EXPECT_EQ(workbook("%1_매장수주목록")[0].rows[1].join('|'), "누리된장|10014|4|0");
    EXPECT_EQ(workbook("수주관리_(%1)")[0].name, "발주목록");
    sheets = workbook("%1_거래명세서");
    EXPECT_EQ(sheets[0].rows[0].join('|'),
              "매장코드|매장명|대분류|중분류|자재코드|바코드|자재명|규격|단위수량|단위|낱개수량|낱개단위|"
              "단가|금액|부가세|합계|과세구분");
    EXPECT_EQ(sheets[0].rows[2].mid(2, 5).join('|'), "채소|근채|10010|8800888801100|무");
    // This layout joins both orders as well: 4 tubs, or 4 × 14 = 56 kg by weight.
    EXPECT_EQ(sheets[0].rows[1].join('|'),
              "S0001|강남점|김치·장류|장류|10014|8800888801148|누리된장|14kg|4|통|56|kg|0|8000|800|"
              "8800|부가세별도");
}

// Has one material in an order in different units. Sums must convert the weight into tubs, while
// single lines keep the unit in which they were ordered.
TEST_F(OrderScreen, LinesOfOneMaterialAreCountedInBoxesAtThePriceOfOne)
{
    tenant().exec(
        "delete from ecm_jaje_purchase where jaje_code in (select jaje_code from erp_store_balju_list where "
        "balju_list_idx = 'T11')");
    // T1 has 2 tubs already. Another tub and 7 kg are added, and 7 of 14 kg is half a tub, so the
    // sum is 2 + 1 + 0.5 = 3.5. The price per kilogram is 2000 / 14, which gives 2000 again for a
    // whole tub.
    tenant().exec(R"(
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price)
        select 'T1' || more.unit, 'T1', jaje_code, more.unit, more.qty, more.kg, more.price
        from erp_store_balju_list, (values ('R', 1, 14, 2000), ('W', 7, 7, 2000.0 / 14)) more (unit, qty, kg, price)
        where balju_list_idx = 'T12')");
    ReportScreen& screen = list();
    goTo(screen, "T1");
    test::click(screen, "BtnExcelOutSimpleMode");
    test::click(screen, "BtnExcelReportPurchase");
    // Tells whether some row on some sheet matches the pattern. The cells are joined with
    // semicolons, so a pattern can cover several neighbouring cells and doesn't depend on the
    // row's position.
    const auto has = [](const QList<office::Table>& sheets, const char* pattern) {
        return std::ranges::any_of(sheets, [&](const office::Table& sheet) {
            return std::ranges::any_of(sheet.rows, [&](const QStringList& row) {
                return row.join(';').contains(QRegularExpression(pattern));
            });
        });
    };
    EXPECT_TRUE(has(workbook("%1_매장수주목록"), "^누리된장;.*;3.5;2000$"));
    EXPECT_TRUE(has(workbook("수주매입처별_(%1)"), "소  계;;3.5;통"));
    EXPECT_TRUE(has(workbook("수주매입처별_(%1)"), "누리된장;14kg;7;kg;"));
    // The supplier of the other material was deleted at the start, so its line goes to a sheet for
    // the unassigned, which comes last.
    EXPECT_EQ(workbook("수주매입처별_(%1)").last().name, "미지정") << "a material without a supplier";
    test::click(screen, "BtnExcelReportAll");
    EXPECT_TRUE(has(workbook("매장수주목록(%1)"), ";누리된장;7;kg;"));
}

// Changes the franchise and checks the workbook that its own layout gives for T1. One of the two
// lines is left out in each case, so a file has the header and one row.
TEST_F(OrderScreen, WritesTheLayoutOfEachChain)
{
    // The CASE has no ELSE, so materials other than the named one get null as their centre, and a
    // line without a centre is left out. The codes 00123 and 00124 differ so that a row shows
    // which of the two fields its layout uses.
    test::asMaker(R"(
        update ecm_jaje_master set new_code = '00123', jaje_acronym = '00124', box_qty = 6,
                                   center_code = case jaje_name when '누리된장' then '002' end;
        update directory.ecm_store_info set biz_no = '1112233333';
        update directory.edm_store_erp set bonsa_cd = 'B7', note = 'W9')");
    const struct {
        const char *franchise, *file, *row;
    } cases[] = {
        {"F14080400001", "ECOUNT_(%1)",
         "20200304|1112233333|강남점|||매일배송|문 앞|00123|누리된장|14kg|2|2000|4000|400|김포물류센터"},
        {"F12100500001", "코르빈_(%1)",
         "20200304|W9|강남점|||매일배송|문 앞|00123|누리된장|14kg|2|2000|4000|400|김포물류센터"},
        {"F19011100001", "ECOUNT(%1)",
         "20200304||1112233333|강남점||200||||||00123|누리된장|14kg|2|2000||4000|400|문 앞|4400"},
        {"F15070300001", "브리스코(%1)",
         "20200304|11||B7|강남점||W9|||||20200304||00123|누리된장|14kg|6|2|문 앞"},
        {"F12022300001", "ECOUNT(%1)",
         "20200304|||1112233333|강남점||A001||||00124|누리된장|14kg|2|2000|4400||김치·장류|||ecount"}};
    for (const auto& [franchise, file, row] : cases) {
        // The screen must be closed first so that list() builds a new one for the franchise whose
        // key is given next.
        close();
        test::giveFranchiseKey(login.database, franchise);
        // Here the other material gets a centre, so that can't be the reason for leaving it out.
        // Its class is entered under another brand, and the line has to drop out for that.
        if (franchise == QString("F12022300001")) // which also needs the class of the brand
            tenant().script(R"(
                update ecm_jaje_master set center_code = '001', jaje_l1_cd = '0' where jaje_name = '무';
                insert into ecm_jaje_pi_1 (franchise_idx, jaje_l1_cd, brand_idx, jaje_l1_nm)
                values ('F12022300001', '0', 'B24010200002', '남의 분류'))");
        ReportScreen& screen = list();
        goTo(screen, "T1");
        test::click(screen, "btnBizExcel");
        EXPECT_TRUE(messages.last().contains("1 건은 제외")) << franchise;
        const office::Table sheet = workbook(file)[0];
        EXPECT_EQ(std::pair(sheet.rows.size(), sheet.name), std::pair(qsizetype(2), QString("발주내역")))
            << franchise;
        EXPECT_EQ(sheet.rows[1].join('|'), row) << franchise;
    }
}

// Opens a second dialog from the list and writes the lines in the form that another system reads.
TEST_F(OrderScreen, ShowsLinesForOtherSystems)
{
    // Opens the screen under the given franchise, presses the opener, writes the file from the
    // dialog and returns its first sheet. The file is read after the click on the opener has
    // returned, when the dialog has been closed.
    const auto written = [this](const char* franchise, const char* opener, const char* button,
                                const char* file) {
        close();
        test::giveFranchiseKey(login.database, franchise);
        test::whenDialogOpens([=](QWidget& dialog) {
            test::click(dialog, button);
            dialog.close();
        });
        test::click(list(), opener);
        return workbook(file)[0];
    };
    const office::Table logistics =
        written("F12042300001", "BtnFerrowin", "BtnExcelOut", "발주연동자재목록(%1)");
    EXPECT_EQ(logistics.rows[0].join('|'), "납품일자|매출처코드|상품코드|주문수량|비고");
    EXPECT_EQ(logistics.rows[1].join('|'), "2020-03-04|N0006|M10014|2|문 앞");
    const office::Table upload =
        written("F18121900001", "BtnQuellsExcel", "bsSkinButton1", "매장주문_엑셀업로드_(%1)");
    // The lines of an order are numbered from 1 in this layout. The order's note stands at the end
    // of its first line, and the second line ends with its total.
    EXPECT_EQ(upload.rows[1].join('|'),
              "2020-03-02|2020-03-04|T4|1|I24010200006|홍대점|||M10010|무|18kg|1|1000|1000|100|1100|문 앞");
    EXPECT_EQ(upload.rows[2].join('|'),
              "2020-03-02|2020-03-04|T4|2|I24010200006|홍대점|||M10014|누리된장|14kg|2|2000|4000|400|4400");
}

// A store confirms the receipt of two orders, one of them paid already. The paid one can't be
// taken back and the other one can.
TEST_F(OrderScreen, APaidReceiptIsNotTakenBack)
{
    test::asMaker(R"(
        delete from directory.edm_ksanp;
        insert into directory.edm_ksanp (franchise_idx, ksanp_use_yn) values ('F11062000001', 'Y');
        update erp_store_balju set jeonpyo_state = 'B' where balju_idx in ('T1', 'T2', 'T4');
        update erp_store_balju set jeonpyo_kind = 'B' where balju_idx = 'T2';
        insert into erp_loan values ('T1', 'Y', '2020-03-05'))");
    become("STORE1");
    ReportScreen& screen = list(ShowStoreBaljuConfirmForm);
    tick(screen, {"T1", "T2"});
    test::click(screen, "BtnCommand2");
    // Rows go from T2 to T1, and T3 is absent because it hasn't been shipped. T1 counts as paid
    // since its entry in erp_loan has the state Y.
    EXPECT_EQ(test::column(screen, "GridStoreBalju", "PAYMENT_STATE"), QStringList({"입고확정", "결제완료"}));
    // The date of receipt is the moment of the click, so it is asked from the database and cut out
    // of the row before comparing.
    EXPECT_EQ(line(screen, "GridStoreBalju", 1)
                  .remove(ask("select ipgo_date from erp_store_balju where balju_idx = 'T1'")),
              "|T1|2020-03-02 10:30:00|강남점|용인물류센터|2020-03-04||결제완료|정발주|5,000|500|5,500|문 "
              "앞|김하늘||"
              "장서빈||2020-03-05 00:00:00");
    // Without this the button would take the ticked rows; now it acts on the current one.
    screen.grid().model().tickAll(false);
    goTo(screen, "T1");
    messages.texts.clear();
    test::click(screen, "BtnCommand3");
    EXPECT_EQ(messages.texts, QStringList("입고취소 작업을 할 수 없습니다.(결제완료 상태)"));
    test::choose(screen, "OptionPayMent", "결제대기");
    EXPECT_EQ(orders(screen), "T2");
    test::click(screen, "BtnCommand3");
    // T2 is back at B, while T1 stays at C. The next check shows that taking a receipt back leaves
    // the date of receipt in its row.
    EXPECT_EQ(states(), "CBAB");
    EXPECT_NE(test::cell(screen, "GridStoreBalju", 0, "IPGO_DATE"), "");
}

// Follows payment from the button to the debts on the statement. An order can be paid once, after
// its receipt, and by the store itself.
TEST_F(OrderScreen, AStorePaysWhatItHasReceivedOnce)
{
    QStringList paid;
    // Keeps the previous page function in the guard and puts it back at the end, because the
    // replacement below writes into a local list.
    const auto restore =
        qScopeGuard([page = launch::ShowGoodsPaymentPage] { launch::ShowGoodsPaymentPage = page; });
    launch::ShowGoodsPaymentPage = [&paid](QWidget*, const QString& order) { paid += order; };
    // The entry for T1 has the state N, a payment begun but not completed. The list still shows T1
    // as received, yet a second payment is refused.
    test::asMaker(R"(
        delete from directory.edm_ksanp;
        insert into directory.edm_ksanp (franchise_idx, ksanp_use_yn) values ('F11062000001', 'Y');
        update erp_store_balju set jeonpyo_state = case balju_idx when 'T3' then 'B' else 'C' end where balju_idx like 'T_';
        insert into erp_loan values ('T1', 'N', '2020-03-05'))");
    become("STORE1");
    ReportScreen& screen = list(ShowStoreBaljuConfirmForm);
    EXPECT_EQ(test::column(screen, "GridStoreBalju", "PAYMENT_STATE"),
              QStringList({"배송중", "입고확정", "입고확정"}));
    test::whenDialogOpens([](QWidget& history) {
        EXPECT_EQ(test::find<QLineEdit>(history, "EditJajeName")->text(), "누리된장");
        EXPECT_EQ(test::find<QLineEdit>(history, "EditJego")->text().remove(','),
                  GetMaterialLastQty("F11062000001", "10014").toString(0));
        test::click(history, "BtnClose");
    });
    test::click(screen, "BtnJegoHistoryView");
    for (const char* order : {"T1", "T3"}) {
        goTo(screen, order);
        test::click(screen, "BtnCommand4");
    }
    goTo(screen, "T2");
    auto* button = test::find(screen, "BtnCommand4");
    // Sends a click, a double click and one more release to the same button. The payment page must
    // open once for T2 however fast somebody clicks.
    QTest::mouseClick(button, Qt::LeftButton);
    QTest::mouseDClick(button, Qt::LeftButton);
    QTest::mouseRelease(button, Qt::LeftButton);
    EXPECT_EQ(paid, QStringList("T2"));
    EXPECT_EQ(said(), "이미 결제된 상태입니다.|입고확정 후 사용할 수 있습니다.");
    goTo(screen, "T1"); // its payment has only been begun
    EXPECT_EQ(press("BtnCommand3"), "입고취소 작업을 할 수 없습니다.(결제완료 상태)");
    become("HEAD");
    goTo(list(ShowStoreBaljuConfirmForm), "T2");
    // Head office gets no message and no page either: the list of paid orders stays as it was.
    EXPECT_EQ(press("BtnCommand4"), "");
    EXPECT_EQ(paid, QStringList("T2")) << "stores pay for themselves";
    tenant().exec("update directory.edm_ksanp set ksanp_use_yn = 'N'");
    become("STORE1");
    goTo(list(ShowStoreBaljuConfirmForm), "T2");
    EXPECT_TRUE(press("BtnCommand4").startsWith("물품대금 서비스(KSANP) 가입 후"));
    EXPECT_EQ(paid, QStringList("T2"));
    become("GROUP");
    list(ShowStoreBaljuConfirmForm);
    for (const char* button : {"BtnCommand4", "BtnCommand5", "BtnJegoHistoryView"})
        EXPECT_FALSE(test::find(*this->screen, button)->isEnabled()) << button;

    // S1 equals T1 but belongs to another store. If it were counted, the debts below would be 5500
    // too high.
    test::asMaker(R"(
        insert into erp_store_balju select m.* from erp_store_balju o, -- of another store
            jsonb_populate_record(o, '{"balju_idx": "S1", "store_idx": "I24010200002"}') m where o.balju_idx = 'T1')");
    // Returns three amounts: what the store owes altogether, what was owed before T2 and what is
    // owed with it. min() reduces the lines of the statement, which repeat these amounts, to one
    // value.
    const auto debts = [] {
        return ask(
            R"(select concat_ws(' ', receivable('I24010200001', null, '2020-03-09'), min(last_misu), min(misu_sum))
                      from statement_lines(1, 'T2'))");
    };
    // T1, T2 and T3 make 3 × 5500 = 16500. On the statement of T2 the earlier T1 gives 5500, and
    // T2 itself raises this to 11000.
    EXPECT_EQ(debts(), "16500 5500 11000");
    tenant().exec("update erp_loan set state_yn = 'Y'");
    // The payment of T1 now counts as completed, so 5500 goes off each amount. A payment that has
    // just been begun doesn't reduce the debt.
    EXPECT_EQ(debts(), "11000 0 5500");
    tenant().exec("insert into erp_loan values ('T2', 'Y')");
    EXPECT_EQ(debts(), "5500 0 0");
    tenant().script(
        "delete from erp_loan; update erp_store_balju set center_code = '002' where balju_idx = 'T1'");
    // T1 belongs to centre 002 now and drops out of the statement for 001, so nothing is owed
    // before T2. The overall debt is asked without a centre and remains 16500.
    EXPECT_EQ(debts(), "16500 0 5500") << "what is owed to the centre of the order";
    tenant().script(R"(
        insert into erp_store_banpum (balju_idx, store_idx, jeonpyo_state, chulgo_date, center_code, total_sum)
        select code, store, state, case code when 'U0' then '2020-03-03' else '2020-03-04' end::date, center, total
        from (values ('U0', 'I24010200001', 'A', '001', 3000), ('U1', 'I24010200001', 'A', '001', 200), ('U2', 'I24010200001', 'Y', '001', 30),
                     ('U3', 'I24010200002', 'A', '001', 4), ('U4', 'I24010200001', 'A', '002', 5),
                     ('U5', 'I24010200001', 'A', '001', 1000)) r (code, store, state, center, total);
        insert into erp_store_banpum_list (balju_list_idx, balju_idx, jaje_code) values ('U5', 'U5', '10014'))");
    // Centre 001 has T2 and T3, 11000 together. The confirmed returns U0 and U1 take off 3000 and
    // 200, which leaves 7800, and U5 itself takes 1000 more. U2 isn't confirmed, U3 is of another
    // store and U4 of another centre; their odd amounts would show in the result.
    EXPECT_EQ(ask("select concat_ws(' ', last_misu, misu_sum) from statement_lines(2, 'U5')"), "7800 6800")
        << "less what went back to the centre before, and then this";
}

// Another session receives T1 while this screen still shows it as shipped. The second receipt must
// be refused, and the date that the first one wrote must stay.
TEST_F(OrderScreen, OfTwoWhoReceiveAtOnceOneIsTold)
{
    tenant().exec("update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'T1'");
    become("STORE1");
    ReportScreen& screen = list(ShowStoreBaljuConfirmForm);
    {
        const test::Rival rival(login.database, "update erp_store_balju set jeonpyo_state = 'C', ipgo_date = "
                                                "'2020-03-05' where balju_idx = 'T1'");
        test::click(screen, "BtnCommand2");
    }
    EXPECT_TRUE(messages.last().startsWith("상태가 변경되어"));
    EXPECT_EQ(ask("select ipgo_date::date from erp_store_balju where balju_idx = 'T1'"), "2020-03-05");
}

// Enters received quantities for two orders. The shortage of T1 becomes a return automatically,
// while for T4 the user is told to make it by hand.
TEST_F(OrderScreen, WhatThePartnerDidNotBringBecomesAReturn)
{
    test::giveFranchiseKey(login.database, "F17061500001");
    // Prepares the difficult cases: reports that exist already, a working row of another store,
    // and three lines of one material with the quantities -1, 0 and 1, which add up to nothing. T1
    // gets kind G and purchase prices so that the return can be checked for taking them over.
    tenant().script(R"(
        insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, data_01)
        values ('T', 'F17061500001', '1', 'PRAMO_SYNC_CENTER', '001');
        update erp_store_balju set jeonpyo_state = 'B' where balju_idx in ('T1', 'T4');
        insert into erp_store_bj_bp_det_pramo values ('T11', 1, 1), ('T11', 1, 0.9); -- reported three times
        insert into erp_store_bj_bp_det_si_pramo values ('T11', 1, 1);
        insert into erp_store_ipgo_temp_pramo -- another store receives the same
        select 'OTHER', jaje_code, '통', 70, 70, 7000, 700, 7, 700, 70 from ecm_jaje_master where jaje_name = '누리된장';
        update erp_store_balju set jeonpyo_kind = 'G' where balju_idx = 'T1';
        update erp_store_balju_list set buy_price1 = 70, buy_price2 = 50 where balju_idx = 'T1';
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty)
        select 'T33', 'T3', jaje_code, 'W', 7, 7 from erp_store_balju_list where balju_list_idx = 'T32'; -- in kg too
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, money_sum, tax_sum)
        select concat(o, 4 + i), o, jaje_code, 'R', i, i, 0, 0 -- an empty line, and two that make up for each other
        from unnest('{T1,T4}'::text[]) o, generate_series(-1, 1) i, ecm_jaje_master
        where jaje_name = '묵은지' and franchise_idx = 'F17061500001')");
    ReportScreen& screen = list(ShowStoreBaljuConfirmForm);
    for (const char* button : {"BtnCommand2", "BtnCommand3"})
        EXPECT_FALSE(test::find(screen, button)->isEnabled());
    test::whenDialogOpens([](QWidget& dialog) {
        test::click(dialog, "BtnCancel");
        EXPECT_FALSE(dialog.isVisible());
        static_cast<QDialog&>(dialog).done(0);
    });
    screen.command(Tool::Save);
    for (const char* order : {"T4", "T1"}) { // the first was bought directly
        goTo(screen, order);
        test::whenDialogOpens([&](QWidget& dialog) {
            // The dialog shows one row per material, so the three lines of -1, 0 and 1 appear as a
            // single row with 0.
            EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "inbox_qty"), QStringList({"2", "1", "0"}));
            test::typeCell(dialog, "DBAdvGrid1", 0, "ipgo_qty", "3");
            EXPECT_EQ(messages.last(), "입고수량은 출고수량보다 많을 수 없습니다.");
            // Quantities up to the shipped 2 are accepted, fractions included. The last one stays,
            // so the checks below work with 0.5: 0.5 × 2,000 = 1,000 and 100 of tax.
            for (const char* quantity : {"1", "2", "0.5"}) {
                test::typeCell(dialog, "DBAdvGrid1", 0, "ipgo_qty", quantity);
                EXPECT_EQ(test::cell(dialog, "DBAdvGrid1", 0, "ipgo_qty"), quantity);
            }
            EXPECT_EQ(line(dialog, "DBAdvGrid1"), "누리된장|14kg|통|2|2|4,000.00|400.00|0.5|1,000.00|100.00");
            // The received side adds 0.5 tub and 1 box to 1.5, and 1,000 and 1,000 to 2,000.
            EXPECT_EQ(sums(dialog, "DBAdvGrid1"), "3|3|5,000.00|500.00|1.5|2,000.00|200.00");
            EXPECT_FALSE(dialog.close());
            test::picture(dialog, "partner_receipt");
            // The first round raises the shipped quantities behind the dialog, so OK has to report
            // the change and save nothing. The second round restores them, and the same click goes
            // through.
            for (const QByteArray correction : {"+ 1", "- 1"}) {
                tenant().exec("update erp_store_balju_list set unit_qty = unit_qty " + correction +
                              " where balju_idx like 'T_'");
                test::click(dialog, "BtnOK");
                EXPECT_EQ(messages.last().contains("출고수량이 변경되었습니다."), correction == "+ 1");
            }
            if (dialog.isVisible()) test::click(dialog, "BtnCancel");
        });
        said();
        screen.command(Tool::Save);
        // The loop variable is a plain character pointer. Making one side a QString compares the
        // text instead of the addresses.
        EXPECT_TRUE(
            said().contains(order == QString("T4") ? "수동으로 반품전표를 생성" : "자동 반품전표가 생성"));
    }
    EXPECT_EQ(states(), "CYAC");
    EXPECT_EQ(line(screen, "GridStoreBaljuList"), "누리된장|2|2|0.5|통|14kg|2,000|4,000|400|4,400");
    test::whenDialogOpens([](QWidget& dialog) { // what has arrived is only shown
        // Typing has no effect once the receipt is saved: the cell keeps 0.5.
        test::typeCell(dialog, "DBAdvGrid1", 0, "ipgo_qty", "2");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "ipgo_qty"), QStringList({"0.5", "1", "0"}));
        EXPECT_FALSE(test::find(dialog, "BtnOK")->isEnabled());
        test::click(dialog, "BtnCancel");
    });
    screen.command(Tool::Save);
    // Of 2 tubs 0.5 arrived, so 1.5 go back, by weight 1.5 × 14 = 21 kg, for 1.5 × 2000 = 3000 and
    // 300 of tax. The return keeps the kind, the centre and the prices of T1. The final t says
    // that the order's sums equal those of its one line, so the material that arrived in full
    // isn't in it.
    EXPECT_EQ(
        ask(R"(select string_agg(concat_ws(' ', note, jeonpyo_state, jeonpyo_kind, center_code, unit_qty, jaje_qty, release_price, buy_price1,
                                              buy_price2, l.money_sum, l.tax_sum, l.total_sum,
                                              (o.money_sum, o.tax_sum, o.total_sum) = (l.money_sum, l.tax_sum, l.total_sum)), ', ')
                     from erp_store_banpum o join erp_store_banpum_list l using (balju_idx) where note like '미입고%')"),
        "미입고 T1 Y G 001 1.5 21 2000 70 50 3000 300 3300 t");
    // T4 is reported in one table and T1 in the other. The two rows that T11 had stay two, with
    // 0.9 raised to 1, so saving updates reports instead of adding to them. The lines of -1, 0 and
    // 1 are not reported.
    EXPECT_EQ(ask(R"(
        select string_agg(concat_ws(' ', told, ord_seq, ipgo_qty), ', ' order by told, ord_seq)
        from (select 'goods' as told, * from erp_store_bj_bp_det_pramo union all select 'bought', * from erp_store_bj_bp_det_si_pramo) b
        where ord_seq like 'T%')"),
              "bought T11 1, bought T41 1, bought T42 0.5, goods T11 1, goods T11 1, goods T12 0.5");
    // The working rows of these receipts are gone, and the row of the other store is unchanged.
    EXPECT_EQ(
        ask("select string_agg(distinct concat_ws(' ', group_idx, ipgo_qty, ipgo_money, ipgo_tax), ', ') "
            "from erp_store_ipgo_temp_pramo"),
        "OTHER 7 700 70");
    goTo(screen, "T4");
    EXPECT_EQ(test::column(screen, "GridStoreBaljuList", "IPGO_QTY"),
              QStringList({"0.5", "1", "0", "0", "0"}));

    // T2 has 2 tubs of the material and now 7 kg besides. With mixed units the sum is given by
    // weight: 2 × 14 + 7 = 35 kg. The other material was ordered in boxes alone and stays 1 box.
    tenant().script(R"(
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty)
        select 'T23', balju_idx, jaje_code, 'W', 7, 7 from erp_store_balju_list where balju_list_idx = 'T22';
        call pramo_ipgo_temp_ver2('W', 'T2'))");
    EXPECT_EQ(ask("select string_agg(concat(chulgo_qty::float, ord_unit), ' ' order by jaje_code) from "
                  "erp_store_ipgo_temp_pramo where group_idx = 'W'"),
              "1박스 35kg")
        << "ordered in boxes and by weight";
}

// Takes one royalty through its states: unregistered, registered, billed by an order, released and
// deleted. Between the steps SQL changes it behind the screen.
TEST_F(OrderScreen, RoyaltiesAreRegisteredFreedAndDeleted)
{
    // Apart from the one under test, four royalties exist: one of a past month, one of another
    // store, one for another material and one of another franchise. They must neither appear in
    // place of the tested one nor be deleted with it.
    tenant().script(R"(
        delete from erp_store_balju_royalty;
        update ecm_jaje_master set store_account_yn = '0' where jaje_name = '월 로열티';
        insert into erp_store_balju_royalty (r_idx, franchise_idx, store_idx, jaje_code, pay_date) -- of long ago
        select '0', franchise_idx, 'I24010200001', jaje_code, '2020-01' from ecm_jaje_master where jaje_name = '월 로열티';
        insert into erp_store_balju_royalty (r_idx, franchise_idx, store_idx, jaje_code, pay_date) -- of others
        select store || jaje_code, franchise_idx, store, jaje_code, to_char(sysdate(), 'YYYY-MM')
        from (values ('I24010200002', '월 로열티'), ('I24010200001', '누리된장')) o (store, name)
        join ecm_jaje_master on jaje_name = name and franchise_idx = 'F11062000001';
        insert into erp_store_balju_royalty (r_idx, franchise_idx, store_idx, jaje_code, pay_date)
        select 'X', 'FX', 'I24010200001', jaje_code, '2020-01' from ecm_jaje_master where jaje_name = '0 무')");
    ReportScreen& screen = open(ShowBaljuStoreRoyaltyForm);
    EXPECT_EQ(test::column(screen, "GridJaje", "jaje_name"), QStringList({"누리된장", "월 로열티"}));
    test::type(screen, "OptionStore", "강남점\n");
    screen.grid().goTo(1);
    EXPECT_EQ(test::column(screen, "GridRoyalty", "shown_state"), QStringList(""));
    // Opens the dialog for the current royalty, lets the caller act and presses OK. It closes the
    // dialog afterwards in case OK was refused, so that the command can return.
    const auto edit = [&](const std::function<void(QWidget&)>& act) {
        test::whenDialogOpens([&](QWidget& dialog) {
            act(dialog);
            test::click(dialog, "BtnOK");
            dialog.close();
        });
        screen.command(Tool::Save);
    };
    const auto state = [&] { return test::cell(screen, "GridRoyalty", 0, "shown_state"); };
    edit([](QWidget& dialog) {
        test::type(dialog, "EditPayMoney", "300000");
        test::type(dialog, "EditNoteText", "3월분");
    });
    EXPECT_EQ(line(screen, "GridRoyalty").section('|', 2, 6) + ' ' + sums(screen, "GridRoyalty"),
              "미적용|300,000|||3월분 300,000");
    // Clicking the box twice first hides the unbilled royalties, giving 0 lines, and then shows
    // them again, giving 1. The search resets the first grid, so the material has to be selected
    // anew.
    for (const int listed : {0, 1}) {
        test::find<QCheckBox>(screen, "OptionRegState_READY")->click();
        screen.search();
        screen.grid().goTo(1);
        EXPECT_EQ(screen.grid(1).lineCount(), listed);
    }
    tenant().exec("update erp_store_balju_royalty set balju_idx = 'T3', apply_date = '2020-03-02 11:00', "
                  "note_text = '3월분', "
                  "reg_date = '2020-03-01 09:00', upd_date = '2020-03-02 11:00', "
                  "upd_user = (select us_idx from directory.erp_user where us_code = 'STORE1')");
    screen.search();
    // The state shown is that of the order T3 which bills the royalty. The current month is cut
    // out of the row because it depends on the day of the run.
    EXPECT_EQ(line(screen, "GridRoyalty").remove(ask("select to_char(sysdate(), 'YYYY-MM')")),
              "강남점||수주확정|300,000|T3|2020-03-02 11:00:00|3월분|2020-03-01 09:00:00|김하늘|2020-03-02 "
              "11:00:00|장서빈");
    test::picture(screen, "royalties");
    screen.command(Tool::Delete);
    EXPECT_EQ(messages.last(), "삭제할 수 없는 상태입니다.");
    messages.answers = {2};
    edit([](QWidget& dialog) { test::click(dialog, "BtnBaljuDelete"); });
    EXPECT_EQ(state(), "수주확정");
    // No order has this number, so the royalty points to nothing and its state is shown as an
    // error.
    tenant().exec("update erp_store_balju_royalty set balju_idx = 'gone' where balju_idx = 'T3'");
    screen.refresh(1);
    EXPECT_EQ(state(), "오류");
    messages.answers = {2};
    edit([](QWidget& dialog) { test::click(dialog, "BtnBaljuDelete"); });
    EXPECT_TRUE(messages.last().startsWith("발주중이거나"));
    tenant().exec("update erp_store_balju_royalty set balju_idx = 'T3' where balju_idx = 'gone'");
    // No answer is prepared this time and the question is accepted. The royalty is released from
    // its order; the user who changed it is now the current login, and the date of creation stays.
    edit([](QWidget& dialog) { test::click(dialog, "BtnBaljuDelete"); });
    EXPECT_TRUE(messages.last().startsWith("발주전표가 있습니다."));
    EXPECT_EQ(test::cell(screen, "GridRoyalty", 0, "changer"), "김하늘");
    EXPECT_EQ(test::cell(screen, "GridRoyalty", 0, "reg_date"), "2020-03-01 09:00:00");
    messages.answers = {2};
    screen.command(Tool::Delete);
    EXPECT_EQ(state(), "미적용");
    // The screen still shows the royalty as free. The deletion must look at the database again, so
    // the five rows stay.
    tenant().exec("update erp_store_balju_royalty set balju_idx = 'T2' where balju_idx is null");
    screen.command(Tool::Delete);
    EXPECT_EQ(ask("select count(*) from erp_store_balju_royalty"), "5") << "an order has billed it meanwhile";
    tenant().exec("update erp_store_balju_royalty set balju_idx = null");
    screen.refresh(1);
    screen.command(Tool::Delete);
    EXPECT_EQ(state(), "");
    EXPECT_EQ(ask("select count(*) from erp_store_balju_royalty"), "4") << "the others stay";
    // The same royalty is inserted by SQL while the dialog is open, so OK meets a duplicate and
    // has to say so.
    edit([](QWidget&) {
        tenant().exec(
            R"(insert into erp_store_balju_royalty (r_idx, franchise_idx, store_idx, jaje_code, pay_date)
                         select 'R', franchise_idx, 'I24010200001', jaje_code, to_char(sysdate(), 'YYYY-MM')
                         from ecm_jaje_master where jaje_name = '월 로열티')");
    });
    EXPECT_EQ(messages.last(), "이미 등록되어 있습니다.");
    become("STORE1");
    ShowBaljuStoreRoyaltyForm();
    EXPECT_EQ(messages.last(), "권한이 없습니다.");
}

// Assigns trace numbers to lines of orders, then edits, exports, filters and deletes them. The
// trouble lies in the selection: a number must go to the line that the user meant, even when a
// filter has just hidden that line.
TEST_F(OrderScreen, TraceNumbersHangOnTheirLine)
{
    // The shipping dates leave T2 and T1 inside the period and T3 and T4 one day outside. One of
    // the two materials is marked Y for trace numbers, so the list has one line per order: T2 in
    // row 0 and T1 in row 1.
    tenant().script(
        R"(delete from ecm_jaje_master_ext;
                       update erp_store_balju set chulgo_date = shipped::date
                       from (values ('T1', '2020-03-08'), ('T2', '2020-03-01'), ('T3', '2020-02-29'), ('T4', '2020-03-09')) o (code, shipped)
                       where balju_idx = code;
                       insert into ecm_jaje_master_ext select franchise_idx, jaje_code, case jaje_name when '무' then 'Y' else 'N' end from ecm_jaje_master where jaje_name in ('무', '누리된장'))");
    ReportScreen& screen = list(ShowBaljuJajeMngCodeForm);
    // Enters a number with quantity 3 by the tool for a new one. It returns what whenDialogOpens()
    // gave, so the caller can delete the handler if no dialog came up.
    const auto enter = [&](const char* number) {
        const auto awaited = test::whenDialogOpens([=](QWidget& dialog) {
            test::type(dialog, "EditMngCode", number);
            test::type(dialog, "EditQty", "3");
            test::click(dialog, "BtnOK");
            dialog.close();
        });
        screen.command(Tool::New);
        return awaited;
    };
    test::whenDialogOpens([](QWidget& dialog) {
        test::type(dialog, "EditMngCode", "b2");
        test::click(dialog, "BtnOK");
    });
    // A double click on the empty list opens the dialog for a new number, and the handler set
    // above enters b2.
    QWidget* traces = screen.grid(1).table().viewport(); // the empty list
    QTest::mouseClick(traces, Qt::LeftButton);
    QTest::mouseDClick(traces, Qt::LeftButton);
    enter("a1");
    // Both numbers hang on the line of T2, so its count is 2 and that of T1 remains 0.
    EXPECT_EQ(test::column(screen, "GridLines", "cnt"), QStringList({"2", "0"}));
    EXPECT_EQ(line(screen, "GridLines"),
              "강남점|용인물류센터|수주예정|2020-03-02|2020-03-01|무|2|1|박스|1,000|100|1,100");
    EXPECT_EQ(ask("select string_agg(trace_number, ' ') from statement_lines(1, 'T2')"), "b2");
    screen.grid().goTo(1);
    EXPECT_EQ(screen.grid(1).lineCount(), 0) << "of the other line";
    screen.grid().goTo(0);
    test::type(screen, "OptionJajeNM", "누리\n");
    EXPECT_EQ(screen.grid().lineCount(), 0);
    test::type(screen, "OptionJajeNM", "\n");
    test::whenDialogOpens([](QWidget& dialog) {
        test::type(dialog, "EditQty", "4");
        test::click(dialog, "BtnOK");
    });
    // Takes the middle of the current cell, because the double click must hit a row: on a row it
    // opens the existing number for editing, on empty ground a new one.
    const QPoint cell = screen.grid(1).table().visualRect(screen.grid(1).table().currentIndex()).center();
    QTest::mouseClick(traces, Qt::LeftButton, {}, cell);
    QTest::mouseDClick(traces, Qt::LeftButton, {}, cell);
    EXPECT_EQ(line(screen, "GridTraces"), "a1|4");
    screen.grid().goTo(1);
    screen.command(Tool::Excel);
    const office::Table sheet =
        office::readWorkbook(folder.filePath("Report/이력번호설정_(2020-03-01_2020-03-08).xlsx"))[0];
    // A line with two numbers takes two rows, and the material's name stands in the first of them
    // only. Row 3 then begins the line of T1. The export covers both lines although the second one
    // is selected.
    EXPECT_EQ(QStringList({sheet.cell(1, 5), sheet.cell(1, 12), sheet.cell(2, 5), sheet.cell(2, 12),
                           sheet.cell(3, 5)}),
              QStringList({"무", "a1", "", "b2", "무"}));
    screen.grid().goTo(0);
    screen.command(Tool::Delete);
    EXPECT_EQ(messages.last(), "무 \n이력번호 : a1 (을)를 삭제하시겠습니까?");
    // Capital letters find the number that was entered as b2. After a1 was deleted, the line of T2
    // has a count of 1, and the line of T1 is filtered out.
    test::type(screen, "OptionMngCode", "B2\n");
    EXPECT_EQ(test::column(screen, "GridLines", "cnt"), QStringList({"1"}));

    tenant().exec("delete from erp_store_balju_list_ext2");
    test::type(screen, "OptionMngCode", "");
    test::choose(screen, "OptionRegState", "미설정");
    screen.search();
    // Once c3 is saved, its line no longer fits the filter for lines without a number and leaves
    // the list. The remaining line is T1's, and its count of 0 shows that d4 wasn't put there by
    // mistake.
    enter("c3");
    delete enter("d4"); // its line is hidden now, and no other one is meant
    EXPECT_EQ(test::column(screen, "GridLines", "cnt"), QStringList({"0"}));
    test::choose(screen, "OptionRegState", "설정");
    screen.search();
    screen.command(Tool::Delete);
    EXPECT_EQ(messages.last(), "무 \n이력번호 : c3 (을)를 삭제하시겠습니까?"); // nothing was saved

    // T2 moves to centre 002, so CENTER2 finds its line, with the three amounts at 0. HEADSTORE
    // finds nothing, since its order T4 ships outside the period.
    tenant().exec("update erp_store_balju set center_code = '002' where balju_idx = 'T2'");
    become("HEADSTORE");
    EXPECT_EQ(list(ShowBaljuJajeMngCodeForm).grid().lineCount(), 0);
    become("CENTER2");
    EXPECT_EQ(list(ShowBaljuJajeMngCodeForm).grid().lineCount(), 1);
    EXPECT_TRUE(line(*this->screen, "GridLines").endsWith("|0|0|0"));
    // Unticking the state Y removes the last line, because T2 is still in that state.
    test::find<QCheckBox>(*this->screen, "OptionJeonpyoState_Y")->click();
    this->screen->search();
    EXPECT_EQ(this->screen->grid().lineCount(), 0);
}
