#pragma once
#include "ordering/orders/paper/statement_rows.h"
#include "platform/print/document.h"

namespace ordering::orders {

// Which copies of a page are printed.
enum class StatementCopies { Both, Supplier, Receiver };

// Two copies of a page on a sheet, one above the other, or each on a sheet of its own.
printing::Document drawStatements(const StatementRows& rows, StatementCopies copies = StatementCopies::Both);

inline const printing::Style centred{.align = Qt::AlignCenter},
    right{.align = Qt::AlignRight | Qt::AlignVCenter};

// "123-45-67890"
QString businessNumber(const QString& digits);

} // namespace ordering::orders
