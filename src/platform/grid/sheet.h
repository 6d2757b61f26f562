#pragma once
#include "platform/grid/grid.h"
#include "platform/office/workbook.h"

namespace grid {

// The grid as it is shown: captions, lines, subtotals, totals. Columns that are for the workbook only are
// added.
office::Sheet sheetOf(const Grid& grid, const QString& name);

} // namespace grid
