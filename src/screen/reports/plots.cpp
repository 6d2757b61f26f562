#include "screen/reports/plots.h"

#include "platform/ui/look.h"
#include "platform/ui/text_lines.h"

#include <algorithm>
#include <cmath>
#include <QBarCategoryAxis>
#include <QBarSeries>
#include <QBarSet>
#include <QChartView>
#include <QDateTimeAxis>
#include <QGraphicsLayout>
#include <QHorizontalBarSeries>
#include <QLineSeries>
#include <QScrollBar>
#include <QValueAxis>

namespace {

constexpr int markDigits = 14;

QColor colourOf(qsizetype series)
{
    static const QList<QColor> colours{ui::colour::accent, {0xe0, 0x9f, 0x3e},  {0x6a, 0x99, 0x4e},
                                       {0x9a, 0x8c, 0x98}, ui::colour::warning, {0x2a, 0x9d, 0x8f},
                                       {0x7b, 0x4f, 0xa3}, {0x8d, 0x5b, 0x3a},  {0x3d, 0x40, 0x5b}};
    return colours[series % colours.size()];
}

// What all kinds have: title, legend and the axis of the figures.
class Plot : public QChartView {
  protected:
    Plot(const Chart& described, const QList<db::Row>& rows)
    {
        setRenderHint(QPainter::Antialiasing);
        setFrameShape(QFrame::NoFrame);
        setFocusPolicy(Qt::NoFocus);
        setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Ignored);
        chart()->layout()->setContentsMargins(0, 0, 0, 0);
        chart()->setMargins({8, 4, 12, 4});
        chart()->setBackgroundRoundness(0);
        chart()->setLocalizeNumbers(true);
        chart()->legend()->setAlignment(Qt::AlignTop);
        chart()->legend()->setVisible(!described.series.first().name.isEmpty());
        QFont bold = font();
        bold.setBold(true);
        chart()->setTitleFont(bold);
        title_ = grid::expand(described.title, rows.first());
        figures_->setLabelFormat("%.0f");
        figures_->setLabelsFont(font());
        figures_->setTruncateLabels(false);
        chart()->addAxis(figures_, described.kind == Chart::LyingBars ? Qt::AlignBottom : Qt::AlignLeft);
    }

    // Fits texts and axes to the size of the view.
    virtual void arrange() = 0;

    void resizeEvent(QResizeEvent* event) override
    {
        chart()->setTitle(html(ui::brokenAt(width() - 40, {title_}, chart()->titleFont())));
        arrange();
        QChartView::resizeEvent(event);
    }

    static QString html(const QStringList& lines)
    {
        return lines.join('\n').toHtmlEscaped().replace('\n', "<br>");
    }
    int lineHeight() const { return fontMetrics().height() + 1; }
    // Of title and legend.
    int headHeight() const
    {
        const int title = title_.isEmpty() ? 0 : int(chart()->title().count("<br>") + 1) * lineHeight() + 10;
        return 8 + title + (chart()->legend()->isVisible() ? lineHeight() + 22 : 0);
    }
    int widestFigure() const
    {
        const auto widthOf = [this](double figure) {
            return fontMetrics().horizontalAdvance(locale().toString(figure, 'f', hasFractions_ ? 1 : 0));
        };
        return std::max(widthOf(low_), widthOf(high_));
    }

    double note(const db::Decimal& figure)
    {
        const double value = figure.toDouble();
        low_ = std::min(low_, value);
        high_ = std::max(high_, value);
        hasFractions_ |= figure != figure.rounded(0);
        return value;
    }
    void add(QAbstractSeries* series, QAbstractAxis* along)
    {
        chart()->addSeries(series);
        series->attachAxis(along);
        series->attachAxis(figures_);
    }
    // Keeps this share of the axis free for the marks. They stand beyond the greater end of a bar, also of a
    // negative one.
    void spanFigures(double free)
    {
        const double high = std::max(high_, 4.0);
        const auto topFor = [&](double low) { return high + (high - low) * free / std::max(1 - free, 0.2); };
        figures_->setTickCount(5);
        figures_->setRange(low_, topFor(low_));
        figures_->applyNiceNumbers();
        // A round number at the low end takes from that share.
        const double low = figures_->min(), step = (figures_->max() - low) / (figures_->tickCount() - 1);
        const int steps = int(std::ceil((topFor(low) - low) / step));
        figures_->setRange(low, low + steps * step);
        figures_->setTickCount(steps + 1);
    }

  private:
    QValueAxis* const figures_ = new QValueAxis;
    QString title_;
    double low_ = 0, high_ = 0;
    bool hasFractions_ = false;
};

