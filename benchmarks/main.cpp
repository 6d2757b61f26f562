#include "app/program.h"
#include "bench.h"
#include "platform/ui/look.h"
#include "platform/waiting.h"
#include "support/program.h"

#include <algorithm>
#include <cstdio>
#include <QApplication>
#include <QLoggingCategory>

namespace bench {

namespace {

struct Entry {
    QByteArray name;
    int limit;
    std::function<void(Clock&)> run;
};

QList<Entry>& entries()
{
    static QList<Entry> entries;
    return entries;
}

QList<std::pair<const char*, std::function<bool()>>>& surveys()
{
    static QList<std::pair<const char*, std::function<bool()>>> surveys;
    return surveys;
}

double waited = 0; // for servers, since the start
int trips = 0;

} // namespace

void Clock::start()
{
    waitedBefore_ = bench::waited;
    tripsBefore_ = bench::trips;
    timer_.start();
}

void Clock::stop()
{
    milliseconds = double(timer_.nsecsElapsed()) / 1e6;
    waited = bench::waited - waitedBefore_;
    trips = bench::trips - tripsBefore_;
}

Measurement::Measurement(const QByteArray& name, int limit, std::function<void(Clock&)> run)
{
    entries().append({name, limit, std::move(run)});
}

Survey::Survey(const char* name, std::function<bool()> run)
{
    surveys().append({name, std::move(run)});
}

} // namespace bench

// usage: darevodu-bench [part of a name]
int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    if (qEnvironmentVariableIsSet("ODU_BENCH_PROGRAM")) return runProgram(argc, argv);

    QApplication application(argc, argv);
    QLoggingCategory::setFilterRules("default.warning=false"); // what a platform without a screen lacks
    ui::applyLook(application);
    waiting::setWay([](const waiting::Sleep& sleep) {
        QElapsedTimer timer;
        timer.start();
        while (!sleep(1000)) {
        }
        ++bench::trips;
        bench::waited += double(timer.nsecsElapsed()) / 1e6;
    });

    setvbuf(stdout, nullptr, _IOLBF, 0);
    const test::Program program;
    const QString wanted = application.arguments().value(1);
    bool isSlow = false;
    printf("%-60s %8s %10s %8s %6s\n", "", "ms", "database", "limit", "ratio");
    for (const bench::Entry& entry : bench::entries()) {
        if (!QString(entry.name).contains(wanted, Qt::CaseInsensitive)) continue;
        QList<bench::Clock> runs(7);
        for (bench::Clock& clock : runs) {
            clock.limit = entry.limit;
            entry.run(clock);
        }
        std::ranges::sort(runs, {}, [](const auto& clock) { return clock.milliseconds / clock.limit; });
        const bench::Clock& middle = runs[runs.size() / 2];
        isSlow |= middle.milliseconds > middle.limit;
        printf("%-60s %8.1f %9.0f%% %8.1f %6.2f%s\n", entry.name.data(), middle.milliseconds,
               100 * middle.waited / std::max(middle.milliseconds, 0.001), middle.limit,
               middle.milliseconds / middle.limit, middle.milliseconds > middle.limit ? "  too slow" : "");
    }
    for (const auto& [name, run] : bench::surveys()) {
        if (!QString(name).contains(wanted, Qt::CaseInsensitive)) continue;
        printf("\n%s\n", name);
        isSlow |= !run();
    }
    return isSlow;
}
