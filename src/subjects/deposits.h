#pragma once
#include "platform/grid/column.h"

// What members have on deposit (cs_balance_sum), and how it came about (cs_balance, with `deposit_movement()`
// as the type).
grid::Columns depositBalanceColumns();
grid::Columns depositMovementColumns(grid::Footer amounts = grid::Sum);
