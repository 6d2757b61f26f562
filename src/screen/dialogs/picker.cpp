#include "screen/dialogs/picker.h"

#include "common/dm.h"
#include "platform/db/statement.h"
#include "platform/ui/busy.h"
#include "platform/ui/desktop.h"
#include "platform/ui/window_size.h"
#include "screen/values.h"

#include <QDialogButtonBox>
#include <QHeaderView>
#include <QKeyEvent>
#include <QPushButton>
#include <QRegularExpression>
#include <QVBoxLayout>

PickerDialog::PickerDialog(const Picker& picker, const QString& search, const db::Params& given,
                           const QString& current, QWidget* owner)
    : QDialog(owner ? owner : ui::windowInUse()), picker_(picker), given_(given)
{
    setObjectName(picker.name);
    setWindowTitle(picker.title);
    auto* rows = new QVBoxLayout(this);
    filters_ = new FilterBar(picker.filters, this);
    filters_->setVisible(!picker.filters.isEmpty());
    rows->addWidget(filters_);
    search_ = qobject_cast<TextFilter*>(filters_->find("search"));
    if (search_) search_->setText(search);
    given_.removeIf([this](const db::Param& param) {
        auto* filter = qobject_cast<ChoiceFilter*>(filters_->find(param.name));
        if (filter && !param.value.isNull()) filter->fix(QString::fromUtf8(param.value.text()));
        return filter && param.value.isNull();
    });

    grid_ = new LiveGrid;
    grid_->setObjectName(picker.grid);
    grid_->setColumns(picker.columns);
    grid_->setKey(picker.key);
    grid_->table().horizontalHeader()->setStretchLastSection(true);
    auto* middle = new QHBoxLayout;
    middle->addWidget(grid_, 1);
    QWidget* beside = picker.beside ? picker.beside() : nullptr;
    if (beside) middle->addWidget(beside, 0, Qt::AlignTop);
    rows->addLayout(middle, 1);

    auto* buttons = new QDialogButtonBox;
    rows->addWidget(buttons);
    const auto add = [&](const Picker::Button& button, auto place, auto press) {
        if (!button.name) return;
        auto* made = new QPushButton(button.caption);
        made->setObjectName(button.name);
        made->setAutoDefault(false);
        connect(made, &QPushButton::clicked, this, press);
        place(made);
    };
    const auto inBar = [&](QPushButton* button) { filters_->add(button); };
    const auto below = [&](QDialogButtonBox::ButtonRole role) {
        return [=](QPushButton* button) { buttons->addButton(button, role); };
    };
    add(picker.search, inBar, [this] { this->search(); });
    if (picker.ticksAll) {
        add(picker.tickAll, below(QDialogButtonBox::ResetRole), [this] { tickAll(true); });
        add(picker.untickAll, below(QDialogButtonBox::ResetRole), [this] { tickAll(false); });
    }
    add(picker.accept, below(QDialogButtonBox::AcceptRole), [this] { accept(); });
    add(picker.cancel, below(QDialogButtonBox::RejectRole), [this] { reject(); });

    connect(filters_, &FilterBar::submitted, this, &PickerDialog::search);
    if (picker.filled == Picker::Always) connect(filters_, &FilterBar::changed, this, &PickerDialog::load);
    if (picker.ticks)
        connect(grid_, &grid::Grid::doubleClicked, this, &PickerDialog::tick);
    else
        connect(grid_, &grid::Grid::activated, this, &PickerDialog::accept);
    grid_->onSort = [this](const QByteArray& field, Qt::SortOrder order) {
        order_ = db::Name(QString::fromUtf8(field.toLower()),
                          order == Qt::AscendingOrder ? db::Order::Ascending : db::Order::Descending);
        if (grid_->lineCount() > 0) refresh(); // there may have been no search yet
    };
    if (picker.filled == Picker::Always || !search.trimmed().isEmpty()) {
        this->search();
    } else {
        if (picker.filled == Picker::AtFirstAndBySearch) load();
        if (search_) search_->setFocus();
    }
    if (!current.isEmpty()) grid_->goTo({{picker.key.first(), current}});

    const int filtersWidth = picker.filters.size() > 1 ? 640 : 420;
    const int besideWidth = beside ? beside->sizeHint().width() : 0;
    ui::sizeWindow(*this, {std::clamp(grid_->sizeHint().width() + besideWidth + 30, filtersWidth, 980), 460});
}

