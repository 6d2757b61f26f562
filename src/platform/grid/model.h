#pragma once
#include "platform/grid/column.h"

#include <QAbstractTableModel>

namespace grid {

// The rows of a result as lines of a grid, with subtotals and a total between and below them. It reads the
// result where it lies and holds a line as one number, so 100,000 rows cost next to nothing.
class Model : public QAbstractTableModel {
    Q_OBJECT
  public:
    using QAbstractTableModel::QAbstractTableModel;

    void setColumns(const Columns& columns);
    const Columns& columns() const { return columns_; }
    int columnOf(const QByteArray& field) const;

    // Lines that look different as a whole; a column's own rule comes first.
    void setRowStyle(std::function<Style(const db::Row&)> rule) { rowStyle_ = std::move(rule); }
    const std::function<Style(const db::Row&)>& rowStyle() const { return rowStyle_; }
    // How a cell reads.
    const Format& format(int line, int column) const;
    void setBreaks(const QList<Break>& breaks) { breaks_ = breaks; }
    const QList<Break>& breaks() const { return breaks_; }
    void setTotals(const Totals& totals) { totals_ = totals; }
    const Totals& totals() const { return totals_; }
    void setRows(const db::Rows& rows);
    const db::Rows& rows() const { return rows_; } // without those that are totals
    const QList<db::Row>& totalRows() const { return footers_; }
    // Takes the values of one line anew, as after an edit.
    void replaceRow(int line, const db::Row& row);

    bool isData(int line) const
    {
        return line >= 0 && line < int(lines_.size()) && lines_[size_t(line)] >= 0;
    }
    int dataLines() const { return rows_.size(); }
    db::Row row(int line) const;
    // The first line whose fields have these values, or -1.
    int find(const QList<std::pair<QByteArray, QString>>& key) const;

    // The colour of the label around a code, for those that have one.
    static constexpr int LabelRole = Qt::UserRole;

    QString text(int line, int column) const;
    QString stored(int line, int column) const; // of a data line, as the database gave it
    Style style(int line, int column) const;
    // Columns that a subtotal's label covers.
    int labelSpan(int line) const;
    // Below the lines stand the totals that came with the rows, else one row of sums, which has no label
    // here.
    int footerRows() const { return std::max(1, int(footers_.size())); }
    QString footerLabel(int row) const
    {
        return footers_.isEmpty() ? QString() : footers_[row].text(totals_.total);
    }
    QString footerText(int column, int row = 0) const;
    Format footerFormat(int column, int row = 0) const;
    // The widest text of a column, near enough: the one with the most characters, totals included.
    QString longestText(int column) const;
    db::Decimal sum(int column) const;
    db::Decimal sumOfField(const QByteArray& field) const;

    // The order of `column`; equal values keep their order. `first` stays the leading criterion.
    void sortBy(int column, Qt::SortOrder order, const QByteArray& first = {});

    bool isTickable() const { return !columns_.isEmpty() && columns_.first().isTick; }
    bool isTicked(int line) const;
    void tick(int line, bool on);
    void tickAll(bool on);
    QList<db::Row> tickedRows() const;

    // Called with the typed text; true when it was taken. The line's values are then read again by the
    // screen.
    std::function<bool(int line, const Column& column, const QString& text)> onEdit;
    std::function<bool(int line, const Column& column)> canEdit;

    int rowCount(const QModelIndex& parent = {}) const override
    {
        return parent.isValid() ? 0 : int(lines_.size());
    }
    int columnCount(const QModelIndex& parent = {}) const override
    {
        return parent.isValid() ? 0 : int(columns_.size());
    }
    QVariant data(const QModelIndex& index, int role) const override;
    bool setData(const QModelIndex& index, const QVariant& value, int role) override;
    Qt::ItemFlags flags(const QModelIndex& index) const override;
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override;

  signals:
    void ticksChanged();
    void mistyped(); // in a cell for numbers
    void refused();  // something typed was not taken, for whatever reason

  private:
    struct Subtotal {
        QString label;
        int level;
        QList<std::optional<db::Decimal>> sums; // by column
    };
    void takeTotalsOut();
    bool counts(int source) const { return repeated_ < 0 || bytes(source, repeated_) != "t"; }
    void arrange();
    std::optional<db::Decimal> figure(const db::Row& total, int column) const;
    bool repeats(int line, const Column& column) const;
    std::string_view bytes(int source, int field) const; // of a row as it is now
    QString storedIn(int source, int column) const;
    const Code* codeAt(int line, int column) const;
    QString typed(int line, int column) const;
    std::optional<db::Decimal> ratio(const Column& column,
                                     const std::function<db::Decimal(const QByteArray&)>& sumOf) const;

    Columns columns_;
    QList<int> fields_; // the place of each column in the result
    int repeated_ = -1;
    QList<Break> breaks_;
    Totals totals_;
    QList<db::Row> footers_;
    QList<std::pair<int, db::Row>> givenSubtotals_; // each behind so many rows
    std::function<Style(const db::Row&)> rowStyle_;
    mutable Format format_;
    db::Rows rows_;
    std::vector<int> order_; // rows of the result in the order shown
    std::vector<int> lines_; // a row of the result, or -1 - the place of a subtotal
    std::vector<Subtotal> subtotals_;
    std::vector<int> repeats_; // of each line: how many breaks, from the outermost, go on from the line above
    QHash<int, db::Row> replaced_;
    mutable QHash<QByteArray, db::Decimal> sums_; // of fields, until a row changes
    std::vector<bool> ticked_;
};

} // namespace grid
