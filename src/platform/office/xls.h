#pragma once
#include "platform/office/reader.h"

namespace office {

// Workbooks of Excel 97 to 2003. `file` is all that the file holds.
QList<Table> readXls(const QByteArray& file);

} // namespace office
