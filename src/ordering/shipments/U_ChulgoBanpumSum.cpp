#include "ordering/shipments/words.h"

using namespace ordering::shipments;

// What each store got of a material, what it gave back, and the rest, in boxes. The price is the store's of
// today.
void ShowChulgoBanpumSumForm()
{
    const grid::Format number = GetQtyDisplayFormat();
    Columns columns{Column("STORE_NM", "매장명", Text.wide(110)).oncePerGroup("STORE_IDX"),
                    Column("JAJE_L1_NM", "대분류", Text.wide(76)).oncePerGroup(),
                    {"JAJE_NAME", "자재명"},
                    {"JAJE_CODE", "자재코드", Centre.wide(62)},
                    {"RELEASE_UNIT", "단위", Centre.wide(50)},
                    {"STANDARD_TYPE", "규격", Text.wide(76)},
                    {"RELEASE_PRICE", "단가", number}};
    for (const auto& [side, over] : {std::pair("BALJU_", "출고|"), {"BANPUM_", "반품|"}, {"SUM_", "입고|"}})
        for (const auto& [figure, caption] : {std::pair("UNIT_QTY", "수량"),
                                              {"MONEY_SUM", "공급가액"},
                                              {"TAX_SUM", "부가세"},
                                              {"TOTAL_SUM", "합계"}})
            columns += Column(QByteArray(side) + figure, QString(over) + caption, number, Sum);

    showReport({
        .name = "TfmChulgoBanpumSum",
        .title = "매장 별 출고 / 반품 현황",
        .filters = {filter::member(), filter::memberLink(), filter::brand(filter::BrandFirst::Choose),
                    filter::store({.forVouchers = true}), filter::period({.label = "출고일자"}),
                    filter::ownCenter({.label = "센터 선택"})},
        .lists = {{
            .name = "AdvStringGrid8",
            .columns = columns,
            .statement = R"(
                select l.*, s.store_nm, m.jaje_l1_cd, c.jaje_l1_nm, m.jaje_name, m.release_unit, m.standard_type,
                       release_price_of(m, e.chulgodanga_type) as release_price,
                       balju_unit_qty - sum_unit_qty as banpum_unit_qty, balju_money_sum - sum_money_sum as banpum_money_sum,
                       balju_tax_sum - sum_tax_sum as banpum_tax_sum, balju_total_sum - sum_total_sum as banpum_total_sum
                from (select store_idx, jaje_code, round(sum(box_qty), 6) as sum_unit_qty, sum(money_sum) as sum_money_sum,
                             sum(tax_sum) as sum_tax_sum, sum(total_sum) as sum_total_sum,
                             round(coalesce(sum(box_qty) filter (where not is_return), 0), 6) as balju_unit_qty,
                             coalesce(sum(money_sum) filter (where not is_return), 0) as balju_money_sum,
                             coalesce(sum(tax_sum) filter (where not is_return), 0) as balju_tax_sum,
                             coalesce(sum(total_sum) filter (where not is_return), 0) as balju_total_sum
                      from shipment_line
                      where store_idx = any(:stores) and chulgo_date between :from and :to
                        and case when is_return then jeonpyo_state = 'A' else jeonpyo_state in ('B', 'C') end
                        and (center_code = :center or :center is null)
                      group by 1, 2) l
                join directory.ecm_store_info s using (store_idx)
                join directory.edm_store_erp e on e.erp_store_idx = store_idx
                join directory.ecm_brand b using (brand_idx)
                join ecm_jaje_master_all m on m.franchise_idx = b.franchise_idx and m.jaje_code = l.jaje_code
                left join ecm_jaje_pi_1_all c
                       on (c.franchise_idx, c.brand_idx, c.jaje_l1_cd) = (b.franchise_idx, s.brand_idx, m.jaje_l1_cd)
                order by s.store_nm, store_idx, c.jaje_l1_nm, m.jaje_l1_cd, m.jaje_name, l.jaje_code)",
            .breaks = {{"STORE_IDX"}, {"JAJE_L1_CD", ""}},
            .frozen = 3,
            .excel = "매장별출고현황(%period%)",
            .sheet = "%period%",
            .excelWhenEmpty = true,
        }},
        .searchedBy = {"member", "brand", "center"},
    });
}
