#include "subjects/counts.h"

#include "common/lookups.h"
#include "platform/ui/message.h"
#include "screen/filters/filters.h"
#include "screen/reports/report.h"
#include "subjects/store_filter.h"

bool mayCountOnDay(ReportScreen& screen)
{
    return screen.filters().find<DayFilter>()->day() <= QDate::currentDate() ||
           refuse("내일 이후의 날짜로는 실사할 수 없습니다.");
}

bool mayDropCounts(ReportScreen& screen)
{
    if (!screen.work().hasChanges() ||
        mayGiveUp("저장하지 않은 실사재고가 있습니다.\r입력한 수량을 버리고 다시 조회하시겠습니까?"))
        return true;
    for (const db::Row& sheet :
         readRowsToShow("select user_set_date, to_jsonb(c) ->> 'store_idx' as store from :sheet c where "
                        "group_idx = :work limit 1",
                        {{"sheet", db::Name(screen.report().work->tables.first().name)},
                         {"work", screen.work().key()}})) {
        screen.filters().find<DayFilter>()->setDay(sheet.date("user_set_date"));
        if (auto* store = screen.filters().find<StoreFilter>(); store && !sheet.isNull("store"))
            store->setStore(sheet.text("store"), GetStoreName(sheet.text("store")));
    }
    return false;
}
