#include "common/dm.h"
#include "common/pos_options.h"
#include "master/company/screens.h"
#include "master/company/words.h"
#include "subjects/filters.h"

using namespace master::company;

static const Choices locks{{"0", "사용안함"}, {"1", "금액변경불가"}, {"2", "상품등록불가"}};

// The store's record and its tills get it together.
static void SetStorePIMasterLock(ReportScreen& screen, const db::Row& row, const QByteArray& field)
{
    if (!field.startsWith("OPTION0")) return;
    const QString store = row.text("store_idx"), lock = field.right(1);
    const bool isDone = inTransaction(workFailed, [&] {
        const bool isChanged = tenant().exec(R"(
            update directory.edm_store_erp set erp_pimaster_lock = :lock
            where erp_store_idx = :store and erp_pimaster_lock is distinct from :lock)",
                                             {{"store", store}, {"lock", lock}}) > 0;
        if (isChanged && !SaveEtcOption(store, "PIMASTERLOCK", lock)) throw Refusal(workFailed);
    });
    if (isDone) screen.refresh();
}

void ShowStorePIMasterManagerForm()
{
    using grid::Centre, grid::Column;
    Report report = storeMarks(
        "TfmStorePIMasterManager", "상품 마스터 관리",
        centerAndUseFilters() +
            QList{filter::choice("lock", "OptionValue", "선택사항", Choices{{"", "선택"}} + locks)},
        {{
            .name = "DBAdvGrid1",
            .title = "매장 목록",
            .columns = {{"BRAND_NM", "브랜드명"},
                        {"STORE_NM", "매장명"},
                        yesOrNo("STORE_USE", "개/폐점", "개점", "폐점"),
                        yesOrNo("ERP_USE", "ERP 사용", "사용", "미사용"),
                        Column("ERP_PIMASTER_LOCK", "선택사항", Centre).named(codesOf(locks), "미지정"),
                        Column("OPTION00", "1. 사용안함", Centre).marked(),
                        Column("OPTION01", "2. 금액변경불가", Centre).marked(),
                        Column("OPTION02", "3. 상품등록불가", Centre).marked()},
            .statement = R"(
                select s.store_idx, b.brand_nm, s.store_nm, s.store_use, e.erp_use, e.erp_pimaster_lock,
                       case e.erp_pimaster_lock when '0' then '선택' end as option00,
                       case e.erp_pimaster_lock when '1' then '선택' end as option01,
                       case e.erp_pimaster_lock when '2' then '선택' end as option02
                from directory.ecm_store_info s
                join directory.ecm_brand b using (brand_idx)
                join directory.edm_store_erp e on e.erp_store_idx = s.store_idx
                where s.store_idx = any(:stores) and (e.erp_use = :erp_in_use or :erp_in_use is null)
                  and (e.erp_controlcenter_idx = :center or :center is null)
                  and (e.erp_pimaster_lock = :lock or :lock is null)
                order by b.brand_nm, s.store_nm)",
            .key = {"STORE_IDX"},
            .excel = "매장정보_(%today%)",
            .sheet = "%today%",
            .excelToReport = true,
            .onDoubleClick = SetStorePIMasterLock,
        }});
    const char* buttons[]{"BtnAllOption00", "BtnAllOption01", "BtnAllOption02"};
    for (int i = 0; i < locks.size(); ++i)
        report.lists.first().actions += Action{.name = buttons[i],
                                               .caption = locks[i].text + " 전체선택",
                                               .run = {},
                                               .enabled = [](ReportScreen&) { return false; }};
    showReport(std::move(report));
}
