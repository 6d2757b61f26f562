#pragma once
#include "platform/db/rows.h"

#include <QDialog>

class QProgressBar;
namespace grid {
class Grid;
}

// A material as it was before each save of the editor.
void ShowMaterialChanges(QWidget* owner, const db::Row& material);
// The materials with this management code, given in capitals.
void ShowNewCodeDuplicates(QWidget* owner, const QString& code);

// Changes materials from a sheet whose first row names columns of their table, JAJE_CODE first.
class TfmJajeMasterExcelIn : public QDialog {
  public:
    explicit TfmJajeMasterExcelIn(QWidget* owner);
    void read(const QString& path);

  private:
    void updateMaterials();
    void write();

    QStringList columns_; // in small letters
    QList<QStringList> lines_;
    bool isWritten_ = false;
    grid::Grid* grid_;
    QProgressBar* gauge_;
    QPushButton* update_;
};
