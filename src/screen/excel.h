#pragma once
#include "platform/grid/grid.h"
#include "platform/office/workbook.h"

struct ExcelSheet {
    QString name;
    const grid::Grid* grid;
    QString heading = {};                        // a row above the captions
    std::shared_ptr<const grid::Grid> page = {}; // keeps a grid that was made for this sheet
};

// The sheet itself or, of a grid with pages, one for each: named like its tab, and with fields of its first
// row in the heading.
QList<ExcelSheet> sheetsOf(const ExcelSheet& sheet);

// Where a workbook goes. Asks before it replaces one, which may be another store's or have been worked on;
// who keeps that gets the next free name. All exports below go by it.
QString workbookPath(const QString& folder, const QString& fileName);

// Says that there is nothing to write, and returns false.
bool refuseExport();

// To the folder `Report` or `Excel`, as below; without a sheet it refuses.
bool ExportSheets(const QString& fileName, const QList<ExcelSheet>& sheets, bool toReport);

// Writes grids as they are shown to a workbook in the folder `Excel`, opens it and says where it lies.
// Nothing is left behind when it fails.
bool ExportToExcelFolder(const QString& fileName, const QList<ExcelSheet>& sheets);
// The same for a sheet that no grid shows.
bool ExportSheetToExcelFolder(const QString& fileName, const office::Sheet& sheet);

// Writes to the folder `Report` and opens the result in the desktop's program.
bool ExportGridToExcel(const QString& fileName, const QString& sheetName, const grid::Grid& grid,
                       bool open = true);

// The same, but it also says where the workbook lies.
bool ExportGridToExcelAndTell(const QString& fileName, const QString& sheetName, const grid::Grid& grid);

// The same with several sheets.
bool ExportWorkbookToExcel(const QString& fileName, const QList<ExcelSheet>& sheets, bool open = true);

// The same with a sheet for each value of the field `key`, named by the field `name` and in its order, each
// with its own totals.
bool ExportDistinctToExcel(const QString& fileName, const QByteArray& key, const QByteArray& name,
                           const grid::Grid& grid);

// The same for a sheet that no grid shows, such as a form to be filled in.
bool ExportSheetToExcel(const QString& fileName, const office::Sheet& sheet);
// The same with several; their names are made fit and different.
bool ExportSheetsToExcel(const QString& fileName, QList<office::Sheet> sheets);

// In the desktop's program; where there is none, it says where the workbook lies.
void OpenWorkbook(const QString& path);
