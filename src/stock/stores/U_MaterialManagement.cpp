#include "common/dm.h"
#include "common/options.h"
#include "platform/ui/message.h"
#include "screen/filters/filters.h"
#include "screen/reports/report_windows.h"
#include "screen/reports/save_button.h"
#include "stock/stores/barcode_import.h"
#include "stock/stores/screens.h"
#include "stock/stores/words.h"
#include "subjects/counts.h"

using namespace stock::stores;

namespace {

constexpr auto fillSheet = R"(
    insert into erp_material_temp
        (group_idx, store_idx, mat_in_cd, mat_in_name, mat_in_standard, mat_in_purchase_unit, mat_in_purchase_money,
         mat_in_class_l1_cd, mat_in_class_m1_cd, mat_in_class_s1_cd, mat_in_use_yn, mat_in_barcode, mat_quamtity,
         mat_buffer, mat_data_change, user_set_date)
    select :work, store_idx, mat_in_cd, mat_in_name, mat_in_standard, mat_in_purchase_unit, mat_in_purchase_money,
           mat_in_class_l1_cd, mat_in_class_m1_cd, mat_in_class_s1_cd, mat_in_use_yn, mat_in_barcode,
           coalesce(late_qty, 0), coalesce(late_qty, 0), 'N', :day::date
    from find_store_materials(:store, supplier => :supplier)
    left join stock_on('own', :store, :day::date, :day::date) on jaje_code = mat_in_cd)";

void SaveStockTaking(ReportScreen& screen)
{
    const bool isSearched = screen.grid().model().rows().columns() > 0; // also one that lists nothing
    if (!isSearched) return ShowMsg("조회를 먼저 해야 합니다.");
    if (!agrees(askedOfDay(screen, "저장하시겠습니까?"))) return;
    const db::Params sheet{{"work", screen.work().key()}};
    int moved = 0;
    if (!inTransaction("저장에 실패하였습니다.", [&] {
            tenant().exec("select lock_owner(min(store_idx)) from erp_material_temp where group_idx = :work",
                          sheet);
            screen.grid().requireShown();
            moved = tenant()
                        .value("select count(*) from store_counts(:work) where stock <> shown", sheet)
                        .toInt();
            tenant().exec("call erp_material_management_silsa(:work)", sheet);
        }))
        return;
    screen.work().expire();
    screen.search();
    if (moved > 0)
        ShowMsg(
            QString("조회 후에 재고가 변경된 자재가 %1건 있습니다.\r변경된 재고를 기준으로 저장하였습니다.")
                .arg(moved));
}

Report stockCorrectionHistory()
{
    const grid::Format quantity = GetQtyDisplayFormat();
    return {.name = "TfmMaterialHistory",
            .title = "재고 수정 내역",
            .filters = {filter::period({.label = "등록일자", .firstDay = -2}),
                        filter::choice("work_word", "EditDivision", "작업구분",
                                       wordChoices({"자재입고", "자재삭제", "자재수정", "반품입고",
                                                    "반품삭제", "반품수정", "미입고등록", "실사재고"}))},
            .lists = {{.name = "DBAdvGrid1",
                       .columns = {{"mat_in_name", "자재명", Text.wide(200)},
                                   {"mana_division", "작업구분", Centre},
                                   {"mana_date", "등록일자", grid::Moment},
                                   {"mana_now_quamtity", "현재고", quantity},
                                   {"mana_due_quamtity", "실사재고", quantity},
                                   {"mana_rev_quamtity", "조정값", quantity}},
                       .statement = R"(
                           select h.*, m.mat_in_name from erp_material_management h
                           left join erp_material_input m on (m.store_idx, m.mat_in_cd) = (h.store_idx, h.mana_mat_cd)
                           where h.store_idx = :store_idx and mana_mat_cd = :mat_in_cd and (mana_division = :work_word or :work_word is null)
                             and mana_date >= :from::date and mana_date < :to::date + 1
                           order by mana_cd desc)"}},
            .searchButton = "BtnSearch",
            .fillsAtOnce = true};
}

void OpenStockCorrectionHistory(ReportScreen& screen)
{
    if (screen.valueOf("store").isEmpty()) return ShowMsg("매장을 선택해주십시오.");
    if (const auto row = screen.rowWanted()) ReportDialog(stockCorrectionHistory(), &screen, row).exec();
}

void takeCountsFromWorkbook(ReportScreen& screen)
{
    const db::Rows& listed = screen.grid().model().rows(); // all of one store
    if (!listed.isEmpty() && importCounts(listed.first().text("store_idx"), screen.work().key()))
        screen.refresh();
}

} // namespace

