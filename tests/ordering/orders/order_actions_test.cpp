#include "order_road.h"

#include "common/options.h"
#include "ordering/orders/order_mail.h"
#include "platform/ui/tick_combo.h"
#include "platform/waiting.h"
#include "subjects/launchers.h"
#include "support/mailbox.h"

#include <QScopeGuard>

using Orders = OrderRoad;

// Which store, centre, state, kind and total; and whether they ship on the next day of the store's course.
static QString enteredToday()
{
    return ask(R"(
        select string_agg(concat_ws(' ', store_idx, center_code, jeonpyo_state, jeonpyo_kind, total_sum,
                                    chulgo_date = (select w.chulgo_date::date from open_courses_of_store(store_idx) w limit 1)),
                          ', ' order by balju_idx)
        from erp_store_balju where balju_idx like 'I' || to_char(sysdate(), 'YYMMDD') || '0%')");
}

TEST_F(Orders, AreConfirmedWhenTicked)
{
    tick(list(), {"T1", "T2", "T3"});
    EXPECT_EQ(press("BtnCommand2"), "출고일이 지난 전표가 2 건 있습니다. 출고되지 않을 수 있습니다.\n"
                                    "수주확정(F3) 작업을 하시겠습니까?|2 건이 확정되었습니다.")
        << "T3 was confirmed before";
    EXPECT_EQ(ask("select string_agg(balju_idx, ' ' order by balju_idx) from erp_store_balju "
                  "where balju_idx like 'T_' and confirm_date is not null"),
              "T1 T2");
}

TEST_F(Orders, StayTickedWhileOneOfThemIsCorrectedButNotAnother)
{
    ReportScreen& screen = list();
    for (const auto& [corrected, moved] : {std::pair("T4", "YYAA"), {"T2", "AAAA"}}) {
        tick(screen, {"T1", "T2"}); // and prints them
        goTo(screen, corrected);
        test::inNextDialog([](QWidget& dialog) { test::click(dialog, "BtnOK"); });
        screen.command(Tool::Save);
        press("BtnCommand2");
        EXPECT_EQ(states(), moved);
    }
}

TEST_F(Orders, AreTakenBackUnlessTheyGoByCourier)
{
    tenant().script(R"(
        update erp_store_balju set jeonpyo_state = 'A' where balju_idx in ('T1', 'T2');
        update erp_store_balju set jeonpyo_kind = 'E' where balju_idx = 'T1')");
    ReportScreen& screen = list();
    for (QCheckBox* kind : test::find(screen, "OptionJeonpyoKind")->findChildren<QCheckBox*>())
        kind->setChecked(false);
    screen.search();
    goTo(screen, "T1");
    EXPECT_EQ(press("BtnCommand3"), "수주취소(F4) 작업이 불가능합니다.");
    goTo(screen, "T2");
    press("BtnCommand3");
    EXPECT_EQ(states(), "AYAY");
}

// "발주 자동확정 및 전송" has told their supplier of T3, and would tell it of T2.
TEST_F(Orders, ThatAreMailedToTheirSupplierAreMovedByHandOnlyWhenToldSo)
{
    test::asMaker(R"(
        insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, data_01, use_yn)
        select name, 'F11062000001', '1', name, jaje_l1_cd, 'Y'
        from ecm_jaje_master, (values ('AUTO_BALJU_CONFIRM'), ('AUTO_BALJU_JAJE_L1_CD')) o (name)
        where franchise_idx = 'F11062000001' and jaje_name = '무';
        insert into erp_auto_balju_confirm (group_work_idx, balju_idx) select group_work_idx, 'T3' from erp_send_email)");
    messages.answers = {2, 2};
    goTo(list(), "T3");
    EXPECT_TRUE(press("BtnCommand3").startsWith("이미 메일로 전송된 전표가 1 건 있습니다."));
    goTo(list(), "T2");
    EXPECT_TRUE(press("BtnCommand2").contains("직접 확정하면 메일로 전송되지 않는 전표가 1 건 있습니다."));
}

