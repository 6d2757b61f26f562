#include "ordering/orders/store_workbook.h"

#include "common/switches.h"
#include "ordering/orders/store_orders.h"
#include "screen/excel.h"
#include "screen/values.h"

using grid::Column, grid::Money, grid::Quantity, grid::Sum;

// Prices are no sums: they are left out when the rows come from several orders.
static constexpr auto statement = R"(
    with line as (
        select v.store_idx, l.jaje_code, sum(l.jaje_qty) as jaje_qty,
               sum(case l.unit_gubun when 'W' then l.jaje_qty / known_weight(m.release_weight) else l.unit_qty end)
                   as box_jaje_qty,
               sum(l.release_price) * (cardinality(:vouchers::text[]) = 1 or :sums_prices)::integer * :amounts as release_price,
               sum(l.money_sum) * :amounts as money_sum, sum(l.tax_sum) * :amounts as tax_sum,
               sum(l.total_sum) * :amounts as total_sum
        from unnest(:homes::text[], :vouchers::text[]) chosen (home, balju_idx)
        join erp_store_balju_all v using (home, balju_idx)
        join erp_store_balju_list_all l using (home, balju_idx)
        join ecm_jaje_master m on m.franchise_idx = :franchise and m.jaje_code = l.jaje_code
        group by v.store_idx, l.jaje_code)
    select l.*, s.store_cd, s.store_nm, m.barcode_no, m.jaje_name, m.standard_type, m.release_unit, m.weight_unit,
           (select min(jaje_l1_nm) from ecm_jaje_pi_1 where franchise_idx = :franchise and jaje_l1_cd = m.jaje_l1_cd)
               as jaje_l1_nm,
           (select jaje_l2_nm from ecm_jaje_pi_2 where franchise_idx = :franchise and jaje_l2_cd = m.jaje_l2_cd)
               as jaje_l2_nm,
           case m.tax_sw when '0' then '부가세별도' when '1' then '비과세' when '2' then '부가세포함' end as tax_sw
    from line l
    join directory.ecm_store_info s using (store_idx)
    join ecm_jaje_master m on m.franchise_idx = :franchise and m.jaje_code = l.jaje_code
    order by l.store_idx, m.jaje_l1_cd, m.jaje_l2_cd, m.jaje_name)";

static grid::Columns columnsOf(StoreWorkbook form)
{
    if (form == StoreWorkbook::Short)
        return {{"JAJE_NAME", "자재명"},
                {"JAJE_CODE", "자재코드"},
                {"BOX_JAJE_QTY", "단위수량", Quantity},
                {"RELEASE_PRICE", "단가", Money}};
    return {{"STORE_CD", "매장코드"},
            {"STORE_NM", "매장명"},
            {"JAJE_L1_NM", "대분류"},
            {"JAJE_L2_NM", "중분류"},
            {"JAJE_CODE", "자재코드"},
            {"BARCODE_NO", "바코드"},
            {"JAJE_NAME", "자재명"},
            {"STANDARD_TYPE", "규격"},
            {"BOX_JAJE_QTY", "단위수량", Quantity},
            {"RELEASE_UNIT", "단위"},
            {"JAJE_QTY", "낱개수량", Quantity},
            {"WEIGHT_UNIT", "낱개단위"},
            {"RELEASE_PRICE", "단가", Money},
            {"MONEY_SUM", "금액", Money, Sum},
            {"TAX_SUM", "부가세", Money, Sum},
            {"TOTAL_SUM", "합계", Money, Sum},
            {"TAX_SW", "과세구분"}};
}

void exportStoreWorkbook(ReportScreen& screen, StoreWorkbook form)
{
    auto chosen = ordering::chosenOrders(screen);
    if (!chosen) return;
    *chosen += {"sums_prices", form != StoreWorkbook::Shipped && SumsPricesOfVouchers()};
    LiveGrid grid;
    grid.setColumns(columnsOf(form));
    if (!grid.load(statement, collectValues(statement, {valuesOf(*chosen)}))) return;
    const QString day = QDate::currentDate().toString(Qt::ISODate);
    if (form == StoreWorkbook::Shipped && IsOneSheetWorkbookClient())
        ExportGridToExcel(day + "_매장수주목록", "Sheet", grid, true);
    else
        ExportDistinctToExcel(day + (form == StoreWorkbook::Short ? "_매장수주목록" : "_거래명세서"),
                              "store_idx", "store_nm", grid, true);
}
