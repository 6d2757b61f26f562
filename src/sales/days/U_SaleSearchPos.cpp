#include "sales/days/figure_rows.h"
#include "sales/days/screens.h"

using namespace sales::days;

static const QByteArray tills = figureRowsOf(R"(
    select f.*, side.*, concat('POS', f.key) as head, row_number() over (order by s.store_nm, f.store_idx, f.key) as rank,
           (select sum(pay_amt) from os_pay p
            where p.store_idx = f.store_idx and p.sal_ymd between :from and :to and p.cancel_yn = 'Y' and p.pos_no = f.key) as salclr
    from sales_figures(:stores, :from, :to, per => 'pos', loose => true) f
    join directory.ecm_store_info s using (store_idx)
    cross join lateral (select sum(cre_rcv) as cre_rcv, sum(dep) as dep, sum(usedep) as usedep from side_figure
                        where store_idx = f.store_idx and count_ymd between :from and :to and pos_no = f.key) side)");

void ShowSaleSearchPosForm()
{
    showFigureRows({"TfmSaleSearchPos", "포스별 매출조회", "포스번호", "POS 별 매출조회", tills.constData()});
}
