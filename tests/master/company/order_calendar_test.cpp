#include "support/chain.h"
#include "windows.h"

#include <QDateEdit>

namespace {

// February 2020, which begins on a Saturday. Another franchise has other days.
class OrderCalendar : public Company {
  protected:
    OrderCalendar()
    {
        tenant().exec("insert into erp_event_calendar values ('FX', '2020-02-01', 1), ('F11062000001', "
                      "'2020-02-28', 0)");
        tenant().exec("insert into erp_event_calendar (franchise_idx, date_value, balju_able, bigo) "
                      "values ('FX', '2020-02-04', 0, '남의 휴무')");
        tenant().exec(
            "insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, "
            "use_yn) values ('X', 'FX', '1', 'BALJU_HOLIDAY_USE', 'Y')");
        neighbour_.emplace();
        open(ShowFranEventDateForm);
        test::find<QDateEdit>(*screen, "OptionDate")->setDate({2020, 2, 20});
        command(Tool::Refresh);
    }
    // "<weekday><mark>/<note>"
    QString day(int line) const
    {
        return test::cell(*screen, first, line, "DAY_NAME") +
               test::cell(*screen, first, line, "BALJU_ABLE_CODE") + '/' +
               test::cell(*screen, first, line, "BIGO_TXT");
    };
    void turn(int line) { test::doubleClick(*screen, first, line, "BALJU_ABLE_CODE"); }

  private:
    std::optional<test::Neighbour> neighbour_;
};

} // namespace

TEST_F(OrderCalendar, ASetDayOverridesTheWeek)
{
    EXPECT_EQ(test::gridOf(*screen).lineCount(), 29);
    EXPECT_EQ(day(27), "금발주불가/지정발주불가");
    test::doubleClick(*screen, first, 4, "DAY_NAME"); // sets nothing
    EXPECT_EQ(day(4), "수/");
    turn(0);
    EXPECT_EQ(day(0), "토/");
    command(Tool::Delete);
    EXPECT_EQ(day(0), "토발주불가/공휴일");
    turn(2);
    EXPECT_EQ(day(2), "월발주불가/지정발주불가");
}

TEST_F(OrderCalendar, ADayHasANote)
{
    inEditor(Tool::Save, [](QWidget& editor) {
        EXPECT_TRUE(test::find<QLineEdit>(editor, "EditDate")->isReadOnly());
        formOf(editor).setValue("balju_able", "1");
        test::type(editor, "EditBigo", "특근");
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(day(0), "토/특근");
}

TEST_F(OrderCalendar, ANoteAndAMarkLeaveEachOtherAsAColleagueSetIt)
{
    test::gridOf(*screen).goTo(3);
    inEditor(Tool::Save, [](QWidget& editor) {
        test::type(editor, "EditBigo", "창립일");
        tenant().exec("insert into erp_event_calendar values (:franchise, '2020-02-04', 1)"); // a colleague
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(day(3) + day(4), "화발주불가/창립일수/");
    inEditor(Tool::Save, [](QWidget& editor) {
        test::type(editor, "EditBigo", "행사");
        tenant().exec("update erp_event_calendar set balju_able = 1 where bigo = '창립일'"); // a colleague
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(day(3), "화/행사");
    tenant().exec("update erp_event_calendar set bigo = '휴무' where bigo = '행사'");
    turn(3);
    EXPECT_EQ(day(3), "화발주불가/휴무");
}

TEST_F(OrderCalendar, ADayWithOrdersStaysOpenUnlessItsUserAgrees)
{
    test::asMaker("update erp_store_balju set jeonpyo_state = 'A', chulgo_date = '2099-01-06' "
                  "where store_idx = 'I24010200001'");
    test::asMaker("update erp_store_balju set chulgo_date = '2099-01-03' where store_idx = 'I24010200002'");
    test::find<QDateEdit>(*screen, "OptionDate")->setDate({2099, 1, 1});
    command(Tool::Refresh);
    messages.answers = {2, 2};
    turn(5);
    test::gridOf(*screen).goTo(5);
    inEditor(Tool::Save, [](QWidget& editor) { test::click(editor, "BtnOK"); });
    EXPECT_EQ(day(5), "화/");
    turn(6); // nobody has ordered for Wednesday
    turn(5);
    said();
    for (const int closed : {5, 2}) { // by hand, and as a Saturday
        test::gridOf(*screen).goTo(closed);
        inEditor(Tool::Save, [this](QWidget& editor) {
            test::type(editor, "EditBigo", "연휴");
            EXPECT_EQ(press("BtnOK", &editor), "") << "it is closed already";
        });
    }
    EXPECT_EQ(day(5) + day(6), "화발주불가/연휴수발주불가/지정발주불가");
}

TEST_F(OrderCalendar, PublicHolidaysAreSwitchedForTheFranchise)
{
    for (const auto& [button, before] : {std::pair("EditUseYn1", "N"), std::pair("EditUseYn2", "Y")})
        test::inDialog([&] { test::click(*screen, "BtnSetup"); },
                       [button = button, before = before](QWidget& setup) {
                           EXPECT_EQ(formOf(setup).value("use_yn"), before);
                           test::click(setup, button);
                           test::click(setup, "BtnOK");
                       });
    EXPECT_EQ(
        ask("select string_agg(use_yn, '' order by store_idx) from erp_config_setup where option_name = "
            "'BALJU_HOLIDAY_USE'"),
        "NY");
}
