#include "platform/db/session.h"

#include "platform/db/statement.h"
#include "platform/waiting.h"

#include <libpq-fe.h>
#include <poll.h>
#include <QDeadlineTimer>
#include <QElapsedTimer>

namespace db {

namespace {

constexpr auto beginning = "begin;";
// The number of the transaction, and until its end the patience that `open` gives this side too: a PC that
// dies must not hold its locks. Between transactions it may sleep.
constexpr auto firstQuestion = "select pg_current_xact_id(), set_config('tcp_keepalives_idle', '10', true), "
                               "set_config('tcp_keepalives_interval', '3', true), "
                               "set_config('tcp_user_timeout', '20000', true)";

struct Busy {
    explicit Busy(bool& flag) : flag(flag)
    {
        if (flag) throw std::logic_error("a statement is still running on this session");
        flag = true;
    }
    ~Busy() { flag = false; }
    bool& flag;
};

// Windows live meanwhile. A server that doesn't answer in time is given up.
PGconn* reach(const char* const* keys, const char* const* values)
{
    constexpr int patience = 8000;
    PGconn* connection = PQconnectStartParams(keys, values, 0);
    QElapsedTimer time;
    time.start();
    PostgresPollingStatusType step = PGRES_POLLING_WRITING;
    while (PQstatus(connection) != CONNECTION_BAD && step != PGRES_POLLING_OK && time.elapsed() < patience) {
        waiting::wait([&](int milliseconds) {
            pollfd descriptor{PQsocket(connection), short(step == PGRES_POLLING_READING ? POLLIN : POLLOUT),
                              0};
            return ::poll(&descriptor, 1, milliseconds) != 0 || time.elapsed() >= patience;
        });
        step = PQconnectPoll(connection);
    }
    return connection;
}

void pause(int milliseconds)
{
    const QDeadlineTimer end(milliseconds);
    waiting::wait([&](int most) {
        ::poll(nullptr, 0, std::min(most, int(end.remainingTime())));
        return end.hasExpired();
    });
}

} // namespace

Error::Error(const QString& message, const QString& state)
    : std::runtime_error(message.toStdString()), message_(message), state_(state)
{
}

Session::Session(QObject* parent) : QObject(parent) {}

Session::~Session()
{
    if (connection_) PQfinish(connection_);
}

void Session::open(const Server& server)
{
    hangUp();
    if (isInTransaction()) throw ConnectionLost("no connection is opened inside a transaction");
    server_ = server;
    QStringList path;
    for (const QString& schema : server.searchPath)
        path += QString::fromUtf8(quotedIdentifier(schema));
    QByteArray options = "-c datestyle=ISO -c intervalstyle=iso_8601 -c client_min_messages=warning";
    // The server parts its options at blanks.
    if (!path.isEmpty())
        options += " -c search_path=" + path.join(u',').toUtf8().replace('\\', "\\\\").replace(' ', "\\ ");
    const QByteArray host = server.host.toUtf8(), port = QByteArray::number(server.port),
                     name = server.database.toUtf8(), user = server.user.toUtf8(),
                     password = server.password.toUtf8();
    // None is made out for localhost, but a server that is a PC too may ask for certificates everywhere.
    const char* tls = server.host == "localhost" ? "prefer" : nullptr;
    const char* keys[] = {"host",
                          "port",
                          "dbname",
                          "user",
                          "password",
                          "options",
                          "client_encoding",
                          "application_name",
                          "keepalives_idle",
                          "keepalives_interval",
                          "tcp_user_timeout",
                          "sslmode",
                          nullptr};
    const char* values[] = {host,    port,   name,       user, password.isEmpty() ? nullptr : password.data(),
                            options, "UTF8", "darevodu", "10", "3",
                            "20000", tls,    nullptr};
    connection_ = reach(keys, values);
    if (PQstatus(connection_) != CONNECTION_OK) {
        const QString message = QString::fromUtf8(PQerrorMessage(connection_)).trimmed();
        PQfinish(connection_);
        connection_ = nullptr;
        throw ConnectionLost(message.isEmpty() ? "the server does not answer" : message);
    }
    PQsetNoticeProcessor(
        connection_,
        [](void*, const char* text) {
            qInfo("%s", QByteArray(text, qstrnlen(text, 1000)).simplified().data()); // one line for each
        },
        nullptr);
    emit opened();
}

void Session::close()
{
    server_ = {};
    hangUp();
}

void Session::hangUp()
{
    if (!connection_) return;
    PQfinish(connection_);
    connection_ = nullptr;
    ahead_.clear();
    emit lost();
}

bool Session::reopen()
{
    if (server_.host.isEmpty() && server_.database.isEmpty()) return false;
    if (isInTransaction()) return false;
    try {
        open(Server(server_));
        return true;
    } catch (const ConnectionLost&) {
        return false;
    }
}

bool Session::isOpen() const
{
    return connection_ && PQstatus(connection_) == CONNECTION_OK;
}

bool Session::isAlive()
{
    if (!isOpen()) return false;
    if (busy_) return true;
    // Between statements a server has little to say but goodbye.
    pollfd descriptor{PQsocket(connection_), POLLIN, 0};
    while (::poll(&descriptor, 1, 0) > 0) {
        if (PQconsumeInput(connection_)) continue;
        hangUp();
        return false;
    }
    return true;
}

void Session::fail(const QString& message)
{
    hangUp();
    throw ConnectionLost(message.trimmed());
}

void Session::check(pg_result* result)
{
    const auto status = PQresultStatus(result);
    if (status != PGRES_FATAL_ERROR && status != PGRES_BAD_RESPONSE && status != PGRES_NONFATAL_ERROR) return;
    auto field = [&](int code) { return QString::fromUtf8(PQresultErrorField(result, code)); };
    QString message = field(PG_DIAG_MESSAGE_PRIMARY);
    if (message.isEmpty()) message = QString::fromUtf8(PQresultErrorMessage(result)).trimmed();
    // Of what a server runs out of, the hint tells which setting gives it more.
    if (const QString hint = field(PG_DIAG_MESSAGE_HINT);
        !hint.isEmpty() && field(PG_DIAG_SQLSTATE).startsWith("53"))
        message += ". " + hint;
    const Error error(message, field(PG_DIAG_SQLSTATE));
    PQclear(result);
    // 57P01 to 57P03: the server is going down.
    if (PQstatus(connection_) != CONNECTION_OK || error.state().startsWith("57P")) fail(message);
    throw error;
}

// Waits for the running statement and returns its last result, or the first that failed. The number of a
// transaction comes ahead of it.
pg_result* Session::finish(QString* number)
{
    pg_result* result = nullptr;
    while (true) {
        while (PQisBusy(connection_)) {
            waiting::waitUntilReadable(PQsocket(connection_));
            if (!PQconsumeInput(connection_)) {
                if (result) PQclear(result);
                fail(QString::fromUtf8(PQerrorMessage(connection_)));
            }
        }
        pg_result* next = PQgetResult(connection_);
        if (!next && PQpipelineStatus(connection_) != PQ_PIPELINE_OFF && isOpen()) continue;
        if (!next || PQresultStatus(next) == PGRES_PIPELINE_SYNC) {
            PQclear(next);
            PQexitPipelineMode(connection_);
            return result;
        }
        if (result && PQresultStatus(result) == PGRES_FATAL_ERROR) {
            PQclear(next);
            continue;
        }
        if (number && PQresultStatus(result) == PGRES_TUPLES_OK)
            *number = QString::fromLatin1(PQgetvalue(result, 0, 0));
        PQclear(result);
        result = next;
    }
}

QByteArray Session::ahead()
{
    return std::exchange(ahead_, {});
}

Rows Session::query(const QByteArray& sql, const Params& params)
{
    if (!isOpen()) throw ConnectionLost("not connected");
    const BoundStatement statement = db::bind(sql, params, known);
    std::vector<const char*> values;
    for (const Value& value : statement.values)
        values.push_back(value.isNull() ? nullptr : value.text().constData());
    const Busy busy(busy_);
    const auto send = [&](const char* text, int count) {
        return PQsendQueryParams(connection_, text, count, nullptr, values.data(), nullptr, nullptr, 0);
    };
    const QByteArray first = ahead();
    bool isSent = first.isEmpty() || (PQenterPipelineMode(connection_) && send(first, 0));
    if (first == beginning) isSent = isSent && send(firstQuestion, 0);
    isSent = isSent && send(statement.sql, int(values.size()));
    if (!isSent || !(first.isEmpty() || PQpipelineSync(connection_)))
        fail(QString::fromUtf8(PQerrorMessage(connection_)));
    pg_result* result = finish(&number_);
    if (!result) fail("no answer");
    check(result);
    return Rows(result);
}

QString Session::value(const QByteArray& sql, const Params& params)
{
    const Rows rows = query(sql, params);
    return rows.isEmpty() ? QString() : rows.text(0, 0);
}

void Session::script(const QByteArray& sql)
{
    if (!isOpen()) throw ConnectionLost("not connected");
    const Busy busy(busy_);
    if (!PQsendQuery(connection_, ahead() + sql)) fail(QString::fromUtf8(PQerrorMessage(connection_)));
    if (pg_result* result = finish()) {
        check(result);
        PQclear(result);
    }
}

void Session::changePassword(const QString& login, const QString& password)
{
    if (!isOpen()) throw ConnectionLost("not connected");
    const std::unique_ptr<char, decltype(&PQfreemem)> hash(
        PQencryptPasswordConn(connection_, password.toUtf8(), login.toUtf8(), "scram-sha-256"), PQfreemem);
    if (!hash) throw Error(QString::fromUtf8(PQerrorMessage(connection_)));
    // A hash has no characters that end a text.
    query(QByteArray("alter role :login password '") + hash.get() + "'", {{"login", Name(login)}});
}

bool Session::wasCommitted(const QString& transaction)
{
    const Params params{{"transaction", transaction}};
    for (int attempt = 0; attempt < 3; ++attempt) {
        if (attempt > 0) pause(1000);
        if (!isOpen() && !reopen()) continue;
        try {
            // The old connection may still wait for a commit that never arrived, and hold its locks.
            query(R"(select pg_terminate_backend(pid, 2000) from pg_stat_activity
                     where backend_xid = :transaction::xid8::xid)",
                  params);
            const QString status = value("select pg_xact_status(:transaction::xid8)", params);
            if (status == "committed" || status == "aborted") return status == "committed";
        } catch (const Error& error) {
            if (error.state() == "22023") return false; // "in the future": a crash left no trace of it
            qWarning("transaction %s: %s", qPrintable(transaction), error.what());
        }
    }
    throw CommitUnknown("the answer to the commit of transaction " + transaction + " was lost");
}

