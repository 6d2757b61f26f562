#pragma once
#include "platform/print/document.h"

class ReportScreen;

namespace days {

// The three tables of "전표집계표" on paper.
print::Document voucherSummaryOf(ReportScreen& screen);

} // namespace days
