/*
 * Checks two reports of deposits: balances by member, which lead to the movements behind them, and
 * the movements one by one. Both windows ignore the days they are given until Chk_Date is clicked,
 * so a test either reads all days at once or passes the window through ofThePeriod() first.
 * Balances come from cs_balance_sum and aren't cut to the period, whereas movements come from
 * cs_balance and are.
 */
#include "fixture.h"
#include "platform/folders.h"

#include <QFile>

namespace {

// Money that members left with the store.
class Deposits : public TillReports {
  protected:
    // 가 has 800 left, 나 nothing. One was cancelled, and one was paid in April by an unknown member.
    Deposits()
    {
        // The 800 of T1 is 900 less the 100 used in April, as the 50 is cancelled. The type of a
        // movement is also the last digit of its time of change, so type '0' gives 12:34:50 and
        // '2' gives 12:34:52. T3 and T4 have no row in ms_master.
        enter(R"(
            insert into cs_balance_sum values ('@', 'T1', 800), ('@', 'T2', 0), ('@', 'T3', 60), ('@', 'T4', 9), ('I24010200002', 'T1', 7);
            insert into cs_balance (store_idx, cust_cd, sal_ymd, balance_type, balance_amt, cancel_yn)
            values ('@', 'T1', '20200302', '0', 900, 'N'), ('@', 'T1', '20200302', '1', 50, 'Y'), ('@', 'T1', '20200402', '1', 100, 'N'),
                   ('@', 'T2', '20200302', '2', 5, 'N'), ('@', 'T3', '20200302', '0', 60, 'Y'), ('@', 'T4', '20200402', '0', 9, 'N'), ('I24010200002', 'T1', '20200302', '0', 7, 'N');
            insert into ms_master (store_idx, cust_cd, cust_nm, cp_no) values ('@', 'T1', '가', '010-1'), ('@', 'T2', '나', '010-2'), ('I24010200002', 'T1', '남', '010-3');
            update cs_balance set upd_dt = '2020-03-02 12:34:5' || balance_type;
            update cs_balance set balance_seq = 'balance_seq', bigo = 'bigo' where sal_ymd like '202003%')");
    }
    ReportScreen& openBalances() { return inMarch(ShowCSBalanceForm, 1, 31); }
    ReportScreen& openMovements() { return inMarch(ShowCSBalanceDetailForm, 1, 31); }
    // The windows begin with all days.
    static ReportScreen& ofThePeriod(ReportScreen& screen)
    {
        // A click turns the box over, so this is meant for a window just opened. A second call
        // would bring back all days.
        test::click(screen, "Chk_Date");
        screen.search();
        return screen;
    }
};

} // namespace

TEST_F(Deposits, AreThoseOfAllDaysUntilAPeriodIsAskedFor)
{
    ReportScreen& screen = openBalances();
    EXPECT_EQ(lines(screen, 0, "balance_sum").last(), "9") << "on any day, of an unknown member";
    drill(screen, 0);
    // 900 put in and 100 used add up as plain amounts, without a sign. The cancelled 50 is left
    // out.
    EXPECT_EQ(sum(screen, 1, "금액"), "1,000");
    EXPECT_FALSE(screen.filters().find<PeriodFilter>()->isEnabled());
    test::click(screen, "Chk_Date");
    EXPECT_TRUE(screen.filters().find<PeriodFilter>()->isEnabled());
    ReportScreen& movements = inMarch(ShowCSBalanceDetailForm, 1, 31);
    EXPECT_EQ(lines(movements, 0, "금액").filter("100").first(), "100") << "of another month";
}

TEST_F(Deposits, LeadFromTheBalanceToItsMovements)
{
    ReportScreen& screen = ofThePeriod(openBalances());
    // The balance is still 800, though part of what made it lies in April. 나 has nothing left, the
    // deposit of T3 was cancelled and T4 came in April, so none of them is listed.
    EXPECT_EQ(lines(screen, 0), QStringList{"매장명 강남점|고객명 가|전화번호 010-1|예치금 800"});
    drill(screen, 0);
    EXPECT_EQ(lines(screen, 1), QStringList{"일자 2020-03-02|예치금번호 balance_seq|예치금 타입 적립|금액 "
                                            "900|수정시간 2020-03-02 12:34:50|비고 bigo"});
}

TEST_F(Deposits, AreExportedToTheReportsUnderTheirPeriod)
{
    ofThePeriod(openBalances());
    test::click(*screen, "bsSkinButton1");
    messages.texts.clear();
    // The period in the name is the one searched for.
    EXPECT_TRUE(QFile::exists(workFolder("Report") + "/예치금내역 (2020-03-01~2020-03-31).xlsx"));
}

TEST_F(Deposits, ThatAreUsedUpAreListedApart)
{
    ReportScreen& screen = ofThePeriod(openBalances());
    test::type(screen, "Edt_Customer", "나\n");
    // 나 does have a movement in March, so it is the balance of 0 that keeps the line away.
    EXPECT_EQ(screen.grid().lineCount(), 0);

    test::click(screen, "Chk_Zero");
    screen.search();
    // The name typed before still applies, which leaves 나 alone.
    EXPECT_EQ(lines(screen, 0, "balance_sum"), QStringList{"0"});
}

TEST_F(Deposits, AreListedMovementByMovement)
{
    // Of the store's four movements in March two are cancelled. Unlike in the balances, 나 is
    // listed although nothing is left.
    EXPECT_EQ(lines(ofThePeriod(openMovements()), 0),
              (QStringList{"매장명 강남점|일자 2020-03-02|고객명 가|전화번호 010-1|예치금번호 "
                           "balance_seq|예치금 타입 적립|금액 900|수정시간 2020-03-02 12:34:50|비고 bigo",
                           "매장명 강남점|일자 2020-03-02|고객명 나|전화번호 010-2|예치금번호 "
                           "balance_seq|예치금 타입 절사|금액 5|수정시간 2020-03-02 12:34:52|비고 bigo"}));
}

TEST_F(Deposits, AreChosenByTheKindOfMovementAndTheMember)
{
    ReportScreen& screen = ofThePeriod(openMovements());
    test::choose(screen, "BalanceType", "사용");
    screen.search();
    // The movements of type '1' are a cancelled one in March and one in April, so nothing remains.
    EXPECT_EQ(screen.grid().lineCount(), 0);
    test::choose(screen, "BalanceType", "적립");
    screen.search();
    EXPECT_EQ(lines(screen, 0, "cust_nm"), QStringList{"가"});
    test::choose(screen, "BalanceType", "절사");
    screen.search();
    EXPECT_EQ(lines(screen, 0, "cust_nm"), QStringList{"나"});
    test::choose(screen, "BalanceType", "전체");
    test::type(screen, "Edt_Customer", "가\n");
    // With 전체 the kind no longer narrows the list, and the name alone picks the line.
    EXPECT_EQ(lines(screen, 0, "cust_nm"), QStringList{"가"});
}
