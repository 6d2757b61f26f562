#include "ordering/shipments/words.h"

#include "common/switches.h"

using namespace ordering::shipments;

static Columns columns(ReportScreen& screen)
{
    const bool showsCost = screen.valueOf("hides_cost") != "t";
    const Columns cost{{"BUY_PRICE1", "매입단가", Money}, {"BUY_SUM", "매입가", Money, Sum}};
    return Columns{{"JAJE_L1_NM", "대분류", Text.wide(90)},
                   {"JAJE_L2_NM", "중분류", Text.wide(90)},
                   {"JAJE_CODE", "자재코드", Centre},
                   {"JAJE_NAME", "품명"},
                   {"STANDARD_TYPE", "규격"},
                   {"RELEASE_UNIT", "단위", Centre.wide(60)},
                   {"BOX_JAJE_QTY", "수량", GetQtyDisplayFormat()}} +
           (showsCost ? cost : Columns()) +
           Columns{{"TOTAL_SUM", "매출액", Money, Sum},
                   {"PROFIT", "매출이익", Money, Sum},
                   {"PROFIT_RATE", "이익율", Rate}};
}

static Filter* costSwitch(FilterBar& bar)
{
    auto* hides = new FlagFilter(bar, "hides_cost", "OptionBuyInfoView", "매입단가 / 매입가 감추기");
    QObject::connect(hides, &Filter::changed, hides, [hides] { ReportScreen::of(*hides).showColumns(); });
    return hides;
}

// Boxes, cost with VAT and profit of each material that a brand's stores got.
void ShowJajeTypeChulgoTotalForm()
{
    showReport({
        .name = "TfmJajeTypeChulgoTotal",
        .title = "자재 별 집계",
        .filters = {brandByLogin(), filter::period({.label = "출고일자"}), twoClasses(), materialName(),
                    taxedOrNot(), shippingCenter(), filter::region(), filter::tradeArea(), filter::car()},
        .lists = {{
            .name = "DBAdvGrid1",
            .columnsFor = columns,
            .statement = R"(
                select m.jaje_l1_nm, m.jaje_l2_nm, jaje_code, m.jaje_name, m.standard_type, m.release_unit,
                       boxes as box_jaje_qty, coalesce(round(cost / nullif(boxes, 0), 6), 0) as buy_price1,
                       round(cost, 6) as buy_sum, total_sum, round(total_sum - cost, 6) as profit,
                       round(profit_rate(total_sum, cost), 6) as profit_rate
                from (select jaje_code, round(coalesce(sum(box_qty), 0), 6) as boxes,
                             coalesce(sum(cost_with_vat), 0) as cost, sum(total_sum) as total_sum
                      from shipments(:franchise, :from, :to, :brand, null, :center, :class_1, :class_2,
                                     material => :material, taxes => :taxes) l
                      left join directory.edm_store_erp e on e.erp_store_idx = l.store_idx
                      where (l.store_idx = :own_store or :own_store is null)
                        and (e.erp_zone_idx = :region or :region is null)
                        and (e.erp_sanggun_idx = :trade_area or :trade_area is null)
                        and (e.baesongcar_cd = :car or :car is null)
                      group by jaje_code) l
                join classed_materials(:franchise, :brand) m using (jaje_code)
                order by case when :by_name then m.jaje_name end, m.jaje_l1_cd, m.jaje_l2_cd, m.jaje_name, jaje_code)",
            .excel = "자재별집계_(%from%_%to%)",
            .sheet = "%from%_%to%",
            .excelToReport = true,
            .filters = {costSwitch},
        }},
        .check = [](ReportScreen& screen) { return !screen.valueOf("brand").isEmpty(); },
        .given = {{"by_name", SortsShippedMaterialsByName()}},
    });
}
