#pragma once
#include "finance/words.h"

namespace finance {

// A sheet that sets one store (`:stores`) against its brand in one month. In the captions of its columns
// %store_title% names the store. Without a name of its own the workbook's sheet is named after the month.
void showAgainstBrand(const char* name, const QString& title, List sheet);

} // namespace finance
