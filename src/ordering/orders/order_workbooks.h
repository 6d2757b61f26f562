#pragma once
#include "screen/reports/report.h"

// Workbooks of the ticked orders, or else of the current one.
namespace ordering::orders {

void exportSheetPerOrder(ReportScreen& screen);
void exportAllLines(ReportScreen& screen);
void exportSupplierBlocks(ReportScreen& screen); // within each order
void exportSheetPerSupplier(ReportScreen& screen);

// For the accounting system of the chain, where its layout is known.
bool hasUploadLayout();
void exportUploadLayout(ReportScreen& screen);

// Two that are shown first: "물류 연동 발주 출력" and "발주 업로드".
void showLogisticsList(ReportScreen& screen);
void showOrderUpload(ReportScreen& screen);

} // namespace ordering::orders
