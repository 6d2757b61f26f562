#include "support/chain.h"
#include "windows.h"

#include <QTemporaryDir>

namespace {

class Courses : public Company {
  protected:
    Courses() // no order waits
    {
        tenant().exec("update erp_store_balju set chulgo_date = '2020-03-04'");
    }
    static QString days() // of the course 002
    {
        return ask(
            "select string_agg(baesongcourse_day || baesongcourse_time, ' ' order by baesongcourse_day) "
            "from ecm_baesongcourse where franchise_idx = 'F11062000001' and baesongcourse_code = '002'");
    }
    void load(const char* code) { test::clickCell(*screen, first, goTo(code), "BAESONGCOURSE_CODE"); }
};

// One chain gives each centre courses of its own.
class CoursesOfCenters : public Courses {
  protected:
    CoursesOfCenters() { test::giveFranchiseKey("F18031900001"); }
    void openFor(const char* center)
    {
        open(ShowShopDeliveryCourceForm);
        test::choose(*screen, "OptionCenter", center);
    }
};

} // namespace

TEST_F(Courses, TakeEachHourOfTheWeekOnce)
{
    tenant().exec("insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_name) "
                  "values ('FX', '009', '새 코스')");
    open(ShowShopDeliveryCourceForm);
    EXPECT_FALSE(screen->findChild<QWidget*>(second)) << "for maintenance alone";
    const auto enter = [&](const QStringList& days) { // "<weekday><window>"
        test::click(*screen, "BtnNew");
        test::type(*screen, "baesongcourse_name", "새 코스");
        for (const QString& day : days) {
            const QByteArray suffix = '_' + day.left(2).toLatin1();
            formOf(*screen).setValue("delivers" + suffix, "Y");
            int place = 0;
            for (const char* part : {"start_day", "start_hour", "end_day", "end_hour"})
                formOf(*screen).setValue(part + suffix, day.mid(place += 2, 2));
        }
        return press("BtnSave");
    };
    const std::pair<QStringList, QString> cases[]{
        {{}, "배송일은 최소 하나는 선택되어 있어야 합니다."},
        {{"0203100310"}, "월요일 설정시간이 동일합니다. 확인해주십시오."},
        {{"0107220110", "0201090112", "0307230100"},
         "월요일 중첩된 시간이 존재합니다1.|화요일 중첩된 시간이 존재합니다2."},
        {{"0101050110", "0207000106"}, "월요일 중첩된 시간이 존재합니다3."},
        {{"0107220100", "0201000112"}, "데이터 저장에 성공하였습니다."},
        {{"0301000112"}, "동일한 배송코스명이 있습니다."},
    };
    for (const auto& [days, message] : cases)
        EXPECT_EQ(enter(days), message);
    test::type(*screen, "EdName", "새 코\n");
    EXPECT_EQ(column("WINDOW_TEXT"),
              "토요일 오후 10시 ~ 일요일 오전 12시 |일요일 오전 12시  ~ 일요일 오후 12시 ");
    EXPECT_EQ(column("BAESONGCOURSE_CODE"), "004|");
}

TEST_F(Courses, AskAboutAWindowThatOutlastsItsDelivery)
{
    open(ShowShopDeliveryCourceForm);
    for (const auto& [window, isAsked] : {std::pair("04150315", true),
                                          {"03150314", true},
                                          {"05000315", false},
                                          {"03150408", false},
                                          {"04000424", false}}) {
        test::click(*screen, "BtnNew");
        test::type(*screen, "baesongcourse_name", "주 1회");
        formOf(*screen).setValue("delivers_04", "Y");
        int place = 0;
        for (const char* part : {"start_day_04", "start_hour_04", "end_day_04", "end_hour_04"})
            formOf(*screen).setValue(part, QString(window).mid(2 * place++, 2));
        messages.answers = {2, 2};
        EXPECT_EQ(press("BtnSave").contains("그 수요일에 출고됩니다."), isAsked) << window;
        tenant().exec("delete from ecm_baesongcourse where baesongcourse_name = '주 1회'");
    }
}

TEST_F(Courses, KeepADayForWhichOrdersWaitUnlessItsUserAgrees)
{
    tenant().exec(R"(
        update erp_store_balju set jeonpyo_state = 'A', chulgo_date = sysdate()::date + (11 - to_char(sysdate(), 'D')::integer) % 7
        where balju_idx = (select min(balju_idx) from store_order_list where franchise_idx = :franchise and course = '002'))");
    open(ShowShopDeliveryCourceForm);
    command(Tool::Refresh);
    for (const char* day : {"delivers_06", "delivers_04"}) { // nobody has ordered for Friday
        load("002");
        test::click(*screen, day);
        messages.answers = {2};
        press("BtnSave");
    }
    EXPECT_EQ(days(), "0205150115 0401150315");
}

