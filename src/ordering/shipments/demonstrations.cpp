// Three analyses that only show what such screens could look like. The menu never offers them.
#include "ordering/shipments/words.h"

using namespace ordering::shipments;

namespace {

// One store is analysed: a search without one opens the picker.
Report demonstration(const char* name, const QString& title, const MakeFilter& period,
                     const QList<List>& lists)
{
    const auto hasStore = [](ReportScreen& screen) {
        auto* store = screen.filters().find<StoreFilter>();
        return store->namesStore() || store->pick();
    };
    return {.name = name,
            .title = title,
            .filters = {filter::brand(), filter::oneStore({}), period},
            .lists = lists,
            .tools = Tool::Refresh,
            .check = hasStore,
            .refusesStores = true};
}

MakeFilter thisMonth()
{
    return filter::period({.label = "기간 조회",
                           .fromObject = "EditStartDate",
                           .toObject = "EditEndDate",
                           .firstDay = 1 - QDate::currentDate().day()});
}

// Figures drawn by lot for the months from March to March.
List sampleMonths(const char* name, const QString& tab, const QString& title, const Columns& figures,
                  Chart chart)
{
    chart.label = "MONTH";
    return {.name = name,
            .title = title,
            .columns = Columns{{"MONTH", "월", Centre.wide(50)}} + figures,
            .statement = R"(
                select (place + 2) % 12 + 1 || '월' as month, 4500000 + floor(random() * 1000000) as sales,
                       3500000 + floor(random() * 1000000) as purchases, 18 + floor(random() * 7) as usage,
                       18 + floor(random() * 7) as standard, 1000000 + floor(random() * 11000000) as amount
                from generate_series(0, 12) place order by place)",
            .fixedOrder = true,
            .tab = tab,
            .charts = {chart}};
}

// A line of zeroes under each caption; the one at `rate` is a percentage.
List zeroes(const char* name, const QString& tab, int band, const QString& title, const QStringList& captions,
            int rate = -1)
{
    Columns columns;
    for (const QString& caption : captions)
        columns += Column(columns.size() == rate ? "RATE" : "ZERO", caption, Centre);
    return {.name = name,
            .title = title,
            .columns = columns,
            .statement = "select 0 as zero, '0%' as rate",
            .fixedOrder = true,
            .tab = tab,
            .band = band};
}

} // namespace

void ShowAnalysisForMenuForm()
{
    const List goods{
        .name = "DBAdvGrid1",
        .title = "상품 목록",
        .columns = {{"PROD_L1_NM", "분류명"},
                    {"PROD_NM", "상품명"},
                    {"SAL_TOT_AMT", "단가", Money, Sum},
                    {"WONGA", "원가", Money, Sum},
                    {"COST_MARGIN", "마진", Money, Sum},
                    {"SAL_QTY", "매출수량", grid::Quantity, Sum},
                    {"SAL_TOT_SUM", "총매출액", Money, Sum},
                    {"OCCUPANCY_RATE", "점유율", grid::Quantity, Sum},
                    {"MARGIN", "메뉴별 순익", Money, Sum},
                    {"GRADE", "등급", Centre}},
        .statement = R"(
            select c.prod_l1_nm, g.prod_nm, g.sal_tot_amt, 0 as wonga, 0 as cost_margin, d.sal_qty,
                   g.sal_tot_amt * d.sal_qty as sal_tot_sum, d.occupancy_rate, d.margin, d.grade
            from pi_master g join pi_1 c using (store_idx, prod_l1_cd)
            left join demo_anaysisforprod d
                on d.store_idx = g.store_idx and d.prod_cd = g.prod_cd and d.sal_date between :from and :to
            where g.store_idx = :store and g.virtual = 'N'
            order by c.prod_l1_nm, g.prod_nm)",
        .totalLabel = "소계 및 평균",
    };
    if (ReportScreen* screen =
            showReport(demonstration("TfmAnalysisForMenu", "상품 분석", thisMonth(), {goods})))
        screen->setHeadline("A = 현행유지, B = 판매 저조, C = 원가 조절, D = 전면 개편");
}

