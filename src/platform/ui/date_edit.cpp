#include "platform/ui/date_edit.h"

#include "platform/ui/message.h"

#include <QAbstractButton>
#include <QApplication>
#include <QCalendarWidget>
#include <QClipboard>
#include <QDialogButtonBox>
#include <QKeyEvent>
#include <QLineEdit>
#include <QStyleOptionComboBox>
#include <QTimer>

namespace ui {

// The least day stands for none.
static const QString blank = " ";

static bool givesUp(QWidget& control)
{
    const auto* buttons = qobject_cast<QDialogButtonBox*>(control.parentWidget());
    return buttons &&
           buttons->buttonRole(qobject_cast<QAbstractButton*>(&control)) == QDialogButtonBox::RejectRole;
}

DateEdit::DateEdit(QWidget* parent) : QDateEdit(QDate::currentDate(), parent)
{
    setDisplayFormat("yyyy-MM-dd");
    setCalendarPopup(true);
    setButtonSymbols(NoButtons); // else a click on its frame is taken for the upper button
    setContextMenuPolicy(Qt::NoContextMenu);
    setSpecialValueText(blank);
    connect(this, &QDateEdit::dateChanged, this, [this] {
        if (typed_) showTyped({});
    });
    // Not when another window comes to the front: the user goes on afterwards.
    connect(qApp, &QApplication::focusChanged, this, [this](QWidget*, QWidget* now) {
        if (typed_ && now && now != this && now->window() == window() && isVisible() && !givesUp(*now))
            finishTyping();
    });
}

QDate DateEdit::day() const
{
    return date() == minimumDate() ? QDate() : date();
}

void DateEdit::setDay(QDate day)
{
    if (typed_) showTyped({});
    setDate(day.isValid() ? day : minimumDate());
}

QSize DateEdit::sizeHint() const
{
    QSize size = QDateEdit::sizeHint();
#if QT_VERSION < QT_VERSION_CHECK(6, 8, 0) // later ones leave room for the arrow
    size.rwidth() += style()->pixelMetric(QStyle::PM_ScrollBarExtent) + 4;
#endif
    return size;
}

void DateEdit::announce(QDate before)
{
    if (day() != before) emit dayEntered(day());
}

// -- Typing

QString DateEdit::textFromDateTime(const QDateTime& time) const
{
    if (!typed_ || time != dateTime()) return QDateEdit::textFromDateTime(time);
    QString text = *typed_;
    for (const int dash : {6, 4})
        if (text.size() > dash) text.insert(dash, '-');
    return text;
}

QValidator::State DateEdit::validate(QString& text, int&) const
{
    return text == textFromDateTime(dateTime()) ? QValidator::Acceptable : QValidator::Invalid;
}

void DateEdit::showTyped(const std::optional<QString>& digits)
{
    if (!typed_) {
        const int caret = lineEdit()->cursorPosition(); // the current section doesn't follow every click
        typedAt_ = lineEdit()->selectedText() == text() ? NoSection
                   : caret <= 4                         ? YearSection
                   : caret <= 7                         ? MonthSection
                                                        : DaySection;
        isDayApart_ = false;
    }
    typed_ = digits;
    setSpecialValueText(typed_ ? QString() : blank); // shows the text anew
    const QSignalBlocker quiet(lineEdit());
    lineEdit()->end(false);
}

// From here on only a whole day counts.
void DateEdit::typeAnew()
{
    showTyped(QString());
    typedAt_ = NoSection;
    isDayApart_ = false;
}

void DateEdit::type(const QString& text)
{
    if (typed_ && lineEdit()->hasSelectedText()) typeAnew();
    for (const QChar key : text) {
        if (key >= '0' && key <= '9') {
            if (typed_ && typed_->size() == 8) typeAnew();
            showTyped(typed_.value_or(QString()) + key);
        } else if (typed_ && QStringLiteral("-./ ").contains(key)) {
            if (typed_->size() == 5) showTyped(QString(*typed_).insert(4, '0')); // 2025-3-
            if (typed_->size() == 6) isDayApart_ = true;
        }
        if (typed_ && typed_->size() == 8 && takeTyped()) selectAll(); // a ninth digit belongs to no part
    }
}

QDate DateEdit::typedDay() const
{
    const QString& digits = *typed_;
    if (digits.size() == 8 || (digits.size() == 7 && isDayApart_))
        return {digits.left(4).toInt(), digits.mid(4, 2).toInt(), digits.mid(6).toInt()};
    const QDate old = day();
    const int part = digits.toInt();
    if (typedAt_ == YearSection && digits.size() == 4) return {part, old.month(), old.day()};
    if (typedAt_ == MonthSection && digits.size() <= 2) return {old.year(), part, old.day()};
    if (typedAt_ == DaySection && digits.size() <= 2) return {old.year(), old.month(), part};
    return {};
}

bool DateEdit::takeTyped()
{
    if (!typed_) return true;
    const QDate before = day(), typed = typedDay();
    if (typed_->isEmpty() ? !mayBeEmpty : typed <= minimumDate() || typed > maximumDate()) return false;
    setDay(typed);
    announce(before);
    return true;
}

bool DateEdit::finishTyping()
{
    if (takeTyped()) return true;
    const bool isMissing = typed_->isEmpty();
    showTyped({});
    if (!isEnabled() || !isVisibleTo(window())) return true; // nobody could mend it
    ShowMsg(isMissing ? "날짜를 입력하세요." : "날짜를 올바르게 입력하세요.");
    setFocus();
    typedAt_ == NoSection ? selectAll() : setSelectedSection(typedAt_); // is typed again
    return false;
}

void DateEdit::keyPressEvent(QKeyEvent* event)
{
    if (isReadOnly()) return QDateEdit::keyPressEvent(event);
    const int key = event->key();
    if (key == Qt::Key_Return || key == Qt::Key_Enter) {
        if (finishTyping()) QDateEdit::keyPressEvent(event);
    } else if (key == Qt::Key_Escape && typed_) {
        showTyped({});
    } else if (key == Qt::Key_Backspace && typed_ && !lineEdit()->hasSelectedText()) {
        showTyped(typed_->left(typed_->size() - 1));
    } else if (key == Qt::Key_Backspace || key == Qt::Key_Delete || event->matches(QKeySequence::Cut)) {
        typeAnew();
        takeTyped();
    } else if (key == Qt::Key_Down && event->modifiers() & Qt::AltModifier) {
        openCalendar();
    } else if (key == Qt::Key_Down && day().isNull()) {
        stepBy(-1);
    } else if (const bool isPaste = event->matches(QKeySequence::Paste);
               isPaste || (!event->text().isEmpty() && event->text()[0].isPrint() &&
                           !(event->modifiers() & (Qt::ControlModifier | Qt::AltModifier)))) {
        if (typed_ && isPaste) typeAnew();
        type(isPaste ? QGuiApplication::clipboard()->text() : event->text());
    } else {
        QDateEdit::keyPressEvent(event);
    }
}

bool DateEdit::event(QEvent* event)
{
    if (event->type() != QEvent::InputMethod) return QDateEdit::event(event);
    if (!isReadOnly()) type(static_cast<QInputMethodEvent*>(event)->commitString());
    return true;
}

// -- Steps and the calendar

void DateEdit::stepBy(int steps)
{
    if (!takeTyped()) showTyped({});
    const QDate before = day();
    before.isNull() ? setDay(QDate::currentDate()) : QDateEdit::stepBy(steps);
    announce(before);
}

// Qt does it only for the mouse.
void DateEdit::openCalendar()
{
    QStyleOptionComboBox box;
    box.initFrom(this);
    const QPointF arrow =
        style()->subControlRect(QStyle::CC_ComboBox, &box, QStyle::SC_ComboBoxArrow, this).center();
    QMouseEvent press(QEvent::MouseButtonPress, arrow, mapToGlobal(arrow), Qt::LeftButton, Qt::LeftButton,
                      {});
    mousePressEvent(&press);
}

void DateEdit::mousePressEvent(QMouseEvent* event)
{
    QDateEdit::mousePressEvent(event);
    auto* calendar = findChild<QCalendarWidget*>();
    if (!calendar || !calendar->isVisible()) return;
    if (!takeTyped()) showTyped({});
    beforeCalendar_ = day();
    if (day().isNull()) calendar->showToday();
    calendar->window()->installEventFilter(this);
}

// Walking through the calendar sets each day that is passed.
bool DateEdit::eventFilter(QObject* popup, QEvent* event)
{
    if (event->type() == QEvent::KeyPress && static_cast<QKeyEvent*>(event)->key() == Qt::Key_Escape)
        setDay(beforeCalendar_);
    if (event->type() == QEvent::Hide) {
        popup->removeEventFilter(this);
        QTimer::singleShot(0, this, [this] { announce(beforeCalendar_); });
    }
    return QDateEdit::eventFilter(popup, event);
}

} // namespace ui
