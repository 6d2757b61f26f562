#pragma once
#include <QString>

class QWidget;

// Changes an other shipment or, without its key, enters a new one, whose store may still have to be chosen.
// The key of what was saved, or "".
QString OpenPosEtcSaleEditor(QWidget* owner, const QString& store, const QString& voucher);