// Asked for by the user, who goes on in the list or tries another text.
void PickerDialog::search()
{
    load();
    // A name typed in full means the row of that name: "소주" is no "매실소주". The statement tells where it
    // looks.
    static const QRegularExpression column(R"((\w+)\)?, (?:upper\()?:search\b)");
    const auto named = column.match(QString::fromUtf8(picker_.statement));
    if (search_ && !search_->text().isEmpty() && named.hasMatch()) {
        const QByteArray field = named.captured(1).toUtf8();
        const QString typed = search_->text();
        bool isFound = grid_->goTo({{field, typed}});
        for (const db::Row& row : grid_->model().rows())
            if (!isFound && row.text(field).compare(typed, Qt::CaseInsensitive) == 0)
                isFound = grid_->goTo({{field, row.text(field)}});
    }
    if (search_ && picker_.emptiesSearch) search_->setText({});
    if (search_ && grid_->lineCount() == 0)
        search_->setFocus();
    else
        grid_->setFocus();
}

void PickerDialog::load()
{
    const auto value = [this](const QByteArray& name) -> std::optional<db::Value> {
        for (const db::Param& param : given_)
            if (param.name == name) return param.value;
        return filters_->value(name);
    };
    sent_ = collectValues(picker_.statement, {value});
    refresh();
}

void PickerDialog::refresh()
{
    if (!IsServerConnected()) return grid_->clear();
    QByteArray statement = picker_.statement;
    db::Params params = sent_;
    if (order_) statement = inOrder(statement, {*order_}, params);
    grid_->load(statement, params);
}

// Sets the ticks of those rows of the selection list that `shown` returns.
bool PickerDialog::setTicks(const QByteArray& value, const QByteArray& shown, const db::Params& params)
{
    const QByteArray key = picker_.key.join(", ");
    try {
        return IsServerConnected() &&
               tenant().exec("update :ticks set check_value = " + value + " where temp_idx = :list and (" +
                                 key + ") in (select " + key + " from (" + shown + ") shown)",
                             params + db::Params{{"ticks", db::Name(picker_.ticks)}}) > 0;
    } catch (const db::Error& error) {
        qWarning("%s: %s", picker_.name, error.what());
        return false;
    }
}

// Only the row itself is read again: the list stays where it is.
void PickerDialog::tick()
{
    const auto [statement, params] = grid_->statementOf(grid_->currentLine());
    if (setTicks("1 - check_value", statement, params)) grid_->refreshLine(grid_->currentLine());
}

void PickerDialog::tickAll(bool on)
{
    if (setTicks(on ? "1" : "0", picker_.statement, sent_)) refresh();
}

// Enter searches in a filter and chooses in the list; it never presses the button below them as well.
void PickerDialog::keyPressEvent(QKeyEvent* event)
{
    if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter) QDialog::keyPressEvent(event);
}

void PickerDialog::accept()
{
    chosen_ = grid_->currentRow();
    if (chosen_ || picker_.mayBeEmpty) QDialog::accept();
}

std::optional<db::Row> pickRow(const Picker& picker, const QString& search, const db::Params& given,
                               const QString& current)
{
    PickerDialog dialog(picker, search, given, current);
    if (dialog.exec() != QDialog::Accepted) return {};
    ui::keepInput(); // the quantity is often typed without a look
    return dialog.chosen();
}

std::optional<db::Row> findOrPickRow(const Picker& picker, const QString& search, const db::Params& given,
                                     const QString& current)
{
    if (!IsServerConnected()) return {};
    const auto value = [&](const QByteArray& name) -> std::optional<db::Value> {
        if (name == "search") return search.trimmed();
        for (const db::Param& param : given)
            if (param.name == name) return param.value;
        return {};
    };
    db::Params params = collectValues(picker.statement, {value});
    for (const QByteArray& name : db::parameterNames(picker.statement))
        if (std::none_of(params.begin(), params.end(),
                         [&](const db::Param& param) { return param.name == name; }))
            params += {name, db::Value()};
    const db::Rows found = tenant().query(picker.statement, params);
    return found.size() == 1 ? found.first() : pickRow(picker, search, given, current);
}

bool tickRows(const Picker& picker, const QString& list, const db::Params& given)
{
    PickerDialog dialog(picker, {}, db::Params{{"list", list}} + given);
    return dialog.exec() == QDialog::Accepted;
}
