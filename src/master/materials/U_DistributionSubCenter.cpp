#include "common/choices.h"
#include "master/materials/screens.h"
#include "master/materials/words.h"
#include "screen/reports/row_editor.h"

using namespace master::materials;

static void nameCenter(Form& form)
{
    const Choices found = form.choicesOf(R"(select center_code, center_name from ecm_controlcenter
                                            where franchise_idx = :franchise and center_code = :center_code)");
    form.setValue("center_name", found.value(0).text);
}

static const RowEditor subCenter{
    .stored = Stored{.table = "ecm_sub_controlcenter",
                     .code = "sub_center_code",
                     .parents = {"center_code"},
                     .codes = {.by = CodeRule::Proposed, .acrossParents = true, .isNamed = true}},
    .loaded = RowEditor::ByDoubleClick,
    .newButton = "bsSkinButton2",
    .saveButton = "bsSkinButton3",
    .fields = {Field("center_code", "센터코드", 3).readOnly(),
               Field("center_name", "센터명").readOnly().apart(),
               Field("sub_center_code", "센터구분코드", 3).readOnly(),
               Field("sub_center_name", "센터구분명", 120),
               Field("sub_center_use_yn", "사용여부", inUseOrNot)},
    .checks = {required("sub_center_name", "센터구분명을 입력해주세요."),
               unique("sub_center_name", "동일한 센터구분명이 있습니다.")},
    .onShown = nameCenter,
    .noParent = "출고센터를 선택해 주십시요.",
    .codeTaken = "동일한 센터구분코드가 있습니다.",
    .removal = {.button = "bsSkinButton5"},
};

static const Report subCenters{
    .name = "TfmDistributionSubCenter",
    .title = "센터 구분 관리",
    .filters = {filter::choice("center_code",
                               {.object = "CbCenter",
                                .label = "출고센터",
                                .choices = [](const FilterBar&) { return centersByCode({}, true); }}),
                filter::text("name", "EdName", "센터구분명")},
    .lists = {{
        .name = "DBAdvGrid1",
        .title = "* 더블 클릭하시면 해당 센터정보가 우측에 출력 되고 수정 모드로 전환 됩니다.",
        .columns = {{"ROWNUM", "순번", grid::Count},
                    {"CENTER_CODE", "코드", grid::Centre},
                    {"CENTER_NAME", "센터명"},
                    {"SUB_CENTER_CODE", "센터구분코드", grid::Centre},
                    {"SUB_CENTER_NAME", "센터구분명"}},
        .statement = R"(
            select row_number() over (order by center_code, sub_center_code) as rownum, center_name, :fields
            from ecm_sub_controlcenter join ecm_controlcenter using (franchise_idx, center_code)
            where franchise_idx = :franchise and (center_code = :center_code or :center_code is null)
              and (strpos(sub_center_name, :name) > 0 or :name is null)
            order by center_code, sub_center_code)",
        .key = {"SUB_CENTER_CODE", "CENTER_CODE"},
        .excel = "센터구분관리",
        .sheet = "센터 구분 관리",
        .editor = &subCenter,
    }},
    .refusesStores = true,
};

void ShowDistributionSubCenterForm()
{
    showReport(subCenters);
}
