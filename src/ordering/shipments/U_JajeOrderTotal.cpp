#include "ordering/shipments/words.h"

#include "common/franchise_group.h"
#include "common/ordering/order_kinds.h"

using namespace ordering::shipments;

// Stores down the side, materials across; orders of every state. A course or a car takes the quantities of
// the other stores away, but not their lines.
void ShowJajeOrderTotalForm()
{
    grid::Format quantity = Price;
    quantity.alignment = Qt::AlignHCenter;
    Choices states = orderStateChoices();
    states.removeIf([](const Choice& state) { return state.code.isEmpty(); });
    showReport({
        .name = "TfmJajeOrderTotal",
        .title = "자재 별 주문 집계",
        .filters = {shippingCenter(),
                    filter::choice("state", "optionJeonpyoState", "주문상태",
                                   Choices{{"", "선택하세요"}} + states),
                    filter::period(
                        {.label = "납품예정일", .fromObject = "EditStartDate", .toObject = "EditEndDate"}),
                    course("코스"), filter::car({"OptionBaegongCar", "차량", "전체"}), orderUnit()},
        .lists = {{
            .name = "DataView",
            .columns = {{"BRAND_NM", "브랜드", Centre}, {"STORE_NM", "가맹점", Centre.wide(110)}},
            .across = grid::Across{.by = "JAJE_CODE",
                                   .caption = "%jaje_l1_nm%|%jaje_name%|%standard_type%",
                                   .values = {{"QUANTITY", "", quantity, Sum}},
                                   .order = {"JAJE_L1_NM"}},
            .statement = R"(
                select store_idx, b.brand_nm, s.store_nm, jaje_code, m.jaje_l1_nm, m.jaje_name, m.standard_type,
                       case when (e.erp_baesongcourse_idx = :course or :course is null)
                             and (e.baesongcar_cd = :car or :car is null) then nullif(quantity, 0) end as quantity
                from (select store_idx, jaje_code,
                             round(sum(case when :in_boxes then coalesce(box_qty, unit_qty) else jaje_qty end), 6) as quantity
                      from shipment_line
                      where not is_return and chulgo_date between :from and :to
                        and (franchise_idx = :franchise or is_groups('jaje_code', jaje_code))
                        and (center_code = :center or :center is null) and (jeonpyo_state = :state or :state is null)
                      group by 1, 2) l
                join store_scope(:user, for_vouchers => true, of_members => :of_members) s using (store_idx)
                join directory.ecm_brand b using (brand_idx)
                left join directory.edm_store_erp e on e.erp_store_idx = store_idx
                join classed_materials(:franchise) m using (jaje_code)
                where m.is_classed
                order by b.brand_nm, s.store_nm, store_idx)",
            .key = {"STORE_IDX"},
            .frozen = 2,
            .excel = "자재별주문집계(%from%)",
            .sheet = "%from%",
            .excelWhenEmpty = true,
        }},
        .given = {{"of_members", IsGroupMasterLogin()}},
        .refusesStores = true,
    });
}
