#pragma once
#include "screen/reports/report.h"

// What the ticked vouchers of a list, or else the current one, bring to each store: a sheet for each store, a
// row for each material. The rows of the list need `home` and `balju_idx`.
struct StoreWorkbook {
    enum Layout { Orders, Returns, Short };
    Layout layout = Orders;
    QString name = "거래명세서"; // behind the day
    QString vouchers = "erp_store_balju";
    bool sumsPrices = false; // else a price is that of a box, and 0 where several vouchers are chosen
    bool isOneSheet = false;
};
void exportStoreWorkbook(ReportScreen& screen, const StoreWorkbook& workbook);
