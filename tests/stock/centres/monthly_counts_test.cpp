#include "fixture.h"

#include <QComboBox>

namespace {

class MonthlyCounts : public Stock {
  protected:
    void showMonth(int fromNow)
    {
        screen->filters().find<MonthFilter>()->setMonth(QDate::currentDate().addMonths(fromNow));
        screen->search();
    }
    void openSheet(const char* user)
    {
        become(user);
        open(ShowStoreSilsaJegoForm);
        showMonth(0);
    }
    void count(const QString& quantity)
    {
        test::typeCell(*screen, firstGrid(), lineOf(paste, firstGrid()), "curr_qty", quantity);
    }
    // By somebody else: "Y" is closed.
    static void set(const QString& store, const char* state, const QDate& month = QDate::currentDate())
    {
        tenant().exec("call begin_count_year(:store, null)", {{"store", storeKey(store)}});
        tenant().exec("select set_count_month(:store, :month, :state, null)",
                      {{"store", storeKey(store)}, {"month", month.toString("yyyyMM")}, {"state", state}});
    }
    static QString month() { return QDate::currentDate().toString("yyyyMM"); }
    static QByteArray fieldOf(const QDate& month) { return "close_yn_" + month.toString("MM").toLatin1(); }
    // A double click on a month of 강남역점.
    QString reopen(const QByteArray& field)
    {
        test::doubleClick(*screen, firstGrid(), lineOf(station, firstGrid()), field);
        return said();
    }
    void openStates()
    {
        open(ShowStoreSilsaJegoStateForm);
        screen->search();
    }
    const QString station = "강남역점", closed = "|정상적으로 마감되었습니다.";
    const QDate last = QDate::currentDate().addMonths(-1);
};

} // namespace

TEST_F(MonthlyCounts, InBoxesAreKeptInPieces)
{
    become("STORE1");
    open(ShowStoreSilsaJegoForm);
    test::choose(*screen, "OptionViewType", "박스단위");
    showMonth(-1);
    count("1.5");
    EXPECT_EQ(figure(paste, "curr_money"), (figure(paste, "danga") * number("1.5")).rounded(2));
    test::choose(*screen, "OptionViewType", "낱개단위");
    showMonth(0);
    EXPECT_EQ(figure(paste, "late_qty"), 21) << "and begin the next month";
    EXPECT_EQ(test::faultsOf(*screen), "");
    test::picture(*screen, "monthly-count");
}

TEST_F(MonthlyCounts, MonthsAreClosedInTheirOrder)
{
    become("STORE1");
    open(ShowStoreSilsaJegoForm);
    EXPECT_EQ(press("OptionClose"), "조회 후 실행이 가능합니다.");
    showMonth(-1);
    count("1");
    showMonth(0);
    tenant().exec("call begin_count_year(:store, null)", {{"store", storeKey(station)}}); // has closed it
    EXPECT_EQ(press("OptionClose"), QString("%1년 %2년 자료가 마감되지 않았습니다.\n먼저 마감하여주십시오.")
                                        .arg(last.year())
                                        .arg(last.month()));
    showMonth(-1);
    EXPECT_TRUE(press("OptionClose").endsWith(closed));
    EXPECT_EQ(press("OptionClose"), "이미 마감되었습니다.");
    showMonth(0);
    EXPECT_TRUE(press("OptionClose").endsWith(closed));
}

TEST_F(MonthlyCounts, AClosedMonthTakesNoCounts)
{
    openSheet("STORE1");
    count("21");
    set(station, "N"); // open at another store
    set(gangnam, "Y"); // by a colleague
    count("9");
    EXPECT_EQ(said(), "수정작업이 실패하였습니다.");
    screen->search();
    count("9");
    EXPECT_EQ(figure(paste, "curr_qty"), 21);
}

TEST_F(MonthlyCounts, AMonthIsClosedAfterAYesForThisStoreAndYear)
{
    openSheet("STORE1");
    set(gangnam, "Y", last);
    set(station, "N");
    tenant().exec(
        "insert into erp_store_sale_silsa_close (store_idx, base_year, :month) values (:store, '2020', 'N')",
        {{"store", GetStoreIdx()}, {"month", db::Name(fieldOf(QDate::currentDate()).constData())}});
    messages.answers = {0};
    EXPECT_TRUE(press("OptionClose").endsWith("진행하시겠습니까?")) << "not yet";
    EXPECT_TRUE(press("OptionClose").endsWith(closed));
    EXPECT_EQ(ask("select string_agg(store_idx || left(month, 4), ' ' order by month) from count_month "
                  "where right(month, 2) = right(:month, 2) and close_yn = 'N'",
                  {{"month", month()}}),
              GetStoreIdx() + "2020 " + storeKey(station) + month().left(4));
}

