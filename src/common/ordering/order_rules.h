#pragma once
#include "platform/db/decimal.h"

#include <optional>
#include <QDate>

// What several screens ask before a voucher of a store goes ahead. Without an answer they refuse.

struct StoreCredit {
    bool isChecked; // the limit is in use
    db::Decimal limit, receivables, openOrders;
    db::Decimal available; // may be below 0
    db::Decimal royalty;   // due, and on no order yet
};
// The voucher, one that is being edited, isn't counted. Nothing for an unknown store; throws what the
// database says.
std::optional<StoreCredit> GetStoreCreditStatus(const QString& store, const QString& leftOut = {});

// Below 0 the order can't be submitted: the store's credit is exceeded. Asked for one chain only, else 0.
db::Decimal CheckOrderCreditLimit(const QString& voucher);
// "정상" when the store that is logged in may order; else the reason.
QString CheckStoreOrderState();
// Stores may order for that day; otherwise the user is told. Asked for one chain only.
bool CheckHolidayOrder(QDate shipDay);
// The centre of the logistics partner, for the chain that has one.
QString GetSyncCenterCode();
bool CheckTransferSlipEditable(const QString& transfer, bool showMessages);
bool IsAutoOrderConfirmOn();
