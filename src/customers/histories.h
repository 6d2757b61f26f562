#pragma once
#include "screen/reports/report_windows.h"

namespace customers {

// What the lists of sent messages and of payments share.

// A month, `:year` and `:mm`. With a `tab`, which numbers its controls, also a first and a last day in it:
// `:from` and, one day behind the last, `:until`. `:log` is the month's table of the message service whose
// name begins with `log`.
struct LogMonth {
    Choices years; // the present one is chosen, else the first
    int tab = 0;
    QString log = {};
    QString label = "조회기간";
};
MakeFilter logMonth(const LogMonth& options);

// As a dialog whose tabs search when they come to the front. False when it was closed by its frame.
bool showHistories(const Reports& reports, QWidget* owner);

} // namespace customers
