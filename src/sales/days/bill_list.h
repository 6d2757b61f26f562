#pragma once
#include "screen/reports/report.h"
#include "subjects/launchers.h"

namespace sales::days {

// Windows about one bill that several sales screens open.

using launch::ReceiptBill;
void showReceipt(const ReceiptBill& bill, QWidget* owner);

// What a customer has paid in advance, and how it was used.
void showCustomerDeposit(ReportScreen& owner, const QString& store, const QString& customer);

} // namespace sales::days
