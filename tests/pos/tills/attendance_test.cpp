#include "tills.h"

TEST_F(Tills, PayAndHoursAreTheSumOfTheDays)
{
    ask(R"(insert into ei_working_sum (store_idx, empno, emp_nm, id, workstarttime, workendtime, tottime, totsum)
           select store_idx, emp_no, '김', ' ', d.*
           from ei_employee, (values ('2015-03-01 09:00:00', null, 65, 1000),
                             ('2015-03-03 23:00:00', '2015-03-04 00:00:00', 60, 500), ('2015-03-04 09:00:00', null, 9, 9)) d
           where emp_no = '0003')");
    ask("insert into ei_working_sum (store_idx, empno, emp_nm, id, workstarttime, tottime, totsum) "
        "values (:owner, '0004', '김', ' ', '2015-03-02 08:00:00', 60, 9)");
    ask("update ei_employee set id = ' ', emp_nm = '김' where emp_no in ('0003', '0004')");
    ask("update ei_working_sum set outcnt = 2, outtime = 7 where workstarttime = '2015-03-03 23:00:00'");
    ask("insert into ei_working select :owner, '0003', '2015-03-02 10:00', '20150302', "
        "concat('2015-03-02 1', n, ':00:00'), punch, summed "
        "from (values (0, '01', 'N'), (1, '02', 'N'), (2, '01', 'Y')) p (n, punch, summed)");
    Screen& screen = open(ShowAttendanceForm);
    screen.findChild<PeriodFilter*>()->setPeriod({2015, 3, 1}, {2015, 3, 3});
    screen.command(Tool::Refresh);
    EXPECT_EQ(column(screen, "DBAdvGrid1", "tottime"), (QStringList{"2시간 5분", "1시간 0분"}));
    EXPECT_EQ(captioned(screen, "DBAdvGrid1", 0), "매장명 강남점|성명 김|금액 1,500|총시간 2시간 5분");
    screen.findChild<PeriodFilter*>()->reset(); // not searched yet
    EXPECT_EQ(gridOf(screen, "DBAdvGrid2").lineCount(), 0);
    doubleClick(screen, "DBAdvGrid1", 0);
    EXPECT_EQ(column(screen, "DBAdvGrid2", "tottime"), (QStringList{"1시간 5분", "0", "1시간 0분"}));
    EXPECT_EQ(captioned(screen, "DBAdvGrid2", 2),
              "출근 2015-03-03 23:00:00|퇴근 2015-03-04 00:00:00|외출횟수 2|외출시간 7|시간 1시간 "
              "0분|시급합계 500");
    EXPECT_EQ(captioned(screen, "DBAdvGrid1", -1), "성명 2|금액 1,509");
    EXPECT_EQ(captioned(screen, "DBAdvGrid2", -1),
              "퇴근 3|외출횟수 2|외출시간 7|시간 2시간 5분|시급합계 1,500");
}

TEST_F(Tills, PayThatLacksADayWithoutClockOutSaysSo)
{
    const auto told = [] {
        Screen& screen = open(ShowAttendanceForm);
        screen.findChild<PeriodFilter*>()->setPeriod({2015, 3, 1}, QDate::currentDate());
        screen.command(Tool::Refresh);
        return find<QLabel>(screen, "LabelTitle")->text();
    };
    EXPECT_EQ(told(), "") << "three are still at work today";
    ask("insert into ei_working values (:owner, '0003', '2015-03-02', '20150302', '2015-03-02 10:00:00', "
        "'01', 'N')");
    EXPECT_TRUE(told().startsWith("붉은색: 퇴근이나 마감 기록이 없는 날은"));
}

TEST_F(Tills, AttendanceIsFoundByTheNameThatPeopleHaveNow)
{
    ask("update ei_employee set emp_nm = '지금' where emp_no = '0003'");
    Screen& screen = open(ShowAttendanceForm);
    for (const auto& [name, count] : {std::pair("이", 0), {"지금", 2}}) {
        type(screen, "OptionName", name);
        screen.command(Tool::Refresh);
        EXPECT_EQ(gridOf(screen, "DBAdvGrid1").lineCount(), count) << name;
    }
}

// 강남역점 and 분당점.
class TillsOfSomeStores : public Tills {
  protected:
    TillsOfSomeStores() : Tills("HEADSTORE") {}

    static Screen& openAttendance()
    {
        Screen& screen = open(ShowAttendanceALLForm);
        choose(screen, "OptionBrand", "누리봄밥상");
        screen.findChild<PeriodFilter*>()->setPeriod({2015, 1, 1}, QDate::currentDate());
        return screen;
    }
};

TEST_F(TillsOfSomeStores, AttendanceIsExportedOnlyWhenThereIsAny)
{
    open(ShowAttendanceALLForm).command(Tool::Excel);
    EXPECT_EQ(said(), "엑셀저장 할 데이터가 없습니다.");
}

TEST_F(TillsOfSomeStores, AttendanceStaysWithinTheScope)
{
    Screen& screen = openAttendance();
    screen.command(Tool::Refresh);
    QStringList stores = column(screen, "DBAdvGrid1", "store_nm");
    stores.removeDuplicates();
    EXPECT_EQ(stores, (QStringList{"강남역점", "분당점"}));
}

TEST_F(TillsOfSomeStores, AttendanceIsFoundByCardOrNameAndShowsWhoIsStillAtWork)
{
    tenant().script(R"(
        update ei_employee set emp_nm = 'name', emp_cardno = 'card' where emp_no = '0003' and store_idx = 'I24010200002';
        insert into ei_working_sum (store_idx, empno, emp_nm, workstarttime, workendtime, tottime)
        values ('I24010200002', '0003', 'old', '2015-03-03 23:00:00', '2015-03-04 00:00:00', 61),
               ('I24010200002', '0003', 'old', '2014-12-31 23:00:00', '2015-01-01 00:00:00', 62);
        insert into ei_working values ('I24010200002', '0003', '2015-03-04 10:00', '20150304', '2015-03-04 10:00:00', '01', 'N'))");
    Screen& screen = openAttendance();
    for (const auto& [box, text] : {std::pair("OptionCardNo", "card"), {"OptionName", "name"}}) {
        type(screen, box, text);
        screen.command(Tool::Refresh);
        EXPECT_EQ(column(screen, "DBAdvGrid1", "emp_cardno").count("card"), gridOf(screen).lineCount())
            << box;
        EXPECT_EQ(captioned(screen, "DBAdvGrid1", 0),
                  "매장명 강남역점|본사코드 N0002|사원명 old|사원코드 card|일자 2015-03-03|출근시간 "
                  "2015-03-03 23:00:00|퇴근시간 2015-03-04 00:00:00|근무시간(합) 1시간 1분");
        EXPECT_EQ(captioned(screen, "DBAdvGrid1", 1),
                  "매장명 강남역점|본사코드 N0002|사원명 name|사원코드 card|일자 2015-03-04|출근시간 "
                  "2015-03-04 10:00:00"); // still at work
        type(screen, box, "");
    }
}
