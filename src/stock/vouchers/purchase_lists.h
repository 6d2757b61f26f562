#pragma once
#include "stock/vouchers/U_PurchaseOrderDetail.h"
#include "stock/vouchers/voucher_lines.h"
#include "stock/vouchers/words.h"
#include "subjects/voucher_states.h"

// What the lists of purchase vouchers have in common.
namespace stock::vouchers {

// `:state`, supplier and centre, two periods (`:first_from` …, `:second_from` …) and `:sort`.
struct PurchaseFilters {
    QString stateLabel = "전표상태";
    Choices states;
    QString state = {}; // at first
    QString firstPeriod = "등록 일자", secondPeriod = "확정 일자";
    bool secondOnly = false; // else the first is ticked
    Choices sorts;           // by fields
};
QList<MakeFilter> filtersOf(const PurchaseFilters& filters);
void sortByCaptions(ReportScreen& screen); // `onOpen` of a report with these filters

// The rows that a confirmation moves; see `StateChange`.
struct Confirmed {
    const char *table, *key, *state;
    const char* changer = nullptr;
    QStringList dated = {};
};

// "반품확정(F3)" and "반품취소(F4)", or what they are called for `name`.
struct Confirmation {
    QString name, confirm, cancel; // the last two are captions
    QString from, to;
    QString counted = name; // " 건이 " and this, before "확정되었습니다."
    bool hasKeys = true, reportsSuccess = true;
    Confirmed rows = {"erp_purchase_order", "purchase_order_idx", "jeonpyo_state", "upd_id", {"upd_date"}};
    std::function<QString(const QList<db::Row>&)> remark = {}, cancelRemark = {}; // before the questions
};
QList<Action> actionsOf(const Confirmation& confirmation);
// `text` with the number of the `:vouchers` that a statement counts; "" for none.
QString remarkOn(const QList<db::Row>& rows, const QByteArray& count, const QString& text);

// Vouchers over their lines.
struct PurchaseScreen {
    const char* name;
    PurchaseForm form;
    PurchaseFilters filters;
    const char *firstDay = "reg_date", *secondDay = "balju_date"; // what the periods ask about
    grid::Column firstDate = {"reg_date", "등록일∇", grid::Moment}, lastDate;
    QList<Action> actions;
    bool isTyped = true;  // quantities and, but for receipts, materials
    bool isPicked = true; // units and prices
};
Report reportOf(const PurchaseScreen& screen);
Action newVoucher(PurchaseForm form);

// The show routine: only for head office and its centres.
void showForFranchise(const std::function<Report()>& describe);

// A workbook named after today and `name`.
void exportRows(const QString& name, const grid::Columns& columns, const QByteArray& statement,
                const db::Params& given);

} // namespace stock::vouchers
