#pragma once
#include "screen/reports/chart.h"

// One picture of a ChartView: these rows in their order, with a name for each.
QWidget* makePlot(const Chart& chart, const QList<db::Row>& rows, const QStringList& names);
