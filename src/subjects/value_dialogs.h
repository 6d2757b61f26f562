#pragma once
#include "platform/db/decimal.h"

// Small dialogs for one value of a line of goods. Each returns false, and changes nothing, when the user left
// it without a choice.

// The colour of a seat or a key at the till, 0 (none) to 10; -1 without a choice.
int ShowSeatColorPicker(int colour);

bool InputQuantity(int& quantity, int least, int most);

// The unit of a line: 'R' as it is released, 'W' by weight or piece. False also for the unit that it has
// already.
bool ShowUnitPicker(const QString& franchise, const QString& material, QString& unit);
bool mayChangeUnit(db::Decimal releaseWeight); // says itself why not

// One of the prices of a material in the unit of the line.
bool ShowPricePicker(const QString& franchise, const QString& material, const QString& unit,
                     db::Decimal& price);
bool ShowBuyPricePicker(const QString& franchise, const QString& material, const QString& unit,
                        db::Decimal& price);
