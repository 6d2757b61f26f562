#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"

using namespace sales::receipts;

// The scores that guests gave: the staff of a store, the days of one of them, the receipts of a day.
void ShowSaleStaffScoreForm()
{
    constexpr grid::Format Average = grid::Money.places(1).wide(48);
    const List staff{
        .name = "DBAdvGrid2",
        .columns = {{"STORE_NM", "매장명"},
                    {"EMP_NO", "담당자코드", Clock},
                    {"EMP_NM", "담당자명", Centre},
                    {"STAFF_SCORE", "점수합계", Count, Sum},
                    {"BILL_NO", "영수건수", Count, Sum}},
        .statement = R"(
            select store_idx, s.store_nm, emp_no, e.emp_nm, coalesce(l.score, 0) as staff_score, coalesce(l.bills, 0) as bill_no
            from ei_employee e
            join directory.ecm_store_info s using (store_idx)
            left join (select store_idx, staff_code as emp_no, sum(score) as score,
                              count(distinct (sal_ymd, sal_seq)) filter (where receipt is not null) as bills
                       from staff_score_line
                       where store_idx = any(:stores) and sal_ymd between :from and :to group by 1, 2) l using (store_idx, emp_no)
            where store_idx = any(:stores)
              and exists (select from os_master m
                          where m.store_idx = e.store_idx and m.sal_ymd between :from and :to and m.clr_cd is distinct from '04')
            order by emp_no, s.store_nm)",
        .key = {"store_idx", "emp_no"},
    };
    const List days{
        .name = "DBAdvGrid1",
        .filled = List::ByDoubleClick,
        .columns = {{"SAL_YMD", "일자", Day},
                    {"STAFF_CODE", "담당자코드", Clock},
                    {"STAFF_NAME", "담당자명", Centre},
                    Column("STAFF_SCORE_AVG", "평균", Average).ratio("staff_score_sum", "scores"),
                    {"STAFF_SCORE_SUM", "합계", Count, Sum}},
        .statement = R"(
            select sal_ymd, staff_code, staff_name, avg(score) as staff_score_avg, sum(score) as staff_score_sum, count(*) as scores
            from staff_score_line
            where store_idx = :store_idx and staff_code = :emp_no and sal_ymd between :from and :to
            group by 1, 2, 3 order by 1, 3)",
        .key = {"sal_ymd", "staff_name"},
    };
    const List receipts{
        .name = "DBAdvGrid3",
        .filled = List::ByDoubleClick,
        .columns = {{"BILL_NO", "영수증번호", Receipt}, {"STAFF_SCORE", "점수", Count, Sum}},
        .statement = R"(
            select distinct receipt as bill_no, staff_name, score as staff_score
            from staff_score_line
            where store_idx = :store_idx and staff_code = :emp_no and sal_ymd = :sal_ymd
            order by 1, 3)",
    };
    showReport({
        .name = "TfmSaleStaffScore",
        .title = "담당자 점수평가",
        .filters = storesAndPeriod({.required = "매장을 선택하세요."}),
        .lists = {exported("담당자평가", staff), exported("담당자평가 일자별조회", days),
                  exported("담당자평가 영수증조회", receipts)},
        .actions = {exportButton("btnYmdExcel", "일자별 엑셀출력", 1),
                    exportButton("btnBillExcel", "영수증별 엑셀출력", 2)},
    });
}
