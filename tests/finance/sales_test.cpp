#include "march.h"

#include "common/rooms.h"
#include "platform/folders.h"
#include "platform/office/package.h"
#include "platform/office/reader.h"
#include "support/captions.h"
#include "support/file_server.h"
#include "support/narrowing.h"

#include <QFile>
#include <QRegularExpression>

static const char* const sheet = "AdvStringGrid4";

TEST_F(March, TrendTakesARefundOffItsOwnMonth)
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

    test::type(screen, "OptionStore", "분당");
    command(Tool::Refresh);
    EXPECT_EQ(test::captioned(screen, sheet, 2).section('|', 0, 1), "월 3월|분당점 총 매출 0원");

    // After a December with nothing but a refund
    test::asMaker("update os_pay set bigo = '20121207' where bigo = '20120307'");
    search(ShowStoreOperationReportForm, {2013, 1, 1});
    EXPECT_EQ(line(screen, sheet, 0),
              "1월|0원|0원|29,000원|100.0%|935원|100.0%|0원|0원|29,000원|100.0%|187원|100.0%");
}

TEST_F(March, PartsOfTheDayGoByTheOpeningHour)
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
}

TEST_F(March, WeekdaysHoursAndClasses)
{
    const Screen& days = search(ShowStoreDayOperationReportForm);
    EXPECT_EQ(test::captioned(days, sheet, 0),
              "요일 월|강남점 2,000원|전체 가맹점 평균 1,200원|요일 분류별 평일|강남점 213원|전체 가맹점 "
              "평균 203원|전체 가맹점 평균 대비 금액 10원|전체 가맹점 평균 대비 % 5.0%");
    EXPECT_EQ(line(days, sheet, 1), "화|-935원|-187원|||||");
    EXPECT_EQ(line(days, sheet, 5), "토|1,000원|200원|주말|500원|100원|400원|400.0%");
    EXPECT_EQ(line(days, sheet, 6), "공휴일|0원|0원|||||");

    const Screen& hours = search(ShowStoreTimeOperationReportForm);
    EXPECT_EQ(line(hours, sheet, 0), "07|0원|0%|0%|점심(7~13)|96.875%|32.979%|63.896%|양호");
    EXPECT_EQ(test::captioned(hours, sheet, 7),
              "시간 14|강남점 금액 -29,000원|강남점 비율 -45.31%|전체 가맹점 평균 -15.43%|시간 분류 별 "
              "오후(14~17)|강남점 -45.313%|전체 가맹점 평균 -15.426%|전체 가맹점 평균 대비 % -29.887%|전체 "
              "가맹점 평균 대비 평가 부족");

    // Goods that the store no longer has, and a class that is out of use
    test::asMaker(R"(
        insert into pi_1 (store_idx, prod_l1_cd, prod_l1_nm, use_yn) values ('I24010200001', '4009', '옛 메뉴', 'N');
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, amt)
        values ('I24010200001', '20120305', 1, 3, '004999', '4000', 300), ('I24010200001', '20120305', 1, 4, '004000', '4009', 300))");
    const Screen& classes = search(ShowStoreMenuOperationReportForm);
    EXPECT_EQ(test::captioned(classes, sheet, 0),
              "메뉴 분류별 면|강남점 금액 33,000원|강남점 비율 51.56%|전체 가맹점 비율 70.74%|전체 가맹점 "
              "평균 대비 비율 -19.18%|전체 가맹점 평균 대비 평가 부족");
    EXPECT_EQ(line(classes, sheet, 1), "밥|31,000원|48.44%|16.49%|31.95%|양호");
    EXPECT_EQ(test::gridOf(classes, sheet).lineCount(), 2);
}

TEST_F(March, AMonthWithoutSalesFailsNothingButAStoreMustBeChosen)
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

TEST_F(MarchAtStore, GoesByTheNameOfItsTills)
{
    test::asMaker("update ss_master set aff_nm = '역삼|본점' where store_idx = 'I24010200001'");
    const grid::Model& model = test::gridOf(search(ShowStoreOperationReportForm), sheet).model();
    EXPECT_EQ(model.columns()[1].caption, "역삼/본점|총 매출");
}

