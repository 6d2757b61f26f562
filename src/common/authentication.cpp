#include "common/authentication.h"

#include "common/dm.h"
#include "platform/db/cluster.h"
#include "platform/db/installation.h"
#include "platform/ui/message.h"

namespace {

// The database of a program that was never told of a server: its own, with the demo chain to try it on.
db::Server ownDatabase()
{
    static db::Cluster cluster(db::Cluster::defaultFolder());
    cluster.start();
    db::Installation(cluster.server("postgres")).create("darevodu", "tenant", db::Installation::Demo());
    db::Server server = cluster.server("darevodu");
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
        server.user = account;
        server.password = row.text("server_pwd");
    }
    if (!row.isNull("server_sid")) server.database = row.text("server_sid");
    server.searchPath = QStringList{account, "public"};
    return server;
}

} // namespace

bool PrepareNameServerSession()
{
    TDM& dm = TDM::instance();
    if (!dm.DirectoryServer.database.isEmpty()) return true;
    try {
        dm.DirectoryServer = ownDatabase();
        return true;
    } catch (const std::exception& error) {
        ShowMsg("서버 접속에 실패하였습니다.\r" + QString::fromUtf8(error.what()));
        return false;
    }
}

std::optional<Identity> AuthenticateUser(const QString& id, const QString& password)
{
    TDM& dm = TDM::instance();
    if (!PrepareNameServerSession() || !dm.ConnectNameServer()) return {};
    db::Rows rows;
    try {
        rows = dm.NameServer.query(R"(
            select u.us_idx, u.us_name, u.us_use_yn, u.us_fran_or_store, u.franchise_idx, u.us_store_idx,
                   f.franchise_nm, f.franchise_use, s.store_nm, s.store_use, s.delete_yn,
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
            where upper(u.us_code) = upper(:id) and u.us_pass = crypt(upper(:password), u.us_pass))",
                                   {{"id", id}, {"password", password}});
    } catch (const db::Error& error) {
        qWarning("login: %s", error.what());
    }
    dm.NameServer.close();
    if (rows.size() != 1) return {};

    const db::Row row = rows.first();
    Identity identity{.kind = LoginKind(row.integer("us_fran_or_store")),
                      .user = row.text("us_idx"),
                      .name = row.text("us_name"),
                      .franchise = row.text("franchise_idx"),
                      .store = row.text("us_store_idx")};
    if (const QString reason = refusal(row, identity.kind); !reason.isEmpty()) {
        ShowMsg(reason);
        return {};
    }
    if (row.text("erp_caption_use") != "N") {
        identity.caption = row.text("erp_caption");
    } else {
        identity.caption = row.text(identity.kind == LoginKind::Store ? "store_nm" : "franchise_nm");
    }
    identity.server = tenantServer(row, dm.DirectoryServer);
    return identity;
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
    }
}
