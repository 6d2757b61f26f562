#include "common/rooms.h"
#include "march.h"
#include "support/captions.h"
#include "support/narrowing.h"

#include <QFile>
#include <QLabel>

static const char* const sheet = "AdvStringGrid4";

TEST_F(StoreReports, TrendTakesARefundOffTheMonthInWhichItWasMade)
{
    const Screen& screen = search(ShowStoreOperationReportForm);
    EXPECT_EQ(line(screen, sheet, 1),
              "2월|29,000원|1,000원|29,000원||1,000원||29,000원|200원|29,000원||200원|");
    EXPECT_EQ(test::captioned(screen, sheet, 2),
              "월 3월|강남점 총 매출 64,000원|강남점 일 평균 매출 2,065원|전월 대비 총 매출 35,000원|전월 "
              "대비 (%) 120.7%|전월 대비 일 평균 매출 1,065원|전월 대비 (%) 106.5%|전체 가맹점 평균 총 매출 "
              "188,000원|전체 가맹점 평균 일 평균 매출  1,213원|전월 대비 총매출 159,000원|전월 대비 (%) "
              "548.3%|전월 대비 일 평균 매출 1,013원|전월 대비 (%) 506.5%");
    EXPECT_EQ(line(screen, sheet, 3), "4월|0원|0원|||||0원|0원||||");
}

TEST_F(StoreReports, TrendIsThatOfAStoreNamedByAPart)
{
    const Screen& screen = search(ShowStoreOperationReportForm);
    test::type(screen, "OptionStore", "분당");
    command(Tool::Refresh);
    EXPECT_EQ(test::captioned(screen, sheet, 2).section('|', 0, 1), "월 3월|분당점 총 매출 0원");
}

TEST_F(StoreReports, TrendComparesJanuaryWithTheDecemberBefore)
{
    // Which had nothing but a refund.
    test::asMaker("update os_pay set bigo = '20121207' where bigo = '20120307'");
    const Screen& screen = search(ShowStoreOperationReportForm, {2013, 1, 1});
    EXPECT_EQ(test::captioned(screen, sheet, 0),
              "월 1월|강남점 총 매출 0원|강남점 일 평균 매출 0원|전월 대비 총 매출 29,000원|전월 대비 (%) "
              "100.0%|전월 대비 일 평균 매출 935원|전월 대비 (%) 100.0%|전체 가맹점 평균 총 매출 0원|전체 "
              "가맹점 평균 일 평균 매출  0원|전월 대비 총매출 29,000원|전월 대비 (%) 100.0%|전월 대비 일 "
              "평균 매출 187원|전월 대비 (%) 100.0%");
}

TEST_F(StoreReports, PartsOfTheDayGoByTheOpeningHour)
{
    const Screen& screen = search(ShowStoreSebuOperationReportForm);
    EXPECT_EQ(line(screen, sheet, 0),
              "총 매출||33,000 원|1,065 원|157,000 원|5,065 원|-124,000 원|-79.0%|-4,000 원|-79.0%");
    EXPECT_EQ(line(screen, sheet, 1),
              "시간대 별|점심(7~13)|33,000 원|1,065 원|33,000 원|1,065 원|0 원|0.0 %|0 원|100.0 %");
    EXPECT_EQ(line(screen, sheet, 2), "|오후(14~17)|0 원|0 원|0 원|0 원|0 원||0 원|");
    EXPECT_EQ(test::captioned(screen, sheet, 4),
              " 메뉴 분류| 면|강남점 월 33,000 원|강남점 일 1,065 원|전체 가맹점 평균 월 26,600 원|전체 "
              "가맹점 평균 일 858 원|전체 가맹점 매출 대비 월 6,400 원|전체 가맹점 매출 대비 (%) 24.0 %|전체 "
              "가맹점 매출 대비 일 207 원|전체 가맹점 매출 대비 일(%) 24.0 %");
    EXPECT_EQ(test::gridOf(screen, sheet).lineCount(), 6);
    EXPECT_EQ(test::gridOf(screen, sheet).table().rowSpan(1, 0), 3);
    EXPECT_EQ(test::gridOf(screen, sheet).table().columnSpan(0, 0), 2);
    EXPECT_EQ(test::find<QLabel>(screen, "LabelTitle")->text(),
              "00~06시 매출 31,000원은 포함되지 않았습니다.");
}

TEST_F(StoreReports, WeekdaysAreComparedWithTheBrandByWorkdaysAndWeekend)
{
    const Screen& days = search(ShowStoreDayOperationReportForm);
    EXPECT_EQ(test::captioned(days, sheet, 0),
              "요일 월|강남점 2,000원|전체 가맹점 평균 1,200원|요일 분류별 평일|강남점 213원|전체 가맹점 "
              "평균 203원|전체 가맹점 평균 대비 금액 10원|전체 가맹점 평균 대비 % 5.0%");
    EXPECT_EQ(line(days, sheet, 1), "화|-935원|-187원|||||");
    EXPECT_EQ(line(days, sheet, 5), "토|1,000원|200원|주말|500원|100원|400원|400.0%");
    EXPECT_EQ(line(days, sheet, 6), "공휴일|0원|0원|||||");
}

TEST_F(StoreReports, HoursAreRatedAgainstTheBrand)
{
    const Screen& hours = search(ShowStoreTimeOperationReportForm);
    EXPECT_EQ(line(hours, sheet, 0), "07|0원|0%|0%|점심(7~13)|96.875%|32.979%|63.896%|양호");
    EXPECT_EQ(test::captioned(hours, sheet, 7),
              "시간 14|강남점 금액 -29,000원|강남점 비율 -45.31%|전체 가맹점 평균 -15.43%|시간 분류 별 "
              "오후(14~17)|강남점 -45.313%|전체 가맹점 평균 -15.426%|전체 가맹점 평균 대비 % -29.887%|전체 "
              "가맹점 평균 대비 평가 부족");
}

