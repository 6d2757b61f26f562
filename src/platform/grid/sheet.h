#pragma once
#include "platform/grid/grid.h"
#include "platform/office/workbook.h"

namespace grid {

// The grid as it is shown: captions, lines, subtotals, totals. Columns that are for the workbook only are
// added.
office::Sheet sheetOf(const Grid& grid, const QString& name);
// It keeps a grid that was made for it.
office::Sheet sheetOf(const std::shared_ptr<const Grid>& grid, const QString& name);
// That sheet or, of a grid with pages, one for each: named like its tab, and with fields of its first row in
// the title.
QList<office::Sheet> sheetsOf(const Grid& grid, const QString& name, const QString& title);

} // namespace grid
