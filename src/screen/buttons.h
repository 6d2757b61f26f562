#pragma once
#include "screen/report.h"

// Buttons of reports that stand where the main toolbar doesn't reach.
Action exportButton(const char* name, const QString& caption, int list = 0);
Action closeButton(const char* name, const QString& caption = "닫기");