// Each of them would wait for a server in another town.
TEST_F(Orders, ManyMoveTogetherUpToTheOneThatIsRefused)
{
    test::asMaker(R"(
        insert into erp_store_balju
        select m.* from erp_store_balju o, generate_series(100, 199) i,
                        jsonb_populate_record(o, jsonb_build_object('balju_idx', 'M' || i, 'jeonpyo_code', 'M' || i)) m
        where o.balju_idx = 'T1';
        create function refuse() returns trigger language plpgsql as $$ begin raise 'refused'; end $$;
        create trigger refuse before update on erp_store_balju for each row when (old.note = 'refused') execute function refuse())");
    ReportScreen& screen = list();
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
    EXPECT_LT(confirm(), 50);
    EXPECT_EQ(messages.last(), "103 건이 확정되었습니다.");

    tenant().script(R"(update erp_store_balju set jeonpyo_state = 'Y' where balju_idx like 'M%';
                       update erp_store_balju set note = 'refused' where balju_idx = 'M150')");
    screen.search();
    messages.texts.clear();
    confirm();
    EXPECT_EQ(messages.texts.filter("작업을 종료합니다.").size(), 1);
    EXPECT_EQ(messages.last(), "49 건이 확정되었습니다.");
    EXPECT_EQ(
        ask("select min(balju_idx) from erp_store_balju where balju_idx like 'M%' and jeonpyo_state = 'A'"),
        "M151");
}

using SubmittedOrders = OrderRoad;

TEST_F(SubmittedOrders, AreToldByMail)
{
    const test::Mailbox mailbox(login.database);
    tenant().script(R"(
        update erp_config_setup set use_yn = 'Y' where option_name = 'IPGO_EMAIL';
        insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, use_yn, data_01)
        values ('T', 'F24010200001', '1', 'IPGO_EMAIL', 'Y', 'another@example.kr'); -- of another franchise
        update erp_store_balju set jeonpyo_state = 'N', group_idx = 'G' where balju_idx in ('T1', 'T2'))");
    become("STORE1");
    goTo(list(), "T1");
    press("BtnCommand2");
    ASSERT_EQ(mailbox.mails().size(), 1) << "T2 of the same entry still waits";
    EXPECT_TRUE(mailbox.mails()[0].subject.startsWith("전표번호(T1) 날짜("));
    EXPECT_TRUE(mailbox.mails()[0].text.simplified().startsWith(
        "매 장 명 : 강남점 전표번호 : T1 발주일자 : 2020-03-02 10:30:00 출고예정 : 2020-03-04 비 고 : 문 "
        "앞"));
    EXPECT_TRUE(mailbox.mails()[0].text.contains("누리된장 2 통"));
    tenant().exec("delete from erp_store_balju_list where balju_idx = 'T3'");
    ordering::orders::sendOrderMail("T3");
    EXPECT_EQ(mailbox.mails().size(), 1) << "there is nothing to tell of";
}

TEST_F(SubmittedOrders, AreNoneOfAStoreThatMayNotOrder)
{
    tenant().exec("update erp_store_balju set jeonpyo_state = 'N' where balju_idx = 'T2'");
    test::asMaker("update directory.edm_store_erp set erp_order_enable_yn = 'N'");
    become("STORE1");
    goTo(list(), "T2");
    EXPECT_EQ(press("BtnCommand2"), "현재 주문불가 상태입니다.\n본사에 문의해주시기 바랍니다.");
    EXPECT_EQ(states(), "YNAY");
}

TEST_F(SubmittedOrders, AreSoAlsoWhenNoMailCanBeSent)
{
    test::Mailbox mailbox(login.database);
    tenant().script(R"(
        update erp_config_setup set use_yn = 'Y' where option_name = 'IPGO_EMAIL';
        update erp_store_balju set jeonpyo_state = 'N' where balju_idx = 'T2')");
    mailbox.stop();
    become("STORE1");
    goTo(list(), "T2");
    press("BtnCommand2");
    EXPECT_EQ(states(), "YYAY");
}

