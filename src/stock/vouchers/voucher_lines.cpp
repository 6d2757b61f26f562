#include "stock/vouchers/voucher_lines.h"

#include "common/dm.h"
#include "common/ordering/vouchers.h"
#include "platform/ui/message.h"
#include "screen/stored.h"
#include "subjects/material_boxes.h"
#include "subjects/voucher_states.h"

namespace stock::vouchers {

static Voucher voucherOf(const LineEditor& editor, const db::Row& row)
{
    return {.table = editor.vouchers, .code = row.text("voucher"), .key = editor.key};
}

CellEdit LineEditor::edit(const QByteArray& field, const char* write) const
{
    CellEdit edit{.field = field,
                  .write = write,
                  .follow = follow,
                  .given = {{"key", db::Name(key)},
                            {"lines", db::Name(lines)},
                            {"line_key", db::Name(lineKey)},
                            {"line_type", formType}},
                  .failure = failure};
    if (!vouchers) return edit;
    edit.given += {"vouchers", db::Name(vouchers)};
    edit.when = [open = open](const db::Row& row) { return row.text("jeonpyo_state") == open; };
    edit.hold = [*this](const db::Row& row) { return moveVoucher(voucherOf(*this, row), open, open); };
    return edit;
}

CellEdit LineEditor::quantity(bool isSigned) const
{
    CellEdit cell = edit("unit_qty", R"(
        update :lines
        set unit_qty = :value::numeric, jaje_qty = weight_in(unit_gubun, :value::numeric, :release_weight),
            (money_sum, tax_sum, total_sum) = (select * from voucher_line_money(:value::numeric, release_price, tax_sw))
        where :key = :voucher and :line_key = :line_idx and jaje_code = :jaje_code and unit_gubun = :unit_gubun)");
    cell.isSigned = isSigned;
    return cell;
}

CellEdit LineEditor::unit() const
{
    CellEdit cell = edit("unit_gubun_text", R"(
        update :lines
        set unit_gubun = :value::text, unit_qty = quantity_in_unit(jaje_qty, :value::text, :release_weight),
            release_price = price_in_unit(release_price, unit_gubun, :value::text,
                                          weight_of_line(unit_gubun, unit_qty, jaje_qty, :release_weight))
        where :key = :voucher and :line_key = :line_idx and jaje_code = :jaje_code and unit_gubun = :unit_gubun)");
    cell.pick = pickUnit;
    return cell;
}

CellEdit LineEditor::price(const decltype(CellEdit::pick)& pick) const
{
    CellEdit cell = edit("release_price", R"(
        update :lines
        set release_price = :value::numeric,
            (money_sum, tax_sum, total_sum) = (select * from voucher_line_money(unit_qty, :value::numeric, tax_sw))
        where :key = :voucher and :line_key = :line_idx and jaje_code = :jaje_code and unit_gubun = :unit_gubun)");
    cell.pick = pick;
    return cell;
}

CellEdit LineEditor::material(const decltype(CellEdit::resolve)& find, bool mayAppend) const
{
    CellEdit cell = edit("jaje_name", R"(
        update :lines
        set (jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw, buy_price1, buy_price2, money_sum, tax_sum,
             total_sum) = (select * from first_line_of(:franchise, :value, :priced_for))
        where :key = :voucher and :line_key = :line_idx)");
    cell.resolve = [find](const db::Row& row, const QString& name) -> std::optional<QString> {
        const auto code = name.isEmpty() ? std::nullopt : find(row, name);
        return code == row.text("jaje_code") ? std::nullopt : code;
    };
    if (!mayAppend) return cell;
    cell.append = formType.isEmpty() ? R"(
        insert into :lines (:line_key, :key, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw,
                            buy_price1, buy_price2, money_sum, tax_sum, total_sum)
        select sql_get_seq('I', 'ERPSTOREBALJULIST', 5), :voucher, * from first_line_of(:franchise, :value, :priced_for)
        returning :line_key as line_idx)"
                                     : R"(
        insert into :lines (:line_key, :key, form_types, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw,
                            buy_price1, buy_price2, money_sum, tax_sum, total_sum)
        select sql_get_seq('I', 'ERPSTOREBALJULIST', 5), :voucher, :line_type, *
        from first_line_of(:franchise, :value, :priced_for)
        returning :line_key as line_idx)";
    return cell;
}

Action LineEditor::removeLine(const char* button) const
{
    CellEdit removal = edit({}, "delete from :lines where :key = :voucher and :line_key = :line_idx");
    removal.failure = "삭제에 실패하였습니다.";
    const auto isOpen = [removal](ReportScreen& screen) {
        const auto line = screen.grid(1).currentRow();
        return line && !line->isNull("line_idx") && removal.when(*line);
    };
    const auto remove = [removal](ReportScreen& screen) {
        auto& grid = screen.grid(1);
        if (agrees("삭제하시겠습니까?")) grid.write(grid.currentLine(), removal, {});
    };
    return {.name = button, .caption = "삭제", .run = remove, .enabled = isOpen};
}

std::function<void(ReportScreen&)> LineEditor::removeVoucher(const Removal& removal) const
{
    return [*this, removal](ReportScreen& screen) {
        const auto row = screen.rowWanted();
        if (!row || !IsServerConnected()) return;
        const Voucher voucher = voucherOf(*this, *row);
        const QString state = removal.goesByList ? row->text("jeonpyo_state") : readVoucherState(voucher);
        if (state != removal.state) {
            screen.refresh();
            return ShowMsg(state.isEmpty() ? voucherOvertaken : removal.refused);
        }
        if (!mayDeleteVoucher(voucher.code)) return;
        const bool isGone = inTransaction(removal.failed, [&] {
            if (!moveVoucher(voucher, removal.state, removal.state)) throw Refusal(removal.refused);
            for (const char* table : {vouchers, lines})
                tenant().exec(
                    "delete from :table where :key = :voucher",
                    {{"table", db::Name(table)}, {"key", db::Name(key)}, {"voucher", voucher.code}});
        });
        screen.refresh();
        if (!isGone) return;
        screen.grid().goOn();
        ShowMsg(removal.done);
    };
}

} // namespace stock::vouchers
