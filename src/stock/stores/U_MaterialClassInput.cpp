#include "common/login.h"
#include "screen/filters/filters.h"
#include "screen/reports/row_editor.h"
#include "stock/stores/screens.h"
#include "stock/stores/words.h"

using namespace stock::stores;

namespace {

struct Level {
    QString title;
    QByteArray object; // in the names of its controls
    const char *code, *grid, *saveButton, *newButton, *searchBox, *searchButton;
    QByteArrayList parents; // those below the level are given as '0000'
    const char *statement, *namesake;
};

const Level levels[]{
    {"대분류",
     "Large",
     "mat_class_l1_cd",
     "GridLargeGroup",
     "BtnLargeGroupSave",
     "BtnLargeGroupInsert",
     "LabelLargeGroupSearch",
     "BtnLargeGroupSearch",
     {"mat_class_m1_cd", "mat_class_s1_cd"},
     R"(select mat_class_l1_cd, mat_class_name, mat_class_use_yn from erp_material_class_input
        where store_idx = :store and mat_class_m1_cd = '0000' and mat_class_s1_cd = '0000' order by 1)",
     R"(select from erp_material_class_input
        where store_idx = :own_store and upper(mat_class_name) = upper(:mat_class_name)
          and mat_class_m1_cd = '0000' and mat_class_l1_cd is distinct from :mat_class_l1_cd)"},
    {"중분류",
     "Middle",
     "mat_class_m1_cd",
     "GridMiddleGroup",
     "BtnMiddleGroupSave",
     "BtnMiddleGroupInsert",
     "LabelMiddleGroupSearch",
     "BtnMiddleGroupSearch",
     {"mat_class_l1_cd", "mat_class_s1_cd"},
     R"(select mat_class_m1_cd, mat_class_l1_cd, mat_class_name, mat_class_use_yn from erp_material_class_input
        where store_idx = :store and mat_class_l1_cd = :mat_class_l1_cd and mat_class_m1_cd <> '0000'
          and mat_class_s1_cd = '0000' order by 1)",
     R"(select from erp_material_class_input
        where store_idx = :own_store and upper(mat_class_name) = upper(:mat_class_name) and mat_class_l1_cd = :mat_class_l1_cd
          and mat_class_s1_cd = '0000' and mat_class_m1_cd not in ('0000', coalesce(:mat_class_m1_cd, '')))"},
    {"소분류",
     "Small",
     "mat_class_s1_cd",
     "GridSmallGroup",
     "BtnSmallGroupSave",
     "BtnSmallGroupInsert",
     "LabelSmallGroupSearch",
     "BtnSmallGroupSearch",
     {"mat_class_l1_cd", "mat_class_m1_cd"},
     R"(select mat_class_s1_cd, mat_class_l1_cd, mat_class_m1_cd, mat_class_name, mat_class_use_yn from erp_material_class_input
        where store_idx = :store and mat_class_l1_cd = :mat_class_l1_cd and mat_class_m1_cd = :mat_class_m1_cd
          and mat_class_s1_cd <> '0000' order by 1)",
     R"(select from erp_material_class_input
        where store_idx = :own_store and upper(mat_class_name) = upper(:mat_class_name) and mat_class_l1_cd = :mat_class_l1_cd
          and mat_class_m1_cd = :mat_class_m1_cd and mat_class_s1_cd not in ('0000', coalesce(:mat_class_s1_cd, '')))"}};

