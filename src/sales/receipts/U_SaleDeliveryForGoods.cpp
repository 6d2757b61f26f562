#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"

using namespace sales::receipts;

// Goods sold through delivery channels, by channel and class. Subtotals take a number too.
static const char* const deliveredGoods = R"(
    with noted as not materialized (
        select store_idx, sal_ymd, sal_seq from os_deliveryapp
        union all
        select store_idx, sal_ymd, sal_seq from spider_order_state
    ), delivered as materialized (
        select *, coalesce((select max(a.channel_nm) from os_deliveryapp a
                            where (a.store_idx, a.sal_ymd, a.sal_seq) = (b.store_idx, b.sal_ymd, b.sal_seq)),
                           fn_get_spider_info(store_idx, sal_ymd, sal_seq, 'ORDER_APP_KIND')) as channel
        from (select * from noted where store_idx = any(:stores) and sal_ymd between :from and :to
              union
              select store_idx, sal_ymd, sal_seq from refunded_bill join noted using (store_idx, sal_ymd, sal_seq)
              where store_idx = any(:stores) and count_ymd between :from and :to) b
    ), sold as (
        select d.channel as baedal_nm, l.prod_l1_cd, c.prod_l1_nm, l.prod_nm, p.bcd_no, l.unit_price, sum(l.qty) as qty, sum(l.totamt) as totamt,
               sum(l.amtsum) as amtsum, sum(l.pureamt) as pureamt, sum(l.vat) as vat, sum(l.dc) as dc, sum(l.point_dc) as point_dc, sum(l.prom_dc) as prom_dc
        from delivered d
        cross join lines_of_bill(d.store_idx, d.sal_ymd, d.sal_seq) l
        join pi_1 c on (c.store_idx, c.prod_l1_cd) = (l.store_idx, l.prod_l1_cd)
        join pi_master p on (p.store_idx, p.prod_cd) = (l.store_idx, l.prod_cd)
        where l.count_ymd between :from and :to and l.is_valid and d.channel is not null
        group by 1, 2, 3, 4, 5, 6)
    select row_number() over listed + dense_rank() over (order by baedal_code, prod_l1_cd) + dense_rank() over (order by baedal_code) - 2 as no,
           first_value(baedal_nm) over (partition by baedal_code order by prod_l1_cd, prod_nm, baedal_nm) as first_channel, *
    from sold, delivery_channel_code(baedal_nm) baedal_code
    window listed as (order by baedal_code, prod_l1_cd, prod_nm, baedal_nm, unit_price)
    order by no)";

void ShowSaleDeliveryforGoodsForm()
{
    const List goods{
        .name = "AdvStringGrid9",
        .title = "목록",
        .columns = grid::Columns{{"NO", "No", Count},
                                 {"BAEDAL_NM", "배달분류", Centre},
                                 {"PROD_L1_NM", "대분류명", Centre},
                                 {"PROD_NM", "상품명", Name},
                                 {"BCD_NO", "바코드", Centre}} +
                   soldGoodsFigures() +
                   grid::Columns{{"POINT_DC", "P할인", Money, Sum}, {"PROM_DC", "프로모션할인", Money, Sum}},
        .statement = deliveredGoods,
        .breaks = {{"baedal_code", "%first_channel%"}, {"prod_l1_cd", "%prod_l1_nm%"}},
        .totalLabel = "합계",
    };
    showReport({
        .name = "TfmSaleDeliveryforGoods",
        .title = "배달별 상품별 매출조회",
        .filters = storesAndPeriod({.onEnter = StoreFilter::Pick, .required = "매장을 선택하세요."}),
        .lists = {exported("배달별상품별매출조회", goods)},
    });
}
