#pragma once
#include "platform/db/session.h"

// A short question to the tenant's database, for whatever decides something: while the server is away it
// throws db::ConnectionLost.
db::Rows readRows(const QByteArray& sql, const db::Params& params = {});

// For texts and combos: while the server is away these find nothing, without a message. Inside a transaction
// they throw too. Whoever decides by them must refuse on "" and -1.
db::Rows readRowsToShow(const QByteArray& sql, const db::Params& params = {});
// The same for what several parts of a window ask alike: it is read once for each action of the user, and
// anew when one's own `changes` have gone on since.
db::Rows readRowsOnce(const QByteArray& sql, const db::Params& params, int changes);
// The first column of the first row.
QString LookupFieldValue(const QByteArray& sql, const db::Params& params = {});
int ExecScalarInt(const QByteArray& sql, const db::Params& params = {}); // -1: no row

// -- Stores, centres and vouchers; "" when unknown.
QString GetStoreName(const QString& store);
QString GetStoreFranchiseIdx(const QString& store);
QString GetCenterName(); // of the logistics centre that is logged in
// The price column of a store, '1' to '8'.
QString GetChulgoDangaType(const QString& store);
QString GetPosEtcSaleState(const QString& voucher);
// Bank, number and holder of the account that a store pays to, where its franchise or brand has the service.
QString GetStoreVirtualAccountText(const QString& store);

// -- Materials
// Head office's stock of a material.
db::Decimal GetMaterialLastQty(const QString& franchise, const QString& material);
// Sub-materials of a material that stand in the work rows of a group: offered ones or order lines.
enum class WorkRows { Materials, OrderLines };
int CountSubMaterials(WorkRows rows, const QString& group, const QString& material);

// The account at the virtual-account service of a brand or, without one, of the franchise.
struct VirtualBankAccount {
    QString id, password;
};
std::optional<VirtualBankAccount> LoadVirtualBankAccount(const QString& brand, bool showMessages);

// Whether stores may order for a day 'YYYY-MM-DD'. False, after a message, when it wasn't saved.
bool SaveEventCalendarDay(const QString& day, bool mayOrder, const QString& note);
