// What the toolbar and the buttons of a report do to its lists.
#include "screen/reports/report.h"

#include "common/dm.h"
#include "common/login.h"
#include "platform/db/statement.h"
#include "platform/ui/message.h"
#include "screen/stored.h"
#include "screen/values.h"

int ReportScreen::activeList(const std::function<bool(const List&)>& isOfKind) const
{
    int first = -1;
    for (int i = 0; i < lists_.size(); ++i) {
        if ((isOfKind && !isOfKind(report_->lists[i])) || !isInFront(i)) continue;
        for (const QWidget* part : {lists_[i].box, lists_[i].editor})
            if (part && part->isAncestorOf(focusWidget())) return i;
        if (first < 0) first = i;
    }
    return first;
}

void ReportScreen::command(Tool tool)
{
    if (const auto own = report_->commands.value(tool)) return own(*this);
    switch (tool) {
    case Tool::Refresh: {
        const int list = activeList([](const List& list) {
            return list.filled == List::BySearch || (list.filled == List::ByButton && !list.of);
        });
        return list >= 0 && report_->lists[list].filled == List::ByButton ? follow(list) : search();
    }
    case Tool::Excel:
        if (!report_->excel.isEmpty()) {
            ExportWorkbookToExcel(expand(report_->excel), sheets(),
                                  {.toReport = report_->lists.first().excelToReport});
            return;
        }
        for (int i = 0; i < lists_.size(); ++i)
            if (!report_->lists[i].excel.isEmpty() && isInFront(i)) return exportList(i);
        return;
    case Tool::New:
    case Tool::Save: {
        const int list = activeList([](const List& list) { return bool(list.edit); });
        if (list < 0) return;
        // The search asks for what a new row needs too, such as its store.
        if (tool == Tool::New && !lists_[list].sent)
            report_->lists[list].filled == List::BySearch ? search() : follow(list);
        if (!lists_[list].sent) return void(rowWanted(list)); // the list that leads it may have none
        if (tool == Tool::New)
            edit(list, {});
        else if (const auto row = rowWanted(list))
            edit(list, row);
        return;
    }
    case Tool::Delete:
        if (const int list = activeList([](const List& list) { return list.remove.has_value(); }); list >= 0)
            remove(list);
        return;
    default:
        return;
    }
}

void ReportScreen::edit(int list, const std::optional<db::Row>& row)
{
    const QString saved = report_->lists[list].edit(*this, row);
    if (saved.isEmpty()) return;
    if (!report_->buttonsTakeFocus) grid(list).setFocus(); // they mean the list that has it
    if (!row) grid(list).model().tickAll(false);           // and a new row alone
    searchAgain(list);
    showSaved({{report_->lists[list].key.first(), saved}}, list);
}

bool ReportScreen::showSaved(const QList<std::pair<QByteArray, QString>>& key, int list)
{
    if (grid(list).goTo(key)) return true;
    if (!lists_[list].sent || lists_[list].isDue) return false; // it couldn't be read, or not yet
    tellThatItIsHidden(grid(list));
    return false;
}

bool ReportScreen::remove(int list)
{
    const Removal& removal = *report_->lists[list].remove;
    const QList<db::Row> rows = rowsWanted(Ticked, list, removal.nothing);
    if (rows.isEmpty()) return false;
    for (const db::Row& row : rows)
        if (removal.check && !removal.check(*this, row)) return false;
    const auto named = [&](QString text) {
        return grid::expand(text.replace("%count%", QString::number(rows.size())), rows.first());
    };
    if (!removal.question.isEmpty() && !agrees(named(removal.question))) return false;
    const bool goesOn = grid(list).currentRow().has_value();
    if (!write(removal.statement, Ticked, list, named(removal.failed))) return false;
    searchAgain(list);
    if (goesOn) grid(list).goOn();
    if (!removal.done.isEmpty()) ShowMsg(named(removal.done));
    return true;
}

QList<db::Row> ReportScreen::rowsMeant(Rows rows, int list) const
{
    const grid::Grid& grid = *lists_[list].grid;
    QList<db::Row> meant;
    if (rows == Ticked) meant = grid.model().tickedRows();
    if (rows == All)
        for (const db::Row& row : grid.model().rows())
            meant += row;
    else if (meant.isEmpty() && grid.currentRow())
        meant += *grid.currentRow();
    return meant;
}

