#include "screen/filters/filters.h"

#include "common/choices.h"
#include "common/options.h"
#include "platform/ui/date_edit.h"
#include "screen/filters/U_OptionSetupDate.h"

#include <QCheckBox>
#include <QComboBox>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QPushButton>

DayFilter::DayFilter(FilterBar& bar, const char* object, const QString& label, bool hasButtons)
    : Filter(bar, "day", label), edit_(new ui::DateEdit)
{
    place(edit_, object, 0);
    connect(edit_, &ui::DateEdit::dayEntered, this, &Filter::changed);
    if (!hasButtons) return;
    const auto addButton = [this](const char* name, const QString& caption, int days) {
        auto* button = new QPushButton(caption);
        place(button, name, 44);
        connect(button, &QPushButton::clicked, this, [this, days] {
            setDay(QDate::currentDate().addDays(days));
            emit submitted();
        });
    };
    addButton("bsSkinButton1", "전일", -1);
    addButton("bsSkinButton2", "금일", 0);
}

QDate DayFilter::day() const
{
    return edit_->date();
}

void DayFilter::setDay(QDate day)
{
    edit_->setDay(day);
}

void DayFilter::pickOnly()
{
    edit_->installEventFilter(this);
}

bool DayFilter::eventFilter(QObject*, QEvent* event)
{
    if (event->type() != QEvent::KeyPress) return event->type() == QEvent::Wheel;
    const auto& press = static_cast<QKeyEvent&>(*event);
    const int key = press.key();
    return key != Qt::Key_Tab && key != Qt::Key_Backtab && key != Qt::Key_Return && key != Qt::Key_Enter &&
           !(key == Qt::Key_Down && press.modifiers() & Qt::AltModifier);
}

bool DayFilter::check()
{
    return edit_->finishTyping();
}

std::optional<db::Value> DayFilter::value(const QByteArray& parameter) const
{
    if (parameter != name()) return {};
    return day().toString("yyyyMMdd");
}

QString DayFilter::text() const
{
    return day().toString(Qt::ISODate);
}

PeriodFilter::PeriodFilter(FilterBar& bar, const Options& options)
    : Filter(bar, "period", options.useObject && options.leaveOut.isEmpty() ? QString() : options.label),
      options_(options),
      from_(new ui::DateEdit),
      to_(new ui::DateEdit)
{
    const auto placeBox = [this](const QString& caption) {
        use_ = new QCheckBox(caption);
        place(use_, options_.useObject, 0);
        connect(use_, &QCheckBox::toggled, this, [this] { setUsed(isUsed()); });
        connect(use_, &QCheckBox::clicked, this, &Filter::changed);
    };
    if (options.useObject && options.leaveOut.isEmpty()) placeBox(options.label);
    place(from_, options.fromObject, 0);
    layout()->addWidget(new QLabel("~"));
    place(to_, options.toObject, 0);
    if (!options.leaveOut.isEmpty()) placeBox(options.leaveOut);
    connect(from_, &ui::DateEdit::dayEntered, this, [this] { takeDay(First); });
    connect(to_, &ui::DateEdit::dayEntered, this, [this] { takeDay(Last); });
    reset();
    if (!options.setupObject) return;
    auto* setup = new QPushButton("설정");
    place(setup, options.setupObject, 0);
    connect(setup, &QPushButton::clicked, this, [this] {
        if (ShowOptionSetupDate(true, options_.option,
                                {options_.isUsed, options_.firstDay, options_.lastDay}))
            reset();
    });
}

bool PeriodFilter::isUsed() const
{
    return !use_ || use_->isChecked() == options_.leaveOut.isEmpty();
}

void PeriodFilter::setUsed(bool used)
{
    if (use_) use_->setChecked(used == options_.leaveOut.isEmpty());
    setOpen(First, used);
    setOpen(Last, used);
}

void PeriodFilter::setOpen(End end, bool isOpen)
{
    (end == First ? from_ : to_)->setEnabled(isOpen);
}

void PeriodFilter::takeDay(End end)
{
    const auto before = period_;
    moved(end);
    period_ = {from(), to()};
    if (period_ != before) emit changed();
}

bool PeriodFilter::check()
{
    const auto isDay = [](ui::DateEdit* edit) { return !edit->isEnabled() || edit->finishTyping(); };
    return isDay(from_) && isDay(to_);
}

QDate PeriodFilter::from() const
{
    return from_->date();
}

QDate PeriodFilter::to() const
{
    return to_->date();
}

void PeriodFilter::setPeriod(QDate from, QDate to)
{
    from_->setDay(from);
    to_->setDay(to);
    period_ = {from, to};
}

