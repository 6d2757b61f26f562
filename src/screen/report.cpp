/*
 * Fills the lists of a screen and keeps dependent ones in step. search() checks the conditions and
 * fills list 0; fill() stores the values of the statement in `sent_`, and refresh() runs it with
 * them. If the next list is filled by row, follow() takes the current row as its origin and fills
 * it in turn, and so on down the lists. The members that are lists run parallel, with one entry
 * for each list of the report.
 */
#include "screen/report.h"

#include "common/dm.h"
#include "platform/ui/message.h"
#include "screen/row_editor.h"
#include "screen/values.h"

#include <QLayout>

ReportScreen::ReportScreen(const Report& report, const std::optional<db::Row>& origin) : origin_(origin)
{
    become(report);
}

// Only direct children are deleted, as each takes its own children with it; a deeper search would
// delete those twice. The screen keeps a pointer to the report, which must therefore outlive its
// use here.
void ReportScreen::become(const Report& report)
{
    delete layout();
    qDeleteAll(findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly));
    report_ = &report;
    setWindowTitle(report.title);
    setTools(report.tools);
    build();
    if (report.fillsAtOnce) search();
}

// The nearest row wins: for list 2 first the row of list 1 that filled it, then the row of list 0
// that filled list 1, then `origin_`, the filters and the given values.
std::optional<db::Value> ReportScreen::value(const QByteArray& name, int list) const
{
    for (int i = list; i >= 0; --i)
        if (origins_[i] && origins_[i]->has(name)) return origins_[i]->text(name);
    if (origin_ && origin_->has(name)) return origin_->text(name);
    if (auto value = bars_[list]->value(name)) return value;
    for (const db::Param& param : report_->given)
        if (param.name == name) return param.value;
    return {};
}

QString ReportScreen::valueOf(const QByteArray& name) const
{
    const db::Value found = value(name, 0).value_or(db::Value());
    return found.isNull() ? QString() : QString::fromUtf8(found.text());
}

db::Params ReportScreen::parameters(const QByteArray& statement, int list) const
{
    return collectValues(statement, {[&](const QByteArray& name) { return value(name, list); }});
}

// Without `sent_` a later refresh() of these lists does nothing. `orders_` is kept, so the user's
// sorting outlasts a new search.
void ReportScreen::clearFrom(int list)
{
    for (int i = list; i < grids_.size(); ++i) {
        grids_[i]->clear();
        origins_[i].reset();
        sent_[i].reset();
    }
}

void ReportScreen::search()
{
    clearFrom(1);
    if (!bars_[0]->check() || (report_->check && !report_->check(*this)) || !IsServerConnected()) {
        clearFrom(0);
        return;
    }
    fill(0);
    emit searched();
}

void ReportScreen::fill(int list)
{
    try {
        // Stored before the statement runs, so that refresh() reads the same rows again even if a
        // filter has been changed since.
        sent_[list] = parameters(report_->lists[list].statement, list);
        refresh(list);
    } catch (const db::Error& error) {
        fail(list, error);
    }
    if (hasOwnBar(list)) bars_[list]->searched();
}

void ReportScreen::refresh(int list)
{
    if (!sent_[list] || !IsServerConnected()) return;
    const List& shown = report_->lists[list];
    QByteArray statement = shown.statement;
    if (shown.editor) statement.replace(":fields", fieldsOf(*shown.editor));
    db::Params params = *sent_[list];
    if (orders_[list]) {
        // With `sortedWithin` "GRP" and a click on `name` the order is grp, name: the groups stay
        // together.
        QList<db::Name> order{*orders_[list]};
        if (!shown.sortedWithin.isEmpty()) order.prepend(QString::fromUtf8(shown.sortedWithin.toLower()));
        statement = inOrder(statement, order, params);
    }
    if (!grids_[list]->load(statement, params)) clearFrom(list);
    if (list + 1 < grids_.size() && report_->lists[list + 1].filled == List::ByRow) follow(list + 1);
}

void ReportScreen::fail(int list, const db::Error& error)
{
    qWarning("%s: %s", report_->name, error.what());
    clearFrom(list);
    ShowMsg("데이터 조회에 실패하였습니다.");
}

void ReportScreen::follow(int list)
{
    clearFrom(list);
    // Must come after clearFrom(), which empties this entry too.
    origins_[list] = grids_[list - 1]->currentRow();
    if (origins_[list] && (!hasOwnBar(list) || bars_[list]->check()) && IsServerConnected()) fill(list);
}

QList<grid::Code> codesOf(const Choices& choices)
{
    QList<grid::Code> codes;
    for (const Choice& choice : choices)
        codes += {choice.code, choice.text};
    return codes;
}

Action resetFilters()
{
    return {"btnReset", "초기화", [](ReportScreen& screen) { screen.filters().reset(); }};
}
