#include "february.h"
#include "platform/folders.h"
#include "platform/office/reader.h"
#include "support/libreoffice.h"

#include <QComboBox>
#include <QDateEdit>
#include <QLabel>
#include <QRegularExpression>

namespace {

// Whom 강남역점 and 분당점 are entrusted to.
class FebruaryOfSomeStores : public SalesInFebruary {
  protected:
    FebruaryOfSomeStores()
    {
        test::become(LoginKind::HeadOffice, GetFranchiseIdx(), {},
                     ask("select us_idx from directory.erp_user where us_code = 'HEADSTORE'"));
    }
};

TEST_F(FebruaryOfSomeStores, TheBrandIsWholeButOnlyTheOwnStoresAreNamed)
{
    tenant().exec("insert into os_master (store_idx, sal_ymd, sal_seq, sal_amt) values ('I24010200002', "
                  "'20120201', 1, 2900)");
    Screen& screen = search(ShowSearchSaleForDayCompareToBrandForm);
    EXPECT_EQ(test::gridOf(screen, "GridStore").lineCount(), 0);
    test::type(screen, "OptionStore", "점");
    test::click(screen, "BtnSearchStart");
    test::picture(screen, "TfmSearchSaleForDayCompareToBrand");
    EXPECT_EQ(line(screen, "GridBrand", total, {"AMTSUM"}), "32,900");
    EXPECT_EQ(test::column(search(ShowSearchSaleForTopMForm), "DBAdvGrid1", "STORE_NM"),
              QStringList{"강남역점"});
}

TEST_F(FebruaryOfSomeStores, EachStoreHasItsSumAndAverageAlsoInTheWorkbook)
{
    tenant().exec("insert into os_master (store_idx, sal_ymd, sal_seq, sal_amt) values ('I24010200002', "
                  "'20120201', 1, 2900)");
    Screen& screen = search(ShowSearchSaleForDayCompareToBrandForm);
    test::type(screen, "OptionStore", "점");
    test::click(screen, "BtnSearchStart");
    EXPECT_EQ(test::gridOf(screen, "GridStore").lineCount(), 2 * (29 + 2));
    EXPECT_EQ(line(screen, "GridStore", 29, {"STORE_NM", "AMTSUM", "QTYAMT"}), "소계합계|2,900|2,900");
    EXPECT_EQ(line(screen, "GridStore", 30, {"STORE_NM", "AMTSUM", "QTYAMT"}), "소계평균|100|100");
    EXPECT_EQ(line(screen, "GridStore", secondTotal, {"AMTSUM", "QTYAMT"}), "100|50");
    test::click(screen, "bsSkinButton1");
    said();
    const office::Table sheet =
        office::readWorkbook(workFolder("Excel") + "/브랜드대비일별매출 선택매장(2012년 02월).xlsx").first();
    EXPECT_EQ(sheet.rows.size(), 2 * (29 + 2) + 3);
}

// 강남점 alone sold in this month.
TEST_F(FebruaryOfSomeStores, NoTypedNameLeadsToAStoreOfOthers)
{
    const QRegularExpression leak("강남점|[1-9][0-9]?,[05]00");
    for (const auto show : {ShowSaleInquiryForToday1Form,
                            ShowSaleInquiryForPeriod4Form,
                            ShowSaleInquiryForPeriod1Form,
                            ShowSaleInquiryForPeriod2Form,
                            ShowSaleInquiryForPeriod3Form,
                            ShowSaleDeliveryInquiryForm,
                            ShowSearchSaleForDayForm,
                            ShowSearchSaleForMonthForm,
                            ShowSearchSaleForMonthPosForm,
                            ShowSaleInquiryForStoreMonthForm,
                            ShowSaleInquiryForWeek2Form,
                            ShowSaleSearchPosForm,
                            ShowSaleOrdEmpForm,
                            ShowSaleCallForm,
                            ShowSaleInquiryForTableForm,
                            ShowSaleOrdEmpBillForm,
                            ShowSaleOrderTypePaymentForm,
                            ShowSaleOrderTypeGoodsForm,
                            ShowSaleInquiryForDayDetailForm,
                            ShowSaleDeadlineSearchForm}) {
        const std::unique_ptr<Screen> screen(&search(show, 3, 6));
        for (const char* typed : {"강남", "%", "'\\"}) {
            screen->findChild<StoreFilter*>()->setStore({}, typed);
            screen->command(Tool::Refresh);
            for (const grid::Grid* grid : screen->findChildren<grid::Grid*>())
                for (int row = 0; row < grid->lineCount(); ++row)
                    for (int column = 0; column < grid->model().columnCount(); ++column)
                        ASSERT_FALSE(grid->model().text(row, column).contains(leak))
                            << screen->objectName().toStdString() << ' ' << typed;
        }
    }
}

TEST_F(SalesInFebruary, ClosedStoresAreListedOnlyForWhomAsksForThem)
{
    test::asMaker("update directory.ecm_store_info set store_use = 'N' where store_idx = 'I24010200001'");
    for (const auto show :
         {ShowSaleInquiryForTodayForm, ShowSaleInquiryForPeriodForm, ShowSaleDeliveryInquiryForm}) {
        test::type(open(show), "OptionStore", "강남\n");
        EXPECT_EQ(test::column(*screen, "DBAdvGrid1", "STORE_NM"), QStringList{"강남역점"});
        test::choose(*screen, "OptionOpen", "폐점");
        screen->command(Tool::Refresh);
        EXPECT_EQ(test::column(*screen, "DBAdvGrid1", "STORE_NM"), QStringList{"강남점"});
    }
    EXPECT_EQ(test::gridOf(search(ShowSaleInquiryForDayDetailForm), "DBAdvGrid1").lineCount(), 0);
    EXPECT_EQ(line(search(ShowSaleInquiryForWeek2Form), "AdvStringGrid8", 0), "missing");
}

TEST_F(SalesInFebruary, WeekdaysTellWhatClosedStoresSold)
{
    test::asMaker("update directory.ecm_store_info set store_use = 'N' where store_idx = 'I24010200001'");
    auto& weekdays = static_cast<ReportScreen&>(search(ShowSaleInquiryForWeek2Form));
    weekdays.filters().find<StoreFilter>()->reset();
    weekdays.search();
    const QLabel& remark = *test::find<QLabel>(weekdays, "LabelTitle");
    EXPECT_EQ(remark.text(), "폐점 매장의 매출 30,000원은 포함되지 않았습니다.");
    weekdays.grab();
    EXPECT_GT(remark.y(), weekdays.filters().y()) << "the search button stays under the mouse";
}

TEST_F(SalesInFebruary, AStoreSeesItsTillsApart)
{
    test::become("STORE1");
    EXPECT_EQ(test::column(search(ShowSearchSaleForMonthPosForm), "DBAdvGrid1", "AMTSUM").mid(1, 2),
              QStringList({"20,000", "10,000"}));
}

TEST_F(SalesInFebruary, TheDaysOfTwoStoresStandSideBySide)
{
    auto& list = static_cast<ReportScreen&>(search(ShowSaleInquiryForPeriodForm));
    test::type(list, "OptionStore", "강남\n");
    const QPointer<Screen> other = &detailOf(list, 0), own = &detailOf(list, 1);
    own->findChild<PeriodFilter*>()->setPeriod({2012, 2, 6}, {2012, 2, 6});
    test::click(*own, "bsSkinButton2");
    EXPECT_EQ(test::column(*own, "DBAdvGrid2", "SAL_YMD"), QStringList{"2012-02-06"});
    EXPECT_EQ(other->findChild<PeriodFilter*>()->from(), QDate(2012, 2, 1));
    close();
    EXPECT_FALSE(own || other);
}

TEST_F(SalesInFebruary, AHundredStoresFillASheet)
{
    test::asMaker(R"(
        with store as (insert into directory.ecm_store_info (store_idx, brand_idx, store_nm, store_use)
                       select 'I12020100' || n, 'B24010200001', '같은점', 'Y' from generate_series(101, 200) n returning store_idx)
        insert into os_master (store_idx, sal_ymd, sal_seq, sal_amt) select store_idx, '20120201', 1, 10 from store)");
    auto& screen = static_cast<ReportScreen&>(search(ShowSaleInquiryForPeriod2Form));
    screen.filters().find<StoreFilter>()->reset();
    screen.search();
    const auto sheets = screen.grid().pages();
    ASSERT_EQ(sheets.size(), 2U);
    EXPECT_EQ(sheets[0]->model().columnCount(), 6 + 200);
    EXPECT_EQ(sheets[0]->model().footerText(5), "31,000");
    EXPECT_EQ(sheets[1]->model().columnCount(), 4 + 2);
    EXPECT_EQ(sheets[1]->lineCount(), 29);
}

TEST_F(SalesInFebruary, OpeningDatesOrderTheStoresAlsoAfterAColumnDid)
{
    test::asMaker(
        "update directory.ecm_store_info set shop_open_date = '19900101' where store_nm = '분당점'");
    auto& screen = static_cast<ReportScreen&>(search(ShowSaleInquiryForPeriodForm));
    test::type(screen, "OptionStore", "점\n");
    screen.grid().onSort("STORE_NM", Qt::AscendingOrder);
    ASSERT_NE(line(screen, "DBAdvGrid1", 0, {"STORE_NM"}), "분당점");
    test::click(screen, "cbFirstOpenShop");
    screen.search();
    EXPECT_EQ(line(screen, "DBAdvGrid1", 0, {"STORE_NM"}), "분당점");
}

TEST_F(SalesInFebruary, ATillThatIsGoneCanStillBeChosen)
{
    tenant().exec("update os_master set pos_no = '077' where sal_ymd = '20120203' and sal_seq = 2");
    auto& screen = static_cast<ReportScreen&>(search(ShowSearchSaleForDayForm));
    screen.filters().refillAfter("store");
    test::choose(screen, "CbPosNo", "077");
    screen.search();
    EXPECT_EQ(line(screen, "AdvStringGrid9", secondTotal, {"AMTSUM", "QTY"}), "10,000|1");
}

TEST_F(SalesInFebruary, APeriodHasAYearAtMostAndMayBeEmpty)
{
    auto& period = static_cast<ReportScreen&>(search(ShowSaleInquiryForPeriodForm, 20, 1));
    EXPECT_EQ(line(period, "DBAdvGrid1", 0, {"STORE_NM", "AMT"}), "강남점|");
    test::type(period, "OptionStore", "'%\\\n");
    EXPECT_EQ(period.grid().lineCount(), 0);
    period.filters().find<PeriodFilter>()->setPeriod({2024, 1, 1}, {2025, 1, 1});
    period.search();
    EXPECT_EQ(said(), QStringList{"조회기간은 최대 12개월 까지 가능합니다."});
}

TEST_F(SalesInFebruary, RoyaltiesAreAPercentageOfTheSales)
{
    Screen& royalty = search(ShowSaleInquiryForPeriod3Form);
    test::type(royalty, "OptionRoyaltyText", "3.5\n");
    EXPECT_EQ(line(royalty, "DBAdvGrid1", 0, {"ROYALTY_FEE"}), "1,050");
    test::type(royalty, "OptionRoyaltyText", "abc\n");
    EXPECT_EQ(said(), QStringList{"숫자만 입력해주세요."});

    test::type(royalty, "OptionRoyaltyText", "");
    test::type(royalty, "OptionStore", "강남\n");
    EXPECT_EQ(test::column(royalty, "DBAdvGrid1", "ROYALTY_FEE"), QStringList({"", "30,000"}));
}

TEST_F(SalesInFebruary, WorkbooksShowWhatTheScreensShow)
{
    const struct {
        void (*show)();
        const char *folder, *file;
        QStringList cells;
    } books[]{
        {ShowSaleInquiryForPeriod1Form,
         "Excel",
         "기간별_신용카드 매출 조회(2012-02-01~2012-02-29)",
         {"강남점", "20,500", "백업단말기", "17,000"}},
        {ShowSaleInquiryForMonthForm, "Excel", "월간 매출조회(2012년02월)", {"주간계", "매출: 37,000"}},
        {ShowSearchSaleForDayForm, "Excel", "일별매출(2012년 02월)", {"강남점 2012년 02월", "평균", "1,034"}},
        {ShowSaleInquiryForPeriod2Form, "Report", "월별매출2012_02", {"총판매금액", "강남점", "-7,000"}}};
    for (const auto& book : books) {
        search(book.show).command(Tool::Excel);
        said();
        const QString shown =
            test::shownCells(workFolder(book.folder) + '/' + book.file + ".xlsx").join('\n');
        for (const QString& cell : book.cells)
            EXPECT_TRUE(shown.contains(cell)) << book.file << ": " << cell.toStdString();
    }
}

// As they open, with the sales of the demo chain.
class SalesWindows : public test::OneScreen<> {
  protected:
    SalesWindows() : OneScreen("HEAD", {}, &test::sharedDemo) {}
    ~SalesWindows() override { EXPECT_EQ(messages.texts, QStringList()); }
};

TEST_F(SalesWindows, FiguresOfTillsStaffAndTablesNeedAStore)
{
    for (const auto show : {ShowSaleSearchPosForm, ShowSaleOrdEmpForm, ShowSaleInquiryForTableForm})
        open(show).command(Tool::Refresh);
    EXPECT_EQ(said(), "매장을 선택하세요.|매장을 선택하세요.|매장을 선택하세요.");
}

TEST_F(SalesWindows, FormsHaveTheirLabelsBeforeASearch)
{
    EXPECT_EQ(test::column(open(ShowSaleSearchPosForm), "AdvStringGrid6", "LABEL").join(' '),
              "총매출 매출합계 순매출 부가세 현금 카드 외상 외상수금 예약금 선수금 상품권 상품권환불 할인 "
              "포인트할인 "
              "봉사료 서비스 매출취소 예치금 프로모션할인");
    EXPECT_EQ(test::column(open(ShowSaleInquiryForComparisonPeriodForm), "AdvStringGrid6", "LABEL").join(' '),
              "총매출 매출합계 순매출 부가세 현금 카드 외상 외상수금 예약금 선수금 상품권 상품권환불 객수 "
              "객단가 할인 "
              "포인트할인 봉사료 현금비율 카드비율 상품권비율 외상비율 서비스 매출취소 예치금 프로모션할인");
    EXPECT_EQ(test::gridOf(open(ShowSaleInquiryForStoreMonthForm), "AdvStringGrid8").model().columnCount(),
              14);
    test::choose(open(ShowSaleInquiryForPeriod2Form), "OptionMonth", "04");
    EXPECT_EQ(test::cell(*screen, "AdvGridWorkbook1", 29, "NO"), "30");
    EXPECT_EQ(test::cell(*screen, "AdvGridWorkbook1", 29, "VALUE@1"), "0");
}

TEST_F(SalesWindows, ThePeriodComparedIsThatOfAWeekAgo)
{
    const QDate today = QDate::currentDate();
    open(ShowSaleInquiryForComparisonPeriodForm);
    for (const char* end : {"OptionStartDate1", "OptionEndDate1"})
        EXPECT_EQ(test::find<QDateEdit>(*screen, end)->date(), today.addDays(-7)) << end;
}

TEST_F(SalesWindows, ButtonsChooseYesterdayTodayAndTheWeek)
{
    const QDate today = QDate::currentDate();
    open(ShowSaleInquiryForPeriodForm);
    for (const auto& [button, first, last] :
         {std::tuple("bsSkinButton1", -1, -1), {"bsSkinButton2", 0, 0}, {"bsSkinButton3", -7, 0}}) {
        test::click(*screen, button);
        const auto* period = screen->findChild<PeriodFilter*>();
        EXPECT_EQ(std::pair(period->from(), period->to()),
                  std::pair(today.addDays(first), today.addDays(last)));
    }
}

TEST_F(SalesWindows, ARankingBeginsWithFiveStores)
{
    for (const char* count : {"CbTopRow", "CbDownRow"})
        EXPECT_EQ(test::find<QComboBox>(open(ShowSearchSaleForTopForm), count)->currentText(), "5");
}

TEST_F(SalesWindows, AnEmptyListIsNotExported)
{
    open(ShowSaleOrdEmpBillForm).command(Tool::Excel);
    EXPECT_EQ(said(), "엑셀전환 할 자료가 없습니다.");
}

TEST_F(SalesWindows, AWindowThatStayedOpenOverNewYearOffersTheNewOne)
{
    const QString now = QDate::currentDate().toString("yyyy");
    for (const auto show : {ShowSearchSaleForMonthForm, ShowSearchSaleForDayForm}) {
        Screen& screen = open(show);
        auto* years = test::find<QComboBox>(screen, "OptionYear");
        const int place = years->findText(now);
        years->removeItem(place);
        screen.findChild<MonthFilter*>()->reset();
        EXPECT_EQ(years->currentText(), now);
        EXPECT_EQ(years->currentIndex(), place);
    }
}

} // namespace
