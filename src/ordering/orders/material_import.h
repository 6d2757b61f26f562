#pragma once
#include "platform/db/rows.h"

#include <QGroupBox>

class QLabel;
class QPushButton;
namespace grid {
class Grid;
}

namespace ordering {

// Quantities from a workbook that somebody else wrote, for the materials offered under the key of a group.
// Every line is checked first, and shown with what is wrong in red.
class MaterialImport : public QGroupBox {
    Q_OBJECT
  public:
    explicit MaterialImport(const QString& group);

  signals:
    void applied(); // quantities have been added to the offer

  private:
    void choose();
    void check(const QString& path);
    void show(const db::Rows& rows);
    void apply();
    void saveResult();
    void saveTemplate();
    int correct() const;

    QString group_, path_;
    grid::Grid* grid_;
    QLabel* counts_[3];
    QPushButton *apply_, *saveResult_;
};

} // namespace ordering
