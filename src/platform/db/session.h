#pragma once
#include "platform/db/rows.h"
#include "platform/db/value.h"

#include <QObject>
#include <stdexcept>

struct pg_conn;

namespace db {

// A statement that the database refused. message() is the database's own text.
class Error : public std::runtime_error {
  public:
    Error(const QString& message, const QString& state = {});
    const QString& message() const { return message_; }
    const QString& state() const { return state_; } // SQLSTATE
    bool isDuplicate() const { return state_ == "23505"; }

  private:
    QString message_, state_;
};

// The connection is gone; the statement may or may not have been carried out.
class ConnectionLost : public Error {
    using Error::Error;
};

// The connection broke during a commit, and the server can't be asked what became of it.
class CommitUnknown : public ConnectionLost {
    using ConnectionLost::ConnectionLost;
};

struct Server {
    QString host; // a name, an address, or the folder of a socket
    int port = 5432;
    QString database, user, password;
    QStringList searchPath; // schemas in which plain names are looked up
};

class Transaction;

// One connection. Statements are constant texts with `:names`; values travel apart from them.
class Session : public QObject {
    Q_OBJECT
  public:
    explicit Session(QObject* parent = nullptr);
    ~Session() override;

    void open(const Server& server);
    void close(); // for good: the server and its login are forgotten
    // Opens the same server again after the connection was lost. False when it can't be reached, and as long
    // as a transaction lives: the rest of it would be committed alone.
    bool reopen();
    bool isOpen() const;
    // Notices that the server has hung up, without asking it anything.
    bool isAlive();
    bool isInTransaction() const { return depth_ > 0; }
    // Counts the transactions that have ended, nested ones too: what was read before may no longer hold.
    int changes() const { return changes_; }
    const Server& server() const { return server_; }

    // What every statement may ask for besides its own values.
    ValueSource known;

    Rows query(const QByteArray& sql, const Params& params = {});
    // The number of rows that the statement changed.
    qint64 exec(const QByteArray& sql, const Params& params = {}) { return query(sql, params).changed(); }
    // The first column of the first row; "" when there is none.
    QString value(const QByteArray& sql, const Params& params = {});
    // Several statements without parameters: scripts of the installation.
    void script(const QByteArray& sql);

    // Sets the password of a login; only its hash leaves this program.
    void changePassword(const QString& login, const QString& password);

  signals:
    void opened();
    void lost();

  private:
    friend class Transaction;
    QByteArray ahead(); // what a statement sent now must begin with
    pg_result* finish(QString* number = nullptr);
    void check(pg_result* result);
    void hangUp();
    [[noreturn]] void fail(const QString& message);
    bool wasCommitted(const QString& transaction);

    pg_conn* connection_ = nullptr;
    Server server_;
    int depth_ = 0; // of living transactions, also after their connection is gone
    int changes_ = 0;
    QByteArray ahead_; // `begin` and `commit` go to the server together with the next statement
    QString number_;   // of the transaction, once it is known
    bool busy_ = false;
};

// One action: committed as a whole or, when it is left otherwise, not at all. A nested one is a savepoint,
// which also guards a single step whose error may be ignored.
class Transaction {
  public:
    explicit Transaction(Session& session);
    ~Transaction();
    Transaction(const Transaction&) = delete;
    // When the answer is lost it connects again and asks: it returns if and only if all is saved.
    void commit();
    // The same, and with the answer that of a question, which saves a wait. No rows when only that one
    // failed.
    Rows commit(const QByteArray& sql, const Params& params);

  private:
    Session& session_;
    int level_;
    bool open_ = true;
};

} // namespace db
