#include "common/lookups.h"
#include "stock/centres/counting_sheet.h"
#include "stock/centres/screens.h"

// A delivery enters the stock on the day on which the store confirms it: counted before that, it is there
// twice. What was shipped on that very day may be still on its way, unless the count finds most of it. A
// store that never confirms any gets nothing twice.
static QString countsWhatIsNotTakenIn(ReportScreen& screen)
{
    const QString found = LookupFieldValue(R"(
        select concat(count(*), ' 건 있습니다(출고일 ', min(chulgo_date), '부터)')
        from (select chulgo_date
              from erp_store_jaje_temp c
              join erp_store_balju h using (store_idx)
              join erp_store_balju_list l using (balju_idx, jaje_code)
              where c.group_idx = :work and chulgo_date between user_set_date - 31 and user_set_date
                and (jeonpyo_state = 'B' or jeonpyo_state = 'C' and ipgo_date::date > user_set_date) and l.jaje_qty > 0
                and mat_data_change = 'Y'
                and exists (select from erp_store_balju
                            where store_idx = c.store_idx and jeonpyo_state = 'C' and chulgo_date > user_set_date - 31)
              group by balju_idx, chulgo_date, user_set_date
              having chulgo_date < user_set_date
                  or count(*) filter (where silsa_qty - greatest(late_qty, 0) >= l.jaje_qty / 2) > count(*) / 2) orders
        having count(*) > 0)",
                                           {{"work", screen.work().key()}});
    if (found.isEmpty()) return {};
    return "출고된 후 실사일까지 입고확정하지 않은 전표가 " + found +
           ".\r실사한 수량에 들어 있으면 재고에 두 번 더해집니다.\r먼저 입고확정하거나 입고확정한 날로 "
           "실사해주십시오.\r";
}

ReportScreen* ShowStoreJajeManagementForm()
{
    using namespace stock::centres;
    using grid::Centre, grid::Text;
    return showReport(countingReport({
        .name = "TfmStoreJajeManagement",
        .title = "매장 자재 실사재고 등록",
        .filters = {brandByLogin(), oneStore({.searchedBy = {"day"}}), countDay(), filter::ownCenter(),
                    filter::supplier(), filter::materialClasses(usualClasses), materialName(), barcode(),
                    materialUse()},
        .table = "erp_store_jaje_temp",
        // Transfers have no column of their own: they travel with the other shipments.
        .fill = R"(
            insert into erp_store_jaje_temp
                (group_idx, jaje_code, store_idx, brand_idx, franchise_idx, jaje_l1_cd, jaje_l2_cd, jaje_l3_cd, jaje_l1_nm,
                 jaje_l2_nm, jaje_l3_nm, jaje_name, center_code, new_code, barcode_no, standard_type, release_unit,
                 weight_unit, release_weight, buy_price, last_qty, ipgo_qty, chulgo_qty, pos_etc_sale_qty, bipgo_qty,
                 bchulgo_qty, disuse_qty, silsa_gap_qty, late_qty, silsa_qty, last_sum, ipgo_sum, chulgo_sum,
                 pos_etc_sale_sum, bipgo_sum, bchulgo_sum, disuse_sum, silsa_gap_sum, late_sum, silsa_sum, unit_gb,
                 mat_data_change, user_set_date, jaje_use_yn)
            select :work, jaje_code, :store::text, :brand::text, franchise_idx, jaje_l1_cd, jaje_l2_cd, jaje_l3_cd, jaje_l1_nm,
                   jaje_l2_nm, jaje_l3_nm, jaje_name, center_code, new_code, barcode_no, standard_type, release_unit,
                   weight_unit, release_weight, box_price, coalesce(last_qty, 0), coalesce(ipgo_qty, 0),
                   coalesce(chulgo_qty, 0), coalesce(pos_etc_sale_qty - trans_in_qty + trans_out_qty, 0),
                   coalesce(bipgo_qty, 0), coalesce(bchulgo_qty, 0), coalesce(disuse_qty, 0), coalesce(recalc_qty, 0),
                   coalesce(late_qty, 0), coalesce(late_qty, 0), 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 'W', 'N', :day::date,
                   jaje_use_yn
            from find_materials(:franchise, :brand, null, null, null, null, null) m
            join store_material_prices(:store) p using (jaje_code)
            left join stock_on('store', :store, :day::date, :day::date) s using (jaje_code))",
        .book = "call erp_store_jaje_mng_silsa(:work)",
        .columns = {{"jaje_l1_nm", "대분류", Text.wide(80)},
                    {"jaje_l2_nm", "중분류", Text.wide(80)},
                    {"jaje_l3_nm", "소분류", Text.wide(80)},
                    {"jaje_name", "자재명", Text.wide(150)},
                    {"jaje_code", "자재코드", Centre.wide(64)},
                    {"new_code", "관리코드", Centre.wide(70)},
                    {"barcode_no", "바코드", Centre.wide(104)},
                    {"standard_type", "규격", Text.wide(90)},
                    {"release_unit", "발주단위", Centre.wide(64)},
                    {"weight_unit", "중량단위", Centre.wide(64)}},
        .quantity = grid::Quantity,
        .excel = "매장 자재 실사재고(%today%)",
        .remark = countsWhatIsNotTakenIn,
    }));
}
