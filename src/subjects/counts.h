#pragma once
class ReportScreen;

// For the `check` of windows that count a stock: a count takes back whatever is booked for the days before
// it, so one for a day to come would hide all movements until then.
bool mayCountOnDay(ReportScreen& screen);

// Counts that were typed but not saved are given up only by a user who says so: before their sheet is filled
// anew, and before the window closes.
bool mayDropCounts(ReportScreen& screen);
bool mayCloseSheet(ReportScreen& screen);
