#pragma once
#include <QString>

namespace ordering::orders {

// Tells head office of an order, if it wants that. A failure is shown and undoes nothing.
void sendOrderMail(const QString& voucher);
// The same for each order that was saved together with this one.
void sendOrderMails(const QString& saved);

} // namespace ordering::orders
