// From the click on "조회" to the painted list, on the large chain. The limit is 1.2 times what psql needs
// for the same statement with the same values.
#include "sales/days/screens.h"
#include "common/dm.h"
#include "common/login.h"
#include "finance/screens.h"
#include "large_chain.h"
#include "ordering/orders/paper/statement_print.h"
#include "ordering/shipments/screens.h"
#include "platform/db/statement.h"
#include "sales/goods/screens.h"
#include "sales/receipts/screens.h"
#include "screen/reports/report.h"

#include <memory>
#include <QApplication>
#include <QHeaderView>
#include <QScrollBar>

using bench::Clock, bench::Measurement;

namespace {

class LargeLogin {
  public:
    LargeLogin()
    {
        tenant().open(bench::largeChain());
        const db::Row user =
            tenant().query("select * from directory.erp_user where us_code = 'HEAD'").first();
        TByteLogin& login = TByteLogin::instance();
        login.Kind = LoginKind::HeadOffice;
        login.LoginType = ltFranChise;
        login.FranChiseID = user.text("franchise_idx");
        login.UserText = user.text("us_idx");
        login.SetLoginState(true);
    }
    ~LargeLogin()
    {
        TByteLogin::instance().SetLoginState(false);
        tenant().close();
    }
};

QByteArray psqlScript(const QByteArray& statement, const db::Params& params)
{
    const db::BoundStatement bound = db::bind(statement, params);
    QByteArrayList values;
    for (const db::Value& value : bound.values)
        values += value.isNull() ? "null" : '\'' + QByteArray(value.text()).replace('\'', "''") + '\'';
    return "prepare list as " + bound.sql + ";\nexecute list" +
           (values.isEmpty() ? "" : '(' + values.join(", ") + ')') + ';';
}

void search(Clock& clock, ReportScreen& screen)
{
    const char* statement = screen.report().lists.first().statement;
    bench::limitByPsql(clock, psqlScript(statement, screen.parameters(statement)), 1.2);
    screen.resize(1280, 800);
    screen.show();
    QCoreApplication::processEvents();
    clock.start();
    screen.search();
    screen.grab();
    clock.stop();
}

// For a window that searches one brand at a time: all stores are all its brands in turn.
void searchEachBrand(Clock& clock, ReportScreen& report)
{
    auto& brands = *qobject_cast<ChoiceFilter*>(report.filters().find("brand"));
    for (const QString& brand : brands.offered()) {
        brands.choose(brand);
        Clock one;
        search(one, report);
        clock.milliseconds += one.milliseconds;
        clock.waited += one.waited;
        clock.limit += one.limit;
    }
}

const Measurement day("Screen: one day of 300 stores", 0, [](Clock& clock) {
    const LargeLogin login;
    ShowSaleInquiryForTodayForm();
    const std::unique_ptr<Screen> screen(Workspace::instance().screens().last());
    bench::chooseLastDays(*screen, 1);
    search(clock, static_cast<ReportScreen&>(*screen));
});

const Measurement period("Screen: 90 days of 300 stores by hour", 0, [](Clock& clock) {
    const LargeLogin login;
    ShowSaleInquiryForTimeForm();
    const std::unique_ptr<Screen> screen(Workspace::instance().screens().last());
    auto& report = static_cast<ReportScreen&>(*screen);
    bench::chooseLastDays(report, 90);
    search(clock, report);
});

const Measurement year("Screen: the months of a year of 300 stores", 0, [](Clock& clock) {
    const LargeLogin login;
    ShowSaleInquiryForStoreMonthForm();
    const std::unique_ptr<Screen> screen(Workspace::instance().screens().last());
    search(clock, static_cast<ReportScreen&>(*screen));
});

const Measurement averages("Screen: daily averages of a year of 300 stores", 0, [](Clock& clock) {
    const LargeLogin login;
    ShowSaleInquiryForStoreMonthAverageForm();
    const std::unique_ptr<Screen> screen(Workspace::instance().screens().last());
    searchEachBrand(clock, static_cast<ReportScreen&>(*screen));
});

template<void (*show)()>
void searchMonth(Clock& clock)
{
    const LargeLogin login;
    show();
    const std::unique_ptr<Screen> screen(Workspace::instance().screens().last());
    auto& report = static_cast<ReportScreen&>(*screen);
    bench::chooseLastDays(report, 30);
    search(clock, report);
}

const Measurement cards("Screen: card approvals of a month of 300 stores", 0,
                        searchMonth<ShowSearchSaleCardForm>);
const Measurement coupons("Screen: discounts of a month of 300 stores", 0,
                          searchMonth<ShowSaleInquiryForCodeForm>);

const Measurement goods("Screen: a month of the goods of 300 stores", 0, [](Clock& clock) {
    const LargeLogin login;
    ShowSaleInquiryForGoodsForm();
    const std::unique_ptr<Screen> screen(Workspace::instance().screens().last());
    auto& report = static_cast<ReportScreen&>(*screen);
    bench::chooseLastDays(report, 30);
    searchEachBrand(clock, report);
});

const Measurement orders("Screen: a month of the orders of 300 stores, side by side", 0, [](Clock& clock) {
    const LargeLogin login;
    ShowJajeOrderSubCenterForm();
    const std::unique_ptr<Screen> screen(Workspace::instance().screens().last());
    bench::chooseLastDays(*screen, 30);
    search(clock, static_cast<ReportScreen&>(*screen));
});

const Measurement statements("Statements of a day's orders", 3000, [](Clock& clock) {
    const LargeLogin login;
    QStringList orders;
    for (const db::Row row :
         tenant().query("select balju_idx from erp_store_balju where chulgo_date = current_date"))
        orders += row.text("balju_idx");
    clock.start();
    ordering::orders::TfmPrintSujuManager preview({StatementKind::Order, 1, orders, {}}, nullptr);
    preview.grab();
    clock.stop();
});

// What the views cost: a report may take 1.5 times as long as a plain sum of the same figures, which knows
// no refunds.
constexpr double overPlainSum = 1.5;
const QByteArray inPeriod = " where sal_ymd between :from and :to and store_idx = any(:stores)";
const QByteArray net =
    "sal_amt - menu_dc - code_dc - point_dc - coalesce(balance_dc, 0) - coalesce(prom_dc, 0)";
const QByteArray plainFigures = "count(*), sum(sal_amt + svc + svc_charge), sum(" + net + "), sum(" + net +
                                R"( - vat),
    sum(vat), sum(cash), sum(card), sum(gcard + sikgwon), sum(cre_amt), sum(menu_dc + code_dc), sum(point_dc),
    sum(svc_charge), sum(svc), sum(balance_dc), sum(prom_dc), sum(gc_rep), sum(tot_inwon) from os_master)" +
                                inPeriod + " and clr_cd is null";
