#include "screen/live_grid.h"

#include "common/dm.h"
#include "common/lookups.h"
#include "platform/ui/busy.h"
#include "platform/ui/message.h"
#include "screen/stored.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QScopedValueRollback>

LiveGrid::LiveGrid(QWidget* parent) : Grid(parent)
{
    connect(this, &Grid::filled, this, [this] { emptyLine_ = -1; });
    connect(this, &Grid::currentRowChanged, this, &LiveGrid::dropEmptyLineIfLeft, Qt::QueuedConnection);
    connect(this, &Grid::activated, this, [this](const db::Row& row, const QByteArray& field) {
        const int line = currentLine();
        const CellEdit* edit = editOf(field);
        if (!edit || !edit->pick || !isOpen(line, *edit)) return;
        const auto value = edit->pick(row);
        ui::keepInput();
        if (value) write(line, *edit, *value);
    });
}

bool LiveGrid::load(const QByteArray& statement, const db::Params& params)
{
    statement_ = statement;
    params_ = params;
    return read();
}

bool LiveGrid::refresh()
{
    bool isRead = false;
    keepingTicks([&] { isRead = read(); });
    return isRead;
}

bool LiveGrid::read()
{
    try {
        setRows(readRows(statement_, params_));
        return true;
    } catch (const db::Error& error) {
        qWarning("%s: %s", qPrintable(objectName()), error.what());
        clear();
        ShowMsg("데이터 조회에 실패하였습니다.");
        return false;
    }
}

void LiveGrid::requireShown()
{
    const int shown = model().dataLines() - (emptyLine_ >= 0);
    if (shown == 0) return;
    const int found = tenant().value("select count(*) from (" + statement_ + ") list", params_).toInt();
    if (found == shown) return;
    if (found > 0) refresh(); // else what was typed can still be read
    throw Refusal("입력 중인 자료가 변경되어 저장하지 않았습니다.\r목록을 확인해주십시오.");
}

std::pair<QByteArray, db::Params> LiveGrid::statementOf(int line) const
{
    const db::Row row = model().row(line);
    std::pair found{"select * from (" + statement_ + ") list where true", params_};
    for (const QByteArray& column : key()) {
        found.first += " and " + column + " = :row_" + column;
        found.second += {"row_" + column, row.text(column)};
    }
    return found;
}

void LiveGrid::refreshLine(int line)
{
    const auto [statement, params] = statementOf(line);
    db::Rows rows;
    try {
        rows = tenant().query(statement, params);
    } catch (const db::Error& error) {
        qWarning("%s: %s", qPrintable(objectName()), error.what());
    }
    if (rows.size() == 1)
        model().replaceRow(line, rows.first());
    else if (isTyping_) // the cell closes first
        QMetaObject::invokeMethod(this, &LiveGrid::refresh, Qt::QueuedConnection);
    else
        refresh();
}

void LiveGrid::setEdits(const QList<CellEdit>& edits, const ValueSource& around)
{
    edits_ = edits;
    around_ = around;
    grid::Columns columns = model().columns();
    for (grid::Column& column : columns) {
        const CellEdit* edit = editOf(column.field);
        column.isEditable = edit && !edit->pick;
        column.isSigned = edit && edit->isSigned;
        column.isWhole = edit && edit->isWhole;
        column.isZeroWhenEmptied = edit && edit->isZeroWhenEmptied;
        column.isMarked |= edit != nullptr;
    }
    setColumns(columns);
    model().canEdit = [this](int line, const grid::Column& column) {
        return isOpen(line, *editOf(column.field));
    };
    model().onEdit = [this](int line, const grid::Column& column, const QString& text) {
        const QScopedValueRollback typing(isTyping_, true);
        return take(line, *editOf(column.field), text);
    };
}

const CellEdit* LiveGrid::editOf(const QByteArray& field) const
{
    const auto edit = std::ranges::find(edits_, field, &CellEdit::field);
    return edit == edits_.end() ? nullptr : &*edit;
}

bool LiveGrid::isOpen(int line, const CellEdit& edit) const
{
    return (line != emptyLine_ || edit.append) && (!edit.when || edit.when(model().row(line)));
}

bool LiveGrid::take(int line, const CellEdit& edit, const QString& typed)
{
    const db::Row row = model().row(line);
    const QString text = typed.trimmed();
    try {
        if (edit.check && !edit.check(row, text)) return false;
        const auto value = edit.resolve ? edit.resolve(row, text) : text;
        ui::keepInput();                  // a dialog has ended what the cell began
        if (!value && line == emptyLine_) // the cell closes first
            QMetaObject::invokeMethod(this, &LiveGrid::dropEmptyLine, Qt::QueuedConnection);
        return value && write(line, edit, *value);
    } catch (const db::Error& error) {
        ShowFailure(edit.failure, error);
        return false;
    }
}

