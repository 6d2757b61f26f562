#pragma once
#include "screen/dialogs/import.h"
#include "screen/dialogs/picker.h"

// Sheets that name a store's materials by their barcodes.
namespace stock::stores {

// Adds what they have in common to an import: the columns number, barcode and quantity before its own
// `fields`, and the choice among materials that share a barcode. Its check reads that choice in the field
// `chosen`, and returns `barcode` and `mat_in_cd`. The picker is given `:barcode`, and of the import what it
// asks for; it must outlive it.
Import byBarcodes(Import sheet, const Picker& sharedBarcodes);

// Counts for the sheet `work` of a store. True when they were taken.
bool importCounts(const QString& store, const QString& work);

} // namespace stock::stores
