#include "components/ini_info.h"
#include "components/reg_edit.h"
#include "components/server_config.h"
#include "components/xml_items.h"
#include "platform/folders.h"
#include "platform/secret.h"
#include "support/files.h"
#include "support/print.h"

#include <csignal>
#include <gtest/gtest.h>
#include <QBuffer>
#include <QFileInfo>
#include <QTemporaryDir>
#include <QTime>
#include <QUuid>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

TEST(Settings, AMissingKeyIsWrittenWithItsDefault)
{
    const QTemporaryDir folder;
    TIniInfo settings("a.ini");
    settings.FilePath = folder.path() + '/';
    test::writeFile(folder.filePath("a.ini"),
                    "; 설정\r\n[One]\r\nName = 김밥=천국\r\nEmpty=\r\n\r\n[Two]\r\nName=2\r\n");
    EXPECT_EQ(settings.ReadString("one", "NAME", "x"), "김밥=천국");
    EXPECT_EQ(settings.ReadString("One", "Empty", "x"), "");
    EXPECT_EQ(settings.ReadString("One", "New", "신규"), "신규");
    EXPECT_TRUE(settings.WriteString("Two", "Name", "two\n[Three]"));
    EXPECT_EQ(
        test::readFile(folder.filePath("a.ini")),
        "; 설정\r\n[One]\r\nName = 김밥=천국\r\nEmpty=\r\nNew=신규\r\n\r\n[Two]\r\nName=two [Three]\r\n");

    settings.FilePath = "/proc/nowhere/";
    EXPECT_EQ(settings.ReadString("One", "Name", "x"), "x");
    EXPECT_FALSE(settings.WriteString("One", "Name", "x"));
}

TEST(Settings, EnteredBelowOurEmptyDefaultsHold)
{
    const QTemporaryDir folder;
    TIniInfo settings("a.ini");
    settings.FilePath = folder.path() + '/';
    test::writeFile(folder.filePath("a.ini"),
                    "[One]\r\nServer=\r\n[Two]\r\nServer=2\r\n[One]\r\nServer=far\r\n");
    EXPECT_EQ(settings.ReadString("One", "Server"), "far");
    EXPECT_TRUE(settings.WriteString("One", "Server", "near"));
    EXPECT_EQ(settings.ReadString("One", "Server"), "near");
}

TEST(Settings, AFullDiskLeavesThemAsTheyWere)
{
    const QTemporaryDir folder;
    TIniInfo settings("a.ini");
    settings.FilePath = folder.path() + '/';
    ASSERT_TRUE(settings.WriteString("One", "Server", "far"));
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    const auto tell = std::signal(SIGXFSZ, SIG_IGN);
    const rlimit full{0, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    const bool isWritten = settings.WriteString("One", "Server", "near");
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, tell);
    EXPECT_FALSE(isWritten);
    EXPECT_EQ(settings.ReadString("One", "Server"), "far");
}

TEST(Settings, StayReadableForTheirGroupWhoeverChangesThem)
{
    const QTemporaryDir folder;
    TIniInfo settings("a.ini");
    settings.FilePath = folder.path() + '/';
    ASSERT_TRUE(settings.WriteString("One", "Server", "far"));
    const QString file = folder.filePath("a.ini");
    EXPECT_TRUE(::chown(qUtf8Printable(file), uid_t(-1), 1) == 0 || ::geteuid() != 0);
    const uint group = QFileInfo(file).groupId();
    EXPECT_TRUE(settings.WriteString("One", "Size", "large"));
    EXPECT_EQ(QFileInfo(file).groupId(), group);
}

