#pragma once
#include "platform/print/preview.h"

namespace db {
class Rows;
}

namespace ordering::orders {

enum class BillKind { Voucher = 1, Store };

// Tax invoices over the vouchers that the caller keeps in erp_group_temp under the key: one for each voucher,
// or one for each store (and centre, where centres are the suppliers).
class TfmPrintBillList1 : public printing::Preview {
    Q_OBJECT
  public:
    TfmPrintBillList1(const QString& groupTempIdx, BillKind kind, QWidget* owner);
};

// Every invoice twice: the supplier's copy and, below a line to cut along, the receiver's.
printing::Document drawTaxInvoices(const db::Rows& rows);

} // namespace ordering::orders