std::optional<db::Value> PeriodFilter::value(const QByteArray& parameter) const
{
    if (parameter != options_.from && parameter != options_.to) return {};
    if (!isUsed()) return db::Value();
    return (parameter == options_.from ? from() : to()).toString("yyyyMMdd");
}

QString PeriodFilter::text() const
{
    return from().toString(Qt::ISODate) + '~' + to().toString(Qt::ISODate);
}

QHash<QByteArray, QString> PeriodFilter::words() const
{
    const auto word = [this](QDate day) { return isUsed() ? day.toString(Qt::ISODate) : QString(); };
    return {{name(), text()}, {options_.from, word(from())}, {options_.to, word(to())}};
}

void PeriodFilter::reset()
{
    OptionUse first{options_.isUsed, options_.firstDay, options_.lastDay};
    if (options_.option) first = ReadConfigOptionUse(options_.option, first);
    const QDate today = QDate::currentDate();
    setPeriod(today.addDays(first.first), today.addDays(first.second));
    setUsed(first.use || !use_);
}

MonthFilter::MonthFilter(FilterBar& bar, const Options& options)
    : Filter(bar, (options.monthObject ? "month" : "year") + options.suffix, options.label), options_(options)
{
    const auto addCombo = [this](const char* object, const Choices& choices, const QString& unit) {
        auto* combo = new QComboBox;
        combo->setMaxVisibleItems(20);
        FillCombo(combo, choices);
        place(combo, object, 0);
        if (!unit.isEmpty()) layout()->addWidget(new QLabel(unit));
        watch(combo);
        return combo;
    };
    year_ =
        addCombo(options.yearObject, options.years.isEmpty() ? yearChoices(2011, true) : options.years, "년");
    if (options.monthObject) {
        Choices months;
        for (int month = 1; month <= 12; ++month) {
            const QString text = QString::number(month).rightJustified(2, '0');
            months += Choice{text, options.namesMonths ? QString("%1월").arg(month) : text};
        }
        month_ = addCombo(options.monthObject, months, options.namesMonths ? "" : "월");
    }
    reset();
}

QDate MonthFilter::from() const
{
    return QDate(year_->currentData().toInt(), month_ ? month_->currentIndex() + 1 : 1, 1);
}

QDate MonthFilter::to() const
{
    return from().addMonths(month_ ? 1 : 12).addDays(-1);
}

// The window may have stayed open over New Year.
void MonthFilter::offerThisYear()
{
    const QSignalBlocker quiet(year_);
    const QString thisYear = QDate::currentDate().toString("yyyy");
    if (year_->findData(thisYear) < 0)
        year_->insertItem(year_->itemText(0) < year_->itemText(1) ? year_->count() : 0, thisYear, thisYear);
}

bool MonthFilter::check()
{
    offerThisYear();
    return true;
}

void MonthFilter::setMonth(QDate day)
{
    offerThisYear();
    const QSignalBlocker quiet(year_);
    showEntry(year_, std::max(0, year_->findData(QString::number(day.year()))));
    if (month_) showEntry(month_, day.month() - 1);
}

std::optional<db::Value> MonthFilter::value(const QByteArray& parameter) const
{
    if (parameter == name()) return text();
    if (parameter == "year" + options_.suffix) return from().toString("yyyy");
    if (parameter == "from" + options_.suffix) return from().toString("yyyyMMdd");
    if (parameter == "to" + options_.suffix) return to().toString("yyyyMMdd");
    return {};
}

QString MonthFilter::text() const
{
    return from().toString(month_ ? "yyyyMM" : "yyyy");
}

QHash<QByteArray, QString> MonthFilter::words() const
{
    return {{name(), text()},
            {"year" + options_.suffix, from().toString("yyyy")},
            {"mm" + options_.suffix, from().toString("MM")}};
}

void MonthFilter::reset()
{
    setMonth(QDate::currentDate().addMonths(options_.firstMonth));
}

namespace filter {

MakeFilter day(bool hasButtons, const Look& given)
{
    return [hasButtons, look = orUsual(given, {"OptionCalendar", "조회일자"})](FilterBar& bar) {
        return new DayFilter(bar, look.object, look.label, hasButtons);
    };
}

MakeFilter period(const PeriodFilter::Options& options)
{
    return [options](FilterBar& bar) { return new PeriodFilter(bar, options); };
}

MakeFilter month(const MonthFilter::Options& options)
{
    return [options](FilterBar& bar) { return new MonthFilter(bar, options); };
}

MakeFilter year(const QString& label)
{
    return month({.label = label, .monthObject = nullptr});
}

} // namespace filter
