#include "screen/filters/filters.h"

#include "common/choices.h"
#include "common/dm.h"
#include "platform/grid/column.h"
#include "platform/ui/busy.h"
#include "platform/ui/flow_layout.h"
#include "platform/ui/icons.h"
#include "platform/ui/message.h"
#include "platform/ui/tick_combo.h"

#include <QCheckBox>
#include <QComboBox>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QMetaProperty>
#include <QPushButton>
#include <ranges>

Filter::Filter(FilterBar& bar, const QByteArray& name, const QString& label)
    : QWidget(&bar), bar_(bar), name_(name)
{
    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(5);
    addLabel(label);
    connect(this, &Filter::changed, this, [this] { chosen_.clear(); });
}

void Filter::addLabel(const QString& text)
{
    if (text.isEmpty()) return;
    auto* label = new QLabel(text);
    layout()->addWidget(label);
    if (!label_) label_ = label;
}

void Filter::watch(QComboBox* combo)
{
    connect(combo, &QComboBox::currentIndexChanged, this, &Filter::changed);
}

void Filter::showEntry(QComboBox* combo, int index)
{
    const QSignalBlocker quiet(combo);
    combo->setCurrentIndex(index);
}

void Filter::fill(QComboBox* combo, const Choices& choices)
{
    const QSignalBlocker quiet(combo);
    FillCombo(combo, choices);
}

void Filter::tryToRead(const std::function<void()>& read)
{
    try {
        read();
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
}

static Choices entriesOf(const QComboBox& combo)
{
    Choices entries;
    for (int i = 0; i < combo.count(); ++i)
        entries += Choice{combo.itemData(i).toString(), combo.itemText(i)};
    return entries;
}

std::function<void()> Filter::wayBack()
{
    QList<std::function<void()>> steps;
    for (QWidget* part : findChildren<QWidget*>(Qt::FindDirectChildrenOnly)) {
        if (auto* filter = qobject_cast<Filter*>(part))
            steps += filter->wayBack();
        else if (auto* ticks = qobject_cast<ui::TickCombo*>(part))
            steps += [ticks, codes = ticks->ticked()] { ticks->setTicked(codes); };
        else if (auto* combo = qobject_cast<QComboBox*>(part))
            steps += [combo, entries = entriesOf(*combo), index = combo->currentIndex()] {
                if (entriesOf(*combo) != entries) fill(combo, entries);
                showEntry(combo, index);
            };
        else if (const char* value = part->metaObject()->userProperty().name())
            steps += [part, value, shown = part->property(value)] { part->setProperty(value, shown); };
        steps += [part, isOpen = part->isEnabledTo(this)] { part->setEnabled(isOpen); };
    }
    return [this, steps] {
        chosen_.clear();
        for (const auto& step : steps)
            step();
    };
}

void Filter::refillAnew()
{
    chosen_.clear();
    refill();
}

void Filter::refillKeeping()
{
    const auto combos = findChildren<QComboBox*>();
    if (chosen_.isEmpty()) // else it waits for a store that offers it
        for (const QComboBox* combo : combos)
            chosen_ += Choice{combo->currentData().toString(), combo->currentText()};
    refill();
    const QSignalBlocker quiet(this); // but the levels of a cascade narrow each other
    for (qsizetype i = 0; i < combos.size(); ++i) {
        // Stores may give one name different codes.
        const qsizetype same = entriesOf(*combos[i]).indexOf(chosen_[i]);
        const int found = same >= 0 ? int(same) : combos[i]->findText(chosen_[i].text);
        if (found >= 0) combos[i]->setCurrentIndex(found);
    }
}

void Filter::place(QWidget* control, const char* objectName, int width)
{
    control->setObjectName(objectName);
    if (!focusProxy()) setFocusProxy(control);
    if (width > 0) control->setFixedWidth(width * fontMetrics().height() / 15);
    layout()->addWidget(control);
}

void Filter::keyPressEvent(QKeyEvent* event)
{
    // A typed text knows what Enter means, and may have sent the keyboard elsewhere meanwhile.
    const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    event->setAccepted(isEnter && qobject_cast<QLineEdit*>(focusWidget()));
}

void Filter::addButton(QWidget* button)
{
    layout()->addWidget(button);
}

FilterBar::FilterBar(const QList<MakeFilter>& filters, QWidget* parent, FilterBar* outer)
    : QWidget(parent), outer_(outer)
{
    if (outer) outer->inner_ += this;
    auto* flow = new ui::FlowLayout(this);
    flow->setContentsMargins(8, 6, 8, 6);
    for (const MakeFilter& make : filters) {
        Filter* filter = make(*this);
        flow->addWidget(filter);
        filters_ += filter;
        connect(filter, &Filter::submitted, this, &FilterBar::submitted);
        connect(filter, &Filter::changed, this, [this, filter] {
            refillAfter(filter->name(), filter->findChild<QComboBox*>() != nullptr);
            emit changed(filter);
        });
    }
}

void FilterBar::refillAfter(const QByteArray& name, bool isAnew)
{
    for (Filter* filter : filters_) {
        if (!filter->follows(name)) continue;
        isAnew ? filter->refillAnew() : filter->refillKeeping();
        refillAfter(filter->name(), isAnew);
    }
    for (FilterBar* bar : inner_)
        bar->refillAfter(name, isAnew);
}

void FilterBar::add(QWidget* button)
{
    if (layout()->count() == filters_.size()) static_cast<ui::FlowLayout*>(layout())->startGroup();
    layout()->addWidget(button);
}

void FilterBar::keyPressEvent(QKeyEvent* event)
{
    if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter) return event->ignore();
    if (auto* button = qobject_cast<QPushButton*>(focusWidget()))
        button->click();
    else
        emit submitted();
}

