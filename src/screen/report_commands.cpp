// What the toolbar and the buttons of a report do to its lists.
#include "screen/report.h"

#include "common/dm.h"
#include "platform/ui/message.h"
#include "screen/excel.h"
#include "screen/values.h"

// A command of the report's own replaces the usual one entirely. Excel exports just the first list
// that names a workbook. New and Save concern list 0 alone, and only while it is filled, which
// `sent_` tells.
void ReportScreen::command(Tool tool)
{
    if (const auto own = report_->commands.value(tool)) return own(*this);
    if (tool == Tool::Refresh) search();
    if (tool == Tool::Excel)
        for (int i = 0; i < grids_.size(); ++i)
            if (!report_->lists[i].excel.isEmpty()) return exportList(i);
    if (report_->lists.first().edit && sent_.first()) {
        if (tool == Tool::New) edit(0, {});
        if (const auto row = grids_.first()->currentRow(); row && tool == Tool::Save) edit(0, row);
    }
}

// An empty key means that nothing was saved. The cursor is set after refresh(), since the saved
// row may not have been in the grid before; `key` needs at least one field.
void ReportScreen::edit(int list, const std::optional<db::Row>& row)
{
    const QString saved = report_->lists[list].edit(*this, row);
    if (saved.isEmpty()) return;
    refresh(list);
    grids_[list]->goTo({{report_->lists[list].key.first(), saved}});
}

// Ticked falls back to the current row when nothing is ticked: three ticks give three rows, none
// gives one. The result is empty if there is no current row either.
QList<db::Row> ReportScreen::rowsMeant(Rows rows, int list) const
{
    const grid::Grid& grid = *grids_[list];
    QList<db::Row> meant;
    if (rows == Ticked) meant = grid.model().tickedRows();
    if (rows == All)
        for (const db::Row& row : grid.model().rows())
            meant += row;
    else if (meant.isEmpty() && grid.currentRow())
        meant += *grid.currentRow();
    return meant;
}

bool ReportScreen::write(const char* statement, Rows rows, int list)
{
    const QList<db::Row> meant = rowsMeant(rows, list);
    if (meant.isEmpty()) return false;

    QStringList keys;
    for (const db::Row& row : meant)
        keys += row.text(report_->lists[list].key.first());
    const auto ofRows = [&](const QByteArray& name) -> std::optional<db::Value> {
        if (name == "keys") return keys;
        // Fields of a row are used only when a single row is meant; with several, the name is
        // looked up as for a search, and just `:keys` tells the rows.
        if (meant.size() == 1 && meant.first().has(name)) return meant.first().text(name);
        return value(name, list);
    };
    try {
        db::Transaction transaction(tenant());
        tenant().exec(statement, collectValues(statement, {ofRows}));
        transaction.commit();
    } catch (const db::Error& error) {
        qWarning("%s: %s", report_->name, error.what());
        // No message is shown here, so telling the user is up to the caller.
        return false;
    }
    refresh(list);
    return true;
}

void ReportScreen::exportList(int list)
{
    const List& exported = report_->lists[list];
    if (exported.excel.isEmpty()) return;
    // An empty list is exported only if the description wants the captions alone.
    if (grids_[list]->lineCount() == 0 && !exported.excelWhenEmpty) {
        ShowMsg("엑셀전환 할 자료가 없습니다.");
        return;
    }
    if (exported.excelToReport)
        ExportGridToExcel(bars_[list]->expand(exported.excel), exported.sheet, *grids_[list]);
    else
        ExportToExcelFolder(
            bars_[0]->expand(exported.excel),
            {{bars_[0]->expand(exported.sheet), grids_[list], bars_[0]->expand(exported.heading)}});
}
