#pragma once
#include "ordering/orders/entry/order_entry.h"

namespace ordering::orders {

// "자재 선택": quantities are typed beside the materials that the store may order, and become lines of the
// voucher. True when lines were added.
bool ShowMaterialPicker(const Entry& entry);

} // namespace ordering::orders
