#include "subjects/voucher_states.h"

#include "common/dm.h"
#include "platform/ui/message.h"

#include <QPushButton>

QList<grid::Code> stateLabels(const Choices& states)
{
    static const QHash<QString, QColor> colours{
        {"N", "#8a949e"}, {"Y", "#c07d1c"}, {"A", "#2a629b"}, {"B", "#6a4c9c"}, {"C", "#2e7d4f"}};
    QList<grid::Code> labels;
    for (const Choice& state : states)
        labels += grid::Code{state.code, state.text, colours.value(state.code, "#8a949e")};
    return labels;
}

QString readVoucherVersion(const Voucher& voucher)
{
    return tenant().value(
        "select xmin::text from :vouchers where :key = :code for update",
        {{"vouchers", db::Name(voucher.table)}, {"key", db::Name(voucher.key)}, {"code", voucher.code}});
}

void beginLines(ReportScreen& screen, const char* key, const QString& voucher)
{
    screen.search();
    if (screen.showSaved({{key, voucher}})) screen.grid(1).setFocus();
}

bool mayDeleteVoucher(const QString& number)
{
    return ShowMsg("전표번호(" + number + ")\r\r삭제하시겠습니까?", 2) == 1;
}

static Voucher voucherOf(const StateChange& change, const db::Row& row)
{
    return {.table = change.table,
            .code = row.text(change.key),
            .home = row.has("home") ? row.text("home") : QString(),
            .key = change.key,
            .state = change.state,
            .changer = change.changer};
}

static QString stateToLeave(const StateChange& change, const db::Row& row)
{
    if (change.alsoFrom.isEmpty()) return change.from;
    const QString seen = row.text(change.state ? change.state : "jeonpyo_state");
    return change.alsoFrom.contains(seen) ? seen : change.from;
}

static bool canMove(const StateChange& change, const db::Row& row)
{
    return (!change.allows || change.allows(row)) &&
           readVoucherState(voucherOf(change, row)) == stateToLeave(change, row);
}

static QString objection(const StateChange& change, const db::Row& row)
{
    return change.check ? change.check(row) : QString();
}

static bool write(const StateChange& change, const db::Row& row)
{
    const auto ofRow = [&](const QByteArray& name) -> std::optional<db::Value> {
        if (row.has(name)) return row.text(name);
        return {};
    };
    if (!moveVoucher(voucherOf(change, row), stateToLeave(change, row), change.to, change.dated))
        return false;
    if (change.with) tenant().exec(change.with, collectValues(change.with, {ofRow}));
    return true;
}

static void followUp(const StateChange& change, const db::Row& row)
{
    try {
        if (change.after) change.after(row);
    } catch (const db::Error& error) { // the voucher has moved all the same
        qWarning("after %s: %s", change.name, error.what());
    }
}

static bool move(const StateChange& change, const db::Row& row)
{
    db::Transaction transaction(tenant());
    if (!write(change, row)) return false;
    transaction.commit();
    followUp(change, row);
    return true;
}

static void moveCurrent(ReportScreen& screen, const StateChange& change, const db::Row& row)
{
    const auto refuse = [&](const QString& text) {
        screen.refresh(); // somebody else may have moved it
        ShowMsg(text);
    };
    if (!canMove(change, row)) return refuse(change.texts.impossible);
    const auto isRefused = [&] {
        const QString text = objection(change, row);
        if (!text.isEmpty()) ShowMsg(text);
        return !text.isEmpty();
    };
    if ((change.checksFirst && isRefused()) || ShowMsg(change.texts.question, 2) != 1 || isRefused()) return;
    if (!move(change, row)) return refuse(voucherOvertaken);
    screen.search();
    if (!change.texts.moved.isEmpty()) ShowMsg(change.texts.moved);
}

// Each voucher is a step of its own: those moved before an error stay moved. Those that have left the state
// are passed over.
static void moveTicked(ReportScreen& screen, const StateChange& change, const QList<db::Row>& rows)
{
    if (ShowMsg(change.texts.question, 2) != 1) return;
    int moved = 0;
    try {
        for (const db::Row& row : rows)
            moved += canMove(change, row) && objection(change, row).isEmpty() && move(change, row);
    } catch (const db::Error& error) {
        ShowFailure("작업중 오류가 발생하였습니다.\r작업을 종료합니다.", error);
        if (moved == 0) return;
    }
    moved > 0 ? screen.search() : screen.refresh();
    if (change.done.isEmpty()) return;
    ShowMsg(moved > 0 || change.texts.countsNone ? change.done.arg(moved) : change.texts.impossible);
}

static void moveTogether(ReportScreen& screen, const StateChange& change, QList<db::Row> rows)
{
    if (ShowMsg(change.texts.question, 2) != 1) return;
    rows.removeIf([&](const db::Row& row) {
        return (change.allows && !change.allows(row)) || !objection(change, row).isEmpty();
    });
    QStringList keys;
    for (const db::Row& row : rows)
        keys += row.text(change.key);
    db::Transaction transaction(tenant());
    // All of them before the first takes the stock's lock.
    tenant().exec("select from :vouchers where :key = any(:keys) order by :key for update",
                  {{"vouchers", db::Name(change.table)}, {"key", db::Name(change.key)}, {"keys", keys}});
    QList<db::Row> moved;
    for (const db::Row& row : rows)
        if (write(change, row)) moved += row;
    transaction.commit();
    for (const db::Row& row : moved)
        followUp(change, row);
    screen.search();
    if (moved.size() < rows.size() && !change.texts.overtaken.isEmpty()) ShowMsg(change.texts.overtaken);
    if (!change.done.isEmpty()) ShowMsg(change.done.arg(moved.size()));
}

Action changeState(const StateChange& described)
{
    StateChange change = described;
    if (change.texts.question.isEmpty()) change.texts.question = change.caption + " 작업을 하시겠습니까?";
    if (change.texts.impossible.isEmpty()) change.texts.impossible = change.caption + " 작업이 불가능합니다.";
    const auto run = [change](ReportScreen& screen) {
        const QList<db::Row> ticked =
            change.ticksCurrent ? screen.rowsMeant(ReportScreen::Ticked) : screen.grid().model().tickedRows();
        const auto current = screen.grid().currentRow();
        if ((ticked.isEmpty() && !current) || !IsServerConnected()) return;
        // One Enter too many must not move the next voucher, or one that wasn't ticked.
        if (qobject_cast<QPushButton*>(screen.focusWidget())) screen.grid().setFocus();
        try {
            if (ticked.isEmpty())
                moveCurrent(screen, change, *current);
            else if (change.isAllOrNone)
                moveTogether(screen, change, ticked);
            else
                moveTicked(screen, change, ticked);
        } catch (const db::Error& error) {
            ShowFailure(change.texts.failed, error);
        }
    };
    return {change.name, change.caption, run, change.shortcut};
}