bool FilterBar::check()
{
    return std::all_of(filters_.begin(), filters_.end(), [](Filter* filter) { return filter->check(); });
}

void FilterBar::reset()
{
    QStringList before;
    for (Filter* filter : filters_)
        before += filter->text();
    for (Filter* filter : filters_) {
        filter->reset();
        refillAfter(filter->name(), true);
    }
    for (FilterBar* bar : inner_)
        bar->reset();
    // One is enough: the list goes, or is searched anew.
    for (qsizetype i = 0; i < filters_.size(); ++i)
        if (filters_[i]->emptiesList && filters_[i]->text() != before[i]) return emit changed(filters_[i]);
}

void FilterBar::searched()
{
    waysBack_.clear();
    for (Filter* filter : filters_) {
        waysBack_ += filter->wayBack();
        filter->searched();
    }
}

void FilterBar::goBack()
{
    for (const auto& way : waysBack_)
        way();
}

std::optional<db::Value> FilterBar::value(const QByteArray& parameter) const
{
    for (const Filter* filter : filters_)
        if (auto value = filter->value(parameter)) return value;
    return outer_ ? outer_->value(parameter) : std::nullopt;
}

QHash<QByteArray, QString> FilterBar::words() const
{
    QHash<QByteArray, QString> words;
    for (const Filter* filter : filters_ | std::views::reverse)
        words.insert(filter->words()); // of two periods the first
    return words;
}

QString FilterBar::expand(QString pattern) const
{
    return grid::expand(pattern, [words = words()](const QByteArray& name) -> std::optional<QString> {
        if (words.contains(name)) return words[name];
        if (name == "today") return QDate::currentDate().toString(Qt::ISODate);
        return {};
    });
}

QString FilterBar::codeOf(const QByteArray& name) const
{
    const Filter* filter = find(name);
    return filter ? filter->code() : QString();
}

Filter* FilterBar::find(const QByteArray& name) const
{
    for (Filter* filter : filters_)
        if (filter->name() == name) return filter;
    return outer_ ? outer_->find(name) : nullptr;
}

// --- one code of a list

ChoiceFilter::ChoiceFilter(FilterBar& bar, const QByteArray& name, const Options& options)
    : Filter(bar, name, options.label), options_(options), combo_(new QComboBox)
{
    combo_->setMaxVisibleItems(20);
    place(combo_, options.object, options.width);
    emptiesList = options.emptiesList;
    readChoices();
    watch(combo_);
}

void ChoiceFilter::readChoices()
{
    isStale_ = true;
    fill(combo_, {});
    fill(combo_, options_.choices(bar_));
    isStale_ = !IsServerConnected(false);
    combo_->setEnabled(combo_->count() > 1);
    chooseInitial();
}

void ChoiceFilter::chooseInitial()
{
    if (options_.initial.isNull() || !choose(options_.initial)) showEntry(combo_, 0);
}

QStringList ChoiceFilter::offered() const
{
    QStringList codes;
    for (int i = 0; i < combo_->count(); ++i)
        if (const QString code = combo_->itemData(i).toString(); !code.isEmpty()) codes += code;
    return codes;
}

QString ChoiceFilter::code() const
{
    return combo_->currentData().toString();
}

bool ChoiceFilter::choose(const QString& code)
{
    const int index = combo_->findData(code);
    if (index >= 0) showEntry(combo_, index);
    return index >= 0;
}

void ChoiceFilter::fix(const QString& code)
{
    showEntry(combo_, combo_->findData(code));
    combo_->setEnabled(false);
}

std::optional<db::Value> ChoiceFilter::value(const QByteArray& parameter) const
{
    if (parameter != name()) return {};
    return code();
}

QString ChoiceFilter::text() const
{
    return combo_->currentText();
}

