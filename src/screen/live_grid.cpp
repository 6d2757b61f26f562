#include "screen/live_grid.h"

#include "common/dm.h"
#include "platform/ui/message.h"
#include "screen/values.h"

bool LiveGrid::load(const QByteArray& statement, const db::Params& params)
{
    statement_ = statement;
    params_ = params;
    return refresh();
}

bool LiveGrid::refresh()
{
    try {
        setRows(tenant().query(statement_, params_));
        return true;
    } catch (const db::Error& error) {
        qWarning("%s: %s", qPrintable(objectName()), error.what());
        clear();
        ShowMsg("데이터 조회에 실패하였습니다.");
        return false;
    }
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
    else
        refresh();
}

void LiveGrid::setEdits(const QList<CellEdit>& edits)
{
    grid::Columns columns = model().columns();
    for (grid::Column& column : columns) {
        column.isEditable = std::ranges::find(edits, column.field, &CellEdit::field) != edits.end();
        column.isMarked |= column.isEditable;
    }
    setColumns(columns);
    model().onEdit = [this, edits](int line, const grid::Column& column, const QString& text) {
        const auto edit = std::ranges::find(edits, column.field, &CellEdit::field);
        isTyping_ = true;
        const bool isWritten = write(line, *edit, text);
        isTyping_ = false;
        return isWritten;
    };
}

bool LiveGrid::write(int line, const CellEdit& edit, const QString& value)
{
    if (!IsServerConnected()) return false;
    const db::Row row = model().row(line);
    const auto values = [&](const QByteArray& name) -> std::optional<db::Value> {
        if (name == "value") return value;
        for (const db::Param& param : edit.given)
            if (param.name == name) return param.value;
        if (row.has(name)) return row.text(name);
        return {};
    };
    bool isWritten = false, isFollowed = false;
    try {
        db::Transaction transaction(tenant());
        isWritten = tenant().exec(edit.write, collectValues(edit.write, {values})) > 0;
        if (isWritten && edit.follow)
            isFollowed = tenant().exec(edit.follow, collectValues(edit.follow, {values})) > 0;
        transaction.commit();
    } catch (const db::Error& error) {
        qWarning("%s: %s", qPrintable(objectName()), error.what());
        isWritten = false;
    }
    if (!isWritten) ShowMsg(edit.failure);
    if (isWritten && !isFollowed)
        refreshLine(line);
    else if (isTyping_) // the cell closes first
        QMetaObject::invokeMethod(this, &LiveGrid::refresh, Qt::QueuedConnection);
    else
        refresh();
    return isWritten;
}
