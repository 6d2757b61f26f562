#pragma once
#include <QString>

class QWidget;

// The kinds of lines that can be entered; but for received ones also those of vouchers.
enum class PurchaseForm { Order = 1, Receipt = 2, Return = 4, Disposal = 5 };

inline QString codeOf(PurchaseForm form)
{
    return QString::number(int(form));
}

// The state of a voucher in which these lines may change.
inline QString openStateOf(PurchaseForm form)
{
    return form == PurchaseForm::Receipt ? "A" : "Y";
}

// "발주", "입고", "반품", "폐기"
QString nameOf(PurchaseForm form);

// Changes a voucher or, without one, enters a new one. Returns the key of what was saved, or "".
QString ShowPurchaseOrderDetail(QWidget* owner, PurchaseForm form, const QString& voucher = {});
