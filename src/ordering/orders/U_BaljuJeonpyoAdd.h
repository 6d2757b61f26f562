#pragma once
class QWidget;

// "발주전표 합치기": merges the confirmed orders that a store has for one centre and ship date, and shows
// earlier merges. True when orders were merged.
bool ShowOrderSlipAdd(QWidget* owner);
