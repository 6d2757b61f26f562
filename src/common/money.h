#pragma once

// Whether this login may see money. Screens, workbooks and paper all ask here; statements get the answers as
// 1 or 0 in `:amounts`, `:prices` and `:purchase_prices`.
enum class MoneyOf {
    StoreVouchers, // any of it: some chains keep it from their centres
    StoreLines,    // prices and amounts of single lines in the order screens
    Purchases
};
bool IsMoneyShown(MoneyOf what);
