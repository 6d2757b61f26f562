#pragma once
#include "platform/office/error.h"

#include <QStringList>

namespace office {

// What one sheet says, as text: numbers without thousands commas and exponents, days as YYYY-MM-DD. Cells
// behind the last filled one of a row are missing.
struct Table {
    QString name;
    QList<QStringList> rows;
    bool isActive = false; // it was in front when the workbook was saved

    QString cell(int row, int column) const { return rows.value(row).value(column); }
};

// Reads an .xls or .xlsx file, whatever its name says.
QList<Table> readWorkbook(const QString& path);
// The sheet that the user sees on opening it.
Table readActiveSheet(const QString& path);

} // namespace office
