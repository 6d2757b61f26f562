#pragma once
#include "screen/reports/report.h"

namespace finance {

// What the sheets of this room, which read like printed forms, have in common.

inline constexpr grid::Format Won = grid::Money.unit("원").wide(100);

// Lines whose field `is_total` isn't empty stand out.
grid::Style totalsInBold(const db::Row& row);

// From now on a column that is `oncePerGroup` has one cell for each group of the grid's only break, and a
// group without a label in the second column has its name across both.
void mergeGroups(grid::Grid& grid);

// The toolbar's Excel for a list that has figures once this field of its first row is filled.
std::function<void(ReportScreen&)> exportWhenFilled(const char* field);

// What tills and stores call today: it runs until six in the morning.
QDate businessDay();

// False, with a message, for a login that is neither of a franchise nor of a store.
bool maySeeProfits();

} // namespace finance
