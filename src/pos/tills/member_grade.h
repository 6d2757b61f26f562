#pragma once
#include "screen/forms/field.h"

namespace pos::tills {

// What a discount code gives as a member grade: one kind of benefit with its value.
QList<Field> benefitFields();
// The rates of points by kind of payment; `last` is the sixth, which the windows name differently.
QList<Field> rateFields(const QString& last, const QString& lastUnit);

} // namespace pos::tills
