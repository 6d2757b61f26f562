#include "common/login.h"
#include "finance/income_statement.h"
#include "finance/screens.h"
#include "platform/ui/window_size.h"
#include "screen/reports/report_windows.h"
#include "subjects/filters.h"

#include <QBarSeries>
#include <QBarSet>
#include <QChart>
#include <QLegendMarker>
#include <QLineSeries>

using namespace finance;
using namespace grid;

static QBarSeries* barsOf(const QChart& chart)
{
    return qobject_cast<QBarSeries*>(chart.series().value(0));
}

// Orders are orange and say no values.
static void styleOrders(QChart& chart)
{
    const QBarSeries* bars = barsOf(chart);
    if (!bars || bars->count() == 0) return;
    bars->barSets().last()->setBorderColor(Qt::red);
    bars->barSets().last()->setLabelColor(Qt::transparent);
}

// Profits are green, with a white line along their tops, which needs a darker ground.
static void styleProfits(QChart& chart)
{
    const QBarSeries* bars = barsOf(chart);
    if (!bars || bars->count() == 0) return;
    QBarSet& profits = *bars->barSets().first();
    profits.setColor({0x6a, 0x99, 0x4e});
    auto* line = new QLineSeries;
    line->setPen({Qt::white, 2});
    for (int i = 0; i < profits.count(); ++i)
        line->append(i, profits.at(i));
    chart.setPlotAreaBackgroundBrush(QColor(0xd5, 0xdb, 0xe1));
    chart.setPlotAreaBackgroundVisible();
    chart.addSeries(line);
    for (QAbstractAxis* axis : barsOf(chart)->attachedAxes())
        line->attachAxis(axis);
    chart.legend()->markers(line).first()->setVisible(false);
}

static void showDetail(ReportScreen& screen, const db::Row& row, const QByteArray&)
{
    Report report = incomeReport("TfmBusinessProfitsDetail", "영업이익 현황 상세조회", false);
    report.lists.first().title = "영업이익현황 상세조회";
    ReportDialog dialog(report, &screen);
    dialog.setFixedSize(QSize(720, 680).boundedTo(ui::roomFor(dialog).size()));
    ReportScreen& detail = dialog.report();
    FilterBar& filters = detail.filters();
    filters.find<ChoiceFilter>()->choose(row.text("brand_idx"));
    filters.find<StoreFilter>()->setStore(row.text("store_idx"), row.text("store_nm"));
    filters.find<MonthFilter>()->setMonth(QDate::fromString(screen.expand("%month%"), "yyyyMM"));
    detail.search();
    dialog.exec();
}

// The open stores with their sales before discounts and later refunds, their orders in whatever state, and
// the profit that they have registered.
static List profitsOfStores()
{
    constexpr Format amount = Money.wide(110);
    const auto bold = [](const db::Row&) { return Style{{}, {}, true}; };
    return {
        .name = "AdvStringGrid1",
        .columns = {Column("STORE_NM", "매장명", Text.wide(180)).styled(bold),
                    {"SAL_AMT", "매출합계", amount, Sum},
                    {"MONEY_SUM", "매입합계", amount, Sum},
                    {"TOTAL_BENEFIT", "영업이익", amount, Sum}},
        .statement = R"(
            select s.store_idx, store_nm, brand_idx, coalesce(sal_amt, 0) as sal_amt, coalesce(money_sum, 0) as money_sum,
                   coalesce(total_benefit, 0) as total_benefit
            from directory.ecm_store_info s
            left join (select store_idx, sum(sal_amt) as sal_amt from os_master
                       where store_idx = any(:stores) and sal_ymd between :from and :to and clr_cd is distinct from '04'
                       group by 1) sales using (store_idx)
            left join (select store_idx, sum(money_sum) as money_sum from erp_store_balju
                       where store_idx = any(:stores) and balju_date >= :from::text::date and balju_date < :to::text::date + 1
                       group by 1) orders using (store_idx)
            left join ecm_incomestate i on i.store_idx = s.store_idx and i.sal_ymd = :month
            where s.store_idx = any(:stores) and store_use = 'Y'
            order by s.store_idx)",
        .key = {"store_idx"},
        .excel = "영업이익현황(%year%년 %mm%월)",
        .sheet = "%year%-%mm%",
        .charts = {{.name = "DBChart1",
                    .title = "매출 매입 현황",
                    .label = "STORE_NM",
                    .series = {{"SAL_AMT", "매출"}, {"MONEY_SUM", "매입"}},
                    .marks = IsStoreLogin(),
                    .marksSwitch = {"OptionView1", "매입/매출 매장"},
                    .finish = styleOrders},
                   {.name = "DBChart2",
                    .title = "영업 이익 현황",
                    .label = "STORE_NM",
                    .series = {{"TOTAL_BENEFIT", "이익"}},
                    .marks = IsStoreLogin(),
                    .marksSwitch = {"OptionView2", "영업이익 매장"},
                    .finish = styleProfits}},
        .paneShare = 100,
        .onRow = showDetail,
    };
}

void ShowBusinessProfitsForm()
{
    if (!maySeeProfits()) return;
    showReport(Report{
        .name = "TfmBusinessProfits",
        .title = "영업이익 현황",
        .filters = {filter::brand(), filter::storeByPicker(), filter::month()},
        .lists = {profitsOfStores()},
        .commands = {{Tool::Excel, exportWhenFilled("money_sum")}},
    });
}
