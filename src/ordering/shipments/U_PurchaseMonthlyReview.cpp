#include "ordering/shipments/words.h"

using namespace ordering::shipments;

// What each store was billed, month by month. A line without tax counts as tax-free, whatever its kind.
void ShowPurchaseMonthlyReviewForm()
{
    static const QByteArray statement = R"(
        select b.brand_nm, s.store_nm, l.*, round(total_sum / 12, 6) as total_avg
        from (select store_idx, sum(amount) as total_sum, )" +
                                        forEachPeriod(12, R"(
                     coalesce(sum(amount) filter (where month = %1 and is_taxed), 0) as tmonth_%1,
                     coalesce(sum(amount) filter (where month = %1 and not is_taxed), 0) as nmonth_%1,
                     coalesce(sum(amount) filter (where month = %1), 0) as smonth_%1)") +
                                        R"(
              from (select store_idx, extract(month from chulgo_date) as month, tax_sum <> 0 as is_taxed,
                           sum(total_sum) as amount
                    from shipments(:franchise, :from, :to, :brand, :stores, :center) group by 1, 2, 3) months
              group by store_idx) l
        join directory.ecm_store_info s using (store_idx)
        join directory.ecm_brand b using (brand_idx)
        order by s.store_nm, store_idx)";

    Columns columns{{"BRAND_NM", "브랜드", Centre}, {"STORE_NM", "거래처명", Centre.wide(110)}};
    for (int month = 1; month <= 12; ++month)
        for (const auto& [field, caption] :
             {std::pair("TMONTH_", "과세"), {"NMONTH_", "비과세"}, {"SMONTH_", "합계"}})
            columns +=
                Column(field + QByteArray::number(month), QString("%1월|").arg(month) + caption, Money, Sum);
    columns += Columns{{"TOTAL_SUM", "합계", Money, Sum}, {"TOTAL_AVG", "평균", Money, Sum}};

    showReport({
        .name = "TfmPurchaseMonthlyReview",
        .title = "거래처 별 월보",
        .filters = {brandByLogin("매장"), shippingStore(), shippingYear(), shippingCenter()},
        .lists = {{
            .name = "AdvStringGrid8",
            .columns = columns,
            .statement = statement,
            .totalLabel = "합 계",
            .frozen = 2,
            .excel = "거래처별월보(%year%)",
            .sheet = "%year%",
        }},
    });
}