RowEditor editorOfLevel(int index)
{
    const Level& level = levels[index];
    const QByteArray group = level.object + "Group";
    QList<Field> fields;
    if (index > 0)
        fields += Field("mat_class_l1_cd", "Combo" + group + "LargeName", "대분류명칭")
                      .fixed()
                      .offering([](const Form&) { return classChoices(GetStoreIdx(), Sorted::ByCode); });
    if (index > 1)
        fields +=
            Field("mat_class_m1_cd", "Combo" + group + "MiddleName", "중분류명칭")
                .fixed()
                .after("mat_class_l1_cd", [](const Form& form) {
                    const QString large = form.value("mat_class_l1_cd");
                    return wordChoices({}) +
                           (large.isEmpty() ? Choices() : classChoices(GetStoreIdx(), Sorted::ByCode, large));
                });
    fields += {Field(level.code, "Label" + group + "Code", "코드", 4).readOnly(),
               Field("mat_class_name", "Label" + group + "Name", "명칭", 40),
               Field("mat_class_use_yn", "Combo" + group + "Use", "사용여부", useChoices()).initially("Y")};
    // Without a middle class above it, a small one would be filed under '0000'.
    const Check hasMiddle{
        "mat_class_m1_cd",
        [index](const Form& form) { return index < 2 || form.value("mat_class_m1_cd") != "0000"; },
        "상위 항목을 선택해주십시오."};
    const QString named = level.title + " [%mat_class_name%] ";
    return {.stored = Stored{.table = "erp_material_class_input",
                             .code = level.code,
                             .owner = ownStore,
                             .parents = level.parents,
                             .codes = {CodeRule::Database}},
            .title = {},
            .isBelow = true,
            .loaded = RowEditor::ByRow,
            .newButton = level.newButton,
            .saveButton = level.saveButton,
            .newCaption = "초기화",
            .fields = fields,
            .checks = {hasMiddle, required("mat_class_use_yn", "사용 여부를 선택하여 주십시오."),
                       required("mat_class_name", level.title + " 명칭을 입력해 주십시오."),
                       unique("mat_class_name", named + "명칭이 중복되었습니다", level.namesake)},
            .texts = {named + "신규 등록되었습니다", named + "신규 등록이 실패하였습니다.",
                      named + "수정 되었습니다", named + "수정이 실패하였습니다."}};
}

List listOfLevel(int index)
{
    static const RowEditor editors[]{editorOfLevel(0), editorOfLevel(1), editorOfLevel(2)};
    const Level& level = levels[index];
    const auto findByName = [index](ReportScreen& screen) {
        screen.grid(index).goTo({{"mat_class_name", screen.filters(index).find("name")->text()}});
    };
    return {.name = level.grid,
            .title = level.title,
            .filled = index == 0 ? List::BySearch : List::ByRow,
            .columns = {{level.code, "코드", Code},
                        {"mat_class_name", "명칭", Text.wide(150)},
                        useColumn("mat_class_use_yn")},
            .statement = level.statement,
            .key = {level.code},
            .filters = {filter::text("name", level.searchBox, "명칭", {.limit = 40, .tabIsEnter = true})},
            .actions = {{level.searchButton, "조회", findByName}},
            .onEnter = findByName,
            .editor = &editors[index]};
}

// A name that is being typed outlasts a move in the lists above it, and goes under the classes current there.
void followParents(ReportScreen& screen)
{
    for (const int index : {1, 2}) {
        Form& form = editorOf(screen, index).form();
        QObject::connect(&screen.grid(index), &grid::Grid::filled, &form, [&form] {
            if (!form.isNew()) return;
            const QString name = form.value("mat_class_name"), use = form.value("mat_class_use_yn");
            form.startNew();
            form.setValue("mat_class_name", name);
            form.setValue("mat_class_use_yn", use);
        });
    }
}

} // namespace

void ShowMaterialClassInputForm()
{
    showToStore({.name = "TfmMaterialClassInput",
                 .title = "자재 분류 등록",
                 .filters = {filter::brand(), filter::oneStore()},
                 .lists = {listOfLevel(0), listOfLevel(1), listOfLevel(2)},
                 .tools = Tool::Refresh,
                 .given = {{"mat_class_m1_cd", "0000"}, {"mat_class_s1_cd", "0000"}},
                 .searchButton = nullptr,
                 .fillsAtOnce = true,
                 .onOpen = followParents});
}
