#pragma once
#include <QString>

class QWidget;

// "입고 등록": what has arrived of an order that the logistics partner has shipped or, `isDirect`, that was
// bought elsewhere. True when the receipt was booked.
bool ShowBaljuIpgoReg(QWidget* owner, const QString& order, bool isDirect);
