#pragma once
#include "sales/days/words.h"

namespace sales::days {

// How the lists of stores, and the windows behind them, tell the payments apart.
enum class Payments {
    Plain,
    WithCards,    // change given on certificates is taken off the cash; the card companies stand below
    WithGiftCards // electronic ones are taken out of the certificates
};

// One row for each store, with or without sales: its figures from `:from` to `:to`, refunds of earlier days
// taken off. The list lacks its workbook and what a double click opens.
Report storeSales(const char* name, const QString& title, Payments payments, const QList<MakeFilter>& filters,
                  const grid::Columns& figures);
// The same with the card companies; `span` and `word` name the sheets.
Report storeSalesWithCards(const char* name, const QString& title, const MakeFilter& days,
                           const QString& span, const QString& word);

// The bills of the store of `row` on the day of the list, or its days over the period.
void showBillList(ReportScreen& owner, const db::Row& row, Payments payments);
void showStoreDays(ReportScreen& owner, const db::Row& row, Payments payments);

// Puts further columns behind the one of that field.
grid::Columns withColumnsAfter(grid::Columns columns, const QByteArray& field, const grid::Columns& further);

} // namespace sales::days
