#pragma once
#include <QStringList>

namespace test {

// What another program makes of a file: "xls", "html", "csv", "pdf". The result lies beside the file.
QString convert(const QString& file, const QString& format);

// The cells of a workbook as LibreOffice shows them, with their spans, colours and numbers:
// "1,235 bgcolor=#FFFF00 sdval=1234.56".
QStringList shownCells(const QString& workbook);

} // namespace test
