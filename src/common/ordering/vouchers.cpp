#include "common/ordering/vouchers.h"

#include "common/dm.h"
#include "common/franchise_group.h"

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

static db::Rows moveByOwnColumn(const Voucher& like, const QStringList& codes, const QStringList& from,
                                const QString& to, const QStringList& dated)
{
    const db::Params vouchers{
        {"vouchers", db::Name(like.table)}, {"key", db::Name(like.key)}, {"codes", codes}};
    // All of them before the first takes the stock's lock.
    if (codes.size() > 1)
        tenant().exec("select from :vouchers where :key = any(:codes) order by :key for update", vouchers);
    QByteArray changes = ":state = :to";
    db::Params params = vouchers + db::Params{{"state", db::Name(like.state)}, {"from", from}, {"to", to}};
    for (const QString& column : dated) {
        const QByteArray name = "dated_" + QByteArray::number(params.size());
        changes += ", :" + name + " = sysdate()";
        params += {name, db::Name(column)};
    }
    if (like.changer) {
        changes += ", :changer = :user";
        params += db::Params{{"changer", db::Name(like.changer)}};
    }
    return tenant().query("update :vouchers set " + changes + R"(
        from unnest(:codes::text[], :from::text[]) seen (of_code, of_state)
        where :key = of_code and :state = of_state returning of_code)",
                          params);
}

QStringList moveVouchers(const QList<Voucher>& vouchers, const QStringList& from, const QString& to,
                         const QStringList& dated)
{
    if (vouchers.isEmpty()) return {};
    const Voucher& like = vouchers.first();
    QStringList homes, codes, moved;
    for (const Voucher& voucher : vouchers) {
        homes += voucher.home;
        codes += voucher.code;
    }
    const db::Rows rows =
        like.state ? moveByOwnColumn(like, codes, from, to, dated)
                   : tenant().query(
                         R"(select move_vouchers(:homes, :vouchers, :key, :codes, :from, :to, :user,
                                                                   :dated, :is_signed))",
                         {{"homes", homes},
                          {"vouchers", like.table},
                          {"key", like.key},
                          {"codes", codes},
                          {"from", from},
                          {"to", to},
                          {"dated", dated},
                          // A group master leaves no name in a member's voucher: its users
                          // are not known there.
                          {"is_signed", !IsGroupMasterLogin()}});
    for (const db::Row& row : rows)
        moved += rows.text(row.index(), 0);
    return moved;
}

bool moveVoucher(const Voucher& voucher, const QString& from, const QString& to, const QStringList& dated)
{
    return !moveVouchers({voucher}, {from}, to, dated).isEmpty();
}
