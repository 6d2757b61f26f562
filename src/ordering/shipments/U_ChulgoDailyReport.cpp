#include "ordering/shipments/words.h"

using namespace ordering::shipments;

// What was sold of each material per day or month, returns taken off: to the store of the row that leads the
// list
// (`:store_idx`), else to those of the filters.
static List dailySales()
{
    return {
        .name = "AdvStringGrid8",
        .columns =
            {{"CHULGO_DATE", "날자", Centre.wide(84)},
             Column("JAJE_L1_NM", "대분류", Centre.wide(76)).oncePerGroup("JAJE_L1_NM"),
             Column("JAJE_L2_NM", "중분류", Centre.wide(76)).oncePerGroup(),
             {"JAJE_NAME", "품명", Centre.wide(120)},
             {"STANDARD_TYPE", "규격", Centre},
             {"WEIGHT_UNIT", "단위", Centre.wide(50)},
             {"SALE_QTY", "수량", GetQtyDisplayFormat(), Sum},
             {"SALE_COST", "단가", Money},
             {"SALE_MONEY", "공급가액", Money, Sum},
             {"SALE_TAX", "부가세", Money, Sum},
             {"SALE_TOTAL", "합계금액", Money, Sum},
             Column("TAX_SW", "과세구분", Centre.wide(64)).named({{"0", "과세"}, {"1", "비과세"}}, "부가세")},
        .statement = R"(
            select l.*, :subtotal::text as subtotal, m.jaje_l1_nm, m.jaje_l2_nm, m.jaje_name, m.standard_type,
                   m.weight_unit, m.tax_sw,
                   round(case when :price_paid then sale_money / coalesce(nullif(sale_qty, 0), 1)
                              else m.release_price1 / m.box_weight end, 6) as sale_cost
            from (select to_char(chulgo_date, :slot) as chulgo_date, jaje_code, sum(jaje_qty) as sale_qty,
                         sum(money_sum) as sale_money, sum(tax_sum) as sale_tax, sum(total_sum) as sale_total
                  from shipments(:franchise, :from, :to, :brand,
                                 case when :store_idx::text is null then :named_stores::text[] else array[:store_idx::text] end,
                                 :center, :class_1, :class_2, :class_3, :material, :taxes, with_returns => true)
                  where jaje_qty <> 0
                  group by 1, 2) l
            join classed_materials(:franchise, coalesce(:brand_idx, :brand)) m using (jaje_code)
            where m.is_classed
            order by chulgo_date, jaje_code)",
        .breaks = {{"CHULGO_DATE", "%subtotal%"}, {"JAJE_L1_NM", ""}, {"JAJE_L2_NM", ""}},
        .totalLabel = "합  계",
    };
}

void ShowChulgoDailyReportForm()
{
    List sales = dailySales();
    sales.excel = "판매%gubun%(%period%)";
    sales.sheet = "%period%";
    showReport({
        .name = "TfmChulgoDailyReport",
        .title = "판매일보 / 월보",
        .filters = {brandByLogin(), shippingStore(), shippingCenter(), twoClasses(), taxKind(),
                    materialName(), daysOrMonths("검색 날자", {"일보", "월보"})},
        .lists = {sales},
        .actions = {resetFilters()},
        .given = {{"store_idx", ""}, {"brand_idx", ""}, {"class_3", ""}, {"price_paid", false}},
    });
}

void ShowChulgoReportForStoreForm()
{
    const List stores{
        .name = "DBAdvGrid1",
        .title = "가맹점명",
        .columns = {{"STORE_NM", "매장명", Text.wide(190)}},
        .statement = R"(
            select s.store_idx, s.store_nm, s.brand_idx
            from directory.ecm_store_info s join directory.edm_store_erp e on e.erp_store_idx = s.store_idx
            where s.store_idx = any(:stores) and e.erp_order_enable_yn = :may_order
            order by s.store_nm, s.store_idx)",
        .key = {"STORE_IDX"},
        .filters = {quickSearch("STORE_NM")},
    };
    List sales = dailySales();
    sales.title = "자재명 관리 목록";
    sales.filled = List::ByClick;
    sales.excel = "거래처별판매현황(%store_nm%)";
    sales.sheet = "From_%from%_TO_%to%";
    sales.filters = {filter::materialClasses(), materialName("OptionJajeNM", "자재명"), shippingCenter(),
                     daysOrMonths("검색 날자"),
                     filter::flag("price_paid", "OptionDanga", "단가 = 공급가 / 수량", true)};
    sales.actions = {searchList("bsSkinButton1", 1, "상품조회"),
                     {"btnReset", "초기화", [](ReportScreen& screen) {
                          screen.filters().reset();
                          screen.search();
                      }}};
    showReport({
        .name = "TfmChulgoReportForStore",
        .title = "거래처별 판매현황",
        .filters = QList{brandByLogin(), filter::store({.servesOnce = true, .alwaysLimited = true})} +
                   storeStanding(),
        .lists = {stores, sales},
        .commands = {{Tool::Excel, exportDetails}},
        .given = {{"taxes", ""}},
        .search = "가맹점선택",
        .fillsAtOnce = true,
        .refusesStores = true,
        .searchedBy = {"brand", "open", "may_order"},
    });
}
