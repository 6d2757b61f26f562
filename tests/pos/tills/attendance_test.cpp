#include "platform/folders.h"
#include "tills.h"

#include <QDateEdit>
#include <QFile>
#include <QTest>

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
    ask("update ei_employee set emp_nm = '지금' where emp_no = '0003'");
    for (const auto& [name, count] : {std::pair("이", 0), {"지금", 2}}) {
        type(screen, "OptionName", name);
        screen.command(Tool::Refresh);
        EXPECT_EQ(gridOf(screen, "DBAdvGrid1").lineCount(), count) << name;
    }
}

class TillsOfSomeStores : public Tills {
  protected:
    TillsOfSomeStores() : Tills("HEADSTORE") {}
};

TEST_F(TillsOfSomeStores, AttendanceStaysWithinTheScope)
{
    asMaker(R"(
        update ei_employee set emp_nm = 'name', emp_cardno = 'card' where emp_no = '0003' and store_idx = 'I24010200002';
        insert into ei_working_sum (store_idx, empno, emp_nm, workstarttime, workendtime, tottime)
        values ('I24010200002', '0003', 'old', '2015-03-03 23:00:00', '2015-03-04 00:00:00', 61),
               ('I24010200002', '0003', 'old', '2014-12-31 23:00:00', '2015-01-01 00:00:00', 62);
        insert into ei_working values ('I24010200002', '0003', '2015-03-04 10:00', '20150304', '2015-03-04 10:00:00', '01', 'N'))");
    Screen& screen = open(ShowAttendanceALLForm);
    screen.command(Tool::Excel);
    EXPECT_EQ(said(), "엑셀저장 할 데이터가 없습니다.");
    choose(screen, "OptionBrand", "누리봄밥상");
    screen.findChild<PeriodFilter*>()->setPeriod({2015, 1, 1}, QDate::currentDate());
    screen.command(Tool::Refresh);
    QStringList stores = column(screen, "DBAdvGrid1", "store_nm");
    stores.removeDuplicates();
    EXPECT_EQ(stores, (QStringList{"강남역점", "분당점"}));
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

TEST_F(Tills, TheWeekIsPlannedAndBreaksAreCorrected)
{
    const QDate last = QDate::fromString(ask("select max(work_date) from erp_secom"), Qt::ISODate);
    Screen& screen = open(ShowSecomForm);
    QTest::keyClicks(find(screen, "OptionStartDate"), last.addDays(-2).toString("yyyyMMdd"));
    EXPECT_EQ(find<QDateEdit>(screen, "OPtionEndDate")->date(), last.addDays(4));
    const QString weekday =
        QLocale(QLocale::Korean).dayName(last.addDays(-2).dayOfWeek(), QLocale::ShortFormat);
    EXPECT_TRUE(gridOf(screen, "GridWeek")
                    .model()
                    .columns()[2]
                    .caption.startsWith(weekday + '|' + last.addDays(-2).toString("MM-dd")));
    screen.command(Tool::Refresh);
    ASSERT_EQ(gridOf(screen, "GridWeek").lineCount(), 2);
    const int line = gridOf(screen, "GridWeek").model().find({{"birthday", "910101"}});
    EXPECT_EQ(captioned(screen, "GridWeek", line).section('|', 0, 1),
              "사원정보 생일 910101|사원정보 사원명 신현진");
    typeCell(screen, "GridWeek", line, "day5_end", "2400");
    typeCell(screen, "GridWeek", line, "day5_end", "24:01");
    EXPECT_EQ(said(), "시간을 올바르게 입력하세요.");
    // Typed times stay with their week until they are given up.
    messages.answers = {2, 2};
    EXPECT_FALSE(screen.close());
    QTest::keyClicks(find(screen, "OptionStartDate"), last.toString("yyyyMMdd"));
    screen.command(Tool::Refresh);
    EXPECT_EQ(cell(screen, "GridWeek", line, "day5_end"), "24:00");
    EXPECT_EQ(column(screen, "GridWeek", "day5_end").count("24:00"), 1);
    ask("update erp_secom set time_e_mg = '20:00'"); // a colleague's plan
    click(screen, "BtnSave");
    ask("update erp_secom set time_cash = 1, secom_s = '00:03', secom_e = '00:04', time_car = 7");
    doubleClick(screen, "GridWeek", line, "name");
    EXPECT_EQ(captioned(screen, "GridDays", 2).section('|', 1),
              "매장명 강남점|생일 910101|사원명 신현진|시급 1|형태 정근|스케쥴 출근 09:00|스케쥴 퇴근 "
              "20:00|지문데이터(세콤) 출근 00:03|지문데이터(세콤) 퇴근 00:04|일마감입력 출근 "
              "09:00|일마감입력 퇴근 19:00|휴식시간 01:00|근무시간 09:00|야근시간 01:00|교통비 7");
    EXPECT_EQ(cell(screen, "GridDays", 0, "time_e_mg"), "20:00");
    EXPECT_EQ(column(screen, "GridDays", "mark"), (QStringList{"결근", "지각", "정근", ""}));
    EXPECT_EQ(cell(screen, "GridDays", 3, "time_e_mg"), "24:00");
    EXPECT_EQ(cell(screen, "GridDays", 3, "work_date"), last.addDays(2).toString(Qt::ISODate));
    typeCell(screen, "GridDays", 2, "break_time", "00:15");
    EXPECT_EQ(cell(screen, "GridDays", 2, "time_yg"), "01:45");
    EXPECT_EQ(ask("select count(*) from erp_secom where break_time = '00:15'"), "1");
    gridOf(screen, "GridMonth").goTo({{"work_date", last.toString(Qt::ISODate)}});
    EXPECT_EQ(captioned(screen, "GridMonth", gridOf(screen, "GridMonth").currentLine()),
              "일자 " + last.toString(Qt::ISODate) +
                  "|출근 09:00|퇴근 19:00|근무시간 09:45|야근시간 01:45|교통비 7");
    ask("update erp_secom set time_e_mg = '21:00'"); // again
    typeCell(screen, "GridWeek", line, "day6_end", "2000");
    click(screen, "BtnSave");
    EXPECT_EQ(cell(screen, "GridDays", 3, "time_e_mg"), "21:00");
    picture(screen, "secom");
    click(screen, "BtnExcelMonth");
    EXPECT_TRUE(QFile::exists(workFolder("Excel") + "/사원별 근태조회(" +
                              last.addDays(-2).toString(Qt::ISODate) + '~' +
                              last.addDays(4).toString(Qt::ISODate) + ").xlsx"));
    close();
    EXPECT_EQ(ask("select count(*) from erp_secom_temp"), "0");
}

TEST_F(Tills, AStorePlansOnlyItsOwnDaysOfAPerson)
{
    become("STORE2");
    ask("delete from t_secom_person where sabun = :owner");
    ask("insert into t_secom_person (juminno, name, sabun) values ('0001013000000', '힣', :owner)"); // below
    ask("insert into t_secom_person select juminno, name, :owner from t_secom_person where juminno like "
        "'910101%' and sabun = 'I24010200001'");
    const QByteArray ofOthers = "select * from erp_secom where store_idx <> :owner order by secom_idx";
    const QString before = ask(ofOthers);
    ask("delete from erp_secom where store_idx = :owner");
    ask("insert into erp_secom (secom_idx, work_date, store_idx, juminno) select day, current_date + day, "
        ":owner, juminno from t_secom_person, unnest('{-40,-7,-6,1}'::integer[]) day where sabun = :owner "
        "and name <> '힣'");
    ask("insert into erp_secom (secom_idx, work_date, store_idx, juminno, time_s_mg, time_e_mg) "
        "select 'x' || day, current_date + day, :owner, '0001013000000', '08:08', '18:18' "
        "from unnest('{-6,-5,-1}'::integer[]) day");
    ask("insert into erp_secom_temp (group_idx, juminno, sabun, first_day, db_change, day5_start) "
        "select 'x', juminno, sabun, current_date - 6, 'Y', '05:55' from t_secom_person "
        "where sabun = :owner and name <> '힣'"); // a colleague is typing
    Screen& screen = open(ShowSecomForm);
    screen.command(Tool::Refresh);
    EXPECT_EQ(cell(screen, "GridWeek", 0, "day6_start"), "");
    const auto hour = [](int day, bool isEnd) { return QString("%1%2:00").arg(isEnd).arg(day); };
    const auto field = [](int day, bool isEnd) {
        return "day" + QByteArray::number(day) + (isEnd ? "_end" : "_start");
    };
    for (const int day : {1, 2, 3, 4, 6, 7})
        for (const bool isEnd : {false, true})
            typeCell(screen, "GridWeek", 0, field(day, isEnd), hour(day, isEnd));
    click(screen, "BtnSave");
    doubleClick(screen, "GridWeek", 0, "name");
    EXPECT_EQ(column(screen, "GridDays", "time_s_mg").join(' '), "01:00 02:00 03:00 04:00 06:00 07:00");
    EXPECT_EQ(column(screen, "GridDays", "time_e_mg").join(' '), "11:00 12:00 13:00 14:00 16:00 17:00");
    screen.command(Tool::Refresh);
    for (int day = 1; day <= 7; ++day)
        for (const bool isEnd : {false, true})
            EXPECT_EQ(cell(screen, "GridWeek", 0, field(day, isEnd)), day == 5 ? "" : hour(day, isEnd));
    EXPECT_EQ(ask("select count(*) from erp_secom where store_idx = :owner and name = '힣'"), "0");
    EXPECT_EQ(ask("select time_s_mg, time_e_mg from erp_secom where store_idx = :owner and juminno like "
                  "'0001013%'"),
              "08:08,18:18|08:08,18:18|08:08,18:18");
    EXPECT_EQ(ask("select db_change from erp_secom_temp where group_idx = 'x'"), "Y");
    EXPECT_FALSE(column(screen, "GridMonth", "work_date")
                     .contains(QDate::currentDate().addDays(-40).toString(Qt::ISODate)));
    EXPECT_EQ(ask(ofOthers), before);
}

TEST_F(TillsOfHeadOffice, APersonsDaysAtAnotherStoreCountToo)
{
    const QDate last = QDate::fromString(ask("select max(work_date) from erp_secom"), Qt::ISODate);
    ask("update erp_secom set (store_idx, store_nm) = (select store_idx, store_nm from "
        "directory.ecm_store_info where store_nm = '분당점' limit 1) where work_date = (select "
        "max(work_date) from erp_secom)");
    Screen& screen = open(ShowSecomForm);
    choose(screen, "OptionBrand", "누리봄밥상");
    QTest::keyClicks(find(screen, "OptionStartDate"), last.addDays(-1).toString("yyyyMMdd"));
    type(screen, "OptionStore", "강남점");
    screen.command(Tool::Refresh);
    doubleClick(screen, "GridWeek", 0, "name");
    EXPECT_EQ(column(screen, "GridDays", "store_nm"), (QStringList{"강남점", "분당점"}));
}
