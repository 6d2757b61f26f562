#include "platform/processes.h"

#include <gtest/gtest.h>
#include <QCoreApplication>
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>

TEST(Processes, AreEndedByTheNameOfTheirProgram)
{
    QTemporaryDir folder;
    const QString name = QString("Sleeper%1.exe").arg(QCoreApplication::applicationPid());
    const QString program = folder.filePath(name);
    ASSERT_TRUE(QFile::copy("/bin/sleep", program));
    for (const QString& asked : {name.toUpper(), program}) {
        EXPECT_TRUE(processesOf(asked).isEmpty());
        EXPECT_FALSE(KillProcessByName(asked));
        QProcess sleeper;
        sleeper.start(program, {"60"});
        ASSERT_TRUE(sleeper.waitForStarted());
        EXPECT_FALSE(processesOf(asked).isEmpty());
        EXPECT_TRUE(KillProcessByName(asked));
        EXPECT_TRUE(sleeper.waitForFinished(5000));
    }
}
