#include "platform/folders.h"
#include "tills.h"

#include <QDateEdit>
#include <QFile>
#include <QTest>

// 강남점 plans a week of two people, the third day of which is the last that they have worked.
class Plans : public Tills {
  protected:
    explicit Plans(const QString& id = "STORE1") : Tills(id) {}

    Screen& openWeek() const
    {
        Screen& screen = open(ShowSecomForm);
        goToWeek(screen, last.addDays(-2));
        return screen;
    }
    static void goToWeek(Screen& screen, const QDate& first)
    {
        QTest::keyClicks(find(screen, "OptionStartDate"), first.toString("yyyyMMdd"));
        screen.command(Tool::Refresh);
    }

    const QDate last = QDate::fromString(ask("select max(work_date) from erp_secom"), Qt::ISODate);
};

TEST_F(Plans, AWeekBeginsOnAnyDay)
{
    Screen& screen = openWeek();
    EXPECT_EQ(find<QDateEdit>(screen, "OPtionEndDate")->date(), last.addDays(4));
    const QString weekday =
        QLocale(QLocale::Korean).dayName(last.addDays(-2).dayOfWeek(), QLocale::ShortFormat);
    EXPECT_TRUE(gridOf(screen, "GridWeek")
                    .model()
                    .columns()[2]
                    .caption.startsWith(weekday + '|' + last.addDays(-2).toString("MM-dd")));
    ASSERT_EQ(gridOf(screen, "GridWeek").lineCount(), 2);
    EXPECT_EQ(captioned(screen, "GridWeek", gridOf(screen, "GridWeek").model().find({{"birthday", "910101"}}))
                  .section('|', 0, 1),
              "사원정보 생일 910101|사원정보 사원명 신현진");
}

TEST_F(Plans, TypedTimesStayWithTheirWeekUntilTheyAreGivenUp)
{
    Screen& screen = openWeek();
    typeCell(screen, "GridWeek", 0, "day5_end", "2400");
    typeCell(screen, "GridWeek", 0, "day5_end", "24:01");
    EXPECT_EQ(said(), "시간을 올바르게 입력하세요.");
    messages.answers = {2, 2};
    EXPECT_FALSE(screen.close());
    goToWeek(screen, last);
    EXPECT_EQ(column(screen, "GridWeek", "day5_end").join('|'), "24:00|");
    close();
    EXPECT_EQ(ask("select count(*) from erp_secom_temp"), "0");
    said();
}

TEST_F(Plans, OnlyTypedTimesAreSaved)
{
    Screen& screen = openWeek();
    const int line = gridOf(screen, "GridWeek").model().find({{"birthday", "910101"}});
    const auto saveAfterAColleague = [&](const char* field, const char* time, const QByteArray& planned) {
        typeCell(screen, "GridWeek", line, field, time);
        ask("update erp_secom set time_e_mg = '" + planned + "'");
        click(screen, "BtnSave");
        doubleClick(screen, "GridWeek", line, "name");
    };
    saveAfterAColleague("day5_end", "2400", "20:00");
    EXPECT_EQ(column(screen, "GridDays", "time_e_mg").join(' '), "20:00 20:00 20:00 24:00");
    EXPECT_EQ(cell(screen, "GridDays", 3, "work_date"), last.addDays(2).toString(Qt::ISODate));
    saveAfterAColleague("day6_end", "2000", "21:00");
    EXPECT_EQ(cell(screen, "GridDays", 3, "time_e_mg"), "21:00");
}

TEST_F(Plans, EachValueOfADayStandsAtItsCaptionAndTellsWhoWasLate)
{
    ask("update erp_secom set time_e_mg = '20:00', time_cash = 1, secom_s = '00:03', secom_e = '00:04', "
        "time_car = 7");
    // A day that is only planned
    ask("insert into erp_secom (secom_idx, work_date, store_idx, juminno) select 'x', work_date + 2, "
        "store_idx, juminno from erp_secom order by work_date desc, juminno like '910101%' desc limit 1");
    Screen& screen = openWeek();
    doubleClick(screen, "GridWeek", gridOf(screen, "GridWeek").model().find({{"birthday", "910101"}}),
                "name");
    EXPECT_EQ(captioned(screen, "GridDays", 2).section('|', 1),
              "매장명 강남점|생일 910101|사원명 신현진|시급 1|형태 정근|스케쥴 출근 09:00|스케쥴 퇴근 "
              "20:00|지문데이터(세콤) 출근 00:03|지문데이터(세콤) 퇴근 00:04|일마감입력 출근 "
              "09:00|일마감입력 퇴근 19:00|휴식시간 01:00|근무시간 09:00|야근시간 01:00|교통비 7");
    EXPECT_EQ(column(screen, "GridDays", "mark"), (QStringList{"결근", "지각", "정근", ""}));
    click(screen, "BtnExcelMonth");
    EXPECT_TRUE(QFile::exists(workFolder("Excel") + "/사원별 근태조회(" +
                              last.addDays(-2).toString(Qt::ISODate) + '~' +
                              last.addDays(4).toString(Qt::ISODate) + ").xlsx"));
}