TEST_F(MonthlyCounts, AMonthToComeIsNeitherCountedNorClosed)
{
    openSheet("STORE1");
    for (const QDate& month : {last, QDate::currentDate()})
        set(gangnam, "Y", month);
    const QString next = QDate::currentDate().addMonths(1).toString("yyyy");
    tenant().exec("insert into erp_store_sale_silsa_close (store_idx, base_year, close_yn_01) "
                  "values (:store, :year, 'N') on conflict do nothing",
                  {{"store", GetStoreIdx()}, {"year", next}});
    if (auto* years = test::find<QComboBox>(*screen, "OptionYear"); years->findData(next) < 0)
        years->addItem(next, next); // in December
    showMonth(1);
    EXPECT_EQ(press("OptionClose"), "해당월은 진행할 수 없습니다.");
    count("9");
    EXPECT_EQ(figure(paste, "curr_qty"), 0);
}

TEST_F(MonthlyCounts, AStoreClosesItsMonthButDoesNotReopenIt)
{
    openSheet("STORE2"); // which has never counted
    EXPECT_TRUE(press("OptionClose").endsWith(closed));
    openStates();
    EXPECT_EQ(reopen(fieldOf(QDate::currentDate())), "권한이 없습니다.");
    EXPECT_EQ(screen->grid().lineCount(), 1) << "its own";
}

TEST_F(MonthlyCounts, HeadOfficeNeitherCountsNorCloses)
{
    open(ShowStoreSilsaJegoForm);
    EXPECT_FALSE(test::find(*screen, "OptionClose")->isEnabled());
    test::type(*screen, "OptionStore", gangnam + '\n');
    screen->search();
    const grid::Model& counts = screen->grid().model();
    EXPECT_FALSE(counts.flags(counts.index(0, counts.columnOf("curr_qty"))) & Qt::ItemIsEditable);
}

TEST_F(MonthlyCounts, HeadOfficeReopensTheLastClosedMonthAfterAYes)
{
    const QByteArray thisMonth = fieldOf(QDate::currentDate());
    set("분당점", "Y");
    openStates();
    EXPECT_EQ(test::faultsOf(*screen), "");
    test::picture(*screen, "monthly-state");
    EXPECT_EQ(reopen(thisMonth), "마감 상태가 아닙니다.");
    set(station, "Y");
    screen->search();
    const bool isSameYear = last.year() == QDate::currentDate().year(); // in January there is none to reopen
    if (isSameYear) {
        EXPECT_EQ(reopen(fieldOf(last)), "마감 취소가 불가능합니다.") << "the next one is closed";
    }
    messages.answers = {0};
    EXPECT_TRUE(reopen(thisMonth).endsWith("마감을 취소하시겠습니까?")) << "not yet";
    EXPECT_TRUE(reopen(thisMonth).endsWith("|마감 취소가 공성하였습니다."));
    QString months = "프랜차이즈 누리봄에프앤비|브랜드 누리봄밥상|매장명 강남역점";
    for (int month = 1; month < QDate::currentDate().month(); ++month)
        months += QString("|%1월 마감").arg(month);
    EXPECT_EQ(current(), months);
    EXPECT_EQ(reopen(thisMonth), "마감 상태가 아닙니다.");
    EXPECT_EQ(ask("select close_yn from count_month where store_idx = :store and month = :month",
                  {{"store", storeKey("분당점")}, {"month", month()}}),
              "Y")
        << "another store's";
    if (isSameYear) {
        EXPECT_TRUE(reopen(fieldOf(last)).endsWith("|마감 취소가 공성하였습니다."));
    }
}

TEST_F(MonthlyCounts, MonthsOfOtherYearsStayClosed)
{
    tenant().exec(
        R"(insert into erp_store_sale_silsa_close (store_idx, base_year, close_yn_05)
                     values (:store, :year, 'Y'))",
        {{"store", storeKey(station)}, {"year", QString::number(QDate::currentDate().addYears(-2).year())}});
    openStates();
    showMonth(-24);
    EXPECT_EQ(reopen("close_yn_05"), "해당월은 취소가 불가능합니다.");
}

