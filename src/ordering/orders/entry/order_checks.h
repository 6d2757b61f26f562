#pragma once
#include "ordering/orders/entry/order_entry.h"

namespace ordering::orders {

// What must hold before something goes ahead. Without a message, the condition says itself what is wrong.
struct Gate {
    std::function<bool()> holds;
    QString message = {};
};
// In their order: the first that fails says why.
bool passes(const QList<Gate>& gates);

// Whether this login may change or delete a voucher in that state.
bool isOpenState(EntryKind kind, const QString& state);
// The same for the voucher being entered; its state is read again.
bool isEditable(const Entry& entry);

// A copy stays with the centre of its model, unless each line goes to its own.
bool isCopyOfCenter(const Entry& entry);

// What holds for vouchers that stores enter: they may order now, in this window, within their credit.
bool checkStoreOrder(const Entry& entry);
// The same in the touch form, which always minds the order window.
bool checkTouchOrder(const Entry& entry, bool isCreditShown);

// Fills `courseDays` of a new order. False, after a message, when a store orders for a course that is closed.
bool findCourseDays(Entry& entry);

// What the lines being entered take of the store's credit.
db::Decimal creditTakenBy(const Entry& entry);

// The store's deposits and credit cover this order too, so that nobody has to submit it.
bool submitsItself(const Entry& entry);

// The delivery with which an order would go now, where the store has delivery days of its own.
QString deliveryOf(const Entry& entry);

} // namespace ordering::orders
