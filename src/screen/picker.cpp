/*
 * Lets the user choose one row, or tick several, from the result of a statement. The constructor
 * lays out the dialog and runs the first search. The button, the search box, the filters and the
 * ticking all lead to load(), which runs the statement again and replaces the rows. accept() keeps
 * a copy of the current row, which pickRow() returns once the modal dialog has closed.
 * findOrPickRow() puts a look-up before that and opens the dialog only when it doesn't give
 * exactly one row.
 */
#include "screen/picker.h"

#include "common/dm.h"
#include "platform/ui/message.h"
#include "screen/values.h"

#include <QApplication>
#include <QDialogButtonBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QVBoxLayout>

// `picker_` is a reference, so the description must outlive the dialog; `given_` is a copy.
PickerDialog::PickerDialog(const Picker& picker, const QString& search, const db::Params& given,
                           const QList<std::pair<QByteArray, QString>>& cursor)
    : QDialog(QApplication::activeWindow()), picker_(picker), given_(given)
{
    setObjectName(picker.name);
    setWindowTitle(picker.title);
    auto* rows = new QVBoxLayout(this);
    filters_ = new FilterBar(picker.filters, this);
    filters_->add(new QLabel(picker.searchLabel));
    search_ = new QLineEdit(search);
    search_->setObjectName(picker.searchObject);
    search_->setMinimumWidth(160);
    filters_->add(search_);
    auto* button = new QPushButton("조회");
    button->setObjectName("BtnSearch");
    button->setAutoDefault(false);
    filters_->add(button);
    rows->addWidget(filters_);
    // Without a name for the search box the whole bar is hidden, with its filters and button. They
    // still exist, so load() can go on reading `:search` and the filters' values from them.
    filters_->setVisible(picker.searchObject);

    grid_ = new grid::Grid;
    grid_->setObjectName("DBAdvGrid1");
    grid_->setColumns(picker.columns);
    rows->addWidget(grid_, 1);

    auto* buttons = new QDialogButtonBox;
    if (picker.toggleAll) {
        const auto addAll = [&](const char* name, const QString& caption, bool on) {
            QPushButton* all = buttons->addButton(caption, QDialogButtonBox::ActionRole);
            all->setObjectName(name);
            all->setAutoDefault(false);
            // Captures by value, since the click comes long after the constructor's locals are
            // gone. The rows are collected before the callback runs, and only those now shown are
            // meant. The ticks lie in the caller's table, so load() has to read them back.
            connect(all, &QPushButton::clicked, this, [this, on] {
                QList<db::Row> shown;
                for (int line = 0; line < grid_->lineCount(); ++line)
                    shown += grid_->model().row(line);
                if (shown.isEmpty()) return;
                picker_.toggleAll(shown, on);
                load();
            });
        };
        addAll("bsSkinButton1", "전체선택", true);
        addAll("bsSkinButton2", "전체취소", false);
    }
    QPushButton* ok = buttons->addButton(picker.accept, QDialogButtonBox::AcceptRole);
    ok->setObjectName("BtnOK");
    ok->setAutoDefault(false);
    QPushButton* cancel = buttons->addButton("취소", QDialogButtonBox::RejectRole);
    cancel->setObjectName("BtnClose");
    cancel->setAutoDefault(false);
    rows->addWidget(buttons);

    const auto searchAgain = [this] {
        load();
        if (grid_->lineCount() == 0)
            search_->setFocus();
        else
            grid_->setFocus();
    };
    connect(button, &QPushButton::clicked, this, searchAgain);
    connect(search_, &QLineEdit::returnPressed, this, searchAgain);
    connect(filters_, &FilterBar::changed, this, searchAgain);
    connect(buttons, &QDialogButtonBox::accepted, this, &PickerDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &PickerDialog::reject);
    connect(grid_, &grid::Grid::activated, this, [this] {
        if (picker_.toggle)
            toggle();
        else
            accept();
    });
    // Searches before the cursor is set, because load() replaces the rows that goTo() looks
    // through.
    searchAgain();
    if (!cursor.isEmpty()) grid_->goTo(cursor);

    // The visible columns and 60 pixels for the rest, within limits: columns of 300 in all give
    // 360 and so 420, columns of 1200 give 980.
    int width = 60;
    for (int i = 0; i < picker.columns.size(); ++i)
        width += grid_->table().isColumnHidden(i) ? 0 : grid_->table().columnWidth(i);
    resize(std::clamp(width, 420, 980), 460);
}

// A name is looked for as `search`, then in `given_`, then in the filters, so a given value hides
// a filter of the same name. Without an open database the grid is just emptied; a failed query
// also brings a message.
void PickerDialog::load()
{
    const auto given = [this](const QByteArray& name) -> std::optional<db::Value> {
        if (name == "search") return search_->text().trimmed();
        for (const db::Param& param : given_)
            if (param.name == name) return param.value;
        return filters_->value(name);
    };
    if (!tenant().isOpen()) return grid_->clear();
    try {
        grid_->setRows(tenant().query(picker_.statement, collectValues(picker_.statement, {given})));
    } catch (const db::Error& error) {
        qWarning("%s: %s", picker_.name, error.what());
        grid_->clear();
        ShowMsg("데이터 조회에 실패하였습니다.");
    }
    if (picker_.emptiesSearch) search_->clear();
}

void PickerDialog::toggle()
{
    const int line = grid_->currentLine();
    if (const auto row = grid_->currentRow()) picker_.toggle(*row);
    // load() replaces the rows, so the first visible line is noted before it and put back on top
    // after it. The cursor returns to its line number only if the new result is still long enough.
    const int top = grid_->table().rowAt(0);
    load();
    grid_->table().scrollTo(grid_->model().index(top, 0), QAbstractItemView::PositionAtTop);
    if (line < grid_->lineCount()) grid_->goTo(line);
}

// Without a current row the dialog stays open, so Accepted always comes with a row in `chosen_`.
void PickerDialog::accept()
{
    chosen_ = grid_->currentRow();
    if (chosen_) QDialog::accept();
}

std::optional<db::Row> pickRow(const Picker& picker, const QString& search, const db::Params& given,
                               const QList<std::pair<QByteArray, QString>>& cursor)
{
    PickerDialog dialog(picker, search, given, cursor);
    return dialog.exec() == QDialog::Accepted ? dialog.chosen() : std::nullopt;
}

// No hit and several hits are treated alike: both open the picker with the same search text. The
// look-up has no filters to ask, only `search` and `given`. A database error in it isn't caught
// here and reaches the caller.
std::optional<db::Row> findOrPickRow(const QByteArray& lookUp, const Picker& picker, const QString& search,
                                     const db::Params& given)
{
    const auto value = [&](const QByteArray& name) -> std::optional<db::Value> {
        if (name == "search") return search.trimmed();
        for (const db::Param& param : given)
            if (param.name == name) return param.value;
        return {};
    };
    if (tenant().isOpen()) {
        const db::Rows found = tenant().query(lookUp, collectValues(lookUp, {value}));
        if (found.size() == 1) return found.first();
    }
    return pickRow(picker, search, given);
}
