#include "ordering/shipments/words.h"

using namespace ordering::shipments;

// What is still to be loaded on a day: a sheet for each vehicle, then one for each brand, which also counts
// the stores without a vehicle. A title line opens every brand of a sheet.
void ShowBaesongBrandForm()
{
    const auto titleStyle = [](const db::Row& row) {
        return row.isNull("brand_nm") ? grid::Style()
                                      : grid::Style{.background = QColor(230, 234, 255), .bold = true};
    };
    showReport({
        .name = "TfmBaesongBrand",
        .title = "배송 출고집계",
        .filters = {filter::day(false, {"OptionStartDate", "출고일자"}), filter::center()},
        .lists = {{
            .name = "AdvGridWorkbook1",
            .title = "배송차량 별 브랜드",
            .columns = {{"BRAND_NM", "브랜드명", Centre.wide(160)},
                        {"JAJE_NAME", "품명", Text.wide(320)},
                        {"UNIT_GUBUN_TXT", "단위", Centre.wide(120)},
                        {"UNIT_QTY", "수량", grid::Quantity.wide(80)}},
            .statement = R"(
                with loaded as (
                    select c.baesongcar_code as car, c.baesongcar_name as car_name, b.brand_idx, b.brand_nm, m.jaje_code,
                           m.jaje_name, l.unit_gubun, l.unit_qty,
                           case l.unit_gubun when 'R' then m.release_unit else m.weight_unit end as unit
                    from shipments(:franchise, :day, :day, center => :center) l
                    join directory.ecm_brand b using (brand_idx)
                    join directory.edm_store_erp e on e.erp_store_idx = l.store_idx
                    join ecm_jaje_master m on m.franchise_idx = :franchise and m.jaje_code = l.jaje_code
                    left join ecm_baesongcar c on c.franchise_idx = :franchise and c.baesongcar_code = e.baesongcar_cd
                    where l.jeonpyo_state = 'A'),
                lines as (
                    select grouping(car) = 1 as of_brand, grouping(jaje_code) = 1 as is_title, car, car_name, brand_idx,
                           brand_nm, jaje_code, jaje_name, unit_gubun, unit, sum(unit_qty) as unit_qty
                    from loaded
                    group by brand_idx, brand_nm, rollup ((car, car_name)), rollup ((jaje_code, jaje_name, unit_gubun, unit))
                    having grouping(car) = 1 or car is not null)
                select concat(of_brand, coalesce(car, brand_idx)) as page,
                       case when of_brand then l.brand_nm || '집계' else car_name end as page_name,
                       case when is_title then concat(l.brand_nm, case when of_brand then ' (총집계)' end) end as brand_nm,
                       case when is_title then car_name else jaje_name end as jaje_name,
                       case when not is_title then unit
                            when of_brand then format('(%s / %s)', dense_rank() over (order by l.brand_nm, brand_idx),
                                                      (select count(distinct brand_idx) from loaded))
                            else to_char(:day::date, 'YYYY"년" MM"월" DD"일"') end as unit_gubun_txt,
                       case when not is_title then l.unit_qty end as unit_qty
                from lines l
                order by of_brand, car_name, car, l.brand_nm, brand_idx, is_title desc, l.jaje_name, jaje_code, unit_gubun)",
            .pages = grid::Pages{"PAGE", "%page_name%"},
            .fixedOrder = true,
            .rowStyle = titleStyle,
            .excel = "배송",
            .excelToReport = true,
        }},
        .searchButton = nullptr,
    });
}
