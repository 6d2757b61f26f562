#pragma once
#include "screen/reports/report.h"

namespace test {

// What a description promises and the screen doesn't keep: columns that no statement fills, filters that no
// statement asks for, keys that captions name. Every list is filled on the way, as a user would. Empty when
// all is well.
QString faultsOf(ReportScreen& screen);

// A colleague works on the same: the rows of a work table once more, with 99 for each quantity.
void workBeside(const char* table, const char* key, const char* quantity);

// What the filters say that say anything, each behind its label; days and months count from today.
QString filtersOf(ReportScreen& screen);

// The amounts of a list, by their captions, that have no total at its foot.
QStringList withoutTotal(const grid::Grid& grid);

// What the bars of a chart say: for each series its name and values.
QString barsOf(const QWidget& screen, const char* chart);

} // namespace test
