#pragma once
#include "platform/ui/typing.h"

#include <optional>
#include <QDateEdit>

namespace ui {

// A day, typed as eight digits with or without dashes, stepped, or picked from the calendar. Fewer digits
// replace the year, month or day on which the caret stood. Tab leaves it at once, and Alt+Down opens the
// calendar.
// What is no day gives way to the old one when the box is left, and the user is told.
class DateEdit : public QDateEdit, public HoldsTyping {
    Q_OBJECT
  public:
    explicit DateEdit(QWidget* parent = nullptr);

    QDate day() const; // null when it is empty
    void setDay(QDate day);
    bool mayBeEmpty = false; // the user can empty it

    // Takes what is half typed. If that is no day, it shows the old one, says so, takes the focus and returns
    // false.
    bool finishTyping() override;

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override { return sizeHint(); }
    void stepBy(int steps) override;

  signals:
    // The user has finished entering another day. Never for a half-typed one, nor for one set by the program.
    void dayEntered(QDate day);

  protected:
    bool event(QEvent* event) override;
    bool eventFilter(QObject* calendar, QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    bool focusNextPrevChild(bool next) override { return QWidget::focusNextPrevChild(next); }

    // Qt only shows the text; it never reads it.
    QString textFromDateTime(const QDateTime& time) const override;
    QDateTime dateTimeFromText(const QString&) const override { return dateTime(); }
    QValidator::State validate(QString& text, int&) const override;
    void fixup(QString&) const override {}

  private:
    void openCalendar();
    void type(const QString& text);
    void typeAnew();
    void showTyped(const std::optional<QString>& digits);
    QDate typedDay() const;
    bool takeTyped();
    void announce(QDate before);

    std::optional<QString> typed_; // digits
    Section typedAt_ = NoSection;
    bool isDayApart_ = false; // by a dash: one digit is enough for it
    QDate beforeCalendar_;
};

} // namespace ui