void ShowStoreSaleReportForm()
{
    const QString sales = "가맹점 월 단위 년간 매출 데이터", supplies = "가맹점 월 단위 년간 사입관련 데이터";
    const grid::Format percent = grid::Money.unit("%").wide(80);
    const auto bars = [](const char* name, const QString& title, const QList<Chart::Series>& series) {
        return Chart{.name = name, .title = title, .label = {}, .series = series};
    };
    Report report = demonstration(
        "TfmStoreSaleReport", "매출 매입 분석",
        filter::choice("year", "OptionYear", "기간 조회",
                       {{"2009", "2009년"}, {"2010", "2010년"}, {"2011", "2011년"}}, "2011"),
        {sampleMonths("ChartData1", sales, sales, {{"SALES", "매출", Money}},
                      bars("ChartView1", "매출곡선", {{"SALES", "매출곡선"}})),
         sampleMonths(
             "ChartData2_1", supplies, supplies,
             {{"USAGE", "물류사용량", percent}, {"STANDARD", "기준점", percent}, {"AMOUNT", "금액", Money}},
             bars("ChartView2", "물류사용량 / 기준점", {{"USAGE", "물류사용량"}, {"STANDARD", "기준점"}})),
         zeroes("ChartData2_2", supplies, 1, "가맹점 운영효율 데이터 / 손익분기점 데이터",
                {"①점포임대료", "②관리비", "③인건비총액", "④가스대금", "⑤전기/수도", "⑥포스사용비", "⑦홍보비",
                 "⑧기타비용1", "⑨기타비용2", "⑩평균원가율", "⑪로스율", "⑫공헌이익=(1-변동비율)"}),
         zeroes("ChartData2_3", supplies, 2, "영업이익 데이터",
                {"금월총매출", "고정비합계 ①~⑨", "금월 식자재 주문비용", "금월 영업이익", "금월 영업이익율",
                 "손익분기 ①~⑨ 합계 / ⑫"},
                4),
         sampleMonths("ChartData3", "매출 대비 매입 데이터", "매출 대비 매입",
                      {{"SALES", "매출", Money}, {"PURCHASES", "매입", Money}},
                      bars("ChartView3", "매출 대비 매입", {{"SALES", "매출"}, {"PURCHASES", "매입"}}))});
    report.tabsName = "PageControl";
    showReport(std::move(report));
}

void ShowJajeQtyForProdForm()
{
    const List matrix{
        .name = "DataView",
        .title = "상품 목록",
        .columns = {Column("PROD_L1_NM", "대분류", Centre).oncePerGroup(),
                    {"PROD_NM", "상품명", Centre.wide(140)},
                    {"SOLD", "판매량", Money}},
        .across = grid::Across{.by = "JAJE_CODE",
                               .caption = "%jaje_l1_nm%|%jaje_name%|%standard_type%",
                               .values = {{"USED", "", Money}}},
        .heads = "select * from classed_materials(:franchise, :brand) where is_classed order by jaje_l1_nm, "
                 "jaje_name",
        .statement = R"(
            select c.prod_l1_nm, g.prod_cd, g.prod_nm, null as sold, null as jaje_code, null as used
            from pi_master g join pi_1 c using (store_idx, prod_l1_cd)
            where store_idx = :brand
            order by c.prod_l1_nm, g.prod_nm)",
        .key = {"PROD_CD"},
        .breaks = {{"PROD_L1_NM", ""}},
        .frozen = 2,
    };
    if (ReportScreen* screen =
            showReport(demonstration("TfmJajeQtyForProd", "상품 판매별 자재 사용량", thisMonth(), {matrix})))
        screen->setHeadline("공산품 /  냉동소스류 / 육가공냉동");
}
