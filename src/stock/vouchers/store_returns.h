#pragma once
#include "screen/reports/report.h"
#include "subjects/launchers.h"

namespace stock::vouchers {

// What a store sends back and what it throws away differ only by this.
struct ReturnKind {
    StatementKind kind;
    QString name; // "반품", "폐기"
    const char *vouchers, *lines;

    bool isReturn() const { return kind == StatementKind::Return; }
    Choices states() const { return {{"N", name + "준비중"}, {"Y", name + "등록"}, {"A", name + "확정"}}; }
    // The views that also know the members of a group, as `:all_vouchers` and `:all_lines`.
    db::Params views() const
    {
        return {{"all_vouchers", db::Name(QString(vouchers) + "_all")},
                {"all_lines", db::Name(QString(lines) + "_all")}};
    }
};

// Workbooks of the ticked vouchers, or else the current one.
void ExportStatementWorkbook(ReportScreen& screen, const ReturnKind& kind); // a sheet for each store
void exportAllLines(ReportScreen& screen, const ReturnKind& kind);
void exportEachVoucher(ReportScreen& screen, const ReturnKind& kind);
void exportBySupplier(ReportScreen& screen, const ReturnKind& kind);

} // namespace stock::vouchers
