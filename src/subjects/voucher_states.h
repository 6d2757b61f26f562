#pragma once
#include "common/ordering/vouchers.h"
#include "screen/reports/report.h"

// How the states of vouchers read in a grid: each on a colour of its own, the same in every list.
QList<grid::Code> stateLabels(const Choices& states);

// A field of the ticked vouchers, or else of the current one.
QStringList chosen(const ReportScreen& screen, const char* field);

// Lists a voucher that has just been made and puts the focus into its lines, the second list; or says that
// the filters hide it.
void beginLines(ReportScreen& screen, const char* key, const QString& voucher);
// Lists a voucher that was saved, if any was. Ticks outlast the correction of one of them; after any other
// save the next button means that voucher alone.
void listSaved(ReportScreen& screen, const char* key, const QString& voucher);

// Asks before a whole voucher is deleted: the keyboard may have been on one of its lines.
bool mayDeleteVoucher(const QString& number);

// Said to the slower of two users.
inline constexpr auto voucherOvertaken =
    "상태가 변경되어 작업이 완료하지 못하였습니다.\r새로 고침을 시도후 확인해주십시오.";

// For editors that save all lines of a voucher anew: it differs once somebody has saved or moved that one,
// and in a transaction stays as it is until the end.
QString readVoucherVersion(const Voucher& voucher);
inline constexpr auto voucherChanged =
    "다른 사용자가 전표를 변경하였습니다.\r화면을 닫고 다시 시도해주십시오.";

// A button that moves the ticked vouchers, or else the current one, from one state to the next. The rows need
// the field of the voucher's key and, where members of a franchise group are listed, `home`.
struct StateChange {
    const char* name; // of the button
    QString caption;
    const char* table;
    QString from, to;
    QString done;           // said after ticked ones, with their number for %1
    QStringList dated = {}; // columns that take the time of the change
    const char* key = "jeonpyo_code";
    const char *state = nullptr, *changer = nullptr; // other columns than the usual: see `Voucher`
    QStringList alsoFrom = {};                       // further states, which the row shows in that column
    QKeySequence shortcut = {};
    bool isAllOrNone = false;  // ticked ones move in one transaction, without `done`; needs `state`
    bool ticksCurrent = false; // the current voucher is treated like a ticked one

    struct Texts {
        QString question = {};   // else the caption and " 작업을 하시겠습니까?"
        QString impossible = {}; // else the caption and " 작업이 불가능합니다."
        QString moved = {};      // after the current one
        QString failed = "작업에 실패하였습니다.";
        bool countsNone = false; // `done` is also said with 0
    } texts = {};

    // Ticked vouchers that one of these two refuses are passed over.
    std::function<bool(const db::Row&)> allows = {}; // by kind and the like, before the question
    std::function<QString(const db::Row&)> check =
        {};                     // after it; returns what speaks against the move, or ""
    bool checksFirst = false;   // of the current voucher, `check` is also asked before the question
    const char* with = nullptr; // a statement over the keys of those `:moved`, in their transaction
    std::function<void(const db::Row&)> after = {}; // each move that is committed
    // What the user should know of them stands before the question, and Enter then moves none.
    std::function<QString(const QList<db::Row>&)> remark = {};
};
Action changeState(const StateChange& change);