bool ChoiceFilter::check()
{
    if (isStale_) {
        if (!IsServerConnected()) return false;
        const QString chosen = code();
        readChoices();
        if (!chosen.isEmpty()) choose(chosen);
    }
    if (options_.required.isEmpty() || combo_->currentIndex() >= 0) return true;
    if (combo_->count() > 0) ShowMsg(options_.required);
    combo_->setFocus();
    return false;
}

// --- on or off

FlagFilter::FlagFilter(FilterBar& bar, const QByteArray& name, const char* object, const QString& label,
                       bool isTicked)
    : Filter(bar, name, {}), box_(new QCheckBox(label)), initial_(isTicked)
{
    place(box_, object, 0);
    box_->setChecked(isTicked);
    connect(box_, &QCheckBox::clicked, this, &Filter::changed);
}

bool FlagFilter::isTicked() const
{
    return box_->isChecked();
}

std::optional<db::Value> FlagFilter::value(const QByteArray& parameter) const
{
    if (parameter != name()) return {};
    return box_->isChecked();
}

QString FlagFilter::text() const
{
    return box_->isChecked() ? box_->text() : QString();
}

void FlagFilter::reset()
{
    box_->setChecked(initial_);
}

// --- several codes

ChecksFilter::ChecksFilter(FilterBar& bar, const QByteArray& name, const char* object, const QString& label,
                           const Choices& choices, const QStringList& ticked)
    : Filter(bar, name, label), initial_(ticked)
{
    setObjectName(object);
    for (const Choice& choice : choices) {
        auto* box = new QCheckBox(choice.text);
        box->setProperty("code", choice.code);
        box->setObjectName(QString::fromLatin1(object) + '_' + choice.code);
        layout()->addWidget(box);
        boxes_ += box;
        connect(box, &QCheckBox::clicked, this, &Filter::changed);
    }
    setCodes(ticked);
}

QStringList ChecksFilter::codes() const
{
    QStringList codes;
    for (const QCheckBox* box : boxes_)
        if (box->isChecked()) codes += box->property("code").toString();
    return codes;
}

void ChecksFilter::setCodes(const QStringList& codes)
{
    for (QCheckBox* box : boxes_)
        box->setChecked(codes.contains(box->property("code").toString()));
}

std::optional<db::Value> ChecksFilter::value(const QByteArray& parameter) const
{
    if (parameter != name()) return {};
    return codes();
}

QString ChecksFilter::text() const
{
    QStringList texts;
    for (const QCheckBox* box : boxes_)
        if (box->isChecked()) texts += box->text();
    return texts.join(',');
}

TicksFilter::TicksFilter(FilterBar& bar, const QByteArray& name, const Options& options)
    : Filter(bar, name, options.label), options_(options), combo_(new ui::TickCombo)
{
    place(combo_, options.object, options.width);
    readChoices();
    combo_->setEnabled(!options.isFixed);
    connect(combo_, &ui::TickCombo::ticksChanged, this, &Filter::changed);
    if (!options.search) return;
    auto* button = new QPushButton("검색");
    place(button, options.searchObject, 0);
    button->setEnabled(!options.isFixed);
    connect(button, &QPushButton::clicked, this, [this] {
        const QStringList before = codes();
        const QString found = options_.search(before.size() == 1 ? before.first() : QString());
        if (found.isEmpty() || before.contains(found)) return;
        combo_->setTicked(before + QStringList{found});
        if (codes() != before) emit changed();
    });
}

void TicksFilter::readChoices()
{
    combo_->clear();
    for (const Choice& choice : options_.choices(bar_))
        combo_->addEntry(choice.text, choice.code);
    reset();
}

bool TicksFilter::check()
{
    if (combo_->count() == 0) refill(); // the server may have been away
    return true;
}

QStringList TicksFilter::codes() const
{
    return combo_->ticked();
}

std::optional<db::Value> TicksFilter::value(const QByteArray& parameter) const
{
    if (parameter != name()) return {};
    return codes();
}

QString TicksFilter::text() const
{
    return combo_->text();
}

void TicksFilter::reset()
{
    QStringList all;
    for (const Choice& choice : entriesOf(*combo_))
        all += choice.code;
    combo_->setTicked(options_.isFixed ? all : QStringList());
}

// --- typed text

TextFilter::TextFilter(FilterBar& bar, const QByteArray& name, const char* object, const QString& label,
                       const Options& options)
    : Filter(bar, name, label), edit_(new QLineEdit), servesOnce_(options.servesOnce), after_(options.after)
{
    place(edit_, object, options.width);
    if (options.limit > 0) edit_->setMaxLength(options.limit);
    edit_->setPlaceholderText(options.placeholder);
    edit_->setReadOnly(options.isReadOnly);
    if (options.isReadOnly) edit_->setFocusPolicy(Qt::ClickFocus);
    if (options.tabIsEnter) edit_->installEventFilter(this);
    connect(edit_, &QLineEdit::textChanged, this, &Filter::textChanged);
    connect(edit_, &QLineEdit::returnPressed, this, [this, onEnter = options.onEnter] {
        if (onEnter) return onEnter(*this);
        emit submitted();
    });
}

