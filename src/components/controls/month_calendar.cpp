/*
 * Draws a month as a grid of labels, with weeks running from Sunday to Saturday. Without figures
 * it is a day picker, where buttons, clicks and keys all pass through goTo; with figures it gains
 * a column and a row of sums. The labels are made once, and setDay rewrites them all through
 * showCell from the current day, marks and amounts. dayAt and amountsAt decide what belongs in a
 * cell, and sheet uses the same two, so the export matches the screen.
 */
#include "components/controls/month_calendar.h"

#include "platform/grid/column.h"
#include "platform/ui/button.h"
#include "platform/ui/look.h"

#include <QGridLayout>
#include <QKeyEvent>
#include <QLabel>

// Weekdays count from Sunday as 0, and WeekSum is the column after Saturday. Six weeks are needed
// when a month of 31 days begins on a Friday or Saturday.
static constexpr int Saturday = 6, WeekSum = 7, MostWeeks = 6;
static const QStringList captions{"일", "월", "화", "수", "목", "금", "토", "주간계"};
static const QColor sundayColour(255, 217, 217), saturdayColour(225, 240, 255), sumColour(255, 255, 230);

static QDate firstOf(QDate day)
{
    // For the 17th this goes back 16 days.
    return day.addDays(1 - day.day());
}

static void paint(QWidget* widget, const QColor& background)
{
    QPalette palette = widget->palette();
    palette.setColor(QPalette::Window, background);
    widget->setPalette(palette);
    // Without this a label would leave its background unpainted and show the line colour of the
    // table behind it.
    widget->setAutoFillBackground(true);
}

MonthCalendar::MonthCalendar(const Options& options, QWidget* parent) : QWidget(parent), options_(options)
{
    setObjectName("MonthCalendar");
    auto* rows = new QVBoxLayout(this);
    rows->setContentsMargins(0, 0, 0, 0);
    if (!hasFigures()) {
        setFocusPolicy(Qt::StrongFocus);
        title_ = new QLabel;
        title_->setObjectName("LabelTitle");
        title_->setAlignment(Qt::AlignCenter);
        auto* bar = new QHBoxLayout;
        const auto addButton = [bar](QPushButton* button) {
            button->setFixedWidth(button->fontMetrics().horizontalAdvance(button->text()) + 20);
            bar->addWidget(button);
        };
        addButton(ui::makeButton("BtnPre", "◀", [this] { goTo(day_.addMonths(-1)); }));
        bar->addWidget(title_, 1);
        addButton(ui::makeButton("BtnNext", "▶", [this] { goTo(day_.addMonths(1)); }));
        addButton(ui::makeButton(options.homeObject, options.homeCaption, [this] { goTo(options_.day); }));
        rows->addLayout(bar);
    }

    auto* table = new QWidget;
    paint(table, ui::colour::line); // shows between the cells
    rows->addWidget(table, 1);
    auto* grid = new QGridLayout(table);
    grid->setContentsMargins(1, 1, 1, 1);
    grid->setSpacing(1);
    // With figures there is one row more, for the sums below a month of six weeks.
    cells_.resize(MostWeeks + hasFigures());
    for (int weekday = 0; weekday < WeekSum + hasFigures(); ++weekday) {
        auto* caption = new QLabel(captions[weekday]);
        caption->setAlignment(Qt::AlignCenter);
        caption->setMargin(4);
        caption->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
        paint(caption, ui::colour::header);
        grid->addWidget(caption, 0, weekday);
        for (int week = 0; week < cells_.size(); ++week) {
            auto* cell = new QLabel;
            // The number belongs to the place in the grid, not to the date: Tuesday of the third
            // row is 2 * 7 + 2 + 1 = 17 in every month.
            cell->setObjectName(weekday < WeekSum ? QString("Label%1").arg(week * 7 + weekday + 1)
                                                  : QString("WeekSum%1").arg(week + 1));
            cell->setTextFormat(Qt::RichText);
            cell->setAlignment(hasFigures() ? Qt::AlignTop : Qt::AlignCenter);
            cell->setMargin(3);
            cell->setMinimumSize(34, 26);
            cell->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Ignored);
            // A QLabel has no clicked signal, so eventFilter picks up the mouse.
            if (!hasFigures()) cell->installEventFilter(this);
            grid->addWidget(cell, week + 1, weekday);
            // Weekdays are the outer loop, so each row grows from left to right and
            // cells_[week][weekday] finds the label.
            cells_[week] += cell;
        }
    }
    setDay(options.day);
}

