#pragma once
#include <QString>

// Dialogs that tick rows of a selection list (common/lists.h) among the goods and discounts that a store or a
// brand
// (`owner`) has at its tills. False when they were closed otherwise than with OK; the ticks stay.

bool ShowGoodsMultiSelect(const QString& list, const QString& owner);
bool ShowDcCodeMultiSelect(const QString& list, const QString& owner);
