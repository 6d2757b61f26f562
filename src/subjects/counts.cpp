#include "subjects/counts.h"

#include "common/dm.h"
#include "platform/ui/message.h"
#include "screen/filters/filters.h"
#include "screen/reports/report.h"

bool mayCountOnDay(ReportScreen& screen)
{
    return screen.filters().find<DayFilter>()->day() <= GetServerDate().date() ||
           refuse("내일 이후의 날짜로는 실사할 수 없습니다.");
}
