#include "common/authentication.h"

#include "common/dm.h"
#include "common/files.h"
#include "common/lookups.h"
#include "common/switches.h"
#include "jobs/runner.h"
#include "platform/db/cluster.h"
#include "platform/db/installation.h"
#include "platform/processes.h"
#include "platform/ui/message.h"
#include "platform/waiting.h"

#include <future>
#include <QDirIterator>
#include <QFile>
#include <QScopeGuard>

namespace {

constexpr auto configAddress = "SERVER_CONFIG_ADDRESS";

// A file of settings that is there and can't be read, or "". It may well name a server.
QString unreadableSettings()
{
    const TIniInfo& settings = TDM::instance().IniInfo;
    for (const QString& folder : {settings.FilePath, settings.InstalledPath})
        if (QFile file(folder + settings.FileName);
            !folder.isEmpty() && file.exists() && !file.open(QFile::ReadOnly))
            return file.fileName();
    return {};
}

bool usesOwnDatabase()
{
    return GetInstallationSetting(configAddress).isEmpty() && unreadableSettings().isEmpty();
}

std::optional<jobs::Runner> ownJobs;
std::future<db::Server> ownServer; // while it starts

db::Cluster ownCluster()
{
    return db::Cluster(db::Cluster::defaultFolder());
}

// What the rows of the chain to try name on the file server.
void storeDemoFiles()
{
    const QDir demo(db::Installation::defaultFiles() + "/demo/files");
    const FileServer server = ownFiles();
    for (QDirIterator files(demo.path(), QDir::Files, QDirIterator::Subdirectories); files.hasNext();) {
        const QString file = files.next(), name = demo.relativeFilePath(file);
        if (!QFile::exists(server.folder + '/' + name)) server.store(file, name);
    }
}

db::Server ownDatabase()
{
    db::Cluster cluster = ownCluster();
    cluster.start();
    db::Installation installation(cluster.server("postgres"));
    try {
        if (!installation.create("darevodu", "tenant", db::Installation::Demo()))
            installation.upgrade("darevodu");
    } catch (const db::ConnectionLost&) {
        cluster.requireSpace();
        throw;
    }
    storeDemoFiles();
    ownJobs.emplace(installation, "darevodu");
    db::Server server = cluster.server("darevodu");
    server.user = "directory";
    server.searchPath = QStringList{"directory", "public"};
    return server;
}

// Until the chain to try is complete it has another name and is simply made again: nobody waits for it.
void breakOffDemo(db::Cluster& cluster)
{
    while (ownServer.valid() &&
           ownServer.wait_for(std::chrono::milliseconds(100)) != std::future_status::ready) {
        try {
            db::Session session;
            session.open(cluster.server("postgres"));
            const bool isComplete =
                !session.query("select from pg_database where datname = 'darevodu'").isEmpty();
            session.close();
            if (!isComplete) cluster.stop();
        } catch (const std::exception&) {
            // it doesn't run yet, or no more
        }
    }
}

QString refusalText(const db::Row& admission)
{
    const QString call = "\r관리자에게 문의해주시기 바랍니다.",
                  greeting = admission.text("us_name") + "님,\r\r",
                  request = "\r\r관리자에게 문의하여 주시기 바랍니다.";
    const QHash<QString, QString> texts{
        {"store closed", greeting + "매장이 승인되지 않았습니다." + request},
        {"store deleted", greeting + "매장이 삭제되었습니다." + request},
        {"not approved", greeting + "LogOn이 승인되지 않았습니다." + request},
        {"other service", admission.text("service") + " ERP가 아닙니다." + call},
        {"server stopped", "서버가 중지상태입니다." + call},
        {"maintenance", "서버가 점검상태입니다." + call},
        {"franchise stopped", "프랜차이즈가 중지상태입니다." + call}};
    return texts.value(admission.text("refusal"));
}

// A tenant without an address lies in the database of the directory.
db::Server tenantServer(const db::Row& row, db::Server server)
{
    const QString account = row.text("server_id");
    if (!row.isNull("server_ip")) {
        server.host = row.text("server_ip");
        server.port = row.isNull("server_port") ? 5432 : row.integer("server_port");
    }
    server.user = account;
    server.password = row.text("server_pwd");
    if (!row.isNull("server_sid")) server.database = row.text("server_sid");
    server.searchPath = QStringList{account, "public"};
    return server;
}

// The directory that the installation's web server names.
bool findPublishedDirectory()
{
    TDM& dm = TDM::instance();
    if (dm.NameServerConfig.Execute(GetInstallationSetting(configAddress)) != 0) {
        ShowMsg("서비스 점검중입니다. 잠시만 기다려주십시오.(xml)");
        return false;
    }
    const TRkServerConfig::Directory& first = dm.NameServerConfig.NameServer1;
    if (first.Sid.isEmpty()) {
        ShowMsg("서버 접속에 실패하였습니다.");
        return false;
    }
    dm.DirectoryServer = {.host = first.IP,
                          .port = first.Port,
                          .database = first.Sid,
                          .user = GetInstallationSetting("DIRECTORY_USER"),
                          .password = GetInstallationSetting("DIRECTORY_PASSWORD"),
                          .searchPath = QStringList{"directory", "public"}};
    return true;
}

} // namespace

void StartOwnDatabase()
{
    if (usesOwnDatabase()) ownServer = std::async(std::launch::async, ownDatabase);
}

