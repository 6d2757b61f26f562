#include "ordering/shipments/words.h"

using namespace ordering::shipments;

// The profit on each material, returns taken off. Where more came back than was shipped, the rate turns its
// sign.
void ShowJajeTypeProfitForm()
{
    const auto exportSheets = [](ReportScreen& screen) {
        const QList<office::Sheet> sheets = screen.sheets();
        if (!sheets.isEmpty())
            ExportWorkbookToExcel(screen.expand("품목별이익현황(%period%)"), sheets, {.opens = false});
    };
    showReport({
        .name = "TfmJajeTypeProfit",
        .title = "품목별 이익현황",
        .filters = {brandByLogin(), shippingCenter(), twoClasses(), taxKind(), materialName(),
                    filter::period({.label = "기    간"})},
        .lists = {{
            .name = "DBAdvGrid1",
            .columns = {{"JAJE_L1_NM", "대분류", Text.wide(90)},
                        {"JAJE_L2_NM", "중분류", Text.wide(90)},
                        {"JAJE_NAME", "품명"},
                        {"STANDARD_TYPE", "규격"},
                        {"WEIGHT_UNIT", "단위", Centre.wide(60)},
                        {"SALE_QTY", "수량", GetQtyDisplayFormat(), Sum},
                        {"BUY_PRICE", "매입단가", Money, Sum},
                        {"BUY_COST", "매입총액", Money, Sum},
                        {"SALE_SUM", "판매총액", Money, Sum},
                        {"PROFIT", "매출총이익", Money, Sum},
                        {"NEW_PROFIT_RATE", "이익율(%)", Rate}},
            .statement = R"(
                select m.jaje_l1_nm, m.jaje_l2_nm, m.jaje_name, m.standard_type, m.weight_unit, sale_qty,
                       round(m.buy_price1 / m.box_weight, 6) as buy_price, buy_cost, sale_sum, sale_sum - buy_cost as profit,
                       sign(sale_qty) * case sale_sum when 0 then -100 else round(profit_rate(sale_sum, buy_cost), 6) end
                           as new_profit_rate
                from (select jaje_code, sum(jaje_qty) as sale_qty, sum(total_sum) as sale_sum,
                             round(sum(coalesce(cost, l.buy_price1 * jaje_qty / box_weight(m.release_weight), 0)), 6) as buy_cost
                      from shipments(:franchise, :from, :to, :brand, null, :center, :class_1, :class_2,
                                     material => :material, taxes => :taxes, with_returns => true) l
                      join ecm_jaje_master m using (franchise_idx, jaje_code)
                      where jaje_qty <> 0 and (store_idx = :own_store or :own_store is null)
                      group by jaje_code having sum(jaje_qty) <> 0) l
                join classed_materials(:franchise, :brand) m using (jaje_code)
                where m.is_classed
                order by m.jaje_l1_cd, m.jaje_l2_cd, jaje_code)",
            .totalLabel = "총 합 계",
            .sheet = "%today%",
        }},
        .actions = {resetFilters()},
        .commands = {{Tool::Excel, exportSheets}},
    });
}
