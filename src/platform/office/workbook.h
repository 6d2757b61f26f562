#pragma once
#include "platform/db/decimal.h"
#include "platform/office/error.h"

#include <functional>
#include <QColor>
#include <QDate>
#include <QDateTime>
#include <QStringList>
#include <variant>

namespace office {

// How a cell looks. What is left unset comes from the row, then from the column.
struct Style {
    QString format = {}; // Excel's own notation: "#,##0.##", "0.0%"
    Qt::Alignment alignment = {};
    QColor color = {}, background = {};
    bool bold = false;
    int points = 0; // size of the font

    bool operator==(const Style&) const = default;
};

inline const Style headerStyle{
    .alignment = Qt::AlignCenter, .background = QColor(0xdd, 0xe5, 0xee), .bold = true};
inline const Style subtotalStyle{.background = QColor(0xf3, 0xf3, 0xe8)};
inline const Style totalStyle{.background = QColor(0xe8, 0xe8, 0xd4), .bold = true};

// Text stays text, whatever it looks like; numbers and dates can be calculated with.
using Content = std::variant<std::monostate, QString, db::Decimal, QDate, QDateTime>;

struct Cell {
    Content content = {};
    Style style = {};
    int columnSpan = 1, rowSpan = 1; // the cells that lie under a merged one are left out, whatever they hold
};

struct Row {
    QList<Cell> cells = {};
    Style style = {};
    double height = 0; // in points; 0 is the usual height
};

struct Column {
    QString title = {};
    double width = 10; // in characters; in a workbook it grows with its numbers
    Style style = {};
};

// The width in characters of a column that is so many pixels wide on the screen.
double widthOfPixels(int pixels);

struct Sheet {
    QString name;
    QString title = {}; // a row of its own, above the headers and across all columns
    QList<Column> columns = {};
    QList<Row> header = {}; // without any, the titles of the columns
    // Fills the next row of the body, whose list of cells comes empty. Returns false after the last.
    std::function<bool(Row&)> next = {};
    QList<Row> rows = {}; // below those: the totals, or all that a small sheet holds
    int frozenColumns = 0;
    bool lines = true; // around the cells
};

// Writes the sheets one after the other and returns the path. An existing file is replaced, and only by a
// complete one.
QString writeWorkbook(const QString& path, const QList<Sheet>& sheets);
// For others that use libxlsxwriter: it doesn't notice when the disk fills up, and the XML just ends
// somewhere.
bool isComplete(const QString& path);

// The name as the file system and Excel accept it. Names that they accept stay as they are.
QString fileName(const QString& name); // ends in ".xlsx"
QString sheetName(const QString& name, const QStringList& taken = {});

} // namespace office
