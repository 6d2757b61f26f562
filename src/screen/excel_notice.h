#pragma once
#include "platform/grid/grid.h"

// Like `ExportGridToExcel` (excel.h), but it both opens the workbook and says where it lies.
bool ExportGridToExcelAndTell(const QString& fileName, const QString& sheetName, const grid::Grid& grid);
