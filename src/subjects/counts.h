#pragma once
class ReportScreen;

// For the `check` of windows that count a stock: a count takes back whatever is booked for the days before
// it, so one for a day to come would hide all movements until then.
bool mayCountOnDay(ReportScreen& screen);

// Counts that were typed but not saved are given up only by a user who says so. Else the day and store of the
// filters are those of their sheet again.
bool mayDropCounts(ReportScreen& screen);