Transaction::Transaction(Session& session) : session_(session), level_(session.depth_)
{
    if (!session_.isOpen()) throw ConnectionLost("not connected");
    if (level_ == 0) {
        session_.ahead_ = beginning;
        session_.number_.clear();
    } else {
        session_.query("savepoint s" + QByteArray::number(level_));
    }
    ++session_.depth_;
}

Transaction::~Transaction()
{
    if (!open_ || session_.depth_ <= level_) return;
    session_.depth_ = level_;
    ++session_.changes_;
    if (!session_.ahead().isEmpty() || !session_.isAlive()) return;
    try {
        if (level_ == 0) {
            session_.query("rollback");
        } else {
            session_.query("rollback to savepoint s" + QByteArray::number(level_));
            session_.query("release savepoint s" + QByteArray::number(level_));
        }
    } catch (const std::exception& error) {
        qWarning("rollback failed: %s", error.what());
    }
}

void Transaction::commit()
{
    commit({}, {});
}

Rows Transaction::commit(const QByteArray& sql, const Params& params)
{
    if (session_.depth_ != level_ + 1)
        throw std::logic_error("transactions are committed from the inside out");
    // Either is refused after a statement has failed, where a commit would silently roll back.
    if (level_ > 0)
        session_.query("release savepoint s" + QByteArray::number(level_));
    else if (session_.number_.isEmpty() || PQtransactionStatus(session_.connection_) != PQTRANS_INTRANS)
        session_.number_ = session_.value("select pg_current_xact_id()");
    open_ = false;
    session_.depth_ = level_;
    ++session_.changes_;
    if (level_ > 0) return sql.isEmpty() ? Rows() : session_.query(sql, params);
    try {
        if (sql.isEmpty()) return session_.query("commit");
        session_.ahead_ = "commit;";
        return session_.query(sql, params);
    } catch (const Error&) {
        if (!session_.wasCommitted(session_.number_)) throw;
    }
    return {};
}

} // namespace db
