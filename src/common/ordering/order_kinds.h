#pragma once
#include "common/choice.h"

#include <QStringList>

// Kinds and states of store orders, in the order and choice of the franchise.
Choices orderKindChoices();
Choices storeOrderKindChoices(); // those that this login may give to an order
Choices orderStateChoices();
Choices storeOrderStateChoices(); // as stores call them

// One of the kinds may be ordered outside the order window too.
bool HasOrderKindOutsideWindow(const QStringList& kinds);
// The kind of an order that exists can still be changed.
bool CanChangeOrderKind();
bool CheckSlipKindAllowed(const QString& kind, bool showMessages);
// Gifts and discounts have price columns of their own in place of the store's ('1' to '8').
QString GetPriceColumnOfKind(const QString& kind, const QString& operateGubun, const QString& priceColumn);

// Kinds of other sales, as the list offers them and as the entry dialog does.
Choices etcSaleTypeChoices(bool forEntry);
