#include "components/cabinet.h"
#include "support/files.h"

#include <gtest/gtest.h>
#include <QProcess>
#include <QTemporaryDir>

namespace {

// A cabinet knows no time zones, and gcab writes the time of UTC into it.
const QDateTime stamp(QDate(2019, 3, 4), QTime(15, 16, 18), Qt::UTC);

class Cabinet : public testing::Test {
  protected:
    void SetUp() override
    {
        cabinet.CABFile = folder.filePath("update.cab");
        cabinet.TargetPath = folder.filePath("target");
    }

    static void write(const QString& name, const QByteArray& content)
    {
        QFile file(test::writeFile(name, content));
        ASSERT_TRUE(file.open(QFile::ReadWrite) && file.setFileTime(stamp, QFile::FileModificationTime));
    }

    // Packed by another program.
    void pack(const QList<std::pair<QString, QByteArray>>& files)
    {
        QStringList arguments{"-c", "-z", cabinet.CABFile};
        for (const auto& [name, content] : files) {
            write(folder.filePath("source/" + name), content);
            arguments += name;
        }
        QProcess gcab;
        gcab.setWorkingDirectory(folder.filePath("source"));
        gcab.start("gcab", arguments);
        ASSERT_TRUE(gcab.waitForFinished() && gcab.exitCode() == 0) << "gcab fails";
    }

    // Changes bytes of the cabinet; both texts are equally long.
    void patch(const QByteArray& from, const QByteArray& to)
    {
        QFile file(cabinet.CABFile);
        ASSERT_TRUE(file.open(QFile::ReadWrite));
        QByteArray data = file.readAll();
        ASSERT_EQ(data.count(from), 1);
        ASSERT_EQ(from.size(), to.size());
        data.replace(from, to);
        file.seek(0);
        file.write(data);
    }

    QByteArray unpacked(const QString& name) const { return test::readFile(cabinet.TargetPath + '/' + name); }

    QTemporaryDir folder;
    TCABFile cabinet;
};

} // namespace

TEST_F(Cabinet, UnpacksFoldersNamesAndTimes)
{
    const QByteArray large = QByteArray("0123456789").repeated(10'000);
    pack({{"a.txt", "new"},
          {"sub/deeper/large", large},
          {"한글.txt", "utf-8"},
          {"abcd.txt", "old code page"}});
    patch("abcd.txt", "\xB0\xA1\xB3\xAA.txt"); // as Korean Windows packs it
    write(cabinet.TargetPath + "/a.txt", "old");
    QMap<QString, qint64> written;
    cabinet.OnDecompressProgress = [&](const QString& name, qint64 done, qint64 size) {
        EXPECT_GT(done, written[name]);
        EXPECT_LE(done, size);
        written[name] = done;
    };
    ASSERT_TRUE(cabinet.ExtractAll());
    EXPECT_EQ(unpacked("a.txt"), "new");
    EXPECT_EQ(unpacked("sub/deeper/large"), large);
    EXPECT_EQ(unpacked("한글.txt"), "utf-8");
    EXPECT_EQ(unpacked("가나.txt"), "old code page");
    EXPECT_EQ(QFileInfo(cabinet.TargetPath + "/sub/deeper/large").lastModified(),
              QDateTime(stamp.date(), stamp.time()));
    EXPECT_EQ(written["large"], large.size());
}

TEST_F(Cabinet, AsksBeforeItReplacesAFile)
{
    pack({{"a.txt", "new a"}, {"b.txt", "new b"}, {"c.txt", "new c"}});
    write(cabinet.TargetPath + "/a.txt", "old a");
    write(cabinet.TargetPath + "/b.txt", "old b");
    QStringList asked;
    cabinet.OnOverWriteFile = [&](const QString& name) {
        asked += name;
        return name.endsWith("b.txt");
    };
    ASSERT_TRUE(cabinet.ExtractAll());
    EXPECT_EQ(asked, (QStringList{cabinet.TargetPath + "/a.txt", cabinet.TargetPath + "/b.txt"}));
    EXPECT_EQ(unpacked("a.txt") + unpacked("b.txt") + unpacked("c.txt"), "old anew bnew c");
}

TEST_F(Cabinet, DamagedOnesFail)
{
    EXPECT_FALSE(cabinet.ExtractAll());
    write(cabinet.CABFile, "MSCF is not enough to be a cabinet");
    EXPECT_FALSE(cabinet.ExtractAll());
    EXPECT_FALSE(QFile::exists(cabinet.TargetPath));

    QByteArray noise;
    for (quint32 i = 1; noise.size() < 100'000; i = i * 1664525 + 1013904223)
        noise += char(i >> 24);
    pack({{"program", noise}});
    patch(noise.mid(90'000, 50), QByteArray(50, 'x'));
    write(cabinet.TargetPath + "/program", "old");
    EXPECT_FALSE(cabinet.ExtractAll());
    EXPECT_EQ(unpacked("program"), "old");
    EXPECT_EQ(QDir(cabinet.TargetPath).entryList(QDir::Files), QStringList("program"));
}

TEST_F(Cabinet, NothingLeavesTheFolder)
{
    for (const QByteArray name :
         {"..\\evil.txt", "sub\\..\\..\\e", "../evil.txt", "\\..\\evil.tx", "C:\\evil.txt"}) {
        pack({{"good.txt", "good"}, {QString(name.size(), 'n'), "evil"}});
        patch(QByteArray(name.size(), 'n'), name);
        EXPECT_FALSE(cabinet.ExtractAll()) << name.toStdString();
        EXPECT_FALSE(QFile::exists(cabinet.TargetPath)) << name.toStdString();
    }
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::AllEntries | QDir::NoDotAndDotDot),
              (QStringList{"source", "update.cab"}));
    pack({{"nnnnnnnn", "inside"}});
    patch("nnnnnnnn", "\\etc\\abc");
    EXPECT_TRUE(cabinet.ExtractAll());
    EXPECT_EQ(unpacked("etc/abc"), "inside");
}