class Lines : public Plot {
  public:
    Lines(const Chart& described, const QList<db::Row>& rows) : Plot(described, rows), marks_(described.marks)
    {
        QList<QDateTime> moments;
        for (const db::Row& row : rows)
            moments += QDateTime::fromString(row.text(described.label).left(19), Qt::ISODate);
        time_->setLabelsFont(font());
        time_->setTruncateLabels(false);
        chart()->addAxis(time_, Qt::AlignBottom);
        for (qsizetype i = 0; i < described.series.size(); ++i) {
            const Chart::Series& series = described.series[i];
            if (!series.isShown) continue;
            auto* line = new QLineSeries;
            for (qsizetype x = 0; x < rows.size(); ++x)
                if (!rows[x].isNull(series.field) && moments[x].isValid())
                    line->append(double(moments[x].toMSecsSinceEpoch()), note(rows[x].decimal(series.field)));
            line->setName(series.name);
            line->setPen({colourOf(i), 2});
            line->setPointsVisible();
            line->setPointLabelsFormat("@yPoint");
            line->setPointLabelsVisible(marks_);
            add(line, time_);
        }
        moments.removeAll(QDateTime());
        if (moments.isEmpty()) return;
        const auto [first, last] = std::ranges::minmax(moments);
        const qint64 margin = std::max<qint64>(first.secsTo(last) / 40, 3600); // no point lies on the edge
        time_->setRange(first.addSecs(-margin), last.addSecs(margin));
        time_->setFormat(first.daysTo(last) < mostTicks ? "yy-MM-dd HH:mm" : "yyyy-MM-dd");
    }

  private:
    static constexpr int mostTicks = 8;

    void arrange() override
    {
        time_->setTickCount(std::clamp(width() / 140, 2, mostTicks));
        spanFigures(marks_ ? 0.1 : 0.02);
    }

    QDateTimeAxis* const time_ = new QDateTimeAxis;
    const bool marks_;
};

class Bars : public Plot {
  protected:
    Bars(const Chart& described, const QList<db::Row>& rows, const QStringList& names)
        : Plot(described, rows), names_(names)
    {
        const bool isLying = described.kind == Chart::LyingBars;
        bars_ = isLying ? static_cast<QAbstractBarSeries*>(new QHorizontalBarSeries) : new QBarSeries;
        for (qsizetype i = 0; i < described.series.size(); ++i) {
            const Chart::Series& series = described.series[i];
            if (!series.isShown) continue;
            auto* set = new QBarSet(series.name);
            set->setColor(colourOf(i));
            set->setLabelColor(palette().color(QPalette::Text));
            set->setLabelFont(font());
            for (const db::Row& row : rows)
                set->insert(isLying ? 0 : set->count(), note(row.decimal(series.field)));
            bars_->append(set);
        }
        if (isLying) std::ranges::reverse(names_); // they are drawn from the bottom
        bars_->setBarWidth(bars_->count() > 1 ? 0.8 : 0.6);
        bars_->setLabelsVisible(described.marks);
        bars_->setLabelsPosition(QAbstractBarSeries::LabelsOutsideEnd);
        bars_->setLabelsPrecision(markDigits);
        axis_->setGridLineVisible(false);
        axis_->setTruncateLabels(false);
        axis_->setLabelsFont(font());
        chart()->addAxis(axis_, isLying ? Qt::AlignLeft : Qt::AlignBottom);
        add(bars_, axis_);
    }

    // Breaks the names at this width, and returns the most lines that one takes.
    int showNames(int width)
    {
        QStringList labels;
        qsizetype most = 1;
        for (const QString& name : names_) {
            const QStringList lines = ui::brokenAt(width, name.split('\n'), font());
            most = std::max(most, lines.size());
            // An axis drops a label that it has already; two stores may have one name.
            QString label = html(lines);
            while (label.isEmpty() || labels.contains(label))
                label += QChar(0x200b);
            labels += label;
        }
        if (labels != axis_->categories()) axis_->setCategories(labels);
        return int(most);
    }

    QStringList names_;
    QAbstractBarSeries* bars_;
    QBarCategoryAxis* const axis_ = new QBarCategoryAxis;
};

// As high as its bars and their names need.
class LyingBars : public Bars {
  public:
    LyingBars(const Chart& described, const QList<db::Row>& rows, const QStringList& names)
        : Bars(described, rows, names)
    {
    }

