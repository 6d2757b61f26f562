#pragma once
#include "platform/db/decimal.h"

#include <QDate>
#include <QDateTime>
#include <QHash>
#include <QStringList>

struct pg_result;

namespace db {

class Row;

// The result of a statement, read where libpq left it. Copies share it.
class Rows {
  public:
    Rows() = default;
    explicit Rows(pg_result* result);
    // Rows that don't come from a database; "" is NULL.
    static Rows of(const QStringList& names, const QList<QStringList>& rows);

    int size() const { return size_; }
    bool isEmpty() const { return size_ == 0; }
    int columns() const;
    QString name(int column) const;
    // The column of that name in any case, or -1.
    int column(QByteArrayView name) const;
    qint64 changed() const;

    bool isNull(int row, int column) const;
    std::string_view bytes(int row, int column) const;
    QString text(int row, int column) const;
    std::optional<Decimal> decimal(int row, int column) const;

    // The rows whose column has this text, without copying them.
    Rows where(const char* column, const QString& text) const;

    Row operator[](int row) const;
    Row first() const;
    class Iterator;
    Iterator begin() const;
    Iterator end() const;

  private:
    std::shared_ptr<pg_result> result_;
    std::shared_ptr<const QHash<QByteArray, int>> names_;
    int at(int row) const { return picked_ ? (*picked_)[size_t(row)] : row; }
    std::shared_ptr<const std::vector<int>> picked_; // nothing while all rows count
    int size_ = 0;
};

// One row; an unknown column name throws std::logic_error. NULL reads as "", 0 or an invalid date.
class Row {
  public:
    Row(const Rows& rows, int index) : rows_(rows), index_(index) {}

    int index() const { return index_; }
    bool has(const char* name) const { return rows_.column(name) >= 0; }
    QString text(const char* name) const { return rows_.text(index_, column(name)); }
    std::string_view raw(const char* name) const { return rows_.bytes(index_, column(name)); }
    int integer(const char* name) const { return int(big(name)); }
    qint64 big(const char* name) const;
    Decimal decimal(const char* name) const
    {
        return rows_.decimal(index_, column(name)).value_or(Decimal());
    }
    bool flag(const char* name) const; // boolean columns
    bool isYes(const char* name) const { return text(name) == "Y"; }
    QDate date(const char* name) const;
    QDateTime time(const char* name) const;
    QByteArray bytes(const char* name) const; // bytea
    bool isNull(const char* name) const { return rows_.isNull(index_, column(name)); }

  private:
    int column(const char* name) const;
    Rows rows_;
    int index_;
};

class Rows::Iterator {
  public:
    Iterator(const Rows& rows, int index) : rows_(&rows), index_(index) {}
    Row operator*() const { return (*rows_)[index_]; }
    Iterator& operator++()
    {
        ++index_;
        return *this;
    }
    bool operator!=(const Iterator& other) const { return index_ != other.index_; }

  private:
    const Rows* rows_;
    int index_;
};

inline Row Rows::operator[](int row) const
{
    return Row(*this, row);
}
inline Row Rows::first() const
{
    return Row(*this, 0);
}
inline Rows::Iterator Rows::begin() const
{
    return Iterator(*this, 0);
}
inline Rows::Iterator Rows::end() const
{
    return Iterator(*this, size_);
}

} // namespace db
