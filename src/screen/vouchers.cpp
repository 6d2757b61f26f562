#include "screen/vouchers.h"

#include "common/dm.h"
#include "common/vouchers.h"
#include "platform/ui/message.h"

QList<grid::Code> stateLabels(const Choices& states)
{
    static const QHash<QString, QColor> colours{
        {"N", "#8a949e"}, {"Y", "#c07d1c"}, {"A", "#2a629b"}, {"B", "#6a4c9c"}, {"C", "#2e7d4f"}};
    QList<grid::Code> labels;
    for (const Choice& state : states)
        labels += grid::Code{state.code, state.text, colours.value(state.code, "#8a949e")};
    return labels;
}

static Voucher voucherOf(const StateChange& change, const db::Row& row)
{
    return {.table = change.table,
            .code = row.text(change.key),
            .home = row.has("home") ? row.text("home") : QString(),
            .key = change.key};
}

static void moveCurrent(ReportScreen& screen, const StateChange& change, const Voucher& voucher)
{
    if (readVoucherState(voucher) != change.from) {
        ShowMsg(change.caption + " 작업이 불가능합니다.");
    } else if (ShowMsg(change.caption + " 작업을 하시겠습니까?", 2) == 1) {
        if (moveVoucher(voucher, change.from, change.to, change.dated))
            screen.search();
        else
            ShowMsg("상태가 변경되어 작업이 완료하지 못하였습니다.\r새로 고침을 시도후 확인해주십시오.");
    }
}

// Each voucher is a step of its own: those moved before an error stay moved. Those that have left the state
// are passed over.
static void moveTicked(ReportScreen& screen, const StateChange& change, const QList<db::Row>& rows)
{
    if (ShowMsg(change.caption + " 작업을 하시겠습니까?", 2) != 1) return;
    int moved = 0;
    try {
        for (const db::Row& row : rows)
            moved += moveVoucher(voucherOf(change, row), change.from, change.to, change.dated);
    } catch (const db::Error& error) {
        ShowFailure("작업중 오류가 발생하였습니다.\r작업을 종료합니다.", error);
        if (moved == 0) return;
    }
    if (moved == 0) return void(ShowMsg(change.caption + " 작업이 불가능합니다."));
    screen.search();
    ShowMsg(change.done.arg(moved));
}

Action changeState(const StateChange& change)
{
    return {change.name, change.caption, [change](ReportScreen& screen) {
                const QList<db::Row> ticked = screen.grid().model().tickedRows();
                const auto current = screen.grid().currentRow();
                if ((ticked.isEmpty() && !current) || !IsServerConnected()) return;
                try {
                    if (ticked.isEmpty())
                        moveCurrent(screen, change, voucherOf(change, *current));
                    else
                        moveTicked(screen, change, ticked);
                } catch (const db::Error& error) {
                    ShowFailure("작업에 실패하였습니다.", error);
                }
            }};
}
