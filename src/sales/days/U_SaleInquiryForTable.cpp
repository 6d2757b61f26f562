#include "sales/days/screens.h"
#include "sales/days/words.h"
#include "subjects/sales_figures.h"

using namespace sales::days;
using grid::Columns, grid::Money, grid::Sum;

// One row for each table. Collections and deposits belong to none: those of the first row's store stand
// there.
static const Report tables{
    .name = "TfmSaleInquiryForTable",
    .title = "테이블 별 매출조회",
    .filters = {filter::brand(), filter::storeByPicker(chooseStore), filter::period()},
    .lists = {{
        .name = "AdvStringGrid6",
        .title = "매장 목록",
        .columns = Columns{grid::Column("LABEL", "테이블명", grid::Centre.wide(120))} +
                   salesFigures({"CNT", "AMT", "AMTSUM", "PUREAMT", "VAT", "CASH", "CARD", "CRE_AMT"}) +
                   Columns{{"CRE_RCV", "외상수금", Money, Sum},
                           {"DEP", "예약금", Money, Sum},
                           {"USEDEP", "선수금", Money, Sum}} +
                   salesFigures({"GCARD", "GC_REP", "DC"}) +
                   Columns{grid::Column("POINT_DC", "포인트할인", Money, Sum)} +
                   salesFigures({"SVC_CHARGE", "SVC"}) +
                   Columns{grid::Column("SALCLR", "매출취소", Money, Sum)} +
                   salesFigures({"BALANCE_DC", "PROM_DC"}),
        .statement = R"(
            select f.*, side.*, concat('TABLE ', tbl_nm) as label,
                   (select coalesce(sum(pay_amt), 0) from os_pay p
                    where p.store_idx = f.store_idx and p.sal_ymd between :from and :to and p.cancel_yn = 'Y' and p.tbl_no is not distinct from f.key) as salclr
            from (select *, row_number() over (order by tbl_nm, store_idx, key) as place
                  from sales_figures(:stores, :from, :to, per => 'table', loose => true) f
                  cross join lateral (select max(tbl_nm) as tbl_nm from ti_master t
                                      where t.store_idx = f.store_idx and t.tbl_no = f.key) t) f
            cross join lateral (select coalesce(sum(cre_rcv), 0) as cre_rcv, coalesce(sum(dep), 0) as dep, coalesce(sum(usedep), 0) as usedep
                                from side_figure
                                where f.place = 1 and store_idx = f.store_idx and count_ymd between :from and :to) side
            order by place)",
        .key = {"store_idx", "key"},
        .frozen = 1,
        .excel = "테이블 별 매출조회(%period%)",
        .sheet = "%period%",
    }},
};

void ShowSaleInquiryForTableForm()
{
    showReport(tables);
}
