#pragma once
#include "platform/grid/column.h"

// The table of what each card company approved, what was cancelled or refunded, and what is left.
grid::Columns cardCompanyColumns();

// Its statement; keep it in a static. `payments` selects card payments with these columns of `payment_line`:
// card_company, state, is_instalment, card_month and amt. The rows' key is "card_company".
QByteArray perCardCompany(const QByteArray& payments);
