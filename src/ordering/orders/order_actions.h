#pragma once
#include "screen/reports/report.h"

// What the order screen does to its orders.
namespace ordering::orders {

void newOrder(ReportScreen& screen);
void editOrder(ReportScreen& screen);
void copyOrder(ReportScreen& screen);
void repriceOrders(ReportScreen& screen);
Removal orderRemoval();

// F3 and F4: head office confirms orders, stores submit them; both take that back.
Action confirmOrders();
Action cancelOrders();

void showDeliveryDays(ReportScreen& screen);

} // namespace ordering::orders
