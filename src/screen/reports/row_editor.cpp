#include "screen/reports/row_editor.h"

#include "common/dm.h"
#include "common/franchise_group.h"
#include "platform/ui/button.h"
#include "platform/ui/desktop.h"
#include "platform/ui/look.h"
#include "platform/ui/message.h"
#include "screen/reports/report.h"

#include <QVBoxLayout>

static ValueSource valuesOf(const ReportScreen& screen, int list)
{
    return [&screen, list](const QByteArray& name) -> std::optional<db::Value> {
        return valueIn(screen.parameters(':' + name, list), name);
    };
}

static QList<Check> checksOf(const RowEditor& editor)
{
    const char* code = editor.stored.code;
    const CodeRule& rule = editor.stored.codes;
    const Check parents =
        whenNew({{}, [](const Form& form) { return form.rows().hasParents(); }, editor.noParent});
    if (rule.by != CodeRule::Proposed) return QList{parents} + editor.checks;
    return QList{required(code, "신규등록 버튼을 클릭하세요."), parents} + editor.checks +
           QList{whenNew(unique(code, editor.codeTaken + "\r신규버튼을 다시 클릭해 주세요.",
                                StoredRows::Among{.allParents = rule.acrossParents}))};
}

QByteArray fieldsOf(const RowEditor& editor)
{
    QByteArrayList columns;
    for (const Field& field : editor.fields)
        if (field.type.kind != Field::Secret && field.type.kind != Field::Picture && field.part.isEmpty())
            columns += field.column;
    return columns.join(", ");
}

grid::Columns columnsOf(const RowEditor& editor, int shown)
{
    grid::Columns columns{{"ROWNUM", "순번", grid::Count}};
    for (const Field& field : editor.fields) {
        if (field.isUnlisted || field.type.kind == Field::Secret || field.type.kind == Field::Picture)
            continue;
        grid::Column column(field.column, field.label);
        if (field.type.kind == Field::Number) column.format = field.places ? grid::Quantity : grid::Money;
        if (field.column == editor.stored.code) {
            column.format = grid::Centre;
            if (editor.loaded == RowEditor::ByCodeClick)
                column.styled(
                    [](const db::Row&) { return grid::Style{.text = ui::colour::accent, .bold = true}; });
        }
        if (field.type.kind == Field::Pick || field.type.kind == Field::Radio)
            column.codes = codesOf(field.type.choices);
        if (!column.codes.isEmpty()) column.otherCode = column.codes.last().name;
        if (shown-- <= 0) column.exportOnly();
        columns += column;
    }
    return columns;
}

RowEditorPanel::RowEditorPanel(const RowEditor& editor, ReportScreen& screen, int list)
    : QGroupBox(editor.title),
      editor_(editor),
      screen_(screen),
      list_(list),
      form_(new Form(editor.stored, editor.fields, checksOf(editor), valuesOf(screen, list)))
{
    auto* rows = new QVBoxLayout(this);
    rows->setContentsMargins(0, 0, 0, 4);
    rows->addWidget(form_->scrolling());
    auto* buttons = new QHBoxLayout;
    buttons->setContentsMargins(9, 0, 9, 0);
    buttons->addStretch(1);
    rows->addLayout(buttons);
    rows->addStretch(1);
    const auto add = [&](const char* name, const QString& caption, void (RowEditorPanel::*press)()) {
        QPushButton* button =
            name ? ui::makeButton(name, caption, [this, press] { (this->*press)(); }) : nullptr;
        if (button) buttons->addWidget(button);
        return button;
    };
    newButton_ = add(editor.newButton, editor.newCaption, &RowEditorPanel::startNew);
    if (newButton_) newButton_->setEnabled(mayAdd());
    add(editor.cancelButton, "취소", &RowEditorPanel::cancel);
    QPushButton* save = add(editor.saveButton, {}, &RowEditorPanel::save);
    QPushButton* remove = add(editor.removal.button, editor.removal.caption, &RowEditorPanel::remove);
    if (remove) { // a second click on "저장" must not meet it
        QSizePolicy place = remove->sizePolicy();
        place.setRetainSizeWhenHidden(true);
        remove->setSizePolicy(place);
    }
    const auto showMode = [this, save, remove] {
        if (save) save->setText(form_->isNew() ? "저장" : "수정");
        if (remove) remove->setHidden(form_->code().isEmpty());
        if (editor_.onShown) editor_.onShown(*form_);
    };
    connect(form_, &Form::shown, this, showMode);
    showMode();
    form_->countAsRead();

    const grid::Grid& grid = screen.grid(list);
    connect(&grid, &grid::Grid::activated, this, [this](const db::Row& row) {
        // One Enter too many after a save doesn't choose the row that has come into the panel by itself.
        if (editor_.loaded != RowEditor::ByRow || !holds(row)) load(row);
    });
    connect(&grid, &grid::Grid::clicked, this, [this](const db::Row& row, const QByteArray& field) {
        if (editor_.loaded == RowEditor::ByClick ||
            (editor_.loaded == RowEditor::ByCodeClick && field.toLower() == editor_.stored.code))
            load(row);
    });
    connect(&grid, &grid::Grid::currentRowChanged, this, [this, &grid] {
        if (!holds(grid.currentRow()) && (editor_.loaded == RowEditor::ByRow || !form_->hasChanges()))
            leaveRow();
    });
    connect(&grid, &grid::Grid::filled, this, &RowEditorPanel::followList);
}

