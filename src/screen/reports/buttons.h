#pragma once
#include "screen/reports/report.h"

// Buttons of reports that stand where the main toolbar doesn't reach.
Action exportButton(const char* name, const QString& caption, int list = 0);
Action closeButton(const char* name);

// For a button or a command: exports a list that has rows; else it says this.
std::function<void(ReportScreen&)> exportOrSay(int list, const QString& nothing);
