// Every report of the menu, searched by head office on the large chain.
#include "app/main_window.h"
#include "common/dm.h"
#include "common/main_menu.h"
#include "large_chain.h"
#include "screen/reports/report_windows.h"

#include <algorithm>
#include <cstdio>
#include <QApplication>
#include <QScopeGuard>
#include <QTimer>

using bench::Clock, bench::Survey;

namespace {

// Also those that the menu keeps for single chains.
void visitItems(TfmMain& window, const std::vector<MenuItem>& items, LoginKind kind,
                const std::function<void(const MenuItem&)>& visit)
{
    static const QStringList commands{"MENU_Logon", "MENU_Close", "MENU_SHORTCUTMAKE", "MENU_KioskManage"};
    for (const MenuItem& item : items) {
        visitItems(window, item.items, kind, visit);
        if (!item.open || !item.allows(kind) || commands.contains(item.name)) continue;
        visit(item);
        window.CloseAllMdiChildren();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
}

void visitItems(const QString& user, LoginKind kind,
                const std::function<void(const MenuItem&, TfmMain&)>& visit)
{
    db::Server& directory = TDM::instance().DirectoryServer;
    const auto restore = qScopeGuard([&directory, demo = directory] { directory = demo; });
    directory.host = bench::largeChain().host;
    directory.database = bench::largeChain().database;

    QTimer dialogs;
    QObject::connect(&dialogs, &QTimer::timeout, [] {
        if (auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget())) dialog->done(0);
    });
    dialogs.start(50);

    TfmMain window;
    if (!window.start({user, "demo"})) throw std::runtime_error("nobody can log in");
    window.CloseAllMdiChildren();
    visitItems(window, MainMenu::instance().items(), kind,
               [&](const MenuItem& item) { visit(item, window); });
    window.close();
}

void visitReports(const std::function<void(ReportScreen&)>& visit)
{
    visitItems("HEAD", LoginKind::HeadOffice, [&](const MenuItem& item, TfmMain& window) {
        item.open();
        for (Screen* screen : window.screens()) {
            if (auto* report = qobject_cast<ReportScreen*>(screen)) visit(*report);
            if (auto* tabs = qobject_cast<ReportTabs*>(screen))
                for (int i = 0; i < tabs->count(); ++i)
                    visit(tabs->tab(i));
        }
    });
}

// With the lists behind its other tabs.
void search(ReportScreen& screen)
{
    screen.search();
    for (int list = 0; list < screen.report().lists.size(); ++list)
        screen.showTabOf(list);
}

QByteArray nameOf(const ReportScreen& screen)
{
    return screen.report().name + (' ' + screen.report().title.toUtf8());
}

// The tills' tables that grow with every day, and how many times over each has been read so far. Reading a
// small one whole is the cheapest way.
QMap<QString, double> timesRead()
{
    tenant().query("select pg_stat_force_next_flush()");
    QMap<QString, double> times;
    for (const db::Row table : tenant().query(R"(
            select t.relname, (seq_tup_read + (select sum(idx_tup_read) from pg_stat_user_indexes i where i.relid = t.relid))
                              / reltuples as times
            from pg_stat_user_tables t join pg_class c on c.oid = relid
            where obj_description(relid, 'pg_class') ~ 'written by (the POS|its service|the delivery)' and reltuples > 10000
              and exists (select from pg_attribute where attrelid = relid and attname in ('sal_ymd', 'ymd', 'order_no')))"))
        times[table.text("relname")] = table.text("times").toDouble();
    return times;
}

const Survey day("All reports: one day reads no table of the tills whole", [] {
    int searched = 0, faults = 0;
    visitReports([&](ReportScreen& screen) {
        if (!screen.findChild<DayFilter*>() && !screen.findChild<PeriodFilter*>()) return;
        bench::chooseLastDays(screen, 1);
        const QMap<QString, double> before = timesRead();
        search(screen);
        ++searched;
        const QMap<QString, double> after = timesRead();
        for (const QString& table : after.keys())
            if (const double times = after[table] - before[table]; times > 0.9) {
                printf("    %s reads %s %.1f times\n", nameOf(screen).data(), qPrintable(table), times);
                ++faults;
            }
    });
    printf("    %d reports, %d tables read whole\n", searched, faults);
    return searched > 0 && faults == 0;
});

const Survey month("All reports: the ten slowest for a month", [] {
    QList<std::pair<double, QByteArray>> times;
    visitReports([&](ReportScreen& screen) {
        bench::chooseLastDays(screen, 30);
        Clock clock;
        clock.start();
        search(screen);
        clock.stop();
        times.append({clock.milliseconds, nameOf(screen)});
    });
    std::ranges::sort(times, std::greater());
    for (const auto& [milliseconds, name] : times.mid(0, 10))
        printf("    %8.0f ms  %s\n", milliseconds, name.data());
    printf("    %d of %d take more than a second; those of a year read all 90 days\n",
           int(std::ranges::count_if(times, [](const auto& time) { return time.first > 1000; })),
           int(times.size()));
    return true;
});

// As their users find them: nothing is chosen.
const Survey windows("All windows of head office and of a centre open and search within three seconds", [] {
    int searched = 0, slow = 0;
    for (const auto& [user, kind] :
         {std::pair("HEAD", LoginKind::HeadOffice), {"CENTER1", LoginKind::Center}})
        visitItems(user, kind, [&, user = user](const MenuItem& item, TfmMain& window) {
            const auto measure = [&](const char* what, const auto& work) {
                Clock clock;
                clock.start();
                work();
                QCoreApplication::processEvents();
                clock.stop();
                if (clock.milliseconds <= 3000) return;
                printf("    %8.0f ms  %s %s %s\n", clock.milliseconds, user, what, item.name.toUtf8().data());
                ++slow;
            };
            measure("opens", item.open);
            for (Screen* screen : window.screens()) {
                auto* tabs = qobject_cast<ReportTabs*>(screen);
                for (int tab = 0; tab < (tabs ? tabs->count() : 1); ++tab)
                    measure("searches", [&] {
                        if (tabs) tabs->showTab(tab);
                        if (screen->tools().testFlag(Tool::Refresh)) screen->command(Tool::Refresh);
                    });
            }
            ++searched;
        });
    printf("    %d windows, %d too slow\n", searched, slow);
    return searched > 0 && slow == 0;
});

} // namespace