RowEditorPanel& editorOf(ReportScreen& screen, int list)
{
    for (RowEditorPanel* panel : screen.findChildren<RowEditorPanel*>())
        if (&panel->screen_ == &screen && panel->list_ == list) return *panel;
    throw std::logic_error("the list has no editor");
}

bool leaveEditors(ReportScreen& screen)
{
    const auto panels = screen.findChildren<RowEditorPanel*>();
    const auto isTyped = [](RowEditorPanel* panel) { return panel->form().hasChanges(); };
    if (std::ranges::any_of(panels, isTyped) && !screen.mayDropChanges())
        return screen.filters().goBack(), false;
    for (RowEditorPanel* panel : panels)
        panel->form().startNext();
    return true;
}

bool RowEditorPanel::mayAdd() const
{
    return !editor_.stored.codes.ofGroup || GetFranchiseGroupRole() != "S";
}

// Whether it is the row in the editor.
bool RowEditorPanel::holds(const std::optional<db::Row>& row) const
{
    const auto isSame = [&](const QByteArray& column) {
        const db::Value own = valueIn(form_->parameters(':' + column), column).value_or(db::Value()),
                        shown = row->has(column) ? db::Value(row->text(column))
                                                 : valuesOf(screen_, list_)(column).value_or(db::Value());
        return own.text() == shown.text();
    };
    return row && !form_->code().isEmpty() && isSame(editor_.stored.code) &&
           std::ranges::all_of(editor_.stored.parents, isSame);
}

bool RowEditorPanel::mayLeave() const
{
    return !form_->hasChanges() || screen_.mayDropChanges();
}

void RowEditorPanel::returnToRow()
{
    if (!form_->code().isEmpty()) screen_.grid(list_).goTo({{editor_.stored.code, form_->code()}});
}

void RowEditorPanel::load(const db::Row& row)
{
    if (!form_->hasChanges() || !holds(row)) mayLeave() ? read(row) : returnToRow();
    if (holds(row)) isChosen_ = true;
}

