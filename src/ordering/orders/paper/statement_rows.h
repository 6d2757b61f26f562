#pragma once
#include "common/lists.h"
#include "platform/db/rows.h"
#include "subjects/launchers.h"

namespace ordering::orders {

// What a statement says about its voucher besides its lines.
struct StatementNotes {
    QString store, telephone, delivery, memo;
    QString bankAccount; // of head office or, where stores settle with it, of the centre
    QString sentence;    // of the first material that has one
};

// Deletes the rows of a printout.
void clearPrintRows(const QString& key);

// The rows of one printout, written for it alone and deleted with this object.
class StatementRows {
  public:
    StatementRows(StatementKind kind, bool fullPage);

    StatementKind kind() const { return kind_; }
    bool isFullPage() const { return fullPage_; }

    // The vouchers that the user ticked, in that order. `progress` hears how many of them are done.
    using Progress = std::function<void(int done, int all)>;
    void BuildRowsFromGroupTemp(const QString& groupTempIdx, const Progress& progress = {});
    void BuildRowsFromList(const QStringList& vouchers, const Progress& progress = {});

    // In the order of printing; one copy of each page or both.
    db::Rows OpenStatementReport(bool bothCopies = true) const;

    // By statementVoucher().
    QHash<QString, StatementNotes> LoadNotes() const;

  private:
    void write(const QString& voucher, const QString& master = {}, const QString& member = {});
    void hidePrices(int afterRow);

    const StatementKind kind_;
    const bool fullPage_, isGroupMaster_;
    const WorkList rows_;
    const QString supplier_, order_;
    int nextGroup_ = 1, lastRow_ = 0;
};

// The voucher of a printed row; members of a franchise group may use the same keys.
inline QString statementVoucher(const db::Row& row)
{
    return row.text("balju_idx") + row.text("franchise_idx");
}

} // namespace ordering::orders
