#pragma once
#include "screen/reports/report.h"

namespace stock::vouchers {

// Changes the lines of one kind of voucher, each change at once and only while the voucher is open. A
// quantity, unit or price is written only to the material and unit that the user saw.
//
// Their rows have the fields `voucher`, `line_idx`, `jaje_code`, `unit_gubun`, `release_weight` and, where
// there is a state, `jeonpyo_state`; for `material` also `center_code` and `priced_for`, the store whose
// prices count.
struct LineEditor {
    const char *vouchers, *key; // table and column; without a table nothing is held
    const char *lines, *lineKey;
    QString open = {};     // the state
    const char* follow;    // after each change, such as the sums of `:voucher`
    QString formType = {}; // of new lines, in a table that holds several kinds
    QString failure = "수정 작업에 실패하였습니다.";

    CellEdit quantity(bool isSigned) const;
    CellEdit unit() const;
    // Typed, unless it is picked.
    CellEdit price(const decltype(CellEdit::pick)& pick = {}) const;
    CellEdit material(const decltype(CellEdit::resolve)& find, bool mayAppend) const;

    // For a screen whose first list has the vouchers, with the field `voucher`, and the second their lines.
    Action removeLine(const char* button) const;
    struct Removal {
        QString state; // in which it may go
        QString refused, done, failed;
        bool goesByList = false; // before the question; else the state is read anew
    };
    std::function<void(ReportScreen&)> removeVoucher(const Removal& removal) const;

    CellEdit edit(const QByteArray& field, const char* write) const;
};

} // namespace stock::vouchers