// What a member has numbered itself is another course.
TEST_F(Courses, OfAGroupAskForOrdersOfItsMembersUnderItsOwnCodesAlone)
{
    become("GROUP");
    tenant().exec(R"(
        insert into ecm_baesongcourse select (jsonb_populate_record(c, '{"baesongcourse_code": "001"}')).* from ecm_baesongcourse c
        where franchise_idx = :franchise)");
    open(ShowShopDeliveryCourceForm);
    command(Tool::Refresh);
    for (const auto& [code, isAsked] : {std::pair("001", false), {"101", true}}) {
        tenant().exec(R"(
            update erp_store_balju set jeonpyo_state = 'A', baesong_idx = :code,
                                       chulgo_date = sysdate()::date + (9 - to_char(sysdate(), 'D')::integer) % 7
            where store_idx = 'I24010200009')",
                      {{"code", code}});
        load(code);
        test::click(*screen, "delivers_02");
        messages.answers = {2};
        EXPECT_EQ(press("BtnSave").startsWith("배송일에서 제외한"), isAsked) << code;
        messages.answers.clear();
    }
}

TEST_F(Courses, HaveALineForEachDay)
{
    tenant().exec(R"(
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_use_yn)
        values ('F11062000001', '009', '01', 'N'), ('FX', '002', '05', 'Y'))");
    open(ShowShopDeliveryCourceForm);
    command(Tool::Refresh);
    EXPECT_EQ(column("BAESONGCOURSE_CODE"), "001|||||||002|||003");
    EXPECT_EQ(test::captioned(*screen, first, 0), "순번 1|배송CODE 001|배송코스명 매일배송|배송요일 "
                                                  "일요일|주문시간 금요일 오후 3시 ~ 토요일 오후 3시");
}

TEST_F(Courses, TheLaterOfTwoSavesSetsAllDays)
{
    tenant().exec("insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_day, "
                  "baesongcourse_time) values ('FX', '002', '05', '01000200')");
    const test::Neighbour neighbour;
    open(ShowShopDeliveryCourceForm);
    command(Tool::Refresh);
    load("002");
    test::picture(*screen, "course");
    test::click(*screen, "delivers_04");
    const test::Rival rival(login.database, R"(
        select lock_owner('F11062000001');
        delete from ecm_baesongcourse where franchise_idx = 'F11062000001' and baesongcourse_code = '002';
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_time)
        values ('F11062000001', '002', '07', '01000200'))");
    EXPECT_EQ(press("BtnSave"), "데이터 수정에 성공하였습니다.");
    EXPECT_EQ(days(), "0205150115 0603150515");
    EXPECT_EQ(ask("select count(*) from ecm_baesongcourse where franchise_idx = 'F11062000001' and "
                  "baesongcourse_code <> '002'"),
              "8");
}

TEST_F(Courses, ANewNameKeepsTheHoursThatAColleagueSet)
{
    open(ShowShopDeliveryCourceForm);
    command(Tool::Refresh);
    load("002");
    test::type(*screen, "baesongcourse_name", "월금");
    test::asMaker("update ecm_baesongcourse set baesongcourse_time = '05160116' "
                  "where franchise_idx = 'F11062000001' and baesongcourse_day = '02'");
    EXPECT_EQ(press("BtnSave"), "데이터 수정에 성공하였습니다.");
    EXPECT_EQ(days(), "0205160116 0401150315 0603150515");
}

TEST_F(Courses, WhatAMemberMadeOfOneOutlastsTheMastersSave)
{
    const auto save = [&](const char* user, const std::function<void()>& change) {
        become(user);
        open(ShowShopDeliveryCourceForm);
        command(Tool::Refresh);
        test::clickCell(*screen, first, 0, "BAESONGCOURSE_CODE");
        change();
        EXPECT_EQ(press("BtnSave"), "데이터 수정에 성공하였습니다.");
    };
    const auto addDay = [&](const QByteArray& day, const QString& hour) {
        test::click(*screen, "delivers_" + day);
        for (const auto& [part, value] : {std::pair("start_day_", QString("05")),
                                          {"end_day_", "05"},
                                          {"start_hour_", hour},
                                          {"end_hour_", "1" + hour.right(1)}})
            formOf(*screen).setValue(part + day, value);
    };
    const char* course = R"(
        select string_agg(concat_ws(' ', baesongcourse_name, baesongcourse_day, baesongcourse_time), '|' order by baesongcourse_day)
        from ecm_baesongcourse where franchise_idx = 'F24010200002')";
    save("MEMBER1", [&] {
        test::type(*screen, "baesongcourse_name", "우리");
        formOf(*screen).setValue("end_hour_02", "09");
        test::click(*screen, "delivers_06");
        addDay("07", "01");
    });
    save("GROUP", [&] {
        test::click(*screen, "delivers_04");
        formOf(*screen).setValue("end_day_06", "04");
        addDay("01", "02");
    });
    EXPECT_EQ(ask(course), "우리 01 05020512|우리 02 05150109|우리 07 05010511");
    save("GROUP", [&] { test::type(*screen, "baesongcourse_name", "모두"); });
    EXPECT_EQ(ask(course), "모두 01 05020512|모두 02 05150109|모두 07 05010511");
}

