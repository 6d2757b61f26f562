#include "common/ordering/order_rules.h"

#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/options.h"
#include "common/switches.h"
#include "platform/ui/message.h"

static std::optional<db::Row> ask(const QByteArray& statement, const db::Params& params = {})
{
    try {
        if (!IsServerConnected(false)) return {};
        const db::Rows rows = tenant().query(statement, params);
        if (!rows.isEmpty()) return rows.first();
    } catch (const db::Error& error) {
        qWarning("order check: %s", error.what());
    }
    return {};
}

std::optional<StoreCredit> GetStoreCreditStatus(const QString& store, const QString& leftOut)
{
    const db::Rows rows =
        tenant().query("select * from store_credit(:store, :center, :left_out)",
                       {{"store", store}, {"center", GetFranchiseCenterIdx()}, {"left_out", leftOut}});
    if (rows.isEmpty()) return {};
    const db::Row row = rows.first();
    return StoreCredit{
        row.text("is_checked") == "t", row.decimal("credit_limit"),
        row.decimal("receivables"),    row.decimal("open_orders"),
        row.decimal("available"),      IsCenterOrderFranchiseKey() ? row.decimal("royalty") : db::Decimal()};
}

db::Decimal CheckOrderCreditLimit(const QString& voucher)
{
    if (!IsCenterOrderFranchiseKey()) return 0;
    const auto row = ask("select fn_balju_yeosin_check(:voucher) as rtn", {{"voucher", voucher}});
    return row ? row->decimal("rtn") : db::Decimal(-1);
}

QString CheckStoreOrderState()
{
    if (!ChecksStoreStanding()) return "정상";
    const auto row = ask("select fn_store_balju_check(:store) as rtn", {{"store", GetStoreIdx()}});
    return row ? row->text("rtn") : "미확인 상태입니다.";
}

bool CheckHolidayOrder(QDate shipDay)
{
    if (!IsCenterOrderFranchiseKey()) return true;
    const auto row = ask("select fn_balju_holiday_check(:franchise, :day) as result",
                         {{"day", shipDay.toString(Qt::ISODate)}});
    if (row && row->text("result") == "정상") return true;
    ShowMsg(row ? "발주등록을 할 수 없습니다(" + row->text("result") + ")"
                : QString("오류가 발생하였습니다."));
    return false;
}

QString GetSyncCenterCode()
{
    if (!IsWelfareOrderClient()) return {};
    const db::Rows rows = readRowsOnce("select pramo_sync_center_code()", {}, tenant().changes());
    return rows.isEmpty() || rows.text(0, 0) == "NULL" ? QString() : rows.text(0, 0);
}

bool CheckTransferSlipEditable(const QString& transfer, bool showMessages)
{
    const auto row =
        ask("select store_idx, jeonpyo_state from erp_store_transfer where transfer_idx = :transfer",
            {{"transfer", transfer}});
    if (!row) return false;
    QString refusal;
    if (row->text("jeonpyo_state") != "N")
        refusal = "수정할 수 없는 상태입니다.";
    else if (IsStoreLogin() && row->text("store_idx") != GetStoreIdx())
        refusal = "타매장 전표는 수정이 불가합니다.";
    if (showMessages && !refusal.isEmpty()) ShowMsg(refusal);
    return refusal.isEmpty();
}

bool IsAutoOrderConfirmOn()
{
    return ask(R"(select from erp_config_setup
                  where store_idx = :franchise and fran_or_store_or_brand = '1'
                    and option_name = 'AUTO_BALJU_CONFIRM' and use_yn = 'Y')")
        .has_value();
}