// The list may be old: somebody else's changes since would be written back.
void RowEditorPanel::read(const db::Row& row)
{
    isChosen_ = false;
    const ValueSource values = [&](const QByteArray& name) -> std::optional<db::Value> {
        if (row.has(name)) return row.text(name);
        return valuesOf(screen_, list_)(name);
    };
    const Stored& table = editor_.stored;
    const char* statement = editor_.statement;
    try {
        requireServer();
        const db::Rows stored =
            statement ? tenant().query(statement, collectValues(statement, {values}))
                      : StoredRows(table, values)
                            .read(row.text(table.code),
                                  (QByteArrayList{fieldsOf(editor_), table.code} + table.parents).join(", "));
        if (stored.isEmpty()) throw db::Error("the row is gone");
        form_->load(stored.first());
    } catch (const db::Error& error) {
        form_->startNext();
        ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
}

// Where a new row begins with a proposed code, nothing can be saved until the user asks for one.
void RowEditorPanel::leaveRow()
{
    const auto row = screen_.grid(list_).currentRow();
    if (row && editor_.loaded == RowEditor::ByRow)
        read(*row);
    else if (isProposed())
        form_->clear(true);
    else
        form_->startNext();
}

// What is being typed outlasts a new reading of the list, unless the editor follows the cursor.
void RowEditorPanel::followList()
{
    if (!tenant().isOpen()) return; // it couldn't be read
    const grid::Grid& list = screen_.grid(list_);
    const bool isTyped = form_->hasChanges(), isNew = form_->code().isEmpty();
    if (isTyped && !holds(list.currentRow())) returnToRow();
    if (holds(list.currentRow())) {
        if (!isTyped) read(*list.currentRow());
    } else if (isTyped ? !isNew && editor_.loaded == RowEditor::ByRow
                       : !isNew || !isProposed() || form_->isEmpty(editor_.stored.code)) {
        leaveRow();
    }
}

void RowEditorPanel::startNew()
{
    if (!mayAdd() || !mayLeave() || !IsServerConnected()) return;
    form_->startNext();
    if (isProposed()) {
        if (!form_->rows().hasParents()) return ShowMsg(editor_.noParent);
        try {
            form_->setValue(editor_.stored.code, form_->rows().nextCode());
            if (editor_.onProposed) editor_.onProposed(*form_);
            form_->countAsRead(); // nobody has typed it
        } catch (const db::Error& error) {
            ShowFailure("데이터 조회에 실패하였습니다.", error);
        }
    }
    form_->focusFirst();
}

void RowEditorPanel::cancel()
{
    form_->startNext();
    if (const auto row = screen_.grid(list_).currentRow()) read(*row);
    screen_.grid(list_).setFocus();
}

void RowEditorPanel::readList(const QString& code)
{
    // Under another parent the same code is another row.
    QList<std::pair<QByteArray, QString>> saved{{editor_.stored.code, code}};
    for (const QByteArray& parent : editor_.stored.parents)
        if (form_->has(parent)) saved += {parent, form_->value(parent)};
    form_->startNext();
    screen_.searchAgain(list_);
    if (!code.isEmpty())
        screen_.showSaved(saved, list_);
    else if (!editor_.removal.question.isEmpty())
        screen_.grid(list_).goOn();
    // The saved or the next row stands in the panel now: one Enter too many must not write that, too.
    if (editor_.loaded == RowEditor::ByRow)
        screen_.grid(list_).setFocus();
    else if (form_->rows().hasParents())
        startNew();
}

void RowEditorPanel::save()
{
    if (!mayAdd() && !isProposed() && form_->isNew()) return;
    const int above = form_->isNew() && !form_->rows().hasParents() ? screen_.leaderOf(list_) : -1;
    if (above >= 0 && !screen_.rowWanted(above, editor_.noParent)) return;
    if (form_->save(editor_.texts))
        readList(QString(form_->code()));
    else if (isProposed() && form_->isEmpty(editor_.stored.code))
        form_->focusFirst(); // nobody types the code
}

void RowEditorPanel::remove()
{
    const RowEditor::Removal& texts = editor_.removal;
    const QString code = form_->code();
    if (code.isEmpty() || !form_->rows().mayWrite(code)) return;
    if (!texts.question.isEmpty() && !agrees(form_->expand(texts.question))) return;
    if (!IsServerConnected()) return;
    try {
        db::Transaction transaction(tenant());
        form_->rows().lock();
        form_->rows().remove(code);
        if (editor_.stored.alsoRemove) editor_.stored.alsoRemove(*form_);
        transaction.commit();
    } catch (const db::Error& error) {
        return ShowFailure(form_->expand(texts.failed), error);
    }
    if (!texts.done.isEmpty()) ShowMsg(form_->expand(texts.done));
    readList({});
}

static QString runDialog(const DialogEditor& editor, const QString& code, const ValueSource& values)
{
    if (!StoredRows(editor.stored, values).mayWrite(code)) return {};
    FormDialog dialog(editor.name, editor.title,
                      new Form(editor.stored, editor.fields, editor.checks, values), ui::windowInUse());
    dialog.texts = editor.texts;
    dialog.setButtons(editor.buttons);
    dialog.staysOpen = editor.staysOpen;
    dialog.open(editor.statement, {{editor.stored.code, code}});
    if (editor.onOpen) editor.onOpen(dialog);
    dialog.form().focusFirst();
    dialog.exec();
    return dialog.savedCode();
}

QString editRow(const DialogEditor& editor, const QString& code, const db::Params& given)
{
    return runDialog(editor, code, [&](const QByteArray& name) { return valueIn(given, name); });
}

std::function<QString(ReportScreen&, const std::optional<db::Row>&)> editIn(const DialogEditor& editor,
                                                                            int list)
{
    return [editor, list](ReportScreen& screen, const std::optional<db::Row>& row) {
        return runDialog(editor, row ? row->text(editor.stored.code) : QString(),
                         [&](const QByteArray& name) -> std::optional<db::Value> {
                             if (row && editor.stored.parents.contains(name) && row->has(name))
                                 return row->text(name);
                             return valuesOf(screen, list)(name);
                         });
    };
}