TEST_F(CoursesOfCenters, ANewOneBelongsToTheChosenCenter)
{
    openFor("김포물류센터");
    EXPECT_EQ(column("BAESONGCOURSE_CODE"), "");
    test::click(*screen, "BtnNew");
    test::type(*screen, "baesongcourse_name", "매일배송");
    test::click(*screen, "delivers_02");
    test::choose(*screen, "end_day_02", "월요일");
    EXPECT_EQ(press("BtnSave"), "데이터 저장에 성공하였습니다.");
    EXPECT_EQ(column("BAESONGCOURSE_CODE"), "004");
    test::clickCell(*screen, first, 0, "BAESONGCOURSE_CODE");
    test::choose(*screen, "OptionCenter", "본사");
    EXPECT_FALSE(column("BAESONGCOURSE_CODE").contains("004"));
}

TEST_F(CoursesOfCenters, ACenterLeavesAnothersOfThatCodeAlone)
{
    tenant().exec(R"(
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_name, center_code, baesongcourse_day, baesongcourse_time)
        values (:franchise, '004', '매일배송', '002', '02', '01000200'),
               (:franchise, '004', '용인의 것', '001', '03', null), (:franchise, '004', '용인의 것', '001', '07', null))");
    tenant().exec(R"(
        update erp_store_balju set jeonpyo_state = 'A', center_code = '001', baesong_idx = '004',
                                   chulgo_date = sysdate()::date + (9 - to_char(sysdate(), 'D')::integer) % 7)");
    openFor("김포물류센터");
    test::clickCell(*screen, first, 0, "BAESONGCOURSE_CODE");
    test::type(*screen, "baesongcourse_name", "매주배송");
    test::click(*screen, "delivers_03");
    test::choose(*screen, "start_day_03", "화요일");
    test::choose(*screen, "end_day_03", "수요일");
    EXPECT_EQ(press("BtnSave"), "데이터 수정에 성공하였습니다.");
    const char* days =
        "select string_agg(concat_ws(' ', center_code, baesongcourse_name, baesongcourse_day), '|' order by "
        "center_code, baesongcourse_day) from ecm_baesongcourse where baesongcourse_code = '004'";
    EXPECT_EQ(ask(days), "001 용인의 것 03|001 용인의 것 07|002 매주배송 02|002 매주배송 03");
    test::clickCell(*screen, first, 0, "BAESONGCOURSE_CODE");
    test::click(*screen, "delivers_02");
    EXPECT_EQ(press("BtnSave"), "데이터 수정에 성공하였습니다.");
    EXPECT_EQ(ask(days), "001 용인의 것 03|001 용인의 것 07|002 매주배송 03");
}

TEST_F(CoursesOfCenters, WhatWasBegunForOneIsNotSavedForAnother)
{
    openFor("본사");
    test::click(*screen, "BtnNew");
    test::type(*screen, "baesongcourse_name", "새 코스");
    test::choose(*screen, "OptionCenter", "용인물류센터");
    EXPECT_EQ(press("BtnSave"), "신규등록 버튼을 클릭하세요.") << "it would be saved to another centre";
}

TEST_F(CoursesOfCenters, StoresAreOfferedThoseOfHeadOffice)
{
    tenant().exec("update ecm_baesongcourse set center_code = '002' where baesongcourse_code = '002'");
    open(ShowStoreInfoManagerForm);
    inEditor(Tool::Save, [](QWidget& editor) {
        EXPECT_EQ(formOf(editor).choices("erp_baesongcourse_idx").size(), 3)
            << "a course of a centre isn't among them";
    });
}

TEST_F(CoursesOfCenters, MaintenanceMarksTheirDays)
{
    const QTemporaryDir folder;
    TIniInfo& settings = TDM::instance().IniInfo;
    const QString path = std::exchange(settings.FilePath, folder.path() + '/');
    settings.WriteString("OPTION", "MODE", "debug");
    tenant().exec("update ecm_baesongcourse set center_code = '002' where baesongcourse_code = '002'");
    openFor("김포물류센터");
    press("BtnDayFlags");
    for (const char* mark : {"선택", "", "선택"}) {
        test::doubleClick(*screen, second, 0, "BAESONGCOURSE_NAME");
        test::doubleClick(*screen, second, 0, "USE_YN");
        EXPECT_EQ(column("BAESONGCOURSE_CODE", second) + column("USE_YN", second), QString("002") + mark);
    }
    test::choose(*screen, "OptionCenter", "본사");
    press("BtnDayFlags");
    EXPECT_EQ(column("USE_YN", second), "|선택|") << "a course each";
    settings.FilePath = path;
}
