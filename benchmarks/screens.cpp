// From the click on "조회" to the painted list, on the large chain. The limit is 1.2 times what psql needs
// for the same statement with the same values.
#include "sales/days/screens.h"
#include "common/dm.h"
#include "common/login.h"
#include "large_chain.h"
#include "platform/db/statement.h"
#include "screen/report.h"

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
    for (const db::Value* value : bound.values)
        values += value->isNull() ? "null" : '\'' + QByteArray(value->text()).replace('\'', "''") + '\'';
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

const Measurement day("Screen: one day of 300 stores", 0, [](Clock& clock) {
    const LargeLogin login;
    ShowSaleInquiryForTodayForm();
    const std::unique_ptr<Screen> screen(Workspace::instance().screens().last());
    search(clock, static_cast<ReportScreen&>(*screen));
});

const Measurement period("Screen: 90 days of 300 stores by hour", 0, [](Clock& clock) {
    const LargeLogin login;
    ShowSaleInquiryForTimeForm();
    const std::unique_ptr<Screen> screen(Workspace::instance().screens().last());
    auto& report = static_cast<ReportScreen&>(*screen);
    report.filters().find<PeriodFilter>()->setPeriod(QDate::currentDate().addDays(-89), QDate::currentDate());
    search(clock, report);
});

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