TEST_F(StoreReports, ClassesAreThoseOfGoodsThatTheStoreHasInUseOrStopped)
{
    test::asMaker(R"(
        insert into pi_1 (store_idx, prod_l1_cd, prod_l1_nm, use_yn) values ('I24010200001', '4009', '옛 메뉴', 'N');
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, amt)
        values ('I24010200001', '20120305', 1, 3, '004999', '4000', 300), ('I24010200001', '20120305', 1, 4, '004000', '4009', 300))");
    const Screen& classes = search(ShowStoreMenuOperationReportForm);
    EXPECT_EQ(test::captioned(classes, sheet, 0),
              "메뉴 분류별 면|강남점 금액 33,000원|강남점 비율 51.32%|전체 가맹점 비율 70.63%|전체 가맹점 "
              "평균 대비 비율 -19.31%|전체 가맹점 평균 대비 평가 부족");
    EXPECT_EQ(line(classes, sheet, 1), "밥|31,000원|48.21%|16.46%|31.75%|양호");
    EXPECT_EQ(test::column(classes, sheet, "prod_nm"), QStringList({"면", "밥", "옛 메뉴"}));
}

TEST_F(StoreReports, AMonthWithoutSalesFailsNothingButAStoreMustBeChosen)
{
    struct Case {
        const char *item, *title, *file;
        int lines;
    };
    const Case cases[]{{"N66", "월별 매출 추이", "월별 매출 추이(매장운영보고서)_강남점201106", 12},
                       {"N67", "전체 가맹점 대비 매출", "전체 가맹점 대비 매출(매장운영보고서)201106", 4},
                       {"N68", "요일 별 매출 분석", "요일별 매출 분석(매장운영보고서)201106", 7},
                       {"N69", "시간 별 매출 분석", "시간별 매출 분석(매장운영보고서)201106", 17},
                       {"N70", "메뉴 별 매출 분석", "메뉴별 매출 분석(매장운영보고서)201106", 0}};
    for (const auto& [item, title, file, lines] : cases) {
        const auto show = room::windowOf(item);
        search(show, {2011, 6, 1}, "");
        EXPECT_EQ(said(), "매장을 먼저 선택해주십시오.");
        search(show, {2011, 6, 1});
        EXPECT_EQ(test::gridOf(*screen, sheet).lineCount(), lines);
        EXPECT_EQ(said() + screen->windowTitle(), title);
        screen->command(Tool::Excel);
        EXPECT_TRUE(QFile::exists(workFolder("Excel") + '/' + file + ".xlsx")) << file;
        said();
    }
    search(room::windowOf("MENU_SORREL"), {2011, 6, 1}, "").command(Tool::Excel);
    EXPECT_EQ(said(), "매장을 먼저 선택해주십시오.");
}

TEST_F(MarchAtStore, ReportsCallTheStoreAsItsTillsDo)
{
    test::asMaker("update ss_master set aff_nm = '역삼|본점' where store_idx = 'I24010200001'");
    const grid::Model& model = test::gridOf(search(ShowStoreOperationReportForm), sheet).model();
    EXPECT_EQ(model.columns()[1].caption, "역삼/본점|총 매출");
}

TEST_F(StoreReports, DailyAveragesDivideByClosedDays)
{
    const Screen& screen = search(room::windowOf("MENU_SaleInMonthAverage"));
    const QString cells = test::captioned(screen, "AdvStringGrid8", 0);
    EXPECT_EQ(cells.section('|', 4, 9), "02월 매출합계 29,000|02월 영업일 0|02월 일 평균 0|03월 매출합계 "
                                        "64,000|03월 영업일 2|03월 일 평균 32,000");
    EXPECT_EQ(cells.section('|', 37),
              "합계 매출합계 98,000|합계 월평균 32,667|합계 총 영업일 2|합계 일 평균 49,000");
    const grid::Model& model = test::gridOf(screen, "AdvStringGrid8").model();
    for (int column = 1; column < model.columnCount(); ++column)
        EXPECT_EQ(model.footerText(column), model.text(0, column)) << column; // of the only store
}

TEST_F(StoreReports, MonthlyAveragesLeaveOutMonthsWithMoreRefundsThanSales)
{
    test::asMaker("delete from os_master where sal_ymd like '201203%' and store_idx = 'I24010200001'");
    const Screen& screen = search(ShowSaleInquiryForStoreMonthAverageForm);
    EXPECT_EQ(line(screen, "AdvStringGrid8", 0).section('|', 37), "34,000|17,000|0|0");
}

TEST_F(StoreReports, AveragesAreNarrowedByOpeningAndSupervisor)
{
    test::expectNarrowing(
        dynamic_cast<ReportScreen&>(search(ShowSaleInquiryForStoreMonthAverageForm, {2012, 3, 10}, "")),
        {{"OptionOpen", "폐점", "STORE_NM", {"일산점"}},
         {"OptionMngNM", "정유진", "STORE_NM", {"강남점", "강남역점", "수원시청점"}}});
}

TEST_F(StoreReports, AveragesAreThoseOfAStoreOrASupervisor)
{
    const Screen& screen = search(ShowSaleInquiryForStoreMonthAverageForm, {2012, 3, 10}, "");
    test::choose(screen, "OptionMngNM", "정유진");
    search(ShowSaleInquiryForStoreMonthAverageForm);
    EXPECT_EQ(said(), "매장선택 또는 담당자 선택 한가지만 가능합니다.");
}
