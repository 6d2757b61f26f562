#include "master/company/screens.h"
#include "master/company/selection.h"
#include "master/company/words.h"
#include "screen/reports/row_editor.h"
#include "subjects/filters.h"
#include "subjects/store_pickers.h"

#include <QPushButton>

using namespace master::company;

static const Choices groupTypes{{"A", "전체매장"}, {"B", "브랜드별"}, {"S", "매장별"}};

static const Members storesOfGroup{.table = "erp_store_group_list",
                                   .parent = "esg_idx",
                                   .column = "brand_or_store_idx",
                                   .list = "erp_store_list_temp",
                                   .listed = "store_idx",
                                   .drawKey = NewStoreTempIdx,
                                   .clear = ClearStoreTempList};
static const Members brandsOfGroup{.table = "erp_store_group_list",
                                   .parent = "esg_idx",
                                   .column = "brand_or_store_idx",
                                   .list = "erp_brand_list_temp",
                                   .listed = "brand_idx",
                                   .drawKey = NewBrandTempIdx,
                                   .clear = ClearBrandTempList};

static Check someTicked(const QString& type, const Selection& selection, const QString& message)
{
    return {{},
            [type, &selection](const Form& form) {
                return form.value("group_type") != type || selection.countTicked() > 0;
            },
            message};
}

static QString OpenStoreGroupEditor(ReportScreen&, const std::optional<db::Row>& row)
{
    Selection stores(storesOfGroup), brands(brandsOfGroup);
    if (!stores || !brands) return {};
    const QString group = row ? row->text("esg_idx") : QString();
    const bool isPrepared = inTransaction(workFailed, [&] {
        if (!FillStoreTempList(stores.key()) || !FillBrandTempList(brands.key())) throw Refusal(workFailed);
        stores.tickSaved(group);
        brands.tickSaved(group);
    });
    if (!isPrepared) return {};

    // A group of all stores has none.
    const auto selectionOf = [&](const Form& form) {
        const QString type = form.value("group_type");
        return type == "B" ? &brands : type == "S" ? &stores : nullptr;
    };
    const auto showSelection = [&](Form& form) {
        const Selection* selection = selectionOf(form);
        form.button("ticked")->setText(selection == &brands   ? "브랜드 선택"
                                       : selection == &stores ? "매장 선택"
                                                              : "전체 선택");
        form.setValue("ticked", selection ? countText([&] { return selection->countTicked(); }) : QString());
        form.setValue("changed",
                      selection ? countText([&] { return selection->countChanged(); }) : QString());
    };
    const auto select = [&](Form& form) {
        selectionOf(form) == &brands ? ShowBrandMultiSelect(brands.key())
                                     : ShowStoreMultiSelect(stores.key());
        showSelection(form);
    };
    const auto saveMembers = [&](const Form& form) {
        if (const Selection* selection = selectionOf(form))
            selection->save(form.code());
        else
            form.exec("delete from erp_store_group_list where esg_idx = :esg_idx");
    };
    return editRow(
        {.name = "TfmStoreGroupManagerRegister",
         .title = "매장 그룹 관리",
         .stored = Stored{.table = "erp_store_group",
                          .code = "esg_idx",
                          .codes = {.by = CodeRule::Sequence, .sequence = "ERPSTOREGROUP"},
                          .stamps = {stamp::user("create_user").whenNew(), stamp::time("register_date")},
                          .alsoSave = saveMembers},
         .fields =
             {Field("group_name", "EditGroupName", "그룹 명칭", 80),
              Field("group_type", "EditGroupType", "구분 형태", groupTypes).fixed().onChange(showSelection),
              Field("ticked", "", 6)
                  .readOnly()
                  .beside()
                  .button("BtnSelect", "전체 선택", select)
                  .closedWhen([](const Form& form) { return form.value("group_type") == "A"; }),
              Field("changed", "").unseen().apart(), // unsaved ticks are typed work
              Field("group_note", "EditGroupNote", "설명", Field::Memo).upTo(400)},
         .checks = {required("group_name", "그룹 명칭을 확인해주십시오."),
                    someTicked("B", brands, "브랜드가 선택되지 않았습니다."),
                    someTicked("S", stores, "매장이 선택되지 않았습니다.")},
         .texts = {"정상적으로 등록하였습니다.", "등록에 실패하였습니다."},
         .onOpen = [&](FormDialog& dialog) { showSelection(dialog.form()); }},
        group);
}

static const Report storeGroupManager{
    .name = "TfmStoreGroupManager",
    .title = "매장 그룹 관리",
    .filters = {filter::choice("type", "OptionGroupType", "구분형태",
                               Choices{{"", "선택하세요"}} + groupTypes),
                filter::textOnce("name", "OptionGroupName", "그룹명칭")},
    .lists = {{
                  .name = "DBAdvGrid1",
                  .title = "매장 그룹 목록",
                  .columns = {grid::Column("GROUP_TYPE", "구분형태", grid::Centre).named(codesOf(groupTypes)),
                              {"GROUP_NAME", "그룹명칭"},
                              {"US_NAME", "등록자", grid::Centre},
                              {"REGISTER_DATE", "등록날짜", grid::Moment},
                              {"GROUP_NOTE", "설명", grid::Text.wide(240)}},
                  .statement = R"(
            select g.*, u.us_name
            from erp_store_group g join directory.erp_user u on u.us_idx = g.create_user
            where g.franchise_idx = :franchise and (g.group_type = :type or :type is null)
              and has_plain_text(g.group_name, :name)
            order by g.group_name)",
                  .key = {"ESG_IDX"},
                  .edit = OpenStoreGroupEditor,
                  .remove = Removal{.statement = R"(
            with members as (delete from erp_store_group_list where esg_idx = :esg_idx)
            delete from erp_store_group where esg_idx = :esg_idx)",
                                    .done = "삭제 작업에 성공하였습니다.",
                                    .failed = "삭제 작업에 실패하였습니다.",
                                    .check = isInFirstList},
              },
              {
                  .name = "DBAdvGrid2",
                  .title = "그룹 대상 목록",
                  .filled = List::ByRow,
                  .columns = {grid::Column("GROUP_TYPE", "형태", grid::Centre)
                                  .named({{"B", "브랜드"}, {"S", "매장"}}, "전체"),
                              {"MEMBER_NM", "명칭"}},
                  .statement = R"(
            select g.group_type,
                   case g.group_type when 'B' then b.brand_nm when 'S' then s.store_nm else '전체매장' end as member_nm
            from erp_store_group g
            left join erp_store_group_list l
                   on l.esg_idx = g.esg_idx
                  and (g.group_type = 'B'
                       or g.group_type = 'S' and l.brand_or_store_idx in (select store_idx from store_scope(:user)))
            left join directory.ecm_brand b on b.brand_idx = l.brand_or_store_idx
            left join directory.ecm_store_info s on s.store_idx = l.brand_or_store_idx
            where g.esg_idx = :esg_idx
            order by member_nm)",
              }},
    .tools = Tools(Tool::New) | Tool::Refresh | Tool::Save | Tool::Delete,
    .fillsAtOnce = true,
    .refusesStores = true,
    .searchedBy = {"*"},
};

void ShowStoreGroupManagerForm()
{
    showReport(storeGroupManager);
}
