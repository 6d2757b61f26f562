#pragma once
#include <QList>
#include <QString>

// The sheets that the tills print, line by line.
namespace pos::tills::receipt {

// Each has a table with a row for every sheet and a column `no1`, `no2` … for every switch.
enum Switch { Printed, Large, Shaded };
inline constexpr const char* switchTables[] = {"ss_print_useoption", "ss_print_fontoption",
                                               "ss_print_shadowoption"};

struct Line {
    QString label;
    int columns[3];        // by `Switch`; 0: it has none; below 0: it follows that of another line
    QString sample = {};   // for the preview; tabs part its columns
    bool isJoined = false; // printed beside the line before it
    int hugeColumn = 0;    // among those of `Large`
};

struct Sheet {
    QString name;
    QList<Line> lines;  // in the order in which they are printed
    int leftLines;      // their boxes stand in the first of two blocks
    int tickedByHeader; // the header "사용" ticks the columns up to this one
};
const QList<Sheet>& sheets(); // `maintitle` counts them from 1

QString RepeatText(const QString& piece, int count);

} // namespace pos::tills::receipt
