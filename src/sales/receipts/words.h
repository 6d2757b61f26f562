#pragma once
#include "screen/reports/buttons.h"
#include "screen/reports/report.h"
#include "subjects/filters.h"

#include <QEvent>

// What the reports of this room have in common.
namespace sales::receipts {

using grid::Centre, grid::Column, grid::Count, grid::Day, grid::Moment, grid::Money, grid::RowCount,
    grid::Sum;

inline constexpr grid::Format Receipt = Centre.wide(150), Name = grid::Text.wide(150),
                              Clock = Centre.wide(70);

// Brand, store and period, and then a screen's own.
QList<MakeFilter> storesAndPeriod(const StoreFilter::Options& store = {}, const QList<MakeFilter>& more = {});
// `:name`, one of the names that a statement finds for the `:stores` that are meant when it is filled.
MakeFilter nameInStores(const QByteArray& name, const char* object, const QString& label,
                        const char* statement);
// A month that also has the words %m%, its number, and %mm_1% and %mm_2%, the two months before it.
MakeFilter monthWithWords(const QString& label);

// The list goes to the workbook "title(period)", also when it is empty.
List exported(const QString& title, List list);
bool wasFilled(ReportScreen& screen, int list);

Column paymentState(); // of the field cancel_yn
// From the price to the discount, under the names of sale_line.
grid::Columns soldGoodsFigures();

} // namespace sales::receipts
