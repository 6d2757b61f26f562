#pragma once
#include "platform/grid/grid.h"

#include <QWidget>

// Bars beside each other for each row of a list.
struct Chart {
    struct Series {
        QByteArray field;
        QString name;
    };
    const char* name; // object name
    QByteArray label; // field with the text under the bars
    QList<Series> series;
    QByteArray place = {}; // field with the place of a row among the bars; rows without one are left out
};

// Draws what the grid shows, whenever it is filled.
class ChartView : public QWidget {
  public:
    ChartView(const Chart& chart, const grid::Grid& grid, QWidget* parent = nullptr);

  private:
    void draw(const db::Rows& rows);
    const Chart chart_;
    class QChartView* view_;
};
