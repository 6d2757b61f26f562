#include "common/money.h"

#include "common/login.h"
#include "common/options.h"
#include "common/switches.h"

bool IsMoneyShown(MoneyOf what)
{
    if (what == MoneyOf::Purchases) return !IsCenterLogin() || CenterPurchaseShowMoneyOption.is("Y");
    return !IsClientOrTestA() && (what == MoneyOf::StoreVouchers || IsBaljuMoneyShown());
}
