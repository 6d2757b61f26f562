#include "ordering/shipments/words.h"

using namespace ordering::shipments;

namespace {

QList<MakeFilter> filters(const char* nameObject, const MakeFilter& mode)
{
    return {brandByLogin("매장"),
            shippingStore(),
            filter::period({.label = "출고일자"}),
            twoClasses(),
            materialName(nameObject),
            taxedOrNot(),
            shippingCenter(),
            filter::car(),
            filter::inCharge(),
            mode};
}

const Columns material{{"JAJE_L1_NM", "대분류", Centre},
                       {"JAJE_L2_NM", "중분류", Centre},
                       {"JAJE_NAME", "품명", Centre.wide(130)}};
const Columns packing{{"STANDARD_TYPE", "규격", Centre}, {"RELEASE_UNIT", "단위", Centre.wide(50)}};
const Columns earnings{
    {"TOTAL_SUM", "매출액", Money, Sum}, {"PROFIT", "매출이익", Money, Sum}, {"PROFIT_RATE", "이익률", Rate}};
const Column store("STORE_NM", "매장명", Centre.wide(110));

Columns storeColumns(ReportScreen& screen)
{
    const bool withDays = screen.valueOf("by_day") == "t" || !screen.valueOf("material").isEmpty();
    return (withDays ? Columns{{"CHULGO_DATE", "날짜", grid::Day}} : Columns()) + Columns{store} + material +
           Columns{{"JAJE_CODE", "자재코드", Centre.wide(64)}} + packing +
           Columns{{"BOX_JAJE_QTY", "수량", GetQtyDisplayFormat(), Sum},
                   Column("BUY_PRICE1", "매입단가", Price).summedAs(Money),
                   {"BUY_SUM", "매입가", Money, Sum}} +
           earnings;
}

Columns centerColumns(ReportScreen& screen)
{
    const bool centerFirst = screen.valueOf("center_first") == "true";
    const Column center("CENTER_NAME", "센터", Centre.wide(104));
    return (centerFirst ? Columns{center, store} : Columns{store, center}) + material + packing +
           Columns{{"BOX_JAJE_QTY", "수량", GetQtyDisplayFormat(), Sum},
                   {"BUY_PRICE1", "매입단가", Money, Sum},
                   {"BUY_SUM", "매입가", Money, Sum},
                   {"MONEY_SUM", "공급가", Money, Sum},
                   {"TAX_SUM", "부가세", Money, Sum}} +
           earnings;
}

} // namespace

// The materials of each store at their plain cost; day by day on request, or when a material is named.
void ShowJajePurchaseChulgoTotalForm()
{
    showReport({
        .name = "TfmJajePurchaseChulgoTotal",
        .title = "거래처 별 자재 집계",
        .filters = filters("editJajeName", filter::flag("by_day", "OptionBox", "옵션")),
        .lists = {{
            .name = "AdvStringGrid8",
            .columnsFor = storeColumns,
            .statement = R"(
                select day as chulgo_date, store_idx, s.store_nm, m.jaje_l1_nm, m.jaje_l2_nm, m.jaje_name, jaje_code,
                       m.standard_type, m.release_unit, round(boxes, 6) as box_jaje_qty,
                       round(case when day is null then cost / boxes else average_price end, 6) as buy_price1,
                       round(cost, 6) as buy_sum, total_sum, round(total_sum - cost, 6) as profit,
                       round(profit_rate(total_sum, cost), 6) as profit_rate
                from (select store_idx, jaje_code, case when :by_day or :material::text is not null then chulgo_date end as day,
                             sum(box_qty) as boxes, coalesce(sum(cost), 0) as cost, avg(buy_price1) as average_price,
                             sum(total_sum) as total_sum
                      from shipments(:franchise, :from, :to, :brand, :stores, :center, :class_1, :class_2,
                                     material => :material, taxes => :taxes)
                      group by 1, 2, 3 having sum(box_qty) <> 0) l
                join directory.ecm_store_info s using (store_idx)
                join classed_materials(:franchise, :brand) m using (jaje_code)
                order by s.store_nm, store_idx, day, m.jaje_l1_cd, m.jaje_l2_cd, m.jaje_name, jaje_code)",
            .breaks = {{"STORE_IDX", "합 계"}},
            .totalLabel = "총 합 계",
            .excel = "거래처별자재집계(%period%)",
            .sheet = "%period%",
        }},
        .check = hasBrand,
    });
}

// The same by store and the material's own centre, in either order, and at the cost with VAT.
void ShowJajePurchaseChulgoTotal2Form()
{
    showReport({
        .name = "TfmJajePurchaseChulgoTotal2",
        .title = "매장 - 센터 별 집계",
        .filters =
            filters("editJajeName1", filter::choice("center_first", "OptionFormType", "",
                                                    {{"false", "매장 별 센터"}, {"true", "센터 별 매장"}})),
        .lists = {{
            .name = "AdvStringGrid8",
            .columnsFor = centerColumns,
            .statement = R"(
                select case when :center_first then c.center_code else store_idx end as outer_key,
                       case when :center_first then store_idx else c.center_code end as inner_key,
                       s.store_nm, c.center_name, m.jaje_l1_nm, m.jaje_l2_nm, m.jaje_name, m.standard_type,
                       m.release_unit, round(boxes, 6) as box_jaje_qty,
                       coalesce(round(cost / nullif(boxes, 0), 6), 0) as buy_price1, round(cost, 6) as buy_sum,
                       money_sum, tax_sum, total_sum, round(total_sum - cost, 6) as profit,
                       round(profit_rate(total_sum, cost), 6) as profit_rate
                from (select store_idx, jaje_code, coalesce(sum(box_qty), 0) as boxes,
                             coalesce(sum(cost_with_vat), 0) as cost, sum(money_sum) as money_sum,
                             sum(tax_sum) as tax_sum, sum(total_sum) as total_sum
                      from shipments(:franchise, :from, :to, :brand, :stores, :center, :class_1, :class_2,
                                     material => :material, taxes => :taxes)
                      group by 1, 2) l
                join directory.ecm_store_info s using (store_idx)
                join classed_materials(:franchise, :brand) m using (jaje_code)
                left join ecm_controlcenter c on c.franchise_idx = :franchise and c.center_code = m.center_code
                order by case when :center_first then c.center_name else s.store_nm end, outer_key,
                         case when :center_first then s.store_nm else c.center_name end, inner_key,
                         m.jaje_l1_cd, m.jaje_l2_cd, m.jaje_name, jaje_code)",
            .breaks = {{"OUTER_KEY", "합 계"}, {"INNER_KEY"}},
            .totalLabel = "총 합 계",
            .excel = "거래처별자재집계(%period%)",
            .sheet = "%period%",
        }},
        .check = hasBrand,
    });
}
