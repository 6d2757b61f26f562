#include "large_chain.h"

#include "platform/db/cluster.h"
#include "platform/db/installation.h"

#include <algorithm>
#include <cstdio>
#include <QCryptographicHash>
#include <QDirIterator>
#include <QFile>
#include <QProcess>
#include <QTemporaryFile>

namespace bench {

namespace {

class LargeChain {
  public:
    LargeChain()
    {
        cluster_.start();
        QStringList files;
        QDirIterator scripts(db::Installation::defaultFiles(), {"*.sql"}, QDir::Files,
                             QDirIterator::Subdirectories);
        while (scripts.hasNext())
            files += scripts.next();
        // Routines are renewed below.
        files.removeIf([](const QString& name) { return name.contains("/routines/"); });
        files.sort();
        QCryptographicHash hash(QCryptographicHash::Sha1);
        for (const QString& name : files) {
            QFile file(name);
            if (file.open(QFile::ReadOnly)) hash.addData(file.readAll());
        }
        const QString name = "chain_" + hash.result().toHex().left(12);
        db::Installation installation(cluster_.server("postgres"));
        db::Session admin;
        admin.open(cluster_.server("postgres"));
        if (admin.query("select from pg_database where datname = :name", {{"name", name}}).isEmpty()) {
            std::puts("Making a chain of 300 stores; this takes some minutes and 5 GB in /var/tmp ...");
            for (const db::Row old :
                 admin.query("select datname from pg_database where datname like 'chain%'"))
                admin.exec("drop database :name", {{"name", db::Name(old.text("datname"))}});
            installation.create(name, "tenant",
                                db::Installation::Demo{.stores = 300, .days = 89, .bills = 60});
            server = cluster_.server(name);
            db::Session session;
            session.open(server);
            session.exec("vacuum analyze");
        }
        installation.upgrade(name);
        server = cluster_.server(name);
        server.searchPath = QStringList{"tenant", "public"};
    }
    ~LargeChain() { cluster_.stop(); }

    db::Server server;

  private:
    db::Cluster cluster_{"/var/tmp/darevodu-bench", {.durable = false}};
};

} // namespace

const db::Server& largeChain()
{
    static const LargeChain chain;
    return chain.server;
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