  private:
    void arrange() override
    {
        const int lines = std::max(showNames(std::max(width() * 35 / 100, 60)), bars_->count());
        setMinimumHeight(headHeight() + int(names_.size()) * (lines * lineHeight() + 12) + 2 * lineHeight());
        spanFigures(bars_->isLabelsVisible() ? (widestFigure() + 10) / std::max(width() * 0.55, 1.0) : 0);
    }
};

// Names and values that are too wide for their bars stand upright. Where even that is too tight, a scroll bar
// moves the bars, while title, legend and figures stay.
class UprightBars : public Bars {
  public:
    UprightBars(const Chart& described, const QList<db::Row>& rows, const QStringList& names)
        : Bars(described, rows, names)
    {
        scroll_->setObjectName("bars");
        connect(scroll_, &QScrollBar::valueChanged, this, &UprightBars::showRange);
    }

  private:
    void arrange() override
    {
        const bool marks = bars_->isLabelsVisible();
        const int count = int(names_.size()), sets = std::max(bars_->count(), 1);
        int widest = 0;
        for (const QString& name : names_)
            widest = std::max(widest, fontMetrics().size(0, name).width());
        const int room = std::max(width() - widestFigure() - 36, 1);
        const int least =
            std::max(std::min(widest, lineHeight() + 2) + 1, sets * (marks ? lineHeight() + 3 : 6));
        const int shown = std::clamp(room / least, 1, count), place = room / shown;

        // Lines of less than three letters are no help.
        const bool namesLie = widest < place || (place >= 3 * lineHeight() && widest <= 2.5 * (place - 4));
        // A long one that stands takes two lines where there is room, and leaves the height to the bars.
        int length =
            namesLie ? widest : std::min(std::max(widest / 2 + lineHeight(), 5 * lineHeight()), widest);
        if (!namesLie && showNames(length + 4) * lineHeight() + 4 > place) length = widest;
        const int lines = showNames(namesLie && widest >= place ? place - 4 : length + 4);
        axis_->setLabelsAngle(namesLie ? 0 : -90);
        // Names that only just fit would touch, and the axis would drop those at its ends.
        QFont letters = font();
        if (widest < place && place < widest + 4) letters.setPixelSize(fontInfo().pixelSize() * 5 / 6);
        axis_->setLabelsFont(letters);
        const int namesHeight = (namesLie ? lines * lineHeight() : length) + 12;

        const bool marksLie = widestFigure() + 4 <= (sets > 1 ? place * bars_->barWidth() / sets : place);
        const int marksHeight = !marks ? 0 : (marksLie ? lineHeight() : widestFigure()) + 8;
        bars_->setLabelsAngle(marksLie ? 0 : -90);

        const int scrollHeight = shown < count ? scroll_->sizeHint().height() : 0;
        const int around = headHeight() + namesHeight + scrollHeight;
        setMinimumHeight(around + marksHeight + 30);
        const int whole = std::max(height(), minimumHeight());
        spanFigures(double(marksHeight) / (whole - around));

        // An axis gets two fifths of the height at most; the rest of the names reaches into the margin.
        const int beyond = (5 * namesHeight - 2 * (whole - headHeight() - scrollHeight)) / 3;
        QMargins margins = chart()->margins();
        margins.setBottom(4 + std::max(beyond, 0) + scrollHeight);
        chart()->setMargins(margins);
        scroll_->setGeometry(0, height() - scrollHeight, width(), scrollHeight);
        scroll_->setVisible(shown < count);
        scroll_->setPageStep(shown);
        scroll_->setRange(0, count - shown);
        showRange();
    }

    void showRange()
    {
        axis_->setRange(axis_->at(scroll_->value()), axis_->at(scroll_->value() + scroll_->pageStep() - 1));
        // Bars that come into view take over the marks of those that left, until all are written anew.
        bars_->setLabelsPrecision(markDigits - 1);
        bars_->setLabelsPrecision(markDigits);
    }

    QScrollBar* const scroll_ = new QScrollBar(Qt::Horizontal, this);
};

} // namespace

QWidget* makePlot(const Chart& chart, const QList<db::Row>& rows, const QStringList& names)
{
    if (rows.isEmpty()) {
        auto* blank = new QChartView;
        blank->setFrameShape(QFrame::NoFrame);
        blank->setFocusPolicy(Qt::NoFocus);
        blank->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Ignored);
        return blank;
    }
    Plot* plot = nullptr;
    if (chart.kind == Chart::Lines)
        plot = new Lines(chart, rows);
    else if (chart.kind == Chart::LyingBars)
        plot = new LyingBars(chart, rows, names);
    else
        plot = new UprightBars(chart, rows, names);
    if (chart.finish) chart.finish(*plot->chart());
    return plot;
}
