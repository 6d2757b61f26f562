#include "ordering/shipments/words.h"

using namespace ordering::shipments;

// The materials on the left; on the right what each store got of the one clicked, returns taken off.
// `byStore` gathers the days of a store over a subtotal.
static Report salesOfMaterial(const char* name, const QString& title, bool byStore, const QString& workbook)
{
    const List materials{
        .name = "DBAdvGrid2",
        .title = "자재 목록",
        .columns = {{"JAJE_CODE", "자재코드", Centre.wide(60)},
                    {"JAJE_NAME", "자재명", Text.wide(110)},
                    {"STANDARD_TYPE", "규격", Text.wide(70)},
                    {"JAJE_L1_NM", "대분류", Text.wide(66)},
                    {"JAJE_L2_NM", "중분류", Text.wide(60)},
                    {"JAJE_L3_NM", "소분류", Text.wide(60)},
                    Column("JAJE_USE_YN", "사용여부", Centre.wide(60)).named({{"0", "사용"}}),
                    {"FRANCHISE_IDX", "프랜차이져", Centre}},
        .statement = R"(
            select jaje_code, jaje_name, standard_type, jaje_l1_nm, jaje_l2_nm, jaje_l3_nm, jaje_use_yn,
                   :franchise::text as franchise_idx
            from classed_materials(:franchise)
            where (center_code = :center or :center is null)
              and (jaje_l1_cd = :class_1 or :class_1 is null)
              and (jaje_l2_cd = :class_2 or :class_2 is null)
              and (jaje_l3_cd = :class_3 or :class_3 is null)
              and (jaje_use_yn = :use or :use is null)
              and (strpos(upper(jaje_name), upper(:material)) > 0 or :material is null)
            order by jaje_name, jaje_code)",
        .key = {"JAJE_CODE"},
        .filters = {quickSearch("JAJE_NAME")},
    };
    const List sales{
        .name = "AdvStringGrid8",
        .title = "거래처 목록",
        .filled = List::ByClick,
        .columns = {{"CHULGO_DATE", "일자", Centre.wide(84)},
                    {"BRAND_NM", "브랜드", Centre},
                    {"STORE_NM", "매장명", Centre},
                    {"BALJU_JAJE_QTY", "수량", grid::Quantity.wide(54), Sum},
                    {"WEIGHT_UNIT", "단위", Centre.wide(44)},
                    {"STANDARD_TYPE", "규격", Centre.wide(70)},
                    {"SALE_COST", "단가", Money.wide(60)},
                    {"BALJU_MONEY_SUM", "금액", Money, Sum},
                    {"BALJU_TAX_SUM", "부가세", Money.wide(60), Sum},
                    {"BALJU_TOTAL_SUM", "합계", Money, Sum},
                    {"JAJE_NAME", "자재명", Centre}},
        .statement = R"(
            select l.*, :subtotal::text as subtotal, b.brand_nm, s.store_nm, m.jaje_name, m.standard_type, m.weight_unit,
                   round(m.release_price1 / box_weight(m.release_weight), 6) as sale_cost
            from (select to_char(chulgo_date, :slot) as chulgo_date, store_idx, sum(jaje_qty) as balju_jaje_qty,
                         sum(money_sum) as balju_money_sum, sum(tax_sum) as balju_tax_sum, sum(total_sum) as balju_total_sum
                  from shipments(:franchise, :from, :to, :brand, :stores, :own_center, with_returns => true)
                  where jaje_code = :jaje_code and jaje_qty <> 0
                  group by 1, 2) l
            join directory.ecm_store_info s using (store_idx)
            join directory.ecm_brand b using (brand_idx)
            join ecm_jaje_master m on m.franchise_idx = :franchise and m.jaje_code = :jaje_code
            order by case when not :by_store then chulgo_date end, b.brand_nm, s.store_nm, store_idx, chulgo_date)",
        .breaks = byStore ? QList<grid::Break>{{"STORE_IDX", "%subtotal%"}} : QList<grid::Break>(),
        .totalLabel = "합 계",
        .excel = workbook,
        .sheet = "From_%from%_TO_%to%",
        .filters = {brandByLogin("매장"), shippingStore(), daysOrMonths("조회일자")},
        .actions = {searchList("BtnPurchSrch", 1), resetFilters()},
    };
    const auto listAllClasses = [](ReportScreen& screen) {
        screen.filters().find("class")->refill();
        screen.search();
    };
    return {
        .name = name,
        .title = title,
        .filters = {filter::materialClasses(), filter::textOnce("material", "OptionJajeNM", "자재명"),
                    filter::choice("use", "OptionUseYn", "사용여부",
                                   {{"", "전체"}, {"0", "사용"}, {"1", "사용안함"}}),
                    shippingCenter()},
        .lists = {materials, sales},
        .commands = {{Tool::Refresh, listAllClasses}, {Tool::Excel, exportDetails}},
        .given = {{"by_store", byStore}},
        .search = "자재조회",
        .searchButton = "btnMaterialSrch",
        .fillsAtOnce = true,
        .refusesStores = true,
    };
}

void ShowChulgojajaebyeolSalesForm()
{
    showReport(salesOfMaterial("TfmChulgojajaebyeolSales", "품목별 판매현황", false,
                               "품목별별판매현황(%jaje_name%)"));
}

void ShowChulgojajaebyeolPurchaseSalesForm()
{
    showReport(salesOfMaterial("TfmChulgojajaebyeolPurchaseSales", "품목별 거래처별 판매현황", true,
                               "품목별거래처별판매현황_From_%from%_TO_%to%"));
}
