#pragma once
#include "ordering/statement_rows.h"
#include "screen/vouchers.h"

// What the screens of store vouchers have in common.
namespace ordering {

// Whose vouchers: member of the franchise group, brand, store, centres.
QList<MakeFilter> voucherOwners();
MakeFilter orderStates(const Choices& states); // all ticked
MakeFilter orderKinds();                       // the usual ones ticked

// The lines of the order under the cursor of the list before.
List orderLines();
// `:amounts` of vouchers and `:prices` of their lines are 1, or 0 for a login that must not see them.
db::Params shownMoney();

// "거래명세서": prints the ticked vouchers, or else the current one.
Action printStatements(StatementKind kind);

} // namespace ordering