TEST_F(Orders, AreArchivedWhenHeadOfficeDeletesThem)
{
    ReportScreen& screen = list();
    goTo(screen, "T1");
    screen.command(Tool::Delete);
    EXPECT_EQ(orders(screen), "T4 T3 T2");
    EXPECT_EQ(ask("select balju_idx, restore_yn, total_sum from erp_store_balju_delete"), "T1,N,5500");
    EXPECT_EQ(ask("select count(*) from erp_store_balju_list_delete"), "2");
    EXPECT_EQ(ask("select balju_idx, count(*) from erp_store_balju_list where balju_idx in ('T1', 'T2') "
                  "group by balju_idx"),
              "T2,2");
}

TEST_F(Orders, AreNotArchivedWhenTheirStoreDeletesThem)
{
    tenant().exec("update erp_store_balju set jeonpyo_state = 'N' where balju_idx = 'T1'");
    become("STORE1");
    ReportScreen& screen = list();
    goTo(screen, "T1");
    screen.command(Tool::Delete);
    EXPECT_EQ(orders(screen), "T3 T2");
    EXPECT_EQ(ask("select count(*) from erp_store_balju_delete"), "0");
}

using OrdersOfTwoUsers = OrderRoad;

TEST_F(OrdersOfTwoUsers, AreNotDeletedOnceTheyAreConfirmed)
{
    ReportScreen& screen = list();
    goTo(screen, "T3");
    screen.command(Tool::Delete);
    EXPECT_EQ(messages.last(), "삭제할 수 없는 상태입니다.");
    goTo(screen, "T2");
    {
        const test::Rival rival(login.database,
                                "update erp_store_balju set jeonpyo_state = 'A' where balju_idx = 'T2'");
        screen.command(Tool::Delete);
    }
    EXPECT_TRUE(messages.last().startsWith("삭제가 실패하였습니다"));
    EXPECT_EQ(orders(screen), "T4 T3 T2 T1");
}

TEST_F(Orders, AreNotDeletedWhileAnyIsTicked)
{
    ReportScreen& screen = list();
    tick(screen, {"T4"});
    screen.command(Tool::Delete);
    EXPECT_EQ(said(), "1 건이 선택되어있습니다.\n선택 해제 후 시도해주십시오.");
}

using OrdersOfOneChain = OrderRoad;

TEST_F(OrdersOfOneChain, AStoreIsToldWhyItCannotOrder)
{
    test::giveFranchiseKey("F12022400001");
    become("STORE1");
    ReportScreen& screen = list();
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
        const auto opened = test::whenDialogOpens([](QWidget& dialog) { dialog.close(); });
        screen.command(Tool::New);
        delete opened;
        EXPECT_EQ(said(), message);
    }
}

