#pragma once
#include <QStringList>

// A voucher in its table: orders, returns, purchases, transfers ...
struct Voucher {
    const char* table;
    QString code;
    QString home = {}; // the schema of a member of the franchise group; empty for the own one
    const char* key = "jeonpyo_code";
    // Tables with another column for the state have their own stamps too: `dated`, and this for the user.
    const char* state = nullptr;
    const char* changer = nullptr;
};

QString readVoucherState(const Voucher& voucher); // "" when it is gone

// Moves a voucher on, but only from the state that the user saw. False when somebody else was faster: then
// nothing has changed. The columns `dated` take the time of the move.
//
// Whoever saves an edited voucher begins the transaction with a move from the seen state to the same one.
// From there on nobody moves the voucher until all of it is written; and one that has been moved is left
// alone.
bool moveVoucher(const Voucher& voucher, const QString& from, const QString& to,
                 const QStringList& dated = {});
// The same at once for several of one table, each `from` a state of its own. Returns the keys of those moved.
QStringList moveVouchers(const QList<Voucher>& vouchers, const QStringList& from, const QString& to,
                         const QStringList& dated = {});
