#pragma once
#include "screen/launchers.h"
#include "screen/report.h"

// Windows about one bill, or the bills of one store, that several sales screens open.

// The bills of the store of `row` on a day.
void showBillList(ReportScreen& owner, const db::Row& row);

using launch::ReceiptBill;
void showReceipt(const ReceiptBill& bill, QWidget* owner);

// What a customer has paid in advance, and how it was used.
void showCustomerDeposit(ReportScreen& owner, const QString& store, const QString& customer);
