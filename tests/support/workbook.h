#pragma once
#include "platform/office/workbook.h"

namespace test {

// A workbook of texts as a user would save it. Returns its path.
inline QString writeWorkbook(const QString& path, const QList<QStringList>& lines)
{
    office::Sheet sheet{.name = "Sheet1"};
    for (const QString& caption : lines.first())
        sheet.columns += office::Column{caption};
    for (const QStringList& line : lines.mid(1))
        for (office::Row& row = sheet.rows.emplaceBack(); const QString& text : line)
            row.cells += office::Cell{text};
    return office::writeWorkbook(path, {sheet});
}

} // namespace test
