#include "common/ordering/goods_payment.h"

#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"

GoodsPaymentSettings GetGoodsPaymentSettings(const QString& franchise)
{
    const db::Rows rows = readRows(R"(select ksanp_use_yn, ksanp_compname, ksanp_compno, ksanp_bankkey
        from directory.edm_ksanp where franchise_idx = :franchise)",
                                   {{"franchise", franchise}});
    if (rows.size() != 1) return {};
    const db::Row row = rows.first();
    return {row.isYes("ksanp_use_yn"), row.text("ksanp_compname"), row.text("ksanp_compno"),
            row.text("ksanp_bankkey")};
}

bool SaveGoodsPaymentSettings(const QString& franchise, const GoodsPaymentSettings& settings)
{
    try {
        requireServer();
        const db::Params values{{"franchise", franchise},
                                {"use", settings.use ? "Y" : "N"},
                                {"company", settings.companyName.trimmed()},
                                {"management", settings.managementCode.trimmed()},
                                {"account", settings.accountCode.trimmed()}};
        db::Transaction transaction(tenant());
        // One after the other: two contracts would read as none.
        tenant().query("select pg_advisory_xact_lock(hashtext('edm_ksanp'), hashtext(:franchise))",
                       {{"franchise", franchise}});
        if (tenant().exec(R"(update directory.edm_ksanp
                set ksanp_use_yn = :use, ksanp_compname = :company, ksanp_compno = :management,
                    ksanp_bankkey = :account
                where franchise_idx = :franchise)",
                          values) == 0)
            tenant().exec(R"(insert into directory.edm_ksanp
                    (franchise_idx, ksanp_use_yn, ksanp_compname, ksanp_compno, ksanp_bankkey)
                    values (:franchise, :use, :company, :management, :account))",
                          values);
        transaction.commit();
        return true;
    } catch (const db::Error& error) {
        ShowFailure("저장에 실패하였습니다.", error);
        return false;
    }
}

bool IsGoodsPaymentEnabled()
{
    return GetGoodsPaymentSettings(GetFranchiseIdx()).use;
}

int CheckGoodsPaymentOrder()
{
    if (!IsStoreLogin()) return 0;
    try {
        return LookupFieldValue("select fn_ksanp_balju_check(:franchise, :store)", {{"store", GetStoreIdx()}})
            .toInt();
    } catch (const db::Error& error) {
        qWarning("orders that wait for payment: %s", error.what());
        return 0;
    }
}
