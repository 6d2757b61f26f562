#include "screen/chart.h"

#include "platform/ui/look.h"

#include <algorithm>
#include <QBarCategoryAxis>
#include <QBarSeries>
#include <QBarSet>
#include <QChart>
#include <QChartView>
#include <QValueAxis>
#include <QVBoxLayout>

ChartView::ChartView(const Chart& chart, const grid::Grid& grid, QWidget* parent)
    : QWidget(parent), chart_(chart), view_(new QChartView)
{
    setObjectName(chart.name);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(view_);
    view_->setRenderHint(QPainter::Antialiasing);
    view_->chart()->setMargins({6, 2, 6, 2});
    view_->chart()->setBackgroundRoundness(0);
    view_->chart()->setLocalizeNumbers(true);
    view_->chart()->legend()->setAlignment(Qt::AlignTop);
    connect(&grid, &grid::Grid::filled, this, [this, &grid] { draw(grid.model().rows()); });
}

void ChartView::draw(const db::Rows& rows)
{
    QChart& chart = *view_->chart();
    chart.removeAllSeries();
    for (QAbstractAxis* axis : chart.axes()) {
        chart.removeAxis(axis);
        delete axis;
    }
    if (rows.isEmpty()) return;

    static const QList<QColor> colours{
        ui::colour::accent, {0xe0, 0x9f, 0x3e}, {0x6a, 0x99, 0x4e}, {0x9a, 0x8c, 0x98}};
    auto* bars = new QBarSeries;
    QStringList labels;
    QList<QBarSet*> sets;
    for (const Chart::Series& series : chart_.series) {
        sets += new QBarSet(series.name);
        sets.last()->setColor(colours[(sets.size() - 1) % colours.size()]);
        bars->append(sets.last());
    }
    QList<db::Row> shown;
    for (const db::Row& row : rows)
        if (chart_.place.isEmpty() || !row.text(chart_.place).isEmpty()) shown += row;
    if (!chart_.place.isEmpty())
        std::ranges::sort(shown, {}, [this](const db::Row& row) { return row.integer(chart_.place); });
    for (const db::Row& row : shown) {
        labels += row.text(chart_.label);
        for (int i = 0; i < sets.size(); ++i)
            *sets[i] << row.decimal(chart_.series[i].field).toDouble();
    }
    chart.addSeries(bars);
    auto* across = new QBarCategoryAxis;
    across->append(labels);
    auto* up = new QValueAxis;
    up->setLabelFormat("%.0f");
    chart.addAxis(across, Qt::AlignBottom);
    chart.addAxis(up, Qt::AlignLeft);
    bars->attachAxis(across);
    bars->attachAxis(up);
    up->applyNiceNumbers();
}
