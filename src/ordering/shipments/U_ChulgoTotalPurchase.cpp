#include "ordering/shipments/words.h"

using namespace ordering::shipments;

// What head office earned on each store, at the plain cost.
void ShowChulgoTotalPurchaseForm()
{
    showReport({
        .name = "TfmChulgoTotalPurchase",
        .title = "거래처 별 집계",
        .filters = {brandByLogin("매장"), shippingStore(), filter::period({.label = "날짜"}), taxedOrNot(),
                    filter::inCharge(), shippingCenter(), filter::car()},
        .lists = {{
            .name = "DBAdvGrid1",
            .columns = {{"BRAND_NM", "브랜드명"},
                        {"STORE_NM", "매장명"},
                        {"US_NAME", "담당자", Centre},
                        {"BALJU_COST", "매입가", Money, Sum},
                        {"TOTAL_SUM", "매출액", Money, Sum},
                        {"PROFIT", "매출이익", Money, Sum},
                        {"PROFIT_RATE", "이익율", Rate}},
            .statement = R"(
                select b.brand_nm, s.store_nm, u.us_name, round(cost, 6) as balju_cost, total_sum,
                       round(total_sum - cost, 6) as profit, round(profit_rate(total_sum, cost), 6) as profit_rate
                from (select store_idx, coalesce(sum(cost), 0) as cost, sum(total_sum) as total_sum
                      from shipments(:franchise, :from, :to, :brand, :stores, :center, taxes => :taxes)
                      join ecm_jaje_master using (franchise_idx, jaje_code)
                      group by store_idx) l
                join directory.ecm_store_info s using (store_idx)
                join directory.ecm_brand b using (brand_idx)
                left join directory.erp_user u on u.us_idx = s.super_employee_idx
                order by b.brand_nm, s.store_nm, store_idx)",
            .excel = "거래처별집계_(%from%_%to%)",
            .sheet = "%from%_%to%",
            .excelToReport = true,
        }},
        .check = hasBrand,
        .fillsAtOnce = true,
    });
}
