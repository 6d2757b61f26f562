#pragma once
#include "screen/reports/report.h"

// How workbooks of chosen orders are put together.
namespace ordering::orders {

// A statement that may read `line`: the lines of the chosen orders, each with the `place` of its order, with
// days as text and without money that the login must not see.
QByteArray overChosenLines(const char* statement);

struct Shape {
    enum Kind { Words, Plain, Grouped } kind = Words;
    int fewestPlaces = 0, mostPlaces = 0;
    Qt::Alignment alignment = Qt::AlignHCenter;

    constexpr Shape right() const { return {kind, fewestPlaces, mostPlaces, Qt::AlignRight}; }
};
inline constexpr Shape Whole{Shape::Grouped}, Cents{Shape::Grouped, 0, 2}, Plain{Shape::Plain, 0, 4};

struct SheetColumn {
    QString title;
    double width;
    const char* field = nullptr; // without one it stays empty
    Shape shape = {};
};
using Layout = QList<SheetColumn>;

office::Cell cellOf(db::Decimal number, const Shape& shape);
office::Row titlesOf(const Layout& layout);
office::Row cellsOf(const Layout& layout, const db::Row& row);
// With the widths of the layout. Its name is cut to what other systems read.
office::Sheet sheetOf(const Layout& layout, const QString& name, const QList<office::Row>& rows);

// Runs of rows that agree in a field.
using Lines = QList<db::Row>;
QList<Lines> runsOf(const Lines& lines, const char* field);

// Reads the lines with the statement and writes the sheets made of them. The name of the file has %1 for
// today.
bool exportChosen(ReportScreen& screen, const QString& file, const char* statement,
                  const std::function<QList<office::Sheet>(const Lines&)>& make);
// One sheet with a row for each line. Orders without lines add none.
office::Sheet flatSheet(const Layout& layout, const Lines& lines,
                        const std::function<bool(const db::Row&)>& takes);

} // namespace ordering::orders
