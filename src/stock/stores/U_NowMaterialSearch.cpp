#include "common/login.h"
#include "common/options.h"
#include "common/switches.h"
#include "screen/filters/filters.h"
#include "stock/stores/screens.h"
#include "stock/stores/words.h"
#include "subjects/info_popups.h"

using namespace stock::stores;

static void showHistory(ReportScreen& screen)
{
    if (const auto row = screen.rowWanted())
        ShowMaterialDaySumHistory(GetStoreIdx(), row->text("mat_in_cd"), row->text("mat_in_name"));
}

static bool hasHistory(ReportScreen&)
{
    return HasMaterialHistory();
}

void ShowNowMaterialSearchForm()
{
    const grid::Format quantity = GetQtyDisplayFormat();
    showReport(Report{
        .name = "TfmNowMaterialSearch",
        .title = "현재고조회",
        .filters = storeFilters() +
                   QList<MakeFilter>{filter::storeSupplier(true), filter::day(false, {"EditStDateSh"}),
                                     useFilter("EditMatUseYN", "Y"), materialClassFilter(Sorted::LargeByCode),
                                     filter::text("barcode", "EditBCD_Search", "바코드", {.limit = 13}),
                                     filter::text("name", "EditMatNMSh", "자재명", {.limit = 40})},
        .lists = {{.name = "DBAdvGrid1",
                   .columns = {{"mat_in_name", "자재명", Centre.wide(200)},
                               {"mat_in_standard", "규격", Centre},
                               {"pimaster_unit_gb_name", "단위", Centre},
                               {"mat_in_propriety_stock", "적정재고", quantity},
                               Column("mat_quamtity", "재고수량", quantity).summedAs(Money),
                               Column("purchasemoney", "재고금액(매입가)", Amount.wide(120)).summedAs(Money),
                               Column("salemoney", "재고금액(판매가)", Amount.wide(120)).summedAs(Money)},
                   .statement = R"(
                       select mat_in_cd, mat_in_name, mat_in_standard, pimaster_unit_gb_name, mat_in_propriety_stock, late_qty as mat_quamtity,
                              coalesce(mat_in_purchase_money * late_qty, 0) as purchasemoney, coalesce(mat_in_sale_money * late_qty, 0) as salemoney
                       from find_store_materials(:store, :class_1, :class_2, :class_3, :use, :barcode, supplier => :supplier) m
                       left join stock_on('own', :store, :day::date, :day::date) on jaje_code = mat_in_cd
                       where pimaster_unit_gb_name is not null and mat_in_name like concat('%', :name::text, '%') escape ''
                         and (not :only_goods or exists (
                                  select from pi_master g where (g.store_idx, g.prod_cd, g.virtual, g.inv_yn) = (m.store_idx, m.prodcd, 'N', 'Y')))
                       order by mat_in_name)",
                   .key = {"mat_in_cd"},
                   .excel = "현재고_%store%(%today%)",
                   .sheet = "%store%_%today%",
                   .excelToReport = true}},
        .actions = {{.name = "BtnHistory", .caption = "이력조회", .run = showHistory, .shown = hasHistory}},
        .given = {{"only_goods", ListsOnlyStockOfGoods()}},
        .searchButton = "BtnSearch"});
}
