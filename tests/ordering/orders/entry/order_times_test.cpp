#include "fixture.h"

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

TEST_F(CoursesOfMaterials, BecomeThoseOfTheirVouchers)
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

TEST_F(Calendars, TellHeadOfficeWhichOrdersDoNotLeaveOnItsDay)
{
    become("HEAD");
    setOpen(true, true);
    said();
    open({.isNew = true, .store = "I24010200001"}, [](QWidget& dialog) {
        add(dialog, {"무", "보리굴비"});
        test::find<QDateEdit>(dialog, "EditChulgoDate")->setDate(QDate::currentDate().addDays(20));
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(said().section('\n', 1),
              ask("select jeonpyo_code || ' ' || chulgo_date from erp_store_balju "
                  "where gubun = (select jaje_code from test_material where jaje_name = '보리굴비') "
                  "order by reg_date desc limit 1"));
}

TEST_F(Calendars, ThatDeliverTodayAreNothingToTell)
{
    become("HEAD");
    BaljuJajeBaesongOption.set(1);
    setOpen(true, true);
    test::asMaker(R"(
        update ecm_baesongcourse set baesongcourse_time = '01000100'
        where baesongcourse_code = '003' or baesongcourse_day <> to_char(sysdate() + interval '3 days', '"0"D');
        update ecm_jaje_master set course_code = '003' where jaje_name = '보리굴비';
        update edm_balju_jaje set store_delivery_week_day = substr('일월화수목금토', to_char(sysdate(), 'D')::integer, 1))");
    said();
    open({.isNew = true, .store = "I24010200001"}, [](QWidget& dialog) {
        add(dialog, {"무", "보리굴비"});
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(said(), "");
}

using OrderTimes = OrderEntry;

TEST_F(EntryOfOneChain, HeadOfficeIsToldOfAnOrderThatLeavesTodayAsItsCourseIsClosed)
{
    test::giveFranchiseKey("F13101000002");
    BaljuJajeBaesongOption.set(1);
    test::asMaker(R"(
        update ecm_jaje_master set course_code = '003' where jaje_name = '콜라 캔';
        update ecm_baesongcourse set baesongcourse_time = '01000100';
        update ecm_baesongcourse set baesongcourse_time = '01000724'
        where baesongcourse_code = '001' and baesongcourse_day = to_char(sysdate() + interval '3 days', '"0"D');
        update ecm_jaje_master set course_code = '004' where jaje_name = '사이다 캔';
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_time)
        select franchise_idx, '004', to_char(sysdate(), '"0"D'), '01000724' from ecm_baesongcourse -- open, and leaves today
        where baesongcourse_code = '003')");
    said();
    open({.isNew = true, .store = "I24010200001"}, [](QWidget& dialog) {
        add(dialog, {"무", "콜라 캔", "사이다 캔"});
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(said().section('\n', 1),
              ask("select jeonpyo_code || ' ' || current_date from erp_store_balju where baesong_idx = '003' "
                  "order by reg_date desc limit 1"));
}

TEST_F(EntryOfOneChain, AStoreWithDeliveryDaysChangesAnOrderUntilTheirWindowCloses)
{
    test::giveFranchiseKey("F12042300001");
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

TEST_F(EntryOfOneChain, AStoreOfOneChainSavesOnlyForTheDayOfItsCourse)
{
    test::giveFranchiseKey("F12022400001");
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

TEST_F(OrderTimes, AreShownInTheDialog)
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
