#include "ordering/shipments/words.h"

using namespace ordering::shipments;

// Shipped less returned, behind the columns that say of whom or what.
static List ranking(const Columns& names, const char* statement, const QString& workbook)
{
    return {
        .name = "DBAdvGrid2",
        .columns = names + Columns{{"BALJU_JAJE_QTY", "수량", Money, Sum},
                                   {"BALJU_MONEY_SUM", "공급가액", Money, Sum},
                                   {"BALJU_TAX_SUM", "부가세", Money, Sum},
                                   {"BALJU_TOTAL_SUM", "합계", Money, Sum}},
        .statement = statement,
        .totalLabel = "합 계",
        .excel = workbook,
        .sheet = "%from%_%to%",
        .excelToReport = true,
    };
}

static QList<MakeFilter> materialsAndDays(const QString& label)
{
    return {filter::materialClasses(), materialName("OptionJajeNM", "자재명"), shippingCenter(),
            filter::period({.label = label})};
}

void ShowChulgoReportForStoreRankForm()
{
    const char* statement = R"(
        select l.*, b.brand_nm, s.store_nm
        from (select store_idx, sum(jaje_qty) as balju_jaje_qty, sum(money_sum) as balju_money_sum,
                     sum(tax_sum) as balju_tax_sum, sum(total_sum) as balju_total_sum
              from shipments(:franchise, :from, :to, :brand, :stores, :center, :class_1, :class_2, :class_3, :material,
                             with_returns => true)
              join ecm_jaje_master using (franchise_idx, jaje_code)
              group by store_idx) l
        join directory.ecm_store_info s using (store_idx)
        join directory.ecm_brand b using (brand_idx)
        join directory.edm_store_erp e on e.erp_store_idx = store_idx
        where e.erp_order_enable_yn = :may_order
        order by balju_total_sum desc, s.store_nm, store_idx)";
    showReport({
        .name = "TfmChulgoReportForStoreRank",
        .title = "거래처별 판매현황 순위",
        .filters = QList{brandByLogin(), shippingStore()} + storeStanding() + materialsAndDays("검색 날자"),
        .lists = {ranking(
            {{"STORE_IDX", "매장코드", Centre}, {"BRAND_NM", "브랜드명"}, {"STORE_NM", "매장명"}}, statement,
            "거래처별판매현황순위_%from%_%to%")},
        .actions = {{"btnReset", "초기화",
                     [](ReportScreen& screen) {
                         screen.filters().reset();
                         screen.search();
                     }}},
        .searchButton = "bsSkinButton1",
        .fillsAtOnce = true,
        .refusesStores = true,
    });
}

void ShowChulgoJajebyeolRankForm()
{
    const char* statement = R"(
        select l.*, m.jaje_name, m.standard_type, m.weight_unit
        from (select jaje_code, sum(jaje_qty) as balju_jaje_qty, sum(money_sum) as balju_money_sum,
                     sum(tax_sum) as balju_tax_sum, sum(total_sum) as balju_total_sum
              from shipments(:franchise, :from, :to, null, null, :center, :class_1, :class_2, :class_3, :material,
                             with_returns => true)
              where jaje_qty <> 0 and brand_idx = any(:own_brands)
              group by jaje_code) l
        join ecm_jaje_master m on m.franchise_idx = :franchise and m.jaje_code = l.jaje_code
        order by balju_money_sum desc, l.jaje_code)";
    showReport({
        .name = "TfmChulgoJajebyeolRank",
        .title = "품목별 판매 현황 순위",
        .filters = materialsAndDays("조회일자"),
        .lists = {ranking({{"JAJE_CODE", "자재코드", Centre},
                           {"JAJE_NAME", "자재명"},
                           {"STANDARD_TYPE", "규격"},
                           {"WEIGHT_UNIT", "단위", Centre}},
                          statement, "품목별판매현황순위_FROM_%from%_TO_%to%")},
        .given = {{"own_brands", ownBrands()}},
        .searchButton = "BtnSearch",
        .fillsAtOnce = true,
        .refusesStores = true,
    });
}
