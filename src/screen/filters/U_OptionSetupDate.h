#pragma once
#include "common/options.h"

// Lets the user choose how a period begins on every search screen that keeps it under the option: ticked or
// not, from and to which day as seen from today. True when the screen shall take it over at once.
bool ShowOptionSetupDate(bool mayApplyNow, const QString& option, const OptionUse& standard);
