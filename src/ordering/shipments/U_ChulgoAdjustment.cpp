#include "ordering/shipments/words.h"

using namespace ordering::shipments;

// What remains for head office after today's purchase price and a logistics fee of 9 %. On a day with returns
// alone the unit prices are negative too. All is counted in boxes, also the lines by weight.
void ShowChulgoAdjustmentForm()
{
    showReport({
        .name = "TfmChulgoAdjustment",
        .title = "본사 출고정산",
        .filters = {filter::brand(), shippingStore(), filter::period({.label = "출고일자"})},
        .lists = {{
            .name = "DBAdvGrid1",
            .columns = {Column("CHULGO_DATE", "일자", Centre.wide(50)).sortedBy("DAY"),
                        {"BIZ_NO", "거래처코드", Centre},
                        {"STORE_NM", "판매처명", Text.wide(100)},
                        {"GROUP1", "그룹2", Text.wide(46)},
                        {"JAJE_L1_NM", "그룹3", Text.wide(76)},
                        Column("TAX_SW", "과세여부", Centre.wide(60))
                            .named({{"0", "과세"}, {"1", "면세"}, {"2", "비과세"}}),
                        {"NEW_CODE", "품목코드", Centre.wide(70)},
                        {"JAJE_NAME", "품목명[규격명]"},
                        {"UNIT_QTY", "수량", grid::Quantity.wide(56), Sum},
                        {"RELEASE_PRICE", "판매단가", Money, Sum},
                        {"MONEY_SUM", "판매금액", Money, Sum},
                        {"TAX_SUM", "부가세", Money, Sum},
                        {"TOTAL_SUM", "합계금액", Money, Sum},
                        {"BUY_PRICE1", "상품단가", Money, Sum},
                        {"TOT_BUY_PRICE", "상품금액", Money, Sum},
                        {"PROFIT_PRICE", "이익단가", Money, Sum},
                        {"PROFIT_MONEY", "이익금액", Money, Sum},
                        {"FEES_PRICE", "수수료단가", Money, Sum},
                        {"COMMISSION", "수수료율", Centre.wide(60)},
                        {"TRANSPORTATION_FEES", "물류수수료", Money, Sum},
                        {"FRANCHISE_MONEY", "본사장려금", Money, Sum}},
            .statement = R"(
                select l.chulgo_date as day, to_char(l.chulgo_date, 'MM/DD') as chulgo_date, s.biz_no, s.store_nm,
                       ' ' as group1, m.jaje_l1_nm, m.tax_sw, m.new_code, m.jaje_name, round(sum(l.box_qty), 6) as unit_qty,
                       max(l.sign * price) as release_price, sum(l.money_sum) as money_sum, sum(l.tax_sum) as tax_sum,
                       sum(l.total_sum) as total_sum, max(l.sign * buy) as buy_price1,
                       round(sum(l.box_qty * buy), 6) as tot_buy_price, max(l.sign * (price - buy)) as profit_price,
                       round(sum(l.box_qty * (price - buy)), 6) as profit_money,
                       max(l.sign * fee) as fees_price, '9%' as commission, round(sum(l.box_qty * fee), 6) as transportation_fees,
                       round(sum(l.money_sum - l.box_qty * (buy + fee)), 6) as franchise_money
                from shipments(:franchise, :from, :to, :brand, :stores, :own_center, with_returns => true) l
                join directory.ecm_store_info s using (store_idx)
                join classed_materials(:franchise, :brand) m using (jaje_code)
                cross join lateral (values (l.release_price * case l.unit_gubun when 'W' then m.box_weight else 1 end)) p (price)
                cross join lateral (values (price * 0.09, coalesce(m.buy_price1, 0))) c (fee, buy)
                where m.is_classed
                  and case when l.is_return then l.jeonpyo_state = 'A' and l.jeonpyo_kind = 'A'
                           else l.jeonpyo_state in ('B', 'C') and store_idx in (select erp_store_idx from directory.edm_store_erp) end
                group by l.chulgo_date, store_idx, s.biz_no, s.store_nm, m.jaje_l1_nm, m.tax_sw, jaje_code, m.new_code, m.jaje_name
                order by day, s.store_nm, store_idx, m.jaje_l1_nm, m.jaje_name, jaje_code)",
            .excel = "본사 출고정산(%period%)",
            .sheet = "%period%",
            .excelWhenEmpty = true,
        }},
    });
}
