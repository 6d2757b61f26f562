#pragma once
#include <QDateEdit>
#include <QStyle>

namespace ui {

// A day, typed as eight digits or picked from the calendar. Tab leaves it at once.
class DateEdit : public QDateEdit {
  public:
    explicit DateEdit(QWidget* parent = nullptr) : QDateEdit(QDate::currentDate(), parent)
    {
        setDisplayFormat("yyyy-MM-dd");
        setCalendarPopup(true);
        setButtonSymbols(NoButtons); // else a click on its frame is taken for the upper button
    }

    QSize sizeHint() const override
    {
        return QDateEdit::sizeHint() + QSize(style()->pixelMetric(QStyle::PM_ScrollBarExtent) + 4, 0);
    }
    QSize minimumSizeHint() const override { return sizeHint(); }

  protected:
    bool focusNextPrevChild(bool next) override { return QWidget::focusNextPrevChild(next); }
};

} // namespace ui