const QByteArray lineNet = "amt - o.menu_dc - o.code_dc - coalesce(o.point_dc, 0) - coalesce(o.prom_dc, 0)";
const QByteArray ofLines = " from os_master m join os_order o using (store_idx, sal_ymd, sal_seq)" +
                           inPeriod + " and m.clr_cd is null and o.clr_cd is null";
const QByteArray plainGoods = "select store_idx, prod_cd, sum(qty), sum(qty * unit_price), sum(" + lineNet +
                              "), sum(o.vat), sum(o.menu_dc + o.code_dc)";

void againstPlainSum(Clock& clock, int days, void (*show)(), const QByteArray& plain,
                     const QByteArray& settings)
{
    const LargeLogin login;
    show();
    const std::unique_ptr<Screen> screen(Workspace::instance().screens().last());
    auto& report = static_cast<ReportScreen&>(*screen);
    report.filters().find<PeriodFilter>()->setPeriod(bench::lastDay().addDays(1 - days), bench::lastDay());
    bench::limitByPsql(clock, settings + psqlScript(plain, report.parameters(plain)), overPlainSum);
    clock.start();
    report.search();
    clock.stop();
}

void againstPlainSum(Clock& clock, int days, const QByteArray& statement, const QByteArray& plain,
                     const QByteArray& settings)
{
    db::Session session;
    session.open(bench::largeChain());
    const db::Params period{
        {"from", bench::lastDay().addDays(1 - days).toString("yyyyMMdd")},
        {"to", bench::lastDay().toString("yyyyMMdd")},
        {"stores", session.value("select array_agg(store_idx) from directory.ecm_store_info")}};
    bench::limitByPsql(clock, settings + psqlScript(plain, period), overPlainSum);
    clock.start();
    session.query(statement, period);
    clock.stop();
}

