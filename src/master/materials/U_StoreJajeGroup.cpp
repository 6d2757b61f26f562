// A store in a group is offered the materials of that group alone. `:member` is the franchise whose groups
// are meant: the own one, or one whose rows the master of a franchise group reads through the views.
#include "common/choices.h"
#include "common/dm.h"
#include "common/franchise_group.h"
#include "master/materials/screens.h"
#include "master/materials/words.h"
#include "platform/ui/message.h"
#include "screen/reports/row_editor.h"

using namespace master::materials;

enum { Groups, Stores, GroupMaterials };

static const QByteArray withGroups = R"(
    with groups as (
        select sj_group_code, sj_group_name, sj_group_note from erp_storejaje_group
        where franchise_idx = :member and :member = :franchise
        union
        select sj_group_code, sj_group_name, sj_group_note from erp_storejaje_group_group
        where franchise_idx = :member and master_franchise_idx = :franchise))";
static const QByteArray allGroups = withGroups + "select * from groups order by sj_group_name";
static const QByteArray oneGroup = withGroups + "select * from groups where sj_group_code = :sj_group_code";
static const QByteArray storesWithGroups = withGroups + R"(
    select store_idx, sj_group_name, store_nm, brand_nm, s.ceo_nm, s.store_use
    from directory.ecm_store_info s join directory.ecm_brand using (brand_idx)
    left join (select store_idx, sj_group_code from erp_storejaje_store where :member = :franchise
               union
               select store_idx, sj_group_code from erp_storejaje_store_group
               where franchise_idx = :member and master_franchise_idx = :franchise) placed using (store_idx)
    left join groups using (sj_group_code)
    where store_idx = any(:stores)
    order by brand_nm, store_nm)";
static constexpr auto materialsOfGroup = R"(
    select jaje_code, jaje_name, jaje_l1_nm, jaje_l2_nm, jaje_l3_nm,
           case when jaje_code in (
               select jaje_code from erp_storejaje_jaje
               where franchise_idx = :member and :member = :franchise and sj_group_code = :sj_group_code
               union all
               select jaje_code from erp_storejaje_jaje_group
               where franchise_idx = :member and master_franchise_idx = :franchise and sj_group_code = :sj_group_code)
           then :sj_group_name end as group_name
    from find_materials(:franchise, :brand, :class_1, :class_2, :class_3, :material, null)
    where :member = :franchise or is_groups('jaje_code', jaje_code)
    order by jaje_name)";

static DialogEditor groupEditor()
{
    const auto write = [](const Form& form) {
        static constexpr auto save =
            "select save_material_group(:franchise, :member, :sj_group_code, :sj_group_name, :sj_group_note)";
        db::Params kept; // what wasn't changed here stays as it is by now
        for (const db::Row& now : tenant().query(oneGroup, form.parameters(oneGroup)))
            for (const QByteArray column : {"sj_group_name", "sj_group_note"})
                if (!form.hasChanged(column)) kept += {column, now.text(column)};
        return tenant().value(save, collectValues(save, {valuesOf(kept), valuesOf(form.parameters(save))}));
    };
    return {.name = "TfmStoreJajeGroupReg",
            .title = "그룹 등록",
            .stored = Stored{.table = "erp_storejaje_group", .code = "sj_group_code", .write = write},
            .fields = {Field("sj_group_name", "EditGroupName", "그룹 명칭"),
                       Field("sj_group_note", "EditGroupNote", "설명")},
            .checks = {required("sj_group_name", "그룹 명칭을 확인해주십시오.")},
            .statement = oneGroup,
            .buttons = {"저장"}};
}

// For the current group, whose name stands in the question.
static void changeGroup(ReportScreen& screen, int list, Batch batch)
{
    const auto group = screen.rowWanted(Groups, "그룹이 존재하지 않습니다.");
    if (!group) return;
    batch.question = grid::expand(batch.question, *group);
    batch.given = {{"sj_group_code", group->text("sj_group_code")}};
    carryOut(batch, screen, list);
}

static void AssignStoresToGroup(ReportScreen& screen)
{
    changeGroup(screen, Stores,
                {.statement = "call put_stores_in_group(:franchise, :member, :sj_group_code, :keys)",
                 .question = "선택하신 매장을 %sj_group_name% 으로 적용하시겠습니까?",
                 .nothing = "매장이 존재하지 않습니다."});
}

