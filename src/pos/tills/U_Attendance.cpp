// Who worked when, and for what pay, as the tills have recorded it: by employee, or all days in one list.
#include "pos/tills/screens.h"

#include "platform/ui/look.h"
#include "screen/reports/buttons.h"
#include "screen/reports/report.h"
#include "subjects/filters.h"

namespace pos::tills {

using grid::Column;

static QList<MakeFilter> filters()
{
    return {filter::brand(), filter::store(), filter::period({.firstDay = -1}),
            filter::text("name", "OptionName", "성명")};
}

static const QString nothingToExport = "엑셀저장 할 데이터가 없습니다.";

// A day on which somebody forgot to clock out is paid nothing, which the sums of a month don't show.
static grid::Style redWhenIncomplete(const db::Row& employee)
{
    return {{}, employee.flag("is_incomplete") ? ui::colour::warning : QColor()};
}

void ShowAttendanceForm()
{
    const auto openAsZero = [](const db::Row& day) {
        return day.flag("is_closed") ? grid::Duration : grid::Count;
    };
    showReport({
        .name = "TfmAttendance",
        .title = "근태 관리",
        .filters = filters(),
        .lists = {{.name = "DBAdvGrid1",
                   .title = "매장 목록",
                   .columns = {Column("store_nm", "매장명").width(90),
                               Column("id", "아이디").width(60),
                               {"emp_nm", "성명", grid::Centre.wide(70), grid::RowCount},
                               Column("totsum", "금액", grid::Money, grid::Sum).styled(redWhenIncomplete),
                               Column("tottime", "총시간", grid::Duration).styled(redWhenIncomplete)},
                   .statement = R"(
                       select *, case when bool_or(is_incomplete) over ()
                                      then '붉은색: 퇴근이나 마감 기록이 없는 날은 금액과 총시간에 포함되지 않았습니다.' end as remark
                       from (select store_idx, store_nm, emp_no, w.id, emp_nm, sum(totsum) as totsum, sum(tottime) as tottime,
                                    bool_or(workendtime is null and coalesce(tottime, 0) = 0
                                            and ymd < to_char(business_day(), 'YYYYMMDD')) as is_incomplete
                             from working_day w join directory.ecm_store_info using (store_idx)
                             where store_idx = any(:stores) and ymd between :from and :to and has_text(staff_nm, :name)
                             group by store_idx, store_nm, emp_no, w.id, emp_nm) employees
                       order by store_nm, emp_no)",
                   .remark = "remark",
                   .key = {"store_idx", "emp_no", "id", "emp_nm"}},
                  {.name = "DBAdvGrid2",
                   .title = "근태 내역",
                   .caption = "%emp_nm% 근태 내역",
                   .filled = List::ByDoubleClick,
                   .columns = {{"workstarttime", "출근", grid::Moment},
                               {"workendtime", "퇴근", grid::Moment, grid::RowCount},
                               {"outcnt", "외출횟수", grid::Count, grid::Sum},
                               {"outtime", "외출시간", grid::Count, grid::Sum},
                               Column("tottime", "시간", grid::Duration, grid::Sum).formatted(openAsZero),
                               {"totsum", "시급합계", grid::Money, grid::Sum}},
                   .statement = R"(
                       select * from working_day
                       where store_idx = :store_idx and emp_no = :emp_no and ymd between :from and :to
                         and emp_nm is not distinct from :emp_nm
                       order by workstarttime)",
                   .excel = "근태 조회(%period%)",
                   .sheet = "%period%"}},
        .commands = {{Tool::Excel, exportOrSay(1, nothingToExport)}},
    });
}

void ShowAttendanceALLForm()
{
    showReport({
        .name = "TfmAttendanceALL",
        .title = "전체근태관리",
        .filters = filters() << filter::text("card", "OptionCardNo", "사원번호"),
        .lists = {{.name = "DBAdvGrid1",
                   .columns = {{"store_nm", "매장명"},
                               {"bonsa_cd", "본사코드", grid::Centre},
                               {"emp_nm", "사원명", grid::Centre},
                               {"emp_cardno", "사원코드", grid::Centre},
                               Column("ymd", "일자", grid::Day).hidden(),
                               {"workstarttime", "출근시간", grid::Moment},
                               {"workendtime", "퇴근시간", grid::Moment},
                               {"tottime", "근무시간(합)", grid::Duration}},
                   .statement = R"(
                       select store_nm, emp_nm, emp_cardno, ymd, workstarttime, workendtime,
                              case when is_closed then tottime end as tottime, bonsa_cd
                       from working_day w join directory.ecm_store_info using (store_idx)
                       left join (select erp_store_idx as store_idx, min(bonsa_cd) as bonsa_cd
                                  from directory.edm_store_erp group by 1) e using (store_idx)
                       where store_idx = any(:stores) and ymd between :from and :to
                         and has_text(staff_nm, :name) and has_text(emp_cardno, :card)
                       order by store_nm, emp_cardno, ymd, workstarttime)",
                   .fixedOrder = true,
                   .excel = "전체 근태 조회(%period%)",
                   .sheet = "%period%"}},
        .commands = {{Tool::Excel, exportOrSay(0, nothingToExport)}},
    });
}

} // namespace pos::tills
