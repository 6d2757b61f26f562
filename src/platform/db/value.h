#pragma once
#include "platform/db/decimal.h"

#include <functional>
#include <QByteArray>
#include <QDate>
#include <QDateTime>
#include <QStringList>

namespace db {

enum class Order { Ascending, Descending };

// A column or table name that varies, from a closed list in the code or from the catalogue.
// It is written into the statement as a quoted identifier, never as a value.
struct Name {
    QStringList path; // { schema, table } or { column }
    std::optional<Order> order;

    Name(const QString& name) : path{name} {}
    Name(const char* name) : path{QString::fromUtf8(name)} {}
    Name(const QString& schema, const QString& table) : path{schema, table} {}
    Name(const QString& column, Order direction) : path{column}, order(direction) {}
};

// A value sent along with a statement. Empty text is NULL; NUL characters, which no text of the
// database can hold, are left out.
class Value {
  public:
    Value() = default;
    Value(std::nullptr_t) {}
    Value(const QString& text);
    Value(const char* text) : Value(QString::fromUtf8(text)) {}
    Value(int number) : text_(QByteArray::number(number)) {}
    Value(qint64 number) : text_(QByteArray::number(number)) {}
    Value(bool flag) : text_(flag ? "t" : "f") {}
    Value(Decimal number) : text_(number.toString().toLatin1()) {}
    Value(const std::optional<Decimal>& number)
    {
        if (number) *this = Value(*number);
    }
    Value(QDate day)
    {
        if (day.isValid()) text_ = day.toString(Qt::ISODate).toLatin1();
    }
    Value(const QDateTime& time)
    {
        if (time.isValid()) text_ = time.toString("yyyy-MM-dd HH:mm:ss.zzz").toLatin1();
    }
    Value(const QStringList& list); // a text array; an empty list matches nothing with "= any"
    Value(const QByteArray& bytes); // bytea
    Value(const Name& name) : name_(name) {}

    // No entry means "no condition": NULL instead of an empty array.
    static Value anyOf(const QStringList& list) { return list.isEmpty() ? Value() : Value(list); }

    bool isNull() const { return !text_; }
    const QByteArray& text() const
    {
        static const QByteArray none;
        return text_ ? *text_ : none;
    }
    const std::optional<Name>& name() const { return name_; }

  private:
    std::optional<QByteArray> text_;
    std::optional<Name> name_;
};

struct Param {
    QByteArray name;
    Value value;
    Param(const char* name, Value value) : name(name), value(std::move(value)) {}
    Param(const QByteArray& name, Value value) : name(name), value(std::move(value)) {}
};
using Params = QList<Param>;
using ValueSource = std::function<std::optional<Value>(const QByteArray& name)>;

} // namespace db
