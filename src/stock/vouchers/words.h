#pragma once
#include "screen/reports/report.h"

// What the windows of this room have in common.
namespace stock::vouchers {

QString today(); // as names of workbooks have it

// The rows of a statement; nothing, after a message, when they can't be read.
std::optional<db::Rows> readOrSay(const QByteArray& statement, const db::Params& given);

// -- Reports on purchases

// "전체" and the suppliers in use, by their code or by name.
Choices suppliersInUse(bool byName = false);
MakeFilter supplierChoice(const QString& label);
// `:class_1` and `:class_2`
MakeFilter twoClasses(bool inUseOnly = true);

// The only list of such a report, with its workbook.
List statusList(const QString& workbook, List list);

} // namespace stock::vouchers
