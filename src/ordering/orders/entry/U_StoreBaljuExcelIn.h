#pragma once
#include "ordering/orders/entry/order_entry.h"

class QWidget;

// "발주 엑셀 IN": a supplier's sheet becomes the lines of an order that has none yet, with the sheet's own
// amounts; its prices become those of the materials. True when it was saved.
bool ShowStoreBaljuExcelIn(QWidget* owner, const ordering::orders::Entry& entry);
