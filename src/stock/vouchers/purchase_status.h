#pragma once
#include "screen/reports/report.h"

// What the reports on purchases have in common.
namespace vouchers {

// "전체" and the suppliers in use, by their code or by name.
Choices suppliersInUse(bool byName = false);
MakeFilter supplierChoice(const QString& label);
// `:class_1` and `:class_2`
MakeFilter twoClasses(bool inUseOnly = true);

// The only list of such a report, with its workbook.
List statusList(const QString& workbook, List list);

} // namespace vouchers
