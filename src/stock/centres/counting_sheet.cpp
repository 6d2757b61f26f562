#include "stock/centres/counting_sheet.h"

#include "screen/reports/save_button.h"
#include "subjects/counts.h"

namespace stock::centres {

Report countingReport(const CountingSheet& sheet)
{
    return {
        .name = sheet.name,
        .title = sheet.title,
        .filters = sheet.filters,
        .lists = {{.name = "DBAdvGrid1",
                   .title = "재고 목록",
                   .columns =
                       sheet.columns +
                       grid::Columns{{"late_qty", "현재고", sheet.quantity},
                                     grid::Column("silsa_qty", "실사재고", sheet.quantity).confirmable(),
                                     {"gap_qty", "조정값", sheet.quantity},
                                     {"mat_data_change_text", "수정", grid::Centre.wide(44)}},
                   .statement = R"(
                       select c.*, c.silsa_qty - c.late_qty as gap_qty,
                              case c.mat_data_change when 'Y' then '수정' end as mat_data_change_text
                       from :counted c
                       join stock_materials(:franchise, :supplier, :center, :class_1, :class_2, :class_3, :name, :barcode, null) m
                           using (jaje_code)
                       where c.group_idx = :work
                         and (m.jaje_use_yn = :use or :use is null or :own_store::text is not null and c.late_qty <> 0)
                         and ((c.late_qty <> 0) = (:has_stock = 'Y') or :has_stock is null)
                       order by c.jaje_name)",
                   .key = {"jaje_code"},
                   .edits = {{"silsa_qty", R"(
                       update :counted set silsa_qty = :value::numeric
                       where group_idx = :work and jaje_code = :jaje_code)"}},
                   .excel = sheet.excel,
                   .sheet = "%today%",
                   .excelToReport = true}},
        .actions = {saveButton({.name = "BtnSave",
                                .statement = sheet.book,
                                .question = "저장하시겠습니까?",
                                .remark = sheet.remark})},
        .check = mayCountOnDay,
        .given = {{"counted", db::Name(sheet.table)}, {"use", {}}, {"has_stock", {}}},
        .searchButton = "BtnSearch",
        .work = Work{.tables = {{sheet.table, "group_idx"}}, .fill = sheet.fill},
    };
}

MakeFilter countDay()
{
    return [](FilterBar& bar) {
        auto* day = new DayFilter(bar, "OptionStartDate", "실사일자", false);
        day->pickOnly(); // another day's sheet replaces what was counted
        return day;
    };
}

} // namespace stock::centres
