#pragma once
#include "platform/office/workbook.h"

namespace office {

// Writes a copy of an .xlsx file with other values in cells of its first sheet, named like "C13". Looks,
// formulas and charts stay and follow the new values. Returns the path of the file, as writeWorkbook does.
QString fillTemplate(const QString& source, const QString& path, const QHash<QString, Content>& cells);

} // namespace office
