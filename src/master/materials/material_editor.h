#pragma once
#include "screen/reports/row_editor.h"

namespace master::materials {

// All that head office keeps about one material, as the franchise of the login has it.
RowEditor materialEditor();
// The change log is optional.
bool hasChangeLog();
// What the chain calls release price 1 to 8, or else `usual` with the number for %1.
QString releasePriceName(int number, const QString& usual);

} // namespace master::materials