int MonthCalendar::weekCount() const
{
    // Qt numbers Sunday as 7, and % 7 makes it 0. A month of 31 days from a Saturday needs (6 + 31
    // + 6) / 7 = 6 rows, and 28 days from a Sunday need 4.
    return (firstOf(day_).dayOfWeek() % 7 + day_.daysInMonth() + 6) / 7;
}

QDate MonthCalendar::dayAt(int week, int weekday) const
{
    // If the 1st is a Wednesday, column 3 of week 0 is the 1st, and column 2 falls into the
    // previous month and gives an invalid date. The test against WeekSum is needed because column
    // 7 would otherwise count as the next Sunday.
    const QDate first = firstOf(day_), day = first.addDays(week * 7 + weekday - first.dayOfWeek() % 7);
    return weekday < WeekSum && day.month() == first.month() ? day : QDate();
}

// Of a day, or of all days left of and above the cell of a sum. Empty where nothing is to be shown.
MonthCalendar::Amounts MonthCalendar::amountsAt(int week, int weekday) const
{
    // The row right after the last week holds the sums of the columns. Once amounts are loaded, a
    // day without any gives zeros, not an empty list.
    const bool allWeeks = week == weekCount(), allDays = weekday == WeekSum;
    if (amounts_.isEmpty() || !(allWeeks || allDays || dayAt(week, weekday).isValid())) return {};
    Amounts sums(options_.figures.size());
    // The ranges may include the sum row or column itself; dayAt is invalid there, so nothing is
    // added. Where both meet, the result is the total of the month.
    for (int row = allWeeks ? 0 : week; row <= week; ++row)
        for (int column = allDays ? 0 : weekday; column <= weekday; ++column) {
            const Amounts amounts = amounts_.value(dayAt(row, column));
            for (int i = 0; i < amounts.size(); ++i)
                sums[i] += amounts[i];
        }
    return sums;
}

void MonthCalendar::showCell(int week, int weekday)
{
    const QDate day = dayAt(week, weekday);
    const Mark mark = marks_.value(day);
    const QString number = day.isValid() ? QString::number(day.day()) : "&nbsp;";
    const auto line = [](const char* side, const QColor& colour, const QString& text) {
        return QString("<div align=%1 style='color:%2'>%3</div>").arg(side, colour.name(), text);
    };
    const QColor colour = mark.colour.isValid() ? mark.colour : palette().color(QPalette::Text);
    const bool isBold = hasFigures() || day == day_;
    QString text = line(hasFigures() ? "right" : "center", colour, isBold ? "<b>" + number + "</b>" : number);
    const Amounts amounts = amountsAt(week, weekday);
    QString figures, longest;
    for (int i = 0; i < amounts.size(); ++i) {
        const Figure& figure = options_.figures[i];
        const QString shown = figure.caption + grid::Money.text(amounts[i]);
        if (shown.size() > longest.size()) longest = shown;
        // The cell is rich text, so a caption with < or & has to be escaped.
        figures += line("left", figure.colour, shown.toHtmlEscaped());
    }
    // Large ones become smaller; they are never cut.
    QFont font = this->font();
    // The resolved size is used because a font that was set in pixels reports -1 as its point
    // size.
    font.setPointSizeF(fontInfo().pointSizeF());
    // The width of a column is estimated from the whole calendar: at 800 pixels, 800 / 8 - 10 = 90
    // are left for the longest line. The size falls in half points and stops at 4.
    while (font.pointSizeF() > 4 &&
           QFontMetrics(font).horizontalAdvance(longest) > width() / (WeekSum + 1) - 10)
        font.setPointSizeF(font.pointSizeF() - 0.5);
    if (!figures.isEmpty())
        text += QString("<div style='font-size:%1pt'>%2</div>").arg(font.pointSizeF()).arg(figures);

    QLabel* cell = cells_[week][weekday];
    cell->setText(text);
    cell->setToolTip(mark.note.isEmpty() ? QString() : Qt::convertFromPlainText(mark.note));
    // With figures, rows below the sums are hidden; the picker keeps its empty rows, so its height
    // doesn't jump between months.
    cell->setVisible(!hasFigures() || week <= weekCount());
    QColor background = palette().color(QPalette::Base);
    if (!hasFigures()) {
        if (day == day_) background = ui::colour::total;
    } else if (weekday == WeekSum || week == weekCount()) {
        background = sumColour;
    } else if (weekday == 0 || weekday == Saturday) {
        background = weekday == 0 ? sundayColour : saturdayColour;
    }
    paint(cell, background);
}

