#include "ordering/shipments/words.h"

#include "common/franchise_group.h"
#include "common/login.h"
#include "common/switches.h"

using namespace ordering::shipments;

// Orders of every state by material, within its classes. The brand chooses classes, not stores.
// Quantity and price are those of the chosen unit, whichever a line was ordered in.
void ShowJajePITypeOrderTotalForm()
{
    const Choices states{{"", "선택하세요"},  {"N", "주문중"}, {"Y", "주문완료"},
                         {"A", "배송준비중"}, {"B", "배송중"}, {"C", "입고완료"}};
    const bool ofMembers = IsGroupMasterLogin();
    showReport({
        .name = "TfmJajePITypeOrderTotal",
        .title = "자재 분류별 주문 집계",
        .filters = {filter::member(), filter::memberLink(), filter::brand(filter::BrandFirst::Choose),
                    shippingStore(), filter::period({.label = "출고일자"}),
                    filter::ownCenter({.label = "물류센터", .first = IsStoreLogin() ? "" : "선택하세요"}),
                    filter::materialClasses({.levels = 2, .first = "선택하세요", .inUseOnly = true}),
                    materialName("editJajeName", "자재명"),
                    filter::choice("state", "optionJeonpyoState", "전표상태", states), orderUnit()},
        .lists = {{
            .name = "AdvStringGrid8",
            .columns = {{"JAJE_L1_NM", "대분류", Centre.wide(130)},
                        {"JAJE_L2_NM", "중분류", Centre.wide(130)},
                        {"JAJE_NAME", "자재명", Centre.wide(140)},
                        {"STANDARD_TYPE", "규격", Centre.wide(145)},
                        {"RELEASE_UNIT", "단위", Centre},
                        {"RELEASE_PRICE", "출고단가", Money.wide(90)},
                        {"JAJE_QTY", "수량", GetQtyDisplayFormat(), Sum},
                        {"MONEY_SUM", "금액", Money.wide(90), Sum},
                        {"TAX_SUM", "부가세", Money.wide(90), Sum},
                        {"TOTAL_SUM", "합계", Money.wide(90), Sum}},
            .statement = R"(
                select l.*, m.jaje_l1_cd, m.jaje_l1_nm, m.jaje_l2_nm, m.jaje_name, m.standard_type,
                       case when :in_boxes then m.release_unit else m.weight_unit end as release_unit
                from (select jaje_code,
                             round(min(release_price * case when (unit_gubun = 'R') = :in_boxes then 1
                                                            else unit_qty / nullif(case when :in_boxes then box_qty else jaje_qty end, 0)
                                                       end), 6) as release_price,
                             round(sum(case when :in_boxes then coalesce(box_qty, unit_qty) else jaje_qty end), 6) as jaje_qty,
                             sum(money_sum) as money_sum, sum(tax_sum) as tax_sum, sum(total_sum) as total_sum
                      from shipment_line
                      where not is_return and chulgo_date between :from and :to
                        and case when :of_members then franchise_idx = any(:members) and is_groups('jaje_code', jaje_code)
                                      and (is_groups('center_code', :own_center) or :own_center is null)
                                 else brand_idx = any(:own_brands) end
                        and (brand_idx = :brand or :brand is null or not :brand_stores)
                        and (store_idx = any(:named_stores) or :named_stores is null)
                        and (center_code = :center or :center is null)
                        and (jeonpyo_state = :state or :state is null)
                      group by jaje_code) l
                join classed_materials(:franchise, case when :own_store::text is null then :brand end) m using (jaje_code)
                where m.is_classed
                  and (m.jaje_l1_cd = :class_1 or :class_1 is null)
                  and (m.jaje_l2_cd = :class_2 or :class_2 is null)
                  and (strpos(m.jaje_name, :material) > 0 or :material is null)
                order by m.jaje_l1_cd, m.jaje_l2_cd, jaje_code)",
            .breaks = {{"JAJE_L1_CD", "합 계"}},
            .totalLabel = "총 합 계",
            .excel = "자재분류별주문집계(%period%)",
            .sheet = "%period%",
            .excelWhenEmpty = true,
        }},
        .actions = {resetFilters()},
        .given = {{"of_members", ofMembers},
                  {"own_brands", ownBrands()},
                  {"brand_stores", LimitsClassTotalsToBrandStores() && !ofMembers}},
    });
}
