#include "common/franchise_group.h"
#include "master/company/screens.h"
#include "platform/ui/message.h"
#include "screen/reports/report.h"
#include "screen/stored.h"

// Regions and trade areas: two lists of one table.
namespace {

struct Zones {
    int list;
    const char* type;
    QString title, noun;
    const char *grid, *edit, *saveButton, *removeButton, *statement;
};

// A name typed there is work, and no condition.
struct NewName : TextFilter, ui::HoldsWork {
    using TextFilter::TextFilter;
    bool hasChanges() const override { return !text().isEmpty(); }
    void countAsRead() override {}
};

const Stored zones{.table = "ecm_zone",
                   .code = "zone_code",
                   .parents = {"zone_type"},
                   .codes = {.by = CodeRule::Database},
                   .stamps = {stamp::time("upd_dt")}};

void InsertZone(ReportScreen& screen, const Zones& kind)
{
    auto* edit = screen.filters(kind.list).find<TextFilter>();
    const QString name = edit->text();
    if (name.isEmpty()) return void(refuse(kind.noun + "을 입력하세요.", edit));
    QString code;
    const bool isSaved = inTransaction("데이터 저장에 실패하였습니다.", [&] {
        const StoredRows rows(zones, db::Params{{"zone_type", kind.type}});
        if (rows.isTaken("zone_name", name, {}, {.anyCase = true, .allParents = true}))
            throw Refusal("사용중인 명칭이 있습니다.");
        code = rows.insert({{"zone_name", name}});
    });
    if (!isSaved) return;
    ShowMsg("데이터 저장에 성공하였습니다.");
    edit->setText({});
    screen.follow(kind.list);
    screen.showSaved({{"zone_code", code}}, kind.list);
}

// In a franchise group only the master enters them, and nobody deletes one.
List listOf(const Zones& kind)
{
    const auto removeZone = [kind](ReportScreen& screen) {
        const auto zone = screen.grid(kind.list).currentRow();
        if (zone && zone->integer("cnt") > 0)
            ShowMsg(kind.noun + "을 사용하는 매장이 있으므로 삭제할 수 없습니다.");
        else if (screen.write(R"(
                     delete from ecm_zone
                     where franchise_idx = :franchise and zone_type = :zone_type and zone_code = :zone_code
                       and zone_code in (select zone_code from counted_zones(:franchise, :zone_type) where cnt = 0))",
                              ReportScreen::Current, kind.list, "데이터 삭제에 실패하였습니다."))
            ShowMsg("데이터 삭제에 성공하였습니다.");
    };
    const MakeFilter nameBox = [kind](FilterBar& bar) {
        return new NewName(bar, "name", kind.edit, kind.noun + "명칭", {.width = 180, .limit = 20});
    };
    Action save{kind.saveButton, "저장", [kind](ReportScreen& screen) { InsertZone(screen, kind); }};
    save.enabled = [](ReportScreen&) { return GetFranchiseGroupRole().isEmpty() || IsGroupMasterLogin(); };
    Action remove{kind.removeButton, "삭제", removeZone};
    remove.enabled = [](ReportScreen&) { return GetFranchiseGroupRole().isEmpty(); };
    return {
        .name = kind.grid,
        .title = kind.title,
        .columns = {{"ZONE_CODE", kind.noun + "코드", grid::Centre},
                    {"ZONE_NAME", kind.noun + "명칭", grid::Text.wide(220)},
                    {"CNT", "매장개수", grid::Count}},
        .statement = kind.statement,
        .key = {"ZONE_CODE"},
        .filters = {nameBox},
        .actions = {save, remove},
    };
}

} // namespace

void ShowControlCenterForm()
{
    showReport({
        .name = "TfmControlCenter",
        .title = "지역 / 상권 관리",
        .filters = {},
        .lists = {listOf({0, "1", "지 역", "지역", "DBAdvGrid1", "EditName", "BtnSave", "BtnDelete",
                          "select * from counted_zones(:franchise, '1') order by zone_code"}),
                  listOf({1, "2", "상 권", "상권", "DBAdvGrid2", "EditName1", "BtnSave1", "BtnDelete1",
                          "select * from counted_zones(:franchise, '2') order by zone_code"})},
        .tools = Tool::Refresh,
        .refusesStores = true,
    });
}
