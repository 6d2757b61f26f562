#include "subjects/store_workbook.h"

#include "screen/excel.h"
#include "screen/values.h"

using grid::Column, grid::Money, grid::Quantity, grid::Sum;

// Lines of one material may differ in unit and price: each weighs with its boxes.
static constexpr auto statement = R"(
    with line as (
        select v.store_idx, b.franchise_idx, l.jaje_code, sum(l.jaje_qty) as jaje_qty, known_sum(box.qty) as box_jaje_qty,
               case when :sums_prices then sum(l.release_price)
                    when cardinality(:chosen::text[]) > 1 then 0
                    else trim_scale(round(coalesce(sum(box.price * box.qty) / nullif(sum(box.qty), 0), avg(box.price)), 2))
               end * :amounts as release_price,
               sum(l.money_sum) * :amounts as money_sum, sum(l.tax_sum) * :amounts as tax_sum,
               sum(l.total_sum) * :amounts as total_sum
        from unnest(:homes::text[], :chosen::text[]) chosen (home, balju_idx)
        join :vouchers v using (home, balju_idx)
        join :lines l using (home, balju_idx)
        join directory.ecm_store_info s using (store_idx)
        join directory.ecm_brand b using (brand_idx)
        join ecm_jaje_master_all m on m.franchise_idx = b.franchise_idx and m.jaje_code = l.jaje_code
        cross join lateral (
            select boxes_in(l.unit_gubun, l.unit_qty, l.jaje_qty, m.release_weight),
                   box_price(l.release_price, l.unit_gubun, m.release_weight)
        ) box (qty, price)
        group by v.store_idx, b.franchise_idx, l.jaje_code)
    select l.*, s.store_cd, s.store_nm, m.barcode_no, m.jaje_name, m.standard_type, m.release_unit, m.weight_unit,
           (select min(jaje_l1_nm) from ecm_jaje_pi_1_all where franchise_idx = l.franchise_idx and jaje_l1_cd = m.jaje_l1_cd)
               as jaje_l1_nm,
           (select min(jaje_l2_nm) from ecm_jaje_pi_2_all where franchise_idx = l.franchise_idx and jaje_l2_cd = m.jaje_l2_cd)
               as jaje_l2_nm,
           case m.tax_sw when '0' then '부가세별도' when '1' then '비과세' when '2' then '부가세포함' end as tax_sw
    from line l
    join directory.ecm_store_info s using (store_idx)
    join ecm_jaje_master_all m using (franchise_idx, jaje_code)
    order by l.store_idx, m.jaje_l1_cd, m.jaje_l2_cd, m.jaje_name)";

static grid::Columns columnsOf(StoreWorkbook::Layout layout)
{
    if (layout == StoreWorkbook::Short)
        return {{"JAJE_NAME", "자재명"},
                {"JAJE_CODE", "자재코드"},
                {"BOX_JAJE_QTY", "단위수량", Quantity},
                {"RELEASE_PRICE", "단가", Money}};
    const bool isOfOrders = layout == StoreWorkbook::Orders;
    grid::Columns columns{{"STORE_NM", "매장명"},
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
                          {"RELEASE_PRICE", "단가", isOfOrders ? Money : Money.places(2)},
                          {"MONEY_SUM", "금액", Money, Sum},
                          {"TAX_SUM", "부가세", Money, Sum},
                          {"TOTAL_SUM", "합계", Money, Sum}};
    if (isOfOrders) {
        columns.prepend(Column("STORE_CD", "매장코드"));
        columns.append(Column("TAX_SW", "과세구분"));
    }
    return columns;
}

void exportStoreWorkbook(ReportScreen& screen, const StoreWorkbook& workbook)
{
    QStringList homes, chosen;
    for (const db::Row& row : screen.rowsWanted(ReportScreen::Ticked)) {
        homes += row.text("home");
        chosen += row.text("balju_idx");
    }
    if (chosen.isEmpty()) return;
    const db::Params asked{{"homes", homes},
                           {"chosen", chosen},
                           {"vouchers", db::Name(workbook.vouchers + "_all")},
                           {"lines", db::Name(workbook.vouchers + "_list_all")},
                           {"sums_prices", workbook.sumsPrices}};
    LiveGrid grid;
    grid.setColumns(columnsOf(workbook.layout));
    if (!grid.load(statement, collectValues(statement, {valuesOf(asked)}))) return;
    const QString name = QDate::currentDate().toString(Qt::ISODate) + '_' + workbook.name;
    if (workbook.isOneSheet)
        ExportGridToExcel(name, "Sheet", grid);
    else
        ExportDistinctToExcel(name, "store_idx", "store_nm", grid);
}