TEST_F(OrdersOfOneChain, ShipByTheCourseOfTheTickedCentre)
{
    test::giveFranchiseKey("F18031900001");
    BaljuCenterOption.set(1);
    BaljuFormTypeFranchiseOption.set(0);
    tenant().script(R"(
        delete from ecm_baesongcourse;
        insert into ecm_baesongcourse
            (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_time, center_code)
        select 'F18031900001', code, '0' || to_char(sysdate() + days * interval '1 day', 'D'), '01000724', center
        from (values ('001', 1, '001'), ('001', 3, '002'), ('0', 1, '001'), ('000', 3, '002')) c (code, days, center))");
    ReportScreen& screen = list();
    test::type(screen, "OptionStore", "강남점\n");
    for (const auto& [ticked, message] :
         {std::pair(QStringList(), "센터를 선택해주십시오."),
          std::pair(QStringList{"001", "002"}, "센터 하나만 선택해주십시오.")}) {
        test::find<ui::TickCombo>(screen, "OptionCenter")->setTicked(ticked);
        screen.command(Tool::New);
        EXPECT_EQ(said(), message);
    }
    test::find<ui::TickCombo>(screen, "OptionCenter")->setTicked({"002"});
    test::whenDialogOpens([](QWidget& courses) {
        EXPECT_EQ(test::column(courses, "DBAdvGrid1", "delivered"),
                  QStringList(2, ask("select substr('일월화수목금토', to_char(sysdate() + interval '3 days', "
                                     "'D')::integer, 1) || '요일'")));
        test::click(courses, "bsSkinButton1");
    });
    test::click(screen, "BtnBaesong");
    test::whenDialogOpens([](QWidget& dialog) {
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

TEST_F(Orders, AreCopiedForTheStoreThatIsTyped)
{
    ReportScreen& screen = list();
    test::type(screen, "OptionStore", "분당점");
    goTo(screen, "T1");
    test::whenDialogOpens([&](QWidget& dialog) {
        EXPECT_EQ(screen.grid().lineCount(), 0) << "the orders of other stores";
        test::click(dialog, "BtnOK");
    });
    test::click(screen, "BtnCopy");
    EXPECT_EQ(enteredToday(), "I24010200003 001 Y A 5500 t");
}

TEST_F(Orders, ACopyTellsOfMaterialsThatWereStopped)
{
    ReportScreen& screen = list();
    tenant().exec("update ecm_jaje_master set jaje_use_yn = '1' where jaje_name = '무'");
    test::type(screen, "OptionStore", "분당점");
    goTo(screen, "T1");
    test::inNextDialog([](QWidget&) {});
    EXPECT_EQ(press("BtnCopy"), "사용 중지된 자재가 있습니다. 확인해주십시오.\n무");
}

TEST_F(Orders, OfTheStoreThatIsTypedAreNotCopiedInstead)
{
    ReportScreen& screen = list();
    goTo(screen, "T1");
    test::type(screen, "OptionStore", "홍대점");
    test::inNextDialog([](QWidget&) {}); // given up
    test::click(screen, "BtnCopy");
    EXPECT_EQ(orders(screen), "T4");
    EXPECT_EQ(press("BtnCopy"), "목록에서 먼저 선택해주십시오.");
}

TEST_F(Orders, BeginEmptyWhereTheLinesAreTypedIntoTheList)
{
    BaljuFormTypeFranchiseOption.set(2);
    ReportScreen& screen = list();
    test::type(screen, "OptionStore", "분당점");
    const auto add = [&](const QStringList& centres) {
        test::find<ui::TickCombo>(screen, "OptionCenter")->setTicked(centres);
        said();
        screen.command(Tool::New);
        return said();
    };
    for (const QStringList& centres : {QStringList(), QStringList{"001", "002"}})
        EXPECT_EQ(add(centres), "센터를 선택해주십시오.");
    test::asMaker("alter table erp_store_balju add constraint priced check (total_sum > 0) not valid");
    EXPECT_TRUE(add({"002"}).startsWith("작업에 실패하였습니다:"));
    test::asMaker("alter table erp_store_balju drop constraint priced");
    add({"002"});
    EXPECT_EQ(enteredToday(), "I24010200003 002 Y A 0 t");
}

TEST_F(Orders, ThatWereUploadedAreShownOrSaidToBeUnlisted)
{
    const auto restore = qScopeGuard([] { launch::ShowDalmontOrderImport = {}; });
    QStringList uploaded{"T3", "T1"};
    launch::ShowDalmontOrderImport = [&](QWidget*) {
        tenant().exec("update erp_store_balju set balju_date = '2020-03-02' where balju_idx = 'T3'");
        return uploaded;
    };
    tenant().exec("update erp_store_balju set balju_date = '2020-01-01' where balju_idx = 'T3'");
    ReportScreen& screen = list();
    EXPECT_EQ(press("BtnQuellsExcel"), "");
    EXPECT_EQ(screen.grid().currentRow()->text("balju_idx"), "T3");
    uploaded += "T0";
    EXPECT_TRUE(press("BtnQuellsExcel").contains("목록에 없습니다"));
}
