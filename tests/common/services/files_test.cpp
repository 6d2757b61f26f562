#include "common/dm.h"
#include "platform/folders.h"
#include "platform/net/http.h"
#include "support/file_server.h"
#include "support/screen.h"

#include <gmock/gmock.h>

using test::readFile, test::writeFile;

namespace {

class Files : public testing::Test {
  protected:
    Files() { qputenv("DAREVODU_FOLDER", folder.path().toUtf8()); }
    ~Files() override { qunsetenv("DAREVODU_FOLDER"); }

    QString local(const QString& name) const { return folder.filePath(name); }

    // Puts a file on the server; its checksum is that of `published`.
    void publish(const QString& name, const QByteArray& content, const QByteArray& published)
    {
        writeFile(servers->programFile(name), content);
        login.database.owner()->exec(
            "insert into directory.erp_file_checksum values (upper(:name), upper(:sum)) "
            "on conflict (file_name) do update set sha256 = excluded.sha256",
            {{"name", name}, {"sum", test::sha256(published)}});
    }

    std::string refusal(const QList<Download>& downloads) const
    {
        try {
            InstallDownloads(downloads, local("program"));
        } catch (const net::Error& error) {
            return error.what();
        }
        return "";
    }

    QTemporaryDir folder;
    test::Login login{"HEAD"};
    test::Messages messages;
    std::optional<test::FileServers> servers{std::in_place};
};

} // namespace

TEST_F(Files, AreStoredShownFetchedAndRemoved)
{
    const QString name = "Adv\\봄\\메뉴 #1 50%41?.jpg";
    writeFile(local("picture"), "dots");
    ASSERT_TRUE(FtpUpload(local("picture"), name));
    EXPECT_EQ(readFile(servers->programFile(name)), "dots");
    EXPECT_EQ(net::get(programFiles().address(name)), "dots");
    ASSERT_TRUE(FtpDownload(local("back"), name));
    EXPECT_EQ(readFile(local("back")), "dots");
    EXPECT_TRUE(programFiles().remove(name));
    EXPECT_FALSE(QFile::exists(servers->programFile(name)));
    EXPECT_TRUE(programFiles().remove(name));
    EXPECT_FALSE(FtpDownload(local("back"), name));

    ASSERT_TRUE(tillFiles().store(local("picture"), "IMAGE/logo.png"));
    EXPECT_EQ(readFile(servers->tillFile("IMAGE/logo.png")), "dots");
    EXPECT_FALSE(FtpDownload(local("back"), "..\\IMAGE\\logo.png")) << "no name leads out of the folder";

    servers->stop();
    EXPECT_FALSE(FtpUpload(local("picture"), name));
    EXPECT_FALSE(tillFiles().remove("IMAGE/logo.png"));
    EXPECT_FALSE(DownloadUrlToFile(programFiles().address(name), local("none")));
    EXPECT_FALSE(QFile::exists(local("none")));
}

TEST_F(Files, AreShownFromTheUsualPortWhereItsSettingIsLeftEmpty)
{
    TDM::instance().IniInfo.WriteString("INSTALLATION", "FILE_WEB_PORT", "");
    EXPECT_TRUE(programFiles().webAddress.endsWith(":8012")) << programFiles().webAddress.toStdString();
}

TEST_F(Files, StayOnThisComputerWhileNoServerIsConfigured)
{
    servers.reset();
    writeFile(local("picture"), "dots");
    ASSERT_TRUE(FtpUpload(local("picture"), "Adv\\a.jpg"));
    EXPECT_TRUE(DownloadUrlToFile(programFiles().address("Adv\\a.jpg"), local("copy")));
    EXPECT_EQ(test::readFile(local("copy")), "dots");
    EXPECT_EQ(LocalFileAt("file://" + local("Files/../picture")), "")
        << "other files of this computer stay unread";
    EXPECT_TRUE(programFiles().remove("Adv\\a.jpg"));
    EXPECT_FALSE(FtpDownload(local("back"), "Adv\\a.jpg"));
}

TEST_F(Files, ToBeRunAreInstalledAllOrNone)
{
    const QByteArray first = test::cabinet({{"Kiosk.exe.uTMP", "new"}, {"skins/a.png", "skin"}});
    publish("first.Cab", first, first);
    publish("forged.dll", "evil", "good");
    publish("broken.cab", "text", "text");
    writeFile(servers->programFile("z.dll"), "library");
    writeFile(local("program/Kiosk.exe"), "old");
    const QString address = programFiles().address("z.dll");
    const Download library{address, test::sha256("library")};

    const std::pair<Download, const char*> refused[] = {
        {{"forged.dll"}, "forged.dll: 체크섬이 일치하지 않습니다."},
        {{address}, "z.dll: 등록된 체크섬이 없습니다."},
        {{"broken.cab"}, "broken.cab: 압축을 풀 수 없습니다."},
        {{"missing.cab", "00"}, "missing.cab: 파일을 받지 못했습니다."},
        {library, "z.dll: 파일을 교체할 수 없습니다."}};
    QDir().mkpath(local("program/z.dll")); // in the way of the last file
    for (const auto& [download, reason] : refused) {
        EXPECT_EQ(refusal({{"first.Cab"}, download}), reason);
        EXPECT_EQ(readFile(local("program/Kiosk.exe")), "old") << reason;
        EXPECT_FALSE(QFile::exists(local("program/skins/a.png"))) << reason;
    }

    QDir().rmdir(local("program/z.dll"));
    QStringList loaded;
    InstallDownloads({{"first.Cab"}, library}, local("program"), [&](const DownloadProgress& progress) {
        if (progress.step == DownloadProgress::Loaded) loaded += progress.fileName;
    });
    EXPECT_EQ(loaded, QStringList({"first.Cab", "z.dll"}));
    EXPECT_EQ(QDir(local("program")).entryList(QDir::AllEntries | QDir::NoDotAndDotDot),
              QStringList({"Kiosk.exe", "skins", "z.dll"}));
    EXPECT_EQ(readFile(local("program/Kiosk.exe")), "new");
    EXPECT_TRUE(QFileInfo(local("program/Kiosk.exe")).isExecutable());
}

TEST_F(Files, OfOutsideServicesAreFetchedWhenMissing)
{
    writeFile(servers->programFile("cert.der"), "certificate");
    writeFile(servers->programFile("xc_filter.txt"), "filter");
    QDir().mkpath(local("Filter"));
    EnsureCertificateFile();
    EXPECT_FALSE(QFile::exists(local("Cert")) || QFile::exists(local("Filter/xc_filter.txt")));
    QDir().mkpath(local("Cert"));
    EnsureCertificateFile();
    EXPECT_EQ(readFile(local("Cert/Cert.der")), "certificate");
    EXPECT_EQ(readFile(local("Filter/xc_filter.txt")), "filter");

    const QByteArray cabinet = test::cabinet({{"xcon30.dll.uTMP", "library"}});
    publish("vornaerpdll.cab", cabinet, "another");
    EXPECT_EQ(EnsureVirtualAccountDll(), "");
    publish("vornaerpdll.cab", cabinet, cabinet);
    EXPECT_EQ(readFile(EnsureVirtualAccountDll()), "library");
    writeFile(local("xcon30.dll"), "kept");
    EXPECT_EQ(readFile(EnsureVirtualAccountDll()), "kept");
}
