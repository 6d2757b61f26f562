#pragma once
#include "platform/db/decimal.h"

#include <functional>
#include <QStringList>

class QWidget;

// The kinds of a store's vouchers.
enum class StatementKind { Order = 1, Return, Disposal };

// The dialogs that one room has and others open. The owner fills its launchers in its room.cpp; a button
// whose launcher is empty stays hidden.
namespace launch {

// -- ordering/orders

struct StoreVoucher {
    StatementKind kind = StatementKind::Order;
    QString voucher = {}; // the key of a saved one; empty for a new one
    QString store = {};   // of a new one; empty: the user chooses
    QString center = {};  // of a new one, where the caller prescribes it
};
// Returns the key of what was saved, or "".
inline std::function<QString(QWidget* owner, const StoreVoucher&)> ShowStoreBaljuRegisterDialog;
// The vouchers are those of the list (mode 1), or those kept in erp_group_temp under the key (mode 2).
inline std::function<void(QWidget* owner, StatementKind, int mode, const QStringList& vouchers,
                          const QString& groupTempIdx)>
    ShowStatementPrint;
inline std::function<void(const QString& material)> ShowMaterialCostHistory;

// -- ordering/links

// Both return the keys of the orders that were made.
inline std::function<QStringList()> ShowWelfareOrderRegister;
inline std::function<QStringList(QWidget* owner)> ShowDalmontOrderImport;
inline std::function<void(QWidget* owner, const QString& order)> ShowGoodsPaymentPage;
inline std::function<void(QWidget* owner)> ShowGoodsPaymentRegistration;
// Pages of the configuration screen, which owns them then.
inline std::function<QWidget*()> MakeDuzonICubePage, MakeDuzonIUPage;

// -- pos/goods

struct LabelledMaterial {
    QString code;
    db::Decimal quantity;
};
inline std::function<void(QWidget* owner, const QList<LabelledMaterial>&)> ShowJajeLabelPrint;

struct PriceLabel {
    QString store, material, name, barcode, price;
    int copies = 1;
};
inline std::function<bool(QWidget* owner, const PriceLabel&)> ShowBarCodePrint; // true when printed

// -- sales/days

struct ReceiptBill {
    QString store, day, number, time, cashier; // as the bill list shows them
    int sequence;
    db::Decimal net, tax, serviceCharge, total;
    QString giftCertificate = {}; // only its lines, when it is given
};
inline std::function<void(const ReceiptBill&, QWidget* owner)> showReceipt;

// -- app

// Both show something only when there is something for this login.
inline std::function<void(const QString& viewKind)> ShowMakerNotice;
inline std::function<void(QWidget* owner, const QString& consentCode)> ShowPendingConsent;
inline std::function<void()> OpenSmsCharge;

} // namespace launch
