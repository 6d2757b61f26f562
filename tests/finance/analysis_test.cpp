#include "finance/analysis_template.h"
#include "march.h"
#include "platform/office/package.h"
#include "platform/office/reader.h"
#include "support/file_server.h"

#include <csignal>
#include <QFile>
#include <QRegularExpression>
#include <sys/resource.h>

static const char* const sheet = "AdvStringGrid4";

// The workbook that analyses a store's month.
static QString analysisPath(const QString& month = "201203")
{
    return workFolder("Excel") + "/운영분석_보고서_" + month + "_강남점.xlsx";
}

// The named cells of an analysis, each behind its name.
static QString analysisCells(const QString& names, const QString& path = analysisPath())
{
    const office::Table table = office::readWorkbook(path).first();
    QStringList cells;
    for (const QString& name : names.split(' '))
        cells += name + ' ' + table.cell(name.mid(1).toInt() - 1, name[0].unicode() - 'A');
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

TEST_F(StoreReports, AnalysisFillsTheTemplate)
{
    Screen& screen = search(ShowSorrelForm);
    EXPECT_EQ(screen.windowTitle(), "운영분석보고서");
    screen.command(Tool::Excel);
    EXPECT_EQ(analysisCells("B9 C81 D81 I81 J81 D149 F149 G149 I149 B150 B151 D173 G173 D204 F204"),
              "B9 운영분석 보고서|C81 매장 매출|D81 매장 일 평균|I81 가맹점 평균|J81 가맹점 일 평균|D149 "
              "매장 매출|F149 매장 일 평균|G149 가맹점 평균|I149 가맹점 일 평균|B150 총 매출|B151 "
              "09~13시|D173 총 매출|G173 09~13시|D204 분류 4000|F204 분류 4004");
    EXPECT_EQ(analysisCells("B215 B221 B228 B244 C214 E214 C227 F227 C250 E250 G250"),
              "B215 월요일|B221 일요일|B228 7시|B244 23시|C214 매장 매출|E214 가맹점 평균|C227 매장 "
              "매출|F227 가맹점 평균 비율|C250 매장 매출|E250 매장 비율|G250 가맹점 평균 비율");
    EXPECT_EQ(analysisCells("B65 B147 B172 B203 B213 B226 B249"),
              "B65 1. 월별 매출 추이|B147 2. 전체 가맹점 대비 매출|B172 3. 매출 순위|B203 4. 메뉴 분류 별 "
              "순위|B213 5. 요일 별 매출|B226 6. 시간 별 매출|B249 7. 메뉴 분류 별 매출 구성");
    EXPECT_EQ(analysisCells("C13 B17 C83 D83 I83 C84 I84 C85 I85 D150 F150 G150 I150"),
              "C13 강남점|B17 03월|C83 29000|D83 1000|I83 7250|C84 64000|I84 47000|C85 0|I85 0|D150 "
              "64000|F150 2064.5161|G150 47000|I150 1516.129");
    EXPECT_EQ(analysisCells("D151 F151 G151 I151 D152 G152 D153 G153"),
              "D151 62000|F151 2000|G151 15500|I151 500|D152 -30000|G152 0|D153 31000|G153 263925");
    EXPECT_EQ(analysisCells("B154 D154 G154 I154 B155 F155 D156"),
              "B154 면|D154 33000|G154 40500|I154 1306.4516|B155 밥|F155 1000|D156 ");
    EXPECT_EQ(analysisCells("D174 G174 J174 M174 D205 F205 H205"),
              "D174 2위/4|G174 1위/4|J174 |M174 2위/4|D205 2위/4|F205 |H205 1위/4");
    EXPECT_EQ(
        analysisCells("C215 E215 C217 C220 C228 F228 C234 F234 F240"),
        "C215 62000|E215 46500|C217 -29000|C220 31000|C228 0|F228 0.00%|C234 62000|F234 32.98%|F240 82.45%");
    EXPECT_EQ(analysisCells("C251 E251 G251 B252 B253 C253 E253 G253"),
              "C251 33000|E251 51.56%|G251 86.17%|B252 밥|B253 와인|C253 0|E253 0.00%|G253 12.77%");
}

TEST_F(StoreReports, AnalysisDrawsItsCharts)
{
    search(ShowSorrelForm).command(Tool::Excel);
    EXPECT_EQ(analysisCharts(),
              "|월별 매출 C82:C93 I82:I93|시간대 별 D151:D153 G151:G153|메뉴 분류 별 D154:D158 G154:G158"
              "|요일 별 C215:C221 E215:E221|시간 별 C228:C244|메뉴 분류 별 C251:C258");
}

TEST_F(StoreReports, AnalysisReturnsToTodaysMonthWhenItIsShownAgain)
{
    Screen& screen = search(ShowSorrelForm);
    const QDate today = QDate::currentDate();
    auto& month = *screen.findChild<MonthFilter*>();
    month.setMonth({2012, today.month() % 12 + 1, 1});
    screen.hide();
    screen.show();
    EXPECT_EQ(month.text(), today.toString("2012MM"));
}

// On the demo's own bills, with their discounts, split payments and refunds.
TEST_F(StoreReports, TrendAveragesAndAnalysisAgreeWithTheBills)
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
        EXPECT_EQ(analysisCells("D150", analysisPath(month)), "D150 " + net);
        close();
    }
}

TEST_F(StoreReports, AFailedAnalysisLeavesTheOlderFile)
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

// It would stay for good. The disk has room for the form, and none for what the library writes before.
TEST(AnalysisForm, IsWholeOrMissing)
{
    const QString form = workFolder("Excel") + "/운영분석_보고서.xlsx";
    QFile::remove(form);
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    const auto before = std::signal(SIGXFSZ, SIG_IGN);
    const rlimit small{20'000, limit.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    EXPECT_THROW(finance::analysisTemplate(), office::Error);
    setrlimit(RLIMIT_FSIZE, &limit);
    std::signal(SIGXFSZ, before);
    EXPECT_FALSE(QFile::exists(form));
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
    EXPECT_EQ(analysisCells("C84 I84 D151 D174"), "C84 0|I84 47000|D151 0|D174 ");

    EXPECT_EQ(test::column(search(ShowBusinessProfitsForm, {2012, 3, 1}, ""), "AdvStringGrid1", "STORE_NM"),
              QStringList({"강남역점", "분당점"}));
}

TEST_F(MarchInScope, NothingIsSavedForOtherStores)
{
    test::click(search(ShowProfitAndLossDailyForm), "BtnSave");
    EXPECT_EQ(said(), "매장을 먼저 선택해주십시오.|조회를 먼저 해야 합니다.");
}
