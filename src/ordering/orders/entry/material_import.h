#pragma once
#include "screen/dialogs/import.h"

namespace ordering::orders {

// Quantities from a workbook, for the materials offered under `:work`.
Import materialImport();

} // namespace ordering::orders