TEST(Settings, TheFileBesideAProgramThatMayNotWriteThereIsRead)
{
    const QTemporaryDir beside, home;
    TIniInfo installed("a.ini"), settings("a.ini");
    installed.FilePath = settings.InstalledPath = beside.path() + '/';
    settings.FilePath = home.path() + '/';
    settings.WriteString("One", "Server", "");
    EXPECT_EQ(settings.ReadString("One", "Size", "small"), "small");
    installed.WriteString("One", "Server", "far");
    installed.WriteString("One", "Size", "large");
    EXPECT_EQ(settings.ReadString("One", "Server"), "far");
    EXPECT_EQ(settings.ReadString("One", "Size", "small"), "large");
    settings.WriteString("One", "Size", "small");
    EXPECT_EQ(settings.ReadString("One", "Size"), "small");
    EXPECT_EQ(installed.ReadString("One", "Size"), "large");
}

TEST(Settings, AndFoldersThatAnotherHasMadeBesideTheProgramAreReplacedAtHome)
{
    const QTemporaryDir program;
    const QByteArray folder = program.path().toUtf8(), file = folder + "/a.ini", excel = folder + "/Excel";
    test::writeFile(file, "[One]\r\nServer=far\r\n");
    ::mkdir(excel, 0555);
    ::chmod(file, 0444);
    ::chmod(folder, 0777);
    qputenv("DAREVODU_FOLDER", folder);
    const uid_t user = ::getuid();
    const bool isRoot = ::setreuid(65534, uid_t(-1)) == 0; // who might write them all
    TIniInfo settings("a.ini");
    const QString workbooks = workFolder("Excel");
    EXPECT_TRUE(!isRoot || ::setreuid(user, uid_t(-1)) == 0);
    qunsetenv("DAREVODU_FOLDER");

    EXPECT_EQ(settings.FilePath, usersFolder() + '/'); // root may write the other one all the same
    EXPECT_TRUE(settings.WriteString("One", "Size", "large"));
    EXPECT_EQ(settings.ReadString("One", "Size"), "large");
    EXPECT_EQ(settings.ReadString("One", "Server"), "far");
    EXPECT_EQ(workbooks, usersFolder() + "/Excel");
}

TEST(Settings, SharedValuesHaveTypesAndDefaults)
{
    TRkRegEdit registry;
    registry.REGKEY = "Test\\" + QUuid::createUuid().toString(QUuid::WithoutBraces);
    EXPECT_FALSE(registry.ExecKeyExists());
    EXPECT_EQ(registry.ExecReadString("a"), "");
    EXPECT_EQ(registry.ExecReadInteger("a"), -1);
    EXPECT_FALSE(registry.ExecReadBoolean("a"));
    EXPECT_EQ(registry.ExecReadDateTime("a"), QDateTime(QDate(2000, 1, 1), QTime(0, 0, 1)));

    const QDateTime now = QDateTime::fromSecsSinceEpoch(1'700'000'000);
    registry.ExecWriteString("text", "값, \"x\"");
    registry.ExecWriteInteger("number", -5);
    registry.ExecWriteBooleanl("flag", true);
    registry.ExecWriteDateTime("time", now);
    TRkRegEdit same;
    same.REGKEY = "\\" + registry.REGKEY;
    EXPECT_EQ(same.ExecReadString("text"), "값, \"x\"");
    EXPECT_EQ(same.ExecReadInteger("number"), -5);
    EXPECT_TRUE(same.ExecReadBoolean("flag"));
    EXPECT_EQ(same.ExecReadDateTime("time"), now);
    EXPECT_EQ(same.ExecGetValueNames().size(), 4);
    EXPECT_TRUE(same.ExecEraseValue("text"));
    EXPECT_FALSE(same.ExecEraseValue("text"));

    TRkRegEdit below;
    below.REGKEY = registry.REGKEY + "\\Below";
    below.ExecWriteInteger("a", 1);
    registry.ExecEraseKey(false);
    EXPECT_TRUE(below.ExecKeyExists());
    registry.ExecEraseKey(true);
    EXPECT_FALSE(below.ExecKeyExists());
}

TEST(Settings, ProtectedTextIsForThisUserAlone)
{
    const QString secret = "비밀번호 1234, 조금 더 긴 글자로 된 비밀번호";
    const QString stored = protect(secret);
    EXPECT_EQ(unprotect(stored), secret);
    EXPECT_NE(protect(secret), stored);
    EXPECT_EQ(unprotect("from an older installation"), "from an older installation");
    QString changed = stored;
    changed[changed.size() - 8] = changed[changed.size() - 8] == 'A' ? 'B' : 'A';
    EXPECT_EQ(unprotect(changed), "");
}

static const QByteArray document = R"(<?xml version="1.0"?>
<HOST>
  <!-- servers -->
  <nameserver><a>Main</a><b>Second</b></nameserver>
  <MAIN><DBNAME>dir</DBNAME><Version>1</Version><SID>odu  dir</SID><IP>192.0.2.1</IP><PORT>5432</PORT><X/></MAIN>
  <SECOND><SID>two</SID><IP>192.0.2.2</IP><PORT>5433</PORT></SECOND>
  <DAREVODU><IP>files</IP><PORT>21</PORT><DIR>/erp &amp; more</DIR></DAREVODU>
  <VORNAPOS><IP>pos</IP><PORT>80</PORT><DIR>/pos</DIR></VORNAPOS>
</HOST>)";

