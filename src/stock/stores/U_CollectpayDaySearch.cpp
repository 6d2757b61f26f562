#include "common/options.h"
#include "screen/filters/filters.h"
#include "stock/stores/screens.h"
#include "stock/stores/words.h"

using namespace stock::stores;

void ShowCollectpayDaySearchForm()
{
    const grid::Format quantity = GetQtyDisplayFormat().wide(60);
    showReport(Report{
        .name = "TfmCollectpayDaySearch",
        .title = "상품수불일보",
        .filters = storeFilters() +
                   QList<MakeFilter>{lastWeek("검색기간"), materialClassFilter(Sorted::ByName),
                                     useFilter("EditMatUseYN", "Y"),
                                     filter::text("barcode", "EditBCD_Search", "바코드", {.limit = 13}),
                                     filter::text("name", "EditMatNMSh", "자재명", {.limit = 40})},
        .lists = {{.name = "DBAdvGrid1",
                   .columns = {{"mat_in_name", "자재명", Centre},
                               {"mat_in_standard", "규격", Code},
                               {"pimaster_unit_gb_name", "단위", Code},
                               {"late_qty", "전일재고", quantity},
                               {"ipgo_qty", "입고수량", quantity},
                               {"ipgo_sum", "입고금액", Amount},
                               {"sale_qty", "판매수량", quantity},
                               {"sale_sum", "판매금액", Amount},
                               {"return_qty", "반품수량", quantity},
                               {"return_sum", "반품금액", Amount},
                               {"recalc_qty", "조정수량", quantity},
                               {"recalc_sum", "조정금액", Amount},
                               {"last_qty", "현재고", quantity},
                               {"last_sum", "현재고금액", Amount}},
                   .statement = R"(
                       select t.*, m.mat_in_name, m.mat_in_standard, m.pimaster_unit_gb_name
                       from erp_material_collectpay_temp t
                       join find_store_materials(:store, :class_1, :class_2, :class_3, :use, :barcode, :name) m using (store_idx, mat_in_cd)
                       where t.group_idx = :work and m.pimaster_unit_gb_name is not null order by m.mat_in_name)",
                   .key = {"mat_in_cd"},
                   .frozen = 1,
                   .excel = "상품수불일보_%store%(%today%)",
                   .sheet = "%store%_%today%",
                   .excelToReport = true}},
        .searchButton = "BtnSearch",
        .work = Work{.tables = {{"erp_material_collectpay_temp", "group_idx"}},
                     .fill = "call insert_erpmatcollectpaytemp(:work, :store, :from, :to)",
                     .isMadeForEachSearch = true}});
}
