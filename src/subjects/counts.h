#pragma once
class ReportScreen;

// For the `check` of windows that count a stock: a count takes back whatever is booked for the days before
// it, so one for a day to come would hide all movements until then.
bool mayCountOnDay(ReportScreen& screen);
