#pragma once
#include <QString>

// The pages of the goods-payment service. It talks to the user itself and enters payments in erp_loan. Both
// are true when the browser was started.

// For a received order with at least one quantity.
bool StartGoodsPayment(const QString& order);
// The contract of a store; says what the franchise's settings lack for it.
bool CheckGoodsPaymentReady(const QString& store);
