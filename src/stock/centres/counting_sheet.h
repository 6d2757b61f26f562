#pragma once
#include "stock/centres/words.h"

namespace stock::centres {

// The book stock of a day in work rows, beside which counts are typed. They stay while the filters narrow the
// list.
struct CountingSheet {
    const char* name;
    QString title;
    QList<MakeFilter> filters;
    const char* table;
    const char* fill;      // of the work rows
    const char* book;      // hands them on
    grid::Columns columns; // before the stock and its count
    grid::Format quantity;
    QString excel;
    std::function<QString(ReportScreen&)> remark = {}; // before a count is saved
};
Report countingReport(const CountingSheet& sheet);

MakeFilter countDay();

} // namespace stock::centres
