#pragma once
#include "screen/report.h"

// Like showReport, but returns only a screen that wasn't open before: to be completed by the caller.
inline ReportScreen* showNewReport(Report&& report)
{
    const QList<Screen*> before = Workspace::instance().screens();
    ReportScreen* screen = showReport(std::move(report));
    return before.contains(screen) ? nullptr : screen;
}
