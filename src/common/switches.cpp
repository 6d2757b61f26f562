#include "common/switches.h"

#include "common/dm.h"
#include "common/login.h"

bool Switch::operator()() const
{
    const bool isRightLogin = login == Anyone || (login == StoreLogin && IsStoreLogin()) ||
                              (login == NoStoreLogin && !IsStoreLogin()) ||
                              (login == CenterLogin && IsCenterLogin()) ||
                              (login == HeadOfficeLogin && IsHeadOfficeLogin());
    return isRightLogin && keys().contains(GetFranchiseIdx()) != exceptThese;
}

bool StoreSwitch::operator()() const
{
    return IsStoreLogin() && QString(stores).split(' ').contains(GetStoreIdx());
}

bool IsCenterOrderFranchise()
{
    return !IsStoreLogin() || IsCenterOrderFranchiseKey();
}

bool CanDeleteStoreOrder()
{
    return IsStoreLogin() || GetFranchiseIdx() != "F21102600003" || GetLoginUserIdx() == "I21102600014";
}

bool IsMaintenanceMode()
{
    const QString word = ODU_MAINTENANCE_WORD;
    const QString mode = TDM::instance().IniInfo.ReadString("OPTION", "MODE", "NORMAL");
    return !word.isEmpty() && mode.trimmed().compare(word, Qt::CaseInsensitive) == 0;
}

bool IsLiveNameServer()
{
    if (!IsServerConnected(false)) return false;
    try {
        return tenant().value(R"(select e.is_demo from directory.ecm_franchise f
            join directory.ecm_nameserver_ext e on e.server_idx = f.brand_nameserver
            where f.franchise_idx = :franchise)") == "N";
    } catch (const db::Error& error) {
        qWarning("kind of the server: %s", error.what());
        return false;
    }
}
