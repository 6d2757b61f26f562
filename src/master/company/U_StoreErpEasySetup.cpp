#include "common/dm.h"
#include "master/company/screens.h"
#include "master/company/words.h"
#include "platform/ui/message.h"

#include <QLabel>

using namespace master::company;

static void ApplyStoreDeliveryCourse(ReportScreen& screen)
{
    const auto course = screen.rowWanted(0, "배송코스가 존재하지 않습니다.");
    if (!course) return;
    const QStringList stores = storesMeant(screen, 1, "매장이 존재하지 않습니다.");
    if (stores.isEmpty() ||
        !agrees("선택하신 매장을 " + course->text("baesongcourse_name") + " 으로 적용하시겠습니까?"))
        return;
    const bool isDone = inTransaction(workFailed, [&] {
        tenant().exec(R"(update directory.edm_store_erp set erp_baesongcourse_idx = :course
                         where erp_store_idx = any(:stores) and erp_baesongcourse_idx is distinct from :course)",
                      {{"course", course->text("baesongcourse_code")}, {"stores", stores}});
    });
    if (!isDone) return;
    screen.grid(1).untick();
    screen.refresh(1);
    ShowMsg(QString("%1 건이 적용되었습니다.").arg(stores.size()));
}

void ShowStoreErpEasySetupForm()
{
    const auto help = [](grid::Grid&) { return new QLabel("1. 배송코스 선택\n2. 매장 선택 후 적용 버튼"); };
    const List courses{
        .name = "DBAdvGrid1",
        .title = "배송코스 목록",
        .columns = {{"BAESONGCOURSE_CODE", "코드", grid::Centre}, {"BAESONGCOURSE_NAME", "배송코스명"}},
        .statement = R"(
            select distinct baesongcourse_code, baesongcourse_name from ecm_baesongcourse
            where franchise_idx = :franchise order by baesongcourse_code)",
        .key = {"BAESONGCOURSE_CODE"},
        .pane = atMost({0, 48}, help),
        .stacked = true,
    };
    const List stores{
        .name = "DBAdvGrid2",
        .title = "매장 목록",
        .columns = {grid::Column::tick(),
                    {"BRAND_NM", "브랜드명"},
                    {"STORE_NM", "매장명"},
                    {"CEO_NM", "대표자", grid::Centre},
                    yesOrNo("STORE_USE", "개/폐점", "개점", "폐점"),
                    {"BAESONGCOURSE_NAME", "배송코스"}},
        .statement = R"(
            select s.store_idx, b.brand_nm, s.store_nm, s.ceo_nm, s.store_use,
                   (select min(baesongcourse_name) from ecm_baesongcourse
                    where franchise_idx = :franchise and baesongcourse_code = e.erp_baesongcourse_idx) as baesongcourse_name
            from directory.ecm_store_info s
            join directory.ecm_brand b using (brand_idx)
            join directory.edm_store_erp e on e.erp_store_idx = s.store_idx
            where s.store_idx = any(:stores) and (e.erp_baesongcourse_idx = :course or :course is null)
            order by b.brand_nm, brand_idx, s.store_nm, s.store_idx)",
        .key = {"STORE_IDX"},
    };
    Report report = storeMarks("TfmStoreErpEasySetup", "매장 배송코스 관리",
                               {storeUseFilter(), courseFilter()}, {courses, stores});
    report.actions += Action{"BtnApply", "적용", ApplyStoreDeliveryCourse};
    showReport(std::move(report));
}