QList<db::Row> ReportScreen::rowsWanted(Rows rows, int list, const QString& nothing) const
{
    const QList<db::Row> wanted = rowsMeant(rows, list);
    if (!wanted.isEmpty()) return wanted;
    while (list >= 0 && lists_[list].grid->lineCount() == 0) // for want of a row in the one that leads it?
        list = leaderOf(list);
    if (list >= 0 && !lists_[list].grid->currentRow())
        refuse("목록에서 먼저 선택해주십시오.", lists_[list].grid);
    else if (!nothing.isEmpty())
        ShowMsg(nothing);
    return {};
}

std::optional<db::Row> ReportScreen::rowWanted(int list, const QString& nothing) const
{
    const QList<db::Row> wanted = rowsWanted(Current, list, nothing);
    return wanted.isEmpty() ? std::nullopt : std::optional(wanted.first());
}

bool ReportScreen::write(const char* statement, Rows rows, int list, const QString& failed)
{
    const QList<db::Row> meant = rowsWanted(rows, list);
    if (meant.isEmpty() || !IsServerConnected()) return false;

    const bool isForAll = db::parameterNames(statement).contains("keys");
    const bool isCall = QByteArray(statement).trimmed().startsWith("call "); // counts no rows: it raises
    QStringList keys;
    if (isForAll)
        for (const db::Row& row : meant)
            keys += row.text(report_->lists[list].key.first());
    const auto hits = [&](const db::Row& row) {
        const auto ofRow = [&](const QByteArray& name) -> std::optional<db::Value> {
            if (name == "keys") return keys;
            if (!isForAll || meant.size() == 1)
                if (const auto field = fieldOf(name, list, row, grid(list).currentField())) return *field;
            return value(name, list);
        };
        return tenant().exec(statement, collectValues(statement, {ofRow})) > 0 || isCall;
    };
    bool isWritten = false;
    try {
        db::Transaction transaction(tenant());
        // In turn with the editors, so that a guard in the statement sees what they have saved.
        const db::Value owner =
            value("owner", list).value_or(IsStoreLogin() ? GetStoreIdx() : GetFranchiseIdx());
        lockOwner(owner.isNull() ? GetFranchiseIdx() : QString::fromUtf8(owner.text()));
        const QList<db::Row> turns = isForAll ? meant.first(1) : meant;
        const auto count = std::ranges::count_if(turns, hits);
        isWritten = rows == All ? count > 0 : count == turns.size();
        if (isWritten) transaction.commit();
    } catch (const db::Error& error) {
        ShowFailure(failed, error);
        return false;
    }
    if (rows == Ticked && isWritten && !grid(list).model().tickedRows().isEmpty()) grid(list).untick();
    refresh(list);
    // Among all rows there may well be none that needs the change.
    if (!isWritten && rows != All) ShowMsg(QString(failed).remove("%1").trimmed() + '\r' + rowOvertaken);
    return isWritten;
}

QList<office::Sheet> ReportScreen::sheetsOf(int list)
{
    const List& exported = report_->lists[list];
    if (lists_[list].isDue) load(list);
    // Captions alone say that a search has found nothing; without one they would say it too.
    if (!lists_[list].sent || (grid(list).lineCount() == 0 && !exported.excelWhenEmpty)) return {};
    return grid::sheetsOf(grid(list), expand(exported.sheet, list), expand(exported.heading, list));
}

QList<office::Sheet> ReportScreen::sheets()
{
    QList<office::Sheet> sheets;
    for (int i = 0; i < lists_.size(); ++i) {
        if (lists_[i].isDue) load(i); // it may lead one that has a sheet
        if (!report_->lists[i].sheet.isEmpty()) sheets += sheetsOf(i);
    }
    return sheets;
}

void ReportScreen::exportList(int list)
{
    const List& exported = report_->lists[list];
    if (!exported.excel.isEmpty())
        ExportWorkbookToExcel(expand(exported.excel, list), sheetsOf(list),
                              {.toReport = exported.excelToReport});
}
