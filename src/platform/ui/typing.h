#pragma once
#include "platform/db/decimal.h"

#include <optional>

namespace ui {

// The number that somebody typed or pasted: " -1,250.5\n". Commas stand between thousands or not at all. How
// large, how fine and whether below 0 it may be is up to the caller.
std::optional<db::Decimal> typedNumber(const QString& text);

} // namespace ui
