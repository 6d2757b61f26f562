#include "ordering/links/accounting.h"

#include "common/dm.h"
#include "common/lookups.h"

#include <QCursor>
#include <QGuiApplication>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QRegularExpression>
#include <QSqlDatabase>
#include <QSqlError>
#include <QSqlQuery>
#include <QSqlRecord>
#include <QUuid>

namespace ordering::links {

// In braces no value can end early and bring settings of its own. Plain values go without, as not every
// driver takes them off.
static QString quoted(QString value, const QString& driver)
{
    static const QRegularExpression plain(R"(\A[\w./-]*\z)");
    if (value.contains(plain)) return value;
    if (!driver.contains("tds", Qt::CaseInsensitive)) return '{' + value.replace("}", "}}") + '}';
    // FreeTDS undoes no "}}" and reads up to the first "};". The driver manager stops at a single brace, and
    // would obey its own keywords behind it.
    static const QRegularExpression unsafe(R"(\};|(DRIVER|DSN|SAVEFILE)\s*=)",
                                           QRegularExpression::CaseInsensitiveOption);
    if (const auto found = unsafe.match(value); found.hasMatch())
        throw AccountingError("접속 정보에 사용할 수 없는 문자가 있습니다: " + found.captured());
    return '{' + value + '}';
}

static QString connectionText(const AccountingServer& server)
{
    const QString driver = GetInstallationSetting("ACCOUNTING_DRIVER", "FreeTDS");
    QString text;
    for (const auto& [name, value] : {std::pair("DRIVER=", driver),
                                      {"SERVER=", server.address},
                                      {"PORT=", QString::number(server.port)},
                                      {"DATABASE=", server.database},
                                      {"UID=", server.user},
                                      {"PWD=", server.password}})
        if (!value.isEmpty()) text += name + quoted(value, driver) + ';';
    return text;
}

static AccountingError errorOf(const QSqlError& error)
{
    return AccountingError(error.databaseText().isEmpty() ? error.text() : error.databaseText());
}

AccountingConnection::AccountingConnection(const AccountingServer& server)
    : name_(QUuid::createUuid().toString())
{
    const QString text = connectionText(server);
    QSqlError error;
    {
        QSqlDatabase database = QSqlDatabase::addDatabase("QODBC", name_);
        database.setDatabaseName(text);
        database.setConnectOptions("SQL_ATTR_LOGIN_TIMEOUT=15");
        database.setNumericalPrecisionPolicy(QSql::HighPrecision);
        QGuiApplication::setOverrideCursor(Qt::WaitCursor);
        const bool isOpen = database.open();
        QGuiApplication::restoreOverrideCursor();
        if (isOpen) return;
        error = database.lastError();
    }
    QSqlDatabase::removeDatabase(name_);
    throw errorOf(error);
}

AccountingConnection::~AccountingConnection()
{
    if (isInTransaction_) QSqlDatabase::database(name_, false).rollback();
    QSqlDatabase::removeDatabase(name_);
}

db::Rows AccountingConnection::query(const QString& sql, const QVariantList& values)
{
    QSqlQuery query(QSqlDatabase::database(name_, false));
    query.setForwardOnly(true);
    if (!query.prepare(sql)) throw errorOf(query.lastError());
    for (const QVariant& value : values)
        query.addBindValue(value);
    if (!query.exec()) throw errorOf(query.lastError());
    if (!query.isSelect()) return {};

    QStringList names;
    for (int i = 0; i < query.record().count(); ++i)
        names += query.record().fieldName(i).toLower();
    QList<QStringList> rows;
    while (query.next()) {
        QStringList& row = rows.emplaceBack();
        for (int i = 0; i < names.size(); ++i)
            row += query.isNull(i) ? QString() : query.value(i).toString().trimmed();
    }
    if (query.lastError().isValid()) throw errorOf(query.lastError());
    return db::Rows::of(names, rows);
}

void AccountingConnection::begin()
{
    QSqlDatabase database = QSqlDatabase::database(name_, false);
    if (!database.transaction()) throw errorOf(database.lastError());
    isInTransaction_ = true;
}

void AccountingConnection::commit()
{
    QSqlDatabase database = QSqlDatabase::database(name_, false);
    if (!database.commit()) throw errorOf(database.lastError());
    isInTransaction_ = false;
}

db::Value asJson(const db::Rows& rows)
{
    QJsonArray array;
    for (int row = 0; row < rows.size(); ++row) {
        QJsonObject object;
        for (int column = 0; column < rows.columns(); ++column)
            if (!rows.isNull(row, column)) object.insert(rows.name(column), rows.text(row, column));
        array += object;
    }
    return QString::fromUtf8(QJsonDocument(array).toJson(QJsonDocument::Compact));
}

std::optional<DouzoneSettings> LoadDouzoneSettings()
{
    try {
        const db::Rows rows = readRowsToShow(
            "select * from directory.edm_duzon_icubu_payment where franchise_idx = :franchise");
        if (rows.size() != 1 || !rows.first().isYes("dzn_use_yn")) return {};
        const db::Row row = rows.first();
        return DouzoneSettings{{row.text("dzn_ip"), row.text("dzn_port").toInt(), row.text("dzn_id"),
                                row.text("dzn_password"), row.text("dzn_database_name")},
                               row.text("dzn_co_cd")};
    } catch (const db::Error& error) {
        qWarning("settings of the withdrawal link: %s", error.what());
        return {};
    }
}

std::unique_ptr<AccountingConnection> ConnectDouzonePayment(const AccountingServer& server)
{
    try {
        return std::make_unique<AccountingConnection>(server);
    } catch (const AccountingError& error) {
        ShowFailure("%1", error);
        return {};
    }
}

} // namespace ordering::links
