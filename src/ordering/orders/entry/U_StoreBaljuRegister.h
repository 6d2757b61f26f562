#pragma once
#include "ordering/orders/entry/order_entry.h"

class QWidget;

// "매장 발주 등록": a new order, return or disposal of a store (the key of the store may be given) or a saved
// one (its key in `voucher`). Returns the key of the voucher when it was saved, else "".
QString ShowStoreBaljuRegisterDialog(QWidget* owner, const ordering::orders::Entry& entry);
