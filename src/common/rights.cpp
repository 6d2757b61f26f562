#include "common/rights.h"

#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/main_menu.h"
#include "common/options.h"
#include "platform/ui/message.h"

bool CheckErpPermission(bool showMessage)
{
    if (!IsStoreLogin()) return true;
    if (!IsServerConnected(showMessage)) return false;
    // Two rows of a store contradict each other and give no right.
    const db::Rows rows =
        readRowsToShow("select erp_use from directory.edm_store_erp where erp_store_idx = :store",
                       {{"store", GetStoreIdx()}});
    if (rows.size() == 1 && rows.first().isYes("erp_use")) return true;
    if (showMessage) ShowMsg("ERP 사용권한이 없습니다.\r관계자에게 문의 바랍니다.");
    return false;
}

bool CheckErpMasterControl(const QString& store, bool showMessage)
{
    if (!IsStoreLogin()) return true;
    if (!IsServerConnected(showMessage)) return false;
    if (LookupFieldValue(
            "select erp_master_control from directory.edm_store_erp where erp_store_idx = :store",
            {{"store", store.isEmpty() ? GetStoreIdx() : store}}) == "E")
        return true;
    if (showMessage) ShowMsg("볼나ERP에서는 사용이 제한되었습니다.\r볼나POS에서 사용해주십시오.");
    return false;
}

static QStringList itemsBelow(const MenuItem& group)
{
    QStringList names;
    for (const MenuItem& item : group.items)
        names << item.name.toUpper() << itemsBelow(item);
    return names;
}

QStringList WithheldMenuItems(const QString& user, const QString& store)
{
    QStringList names;
    for (const db::Row& row : readRows(R"(
             select upper(esc_menu) as item, esc_master_or_sub from esc_admin
             where esc_store_idx = :owner and esc_fran_or_store = :side and esc_user_idx = :user
               and esc_use_yn = 'N')",
                                       {{"owner", store.isEmpty() ? GetFranchiseIdx() : store},
                                        {"side", store.isEmpty() ? "1" : "2"},
                                        {"user", user}})) {
        const MenuItem* item = MainMenu::instance().find(row.text("item"));
        if (item && item->isGroup())
            names << row.text("item") << itemsBelow(*item);
        else if (row.text("esc_master_or_sub") == "S")
            names << row.text("item");
    }
    return names;
}

bool IsMenuUsableForUser(const QString& menuItem)
{
    return !WithheldMenuItems(GetLoginUserIdx(), IsStoreLogin() ? GetStoreIdx() : QString())
                .contains(menuItem.toUpper());
}

bool IsBrandManagedUser()
{
    requireServer(); // "no" shows every store
    return IsBrandSelectByUser() &&
           LookupFieldValue("select us_ctrl_store_type from directory.erp_user where us_idx = :user") == "2";
}

bool IsSmsRegistered()
{
    return ExecScalarInt("select count(*) from directory.msg_smsinfo where top_lev_idx = :franchise and "
                         "user_idx = :user") > 0;
}
