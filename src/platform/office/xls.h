#pragma once
#include "platform/office/reader.h"

namespace office {

// The older, binary kind of workbook.
QList<Table> readXls(const QString& path);

QString numberText(double number);

} // namespace office
