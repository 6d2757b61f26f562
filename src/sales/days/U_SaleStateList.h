#pragma once
#include "platform/print/document.h"

class ReportScreen;

// The three tables of "전표집계표" on paper.
print::Document voucherSummaryOf(ReportScreen& screen);
