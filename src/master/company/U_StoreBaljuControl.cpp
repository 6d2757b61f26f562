#include "master/company/screens.h"
#include "master/company/words.h"
#include "subjects/filters.h"

using namespace master::company;

static void ToggleStoreIpgoCheck(ReportScreen& screen, const db::Row&)
{
    screen.write(R"(
        insert into erp_store_balju_ctrl (store_idx, ipgo_check)
        values (:store_idx, case when :ipgo_check = 'Y' then 'N' else 'Y' end)
        on conflict (store_idx) do update set ipgo_check = excluded.ipgo_check)",
                 ReportScreen::Current, 0, workFailed);
}

static const Report storeBaljuControl{
    .name = "TfmStoreBaljuControl",
    .title = "매장별 수발주 제한",
    .filters = {filter::waitingBrand(filter::BrandFirst::All), filter::store()},
    .lists = {{
        .name = "DBAdvGrid1",
        .title = "가맹점명",
        .columns = {{"STORE_NM", "매장명", grid::Text.wide(240)},
                    yesOrNo("IPGO_CHECK", "미입고 제한", "제한").marked()},
        .statement = R"(
            select store_idx, s.store_nm, c.ipgo_check
            from directory.ecm_store_info s left join erp_store_balju_ctrl c using (store_idx)
            where store_idx = any(:stores)
            order by s.store_nm)",
        .key = {"STORE_IDX"},
        .onDoubleClick = inColumn("IPGO_CHECK", ToggleStoreIpgoCheck),
    }},
    .tools = Tool::Refresh,
};

void ShowStoreBaljuControlForm()
{
    showReport(storeBaljuControl);
}