void LeaveOwnDatabase()
{
    if (!usesOwnDatabase()) return;
    db::Cluster cluster = ownCluster();
    breakOffDemo(cluster);
    ownJobs.reset();
    try {
        db::Session session;
        session.open(cluster.server("postgres"));
        const QString others = session.value("select count(*) from pg_stat_activity where backend_type = "
                                             "'client backend' and pid <> pg_backend_pid()");
        session.close();
        if (others == "0") cluster.stop();
    } catch (const db::ConnectionLost&) {
        // another program has stopped it
    } catch (const std::exception& error) {
        qWarning("own database: %s", error.what());
    }
}

bool PrepareNameServerSession()
{
    db::Server& directory = TDM::instance().DirectoryServer;
    const db::Cluster own = ownCluster();
    const auto isKnown = [&] { return !directory.database.isEmpty(); };
    if (isKnown() && directory.host != own.server({}).host) return true;
    if (const QString file = unreadableSettings(); !file.isEmpty()) {
        ShowMsg("설정 파일을 읽을 수 없습니다.\r" + file);
        return false;
    }
    if (!usesOwnDatabase()) return findPublishedDirectory();
    try {
        // Again when another program has stopped it on leaving.
        for (int i = 0; i < 2 && !(isKnown() && own.isRunning()); ++i) {
            if (!ownServer.valid()) StartOwnDatabase();
            waiting::wait([](int milliseconds) {
                endIfTold();
                return ownServer.wait_for(std::chrono::milliseconds(milliseconds)) ==
                       std::future_status::ready;
            });
            directory = ownServer.get();
        }
        return true;
    } catch (const std::exception& error) {
        ShowMsg("서버 접속에 실패하였습니다.\r" + QString::fromUtf8(error.what()));
        return false;
    }
}

namespace {

constexpr auto logIn = "select * from directory.log_in(:id, :password)";

// `question` answers with a row of directory.admission.
std::optional<Identity> identify(db::Session& session, const QByteArray& question, const db::Params& params)
{
    const db::Rows rows = session.query(question, params);
    if (rows.isEmpty() || rows.first().isNull("us_idx")) return {};

    const db::Row row = rows.first();
    if (!row.isNull("refusal")) {
        ShowMsg(refusalText(row));
        return {};
    }
    return Identity{.kind = LoginKind(row.integer("us_fran_or_store")),
                    .id = row.text("us_code"),
                    .user = row.text("us_idx"),
                    .name = row.text("us_name"),
                    .franchise = row.text("franchise_idx"),
                    .store = row.text("us_store_idx"),
                    .title = row.text("title"),
                    .server = tenantServer(row, TDM::instance().DirectoryServer)};
}

} // namespace

std::optional<Identity> AuthenticateUser(const QString& id, const QString& password)
{
    TDM& dm = TDM::instance();
    if (!PrepareNameServerSession() || !dm.ConnectNameServer()) return {};
    const auto leave = qScopeGuard([&] { dm.NameServer.close(); });
    return identify(dm.NameServer, logIn, {{"id", id}, {"password", password}});
}

std::optional<db::Server> FindTenantServer()
{
    TDM& dm = TDM::instance();
    const TByteLogin& login = TByteLogin::instance();
    const auto leave = qScopeGuard([&] { dm.NameServer.close(); });
    try {
        dm.NameServer.open(dm.DirectoryServer);
        const db::Rows rows = dm.NameServer.query(logIn, {{"id", login.Login}, {"password", login.Password}});
        if (!rows.isEmpty() && !rows.first().isNull("us_idx") && rows.first().isNull("refusal"))
            return tenantServer(rows.first(), dm.DirectoryServer);
    } catch (const db::Error& error) {
        qWarning("the directory was asked in vain: %s", error.what());
    }
    return {};
}

std::optional<Identity> IdentifyUser(const QString& user)
{
    return identify(tenant(), R"(
        select a.* from linked_user l, directory.admit_within_group(l.other_idx) a
        where l.us_idx = :me and l.other_idx = :user)",
                    {{"me", GetLoginUserIdx()}, {"user", user}});
}

void ReLoginAndOpen(const QString& user, const QString& menuItem)
{
    if (ExecScalarInt("select count(*) from linked_user where us_idx = :me and other_idx = :user",
                      {{"me", GetLoginUserIdx()}, {"user", user}}) > 0)
        emit TByteLogin::instance().userWanted(user, menuItem);
}

void WriteLoginLog(bool loggedIn, const QString& key, const QString& user)
{
    if (!tenant().isOpen()) return;
    try {
        if (loggedIn) {
            tenant().exec(R"(
                insert into directory.edm_login
                    (login_idx, employee_idx, login_date, logout_date, login_type, app_version, computer_name,
                     ip_address)
                values (:key, :user, sysdate(), sysdate(), '3', :version, :computer, :address))",
                          {{"key", key},
                           {"user", user},
                           {"version", GetAppVersion()},
                           {"computer", GetComputerName()},
                           {"address", GetLocalIpAddress()}});
        } else {
            tenant().exec("update directory.edm_login set logout_date = sysdate() where login_idx = :key",
                          {{"key", key}});
        }
    } catch (const db::Error& error) {
        qWarning("login record: %s", error.what());
        if (!loggedIn && IsMaintenanceMode()) ShowMsg("Logout Update Exception Err:" + error.message());
    }
}
