#pragma once
#include "screen/reports/report.h"

enum class StoreWorkbook { Shipped, Ordered, Short };

// Writes what the ticked orders, or else the current one, bring to each store into a workbook: a sheet for
// each store, a row for each material.
void exportStoreWorkbook(ReportScreen& screen, StoreWorkbook form);
