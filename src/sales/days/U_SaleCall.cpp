#include "sales/days/figure_rows.h"
#include "sales/days/screens.h"

using namespace sales::days;

// Who brought the deliveries. A bill counts once, however often it was called; a cancelled one belongs to its
// driver whatever became of the call.
static const QByteArray drivers = figureRowsOf(QByteArray(R"(
    with delivery as (
        select f.*, c.*
        from sale_figure f
        cross join lateral (select coalesce(dpt_empno, '0000') as key, status not in ('0000', '0001', '0004') as is_made
                            from di_calllist
                            where store_idx = f.store_idx and ymd = f.sal_ymd and seq = f.sal_seq and use_yn = 'Y'
                            order by is_made desc nulls last, key limit 1) c
        where f.store_idx = any(:stores) and f.count_ymd between :from and :to and f.tbl_no ~ '^0*[1-9][0-9]{3,}$'
    )
    select f.*, coalesce(e.emp_nm, '기타 배달자') as head, row_number() over (order by f.store_idx, f.key) as rank,
           0 as cre_rcv, 0 as dep, 0 as usedep,
           (select sum(pay_amt) from os_pay
            where cancel_yn = 'Y' and (store_idx, sal_ymd, sal_seq) in (
                select store_idx, sal_ymd, sal_seq from delivery d
                where d.store_idx = f.store_idx and d.key = f.key and d.clr_cd = '04' and d.sign > 0)) as salclr
    from (select store_idx, key, )") + figureSums +
                                               R"(
          from delivery where is_made and clr_cd is distinct from '04'
          group by 1, 2) f
    left join ei_employee e on e.store_idx = f.store_idx and e.emp_no = f.key)");

void ShowSaleCallForm()
{
    showFigureRows({"TfmSaleCall", "배달자별 매출조회", "배달자", "배달자별 매출조회", drivers.constData()});
}
