#pragma once
#include "platform/grid/sheet.h"

// Where a workbook goes. Asks before it replaces one, which may be another store's or have been worked on;
// who keeps that gets the next free name. All exports below go by it.
QString workbookPath(const QString& folder, const QString& fileName);

// Says that there is nothing to write, and returns false.
bool refuseExport();

// What becomes of a workbook in the folder `Report`. Of one in `Excel` its user is always told.
struct Export {
    bool toReport = true;
    bool opens = true;  // in the desktop's program; else its user is told where it lies
    bool tells = false; // also of one that was opened
};

// Without a sheet it refuses. Nothing is left behind when it fails.
bool ExportWorkbookToExcel(const QString& fileName, const QList<office::Sheet>& sheets,
                           const Export& how = {});

// A grid as it is shown; an empty one is refused.
bool ExportGridToExcel(const QString& fileName, const QString& sheetName, const grid::Grid& grid,
                       const Export& how = {});

// A sheet for each value of the field `key`, named by the field `name` and in its order, each with its own
// totals.
bool ExportDistinctToExcel(const QString& fileName, const QByteArray& key, const QByteArray& name,
                           const grid::Grid& grid);

// In the desktop's program; where there is none, it says where the workbook lies.
void OpenWorkbook(const QString& path);
