#include "sales/days/screens.h"
#include "sales/days/words.h"

using namespace sales::days;
using grid::Centre, grid::Money, grid::Sum;

// Before the first search it says that there is nothing; afterwards an empty list is passed over in silence.
static std::function<void(ReportScreen&)> exporting(int list)
{
    return [list](ReportScreen& screen) {
        const bool isSearched = screen.grid().model().rows().columns() > 0;
        if (!isSearched || screen.grid(list).lineCount() > 0) screen.exportList(list);
    };
}

// Order takers, the bills of one, the goods of a bill. Refunds lower the order taker's total, but aren't
// listed.
static const Report billsOfOrderTakers{
    .name = "TfmSaleOrdEmpBill",
    .title = "주문자별 영수증별 조회",
    .filters = {filter::brand(), filter::store({.required = chooseStore}), filter::period(),
                filter::flag("free_only", "ChkAmt", "0원상품")},
    .lists = {{
                  .name = "DBAdvGrid1",
                  .title = "주문자 목록",
                  .columns = {{"EMP_NM", "주문자", grid::Text.wide(125)},
                              {"AMTSUM", "매출합계", Money.wide(115), Sum}},
                  .statement = R"(
                      select f.store_idx, f.key as ord_empno, e.emp_nm, f.amtsum
                      from sales_figures(:stores, :from, :to, per => 'taker', loose => true) f
                      join ei_employee e on e.store_idx = f.store_idx and e.emp_no = f.key
                      order by e.emp_nm, f.key, f.store_idx)",
                  .key = {"store_idx", "ord_empno"},
                  .excel = "주문자 내역(%period%)",
                  .sheet = "%period%",
              },
              {
                  .name = "DBAdvGrid2",
                  .title = "영수증 내역",
                  .filled = List::ByDoubleClick,
                  .columns = {{"SAL_YMD", "일자", grid::Day},
                              {"TBL_NO", "테이블NO", Centre.wide(80)},
                              {"BILL_NO", "영수증번호", Centre.wide(132)},
                              {"AMTSUM", "매출합계", Money, Sum}},
                  .statement = R"(
                      select f.sal_ymd, f.sal_seq, f.tbl_no, p.bill_no, f.amtsum
                      from sale_figure f
                      cross join lateral (select min(substr(bill_no, 1, 16)) as bill_no from os_pay p
                                          where (p.store_idx, p.sal_ymd, p.sal_seq) = (f.store_idx, f.sal_ymd, f.sal_seq) and p.cancel_yn = 'N'
                                          having count(*) > 0) p
                      where f.store_idx = :store_idx and f.ord_empno = :ord_empno and f.count_ymd between :from and :to
                        and f.sign = 1 and f.clr_cd is distinct from '04'
                      order by f.sal_ymd, f.sal_seq)",
                  .key = {"sal_ymd", "sal_seq"},
                  .excel = "영수증내역(%period%)",
                  .sheet = "%period%",
              },
              {
                  .name = "DBAdvGrid3",
                  .title = "상품 목록",
                  .filled = List::ByDoubleClick,
                  .columns = {{"KIC_SEND_NM", "상품명", grid::Text.wide(170)},
                              {"QTY", "수량", grid::Quantity, Sum},
                              {"AMT", "매출합계", Money.wide(120), Sum}},
                  .statement = R"(
                      select kic_send_nm, sum(qty) as qty, sum(amt) as amt
                      from os_order
                      where store_idx = :store_idx and sal_ymd = :sal_ymd and sal_seq = :sal_seq and clr_cd is distinct from '04'
                      group by kic_send_nm, prod_cd
                      having sum(qty) <> 0 and (sum(amt) = 0 or not :free_only)
                      order by min(tbl_sal_seq))",
                  .excel = "상품목록(%period%)",
                  .sheet = "%period%",
              }},
    .actions = {{"BtnExcelSub1", "영수증내역 엑셀", exporting(1)},
                {"BtnExcelSub", "상품목록 엑셀", exporting(2)}},
    .commands = {{Tool::Excel, exporting(0)}},
};

void ShowSaleOrdEmpBillForm()
{
    showReport(billsOfOrderTakers);
}
