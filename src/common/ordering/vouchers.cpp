#include "common/ordering/vouchers.h"

#include "common/dm.h"
#include "common/franchise_group.h"
#include "common/login.h"

QString readVoucherState(const Voucher& voucher)
{
    const db::Params code{{"key", db::Name(voucher.key)}, {"code", voucher.code}};
    const QString table = voucher.table;
    if (voucher.home.isEmpty())
        return tenant().value(
            "select :state from :vouchers where :key = :code",
            code + db::Params{{"vouchers", db::Name(table)},
                              {"state", db::Name(voucher.state ? voucher.state : "jeonpyo_state")}});
    return tenant().value("select jeonpyo_state from :vouchers where home = :home and :key = :code",
                          code + db::Params{{"vouchers", db::Name(table + "_all")}, {"home", voucher.home}});
}

static bool moveByOwnColumn(const Voucher& voucher, const QString& from, const QString& to,
                            const QStringList& dated)
{
    QByteArray changes = ":state = :to";
    db::Params params{{"vouchers", db::Name(voucher.table)},
                      {"key", db::Name(voucher.key)},
                      {"state", db::Name(voucher.state)},
                      {"code", voucher.code},
                      {"from", from},
                      {"to", to}};
    for (const QString& column : dated) {
        const QByteArray name = "dated_" + QByteArray::number(params.size());
        changes += ", :" + name + " = sysdate()";
        params += {name, db::Name(column)};
    }
    if (voucher.changer) {
        changes += ", :changer = :user";
        params += db::Params{{"changer", db::Name(voucher.changer)}, {"user", GetLoginUserIdx()}};
    }
    return tenant().exec("update :vouchers set " + changes + " where :key = :code and :state = :from",
                         params) > 0;
}

bool moveVoucher(const Voucher& voucher, const QString& from, const QString& to, const QStringList& dated)
{
    if (voucher.state) return moveByOwnColumn(voucher, from, to, dated);
    return tenant()
        .query(
            R"(select move_voucher(coalesce(:home, current_schema()), :vouchers, :key, :code, :from, :to, :user,
                                      :dated, :is_signed) as moved)",
            {{"home", voucher.home},
             {"vouchers", voucher.table},
             {"key", voucher.key},
             {"code", voucher.code},
             {"from", from},
             {"to", to},
             {"user", GetLoginUserIdx()},
             {"dated", dated},
             // A group master leaves no name in a member's voucher: its users are not known there.
             {"is_signed", !IsGroupMasterLogin()}})
        .first()
        .flag("moved");
}
