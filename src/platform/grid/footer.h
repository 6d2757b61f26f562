#pragma once
#include <QWidget>

namespace grid {

class Grid;

// The rows of totals, kept under the columns that they sum.
class FooterRow : public QWidget {
  public:
    explicit FooterRow(Grid& grid);
    void refresh();

  protected:
    void paintEvent(QPaintEvent*) override;

  private:
    int rowHeight() const;
    QString text(int row, int column) const;
    void paintCells(QPainter& painter, int row, int first, int end) const;
    int labelColumn() const;
    Grid& grid_;
};

} // namespace grid
