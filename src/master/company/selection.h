#pragma once
#include "common/lists.h"
#include "platform/db/session.h"

namespace master::company {

// The members of a schedule or a store group: where they are stored, and the selection list in which they are
// ticked.
struct Members {
    const char *table, *parent, *column;
    const char *key = "", *sequence = ""; // where each row draws a key of its own
    const char *list, *listed;            // its further columns are saved along where the table has them
    QString (*drawKey)();
    WorkList::Clear clear;
};

// What the user ticks while an editor is open; its caller enters the candidates. All of it throws what the
// database says.
class Selection : public WorkList {
  public:
    explicit Selection(const Members& members);

    void tickSaved(const QString& parent);
    QStringList savedOf(const QString& parent) const;
    QStringList ticked() const;
    int countTicked() const { return int(ticked().size()); }
    int countChanged() const;               // since `tickSaved`
    void save(const QString& parent) const; // what the user has ticked and unticked since `tickSaved`

  private:
    db::Rows run(const QByteArray& statement, const QString& parent = {}) const;

    const Members members_;
    QStringList saved_;
};

// "3개"; nothing when they can't be counted.
QString countText(const std::function<int()>& count);

} // namespace master::company
