#pragma once
#include "common/lists.h"
#include "platform/db/rows.h"
#include "platform/db/value.h"
#include "subjects/launchers.h"

namespace ordering::orders {

// What a statement says about its voucher besides its lines.
struct StatementNotes {
    QString telephone, delivery, memo;
    QString bankAccount;    // of head office or, where stores settle with it, of the centre
    QString virtualAccount; // of the store
    QString sentence;       // of the first material that has one
};

// Deletes the rows of a printout.
void clearPrintRows(const QString& key);

// Lets the database write papers, one for each row of the statement `targets`. `writer` is the call for one:
// it names the columns of that row and, for where the paper begins, `next_group` and `last_row`. After an
// error those before it are there.
void writePapers(const QByteArray& targets, const QByteArray& writer, const db::Params& params,
                 const std::function<void()>& finish = {});

// The rows of one printout, written for it alone and deleted with this object.
class StatementRows {
  public:
    StatementRows(StatementKind kind, bool fullPage);

    StatementKind kind() const { return kind_; }
    bool isFullPage() const { return fullPage_; }

    // The vouchers that the user ticked, in that order.
    void BuildRowsFromGroupTemp(const QString& groupTempIdx);
    void BuildRowsFromList(const QStringList& vouchers);

    // In the order of printing; one copy of each page or both.
    db::Rows OpenStatementReport(bool bothCopies = true) const;

    // By statementVoucher().
    QHash<QString, StatementNotes> LoadNotes() const;

  private:
    void write(const QByteArray& vouchers, const db::Param& chosen);

    const StatementKind kind_;
    const bool fullPage_, isGroupMaster_;
    const WorkList rows_;
    const QString supplier_, order_;
};

// The voucher of a printed row; members of a franchise group may use the same keys.
inline QString statementVoucher(const db::Row& row)
{
    return row.text("balju_idx") + row.text("franchise_idx");
}

} // namespace ordering::orders
