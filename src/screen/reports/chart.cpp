#include "screen/reports/chart.h"

#include "screen/reports/plots.h"

#include <algorithm>
#include <QCheckBox>
#include <QLabel>
#include <QScrollArea>
#include <QVBoxLayout>

static QStringList namesOf(const QList<db::Row>& rows, const QByteArray& field, const grid::Model& model)
{
    const int column = model.columnOf(field);
    const grid::Format format = column < 0 ? grid::Text : model.columns()[column].format;
    QStringList names;
    for (const db::Row& row : rows)
        names += format.text(row.text(field));
    return names;
}

ChartView::ChartView(const Chart& chart, const grid::Grid& grid, QWidget* parent)
    : QWidget(parent), chart_(chart), grid_(grid)
{
    setObjectName(chart.name);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    addSwitches(layout);
    auto* area = new QScrollArea;
    area->setFrameShape(QFrame::NoFrame);
    area->setWidgetResizable(true);
    area->setWidget(new QWidget);
    layout->addWidget(area, 1);
    views_ = new QVBoxLayout(area->widget());
    views_->setContentsMargins({});
    views_->setSpacing(0);
    connect(&grid, &grid::Grid::filled, this, &ChartView::draw);
    draw();
}

void ChartView::addSwitches(QBoxLayout* layout)
{
    if (!chart_.marksSwitch.name && !chart_.seriesSwitch.name) return;
    auto* row = new QHBoxLayout;
    row->setContentsMargins(8, 4, 8, 4);
    row->setSpacing(8);
    layout->addLayout(row);
    const auto add = [&](const QString& name, const QString& caption, bool& isOn) {
        auto* box = new QCheckBox(caption);
        box->setObjectName(name);
        box->setChecked(isOn);
        row->addWidget(box);
        connect(box, &QCheckBox::toggled, this, [this, &isOn](bool on) {
            isOn = on;
            draw();
        });
    };
    if (chart_.seriesSwitch.name) {
        row->addWidget(new QLabel(chart_.seriesSwitch.caption));
        for (Chart::Series& series : chart_.series)
            add(chart_.seriesSwitch.name + ('_' + series.field), series.name, series.isShown);
    }
    row->addStretch(1);
    if (chart_.marksSwitch.name) add(chart_.marksSwitch.name, chart_.marksSwitch.caption, chart_.marks);
}

void ChartView::draw()
{
    qDeleteAll(views_->parentWidget()->findChildren<QWidget*>(Qt::FindDirectChildrenOnly));
    QStringList values;
    QList<QList<db::Row>> charts;
    QList<db::Row> all;
    for (const db::Row& row : grid_.model().rows())
        all += row;
    if (!chart_.place.isEmpty()) all += grid_.model().totalRows(); // those with a place are bars too
    for (const db::Row& row : all) {
        if (!chart_.place.isEmpty() && row.isNull(chart_.place)) continue;
        const QString value = chart_.each.isEmpty() ? QString() : row.text(chart_.each);
        if (!values.contains(value)) {
            values += value;
            charts.emplaceBack();
        }
        charts[values.indexOf(value)] += row;
    }
    if (charts.isEmpty()) charts.emplaceBack();
    for (QList<db::Row>& rows : charts) {
        if (!chart_.place.isEmpty())
            std::ranges::stable_sort(rows, {}, [this](const db::Row& row) { return row.big(chart_.place); });
        QWidget* plot = makePlot(chart_, rows, namesOf(rows, chart_.label, grid_.model()));
        views_->addWidget(plot, 1);
        plot->show();
    }
}
