#include "ordering/shipments/words.h"

#include "common/franchise_group.h"

using namespace ordering::shipments;

// Every shipped line, store by store. The grand total comes with the rows: it adds no quantities. In a
// store's subtotal, a material that it got in both units counts in boxes.
void ShowChulgoPresentConditionSumForm()
{
    showReport({
        .name = "TfmChulgoPresentConditionSum",
        .title = "매장 별 출고 현황합계",
        .filters = {filter::member(), filter::memberLink(), filter::brand(filter::BrandFirst::Choose),
                    shippingStore(), filter::period({.label = "출고일자"})},
        .lists = {{
            .name = "AdvStringGrid8",
            .columns = {Column("STORE_NM", "매장명", Centre.wide(175)).oncePerGroup(),
                        {"JAJE_NAME", "자재명", Text.wide(200)},
                        Column("UNIT_QTY", "수량", GetQtyDisplayFormat().wide(90), Sum).sumOf("COUNTED"),
                        {"RELEASE_UNIT", "단위", Centre},
                        {"STANDARD_TYPE", "규격", Centre},
                        {"RELEASE_PRICE", "단가", Money.wide(90), Sum},
                        {"MONEY_SUM", "금액", Money.wide(90), Sum},
                        {"TAX_SUM", "부가세", Money.wide(90), Sum},
                        {"TOTAL_SUM", "합계", Money.wide(90), Sum}},
            .statement = R"(
                with shipped as (
                    select l.store_idx, s.store_nm, m.jaje_name, l.unit_qty,
                           case when bool_or(l.unit_gubun = 'R') over (partition by l.store_idx, l.jaje_code)
                                then round(l.box_qty, 6) else l.unit_qty end as counted,
                           case l.unit_gubun when 'W' then m.weight_unit else m.release_unit end as release_unit, m.standard_type,
                           l.release_price, l.money_sum, l.tax_sum, l.total_sum, l.balju_list_idx,
                           case when :of_members then m.jaje_name else l.jeonpyo_code end as place
                    from shipment_line l
                    join directory.ecm_store_info s on s.store_idx = l.store_idx
                    join ecm_jaje_master_all m on m.franchise_idx = l.franchise_idx and m.jaje_code = l.jaje_code
                    where l.store_idx = any(:stores) and not l.is_return and l.jeonpyo_state in ('B', 'C')
                      and l.chulgo_date between :from and :to and (l.center_code = :own_center or :own_center is null))
                select *, null as total from shipped
                union all
                select null, null, null, null, null, null, null, sum(release_price), sum(money_sum), sum(tax_sum), sum(total_sum),
                       null, null, '합 계'
                from shipped having count(*) > 0
                order by store_idx, place, balju_list_idx)",
            .breaks = {{"STORE_IDX"}},
            .totals = {.total = "TOTAL"},
            .excel = "매장별출고현황합계(%period%)",
            .sheet = "%period%",
            .excelWhenEmpty = true,
        }},
        .given = {{"of_members", IsGroupMasterLogin()}},
        .searchedBy = {"member"},
    });
}
