#include "support/database.h"

#include "platform/db/cluster.h"
#include "platform/db/installation.h"

#include <QCoreApplication>
#include <QCryptographicHash>
#include <QDir>
#include <QDirIterator>
#include <QFile>
#include <QThread>
#include <QTimeZone>

namespace test {

namespace {

QByteArray digest(const QByteArray& data)
{
    return QCryptographicHash::hash(data, QCryptographicHash::Sha1).toHex().left(12);
}

// Stops the server at the end of a test program that was run by hand; `./test` stops its own.
struct OwnCluster {
    db::Cluster cluster{QString("/tmp/darevodu-test-") + QString::fromLatin1(digest(ODU_SOURCE_DIR)),
                        {.durable = false,
                         .connections = 300,
                         // Cloning and dropping are quicker, and no clone lives long enough to be cleaned.
                         .settings = "-c autovacuum=off -c shared_buffers=128MB"}};
    bool started = cluster.start();
    ~OwnCluster()
    {
        if (started && !qEnvironmentVariableIsSet("ODU_KEEP_CLUSTER")) cluster.stop();
    }
};

const db::Cluster& cluster()
{
    static const OwnCluster own;
    return own.cluster;
}

// The server may have been started in another.
QString timeZone()
{
    return QString::fromLatin1(QTimeZone::systemTimeZoneId());
}

QByteArray digestOfFiles()
{
    QByteArray content;
    QDirIterator files(db::Installation::defaultFiles(), {"*.sql"}, QDir::Files,
                       QDirIterator::Subdirectories);
    QStringList names;
    while (files.hasNext())
        names += files.next();
    names.sort();
    for (const QString& name : names) {
        QFile file(name);
        if (file.open(QFile::ReadOnly)) content += file.readAll();
    }
    QFile builder(ODU_SOURCE_DIR "/src/platform/db/installation.cpp");
    if (builder.open(QFile::ReadOnly)) content += builder.readAll();
    return digest(content + ODU_VERSION +
                  (QDate::currentDate().toString(Qt::ISODate) + timeZone()).toLatin1());
}

// One session clones and drops for all tests of a program: another for each would take as long as many a
// test.
db::Session& admin()
{
    static db::Session session;
    if (!session.isAlive()) session.open(server("postgres"));
    return session;
}

// Built once for each state of the SQL files, each day and time zone, by the first test program that wants
// it.
QString templateDatabase()
{
    const QString name = QString("template_") + QString::fromLatin1(digestOfFiles());
    admin().query("select pg_advisory_lock(1)");
    db::Installation installation(server("postgres"));
    installation.timeZone = timeZone();
    installation.create(name, "tenant", db::Installation::Demo());
    admin().query("select pg_advisory_unlock(1)");
    return name;
}

} // namespace

db::Server server(const QString& database)
{
    return cluster().server(database);
}

Database::Database()
{
    static int count = 0;
    name_ = QString("test_%1_%2").arg(QCoreApplication::applicationPid()).arg(++count);
    static const QString source = templateDatabase();
    admin().exec("create database :name owner darevodu_owner template :source strategy file_copy",
                 {{"name", db::Name(name_)}, {"source", db::Name(source)}});
    admin().exec("alter database :name set timezone to :zone",
                 {{"name", db::Name(name_)}, {"zone", db::Name(timeZone())}});
}

Database::~Database()
{
    // Sessions take a moment to end, and PostgreSQL a tenth of a second to look again.
    const QByteArray used = "select exists (select from pg_stat_activity where datname = :name)";
    for (int i = 0; i < 50 && admin().value(used, {{"name", name_}}) == "t"; ++i)
        QThread::msleep(1);
    admin().exec("drop database if exists :name with (force)", {{"name", db::Name(name_)}});
}

db::Server Database::server() const
{
    if (beforeOthers) beforeOthers();
    db::Server server = test::server(name_);
    server.user = "tenant";
    server.searchPath = QStringList{"tenant", "public"};
    return server;
}

std::unique_ptr<db::Session> Database::session() const
{
    auto session = std::make_unique<db::Session>();
    session->open(server());
    return session;
}

std::unique_ptr<db::Session> Database::owner() const
{
    db::Server server = this->server();
    server.user = test::server(name_).user;
    auto session = std::make_unique<db::Session>();
    session->open(server);
    return session;
}

} // namespace test