TEST_F(March, DailyAveragesDivideByClosedDays)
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

    test::asMaker("delete from os_master where sal_ymd like '201203%' and store_idx = 'I24010200001'");
    search(ShowSaleInquiryForStoreMonthAverageForm);
    EXPECT_EQ(line(screen, "AdvStringGrid8", 0).section('|', 37), "34,000|17,000|0|0");

    test::expectNarrowing(
        dynamic_cast<ReportScreen&>(search(ShowSaleInquiryForStoreMonthAverageForm, {2012, 3, 10}, "")),
        {{"OptionOpen", "폐점", "STORE_NM", {"일산점"}},
         {"OptionMngNM", "정유진", "STORE_NM", {"강남점", "강남역점", "수원시청점"}}});
    test::choose(screen, "OptionMngNM", "정유진");
    search(ShowSaleInquiryForStoreMonthAverageForm);
    EXPECT_EQ(said(), "매장선택 또는 담당자 선택 한가지만 가능합니다.");
}

static QString analysisPath(const QString& month = "201203")
{
    return workFolder("Excel") + "/운영분석_보고서_" + month + "_강남점.xlsx";
}

// The named cells of an analysis, joined by "|".
static QString analysisCells(const QString& names, const QString& path = analysisPath())
{
    const office::Table table = office::readWorkbook(path).first();
    QStringList cells;
    for (const QString& name : names.split(' '))
        cells += table.cell(name.mid(1).toInt() - 1, name[0].unicode() - 'A');
    return cells.join('|');
}

// The charts with their titles and the cells of their values.
static QString analysisCharts()
{
    static const QRegularExpression found("<a:t>([^<]+)|<c:val>.*?!([^<]+)");
    office::Package book(analysisPath());
    QString charts;
    for (int no = 1; no <= 6; ++no) {
        const QString xml = book.open(QString("xl/charts/chart%1.xml").arg(no))->readAll();
        for (const QRegularExpressionMatch& match : found.globalMatch(xml))
            charts +=
                match.captured(1).isEmpty() ? ' ' + match.captured(2).remove('$') : '|' + match.captured(1);
    }
    return charts;
}

TEST_F(March, AnalysisFillsTheTemplate)
{
    Screen& screen = search(ShowSorrelForm);
    EXPECT_EQ(screen.windowTitle(), "운영분석보고서");
    screen.command(Tool::Excel);
    EXPECT_EQ(analysisCells("B9 C81 D81 I81 J81 D149 F149 G149 I149 B150 B151 D173 G173 D204 F204"),
              "운영분석 보고서|매장 매출|매장 일 평균|가맹점 평균|가맹점 일 평균|매장 매출|매장 일 평균|"
              "가맹점 평균|가맹점 일 평균|총 매출|09~13시|총 매출|09~13시|분류 4000|분류 4004");
    EXPECT_EQ(analysisCells("B215 B221 B228 B244 C214 E214 C227 F227 C250 E250 G250"),
              "월요일|일요일|7시|23시|매장 매출|가맹점 평균|매장 매출|가맹점 평균 비율|매장 매출|매장 "
              "비율|가맹점 평균 비율");
    EXPECT_EQ(analysisCells("B65 B147 B172 B203 B213 B226 B249"),
              "1. 월별 매출 추이|2. 전체 가맹점 대비 매출|3. 매출 순위|4. 메뉴 분류 별 순위|5. 요일 별 "
              "매출|6. 시간 별 매출|7. 메뉴 분류 별 매출 구성");
    EXPECT_EQ(analysisCells("C13 B17 C83 D83 I83 C84 I84 C85 I85 D150 F150 G150 I150"),
              "강남점|03월|29000|1000|7250|64000|47000|0|0|64000|2064.5161|47000|1516.129");
    EXPECT_EQ(analysisCells("D151 F151 G151 I151 D152 G152 D153 G153"),
              "62000|2000|15500|500|-30000|0|31000|263925");
    EXPECT_EQ(analysisCells("B154 D154 G154 I154 B155 F155 D156"), "면|33000|40500|1306.4516|밥|1000|");
    EXPECT_EQ(analysisCells("D174 G174 J174 M174 D205 F205 H205"), "2위/4|1위/4||2위/4|2위/4||1위/4");
    EXPECT_EQ(analysisCells("C215 E215 C217 C220 C228 F228 C234 F234 F240"),
              "62000|46500|-29000|31000|0|0.00%|62000|32.98%|82.45%");
    EXPECT_EQ(analysisCells("C251 E251 G251 B252 B253 C253 E253 G253"),
              "33000|51.56%|86.17%|밥|와인|0|0.00%|12.77%");

    EXPECT_EQ(analysisCharts(),
              "|월별 매출 C82:C93 I82:I93|시간대 별 D151:D153 G151:G153|메뉴 분류 별 D154:D158 G154:G158"
              "|요일 별 C215:C221 E215:E221|시간 별 C228:C244|메뉴 분류 별 C251:C258");

    const QDate today = QDate::currentDate();
    auto& month = *screen.findChild<MonthFilter*>();
    month.setMonth({2012, today.month() % 12 + 1, 1});
    screen.hide();
    screen.show();
    EXPECT_EQ(month.text(), today.toString("2012MM"));
}

