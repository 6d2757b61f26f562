#include "common/ordering/notices.h"

#include "common/login.h"
#include "common/lookups.h"
#include "common/options.h"

UnreadNotices CountUnreadNotices()
{
    const int kinds = IsStoreLogin() ? NoticeCheckOption.get() : 0;
    if (kinds <= 0) return {};
    const db::Rows rows = readRowsToShow(R"(
        select count(*) filter (where n.reg_type = '1') as notices,
               count(*) filter (where n.reg_type = '2') as requests
        from erp_notice n join erp_notice_list l on l.notice_idx = n.notice_idx
        where l.to_franchise_or_store_idx = :store and l.franchise_or_store = '2' and l.read_count = 0
          and n.reg_kind = any(:kinds))",
                                         {{"store", GetStoreIdx()},
                                          {"kinds", kinds == 1   ? QStringList{"1"}
                                                    : kinds == 2 ? QStringList{"2"}
                                                                 : QStringList{"1", "2"}}});
    if (rows.isEmpty()) return {};
    return {rows.first().integer("notices"), rows.first().integer("requests")};
}
