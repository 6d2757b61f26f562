#pragma once
#include "common/options.h"
#include "ordering/orders/paper/statement_rows.h"
#include "ordering/orders/paper/tax_invoice.h"
#include "subjects/store_filter.h"
#include "subjects/voucher_states.h"

// What the screens of store vouchers have in common.
namespace ordering::orders {

// Whose vouchers: member of the franchise group, brand, store, centres.
QList<MakeFilter> voucherOwners();
MakeFilter allTicked(const QByteArray& name, const char* object, const QString& label,
                     const Choices& choices);
MakeFilter orderStates(const Choices& states); // all ticked
MakeFilter orderKinds();                       // the usual ones ticked

MakeFilter orderCourse(); // of delivery
// Both can be left out. How they begin is kept under the option, if there is one.
MakeFilter orderDays(const char* option, const OptionUse& standard);
MakeFilter shipDays(const char* option, const OptionUse& standard);

// The orders of these states, and the lines of the one under the cursor.
List orderList(const Choices& states);
List orderLines(bool withPartner = true); // what the logistics partner reports, where there is one
// For `Report::given`: these values, and all that the two lists ask for where a screen has no filter.
db::Params orderValues(const db::Params& own = {});
// `:homes` and `:vouchers` of the ticked orders, or else of the current one.
std::optional<db::Params> chosenOrders(ReportScreen& screen);

// "재고조회": the history of the current line's material.
Action showStock(const char* name);

// "미리보기" of the main toolbar: the current order in its entry dialog.
void openOrder(ReportScreen& screen);

// "거래명세서": prints the ticked vouchers, or else the current one.
Action printStatements(StatementKind kind);
// "개별 세금계산서" and "기간 세금계산서": the same vouchers.
Action printTaxInvoices(BillKind kind);
// What sums up a period, or goes on to the books, says before that without ticks it holds one order of many.
QString currentAlone(ReportScreen& screen);

} // namespace ordering::orders