// On the demo's own bills, with their discounts, split payments and refunds.
TEST_F(March, TrendAveragesAndAnalysisAgreeWithTheBills)
{
    const db::Rows months = tenant().query(R"(
        select left(day, 6) as month, sum(sign * net) as net
        from (select *, sal_amt - coalesce(menu_dc, 0) - coalesce(code_dc, 0) - coalesce(point_dc, 0) as net from os_master
              where store_idx = 'I24010200001' and coalesce(clr_cd, '') <> '04') m
        cross join lateral (select m.sal_ymd, 1
                            union
                            select p.bigo, -1 from os_pay p
                            where (p.store_idx, p.sal_ymd, p.sal_seq) = (m.store_idx, m.sal_ymd, m.sal_seq)
                              and cancel_yn = 'N' and allpay_yn = 'B') c (day, sign)
        group by 1 having sum(sign * net) > 0 order by 1 desc limit 2)");
    ASSERT_EQ(months.size(), 2);
    for (const db::Row& row : months) {
        const QString month = row.text("month"), net = row.decimal("net").rounded(0).toString();
        const QDate day = QDate::fromString(month, "yyyyMM");
        const Screen& trend = search(ShowStoreOperationReportForm, day);
        EXPECT_EQ(test::cell(trend, sheet, day.month() - 1, "AMT_STORE").remove(','), net + "원");
        const Screen& averages = search(ShowSaleInquiryForStoreMonthAverageForm, day);
        EXPECT_EQ(test::cell(averages, "AdvStringGrid8", 0, "AMT_" + month.right(2).toUtf8()).remove(','),
                  net);
        search(ShowSorrelForm, day).command(Tool::Excel);
        EXPECT_EQ(analysisCells("D150", analysisPath(month)), net);
        close();
    }
}

TEST_F(March, AFailedAnalysisLeavesTheOlderFile)
{
    Screen& screen = search(ShowSorrelForm);
    const QString form = workFolder("Excel") + "/운영분석_보고서.xlsx";
    test::writeFile(analysisPath(), "older");
    test::writeFile(form, "the installation's own, damaged");
    screen.command(Tool::Excel);
    QFile::remove(form);
    EXPECT_EQ(said(), analysisPath() + "이 이미 존재합니다. 겹쳐쓰시겠습니까?|엑셀변환 오류.");

    test::asMaker("update directory.ecm_store_info set store_use = 'N'");
    screen.command(Tool::Excel);
    EXPECT_EQ(said(), "데이터 조회에 실패하였습니다.");
    EXPECT_EQ(test::readFile(analysisPath()), "older");
}

class MarchInScope : public March {
  protected:
    MarchInScope() : March("HEADSTORE") {}
};

TEST_F(MarchInScope, OtherStoresStayHiddenButCountForTheBrand)
{
    const Screen& trend = search(ShowStoreOperationReportForm);
    EXPECT_EQ(test::cell(trend, sheet, 2, "AMT_STORE"), "0원");
    EXPECT_EQ(test::cell(trend, sheet, 2, "AMT_BRAND"), "188,000원");

    EXPECT_EQ(test::column(search(ShowSaleWithDrawForm, {2012, 3, 10}, ""), "DBAdvGrid1", "STORE_NM"),
              QStringList{"강남역점"});
    EXPECT_EQ(test::cell(search(ShowProfitAndLossMonthlyForm, {2012, 3, 10}, ""), "AdvStringGrid1", 0,
                         "CURR_MEACHUL"),
              "124,000원");
    search(ShowSorrelForm).command(Tool::Excel);
    EXPECT_EQ(analysisCells("C84 I84 D151 D174"), "0|47000|0|");

    EXPECT_EQ(test::column(search(ShowBusinessProfitsForm, {2012, 3, 1}, ""), "AdvStringGrid1", "STORE_NM"),
              QStringList({"강남역점", "분당점"}));

    messages.texts.clear();
    test::click(search(ShowProfitAndLossDailyForm), "BtnSave");
    EXPECT_EQ(said(), "매장을 먼저 선택해주십시오.|조회를 먼저 해야 합니다.");
}
