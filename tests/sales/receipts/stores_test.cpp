#include "fixture.h"

namespace {

// What a store sees of its tables that haven't paid yet.
class OpenTables : public TillReports {
  protected:
    // Two tables are open, one with a dish that was cancelled and one that was taken back; another has paid.
    OpenTables() : TillReports("STORE1")
    {
        enter(R"(
            update ti_master set tbl_nm = case store_idx when '@' then '창가' else '홀' end where tbl_no = '001';
            insert into os_order_h (store_idx, sal_ymd, sal_seq, pay_sw, amt, tbl_no, in_won)
            values ('@', '20200303', 1, '0', 9000, '001', 3), ('@', '20200303', 2, '1', 500, '002', 1), ('@', '20200303', 5, '0', 800, '003', 2), ('I24010200002', '20200303', 1, '0', 60, '001', 1);
            insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, kic_send_nm, qty, amt, menu_dc, pay_sw, clr_cd, upd_dt)
            values ('@', '20200301', 1, 1, '물', 1, 1, 0, '0', null, '2020-03-01 09:00:00'), ('@', '20200303', 5, 1, '국밥', 1, 800, 0, '0', null, '2020-03-03 12:30:00'),
                   ('@', '20200303', 1, 1, '국밥', 2, 10000, 1000, '0', null, '2020-03-03 12:00:00'), ('@', '20200303', 1, 2, '김치', 1, 70, 0, '0', '04', '2020-03-03 11:00:00'),
                   ('@', '20200303', 1, 5, '물', 1, 9, 0, '1', null, '2020-03-03 11:30:00'), -- was paid at once
                   ('@', '20200303', 1, 3, '차', 1, 5, 0, '0', null, '2020-03-03 12:01:00'), ('@', '20200303', 1, 4, '차', -1, -5, 0, '0', null, '2020-03-03 12:02:00'),
                   ('@', '20200303', 2, 1, '국밥', 1, 500, 0, '1', null, '2020-03-03 10:00:00'), ('I24010200002', '20200303', 1, 1, '국밥', 1, 60, 0, '0', null, '2020-03-03 09:00:00');
            update os_order set code_dc = 200, point_dc = 30, prom_dc = 4 where menu_dc = 1000;
            update os_order set upd_dt = to_char(sysdate() - interval '7510 seconds', 'YYYY-MM-DD HH24:MI:SS') where sal_ymd = '20200303' and sal_seq = 5)");
    }
    ReportScreen& onThe(int day)
    {
        ReportScreen& screen = open(ShowSaleOrderInfoForm);
        screen.filters().find<DayFilter>()->setDay({2020, 3, day});
        screen.search();
        drill(screen, 0);
        return screen;
    }
};

class BusinessDays : public TillReports {
  protected:
    // Each till was closed on these days.
    BusinessDays()
    {
        enter(R"(insert into oc_register (store_idx, sal_ymd, pos_no, reg_seq, oc_gb, sum_gb)
                 select '@', day, pos, 1, '2', '2' from unnest(array['20191231', '20200101', '20200229', '20200201', '20200301', '20200331', '20200401']) day, unnest(array['001', '002']) pos
                 union all values ('@', '20200330', '001', 1, '1', '2'), ('@', '20200330', '001', 2, '2', '1'),
                                  ('I24010200002', '20200310', '001', 1, '2', '2'))");
    }
    ReportScreen& inMarch()
    {
        ReportScreen& screen = open(ShowStoreBusinessDayCountForm);
        screen.filters().find<MonthFilter>()->setMonth({2020, 3, 1});
        screen.search();
        return screen;
    }
};

struct StaffScores : SalesInMarch {};

struct Guests : SalesInMarch {};

} // namespace

TEST_F(OpenTables, LeadToTheirUnpaidDishes)
{
    ReportScreen& screen = onThe(3);
    EXPECT_EQ(lines(screen, 0), QStringList{"매장명 강남점|테이블수 2|금액합계 9,800"});
    EXPECT_EQ(lines(screen, 1, "테이블명,객수,총매출"), (QStringList{"창가 3 9,000", "테이블 3 2 800"}));
    EXPECT_EQ(lines(screen, 1, "주문시간").first() + ' ' + lines(screen, 1, "경과시간").last(),
              "2020-03-03 12:00:00 2시간 5분");
    drill(screen, 1);
    EXPECT_EQ(lines(screen, 2), QStringList{"상품명 국밥|수량 2|합계금액 10,000|할인 1,234"});
}

TEST_F(OpenTables, AreListedWithATimeThatCantBeRead)
{
    enter(
        "update os_order_h set sal_ymd = '20200302' where sal_ymd > '2021'; "
        "update os_order set sal_ymd = '20200302', upd_dt = '24:10' where pay_sw = '0' and sal_ymd > '2021'");
    EXPECT_GT(onThe(2).grid(1).lineCount(), 0);
}

