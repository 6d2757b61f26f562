#include "subjects/counts.h"

#include "common/lookups.h"
#include "platform/ui/message.h"
#include "screen/filters/filters.h"
#include "screen/reports/report.h"

bool mayCountOnDay(ReportScreen& screen)
{
    return screen.filters().find<DayFilter>()->day() <= QDate::currentDate() ||
           refuse("내일 이후의 날짜로는 실사할 수 없습니다.");
}

// Counts that can't be read may well be there: the server is away.
static bool mayDropCounts(ReportScreen& screen, const QString& next)
{
    const db::Name sheet(screen.report().work->tables.first().name);
    return !screen.work().isPrepared() ||
           ExecScalarInt("select count(*) from :sheet where group_idx = :work and mat_data_change = 'Y'",
                         {{"sheet", sheet}, {"work", screen.work().key()}}) == 0 ||
           ShowMsg("저장하지 않은 실사재고가 있습니다.\r입력한 수량을 버리고 " + next, 2) == 1;
}

bool mayDropCounts(ReportScreen& screen)
{
    return mayDropCounts(screen, "다시 조회하시겠습니까?");
}

bool mayCloseSheet(ReportScreen& screen)
{
    return mayDropCounts(screen, "화면을 닫으시겠습니까?");
}
