#include "large_chain.h"

#include "platform/db/cluster.h"
#include "platform/db/installation.h"
#include "screen/filters/filters.h"

#include <cstdio>
#include <QProcess>
#include <QTemporaryFile>

namespace bench {

namespace {

class LargeChain {
  public:
    LargeChain()
    {
        const QString name = "chain";
        db::Installation installation(cluster_.server("postgres"));
        server = cluster_.server(name);
        server.searchPath = QStringList{"tenant", "public"};
        db::Session session;
        session.open(cluster_.server("postgres"));
        const bool isNew =
            session.query("select from pg_database where datname = :name", {{"name", name}}).isEmpty();
        if (isNew) {
            std::puts("Making a chain of 300 stores; this takes some minutes and 5 GB in /var/tmp ...");
            installation.create(name, "tenant",
                                db::Installation::Demo{.stores = 300, .days = 89, .bills = 60});
        }
        installation.upgrade(name);
        session.open(server);
        if (isNew) {
            installation.runJobs(name);
            session.exec("vacuum"); // as autovacuum would by and by
        }
        lastDay = QDate::fromString(session.value("select max(sal_ymd) from os_master"), "yyyyMMdd");
    }
    ~LargeChain()
    {
        if (isOurs_) cluster_.stop();
    }

    db::Server server;
    QDate lastDay;

  private:
    db::Cluster cluster_{"/var/tmp/darevodu-bench", {.durable = false}};
    bool isOurs_ = cluster_.start();
};

const LargeChain& chain()
{
    static const LargeChain chain;
    return chain;
}

} // namespace

const db::Server& largeChain()
{
    return chain().server;
}

QDate lastDay()
{
    return chain().lastDay;
}

void chooseLastDays(QWidget& window, int days)
{
    for (auto* period : window.findChildren<PeriodFilter*>())
        period->setPeriod(lastDay().addDays(1 - days), lastDay());
    for (auto* day : window.findChildren<DayFilter*>())
        day->setDay(lastDay());
    for (auto* month : window.findChildren<MonthFilter*>())
        month->setMonth(lastDay().addMonths(-1));
}

void limitByPsql(Clock& clock, const QByteArray& script, double factor)
{
    const db::Server& server = largeChain();
    QTemporaryFile file;
    if (!file.open()) throw std::runtime_error("no temporary file can be written");
    file.write("set search_path to tenant, public;\n" + script);
    file.close();
    QProcess psql;
    psql.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    Clock other;
    other.start();
    psql.start("psql", {"-XqAt", "-v", "ON_ERROR_STOP=1", "-o", "/dev/null", "-f", file.fileName(), "-h",
                        server.host, "-p", QString::number(server.port), "-U", server.user, server.database});
    psql.waitForFinished(-1);
    other.stop();
    if (psql.exitCode() != 0) throw std::runtime_error("psql refused the statement");
    clock.limit = factor * other.milliseconds;
}

void measure(Clock& clock, const QByteArray& script, const std::function<void(db::Session&)>& program)
{
    limitByPsql(clock, script);
    clock.start();
    db::Session session;
    session.open(largeChain());
    program(session);
    clock.stop();
}

} // namespace bench
