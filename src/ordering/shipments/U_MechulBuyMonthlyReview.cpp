#include "ordering/shipments/words.h"

using namespace ordering::shipments;

// What a store's tills took in a month against what it bought. The centre is the store's, not the voucher's,
// and a bill that was refunded later stays in its month.
void ShowMechulBuyMonthlyReviewForm()
{
    showReport({
        .name = "TfmMechulBuyMonthlyReview",
        .title = "매출대비 구매 월보",
        .filters = {brandByLogin("매장"), shippingStore(), filter::month({.label = "날짜"}),
                    shippingCenter()},
        .lists = {{
            .name = "DBAdvGrid1",
            .columns = {{"BRAND_NM", "브랜드명"},
                        {"CENTER_NAME", "센터명"},
                        {"STORE_NM", "매장명"},
                        {"STORE_SUM", "매장매출", Money, Sum},
                        {"FRANCHISE_SUM", "구매금액", Money, Sum},
                        {"PROFIT", "매출이익", Money, Sum},
                        {"PROFIT_RATE", "이익율", Rate}},
            .statement = R"(
                with sold as (select store_idx, sum(sal_amt - coalesce(menu_dc, 0) - coalesce(code_dc, 0) - coalesce(point_dc, 0)) as amount
                              from os_master
                              where store_idx = any(:stores) and sal_ymd between :from::text and :to::text and clr_cd is null
                              group by store_idx),
                     bought as (select store_idx, sum(total_sum) as amount from erp_store_balju
                                where store_idx = any(:stores) and jeonpyo_state in ('A', 'B', 'C')
                                  and chulgo_date between :from::text::date and :to::text::date
                                group by store_idx)
                select b.brand_nm, c.center_name, s.store_nm, store_sum, franchise_sum, store_sum - franchise_sum as profit,
                       round(profit_rate(store_sum, franchise_sum), 6) as profit_rate
                from sold full join bought using (store_idx)
                join directory.ecm_store_info s using (store_idx)
                join directory.ecm_brand b using (brand_idx)
                join directory.edm_store_erp e on e.erp_store_idx = store_idx
                left join ecm_controlcenter c on c.franchise_idx = :franchise and c.center_code = e.erp_controlcenter_idx
                cross join lateral (values (coalesce(sold.amount, 0), coalesce(bought.amount, 0))) f (store_sum, franchise_sum)
                where c.center_code = :center or :center is null
                order by b.brand_nm, s.store_nm, store_idx)",
            .excel = "매출대비구매월보_(%year%_%mm%)",
            .sheet = "%year%_%mm%",
            .excelToReport = true,
        }},
        .check = hasBrand,
    });
}