void MonthCalendar::setDay(QDate day)
{
    // Has to be compared before day_ changes. Marks are fetched again only for another month, so
    // moving within one doesn't call back.
    const bool isOtherMonth = firstOf(day) != firstOf(day_);
    day_ = day;
    if (isOtherMonth && options_.marks) marks_ = options_.marks(firstOf(day));
    if (title_) title_->setText(day.toString("yyyy년 M월"));
    for (int week = 0; week < cells_.size(); ++week)
        for (int weekday = 0; weekday < cells_[week].size(); ++weekday)
            showCell(week, weekday);
}

void MonthCalendar::setFigures(QDate day, const db::Rows& rows)
{
    amounts_.clear();
    for (const db::Row& row : rows) {
        // Dates are accepted with or without hyphens.
        const QDate date = QDate::fromString(row.text("day").remove('-'), "yyyyMMdd");
        if (!date.isValid()) continue;
        // Amounts are appended in the order of options_.figures, and amountsAt, showCell and sheet
        // match them by that index.
        for (const Figure& figure : options_.figures)
            amounts_[date] += row.decimal(figure.field);
    }
    setDay(day);
}

office::Sheet MonthCalendar::sheet(const QString& name) const
{
    office::Sheet sheet{.name = name};
    for (const QString& caption : captions)
        sheet.columns += office::Column{caption, 18};
    // Runs up to and including weekCount(), the row of sums. Each week becomes one row of day
    // numbers and then one row for each figure.
    for (int week = 0; week <= weekCount(); ++week) {
        QList<office::Row> rows(1 + options_.figures.size());
        rows.first().style = office::totalStyle;
        for (int weekday = 0; weekday <= WeekSum; ++weekday) {
            const QDate day = dayAt(week, weekday);
            rows.first().cells += day.isValid() ? office::Cell{db::Decimal(day.day())} : office::Cell{};
            const Amounts amounts = amountsAt(week, weekday);
            for (int i = 0; i < options_.figures.size(); ++i) {
                const Figure& figure = options_.figures[i];
                const QString caption = '"' + figure.caption + '"';
                // The caption is quoted text inside the number format, once for positive and once
                // for negative values, so the cell itself stays a number.
                const office::Style style{.format = caption + "#,##0;" + caption + "-#,##0",
                                          .color = figure.colour};
                rows[i + 1].cells += amounts.isEmpty() ? office::Cell{} : office::Cell{amounts[i], style};
            }
        }
        sheet.rows += rows;
    }
    return sheet;
}

void MonthCalendar::resizeEvent(QResizeEvent*)
{
    // The font size of the figures depends on the width, so the cells are written again.
    if (hasFigures()) setDay(day_);
}

void MonthCalendar::goTo(QDate day)
{
    // setDay alone is silent; dayChanged tells of moves made with the buttons, the mouse or the
    // keys.
    setDay(day);
    emit dayChanged();
}

bool MonthCalendar::eventFilter(QObject* watched, QEvent* event)
{
    if (event->type() != QEvent::MouseButtonPress && event->type() != QEvent::MouseButtonDblClick)
        return false;
    for (int week = 0; week < cells_.size(); ++week) {
        // Rows that don't hold the label give -1 and are passed over. A click on a cell outside
        // the month changes nothing, but is still consumed.
        const int weekday = int(cells_[week].indexOf(watched));
        if (weekday < 0 || !dayAt(week, weekday).isValid()) continue;
        goTo(dayAt(week, weekday));
        if (event->type() == QEvent::MouseButtonDblClick) emit activated();
    }
    return true;
}

void MonthCalendar::keyPressEvent(QKeyEvent* event)
{
    switch (event->key()) {
    case Qt::Key_Left:
        return goTo(day_.addDays(-1));
    case Qt::Key_Right:
        return goTo(day_.addDays(1));
    case Qt::Key_Up:
        return goTo(day_.addDays(-7));
    case Qt::Key_Down:
        return goTo(day_.addDays(7));
    case Qt::Key_PageUp:
        // addMonths stays within the target month: from 31 March it goes to the last day of
        // February.
        return goTo(day_.addMonths(-1));
    case Qt::Key_PageDown:
        return goTo(day_.addMonths(1));
    default:
        // Leaves other keys, such as Enter or Escape, to the parent widget.
        event->ignore();
    }
}
