#include "platform/db/cluster.h"

#include <future>
#include <gtest/gtest.h>
#include <QDir>
#include <QProcess>
#include <QTemporaryDir>

#include <unistd.h>

TEST(Cluster, StartsAgainWhenItsSocketOrFolderIsGone)
{
    const QTemporaryDir place("/tmp/darevodu-XXXXXX");
    QFile::setPermissions(place.path(), QFile::Permissions(0x7711)); // root's server is another user
    // The socket of the second lies elsewhere.
    for (const QString& folder : {place.filePath("short"), place.filePath(QString(80, 'x'))}) {
        db::Cluster cluster(folder, {.durable = false});
        const db::Server server = cluster.server("postgres");
        const auto find = [&] {
            db::Session session;
            session.open(server);
            return session.value("select datname from pg_database where datname = 'old'");
        };
        EXPECT_TRUE(cluster.start());
        db::Session session;
        session.open(server);
        session.script("create database old");
        ASSERT_TRUE(QDir(server.host).removeRecursively());
        EXPECT_TRUE(cluster.start());
        EXPECT_EQ(find(), "old");

        ASSERT_TRUE(QDir().rename(folder, place.filePath("trash"))); // it still works there
        ASSERT_TRUE(QDir().mkpath(folder + "/data/base/1")); // as a deletion leaves it while a server writes
        EXPECT_TRUE(cluster.start());
        EXPECT_EQ(find(), "");

        session.open(server);
        ASSERT_TRUE(QDir(folder).removeRecursively());
        EXPECT_TRUE(cluster.start());
        EXPECT_FALSE(session.isAlive()); // else it would remove the new socket soon
        cluster.stop();
        QDir(place.filePath("trash")).removeRecursively();
        QDir(server.host).removeRecursively();
    }
}

TEST(Cluster, StartsAgainWhileItIsStopping)
{
    const QTemporaryDir place("/tmp/darevodu-XXXXXX");
    QFile::setPermissions(place.path(), QFile::Permissions(0x7711));
    db::Cluster cluster(place.path(), {.durable = false});
    cluster.start();
    db::Session session;
    session.open(cluster.server("postgres"));
    session.script("create table long_work as select generate_series(1, 1000000)"); // written when it stops
    const auto stopped = std::async(std::launch::async, [&] { cluster.stop(); });
    while (cluster.isRunning()) {
    }
    EXPECT_TRUE(cluster.start());
    stopped.wait();
    EXPECT_TRUE(cluster.isRunning());
    cluster.stop();
}

// Another program has the number of the server that its machine's power failure ended.
TEST(Cluster, StartsAgainAfterAPowerFailure)
{
    const QTemporaryDir place("/tmp/darevodu-XXXXXX");
    QFile::setPermissions(place.path(), QFile::Permissions(0x7711));
    db::Cluster cluster(place.path(), {.durable = false});
    cluster.start();
    cluster.stop();
    QProcess other;
    other.startCommand(::geteuid() == 0 ? "setpriv --reuid=postgres --clear-groups sleep 100" : "sleep 100");
    ASSERT_TRUE(other.waitForStarted());
    for (const char* lock : {"data/postmaster.pid", "socket/.s.PGSQL.5432.lock"}) {
        QFile file(place.filePath(lock));
        ASSERT_TRUE(file.open(QFile::WriteOnly));
        file.write(QByteArray::number(other.processId()) + '\n');
    }
    EXPECT_TRUE(cluster.start());
    EXPECT_EQ(other.state(), QProcess::Running);
    cluster.stop();
    other.kill();
    other.waitForFinished();
}

TEST(Cluster, PutsItsSocketIntoNoFolderOfAnotherUser)
{
    const QTemporaryDir place("/tmp/darevodu-XXXXXX");
    db::Cluster cluster(place.filePath(QString(80, 'x')), {.durable = false});
    const QString socket = cluster.server({}).host;
    ASSERT_TRUE(QFile::link(place.path(), socket));
    EXPECT_THROW(cluster.start(), db::ClusterError);
    ASSERT_TRUE(QFile::remove(socket));

    ASSERT_TRUE(QDir().mkdir(socket));
    if (::chown(QFile::encodeName(socket), 65534, gid_t(-1)) == 0) { // which root alone can do
        EXPECT_THROW(cluster.start(), db::ClusterError);
    }
    QDir().rmdir(socket);
}