TEST_F(OpenTables, AreGoneOnceTheyHavePaid)
{
    ReportScreen& screen = onThe(3);
    ASSERT_GT(screen.grid(1).lineCount(), 0);
    enter("update os_order_h set pay_sw = '1'; update os_order set pay_sw = '1' where pay_sw = '0'");
    drill(screen, 1);
    EXPECT_EQ(screen.grid(2).lineCount(), 0);
    screen.search();
    EXPECT_EQ(screen.grid(0).lineCount() + screen.grid(1).lineCount(), 0);
}

TEST_F(BusinessDays, OfThreeMonthsAreThoseOnWhichATillWasClosed)
{
    ReportScreen& screen = inMarch();
    EXPECT_EQ(lines(screen, 0, "매장명,01월,02월,03월,휴일,영업일 점수").filter("강남점"),
              QStringList{"강남점 1 2 2 86 5.5%"});
    EXPECT_EQ(screen.grid().model().columns()[1].caption, "01월");
}

TEST_F(BusinessDays, OfClosedStoresAreListedOnRequest)
{
    ReportScreen& screen = inMarch();
    enter("update directory.ecm_store_info set store_use = 'N' where store_nm = '강남점'");
    screen.search();
    EXPECT_FALSE(test::column(screen, "AdvStringGrid8", "STORE_NM").contains("강남점")) << "closed by now";
    test::choose(screen, "OptionOpen", "폐점");
    screen.search();
    EXPECT_TRUE(test::column(screen, "AdvStringGrid8", "STORE_NM").contains("강남점"));
}

TEST_F(StaffScores, LeadFromAnEmployeeToDaysAndReceipts)
{
    enter(R"(
        update os_staff_score set staff_score = '' where staff_score = '0';
        insert into os_master (store_idx, sal_ymd, sal_seq) values ('@', '20200302', 6);
        insert into os_staff_score values ('@', '20200302', 6, '0001', '가', '1'); -- without a receipt
        update ei_employee set emp_nm = case emp_no when '0002' then '김철수' when '0003' then '홍길동' else '직원' || emp_no end where store_idx = '@')");
    ReportScreen& screen = inMarch(ShowSaleStaffScoreForm, 1, 31);
    EXPECT_EQ(
        lines(screen, 0, "매장명,담당자코드,담당자명,점수합계,영수건수"),
        (QStringList{"강남점 0001 직원0001 7 2", "강남점 0002 김철수 8 2", "강남점 0003 홍길동 0 0",
                     "강남점 0004 직원0004 0 0", "강남점 0005 직원0005 0 0", "강남점 0006 직원0006 0 0"}));
    drill(screen, 0);
    EXPECT_EQ(lines(screen, 1), (QStringList{"일자 2020-03-02|담당자코드 0001|담당자명 가|평균 1.7|합계 5",
                                             "일자 2020-03-10|담당자코드 0001|담당자명 가|평균 2.0|합계 2"}));
    EXPECT_EQ(test::captioned(screen, "DBAdvGrid1", -1), "평균 1.8|합계 7");
    drill(screen, 1);
    EXPECT_EQ(lines(screen, 2, "영수증번호,점수"),
              (QStringList{"2020030200100001 0", "2020030200100001 4", "1"}));
}

TEST_F(StaffScores, AreNotListedWhenNobodySoldAnything)
{
    enter("insert into os_master (store_idx, sal_ymd, sal_seq, clr_cd) values ('@', '20200320', 1, '04')");
    EXPECT_EQ(inMarch(ShowSaleStaffScoreForm, 20, 20).grid().lineCount(), 0);
}

TEST_F(Guests, AddUpByDaySexAndAge)
{
    // On the next day nobody was counted.
    enter("insert into os_master (store_idx, sal_ymd, sal_seq) values ('@', '20200303', 1)");
    ReportScreen& guests = inMarch(ShowSaleDailyForSexAndAgeForm, 2, 3);
    EXPECT_EQ(lines(guests, 0, "일자,여성,women,women_amt,men,men_amt"),
              (QStringList{"2020-03-02 10대 0명 0 5명 20,000", "20대 6명 20,000 7명 20,000",
                           "30대 2명 20,000 1명 20,000", "40대 8명 20,000 9명 20,000",
                           "50대 10명 20,000 11명 20,000", "60대 3명 20,000 0명 0",
                           "2020-03-03 10대 0명 0 0명 0", "20대 0명 0 0명 0", "30대 0명 0 0명 0",
                           "40대 0명 0 0명 0", "50대 0명 0 0명 0", "60대 0명 0 0명 0"}));
    const grid::Model& model = guests.grid().model();
    QStringList total;
    for (int column = model.columnOf("women_band"); column < model.columnCount(); ++column)
        total += model.footerText(column, 0);
    EXPECT_EQ(total.join(' '), "여자 29명 100,000 남자 33명 100,000");
}
