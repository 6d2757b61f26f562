#include "sales/days/figure_rows.h"
#include "sales/days/screens.h"

using namespace sales::days;

// Sums that belong to no order type stand once for each store, in its first column.
static const QByteArray orderTypes = figureRowsOf(QByteArray(R"(
    select f.*, side.*, f.key as head, row_number() over (order by f.key, f.store_idx) as rank,
           (select sum(pay_amt) from os_pay p
            where f.is_first and p.store_idx = f.store_idx and p.sal_ymd between :from and :to and p.cancel_yn = 'Y'
              and exists (select from os_master b
                          where (b.store_idx, b.sal_ymd, b.sal_seq) = (p.store_idx, p.sal_ymd, p.sal_seq) and b.clr_cd = '04')) as salclr
    from (select store_idx, t.type_nm as key, row_number() over (partition by store_idx order by t.type_nm) = 1 as is_first,
                 )") + figureSums + R"(
          from sale_figure join bill_order_type t using (store_idx, sal_ymd, sal_seq)
          where store_idx = any(:stores) and count_ymd between :from and :to and clr_cd is distinct from '04'
          group by 1, 2) f
    cross join lateral (select sum(cre_rcv) as cre_rcv, sum(dep) as dep, sum(usedep) as usedep from side_figure
                        where f.is_first and store_idx = f.store_idx and count_ymd between :from and :to) side)");

void ShowSaleOrderTypePaymentForm()
{
    showFigureRows({.name = "TfmSaleOrderTypePayment",
                    .title = "주문유형별 결제내역 조회",
                    .corner = "주문유형",
                    .excel = "주문유형별 결제내역 조회",
                    .statement = orderTypes.constData(),
                    .hasDepositsAndPromotions = false});
}
