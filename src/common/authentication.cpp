#include "common/authentication.h"

#include "common/dm.h"
#include "common/lookups.h"
#include "common/switches.h"
#include "platform/db/cluster.h"
#include "platform/db/installation.h"
#include "platform/ui/message.h"
#include "platform/waiting.h"

#include <future>

namespace {

constexpr auto configAddress = "SERVER_CONFIG_ADDRESS";

bool usesOwnDatabase()
{
    return GetInstallationSetting(configAddress).isEmpty();
}

std::future<db::Server> ownServer; // while it starts

db::Cluster ownCluster()
{
    return db::Cluster(db::Cluster::defaultFolder());
}

db::Server ownDatabase()
{
    db::Cluster cluster = ownCluster();
    cluster.start();
    db::Installation installation(cluster.server("postgres"));
    if (!installation.create("darevodu", "tenant", db::Installation::Demo()))
        installation.upgrade("darevodu");
    db::Server server = cluster.server("darevodu");
    server.user = "directory";
    server.searchPath = QStringList{"directory", "public"};
    return server;
}

// The reason why a known login may not be used, or "".
QString refusal(const db::Row& row, LoginKind kind)
{
    const QString call = "\r관리자에게 문의해주시기 바랍니다.", greeting = row.text("us_name") + "님,\r\r",
                  request = "\r\r관리자에게 문의하여 주시기 바랍니다.";
    const bool isStore =
        kind != LoginKind::HeadOffice && kind != LoginKind::Center && kind != LoginKind::Consignor;
    const bool isService = row.text("option_nm1") == "SERVICE";
    if (isStore && !row.isYes("store_use")) return greeting + "매장이 승인되지 않았습니다." + request;
    if (isStore && row.text("delete_yn") != "N") return greeting + "매장이 삭제되었습니다." + request;
    if (isStore && !isService) return row.text("option_nm4") + " ERP가 아닙니다." + call;
    if (!row.isYes("us_use_yn")) return greeting + "LogOn이 승인되지 않았습니다." + request;
    if (!isService) return row.text("option_nm4") + " ERP가 아닙니다." + call;
    if (row.text("server_use_yn") == "N") return "서버가 중지상태입니다." + call;
    if (row.text("server_state") == "2") return "서버가 점검상태입니다." + call;
    if (row.text("franchise_use") == "N") return "프랜차이즈가 중지상태입니다." + call;
    return {};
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
    if (ownServer.valid()) ownServer.wait();
    db::Cluster cluster = ownCluster();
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
    if (!usesOwnDatabase()) return findPublishedDirectory();
    try {
        // Again when another program has stopped it on leaving.
        for (int i = 0; i < 2 && !(isKnown() && own.isRunning()); ++i) {
            if (!ownServer.valid()) StartOwnDatabase();
            waiting::wait([](int milliseconds) {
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

// The only user that `password` or, without one, the key fits.
std::optional<Identity> identify(const QString& id, const QString& password, const QString& user)
{
    TDM& dm = TDM::instance();
    if (!PrepareNameServerSession() || !dm.ConnectNameServer()) return {};
    db::Rows rows;
    try {
        rows = dm.NameServer.query(R"(
            select u.us_idx, u.us_code, u.us_name, u.us_use_yn, u.us_fran_or_store, u.franchise_idx,
                   u.us_store_idx, f.franchise_nm, f.franchise_use, s.store_nm, s.store_use, s.delete_yn,
                   i.erp_caption, coalesce(i.erp_caption_use, 'N') as erp_caption_use,
                   n.server_ip, n.server_port, n.server_sid, n.server_id, n.server_pwd, n.server_use_yn,
                   n.server_state, o.option_nm1, o.option_nm4
            from directory.erp_user u
            left join directory.ecm_store_info s on s.store_idx = u.us_store_idx
            left join directory.erp_user_info i on i.us_idx = u.us_idx
            join directory.ecm_franchise f on f.franchise_idx = u.franchise_idx
            join directory.ecm_nameserver n on n.server_idx = f.brand_nameserver
            join directory.ecm_nameserver_ext e on e.server_idx = n.server_idx
            join directory.system_option_list o
              on o.option_type = 'POS_DIVISION' and o.option_cd = n.server_franchise_or_stand
            where case when :user::text is not null then u.us_idx = :user
                       when upper(u.us_code) = upper(:id) then directory.is_password(u.us_idx, :password)
                  end)",
                                   {{"id", id}, {"password", password}, {"user", user}});
    } catch (const db::Error& error) {
        qWarning("login: %s", error.what());
    }
    dm.NameServer.close();
    if (rows.size() != 1) return {};

    const db::Row row = rows.first();
    Identity identity{.kind = LoginKind(row.integer("us_fran_or_store")),
                      .id = row.text("us_code"),
                      .user = row.text("us_idx"),
                      .name = row.text("us_name"),
                      .franchise = row.text("franchise_idx"),
                      .store = row.text("us_store_idx"),
                      .server = tenantServer(row, dm.DirectoryServer)};
    if (const QString reason = refusal(row, identity.kind); !reason.isEmpty()) {
        ShowMsg(reason);
        return {};
    }
    identity.title = row.text(row.text("erp_caption_use") != "N"  ? "erp_caption"
                              : identity.kind == LoginKind::Store ? "store_nm"
                                                                  : "franchise_nm");
    return identity;
}

} // namespace

std::optional<Identity> AuthenticateUser(const QString& id, const QString& password)
{
    return identify(id, password, {});
}

std::optional<Identity> IdentifyUser(const QString& user)
{
    return identify({}, {}, user);
}

void ReLoginAndOpen(const QString& user, const QString& menuItem)
{
    const int links = ExecScalarInt(R"(
        select count(*) from erp_user_auto_login
        where (master_user_idx = :me and franchise_user_idx = :user)
           or (franchise_user_idx = :me and master_user_idx = :user))",
                                    {{"me", GetLoginUserIdx()}, {"user", user}});
    if (links > 0) emit TByteLogin::instance().userWanted(user, menuItem);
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