// A window or a statement, for all days and for a month out of them.
struct PlainSum {
    template<class Measured>
    PlainSum(const QByteArray& name, Measured measured, const QByteArray& plain,
             const QByteArray& settings = {})
    {
        for (const int days : {90, 30})
            Measurement("Plain sum of " + QByteArray::number(days) + " days: " + name, 0,
                        [=](Clock& clock) { againstPlainSum(clock, days, measured, plain, settings); });
    }
};

// The planner expects as many hours as moments, and would leave a month to one process.
const PlainSum hours("screen by hour", ShowSaleInquiryForTimeForm,
                     "select substr(upd_dt, 12, 2), count(*), sum(" + net +
                         "), sum(vat), sum(tot_inwon) from os_master" + inPeriod +
                         " and clr_cd is null group by 1",
                     "set parallel_tuple_cost = 0;");

const PlainSum periods("screen of two periods", ShowSaleInquiryForComparisonPeriodForm,
                       "select (select sum(pay_amt) from os_pay" + inPeriod + " and cancel_yn = 'Y'), " +
                           plainFigures);

const PlainSum figures("sixteen figures of 300 stores", "select * from sales_figures(:stores, :from, :to)",
                       "select * from (select store_idx, " + plainFigures + R"( group by 1) bills
                        left join (select store_idx, sum(pay_amt) from os_pay)" +
                           inPeriod + R"(
                                   and pay_kind = '01' and card_no is not null and card_apv_date is not null and cancel_yn = 'N'
                                   group by 1) receipts using (store_idx))");

const PlainSum lines("goods of 300 stores", R"(
    select store_idx, prod_cd, sum(qty), sum(totamt), sum(amtsum), sum(vat), sum(dc) from sale_line
    where count_ymd between :from and :to and store_idx = any(:stores) and is_valid group by 1, 2)",
                     plainGoods + ofLines + " group by 1, 2");

const PlainSum goodsByClass("screen of a brand's goods", ShowSaleInquiryForGoodsForm,
                            plainGoods + ", sum(o.point_dc), sum(o.prom_dc)" + ofLines + " group by 1, 2");

const PlainSum goodsByHour("cross table of goods and hours", ShowSaleInquiryForPITimeForm,
                           "select prod_cd, substr(o.upd_dt, 12, 2), sum(qty), sum(" + lineNet + ")" +
                               ofLines + " group by 1, 2");

const Report bills{
    .name = "bills",
    .title = "bills",
    .filters = {},
    .lists = {{.name = "list",
               .columns = {{"SAL_YMD", "일자", grid::Day},
                           {"SAL_SEQ", "번호", grid::Count},
                           {"UPD_DT", "시간", grid::Moment},
                           {"TBL_NO", "테이블"},
                           {"SAL_AMT", "매출", grid::Money, grid::Sum},
                           {"VAT", "부가세", grid::Money, grid::Sum},
                           {"CASH", "현금", grid::Money, grid::Sum},
                           {"CARD", "카드", grid::Money, grid::Sum}},
               .statement = "select sal_ymd, sal_seq, upd_dt, tbl_no, sal_amt, vat, cash, card from "
                            "os_master limit 100000"}},
};

const Measurement longList("Screen: a list of 100,000 rows", 0, [](Clock& clock) {
    const LargeLogin login;
    ReportScreen screen(bills);
    search(clock, screen);
});

const Measurement scrolling("Scrolling 100,000 rows, a frame", 16, [](Clock& clock) {
    const LargeLogin login;
    ReportScreen screen(bills);
    screen.resize(1280, 800);
    screen.show();
    screen.search();
    QScrollBar& bar = *screen.grid().table().verticalScrollBar();
    constexpr int frames = 50;
    clock.start();
    for (int frame = 1; frame <= frames; ++frame) {
        bar.setValue(bar.maximum() / frames * frame);
        screen.grid().table().viewport()->grab();
    }
    clock.stop();
    clock.milliseconds /= frames;
});

const Measurement sorting("Sorting 100,000 rows", 300, [](Clock& clock) {
    const LargeLogin login;
    ReportScreen screen(bills);
    screen.resize(1280, 800);
    screen.show();
    screen.search();
    clock.start();
    emit screen.grid().table().horizontalHeader()->sectionClicked(4);
    screen.grab();
    clock.stop();
});

} // namespace