db::Rows LiveGrid::run(const char* statement, const db::Row& row, const CellEdit& edit,
                       const QString& value) const
{
    const auto ofCell = [&](const QByteArray& name) -> std::optional<db::Value> {
        if (name == "value") return value;
        if (auto given = valuesOf(edit.given)(name)) return given;
        if (row.has(name)) return row.text(name);
        if (auto sent = valuesOf(params_)(name)) return sent;
        return around_ ? around_(name) : std::nullopt;
    };
    return tenant().query(statement, collectValues(statement, {ofCell}));
}

bool LiveGrid::write(int line, const CellEdit& edit, const QString& value)
{
    const db::Row row = model().row(line);
    if (!IsServerConnected()) return false;
    const bool isNew = line == emptyLine_ && edit.append;
    bool isWritten = false, isFollowed = false;
    db::Rows now;
    Key added;
    try {
        db::Transaction transaction(tenant());
        if (edit.hold && !edit.hold(row)) throw db::Error(rowOvertaken);
        const db::Rows result = run(isNew ? edit.append : edit.write, row, edit, value);
        if (result.changed() == 0) throw db::Error(rowOvertaken);
        isFollowed = edit.follow && run(edit.follow, row, edit, value).changed() > 0;
        const auto isReturned = [&](const QByteArray& field) { return result.column(field) >= 0; };
        if (isNew && !result.isEmpty() && std::ranges::all_of(key(), isReturned))
            added = keyOf(result.first());
        if (isNew || isFollowed) {
            transaction.commit();
        } else {
            const auto [statement, params] = statementOf(line);
            now = transaction.commit(statement, params);
        }
        isWritten = true;
    } catch (const db::Error& error) {
        ShowFailure(edit.failure, error);
    }
    if (now.size() == 1)
        model().replaceRow(line, now.first());
    else if (isWritten && !isFollowed && !isNew)
        refreshLine(line);
    else if (isTyping_) // the cell closes first
        QMetaObject::invokeMethod(
            this, [this, added] { refreshAt(added); }, Qt::QueuedConnection);
    else
        refreshAt(added);
    if (isWritten)
        emit written();
    else
        emit failed();
    return isWritten;
}

void LiveGrid::refreshAt(const Key& key)
{
    if (refresh() && !key.isEmpty()) goTo(key);
}

QStringList LiveGrid::fields() const
{
    QStringList names;
    for (int i = 0; i < model().rows().columns(); ++i)
        names += model().rows().name(i);
    return names;
}

// -- The empty line

// The rows as they are shown, without the empty line; and one more.
db::Rows LiveGrid::rowsWith(const std::optional<QStringList>& last) const
{
    const QStringList names = fields();
    QList<QStringList> rows;
    for (int line = 0; line < lineCount(); ++line) {
        if (!model().isData(line) || line == emptyLine_) continue;
        QStringList& texts = rows.emplaceBack();
        for (const QString& name : names)
            texts += model().row(line).text(name.toUtf8());
    }
    if (last) rows += *last;
    return db::Rows::of(names, rows);
}

bool LiveGrid::append()
{
    const auto edit =
        std::ranges::find_if(edits_, [](const CellEdit& edit) { return edit.append != nullptr; });
    const QStringList names = fields();
    if (edit == edits_.end() || names.isEmpty() || emptyLine_ >= 0) return false;
    QStringList empty;
    for (const QString& name : names) {
        const db::Value sent = valuesOf(params_)(name.toUtf8()).value_or(db::Value());
        empty += sent.isNull() ? QString() : QString::fromUtf8(sent.text());
    }
    const db::Rows rows = rowsWith(empty);
    if (edit->when && !edit->when(rows[rows.size() - 1])) return false;
    setRows(rows);
    for (int line = 0; line < lineCount(); ++line) // the grid may have sorted them
        if (model().isData(line) && model().row(line).index() == model().dataLines() - 1) emptyLine_ = line;
    goTo(emptyLine_, model().columnOf(edit->field));
    return true;
}

void LiveGrid::dropEmptyLineIfLeft()
{
    if (currentLine() != emptyLine_) dropEmptyLine();
}

void LiveGrid::dropEmptyLine()
{
    if (emptyLine_ < 0 || isTyping_) return;
    setRows(rowsWith({}));
}

bool LiveGrid::eventFilter(QObject* watched, QEvent* event)
{
    const bool isKey = event->type() == QEvent::KeyPress;
    // Keys that were typed ahead come before the reading that the last cell asked for, and that would close
    // the next one.
    if ((isKey || event->type() == QEvent::InputMethod) && !openCell() && !isTyping_)
        QCoreApplication::sendPostedEvents(this, QEvent::MetaCall);
    const bool isDown = isKey && static_cast<QKeyEvent*>(event)->key() == Qt::Key_Down;
    if (isDown && currentLine() == lineCount() - 1) {
        if (!openCell()) return append();
        finishTyping();
        return true;
    }
    return Grid::eventFilter(watched, event);
}
