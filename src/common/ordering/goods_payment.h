#pragma once
#include <QString>

// The contract of a franchise with the service through which its stores pay for what they have received.
struct GoodsPaymentSettings {
    bool use = false;
    QString companyName, managementCode, accountCode;
    bool operator==(const GoodsPaymentSettings&) const = default;
};
GoodsPaymentSettings GetGoodsPaymentSettings(const QString& franchise);
// False, after a message, when it wasn't saved.
bool SaveGoodsPaymentSettings(const QString& franchise, const GoodsPaymentSettings& settings);
bool IsGoodsPaymentEnabled();

// The orders that the store of the login has to pay before it may order again; 0 for others and on a failure.
int CheckGoodsPaymentOrder();
