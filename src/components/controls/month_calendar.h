#pragma once
#include "platform/db/rows.h"
#include "platform/office/workbook.h"

#include <QWidget>

class QLabel;

// A month in weeks from Sunday to Saturday: to choose a day in, or to show figures of its days.
class MonthCalendar : public QWidget {
    Q_OBJECT
  public:
    struct Mark {
        QColor colour = {}; // of the day's number
        QString note = {};
    };
    struct Figure {
        QByteArray field;
        QString caption; // before the amount
        QColor colour = Qt::black;
    };
    struct Options {
        QDate day = QDate::currentDate(); // at first, and after the button
        const char* homeObject = "BtnToday";
        QString homeCaption = "오늘";
        // What is special about the days of a month; asked whenever another one is shown.
        std::function<QMap<QDate, Mark>(QDate first)> marks = {};
        // With figures the screen's filter turns the months; weeks, weekdays and the month have their sums.
        QList<Figure> figures = {};
    };
    explicit MonthCalendar(const Options& options, QWidget* parent = nullptr);

    QDate day() const { return day_; }
    Mark mark() const { return marks_.value(day_); }
    void setDay(QDate day);
    // The month of `day` with a row for each date in the field "day".
    void setFigures(QDate day, const db::Rows& rows);
    office::Sheet sheet(const QString& name) const;

  signals:
    void dayChanged(); // by the user
    void activated();  // double click

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

  private:
    using Amounts = QList<db::Decimal>; // one for each figure
    bool hasFigures() const { return !options_.figures.isEmpty(); }
    int weekCount() const;
    QDate dayAt(int week, int weekday) const; // null outside the month
    Amounts amountsAt(int week, int weekday) const;
    void goTo(QDate day);
    void showCell(int week, int weekday);

    Options options_;
    QDate day_;
    QMap<QDate, Mark> marks_;
    QMap<QDate, Amounts> amounts_;
    QLabel* title_ = nullptr;
    QList<QList<QLabel*>> cells_; // sums stand right of the days and below them
};
