#include "ordering/shipments/words.h"

using namespace ordering::shipments;

// Boxes or billed amounts of each material, month by month.
void ShowChulgoMonthlyReviewForm()
{
    static const QByteArray statement =
        R"(
        select m.jaje_l1_cd, m.jaje_l1_nm, m.jaje_l2_nm, m.jaje_name, m.standard_type, )" +
        forEachPeriod(12, "round(coalesce(sum(figure) filter (where month = %1), 0), 6) as month_%1") + R"(,
               round(sum(figure), 6) as jaje_sum, round(sum(figure) / 12, 6) as jaje_avg
        from (select brand_idx, jaje_code, extract(month from chulgo_date) as month,
                     sum(jaje_qty) as quantity, sum(total_sum) as amount
              from shipments(:franchise, :from, :to, :brand, :named_stores, :center, :class_1, :class_2)
              group by 1, 2, 3) l
        join (select b.brand_idx, m.* from directory.ecm_brand b, classed_materials(:franchise, b.brand_idx) m
              where b.franchise_idx = :franchise) m using (brand_idx, jaje_code)
        cross join lateral (select case :basis when 'MONEY' then amount else quantity / m.box_weight end) f (figure)
        where (m.is_classed or :basis = 'MONEY') and (m.tax_sw = any(:taxes) or :taxes is null)
        group by brand_idx, jaje_code, m.jaje_l1_cd, m.jaje_l1_nm, m.jaje_l2_nm, m.jaje_name, m.standard_type
        order by m.jaje_l1_nm, m.jaje_l1_cd, m.jaje_l2_nm, m.jaje_name, jaje_code, brand_idx)";

    const grid::Format figure = GetQtyDisplayFormat().wide(60);
    Columns columns{Column("JAJE_L1_NM", "대분류", Centre.wide(76)).oncePerGroup("JAJE_L1_NM"),
                    Column("JAJE_L2_NM", "중분류", Centre.wide(76)).oncePerGroup(),
                    {"JAJE_NAME", "품명", Centre.wide(120)},
                    {"STANDARD_TYPE", "규격", Centre.wide(76)}};
    for (int month = 1; month <= 12; ++month)
        columns += Column("MONTH_" + QByteArray::number(month), QString("%1월").arg(month), figure, Sum);
    columns += Columns{{"JAJE_SUM", "합계", figure, Sum}, {"JAJE_AVG", "평균", figure, Sum}};

    showReport({
        .name = "TfmChulgoMonthlyReview",
        .title = "자재 별 월보",
        .filters = {brandByLogin("매장"), shippingStore(), shippingYear(), twoClasses(),
                    filter::choice("basis", "OptionSort", "조회기준", {{"QTY", "수량"}, {"MONEY", "금액"}}),
                    taxedOrNot("전체"), shippingCenter()},
        .lists = {{
            .name = "AdvStringGrid8",
            .columns = columns,
            .statement = statement,
            .breaks = {{"JAJE_L1_CD"}, {"JAJE_L1_NM", ""}, {"JAJE_L2_NM", ""}},
            .frozen = 4,
            .excel = "자재별월보(%year%)",
            .sheet = "%year%",
            .excelWhenEmpty = true,
        }},
    });
}