bool TextFilter::eventFilter(QObject*, QEvent* event)
{
    if (event->type() == QEvent::KeyPress && static_cast<QKeyEvent*>(event)->key() == Qt::Key_Tab)
        emit edit_->returnPressed();
    return false;
}

void TextFilter::setText(const QString& text)
{
    edit_->setText(text);
}

std::optional<db::Value> TextFilter::value(const QByteArray& parameter) const
{
    if (parameter != name()) return {};
    return text();
}

QString TextFilter::text() const
{
    return edit_->text().trimmed();
}

void TextFilter::reset()
{
    edit_->clear();
}

void TextFilter::searched()
{
    if (servesOnce_) reset();
}

LookupFilter::LookupFilter(FilterBar& bar, const QByteArray& name, const Options& options)
    : Filter(bar, name, options.label), options_(options), edit_(new QLineEdit)
{
    place(edit_, options.object, 140);
    ui::addLens(edit_, "찾기", [this] { pick(code_.isEmpty() ? text() : QString()); });
    connect(edit_, &QLineEdit::returnPressed, this,
            [this] { code_.isEmpty() && options_.picksOnEnter ? pick(text()) : emit submitted(); });
    connect(edit_, &QLineEdit::textChanged, this, &Filter::textChanged);
    connect(edit_, &QLineEdit::textEdited, this, [this] {
        code_.clear();
        if (emptiesList) emit changed();
    });
}

void LookupFilter::pick(const QString& text)
{
    QString code = code_, name = text;
    if (!options_.find(code, name)) return;
    set(code, name);
    emit changed();
    if (options_.waits) return;
    ui::keepInput(false); // nobody types on during a search
    emit submitted();
}

std::optional<db::Value> LookupFilter::value(const QByteArray& parameter) const
{
    if (parameter == name()) return code_;
    if (parameter != name() + "_names") return {};
    if (!code_.isEmpty() || text().isEmpty()) return db::Value();
    return namesMeant(text(), options_.all());
}

QString LookupFilter::text() const
{
    return edit_->text().trimmed();
}

void LookupFilter::set(const QString& code, const QString& text)
{
    code_ = code;
    edit_->setText(text);
}

namespace filter {

Look orUsual(const Look& look, const Look& usual)
{
    return {look.object ? look.object : usual.object, look.label.isNull() ? usual.label : look.label,
            look.first.isNull() ? usual.first : look.first};
}

MakeFilter choice(const QByteArray& name, const ChoiceFilter::Options& options)
{
    return [name, options](FilterBar& bar) { return new ChoiceFilter(bar, name, options); };
}

MakeFilter choice(const QByteArray& name, const char* object, const QString& label, const Choices& choices,
                  const QString& initial)
{
    return choice(name, {.object = object,
                         .label = label,
                         .choices = [choices](const FilterBar&) { return choices; },
                         .initial = initial,
                         .width = 0});
}

MakeFilter flag(const QByteArray& name, const char* object, const QString& label, bool isTicked)
{
    return [=](FilterBar& bar) { return new FlagFilter(bar, name, object, label, isTicked); };
}

MakeFilter checks(const QByteArray& name, const char* object, const QString& label, const Choices& choices,
                  const QStringList& ticked)
{
    return [=](FilterBar& bar) { return new ChecksFilter(bar, name, object, label, choices, ticked); };
}

MakeFilter text(const QByteArray& name, const char* object, const QString& label,
                const TextFilter::Options& options)
{
    return [=](FilterBar& bar) { return new TextFilter(bar, name, object, label, options); };
}

MakeFilter textOnce(const QByteArray& name, const char* object, const QString& label,
                    TextFilter::Options options)
{
    options.servesOnce = true;
    return text(name, object, label, options);
}

MakeFilter lookup(const QByteArray& name, const LookupFilter::Options& options)
{
    return [=](FilterBar& bar) { return new LookupFilter(bar, name, options); };
}

MakeFilter disabled(const MakeFilter& make)
{
    return adjusted(make, [](Filter& filter) { filter.setEnabled(false); });
}

MakeFilter emptying(const MakeFilter& make)
{
    return adjusted(make, [](Filter& filter) { filter.emptiesList = true; });
}

MakeFilter adjusted(const MakeFilter& make, void (*adjust)(Filter&))
{
    return [=](FilterBar& bar) {
        Filter* filter = make(bar);
        adjust(*filter);
        return filter;
    };
}

} // namespace filter
