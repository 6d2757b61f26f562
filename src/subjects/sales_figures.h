#pragma once
#include "platform/grid/column.h"

// Summed columns for what the database's sales_figures() returns: the sixteen amounts that sales reports
// show, in their usual order.
grid::Columns salesFigures();
// Some of them, or "CNT", "INWON" and "GC_REP", in the order given.
grid::Columns salesFigures(const QList<QByteArray>& fields);
