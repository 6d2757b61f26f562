#include "common/vouchers.h"

#include "common/dm.h"
#include "common/franchise_group.h"
#include "common/login.h"

static db::Params place(const Voucher& voucher)
{
    const QString table = voucher.table;
    return {{"vouchers", voucher.home.isEmpty() ? db::Name(table) : db::Name(voucher.home, table)},
            {"key", db::Name(voucher.key)},
            {"code", voucher.code}};
}

QString readVoucherState(const Voucher& voucher)
{
    return tenant().value("select jeonpyo_state from :vouchers where :key = :code", place(voucher));
}

bool moveVoucher(const Voucher& voucher, const QString& from, const QString& to,
                 const QList<const char*>& dated)
{
    db::Transaction transaction(tenant());
    // A group master leaves no name in a member's voucher: its users are not known there.
    const qint64 moved = tenant().exec(
        R"(
        update :vouchers set jeonpyo_state = :to, upd_date = sysdate(), upd_id = coalesce(:user, upd_id)
        where :key = :code and jeonpyo_state = :from)",
        place(voucher) +
            db::Params{{"from", from}, {"to", to}, {"user", IsGroupMasterLogin() ? "" : GetLoginUserIdx()}});
    if (moved == 0) return false;
    for (const char* column : dated)
        tenant().exec("update :vouchers set :column = sysdate() where :key = :code",
                      place(voucher) + db::Params{{"column", db::Name(column)}});
    transaction.commit();
    return true;
}
