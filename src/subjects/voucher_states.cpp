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

QStringList chosen(const ReportScreen& screen, const char* field)
{
    QStringList values;
    for (const db::Row& row : screen.rowsWanted(ReportScreen::Ticked))
        values += row.text(field);
    return values;
}

void beginLines(ReportScreen& screen, const char* key, const QString& voucher)
{
    screen.search();
    if (screen.showSaved({{key, voucher}})) screen.grid(1).setFocus();
}

void listSaved(ReportScreen& screen, const char* key, const QString& voucher)
{
    if (voucher.isEmpty()) return;
    grid::Model& list = screen.grid().model();
    if (!list.isTicked(list.find({{key, voucher}}))) list.tickAll(false);
    screen.searchAgain();
    screen.showSaved({{key, voucher}});
}

bool mayDeleteVoucher(const QString& number)
{
    return agrees("전표번호(" + number + ")\r\r삭제하시겠습니까?");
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
    const QString seen = row.text(change.state);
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

static void followUp(const StateChange& change, const db::Row& row)
{
    try {
        if (change.after) change.after(row);
    } catch (const db::Error& error) { // the voucher has moved all the same
        qWarning("after %s: %s", change.name, error.what());
    }
}

// In one transaction; returns how many have moved.
static int move(const StateChange& change, const QList<db::Row>& rows)
{
    QList<Voucher> vouchers;
    QStringList from;
    for (const db::Row& row : rows) {
        vouchers += voucherOf(change, row);
        from += stateToLeave(change, row);
    }
    db::Transaction transaction(tenant());
    const QStringList moved = moveVouchers(vouchers, from, change.to, change.dated);
    if (moved.isEmpty()) return 0;
    if (change.with) tenant().exec(change.with, {{"moved", moved}});
    transaction.commit();
    for (const db::Row& row : rows)
        if (moved.contains(row.text(change.key))) followUp(change, row);
    return int(moved.size());
}

// Once: where the list still shows the vouchers, it tells by itself.
static void tellSuccess(ReportScreen& screen, const StateChange& change, const QList<db::Row>& moved,
                        const QString& text)
{
    const grid::Grid& list = screen.grid();
    const auto isGone = [&](const db::Row& row) { return list.model().find(list.keyOf(row)) < 0; };
    if (!text.isEmpty() || std::ranges::any_of(moved, isGone))
        ShowMsg(text.isEmpty() ? change.caption + " 작업이 완료되었습니다." : text);
}

static bool isAgreed(const StateChange& change, const QList<db::Row>& rows)
{
    const QString remark = change.remark ? change.remark(rows) : QString();
    return remark.isEmpty() ? agrees(change.texts.question) : insists(remark + change.texts.question);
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
    if ((change.checksFirst && isRefused()) || !isAgreed(change, {row}) || isRefused()) return;
    if (move(change, {row}) == 0) return refuse(voucherOvertaken);
    screen.searchAgain();
    tellSuccess(screen, change, {row}, change.texts.moved);
}

// Those moved before an error stay moved, and `moved` counts them. Those that have left the state are passed
// over.
static void moveEach(const StateChange& change, const QList<db::Row>& rows, int& moved)
{
    const qsizetype half = rows.size() / 2;
    if (change.check || half == 0) {
        for (const db::Row& row : rows)
            if (canMove(change, row) && objection(change, row).isEmpty()) moved += move(change, {row});
        return;
    }
    try {
        moved += move(change, rows);
    } catch (const db::ConnectionLost&) {
        throw;
    } catch (const db::Error&) { // one of them is refused
        moveEach(change, rows.first(half), moved);
        moveEach(change, rows.sliced(half), moved);
    }
}

static void moveTicked(ReportScreen& screen, const StateChange& change, const QList<db::Row>& rows)
{
    int moved = 0;
    try {
        moveEach(change, rows, moved);
    } catch (const db::Error& error) {
        ShowFailure("작업중 오류가 발생하였습니다.\r작업을 종료합니다.", error);
        if (moved == 0) return;
    }
    if (moved > 0) screen.grid().untick();
    screen.searchAgain();
    if (change.done.isEmpty()) return;
    ShowMsg(moved > 0 || change.texts.countsNone ? change.done.arg(moved) : change.texts.impossible);
}

static void moveTogether(ReportScreen& screen, const StateChange& change, QList<db::Row> rows)
{
    rows.removeIf([&](const db::Row& row) {
        return row.text(change.state) != stateToLeave(change, row) || !objection(change, row).isEmpty();
    });
    const int moved = move(change, rows);
    screen.grid().untick();
    screen.searchAgain();
    if (moved > 0)
        tellSuccess(screen, change, rows, {});
    else if (!rows.isEmpty())
        ShowMsg(voucherOvertaken);
}

Action changeState(const StateChange& described)
{
    StateChange change = described;
    if (change.texts.question.isEmpty()) change.texts.question = change.caption + " 작업을 하시겠습니까?";
    if (change.texts.impossible.isEmpty()) change.texts.impossible = change.caption + " 작업이 불가능합니다.";
    const auto run = [change](ReportScreen& screen) {
        QList<db::Row> ticked =
            change.ticksCurrent ? screen.rowsMeant(ReportScreen::Ticked) : screen.grid().model().tickedRows();
        const auto current = screen.grid().currentRow();
        if ((ticked.isEmpty() && !current) || !IsServerConnected()) return;
        // One Enter too many must not move the next voucher, or one that wasn't ticked.
        if (qobject_cast<QPushButton*>(screen.focusWidget())) screen.grid().setFocus();
        try {
            if (ticked.isEmpty()) return moveCurrent(screen, change, *current);
            if (change.allows) ticked.removeIf([&](const db::Row& row) { return !change.allows(row); });
            if (!isAgreed(change, ticked)) return;
            if (change.isAllOrNone)
                moveTogether(screen, change, ticked);
            else
                moveTicked(screen, change, ticked);
        } catch (const db::Error& error) {
            ShowFailure(change.texts.failed, error);
        }
    };
    const auto meansAny = [](ReportScreen& screen) {
        return screen.grid().currentRow() || !screen.grid().model().tickedRows().isEmpty();
    };
    return {change.name, change.caption, run, change.shortcut, {}, meansAny};
}