void ShowMaterialManagementForm()
{
    const grid::Format quantity = GetQtyDisplayFormat();
    grid::Columns columns{{"mat_in_name", "자재명"},
                          {"mat_in_barcode", "바코드", Centre},
                          {"mat_in_standard", "규격", Code},
                          {"pimaster_unit_gb_name", "단위", Code},
                          {"mat_in_purchase_money", "원가", Amount},
                          {"mat_quamtity", "현재고", quantity},
                          Column("mat_buffer", "실사재고", quantity).confirmable(),
                          {"gap", "조정값", quantity},
                          Column("mat_data_change", "수정", Code).named({{"Y", "수정"}}, " ")};
    for (int i = 1; i <= 10; ++i)
        columns += Column("history_" + QByteArray::number(i), QString("이력%1").arg(i), Text.wide(240));
    showReport(Report{
        .name = "TfmMaterialManagement",
        .title = "실사재고 등록",
        .filters = storeFilters("매장을 먼저 선택해주십시오.") +
                   QList<MakeFilter>{filter::emptying(filter::day(false, {"EditStDateSh"})),
                                     materialClassFilter(Sorted::ByName), useFilter("EditMatUseYN", "Y"),
                                     filter::text("barcode", "EditBCD_Search", "바코드", {.limit = 13}),
                                     filter::text("name", "EditMatNMSh", "자재명", {.limit = 40}),
                                     filter::storeSupplier(true)},
        .lists = {{.name = "DBAdvGrid1",
                   .columns = columns,
                   .statement = R"(
                       select t.*, m.pimaster_unit_gb_name, t.mat_buffer - t.mat_quamtity as gap,
                              h[1] as history_1, h[2] as history_2, h[3] as history_3, h[4] as history_4, h[5] as history_5,
                              h[6] as history_6, h[7] as history_7, h[8] as history_8, h[9] as history_9, h[10] as history_10
                       from erp_material_temp t
                       join find_store_materials(:store, :class_1, :class_2, :class_3, :use, :barcode, :name, :supplier) m
                           using (store_idx, mat_in_cd)
                       cross join lateral (select array(
                           select concat(to_char(mana_date, 'YYYY-MM-DD '), mana_division, ' FROM ', to_char(mana_now_quamtity, :digits),
                                         ' TO ', to_char(mana_due_quamtity, :digits))
                           from erp_material_management where store_idx = t.store_idx and mana_mat_cd = t.mat_in_cd
                           order by mana_date desc, mana_cd desc limit 10)) history (h)
                       where t.group_idx = :work and t.user_set_date = :day::date and m.pimaster_unit_gb_name is not null
                       order by t.mat_in_name)",
                   .key = {"mat_in_cd"},
                   .edits = {{.field = "mat_buffer",
                              .write = "update erp_material_temp set mat_buffer = coalesce(:value::numeric, "
                                       "0) where group_idx = :work and mat_in_cd = :mat_in_cd",
                              .isZeroWhenEmptied = true}},
                   .frozen = 1,
                   .excel = "실사재고_%store%(%today%)",
                   .sheet = "%store%_%today%",
                   .excelToReport = true}},
        .actions = {{"BtnSave", "저장", SaveStockTaking},
                    {"BtnHistory", "HISTORY", OpenStockCorrectionHistory},
                    {"BtnExcelIn", "엑셀 IN", takeCountsFromWorkbook}},
        .check = mayCountOnDay,
        .given = {{"digits", QStringList{"FM999,999,990", "FM999,999,990.0", "FM999,999,990.00"}.value(
                                 quantity.fewestPlaces)}},
        .searchButton = "BtnSearch",
        .work = Work{
            .tables = {{"erp_material_temp", "group_idx"}}, .fill = fillSheet, .isMadeForEachSearch = true}});
}
