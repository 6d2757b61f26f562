#include "screen/reports/chart.h"

#include "platform/ui/look.h"

#include <algorithm>
#include <QBarCategoryAxis>
#include <QBarSeries>
#include <QBarSet>
#include <QChart>
#include <QChartView>
#include <QCheckBox>
#include <QHorizontalBarSeries>
#include <QLabel>
#include <QLineSeries>
#include <QScrollArea>
#include <QValueAxis>
#include <QVBoxLayout>

static QColor colourOf(qsizetype series)
{
    static const QList<QColor> colours{ui::colour::accent, {0xe0, 0x9f, 0x3e},  {0x6a, 0x99, 0x4e},
                                       {0x9a, 0x8c, 0x98}, ui::colour::warning, {0x2a, 0x9d, 0x8f},
                                       {0x7b, 0x4f, 0xa3}, {0x8d, 0x5b, 0x3a},  {0x3d, 0x40, 0x5b}};
    return colours[series % colours.size()];
}

// An axis drops a label that it has already; two stores may have one name.
static QStringList labelsOf(const QList<db::Row>& rows, const QByteArray& field, const grid::Model& model)
{
    const int column = model.columnOf(field);
    const grid::Format format = column < 0 ? grid::Text : model.columns()[column].format;
    QStringList labels;
    for (const db::Row& row : rows) {
        QString label = format.text(row.text(field)).toHtmlEscaped();
        while (label.isEmpty() || labels.contains(label))
            label += QChar(0x200b);
        labels += label;
    }
    return labels;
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
    qDeleteAll(findChildren<QChartView*>());
    QStringList values;
    QList<QList<db::Row>> charts;
    for (const db::Row& row : grid_.model().rows()) {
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
        if (chart_.kind == Chart::LyingBars) std::ranges::reverse(rows); // they are drawn from the bottom
        auto* view = new QChartView(chartOf(rows));
        view->setRenderHint(QPainter::Antialiasing);
        view->setFrameShape(QFrame::NoFrame);
        view->setFocusPolicy(Qt::NoFocus);
        view->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Ignored);
        if (!chart_.each.isEmpty())
            view->setMinimumHeight(chart_.kind == Chart::LyingBars ? 110 + 30 * int(rows.size()) : 240);
        views_->addWidget(view, 1);
        view->show();
    }
}

QChart* ChartView::chartOf(const QList<db::Row>& rows) const
{
    auto* chart = new QChart;
    chart->setMargins({6, 2, 6, 2});
    chart->setBackgroundRoundness(0);
    chart->setLocalizeNumbers(true);
    chart->legend()->setAlignment(Qt::AlignTop);
    chart->legend()->setVisible(!chart_.series.first().name.isEmpty());
    if (rows.isEmpty()) return chart;
    QFont bold = font();
    bold.setBold(true);
    chart->setTitleFont(bold);
    const bool isLying = chart_.kind == Chart::LyingBars;
    chart->setTitle(grid::expand(chart_.title, isLying ? rows.last() : rows.first()).toHtmlEscaped());

    QAbstractBarSeries* bars = nullptr;
    double low = 0, high = 0;
    for (qsizetype i = 0; i < chart_.series.size(); ++i) {
        const Chart::Series& series = chart_.series[i];
        if (!series.isShown) continue;
        QList<QPointF> points;
        for (int x = 0; x < rows.size(); ++x) {
            if (chart_.kind == Chart::Lines && rows[x].isNull(series.field)) continue;
            points.emplaceBack(x, rows[x].decimal(series.field).toDouble());
            low = std::min(low, points.last().y());
            high = std::max(high, points.last().y());
        }
        if (chart_.kind == Chart::Lines) {
            auto* line = new QLineSeries;
            line->setName(series.name);
            line->setPen({colourOf(i), 2});
            line->append(points);
            line->setPointsVisible();
            line->setPointLabelsFormat("@yPoint");
            line->setPointLabelsVisible(chart_.marks);
            chart->addSeries(line);
            continue;
        }
        if (!bars)
            bars = isLying ? static_cast<QAbstractBarSeries*>(new QHorizontalBarSeries) : new QBarSeries;
        auto* set = new QBarSet(series.name);
        set->setColor(colourOf(i));
        set->setLabelColor(palette().color(QPalette::Text));
        for (const QPointF& point : points)
            *set << point.y();
        bars->append(set);
    }
    if (bars) {
        bars->setLabelsVisible(chart_.marks);
        bars->setLabelsPosition(QAbstractBarSeries::LabelsOutsideEnd);
        bars->setLabelsPrecision(14);
        chart->addSeries(bars);
    }

    auto* labels = new QBarCategoryAxis;
    labels->append(labelsOf(rows, chart_.label, grid_.model()));
    labels->setGridLineVisible(false);
    labels->setTruncateLabels(false);
    if (!isLying && rows.size() > 8) labels->setLabelsAngle(-60);
    auto* figures = new QValueAxis;
    figures->setLabelFormat("%.0f");
    chart->addAxis(labels, isLying ? Qt::AlignLeft : Qt::AlignBottom);
    chart->addAxis(figures, isLying ? Qt::AlignBottom : Qt::AlignLeft);
    for (QAbstractSeries* series : chart->series()) {
        series->attachAxis(labels);
        series->attachAxis(figures);
    }
    const double room = chart_.marks ? 1.1 : 1;
    figures->setRange(low * room, std::max(high * room, 4.0));
    figures->applyNiceNumbers();
    if (chart_.finish) chart_.finish(*chart);
    return chart;
}
