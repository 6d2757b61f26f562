#pragma once
#include "ordering/orders/order_entry.h"

namespace ordering {

// Whether the order is in a state in which this login may change it; the state is read again.
bool isEditable(const Entry& entry);

// A copy stays with the centre of its model, unless each line goes to its own.
bool isCopyOfCenter(const Entry& entry);

// What holds for orders that stores enter, in this order: they may order now, in this window, within their
// credit. The first that fails says why.
bool checkStoreOrder(const Entry& entry);

// The store's deposits and credit cover this order too, so that nobody has to submit it.
bool submitsItself(const Entry& entry);

// The delivery with which an order would go now, where the store has delivery days of its own.
QString deliveryOf(const Entry& entry);

} // namespace ordering
