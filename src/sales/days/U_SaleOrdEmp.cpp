#include "sales/days/figure_rows.h"
#include "sales/days/screens.h"

using namespace sales::days;

// Order takers or cashiers. Bills of somebody whom the store doesn't know are left out.
static const QByteArray staff = figureRowsOf(R"(
    select f.*, side.*, e.emp_nm as head, row_number() over (order by e.emp_nm, f.key, f.store_idx) as rank,
           (select sum(pay_amt) from os_pay p
            where p.store_idx = f.store_idx and p.sal_ymd between :from and :to and p.cancel_yn = 'Y'
              and exists (select from os_master b
                          where (b.store_idx, b.sal_ymd, b.sal_seq) = (p.store_idx, p.sal_ymd, p.sal_seq) and b.clr_cd = '04'
                            and f.key = case :per::text when 'taker' then b.ord_empno else b.cal_empno end)) as salclr
    from sales_figures(:stores, :from, :to, per => :per, loose => true) f
    join ei_employee e on e.store_idx = f.store_idx and e.emp_no = f.key
    cross join lateral (select sum(cre_rcv) as cre_rcv, sum(dep) as dep, sum(usedep) as usedep from side_figure
                        where store_idx = f.store_idx and count_ymd between :from and :to and upd_empno = f.key) side)");

void ShowSaleOrdEmpForm()
{
    showFigureRows(
        {"TfmSaleOrdEmp", "주문자별 매출조회", "주문자", "주문자별 매출조회", staff.constData(), "taker"});
}

void ShowSaleCalEmpForm()
{
    showFigureRows(
        {"TfmSaleCalEmp", "계산자별 매출조회", "계산자", "계산자별 매출조회", staff.constData(), "cashier"});
}
