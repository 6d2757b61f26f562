#include "platform/db/cluster.h"

#include <gtest/gtest.h>
#include <QDir>
#include <QTemporaryDir>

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
