#pragma once
#include "screen/report.h"

// Windows about one bill, or the bills of one store, that several sales screens open.

// The bills of the store of `row` on a day.
void showBillList(ReportScreen& owner, const db::Row& row);

struct ReceiptBill {
    QString store, day, number, time, cashier; // as the bill list shows them
    int sequence;
    db::Decimal net, tax, serviceCharge, total;
    QString giftCertificate = {}; // only its lines, when it is given
};
void showReceipt(const ReceiptBill& bill, QWidget* owner);

// What a customer has paid in advance, and how it was used.
void showCustomerDeposit(ReportScreen& owner, const QString& store, const QString& customer);