static void AssignMaterialsToGroup(ReportScreen& screen)
{
    changeGroup(screen, GroupMaterials,
                {.statement = "call put_materials_in_group(:franchise, :member, :sj_group_code, :keys, true)",
                 .question = "선택하신 자재를 %sj_group_name% 으로 적용하시겠습니까?",
                 .nothing = "자재가 존재하지 않습니다."});
}

static int listInFront(const ReportScreen& screen)
{
    return screen.activeList([](const List& list) { return !list.tab.isEmpty(); });
}

static void RemoveTickedMaterials(ReportScreen& screen)
{
    if (listInFront(screen) != GroupMaterials)
        ShowMsg("자재 설정에서 사용됩니다.");
    else if (screen.grid(Groups).lineCount() > 0)
        changeGroup(screen, GroupMaterials,
                    {"call put_materials_in_group(:franchise, :member, :sj_group_code, :keys, false)",
                     "선택하신 자재를 %sj_group_name% 취소하시겠습니까?", "%1 건이 취소되었습니다."});
}

static void ExportCurrentTab(ReportScreen& screen)
{
    const int list = listInFront(screen);
    const QString subject = list == Stores ? "매장" : "자재";
    if (screen.grid(list).lineCount() > 0)
        ExportGridToExcel("매장_자재_그룹관리_" + subject +
                              QDateTime::currentDateTime().toString("(yyyyMMddHHmmss)"),
                          subject + "설정", screen.grid(list));
}

static Choices brandsOfMember(const FilterBar& bar)
{
    return IsGroupMasterLogin() ? groupBrandChoices(bar.codeOf("member"), true) : brandChoices();
}

void ShowStoreJajeGroupForm()
{
    showReport(Report{
        .name = "TfmStoreJajeGroup",
        .title = "매장 - 자재 그룹관리",
        .filters = {filter::member(filter::Members::WithOwn, {.label = "프랜차이즈", .first = ""}),
                    filter::memberLink()},
        .lists = {{.name = "GridGroup",
                   .title = "그룹 목록",
                   .columns = {{"SJ_GROUP_NAME", "그룹명", Text.wide(200)},
                               {"SJ_GROUP_NOTE", "설명", Text.wide(400)}},
                   .statement = allGroups,
                   .key = {"SJ_GROUP_CODE"},
                   .edit = editIn(groupEditor())},
                  {.name = "GridStore",
                   .columns = {Column::tick(),
                               {"SJ_GROUP_NAME", "적용 그룹명"},
                               {"STORE_NM", "매장명", Text.wide(180)},
                               {"BRAND_NM", "브랜드"},
                               {"CEO_NM", "대표자명"},
                               Column("STORE_USE", "개/폐점", Centre).named({{"Y", "개점"}}, "폐점")},
                   .statement = storesWithGroups,
                   .key = {"STORE_IDX"},
                   .tab = "매장 설정",
                   .filters = {filter::brand(filter::BrandFirst::All, {.label = "브랜드", .first = "전체"}),
                               filter::storeByPicker()},
                   .actions = {searchList("BtnStoreOpen", Stores, "갱신"),
                               {"BtnStoreUpdate", "적용", AssignStoresToGroup}}},
                  {.name = "GridJaje",
                   .filled = List::ByRow,
                   .of = "GridGroup",
                   .columns = Columns{Column::tick(),
                                      {"GROUP_NAME", "적용 그룹명"},
                                      {"JAJE_NAME", "자재명", Text.wide(240)}} +
                              classColumns(),
                   .statement = materialsOfGroup,
                   .key = {"JAJE_CODE"},
                   .tab = "자재 설정",
                   .filters = {filter::choice("brand", {.object = "OptionBrandJaje",
                                                        .label = "브랜드",
                                                        .choices = brandsOfMember,
                                                        .after = "member"}),
                               filter::materialClasses(), nameFilter()},
                   .actions = {searchList("BtnJajeOpen", GroupMaterials, "갱신"),
                               {"BtnJajeUpdate", "적용", AssignMaterialsToGroup}}}},
        .tools = (Tool::Refresh | Tool::Save | Tool::Cancel | Tool::Excel)
                     .setFlag(Tool::New, GetFranchiseGroupRole() != "S"),
        .commands = {{Tool::Cancel, RemoveTickedMaterials}, {Tool::Excel, ExportCurrentTab}},
        .searchButton = nullptr,
        .fillsAtOnce = true,
        .searchedBy = {"member", "brand"},
        .heights = {1, 3},
    });
}
