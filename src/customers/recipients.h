#pragma once
#include "customers/words.h"
#include "platform/ui/dialog.h"

class QLabel;
class QLineEdit;
class QPushButton;
namespace grid {
class Grid;
}

namespace customers {

// The staged recipients of a batch: typed, imported, or brought along by a list of members.
class Recipients : public QWidget, public ui::HoldsWork {
  public:
    // The rows of `further` stand between the boxes for a new recipient and the list.
    Recipients(const SendBatch& batch, const QList<QLayout*>& further);

    void LoadRecipientList();
    void addTyped();
    void import(const QString& file);
    bool checkAny(const QString& message); // says it when there is nobody
    // Deletes all that the batch has staged and queued; throws.
    void discard() const;
    void showDiscarded();
    bool hasChanges() const override;
    void countAsRead() override;

  private:
    void stage(const QStringList& numbers, const QStringList& names) const;
    void remove(const db::Row& row);
    void removeWrongNumbers();
    void saveRefused();
    void showCounts(int read, int valid, int invalid);

    const SendBatch batch_;
    QLineEdit *number_, *name_;
    grid::Grid* list_;
    int atFirst_ = 0;
    QLabel* counts_[3];
    QPushButton *saveRefused_, *removeAll_;
};

} // namespace customers