TEST_F(MonthlyCounts, OfDeletedStoresAreNotListed)
{
    test::asMaker("update directory.ecm_store_info set delete_yn = 'Y' where store_nm = '강남역점'");
    openStates();
    EXPECT_FALSE(test::column(*screen, firstGrid(), "store_nm").contains(station));
}

namespace {

// 강남점 has received, sent back and counted on both sides of January 2020's first and last day.
class JanuaryCounts : public Stock {
  protected:
    JanuaryCounts()
    {
        become("STORE1");
        tenant().script(QString(R"(
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, ipgo_date)
        select 'T' || d, '%1', 'C', d::timestamp
        from unnest(array['2019-12-25 23:00', '2019-12-26', '2020-01-25 23:00', '2020-01-26']) d;
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, ipgo_date)
        values ('T2020 coming', '%1', 'B', '2020-01-10'), ('T2020 other', '%3', 'C', '2020-01-10');
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, total_sum)
        select balju_idx, balju_idx, '%2', 'R', 1, 10, 1401 from erp_store_balju where balju_idx ~ '^T20(19|20)';
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, total_sum)
        values ('rice', 'T2019-12-26', '%5', 'W', 5, 5, 500);
        insert into erp_store_banpum (balju_idx, store_idx, jeonpyo_state, ipgo_date)
        values ('R1', '%1', 'A', '2020-01-10'), ('R2', '%1', 'Y', '2020-01-10'), ('R3', '%3', 'A', '2020-01-10');
        insert into erp_store_banpum_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, total_sum)
        select balju_idx || unit, balju_idx, '%2', unit, boxes, weight, 701
        from erp_store_banpum, (values ('W', 7, 7), ('R', 1, 10)) l (unit, boxes, weight) where balju_idx in ('R1', 'R2', 'R3');
        insert into erp_store_sale_silsa (store_idx, base_year, jaje_code, unit_12, qty_12, money_12, unit_01, qty_01, money_01)
        values ('%1', '2019', '%2', 'W', 28, 5000, 'R', 90, 901), ('%1', '2020', '%2', 'R', 80, 801, null, 1, 1500),
               ('%1', '2019', '%4', 'W', 30, 900, null, null, null), ('%3', '2020', '%4', null, null, null, 'W', 4, 44))")
                            .arg(GetStoreIdx(), code(paste), storeKey("강남역점"), code("묵은지"), code(rice))
                            .toUtf8());
        open(ShowStoreSilsaJegoForm);
        screen->filters().find<MonthFilter>()->setMonth({2020, 1, 1});
        screen->search();
    }
    const QString material = "자재명 누리된장|규격 14kg|박스단위 통|낱개단위 kg|";
};

} // namespace

TEST_F(JanuaryCounts, AMonthEndsOnThe25thAndItsUseCostsTheAverage)
{
    EXPECT_EQ(shown(paste),
              material + "전월수량 28|전월금액 5,000|입고수량 20|입고금액 2,802|반품수량 17|반품금액 1,402"
                         "|실사수량 14.00|실사금액 1,500|사용수량 17|사용금액 2,763");
    EXPECT_EQ(shown("묵은지").section('|', 4),
              "전월수량 30|전월금액 900|입고수량 0|입고금액 0|반품수량 0|반품금액 0"
              "|실사수량 0.00|실사금액 0|사용수량 30|사용금액 900");
    EXPECT_EQ(shown(rice).section('|', 4),
              "전월수량 0|전월금액 0|입고수량 5|입고금액 500|반품수량 0|반품금액 0"
              "|실사수량 0.00|실사금액 0|사용수량 5|사용금액 500");
}

TEST_F(JanuaryCounts, TheListFollowsTheUnit)
{
    test::choose(*screen, "OptionViewType", "박스단위"); // searches at once
    EXPECT_EQ(shown(paste),
              material + "전월수량 2|전월금액 5,000|입고수량 2|입고금액 2,802|반품수량 2|반품금액 1,402"
                         "|실사수량 1.00|실사금액 1,500|사용수량 2|사용금액 2,926");
}

TEST_F(JanuaryCounts, PricesHaveTheirTax)
{
    EXPECT_EQ(figure("비빔고추장", "danga").rounded(0), 3889) << "14 kg at 49,500";
    EXPECT_EQ(figure("냉면육수", "danga"), 880) << "30 packets at 26,400, which has it";
    test::choose(*screen, "OptionViewType", "박스단위");
    EXPECT_EQ(figure("비빔고추장", "danga"), 54450);
}
