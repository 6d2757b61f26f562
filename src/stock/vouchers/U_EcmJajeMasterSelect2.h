#pragma once
#include "stock/vouchers/U_PurchaseOrderDetail.h"

// Offers a supplier's materials; those with a quantity become work lines of the group. True when there are
// new ones.
bool ShowSupplierMaterialPicker(const QString& group, const QString& voucher, PurchaseForm form,
                                const QString& supplier);
