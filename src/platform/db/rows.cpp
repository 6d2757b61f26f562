#include "platform/db/rows.h"

#include <libpq-fe.h>
#include <stdexcept>

namespace db {

Rows::Rows(pg_result* result) : result_(result, PQclear), size_(PQntuples(result))
{
    auto names = std::make_shared<QHash<QByteArray, int>>();
    for (int i = PQnfields(result) - 1; i >= 0; --i)
        names->insert(QByteArray(PQfname(result, i)).toLower(), i);
    names_ = std::move(names);
}

Rows Rows::of(const QStringList& names, const QList<QStringList>& rows)
{
    pg_result* result = PQmakeEmptyPGresult(nullptr, PGRES_TUPLES_OK);
    QByteArrayList texts;
    for (const QString& name : names)
        texts += name.toUtf8();
    std::vector<PGresAttDesc> columns;
    for (QByteArray& text : texts)
        columns.push_back({.name = text.data(), .typlen = -1});
    PQsetResultAttrs(result, int(columns.size()), columns.data());
    for (int row = 0; row < rows.size(); ++row) {
        for (int column = 0; column < names.size(); ++column) {
            QByteArray text = rows[row].value(column).toUtf8();
            PQsetvalue(result, row, column, text.isEmpty() ? nullptr : text.data(),
                       text.isEmpty() ? -1 : int(text.size()));
        }
    }
    return Rows(result);
}

int Rows::columns() const
{
    return result_ ? PQnfields(result_.get()) : 0;
}

QString Rows::name(int column) const
{
    return QString::fromUtf8(PQfname(result_.get(), column));
}

int Rows::column(QByteArrayView name) const
{
    return names_ ? names_->value(name.toByteArray().toLower(), -1) : -1;
}

qint64 Rows::changed() const
{
    return result_ ? QByteArray(PQcmdTuples(result_.get())).toLongLong() : 0;
}

bool Rows::isNull(int row, int column) const
{
    return PQgetisnull(result_.get(), at(row), column);
}

std::string_view Rows::bytes(int row, int column) const
{
    return {PQgetvalue(result_.get(), at(row), column), size_t(PQgetlength(result_.get(), at(row), column))};
}

Rows Rows::where(const char* name, const QString& text) const
{
    const QByteArray wanted = text.toUtf8();
    const std::string_view bytes(wanted.constData(), size_t(wanted.size()));
    const int place = column(name);
    std::vector<int> picked;
    for (int row = 0; place >= 0 && row < size_; ++row)
        if (this->bytes(row, place) == bytes) picked.push_back(at(row));
    Rows rows = *this;
    rows.size_ = int(picked.size());
    rows.picked_ = std::make_shared<const std::vector<int>>(std::move(picked));
    return rows;
}

QString Rows::text(int row, int column) const
{
    const std::string_view text = bytes(row, column);
    return QString::fromUtf8(text.data(), qsizetype(text.size()));
}

std::optional<Decimal> Rows::decimal(int row, int column) const
{
    return Decimal::parse(bytes(row, column));
}

int Row::column(const char* name) const
{
    const int column = rows_.column(name);
    if (column < 0) throw std::logic_error(std::string("no such column in the result: ") + name);
    return column;
}

qint64 Row::big(const char* name) const
{
    return decimal(name).toInteger();
}

bool Row::flag(const char* name) const
{
    return raw(name) == "t";
}

QDate Row::date(const char* name) const
{
    return QDate::fromString(text(name).left(10), Qt::ISODate);
}

QDateTime Row::time(const char* name) const
{
    const QString value = text(name);
    return QDateTime::fromString(value.size() == 10 ? value + "T00:00:00" : value, Qt::ISODate);
}

QByteArray Row::bytes(const char* name) const
{
    const std::string_view value = raw(name);
    return value.starts_with("\\x") ? QByteArray::fromHex({value.data() + 2, qsizetype(value.size() - 2)})
                                    : QByteArray();
}

} // namespace db
