#pragma once

// Whether this login may see money. Screens, workbooks and paper all ask here; statements get the answers as
// 1 or 0 in `:amounts`, `:prices` and `:purchase_prices`.
// The option MONEY_HIDE (`StoreLines`) holds on screens and in entry dialogs only. Workbooks and paper, of
// orders and returns alike, don't ask for it: those that leave money out go by `:amounts`.
enum class MoneyOf {
    StoreVouchers, // any of it: some chains keep it from their centres
    StoreLines,    // prices and amounts of single lines in the screens of orders and returns
    Purchases
};
bool IsMoneyShown(MoneyOf what);
