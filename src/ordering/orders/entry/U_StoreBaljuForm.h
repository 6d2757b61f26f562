#pragma once
#include "ordering/orders/entry/order_entry.h"

class QWidget;

// "매장 발주 등록" by touch: materials are keys, quantities come from a key pad. Returns the key of the order
// when it was saved, else "".
QString ShowStoreBaljuFormDialog(QWidget* owner, ordering::orders::Entry entry);
