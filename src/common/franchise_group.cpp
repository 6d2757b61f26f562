#include "common/franchise_group.h"

#include "common/choices.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/options.h"

QString GetFranchiseGroupRole()
{
    static std::optional<QString> role;
    static const auto forget =
        QObject::connect(&TByteLogin::instance(), &TByteLogin::OnChange, [] { role.reset(); });
    if (!role && IsServerConnected(false)) role = GetFranchiseErpOption("FRANCHISE_GROUP_MASTER");
    return role.value_or(QString());
}

bool IsGroupMasterLogin()
{
    return !IsStoreLogin() && GetFranchiseGroupRole() == "M";
}

Choices groupFranchiseChoices(const QString& first, bool withOwn)
{
    const bool isMaster = IsGroupMasterLogin();
    return choicesOf(
        R"(select franchise_idx, franchise_nm from (
            select franchise_idx, franchise_nm from directory.ecm_franchise
            where franchise_idx = :own and :with_own
            union all
            select franchise_idx, franchise_nm from ecm_franchise_group
            where master_franchise_idx = :own and franchise_idx <> :own and is_use = 'Y' and :is_master) f
        order by franchise_nm)",
        {{"own", GetFranchiseIdx()}, {"with_own", withOwn || !isMaster}, {"is_master", isMaster}},
        isMaster ? first : QString());
}

QStringList GetFranchiseGroupSeq(const QString& id)
{
    QStringList ids{id};
    if (GetFranchiseGroupRole() != "M") return ids;
    for (const db::Row& member : readRows(R"(select sub_no from ecm_franchise_group
             where master_franchise_idx = :own and franchise_idx <> :own and is_use = 'Y' order by franchise_nm)",
                                          {{"own", GetFranchiseIdx()}}))
        ids += id + member.text("sub_no");
    return ids;
}
