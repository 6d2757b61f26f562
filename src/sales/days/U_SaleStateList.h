#pragma once
#include "platform/print/document.h"

class ReportScreen;

namespace sales::days {

// The three tables of "전표집계표" on paper.
printing::Document voucherSummaryOf(ReportScreen& screen);

} // namespace sales::days
