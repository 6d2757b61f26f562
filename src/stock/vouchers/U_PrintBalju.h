#pragma once
#include <QStringList>

class QWidget;

// The orders as they go to the suppliers; each begins a page.
void ShowPrintBaljuPreview(QWidget* owner, const QStringList& vouchers);