TEST(ServerConfig, ReadsTheServersThatTheDocumentNames)
{
    TRkServerConfig config;
    ASSERT_TRUE(config.read(document));
    EXPECT_EQ(config.NameServer1.Sid, "odu dir");
    EXPECT_EQ(config.NameServer1.IP, "192.0.2.1");
    EXPECT_EQ(config.NameServer1.Port, 5432);
    EXPECT_EQ(config.NameServer2.Sid, "two");
    EXPECT_EQ(config.DarevOdu.Dir, "/erp & more");
    EXPECT_EQ(config.VornaPos.Port, 80);

    using Change = std::pair<const char*, const char*>;
    for (const auto& [from, to] : {Change{"HOST", "host"}, Change{"SECOND>", "OTHER>"}, Change{"5433", "x"},
                                   Change{"VORNAPOS", "POS"}, Change{"<b>", "<c>Third</c><b>"}}) {
        EXPECT_FALSE(config.read(QByteArray(document).replace(from, to))) << from;
    }
    int done = 1;
    QObject::connect(&config, &TRkServerConfig::OnDone, [&](int code) { done = code; });
    EXPECT_EQ(config.Execute(""), -1);
    EXPECT_EQ(done, -1);
    EXPECT_EQ(config.NameServer1.Port, 0);
    EXPECT_EQ(config.Execute("http://127.0.0.1:1/ServerConfig1.xml"), -2);
}

TEST(XmlItems, WhatIsWrittenReadsTheSame)
{
    TECXMLParser parser;
    int changes = 0;
    QObject::connect(&parser, &TECXMLParser::XMLItemChanged, [&] { ++changes; });
    TXMLItem& root = *parser.RootItem();
    root.setName("ROOT");
    TXMLItem* first = root.New();
    first->setName("Item");
    first->setParams({"name=a \"b\" <c>", "empty="});
    first->setText("하나 & 둘");
    TXMLItem* second = root.New();
    second->setName("Last");
    root.Move(second, 0);
    EXPECT_EQ(root.IndexOf(first), 1);
    EXPECT_EQ(root.IndexOfName("ITEM"), 1);
    EXPECT_EQ(changes, 8);

    QBuffer buffer;
    buffer.open(QBuffer::ReadWrite);
    parser.SaveToStream(buffer);
    buffer.seek(0);
    TECXMLParser copy;
    copy.LoadFromStream(buffer);
    const TXMLItem& item = *copy.RootItem()->find("item");
    EXPECT_EQ(copy.RootItem()->Count(), 2);
    EXPECT_EQ(item.Text(), "하나 & 둘");
    EXPECT_EQ(item.Params().value(0), "name=a \"b\" <c>");
}