TEST_F(Plans, ACorrectedBreakChangesTheHoursOfItsDayAlone)
{
    ask("update erp_secom set time_car = 7");
    Screen& screen = open(ShowSecomForm);
    goToWeek(screen, last); // whose month the last list shows
    doubleClick(screen, "GridWeek", gridOf(screen, "GridWeek").model().find({{"birthday", "910101"}}),
                "name");
    typeCell(screen, "GridDays", 0, "break_time", "00:15");
    picture(screen, "secom");
    EXPECT_EQ(cell(screen, "GridDays", 0, "time_yg"), "01:45");
    EXPECT_EQ(ask("select count(*) from erp_secom where break_time = '00:15'"), "1");
    gridOf(screen, "GridMonth").goTo({{"work_date", last.toString(Qt::ISODate)}});
    EXPECT_EQ(captioned(screen, "GridMonth", gridOf(screen, "GridMonth").currentLine()),
              "일자 " + last.toString(Qt::ISODate) +
                  "|출근 09:00|퇴근 19:00|근무시간 09:45|야근시간 01:45|교통비 7");
}

// 신현진 also works at 강남역점, which plans this week for all days but the fifth. 힣 works there too.
class PlansOfTwoStores : public Plans {
  protected:
    PlansOfTwoStores() : Plans("STORE2")
    {
        ask("delete from t_secom_person where sabun = :owner");
        ask("insert into t_secom_person (juminno, name, sabun) values ('0001013000000', '힣', :owner)");
        ask("insert into t_secom_person select juminno, name, :owner from t_secom_person where juminno like "
            "'910101%' and sabun = 'I24010200001'");
        ask("delete from erp_secom where store_idx = :owner");
        ask("insert into erp_secom (secom_idx, work_date, store_idx, juminno) select day, current_date + "
            "day, "
            ":owner, juminno from t_secom_person, unnest('{-40,-7,-6,1}'::integer[]) day where sabun = "
            ":owner "
            "and name <> '힣'");
        ask("insert into erp_secom (secom_idx, work_date, store_idx, juminno, time_s_mg, time_e_mg) "
            "select 'x' || day, current_date + day, :owner, '0001013000000', '08:08', '18:18' "
            "from unnest('{-6,-5,-1}'::integer[]) day");
        ask("insert into erp_secom_temp (group_idx, juminno, sabun, first_day, db_change, day5_start) "
            "select 'x', juminno, sabun, current_date - 6, 'Y', '05:55' from t_secom_person "
            "where sabun = :owner and name <> '힣'"); // a colleague is typing
    }
    static QByteArray field(int day, bool isEnd)
    {
        return "day" + QByteArray::number(day) + (isEnd ? "_end" : "_start");
    }
    static QString hour(int day, bool isEnd) { return QString("%1%2:00").arg(isEnd).arg(day); }
    static Screen& plan()
    {
        Screen& screen = open(ShowSecomForm);
        screen.command(Tool::Refresh);
        EXPECT_EQ(cell(screen, "GridWeek", 0, "day6_start"), "") << "only 힣 works then";
        for (const int day : {1, 2, 3, 4, 6, 7})
            for (const bool isEnd : {false, true})
                typeCell(screen, "GridWeek", 0, field(day, isEnd), hour(day, isEnd));
        click(screen, "BtnSave");
        return screen;
    }
};

TEST_F(PlansOfTwoStores, EachTimeIsSavedOnItsDay)
{
    Screen& screen = plan();
    doubleClick(screen, "GridWeek", 0, "name");
    EXPECT_EQ(column(screen, "GridDays", "time_s_mg").join(' '), "01:00 02:00 03:00 04:00 06:00 07:00");
    EXPECT_EQ(column(screen, "GridDays", "time_e_mg").join(' '), "11:00 12:00 13:00 14:00 16:00 17:00");
    EXPECT_FALSE(column(screen, "GridMonth", "work_date")
                     .contains(QDate::currentDate().addDays(-40).toString(Qt::ISODate)))
        << "of another month";
    screen.command(Tool::Refresh);
    for (int day = 1; day <= 7; ++day)
        for (const bool isEnd : {false, true})
            EXPECT_EQ(cell(screen, "GridWeek", 0, field(day, isEnd)), day == 5 ? "" : hour(day, isEnd));
}

TEST_F(PlansOfTwoStores, AStorePlansOnlyItsOwnDaysOfAPerson)
{
    const QByteArray ofOthers = "select * from erp_secom where store_idx <> :owner order by secom_idx";
    const QString before = ask(ofOthers);
    plan();
    EXPECT_EQ(ask(ofOthers), before);
    EXPECT_EQ(ask("select count(*) from erp_secom where store_idx = :owner and name = '힣'"), "0");
    EXPECT_EQ(ask("select time_s_mg, time_e_mg from erp_secom where store_idx = :owner and juminno like "
                  "'0001013%'"),
              "08:08,18:18|08:08,18:18|08:08,18:18");
    EXPECT_EQ(ask("select db_change from erp_secom_temp where group_idx = 'x'"), "Y") << "a colleague's";
}

TEST_F(TillsOfHeadOffice, APersonsPlanShowsDaysAtAnotherStoreToo)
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
