#pragma once
#include "platform/grid/grid.h"

#include <QWidget>

class QBoxLayout;
class QChart;

// The rows of a list as a picture.
struct Chart {
    struct Series {
        QByteArray field;
        QString name = {};   // in the legend
        bool isShown = true; // at first, where the user chooses
    };
    enum Kind { Bars, LyingBars, Lines };
    // A check box above the chart.
    struct Switch {
        const char* name = nullptr;
        QString caption = {};
    };
    const char* name;   // object name
    QString title = {}; // may name fields of the first row: "%m_seq%. %m_title%"
    Kind kind = Bars;
    QByteArray label; // field with the text under the bars; lines run over the moments in it
    QList<Series> series;
    QByteArray place = {};    // field with the place of a row among the bars; rows without one are left out
    QByteArray each = {};     // a chart of its own for each value of this field, one below the other
    bool marks = false;       // every bar says its value
    Switch marksSwitch = {};  // turns them on and off
    Switch seriesSwitch = {}; // a box for each series, named like this with "_" and its field
    std::function<void(QChart&)> finish = {}; // colours and lines of its own, whenever it was drawn
};

// Draws what the grid shows, whenever it is filled. Every bar has its name: where that leaves no room for
// all, they scroll.
class ChartView : public QWidget {
  public:
    ChartView(const Chart& chart, const grid::Grid& grid, QWidget* parent = nullptr);

  private:
    void addSwitches(QBoxLayout* layout);
    void draw();

    Chart chart_; // as it is switched
    const grid::Grid& grid_;
    QBoxLayout* views_;
};
