#pragma once
#include "platform/db/rows.h"
#include "platform/db/value.h"

#include <QVariantList>
#include <stdexcept>

// The databases of the accounting products, reached through ODBC. The setting ACCOUNTING_DRIVER names the
// driver.

namespace ordering::links {

struct AccountingServer {
    QString address;
    int port = 0;
    QString user, password;
    QString database = {}; // else the login's own
};

// The words of the driver.
class AccountingError : public std::runtime_error {
  public:
    explicit AccountingError(const QString& message) : std::runtime_error(message.toStdString()) {}
};

// Open while it lives. All that fails throws; a transaction that wasn't committed is rolled back at the end.
class AccountingConnection {
  public:
    explicit AccountingConnection(const AccountingServer& server);
    ~AccountingConnection();
    Q_DISABLE_COPY_MOVE(AccountingConnection)

    // Each `?` stands for the next of the values. Columns come in lower case.
    db::Rows query(const QString& sql, const QVariantList& values = {});
    void begin();
    void commit();

  private:
    const QString name_;
    bool isInTransaction_ = false;
};

// Such rows as one value, from which statements of lists and pickers read with `jsonb_to_recordset`.
db::Value asJson(const db::Rows& rows);

// -- The franchise's link for withdrawals

struct DouzoneSettings {
    AccountingServer server;
    QString company;
};
// Nothing unless there is exactly one, and it is in use.
std::optional<DouzoneSettings> LoadDouzoneSettings();
// Null after the driver's message.
std::unique_ptr<AccountingConnection> ConnectDouzonePayment(const AccountingServer& server);

} // namespace ordering::links
